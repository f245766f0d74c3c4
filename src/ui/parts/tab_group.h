#pragma once

#include <functional>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace Game {

/// One tab to tap. `TabIndex` is its identity: the view that it stands for.
class UITabEntry : public engine::Component {
 public:
  using EntryAction = std::function<void(UITabEntry&)>;

  engine::Ref<engine::Button> Tab;
  int TabIndex = 0;
  EntryAction OnPreSelected;  // decides instead of the group; calls `Callback` to go on
  EntryAction OnSelected;
  EntryAction Callback;  // completes the selection

  virtual void SwapIn() = 0;  // the selected look
  virtual void SwapOut() = 0;
  void Release();
  void OnDestroy() override { Release(); }

  DESCRIBE(UITabEntry, engine::Component, FIELDS(Tab, TabIndex))
};

inline constexpr engine::Color kTabHighlight{1, 0.9215686f, 0.0156863f, 1};

/// Changes its button's picture, its title's colour and its icon.
class UIGeneralTabEntry : public UITabEntry {
 public:
  void Awake() override;
  void SwapIn() override;
  void SwapOut() override;

 private:
  engine::SpritePtr normal_, selected_;  // of the button
  engine::Ref<engine::Image> Icon, HighlightIcon;
  engine::Ref<engine::Text> Title;
  engine::Color TitleNormlColor, TitleHighlightColor = kTabHighlight;

  DESCRIBE(UIGeneralTabEntry, UITabEntry, FIELDS(Title, TitleNormlColor, TitleHighlightColor),
           OPTIONAL(Icon, HighlightIcon))
};

/// Changes only its title's colour.
class UITextTabEntry : public UITabEntry {
 public:
  void SwapIn() override { Title->color = TitleHighlightColor; }
  void SwapOut() override { Title->color = TitleNormlColor; }

 private:
  engine::Ref<engine::Text> Title;
  engine::Color TitleNormlColor, TitleHighlightColor = kTabHighlight;

  DESCRIBE(UITextTabEntry, UITabEntry, FIELDS(Title, TitleNormlColor, TitleHighlightColor))
};

/// Tabs of which one is selected.
class UITabGroup : public engine::Component {
 public:
  bool AllowRepeatSelected = false;  // a tap on the selected tab tells its `OnSelected` again

  /// Takes all tabs below it, and calls this for the one that is selected.
  void Collect(UITabEntry::EntryAction selected);
  virtual void SelectTabIndex(int index);     // by place in the list
  virtual void SelectTabEntry(int tabIndex);  // by `TabIndex`
  virtual UITabEntry* GetEntry(int tabIndex) const;
  virtual void AddEntry(UITabEntry* entry);
  virtual void RemoveEntry(UITabEntry* entry);
  virtual void RemoveEntryAt(int position);
  virtual void SetEntryActive(int position, bool active);
  /// Removes the tabs with their objects.
  void ClearEntry();

  const std::vector<engine::Ref<UITabEntry>>& Entries() const { return entries; }
  UITabEntry* Selected() const { return selectedTabEntry.Get(); }

  void OnDestroy() override;

 private:
  void OnPreSelectEntry(UITabEntry& entry);
  void OnSelectEntry(UITabEntry& entry);
  UITabEntry* At(int position) const;

  std::vector<engine::Ref<UITabEntry>> entries;
  engine::Ref<UITabEntry> selectedTabEntry;

  DESCRIBE(UITabGroup, engine::Component, FIELDS(AllowRepeatSelected))
};

}  // namespace Game
