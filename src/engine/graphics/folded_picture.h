#pragma once

#include "engine/graphics/drawable.h"

namespace engine {

/// A paper picture in the world with two folds: one down its middle, one across. Its back is bare paper.
class FoldedPicture : public Drawable {
 public:
  FoldedPicture() { own_sorting = true; }

  SpritePtr sprite;
  float waist = -0.25f;               // height of the fold across, in local units from the middle
  float bow = 0;                      // degrees by which the upper part bends forward over it
  float close = 0;                    // degrees by which both sides shut like a book; 90 is edge on
  Color back{0.96f, 0.91f, 0.8f, 1};  // of the paper

  void Draw(DrawList& out) override;

  DESCRIBE(FoldedPicture, Drawable, FIELDS(sprite, waist, bow, close, back))
};

}  // namespace engine
