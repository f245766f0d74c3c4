/*
 * Passes a dialog's opening and closing on to two script functions, each after the base layer has
 * done its own part. The opening one gets the object itself, the closing one just its name.
 */
#include "ui/stack/lua_base_dialog_layer.h"

#include "engine/core/log.h"
#include "foundation/scripts/lua_manager.h"

namespace Game {

DESCRIBED(LuaBaseDialogLayer)

void LuaBaseDialogLayer::OnEnter(const IntentPtr& intent) {
  engine::LogInfo("LuaBaseDialogLayer OnEnter");
  AnimateLayer::OnEnter(intent);
  BlockBackGroundColor();
  BlockTouchAction();
  if (LuaFunction enter = LuaManager::Instance().GetFunction("CSharpToEnterWindow")) enter(&Object());
}

void LuaBaseDialogLayer::OnExit() {
  engine::LogInfo("LuaBaseDialogLayer OnExit");
  AnimateLayer::OnExit();
  if (LuaFunction close = LuaManager::Instance().GetFunction("CSharpToCloseWindow")) close(Object().Name());
}

}  // namespace Game
