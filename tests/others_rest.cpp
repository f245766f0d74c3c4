#include "tests/others_rest.h"

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <string>
#include <thread>

#include "engine/core/world.h"

bool OthersRest() {
  std::error_code gone;  // threads may end meanwhile
  for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task", gone)) {
    if (thread.path().filename() == std::to_string(gettid())) continue;
    std::string line;  // "4711 (name) S ..."
    std::getline(std::ifstream(thread.path() / "stat"), line);
    const size_t name_end = line.rfind(')');
    if (name_end == line.npos || line.compare(name_end, 3, ") S") == 0) continue;
    std::this_thread::yield();
    return false;
  }
  return true;
}

void LetOthersWork(engine::World& world) {
  world.AddSystem(engine::Phase::Draw, engine::Owner(), [] {
    const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(1);
    while (!OthersRest() && std::chrono::steady_clock::now() < limit) continue;
  });
}
