#include "app/client.h"

#include <algorithm>

#include "app/main_scene.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "ui/stack/scenes.h"

namespace Game {

std::unique_ptr<Client> Client::Open(const Settings& settings) {
  if (!settings.data.empty()) engine::Device::SetBuiltInFolder(settings.data);
  if (!settings.storage.empty()) engine::Device::SetPersistentFolder(settings.storage);
  engine::Settings::Open(engine::Device::PersistentFolder() / "settings.json");
  if (!settings.language.empty()) engine::Settings::SetText("Language", settings.language);
  if (!settings.account.empty()) engine::Settings::SetText("UserName", settings.account);
  std::unique_ptr<Client> client(new Client);
  client->window_ = engine::Window::Open(settings.window);
  if (!client->window_) return nullptr;
  client->window_->Show(client->world);
  UseSceneTemplates();
  MainScene::Open();
  engine::Pace().draws = false;  // the first frame only begins to load: nothing can be seen yet
  client->world.Step(0);
  engine::Pace().draws = true;
  return client;
}

Client::~Client() {
  world.NotifyQuit();
  engine::Settings::Save();
}

bool Client::Frame(float passed) {
  if (!window_->Pump()) return false;
  // A frame that hung, for a breakpoint or a sleeping device, must not throw the game forward. The clocks
  // that follow the server have gone on all the same.
  const float seconds = std::min(passed, 0.25f);
  world.Time.real_now += passed - seconds;
  world.Step(seconds);
  window_->Present();
  return true;
}

void Client::Run() {
  double last = engine::Device::SecondsAwakeOrAsleep();
  float passed = 0;
  while (Frame(passed)) {
    const double now = engine::Device::SecondsAwakeOrAsleep();
    passed = static_cast<float>(now - last);
    last = now;
  }
}

}  // namespace Game
