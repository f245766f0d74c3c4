#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/world.h"
#include "engine/window/window.h"

namespace Game {

/// The whole game: its window, its world, and the start-up that begins with the first frame.
class Client {
 public:
  struct Settings {
    std::filesystem::path data;     // the packed assets; empty: where the device keeps them
    std::filesystem::path storage;  // settings and downloads; empty: where the device keeps them
    std::string language;           // "English"; empty: as chosen before
    std::string account;            // stands in the login's field; empty: the last one
    engine::Window::Settings window;
  };
  /// None when the device gives us no window.
  static std::unique_ptr<Client> Open(const Settings& settings);
  ~Client();

  /// One frame, so many seconds after the last; false once the player leaves.
  bool Frame(float passed);
  /// Frames until the player leaves.
  void Run();

  engine::World world;

 private:
  Client() = default;
  std::unique_ptr<engine::Window> window_;
};

}  // namespace Game
