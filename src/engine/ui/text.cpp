/*
 * Holds the words and their style, looks up words for "@key" texts, and answers how large they are
 * or draws them. Awake takes the key out of the template's text and OnEnable replaces it with
 * words from the shared source. Measuring and drawing both go through Words(), so a subclass that
 * alters it changes size and picture alike.
 */
#include "engine/ui/text.h"

#include "engine/core/object.h"
#include "engine/ui/names.h"

namespace engine {

DESCRIBED(Text)
namespace {

std::function<std::string(std::string_view)> g_words;

}  // namespace

// Texts already on screen keep their words; they ask the new source when they are next enabled.
void SetWordSource(std::function<std::string(std::string_view)> source) {
  g_words = std::move(source);
}

bool Parse(std::string_view text, TextAnchor& out) {
  if (text == "left") text = "middle left";
  if (text == "center") text = "middle center";
  if (text == "right") text = "middle right";
  return ParseName(text,
                   {"upper left", "upper center", "upper right", "middle left", "middle center",
                    "middle right", "lower left", "lower center", "lower right"},
                   out);
}

void Text::Awake() {
  if (!tags || !text.starts_with('@')) return;  // what players write is no key
  key_ = text.substr(1);
  // "@mail_delete" gives the key "mail_delete". The whole text is kept too, so the comparison in
  // OnEnable holds the first time.
  found_ = text;
}

void Text::OnEnable() {
  // A text that differs from the last words found was set by someone else and is left alone.
  if (key_.empty() || text != found_ || !g_words) return;
  found_ = g_words(key_);
  SetText(found_);
}

void Text::SetText(std::string_view words) {
  // Has to come before the comparison, so that setting the same words also ends a letter-by-letter
  // display.
  letters = -1;  // an older text may still have been on its way, letter by letter
  if (text == words) return;
  text = words;
  OnTextChanged();
}

TextStyle Text::Style() const {
  return {.font = font,
          .size = font_size,
          .bold = bold,
          .italic = italic,
          .tags = tags,
          .wrap = wrap,
          .anchor = align,
          .line_spacing = line_spacing,
          .best_fit_min = best_fit_min,
          .ellipsis = ellipsis};
}

Text::Measure& Text::Measured() const {
  if (!measure_) measure_ = std::make_unique<Measure>();
  const std::string& words = Words();
  TextStyle style = Style();
  // Other words or another style drop the old sizes; -1 marks them as not yet measured.
  if (measure_->text != words || !(measure_->style == style)) {
    *measure_ = {};
    measure_->text = words;
    measure_->style = std::move(style);
  }
  return *measure_;
}

float Text::PreferredWidth() const {
  Measure& measure = Measured();
  if (measure.width < 0) measure.width = engine::PreferredWidth(measure.text, measure.style);
  return measure.width * unit;
}

float Text::PreferredHeight() const {
  // Turned into design pixels here, because the overload divides by `unit` again.
  return PreferredHeight(Object().Size().x * unit);
}

float Text::PreferredHeight(float width) const {
  Measure& measure = Measured();
  // With a unit of 0.5 a width of 100 is laid out as 200, and a height of 60 comes back as 30. One
  // width is remembered, so asking for two in turn measures afresh.
  width /= unit;
  if (measure.height < 0 || measure.for_width != width) {
    measure.height = engine::PreferredHeight(measure.text, measure.style, width);
    measure.for_width = width;
  }
  return measure.height * unit;
}

const TextLayout& Text::Layout() {
  layout_.Set(Words(), Style(), Object().LocalRect());
  return layout_;
}

void Text::Draw(DrawList& out) {
  const Color shown = ShownColor();
  if (shown.a <= 0 || text.empty()) return;
  Layout().Draw(out, {.color = shown,
                      .outline = outline,
                      .outline_color = outline_color,
                      .shadow = shadow,
                      .shadow_color = shadow_color,
                      .letters = letters,
                      .material = material});
}

}  // namespace engine
