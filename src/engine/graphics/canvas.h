#pragma once

#include "engine/core/component.h"
#include "engine/graphics/camera.h"

namespace engine {

enum class CanvasMode { Camera, Overlay, World };  // overlay: in front of every camera; world: placed by hand
bool Parse(std::string_view text, CanvasMode& out);  // "world"

/// Pixels for one unit of the design, of which 1560 x 720 always fit into the window.
float DesignScale();

/// Root of a tree of widgets, or a part of one with an order of its own.
///
/// A root canvas keeps its rectangle at the reference size scaled to the screen, so that its children count
/// in design pixels. While it is disabled nothing below it is drawn or touched; its objects keep running.
class Canvas : public Component {
 public:
  Canvas() { traits_ = kShapes; }

  using Mode = CanvasMode;
  Mode mode = Mode::Camera;
  Ref<Camera> camera;             // none: the topmost one that sees its layer
  bool override_sorting = false;  // a canvas below another one: own order instead of that one's
  int sorting_layer = 0;
  int sorting_order = 0;
  Vec2 reference{1560, 720};
  /// Which side decides the scale. kWhole: the reference always fits, and the canvas grows beyond it on the
  /// side that has room. 0: the width, 1: the height, between them both in part.
  static constexpr float kWhole = -1;
  float match = kWhole;

  bool IsRoot() const;
  /// The order that counts here: its own or that of the canvas above.
  int Order() const;
  int Layer() const;  // sorting layer, likewise
  /// Render layer of an object below it: one of the default layer, such as a pooled view, is seen as the
  /// canvas is.
  int LayerOf(const engine::Object& object) const {
    return object.Layer() ? object.Layer() : Object().Layer();
  }
  /// The camera that shows it; none for an overlay, or when no camera sees its layer.
  Camera* SeenBy() const;
  /// Fits a root canvas to the screen and its camera. Every frame does it.
  void Fit();

  void Awake() override { Fit(); }
  void LateUpdate() override { Fit(); }

  DESCRIBE(Canvas, Component, FIELDS(mode, override_sorting, sorting_layer, sorting_order, reference, match),
           OPTIONAL(camera))
};

/// Fades and locks everything below it.
class CanvasGroup : public Component {
 public:
  CanvasGroup() { traits_ = kShapes; }
  float alpha = 1;
  bool takes_touches = true;
  bool ignore_parents = false;
  DESCRIBE(CanvasGroup, Component, FIELDS(alpha, takes_touches, ignore_parents))
};

/// Draws what lies below it in another place, without moving the objects.
class Nudge : public Component {
 public:
  Nudge() { traits_ = kShapes; }
  Vec2 by{0};           // in its object's units
  bool itself = false;  // moves its own object's picture as well
  DESCRIBE(Nudge, Component, FIELDS(by, itself))
};

/// Shows what lies below it only inside its own rectangle.
class Mask : public Component {
 public:
  Mask() { traits_ = kShapes; }
  DESCRIBE(Mask, Component)
};

}  // namespace engine
