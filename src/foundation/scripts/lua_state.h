#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/value.h"

struct lua_State;

namespace Game {

/// A function of the scripts. Copies mean the same one. Does nothing once the scripts have ended.
class LuaFunction {
 public:
  LuaFunction() = default;

  explicit operator bool() const;
  bool operator==(const LuaFunction& other) const;
  /// Runs it and gives its first result. A failure is logged, with the calls that led there, and gives
  /// nothing.
  std::optional<engine::Value> Call(engine::Args args = {}) const;
  template <class... A>
  std::optional<engine::Value> operator()(const A&... values) const {
    const engine::Value given[] = {engine::Value(values)..., engine::Value()};
    return Call(engine::Args(given, sizeof...(A)));
  }
  /// As a callback: how script functions reach described methods and the message bus.
  void operator()(engine::Args args) const { Call(args); }

 private:
  friend class LuaState;
  friend struct LuaValues;
  struct Held;
  std::shared_ptr<Held> held_;
};

/// One state of the script language, fenced in: scripts come as text from the bundles and reach neither
/// files, processes, native libraries nor memory. Main thread only.
class LuaState {
 public:
  /// Finds a script by its name, such as "Logic/Notice"; nothing when there is none.
  using Reader = std::function<std::optional<std::string>(const std::string& name)>;

  explicit LuaState(Reader reader);
  ~LuaState();
  LuaState(const LuaState&) = delete;

  /// False, with a log line, when the chunk cannot be read or fails.
  bool Run(std::string_view chunk, const std::string& name);
  bool RunFile(const std::string& name);
  /// By a name with points: "Game.OnReceiveMsg". Empty when there is no such function.
  LuaFunction Function(std::string_view name) const;

  void SetValue(std::string_view name, const engine::Value& value);
  engine::Value GetValue(std::string_view name) const;
  void CollectGarbage();
  lua_State* Get() const { return lua_; }

 private:
  lua_State* lua_;
  std::shared_ptr<lua_State*> alive_;  // what functions ask; null once the state is closed
  Reader reader_;
  friend class LuaFunction;
};

/// Values between the program and the scripts.
struct LuaValues {
  static void Push(lua_State* lua, const engine::Value& value);
  static engine::Value Take(lua_State* lua, int index);
  static LuaFunction TakeFunction(lua_State* lua, int index);
};

}  // namespace Game
