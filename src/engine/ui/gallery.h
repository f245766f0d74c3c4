#pragma once

#include <vector>

#include "engine/motion/ease.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"

namespace engine {

/// Fills the gallery of all widgets, which is there to be looked at.
class Gallery : public Component {
 public:
  void Start() override;
  void OnClickPage(int page, bool shown);

 private:
  Ref<ListView> Friends;
  std::vector<Ref<engine::Object>> Page;

  DESCRIBE(Gallery, Component, FIELDS(Friends, Page), METHODS(OnClickPage))
};

/// The line of an ease, and a dot that runs along it.
class EaseGraph : public Graphic {
 public:
  Ease ease = Ease::Linear;
  void Draw(DrawList& out) override;
  DESCRIBE(EaseGraph, Graphic, FIELDS(ease))
};

/// Sets in motion what shows all motions.
class MotionGallery : public Component {
 public:
  void Start() override;

 private:
  void Type();
  Ref<engine::Object> Curve;  // one of the eases
  Ref<Text> Typed;

  DESCRIBE(MotionGallery, Component, FIELDS(Curve, Typed))
};

/// The battle's stage with eight heroes to look at: plates over their heads, and a camera that swings to and
/// fro as it does from turn to turn.
class BattleGallery : public Component {
 public:
  void Start() override;
  void LateUpdate() override;

 private:
  struct Hero {
    Ref<engine::Object> place, plate;
  };
  void Swing(float degrees);

  std::vector<Hero> heroes_;
  Ref<engine::Object> Damage;  // below the hero who has been hit

  DESCRIBE(BattleGallery, Component, FIELDS(Damage))
};

}  // namespace engine
