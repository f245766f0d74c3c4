#include "foundation/after_event.h"

#include <unordered_map>
#include <vector>

#include "engine/core/signal.h"

namespace Game {
namespace {

// Entered while the program's static objects are made, and never changed then.
std::unordered_map<std::string_view, std::vector<std::function<void()>>>& Calls() {
  static std::unordered_map<std::string_view, std::vector<std::function<void()>>> calls;
  return calls;
}

}  // namespace

void AfterEvent::Enter(std::string_view event, std::function<void()> call) {
  Calls()[event].push_back(std::move(call));
}

void AfterEvent::Run(std::string_view event) {
  const auto found = Calls().find(event);
  if (found == Calls().end()) return;
  for (const std::function<void()>& call : found->second) engine::Guard(event, call);
}

}  // namespace Game
