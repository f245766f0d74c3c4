/*
 * Shows who has brought whom, the gifts for it and the dialogs around it. Data flows one way: the
 * panel draws what CallupModel holds, a click sends a request through FriendController, and the
 * answer changes the model and dispatches a message that makes the panel run Show again. Nothing
 * here writes to the model. Since the same tile may be filled many times, its setter switches each
 * part on or off explicitly instead of relying on how it looked before.
 */
#include "social/call_up_view.h"

#include <algorithm>

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/split.h"
#include "engine/ui/event_system.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "model/cards/collecting_model.h"
#include "model/people/friend_model.h"
#include "model/player/player_model.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIFriendCallupRewardItem)
DESCRIBED(UIFriendCallupTaskItem)
DESCRIBED(UIFriendCallupFollowItem)
DESCRIBED(UIFriendCallupItem)
DESCRIBED(UIFriendCallup)
DESCRIBED(UIFriendAddCallupLayer)
DESCRIBED(UIFriendCallupCountDownItem)
DESCRIBED(UIFriendCallupAutoUnlockLayer)

namespace {

using AwardState = CallupModel::AwardState;
using BindState = CallupModel::BindState;

// The numbers given to Word throughout this file are endings of language keys: Word(18) reads
// "UI_Lobby_Friend_Call-up_Prefab_18".
std::string Word(int number) {
  return LanguageMgr::LanguageUI("UI_Lobby_Friend_Call-up_Prefab_" + std::to_string(number));
}

// Gives null when the key has no path, when loading fails or when the prefab has no T on it, so
// callers test the result. What is made becomes a child of parent.
template <class T>
T* Make(std::string_view key, engine::Object& parent) {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  const std::string path = assets.FindPath(key);
  engine::Object* made = path.empty() ? nullptr : assets.LoadPrefabNotPool(path, &parent);
  return made ? made->Get<T>() : nullptr;
}

/// The server doesn't say here what he looks like. Whoever hasn't been met yet has no face.
void ShowFace(engine::Image& face, int userId) {
  const SocialModel::Social* known = Singleton<SocialModel>::Ref().Find(userId);
  const FriendModel::Friend* met = Singleton<FriendModel>::Ref().FindById(userId);
  // SocialModel comes first, then FriendModel, and 0 if neither knows him. When the tables have no
  // item for that id, the general icon is shown.
  const auto* avatar = Cfg_Item_JsonReader::GetConfig(known ? known->AvatarID : met ? met->avatarID : 0);
  SetPicture(&face, avatar ? avatar->icon : "icon.friends");
}

/// Empty: no gift shows such an item.
std::string_view TileFor(ItemType type) {
  switch (type) {
    case ItemType::Coin:
      return "UI_Lobby_Friend_Call-up_Reward_Currency_Item";
    case ItemType::Skin:
      return "UI_Lobby_Friend_Call-up_Reward_Skin_Item";
    case ItemType::Avatar:
      return "UI_Lobby_Friend_Call-up_Reward_Avatar_Item";
    case ItemType::Emotion:
    case ItemType::Monument:
    case ItemType::AvatarFrame:
      return "UI_Lobby_Friend_Call-up_Reward_Item";
    default:
      // CreateAwards takes the empty name as a sign to leave the item out. A new kind of item
      // needs a case here before it can appear in a gift.
      return {};
  }
}

}  // namespace

// ---------------------------------------------------------------- gifts

void UIFriendCallupRewardItem::Init(const Cfg_Item_JsonData& item, int num) {
  // Only the address is kept, for the tips shown on a tap, so the table entry has to outlive this
  // tile.
  _item = &item;
  SetPicture(Icon, item.icon);
  // Num and Face are OPTIONAL in the description, since not every template has them; hence the
  // tests.
  if (Num) Num->SetText(std::to_string(num));
  if (Face)
    SetPicture(Face, item.GetItemType() == ItemType::AvatarFrame
                         ? CollectingModel::AvatarPath(Singleton<PlayerModel>::Ref().BaseInfo.avatarID)
                         : "");
}

void UIFriendCallupRewardItem::OnItemClicked() {
  if (_item) UITools::ShowAwardTips(_item->itemName(), Object().Position(), {});
}

void UIFriendCallupTaskItem::SetCallupAward(const CallupModel::CallUpAward& award) {
  // CreateAwards only adds tiles. As Show runs after nearly every message, calling it each time
  // would add the same items again, so it is skipped while the tile keeps its gift.
  if (awardIndexId_ != award.AwardIndexId) CreateAwards(award.AwardId);
  awardIndexId_ = award.AwardIndexId;
  const AwardState state = Callup().StateOf(award);
  // While the gift is unfinished the count comes from the model, but never exceeds the goal. With
  // Num 3 and two friends who have enough wins, done is 2, the text "2 / 3" and the bar two thirds
  // full. In the other states done is simply Num.
  const int done = state == AwardState::UNFINSHED
                       ? std::min(award.Num, Callup().GetCompletedAwardTaskNum(award.WinNum))
                       : award.Num;
  const int word = state == AwardState::COLLECTED ? 3 : state == AwardState::FINSHED ? 2 : 1;
  Description->SetText(Format(Word(word), award.Num, award.WinNum, done, award.Num));
  ProgressTxt->SetText(std::to_string(done) + " / " + std::to_string(award.Num));
  // A goal of 0 would mean dividing by zero; such a gift gets a full bar.
  Progress->fill = award.Num > 0 ? static_cast<float>(done) / static_cast<float>(award.Num) : 1;
  SetPicture(Progress, state == AwardState::UNFINSHED ? "bar.xp" : "bar.done");
  RewardButton->interactable = state == AwardState::FINSHED;
  CompletedObj->SetActive(state == AwardState::FINSHED);
  CollectedObj->SetActive(state == AwardState::COLLECTED);
}

void UIFriendCallupTaskItem::CreateAwards(int awardId) {
  const Cfg_Award_JsonData* award = Cfg_Award_JsonReader::GetConfig(awardId);
  if (!award) return;
  // An award has four fixed slots. An id of 0 or less, an unknown item or a kind without a tile
  // skips just that slot, and the others still appear.
  for (const auto& [id, num] : {std::pair{award->itemId1, award->itemNum1},
                                {award->itemId2, award->itemNum2},
                                {award->itemId3, award->itemNum3},
                                {award->itemId4, award->itemNum4}}) {
    const Cfg_Item_JsonData* item = id > 0 ? Cfg_Item_JsonReader::GetConfig(id) : nullptr;
    const std::string_view tile = item ? TileFor(item->GetItemType()) : std::string_view();
    if (tile.empty()) continue;
    if (auto* made = Make<UIFriendCallupRewardItem>(tile, *RewardsTrans)) made->Init(*item, num);
  }
}

void UIFriendCallupTaskItem::OnItemClicked() {
  // Looks the gift up in the model again instead of trusting what was drawn, as its state may have
  // changed since. Only a finished gift is claimed, and the search ends with it.
  for (const CallupModel::CallUpAward& award : Callup().Awards)
    if (award.AwardIndexId == awardIndexId_ && Callup().StateOf(award) == AwardState::FINSHED)
      return Singleton<FriendController>::Ref().OnReq1958(awardIndexId_);
}

// ---------------------------------------------------------------- people

void UIFriendCallupFollowItem::SetCallupPlayer(const CallupModel::CallUpRole& player) {
  // Somebody who refused counts as nobody, so the button to add a person returns. Otherwise
  // exactly one of WaitingObj and ActivatedObj is on, depending on IsBound.
  const bool is_somebody = player.userId && player.bindState != BindState::Refuse;
  AddButton->SetActive(!is_somebody);
  WaitingObj->SetActive(is_somebody && !player.IsBound());
  ActivatedObj->SetActive(is_somebody && player.IsBound());
  Somebody->SetActive(is_somebody);
  ShowFace(*Face, player.userId);
  NameTxt->SetText(player.userName);
  WinNumTxt->SetText(Format(Word(6), player.winNum));
}

void UIFriendCallupFollowItem::OnAddClicked() {
  LayerManager::ShowLayer(LayerType::AddCallupLayer, LayerKind::PopUp);
}

void UIFriendCallupItem::SetCallupPlayer(const CallupModel::CallUpRole& player) {
  userId_ = player.userId;
  ApplyObj->SetActive(player.bindState == BindState::Apply);
  ActivatedObj->SetActive(player.IsBound());
  ShowFace(*Face, player.userId);
  NameTxt->SetText(player.userName);
  WinNumTxt->SetText(Format(Word(6), player.winNum));
}

void UIFriendCallupItem::OnOperationClicked(int operation) {
  // The row itself stays as it is until the answer has changed the model and kBindingChanged
  // redraws the panel.
  Singleton<FriendController>::Ref().OnReq1959(userId_, operation);
}

// ---------------------------------------------------------------- the panel

void UIFriendCallup::OnEnter(const BundlePtr& bundle) {
  UIView::OnEnter(bundle);
  // Draws what is already known before asking, so the panel isn't blank while the answer is on its
  // way.
  Show();
  Ask();
}

void UIFriendCallup::Ask() {
  Singleton<FriendController>::Ref().OnReq1956();
}

void UIFriendCallup::Show() {
  const CallupModel& model = Callup();
  for (size_t i = 0; i < TaskItems.size(); ++i) {
    // The number of tiles is fixed. With 5 tiles and 3 gifts, the last two are hidden, and the
    // test also keeps the index below within Awards.
    const bool has_award = i < model.Awards.size();
    TaskItems[i]->Object().SetActive(has_award);
    if (has_award) TaskItems[i]->SetCallupAward(model.Awards[i]);
  }
  CallupFollowItem->SetCallupPlayer(model.Follow);
  Nobody->SetActive(model.Followers.empty());
  TimesLeft->SetActive(!model.Followers.empty());
  FillList<UIFriendCallupItem>(
      *Followers, model.Followers,
      [](UIFriendCallupItem& row, const auto& follower) { row.SetCallupPlayer(follower); });
}

void UIFriendCallup::OnBindingChanged(int, bool isUp, BindState state) {
  // For isUp no text appears here. The panel is still redrawn, since Show listens to the same
  // message.
  if (isUp) return;
  if (state == BindState::Agree) ToastManage::MakeUIText(Word(18));
  if (state != BindState::Refuse) return;
  ToastManage::MakeUIText(Word(17));
  engine::EventSystem::Get().TappedHasGone();  // nobody means the next one before he has seen him
}

void UIFriendCallup::OnTipsClicked() {
  UITools::ShowScrollDialog(Word(22), Word(23));
}

void UIFriendCallup::OnAutoUnlockInfoClicked() {
  if (!Callup().Followers.empty()) LayerManager::ShowLayer(LayerType::CallupAutoUnlockLayer, LayerKind::Tip);
}

// ---------------------------------------------------------------- its dialogs

int UIFriendAddCallupLayer::CheckID(const std::string& text) {
  if (text.empty()) return ToastManage::MakeUIText(Word(19)), 0;
  // Blanks around the number are allowed. What can't be read as a number becomes 0, and the last
  // line turns negative ones into 0 too: " 123 " gives 123, "abc" and "-5" give 0. Only an empty
  // field and the player's own number bring up a text.
  const int id = ParseInt(Utility::Trimmed(text)).value_or(0);
  if (id == Singleton<PlayerModel>::Ref().AccountInfo.userId) return ToastManage::MakeUIText(Word(20)), 0;
  return std::max(0, id);
}

void UIFriendAddCallupLayer::OnOKClicked() {
  const int id = CheckID(IDInputField->text);
  if (!id) return;
  // The dialog closes in the reply action, not at the click, so the number typed stays in view
  // until then.
  Singleton<FriendController>::Ref().OnReq1957(id, {this, [this] {
                                                      AudioMgr::PlayEffect("Btn001");
                                                      ToastManage::MakeUIText(Word(21));
                                                      CloseSelf();
                                                    }});
}

void UIFriendCallupCountDownItem::SetCallupPlayer(const CallupModel::CallUpRole& player) {
  constexpr int kDay = 24 * 60 * 60;
  int days = 0, hours = 0, minutes = 0;
  // The end is the time of binding plus a limit in days: a limit of 30 adds 2,592,000 seconds. The
  // limit is widened to 64 bits before it is multiplied, since an int would overflow beyond 24,855
  // days. The minutes are there only because Convert wants somewhere to put them; the text shows
  // days and hours.
  TimeTools::Convert(player.bindTime + int64_t{LoadConfigMgr::GetGlobalInt("CallUpTimeLimit")} * kDay, days,
                     hours, minutes);
  NameTxt->SetText(player.userName);
  CountDownTxt->SetText(Format(Word(13), days, hours));
}

void UIFriendCallupAutoUnlockLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // The rows are made once, on entering. The layer listens to no messages of its own, so later
  // changes to the followers don't alter an open list.
  for (const CallupModel::CallUpRole& follower : Callup().Followers)
    if (auto* row =
            Make<UIFriendCallupCountDownItem>("UI_Lobby_Friend_Call-up_CountDownInfo_Item", *ListTrans))
      row->SetCallupPlayer(follower);
}

}  // namespace Game
