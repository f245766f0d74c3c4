/*
 * Runs a choice from a list whose rows exist only while it is open. A tap toggles between `Open`,
 * which copies the item once per option and places the list, and `Close`, which hides it and
 * destroys the copies. A tap on a row closes the list and passes its index to `SetValue`, which
 * updates the caption and raises the event if the value changed.
 */
#include "engine/ui/dropdown.h"

#include <algorithm>

#include "engine/core/object.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "engine/ui/layout.h"

namespace engine {

DESCRIBED(Dropdown)

void Dropdown::Awake() {
  if (List) List->SetActive(false);
  ShowCaption();
}

void Dropdown::ShowCaption() {
  if (!Caption) return;
  const bool chosen = value >= 0 && value < static_cast<int>(options.size());
  Caption->SetText(chosen ? std::string_view(options[static_cast<size_t>(value)]) : std::string_view());
}

void Dropdown::SetOptions(std::vector<std::string> now) {
  options = std::move(now);
  SetValueSilently(0);
  // Rows of an open list still carry the old words and indices; the next `Open` makes new ones.
  Close();
}

void Dropdown::SetValueSilently(int now) {
  // With three options, 7 becomes 2 and -5 becomes -1. Without options 0 is still allowed, and
  // `ShowCaption` then shows an empty caption.
  value = std::clamp(now, -1, std::max(static_cast<int>(options.size()) - 1, 0));
  ShowCaption();
}

void Dropdown::SetValue(int now) {
  const int before = value;
  SetValueSilently(now);
  if (value != before) OnValueChanged(value);
}

void Dropdown::Open() {
  if (opened_ || !List || !Item || options.empty()) return;
  opened_ = true;
  // The template is taken once, from the hidden item, and serves every later opening.
  if (!row_) {
    Item->SetActive(false);
    row_ = Template::Of(*Item);
  }
  engine::Object* holder = Item->Parent();
  for (size_t i = 0; i < options.size(); ++i) {
    engine::Object* row = row_->Make(holder);
    row->SetActive(true);
    if (auto* words = row->GetBelow<Text>(true)) words->SetText(options[i]);
    row->GetOrAdd<Button>().OnClick.Add(this, [this, i] {
      // Closing comes first, so that listeners of `OnValueChanged` find the list closed.
      Close();
      SetValue(static_cast<int>(i));
    });
    if (engine::Object* mark = row->Find("Chosen")) mark->SetActive(static_cast<int>(i) == value);
    rows_.push_back(row);
  }
  if (const auto* above = Object().GetAbove<Canvas>()) {  // over its neighbours
    Canvas& canvas = List->GetOrAdd<Canvas>();
    canvas.override_sorting = true;
    canvas.sorting_layer = above->Layer();
    canvas.sorting_order = above->Order() + 5;
  }
  List->SetActive(true);
  // The new rows must be laid out before the list's edges are measured below.
  LayoutNow(*List);
  KeepListInSight();
}

void Dropdown::KeepListInSight() {
  // Remembered at the first opening and restored at each one; otherwise the shifts of earlier
  // openings would add up.
  if (!list_place_) list_place_ = List->AnchoredPosition();
  List->SetAnchoredPosition(*list_place_);
  const engine::Object* screen = nullptr;
  // Does not stop at the first canvas: the outermost one is the screen.
  for (const engine::Object* object = &Object(); object; object = object->Parent())
    if (object->Get<Canvas>()) screen = object;
  if (!screen) return;
  // Brings an object's lower or upper edge into the screen's own coordinates, so that edges of
  // different objects can be compared.
  const auto edge = [&](const engine::Object& object, bool upper) {
    const Rect rect = object.LocalRect();
    return screen->WorldToLocal(object.LocalToWorld({rect.min.x, upper ? rect.Max().y : rect.min.y, 0})).y;
  };
  // How far the list reaches below the screen: with the screen's bottom at -300 and the list's at
  // -344 it is 44.
  const float hidden = edge(*screen, false) - edge(*List, false);
  if (hidden <= 0) return;
  // Above, with the same gap; where that is too high, only as far up as needed.
  const float gap = edge(Object(), false) - edge(*List, true);
  // Takes the list's bottom to one gap above the dropdown's top. With that top at -200, a gap of 4
  // and the list's bottom at -344, the shift is 148 and the bottom lands at -196.
  const float above = edge(Object(), true) + gap - edge(*List, false);
  const bool fits = edge(*List, true) + above <= edge(*screen, true);
  List->SetAnchoredPosition(*list_place_ + Vec2(0, fits ? above : hidden));
}

void Dropdown::Close() {
  if (!opened_) return;
  opened_ = false;
  if (List) List->SetActive(false);
  for (const Ref<engine::Object>& row : rows_)
    if (row) row->Destroy();
  rows_.clear();
}

void Dropdown::OnDisable() {
  Selectable::OnDisable();
  Close();
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (!interactable) return;
  opened_ ? Close() : Open();
}

void Dropdown::LateUpdate() {
  Selectable::LateUpdate();
  if (!opened_) return;
  // A touch elsewhere closes the list.
  const engine::Object* selected = EventSystem::Get().Selected();
  // Having nothing selected closes the list as well.
  if (!selected || !selected->IsChildOf(Object())) Close();
}

}  // namespace engine
