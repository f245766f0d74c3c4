/*
 * Runs the dialogs that present awards and then hand over to whatever follows. Each takes its
 * content and its follow-up action from the extras of its intent on entering, and AwardChainLayer
 * starts that action on exit. The list dialog lays out the overview of an AwardModel as a grid of
 * tiles that pop up one after another; the conversion dialog adds up what was given up and what
 * came of it, and shows the two side by side.
 */
#include "ui/award/award_layers.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/motion/tween.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/award/award_items.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(AwardChainLayer)
DESCRIBED(UIItemListLayer)
DESCRIBED(UIAwardConvertOverviewLayer)

void AwardChainLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // Returns before next_ is touched, so a rebuild neither runs the follow-up nor uses it up.
  if (LayerManager::IsRebuilding()) return;
  // Emptied before the call: should the action lead back here, it finds nothing left to run.
  if (const Action next = std::exchange(next_, {})) next();
}

// ---------------------------------------------------------------- the list

void UIItemListLayer::Awake() {
  // Taken before Arrange first moves the list, which needs the original height again for several
  // rows.
  defaultPos_ = engine::Vec2(ItemScrollRect->Object().LocalPosition());
}

void UIItemListLayer::OnEnter(const IntentPtr& intent) {
  AwardChainLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  SetNext(extras.Get(OnClickCallBackKey));
  const std::string title = extras.Get(TitleKey);
  Title->SetText(title.empty() ? LanguageMgr::LanguageUI("common_title_awards") : title);
  if (const auto awards = extras.Get(AwardKey)) FillItems(*awards);
}

void UIItemListLayer::FillItems(const AwardModel& awards) {
  if (awards.OverviewItemList.empty()) return;
  const std::string effect = AssetBundleManager::Instance().FindPath(EFFECT_ITEM);
  const auto count = static_cast<float>(awards.OverviewItemList.size());
  // One item is shown at 1.6, three at 1.3, five or more at 1.
  const float size = 1 + 0.15f * std::max(5 - count, 0.0f);  // the fewer, the grander
  Company->SetActive(count < 4);
  // Scaling a tile does not widen its cell, so the gap takes up the difference: at 1.6 a cell 100
  // wide adds 60.
  Grid->gap.x += (size - 1) * Grid->cell.x;
  // Up to ten tiles follow each other by 0.07; beyond that the steps shrink so that the whole row
  // of starts stays within 0.7. Twenty tiles are 0.035 apart.
  const float apart = std::min(0.07f, 0.7f / count);
  float delay = 0.15f;  // while the list unfolds
  for (const CfgAwardItem& item : awards.OverviewItemList) {
    engine::Object* tile =
        UxShareManager::CreateAward(item.id, item.num, ContentTrans.Get(), false, false, false);
    if (!tile) continue;
    UITools::LoadPrefab(effect, EffectTrans.Get());
    // Keeps the tile invisible until its delay is over.
    tile->SetLocalScale(0);
    engine::ScaleTo(*tile, size, 0.24f).SetEase(engine::Ease::OutBack).SetDelay(delay);
    delay += apart;
  }
  Arrange(static_cast<int>(awards.OverviewItemList.size()));
}

void UIItemListLayer::Arrange(int count) {
  const int columns = std::min(Grid->columns, count);
  // Rounds up: 7 items in 5 columns make 2 rows. The check keeps zero columns from being a
  // divisor.
  const int rows = columns > 0 ? (count + columns - 1) / columns : 0;
  const float height =
      static_cast<float>(rows) * (Grid->cell.y + Grid->gap.y) + Grid->padding[1] + Grid->padding[3];
  // At least as high as the view, so that a single row can be centred in it.
  ContentTrans->SetHeight(std::max(height, ItemScrollRect->ViewSize().y));
  const bool scrolls = rows > 1;
  ItemScrollRect->edge = scrolls ? engine::ScrollEdge::Elastic : engine::ScrollEdge::Clamped;
  Grid->align_children = scrolls ? engine::TextAnchor::UpperCenter : engine::TextAnchor::MiddleCenter;
  ItemScrollRect->Object().SetLocalPosition({defaultPos_.x, scrolls ? defaultPos_.y : POS_Y, 0});
}

// ---------------------------------------------------------------- conversions

void UIAwardConvertOverviewLayer::OnEnter(const IntentPtr& intent) {
  AwardChainLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  SetNext(extras.Get(CallbackKey));

  std::vector<CfgAwardItem> from, to;
  // Adds up by item id: 3 and then 4 of the same item become one entry of 7. A message without a
  // bag item adds nothing.
  const auto add = [](std::vector<CfgAwardItem>& items, const Protocol::AwardMsg& award) {
    if (!award.has_bagitem()) return;
    const int id = award.bagitem().itemid(), num = award.bagitem().itemnum();
    const auto known = std::ranges::find(items, id, &CfgAwardItem::id);
    if (known != items.end())
      known->num += num;
    else
      items.push_back({id, num});
  };
  for (const Protocol::ConvertMsg& conversion : extras.Get(ConvertMsgsKey)) {
    // The limit is on different items, not on messages. The other side has none.
    if (from.size() < MAX_ITEM) add(from, conversion.originaward());
    add(to, conversion.tooriginaward());
  }
  for (const CfgAwardItem& item : from) CreateAwardItem(item.id, item.num, *FromTrans, false);
  for (const CfgAwardItem& item : to) CreateAwardItem(item.id, item.num, *ToTrans, true);
}

void UIAwardConvertOverviewLayer::CreateAwardItem(int itemID, int itemNum, engine::Object& parent,
                                                  bool tipsWhenClicked) {
  // A number given as a loss is shown without its sign: -3 appears as 3.
  engine::Object* tile = UxShareManager::CreateAward(itemID, std::abs(itemNum), &parent, false, false, false);
  auto* thing = tile ? tile->Get<CommonAwardItem>() : nullptr;  // cards say for themselves what they are
  if (thing && tipsWhenClicked) thing->SetClickAction([](AwardTile& clicked) { clicked.ShowItemTips(); });
}

}  // namespace Game
