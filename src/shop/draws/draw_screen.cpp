/*
 * Drives a row of pool pages by finger, by arrows and by AutoNext, and keeps the controls below on
 * the same pool. _pageIndex is the page in sight or aimed at, _fadeIndex the one the controls were
 * last set to. Drags report through the handlers given to Pages, while the buttons go through
 * TurnTo and a tween; _allowFlip is off during the tween so that the drag handlers keep out. IDs
 * of pools that were looked at gather in _redPointList and are sent when the layer exits.
 */
#include "shop/draws/draw_screen.h"

#include <algorithm>
#include <cmath>

#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "model/player/reports.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UILobbyDrawCardsLayer)

std::string UILobbyDrawCardsLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_Basic_DrawCards_Prefab_1");
}

bool UILobbyDrawCardsLayer::OnViewWillDismiss() {
  constexpr int kGuideStep = 305;
  ReportStep(kGuideStep);
  return false;
}

void UILobbyDrawCardsLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  ShopModel& shop = Singleton<ShopModel>::Ref();
  // Sorted before the wanted index is looked up, since the index counts in the sorted order.
  shop.SortDrawItems();
  ReportDoing(Constant::EnumGameModelType::DrawCards);
  const int wanted = shop.GetShopItemIndex(intent->Extras().Get(DialogExtra::kCurrency));
  // An index below the range opens the first page and one beyond it the last; without pools it is
  // 0.
  Run(Build(std::clamp(wanted, 0, std::max(0, PageCount() - 1))));
}

engine::Routine UILobbyDrawCardsLayer::Build(int index) {
  Pages->Init([this](engine::ListView& list, int page) { return MakePage(list, page); }, PageCount(), true,
              [this](const engine::PointerEvent& event) { OnBeginDrag(event); },
              [this](int page) { OnEndDrag(page); }, [this](int page) { OnSnapNearestChanged(page); });
  GotoPageIndex(index);
  SetFlipButtons();
  SetControls(index);
  co_await engine::EndOfFrame();
  co_await engine::EndOfFrame();  // the dots have their places now
  // Repeats the move of GotoPageIndex, now that the layout is done.
  Pages->SnapToItem(index);
  SetItemRedPointState(index);
}

engine::Object* UILobbyDrawCardsLayer::MakePage(engine::ListView& list, int index) const {
  const ShopModel::DrawItemPtr pool = Singleton<ShopModel>::Ref().GetDrawItemAtIndex(index);
  // Null tells the list that there is no page, for an index without a pool as for an item that
  // could not be made.
  engine::Object* page = pool ? list.NewItem("UI_Lobby_Draw_Item") : nullptr;
  if (!page) return nullptr;
  page->SetSize(list.ViewSize());
  page->Get<UILobbyDrawItem>()->SetItem(pool);
  return page;
}

void UILobbyDrawCardsLayer::OnResume() {
  TitledLayer::OnResume();
  ReportDoing(Constant::EnumGameModelType::DrawCards);
}

void UILobbyDrawCardsLayer::OnExit() {
  TitledLayer::OnExit();
  StopFlip();
  if (Singleton<ShopModel>::Ref().Exists(ShopModel::DAILY_FIRST_WIN_DRAW_ID))
    _redPointList.erase(ShopModel::DAILY_FIRST_WIN_DRAW_ID);  // marked until it has been drawn
  // A set, so a pool visited several times is sent once.
  RedPointController::OnSyncStateRedPosProto(RedPosType::DrawCardShop,
                                             std::vector(_redPointList.begin(), _redPointList.end()));
}

// ---------------------------------------------------------------- pages

void UILobbyDrawCardsLayer::GotoPageIndex(int index) {
  // _pageIndex starts at 0 and the list at its first page, so there is nothing to move.
  if (index == 0) return;
  SetAllowFlip(true);
  _pageIndex = index;
  List->MoveToItem(index);
}

void UILobbyDrawCardsLayer::RefreshUI() {
  StopFlip();
  // TurnTo took the touches away and the end of the flip would give them back; as that flip was
  // just stopped, they are given back here.
  SetAllowFlip(true);
  // With page index 3 and three pools left, the page is gone and the first one takes its place.
  const bool stays = _pageIndex < PageCount();
  if (!stays) _pageIndex = 0;
  Pages->Refresh(PageCount(), _pageIndex, !stays);
  SetFlipButtons();
  SetControls(_pageIndex);
  SetItemRedPointState(_pageIndex);
}

void UILobbyDrawCardsLayer::OnInvalidEvent() {
  // Ended pools leave the model first, so that the refresh counts only those that remain.
  Singleton<ShopModel>::Ref().RemoveAllInvalid();
  RefreshUI();
}

void UILobbyDrawCardsLayer::SetFlipButtons() {
  PreviousObj->SetActive(_pageIndex > 0);
  NextObj->SetActive(_pageIndex < PageCount() - 1);
}

void UILobbyDrawCardsLayer::SetAllowFlip(bool allow) {
  _allowFlip = allow;
  Touches->takes_touches = allow;
  Pages->SetEnableSnap(allow);
}

void UILobbyDrawCardsLayer::Turn(int by) {
  const int page = _pageIndex + by;
  // Clicks during a flip and steps beyond either end are ignored; there is no wrapping here,
  // unlike in AutoNext.
  if (_allowFlip && page >= 0 && page < PageCount()) TurnTo(page);
}

void UILobbyDrawCardsLayer::AutoNext() {
  if (const int pages = PageCount(); pages > 0) TurnTo((_pageIndex + 1) % pages);
}

void UILobbyDrawCardsLayer::TurnTo(int page) {
  // Locked before _pageIndex changes, or the snap handler could overwrite the target with a page
  // that merely passes by.
  SetAllowFlip(false);
  _pageIndex = page;
  SetFlipButtons();
  Flip();
}

void UILobbyDrawCardsLayer::Flip() {
  StopFlip();
  FadeControls(false, true);
  const auto place = [this] { return List->Offset().x; };
  const auto move = [this](float x) { List->SetOffset({x, 0}); };
  // Pages are as wide as the view, so with a width of 1080 page index 2 lies at 2160.
  const float target = List->ViewSize().x * static_cast<float>(_pageIndex);
  engine::Sequence flip;
  flip.Append(engine::ValueTo(*this, place, move, target, FLIP_ANIM_DURATION).SetEase(FlipCurve));
  // At 0.3 into the slide of 0.8 the faded controls change to the new pool and return, before the
  // page has come to rest.
  flip.CallAt(INSERT_ANIM_POS, this, [this] {
    SetControls(_pageIndex);
    FadeControls(true, true);
  });
  flip.OnComplete(this, [this, target] {
    // Sets the exact place first, so that the snapping switched on below finds the list already on
    // its page.
    List->SetOffset({target, 0});
    Pages->SnapToItem(_pageIndex);
    SetFlipButtons();
    SetAllowFlip(true);
    List->SetSnapTarget(_pageIndex);
    SetItemRedPointState(_pageIndex);
  });
  flip.SetId(FLIP_ANIM_ID);
}

void UILobbyDrawCardsLayer::SetControls(int index) {
  _fadeIndex = index;
  Controls->Init(index);
}

// ---------------------------------------------------------------- under the finger

void UILobbyDrawCardsLayer::OnBeginDrag(const engine::PointerEvent& event) {
  constexpr float kMoved = 0.01f;
  if (!_allowFlip || std::abs(event.delta.x) <= kMoved) return;
  // A drag to the left leads to the next page. At the last page, or the first when dragging right,
  // no other pool can come, so the controls stay.
  if (event.delta.x < 0 ? _pageIndex >= PageCount() - 1 : _pageIndex <= 0) return;
  FadeControls(false, true);
  _fadeOut = true;
}

void UILobbyDrawCardsLayer::OnEndDrag(int nearestItemIndex) {
  if (!_allowFlip) return;
  const int index = std::clamp(nearestItemIndex, 0, std::max(0, PageCount() - 1));
  // A drag that ends on its own page still has to bring back controls that it faded out; only if
  // neither page nor fading changed is there nothing to do.
  if (!_fadeOut && index == _fadeIndex) return;
  SetControls(index);
  FadeControls(true, true);
  _fadeOut = false;
}

void UILobbyDrawCardsLayer::OnSnapNearestChanged(int index) {
  // During a flip _pageIndex already holds the target, so the pages sliding past must not replace
  // it.
  if (!_allowFlip || index < 0 || index >= PageCount()) return;
  _pageIndex = index;
  SetFlipButtons();
  SetItemRedPointState(index);
}

void UILobbyDrawCardsLayer::SetItemRedPointState(int index) {
  if (const ShopModel::DrawItemPtr pool = Singleton<ShopModel>::Ref().GetDrawItemAtIndex(index))
    _redPointList.insert(pool->ID);
}

}  // namespace Game
