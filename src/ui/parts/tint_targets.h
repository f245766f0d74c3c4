#pragma once

#include <vector>

#include "engine/core/object.h"
#include "engine/graphics/drawable.h"

namespace Game {

/// The pictures that a colour animation paints.
class TintTargets {
 public:
  enum Type { ColorOnly, ColorInImage, ColorInRawImage, ColorInSpriteRender, ColorInMeshRender };

  /// Those of one kind on the object, or also below it as far as active. None on a single object: the old
  /// ones stay.
  void Collect(const engine::Object& object, Type type, bool with_children);
  void Paint(engine::Color color) const;

 private:
  std::vector<engine::Ref<engine::Drawable>> drawables_;
};

}  // namespace Game
