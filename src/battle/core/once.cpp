#include "battle/core/once.h"

#include <exception>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace PVP {

namespace {
int g_battle = 0;
}

struct Once::Run {
  engine::Owner owner;
  std::function<void()> call;
  int battle = g_battle;
  bool in_world = engine::World::Exists();  // and ends with it: who quits in a battle drops its pictures last

  bool Waits() const {
    return call && battle == g_battle && !owner.Died() && (!in_world || engine::World::Exists());
  }
  void operator()() {
    if (!Waits()) return;
    // Taken out first: what it calls may come back here.
    std::exchange(call, nullptr)();
  }
  ~Run() {
    try {
      (*this)();
    } catch (const std::exception& error) {
      engine::LogError("Going on after a dropped picture failed: {}", error.what());
    }
  }
};

Once::Once(engine::Owner owner, std::function<void()> call) {
  if (call) run_ = std::make_shared<Run>(std::move(owner), std::move(call));
}

void Once::operator()() const {
  // Held: what runs may drop the last copy.
  if (const std::shared_ptr<Run> run = run_) (*run)();
}

Once::operator bool() const {
  return run_ && run_->Waits();
}

void Once::NextBattle() {
  ++g_battle;
}

}  // namespace PVP
