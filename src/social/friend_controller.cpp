/*
 * Opens the social screens and the dialogs around battles between friends. Where a layer needs
 * data, the method packs it into a Bundle under the Extra keys that the dialog classes declare,
 * and LayerManager gets it together with the layer's type and kind. Callbacks travel the same way,
 * which lets a dialog report back without knowing who opened it. Nothing here changes the
 * controller's fields, so whatever a dialog should show must be passed in. A few methods hand over
 * to helper functions instead.
 */
#include "social/friend_controller.h"

#include <utility>

#include "social/friend_battle_dialogs.h"
#include "social/friend_screens.h"
#include "social/post_dialogs.h"
#include "social/watch_dialogs.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/tab_bars_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void FriendController::ShowSocialLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Social_Layer, LayerKind::Screen);
}

void FriendController::ShowSocialInfoDialog(const SocialModel::Social& social) {
  ShowPerson(social);
}

void FriendController::ShowFriendInfoDialog(const FriendModel::Friend& one) {
  LayerManager::ShowLayer(LayerType::FriendInfoLayer, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIFriendInfo::kFriend, one));
}

// The tab travels as its number, from 0 for Friends to 4 for Mine, so reordering CircleTab changes
// which number the tab bar receives.
void FriendController::ShowCircleLayer(CircleTab tab) {
  LayerManager::ShowLayer(LayerType::CircleLayer, LayerKind::Screen,
                          Bundle().Put(UIGeneralTabBarsLayer::kTabType, static_cast<int>(tab)));
}

// ---------------------------------------------------------------- battles with friends

void FriendController::ShowFriendSendFightDialog(int friendID, const std::string& friendName) {
  // SendChallenge looks this layer up by its type directly after the call, so it must be shown
  // here and not later.
  LayerManager::ShowLayer(LayerType::FriendSendFightDialogLayer, LayerKind::PopUp,
                          Bundle()
                              .Put(UIFriendSendFightDialogLayer::kFriendID, friendID)
                              .Put(UIFriendSendFightDialogLayer::kFriendName, friendName));
}

// Name and avatar are both strings, and swapping them would still compile. OnSendFriendFightEvent
// passes the name first.
void FriendController::ShowFriendReceiveFightDialog(int friendID, const std::string& friendName,
                                                    const std::string& avatarId) {
  LayerManager::ShowLayer(LayerType::FriendReceiveFightDialogLayer, LayerKind::PopUp,
                          Bundle()
                              .Put(UIFriendReceiveFightDialogLayer::kFriendID, friendID)
                              .Put(UIFriendReceiveFightDialogLayer::kFriendName, friendName)
                              .Put(UIFriendReceiveFightDialogLayer::kAvatarId, avatarId));
}

// Both callbacks have the same type, so only their order tells choosing from refusing. They are
// moved into the Bundle, as this method needs them no more.
void FriendController::ShowFriendLineupDialog(int friendID, int battleType, OnFriend onSelectedLineupAction,
                                              OnFriend onRefusedFightingAction) {
  LayerManager::ShowLayer(
      LayerType::FriendLineupDialogLayer, LayerKind::PopUp,
      Bundle()
          .Put(UIFriendLineupDialogLayer::kFriendID, friendID)
          .Put(UIFriendLineupDialogLayer::kBattleTypeKey, battleType)
          .Put(UIFriendLineupDialogLayer::kOnSelectedLineupAction, std::move(onSelectedLineupAction))
          .Put(UIFriendLineupDialogLayer::kOnRefusedFightingAction, std::move(onRefusedFightingAction)));
}

// Again two callbacks of one type: the first refuses with 1912, the second takes back with 1911,
// as OnSendFriendFightEvent passes them. The opponent's id goes under kFriend here, not under a
// kFriendID as in the other fight dialogs.
void FriendController::ShowFriendLineupWaitDialog(int friendID, const std::string& friendName,
                                                  OnFriend onRefusedFightingAction,
                                                  OnFriend onCanceledFightingAction) {
  LayerManager::ShowLayer(
      LayerType::FriendLineupWaitDialogLayer, LayerKind::PopUp,
      Bundle()
          .Put(UIFriendLineupWaitDialogLayer::kFriend, friendID)
          .Put(UIFriendLineupWaitDialogLayer::kFriendName, friendName)
          .Put(UIFriendLineupWaitDialogLayer::kOnRefusedFightingAction, std::move(onRefusedFightingAction))
          .Put(UIFriendLineupWaitDialogLayer::kOnCanceledFightingAction,
               std::move(onCanceledFightingAction)));
}

// Needs no data, since the player types the password anew. Also reached when the server sends him
// back to it, from HearPasswordRoom or HearPasswordChallenge.
void FriendController::ShowFriendPassWordMatch() {
  LayerManager::ShowLayer(LayerType::FriendGroupPassWord, LayerKind::PopUp);
}

// Opened when somebody with the same password is met, and again by GoBackFriendMatching with the
// same password and the friend as last updated.
void FriendController::ShowFriendMatching(int pwd, const FriendModel::Friend& one) {
  LayerManager::ShowLayer(LayerType::FriendGroupMatching, LayerKind::PopUp,
                          Bundle()
                              .Put(UIFriendGroupMatchingDialogLayer::kFriend, one)
                              .Put(UIFriendGroupMatchingDialogLayer::kPwd, pwd));
}

// leftTime is the timeout from the 3101 reply and goes in under kStopTime. This is the one opening
// here that adds ACTION_DONOT_STORE to its kind.
void FriendController::ShowFriendSendPasswordWaitDialog(int pwd, int leftTime) {
  LayerManager::ShowLayer(LayerType::FriendGroupPasswordWaiting,
                          LayerKind::PopUp | Intent::ACTION_DONOT_STORE,
                          Bundle()
                              .Put(UIFriendSendPwdWaitDialogLayer::kFriendPwd, pwd)
                              .Put(UIFriendSendPwdWaitDialogLayer::kStopTime, leftTime));
}

void FriendController::ShowBattleResultRequestFriendDialog(int friendID) {
  OfferFriendship(friendID);
}

// ---------------------------------------------------------------- duels

void FriendController::ShowWatchTvDialog(FightingADuelModel::Duel fightingADuel, int onlookerUserId) {
  // Tested before the move below, which hands the duel over to the Bundle.
  if (!fightingADuel) return;
  LayerManager::ShowLayer(LayerType::WatchTvLayer, LayerKind::Dialog,
                          Bundle()
                              .Put(UIFriendWatchTvDialogLayer::kFightingInfo, std::move(fightingADuel))
                              .Put(UIFriendWatchTvDialogLayer::kOnlookerUserId, onlookerUserId));
}

void FriendController::ShowPostFightingMomentDialog(FightingADuelModel::Duel fightingADuel) {
  PostBattle(fightingADuel);
}

void FriendController::ShowInviteFightDialog(FightingADuelModel::Duel fightingADuel) {
  if (!fightingADuel) return;
  // The duel goes under the key of UIFriendGroupPostFightMoment, though the layer is
  // FriendGroupInviteFight. Whatever reads it there has to use that same key.
  LayerManager::ShowLayer(
      LayerType::FriendGroupInviteFight, LayerKind::PopUpOnBlur,
      Bundle().Put(UIFriendGroupPostFightMoment::kFightingInfo, std::move(fightingADuel)));
}

void FriendController::ShowEmotionDialog() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Emotion_Prefab, LayerKind::PopUpTapOutside);
}

}  // namespace Game
