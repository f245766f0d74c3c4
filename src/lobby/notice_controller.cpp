#include "lobby/notice_controller.h"

#include "foundation/lua_manager.h"

namespace Game {

namespace {

LuaFunction OpenPanel() {
  return LuaManager::Instance().GetFunction("NoticeUIMgr.OpenNoticePanel");
}

}  // namespace

bool NoticeController::HasPanel() const {
  return static_cast<bool>(OpenPanel());
}

void NoticeController::ShowNoticeLayer(Action closeLayerCallback) {
  _closeLayerCallback = std::move(closeLayerCallback);
  if (LuaFunction open = OpenPanel()) open();
}

void NoticeController::LuaToDoCloseLayerCallback() {
  if (_closeLayerCallback) _closeLayerCallback();
}

}  // namespace Game
