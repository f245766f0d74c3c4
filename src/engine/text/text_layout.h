#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"
#include "engine/graphics/draw_list.h"

namespace engine {

/// Where a text stands in its box. Templates and messages use the numbers.
enum class TextAnchor {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

/// All that decides where the letters of a text stand.
struct TextStyle {
  std::string font;  // empty: the usual one; an unknown one is logged and drawn in the usual one
  float size = 20;   // design pixels, fractions allowed
  bool bold = false;
  bool italic = false;
  bool tags = true;  // <color=#rrggbb[aa]>, <size=N>, <b>, <i>; off for what players wrote
  bool wrap = true;  // off: only the text's own line ends break it
  TextAnchor anchor = TextAnchor::UpperLeft;
  float line_spacing = 1;
  float best_fit_min = 0;  // above 0: `size` shrinks down to this until the text fits its box
  bool ellipsis = false;   // ends what does not fit with "..."; otherwise it runs over the box
  bool operator==(const TextStyle&) const = default;
};

/// All that can change without moving a letter.
struct TextPaint {
  Color color;        // tags replace it and keep its alpha
  float outline = 0;  // width of the ink line along the letters' edges, half of it outside; a fifth of the
                      // size makes letters readable over pictures
  Color outline_color{0.141f, 0.102f, 0.149f, 1};
  Vec2 shadow{0};  // offset of a shadow; (0, 0) for none
  Color shadow_color{0.141f, 0.102f, 0.149f, 0.5f};
  int letters = -1;  // only so many are drawn, tags and line ends not counted; -1: all
  MaterialPtr material;
};

/// A text laid out in a box. Keep one beside each text and call `Set` before every use: it does nothing while
/// nothing has changed, and drawing then only copies quads.
/// Places are in the units of the box, y up. Characters count as code points of the whole text, tags
/// included.
class TextLayout {
 public:
  TextLayout();
  ~TextLayout();
  TextLayout(TextLayout&&) noexcept;
  TextLayout& operator=(TextLayout&&) noexcept;

  /// True when the layout has changed.
  bool Set(std::string_view text, const TextStyle& style, Rect box);

  struct Line {
    int first = 0, count = 0;  // characters, with the line end or blank that closes it
    Rect rect;
  };
  std::span<const Line> Lines() const;
  /// What the lines take up, without the rest of the box.
  Vec2 Size() const;
  float FontSize() const;  // after best fit
  int Characters() const;
  int Letters() const;  // those that are drawn one after another by `TextPaint::letters`
  /// The place of a character: its advance wide, its line high. Tags are empty rectangles where they stand;
  /// the one after the last is where a caret at the end belongs.
  Rect CharacterRect(int index) const;
  /// The gap between characters that is nearest to a point: 0 is before the first one.
  int CaretAt(Vec2 point) const;

  void Draw(DrawList& out, const TextPaint& paint) const;

 private:
  struct Data;
  std::unique_ptr<Data> data_;
};

/// Width of the text when only its own line ends break it.
float PreferredWidth(std::string_view text, const TextStyle& style);
/// Height of the text in a box of this width.
float PreferredHeight(std::string_view text, const TextStyle& style, float width);

/// Makes a font known by its name, from the bytes of a font file. False when they are none (logged).
bool AddFont(std::string name, std::string bytes);

}  // namespace engine
