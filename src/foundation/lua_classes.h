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

  /// Enters the classes as global tables.
  static void Open(lua_State* lua);

  struct Plain {
    const engine::ClassInfo* type;
    void* (*object)(std::any& held);
  };
  static void AddPlain(std::type_index type, Plain plain);
};

template <class T>
struct ScriptRecord {
  ScriptRecord() {
    const engine::ClassInfo* info = &T::StaticClass();
    LuaClasses::AddPlain(typeid(T), {info, [](std::any& held) -> void* { return std::any_cast<T>(&held); }});
    LuaClasses::AddPlain(typeid(T*),
                         {info, [](std::any& held) -> void* { return *std::any_cast<T*>(&held); }});
    LuaClasses::AddPlain(typeid(const T*), {info, [](std::any& held) -> void* {
                                              return const_cast<T*>(*std::any_cast<const T*>(&held));
                                            }});
  }
};

/// Only for classes that live as long as the program.
template <class T>
struct ScriptSingleton {
  ScriptSingleton() {
    const engine::ClassInfo* info = &T::StaticClass();
    LuaClasses::AddPlain(typeid(T*),
                         {info, [](std::any& held) -> void* { return *std::any_cast<T*>(&held); }});
    LuaClasses::AddExtras(info->name,
                          {{{"Ref", &Ref}, false}, {{"Create", &Ref}, false}, {{"Del", &Del}, false}});
  }
  static T* Ref() { return &Singleton<T>::Ref(); }
  static void Del() { Singleton<T>::Del(); }
};

}  // namespace Game
