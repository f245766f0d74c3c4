#pragma once

#include <functional>
#include <type_traits>
#include <utility>

#include "engine/core/ref.h"

namespace Protocol {
class AddField;
}

namespace Game {

/// What runs once, after the reply to a request has been handled: a function that takes the reply's header
/// or nothing. Give screens as owner, `{this, [this] { ... }}`: a reply that comes after the screen has gone
/// is silent.
class ReplyAction {
 public:
  ReplyAction() = default;
  ReplyAction(std::nullptr_t) {}
  template <class F>
    requires(std::is_invocable_v<F&, const Protocol::AddField&> || std::is_invocable_v<F&>)
  ReplyAction(F call) : ReplyAction(engine::Owner(), std::move(call)) {}
  template <class F>
    requires(std::is_invocable_v<F&, const Protocol::AddField&> || std::is_invocable_v<F&>)
  ReplyAction(engine::Owner owner, F call) : owner_(std::move(owner)) {
    if constexpr (std::is_constructible_v<bool, F>) {
      if (!static_cast<bool>(call)) return;
    }
    if constexpr (std::is_invocable_v<F&, const Protocol::AddField&>)
      call_ = std::move(call);
    else
      call_ = [call = std::move(call)](const Protocol::AddField&) mutable { call(); };
  }

  explicit operator bool() const { return static_cast<bool>(call_); }
  void operator()(const Protocol::AddField& head) const {
    if (call_ && !owner_.Died()) call_(head);
  }

 private:
  engine::Owner owner_;
  std::function<void(const Protocol::AddField&)> call_;
};

}  // namespace Game
