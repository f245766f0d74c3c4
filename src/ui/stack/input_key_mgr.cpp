/*
 * Looks for the back key in every frame and hands it down a chain: a key that ends typing is
 * dropped, then GoBack may take it, and only what is left over in the lobby leads to the question
 * of leaving.
 */
#include "ui/stack/input_key_mgr.h"

#include <utility>

#include "engine/window/input.h"
#include "engine/window/window.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "publisher/sdk_manager.h"

namespace Game {

DESCRIBED(InputKeyMgr)

void InputKeyMgr::Update() {
  const engine::Input& input = engine::Input::Get();
  // Stored before the early returns, so that it holds the state of the frame before.
  const bool ends_typing = std::exchange(typing_, input.TakesText());
  if (!input.KeyDown(engine::Key::Back) || ends_typing || Screens::Get().GoBack()) return;
  if (Screens::Get().Where() != Screens::Place::Home) return;
  if (SysPlatform::IsUsingSDK()) return SDKManager::GetInstance().DoExitGame();  // asks by itself
  Screens::Get().Ask({.kind = Screens::Question::Kind::Confirm,
                      .must_answer = false,
                      .words = LanguageMgr::LanguageUI("system_10"),
                      .title = LanguageMgr::LanguageUI("system_1"),
                      .button = LanguageMgr::LanguageUI("system_11"),
                      .yes = [] { engine::LeaveGame(); }});
}

}  // namespace Game
