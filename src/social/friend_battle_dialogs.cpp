/*
 * Holds the dialogs that lead two players to a friendly battle: sending and receiving a challenge,
 * choosing a lineup and waiting for the other's, and meeting by a shared password. Requests go out
 * through FriendRequests(), and the server's answers come back as a mode and a status to
 * OnFriendFight, where each dialog decides whether to speak, to close or to ignore them.
 * FriendRequests() also keeps the chosen lineup and battle type between dialogs. Dialogs with two
 * faces share FacingDialog, whose clock ends in OnTimeOver. They also report what the player is
 * doing, so the order of reporting and closing matters.
 */
#include "social/friend_battle_dialogs.h"

#include <algorithm>
#include <utility>

#include "battle/around/pvp_match_layer.h"
#include "cards/lineup/team_lineup_controller.h"
#include "engine/motion/tween.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/collecting_model.h"
#include "model/cards/team_lineup_model.h"
#include "model/player/player_model.h"
#include "model/player/player_name_model.h"
#include "model/player/reports.h"
#include "protocol/battle_type.h"
#include "social/friend_controller.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(FacingDialog)
DESCRIBED(UIFriendSendFightDialogLayer)
DESCRIBED(UIFriendReceiveFightDialogLayer)
DESCRIBED(UIFriendLineupDialogLayer)
DESCRIBED(UIFriendLineupWaitDialogLayer)
DESCRIBED(UIFriendGroupPassWordDialogLayer)
DESCRIBED(UIFriendSendPwdWaitDialogLayer)
DESCRIBED(UIFriendGroupMatchingDialogLayer)

namespace {

using Mode = FriendModel::EnumFriendMode;
using Fight = FriendModel::EnumFriendFight;
using State = Constant::EnumGameModelType;

// Used by the dialogs that wait for the other player. The one that shows a received challenge runs
// no clock and closes when the status TimeOver arrives.
constexpr int kSecondsToAnswer = 30;

/// 0: unknown.
int AvatarOf(int user) {
  // The player met by password comes first, as he need not be a friend; then the friends are
  // searched, then SocialModel. The first match decides, even if its avatar is 0.
  const auto& met = FriendRequests().choosePwdFrind;
  if (met && met->friendID == user) return met->avatarID;
  if (const FriendModel::Friend* one = Singleton<FriendModel>::Ref().FindById(user)) return one->avatarID;
  const SocialModel::Social* social = Singleton<SocialModel>::Ref().Find(user);
  return social ? social->AvatarID : 0;
}

// find returns the end of the array for any other type, which makes the result false.
bool IsByPassword(int type) {
  using Type = PVP::BattleType;
  constexpr Type kTypes[] = {Type::Psw_FairVs, Type::Psw_UnlimitVs, Type::Psw_ArenaVs, Type::Psw_Arena2Vs};
  return std::ranges::find(kTypes, static_cast<Type>(type)) != std::end(kTypes);
}

void TellThatHePlays(const std::string& name) {
  ToastManage::MakeUIText(Format(LanguageMgr::LanguageUI("friend_54"), InWords(name)));
}

}  // namespace

// ---------------------------------------------------------------- face to face

void FacingDialog::ShowFaces(int otherId, const std::string& otherName) {
  // An avatar of 0 shows a stock portrait tinted almost black, as a silhouette. White is set for a
  // known one so that its picture keeps its own colours.
  const int avatar = AvatarOf(otherId);
  SetPicture(MyFace, OwnFace());
  SetPicture(TheirFace, avatar ? FaceOf(avatar) : "Hero_1013_Portrait");
  TheirFace->color = avatar ? engine::Color::White : engine::Color{0.07f, 0.14f, 0.17f, 1};
  MyName->SetText(Singleton<PlayerModel>::Ref().AccountInfo.nickname);
  TheirName->SetText(otherName);
}

void FacingDialog::StartClock(int seconds) {
  // Without this an earlier clock would run on beside the new one and call OnTimeOver a second
  // time.
  clock_.Stop();
  clock_ = Run(RunClock(seconds));
}

// Counts down to 0 inclusive and waits a second after each number, so 30 shows 31 numbers and ends
// after about 31 seconds. A start of 0 still shows "0" for a second. What the end means is left to
// the dialog's OnTimeOver.
engine::Routine FacingDialog::RunClock(int seconds) {
  constexpr int kHurry = 5;
  for (int left = seconds; left >= 0; --left) {
    TextTime->SetText(Format(LanguageMgr::LanguageUI("friend_18"), left));
    // From 5 down, the number changes colour and jumps to 1.1 of its size, shrinking back in 0.12
    // seconds, well before the next one.
    if (left <= kHurry) {
      engine::Parse("ember", TextTime->color);
      TextTime->Object().SetLocalScale(1.1f);
      engine::ScaleTo(TextTime->Object(), 1, 0.12f);
    }
    co_await engine::Seconds(1);
  }
  OnTimeOver();
}

// ---------------------------------------------------------------- the challenge is out

void UIFriendSendFightDialogLayer::OnEnter(const IntentPtr& intent) {
  FacingDialog::OnEnter(intent);
  friendID_ = intent->Extras().Get(kFriendID);
  // Cleared for every new challenge: while it is false, a lost connection closes the dialog.
  hasArrived_ = false;
  const std::string name = intent->Extras().Get(kFriendName);
  ShowFaces(friendID_, name);
  TextMsg->SetText(Format(LanguageMgr::LanguageUI("friend_17"), name));
  StartClock(kSecondsToAnswer);
  ReportDoing(State::WaitBattle);
  // Notes when the last challenge went out. OnConnectionLost sets it back to 0 so that this one
  // does not count.
  Singleton<FriendModel>::Ref().LastFightTime = TimeTools::CreateCurTime();
}

// Cancelling takes the same way as running out of time, with a message of its own before it.
void UIFriendSendFightDialogLayer::OnCancelClicked() {
  Tell("friend_50");
  OnTimeOver();
}

void UIFriendSendFightDialogLayer::OnTimeOver() {
  FriendRequests().OnReq1911(friendID_, kTakeBack);
  CloseSelf();
}

// The user id is compared just for a challenge coming from the same friend, where both have asked
// each other. MatchEnd closes without a word, and statuses not named here change nothing.
void UIFriendSendFightDialogLayer::OnFriendFight(Mode mode, Fight status, int userId,
                                                 const std::string& name) {
  if (mode != Mode::Friend) return;
  if (status == Fight::Revice && userId == friendID_) return CloseSelf();  // he has asked first
  if (status == Fight::Refuse) {
    Tell("friend_49");
    // After a refused password battle GoBackFriendMatching takes over, and the CloseSelf at the
    // end is not reached.
    if (IsByPassword(FriendRequests().chooseBattleType)) return FriendRequests().GoBackFriendMatching();
  } else if (status == Fight::Fight) {
    TellThatHePlays(name);
  } else if (status == Fight::NoFriend) {
    return Tell("friend_55");
  } else if (status != Fight::MatchEnd) {
    return;
  }
  CloseSelf();
}

void UIFriendSendFightDialogLayer::OnConnectionLost() {
  if (hasArrived_) return;  // the answer waits until he is back
  Tell("challenge_lost");
  Singleton<FriendModel>::Ref().LastFightTime = 0;  // he may ask again at once
  CloseSelf();
}

// ---------------------------------------------------------------- a challenge has come

void UIFriendReceiveFightDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  friendID_ = extras.Get(kFriendID);
  // ParseAvatar splits the sent value into avatar and frame; the frame is not used here. With
  // avatar 0 both the face and the name are hidden, and the message alone remains.
  int avatar = 0, frame = 0;
  CollectingModel::ParseAvatar(extras.Get(kAvatarId), avatar, frame);
  Face->Object().SetActive(avatar != 0);
  NickNameTxt->Object().SetActive(avatar != 0);
  if (avatar) {
    SetPicture(Face, FaceOf(avatar));
    NickNameTxt->SetText(extras.Get(kFriendName));
  }
  TextMsg->SetText(
      Format(LanguageMgr::LanguageUI("friend_109"), Singleton<FriendModel>::Ref().GetBattleName()));
  ReportDoing(State::BeingInvited);
}

// Ends what the player was waiting for before he accepts: first the wait for a password partner,
// then an open match search. The dialog does not close itself here, unlike on refusing.
void UIFriendReceiveFightDialogLayer::OnAcceptClicked() {
  LayerManager::Close(LayerType::FriendGroupPasswordWaiting);
  if (LayerManager::IsOpen(LayerType::Ux_PVP_Match_Prefab))  // he has found his rival
    LayerManager::GetLayer<PvpMatchLayer>(LayerType::Ux_PVP_Match_Prefab)->CloseMatchLayer();
  FriendRequests().OnReq1912(friendID_, kAccept);
}

void UIFriendReceiveFightDialogLayer::OnRefuseClicked() {
  FriendRequests().OnRefusedFighting(friendID_);
  CloseSelf();
}

// Closes when the challenge is taken back, has run out, or the other is already playing. Other
// statuses leave it open.
void UIFriendReceiveFightDialogLayer::OnFriendFight(Mode mode, Fight status, int, const std::string& name) {
  if (mode != Mode::Friend) return;
  if (status == Fight::Cancel)
    Tell("friend_42");
  else if (status == Fight::TimeOver)
    Tell("duel_time_over");
  else if (status == Fight::Fight)
    TellThatHePlays(name);
  else
    return;
  CloseSelf();
}

// ---------------------------------------------------------------- the lineup

static TeamLineupModel::Lineup LineupAt(int number) {
  // The result can be empty, so Show tests it before using it.
  return Singleton<TeamLineupModel>::Ref().Get(TeamLineupModel::kOrdinary, number);
}

void UIFriendLineupDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  friendID_ = extras.Get(kFriendID);
  battleType_ = extras.Get(kBattleTypeKey);
  select_ = extras.Get(kOnSelectedLineupAction);
  refuse_ = extras.Get(kOnRefusedFightingAction);
  const TeamLineupModel::Lineup& current = Singleton<TeamLineupModel>::Ref().GetCurTeamLineup();
  // Without a current lineup the first place, 0, is chosen.
  const int chosen = current ? current->id : 0;
  // Set silently, so that the toggles do not call OnToggled; the one call of Show below does the
  // work.
  for (size_t i = 0; i < Toggles.size(); ++i) Toggles[i]->SetOnSilently(static_cast<int>(i) == chosen);
  Show(chosen);
  ReportDoing(State::WaitBattle);
}

// Switching can report the toggle that goes off as well as the one that goes on, so the state is
// tested. The toggle's place is the lineup's number.
void UIFriendLineupDialogLayer::OnToggled(engine::Toggle* toggle) {
  const auto place = std::ranges::find(Toggles, toggle, &engine::Ref<engine::Toggle>::Get);
  if (place != Toggles.end() && (*place)->IsOn()) Show(static_cast<int>(place - Toggles.begin()));
}

// Not just drawing: it also stores the lineup and battle type in FriendRequests(). OnFightClicked
// reads the lineup from there, and the challenge dialog reads the type to tell a password battle,
// so Show must run for the first choice too.
void UIFriendLineupDialogLayer::Show(int lineup) {
  FriendRequests().chooseItemIdx = lineup;
  FriendRequests().chooseBattleType = battleType_;
  const TeamLineupModel::Lineup shown = LineupAt(lineup);
  // An empty place shows an empty board and an average of 0.0.
  Board->Show(shown ? ShownLineup(*shown) : ShownLineup());
  float mana = 0, level = 0;
  int stars = 0;
  if (shown) Singleton<TeamLineupModel>::Ref().GetTeamLineupInfo(mana, level, stars, shown.get());
  TeamLineupAvgMpTxt->SetText(fmt::format("{:.1f}", mana));
}

void UIFriendLineupDialogLayer::OnFightClicked() {
  std::string why;
  const TeamLineupModel::Lineup chosen = LineupAt(FriendRequests().chooseItemIdx);
  // A lineup that fails the check gives the reason in an alert, and the dialog stays open so that
  // another can be chosen.
  if (!Singleton<TeamLineupModel>::Ref().CheckTeamLineup(why, chosen.get())) return UITools::ShowAlert(why);
  // The callback may be missing. It is called while the dialog is still open, as the refusal is
  // below.
  if (select_) select_(friendID_);
  CloseSelf();
}

void UIFriendLineupDialogLayer::OnRefuseClicked() {
  Tell("friend_44");
  if (refuse_) refuse_(friendID_);
  CloseSelf();
}

// Four statuses end the choosing. Refuse, Cancel and TimeOver are explained first, while MatchEnd
// closes silently.
void UIFriendLineupDialogLayer::OnFriendFight(Mode mode, Fight status) {
  if (mode != Mode::Friend) return;
  if (status == Fight::Refuse) Tell("friend_49");
  if (status == Fight::Cancel) Tell("friend_42");
  if (status == Fight::TimeOver) Tell("duel_time_over");
  if (status == Fight::Refuse || status == Fight::Cancel || status == Fight::TimeOver ||
      status == Fight::MatchEnd)
    CloseSelf();
}

// ---------------------------------------------------------------- he still chooses

void UIFriendLineupWaitDialogLayer::OnEnter(const IntentPtr& intent) {
  FacingDialog::OnEnter(intent);
  const Bundle& extras = intent->Extras();
  friendID_ = extras.Get(kFriend);
  refuse_ = extras.Get(kOnRefusedFightingAction);
  cancel_ = extras.Get(kOnCanceledFightingAction);
  std::string name = extras.Get(kFriendName);
  const FriendModel::Friend* known = Singleton<FriendModel>::Ref().FindById(FriendRequests().enemyId);
  // If the caller gave no name, it is looked up among the friends by the enemy's id. It stays
  // empty if that finds nobody.
  if (name.empty() && known) name = known->name;
  ShowFaces(friendID_, name);
  ContentTxt->SetText(Format(LanguageMgr::LanguageUI("friend_89"), name));
  StartClock(kSecondsToAnswer);
  ReportDoing(State::WaitBattle);
}

void UIFriendLineupWaitDialogLayer::OnRefuseClicked() {
  if (refuse_) refuse_(friendID_);
  CloseSelf();
}

// Running out of time goes through cancel_, while the button goes through refuse_, so the caller
// can answer the two differently.
void UIFriendLineupWaitDialogLayer::OnTimeOver() {
  Tell("duel_time_over");
  if (cancel_) cancel_(friendID_);
  CloseSelf();
}

// Cancel and Refuse get the same message here, since for the one who waits both mean that the
// other has declined.
void UIFriendLineupWaitDialogLayer::OnFriendFight(Mode mode, Fight status, int, const std::string& name) {
  if (mode != Mode::Friend) return;
  if (status == Fight::Cancel || status == Fight::Refuse)
    Tell("friend_49");
  else if (status == Fight::TimeOver)
    Tell("duel_time_over");
  else if (status == Fight::Fight)
    TellThatHePlays(name);
  else if (status != Fight::MatchEnd)
    return;
  CloseSelf();
}

// ---------------------------------------------------------------- the password

static std::string PasswordKey() {
  // The user id in the key keeps the remembered passwords of several accounts on one device apart.
  return fmt::format("FriendPassword_{}", Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

void UIFriendGroupPassWordDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  InputField->SetText(engine::Settings::GetText(PasswordKey()));
  // Called directly so that the boxes and the caret match the remembered digits from the outset.
  OnTyped();
  InputField->Focus();
}

void UIFriendGroupPassWordDialogLayer::OnExit() {
  BaseDialogLayer::OnExit();
  ReportDoing(State::Idle);
}

// The text lives in one input field, and the boxes mirror it a digit each. After "47" boxes 0 and
// 1 are filled, the rest are emptied and caret 2 is on; once there are as many digits as carets,
// no caret is on.
void UIFriendGroupPassWordDialogLayer::OnTyped() {
  const std::string& digits = InputField->text;
  for (size_t box = 0; box < ContentInputField.size(); ++box)
    ContentInputField[box]->SetText(box < digits.size() ? digits.substr(box, 1) : "");
  for (size_t box = 0; box < Carets.size(); ++box) Carets[box]->SetActive(box == digits.size());
}

void UIFriendGroupPassWordDialogLayer::OnMatchClicked() {
  constexpr float kSeconds = 0.3f;
  // Digits beyond the boxes are cut off, so what is sent is what the player sees. Fewer digits
  // than boxes send nothing and keep the dialog open.
  const std::string digits = InputField->text.substr(0, ContentInputField.size());
  if (digits.size() < ContentInputField.size()) {
    engine::KillTweens(*Boxes, true);  // back in their places first
    engine::ShakeLocal(*Boxes, kSeconds, {.strength = 8});
    InputField->Focus();  // he goes on typing
    return Tell("UI_FriendGroup_Pwd_Limite");
  }
  // The number loses leading zeros: "004711" becomes 4711. The settings keep the text with its
  // zeros, and the waiting dialog pads the number again to six places.
  const int password = std::atoi(digits.c_str());
  engine::Settings::SetText(PasswordKey(), digits);
  FriendRequests().OnReq3101(kEnter, password);
  CloseSelf();
  // Comes after CloseSelf because OnExit reports Idle, which would otherwise replace the search.
  ReportDoing(State::SearchMatching);
}

// ---------------------------------------------------------------- nobody there yet

void UIFriendSendPwdWaitDialogLayer::OnEnter(const IntentPtr& intent) {
  FacingDialog::OnEnter(intent);
  password_ = intent->Extras().Get(kFriendPwd);
  const int64_t until = intent->Extras().Get(kStopTime);
  // Nobody has come yet, so there is no id to look up and the face is the dark one.
  ShowFaces(0, "?");
  TextMsg->SetText(Format(LanguageMgr::LanguageUI("UI_Friend_Pwd_Waiting"), fmt::format("{:06}", password_)));
  // The stop time is a moment on the server's clock, so reopening the dialog does not lengthen the
  // wait: with a stop at 1000 and the server at 988, the clock starts at 12. A moment already past
  // starts it at 0.
  StartClock(static_cast<int>(std::max<int64_t>(0, until - Singleton<TimeTools>::Ref().GetServerTime())));
  ReportDoing(State::SearchMatching);
}

void UIFriendSendPwdWaitDialogLayer::OnResume() {
  FacingDialog::OnResume();
  ReportDoing(State::SearchMatching);
  // Time ran out while a challenge lay over this dialog. Now that the player is back the wait is
  // closed, and he is led to the password match again.
  if (!over_) return;
  CloseSelf();
  FriendController::ShowFriendPassWordMatch();
}

void UIFriendSendPwdWaitDialogLayer::OnExit() {
  FacingDialog::OnExit();
  ReportDoing(State::Idle);
}

void UIFriendSendPwdWaitDialogLayer::OnTimeOver() {
  // Set before the test below, since OnResume needs it when the challenge has been dealt with.
  // Leaving the password at once would end the wait while the player is still deciding.
  over_ = true;
  // Somebody has come after all, and asks for a battle.
  if (LayerManager::IsOpen(LayerType::FriendReceiveFightDialogLayer)) return;
  Tell("friend_107");
  OnCancelClicked();
}

void UIFriendSendPwdWaitDialogLayer::OnCopyClicked() {
  // Padded to six places, so that the friend gets the zeros in front too: 4711 is copied as
  // "004711".
  engine::Device::SetClipboard(fmt::format("{:06}", password_));
  Tell("friend_104");
}

// Also the end of OnTimeOver. The server is told to leave with the same password that was entered.
void UIFriendSendPwdWaitDialogLayer::OnCancelClicked() {
  FriendRequests().OnReq3101(kLeave, password_);
  CloseSelf();
}

// ---------------------------------------------------------------- they have met

void UIFriendGroupMatchingDialogLayer::OnEnter(const IntentPtr& intent) {
  FacingDialog::OnEnter(intent);
  LayerManager::Close(LayerType::FriendGroupPasswordWaiting);
  friend_ = intent->Extras().Get(kFriend);
  password_ = intent->Extras().Get(kPwd);
  ShowFaces(friend_.friendID, friend_.name);
  ShowDoing();
  // Reported after the waiting dialog has been closed, because that one reports Idle on its way
  // out.
  ReportDoing(State::SearchMatching);
  Run(AskWhatHeDoes());
}

// Asks at once and then every 5 seconds. The loop has no end of its own; the answers arrive in
// OnRefreshPwdFriend.
engine::Routine UIFriendGroupMatchingDialogLayer::AskWhatHeDoes() {
  constexpr float kSeconds = 5;
  for (;;) {
    FriendRequests().OnReq3103(friend_.friendID);
    co_await engine::Seconds(kSeconds);
  }
}

void UIFriendGroupMatchingDialogLayer::OnResume() {
  FacingDialog::OnResume();
  ReportDoing(State::SearchMatching);
  // Asks straight away on return, instead of leaving an old status on show until the next round of
  // the loop.
  FriendRequests().OnReq3103(friend_.friendID);
}

void UIFriendGroupMatchingDialogLayer::OnExit() {
  FacingDialog::OnExit();
  ReportDoing(State::Idle);
}

// Answers about other players are ignored. The whole record is replaced, so a later challenge also
// uses the newest name.
void UIFriendGroupMatchingDialogLayer::OnRefreshPwdFriend(const FriendModel::Friend& one) {
  if (one.friendID != friend_.friendID) return;
  friend_ = one;
  ShowDoing();
}

void UIFriendGroupMatchingDialogLayer::ShowDoing() {
  Doing->Show(friend_.status, friend_.offlineTime);
}

void UIFriendGroupMatchingDialogLayer::OnBattleClicked() {
  // Copied before CloseSelf, because the type dialog and its callbacks go on after this one has
  // closed. For the same reason the lambda captures the password and not this.
  const int id = friend_.friendID, password = password_;
  const std::string name = friend_.name;
  CloseSelf();
  TeamLineupController::ShowSelectBattleTypeDialog(
      [password](int, int friend_id, const std::string& friend_name) {
        // SendChallenge gets the request as a function and hands it the action for the server's
        // reply. This way the challenge goes out as request 3102, which carries the password along
        // with the friend's id.
        FriendController::SendChallenge(friend_id, friend_name, [=](ReplyAction arrived) {
          FriendRequests().OnReq3102(friend_id, password, std::move(arrived));
        });
      },
      false, id, name, true);
}

// Leaves the password on the server before closing. OnBattleClicked closes without doing so, as
// its challenge still needs the password.
void UIFriendGroupMatchingDialogLayer::OnCancelClicked() {
  FriendRequests().OnReq3101(kLeave, password_);
  CloseSelf();
}

}  // namespace Game
