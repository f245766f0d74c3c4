#pragma once

#include <any>
#include <span>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/core/describe.h"
#include "foundation/singleton.h"

struct lua_State;

namespace Game {

/// Which of the program's classes the scripts know. Components need nothing but their description; a plain
/// class is entered in its own source file, and a manager that scripts reach through its singleton likewise:
///
///   static const ScriptRecord<CAwardMsg> kAwardForScripts;
///   static const ScriptSingleton<TimeTools> kClockForScripts;      // TimeTools.Ref():GetServerTime()
///
/// A class that is in no list of lua_classes.cpp is known only through the objects that scripts are given.
class LuaClasses {
 public:
  /// A method that is no part of the class's description, such as one of an overloaded pair. Called with the
  /// object as its first argument, unless it needs none.
  struct Extra {
    engine::MethodInfo method;
    bool needs_object = true;
  };
  static void AddExtras(std::string_view class_name, std::vector<Extra> extras);
  /// AudioMgr.MusicSwitchKey; also what a manager has and cannot describe.
  static void AddConstant(std::string_view class_name, std::string_view name, engine::Value (*read)());
  /// A class that scripts find by its name, besides those of the list.
  static void AddGlobal(const engine::ClassInfo& type);

  /// Enters the classes as global tables.
  static void Open(lua_State* lua);

  /// An object of a plain class inside a value; none when it is gone.
  struct Target {
    void* self = nullptr;
    const engine::ClassInfo* type = nullptr;
    bool read_only = false;  // a row of a table: its fields stay as they are
    // For fields that are no members in memory.
    engine::Value (*get)(void* self, std::string_view field) = nullptr;
    bool (*set)(void* self, std::string_view field, const engine::Value& value) = nullptr;
  };
  static void AddPlain(std::type_index type, Target (*find)(std::any& held));
  /// Lists of such objects, which scripts see as tables.
  static void AddList(std::type_index type, std::vector<engine::Value> (*open)(const std::any& held));
};

template <class T>
struct ScriptRecord {
  ScriptRecord() {
    LuaClasses::AddPlain(typeid(T), [](std::any& held) {
      return LuaClasses::Target{std::any_cast<T>(&held), &T::StaticClass()};
    });
    LuaClasses::AddPlain(typeid(T*), [](std::any& held) {
      return LuaClasses::Target{*std::any_cast<T*>(&held), &T::StaticClass()};
    });
    LuaClasses::AddPlain(typeid(const T*), [](std::any& held) {
      return LuaClasses::Target{const_cast<T*>(*std::any_cast<const T*>(&held)), &T::StaticClass(), true};
    });
    LuaClasses::AddList(typeid(std::vector<T>), &Open<std::vector<T>>);
    LuaClasses::AddList(typeid(std::vector<const T*>), &Open<std::vector<const T*>>);
    LuaClasses::AddList(typeid(std::pair<const T*, const T*>), &OpenPair<const T*>);
    LuaClasses::AddList(typeid(std::pair<std::vector<const T*>, std::vector<const T*>>),
                        &OpenPair<std::vector<const T*>>);
  }
  template <class List>
  static std::vector<engine::Value> Open(const std::any& held) {
    const List& list = *std::any_cast<List>(&held);
    return std::vector<engine::Value>(list.begin(), list.end());  // braces would make a list of two iterators
  }
  template <class Half>
  static std::vector<engine::Value> OpenPair(const std::any& held) {
    const auto& [first, second] = *std::any_cast<std::pair<Half, Half>>(&held);
    return {first, second};
  }
};

/// Only for classes that live as long as the program.
template <class T>
struct ScriptSingleton {
  ScriptSingleton() {
    LuaClasses::AddPlain(typeid(T*), [](std::any& held) {
      return LuaClasses::Target{*std::any_cast<T*>(&held), &T::StaticClass()};
    });
    LuaClasses::AddExtras(T::StaticClass().name,
                          {{{"Ref", &Ref}, false}, {{"Create", &Ref}, false}, {{"Del", &Del}, false}});
  }
  static T* Ref() { return &Singleton<T>::Ref(); }
  static void Del() { Singleton<T>::Del(); }
};

}  // namespace Game
