/*
 * Turns a text with tags into placed letters for a box, then into stamps from the atlas for one
 * scale. Set reads the text, finds the size, fills the rows and places the characters, in this
 * order, as each step builds on the one before; the queries only read the result. Draw makes the
 * stamps anew when the scale, the outline, the number of letters or the atlas has changed, and
 * colours them anew when only the colours have. Widths are kept for size 1, so another size or box
 * needs no new reading.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/text/fonts.h"
#include "engine/text/line_breaks.h"
#include "engine/text/text_tags.h"
#include "engine/text/utf8.h"

namespace engine {
namespace {

constexpr float kSlack = 0.01f;  // what rounding may add to a width
// Wider than any row: the limit when nothing wraps, and the first distance to beat in CaretAt.
constexpr float kUnlimited = 1e9f;

bool IsBlank(char32_t character) {
  return character == U' ' || character == U'\t' || character == U'\n' || character == U'\r' ||
         character == U'\u3000';
}

// The tolerance is a share of b, so with b at 0 only 0 itself matches.
bool SameScale(float a, float b) {
  return std::abs(a - b) <= 1e-4f * b;
}

}  // namespace

// Draw is const but changes the picture in here, which the pointer to the data allows.
struct TextLayout::Data {
  // --- what was asked for
  std::string text;
  TextStyle style;
  Rect box;
  // False until the first Set, so that even an empty text is laid out once.
  bool laid_out = false;

  // --- the text
  std::u32string characters;
  TaggedText tagged;
  int font = 0;
  std::vector<uint32_t> shown;  // the characters that belong to no tag
  std::vector<float> widths;    // of each of them, for size 1
  std::vector<bool> breaks;     // a line may begin before it
  bool knows_breaks = false;

  // --- the layout; x from the left edge of the box, y down from its upper edge
  struct Row {
    size_t first, end;  // places in `shown`
    float x, top, width, ascent, descent;

    float Bottom() const { return top + ascent + descent; }
  };
  struct Placed {
    float x = 0, width = 0;
    int row = 0;
  };
  float size = 0;
  std::vector<float> starts;  // of each shown character, as if all stood in one row; one more at the end
  std::vector<Row> rows;
  std::vector<Placed> placed;  // of every character, and the end
  std::vector<Line> lines;
  Vec2 extent{0};
  struct Letter {
    Fonts::Letter letter;
    uint16_t ink;
    float x, base;
  };
  std::vector<Letter> letters;
  // Counts blanks and what an ellipsis hides, but not line ends.
  int letter_count = 0;

  // --- the picture, made for one scale
  struct Layer {
    TexturePtr page;
    std::vector<DrawList::Stamp> stamps;
    std::vector<uint16_t> inks;  // of each stamp
    bool outline = false;
  };
  std::vector<Layer> layers;  // outlines first
  // 0 stands for no usable picture and makes the next Draw build one.
  float made_for = 0, last_scale = 0;
  uint32_t resets = 0;
  float made_outline = -1;
  int made_letters = -2;
  struct Colors {
    Color fill, outline, shadow, top, bottom;
    bool operator==(const Colors&) const = default;
  } colors;
  // False after new stamps were made, because they come without colours.
  bool colored = false;
  // A copy of a layer in the shadow's colour, kept here only to reuse its memory.
  std::vector<DrawList::Stamp> shadow;

  float SizeOf(uint16_t ink) const {
    const float own = tagged.kinds[ink].size;
    // A tag's size shrinks with the text: 30 within style size 20 becomes 15 when the best fit is
    // 10.
    return own > 0 ? own * size / style.size : size;
  }

  void Read() {
    characters.clear();
    ToCharacters(text, characters);
    tagged.Read(characters, style.tags);
    font = Fonts::Get().Find(style.font);
    shown.clear();
    widths.clear();
    for (uint32_t i = 0; i < characters.size(); ++i) {
      // Characters of tags get no width and no place in `shown`, so rows and breaks never see
      // them.
      if (tagged.inks[i] == TaggedText::kTag) continue;
      const char32_t character = characters[i];
      shown.push_back(i);
      widths.push_back(character == U'\n' || character == U'\r' ? 0
                       : character == U'\t'                     ? 4 * Fonts::Get().Look(font, U' ').advance
                                                                : Fonts::Get().Look(font, character).advance);
    }
    knows_breaks = false;
  }

  // The breaks are looked for only when a row gets too wide, and once for each text, since they
  // don't depend on the size. `place` counts in `shown` and must lie before its end.
  bool MayBreakBefore(size_t place) {
    if (!knows_breaks) {
      std::u32string visible;
      visible.reserve(shown.size());
      for (uint32_t i : shown) visible.push_back(characters[i]);
      FindLineBreaks(visible, breaks);
      KeepTermsWhole();
      knows_breaks = true;
    }
    return breaks[place];
  }

  /// Chinese may break anywhere, but a short piece in bold letters is a term: it stays in one line.
  void KeepTermsWhole() {
    constexpr size_t kLongest = 5;
    for (size_t first = 0, end = 0; first < shown.size(); first = end) {
      const uint16_t ink = tagged.inks[shown[first]];
      for (end = first + 1; end < shown.size() && tagged.inks[shown[end]] == ink;) ++end;
      // The break before the first character stays, so the term can move to the next line as a
      // whole. A run at places 4 to 6 loses the breaks at 5 and 6.
      if (tagged.kinds[ink].bold && end - first <= kLongest)
        std::fill(breaks.begin() + static_cast<std::ptrdiff_t>(first) + 1,
                  breaks.begin() + static_cast<std::ptrdiff_t>(end), false);
    }
  }

  /// Breaks the text into rows at the present size. False when a word had to be torn.
  bool FillRows() {
    rows.clear();
    starts.resize(shown.size() + 1);
    float x = 0;
    for (size_t i = 0; i < shown.size(); ++i) {
      // With running sums the width of any stretch is one subtraction.
      starts[i] = x;
      x += widths[i] * SizeOf(tagged.inks[shown[i]]);
    }
    starts[shown.size()] = x;

    // Without wrapping or without a width only line ends begin a new row.
    const float limit = style.wrap && box.size.x > 0 ? box.size.x + kSlack : kUnlimited;
    bool whole = true;
    size_t first = 0;
    const auto close = [&](size_t end) {
      rows.push_back({first, end, 0, 0, 0, 0, 0});
      first = end;
    };
    for (size_t i = 0; i < shown.size(); ++i) {
      const char32_t character = characters[shown[i]];
      if (character == U'\n') {
        // The line end belongs to the row it closes. A text that ends with one gets an empty row
        // after it.
        close(i + 1);
      } else if (starts[i + 1] - starts[first] > limit && i > first && !IsBlank(character)) {
        // Goes back from the character that sticks out to the nearest place where a line may
        // begin. If there is none in this row, the word is torn right before this character, and
        // best fit hears of it through `whole`.
        size_t at = i;
        while (at > first && !MayBreakBefore(at)) --at;
        whole = whole && at > first;
        close(at > first ? at : i);
        // Steps back so that the loop tests the same character again against the new row. A
        // character that stands alone is left as it is, however wide, or this would never end.
        if (starts[i + 1] - starts[first] > limit && i > first) --i;  // the rest is still too wide
      }
    }
    // Closes the last row, and for an empty text an empty one, so there is always at least one
    // row.
    close(shown.size());

    float top = 0;
    extent = Vec2(0);
    for (Row& row : rows) {
      size_t last = row.end;
      while (last > row.first && IsBlank(characters[shown[last - 1]])) --last;
      // Blanks at the end hang over the edge: they stay in the row but don't count for its width,
      // which would shift centred or right-aligned text.
      row.width = starts[last] - starts[row.first];
      float tallest = 0;
      for (size_t i = row.first; i < row.end; ++i) tallest = std::max(tallest, SizeOf(tagged.inks[shown[i]]));
      // An empty row has no letter to measure and takes the height of the basic size.
      if (row.first == row.end) tallest = size;
      row.top = top;
      row.ascent = Fonts::Get().Ascent(font) * tallest;
      row.descent = Fonts::Get().Descent(font) * tallest;
      // The extent ends below the last row's letters, without the gap that would follow.
      extent = {std::max(extent.x, row.width), top + row.ascent + row.descent};
      top += (row.ascent + row.descent + Fonts::Get().LineGap(font) * tallest) * style.line_spacing;
    }
    return whole;
  }

  // Takes the style's size if it fits, else halves the range between the smallest and the largest
  // until a quarter is left. Between 10 and 20 it tries 15 first and needs six tries. The smallest
  // size is used even when it does not fit either.
  void FindSize() {
    size = style.size;
    const auto fits = [&] {
      // FillRows must come first, as it sets the extent that is compared.
      return FillRows() && extent.x <= box.size.x + kSlack && extent.y <= box.size.y + kSlack;
    };
    if (style.best_fit_min <= 0 || fits()) {
      if (style.best_fit_min <= 0) FillRows();
      return;
    }
    float low = std::min(style.best_fit_min, style.size), high = style.size;
    while (high - low > 0.25f) {
      size = (low + high) / 2;
      (fits() ? low : high) = size;
    }
    size = low;
    // The last try may have been a size that did not fit, so the rows are filled again for the one
    // chosen.
    FillRows();
  }

  /// How many rows are drawn: with an ellipsis those that fit, but one at least.
  size_t CountSeenRows() const {
    size_t seen = rows.size();
    if (style.ellipsis && box.size.y > 0)
      while (seen > 1 && rows[seen - 1].Bottom() > box.size.y + kSlack) --seen;
    return seen;
  }

  /// Places every character; what an ellipsis replaces is not drawn.
  void Place() {
    const int anchor = static_cast<int>(style.anchor);
    // The anchor counts row by row through a grid of three by three: 5 gives across 1 and down
    // 0.5, the right edge at half height.
    const float across = static_cast<float>(anchor % 3) / 2, down = static_cast<float>(anchor / 3) / 2;
    const size_t seen_rows = CountSeenRows();
    const bool cut = seen_rows < rows.size();
    // Only the rows that are seen count for the height, so that they are what the anchor aligns.
    if (cut) extent.y = rows[seen_rows - 1].Bottom();
    const float shift = (box.size.y - extent.y) * down;

    placed.assign(characters.size() + 1, {});
    letters.clear();
    lines.clear();
    letter_count = 0;
    for (size_t r = 0; r < rows.size(); ++r) {
      Row& row = rows[r];
      // Changes the rows in place, so Place may run only once after each FillRows.
      row.top += shift;
      size_t end = row.end;
      const bool last_seen = r + 1 == seen_rows;
      // Without wrapping each row that is too wide ends in dots of its own, not just the last one.
      const bool too_wide =
          style.ellipsis && !style.wrap && box.size.x > 0 && row.width > box.size.x + kSlack;
      const Fonts::Letter& dot = Fonts::Get().Look(font, U'.');
      const float dots = 3 * dot.advance * size;
      const bool ends_in_dots = r < seen_rows && ((last_seen && cut) || too_wide);
      if (ends_in_dots) {
        const float room = box.size.x - dots;
        const auto is_left_out = [](char32_t c) { return IsBlank(c) || c == U'.' || c == U','; };
        // Drops characters until the dots have room and no blank, full stop or comma stands before
        // them: "yes, " becomes "yes...". In a box narrower than the dots only these remain.
        while (end > row.first &&
               (is_left_out(characters[shown[end - 1]]) || starts[end] - starts[row.first] > room))
          --end;
        row.width = starts[end] - starts[row.first] + dots;
      }
      row.x = (box.size.x - row.width) * across;
      const float base = row.top + row.ascent;
      for (size_t i = row.first; i < row.end; ++i) {
        const uint32_t character = shown[i];
        const float x = row.x + starts[i] - starts[row.first];
        // Hidden characters get a place as well, so that carets and rectangles work for every
        // index.
        placed[character] = {x, starts[i + 1] - starts[i], static_cast<int>(r)};
        const char32_t code = characters[character];
        if (code == U'\n' || code == U'\r') continue;
        ++letter_count;
        if (i >= end || r >= seen_rows) continue;
        // Blanks are kept as letters so that the number of visible letters counts them like
        // letter_count does. A tab is drawn as a space, since a font may have no glyph for it.
        letters.push_back(
            {Fonts::Get().Look(font, IsBlank(code) ? U' ' : code), tagged.inks[character], x, base});
      }
      for (int i = 3; i > 0 && ends_in_dots; --i)
        letters.push_back({dot, 0, row.x + row.width - static_cast<float>(i) * dot.advance * size, base});
      const auto place = [&](size_t i) {
        return static_cast<int>(i < shown.size() ? shown[i] : characters.size());
      };
      // The lines cover the text without gaps: the first begins at 0 and the last goes to the end,
      // so tags there belong to a line too.
      const int from = r == 0 ? 0 : place(row.first);
      const int to = r + 1 == rows.size() ? static_cast<int>(characters.size()) : place(row.end);
      // Rows are measured down from the upper edge, but a rectangle begins at its lower left
      // corner, so y is turned round.
      lines.push_back({from,
                       to - from,
                       {{box.min.x + row.x, box.Max().y - row.top - row.ascent - row.descent},
                        {row.width, row.ascent + row.descent}}});
    }
    PlaceTags();
  }

  /// Without width, where the next character stands; the end after the last one.
  void PlaceTags() {
    const Row& last = rows.back();
    Placed next{last.x + starts[last.end] - starts[last.first], 0, static_cast<int>(rows.size()) - 1};
    // Goes backwards, so each tag, also one of several in a row, takes the place of the next
    // character that is shown.
    for (size_t i = placed.size(); i-- > 0;) {
      const bool is_tag = i < characters.size() && tagged.inks[i] == TaggedText::kTag;
      if (is_tag || i == characters.size())
        placed[i] = next;
      else
        next = {placed[i].x, 0, placed[i].row};
    }
  }

  void MakePicture(float scale, float outline, int visible) {
    // Layers are emptied but kept, with their pages and their memory.
    for (Layer& layer : layers) {
      layer.stamps.clear();
      layer.inks.clear();
    }
    // A negative number shows all letters; otherwise the first ones, in the order that Place added
    // them.
    const auto count = visible < 0 ? letters.size() : std::min(static_cast<size_t>(visible), letters.size());
    for (const bool is_outline : {true, false}) {
      if (is_outline && outline <= 0) continue;
      for (size_t i = 0; i < count; ++i) {
        const Letter& letter = letters[i];
        const Ink& ink = tagged.kinds[letter.ink];
        const LetterLook look{SizeOf(letter.ink) * scale, style.bold || ink.bold, style.italic || ink.italic,
                              is_outline ? outline / 2 * scale : 0};
        // Wide letters keep whole steps between them; narrow ones need finer ones for an even rhythm.
        const float pen = letter.x * scale;
        // Splits the pen into a whole pixel and quarters. 10.3 gives 41 quarters, pixel 10 and
        // phase 1; -0.3 gives -1, pixel -1 and phase 3, which is again -0.25. Shift and mask round
        // down below zero, where a division would not.
        const int quarters = static_cast<int>(std::lround(pen * 4));
        const bool fine = letter.letter.advance < 0.9f;
        const int pixel = fine ? quarters >> 2 : static_cast<int>(std::lround(pen));
        const LetterPicture& picture = Fonts::Get().Draw(letter.letter, look, fine ? quarters & 3 : 0);
        if (!picture.spot) continue;
        // The base line is rounded to a whole pixel, so all letters of a row stand level. It is
        // negative because stamps count upwards from the upper edge of the box.
        const Vec2 from = Vec2(pixel, -std::lround(letter.base * scale)) + picture.from;
        Layer& layer = LayerOf(picture.spot->page, is_outline);
        layer.stamps.push_back({from, from + picture.size, {picture.spot->from, picture.size}, 0, 0});
        layer.inks.push_back(letter.ink);
      }
    }
    made_for = scale;
    made_outline = outline;
    made_letters = visible;
    resets = Atlas::Get().Resets();
    colored = false;
  }

  Layer& LayerOf(const TexturePtr& page, bool is_outline) {
    for (Layer& layer : layers)
      if (layer.page == page && layer.outline == is_outline) return layer;
    // New outline layers go before the first fill layer, so that no outline covers a neighbouring
    // letter. The reference that is returned holds only until the next layer is added.
    const auto place = is_outline ? std::ranges::find(layers, false, &Layer::outline) : layers.end();
    return *layers.insert(place, Layer{page, {}, {}, is_outline});
  }

  void Paint(const Colors& wanted) {
    if (colored && colors == wanted) return;
    colors = wanted;
    colored = true;
    const bool fades = !(colors.top == Color::White && colors.bottom == Color::White);
    // Needs a row; Draw returns early when there are no letters.
    const float upper = rows.front().top * made_for, height = std::max(extent.y * made_for, 1.0f);
    const auto at = [&](const Color& color, float y) {
      if (!fades) return PackColor(color);
      // With the text's top at 10 and a height of 40, a stamp's edge at y -30 is halfway down:
      // 0.5.
      const float part = std::clamp((-y - upper) / height, 0.0f, 1.0f);  // 0 at the top
      const auto mix = [part](float top, float bottom) { return top + (bottom - top) * part; };
      return PackColor(
          {color.r * mix(colors.top.r, colors.bottom.r), color.g * mix(colors.top.g, colors.bottom.g),
           color.b * mix(colors.top.b, colors.bottom.b), color.a * mix(colors.top.a, colors.bottom.a)});
    };
    for (Layer& layer : layers) {
      for (size_t i = 0; i < layer.stamps.size(); ++i) {
        DrawList::Stamp& stamp = layer.stamps[i];
        const Ink& ink = tagged.kinds[layer.inks[i]];
        Color color = layer.outline ? colors.outline : colors.fill;
        // A tag's colour replaces that of the fill but still fades with its alpha. The outline
        // keeps its own colour and only takes over the tag's alpha.
        if (ink.colored)
          color = layer.outline ? color.WithAlpha(color.a * ink.color.a)
                                : ink.color.WithAlpha(ink.color.a * color.a);
        // The gradient runs over the height of the whole text, so each letter gets the colours for
        // its own upper and lower edge. Outlines stay plain.
        stamp.top = layer.outline ? PackColor(color) : at(color, stamp.max.y);
        stamp.bottom = layer.outline || !fades ? stamp.top : at(color, stamp.min.y);
      }
    }
  }
};

TextLayout::TextLayout() : data_(std::make_unique<Data>()) {}
TextLayout::~TextLayout() = default;
TextLayout::TextLayout(TextLayout&&) noexcept = default;
TextLayout& TextLayout::operator=(TextLayout&&) noexcept = default;

bool TextLayout::Set(std::string_view text, const TextStyle& style, Rect box) {
  Data& data = *data_;
  const bool same_text = data.laid_out && data.text == text && data.style == style;
  if (same_text && data.box.min == box.min && data.box.size == box.size) return false;
  data.box = box;
  // When only the box has moved or changed its size, the characters, widths and breaks are still
  // right and are kept.
  if (!same_text) {
    data.text = text;
    data.style = style;
    data.Read();
  }
  data.laid_out = true;
  data.FindSize();
  data.Place();
  // The stamps belong to the old places; 0 makes Draw replace them.
  data.made_for = 0;
  return true;
}

std::span<const TextLayout::Line> TextLayout::Lines() const {
  return data_->lines;
}

Vec2 TextLayout::Size() const {
  return data_->extent;
}

float TextLayout::FontSize() const {
  return data_->size;
}

int TextLayout::Characters() const {
  return static_cast<int>(data_->characters.size());
}

int TextLayout::Letters() const {
  return data_->letter_count;
}

Rect TextLayout::CharacterRect(int index) const {
  const Data& data = *data_;
  if (data.placed.empty()) return {};
  // An index below 0 gives the first character, one beyond the text the end, which has a place
  // without width.
  const auto& place = data.placed[std::clamp<size_t>(std::max(index, 0), 0, data.placed.size() - 1)];
  const auto& row = data.rows[place.row];
  return {{data.box.min.x + place.x, data.box.Max().y - row.top - row.ascent - row.descent},
          {place.width, row.ascent + row.descent}};
}

int TextLayout::CaretAt(Vec2 point) const {
  const Data& data = *data_;
  if (data.rows.empty()) return 0;
  const float x = point.x - data.box.min.x, y = data.box.Max().y - point.y;
  // A point above the text falls into the first row, one below it into the last.
  size_t r = 0;
  while (r + 1 < data.rows.size() && y >= data.rows[r + 1].top) ++r;
  const Line& line = data.lines[r];
  int end = line.first + line.count;
  // The place behind the blank that ends a row is where the next row begins, so the caret stops
  // before the blank.
  if (r + 1 < data.lines.size() && line.count > 0 && IsBlank(data.characters[end - 1])) --end;
  int best = line.first;
  float distance = kUnlimited;
  for (int i = line.first; i <= end; ++i) {
    // The gap behind the last character of a row belongs to that row, not to the next.
    const auto& place = data.placed[i];
    // The index at the end of the line may already stand in the next row, or be the end of the
    // text; its gap is then the right edge of the character before.
    const bool behind = place.row != static_cast<int>(r);
    const float gap = behind ? data.placed[i - 1].x + data.placed[i - 1].width : place.x;
    if (std::abs(gap - x) >= distance) continue;
    distance = std::abs(gap - x);
    best = i;
  }
  return best;
}

void TextLayout::Draw(DrawList& out, const TextPaint& paint) const {
  Data& data = *data_;
  const float alpha = out.tint.a;
  if (data.letters.empty() || paint.color.a * alpha <= 0) return;

  // While the scale changes, the last letters are stretched; they are drawn anew when it rests.
  const float scale = out.PixelsPerUnit();
  // The scale rests when two draws in a row have the same one. A picture made for 1 is stretched
  // at the first draw with 1.2 and made anew at the second. Below 0.6 or above 1.5 times its scale
  // it is replaced at once.
  const bool rests = SameScale(scale, data.last_scale);
  data.last_scale = scale;
  const float ratio = data.made_for > 0 ? scale / data.made_for : 0;
  const bool outdated = data.resets != Atlas::Get().Resets() || data.made_outline != paint.outline ||
                        data.made_letters != paint.letters || ratio < 0.6f || ratio > 1.5f ||
                        (rests && !SameScale(scale, data.made_for));
  if (outdated) data.MakePicture(scale, paint.outline, paint.letters);

  const auto faded = [alpha](Color color) { return color.WithAlpha(color.a * alpha); };
  // Outline and shadow also take the alpha of the main colour, so that all three fade out
  // together.
  Data::Colors colors{faded(paint.color),
                      faded(paint.outline_color.WithAlpha(paint.outline_color.a * paint.color.a)),
                      faded(paint.shadow_color.WithAlpha(paint.shadow_color.a * paint.color.a))};
  if (paint.material && paint.material->name == "gradient") {
    const Vec4 &top = paint.material->params[0], &bottom = paint.material->params[1];
    colors.top = {top.x, top.y, top.z, top.w};
    colors.bottom = {bottom.x, bottom.y, bottom.z, bottom.w};
  }
  data.Paint(colors);

  // Stamps count from the upper left corner of the box, so a text that moves with its origin needs
  // no new ones.
  const Vec2 origin{data.box.min.x, data.box.Max().y};
  if (paint.shadow != Vec2(0)) {
    const uint32_t color = PackColor(colors.shadow);
    for (const Data::Layer& layer : data.layers) {
      // The shadow is cast by the outline when there is one, else by the fill; both together would
      // darken it twice where it is translucent.
      if (layer.outline != (paint.outline > 0)) continue;
      data.shadow = layer.stamps;
      for (DrawList::Stamp& stamp : data.shadow) stamp.top = stamp.bottom = color;
      out.Stamps(data.shadow, origin + paint.shadow, data.made_for, layer.page, paint.material);
    }
  }
  // Comes after all shadows, so none falls on a letter, and draws the outlines before the fills.
  for (const Data::Layer& layer : data.layers)
    out.Stamps(layer.stamps, origin, data.made_for, layer.page, paint.material);
}

float PreferredWidth(std::string_view text, const TextStyle& style) {
  TextStyle free = style;
  // With wrapping, best fit and ellipsis off, the empty box has no influence and the widest row
  // remains.
  free.wrap = false;
  free.best_fit_min = 0;
  free.ellipsis = false;
  TextLayout layout;
  layout.Set(text, free, {});
  return layout.Size().x;
}

float PreferredHeight(std::string_view text, const TextStyle& style, float width) {
  TextStyle free = style;
  // The box has no height, so best fit would find nothing that fits and shrink the text to its
  // smallest size.
  free.best_fit_min = 0;
  free.ellipsis = false;
  TextLayout layout;
  layout.Set(text, free, {Vec2(0), {width, 0}});
  return layout.Size().y;
}

bool AddFont(std::string name, std::string bytes) {
  return Fonts::Get().Add(std::move(name), std::move(bytes));
}

}  // namespace engine
