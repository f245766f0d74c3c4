#pragma once

#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "model/cards/collecting_model.h"

namespace Game {

/// A bubble with an emoji: pops up, stays for two seconds, and goes. A new one takes its place.
class EmojiTips : public engine::Component {
 public:
  using EmojiIcon = CollectingModel::EmojiIcon;

  void Init(const EmojiIcon& emoji);
  void Stop();

 private:
  void FadeIn();
  void FadeOut();

  engine::Ref<engine::Object> BarTarget;  // swells and shrinks
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> GiveUpAnimTran;  // behind the one who gives up
  int emoji_ = -1;

  DESCRIBE(EmojiTips, engine::Component, FIELDS(BarTarget, Icon), OPTIONAL(GiveUpAnimTran))
};

}  // namespace Game
