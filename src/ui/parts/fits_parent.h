#pragma once

#include <cstdint>

#include "engine/core/component.h"
#include "engine/core/describe.h"

namespace Game {

/// For what is drawn at one size, such as a card: shows it as large as its parent has room, whatever the
/// window's shape. It stays where its anchor puts it.
class FitsParent : public engine::Component {
 public:
  float Most = 1.5f;  // times its designed size
  float Least = 0.5f;

  void Start() override { LateUpdate(); }
  void LateUpdate() override;

  DESCRIBE(FitsParent, engine::Component, FIELDS(Most, Least))
};

/// For a dialog in the middle of the screen: in a taller window it is larger, as far as the width allows.
class FitsTallWindow : public engine::Component {
 public:
  float Most = 1.45f;  // times its designed size
  /// It has parts with `room`: what growing leaves free becomes theirs, and it keeps its share of the height.
  bool Stretches = false;

  void Start() override { LateUpdate(); }
  void LateUpdate() override;

 private:
  float height_ = 0;  // as designed

  DESCRIBE(FitsTallWindow, engine::Component, FIELDS(Most, Stretches))
};

/// A sheet that is drawn for one height: in a taller parent all of it grows, and shows less of its width.
/// What `Most` leaves free, its parts get.
class FillsHeight : public engine::Component {
 public:
  float Most = 10;  // times its designed size

  void Awake() override;
  void Update() override { Fit(); }

 private:
  void Fit();

  float height_ = 0;     // as designed
  uint32_t seen_ = ~0u;  // of the parent's size

  DESCRIBE(FillsHeight, engine::Component, FIELDS(Most))
};

}  // namespace Game
