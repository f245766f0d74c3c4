/*
 * Asks the kernel, through /proc/self/task, whether the other threads of the process are asleep.
 * OthersRest looks once and stops at the first busy thread, WaitForOthers repeats that for up to a
 * second, and LetOthersWork makes it a system of the Draw phase. The open files are kept in static
 * variables without a lock, so only one thread at a time may ask.
 */
#include "tests/others_rest.h"

#include <dirent.h>
#include <fcntl.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <cstdlib>
#include <map>
#include <string>
#include <string_view>
#include <thread>

#include "engine/core/world.h"

namespace {

/// What the kernel says of a thread. It is asked many thousand times, so its file stays open.
class Thread {
 public:
  explicit Thread(int id)
      : file_(open(("/proc/self/task/" + std::to_string(id) + "/stat").c_str(), O_RDONLY | O_CLOEXEC)) {}
  ~Thread() { close(file_); }
  Thread(const Thread&) = delete;
  Thread& operator=(const Thread&) = delete;

  enum class State { Rests, Works, Gone };
  State Now() const {
    std::array<char, 64> start{};  // "4711 (name) S ..."
    // Reading from offset 0 makes the kernel write the line anew, so one open file gives the
    // present state each time. Once the thread has ended, nothing can be read.
    const ssize_t size = pread(file_, start.data(), start.size(), 0);
    if (size <= 0) return State::Gone;
    const std::string_view line(start.data(), static_cast<size_t>(size));
    // Searched from the end, as a thread's name may itself contain a bracket.
    const size_t name_end = line.rfind(')');
    return line.substr(name_end, 3) == ") S" ? State::Rests : State::Works;
  }

 private:
  const int file_;
};

}  // namespace

bool OthersRest() {
  static std::map<int, Thread> threads;
  static DIR* const list = opendir("/proc/self/task");
  // Without this the second call would find the listing already at its end.
  rewinddir(list);
  while (const dirent* entry = readdir(list)) {
    const int id = std::atoi(entry->d_name);
    // "." and ".." become 0, and the calling thread is awake by nature.
    if (!id || id == gettid()) continue;
    const auto thread = threads.try_emplace(id, id).first;
    switch (thread->second.Now()) {
      case Thread::State::Rests:
        break;
      case Thread::State::Gone:
        // Closes the file too, so a later thread that gets the same number is opened afresh.
        threads.erase(thread);
        break;
      case Thread::State::Works:
        std::this_thread::yield();
        return false;
    }
  }
  return true;
}

void WaitForOthers() {
  const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(1);
  while (!OthersRest() && std::chrono::steady_clock::now() < limit) continue;
}

void LetOthersWork(engine::World& world) {
  world.AddSystem(engine::Phase::Draw, engine::Owner(), WaitForOthers);
}
