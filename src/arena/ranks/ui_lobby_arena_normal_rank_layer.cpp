/*
 * Lets the player choose between the standard, arena and rank lists and has one board ask for the
 * chosen one. OnEnter locks the toggles whose function is not in use, marks the one that the
 * intent names and then goes through OnClickRankType to load its list. A player that a search has
 * found is shown in a dialog.
 */
#include "arena/ranks/ui_lobby_arena_normal_rank_layer.h"

#include "arena/ranks/sample_ranks.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/player/main_ui_model.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "social/friend_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/object_tools.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UILobbyArenaNormalRankLayer)

namespace {

const ShotOf kLobbyArenaNormalRankShot("UI_Lobby_PVP_Merge_NormalRank_Prefab", [] {
  RankController::ShowRankLayer(0);
  ShowSampleRanks(Protocol::STANDARD_RANK);
});

}  // namespace

void UILobbyArenaNormalRankLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  LockUnless(*ToggleArena, PlayerModel::FunctionType::Func_DuelMode);
  LockUnless(*ToggleRank, PlayerModel::FunctionType::Func_PeakMode);
  const auto mode = static_cast<MainUIModel::PVPType>(intent->Extras().Get(kCurLobbyType));
  engine::Toggle& first = mode == MainUIModel::PVPType::Arena  ? *ToggleArena
                          : mode == MainUIModel::PVPType::Rank ? *ToggleRank
                                                               : *ToggleStandard;
  // Set silently, so that no change handler runs while the toggles are put in place; the call
  // below then asks once for the list. A mode that is neither Arena nor Rank ends at the standard
  // toggle.
  for (const auto& toggle : {ToggleStandard, ToggleArena, ToggleRank})
    toggle->SetOnSilently(toggle.Get() == &first);
  OnClickRankType(&first);
}

void UILobbyArenaNormalRankLayer::LockUnless(engine::Toggle& toggle, PlayerModel::FunctionType function) {
  if (Singleton<PlayerModel>::Ref().GetFunctionState(function) == PlayerModel::FunctionState::Used) return;
  // A toggle that is not interactable does not switch, so a click listener on its object answers
  // the tap with a toast.
  toggle.interactable = false;
  UITools::RegisterClickListener(&toggle.Object(), {this, &UILobbyArenaNormalRankLayer::OnClickLocked});
}

void UILobbyArenaNormalRankLayer::OnSearchSocialEvent(engine::Args found) {
  if (!found.empty()) FriendController::ShowSocialInfoDialog(found[0].To<SocialModel::Social>());
}

void UILobbyArenaNormalRankLayer::OnClickLocked() {
  ToastManage::MakeUIText(LanguageMgr::LanguageUI("ui_common_tip_1"));
}

void UILobbyArenaNormalRankLayer::OnClickRankType(engine::Toggle* toggle) {
  // A toggle that is null, off or without GameObjectData asks for nothing; otherwise its IntValue
  // decides the list.
  const auto* data = toggle && toggle->IsOn() ? toggle->Get<GameObjectData>() : nullptr;
  if (data) Board->Ask(RankController::GetRankType(data->IntValue), 0);
}

}  // namespace Game
