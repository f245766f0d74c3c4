#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>
#include <string>
#include <vector>

namespace {

/// Only from the beginning of the line: to try each of its letters costs most of the time.
bool Begins(const std::string& line, std::smatch& match, const std::regex& pattern) {
  return std::regex_search(line, match, pattern, std::regex_constants::match_continuous);
}

/// The floors of CMakeLists.txt by their folders, from the bottom to the top.
std::map<std::string, int> Staircase() {
  std::map<std::string, int> floors;
  std::ifstream file("CMakeLists.txt");
  int floor = 0;
  for (std::string line; std::getline(file, line);) {
    if (!line.starts_with("floor(")) continue;
    std::istringstream folders(line.substr(6, line.find(')') - 6));
    for (std::string folder; folders >> folder;) floors[folder] = floor;
    ++floor;
  }
  return floors;
}

TEST(Folders, FilesIncludeTheirOwnFolderAndThoseBelow) {
  const std::regex include(R"(\s*#include "([a-z]+)/[^"]+\.h")");
  const std::map<std::string, int> floors = Staircase();
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    const bool header = entry.path().extension() == ".h";
    if (!header && entry.path().extension() != ".cpp") continue;
    ++files;
    const std::string folder = *std::next(entry.path().begin());
    ASSERT_TRUE(floors.contains(folder)) << folder << " has no floor in CMakeLists.txt";
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);) {
      if (!Begins(line, match, include)) continue;
      if (line.find(".pb.h") != std::string::npos)
        EXPECT_FALSE(header) << entry.path()
                             << ": protocol headers cost seconds; include them in source files";
      else
        EXPECT_TRUE(floors.contains(match[1]) && floors.at(match[1]) <= floors.at(folder))
            << entry.path() << " looks up: " << match[0];
    }
  }
  EXPECT_GT(files, 500);
}

// The rules and models of a battle need no pictures, so that they can be tested, and replayed, without any.
TEST(Folders, TheCoreOfABattleKnowsNoPictures) {
  const std::regex picture(
      R"(\s*#include "(ui|engine/ui|publisher|tasks|battle/perform|battle/view|battle/control)/[^"]+")");
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src/battle/core")) {
    ++files;
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);)
      EXPECT_FALSE(Begins(line, match, picture)) << entry.path() << " has " << line;
  }
  EXPECT_GT(files, 10);
}

// Inside of the battle, too, headers look down only.
TEST(Folders, ABattleHasFloors) {
  const std::vector<std::string> floors = {"core", "view", "perform", "control"};
  const std::regex include(R"(\s*#include "battle/([a-z]+)/[^"]+")");
  for (size_t own = 0; own < floors.size(); ++own) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src/battle/" + floors[own])) {
      if (entry.path().extension() != ".h") continue;
      std::ifstream file(entry.path());
      std::smatch match;
      for (std::string line; std::getline(file, line);) {
        if (!Begins(line, match, include)) continue;
        const auto other = std::find(floors.begin(), floors.end(), match[1].str()) - floors.begin();
        EXPECT_LE(other, static_cast<std::ptrdiff_t>(own)) << entry.path() << " has " << line;
      }
    }
  }
}

// Up to eight sources of a folder compile as one, and a new file deals them out anew: a constant that two of
// them have breaks whoever adds the next.
TEST(Folders, SourcesShareNoConstants) {
  const std::regex constant(R"((static )?const(expr)? )"), name(R"(\b(k[A-Z]\w*)(?= =|[({\[]))");
  std::map<std::string, std::filesystem::path> owners;  // by folder and name
  for (const char* root : {"src", "sandbox", "tests"})
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
      if (entry.path().extension() != ".cpp") continue;
      std::ifstream file(entry.path());
      std::smatch match;
      for (std::string line; std::getline(file, line);) {
        if (!Begins(line, match, constant)) continue;
        for (std::sregex_iterator found(line.begin(), line.end(), name), end; found != end; ++found) {
          const std::string key = entry.path().parent_path() / (*found)[1].str();
          const auto& owner = owners.emplace(key, entry.path()).first->second;
          EXPECT_EQ(owner, entry.path()) << "both have " << (*found)[1];
        }
      }
    }
  EXPECT_GT(owners.size(), 1000u);
}

}  // namespace
