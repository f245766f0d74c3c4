#include "login/ui_login_step.h"

#include "foundation/language_mgr.h"
#include "net/login_model.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {

void UILoginStep::OnLoginStepEvent(engine::Args payload) {
  const SceneType& scene = GameSceneManager::Instance().CurSceneType();
  if (scene != SceneType::MainScene && scene != SceneType::LoginScene && scene != SceneType::UpgradeScene)
    return;
  if (payload.empty() || !textStep || !textStep->Running()) return;
  const auto step = payload[0].To<LoginModel::LoginStep>();
  textStep->SetText(step == LoginModel::LoginStep::HomeScene
                        ? std::string()
                        : LanguageMgr::LanguageUI("ui_login_step_" + payload[0].ToText()));
}

}  // namespace Game
