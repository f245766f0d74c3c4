#include "social/friend_controller.h"

#include <algorithm>
#include <utility>

#include "config/load_config_mgr.h"
#include "engine/services/settings.h"
#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "social/friend_battle_dialogs.h"
#include "social/friend_screens.h"
#include "social/post_dialogs.h"
#include "social/ui_friend_battle_request.h"
#include "social/ui_social_info.h"
#include "social/watch_dialogs.h"
#include "ui/parts/tab_bars_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void FriendController::ShowSocialLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Social_Layer, LayerKind::Screen);
}

void FriendController::ShowSocialInfoDialog(const SocialModel::Social& social) {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Social_Info_Layer, LayerKind::PopUpTapOutside,
                          Bundle().Put(UISocialInfo::kSocial, social));
}

void FriendController::ShowFriendInfoDialog(const FriendModel::Friend& one) {
  LayerManager::ShowLayer(LayerType::FriendInfoLayer, LayerKind::PopUpTapOutside,
                          Bundle().Put(UIFriendInfo::kFriend, one));
}

void FriendController::ShowCircleLayer(CircleTab tab) {
  LayerManager::ShowLayer(LayerType::CircleLayer, LayerKind::Screen,
                          Bundle().Put(UIGeneralTabBarsLayer::kTabType, static_cast<int>(tab)));
}

// ---------------------------------------------------------------- battles with friends

void FriendController::ShowFriendSendFightDialog(int friendID, const std::string& friendName) {
  LayerManager::ShowLayer(LayerType::FriendSendFightDialogLayer, LayerKind::PopUp,
                          Bundle()
                              .Put(UIFriendSendFightDialogLayer::kFriendID, friendID)
                              .Put(UIFriendSendFightDialogLayer::kFriendName, friendName));
}

void FriendController::ShowFriendReceiveFightDialog(int friendID, const std::string& friendName,
                                                    const std::string& avatarId) {
  LayerManager::ShowLayer(LayerType::FriendReceiveFightDialogLayer, LayerKind::PopUp,
                          Bundle()
                              .Put(UIFriendReceiveFightDialogLayer::kFriendID, friendID)
                              .Put(UIFriendReceiveFightDialogLayer::kFriendName, friendName)
                              .Put(UIFriendReceiveFightDialogLayer::kAvatarId, avatarId));
}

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

void FriendController::ShowFriendPassWordMatch() {
  LayerManager::ShowLayer(LayerType::FriendGroupPassWord, LayerKind::PopUp);
}

void FriendController::ShowFriendMatching(int pwd, const FriendModel::Friend& one) {
  LayerManager::ShowLayer(LayerType::FriendGroupMatching, LayerKind::PopUp,
                          Bundle()
                              .Put(UIFriendGroupMatchingDialogLayer::kFriend, one)
                              .Put(UIFriendGroupMatchingDialogLayer::kPwd, pwd));
}

void FriendController::ShowFriendSendPasswordWaitDialog(int pwd, int leftTime) {
  LayerManager::ShowLayer(LayerType::FriendGroupPasswordWaiting,
                          LayerKind::PopUp | Intent::ACTION_DONOT_STORE,
                          Bundle()
                              .Put(UIFriendSendPwdWaitDialogLayer::kFriendPwd, pwd)
                              .Put(UIFriendSendPwdWaitDialogLayer::kStopTime, leftTime));
}

std::string FriendController::NeverAskKey() {
  return fmt::format("{}_{}", FriendModel::BattleResultRequestFriendKey,
                     Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

void FriendController::ShowBattleResultRequestFriendDialog(int friendID) {
  const int most = LoadConfigMgr::GetGlobalInt("friendMaxNumber");
  const int enough = LoadConfigMgr::GetGlobalInt("friendRecommendation");
  const FriendModel& friends = Singleton<FriendModel>::Ref();
  const FriendModel::Friend* rival = friends.FindById(friendID);
  if (engine::Settings::GetInt(NeverAskKey()) || friends.GetAllFriendNum() >= std::min(enough, most)) return;
  if (friends.Find(FriendModel::EnumFriendType::Friend, friendID)) return;
  if (!rival || rival->friendCount >= most) return;
  LayerManager::ShowLayer(LayerType::FriendBattleRequest, LayerKind::Dialog,
                          Bundle().Put(UIFriendBattleRequest::kFriendID, friendID));
}

// ---------------------------------------------------------------- duels

void FriendController::ShowWatchTvDialog(FightingADuelModel::Duel fightingADuel, int onlookerUserId) {
  if (!fightingADuel) return;
  LayerManager::ShowLayer(LayerType::WatchTvLayer, LayerKind::Dialog,
                          Bundle()
                              .Put(UIFriendWatchTvDialogLayer::kFightingInfo, std::move(fightingADuel))
                              .Put(UIFriendWatchTvDialogLayer::kOnlookerUserId, onlookerUserId));
}

void FriendController::ShowPostFightingMomentDialog(FightingADuelModel::Duel fightingADuel) {
  if (!fightingADuel) return;
  LayerManager::ShowLayer(
      LayerType::FriendGroupPostFightMomentLayer, LayerKind::PopUpOnBlur,
      Bundle().Put(UIFriendGroupPostFightMoment::kFightingInfo, std::move(fightingADuel)));
}

void FriendController::ShowInviteFightDialog(FightingADuelModel::Duel fightingADuel) {
  if (!fightingADuel) return;
  LayerManager::ShowLayer(
      LayerType::FriendGroupInviteFight, LayerKind::PopUpOnBlur,
      Bundle().Put(UIFriendGroupPostFightMoment::kFightingInfo, std::move(fightingADuel)));
}

void FriendController::ShowEmotionDialog() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Emotion_Prefab, LayerKind::PopUpTapOutside);
}

}  // namespace Game
