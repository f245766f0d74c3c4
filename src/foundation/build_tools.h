#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <string_view>

namespace Game {

/// What the build scripts tell a build: "project-CHANNEL-VERSION-UNPACK-SVN-PACKAGE-SDK-AREA-TYPE-OBB-URL".
struct CommandLineArgs {
  inline static std::string CHANNEL = "vorlen";
  inline static std::string VERSION = "1.0.0";
  inline static std::string PLAMATE = "IOS";
  inline static int UNPACK = 0;
  inline static int SVN_VERSION = 0;
  inline static std::string PKG_NAME;
  inline static bool USING_SDK = false;
  inline static std::string SDK_AREA;
  inline static std::string BUILD_TYPE = "debug";
  inline static std::string OBB = "0";
  inline static std::string LOGIN_URL = "127.0.0.1";
};

/// Names and folders of a build.
struct Function {
  /// False, and nothing is changed, when a "project" argument lacks parts or has words where numbers belong.
  static bool InitCommandLineArgs(std::span<const std::string_view> arguments);
  static std::string ProjectName();
  static std::string GetObbNameForBuild(std::string_view packageName, std::string_view target);
  /// Empties the folder and keeps it.
  static void DeleteFolder(const std::filesystem::path& dir);
  /// Throws when a file exists already.
  static void CopyDirectory(const std::filesystem::path& sourcePath,
                            const std::filesystem::path& destinationPath);
};

}  // namespace Game
