#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "ui/parts/limbs.h"

namespace Game {

/// A hero who breathes and blinks, and has an answer for who taps him. Set his bust or his whole figure like
/// any other picture: the mood in its name says how he stands. What has no joints stays an ordinary picture.
class LivingHero : public engine::Image, public Limbs {
 public:
  void Start() override;
  void Update() override;
  void Draw(engine::DrawList& out) override;

  engine::Ref<engine::Button> Touched;

 private:
  void BecomeShown();
  void FindBody();

  engine::SpritePtr known_;
  std::string rest_;     // what he does when he does nothing else
  engine::Vec2 off_{0};  // from the middle of his picture to that of his parts

  DESCRIBE(LivingHero, engine::Image, FIELDS(Movements), OPTIONAL(Touched))
};

}  // namespace Game
