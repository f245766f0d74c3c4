#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace engine {

class Object;

/// The shared note that tells whether an object still lives. Main thread only.
struct Life {
  uint32_t holders = 0;
  bool alive = true;
};

/// Base of everything that a `Ref` can point at.
class Tracked {
 public:
  Tracked() = default;
  Tracked(const Tracked&) {}
  Tracked& operator=(const Tracked&) { return *this; }

  /// Made when first asked for, so that objects nobody refers to pay nothing.
  Life* GetLife() const {
    if (!life_) {
      life_ = new Life;
      life_->holders = 1;
    }
    return life_;
  }

 protected:
  ~Tracked() { EndLife(); }
  /// From here on every `Ref` to this object reads as empty.
  void EndLife() {
    if (!life_) return;
    life_->alive = false;
    if (--life_->holders == 0) delete life_;
    life_ = nullptr;
  }

 private:
  friend class Object;
  mutable Life* life_ = nullptr;
};

/// Throws: "An empty Ref<Text> was used". Whoever called the code logs it and goes on.
[[noreturn]] void UsedEmpty(const std::type_info& type);

/// Points at an object or component and reads as empty once that is destroyed.
/// The only way to remember a scene object: never keep a raw pointer in a field, capture or payload.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target), life_(target ? target->GetLife() : nullptr) { Hold(); }
  Ref(T& target) : Ref(&target) {}
  Ref(const Ref& other) : target_(other.target_), life_(other.life_) { Hold(); }
  Ref(Ref&& other) noexcept
      : target_(std::exchange(other.target_, nullptr)), life_(std::exchange(other.life_, nullptr)) {}
  template <class U>
    requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
  Ref(const Ref<U>& other) : target_(other.Get()), life_(other.life_) {
    Hold();
  }
  ~Ref() { Drop(); }

  Ref& operator=(Ref other) noexcept {
    std::swap(target_, other.target_);
    std::swap(life_, other.life_);
    return *this;
  }

  T* Get() const { return life_ && life_->alive ? target_ : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    T* target = Get();
    if (!target) [[unlikely]]
      UsedEmpty(typeid(T));
    return *target;
  }
  explicit operator bool() const { return Get() != nullptr; }
  bool operator==(const Ref& other) const { return Get() == other.Get(); }
  bool operator==(const T* other) const { return Get() == other; }
  bool operator==(std::nullptr_t) const { return Get() == nullptr; }

  /// True when it was set and its target has died since.
  bool Died() const { return life_ && !life_->alive; }

 private:
  template <class U>
  friend class Ref;

  void Hold() {
    if (life_) ++life_->holders;
  }
  void Drop() {
    if (life_ && --life_->holders == 0) delete life_;
  }

  T* target_ = nullptr;
  Life* life_ = nullptr;
};

/// What a callback serves: it falls silent when this one is gone. An owner that was never set never dies.
using Owner = Ref<const Tracked>;

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  size_t operator()(const engine::Ref<T>& ref) const { return std::hash<const void*>()(ref.Get()); }
};
