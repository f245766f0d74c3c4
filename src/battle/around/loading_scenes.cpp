/*
 * Covers the stretches before and between battles: scenes that do little but open a layer over
 * themselves, and the two steps of coming back to a running battle. The reconnect scene measures
 * how long it has been open and leaves for home when its patience runs out. The reconnect dialog
 * runs a short countdown as a routine, then closes itself and starts the battle.
 */
#include "battle/around/loading_scenes.h"

#include "battle/core/pvp_scene_controller.h"
#include "engine/core/world.h"
#include "foundation/singleton.h"
#include "publisher/game_recorder_manager.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(VsScene)
DESCRIBED(BattleLoadingScene)
DESCRIBED(ReconnectBattleLoadingScene)
DESCRIBED(ReconnectBattleDialogLayer)

void VsScene::Awake() {
  BaseScene::Awake();
  LayerManager::ShowLayer(LayerType::UI_Common_VsLayer_Prefab, LayerKind::RootScreen);
  GameRecorderManager::Instance().JudgeShowRecorder();
}

void BattleLoadingScene::Awake() {
  BaseScene::Awake();
  LayerManager::ShowLayer(LayerType::UI_BattleLoadingLayer_Prefab,
                          Intent::ACTION_MASK_ALL | Intent::ACTION_ANIM_NONE | Intent::ACTION_BG_NONE);
}

void ReconnectBattleLoadingScene::Start() {
  since_ = engine::World::Get().Time.now;
  LayerManager::ShowLayer(LayerType::UI_CommonLoadingLayer_Prefab, LayerKind::RootScreen);
}

void ReconnectBattleLoadingScene::Update() {
  if (gave_up_ || engine::World::Get().Time.now - since_ <= kPatience) return;
  // Set before leaving, because Update may run again before the scene is gone; home is entered
  // once.
  gave_up_ = true;
  GameSceneManager::Instance().EnterHomeScene(false);
}

void ReconnectBattleDialogLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  TextTitle->SetText(intent->Extras().Get(DialogExtra::kTitle));
  message_ = intent->Extras().Get(DialogExtra::kMsg);
  Run(AutoBattle());
}

engine::Routine ReconnectBattleDialogLayer::AutoBattle() {
  constexpr float kStep = 0.5f;
  // Four steps, with 0, 1, 2 and 3 dots, of half a second each: the battle starts after about two
  // seconds.
  for (size_t dots = 0; dots <= 3; ++dots) {
    ShowDots(dots);
    co_await engine::Seconds(kStep);
  }
  CloseSelf();
  Singleton<PvpSceneController>::Ref().StartBattle();
}

void ReconnectBattleDialogLayer::ShowDots(size_t dots) {
  TextMsg->SetText(message_ + std::string(dots, '.'));
  // With two dots, lights 0 and 1 are on and the rest off. An empty list is fine.
  for (size_t i = 0; i < Lights.size(); ++i) Lights[i]->SetActive(i < dots);
}

}  // namespace Game
