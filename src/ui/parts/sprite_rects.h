#pragma once

#include "engine/ui/image.h"

namespace Game {

/// Tells an image's material where its picture lies in the texture it is drawn from: left, top, width and
/// height as shares of the texture, in the material's last parameter. For shaders that work on the picture as
/// a whole.
class ImageRect : public engine::Component {
 public:
  engine::Ref<engine::Image> image;  // that of its own object when the template names none
  engine::MaterialPtr material;      // the image gets a copy of its own
  engine::Vec4 rectData{0};

  void Awake() override;
  void LateUpdate() override;

  DESCRIBE(ImageRect, engine::Component, FIELDS(material), OPTIONAL(image))
};

/// The same in the image's colour, for shaders that read it from there.
class ImageRectColor : public engine::Component {
 public:
  engine::Ref<engine::Image> image;

  void Awake() override;
  void LateUpdate() override;

  DESCRIBE(ImageRectColor, engine::Component, OPTIONAL(image))
};

}  // namespace Game
