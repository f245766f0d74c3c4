#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// On the same line, however long the name is.
void PutBehind(engine::Text& text, const engine::Text& name);

/// One line about a state that lasts on a hero.
class RoleBuffItem : public RecycleAsset {
 public:
  /// `duration`: turns that are left, or PVP::State::kForGood. `value` goes into the text; `showValue`,
  /// unless empty, is shown in place of the count.
  void FillUI(int stacknum, int duration, int buffCfgID, float value, const std::string& showValue);
  float BuffItemHeight = 0;

 private:
  engine::Ref<engine::Object> RootRectTransform;
  engine::Ref<engine::Image> BuffFrame, BuffIcon, BuffKind;
  engine::Ref<engine::Text> TextStacknum, TextBuffName, TextTurns, TextBuff;

  DESCRIBE(RoleBuffItem, RecycleAsset, FIELDS(BuffIcon, TextStacknum, TextBuffName, TextTurns, TextBuff),
           OPTIONAL(RootRectTransform, BuffFrame, BuffKind))
};

}  // namespace Game
