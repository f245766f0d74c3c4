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
  closeLayerCallback_ = std::move(closeLayerCallback);
  if (LuaFunction open = OpenPanel()) open();
}

void NoticeController::LuaToDoCloseLayerCallback() {
  if (closeLayerCallback_) closeLayerCallback_();
}

}  // namespace Game
