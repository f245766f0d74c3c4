/*
 * Lets Lua scripts use the program's classes and objects. The `Add` functions fill registries, and
 * `Open` then makes one metatable for boxes and a global table for each class it enters. When a
 * script reads a member, `Index` or `ClassIndex` searches the registries and the class
 * description, and a method comes back as a closure over its `MethodInfo`. Calling it goes through
 * `Guarded` to `CallMethod`, which checks the object and converts with `LuaValues::Take` and
 * `Push`. The registries keep addresses and string views, so whatever is entered must outlive the
 * Lua states.
 */
#include "foundation/scripts/lua_classes.h"

#include <lua.hpp>
#include <map>
#include <memory>
#include <new>
#include <unordered_map>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "foundation/scripts/lua_state.h"

namespace Game {

namespace {

// The key of the boxes' metatable in Lua's registry. `Open` creates it, `PushBox` attaches it and
// `BoxAt` knows a box by it.
constexpr const char* kBoxName = "Wendmark.Object";
constexpr double kMostExact = 9007199254740992.0;  // 2^53: whole numbers beyond lose digits

/// The classes that scripts find by their names.
constexpr const char* kClasses[] = {
    "ActivityUserData", "AssetBundleManager",
    "AudioMgr",         "AwardController",
    "BaseModel",        "ByteBuffer",
    "CAwardMsg",        "CfgMgr",
    "GameSceneManager", "HttpMgr",
    "HyperlinkText",    "LanguageMgr",
    "LayerManager",     "NoticeController",
    "NoticeModel",      "PBNetMgr",
    "RecycleAsset",     "TimeTools",
    "ToastManage",      "ToggleButton",
    "UIMainNoticeItem", "UITools",
    "Utility",          "GameObject",
};

using Extras = std::map<std::string_view, std::vector<LuaClasses::Extra>>;

// Built at the first call, so a static object in another source file may enter its extras in
// whatever order the files are initialized. It is never deleted, so it also outlasts the static
// objects that are destroyed at exit. The registries below work the same way.
Extras& AllExtras() {
  static Extras& extras = *new Extras;
  return extras;
}

std::map<std::pair<std::string_view, std::string_view>, engine::Value (*)()>& Constants() {
  static auto& constants = *new std::map<std::pair<std::string_view, std::string_view>, engine::Value (*)()>;
  return constants;
}

using Target = LuaClasses::Target;

std::unordered_map<std::type_index, Target (*)(std::any&)>& PlainClasses() {
  static auto& classes = *new std::unordered_map<std::type_index, Target (*)(std::any&)>;
  return classes;
}

std::unordered_map<std::type_index, std::vector<engine::Value> (*)(const std::any&)>& Lists() {
  static auto& lists =
      *new std::unordered_map<std::type_index, std::vector<engine::Value> (*)(const std::any&)>;
  return lists;
}

std::vector<const engine::ClassInfo*>& Globals() {
  static auto& globals = *new std::vector<const engine::ClassInfo*>;
  return globals;
}

// Scene objects get a class with nothing but a name, so that the extras entered under "GameObject"
// are found for them.
const engine::ClassInfo& ObjectClass() {
  static const engine::ClassInfo info = [] {
    engine::ClassInfo made;
    made.name = "GameObject";
    return made;
  }();
  return info;
}

// Goes from the class up through its bases, so a derived class's extra hides one of the same name
// further up. Within one class the one entered first wins.
const LuaClasses::Extra* FindExtra(const engine::ClassInfo* type, std::string_view name) {
  for (; type; type = type->base) {
    const auto found = AllExtras().find(type->name);
    if (found == AllExtras().end()) continue;
    for (const LuaClasses::Extra& extra : found->second)
      if (extra.method.name == name) return &extra;
  }
  return nullptr;
}

/// What a script holds of the program: an object, a component, a record or a value that it can only pass on.
struct Box {
  engine::Value value;
  const engine::ClassInfo* record_type = nullptr;  // set with `record`: a copy of a described field
  std::shared_ptr<void> record;
};

// Gives the address and class behind a box, looked up anew at each use because the object may have
// been destroyed since the script got it. `self` is then null. A lost component has no class
// either, while a lost scene object keeps its class: its methods can still be read, and only the
// call reports that the object is gone.
Target Resolve(Box& box) {
  if (box.record) return {box.record.get(), box.record_type};
  // The finders of `AddPlain` take a mutable `std::any`, since for a record held by value they
  // return an address inside this very box. Such a target is good only as long as the box.
  auto& data = const_cast<engine::Value::Storage&>(box.value.Data());
  if (const auto* component = std::get_if<engine::Ref<engine::Component>>(&data))
    return {component->Get(), *component ? &(*component)->GetClass() : nullptr};
  if (const auto* object = std::get_if<engine::Ref<engine::Object>>(&data))
    return {object->Get(), &ObjectClass()};
  if (auto* held = std::get_if<std::any>(&data)) {
    const auto plain = PlainClasses().find(held->type());
    if (plain != PlainClasses().end()) return plain->second(*held);
  }
  return {};
}

// Compares metatables before the cast, because userdata of another library would be read as a
// `Box` otherwise. Gives null for all else and leaves the stack as it was; without a metatable
// `lua_getmetatable` pushes nothing, so there is nothing to pop.
Box* BoxAt(lua_State* lua, int index) {
  if (!lua_isuserdata(lua, index) || !lua_getmetatable(lua, index)) return nullptr;
  luaL_getmetatable(lua, kBoxName);
  const bool ours = lua_rawequal(lua, -1, -2);
  lua_pop(lua, 2);
  return ours ? static_cast<Box*>(lua_touserdata(lua, index)) : nullptr;
}

// Lua owns the memory, and the `Box` is constructed in it. The metatable comes last, so `Collect`
// can't run on memory that holds no `Box` yet.
void PushBox(lua_State* lua, Box box) {
  new (lua_newuserdata(lua, sizeof(Box))) Box(std::move(box));
  luaL_getmetatable(lua, kBoxName);
  lua_setmetatable(lua, -2);
}

/// Runs a part that may throw, and turns that into an error of the script. Nothing with a destructor may be
/// alive in the caller.
template <int (*F)(lua_State*, std::string&)>
int Guarded(lua_State* lua) {
  // `F` returns its number of results, or a negative number with the reason in `fault`. The text
  // is copied to the Lua stack and the block closed before `lua_error`, which does not return and
  // may jump past destructors.
  int results = -1;
  {
    std::string fault;
    try {
      results = F(lua, fault);
    } catch (const std::exception& error) {
      fault = error.what();
      results = -1;
    }
    if (results < 0) lua_pushlstring(lua, fault.data(), fault.size());
  }
  if (results >= 0) return results;
  // Puts the script's position in front of the message. `luaL_where` pushes it on top,
  // `lua_insert` moves it below the text, and the two are joined, as in "chunk:12: there is no
  // field x".
  luaL_where(lua, 1);
  lua_insert(lua, -2);
  lua_concat(lua, 2);
  return lua_error(lua);
}

/// The first upvalue is the method, the second tells whether it was found on an object, the third whether the
/// object is an argument like the others.
int CallMethod(lua_State* lua, std::string& fault) {
  const auto& method = *static_cast<const engine::MethodInfo*>(lua_touserdata(lua, lua_upvalueindex(1)));
  const bool on_object = lua_toboolean(lua, lua_upvalueindex(2));
  const bool is_extra = lua_toboolean(lua, lua_upvalueindex(3));
  const bool needs_object = lua_toboolean(lua, lua_upvalueindex(4));
  int first = 1;
  void* self = nullptr;
  // An extra that needs an object must get a living one, and so must a described method that is
  // not static.
  if (needs_object || !method.is_static) {
    Box* box = BoxAt(lua, 1);
    const Target target = box ? Resolve(*box) : Target();
    if (!target.self) {
      fault = std::string(method.name) + (box ? ": the object is gone" : ": call it with ':' on an object");
      return -1;
    }
    // A script can fetch a method from one object and call it with another, as in `a.Move(b)`.
    // Looking the name up again in the class of the object that was passed, and comparing
    // addresses, keeps a method from running on a foreign type.
    const bool fits = is_extra ? FindExtra(target.type, method.name) &&
                                     &FindExtra(target.type, method.name)->method == &method
                               : target.type->FindMethod(method.name) == &method;
    if (!fits) {
      fault = std::string(method.name) + " is no method of " + std::string(target.type->name);
      return -1;
    }
    self = target.self;
    // A described method gets its object as `self` and the rest as arguments; an extra is a plain
    // function and finds the object among its arguments too. So `o:Move(3)` passes {3} to a
    // described method, but {o, 3} to an extra.
    if (!is_extra) first = 2;
  } else if (on_object && !is_extra && BoxAt(lua, 1)) {
    first = 2;  // a static method called with ':'
  }
  std::vector<engine::Value> args;
  for (int i = first; i <= lua_gettop(lua); ++i) args.push_back(LuaValues::Take(lua, i));
  // One result goes back in each case; a null value arrives as nil.
  LuaValues::Push(lua, method(self, args));
  return 1;
}

// The closure keeps the bare address of `method`, which must therefore stay valid and unmoved
// while scripts can hold the closure. The order of the four upvalues is the one `CallMethod`
// reads.
void PushMethod(lua_State* lua, const engine::MethodInfo& method, bool on_object, bool is_extra,
                bool needs_object) {
  lua_pushlightuserdata(lua, const_cast<engine::MethodInfo*>(&method));
  lua_pushboolean(lua, on_object);
  lua_pushboolean(lua, is_extra);
  lua_pushboolean(lua, needs_object);
  lua_pushcclosure(lua, Guarded<CallMethod>, 4);
}

// Extras come first, even those of a base class, so an extra replaces a described method of the
// same name. Pushes nothing when it returns false.
bool PushMember(lua_State* lua, const engine::ClassInfo* type, std::string_view name, bool on_object) {
  if (const LuaClasses::Extra* extra = FindExtra(type, name)) {
    PushMethod(lua, extra->method, on_object, true, extra->needs_object);
    return true;
  }
  const engine::MethodInfo* method = type ? type->FindMethod(name) : nullptr;
  if (method) PushMethod(lua, *method, on_object, false, false);
  return method != nullptr;
}

// Scripts get copies of lists and records. Changing an entry of such a table, or a field of such a
// record, leaves the object's own field alone until the script assigns the whole to it.
void PushField(lua_State* lua, const engine::TypeInfo& type, const void* field) {
  if (type.kind == engine::Kind::List) {
    const size_t count = type.count(field);
    lua_createtable(lua, static_cast<int>(count), 0);
    for (size_t i = 0; i < count; ++i) {
      PushField(lua, *type.element, type.at(field, i));
      // Lua lists begin at 1, so element 0 goes to key 1; `lua_rawseti` also pops the element.
      lua_rawseti(lua, -2, static_cast<int>(i) + 1);
    }
  } else if (type.kind == engine::Kind::Record) {
    Box box;
    box.record_type = &type.record();
    box.record = type.make();
    type.copy(box.record.get(), field);
    PushBox(lua, std::move(box));
  } else {
    LuaValues::Push(lua, type.get(field));
  }
}

// Looks only under the class's own name: constants of a base class are not found. The reader runs
// at each access, so the script sees the present value.
engine::Value ConstantOf(const engine::ClassInfo& type, std::string_view name) {
  const auto constant = Constants().find({type.name, name});
  return constant == Constants().end() ? engine::Value() : constant->second();
}

// Methods go before described fields, these before the target's own `get`, and constants come
// last. An unknown name is nil and no error, unlike in `NewIndex`.
int Index(lua_State* lua, std::string& fault) {
  const std::string_view name = luaL_checkstring(lua, 2);
  const Target target = Resolve(*BoxAt(lua, 1));
  if (PushMember(lua, target.type, name, true)) return 1;
  const engine::FieldInfo* field = target.self && target.type ? target.type->FindField(name) : nullptr;
  if (field)
    PushField(lua, *field->type, field->In(static_cast<const void*>(target.self)));
  else if (target.get)
    LuaValues::Push(lua, target.get(target.self, name));
  else
    LuaValues::Push(lua, target.type ? ConstantOf(*target.type, name) : engine::Value());
  return 1;
}

int NewIndex(lua_State* lua, std::string& fault) {
  const std::string_view name = luaL_checkstring(lua, 2);
  const Target target = Resolve(*BoxAt(lua, 1));
  // The target's own `set` has the first say; when it returns false the described fields are
  // tried. A field found there is still refused if the target is read only.
  if (target.set && target.set(target.self, name, LuaValues::Take(lua, 3))) return 0;
  const engine::FieldInfo* field = target.self && target.type ? target.type->FindField(name) : nullptr;
  if (!field || target.read_only) {
    fault = (field ? "nobody may change " : "there is no field ") + std::string(name);
    return -1;
  }
  field->type->set(field->In(target.self), LuaValues::Take(lua, 3));
  return 0;
}

// Runs the destructor, which lets go of the value and the record; the memory itself is freed by
// Lua.
int Collect(lua_State* lua) {
  static_cast<Box*>(lua_touserdata(lua, 1))->~Box();
  return 0;
}

// The same object may sit in several boxes, so the addresses behind them are compared. Two reads
// of a record field give two copies, which are therefore unequal. Without the check for null, two
// different lost objects would count as equal.
int Equal(lua_State* lua) {
  Box* a = BoxAt(lua, 1);
  Box* b = BoxAt(lua, 2);
  lua_pushboolean(lua, a && b && Resolve(*a).self && Resolve(*a).self == Resolve(*b).self);
  return 1;
}

int ToText(lua_State* lua, std::string&) {
  const Target target = Resolve(*BoxAt(lua, 1));
  const std::string_view name = target.type ? target.type->name : "value";
  lua_pushlstring(lua, name.data(), name.size());
  return 1;
}

// Answers for a class table, as in `AudioMgr.MusicSwitchKey`. Lua asks here only for keys that the
// table lacks, so a script that assigns to such a name hides the member from then on.
int ClassIndex(lua_State* lua, std::string&) {
  const std::string_view name = luaL_checkstring(lua, 2);
  const auto* type = static_cast<const engine::ClassInfo*>(lua_touserdata(lua, lua_upvalueindex(1)));
  if (PushMember(lua, type, name, false)) return 1;
  LuaValues::Push(lua, ConstantOf(*type, name));
  return 1;
}

/// A class that has extras but no description.
const engine::ClassInfo* BareClass(std::string_view name) {
  // A map's nodes stay where they are when others are added, so `Open` may hand the address to a
  // closure.
  static auto& classes = *new std::map<std::string_view, engine::ClassInfo>;
  engine::ClassInfo& info = classes[name];
  info.name = name;
  return &info;
}

// --- scene objects

engine::Component* ComponentOf(engine::Object* object, std::string_view name) {
  // Takes the first component that is of this class or derived from it. An unknown class name
  // gives null, thus nil in the script.
  const engine::ClassInfo* type = engine::FindClass(name);
  for (engine::Component* component : object->Components())
    if (type && component->GetClass().IsA(*type)) return component;
  return nullptr;
}

engine::Component* AddComponent(engine::Object* object, std::string_view name) {
  // Gives null for an unknown class and for one without a `create` function.
  const engine::ClassInfo* type = engine::FindClass(name);
  return type && type->create ? object->Add(*type) : nullptr;
}

// The initializer enters the extras before a state is opened; the flag exists to run it. Each
// function takes the object as its first parameter, because extras here keep `needs_object` at
// true.
const bool g_object_methods = [] {
  using engine::Object;
  LuaClasses::AddExtras(
      "GameObject",
      {{{"Name", +[](Object* object) { return object->Name(); }}},
       {{"SetName", +[](Object* object, std::string_view name) { object->SetName(name); }}},
       {{"Active", +[](Object* object) { return object->Active(); }}},
       {{"SetActive", +[](Object* object, bool active) { object->SetActive(active); }}},
       {{"Parent", +[](Object* object) { return object->Parent(); }}},
       {{"SetParent", +[](Object* object, Object* parent) { object->SetParent(parent); }}},
       {{"ChildCount", +[](Object* object) { return object->Children().size(); }}},
       {{"Child", +[](Object* object, int index) { return index < 0 ? nullptr : object->Child(index); }}},
       {{"Find", +[](Object* object, std::string_view path) { return object->Find(path); }}},
       {{"FindBelow", +[](Object* object, std::string_view name) { return object->FindBelow(name); }}},
       {{"GetComponent", &ComponentOf}},
       {{"AddComponent", &AddComponent}},
       {{"SetLocalPosition",
         +[](Object* object, float x, float y, float z) { object->SetLocalPosition({x, y, z}); }}},
       {{"SetLocalScale", +[](Object* object, float scale) { object->SetLocalScale(scale); }}},
       {{"SetSize", +[](Object* object, float width, float height) { object->SetSize({width, height}); }}},
       {{"Destroy", +[](Object* object) { object->Destroy(); }}}});
  // Entered once under the base class; `FindExtra` reaches it from each component whose bases lead
  // to "Component".
  LuaClasses::AddExtras(
      "Component", {{{"GameObject", +[](engine::Component* component) { return &component->Object(); }}}});
  return true;
}();

}  // namespace

// Adds behind what the class already has, so several source files may extend one class. The key is
// a view: the name's characters must live on, as those of a literal do.
void LuaClasses::AddExtras(std::string_view class_name, std::vector<Extra> extras) {
  // Scripts keep the addresses of methods, so the list must never move afterwards: all is entered before any
  // state.
  std::vector<Extra>& all = AllExtras()[class_name];
  all.insert(all.end(), extras.begin(), extras.end());
}

void LuaClasses::AddConstant(std::string_view class_name, std::string_view name, engine::Value (*read)()) {
  Constants().insert_or_assign({class_name, name}, read);
}

// Takes effect in `Open`; a class added later gets no global table in a state that is already
// open.
void LuaClasses::AddGlobal(const engine::ClassInfo& type) {
  Globals().push_back(&type);
}

// The key is the exact type inside the `std::any`: T, T* and const T* are separate entries.
// Entering a type again replaces its finder.
void LuaClasses::AddPlain(std::type_index type, Target (*find)(std::any& held)) {
  PlainClasses().insert_or_assign(type, find);
}

void LuaClasses::AddList(std::type_index type, std::vector<engine::Value> (*open)(const std::any& held)) {
  Lists().insert_or_assign(type, open);
}

void LuaClasses::Open(lua_State* lua) {
  luaL_newmetatable(lua, kBoxName);
  const luaL_Reg methods[] = {{"__index", Guarded<Index>},
                              {"__newindex", Guarded<NewIndex>},
                              {"__gc", Collect},
                              {"__eq", Equal},
                              {"__tostring", Guarded<ToText>},
                              {nullptr, nullptr}};
  luaL_setfuncs(lua, methods, 0);
  // A script's `getmetatable` gives this false, while `lua_getmetatable` in `BoxAt` still sees the
  // real table.
  lua_pushboolean(lua, false);
  lua_setfield(lua, -2, "__metatable");  // out of the scripts' reach
  lua_pop(lua, 1);

  // The first table becomes the global, the second its metatable with `ClassIndex` bound to the
  // class. The name is copied into a string because a view need not end in a zero, which
  // `lua_setglobal` needs.
  const auto enter = [lua](const engine::ClassInfo& type) {
    lua_newtable(lua);
    lua_newtable(lua);
    lua_pushlightuserdata(lua, const_cast<engine::ClassInfo*>(&type));
    lua_pushcclosure(lua, Guarded<ClassIndex>, 1);
    lua_setfield(lua, -2, "__index");
    lua_setmetatable(lua, -2);
    lua_setglobal(lua, std::string(type.name).c_str());
  };
  for (const char* name : kClasses) {
    if (const engine::ClassInfo* type = engine::FindClass(name))
      enter(*type);
    else if (AllExtras().contains(name))
      enter(*BareClass(name));
    else
      engine::LogWarning("Scripts do not know {}: nobody describes it", name);
  }
  // Comes after the list, so a class added here takes over a global of the same name.
  for (const engine::ClassInfo* type : Globals()) enter(*type);
}

// --- values

void LuaValues::Push(lua_State* lua, const engine::Value& value) {
  const engine::Value::Storage& data = value.Data();
  if (value.IsNull()) {
    lua_pushnil(lua);
  } else if (const bool* flag = std::get_if<bool>(&data)) {
    lua_pushboolean(lua, *flag);
  } else if (const int64_t* number = std::get_if<int64_t>(&data)) {
    // Lua numbers are doubles here, so an integer beyond 2^53 may arrive rounded.
    lua_pushnumber(lua, static_cast<double>(*number));
  } else if (const double* real = std::get_if<double>(&data)) {
    lua_pushnumber(lua, *real);
  } else if (const std::string* text = std::get_if<std::string>(&data)) {
    lua_pushlstring(lua, text->data(), text->size());
  } else if (const std::any* held = std::get_if<std::any>(&data)) {
    // Copies the items into a new table, pushing each by the same rules, so lists within lists
    // become nested tables.
    const auto list = [&](const auto& items) {
      lua_createtable(lua, static_cast<int>(items.size()), 0);
      for (size_t i = 0; i < items.size(); ++i) {
        Push(lua, engine::Value(items[i]));
        lua_rawseti(lua, -2, static_cast<int>(i) + 1);
      }
    };
    // Known lists become tables. Of the rest, a registered type whose pointer is null becomes nil,
    // and a type that nobody registered is boxed all the same, so that a script can pass it on
    // unread.
    if (const auto* values = std::any_cast<std::vector<engine::Value>>(held))
      list(*values);
    else if (const auto* texts = std::any_cast<std::vector<std::string>>(held))
      list(*texts);
    else if (const auto* numbers = std::any_cast<std::vector<int>>(held))
      list(*numbers);
    else if (const auto other = Lists().find(held->type()); other != Lists().end())
      list(other->second(*held));
    else if (Box box{value}; Resolve(box).self || !PlainClasses().contains(held->type()))
      PushBox(lua, std::move(box));
    else
      lua_pushnil(lua);  // a pointer to nothing
  } else {
    Box box{value};
    if (Resolve(box).self)
      PushBox(lua, std::move(box));
    else
      lua_pushnil(lua);  // a destroyed object is no object
  }
}

engine::Value LuaValues::Take(lua_State* lua, int index) {
  switch (lua_type(lua, index)) {
    case LUA_TBOOLEAN:
      return engine::Value(lua_toboolean(lua, index) != 0);
    case LUA_TNUMBER: {
      const double number = lua_tonumber(lua, index);
      // 3.0 becomes the integer 3, while 2.5 stays a double. The range is tested first because
      // casting a double that does not fit into int64_t is undefined; NaN fails that test and
      // stays a double as well.
      if (std::abs(number) <= kMostExact && number == static_cast<double>(static_cast<int64_t>(number)))
        return engine::Value(static_cast<int64_t>(number));
      return engine::Value(number);
    }
    case LUA_TSTRING: {
      size_t size = 0;
      // The length is taken along, so a text may contain zero bytes.
      const char* text = lua_tolstring(lua, index, &size);
      return engine::Value(std::string(text, size));
    }
    case LUA_TFUNCTION:
      return engine::Value(engine::Callback(TakeFunction(lua, index)));
    case LUA_TUSERDATA: {
      Box* box = BoxAt(lua, index);
      if (!box) return {};
      // A record goes on as the shared pointer, so the receiver sees the script's own copy and not
      // a further one.
      return box->record ? engine::Value(box->record) : box->value;
    }
    case LUA_TTABLE: {  // lists of objects, of texts or of whole numbers
      // A negative index counts from the top and would point elsewhere once `lua_rawgeti` pushes
      // an entry. With 5 values on the stack, -1 becomes 5.
      const int table = index < 0 ? lua_gettop(lua) + index + 1 : index;
      std::vector<engine::Value> objects;
      std::vector<std::string> texts;
      std::vector<int> numbers;
      const size_t count = lua_objlen(lua, table);
      for (size_t i = 1; i <= count; ++i) {
        lua_rawgeti(lua, table, static_cast<int>(i));
        if (lua_type(lua, -1) == LUA_TUSERDATA)
          objects.push_back(Take(lua, -1));
        else if (lua_type(lua, -1) == LUA_TSTRING)
          texts.push_back(Take(lua, -1).ToText());
        else
          numbers.push_back(static_cast<int>(Take(lua, -1).ToInt()));
        lua_pop(lua, 1);
      }
      // One object is enough to make it a list of objects, whereas a list of texts needs a text in
      // every place. An empty table arrives as an empty list of whole numbers.
      if (!objects.empty()) return engine::Value(objects);
      return texts.size() == count && count > 0 ? engine::Value(texts) : engine::Value(numbers);
    }
    default:
      return {};
  }
}

}  // namespace Game
