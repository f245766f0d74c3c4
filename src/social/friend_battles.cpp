/*
 * Carries an arranged battle from the challenge to its result. The OnReq methods send what the
 * player wants, and the FromServer objects near the end bring in what the server tells. A 1913
 * push sets chooseBattleType and goes out as kFriendFight; OnSendFriendFightEvent then opens the
 * dialog for that step or sends the lineup with 1914. Players who meet by password come through
 * 3101 to 3103, with choosePwd and choosePwdFrind remembering who was met. Several requests read
 * chooseBattleType and chooseItemIdx instead of taking them as arguments, so these must be set
 * before sending and reset only afterwards.
 */
#include <algorithm>

#include "battle/core/battle_events.h"
#include "battle/core/fight_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "cards/lineup/team_lineup_controller.h"
#include "engine/core/log.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/lineup_events.h"
#include "model/cards/team_lineup_model.h"
#include "model/people/doing.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/from_server.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/PwdMatchRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/PwdMatchResponse.pb.h"
#include "social/friend_battle_dialogs.h"
#include "social/friend_controller.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/stack/layer_manager.h"

// Battles that the player arranges with a friend, or with somebody who knows the same password.

namespace Game {

namespace {

// Gives 0 when there is no current lineup, so 1914 can be sent either way.
int CurrentLineup() {
  const TeamLineupModel::Lineup& lineup = Singleton<TeamLineupModel>::Ref().GetCurTeamLineup();
  return lineup ? lineup->id : 0;
}

/// In these both pick their cards anew, so nobody chooses a lineup.
bool HasLineups(int type) {
  using Type = PVP::BattleType;
  // The search reaches the end for a type that is not a draft. ArenaVs is found, which gives
  // false; a number that matches none of the four gives true, and the player is asked for a
  // lineup.
  constexpr Type kDrafts[] = {Type::ArenaVs, Type::Psw_ArenaVs, Type::Arena2Vs, Type::Psw_Arena2Vs};
  return std::ranges::find(kDrafts, static_cast<Type>(type)) == std::end(kDrafts);
}

}  // namespace

// ---------------------------------------------------------------- what the player asks for

void FriendController::OnReq1911(int id, int status, ReplyAction action) {
  // The type of battle is not an argument: the request carries whatever chooseBattleType holds at
  // this moment.
  Protocol::request1911 request;
  request.set_friendid(id);
  request.set_status(status);
  request.set_battetype(chooseBattleType);
  Ask(request, std::move(action));
}

// A refusal carries the battle type too. Callers that reset chooseBattleType do it after this
// call, or the server would be told type 1.
void FriendController::OnReq1912(int id, int status, ReplyAction action) {
  Protocol::request1912 request;
  request.set_friendid(id);
  request.set_status(status);
  request.set_battetype(chooseBattleType);
  Ask(request, std::move(action));
}

// Reads chooseItemIdx as well as chooseBattleType, so the lineup id has to be stored before the
// call.
void FriendController::OnReq1914(int id, ReplyAction action) {
  Protocol::request1914 request;
  request.set_ty(1);
  request.set_friendid(id);
  request.set_lupidx(chooseItemIdx);
  request.set_itype(chooseBattleType);
  Ask(request, std::move(action));
}

void FriendController::OnReq1915(int id, ReplyAction action) {
  Protocol::request1915 request;
  request.set_userid(id);
  Ask(request, std::move(action));
}

void FriendController::OnReq1921(ReplyAction action) {
  Ask(Protocol::request1921(), std::move(action));
}

void FriendController::OnReq3101(int status, int pwd, ReplyAction action) {
  Protocol::request3101 request;
  request.set_op(status);
  request.set_pwd(pwd);
  Ask(request, std::move(action));
}

void FriendController::OnReq3102(int userid, int pwd, ReplyAction action) {
  Protocol::request3102 request;
  request.set_targetuserid(userid);
  request.set_pwd(pwd);
  request.set_battletype(chooseBattleType);
  Ask(request, std::move(action));
}

// The answer is taken by HearPasswordFriend, which ignores it unless it is about choosePwdFrind.
void FriendController::OnReq3103(int userid, ReplyAction action) {
  Protocol::request3103 request;
  request.set_targetuserid(userid);
  Ask(request, std::move(action));
}

// Both checks come before `close`, so a challenge that cannot be made leaves the caller's dialog
// open under the message.
void FriendController::Challenge(int id, const std::string& name, int status,
                                 const std::function<void()>& close) {
  if (!MayBeChallenged(status)) return Tell(DoingOf(status).refusal);
  // A value other than 0 stops the challenge and is shown as the waiting time: 12 left gives
  // friend_53 with 12.
  if (const int64_t left = Singleton<FriendModel>::Ref().SecondsToNextFight())
    return ToastManage::MakeUIText(Format(LanguageMgr::LanguageUI("friend_53"), left));
  close();
  // The first argument of the callback goes unused, because OnReq1911 takes the type from
  // chooseBattleType. The friend comes back as arguments, so nothing needs to be captured here.
  TeamLineupController::ShowSelectBattleTypeDialog(
      [](int, int friend_id, const std::string& friend_name) {
        SendChallenge(friend_id, friend_name, [friend_id](ReplyAction arrived) {
          Singleton<FriendController>::Ref().OnReq1911(friend_id, kAsk, std::move(arrived));
        });
      },
      false, id, name);
}

// Takes the request as `ask`, so that different kinds of challenge can share the connection check
// and the dialog.
void FriendController::SendChallenge(int id, const std::string& name,
                                     const std::function<void(ReplyAction)>& ask) {
  if (!Singleton<PBNetMgr>::Ref().IsConnected()) return Tell("challenge_lost");
  ShowFriendSendFightDialog(id, name);
  // The dialog has to be open by now: it is looked up here so that the reply can mark it through
  // OnArrived.
  const engine::Ref dialog =
      LayerManager::GetLayer<UIFriendSendFightDialogLayer>(LayerType::FriendSendFightDialogLayer);
  ask({dialog, [dialog] { dialog->OnArrived(); }});
}

// ---------------------------------------------------------------- how it goes on

void FriendController::OnSendFriendFightEvent(FriendModel::EnumFriendMode mode,
                                              FriendModel::EnumFriendFight status, int userId,
                                              const std::string& name, const std::string& avatar) {
  using Fight = FriendModel::EnumFriendFight;
  // Posted challenges and pushes without a valid user id are not handled here.
  if (mode == FriendModel::EnumFriendMode::Moment || userId < 1) return;
  if (Battle().IsBattleExist && (status == Fight::Revice || status == Fight::ChooseStart)) {
    // The lobby still hears of it while a stage loads. What came of it would lie over the battle there.
    OnReq1912(userId, kRefuse);
    // Only after the refusal is built, since that still carries the type of the battle being
    // refused.
    chooseBattleType = 1;
    return;
  }
  if (status == Fight::Revice) return ShowFriendReceiveFightDialog(userId, name, avatar);
  // ChooseEnd counts only when it names the player himself: his lineup is in and he waits. The
  // push then holds his own id, so the opponent comes from enemyId and enemyName, kept since
  // ChooseStart. If it names the other one, nothing opens.
  if (status == Fight::ChooseEnd && userId == Singleton<PlayerModel>::Ref().AccountInfo.userId)
    return ShowFriendLineupWaitDialog(
        enemyId, enemyName, [](int id) { Singleton<FriendController>::Ref().OnRefusedFighting(id); },
        [](int id) { Singleton<FriendController>::Ref().OnCanceledFighting(id); });
  if (status != Fight::ChooseStart) return;

  // Kept for the later ChooseEnd, which opens the waiting dialog with them.
  enemyId = userId;
  enemyName = name;
  // Whether the battle came from a challenge sent, one received or a shared password, its dialogs
  // go before the next step. The lineup dialog is closed too, as it is shown anew below with
  // callbacks for this duel.
  for (const LayerType& done :
       {LayerType::FriendSendFightDialogLayer, LayerType::FriendReceiveFightDialogLayer,
        LayerType::FriendGroupMatching, LayerType::UI_Lobby_Card_BattleType_Dialog_Prefab,
        LayerType::TeamLineupChooseDialog})  // for a battle with a stranger, or to look at them
    LayerManager::Close(done);
  // In a draft the current lineup's id, or 0, is sent at once and no dialog asks for it.
  if (!HasLineups(chooseBattleType)) {
    chooseItemIdx = CurrentLineup();
    return OnReq1914(userId);
  }
  TeamLineupModel& lineups = Singleton<TeamLineupModel>::Ref();
  lineups.ResetCurTeamLineup();  // the duel is fought with what is saved
  lineups.SwitchTeamLineupByBattleType(1);
  // Announced after both the reset and the switch, so listeners find the lineup that the dialog
  // will start from.
  MessageCenter::DispatchMessage(kLineupChanged);
  TeamLineupController::ShowTeamLineupChooseDialog(
      TeamLineupModel::TeamLineupChooseType::Exchange, [this, userId] { OnSelectedLineup(userId); },
      [this, userId] {
        // OnRefusedFighting closes nothing itself, because the waiting dialog uses it as well. The
        // lineup dialog is therefore closed here.
        LayerManager::CloseDownTo(LayerType::TeamLineupChooseDialog);
        OnRefusedFighting(userId);
      });
}

void FriendController::OnSelectedLineup(int friendId) {
  LayerManager::CloseDownTo(LayerType::TeamLineupChooseDialog);
  // Must come before OnReq1914, which reads chooseItemIdx.
  chooseItemIdx = CurrentLineup();
  OnReq1914(friendId);
}

// Serves both the lineup choice and the waiting dialog. The type goes back to 1 after the refusal
// has been sent with the old one.
void FriendController::OnRefusedFighting(int friendId) {
  Tell("friend_44");
  OnReq1912(friendId, kRefuse);
  chooseBattleType = 1;
}

// Takes the challenge back with 1911 and leaves chooseBattleType alone; HearArrangement resets it
// when Cancel comes in.
void FriendController::OnCanceledFighting(int friendId) {
  OnReq1911(friendId, kTakeBack);
}

void FriendController::GoBackFriendMatching() {
  LayerManager::Close(LayerType::FriendSendFightDialogLayer);
  // Both have asked at once: the other one's invitation waits for an answer.
  if (LayerManager::IsOpen(LayerType::FriendReceiveFightDialogLayer)) return;
  Tell("friend_110");
  // Reopens the match from what HearPasswordRoom stored. With nobody stored, the message is all
  // that appears.
  if (choosePwdFrind) ShowFriendMatching(choosePwd, *choosePwdFrind);
}

std::string FriendController::MakeOfflineText(int offlineTime) {
  constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  constexpr int64_t kMostDays = 7;
  // Never below 0, should offlineTime lie ahead of the server's clock.
  const int64_t away = std::max<int64_t>(0, Singleton<TimeTools>::Ref().GetServerTime() - offlineTime);
  const int64_t days = away / kDay;
  // Days are whole ones: 8 days away reads as 7 with friend_33, while 7 days and 23 hours still
  // takes friend_34 with 7.
  if (days > kMostDays) return Format(LanguageMgr::LanguageUI("friend_33"), kMostDays);
  if (days > 0) return Format(LanguageMgr::LanguageUI("friend_34"), days);
  // Less than a day: 5400 seconds give 1 hour, and the remaining 1800 give 30 minutes.
  return Format(LanguageMgr::LanguageUI("friend_35"), away / kHour, away % kHour / kMinute);
}

// ---------------------------------------------------------------- what the server tells

namespace {

void HearArrangement(const Protocol::response1913& push) {
  using Fight = FriendModel::EnumFriendFight;
  const auto status = static_cast<Fight>(push.status());
  const Protocol::Friend& other = push.friend_();
  // Set before the message goes out, because those who hear it may answer with requests that carry
  // this type.
  FriendRequests().chooseBattleType = push.battletype();
  MessageCenter::DispatchMessage(kFriendFight, FriendModel::EnumFriendMode::Friend, status, other.friendid(),
                                 other.name(), other.avatarid());
  // What comes of it is over: no later draft is taken for this battle.
  if (status == Fight::Cancel || status == Fight::TimeOver || status == Fight::Refuse ||
      status == Fight::Fight || status == Fight::NoFriend)
    FriendRequests().chooseBattleType = 1;
}
const FromServer kArrangement(1913, HearArrangement);

void HearResult(const Protocol::response1920& push) {
  // A battleresult other than 1 counts as lost.
  const bool won = push.battleresult() == 1, at_once = push.endtype() == 2;
  FriendRequests().chooseBattleType = 1;
  PvpSceneModel& battle = Battle();
  battle.ParseBattleShowLog(push.showlogs());
  battle.battleStatus = won ? PVP::BattleStatus::GameWin : PVP::BattleStatus::GameLose;
  // Uses the type from the push, since chooseBattleType is already back at 1.
  battle.SetBattleResult(won, at_once, static_cast<PVP::BattleType>(push.battletype()));
  // A spectator gets only BattleResult. A player gets the end event, and BattleResult before it
  // when endtype is 2. The model is filled first, so both find the result in place.
  if (at_once || battle.IsSpectator()) FightController::BattleResult(push.missed());
  if (!battle.IsSpectator()) MessageCenter::DispatchMessage(PVP::RoleEvent::BattleEndEvent);
}
const FromServer kResult(1920, HearResult);

void HearPasswordRoom(const Protocol::response3101& reply) {
  enum { kAlone = 1, kMet, kOnceMore };
  FriendController& controller = FriendRequests();
  if (reply.result() == kAlone)
    return controller.ShowFriendSendPasswordWaitDialog(reply.pwd(), reply.timeout());
  if (reply.result() == kOnceMore) return controller.ShowFriendPassWordMatch();
  if (reply.result() != kMet) return;
  // Without a player there is nobody to show, so an earlier choosePwdFrind stays untouched.
  if (!reply.has_player())
    return engine::LogError("Somebody has come to the room {}, but not who", reply.pwd());
  // Stored before the dialog opens: GoBackFriendMatching reopens it from these, and
  // HearPasswordFriend compares ids with them.
  controller.choosePwd = reply.pwd();
  controller.choosePwdFrind = FriendModel::ParseFriend(reply.player());
  controller.ShowFriendMatching(reply.pwd(), *controller.choosePwdFrind);
}
const FromServer kPasswordRoom(3101, HearPasswordRoom);

// Result 2 returns to the person met, 3 returns to entering a password, and other values change
// nothing.
void HearPasswordChallenge(const Protocol::response3102& reply) {
  enum { kBackToHim = 2, kBackToThePassword };
  if (reply.result() == kBackToHim) return FriendRequests().GoBackFriendMatching();
  if (reply.result() != kBackToThePassword) return;
  Tell("friend_101");
  LayerManager::Close(LayerType::FriendSendFightDialogLayer);
  FriendController::ShowFriendPassWordMatch();
}
const FromServer kPasswordChallenge(3102, HearPasswordChallenge);

void HearPasswordFriend(const Protocol::response3103& reply) {
  // A reference, so the changes below land in the controller's own copy.
  std::optional<FriendModel::Friend>& other = FriendRequests().choosePwdFrind;
  if (!other || other->friendID != reply.userid()) return;
  // Compared before the new status is written. Going from 1 to 0 stamps the time; a repeated 0
  // keeps the first stamp.
  if (other->status && !reply.status())
    other->offlineTime = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  other->status = reply.status();
  MessageCenter::DispatchMessage(kPasswordFriendChanged, *other);
}
const FromServer kPasswordFriend(3103, HearPasswordFriend);

}  // namespace

}  // namespace Game
