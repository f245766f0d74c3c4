/*
 * Shows each hero's card library as a column of small cards, and keeps it current by steps that
 * insert, move or remove single views. The first steps come with the intent; after a change the
 * team is asked for the next ones. They count on the views standing in the order that the team
 * remembers in its cache, so that cache has to be cleared when the columns no longer match it. A
 * click on a small card goes through the column's onClicked to the layer, which holds one enlarged
 * view at a time.
 */
#include "battle/view/card_library_layer.h"

#include <algorithm>

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/view/pvp_card_view.h"
#include "battle/view/screen_pointer.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIBattleCardLibraryColumnItem)
DESCRIBED(UIBattleCardLibraryGroupItem)
DESCRIBED(UIBattleCardLibraryLayer)

using PVP::CardLibrarySlotItemHandleType;

// ---------------------------------------------------------------- a column

void UIBattleCardLibraryColumnItem::Empty() {
  // The list is emptied first and its old content walked through, so no recycled view remains in
  // views.
  for (const auto& view : std::exchange(views, {}))
    if (view) view->DoRecycle();
}

void UIBattleCardLibraryColumnItem::Apply(const Steps& steps) {
  // No steps means that the column is to be cleared, not that nothing has changed.
  if (steps.empty()) Empty();
  for (const auto& step : steps) Do(step);
  EmptyObj->SetActive(views.empty());
  TextCount->SetText(std::to_string(views.size()));
}

// The steps have to be done in their given order, since each index counts in the list as the step
// before left it. A move or removal out of range is skipped.
void UIBattleCardLibraryColumnItem::Do(const PVP::CardLibraryItemHandlerParam& step) {
  const int count = static_cast<int>(views.size());
  engine::Ref<UIBattleSimpleCardView> view;
  switch (step.handleType) {
    case CardLibrarySlotItemHandleType::Insert:
      view = UIBattleSimpleCardView::CreateSimpleCardView(LayoutTrans.Get());
      if (!view) return;
      view->Init(onClicked);
      // A position beyond the list is pulled in: with 3 views, 5 becomes 3 and appends, and -1
      // becomes 0.
      views.insert(views.begin() + std::clamp(step.index, 0, count), view);
      break;
    case CardLibrarySlotItemHandleType::Move:
      if (step.index < 0 || step.secondIndex < 0 || step.index >= count || step.secondIndex >= count) return;
      view = views[step.secondIndex];
      views.erase(views.begin() + step.secondIndex);
      // The index counts after the view has been taken out: moving 0 to 2 in A B C leaves B C and
      // then gives B C A. As index is below count, it is at most the end of the shortened list.
      views.insert(views.begin() + step.index, view);
      break;
    case CardLibrarySlotItemHandleType::Remove:
      if (step.index < 0 || step.index >= count) return;
      if (views[step.index]) views[step.index]->DoRecycle();
      views.erase(views.begin() + step.index);
      return;
    case CardLibrarySlotItemHandleType::None:
      return;
  }
  if (!view) return;
  // Insert and Move meet here. The order among the siblings has to follow that of views, and a
  // moved view is given its card anew.
  view->Object().SetSiblingIndex(step.index);
  view->SetCard(step.card);
}

// A place without a hero never gets here, so its column is not switched on.
void UIBattleCardLibraryColumnItem::ShowOwner(const PVP::RolePtr& hero) {
  if (!hero) return;
  Object().SetActive(true);
  if (hero->Cfg) SetPicture(ImgOwner, hero->Cfg->GetSkinProtrait(hero->Skin()));
  TextOwner->SetText(hero->Name);
  // The text sits on EmptyObj itself, so it is seen only while Apply finds the column without
  // views.
  if (auto* none_left = EmptyObj->Get<engine::Text>())
    none_left->SetText(
        LanguageMgr::LanguageUI(hero->IsAlive() ? "battle_library_empty" : "battle_library_fallen"));
}

// ---------------------------------------------------------------- the layer

void UIBattleCardLibraryLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Active only while a card is enlarged: OnClicked switches it on, OnTouchToCloseClicked off.
  TouchToCloseButton->SetActive(false);
  const PVP::TeamPtr team = Battle().GetMyTeam();
  for (size_t place = 0; place < GroupItem->Columns.size(); ++place) {
    auto& column = *GroupItem->Columns[place];
    // Has to be set before InitUI, because Insert hands onClicked to each view that it creates.
    column.onClicked = [this](const PVP::CardPtr& card) { OnClicked(card); };
    if (!team) continue;
    // The hero's Pos chooses the column, not his index in Roles: one with Pos 2 is shown in
    // Columns[2] even if he comes first.
    for (const PVP::RolePtr& hero : team->Roles)
      if (hero->Pos == static_cast<int>(place)) column.ShowOwner(hero);
  }
  const Bundle& extras = intent->Extras();
  InitUI(extras.Get(CardLibraryItemHandlerParamsKey));
}

void UIBattleCardLibraryLayer::OnExit() {
  BaseDialogLayer::OnExit();
  // What the team remembers describes the columns of this layer. Kept, it would make the next
  // opening start from steps for cards that are not there.
  if (const PVP::TeamPtr team = Battle().GetMyTeam()) team->ClearCardLibraryCache();
  DropCardView();
}

void UIBattleCardLibraryLayer::OnCardLibraryChangedEvent() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team) return;
  PVP::Team::LibraryChanges groups;
  // With nothing left all lines go: what was remembered of them would mislead the next steps.
  if (!team->TryGenerateCardLibraryHandlerParams(groups)) team->ClearCardLibraryCache();
  InitUI(groups);
}

void UIBattleCardLibraryLayer::InitUI(const PVP::Team::LibraryChanges& groups) {
  // A column beyond the last group stays as it is, whereas one whose group has no steps is
  // emptied.
  for (size_t i = 0; i < GroupItem->Columns.size() && i < groups.size(); ++i)
    if (GroupItem->Columns[i]) GroupItem->Columns[i]->Apply(groups[i]);
  const PVP::TeamPtr team = Battle().GetMyTeam();
  TextTitle->SetText(
      Format(LanguageMgr::LanguageUI("battle_library_title"), team ? team->cardLibraryDatas().size() : 0));
}

void UIBattleCardLibraryLayer::OnClicked(const PVP::CardPtr& card) {
  OnPressed(card);
  TouchToCloseButton->SetActive(true);
}

// The order matters: the old view is recycled before cardView_ is overwritten, and placing comes
// last because it needs the new view.
void UIBattleCardLibraryLayer::OnPressed(const PVP::CardPtr& card) {
  DropCardView();
  InitCardView(card);
  SetZoomPoint();
}

void UIBattleCardLibraryLayer::OnTouchToCloseClicked() {
  DropCardView();
  TouchToCloseButton->SetActive(false);
}

void UIBattleCardLibraryLayer::DropCardView() {
  const engine::Ref<PvpCardView> shown = std::exchange(cardView_, nullptr);
  if (shown) shown->DoRecycle();
}

void UIBattleCardLibraryLayer::OnCloseLayer() {
  LayerManager::Close(LayerType::UIBattleCardLibraryLayer);
}

void UIBattleCardLibraryLayer::InitCardView(const PVP::CardPtr& card) {
  cardView_ = AssetBundleManager::Instance().LoadPrefab<PvpCardView>(
      LoadConfigMgr::GetResourceCode(PvpCardModel::CardPrefabPath));
  // Without a view SetZoomPoint also does nothing.
  if (!cardView_) return;
  engine::Object& object = cardView_->Object();
  object.SetParent(ZoomTrans.Get());
  object.ResetLocal();
  object.SetAsFirstSibling();
  cardView_->EnableTaycastTarget(false);
  if (card) cardView_->InitUI(card);
}

/// On the half of the screen away from the finger.
void UIBattleCardLibraryLayer::SetZoomPoint() {
  if (!cardView_) return;
  // Limits the distance by the width of ZoomTrans. With ZoomPoint.x at 600, a width of 1600 allows
  // 507.1 and gives 646; a width of 2000 allows 707.1, so 600 stands and gives 738.9.
  const float from_middle = std::min(ZoomPoint.x, (ZoomTrans->Size().x - 585.8f) / 2) + 138.9f;
  const bool touched_left = PointerIn(*ZoomTrans).x < 0;
  // The middle is x = 0: a finger at -200 puts the card at +from_middle, one at 0 or more at
  // -from_middle.
  cardView_->RootTransform->SetAnchoredPosition({touched_left ? from_middle : -from_middle, ZoomPoint.y});
}

}  // namespace Game
