#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "engine/core/value.h"
#include "foundation/extra.h"

namespace Game {

/// What a screen runs when it is answered or closed.
using Action = std::function<void()>;

/// A callback that serves somebody: it falls silent when its owner is gone, and a question that waits for it
/// closes then.
///
///   UITools::ShowConfirm(text, Owned(this, [this] { LeaveTeam(); }));
struct OwnedAction {
  engine::Owner owner;
  Action call;
  void operator()() const {
    if (!owner.Died()) call();
  }
};
inline Action Owned(engine::Owner owner, Action call) {
  return call ? Action(OwnedAction{std::move(owner), std::move(call)}) : Action();
}

/// String-keyed bag of values: carries arguments into a layer and saved state back into it.
///
///   Bundle().Put(DialogExtra::kMsg, text).Put(BuyLayer::kItemNum, 3)
///   intent->Extras().Get(kItemNum)
///
/// The reads and writes that name their key and type themselves are for scripts; they do not convert. A
/// lambda is stored as the `std::function` of its own signature, so `GetObject<Action>` finds one that takes
/// nothing.
class Bundle {
 public:
  using Values = std::map<std::string, engine::Value, std::less<>>;
  using Arrays = std::map<std::string, std::vector<engine::Value>, std::less<>>;

  template <class T>
  Bundle& Put(Extra<T> extra, std::type_identity_t<T> value) {
    return Put(extra.key, engine::Value(std::move(value)));
  }
  /// Empty, or 0, when nobody has put it.
  template <class T>
  T Get(Extra<T> extra) const {
    return GetObject<T>(extra.key);
  }
  template <class T>
  bool Has(Extra<T> extra) const {
    return Has(extra.key);
  }

  Bundle& PutInt(std::string_view key, int value) { return Put(key, value); }
  Bundle& PutFloat(std::string_view key, float value) { return Put(key, value); }
  Bundle& PutBool(std::string_view key, bool value) { return Put(key, value); }
  Bundle& PutString(std::string_view key, std::string value) { return Put(key, std::move(value)); }
  template <class T>
  Bundle& PutObject(std::string_view key, T value) {
    if constexpr (!std::is_same_v<T, engine::Value> && std::is_class_v<T> &&
                  requires { std::function(std::declval<T>()); })
      return Put(key, std::any(std::function(std::move(value))));
    else
      return Put(key, engine::Value(std::move(value)));
  }
  Bundle& PutObjects(std::string_view key, std::vector<engine::Value> values);

  int GetInt(std::string_view key) const { return GetObject(key).To<int>(); }
  float GetFloat(std::string_view key) const { return GetObject(key).To<float>(); }
  bool GetBool(std::string_view key) const { return GetObject(key).To<bool>(); }
  std::string GetString(std::string_view key) const { return GetObject(key).To<std::string>(); }
  /// Empty when the key is missing.
  const engine::Value& GetObject(std::string_view key) const;
  template <class T>
  T GetObject(std::string_view key) const {
    const engine::Value& value = GetObject(key);
    if (const auto* held = std::get_if<std::any>(&value.Data()); held && held->type() != typeid(T))
      engine::LogError("Bundle: \"{}\" holds another type than the one asked for", key);
    return value.To<T>();
  }
  /// None when the key is missing.
  const std::vector<engine::Value>* GetObjects(std::string_view key) const;

  /// Whether somebody whom one of its callbacks serves is gone.
  bool Orphaned() const;
  bool Has(std::string_view key) const { return values_.contains(key) || arrays_.contains(key); }
  bool HaveData() const { return !values_.empty() || !arrays_.empty(); }
  /// Hands out both maps.
  bool KeyPairs(Values& values, Arrays& arrays) const;
  /// Takes over every entry of `source`, replacing those of equal keys.
  void Copy(const Bundle* source);

 private:
  Bundle& Put(std::string_view key, engine::Value value);

  Values values_;
  Arrays arrays_;
};
using BundlePtr = std::shared_ptr<Bundle>;

}  // namespace Game
