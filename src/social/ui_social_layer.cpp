/*
 * Runs the social screen: tabs with paged lists, and a search by number laid over them. Each list
 * view reads its part of SocialModel by Type and asks FriendController for pages; model events
 * then update the rows, the total and the marks on the tabs. The search sends a number and waits
 * for the found event, which may also answer somebody else's request.
 */
#include "social/ui_social_layer.h"

#include <utility>

#include "config/split.h"
#include "engine/services/device.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/utility.h"
#include "model/player/player_model.h"
#include "model/player/reports.h"
#include "social/friend_controller.h"
#include "social/friend_panels.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"

namespace Game {

DESCRIBED(UISocialGroupItem)
DESCRIBED(UISocialBaseView)
DESCRIBED(UISocialSearch)
DESCRIBED(UISocialLayer)

namespace {

using State = Constant::EnumGameModelType;

}  // namespace

// ---------------------------------------------------------------- a list

const SocialModel::Socials& UISocialBaseView::List() const {
  return *Singleton<SocialModel>::Ref().Get(Type);
}

void UISocialBaseView::OnEnter(const BundlePtr& bundle) {
  IUIView::OnEnter(bundle);
  ReportDoing(State::Friend);
  // The lines are set up once. Later visits ask again only when there is news or no page has
  // arrived yet, which a negative PageIndex stands for.
  if (std::exchange(is_built_, true)) {
    // The line may have taken the first answer while another list was open.
    if (List().NewMsgNum > 0 || List().PageIndex < 0) Socials->Refresh();
    return;
  }
  Socials->InitLines<UISocialGroupItem>(
      List(), 2,
      [](UISocialGroupItem& line, std::span<const SocialModel::Social> two) {
        for (size_t i = 0; i < line.Socials.size(); ++i) {
          // Cells are reused, so both must be set each time. With five people the last line gets
          // one: its first cell is filled and its second hidden.
          line.Socials[i]->Object().SetActive(i < two.size());
          if (i < two.size()) line.Socials[i]->SetSocial(two[i]);
        }
      },
      [this](int page, auto finished) {
        Singleton<FriendController>::Ref().OnReq1972(page, Type, {this, std::move(finished)});
      },
      PagedView::Pull::Refreshes);
  ShowTotal();
  Socials->Refresh();
}

void UISocialBaseView::OnChanged(SocialModel::SocialType type) {
  // The event reaches the views of the other tabs too.
  if (type != Type) return;
  ShowTotal();
  Socials->ShowRows();
}

void UISocialBaseView::OnNews() {
  // The marks also change when they are cleared; without this check that would ask the server
  // again.
  if (List().NewMsgNum > 0) Socials->Renew();
}

void UISocialBaseView::ShowTotal() {
  // Before the first answer the total is unknown, so the text stays empty instead of claiming 0.
  const bool is_told = List().PageIndex >= 0;
  TotalTxt->SetText(is_told ? Format(LanguageMgr::LanguageUI(TotalItemsFormat), List().Total()) : "");
}

// ---------------------------------------------------------------- the search

void UISocialSearch::OnEnter(const BundlePtr& bundle) {
  UIView::OnEnter(bundle);
  Reset();
  IDInputField->Focus();
}

// Also runs when a follow request has been answered, which leaves the panel ready for the next
// number.
void UISocialSearch::Reset() {
  userId_ = 0;
  IDInputField->SetText("");
  SetSocialItemActive(false);
}

void UISocialSearch::SetSocialItemActive(bool active) {
  SocialItem->Object().SetActive(active);
  FollowObj->SetActive(active);
  Nobody->SetActive(!active);
}

int UISocialSearch::CheckID(const std::string& text) {
  if (text.empty()) return Tell("friend_65"), 0;
  // Blanks around the number are dropped, so " 42 " gives 42. What can't be read as a number
  // becomes 0, and OnSearchClicked sends only ids above 0.
  const int id = ParseInt(Utility::Trimmed(text)).value_or(0);
  if (id == Singleton<PlayerModel>::Ref().AccountInfo.userId) return Tell("friend_66"), 0;
  return id;
}

void UISocialSearch::OnSearchClicked() {
  SetSocialItemActive(false);  // whoever stood there has another number
  if (const int id = CheckID(IDInputField->text); id > 0) Singleton<FriendController>::Ref().OnReq1901(id);
}

void UISocialSearch::OnSearchSocialEvent(engine::Args found) {
  // A closed search is merely inactive and still receives the event, so an answer meant for
  // another view has to be ignored here.
  if (!Object().Active()) return;  // somebody else has asked
  if (found.empty()) return Tell("friend_63");
  const auto social = found[0].To<SocialModel::Social>();
  // Kept for OnFollowClicked, which must follow the person shown and not whatever is typed in the
  // field by then.
  userId_ = social.UserID;
  SetSocialItemActive(true);
  SocialItem->SetSocial(social);
}

void UISocialSearch::OnFollowClicked() {
  FollowObj->SetActive(false);  // once is enough
  Singleton<FriendController>::Ref().Follow(userId_);
}

void UISocialSearch::OnCloseClicked() {
  Reset();
  Object().SetActive(false);
}

// ---------------------------------------------------------------- the screen

std::string UISocialLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_7");
}

void UISocialLayer::OnEnter(const IntentPtr& intent) {
  UITabBarsLayer::OnEnter(intent);
  IDTxt->SetText(std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId));
  SetPicture(Myself, OwnFigure());
  ReportDoing(State::Friend);
  ShowMarks();
}

void UISocialLayer::OnResume() {
  UITabBarsLayer::OnResume();
  ReportDoing(State::Friend);
}

IUIView* UISocialLayer::InitTabView(int tabIndex) {
  // The position in this table is the tab index, so its order must match the tabs. Any other index
  // yields no view.
  static constexpr std::string_view kLists[] = {
      LayerType::UI_Lobby_Followers_View, LayerType::UI_Lobby_Fans_View, LayerType::UI_Lobby_Challengers_View,
      LayerType::UI_Lobby_Visitors_View};
  const bool is_list = tabIndex >= 0 && tabIndex < static_cast<int>(std::size(kLists));
  return is_list ? LoadPanel(kLists[tabIndex], *ContentTrans) : nullptr;
}

void UISocialLayer::OnTabSelected(UITabEntry& entry) {
  UITabBarsLayer::OnTabSelected(entry);
  // The search lies over all tabs and would otherwise stay open above the new list. It is null
  // until the first search.
  if (_socialSearch) _socialSearch->OnCloseClicked();
}

void UISocialLayer::ShowMarks() {
  for (size_t tab = 0; tab < Marks.size(); ++tab) {
    // The tab index is used directly as SocialType, so Marks must be in the order of that enum. A
    // type without a list shows 0.
    const SocialModel::Socials* list =
        Singleton<SocialModel>::Ref().Get(static_cast<SocialModel::SocialType>(tab));
    RedPointController::CreateRedPoint(Marks[tab].Get(), RedPointType::RedImgAndNum,
                                       list ? list->NewMsgNum : 0);
  }
}

void UISocialLayer::OnFightClicked() {
  FriendController::ShowFriendPassWordMatch();
}

void UISocialLayer::OnSearchClicked() {
  // Loaded on the first tap and kept. Later taps only activate it again, and OnEnter clears the
  // former number and result.
  if (!_socialSearch) _socialSearch = UISocialSearch::Load(*UIMainLayer);
  if (!_socialSearch) return;
  _socialSearch->Object().SetActive(true);
  _socialSearch->OnEnter(nullptr);
}

void UISocialLayer::OnCopyClicked() {
  engine::Device::SetClipboard(IDTxt->text);
  Tell("friend_64");
}

}  // namespace Game
