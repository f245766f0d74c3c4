/*
 * Turns the number of a login step into a text on the screens before the game: step 3 shows what
 * is stored under "ui_login_step_3".
 */
#include "login/ui_login_step.h"

#include "foundation/language_mgr.h"
#include "net/login_model.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

DESCRIBED(UILoginStep)

void UILoginStep::OnLoginStepEvent(int step) {
  const SceneType& scene = GameSceneManager::Instance().CurSceneType();
  if (scene != SceneType::MainScene && scene != SceneType::LoginScene && scene != SceneType::UpgradeScene)
    return;
  if (!textStep || !textStep->Running()) return;
  // The home step empties the label, so that the text of the step before does not linger.
  textStep->SetText(step == static_cast<int>(LoginModel::LoginStep::HomeScene)
                        ? std::string()
                        : LanguageMgr::LanguageUI("ui_login_step_" + std::to_string(step)));
}

}  // namespace Game
