/*
 * Turns a press of the back key into one step: going back a layer or, on the home scene with no
 * layer to leave, asking to end the game.
 */
#include "foundation/input_key_mgr.h"

#include <utility>

#include "engine/window/input.h"
#include "engine/window/window.h"
#include "foundation/language_mgr.h"
#include "net/sdk_manager.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

void InputKeyMgr::Update() {
  const engine::Input& input = engine::Input::Get();
  // Updated in every frame, before the key is looked at, so typing_ tells of the frame before: a
  // press that ends text input does nothing else.
  const bool ends_typing = std::exchange(typing_, input.TakesText());
  if (!input.KeyDown(engine::Key::Back) || ends_typing || LayerManager::GoBack()) return;
  if (GameSceneManager::GetCurScene() != SceneType::HomeScene.Name) return;
  if (SysPlatform::IsUsingSDK()) return SDKManager::GetInstance().DoExitGame();  // asks by itself
  UITools::ShowConfirm(LanguageMgr::LanguageUI("system_10"), [] { engine::LeaveGame(); });
}

}  // namespace Game
