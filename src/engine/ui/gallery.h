#pragma once

#include <vector>

#include "engine/ui/list_view.h"

namespace engine {

/// Fills the gallery of all widgets, which is there to be looked at.
class Gallery : public Component {
 public:
  void Start() override;

 private:
  Ref<ListView> Friends;

  DESCRIBE(Gallery, Component, FIELDS(Friends))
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
