/*
 * Shows the circles of posts, and the tabbed screen around them. UICircleLayer looks a tab up in
 * kTabs and loads the view for it; UIMomentsLayer shows the posts of one circle, which it does not
 * own but reads from MomentModel by its Type. Pages are asked from the server through
 * FriendController, and events that name a circle make the view with that Type draw its rows
 * again. Counts of unread posts live in the models too, where ShowMarks picks them up for the red
 * points, so they must outlast a view.
 */
#include "social/ui_circle_layer.h"

#include <algorithm>

#include "cards/lineup/team_lineup_controller.h"
#include "config/settings_tables.h"
#include "config/task_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/utility.h"
#include "model/player/player_name_model.h"
#include "model/player/reports.h"
#include "net/login_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "social/moment_row.h"
#include "social/person_cells.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIMomentsLayer)
DESCRIBED(UICircleLayer)

namespace {

using CircleType = MomentModel::CircleType;
using CircleTab = FriendController::CircleTab;
using State = Constant::EnumGameModelType;

/// The row template for a post, by its class. Each has a UIFriendGroupMomentItemBase. Only the company speaks
/// in its own circle.
std::string_view TemplateFor(const MomentModel::MomentBaseModel& moment, CircleType circle) {
  // Asked first because official posts keep their template in whatever circle they appear. Past
  // this line a post in the official circle gets an empty name, so the circle has to be checked
  // before the other classes.
  if (dynamic_cast<const MomentModel::OfficicalTweetModel*>(&moment)) return "UI_Moment_Official_Item";
  if (circle == CircleType::Official) return "";
  if (dynamic_cast<const MomentModel::FightModel*>(&moment)) return "UI_Moment_Fight_Item";
  if (dynamic_cast<const MomentModel::SwapInfoModel*>(&moment)) return "UI_Moment_CardExchange_Item";
  return "UI_Moment_Item";
}

/// Tabs stand in another order than the server counts circles in.
struct TabView {
  CircleTab tab;
  CircleType circle;
  std::string_view view;
};
// The Guild tab has no row: a lookup for it ends at std::end, which callers must check before they
// use the result.
constexpr TabView kTabs[] = {
    {CircleTab::Friends, CircleType::Friends, LayerType::UI_Lobby_Moments_View},
    {CircleTab::Official, CircleType::Official, LayerType::UI_Lobby_OfficialCircle_View},
    {CircleTab::WorldChannel, CircleType::WorldChannel, LayerType::UI_Lobby_Moments_WorldChannel_View},
    {CircleTab::Mine, CircleType::Mine, LayerType::UI_Lobby_Moments_Mine_View},
};

// Unread official posts are counted by the red point model, unlike the other circles, which use
// NewMsgNum.
int NewOfficials() {
  return Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::Officered);
}

}  // namespace

// ---------------------------------------------------------------- a circle

MomentModel::Moments& UIMomentsLayer::List() const {
  // Type must be a circle that the model keeps a list for, as the pointer is dereferenced at once.
  return *Singleton<MomentModel>::Ref().Get(Type);
}

void UIMomentsLayer::OnEnter(const BundlePtr& bundle) {
  IUIView::OnEnter(bundle);
  // Two steps lead to the post: Get points to a list entry, and the entry itself is a pointer to
  // the post. It is set before Init, so that rows can find their template from the start.
  Moments->TemplateOf = [this](int entry) { return TemplateFor(**List().Get(entry), Type); };
  Moments->Init<UIFriendGroupMomentItemBase>(
      List(),
      [this](UIFriendGroupMomentItemBase& row, const MomentModel::Moment& moment) {
        // The row learns its circle before it gets the post, so SetMoment can already rely on it.
        row.CircleType = Type;
        row.SetMoment(moment);
      },
      [this](int page, auto finished) {
        // The list says which page it wants, and its finished callback travels with the request,
        // so the list hears of the end without this view keeping any state of its own.
        Singleton<FriendController>::Ref().OnReq1933(page, false, Type, {this, std::move(finished)});
      },
      PagedView::Pull::Refreshes);
  Moments->Refresh();
  ReportDoing(State::Moments);
}

void UIMomentsLayer::OnResume() {
  IUIView::OnResume();
  if (Type == CircleType::Official && LayerManager::IsOpen(LayerType::FriendGroupInviteFight)) return;
  ReportDoing(State::Moments);
}

void UIMomentsLayer::OnDestroy() {
  // The count is carried over Clear, because the posts may go but the player still hasn't read
  // them: 4 unread before are 4 after, and the tab's mark stays right.
  const int news = List().NewMsgNum;  // not read yet
  List().Clear();
  List().NewMsgNum = news;
}

void UIMomentsLayer::OnRefreshed(CircleType circle) {
  OnChanged(circle);
  // OnChanged has its own check but returns only from itself, so the circle is compared again. The
  // count is set to 0 only if something was unread, which spares a needless sync.
  if (circle == Type && Type == CircleType::Official && NewOfficials() > 0)
    RedPointController::OnSyncStateRedPosProto(RedPosType::Officered, 0);
}

void UIMomentsLayer::OnChanged(CircleType circle) {
  if (circle != Type) return;
  // Rows are drawn with what is known now, and only then are names asked for.
  Moments->ShowRows();
  OnReqPlayerNameProto();
}

void UIMomentsLayer::OnAddMomentEvent(CircleType circle) {
  OnChanged(circle);
  constexpr int kFirstPost = 1;  // behind the row that refreshes
  constexpr float kSeconds = 0.22f;
  // OnChanged has redrawn the rows, so the new post is in its place by now. For another circle
  // list stays null and the method ends below, as it does when the first post is not among the
  // shown rows.
  const auto* list = circle == Type ? Object().GetBelow<engine::ListView>() : nullptr;
  engine::Object* row = list ? list->ShownItem(kFirstPost) : nullptr;
  if (!row) return;
  // A tween still running on this row would pull at the same scale. The row is then pressed flat
  // to a height of 0.02 and grows to its full size in 0.22 seconds.
  engine::KillTweens(*row);
  row->SetLocalScale({1, 0.02f, 1});
  engine::ScaleTo(*row, engine::Vec3(1), kSeconds);
}

void UIMomentsLayer::OnSearchSocialEvent(engine::Args found) {
  // Views of other tabs may hear the same event, and the check for an active object keeps them
  // from opening the dialog too. An empty result has no element 0 to read.
  if (Object().Active() && !found.empty())
    FriendController::ShowSocialInfoDialog(found[0].To<SocialModel::Social>());
}

// Gathers whoever wrote or answered in this circle, each once, and asks for their names in one
// request. A post by 7 with answers from 9, 7 and 0 gives 7 and 9: the repeat is dropped and ids
// below 1 are nobody. Official accounts are left out as well.
void UIMomentsLayer::OnReqPlayerNameProto() const {
  std::vector<int> unknown;
  const auto add = [&](int64_t id) {
    const int user = static_cast<int>(id);
    if (id > 0 && !Cfg_OfficialCircle_JsonReader::IsOfficial(id) && !std::ranges::count(unknown, user))
      unknown.push_back(user);
  };
  for (const MomentModel::Moment& moment : List().list) {
    add(moment->PublisherId);
    for (const MomentModel::Reply& reply : moment->Replys) add(reply.ReviewerId);
  }
  PlayerNameFactory::OnReqProtePlayerName(unknown);
}

// ---------------------------------------------------------------- the screen

std::string UICircleLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_6");
}

void UICircleLayer::OnEnter(const IntentPtr& intent) {
  UITabBarsLayer::OnEnter(intent);
  SetPicture(Myself, OwnFigure());
  ShowMarks();
  CheckShowOpenWebViewButton();
  // The panel is a component of its own, beside the exchange that it leads to.
  AssetBundleManager& assets = AssetBundleManager::Instance();
  // An empty path means the panel isn't among the assets, and the screen then opens without it.
  if (const std::string panel = assets.FindPath(kExchangePanel); !panel.empty())
    assets.LoadPrefabNotPool(panel, ExchangeTrans.Get());
}

void UICircleLayer::OnResume() {
  UITabBarsLayer::OnResume();
  CheckShowOpenWebViewButton();
}

bool UICircleLayer::OnViewWillDismiss() {
  constexpr int kLeavesCircle = 607;
  ReportStep(kLeavesCircle);
  return false;
}

IUIView* UICircleLayer::InitTabView(int tabIndex) {
  // Null comes back in two cases: the tab has no row in kTabs, or its prefab could not be made.
  const auto* tab = std::ranges::find(kTabs, static_cast<CircleTab>(tabIndex), &TabView::tab);
  if (tab == std::end(kTabs)) return nullptr;
  AssetBundleManager& assets = AssetBundleManager::Instance();
  engine::Object* made = assets.LoadPrefabNotPool(assets.FindPath(tab->view), ContentTrans.Get());
  return made ? made->Get<IUIView>() : nullptr;
}

void UICircleLayer::OnTabSelected(UITabEntry& entry) {
  // The base goes first, because ShowMarks reads curTabIndex_ to see which tab is chosen.
  UITabBarsLayer::OnTabSelected(entry);
  ShowMarks();
}

bool UICircleLayer::OnTabBarPreSelected(UITabEntry& entry) {
  // Only Guild is answered with true, after a toast that it isn't open yet; the other tabs get
  // false.
  if (entry.TabIndex != static_cast<int>(CircleTab::Guild)) return false;
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_NewMainUI_Tips_Guild_Unopened"));
  return true;
}

void UICircleLayer::ShowMarks() {
  for (size_t circle = 0; circle < redPoints.size(); ++circle) {
    // The place in redPoints is the number of the circle, not of the tab, so the objects must be
    // laid out in the order of CircleType. A circle without a list in the model shows 0.
    const auto type = static_cast<CircleType>(circle);
    const MomentModel::Moments* moments = Singleton<MomentModel>::Ref().Get(type);
    RedPointController::CreateRedPoint(redPoints[circle].Get(), RedPointType::RedImgAndNum,
                                       type == CircleType::Official ? NewOfficials()
                                       : moments                    ? moments->NewMsgNum
                                                                    : 0);
  }
  // curTabIndex_ counts tabs, which stand in another order than circles, so it goes through kTabs
  // before the model is asked.
  const auto* tab = std::ranges::find(kTabs, static_cast<CircleTab>(curTabIndex_), &TabView::tab);
  Owl->SetActive(tab == std::end(kTabs) || Singleton<MomentModel>::Ref().Get(tab->circle)->Count() > 0);
}

// ---------------------------------------------------------------- what the player can do here

void UICircleLayer::OnPostMomentButtonClicked() {
  LayerManager::ShowLayer(LayerType::FriendGroupPostMomentLayer, LayerKind::PopUpOnBlur);
}

void UICircleLayer::OnPostDuelClicked() {
  // One challenge at a time: while TimeTicks is above 0 no new one can be started, and the player
  // is taken to his own tab instead.
  if (Singleton<MomentModel>::Ref().FightingOneDuel.TimeTicks > 0) {  // it waits there, and can be taken back
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("circle_duel_waits"));
    return OnSelectTabEvent(static_cast<int>(CircleTab::Mine));
  }
  TeamLineupController::ShowSelectBattleTypeDialog(
      [](int type, int, std::string) {
        // Only the battle type is filled in; the rest of the message keeps its defaults until the
        // challenge dialog uses it.
        auto duel = std::make_shared<Protocol::FightingADuel>();
        duel->set_battletype(type);
        FriendController::ShowInviteFightDialog(duel);
      },
      true, 0, "", false, true);
}

// Called on entering and again on each resume. The button appears only if the channel has a config
// and its currencyNum isn't empty, for that field is what OnOpenWebViewClicked gives to OpenURL.
void UICircleLayer::CheckShowOpenWebViewButton() {
  const auto* channel = Cfg_Channel_JsonReader::GetChannelConfig(Singleton<LoginModel>::Ref().channel);
  const bool has_page = channel && !channel->currencyNum.empty();
  BtnOpenWebView->SetActive(has_page);
  // has_page already implies that channel is not null.
  if (has_page) OpenWebViewButtonTxt->SetText(channel->icon_name());
}

void UICircleLayer::OnOpenWebViewClicked() {
  // The config is looked up anew at the tap, so both conditions are checked again.
  const auto* channel = Cfg_Channel_JsonReader::GetChannelConfig(Singleton<LoginModel>::Ref().channel);
  if (channel && !channel->currencyNum.empty()) Utility::OpenURL(channel->currencyNum);
}

}  // namespace Game
