#include "shop/draws/draw_records_layer.h"

#include "foundation/language_mgr.h"
#include "foundation/time_tools.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "shop/shop_controller.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIDrawCardRecordItem)
DESCRIBED(UIDrawCardRecordsLayer)

void UIDrawCardRecordItem::Init(const DrawCardRecordModel::DrawCardRecordItem& record) {
  SetPicture(Icon, record.Icon);
  SetPicture(TypeIcon, record.TypeIcon);
  SetPicture(RarityIcon, record.RarityIcon);
  std::string name = record.Name();
  if (record.ItemType == ItemType::TalentStone)
    name += LanguageMgr::LanguageUI("UI_Lobby_DrawCard_Records_Prefab_12");
  DescText->SetText(name);
  UpText->SetText(record.IsUp ? LanguageMgr::LanguageUI("UI_Lobby_DrawCard_Records_Prefab_8") : "");
  TimeText->SetText(TimeTools::ConvertMsToDateTime(record.Time).ToString("MM/dd HH:mm"));
  NewObj->SetActive(record.IsNew);
}

std::string UIDrawCardRecordsLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_DrawCardLayer_Prefab_16");
}

void UIDrawCardRecordsLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  Records->Init<UIDrawCardRecordItem>(
      Singleton<DrawCardRecordModel>::Ref().Records(),
      [](UIDrawCardRecordItem& row, const DrawCardRecordModel::DrawCardRecordItem& record) {
        row.Init(record);
      },
      [this](int page, auto finished) {
        Singleton<ShopController>::Ref().OnReq1716(_cardPoolType, page, {this, finished});
      });
  UITabGroup->Collect([this](UITabEntry& entry) { OnTabSelected(entry); });
  constexpr int kStanding = 2;
  const int pools = intent->Extras().Get(CardPoolTypeKey);
  UITabGroup->SelectTabEntry(pools ? pools : kStanding);
}

void UIDrawCardRecordsLayer::OnTabSelected(const UITabEntry& entry) {
  if (entry.TabIndex == _cardPoolType) return;
  _cardPoolType = entry.TabIndex;
  Singleton<DrawCardRecordModel>::Ref().Clear();
  Records->Refresh();
}

void UIDrawCardRecordsLayer::OnExit() {
  TitledLayer::OnExit();
  Singleton<DrawCardRecordModel>::Ref().Clear();
}

static const ShotOf kRecordsShot("UI_Lobby_DrawCard_Records_Prefab", [] {
  google::protobuf::RepeatedPtrField<Protocol::DrawCardRecord> records;
  for (const int item : {1005, 2004, 1012, 1009, 2007, 5002, 2002, 5014, 1015, 2009}) {
    Protocol::DrawCardRecord& record = *records.Add();
    record.mutable_carditem()->set_itemid(item);
    record.set_drawtime(int64_t{1'766'471'412'000} - records.size() * 3'600'000);
    record.set_isup(item == 1005 || item == 5014);
    record.set_isnew(item % 5 == 0);
  }
  ShopController::ShowDrawCardRecordsLayer(3);
  Singleton<DrawCardRecordModel>::Ref().Parse(3, 0, 57, records);
  LayerManager::GetInstance().GetRootCanvas()->GetBelow<PagedView>()->ShowRows();
});

}  // namespace Game
