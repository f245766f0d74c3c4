#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "ui/parts/limbs.h"

namespace Game {

/// A hero's bust that breathes and blinks, and has an answer for who taps him. Set its picture like any
/// other: the mood in its name says how he stands. What has no joints is an ordinary picture.
class LivingPortrait : public engine::Image, public Limbs {
 public:
  void Update() override;
  void Draw(engine::DrawList& out) override;

  engine::Ref<engine::Button> Touched;

 private:
  void BecomeShown();

  engine::SpritePtr known_;
  std::string rest_;  // what he does when he does nothing else
  bool pressed_ = false;

  DESCRIBE(LivingPortrait, engine::Image, FIELDS(Movements), OPTIONAL(Touched))
};

}  // namespace Game
