/*
 * Runs a banner with a page for each path in ActivityLobbyIcons. InitUI gives the list its
 * callbacks; the list then asks OnGetItemByIndex for pages, which UIActivityDrawItem fills. The
 * timer and the end of a drag both lead to GotoPageIndex and Flip, which slide the content and
 * lock dragging and snapping until it has arrived. _pageIndex is shared by all these paths, and
 * isReady_ tells RefreshUI and OnResume whether the list still has to be set up.
 */
#include "lobby/panels/ui_activity_task_show.h"

#include <algorithm>

#include "config/guide_tables.h"
#include "config/load_config_mgr.h"
#include "engine/motion/tween.h"
#include "foundation/singleton.h"
#include "model/offers/activity_model.h"
#include "shop/active_task_controller.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIActivityTaskShow)
DESCRIBED(UIActivityDrawItem)

void UIActivityTaskShow::Awake() {
  _autoActivityRotationTime = static_cast<float>(LoadConfigMgr::GetGlobalInt("autoActivityRotationTime"));
}

int UIActivityTaskShow::GetTotalItemDataCount() const {
  return static_cast<int>(Singleton<ActivityModel>::Ref().ActivityLobbyIcons.size());
}

void UIActivityTaskShow::OnInitUI() {
  _iconPaths = Singleton<ActivityModel>::Ref().ActivityLobbyIcons;
  Frame->SetActive(!_iconPaths.empty());
  // On an inactive object the routine isn't started and isReady_ stays false, so OnResume or a
  // later RefreshUI tries again.
  if (Object().Active()) Run(InitUI());
}

engine::Routine UIActivityTaskShow::InitUI() {
  co_await engine::EndOfFrame();  // the list knows its size by then
  _pageIndex = std::min(_pageIndex, std::max(0, static_cast<int>(_iconPaths.size()) - 1));
  ScrollListView->Init(
      [this](engine::ListView& list, int index) { return OnGetItemByIndex(list, index); },
      static_cast<int>(_iconPaths.size()), true, [this](const engine::PointerEvent&) { OnBeginDrag(); },
      [this](int nearest) { OnEndDrag(nearest); }, [this](int page) { OnSnapNearestChanged(page); });
  isReady_ = true;
  // Read after the wait for the end of the frame, since Flip multiplies this width by the page
  // number.
  _pageWidth = ScrollListView->Object().Size().x;
  _pageIndex = 0;
  StartTurning(_autoActivityRotationTime);
}

void UIActivityTaskShow::RefreshUI() {
  if (!ScrollListView) return;
  if (!isReady_) return OnInitUI();
  _iconPaths = Singleton<ActivityModel>::Ref().ActivityLobbyIcons;
  Frame->SetActive(!_iconPaths.empty());
  // With three icons left, index 3 no longer exists and the banner returns to page 0. With none
  // left this holds too, as 0 >= 0.
  const bool gone = _pageIndex >= static_cast<int>(_iconPaths.size());
  if (gone) _pageIndex = 0;
  ScrollListView->Refresh(static_cast<int>(_iconPaths.size()), _pageIndex, gone);
}

engine::Object* UIActivityTaskShow::OnGetItemByIndex(engine::ListView& list, int index) {
  // Checked against the copied paths, which also gave the list its count; the model's own list may
  // have changed since.
  if (index < 0 || index >= static_cast<int>(_iconPaths.size())) return nullptr;
  engine::Object* page = list.NewItem(DRAW_ITEM_NAME);
  auto* item = page ? page->Get<UIActivityDrawItem>() : nullptr;
  if (!item) return nullptr;
  item->OnInitUI(_iconPaths[static_cast<size_t>(index)], index);
  // A page is as large as the list, to match the width by which Flip moves.
  page->SetSize(list.Object().Size());
  return page;
}

// ---------------------------------------------------------------- turning

void UIActivityTaskShow::StartTurning(float seconds) {
  // A time of zero or less stops the turning, so the configured value can switch it off.
  if (seconds > 0)
    Invoke(AUTO_NEXT, seconds, seconds, [this] { AutoNext(); });
  else
    CancelInvoke(AUTO_NEXT);
}

void UIActivityTaskShow::OnResume() {
  if (!isReady_) OnInitUI();  // something else came over it at once
  StartTurning(_autoActivityRotationTime);
}
void UIActivityTaskShow::OnPause() {
  CancelInvoke(AUTO_NEXT);
}

void UIActivityTaskShow::AutoNext() {
  GotoPageIndex(_pageIndex + 1);
}

void UIActivityTaskShow::GotoPageIndex(int pageIndex) {
  // Locked before the page changes: during the slide OnSnapNearestChanged would otherwise
  // overwrite _pageIndex with pages that are merely passed.
  SetAllowFlip(false);
  // Past the last page it starts again: with four pages, AutoNext on page 3 asks for 4 and gets 0.
  // A negative index isn't caught here, so callers have to keep it at 0 or above.
  _pageIndex = pageIndex < static_cast<int>(_iconPaths.size()) ? pageIndex : 0;
  Flip();
}

void UIActivityTaskShow::Flip() {
  // The content moves left: page 2 at a width of 320 lies at -640. Page 0 is reached in 0.1
  // seconds instead of 0.8, as the way back may cross all pages.
  const engine::Vec2 target(-_pageWidth * static_cast<float>(_pageIndex), 0);
  engine::MoveAnchoredTo(*ContentTrans, target, _pageIndex == 0 ? kBackToStart : FLIP_ANIM_DURATION)
      .OnComplete(this, [this, target] {
        // The exact position and the list's own item are settled before snapping is allowed again.
        ContentTrans->SetAnchoredPosition(target);
        ScrollListView->SnapToItem(_pageIndex);
        SetAllowFlip(true);
      });
}

void UIActivityTaskShow::SetAllowFlip(bool allow) {
  allowFlip_ = allow;
  ScrollListView->SetEnableDrag(allow);  // no finger pulls at a turning page
  ScrollListView->SetEnableSnap(allow);
}

// ---------------------------------------------------------------- the finger

void UIActivityTaskShow::OnBeginDrag() {
  // A drag reported during a flip is ignored, and the timer keeps running.
  if (!allowFlip_) return;
  CancelInvoke(AUTO_NEXT);
  _dragFlag = true;
}

void UIActivityTaskShow::OnEndDrag(int nearestItemIndex) {
  // Comes before _dragFlag is cleared, so the lock has already taken over from the flag and no
  // snap can change the page in between.
  GotoPageIndex(std::clamp(nearestItemIndex, 0, std::max(0, static_cast<int>(_iconPaths.size()) - 1)));
  // The seven seconds also hold for the turns that follow, until OnResume or a new InitUI brings
  // back the configured time.
  StartTurning(DRAG_DURING_TIME);
  _dragFlag = false;
}

void UIActivityTaskShow::OnSnapNearestChanged(int index) {
  if (_dragFlag || !allowFlip_) return;
  _pageIndex = index;
}

// ---------------------------------------------------------------- a page

void UIActivityDrawItem::OnInitUI(const std::string& iconPath, int index) {
  _index = index;
  SetPicture(ImgIcon, iconPath);
  const ActivityModel& model = Singleton<ActivityModel>::Ref();
  const auto place = static_cast<size_t>(index);
  // The ids are matched to the icons by position. They are read from the model now, while the icon
  // is from the banner's copy, so the place is checked first; without an activity the name is
  // empty.
  const auto activity =
      place < model.ActivityLobbyIds.size() ? model.Find(model.ActivityLobbyIds[place]) : nullptr;
  TextName->SetText(activity ? activity->eventCfg->name() : "");  // the language may have changed since
}

void UIActivityDrawItem::OnDrawItemClicked() {
  // The screen counts all activities, the banner only those that are announced.
  const ActivityModel& model = Singleton<ActivityModel>::Ref();
  const auto place = static_cast<size_t>(_index);
  if (place >= model.ActivityLobbyIds.size()) return;
  // The id's position in the full list, counted from 0, is what the screen takes as its tab.
  const auto tab = std::ranges::find(model.ActivityList, model.ActivityLobbyIds[place],
                                     [](const ActivityModel::Item& item) { return item->id; });
  ActiveTaskController::ShowActiveLayer(static_cast<int>(tab - model.ActivityList.begin()));
}

}  // namespace Game
