#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>

#include "app/client.h"
#include "app/shot.h"
#include "app/tour.h"
#include "engine/services/crash_report.h"
#include "engine/services/device.h"
#include "foundation/app_info.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

constexpr const char* kHelp = R"(Wendmark, a card battle game. ./play starts it together with its servers.

  wendmark --data FOLDER [...]     plays in a window; FOLDER is what build/release/pack has written
    --tour FOLDER                  walks through the game unseen, a picture of every station
    --shot KEY out.png             draws one layer or template; gallery shows every widget
    --frames 0,80,160              with it: out-0000.png, out-0080.png ... after so many milliseconds
    --try KEY                      opens it in a window

    --size 1280x960                of the window or picture
    --language English             or Chinese
    --account NAME                 stands in the login; with --shot and --try he signs in
    --storage FOLDER               keeps settings and downloads there
    --loginUrl=HOST --loginPort=N  where the user centre is. So are all settings of src/foundation/app_info.h set
)";

/// Pictures come and go by the megabyte. Memory that the program keeps is there at once; fresh memory from
/// the system costs a new screen its first frames.
void KeepFreedMemory() {
#ifdef __GLIBC__
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
#endif
}

std::vector<int> ReadNumbers(const char* text) {
  std::vector<int> numbers;
  for (char* end = nullptr; *text; text = *end ? end + 1 : end)
    numbers.push_back(std::strtol(text, &end, 10));
  return numbers;
}

}  // namespace

int main(int argc, char** argv) {
  for (int i = 1; i < argc; ++i)
    if (argv[i] == std::string_view("--help") || argv[i] == std::string_view("-h"))
      return std::fputs(kHelp, stdout) < 0;
  KeepFreedMemory();
  Game::AppInfo::ReadCommandLine(argc, argv);
  Game::Client::Settings settings;
  std::filesystem::path tour;
  std::string shot, picture, trial;
  Game::ShotSettings sample;
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    const bool takes_one = name == "--data" || name == "--storage" || name == "--tour" || name == "--try" ||
                           name == "--size" || name == "--frames" || name == "--language" ||
                           name == "--account";
    const int values = name == "--shot" ? 2 : takes_one;
    if (values == 0 && name.starts_with("--") && name.find('=') != name.npos) continue;
    if (values == 0 || i + values >= argc) {
      std::fprintf(stderr, "wendmark: cannot make sense of %s; --help names all options\n", argv[i]);
      return 2;
    }
    const char* value = argv[++i];
    if (name == "--data") settings.data = value;
    if (name == "--storage") settings.storage = value;
    if (name == "--tour") tour = value;
    if (name == "--try") trial = value;
    if (name == "--size" && std::sscanf(value, "%dx%d", &sample.width, &sample.height) == 2) {
      settings.window.width = sample.width;
      settings.window.height = sample.height;
    }
    if (name == "--language") sample.language = settings.language = value;
    if (name == "--account") sample.account = settings.account = value;
    if (name == "--frames") sample.frames = ReadNumbers(value);
    if (name == "--shot") shot = value, picture = argv[++i];
  }

  sample.data = settings.data;
  Game::AppInfo::Rehearsal = !shot.empty() || !trial.empty();
  if (!shot.empty()) return Game::Shot(shot, picture, sample) ? 0 : 1;
  if (!trial.empty()) return Game::Try(trial, sample) ? 0 : 1;
  if (!tour.empty()) settings.window.face = engine::Window::Face::Offscreen;
  const auto client = Game::Client::Open(settings);
  if (!client) return 1;
  engine::LeaveCrashReport(
      engine::Device::PersistentFolder() / "crash.txt",
      "Wendmark " + Game::AppInfo::BundleVersion + " (" + Game::AppInfo::SvnVersion + ")");
  if (!tour.empty()) return Game::Tour(*client, tour) ? 0 : 1;
  client->Run();
}
