#include "lobby/notice_controller.h"

#include "foundation/lua_manager.h"

namespace Game {

void NoticeController::ShowNoticeLayer(Action closeLayerCallback) {
  _closeLayerCallback = std::move(closeLayerCallback);
  if (LuaFunction open = LuaManager::Instance().GetFunction("NoticeUIMgr.OpenNoticePanel")) open();
}

void NoticeController::LuaToDoCloseLayerCallback() {
  if (_closeLayerCallback) _closeLayerCallback();
}

}  // namespace Game
