/*
 * Sends what the player writes in the circles: a post of words, a post about a battle, an open
 * challenge, or an answer to a post. Each dialog fills its widgets in InitUI, and its OnSubmit
 * hands Content() to FriendController. Posts and answers close from the callback that goes with
 * the request, while a challenge closes as soon as it is handed over. ReportDoing brackets the
 * whole stay: OnEnter tells what the player is busy with and OnExit tells that he is back among
 * the moments, with one exception over a battle's result. Names made in InitUI are held until
 * OnDestroy gives them back.
 */
#include "social/post_dialogs.h"

#include <utility>

#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/battles/battle_names.h"
#include "model/cards/collecting_model.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/friend_controller.h"
#include "social/person_cells.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UIFriendGroupPostMoment)
DESCRIBED(UIFriendGroupPostFightMoment)
DESCRIBED(UIFriendGroupInviteFight)
DESCRIBED(UIFriendGroupReplyMoment)

namespace {

using State = Constant::EnumGameModelType;

}  // namespace

// ---------------------------------------------------------------- words

void UIFriendGroupPostMoment::OnEnter(const IntentPtr& intent) {
  UIFriendGroupMomentBase::OnEnter(intent);
  // Myself is listed as OPTIONAL in DESCRIBE, and the battle post inherits this OnEnter, so a
  // layout without the hero has to pass here.
  if (Myself) SetPicture(Myself, OwnBust());
  ReportDoing(State::PostAMoment);
}

void UIFriendGroupPostMoment::InitUI() {
  UIFriendGroupMomentBase::InitUI();
  // Nothing has been written yet, so there is nothing to send.
  SetSubmitButtonEnabled(false);
}

void UIFriendGroupPostMoment::OnSubmit() {
  constexpr int kHasPosted = 606;
  // The type is Text, and the three values after it, which a battle post fills with publisher,
  // battle and reviewer, stay empty: 0, "" and 0. Closing is left to the callback, so the words
  // stay on the screen until it comes.
  Singleton<FriendController>::Ref().OnReq1931(Content(), MomentModel::TweetType::Text, 0, "", 0,
                                               {this, [this] { Sent(); }});
  // Reported as soon as the request is handed over, without waiting for the callback.
  ReportStep(kHasPosted);
}

void UIFriendGroupPostMoment::Sent() {
  AudioMgr::PlayEffect("Btn002");
  OnClose();
}

void UIFriendGroupPostMoment::OnExit() {
  UIFriendGroupMomentBase::OnExit();
  // Over a battle's result he stays busy: neither a challenge nor his duel would reach him there.
  if (Screens::Get().Where() != Screens::Place::Battle) ReportDoing(State::Moments);
}

// ---------------------------------------------------------------- a battle

void UIFriendGroupPostFightMoment::OnEnter(const IntentPtr& intent) {
  // InitUI and OnSubmit live on these fields, so they are read before the base classes get
  // control. The battle may be missing, and both methods check for that.
  fightingADuel = intent->Extras().Get(kFightingInfo);
  viewingAngle = static_cast<ViewingAngle>(intent->Extras().Get(kViewingAngle));
  AllowEmpty = true;  // there are words for those who have none
  UIFriendGroupPostMoment::OnEnter(intent);
}

void UIFriendGroupPostFightMoment::InitUI() {
  // Goes past UIFriendGroupPostMoment::InitUI to the base on purpose of AllowEmpty: the parent
  // would switch the submit button off, though a battle can be posted without a word.
  UIFriendGroupMomentBase::InitUI();
  if (!fightingADuel) return;
  const Protocol::FightingADuel& duel = *fightingADuel;
  BattleTypeTxt->SetText(NameOf(static_cast<PVP::BattleType>(duel.battletype())));
  // Everything below follows from this one choice. With publisher 7, reviewer 9 and the Right
  // angle, left is 9 and right is 7, and lineups, names and victory signs all change sides
  // together. A new widget has to take its side from here too.
  const bool publisher = viewingAngle == ViewingAngle::Left;
  const int left = publisher ? duel.publisherid() : duel.reviewerid();
  const int right = publisher ? duel.reviewerid() : duel.publisherid();
  using Side = ShownLineup::Side;
  Heros->Show(ShownLineup(duel, publisher ? Side::Publisher : Side::Reviewer));
  FriendLineUpHeros->Show(ShownLineup(duel, publisher ? Side::Reviewer : Side::Publisher));
  // The winner is compared by id with whoever stands at the left. In the example above a winner of
  // 9 lights VictoryObj, and a winner of 7 lights FriendVicotoryObj.
  VictoryObj->SetActive(duel.winner() == left);
  FriendVicotoryObj->SetActive(duel.winner() != left);
  constexpr int kSize = 22;
  // Nickname and id must come from the same person, so both are chosen by the same flag.
  PlayerNameFactory::OnCreatePlayerName(_playerNameBase, PlayerNameRoot.Get(),
                                        publisher ? duel.nickname() : duel.reviewernickname(), left, kSize,
                                        "#f6e9cd");
  PlayerNameFactory::OnCreatePlayerName(_otherPlayerNameBase, OhterPlayerNameRoot.Get(),
                                        publisher ? duel.reviewernickname() : duel.nickname(), right, kSize,
                                        "#f6e9cd");
}

void UIFriendGroupPostFightMoment::OnSubmit() {
  if (!fightingADuel) return;
  // An empty field is replaced by a stock sentence in the player's language, so the request
  // carries that text instead of an empty one.
  const std::string words =
      Content().empty() ? LanguageMgr::LanguageUI("UI_Common_Share_FightMoment_Prefab_3") : Content();
  // A number never set in a protobuf message reads as 0, and 0 is turned into type 1 here. Any
  // other value goes through as it is.
  const auto type =
      static_cast<MomentModel::TweetType>(fightingADuel->tweettype() ? fightingADuel->tweettype() : 1);
  Singleton<FriendController>::Ref().OnReq1931(
      words, type, fightingADuel->publisherid(), fightingADuel->tvid(), fightingADuel->reviewerid(),
      {this, [this] {
         ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Common_Share_FightMoment_Prefab_5"));
         Sent();
       }});
}

void UIFriendGroupPostFightMoment::OnDestroy() {
  UIFriendGroupPostMoment::OnDestroy();
  // Runs after an InitUI that returned early as well, when neither holder has been filled.
  PlayerNameFactory::OnReleasePlayerName(_playerNameBase);
  PlayerNameFactory::OnReleasePlayerName(_otherPlayerNameBase);
}

// ---------------------------------------------------------------- a challenge

void UIFriendGroupInviteFight::OnEnter(const IntentPtr& intent) {
  UIFriendGroupMomentBase::OnEnter(intent);
  // No check as in the word post: here Myself is among the FIELDS, not the OPTIONAL ones.
  SetPicture(Myself, OwnBust());
  ReportDoing(State::WaitBattle);
}

/// Else nobody could take his challenge up, nor he theirs.
void UIFriendGroupInviteFight::OnExit() {
  UIFriendGroupMomentBase::OnExit();
  ReportDoing(State::Moments);
}

void UIFriendGroupInviteFight::InitUI() {
  UIFriendGroupMomentBase::InitUI();
  const std::string name = Singleton<FriendModel>::Ref().GetBattleName();
  BattleTypeTxt->SetText(name);
  // The field starts with a ready invitation that has the battle's name put into it, so the player
  // may send it untouched. That is why the button is switched on right after.
  ContentInputField->SetText(Format(LanguageMgr::LanguageUI("UI_Friend_Invition_Content"), name));
  SetSubmitButtonEnabled(true);
}

void UIFriendGroupInviteFight::OnSubmit() {
  constexpr int kPost = 1;
  // This request takes no callback, so the dialog closes without waiting for an answer.
  Singleton<FriendController>::Ref().OnReq1950(kPost, Content());
  OnClose();
}

// ---------------------------------------------------------------- an answer

void UIFriendGroupReplyMoment::OnEnter(const IntentPtr& intent) {
  const Bundle& extras = intent->Extras();
  // InitUI shows the nickname and OnSubmit sends the rest, so all of it is copied before the base
  // OnEnter runs.
  _tweetId = extras.Get(kTweetId);
  _publisherId = extras.Get(kPublisherId);
  _atId = extras.Get(kAtId);
  _nickName = extras.Get(kNickName);
  _tweetType = static_cast<MomentModel::TweetType>(extras.Get(kTweetType));
  _circleType = static_cast<MomentModel::CircleType>(extras.Get(kCircleType));
  UIFriendGroupMomentBase::OnEnter(intent);
  ReportDoing(State::ReplyAMoment);
}

void UIFriendGroupReplyMoment::InitUI() {
  UIFriendGroupMomentBase::InitUI();
  SetSubmitButtonEnabled(false);
  SetPicture(Myself, OwnBust());
  Title->SetText(Format(LanguageMgr::LanguageUI("UI_Lobby_FriendGroup_Reply_Moment_Prefab_5"), _nickName));
  ContentTxt->SetText(GetIntent()->Extras().Get(kContent));
  // ParseAvatar writes both numbers through references: the picture first, then its frame.
  int picture = 0, frame = 0;
  CollectingModel::ParseAvatar(GetIntent()->Extras().Get(kAvatar), picture, frame);
  _playerAvatar = UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, AvatarTrans.Get());
  // CreateShareUI may give nothing, and OnExit checks the same pointer before it recycles the
  // avatar.
  if (_playerAvatar) _playerAvatar->Init(picture, frame);
  PlayerNameFactory::OnCreatePlayerName(_playerNameBase, PlayerNameRoot.Get(), _nickName, _atId, 22,
                                        "#241a26");
}

void UIFriendGroupReplyMoment::OnSubmit() {
  // An _atId of 1 or more names the person being answered, and his nickname goes along. With _atId
  // 0 the first name is left empty, while the later argument carries _nickName in both cases.
  Singleton<FriendController>::Ref().OnReq1932(_tweetId, _publisherId, _atId, _atId >= 1 ? _nickName : "",
                                               Content(), _tweetType, _nickName, _circleType,
                                               {this, [this] {
                                                  AudioMgr::PlayEffect("Btn002");
                                                  OnClose();
                                                }});
}

void UIFriendGroupReplyMoment::OnExit() {
  UIFriendGroupMomentBase::OnExit();
  // The avatar goes back at exit, earlier than the name, which is kept until OnDestroy.
  if (_playerAvatar) _playerAvatar->DoRecycle();
  ReportDoing(State::Moments);
}

void UIFriendGroupReplyMoment::OnDestroy() {
  UIFriendGroupMomentBase::OnDestroy();
  PlayerNameFactory::OnReleasePlayerName(_playerNameBase);
}

}  // namespace Game
