/*
 * Calls a signal's bound methods one by one, each behind a guard that logs an exception, so the
 * rest still run.
 */
#include "engine/core/signal.h"

#include "engine/core/component.h"
#include "engine/core/log.h"

namespace engine {

bool Guard(std::string_view what, const std::function<void()>& call) {
  try {
    call();
    return true;
  } catch (const std::exception& error) {
    LogError("{}: {}", what, error.what());
  } catch (...) {
    LogError("{}: unknown exception", what);
  }
  return false;
}

void SignalBase::CallBound(Args args) const {
  // A copy, since a called method may bind more or destroy the signal's widget.
  const std::vector<Bound> now = bound_;
  for (const Bound& bound : now) {
    if (!bound.target) continue;
    // Constants {3} and a signal argument true arrive as (3, true).
    std::vector<Value> values = bound.constants;
    values.insert(values.end(), args.begin(), args.end());
    Component* target = bound.target.Get();
    Guard(bound.method->name, [&] { (*bound.method)(target, values); });
  }
}

}  // namespace engine
