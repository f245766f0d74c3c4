// How the screens of friends are shown for their pictures.

#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/people/social_events.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/call_up_view.h"
#include "social/friend_controller.h"
#include "social/ui_social_layer.h"
#include "ui/parts/tab_bars_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// The same id has to appear in the record and in the call that opens a dialog, since several
// dialogs are given only an id and a name.
constexpr int kFriend = 90005, kStranger = 90010;

// Makes a complete record out of the few things that differ between the pictures. The avatar is
// text with two numbers joined by an underscore, such as "104_203".
Protocol::Friend Somebody(int id, const char* name, const char* avatar, int relation, int status) {
  Protocol::Friend record;
  record.set_friendid(id);
  record.set_name(name);
  record.set_sign("Collects left gloves.");
  record.set_avatarid(avatar);
  record.set_followstat(relation);
  // Gives people different but steady stars: id 90005 has 5 and id 90010 has 10.
  record.set_stars(id % 100);
  record.set_status(status);
  // Counted back from the server's clock, 7500 seconds or 2 hours and 5 minutes, so the span looks
  // the same whenever the picture is taken.
  record.set_offlinetime(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) - 7500);
  return record;
}

// The one who is followed and follows back; only his status changes from picture to picture.
Protocol::Friend Xiaoman(int status) {
  constexpr int kBoth = 2;
  return Somebody(kFriend, "林小满", "112_200", kBoth, status);
}

// The record goes straight into the dialog and into no model, which is enough because the dialog
// receives the whole Social.
void ShowInfo(int relation, int status) {
  FriendController::ShowSocialInfoDialog(
      SocialModel::Social(Somebody(kStranger, "Orla Finch", "104_203", relation, status)));
}

// Adds one person who has applied and one recent rival to the model. It has to run before a
// friends' screen opens, so that the screen finds them there.
void FillFriends() {
  FriendModel& friends = Singleton<FriendModel>::Ref();
  const auto add = [&](FriendModel::EnumFriendType type, const Protocol::Friend& record) {
    friends.AppendOne(type, FriendModel::ParseFriend(record));
  };
  add(FriendModel::EnumFriendType::Apply, Somebody(90002, "Asa Bloom", "108_200", 3, 8));
  add(FriendModel::EnumFriendType::Recent, Somebody(90003, "Juno Vale", "102_201", 0, 6));
}

/// One of the four lists, as the server tells it: he follows some, and nobody has visited him.
void ShowSocials(SocialModel::SocialType list) {
  FriendController::ShowSocialLayer();
  // The layer must be open already, for the pointer is used at once. The list's number serves as
  // the tab's index, so tabs have to stand in the order of SocialType.
  LayerManager::GetLayer<UISocialLayer>(LayerType::UI_Lobby_Social_Layer)
      ->OnSelectTabEvent(static_cast<int>(list));
  // With servers the real lists are left as they are, and nothing invented is mixed in.
  if (ShotOf::HasServers()) return;
  SocialModel::Records people;
  if (list == SocialModel::SocialType::Followers) {
    *people.Add() = Xiaoman(25);
    *people.Add() = Somebody(90001, "Orla Finch", "104_203", 1, 8);
    *people.Add() = Somebody(90004, "Old Teo", "117_202", 2, 0);
  }
  // Lists other than Followers are parsed as well, with a size of 0, so the picture shows a known
  // but empty list. For Followers the size is 3.
  Singleton<SocialModel>::Ref().Parse(0, people.size(), people, list);
  // Comes after Parse, because whoever hears it will read the model.
  MessageCenter::DispatchMessage(kSocialsRefreshed, list);
}

/// As the server tells it: two have been brought, one wants to come.
void FillCallup() {
  const auto now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  Protocol::CallUp bonds;
  const auto set = [&](Protocol::CallUpRole& role, int id, const char* name, int wins, int hours, int state) {
    role.set_userid(id);
    role.set_username(name);
    role.set_winnum(wins);
    // Bonds are given as hours before now: 30 hours become 108000 seconds, so the age shown does
    // not drift with the date.
    role.set_bindtime(now - hours * 3600);
    role.set_bindstate(state);
  };
  set(*bonds.mutable_uproles(), 90002, "Old Teo", 31, 30, Protocol::AGREE);
  set(*bonds.add_downroles(), 90012, "阿澈", 0, 0, Protocol::APPLY);
  set(*bonds.add_downroles(), 90005, "Asa Bloom", 14, 51, Protocol::AGREE);
  set(*bonds.add_downroles(), 90007, "Wren Adair", 11, 117, Protocol::AGREE);
  for (const int award : {1, 2, 3}) bonds.add_awards()->set_awardid(award);
  // The loop above has to run first, as element 0 must exist. One award of three is taken, which
  // shows both looks in a single picture.
  bonds.mutable_awards(0)->set_awardstate(Protocol::CallUpAward::COLLECTED);
  // As with the lists, the model is filled first and the message follows.
  Singleton<CallupModel>::Ref().Parse(bonds.uproles(), bonds.downroles(), bonds.awards());
  MessageCenter::DispatchMessage(kCallupKnown);
}

void ShowCallup() {
  FriendController::ShowSocialLayer();
  // Stands between the two openings: the layer must exist to hold the panel, and the panel's
  // OnEnter should find the bonds already in the model.
  if (!ShotOf::HasServers()) FillCallup();
  // Both steps may give null, a missing layer or a panel that did not load, and then the picture
  // is simply without the panel.
  if (const auto* screen = LayerManager::GetLayer<UISocialLayer>(LayerType::UI_Lobby_Social_Layer))
    if (UIFriendCallup* panel = UIFriendCallup::Load(screen->Object())) panel->OnEnter(nullptr);
}

// Pairs a picture's name with the function that brings its screen up. The functions capture
// nothing, so each one prepares what its own screen needs and can't count on another having run
// before. Dotted names are further states of a screen, such as another list or another relation.
const ShotOf kSocial({
    {"UI_Lobby_Social_Prefab", [] { ShowSocials(SocialModel::SocialType::Followers); }},
    {"social.visitors", [] { ShowSocials(SocialModel::SocialType::Visitors); }},
    {"UI_Lobby_Social_Info_Prefab",
     [] { FriendController::ShowSocialInfoDialog(SocialModel::Social(Xiaoman(8))); }},
    {"social.watch", [] { ShowInfo(2, 25); }},
    {"social.stranger", [] { ShowInfo(3, 0); }},
    {"UI_Lobby_TheFriendSendFight_Dialog_Prefab",
     [] {
       // The dialog is told only an id and a name, so the model has to meet him first.
       Singleton<FriendModel>::Ref().Meet(Xiaoman(8));
       FriendController::ShowFriendSendFightDialog(kFriend, "林小满");
     }},
    {"UI_Lobby_TheFriendReceiveFight_Dialog_Prefab",
     [] {
       // The battle type is not among the dialog's arguments; it is left in the controller before
       // the dialog opens.
       Singleton<FriendController>::Ref().chooseBattleType = 3;
       FriendController::ShowFriendReceiveFightDialog(kStranger, "Orla Finch", "104_203");
     }},
    {"UI_Lobby_TheFriendLineupWait_Dialog_Prefab",
     [] {
       Singleton<FriendModel>::Ref().Meet(Xiaoman(8));
       // The two callbacks do nothing, since nobody answers in a picture.
       FriendController::ShowFriendLineupWaitDialog(kFriend, "林小满", [](int) {}, [](int) {});
     }},
    {"UI_Lobby_Friends_Prefab",
     [] {
       FillFriends();
       LayerManager::ShowLayer(LayerType::FriendsLayer, LayerKind::Screen);
     }},
    {"UI_Lobby_FriendMainLayer_Prefab",
     [] {
       FillFriends();
       LayerManager::ShowLayer(LayerType::FriendMainLayer, LayerKind::Screen,
                               Bundle().Put(UIGeneralTabBarsLayer::kTabType, 1));
     }},
    {"UI_Lobby_Friend_Info_Prefab",
     [] {
       FillFriends();
       FriendController::ShowFriendInfoDialog(Singleton<FriendModel>::Ref().List().front());
     }},
    {"UI_Lobby_Friend_BattleResuest_Prefab",
     [] {
       const Protocol::Friend rival = Somebody(kStranger, "Orla Finch", "104_203", 0, 8);
       // The dialog gets just the id, so the rival is put among the recent ones before it opens.
       Singleton<FriendModel>::Ref().AppendOne(FriendModel::EnumFriendType::Recent,
                                               FriendModel::ParseFriend(rival));
       FriendController::ShowBattleResultRequestFriendDialog(kStranger);
       // Plays the part of a search that has found him. It is sent after the dialog is shown, when
       // there is somebody to hear it.
       MessageCenter::DispatchMessage(kFriendFound, FriendModel::ParseFriend(rival));
     }},
    {"UI_Lobby_TheFriendLineup_Dialog_Prefab",
     [] { FriendController::ShowFriendLineupDialog(kFriend, 3, [](int) {}, [](int) {}); }},
    {"UI_Lobby_FriendGroup_CardExchange_Prefab",
     [] { LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeLayer, LayerKind::PopUpOnBlur); }},
    {"UI_Lobby_FriendGroup_CardExchange_Choose_Rarity_Prefab",
     [] {
       LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeChooseRarityLayer, LayerKind::PopUpOnBlur);
     }},
    {"UI_Lobby_FriendGroup_CardExchange_Records_Prefab",
     [] { LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeRecordsLayer, LayerKind::PopUpOnBlur); }},
    {"UI_Lobby_Friend_Call-up_Prefab", ShowCallup},
    {"UI_Lobby_Friend_Call-up_AutoUnlock_Prefab",
     [] {
       ShowCallup();
       // Without servers the bonds are already invented and the info can open at once. Otherwise
       // it is handed to request 1956 as the callback and waits for that.
       if (!ShotOf::HasServers()) return UIFriendCallup::OnAutoUnlockInfoClicked();
       Singleton<FriendController>::Ref().OnReq1956(UIFriendCallup::OnAutoUnlockInfoClicked);
     }},
    {"UI_Lobby_Friend_Call-up_Add_Prefab",
     [] { LayerManager::ShowLayer(LayerType::AddCallupLayer, LayerKind::PopUp); }},
    {"UI_Lobby_FriendGroup_Password_Prefab", [] { FriendController::ShowFriendPassWordMatch(); }},
    {"UI_Lobby_FriendGroup_SendPassword_Waiting_Dialog_Prefab",
     [] {
       const auto now = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
       // The time is a point on the server's clock, not a length: 48 seconds from the moment the
       // picture is set up.
       FriendController::ShowFriendSendPasswordWaitDialog(271828, now + 48);
     }},
    {"UI_Lobby_FriendGroup_Match_Prefab",
     [] {
       FriendController& friends = Singleton<FriendController>::Ref();
       // Has to be set before the next line, which dereferences it; controller and dialog then
       // speak of the same person.
       friends.choosePwdFrind = FriendModel::ParseFriend(Somebody(kStranger, "阿澈", "111_201", 0, 8));
       FriendController::ShowFriendMatching(271828, *friends.choosePwdFrind);
     }},
});

}  // namespace

}  // namespace Game
