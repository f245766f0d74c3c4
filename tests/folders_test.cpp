#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <string>
#include <vector>

namespace {

// From the bottom to the top. A header includes only headers of its own folder or of folders before it;
// features (all from battle on, but app) do not include each other's.
const std::vector<std::string> kFolders = {"engine", "foundation", "protocol", "config", "net",   "publisher",
                                           "model",  "ui",         "login",    "battle", "cards", "shop",
                                           "tasks",  "social",     "arena",    "lobby",  "app"};

int Floor(const std::string& folder) {
  return static_cast<int>(std::find(kFolders.begin(), kFolders.end(), folder) - kFolders.begin());
}

TEST(Folders, HeadersIncludeDownwardsOnly) {
  const std::regex include(R"(^\s*#include "([a-z]+)/[^"]+\.h")");
  const int first_feature = Floor("battle");
  const int app = Floor("app");
  int headers = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    if (entry.path().extension() != ".h") continue;
    ++headers;
    const std::string folder = std::next(entry.path().begin())->string();
    const int own = Floor(folder);
    ASSERT_LT(own, static_cast<int>(kFolders.size())) << folder << " has no floor";
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);) {
      if (!std::regex_search(line, match, include)) continue;
      const int other = Floor(match[1]);
      const bool sibling = own >= first_feature && other >= first_feature && own != other && own != app;
      EXPECT_TRUE(other <= own && !sibling) << entry.path() << " includes " << match[0];
      EXPECT_EQ(line.find(".pb.h"), std::string::npos)
          << entry.path() << ": protocol headers cost seconds; include them in source files";
    }
  }
  EXPECT_GT(headers, 10);
}

// Source files of the shared floors, too, ask upwards only through Screens, RunningBattle, WhoPlays,
// AfterEvent and the tables that features enter themselves in. The connection and the publisher share a
// floor.
TEST(Folders, SharedSourcesLookDownwardsOnly) {
  const std::regex include(R"(^\s*#include "([a-z]+)/[^"]+\.h")");
  const int login = Floor("login"), publisher = Floor("publisher");
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    const int own = Floor(std::next(entry.path().begin())->string());
    if (entry.path().extension() != ".cpp" || own >= login) continue;
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);) {
      if (!std::regex_search(line, match, include) || match[1] == "proto") continue;
      const int other = Floor(match[1]);
      EXPECT_TRUE(other <= own || (other == publisher && own == publisher - 1))
          << entry.path() << " includes " << match[0];
    }
  }
}

// The rules and models of a battle know no pictures, so that they can be tested, and replayed, without any.
TEST(Folders, TheCoreOfABattleKnowsNoPictures) {
  const std::regex picture(
      R"(^\s*#include "(ui|engine/ui|publisher|tasks|battle/perform|battle/view|battle/control)/[^"]+")");
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src/battle/core")) {
    ++files;
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);)
      EXPECT_FALSE(std::regex_search(line, match, picture)) << entry.path() << " has " << line;
  }
  EXPECT_GT(files, 10);
}

// Inside of the battle, too, headers look down only.
TEST(Folders, ABattleHasFloors) {
  const std::vector<std::string> floors = {"core", "view", "perform", "control"};
  const std::regex include(R"(^\s*#include "battle/([a-z]+)/[^"]+")");
  for (size_t own = 0; own < floors.size(); ++own) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator("src/battle/" + floors[own])) {
      if (entry.path().extension() != ".h") continue;
      std::ifstream file(entry.path());
      std::smatch match;
      for (std::string line; std::getline(file, line);) {
        if (!std::regex_search(line, match, include)) continue;
        const auto other = std::find(floors.begin(), floors.end(), match[1].str()) - floors.begin();
        EXPECT_LE(other, static_cast<std::ptrdiff_t>(own)) << entry.path() << " has " << line;
      }
    }
  }
}

// Up to eight sources of a folder compile as one, and a new file deals them out anew: a constant that two of
// them have breaks whoever adds the next.
TEST(Folders, SourcesShareNoConstants) {
  const std::regex constant(R"(^(static )?const(expr)? )"), name(R"(\b(k[A-Z]\w*)(?= =|[({\[]))");
  std::map<std::string, std::filesystem::path> owners;  // by folder and name
  for (const char* root : {"src", "sandbox", "tests"})
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
      if (entry.path().extension() != ".cpp") continue;
      std::ifstream file(entry.path());
      for (std::string line; std::getline(file, line);) {
        if (!std::regex_search(line, constant)) continue;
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
