#pragma once

#include "engine/graphics/sprite.h"
#include "engine/ui/graphic.h"

namespace engine {

/// Where the shown part of a partly filled picture begins. Round: clockwise from the top.
enum class FillFrom { Left, Right, Bottom, Top, Round };
bool Parse(std::string_view text, FillFrom& out);  // "left" or its number

/// A picture over its object's rectangle; without one, a plain sheet of its colour. Panels and other
/// stretching pictures keep their corners. What is clear takes touches all the same.
class Image : public Graphic {
 public:
  SpritePtr sprite;
  SpritePtr override_sprite;  // shown in its place while set; buttons show their states so
  bool keep_shape = false;    // as large as fits, in the picture's own proportions
  bool cover = false;  // the same, but as large as it takes to leave no gap: for what lies behind a screen
  float fill = 1;      // the part that is shown, from 0 to 1
  FillFrom fill_from = FillFrom::Left;

  /// As large as its picture.
  void SetNativeSize();

  void Draw(DrawList& out) override;

  DESCRIBE(Image, Graphic, FIELDS(sprite, keep_shape, cover, fill, fill_from))
};

/// Any texture, or a part of one, over its object's rectangle.
class RawImage : public Graphic {
 public:
  TexturePtr texture;
  Rect uv{{0, 0}, {1, 1}};  // shares of the texture, from its lower left corner

  void SetNativeSize();
  void Draw(DrawList& out) override;

  DESCRIBE(RawImage, Graphic)
};

}  // namespace engine
