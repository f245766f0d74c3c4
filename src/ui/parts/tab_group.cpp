/*
 * Keeps a list of tabs and remembers which one is selected. A click runs OnPreSelectEntry, where
 * the tab's OnPreSelected may hold the choice back; a selection from code goes straight to
 * OnSelectEntry, so it is not asked. OnSelectEntry swaps the looks, tells OnSelected and then
 * records the tab. The tabs hold functions that point back at the group, so ClearEntry and
 * OnDestroy empty them.
 */
#include "ui/parts/tab_group.h"

#include <algorithm>

namespace Game {

DESCRIBED(UITabEntry)
DESCRIBED(UIGeneralTabEntry)
DESCRIBED(UITextTabEntry)
DESCRIBED(UITabGroup)

void UITabEntry::Release() {
  OnPreSelected = OnSelected = Callback = {};
}

// The button's state pictures serve as the two looks of the tab; its own states do not show them.
void UIGeneralTabEntry::Awake() {
  normal_ = std::exchange(Tab->highlighted_sprite, nullptr);
  selected_ = std::exchange(Tab->disabled_sprite, nullptr);
}

void UIGeneralTabEntry::SwapIn() {
  // A tab that had no picture for this look keeps the one its button shows.
  if (auto* image = Tab->Get<engine::Image>(); image && selected_) image->sprite = selected_;
  Title->color = TitleHighlightColor;
  if (Icon) Icon->SetEnabled(false);
  if (HighlightIcon) HighlightIcon->SetEnabled(true);
}

void UIGeneralTabEntry::SwapOut() {
  if (auto* image = Tab->Get<engine::Image>(); image && normal_) image->sprite = normal_;
  Title->color = TitleNormlColor;
  if (Icon) Icon->SetEnabled(true);
  if (HighlightIcon) HighlightIcon->SetEnabled(false);
}

// ---------------------------------------------------------------- group

void UITabGroup::AddEntry(UITabEntry* entry) {
  if (!entry) return;
  const engine::Ref<UITabEntry> added = entry;
  entry->Callback = [this](UITabEntry& one) { OnSelectEntry(one); };
  // The click handler holds a Ref and tests it, so that it does not act on a tab that has gone.
  entry->Tab->OnClick.Add(this, [this, added] {
    if (added) OnPreSelectEntry(*added);
  });
  entries.push_back(added);
}

void UITabGroup::Collect(UITabEntry::EntryAction selected) {
  for (UITabEntry* entry : Object().GetAllBelow<UITabEntry>()) {
    entry->OnSelected = selected;
    AddEntry(entry);
  }
}

void UITabGroup::OnPreSelectEntry(UITabEntry& entry) {
  // A tap on the selected tab ends here unless repeats are allowed, so OnPreSelected does not hear
  // of it either.
  if (selectedTabEntry == &entry && !AllowRepeatSelected) return;
  if (const UITabEntry::EntryAction decide = entry.OnPreSelected)
    decide(entry);
  else
    OnSelectEntry(entry);
}

void UITabGroup::OnSelectEntry(UITabEntry& entry) {
  // The callback may destroy the entry, so what is needed during and after the call is copied
  // first.
  const engine::Ref<UITabEntry> chosen = entry;
  const UITabEntry::EntryAction selected = entry.OnSelected;
  // With repeats allowed, the selected tab only tells OnSelected again. Without them, a repeat
  // from code still runs SwapOut and SwapIn on the same tab, and it ends in the selected look.
  if (AllowRepeatSelected && selectedTabEntry == &entry) {
    if (selected) selected(entry);
    return;
  }
  if (selectedTabEntry) selectedTabEntry->SwapOut();
  entry.SwapIn();
  if (selected) selected(entry);
  selectedTabEntry = chosen;  // only now: the others still saw the last one
}

UITabEntry* UITabGroup::At(int position) const {
  return position >= 0 && position < static_cast<int>(entries.size()) ? entries[position].Get() : nullptr;
}

UITabEntry* UITabGroup::GetEntry(int tabIndex) const {
  // If two tabs share a TabIndex, the first in the list wins. Place and TabIndex differ: with
  // TabIndex 5 and 1 in the list, GetEntry(1) finds the second tab and so does At(1), but
  // GetEntry(0) finds none.
  for (const auto& entry : entries)
    if (entry && entry->TabIndex == tabIndex) return entry.Get();
  return nullptr;
}

void UITabGroup::SelectTabIndex(int index) {
  if (UITabEntry* entry = At(index)) OnSelectEntry(*entry);
}

void UITabGroup::SelectTabEntry(int tabIndex) {
  if (UITabEntry* entry = GetEntry(tabIndex)) OnSelectEntry(*entry);
}

// Takes the tab off the list but keeps its object, unlike ClearEntry.
void UITabGroup::RemoveEntry(UITabEntry* entry) {
  const auto found = std::find(entries.begin(), entries.end(), entry);
  if (found != entries.end()) entries.erase(found);
}

void UITabGroup::RemoveEntryAt(int position) {
  if (position >= 0 && position < static_cast<int>(entries.size())) entries.erase(entries.begin() + position);
}

void UITabGroup::SetEntryActive(int position, bool active) {
  if (UITabEntry* entry = At(position)) entry->Object().SetActive(active);
}

void UITabGroup::ClearEntry() {
  // The list is emptied before the loop, so code that runs during the destruction finds no
  // half-cleared entries.
  for (const auto& entry : std::exchange(entries, {})) {
    if (!entry) continue;
    entry->Release();
    entry->Object().Destroy();
  }
  selectedTabEntry = nullptr;
}

void UITabGroup::OnDestroy() {
  for (const auto& entry : entries)
    if (entry) entry->Release();
  selectedTabEntry = nullptr;
}

}  // namespace Game
