/*
 * Shows the people of FriendModel two to a line, either as a screen of their own or beside the
 * posts, and a dialog for one of them. FriendList reads the model afresh whenever it draws and
 * follows kFriendChanged. The dialog instead works on its own copy of a friend, which the same
 * event renews, and its buttons send requests and close it. UIFriendMainLayer also holds back a
 * change of tab or a dismissal while a challenge stands.
 */
#include "social/friend_screens.h"

#include <algorithm>

#include "battle/core/pvp_scene_controller.h"
#include "engine/services/device.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/people/doing.h"
#include "model/player/player_model.h"
#include "model/player/player_name_model.h"
#include "model/player/reports.h"
#include "social/friend_controller.h"
#include "social/friend_panels.h"
#include "ui/dialogs/doors.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIFriendGroupItem)
DESCRIBED(FriendList)
DESCRIBED(UIFriendLayer)
DESCRIBED(UIFriendMainLayer)
DESCRIBED(UIFriendInfo)

namespace {

using State = Constant::EnumGameModelType;
using Type = FriendModel::EnumFriendType;
using Opt = FriendModel::EnumOpt;

FriendModel& Model() {
  return Singleton<FriendModel>::Ref();
}
}  // namespace

// ---------------------------------------------------------------- the list

void UIFriendGroupItem::Init(int startIndex, int length) {
  // Cells from length on are hidden and not filled: startIndex 4 with length 1 puts entry 4 in the
  // first cell and hides the second.
  for (int i = 0; i < static_cast<int>(Friends.size()); ++i) {
    Friends[static_cast<size_t>(i)]->Object().SetActive(i < length);
    if (i < length)
      Friends[static_cast<size_t>(i)]->SetFriend(Model().List()[static_cast<size_t>(startIndex + i)]);
  }
}

constexpr int kInALine = 2;

void FriendList::Show(bool reset) {
  const int count = Model().Count();
  EmptyListObj->SetActive(count == 0);
  // Set up once, with no lines; the real number follows below. The callback asks the model each
  // time it runs, so it needs nothing captured from this call.
  if (!LoopListView->Initialised())
    LoopListView->InitListView(0, [](engine::ListView& list, int line) {
      engine::Object* made = list.NewItem("UI_Friend_Group_Item");
      const int start = line * kInALine, length = std::clamp(Model().Count() - start, 0, kInALine);
      if (auto* row = made ? made->Get<UIFriendGroupItem>() : nullptr) row->Init(start, length);
      return made;
    });
  // Rounds up, so that an odd one out gets a line: 5 people make (5 + 1) / 2 = 3.
  LoopListView->SetCount((count + kInALine - 1) / kInALine, reset);
  // Going from 5 people to 6 leaves 3 lines, so the count alone would not bring the new one into
  // sight.
  LoopListView->RefreshShownItems();
}

void FriendList::OnRefreshFriendEvent(Opt opt, Type, const FriendModel::Friend& one) {
  // An update leaves everybody in place and is passed on for the one person. Anything else may
  // move the others, so the lines are filled again.
  if (opt == Opt::Update)
    MessageCenter::DispatchMessage(kFriendItemChanged, one);
  else
    Show(false);
}

// ---------------------------------------------------------------- the list as a screen

std::string UIFriendLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_7");
}

bool UIFriendLayer::OnViewWillDismiss() {
  constexpr int kFriendsLeft = 705;
  ReportStep(kFriendsLeft);
  return false;
}

void UIFriendLayer::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  IDTxt->SetText(std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId));
  SetPicture(Myself, OwnFigure());
  ReportDoing(State::Friend);
}

void UIFriendLayer::OnResume() {
  TitledLayer::OnResume();
  // Told again on return, since a screen on top may have reported another state.
  ReportDoing(State::Friend);
}

void UIFriendLayer::OnSearchClicked() {
  // Loaded on the first click and kept. A failed load leaves search_ empty, so the next click
  // tries once more.
  if (!search_) search_ = LoadPanel(LayerType::FriendSeach, *Content);
  if (!search_) return;
  search_->Object().SetActive(true);
  search_->OnEnter(nullptr);
}

void UIFriendLayer::OnCopyClicked() {
  engine::Device::SetClipboard(IDTxt->text);
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("friend_64"));
}

void UIFriendLayer::OnFightClicked() {
  FriendController::ShowFriendPassWordMatch();
}

// ---------------------------------------------------------------- posts and list side by side

std::string UIFriendMainLayer::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_7");
}

IUIView* UIFriendMainLayer::InitTabView(int tabIndex) {
  // Only the posts are loaded as a view; the friends are FriendsPage, which belongs to this screen
  // and is switched in OnTabSelected.
  return tabIndex == Moments ? LoadPanel(LayerType::UI_Lobby_Moments_View, *ContentTrans) : nullptr;
}

void UIFriendMainLayer::OnEnter(const IntentPtr& intent) {
  UITabBarsLayer::OnEnter(intent);
  ShowNumbers();
}

void UIFriendMainLayer::ShowNumbers() {
  TxtFriendInfo->SetText(Format(LanguageMgr::LanguageUI("friend_online"), Model().GetOnlineFriendNum(),
                                Model().GetAllFriendNum()));
  redPoint->SetActive(Model().GetRedPointNum() > 0);
}

/// The player's own challenge waits among the posts.
static bool HasChallenge() {
  return Singleton<MomentModel>::Ref().FightingOneDuel.TimeTicks > 0;
}

bool UIFriendMainLayer::OnTabBarPreSelected(UITabEntry& entry) {
  // Returning true holds the tab back until the player confirms; the entry's own Callback then
  // makes the change. The entry is kept in a Ref and checked, as it may be gone by then.
  if (entry.TabIndex != Friends || !HasChallenge()) return false;
  UITools::ShowConfirm(LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_Moments_Prefab_26"),
                       Owned(this, [tab = engine::Ref<UITabEntry>(entry)] {
                         if (tab && tab->Callback) tab->Callback(*tab);
                       }));
  return true;
}

void UIFriendMainLayer::OnTabSelected(UITabEntry& entry) {
  UITabBarsLayer::OnTabSelected(entry);
  FriendsPage->SetActive(entry.TabIndex == Friends);
  if (topBars_)
    topBars_->SetState(TopBar::BtnBack |
                       (entry.TabIndex == Moments ? TopBar::CardExchangeInfo : TopBar::AllResources));
  ReportDoing(entry.TabIndex == Friends ? State::Friend : State::Moments);
}

bool UIFriendMainLayer::OnViewWillDismiss() {
  if (curTabIndex_ != Moments || !HasChallenge()) return false;
  // The screen stays while the question is open. On a yes the challenge is cancelled first, then
  // the screen closes itself.
  UITools::ShowConfirm(LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_Moments_Prefab_26"), Owned(this, [this] {
                         FriendRequests().CancelMomentsFighting();
                         CloseSelf();
                       }));
  return true;
}

// ---------------------------------------------------------------- one of them

void UIFriendInfo::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // The intent must be there and carry kFriend.
  friend_ = intent->Extras().Get(kFriend);
  Draw();
}

void UIFriendInfo::Draw() {
  UIFriendItem->SetFriend(friend_);
  // A friend has one kind, so at most one of these groups shows; a kind not named here shows none.
  ApplyObj->SetActive(friend_.fty == Type::Apply);
  RecommendObj->SetActive(friend_.fty == Type::Recent);
  FriendObj->SetActive(friend_.fty == Type::Friend);
  // WatchButton and FightingObj take turns: one shows in battle, the other out of it. A status of
  // zero only changes the picture to the disabled one.
  WatchButton->SetActive(IsInBattle(friend_.status));
  FightingObj->SetActive(!IsInBattle(friend_.status));
  SetPicture(FightingObj->Get<engine::Image>(),
             friend_.status ? "button.primary.normal" : "button.primary.disabled");
  SetPicture(ImgHeart,
             friend_.attention ? "UI_Lobby_Friends_Attention_Cancel" : "UI_Lobby_Friends_Attention1");
  TxtAttention->SetText(
      LanguageMgr::LanguageUI(friend_.attention ? "UI_Friend_UnAttention" : "UI_Friend_Attention"));
}

void UIFriendInfo::OnRefreshFriendEvent(Opt opt, Type, const FriendModel::Friend& one) {
  if (one.friendID != friend_.friendID) return;
  if (opt == Opt::Remove) return CloseSelf();
  // Opt::Add changes nothing here.
  if (opt != Opt::Update) return;
  // The kind the dialog was opened with outlives the update, so the group of buttons does not
  // change under the player's hand.
  const Type kind = friend_.fty;
  friend_ = one;
  friend_.fty = kind;
  Draw();
}

void UIFriendInfo::OnInfoClicked() {
  ShowProfile(friend_.friendID);
  CloseSelf();
}

void UIFriendInfo::OnDeleteClicked() {
  UITools::ShowConfirm(Format(LanguageMgr::LanguageUI("friend_36"), InWords(friend_.name)),
                       Owned(this, [this] {
                         FriendRequests().OnReq1903(friend_.friendID);
                         CloseSelf();
                       }));
}

void UIFriendInfo::OnWatchClicked() {
  Singleton<PvpSceneController>::Ref().Req1130(friend_.friendID, 1);
  CloseSelf();
}

void UIFriendInfo::OnChallengeClicked() {
  // Closing is handed over as a callback, so Challenge settles when it happens, while
  // OnWatchClicked closes at once.
  FriendController::Challenge(friend_.friendID, friend_.name, friend_.status, [this] { CloseSelf(); });
}

void UIFriendInfo::OnAddClicked() {
  FriendRequests().Follow(friend_.friendID);
  CloseSelf();
}

void UIFriendInfo::OnIgnoreClicked() {
  FriendRequests().OnReq1908(friend_.friendID);
  CloseSelf();
}

void UIFriendInfo::OnPeakClicked() {
  FriendRequests().OnReq1915(friend_.friendID);
  CloseSelf();
}

void UIFriendInfo::Answer(bool accept) {
  // Accepting is sent as 1 and refusing as 2. The request takes a list, here with a single id.
  FriendRequests().OnReq1904({friend_.friendID}, accept ? 1 : 2);
  CloseSelf();
}

}  // namespace Game
