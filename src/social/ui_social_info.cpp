/*
 * Shows one person from a copy kept in _social and offers what his relation and status allow.
 * Events about the same user replace the copy and run Draw again, which sets the whole dialog
 * anew. The buttons send their request through the controllers and close the dialog, some of them
 * only after a check or a confirmation.
 */
#include "social/ui_social_info.h"

#include "battle/core/pvp_scene_controller.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/people/doing.h"
#include "model/player/player_name_model.h"
#include "social/friend_controller.h"
#include "social/words.h"
#include "ui/dialogs/doors.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UISocialInfo)

void UISocialInfo::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  _social = intent->Extras().Get(kSocial);
  Draw();
}

void UISocialInfo::Draw() {
  // Both tables are indexed by RelationshipState, so their order must follow its values, and a new
  // relation needs an entry in each.
  static constexpr const char* kRelations[] = {"social_strangers", "social_you_follow", "social_both_follow",
                                               "social_follows_you"};
  static constexpr const char* kIcons[] = {"icon.globe", "icon.check", "icon.friends", "icon.hp"};
  const auto relation = static_cast<size_t>(_social.RelationshipState);
  UISocialItem->SetSocial(_social);
  SetPicture(RelationSign, kIcons[relation]);
  RelationTxt->SetText(LanguageMgr::LanguageUI(kRelations[relation]));
  SignTxt->SetText(_social.Sign);

  // Somebody followed who is a friend and in battle gets the large watch button and the small
  // challenge. Once his battle ends, the next Draw swaps them: large challenge, small watch.
  const bool follows = _social.IsFollowed(), watches = _social.IsFriend() && IsInBattle(_social.Status);
  const bool can_play = _social.IsFriend() && DoingOf(_social.Status).sign != DoingSign::Offline;
  FollowButton->SetActive(!follows);
  WatchButton->SetActive(watches);
  ChallengeButton->SetActive(follows && !watches);
  // Only the look changes here. The button stays active, so OnChallengeClicked can still tell why
  // nothing happens.
  SetPicture(ChallengeButton->Get<engine::Image>(),
             can_play ? "button.primary.normal" : "button.primary.disabled");
  engine::Parse(can_play ? "ink" : "ash", ChallengeButtonTxt->color);
  SmallWatch->SetActive(!watches);
  SmallChallenge->SetActive(watches);
  NoChallenge->SetActive(!follows);
  UnfollowButton->SetActive(follows);
  SignTxt->Object().SetActive(!follows);
}

void UISocialInfo::OnUpdateSocialEvent(const SocialModel::Social& social) {
  if (social.UserID != _social.UserID) return;
  _social = social;
  Draw();
}

// These events carry just an id, so the person is fetched from the model. If the model doesn't
// have him, the dialog keeps what it shows.
void UISocialInfo::OnChanged(int userId) {
  const SocialModel::Social* newer =
      userId == _social.UserID ? Singleton<SocialModel>::Ref().Find(userId) : nullptr;
  if (newer) OnUpdateSocialEvent(*newer);
}

void UISocialInfo::OnInfoClicked() {
  ShowProfile(_social.UserID);
  CloseSelf();
}

void UISocialInfo::OnFollowClicked() {
  Singleton<FriendController>::Ref().Follow(_social.UserID);
  CloseSelf();
}

void UISocialInfo::OnUnfollowClicked() {
  UITools::ShowConfirm(Format(LanguageMgr::LanguageUI("friend_117"), InWords(_social.NickName)),
                       Owned(this, [this] {
                         // Read only when the player confirms. Updates in between can't change
                         // whom it means, since OnUpdateSocialEvent takes the same UserID only.
                         Singleton<FriendController>::Ref().OnReq1903(_social.UserID);
                         CloseSelf();
                       }));
}

void UISocialInfo::OnChallengeClicked() {
  if (!_social.IsFriend()) return Tell("friend_119");
  // The dialog closes through the callback, not right after the call as with the other requests.
  FriendController::Challenge(_social.UserID, _social.NickName, _social.Status, [this] { CloseSelf(); });
}

void UISocialInfo::OnWatchClicked() {
  constexpr int kBegin = 1;
  // Friendship is checked first, so a stranger in battle gets friend_120 and an idle friend
  // friend_121.
  if (!_social.IsFriend()) return Tell("friend_120");
  if (!IsInBattle(_social.Status)) return Tell("friend_121");
  Singleton<PvpSceneController>::Ref().Req1130(_social.UserID, kBegin);
  CloseSelf();
}

void UISocialInfo::OnPeakClicked() {
  FriendRequests().OnReq1915(_social.UserID);
  CloseSelf();
}

void UISocialInfo::OnAcceptClicked() {
  FriendRequests().OnReq1904({_social.UserID}, 1);
  CloseSelf();
}

void UISocialInfo::OnRefuseClicked() {
  FriendRequests().OnReq1904({_social.UserID}, 2);
  CloseSelf();
}

void UISocialInfo::OnIgnoreButtonClicked() {
  FriendRequests().OnReq1908(_social.UserID);
  CloseSelf();
}

}  // namespace Game
