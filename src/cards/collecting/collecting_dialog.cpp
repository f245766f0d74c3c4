/*
 * Drives a tabbed grid of collectables whose data lives in CollectingModel. Opening fills the
 * model and then selects a tab; the tab sets type_, and ShowType cuts that kind's items into rows
 * for the list. Rows write the new items that come into view to seen_, through a pointer they are
 * given. On exit the choice is sent while the model still holds it, then the model is cleared and
 * the seen IDs are reported.
 */
#include "cards/collecting/collecting_dialog.h"

#include <algorithm>

#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/item_model.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(CollectingDialog)

namespace {

/// What the server calls the items of a kind.
int ItemTypeOf(CollectingType type) {
  switch (type) {
    case CollectingType::Emoji:
      return 10;
    case CollectingType::Tombstone:
      return 15;
    case CollectingType::Avatar:
      return 17;
    case CollectingType::AvatarFrame:
      return 18;
    default:
      return 14;
  }
}

size_t PerRow(CollectingType type) {
  return type == CollectingType::Emoji || type == CollectingType::AvatarFrame ? 4 : 5;
}

std::string_view RowOf(CollectingType type) {
  switch (type) {
    case CollectingType::Emoji:
      return "UIEmojiGroupItem";
    case CollectingType::Avatar:
      return "UIAvatarGroupItem";
    case CollectingType::AvatarFrame:
      return "UIAvatarFrameGroupItem";
    default:
      return "UICardBackGroupItem";
  }
}

}  // namespace

void CollectingDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Has to come before a tab is selected, because ShowType reads the items from the model.
  InitItems();
  Tabs->Collect([this](UITabEntry& one) {
    ShowType(static_cast<CollectingType>(one.TabIndex));
    List->ScrollToStart();
  });
  Tabs->SelectTabIndex(0);
}

void CollectingDialog::OnResume() {
  BaseDialogLayer::OnResume();
  const auto owned = [] {
    std::ptrdiff_t count = 0;
    for (int type = 0; type < static_cast<int>(CollectingType::Count); ++type)
      count += std::ranges::count(Singleton<CollectingModel>::Ref().Get(static_cast<CollectingType>(type)),
                                  CollectingStatus::Activated, &CollectingModel::CollectingItem::Status);
    return count;
  };
  // Refilling may turn up new purchases. With 12 owned before and 13 after, the open tab is drawn
  // again; with equal counts the rows stay as they are.
  const std::ptrdiff_t before = owned();
  InitItems();
  if (owned() > before) ShowType(type_);
}

void CollectingDialog::ShowType(CollectingType type) {
  type_ = type;
  const auto& items = Singleton<CollectingModel>::Ref().Get(type);
  using Group = std::vector<CollectingModel::CollectingItem>;
  std::vector<Group> rows;
  for (auto from = items.begin(); from != items.end();) {
    // The last row takes what is left: 10 emojis at 4 a row give rows of 4, 4 and 2.
    const auto to = from + std::min(static_cast<std::ptrdiff_t>(PerRow(type)), items.end() - from);
    rows.emplace_back(from, to);
    from = to;
  }
  // seen_[type] makes the list on first use; a std::map keeps its address when other kinds are
  // added, so the pointers in earlier rows hold.
  engine::FillList<UICollectingGroupItem>(
      ListOf(type), rows,
      [type, seen = &seen_[type]](UICollectingGroupItem& row, const Group& group) {
        row.seen = seen;
        // A cell without an item is hidden, so in a row of 2 the cells from index 2 on disappear.
        // The row needs at least PerRow cells, or the items beyond them are not shown.
        for (size_t i = 0; i < row.Items.size(); ++i) {
          row.Items[i]->Object().SetActive(i < group.size());
          if (i < group.size()) row.Items[i]->Show(type, group[i]);
        }
      },
      RowOf(type));
}

void CollectingDialog::OnUnlocked(CollectingType type, int id) {
  Singleton<CollectingModel>::Ref().SetStatus(type, id, CollectingStatus::Activated);
}

void CollectingDialog::OnReconnected() {
  // Gathered first, because each dispatch runs OnUnlocked, which changes the model that the loop
  // walks.
  std::vector<std::pair<CollectingType, int>> bought;
  for (int type = 0; type < static_cast<int>(CollectingType::Count); ++type)
    for (const auto& item : Singleton<CollectingModel>::Ref().Get(static_cast<CollectingType>(type)))
      if (item.Status > CollectingStatus::Activated &&
          Singleton<ItemModel>::Ref().GetItem(item.ActivateItemID))
        bought.emplace_back(static_cast<CollectingType>(type), item.ID);
  for (const auto& [type, id] : bought) MessageCenter::DispatchMessage(kCollectableUnlocked, type, id, 0);
}

void CollectingDialog::OnSaveInstanceState(Bundle& outState) {
  BaseDialogLayer::OnSaveInstanceState(outState);
  SendChoice();
}

void CollectingDialog::OnExit() {
  BaseDialogLayer::OnExit();
  SendChoice();
  Singleton<CollectingModel>::Ref().ClearCache();
  for (const auto& [type, ids] : seen_)
    RedPointController::OnSyncStateRedPosProto(UICollectingItem::GetRedPosType(type), ids, ItemTypeOf(type));
  seen_.clear();
}

}  // namespace Game
