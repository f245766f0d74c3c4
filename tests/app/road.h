#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <memory>
#include <string>

#include "app/client.h"
#include "app/visitor.h"
#include "config/cfg_mgr.h"
#include "engine/core/log.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/singleton.h"
#include "sandbox/sandbox.h"
#include "tests/others_rest.h"
#include "tests/ui/stage.h"

namespace Game {

/// The whole client without graphics, and the stand-in servers, over real sockets.
class Road : public testing::Test {
 protected:
  explicit Road(const sandbox::Sandbox::Options& options = {.data = GameStage::Data()})
      : servers(options), servers_stand_(options.clock_stands_at != 0) {
    std::filesystem::remove_all(storage_);
    AppInfo::loginPort = servers.centre.http.Port();
  }
  ~Road() override {
    engine::SetLogLevel(engine::LogLevel::Off);  // the start has changed it
    AppInfo::loginPort = usual_port_;
    engine::SetResolution({0, 0});
    GameStage::ForgetAccount();
    Singleton<CfgMgr>::Ref().Clear();
  }

  /// In a window of this size; 0: as suits the display.
  void Start(const std::string& language = "", int width = 0, int height = 0) {
    client = Client::Open({.data = GameStage::Data(),
                           .storage = storage_,
                           .language = language,
                           .window = {.width = width, .height = height, .face = face}});
    visitor = std::make_unique<Visitor>(*client);
    LetOthersWork(client->world);
    even_ = Lead();
    client->world.AddSystem(engine::Phase::Input, engine::Owner(), [this] { KeepUp(); });
  }

  /// The game's clocks run faster than the real one; that of its servers keeps up with them.
  void KeepUp() {
    const int skipped = static_cast<int>(Lead() - even_);
    if (skipped > 0) servers.loop.Do([&] { servers.clock.Advance(skipped); });
    even_ += skipped;
  }

  /// What the log has complained about so far, one to a line.
  std::string Complaints() const {
    std::string all;
    for (const engine::LogRecorder::Line& line : log_.Lines())
      if (line.Warns()) all += line.text + "\n";
    return all;
  }

  sandbox::Sandbox servers;
  std::unique_ptr<Client> client;
  std::unique_ptr<Visitor> visitor;
  engine::Window::Face face = engine::Window::Face::None;

 private:
  /// Of the game before the clock that its servers have of themselves, in seconds.
  double Lead() const {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return client->world.Time.real_now - (servers_stand_ ? 0 : std::chrono::duration<double>(now).count());
  }

  const bool servers_stand_;
  double even_ = 0;  // the lead that the servers have made up for
  engine::LogRecorder log_;
  const std::filesystem::path storage_ = std::filesystem::path(testing::TempDir()) / "road";
  const int usual_port_ = AppInfo::loginPort;
};

}  // namespace Game
