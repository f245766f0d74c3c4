/*
 * Reads a build's settings from one hyphenated argument into the static fields of CommandLineArgs,
 * builds project and archive names from them, and empties or copies folders. InitCommandLineArgs
 * has to run before the names are asked for, or they carry the defaults.
 */
#include "foundation/build_tools.h"

#include <fmt/format.h>

#include <vector>

#include "engine/core/describe.h"

namespace Game {

namespace fs = std::filesystem;

bool Function::InitCommandLineArgs(std::span<const std::string_view> arguments) {
  // Used when no argument starts with "project"; otherwise the first that does is taken.
  std::string_view given = "project-unkown-1.0.0-0-0-com.vorlen.wendmark-0--debug-0-127.0.0.1";
  for (std::string_view argument : arguments) {
    if (!argument.starts_with("project")) continue;
    given = argument;
    break;
  }
  std::vector<std::string_view> parts;
  // Cuts ten parts at hyphens and leaves the rest whole as the eleventh, so "my-host" survives as
  // an address, while a hyphen in an earlier part would shift all that follow.
  while (parts.size() < 10) {
    const size_t end = given.find('-');
    if (end == given.npos) return false;
    parts.push_back(given.substr(0, end));
    given.remove_prefix(end + 1);
  }
  parts.push_back(given);  // a host name may hold hyphens itself
  // All numbers are parsed before the first field is assigned, so a failure leaves the settings as
  // they were.
  int64_t unpack = 0, code = 0, sdk = 0;
  if (!engine::ParseText(parts[3], unpack) || !engine::ParseText(parts[4], code) ||
      !engine::ParseText(parts[6], sdk))
    return false;
  using Args = CommandLineArgs;
  Args::CHANNEL = parts[1];
  Args::VERSION = parts[2];
  Args::UNPACK = static_cast<int>(unpack);
  Args::SVN_VERSION = static_cast<int>(code);
  Args::PKG_NAME = parts[5];
  Args::USING_SDK = sdk > 0;
  Args::SDK_AREA = parts[7];
  Args::BUILD_TYPE = parts[8];
  Args::OBB = parts[9];
  Args::LOGIN_URL = parts[10];
  return true;
}

std::string Function::ProjectName() {
  using Args = CommandLineArgs;
  return fmt::format("Wendmark_{}_{}_{}", Args::CHANNEL, Args::VERSION, Args::SVN_VERSION);
}

std::string Function::GetObbNameForBuild(std::string_view packageName, std::string_view target) {
  using Args = CommandLineArgs;
  return fmt::format("main_{}_{}_{}_{}.zip", packageName, Args::VERSION, Args::SVN_VERSION, target);
}

void Function::DeleteFolder(const fs::path& dir) {
  if (!fs::is_directory(dir)) return;
  for (const fs::directory_entry& entry : fs::directory_iterator(dir)) fs::remove_all(entry.path());
}

void Function::CopyDirectory(const fs::path& sourcePath, const fs::path& destinationPath) {
  // Creates missing parents too and accepts a folder that already exists.
  fs::create_directories(destinationPath);
  for (const fs::directory_entry& entry : fs::directory_iterator(sourcePath)) {
    const fs::path target = destinationPath / entry.path().filename();
    if (entry.is_directory())
      CopyDirectory(entry.path(), target);
    else
      fs::copy_file(entry.path(), target);
  }
}

}  // namespace Game
