/*
 * Runs Lua scripts with a reduced set of libraries and carries calls and values between them and
 * the program. The constructor enters the addresses of the reader and of the life mark in the
 * registry, opens and trims the libraries, then turns the compiler off and sets the hook that
 * watches the time. Chunks and held functions run through Call, which adds a trace to failures and
 * sets the time limit the hook checks. Held functions are registry references beside a shared
 * pointer to the state; the destructor clears that pointer before closing, so functions that
 * outlive the state do nothing.
 */
#include "foundation/scripts/lua_state.h"

#include <ctime>
#include <lua.hpp>

#include "engine/core/log.h"
#include "foundation/scripts/lua_classes.h"

namespace Game {

namespace {

const char kReaderKey = 0;  // registry keys are addresses
const char kAliveKey = 0;
const char kHiddenKey = 0;

std::string TextAt(lua_State* lua, int index) {
  // Errors need not be text: for a thrown table this is null, and the type name "table" is given
  // instead.
  size_t size = 0;
  const char* text = lua_tolstring(lua, index, &size);
  return text ? std::string(text, size) : std::string(luaL_typename(lua, index));
}

/// Adds the calls that led to a failure.
int Trace(lua_State* lua) {
  // Level 1 leaves out this handler itself. It has to run as the handler of lua_pcall, because the
  // failed calls are gone from the stack once that returns.
  luaL_traceback(lua, lua, lua_tostring(lua, 1), 1);
  return 1;
}

/// Ends scripts that would never end. Calls within a call share its time.
class Patience {
 public:
  Patience() : is_first_(depth_++ == 0) {
    // Only the outermost call sets the end. If it starts at 0.5 s of thread time, the end is 2.5,
    // and a call nested at 2.0 has 0.5 s left.
    if (is_first_) end_ = Worked() + kLongest;
  }
  ~Patience() { --depth_; }
  static void Watch(lua_State* lua, int steps = 1'000'000) {
    lua_sethook(lua, &Patience::Look, LUA_MASKCOUNT, steps);
  }

 private:
  static constexpr double kLongest = 2;  // seconds of work, however busy the device is

  static double Worked() {
    timespec time{};
    // Counts processor time of this thread, so time spent waiting or suspended does not use up the
    // limit.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
  }
  static void Look(lua_State* lua, lua_Debug*) {
    const bool is_late = Worked() > end_;
    // Once late, the hook fires at every instruction, so a script's pcall cannot carry on. The
    // first look within a later call's time sets the long interval again.
    Watch(lua, is_late ? 1 : 1'000'000);  // whatever catches this failure meets the next one
    if (is_late) luaL_error(lua, "this takes too long");
  }

  static inline int depth_ = 0;
  static inline double end_ = 0;
  const bool is_first_;
};

/// Calls what lies below its `arguments` on the stack; a failure is logged and leaves the stack as if there
/// were no results.
bool Call(lua_State* lua, int arguments, int results) {
  const Patience patience;
  const int function = lua_gettop(lua) - arguments;
  lua_pushcfunction(lua, Trace);
  // With two arguments and a top of 5, the function is at 3. Trace takes place 3 and moves the
  // function to 4 and its arguments to 5 and 6; removing place 3 at the end lets the results slide
  // down.
  lua_insert(lua, function);
  const bool done = lua_pcall(lua, arguments, results, function) == 0;
  if (!done) {
    engine::LogError("script: {}", TextAt(lua, -1));
    lua_pop(lua, 1);
  }
  lua_remove(lua, function);
  return done;
}

/// Only text: prepared code could break out of the interpreter.
int LoadText(lua_State* lua, std::string_view chunk, const std::string& name) {
  // The "@" marks the name as that of a file, so messages show it with a line number instead of
  // quoting the chunk.
  return luaL_loadbufferx(lua, chunk.data(), chunk.size(), ("@" + name).c_str(), "t");
}

// --- what replaces the usual functions

int LoadStringFunction(lua_State* lua) {
  size_t size = 0;
  const char* chunk = luaL_checklstring(lua, 1, &size);
  const char* name = luaL_optstring(lua, 2, chunk);
  // A chunk that cannot be read raises no error: the script gets nil and the message, which the
  // insert puts in that order.
  if (luaL_loadbufferx(lua, chunk, size, name, "t") == 0) return 1;
  lua_pushnil(lua);
  lua_insert(lua, -2);
  return 2;
}

/// 0: no such script; 1: its chunk lies on the stack; 2: a message does.
int FindScript(lua_State* lua, const char* name) {
  lua_pushlightuserdata(lua, const_cast<char*>(&kReaderKey));
  lua_rawget(lua, LUA_REGISTRYINDEX);
  const auto* reader = static_cast<const LuaState::Reader*>(lua_touserdata(lua, -1));
  lua_pop(lua, 1);
  const std::optional<std::string> chunk = (*reader)(name);
  if (!chunk) return 0;
  return LoadText(lua, *chunk, name) == 0 ? 1 : 2;
}

int DoFileFunction(lua_State* lua) {
  const char* name = luaL_checkstring(lua, 1);
  // Drops further arguments so that the name alone lies below the chunk. A script that returns
  // three values leaves a top of 4, hence three results.
  lua_settop(lua, 1);
  const int found = FindScript(lua, name);
  if (found == 0) return luaL_error(lua, "there is no script %s", name);
  if (found == 2) return lua_error(lua);
  // Unprotected on purpose of passing failures on: they travel to the nearest pcall, at the latest
  // the one in Call.
  lua_call(lua, 0, LUA_MULTRET);
  return lua_gettop(lua) - 1;
}

/// Loads a module once: "a.b" is the script "a/b".
int RequireFunction(lua_State* lua) {
  const char* name = luaL_checkstring(lua, 1);
  lua_settop(lua, 1);
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_LOADED", 16);  // at 2
  lua_getfield(lua, 2, name);
  // A false entry counts as not loaded, so the module is looked up and run again.
  if (lua_toboolean(lua, -1)) return 1;
  lua_pop(lua, 1);
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_PRELOAD", 4);  // at 3
  lua_getfield(lua, 3, name);
  if (!lua_isfunction(lua, -1)) {
    lua_pop(lua, 1);
    const int found = FindScript(lua, luaL_gsub(lua, name, ".", "/"));
    if (found == 0) return luaL_error(lua, "module %s not found", name);
    if (found == 2) return lua_error(lua);
  }
  // The loader or chunk gets the module name as its argument, so a script can read it as "...".
  lua_pushvalue(lua, 1);
  lua_call(lua, 1, 1);
  if (lua_isnil(lua, -1)) {
    lua_getfield(lua, 2, name);  // it may have entered itself
    // A module that returns nothing and entered nothing is stored as true, so the next require
    // finds it loaded.
    if (lua_isnil(lua, -1)) lua_pushboolean(lua, 1);
  }
  lua_pushvalue(lua, -1);
  lua_setfield(lua, 2, name);
  return 1;
}

int PrintFunction(lua_State* lua) {
  const int count = lua_gettop(lua);
  lua_getglobal(lua, "tostring");
  luaL_Buffer line;
  luaL_buffinit(lua, &line);
  for (int i = 1; i <= count; ++i) {
    if (i > 1) luaL_addchar(&line, '\t');
    // Looked up as a global for each value, so a script's own tostring is used if it has replaced
    // the usual one.
    lua_getglobal(lua, "tostring");
    lua_pushvalue(lua, i);
    lua_call(lua, 1, 1);
    luaL_addvalue(&line);
  }
  luaL_pushresult(&line);
  engine::Log(engine::LogLevel::Info, lua_tostring(lua, -1));
  return 0;
}

void KeepOnly(lua_State* lua, const char* library, std::initializer_list<const char*> names) {
  lua_newtable(lua);
  lua_getglobal(lua, library);
  for (const char* name : names) {
    lua_getfield(lua, -1, name);
    // The stack is new table, old library, value; -3 is therefore the new table. The new one also
    // replaces the entry in _LOADED below, else require would still hand out the full library.
    lua_setfield(lua, -3, name);
  }
  lua_pop(lua, 1);
  lua_pushvalue(lua, -1);
  lua_setglobal(lua, library);
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_LOADED", 16);
  lua_insert(lua, -2);
  lua_setfield(lua, -2, library);
  lua_pop(lua, 1);
}

/// Takes away the modules that reach memory, processes or the interpreter's insides. "ffi" has been opened
/// before, else the first number such as 1LL would open it and enter it among the loaded ones; the
/// interpreter itself needs it to the end.
void ForgetModules(lua_State* lua) {
  lua_pushlightuserdata(lua, const_cast<char*>(&kHiddenKey));
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_LOADED", 16);
  lua_getfield(lua, -1, "ffi");
  lua_remove(lua, -2);
  // Takes the key pushed first and the module as its value, which keeps "ffi" referenced under an
  // address that scripts have no name for.
  lua_rawset(lua, LUA_REGISTRYINDEX);
  for (const char* table : {"_LOADED", "_PRELOAD"}) {
    luaL_findtable(lua, LUA_REGISTRYINDEX, table, 16);
    // Both tables must lose these names, since RequireFunction asks _LOADED first and _PRELOAD
    // next. After that a name can only lead to a script from the reader.
    for (const char* name : {"ffi", "jit.opt", "jit.profile", "jit.util", "string.buffer"}) {
      lua_pushnil(lua);
      lua_setfield(lua, -2, name);
    }
    lua_pop(lua, 1);
  }
}

void OpenLibraries(lua_State* lua) {
  const luaL_Reg libraries[] = {
      {"", luaopen_base},       {"table", luaopen_table}, {"string", luaopen_string},
      {"math", luaopen_math},   {"bit", luaopen_bit},     {"os", luaopen_os},
      {"debug", luaopen_debug}, {"jit", luaopen_jit},     {"ffi", luaopen_ffi}};
  for (const luaL_Reg& library : libraries) {
    lua_pushcfunction(lua, library.func);
    lua_pushstring(lua, library.name);
    lua_call(lua, 1, 0);
  }
  KeepOnly(lua, "os", {"time", "date", "clock", "difftime"});
  KeepOnly(lua, "debug", {"traceback"});
  KeepOnly(lua, "jit", {"version"});  // opened because that starts the compiler
  ForgetModules(lua);
  lua_getglobal(lua, "string");
  lua_pushnil(lua);
  lua_setfield(lua, -2, "dump");
  lua_pop(lua, 1);
  for (const char* name : {"loadfile", "newproxy"}) {
    lua_pushnil(lua);
    lua_setglobal(lua, name);
  }
  const luaL_Reg functions[] = {{"load", LoadStringFunction},
                                {"loadstring", LoadStringFunction},
                                {"dofile", DoFileFunction},
                                {"require", RequireFunction},
                                {"print", PrintFunction}};
  // Must follow the opening of the base library, whose own load, dofile, require and print would
  // otherwise overwrite these.
  for (const luaL_Reg& function : functions) lua_register(lua, function.name, function.func);
  // Scripts know the tables of loaded and preloaded modules from here.
  lua_newtable(lua);
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_LOADED", 16);
  lua_setfield(lua, -2, "loaded");
  luaL_findtable(lua, LUA_REGISTRYINDEX, "_PRELOAD", 4);
  lua_setfield(lua, -2, "preload");
  lua_setglobal(lua, "package");
}

/// Leaves the value of "a.b.c" on the stack.
void PushByName(lua_State* lua, std::string_view name) {
  lua_pushvalue(lua, LUA_GLOBALSINDEX);
  // "Game.OnReceiveMsg" first replaces the globals by Game, then Game by its field. The last part
  // has no point after it, which is why the removal is capped. Anything but a table on the way
  // gives nil, and an empty name leaves the globals. Raw access keeps metamethods from running
  // outside a protected call.
  while (!name.empty()) {
    const std::string_view part = name.substr(0, name.find('.'));
    name.remove_prefix(std::min(part.size() + 1, name.size()));
    if (lua_istable(lua, -1)) {
      lua_pushlstring(lua, part.data(), part.size());
      lua_rawget(lua, -2);
    } else {
      lua_pushnil(lua);
    }
    lua_remove(lua, -2);
  }
}

}  // namespace

// --- functions

struct LuaFunction::Held {
  std::shared_ptr<lua_State*> alive;
  int reference;
  const void* identity;

  Held(std::shared_ptr<lua_State*> alive, int reference, const void* identity)
      : alive(std::move(alive)), reference(reference), identity(identity) {}
  Held(const Held&) = delete;
  ~Held() {
    // After closing, the registry is gone and there is nothing to give back.
    if (*alive) luaL_unref(*alive, LUA_REGISTRYINDEX, reference);
  }
};

LuaFunction::operator bool() const {
  return held_ && *held_->alive;
}

bool LuaFunction::operator==(const LuaFunction& other) const {
  // Taking the same function twice makes two references, so the address decides. It cannot be
  // reused while a reference keeps the function alive. Two empty functions are equal.
  return held_ == other.held_ || (held_ && other.held_ && held_->identity == other.held_->identity);
}

std::optional<engine::Value> LuaFunction::Call(engine::Args args) const {
  // Scripts that call themselves by way of the program would use up its stack.
  constexpr int kDeepest = 100;
  static int depth = 0;
  if (!*this) return std::nullopt;
  // The count is shared by all functions: 100 calls may be nested, the next is refused. Level is
  // made after this check, so a refusal leaves the count unchanged.
  if (depth == kDeepest) {
    engine::LogError("script: a function calls itself without end");
    return std::nullopt;
  }
  struct Level {
    Level() { ++depth; }
    ~Level() { --depth; }
  } level;
  const std::shared_ptr<Held> held = held_;  // the call may drop the last other holder
  lua_State* lua = *held->alive;
  // Room for the arguments, the function, Trace and some working space; Lua does not grow the
  // stack by itself for pushes from C.
  if (!lua_checkstack(lua, static_cast<int>(args.size()) + 8)) return std::nullopt;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, held->reference);
  for (const engine::Value& value : args) LuaValues::Push(lua, value);
  if (!Game::Call(lua, static_cast<int>(args.size()), 1)) return std::nullopt;
  engine::Value result = LuaValues::Take(lua, -1);
  lua_pop(lua, 1);
  return result;
}

LuaFunction LuaValues::TakeFunction(lua_State* lua, int index) {
  LuaFunction function;
  if (!lua_isfunction(lua, index)) return function;
  // luaL_ref pops what it stores, so it is given a copy and the caller's stack stays as it was.
  lua_pushvalue(lua, index);
  const void* identity = lua_topointer(lua, -1);
  const int reference = luaL_ref(lua, LUA_REGISTRYINDEX);
  lua_pushlightuserdata(lua, const_cast<char*>(&kAliveKey));
  lua_rawget(lua, LUA_REGISTRYINDEX);
  // The registry holds the address of the state's own alive_; Held copies the shared pointer and
  // so can still ask it after the state is gone.
  const auto& alive = *static_cast<const std::shared_ptr<lua_State*>*>(lua_touserdata(lua, -1));
  lua_pop(lua, 1);
  function.held_ = std::make_shared<LuaFunction::Held>(alive, reference, identity);
  return function;
}

// --- state

LuaState::LuaState(Reader reader)
    : lua_(luaL_newstate()), alive_(std::make_shared<lua_State*>(lua_)), reader_(std::move(reader)) {
  // The registry keeps plain addresses of members, so a LuaState must stay where it was built.
  const auto enter = [&](const char& key, void* value) {
    lua_pushlightuserdata(lua_, const_cast<char*>(&key));
    lua_pushlightuserdata(lua_, value);
    lua_rawset(lua_, LUA_REGISTRYINDEX);
  };
  enter(kReaderKey, &reader_);
  enter(kAliveKey, &alive_);
  OpenLibraries(lua_);
  lua_settop(lua_, 0);
  // Compiled loops would not look at the clock. Scripts here do too little to miss the compiler.
  luaJIT_setmode(lua_, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);
  // The hook compares with an end that only Patience renews, so from here on scripts must be
  // entered through Call.
  Patience::Watch(lua_);
}

LuaState::~LuaState() {
  // Cleared before closing, so a function released while the state shuts down no longer touches
  // the registry.
  lua_State* lua = std::exchange(*alive_, nullptr);
  lua_close(lua);
}

bool LuaState::Run(std::string_view chunk, const std::string& name) {
  if (LoadText(lua_, chunk, name) != 0) {
    engine::LogError("script: {}", TextAt(lua_, -1));
    lua_pop(lua_, 1);
    return false;
  }
  return Call(lua_, 0, 0);
}

bool LuaState::RunFile(const std::string& name) {
  // The name goes to the reader unchanged; only require turns points into slashes.
  const std::optional<std::string> chunk = reader_(name);
  if (!chunk) engine::LogError("script: there is no {}", name);
  return chunk && Run(*chunk, name);
}

LuaFunction LuaState::Function(std::string_view name) const {
  PushByName(lua_, name);
  LuaFunction function = LuaValues::TakeFunction(lua_, -1);
  lua_pop(lua_, 1);
  return function;
}

void LuaState::SetValue(std::string_view name, const engine::Value& value) {
  const size_t point = name.rfind('.');
  // "Game.Config.x" sets x in the table Game.Config, and "x" alone sets a global. Missing tables
  // are not created: the value is then dropped silently.
  PushByName(lua_, point == name.npos ? "" : name.substr(0, point));
  if (lua_istable(lua_, -1)) {
    const std::string_view last = point == name.npos ? name : name.substr(point + 1);
    lua_pushlstring(lua_, last.data(), last.size());
    LuaValues::Push(lua_, value);
    lua_rawset(lua_, -3);
  }
  lua_pop(lua_, 1);
}

engine::Value LuaState::GetValue(std::string_view name) const {
  PushByName(lua_, name);
  engine::Value value = LuaValues::Take(lua_, -1);
  lua_pop(lua_, 1);
  return value;
}

void LuaState::CollectGarbage() {
  lua_gc(lua_, LUA_GCCOLLECT, 0);
}

}  // namespace Game
