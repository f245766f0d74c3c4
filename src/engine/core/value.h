#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "engine/core/ref.h"

namespace engine {

class Object;
class Component;

template <class T>
inline constexpr bool kIsRef = false;
template <class T>
inline constexpr bool kIsRef<Ref<T>> = true;

class Value;
using Args = std::span<const Value>;
/// A callable of run-time values, as scripts hand over. In a Value it reads as any std::function<void(...)>.
using Callback = std::function<void(Args)>;

template <class T>
struct ActionOf {
  static constexpr bool kIs = false;
};
template <class... A>
struct ActionOf<std::function<void(A...)>> {
  static constexpr bool kIs = true;
  static std::function<void(A...)> From(const Callback& callback);
};

/// Of a class that is only declared nobody can tell whether it is a component.
template <class T>
constexpr bool KnowsItsClass() {
  using Class = std::remove_pointer_t<T>;
  if constexpr (std::is_pointer_v<T> && std::is_class_v<Class>) return sizeof(Class) > 0;
  return true;
}

/// One value of a kind known only at run time: what templates, animation marks, bus events and scripts
/// hand to a method. Numbers, texts and objects convert into each other where that makes sense;
/// whatever does not fit reads as the empty value of the type asked for.
class Value {
 public:
  using Storage =
      std::variant<std::monostate, bool, int64_t, double, std::string, Ref<Object>, Ref<Component>, std::any>;

  Value() = default;
  Value(std::nullptr_t) {}
  Value(const char* text) : data_(std::string(text)) {}
  Value(std::string_view text) : data_(std::string(text)) {}
  template <class T>
    requires(!std::same_as<std::remove_cvref_t<T>, Value>)
  Value(T&& value) {
    using U = std::remove_cvref_t<T>;
    static_assert(KnowsItsClass<U>());
    if constexpr (std::is_same_v<U, bool>) {
      data_ = value;
    } else if constexpr (std::is_integral_v<U> || std::is_enum_v<U>) {
      data_ = static_cast<int64_t>(value);
    } else if constexpr (std::is_floating_point_v<U>) {
      data_ = static_cast<double>(value);
    } else if constexpr (std::is_same_v<U, std::string>) {
      data_ = std::forward<T>(value);
    } else if constexpr (kIsRef<U>) {
      SetTarget(value.Get());
    } else if constexpr (std::is_pointer_v<U> && std::is_convertible_v<U, const Tracked*>) {
      SetTarget(value);
    } else {
      data_ = std::any(std::forward<T>(value));
    }
  }

  bool IsNull() const { return data_.index() == 0; }
  const Storage& Data() const { return data_; }

  /// The value as a `T`: numbers (cut toward zero), texts, `Ref`s and pointers to objects and components,
  /// or exactly the type that was put in.
  template <class T>
  T To() const {
    using U = std::remove_cvref_t<T>;
    static_assert(KnowsItsClass<U>());
    if constexpr (std::is_same_v<U, Value>) {
      return *this;
    } else if constexpr (std::is_same_v<U, bool>) {
      return ToBool();
    } else if constexpr (std::is_integral_v<U>) {
      return static_cast<U>(ToInt());
    } else if constexpr (std::is_enum_v<U>) {
      return static_cast<U>(ToInt());
    } else if constexpr (std::is_floating_point_v<U>) {
      return static_cast<U>(ToDouble());
    } else if constexpr (std::is_same_v<U, std::string>) {
      return ToText();
    } else if constexpr (kIsRef<U>) {
      return U(Target<std::remove_reference_t<decltype(*std::declval<U>())>>());
    } else if constexpr (std::is_pointer_v<U> && std::is_convertible_v<U, const Tracked*>) {
      return Target<std::remove_pointer_t<U>>();
    } else {
      const auto* held = std::get_if<std::any>(&data_);
      const U* exact = held ? std::any_cast<U>(held) : nullptr;
      if constexpr (ActionOf<U>::kIs) {
        const Callback* callback = held && !exact ? std::any_cast<Callback>(held) : nullptr;
        if (callback) return ActionOf<U>::From(*callback);
      }
      return exact ? *exact : U{};
    }
  }

  bool ToBool() const;
  int64_t ToInt() const;
  double ToDouble() const;
  std::string ToText() const;

 private:
  void SetTarget(const Tracked* target);
  void SetTarget(const Object* target);
  void SetTarget(const Component* target);
  Object* ToObject() const;
  Component* ToComponent() const;
  template <class T>
  T* Target() const {
    using U = std::remove_const_t<T>;
    if constexpr (std::is_same_v<U, Object>) {
      return ToObject();
    } else if constexpr (std::is_same_v<U, Component>) {
      return ToComponent();
    } else {
      return dynamic_cast<T*>(ToComponent());
    }
  }

  Storage data_;
};

template <class... A>
std::function<void(A...)> ActionOf<std::function<void(A...)>>::From(const Callback& callback) {
  return [callback](A... values) {
    const std::vector<Value> payload{Value(values)...};
    callback(payload);
  };
}

}  // namespace engine
