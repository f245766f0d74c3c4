#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "foundation/scripts/lua_state.h"

namespace Game {

/// Reads scripts from the asset bundles.
struct LuaLoader {
  /// "a/b", "a//b" and "a\b.lua" are the asset "Assets/HotRes/Lua/a/b.lua.bytes".
  static std::optional<std::string> ReadFile(std::string fileName);
};

/// Hosts the scripts that arrive with the bundles: runs "Main.lua" once and lets the client call their
/// functions.
///
///   const LuaFunction receive = LuaManager::Instance().GetFunction("Game.OnReceiveMsg");
///   if (receive) receive(id, code, bytes);
///
/// One persistent object, made on first use. Main thread only.
class LuaManager : public engine::Component {
 public:
  static LuaManager& Instance();

  /// Starts the scripts; nothing when they run already.
  void Init();
  void Close();

  /// By a name with points. Empty before Init; one that is missing is logged.
  LuaFunction GetFunction(std::string_view funcName) const;
  void CallFunction(std::string_view funcName, engine::Args args) const;
  bool DoFile(const std::string& filename);
  bool DoString(std::string_view chunk);
  void SetValue(std::string_view moduleName, std::string_view varName, const engine::Value& value);
  engine::Value GetValue(std::string_view moduleName, std::string_view varName) const;
  void LuaGC();
  /// Lets the scripts `require` the modules "socket.core" and "mime.core".
  void OpenLuaSocket();

  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  std::unique_ptr<LuaState> lua;
  LuaFunction update_, late_update_;  // what the scripts want to do each frame

  DESCRIBE(LuaManager, engine::Component)
};

}  // namespace Game
