#include "foundation/input_key_mgr.h"

#include "engine/window/input.h"
#include "net/sdk_manager.h"

namespace Game {

void InputKeyMgr::Update() {
  if (engine::Input::Get().KeyDown(engine::Key::Back)) SDKManager::GetInstance().DoExitGame();
}

}  // namespace Game
