#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/core/math.h"
#include "engine/core/object.h"

// What a hint of the tutorial shows, part by part. Anchors are min x, min y, max x, max y.

namespace Game {

struct TutorialTextField {
  std::string Content;
  std::string VocalPath;  // may be empty
  engine::Vec2 Position{0};
  std::array<float, 4> Anchors{0.5f, 0.5f, 0.5f, 0.5f};
  engine::Vec2 Pivot{0.5f};
};

struct TutorialColoredTextField {
  TutorialTextField TextField;
  std::optional<engine::Color> BackgroundColor, FontColor;
};

enum class ArrowAlignment { Left = 1, Bottom, Right, Top };  // the side of the text on which the arrow sits
enum class ArrowDirection { Left = 1, Down, Right, Up };     // where it points
struct TutorialArrowedTextField {
  TutorialTextField TextField;
  ::Game::ArrowAlignment ArrowAlignment{};
  ::Game::ArrowDirection ArrowDirection{};
};

enum class EmotionAlignment { Left = 1, Right };
enum class MoveDirection { LeftToRight = 1, RightToLeft };
/// The guide speaks.
struct TutorialEmotionField {
  TutorialTextField TextField;
  std::string EmotionIconPath;  // his face; empty: none
  ::Game::EmotionAlignment EmotionAlignment{};
  ::Game::MoveDirection MoveDirection{};
};

/// A template without class, over the screen.
struct Tutorial2DDecoratedField {
  std::string Path;
  engine::Vec2 Position{0};
  std::array<float, 4> Anchors{0.5f, 0.5f, 0.5f, 0.5f};
  engine::Vec2 Pivot{0.5f};
};
struct Tutorial2DDecoratedTextField {
  TutorialColoredTextField ColoredTextField;
  Tutorial2DDecoratedField Decorated2DField;
};
struct Tutorial2DDecoratedEmotionCompositeField {
  TutorialEmotionField EmotionField;
  Tutorial2DDecoratedField Decorated2DField;
};
struct Tutorial3DDecoratedEmotionCompositeField {
  TutorialEmotionField EmotionField;
  std::string EffectPath;
  engine::Ref<engine::Object> EffectParent;  // may be none
  bool AsFirstSibling = false;               // behind its siblings
};

enum class TutorialArrowType { Style1, Style2 };
struct Tutorial2DDecoratedEmotionArrowTextCompositeField {
  Tutorial2DDecoratedEmotionCompositeField Decorated2DEmotionCompositeField;
  TutorialArrowedTextField ArrowedTextField;
  TutorialArrowType ArrowType{};
};
struct Tutorial3DDecoratedEmotionArrowTextCompositeField {
  Tutorial3DDecoratedEmotionCompositeField Decorated3DEmotionCompositeField;
  TutorialArrowedTextField ArrowedTextField;
  TutorialArrowType ArrowType{};
};
struct TutorialMixedDecoratedEmotionTextCompositeField {
  Tutorial3DDecoratedEmotionCompositeField Decorated3DEmotionCompositeField;
  Tutorial2DDecoratedTextField Decorated2DTextField;
};

}  // namespace Game
