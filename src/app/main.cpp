/*
 * Turns the command line into one of five runs: a check of templates, a picture, a trial window, a
 * tour or the game itself. The arguments are read in pairs, and Take files each value in a Wishes,
 * where an empty string or path means that this run was not asked for. Window size, data, language
 * and account go to the client and to the sample alike, so they hold whichever run follows. The
 * exit status is 0 for success, 1 for a run that failed and 2 for arguments that make no sense.
 */
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "app/client.h"
#include "app/shot.h"
#include "app/template_check.h"
#include "app/tour.h"
#include "config/split.h"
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

  wendmark --check FOLDER          tells which templates of this data do not fit the classes that they name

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
  // Blocks below 32 MiB come from the heap instead of a mapping of their own, which would go back
  // to the system as soon as it is freed.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  // Free memory at the top of the heap goes back only once it exceeds 128 MiB.
  mallopt(M_TRIM_THRESHOLD, 128 << 20);
#endif
}

/// What the command line asks for, beside the settings of AppInfo.
struct Wishes {
  Game::Client::Settings settings;
  Game::ShotSettings sample;
  std::filesystem::path tour;
  std::filesystem::path check;  // data whose templates to check
  std::string shot, picture;
  std::string trial;  // what to open in a window
};

// The %c catches whatever follows the height: "1280x960" fills two fields and passes, "1280x960p"
// fills three and "1280" only one, so both fail.
bool ReadSize(const std::string& text, int& width, int& height) {
  char beyond;
  return std::sscanf(text.c_str(), "%dx%d%c", &width, &height, &beyond) == 2 && width > 0 && height > 0;
}

// Adds to what is there, so a second --frames extends the list. One part that is no number fails
// the whole value.
bool ReadNumbers(const std::string& text, std::vector<int>& numbers) {
  for (const std::string_view number : Game::Split(text, ',')) {
    const auto read = Game::ParseInt(number);
    if (!read) return false;
    numbers.push_back(*read);
  }
  return !numbers.empty();
}

/// False when there is no such option, or none with this value.
bool Take(std::string_view name, const std::string& value, Wishes& wishes) {
  if (name == "--size") {
    if (!ReadSize(value, wishes.sample.width, wishes.sample.height)) return false;
    wishes.settings.window.width = wishes.sample.width;
    wishes.settings.window.height = wishes.sample.height;
  } else if (name == "--frames") {
    return ReadNumbers(value, wishes.sample.frames);
  } else if (name == "--data") {
    wishes.sample.data = wishes.settings.data = value;
  } else if (name == "--storage") {
    wishes.settings.storage = value;
  } else if (name == "--check") {
    wishes.check = value;
  } else if (name == "--tour") {
    wishes.tour = value;
  } else if (name == "--shot") {
    wishes.shot = value;
  } else if (name == "--try") {
    wishes.trial = value;
  } else if (name == "--language") {
    wishes.sample.language = wishes.settings.language = value;
  } else if (name == "--account") {
    wishes.sample.account = wishes.settings.account = value;
  } else {
    return false;
  }
  return true;
}

int Check(const std::filesystem::path& data) {
  const std::vector<std::string> faults = Game::FaultsInTemplates(data);
  for (const std::string& line : faults) std::fprintf(stderr, "%s\n", line.c_str());
  if (!faults.empty()) std::fprintf(stderr, "%zu faults in the templates.\n", faults.size());
  return faults.empty() ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
  // Help wins wherever it stands, before any other argument is read. fputs gives a negative number
  // on failure, which makes the exit status 1.
  for (int i = 1; i < argc; ++i)
    if (argv[i] == std::string_view("--help") || argv[i] == std::string_view("-h"))
      return std::fputs(kHelp, stdout) < 0;
  KeepFreedMemory();
  Game::AppInfo::ReadCommandLine(argc, argv);
  Wishes wishes;
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    // Arguments with an equals sign are left to AppInfo, which was given the whole command line
    // above. The options of Take have their value in the next argument.
    if (name.starts_with("--") && name.find('=') != name.npos) continue;
    const std::string value = i + 1 < argc ? argv[++i] : "";
    bool makes_sense = !value.empty() && Take(name, value, wishes);
    // "--shot KEY out.png" uses three arguments: Take has filed the key, and the picture's name is
    // fetched here.
    if (makes_sense && name == "--shot") {  // it takes two
      makes_sense = i + 1 < argc;
      if (makes_sense) wishes.picture = argv[++i];
    }
    if (!makes_sense) {
      std::fprintf(stderr, "wendmark: cannot make sense of %s %s; --help names all options\n", name.data(),
                   value.c_str());
      return 2;
    }
  }

  if (!wishes.check.empty()) return Check(wishes.check);
  Game::Client::Settings& settings = wishes.settings;
  // Has to be set before Shot or Try starts; a tour and the game itself run with false.
  Game::AppInfo::Rehearsal = !wishes.shot.empty() || !wishes.trial.empty();
  if (!wishes.shot.empty()) return Game::Shot(wishes.shot, wishes.picture, wishes.sample) ? 0 : 1;
  if (!wishes.trial.empty()) return Game::Try(wishes.trial, wishes.sample) ? 0 : 1;
  // The window is made from these settings, so its face must be chosen before Client::Open.
  if (!wishes.tour.empty()) settings.window.face = engine::Window::Face::Offscreen;
  const auto client = Game::Client::Open(settings);
  if (!client) return 1;
  engine::LeaveCrashReport(
      engine::Device::PersistentFolder() / "crash.txt",
      "Wendmark " + Game::AppInfo::BundleVersion + " (" + Game::AppInfo::SvnVersion + ")");
  if (!wishes.tour.empty()) return Game::Tour(*client, wishes.tour) ? 0 : 1;
  client->Run();
}
