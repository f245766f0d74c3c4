#pragma once

#include <vector>

#include "engine/motion/ease.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"

namespace Game {

/// Fills the gallery of all widgets, which is there to be looked at.
class Gallery : public engine::Component {
 public:
  void Start() override;
  void OnClickPage(int page, bool shown);

 private:
  engine::Ref<engine::ListView> Friends;
  std::vector<engine::Ref<engine::Object>> Page;

  DESCRIBE(Gallery, engine::Component, FIELDS(Friends, Page), METHODS(OnClickPage))
};

/// The line of an ease, and a dot that runs along it.
class EaseGraph : public engine::Graphic {
 public:
  engine::Ease ease = engine::Ease::Linear;
  void Draw(engine::DrawList& out) override;
  DESCRIBE(EaseGraph, engine::Graphic, FIELDS(ease))
};

/// Sets in motion what shows all motions.
class MotionGallery : public engine::Component {
 public:
  void Start() override;

 private:
  void Type();
  engine::Ref<engine::Object> Curve;  // one of the eases
  engine::Ref<engine::Text> Typed;

  DESCRIBE(MotionGallery, engine::Component, FIELDS(Curve, Typed))
};

/// The battle's stage with eight heroes to look at: plates over their heads, and a camera that swings to and
/// fro as it does from turn to turn.
class BattleGallery : public engine::Component {
 public:
  void Start() override;
  void LateUpdate() override;

 private:
  struct Hero {
    engine::Ref<engine::Object> place, plate;
  };
  void Swing(float degrees);

  std::vector<Hero> heroes_;
  engine::Ref<engine::Object> Damage;  // below the hero who has been hit

  DESCRIBE(BattleGallery, engine::Component, FIELDS(Damage))
};

}  // namespace Game
