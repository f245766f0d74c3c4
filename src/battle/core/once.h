#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <type_traits>

#include "engine/core/ref.h"

namespace PVP {

/// What goes on once a picture has finished. A battle is a chain of these: one that never comes freezes it,
/// one that comes twice, or in a later battle, spoils the model. So this one runs exactly once: when it is
/// called, or at the latest when the last copy of it is dropped, whatever became of the picture. Once its
/// battle is over it does nothing any more.
///
///   void PlayAddCardAnim(const CardPtr& card, TeamType side, Once done) {
///     if (!card->CardView) return;                      // dropped: the battle goes on at once
///     tween.OnComplete(done);                           // a tween that is stopped drops it too
///   }
///
/// Copies share the one run. Main thread only.
class Once {
 public:
  Once() = default;  // nothing to run
  Once(std::nullptr_t) {}
  template <std::invocable Call>
    requires(!std::same_as<std::remove_cvref_t<Call>, Once>)
  Once(Call&& call) : Once(engine::Owner(), std::function<void()>(std::forward<Call>(call))) {}
  /// Silent once the owner is gone: for what only concerns its own picture, never for what the battle waits
  /// for.
  Once(engine::Owner owner, std::function<void()> call);

  void operator()() const;
  /// True until it has run.
  explicit operator bool() const;

  /// From here on everything made before is silent. The model calls it when a battle begins and when it is
  /// left.
  static void NextBattle();

 private:
  struct Run;
  std::shared_ptr<Run> run_;
};

}  // namespace PVP
