#pragma once

#include "engine/core/component.h"
#include "engine/graphics/draw_list.h"

namespace engine {

/// Base of everything visible: widgets, world sprites, particles, lines.
///
/// One global order for all of them: cameras by depth, then sorting layer, sorting order, tree order. Below a
/// canvas the canvas gives layer and order to widgets; elsewhere, and for `own_sorting`, their own count.
class Drawable : public Component {
 public:
  Drawable() { traits_ = kDraws; }

  Color color;
  MaterialPtr material;
  int sorting_layer = 0;  // see SortingLayer
  int sorting_order = 0;
  bool own_sorting =
      false;  // set by renderers of the world, which may stand below a canvas: sprites, particles

  /// Adds its triangles; `out` has place, tint and clip set.
  virtual void Draw(DrawList& out) = 0;

  DESCRIBE(Drawable, Component, FIELDS(color, material, sorting_layer, sorting_order))
};

/// Sorting layers from back to front: "Default", "FX", "UI", "UITOP".
int SortingLayer(std::string_view name);

}  // namespace engine
