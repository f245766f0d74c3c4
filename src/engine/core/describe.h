#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/value.h"

// One description per class. A component or record names its fields, methods and bus events once;
// templates, animation marks, the message bus, scripts and the table reader all work from that.
//
//   class MailLayer : public BaseLayer {
//    public:
//     void OnClickDelete(int index);
//    private:
//     void OnMailsChanged();
//     Ref<Text> TitleText;
//     Ref<Image> Badge;
//
//     DESCRIBE(MailLayer, BaseLayer,
//              FIELDS(TitleText),
//              OPTIONAL(Badge),                       // templates may leave it out
//              METHODS(OnClickDelete),
//              EVENTS(OnMailsChanged, kMailsChanged))         // see event.h
//   };
//
// and at the top of mail_layer.cpp, where the description is made once for all who include the class:
//
//   DESCRIBED(MailLayer)
//
// A record that no template makes (a table row, a manager shown to scripts) uses DESCRIBE_RECORD(Class, ...).
// Described bases come first in the list of bases. A member named like its type needs the full name of the
// type: `Ref<::Game::Intent> Intent`. Overloaded methods cannot be described.

namespace engine {

struct ClassInfo;
class SignalBase;

enum class Kind : uint8_t {
  Bool,
  Int32,
  Int64,
  UInt32,
  UInt64,
  Float,
  Double,
  Enum,
  String,
  Record,        // a described struct; `record` tells which
  List,          // a std::vector; `element` tells of what
  ObjectRef,     // Ref<Object>
  ComponentRef,  // Ref to a component; `is` tells whether a component fits
  Signal,        // an event that templates bind to methods
  Other,         // read from text by `Parse(text, T&)`, found by its namespace
};

/// What generic code may do with a field of one type.
struct TypeInfo {
  Kind kind;
  uint32_t size;
  const TypeInfo* element;                        // List
  const ClassInfo& (*record)();                   // Record
  void* (*append)(void* list);                    // List: adds an empty element, returns its place
  size_t (*count)(const void* list);              // List
  const void* (*at)(const void* list, size_t i);  // List
  Component* (*fit)(Component* candidate);  // ComponentRef: the candidate, or none when of another class
  void (*refer)(void* field, Component* target);  // ComponentRef
  Value (*get)(const void* field);
  void (*set)(void* field, const Value& value);
  bool (*parse)(std::string_view text, void* field);  // false: the text does not fit
  std::shared_ptr<void> (*make)();                    // an empty value of this type
  void (*copy)(void* to, const void* from);
};

bool ParseText(std::string_view text, bool& out);
bool ParseText(std::string_view text, int64_t& out);
bool ParseText(std::string_view text, double& out);

template <class T>
concept HasParse = requires(std::string_view text, T& out) {
  { Parse(text, out) } -> std::convertible_to<bool>;
};
template <class T>
concept DescribedRecord = requires { T::StaticClass(); } && !std::is_base_of_v<Tracked, T>;

template <class T>
inline constexpr bool kIsList = false;
template <class T>
inline constexpr bool kIsList<std::vector<T>> = !std::is_same_v<T, bool>;

template <class T>
struct TypeOps {
  static constexpr Kind KindOf() {
    if constexpr (std::is_same_v<T, bool>)
      return Kind::Bool;
    else if constexpr (std::is_enum_v<T>)
      return Kind::Enum;
    else if constexpr (std::is_integral_v<T> && std::is_signed_v<T>)
      return sizeof(T) == 8 ? Kind::Int64 : Kind::Int32;
    else if constexpr (std::is_integral_v<T>)
      return sizeof(T) == 8 ? Kind::UInt64 : Kind::UInt32;
    else if constexpr (std::is_same_v<T, float>)
      return Kind::Float;
    else if constexpr (std::is_same_v<T, double>)
      return Kind::Double;
    else if constexpr (std::is_same_v<T, std::string>)
      return Kind::String;
    else if constexpr (std::is_same_v<T, Ref<Object>>)
      return Kind::ObjectRef;
    else if constexpr (kIsRef<T>)
      return Kind::ComponentRef;
    else if constexpr (kIsList<T>)
      return Kind::List;
    else if constexpr (std::is_base_of_v<SignalBase, T>)
      return Kind::Signal;
    else if constexpr (DescribedRecord<T>)
      return Kind::Record;
    else
      return Kind::Other;
  }
  static Value Get(const void* field) {
    if constexpr (std::is_copy_constructible_v<T> && !std::is_base_of_v<SignalBase, T>)
      return Value(*static_cast<const T*>(field));
    else
      return {};
  }
  static void Set(void* field, const Value& value) {
    if constexpr (std::is_copy_assignable_v<T> && std::is_default_constructible_v<T> &&
                  !std::is_base_of_v<SignalBase, T>)
      *static_cast<T*>(field) = value.To<T>();
  }
  static bool ParseField(std::string_view text, void* field) {
    T& out = *static_cast<T*>(field);
    if constexpr (HasParse<T>) {
      return Parse(text, out);
    } else if constexpr (std::is_same_v<T, std::string>) {
      out = text;
      return true;
    } else if constexpr (std::is_same_v<T, bool>) {
      return ParseText(text, out);
    } else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
      int64_t number = 0;
      if (!ParseText(text, number)) return false;
      out = static_cast<T>(number);
      return true;
    } else if constexpr (std::is_floating_point_v<T>) {
      double number = 0;
      if (!ParseText(text, number)) return false;
      out = static_cast<T>(number);
      return true;
    } else if constexpr (kIsList<T>) {  // items joined by blanks; texts by '|'
      using Item = typename T::value_type;
      const char separator = std::is_same_v<Item, std::string> ? '|' : ' ';
      out.clear();
      while (!text.empty()) {
        const size_t end = std::min(text.find(separator), text.size());
        if (end > 0 || separator == '|')
          if (!TypeOps<Item>::ParseField(text.substr(0, end), &out.emplace_back())) return false;
        text.remove_prefix(std::min(end + 1, text.size()));
      }
      return true;
    } else {
      return false;
    }
  }
  static std::shared_ptr<void> Make() {
    if constexpr (std::is_default_constructible_v<T>)
      return std::make_shared<T>();
    else
      return nullptr;
  }
  static void Copy(void* to, const void* from) {
    if constexpr (std::is_copy_assignable_v<T>) *static_cast<T*>(to) = *static_cast<const T*>(from);
  }
};

template <class T>
struct ListOps {
  static void* Append(void*) { return nullptr; }
  static size_t Count(const void*) { return 0; }
  static const void* At(const void*, size_t) { return nullptr; }
};
template <class T>
  requires kIsList<std::vector<T>>
struct ListOps<std::vector<T>> {
  static void* Append(void* list) { return &static_cast<std::vector<T>*>(list)->emplace_back(); }
  static size_t Count(const void* list) { return static_cast<const std::vector<T>*>(list)->size(); }
  static const void* At(const void* list, size_t i) {
    return &(*static_cast<const std::vector<T>*>(list))[i];
  }
};
template <class T>
struct RefOps {
  static Component* Fit(Component*) { return nullptr; }
  static void Refer(void*, Component*) {}
};
template <class T>
struct RefOps<Ref<T>> {
  static Component* Fit(Component* candidate) {
    if constexpr (std::is_same_v<T, Object>)
      return nullptr;
    else
      return dynamic_cast<T*>(candidate) ? candidate : nullptr;
  }
  static void Refer(void* field, Component* target) {
    if constexpr (!std::is_same_v<T, Object>) *static_cast<Ref<T>*>(field) = dynamic_cast<T*>(target);
  }
};

template <class T>
constexpr const TypeInfo* ElementOf();
template <class T>
constexpr auto RecordOf() -> const ClassInfo& (*)() {
  if constexpr (DescribedRecord<T>)
    return &T::StaticClass;
  else
    return nullptr;
}

template <class T>
inline constexpr TypeInfo kTypeInfo = {TypeOps<T>::KindOf(), sizeof(T),           ElementOf<T>(),
                                       RecordOf<T>(),        &ListOps<T>::Append, &ListOps<T>::Count,
                                       &ListOps<T>::At,      &RefOps<T>::Fit,     &RefOps<T>::Refer,
                                       &TypeOps<T>::Get,     &TypeOps<T>::Set,    &TypeOps<T>::ParseField,
                                       &TypeOps<T>::Make,    &TypeOps<T>::Copy};

template <class T>
constexpr const TypeInfo* ElementOf() {
  if constexpr (kIsList<T>)
    return &kTypeInfo<typename T::value_type>;
  else
    return nullptr;
}

struct FieldInfo {
  std::string_view name;
  uint32_t offset;  // from the start of the class
  const TypeInfo* type;
  bool optional = false;

  void* In(void* object) const { return static_cast<char*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const char*>(object) + offset; }
};

/// A method that can be called by its name with run-time values. Missing arguments read as empty values,
/// surplus ones are left out. A method whose only parameter is `Args` takes them all as they are.
class MethodInfo {
 public:
  template <class R, class C, class... A>
  MethodInfo(std::string_view name, R (C::*method)(A...))
      : name(name), arity(sizeof...(A)), call_(&Call<R, C, A...>) {
    static_assert(sizeof(method) <= sizeof(pointer_));
    std::memcpy(pointer_, &method, sizeof(method));
  }
  template <class R, class C, class... A>
  MethodInfo(std::string_view name, R (C::*method)(A...) const)
      : MethodInfo(name, reinterpret_cast<R (C::*)(A...)>(method)) {}

  /// A static method; `self` does not matter to it.
  template <class R, class... A>
  MethodInfo(std::string_view name, R (*function)(A...))
      : name(name), arity(sizeof...(A)), is_static(true), call_(&CallStatic<R, A...>) {
    std::memcpy(pointer_, &function, sizeof(function));
  }

  /// `self` points at an object of the described class or one derived from it.
  Value operator()(void* self, Args args = {}) const { return call_(self, pointer_, args); }

  /// The same method of the same class, whatever the names.
  bool operator==(const MethodInfo& other) const {
    return call_ == other.call_ && std::memcmp(pointer_, other.pointer_, sizeof(pointer_)) == 0;
  }

  std::string_view name;
  uint8_t arity;
  bool is_static = false;

 private:
  template <class R, class C, class... A>
  static Value Call(void* self, const void* pointer, Args args) {
    R (C::*method)(A...);
    std::memcpy(&method, pointer, sizeof(method));
    if constexpr (sizeof...(A) == 1 && (std::is_same_v<std::remove_cvref_t<A>, Args> && ...)) {
      (static_cast<C*>(self)->*method)(args);
      return {};
    } else {
      return CallWith(static_cast<C*>(self), method, args);
    }
  }
  template <class R, class... A>
  static Value CallStatic(void*, const void* pointer, Args args) {
    R (*function)(A...);
    std::memcpy(&function, pointer, sizeof(function));
    if constexpr (sizeof...(A) == 1 && (std::is_same_v<std::remove_cvref_t<A>, Args> && ...)) {
      function(args);
      return {};
    } else {
      return Invoke<R, A...>([&](A... values) -> R { return function(static_cast<A&&>(values)...); }, args);
    }
  }
  template <class R, class C, class... A>
  static Value CallWith(C* self, R (C::*method)(A...), Args args) {
    return Invoke<R, A...>([&](A... values) -> R { return (self->*method)(static_cast<A&&>(values)...); },
                           args);
  }

  /// What keeps an argument while the method runs.
  template <class A>
  using Held = std::conditional_t<std::is_same_v<std::remove_cvref_t<A>, std::string_view>, std::string,
                                  std::remove_cvref_t<A>>;

  template <class R, class... A, class F>
  static Value Invoke(const F& call, Args args) {
    return [&]<size_t... I>(std::index_sequence<I...>) -> Value {
      std::tuple<Held<A>...> values{(I < args.size() ? args[I].template To<Held<A>>() : Held<A>{})...};
      if constexpr (std::is_void_v<R>) {
        call(static_cast<A&&>(std::get<I>(values))...);
        return {};
      } else if constexpr (std::is_lvalue_reference_v<R> &&
                           std::is_base_of_v<Tracked, std::remove_cvref_t<R>>) {
        return Value(&call(static_cast<A&&>(std::get<I>(values))...));
      } else {
        return Value(call(static_cast<A&&>(std::get<I>(values))...));
      }
    }(std::index_sequence_for<A...>());
  }

  alignas(void*) unsigned char pointer_[2 * sizeof(void*)] = {};
  Value (*call_)(void*, const void*, Args);
};

/// A method that the message bus calls for the event of this name.
struct EventInfo {
  std::string_view event;
  MethodInfo method;
};

template <class M, class... A>
EventInfo EventRow(const Event<A...>& event, std::string_view name, M method) {
  static_assert(Hears<M, std::tuple<A...>>::Check(), "the method does not take what this event carries");
  return {event.name, {name, method}};
}

struct ClassInfo {
  std::string_view name;
  const ClassInfo* base = nullptr;
  std::span<const FieldInfo> fields;
  std::span<const MethodInfo> methods;
  std::span<const EventInfo> events;
  Component* (*create)() = nullptr;  // none for records and abstract classes
  bool starts = false;               // overrides Start
  bool updates = false;              // overrides Update
  bool updates_late = false;         // overrides LateUpdate

  /// Searches the bases too.
  const FieldInfo* FindField(std::string_view field) const;
  const MethodInfo* FindMethod(std::string_view method) const;
  bool IsA(const ClassInfo& other) const;
};

/// Every described class by its name; none when there is no such class.
const ClassInfo* FindClass(std::string_view name);
std::vector<const ClassInfo*> AllClasses();

struct FieldRows {
  std::span<const FieldInfo> rows;
};
struct MethodRows {
  std::span<const MethodInfo> rows;
};
struct EventRows {
  std::span<const EventInfo> rows;
};

class ClassBuilder {
 public:
  explicit ClassBuilder(std::string_view name) { info_.name = name; }
  void Add(FieldRows part);
  void Add(MethodRows part) { info_.methods = part.rows; }
  void Add(EventRows part) { info_.events = part.rows; }
  ClassInfo info_;
};

void RegisterClassByName(std::string_view name, const ClassInfo& (*get)());
template <class C>
struct RegisterClass {
  explicit RegisterClass(std::string_view name) {
    RegisterClassByName(name.substr(name.rfind(':') + 1), &C::StaticClass);  // Inner, not Outer::Inner
  }
};

template <class C, class B, class... Parts>
ClassInfo DescribeClass(std::string_view name, bool starts, bool updates, bool updates_late, Parts... parts) {
  ClassBuilder builder(name);
  if constexpr (!std::is_void_v<B>) builder.info_.base = &B::StaticClass();
  (builder.Add(parts), ...);
  if constexpr (std::is_base_of_v<Tracked, C> && !std::is_abstract_v<C>)
    builder.info_.create = []() -> Component* { return new C; };
  builder.info_.starts = starts;
  builder.info_.updates = updates;
  builder.info_.updates_late = updates_late;
  return builder.info_;
}

}  // namespace engine

// The expansion of lists: every X expands what is inside it four times over, enough for some 340 names.
#define ENGINE_PARENS ()
#define ENGINE_X4(...) ENGINE_X3(ENGINE_X3(ENGINE_X3(ENGINE_X3(__VA_ARGS__))))
#define ENGINE_X3(...) ENGINE_X2(ENGINE_X2(ENGINE_X2(ENGINE_X2(__VA_ARGS__))))
#define ENGINE_X2(...) ENGINE_X1(ENGINE_X1(ENGINE_X1(ENGINE_X1(__VA_ARGS__))))
#define ENGINE_X1(...) ENGINE_X0(ENGINE_X0(ENGINE_X0(ENGINE_X0(__VA_ARGS__))))
#define ENGINE_X0(...) __VA_ARGS__
#define ENGINE_EACH(row, ...) __VA_OPT__(ENGINE_X4(ENGINE_EACH_STEP(row, __VA_ARGS__)))
#define ENGINE_EACH_STEP(row, name, ...) \
  row(name) __VA_OPT__(ENGINE_EACH_AGAIN ENGINE_PARENS(row, __VA_ARGS__))
#define ENGINE_EACH_AGAIN() ENGINE_EACH_STEP
#define ENGINE_PAIRS(row, ...) __VA_OPT__(ENGINE_X4(ENGINE_PAIRS_STEP(row, __VA_ARGS__)))
#define ENGINE_PAIRS_STEP(row, name, text, ...) \
  row(name, text) __VA_OPT__(ENGINE_PAIRS_AGAIN ENGINE_PARENS(row, __VA_ARGS__))
#define ENGINE_PAIRS_AGAIN() ENGINE_PAIRS_STEP

#define ENGINE_FIELD_ROW(name) \
  {#name, offsetof(Self, name), &::engine::kTypeInfo<decltype(Self::name)>, false},
#define ENGINE_OPTIONAL_ROW(name) \
  {#name, offsetof(Self, name), &::engine::kTypeInfo<decltype(Self::name)>, true},
#define ENGINE_METHOD_ROW(name) {#name, &Self::name},
#define ENGINE_EVENT_ROW(name, event) ::engine::EventRow(event, #name, &Self::name),

#define FIELDS(...)                                                                             \
  [] {                                                                                          \
    static constexpr ::engine::FieldInfo rows[] = {ENGINE_EACH(ENGINE_FIELD_ROW, __VA_ARGS__)}; \
    return ::engine::FieldRows{rows};                                                           \
  }()
#define OPTIONAL(...)                                                                              \
  [] {                                                                                             \
    static constexpr ::engine::FieldInfo rows[] = {ENGINE_EACH(ENGINE_OPTIONAL_ROW, __VA_ARGS__)}; \
    return ::engine::FieldRows{rows};                                                              \
  }()
#define METHODS(...)                                                                          \
  [] {                                                                                        \
    static const ::engine::MethodInfo rows[] = {ENGINE_EACH(ENGINE_METHOD_ROW, __VA_ARGS__)}; \
    return ::engine::MethodRows{rows};                                                        \
  }()
/// Pairs of a method and the `Event` of the bus that calls it.
#define EVENTS(...)                                                                          \
  [] {                                                                                       \
    static const ::engine::EventInfo rows[] = {ENGINE_PAIRS(ENGINE_EVENT_ROW, __VA_ARGS__)}; \
    return ::engine::EventRows{rows};                                                        \
  }()

/// In the class: what it has. Its source file makes the description, once for everybody: DESCRIBED(Class).
#define DESCRIBE(Class, Base, ...)                                                                   \
 public:                                                                                             \
  static const ::engine::ClassInfo& StaticClass();                                                   \
  const ::engine::ClassInfo& GetClass() const override {                                             \
    return StaticClass();                                                                            \
  }                                                                                                  \
                                                                                                     \
 private:                                                                                            \
  template <class Self>                                                                              \
  static ::engine::ClassInfo Describe_() {                                                           \
    return ::engine::DescribeClass<Self, Base>(                                                      \
        #Class, !std::is_same_v<decltype(&Self::Start), void (::engine::Component::*)()>,            \
        !std::is_same_v<decltype(&Self::Update), void (::engine::Component::*)()>,                   \
        !std::is_same_v<decltype(&Self::LateUpdate), void (::engine::Component::*)()> __VA_OPT__(, ) \
            __VA_ARGS__);                                                                            \
  }                                                                                                  \
  static const ::engine::RegisterClass<Class> described_;

#define DESCRIBE_RECORD(Class, ...)                                                                     \
 public:                                                                                                \
  static const ::engine::ClassInfo& StaticClass();                                                      \
  template <class Self>                                                                                 \
  static ::engine::ClassInfo Describe_() {                                                              \
    return ::engine::DescribeClass<Self, void>(#Class, false, false, false __VA_OPT__(, ) __VA_ARGS__); \
  }                                                                                                     \
  static const ::engine::RegisterClass<Class> described_;

/// At the top of the source file; for a class in a class DESCRIBED(Outer::Inner). Where it is forgotten, the
/// linker misses Class::StaticClass().
#define DESCRIBED(Class)                                        \
  const ::engine::ClassInfo& Class::StaticClass() {             \
    static const ::engine::ClassInfo info = Describe_<Class>(); \
    return info;                                                \
  }                                                             \
  const ::engine::RegisterClass<Class> Class::described_{#Class};
