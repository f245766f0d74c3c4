/*
 * Doubles the font and rectangle of texts and halves their scale, so they keep their place and
 * size on screen. A mark added to the object's name stops a second doubling, whichever path comes
 * first: the walk over a tree, a new list row or the fitting of one text. The last component works
 * apart from this and shrinks a font step by step until the words fit.
 */
#include "ui/parts/auto_scale_text.h"

#include "engine/ui/list_view.h"
#include "foundation/constant.h"

namespace Game {

DESCRIBED(IgnoreAutoScaleText)
DESCRIBED(AutoScaleText)
DESCRIBED(AutoAdjustFontSize)

namespace {

constexpr std::string_view kDone = engine::Object::kDoubledMark;

bool IsDone(const engine::Text& text) {
  return text.Object().Name().find(kDone) != std::string::npos;
}

void Double(engine::Text& text) {
  engine::Object& object = text.Object();
  object.SetName(object.Name() + std::string(kDone));
  text.font_size *= 2;
  text.unit = 0.5f;
  text.best_fit_min *= 2;
  // What its anchors span doubles around the pivot, so that it still follows a parent that changes its size.
  const engine::Vec2 min = object.AnchorMin(), max = object.AnchorMax();
  // The point that stays put: anchors 0 and 1 with pivot 0.5 become -0.5 and 1.5, while anchors
  // that coincide do not move.
  const engine::Vec2 fixed = min + (max - min) * object.Pivot();
  object.SetAnchors(min * 2.0f - fixed, max * 2.0f - fixed);
  object.SetSizeDelta(object.SizeDelta() * 2.0f);
  object.SetLocalScale(object.LocalScale() * 0.5f);
}

// Rows of lists are copies of a pattern that may not have been doubled yet.
const bool kRows = (engine::ListView::OnNewRow([](engine::Object& row) {
                      if (Constant::AutoScaleTextComponent) row.GetOrAdd<AutoScaleText>().AutoReSize();
                    }),
                    true);

}  // namespace

void AutoScaleText::AutoReSize() {
  for (engine::Text* text : Object().GetAllBelow<engine::Text>(true))
    if (!IsDone(*text) && !text->Get<IgnoreAutoScaleText>()) Double(*text);
}

engine::Vec2 AutoScaleText::AutoResize(engine::Text* text, Axis axis) {
  if (!text || text->text.empty() || IsDone(*text)) return {0, 0};
  engine::Vec2 size = text->Object().Size();
  (axis == Vertical ? size.y : size.x) = axis == Vertical ? text->PreferredHeight() : text->PreferredWidth();
  // Measured before doubling: a 100 x 30 box with words 80 wide becomes 161 x 60, and (80, 30) is
  // returned.
  engine::Vec2 doubled = size * 2.0f;
  (axis == Vertical ? doubled.y : doubled.x) += 1;
  Double(*text);
  text->Object().SetSize(doubled);
  return size;
}

void AutoAdjustFontSize::Awake() {
  text_ = Get<engine::Text>();
}

void AutoAdjustFontSize::OnTextChange() {
  if (!text_) return;
  const uint32_t version = Object().SizeVersion();
  // Measuring at each step is costly, so it is repeated only for new words or a new size.
  if (text_->text == fitted_ && version == size_version_) return;
  fitted_ = text_->text;
  size_version_ = version;
  while (text_->font_size > Min_Font_Size && text_->PreferredHeight() > Object().Size().y * text_->unit)
    --text_->font_size;
}

}  // namespace Game
