#include <cstdio>
#include <filesystem>
#include <string>
#include <string_view>

#include "app/client.h"
#include "app/shot.h"
#include "app/tour.h"
#include "foundation/app_info.h"

// The game as a program:
//   wendmark [--data folder] [--storage folder] [--name=value ...]
//   wendmark --tour folder        walks through the game offscreen, a picture of every station
//   wendmark --shot KEY out.png   draws one layer or template
//   wendmark --try KEY            opens it in a window

int main(int argc, char** argv) {
  Game::AppInfo::ReadCommandLine(argc, argv);
  Game::Client::Settings settings;
  std::filesystem::path tour;
  std::string shot, picture, trial;
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    const bool takes_one = name == "--data" || name == "--storage" || name == "--tour" || name == "--try";
    const int values = name == "--shot" ? 2 : takes_one;
    if (values == 0 && name.starts_with("--") && name.find('=') != name.npos) continue;
    if (values == 0 || i + values >= argc) {
      std::fprintf(stderr, "wendmark: cannot make sense of %s\n", argv[i]);
      return 2;
    }
    const char* value = argv[++i];
    if (name == "--data") settings.data = value;
    if (name == "--storage") settings.storage = value;
    if (name == "--tour") tour = value;
    if (name == "--try") trial = value;
    if (name == "--shot") shot = value, picture = argv[++i];
  }

  if (!shot.empty()) return Game::Shot(shot, picture, {.data = settings.data}) ? 0 : 1;
  if (!trial.empty()) return Game::Try(trial, {.data = settings.data}) ? 0 : 1;
  if (!tour.empty()) settings.window.face = engine::Window::Face::Offscreen;
  const auto client = Game::Client::Open(settings);
  if (!client) return 1;
  if (!tour.empty()) return Game::Tour(*client, tour) ? 0 : 1;
  client->Run();
}
