#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/describe.h"
#include "engine/core/value.h"

namespace engine {

/// What templates can bind: `on-click="OnClickDelete(3)"` enters a method of the nearest component that
/// has it, on the widget itself or above it, with constants as its first arguments and the signal's own
/// behind them.
class SignalBase {
 public:
  struct Bound {
    Ref<Component> target;
    const MethodInfo* method;
    std::vector<Value> constants;
  };
  void Bind(Bound bound) { bound_.push_back(std::move(bound)); }
  const std::vector<Bound>& BoundMethods() const { return bound_; }

 protected:
  void CallBound(Args args) const;
  std::vector<Bound> bound_;
};

/// An event of a widget. Listeners are silent once their owner is gone; each is guarded against exceptions.
template <class... A>
class Signal : public SignalBase {
 public:
  void Add(Owner owner, std::function<void(A...)> listener) {
    listeners_.push_back({std::move(owner), std::move(listener)});
  }
  /// In place of all listeners added by code so far: for rows of lists, which are filled again and again.
  void Set(Owner owner, std::function<void(A...)> listener) {
    Clear();
    Add(std::move(owner), std::move(listener));
  }
  /// Removes the listeners added by code; what the template bound stays.
  void Clear() { listeners_.clear(); }
  bool Empty() const { return listeners_.empty() && bound_.empty(); }
  void operator()(A... args) const;

 private:
  struct Listener {
    Owner owner;
    std::function<void(A...)> call;
  };
  std::vector<Listener> listeners_;
};

/// Runs `call`; an exception becomes a log line that names `what`. False when there was one.
bool Guard(std::string_view what, const std::function<void()>& call);

template <class... A>
void Signal<A...>::operator()(A... args) const {
  if (!bound_.empty()) {
    const std::vector<Value> values{Value(args)...};
    CallBound(values);
  }
  const std::vector<Listener> now = listeners_;  // a listener may add, clear, or destroy the widget
  for (const Listener& listener : now)
    if (!listener.owner.Died()) Guard("signal listener", [&] { listener.call(args...); });
}

}  // namespace engine
