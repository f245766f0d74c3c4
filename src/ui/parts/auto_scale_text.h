#pragma once

#include "engine/ui/text.h"

namespace Game {

/// Keeps a text, and those below it, as its template says: see AutoScaleText.
class IgnoreAutoScaleText : public engine::Component {
  DESCRIBE(IgnoreAutoScaleText, engine::Component)
};

/// Draws texts at twice their size and half their scale; the size tags of the language tables are made for
/// that. Acts once on each text; the object's name tells.
class AutoScaleText : public engine::Component {
 public:
  enum Axis { Horizontal, Vertical };

  void Start() override { AutoReSize(); }
  void AutoReSize();
  /// Does it to one text and fits its rectangle to the words along one axis. The size it then has, unscaled;
  /// (0, 0) when there is nothing to do.
  static engine::Vec2 AutoResize(engine::Text* text, Axis axis);
  /// Gives a text's rectangle a size in design pixels, whether it is drawn double or not.
  static void SetSize(engine::Text& text, engine::Vec2 size) { text.Object().SetSize(size / text.unit); }
  static void SetHeight(engine::Text& text, float height) { text.Object().SetHeight(height / text.unit); }

  DESCRIBE(AutoScaleText, engine::Component, METHODS(AutoReSize))
};

/// Lowers a text's size until it fits its box; never raises it again.
class AutoAdjustFontSize : public engine::Component {
 public:
  static constexpr float Min_Font_Size = 10;

  void Awake() override;
  void LateUpdate() override { OnTextChange(); }
  void OnTextChange();

 private:
  engine::Ref<engine::Text> text_;
  std::string fitted_;  // for these words and this size
  uint32_t size_version_ = 0;

  DESCRIBE(AutoAdjustFontSize, engine::Component)
};

}  // namespace Game
