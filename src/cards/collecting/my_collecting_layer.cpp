/*
 * Adds battle slots for emojis to the tabbed dialog and gives emojis a list of their own. A tapped
 * emoji arrives through OnChosen and goes into the model's chosen set; a tapped slot takes it out
 * again. Both then go through ShowType, which redraws grid and slots from the model. The chosen
 * set is sent as one list with the card back and the tombstone.
 */
#include "cards/collecting/my_collecting_layer.h"

#include <algorithm>

#include "cards/collecting_controller.h"
#include "foundation/singleton.h"
#include "model/player/reports.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(MyCollectingLayer)

void MyCollectingLayer::OnEnter(const IntentPtr& intent) {
  CollectingDialog::OnEnter(intent);
  ReportDoing(Constant::EnumGameModelType::Collecting);
}

void MyCollectingLayer::OnResume() {
  CollectingDialog::OnResume();
  ReportDoing(Constant::EnumGameModelType::Collecting);
}

void MyCollectingLayer::InitItems() {
  Singleton<CollectingModel>::Ref().Init();
}

engine::ListView& MyCollectingLayer::ListOf(CollectingType type) {
  return type == CollectingType::Emoji ? *EmojiList : *List;
}

void MyCollectingLayer::ShowType(CollectingType type) {
  EmojiPanel->SetActive(type == CollectingType::Emoji);
  List->Object().SetActive(type != CollectingType::Emoji);
  constexpr size_t kInARow = 5;  // below a single row there is room for the prompter
  const size_t count = Singleton<CollectingModel>::Ref().Get(type).size();
  Seats->SetActive(type != CollectingType::Emoji && count <= kInARow);
  NoFaces->SetActive(count == 0);
  CollectingDialog::ShowType(type);
  ShowSlots();
}

void MyCollectingLayer::ShowSlots() {
  // Slot and SlotIcon run in parallel, so there must be an icon for each button.
  for (size_t i = 0; i < Slot.size(); ++i) {
    const auto* emoji = Singleton<CollectingModel>::Ref().GetInUsingEmojiAtIndex(static_cast<int>(i));
    SetPicture(SlotIcon[i], emoji ? emoji->IconPath : "");
    Slot[i]->OnClick.Set(this, [this, i] {
      CollectingModel& things = Singleton<CollectingModel>::Ref();
      // Looked up again at the tap, since the slots may have changed after this handler was set;
      // an empty slot does nothing.
      const auto* chosen = things.GetInUsingEmojiAtIndex(static_cast<int>(i));
      if (!chosen) return;
      things.RemoveInUsingEmoji(CollectingModel::EmojiIcon(*chosen));
      things.Sort(CollectingType::Emoji);
      ShowType(CollectingType::Emoji);
    });
  }
}

void MyCollectingLayer::OnChosen(CollectingType type, int itemId) {
  if (type != CollectingType::Emoji) return;
  CollectingModel& things = Singleton<CollectingModel>::Ref();
  const auto& emojis = things.Get(type);
  // The event carries the ActivateItemID, not the ID, so the search goes by that.
  const auto chosen = std::ranges::find(emojis, itemId, &CollectingModel::CollectingItem::ActivateItemID);
  if (chosen == emojis.end()) return;
  // A negative result leaves the screen as it is.
  if (things.AddInUsingEmoji({chosen->ID, chosen->ActivateItemID, chosen->IconPath, chosen->Order}) >= 0)
    ShowType(type);
}

void MyCollectingLayer::SendChoice() {
  const CollectingModel& things = Singleton<CollectingModel>::Ref();
  std::vector<int> worn;
  // Kinds with nothing chosen are left out: card back 501, no tombstone and emojis 7 and 9 give
  // 501, 7, 9.
  for (const CollectingType type : {CollectingType::CardBack, CollectingType::Tombstone})
    if (const int item = things.GetInUsingID(type); item > 0) worn.push_back(item);
  const std::vector<int> emojis = things.EmojisInUsing();
  worn.insert(worn.end(), emojis.begin(), emojis.end());
  Singleton<CollectingController>::Ref().OnReq1613(worn);
}

}  // namespace Game
