#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/signal.h"
#include "engine/text/text_layout.h"
#include "engine/ui/graphic.h"

namespace engine {

/// "center", "left", "upper right", "lower center", or the number.
bool Parse(std::string_view text, TextAnchor& out);

/// Finds the words for a key of the language tables. In a template, text="@mail_delete" asks for them.
void SetWordSource(std::function<std::string(std::string_view key)> source);

/// Words in its object's rectangle.
class Text : public Graphic {
 public:
  Text() { takes_touches = false; }

  std::string text;
  std::string font;
  float font_size = 20;
  bool bold = false;
  bool italic = false;
  bool tags = true;  // <color=..>, <size=..>, <b>, <i>; off for what players wrote
  bool wrap = true;
  TextAnchor align = TextAnchor::MiddleLeft;
  float line_spacing = 1;
  float best_fit_min = 0;  // above 0: shrinks down to this size until it fits
  bool ellipsis = false;
  float outline = 0;
  Color outline_color{0.141f, 0.102f, 0.149f, 1};
  Vec2 shadow{0};
  Color shadow_color{0.141f, 0.102f, 0.149f, 0.5f};
  int letters = -1;  // only so many are drawn; -1: all

  /// Design pixels on one of its own units. A text that is drawn at double size and half scale has 0.5 here,
  /// so that what it measures stays in design pixels.
  float unit = 1;

  /// The same words change nothing.
  void SetText(std::string_view words);
  /// After SetText has changed the words.
  Signal<> OnTextChanged;

  /// In one line; in a box as wide as its rectangle. In design pixels.
  float PreferredWidth() const;
  float PreferredHeight() const;
  float PreferredHeight(float width) const;

  void Awake() override;
  /// Asks for the words of its key, in the language of now. A text that code has set since stays.
  void OnEnable() override;

  TextStyle Style() const;
  /// Laid out as it is drawn, in its own units.
  const TextLayout& Layout();

  void Draw(DrawList& out) override;

  DESCRIBE(Text, Graphic,
           FIELDS(text, font, font_size, bold, italic, tags, wrap, align, line_spacing, best_fit_min,
                  ellipsis, outline, outline_color, shadow, shadow_color, letters, unit))

 protected:
  /// What is laid out and drawn; the text itself unless a class makes something else of it.
  virtual const std::string& Words() const { return text; }

 private:
  /// The last answer to "how large": layouts ask in every frame.
  struct Measure {
    std::string text;
    TextStyle style;
    float width = -1, height = -1, for_width = -1;
  };
  Measure& Measured() const;

  std::string key_, found_;  // "@key" of the template, and the words found for it
  TextLayout layout_;
  mutable std::unique_ptr<Measure> measure_;
};

}  // namespace engine
