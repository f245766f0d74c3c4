/*
 * Pages through the player's past draws, which arrive from the server in portions and gather in a
 * shared model. Choosing a tab empties the model and asks for the first portion; the answer comes
 * back as an event that runs ShowPage. Going forward asks for more only when the page is not in
 * hand, while going back reads what is already there. The page number, the tab and the model's
 * pool type must agree, so answers for another tab are dropped.
 */
#include "shop/draws/draw_records_layer.h"

#include <algorithm>
#include <ranges>

#include "config/item_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/time_tools.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/shop_controller.h"
#include "ui/parts/picture.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIDrawCardRecordItem)
DESCRIBED(UIDrawCardRecordsLayer)

static constexpr int kRecordsOnPage = 10;

void UIDrawCardRecordItem::Init(const DrawCardRecordModel::DrawCardRecordItem& record) {
  SetPicture(TypeIcon, record.TypeIcon);
  SetPicture(RarityIcon, record.RarityIcon);
  const auto* item = Cfg_Item_JsonReader::GetConfig(record.ItemId);
  SetPicture(Drawn, item ? HeadOf(item->icon) : "");
  std::string words = record.Name();
  // The suffixes are added only to a known name; otherwise a record without one would show a
  // suffix alone.
  if (!words.empty() && record.ItemType == ItemType::TalentStone)
    words += LanguageMgr::LanguageUI("UI_Lobby_DrawCard_Records_Prefab_12");
  if (!words.empty() && record.IsUp) words += LanguageMgr::LanguageUI("UI_Lobby_DrawCard_Records_Prefab_8");
  DescText->SetText(words);
  TimeText->SetText(TimeTools::ConvertMsToDateTime(record.Time).ToString("MM/dd HH:mm:ss"));
  NewObj->SetActive(record.IsNew);
}

std::string UIDrawCardRecordsLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_DrawCardLayer_Prefab_16");
}

void UIDrawCardRecordsLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  // The handler is set before the first tab is selected, since that selection is what sends the
  // first request.
  UITabGroup->Collect([this](UITabEntry& entry) { OnTabSelected(entry); });
  constexpr int kStanding = 2;
  const int pools = intent->Extras().Get(CardPoolTypeKey);
  UITabGroup->SelectTabEntry(pools ? pools : kStanding);
}

void UIDrawCardRecordsLayer::OnExit() {
  TitledLayer::OnExit();
  // The model is a singleton and outlives the layer, so its records are dropped on leaving.
  Singleton<DrawCardRecordModel>::Ref().Clear();
}

void UIDrawCardRecordsLayer::OnTabSelected(const UITabEntry& entry) {
  // A second click on the open tab would otherwise empty the list and ask again.
  if (entry.TabIndex == _cardPoolType) return;
  _cardPoolType = entry.TabIndex;
  _pageIndex = 0;
  Singleton<DrawCardRecordModel>::Ref().Clear();  // what is there belongs to the tab before
  Singleton<ShopController>::Ref().OnReq1716(_cardPoolType, 0);
  // With 0 pages both arrows are off, so nobody can turn pages until the answer has told the
  // total.
  ShowButtons(0);
  RefreshRecordList();
}

void UIDrawCardRecordsLayer::OnPreviousButtonClicked() {
  --_pageIndex;
  ShowPage();
}

void UIDrawCardRecordsLayer::OnNextButtonClicked() {
  ++_pageIndex;
  // If a request went out, the page is drawn when its answer arrives; the page index is already
  // the new one by then.
  if (!AskForMissing()) ShowPage();
}

bool UIDrawCardRecordsLayer::AskForMissing() {
  const DrawCardRecordModel& model = Singleton<DrawCardRecordModel>::Ref();
  const auto& records = model.Records();
  const bool has_begun = model.CardPoolType() == _cardPoolType && records.PageIndex >= 0;
  // With 20 records held, page index 1 starts at 10 and needs nothing, while index 2 starts at 20
  // and asks for the next portion if there is more. On reconnecting this runs again and repeats a
  // request whose answer never came.
  if (has_begun && (!records.HasMoreData() || _pageIndex * kRecordsOnPage < records.Count())) return false;
  Singleton<ShopController>::Ref().OnReq1716(_cardPoolType, has_begun ? records.PageIndex + 1 : 0);
  return true;
}

void UIDrawCardRecordsLayer::ShowPage() {
  const DrawCardRecordModel& model = Singleton<DrawCardRecordModel>::Ref();
  if (model.CardPoolType() != _cardPoolType) return;  // an answer to the tab before
  // Rounds up: 57 records make 6 pages. The total is the server's count, not the number held so
  // far, so the next arrow works before the later records are here.
  const int pages = (model.Records().Total() + kRecordsOnPage - 1) / kRecordsOnPage;
  // With no records there are 0 pages, and the inner max keeps the upper bound from falling to -1,
  // below the lower one.
  _pageIndex = std::clamp(_pageIndex, 0, std::max(0, pages - 1));
  ShowButtons(pages);
  RefreshRecordList();
}

void UIDrawCardRecordsLayer::ShowButtons(int pages) {
  PageText->SetText(std::to_string(_pageIndex + 1));
  const auto enable = [](engine::Button& button, engine::Image& arrow, bool enabled) {
    button.interactable = enabled;
    arrow.color.a = enabled ? 1 : 77 / 255.0f;
  };
  enable(*PreviousButton, *PreviousArrow, _pageIndex > 0);
  enable(*NextButton, *NextArrow, _pageIndex < pages - 1);
}

void UIDrawCardRecordsLayer::RefreshRecordList() {
  const auto& records = Singleton<DrawCardRecordModel>::Ref().Records();
  // Says that there is nothing only after an answer has come; while waiting, the list is merely
  // blank.
  Empty->SetActive(records.PageIndex >= 0 && records.list.empty());
  // Dropping more records than there are gives an empty range, so a page still on its way shows no
  // rows.
  const auto page =
      records.list | std::views::drop(_pageIndex * kRecordsOnPage) | std::views::take(kRecordsOnPage);
  engine::FillList<UIDrawCardRecordItem>(
      *Records, std::vector(page.begin(), page.end()),
      [](UIDrawCardRecordItem& row, const DrawCardRecordModel::DrawCardRecordItem& record) {
        row.Init(record);
      });
}

static const ShotOf kRecordsShot("UI_Lobby_DrawCard_Records_Prefab", [] {
  google::protobuf::RepeatedPtrField<Protocol::DrawCardRecord> records;
  for (const int item : {1005, 2004, 1012, 1009, 2007, 5002, 2002, 5014, 1015, 2009}) {
    Protocol::DrawCardRecord& record = *records.Add();
    record.mutable_carditem()->set_itemid(item);
    // The record is already counted in size(), so the first lies one hour before the base time and
    // each further one an hour earlier.
    record.set_drawtime(int64_t{1'766'471'412'000} - records.size() * 3'600'000);
    record.set_isup(item == 1005 || item == 5014);
    record.set_isnew(item % 5 == 0);
  }
  // The layer opens before the model is filled, because choosing its tab clears the model. The 10
  // records with a total of 57 then show page 1 of 6.
  ShopController::ShowDrawCardRecordsLayer(3);
  Singleton<DrawCardRecordModel>::Ref().Parse(3, 0, 57, records);
  MessageCenter::DispatchMessage(kDrawRecordsTold, 3, 57);
});

}  // namespace Game
