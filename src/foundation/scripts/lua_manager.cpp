/*
 * Runs the game's Lua scripts inside one engine component. Init checks the downloaded script
 * bundle, makes the interpreter with LuaLoader::ReadFile as its source of scripts, enters native
 * modules and global functions, then runs Main.lua and its Main. If that succeeds, the scripts'
 * own Update and LateUpdate, where they exist, are called from the frame methods. The pointer
 * `lua` is the shared switch: while it is empty, before Init and after Close, lookups and runs
 * give empty results or false.
 */
#include "foundation/scripts/lua_manager.h"

#include <SDL_loadso.h>

#include <algorithm>
#include <fstream>
#include <lua.hpp>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/file_tools.h"
#include "foundation/scripts/lua_classes.h"
#include "foundation/scripts/lua_pb.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(LuaManager)

namespace {

constexpr std::string_view kScriptBundle = "assets/hotres/lua.bundle";

engine::Ref<LuaManager> g_instance;

/// The packaged libraries of the script language, opened by us alone: scripts cannot load native code.
lua_CFunction FindOpener(const char* library, const char* function) {
  // The Lua state keeps pointers to functions inside these libraries, so unloading one would leave
  // them dangling. The vector is never deleted, so no destructor touches it at exit.
  static auto& opened = *new std::vector<void*>;  // they stay to the end
  void* handle = SDL_LoadObject(library);
  if (!handle) {
    engine::LogWarning("script library {}: {}", library, SDL_GetError());
    return nullptr;
  }
  opened.push_back(handle);
  return reinterpret_cast<lua_CFunction>(SDL_LoadFunction(handle, function));
}

// With `at_once` the opener is called with the module's name and its result is stored, so
// `require` finds the module ready in "_LOADED". Otherwise the opener itself is stored, and
// "_PRELOAD" lets `require` call it later. A null opener, from a library that did not load, leaves
// the module out.
void Enter(lua_State* lua, const char* table, const char* module, lua_CFunction open, bool at_once) {
  if (!open) return;
  luaL_findtable(lua, LUA_REGISTRYINDEX, table, 16);
  lua_pushcfunction(lua, open);
  if (at_once) {
    lua_pushstring(lua, module);
    lua_call(lua, 1, 1);
  }
  lua_setfield(lua, -2, module);
  // Clears the whole stack, so nothing that the caller still needs may lie on it.
  lua_settop(lua, 0);
}

/// One line of the arguments from the third on, with the second behind them.
template <engine::LogLevel level>
int PrintLine(lua_State* lua) {
  const int count = lua_gettop(lua);
  luaL_Buffer line;
  luaL_buffinit(lua, &line);
  // The first argument is never read. printEx(x, "!", "a", 1, nil) logs "a1nil!", without blanks
  // between the parts.
  for (int i = 3; i <= count; ++i) {
    if (lua_isnoneornil(lua, i)) {
      luaL_addstring(&line, "nil");
    } else if (lua_isstring(lua, i)) {
      lua_pushvalue(lua, i);
      luaL_addvalue(&line);
    } else if (lua_isboolean(lua, i)) {
      luaL_addstring(&line, lua_toboolean(lua, i) ? "true" : "false");
    } else {
      char text[64];
      std::snprintf(text, sizeof(text), "%s:0x%llX", luaL_typename(lua, i),
                    static_cast<unsigned long long>(reinterpret_cast<uintptr_t>(lua_topointer(lua, i))));
      luaL_addstring(&line, lua_topointer(lua, i) ? text : "nil");
    }
  }
  if (count >= 2 && lua_isstring(lua, 2)) {
    lua_pushvalue(lua, 2);
    luaL_addvalue(&line);
  }
  luaL_pushresult(&line);
  engine::Log(level, lua_tostring(lua, -1));
  return 0;
}

/// A downloaded script bundle must be the one that the update list names; any other is thrown away, and the
/// scripts that came with the program run.
void CheckScripts() {
  const std::string folder = AssetBundleModel::ResAddPath;
  const std::string file = folder + "/" + std::string(kScriptBundle);
  std::error_code error;
  std::ifstream list(folder + "/updateFiles");
  if (!list || !std::filesystem::is_regular_file(file, error)) return;
  std::string digest;
  // The last line that names the bundle wins. The bar in the compared text keeps longer names such
  // as "assets/hotres/lua.bundle2" from matching. The loop below also strips a '\r' that getline
  // leaves at the end.
  for (std::string line; std::getline(list, line);)  // path|hash|size|md5
    if (line.starts_with(std::string(kScriptBundle) + "|")) digest = line.substr(line.rfind('|') + 1);
  while (!digest.empty() && digest.back() <= ' ') digest.pop_back();
  std::string bytes;
  // A bundle that the list does not name leaves the digest empty and so fails here, as does a file
  // that cannot be read.
  if (FileTools::ReadWhole(file, bytes) && digest == FileTools::GetMD5ByString(bytes)) return;
  engine::LogError("The downloaded scripts are not those of the update list and are removed");
  AssetBundleManager& assets = AssetBundleManager::Instance();
  // The order matters: the bundle is let go before its file is removed, and loaded again only
  // after the remembered assets are dropped. DropDownload is a hook that may be unset or answer
  // false; then the file is removed directly.
  assets.UnloadAssetbundle(kScriptBundle);
  // With its place among what is installed, or nobody would fetch it again.
  if (!AssetBundle::DropDownload || !AssetBundle::DropDownload(kScriptBundle)) FileTools::RemoveFile(file);
  AssetBundle::ForgetAssets();
  assets.LoadAssetBundle(kScriptBundle);
}

/// Runs a coroutine of the scripts. It yields nothing (the next frame), seconds, or a routine to wait for.
engine::Routine RunThread(LuaManager& host, LuaFunction resume) {
  // `resume` is held by value, because this routine lives on after the call that started it.
  while (true) {
    const std::optional<engine::Value> wait = resume();
    // An empty answer or false ends the routine. A script that itself yields false therefore also
    // stops here for good.
    if (!wait || (std::get_if<bool>(&wait->Data()) && !wait->ToBool())) co_return;
    const auto* held = std::get_if<std::any>(&wait->Data());
    const auto* routine = held ? std::any_cast<engine::RoutineHandle>(held) : nullptr;
    if (routine) {
      const engine::RoutineHandle other = *routine;
      co_await other;
    } else if (std::get_if<int64_t>(&wait->Data()) || std::get_if<double>(&wait->Data())) {
      co_await engine::Seconds(static_cast<float>(wait->ToDouble()));
    } else {
      co_await engine::NextFrame();
    }
  }
}

// StartCoroutine hands over a closure that resumes its Lua thread by one step per call. The
// arguments of StartCoroutine go in with the first step alone; `values` is empty from then on.
int RunCoroutine(lua_State* lua) {
  LuaManager& host = LuaManager::Instance();
  LuaValues::Push(lua, engine::Value(host.Run(RunThread(host, LuaValues::TakeFunction(lua, 1)))));
  return 1;
}

// `resume` answers false at the end and true for a plain yield.
constexpr std::string_view kCoroutines = R"(
function StartCoroutine(run, ...)
  local thread, values = coroutine.create(run), {...}
  return RunCoroutine(function()
    local done, wait = coroutine.resume(thread, unpack(values))
    values = {}
    if not done then error(debug.traceback(thread, wait), 0) end
    if coroutine.status(thread) == 'dead' then return false end
    if wait == nil then return true end
    return wait
  end)
end
)";

}  // namespace

std::optional<std::string> LuaLoader::ReadFile(std::string fileName) {
  if (fileName.ends_with(".lua")) fileName.resize(fileName.size() - 4);
  for (size_t at; (at = fileName.find("//")) != fileName.npos;) fileName.erase(at, 1);
  std::replace(fileName.begin(), fileName.end(), '\\', '/');
  std::string path = "Assets/HotRes/Lua/" + fileName + ".lua.bytes";
  const auto script = AssetBundleManager::Instance().LoadAsset<TextAsset>(path);
  // Other bundles are not compared with the update list, so no script may come from one.
  std::transform(path.begin(), path.end(), path.begin(), [](unsigned char c) { return std::tolower(c); });
  const auto& bundles = Singleton<AssetBundleModel>::Ref().AssetPathMap;
  const auto bundle = bundles.find(path);
  return script && bundle != bundles.end() && bundle->second == kScriptBundle ? std::optional(script->text)
                                                                              : std::nullopt;
}

LuaManager& LuaManager::Instance() {
  if (!g_instance) {
    engine::Object& object = engine::Object::Create("LuaManager");
    object.Persist();
    g_instance = object.Add<LuaManager>();
    engine::LogInfo("LuaManager Created!");
  }
  return *g_instance;
}

void LuaManager::Init() {
  if (lua) return;
  // Must come before the first script is read, or Main.lua could still be taken from a bundle that
  // is about to be removed.
  CheckScripts();
  lua = std::make_unique<LuaState>(LuaLoader::ReadFile);
  lua_State* state = lua->Get();
  Enter(state, "_LOADED", "lpeg", FindOpener("liblua5.1-lpeg.so.2", "luaopen_lpeg"), true);
  OpenPb(state);
  Enter(state, "_LOADED", "cjson", FindOpener("liblua5.1-cjson.so.0", "luaopen_cjson"), true);
  Enter(state, "_LOADED", "cjson.safe", FindOpener("liblua5.1-cjson.so.0", "luaopen_cjson_safe"), true);
  LuaClasses::Open(state);
  lua_register(state, "RunCoroutine", RunCoroutine);
  lua_register(state, "printEx", PrintLine<engine::LogLevel::Info>);
  lua_register(state, "printError", PrintLine<engine::LogLevel::Error>);

  // When one of these steps fails, `lua` stays set without functions for the frame, so a further
  // Init does nothing until Close.
  if (!lua->Run(kCoroutines, "coroutines") || !lua->RunFile("Main.lua")) return;
  const LuaFunction main = GetFunction("Main");
  if (!main || !main(AppInfo::IsDebug(), "android")) return;
  // Asked for after Main has run, so that Main can still define them. Both are optional, since the
  // frame methods test them.
  update_ = lua->Function("Update");
  late_update_ = lua->Function("LateUpdate");
}

void LuaManager::Close() {
  // The functions belong to the state, so they are let go before it is destroyed.
  update_ = late_update_ = {};
  lua = nullptr;
}

void LuaManager::OnDestroy() {
  engine::LogInfo("~LuaManager was destroy");
  Close();
}

void LuaManager::Update() {
  const engine::Time& time = engine::World::Get().Time;
  if (update_) update_(time.delta, time.real_delta);
}

void LuaManager::LateUpdate() {
  if (late_update_) late_update_();
}

LuaFunction LuaManager::GetFunction(std::string_view funcName) const {
  if (!lua) return {};
  LuaFunction function = lua->Function(funcName);
  if (!function) engine::LogInfo("script: there is no function {}", funcName);
  return function;
}

void LuaManager::CallFunction(std::string_view funcName, engine::Args args) const {
  GetFunction(funcName).Call(args);
}
bool LuaManager::DoFile(const std::string& filename) {
  return lua && lua->RunFile(filename);
}
bool LuaManager::DoString(std::string_view chunk) {
  return lua && lua->Run(chunk, "chunk");
}

void LuaManager::SetValue(std::string_view moduleName, std::string_view varName, const engine::Value& value) {
  if (lua)
    lua->SetValue(moduleName.empty() ? std::string(varName) : fmt::format("{}.{}", moduleName, varName),
                  value);
}
engine::Value LuaManager::GetValue(std::string_view moduleName, std::string_view varName) const {
  if (!lua) return {};
  return lua->GetValue(moduleName.empty() ? std::string(varName) : fmt::format("{}.{}", moduleName, varName));
}

void LuaManager::LuaGC() {
  if (lua) lua->CollectGarbage();
}

// The modules belong to the current state alone, so after Close and a new Init this must be called
// again. The openers run only when a script requires them.
void LuaManager::OpenLuaSocket() {
  if (!lua) return;
  Enter(lua->Get(), "_PRELOAD", "socket.core", FindOpener("liblua5.1-socket.so.2", "luaopen_socket_core"),
        false);
  Enter(lua->Get(), "_PRELOAD", "mime.core", FindOpener("liblua5.1-mime.so.2", "luaopen_mime_core"), false);
}

}  // namespace Game
