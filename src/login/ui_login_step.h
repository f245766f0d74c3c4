#pragma once

#include "engine/core/component.h"
#include "engine/ui/text.h"
#include "net/login_controller.h"

namespace Game {

/// Tells how far the start or the login has come, on the screens before the game.
class UILoginStep : public engine::Component {
 private:
  void OnLoginStepEvent(int step);

  engine::Ref<engine::Text> textStep;

  DESCRIBE(UILoginStep, engine::Component, FIELDS(textStep),
           EVENTS(OnLoginStepEvent, LoginController::LoginStepEvent))
};

}  // namespace Game
