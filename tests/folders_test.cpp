#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>
#include <sstream>
#include <string>
#include <vector>

namespace {

// From the bottom to the top.
const std::vector<std::string> kStaircase = {
    "engine", "foundation", "protocol", "config", "net",   "publisher", "model", "ui", "battle",
    "cards",  "social",     "arena",    "shop",   "tasks", "lobby",     "login", "app"};

size_t Floor(const std::string& folder) {
  if (folder == "publisher") return Floor("net");  // they share one
  return std::find(kStaircase.begin(), kStaircase.end(), folder) - kStaircase.begin();
}

// Those who still look up. Nobody comes in any more, and who no longer looks up goes out.
const char* const kLookUp = R"(

)";

TEST(Folders, FilesIncludeTheirOwnFolderAndThoseBelow) {
  const std::regex include(R"(^\s*#include "(([a-z]+)/[^"]+\.h))");
  std::set<std::string> exceptions;
  std::istringstream look_up(kLookUp);
  for (std::string line; std::getline(look_up, line);)
    if (!line.empty()) exceptions.insert(line);
  int files = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    const bool header = entry.path().extension() == ".h";
    if (!header && entry.path().extension() != ".cpp") continue;
    ++files;
    const std::string path = std::filesystem::relative(entry.path(), "src");
    const size_t own = Floor(path.substr(0, path.find('/')));
    ASSERT_LT(own, kStaircase.size()) << path << " has no floor";
    std::ifstream file(entry.path());
    std::smatch match;
    for (std::string line; std::getline(file, line);) {
      if (!std::regex_search(line, match, include)) continue;
      if (line.find(".pb.h") != std::string::npos)
        EXPECT_FALSE(header) << path << ": protocol headers cost seconds; include them in source files";
      else if (Floor(match[2]) > own)
        EXPECT_EQ(exceptions.erase(path + " -> " + match[1].str()), 1u)
            << path << " looks up to " << match[1];
    }
  }
  EXPECT_GT(files, 500);
  EXPECT_THAT(exceptions, testing::IsEmpty()) << "no longer needed";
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
