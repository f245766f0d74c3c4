/*
 * Runs the whole build: draws the listed pictures, gathers them with the other assets, checks
 * these and hands them to WriteBundles. Faults are collected in one list, so a single run can
 * report several. Pack looks at that list after the drawing and again after the checks, and goes
 * no further if it holds anything.
 */
#include "packer.h"

#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <fstream>

#include "references.h"
#include "table_sources.h"
#include "tables.h"

extern char** environ;

namespace pack {

namespace fs = std::filesystem;

namespace {

std::vector<fs::path> FilesIn(const fs::path& folder, std::string_view extension) {
  std::vector<fs::path> files;
  if (!fs::exists(folder)) return files;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.path().extension() == extension) files.push_back(entry.path());
  }
  // The order of a directory walk is not specified; sorting keeps the text that DrawPictures
  // compares the same from run to run.
  std::ranges::sort(files);
  return files;
}

bool Run(const std::vector<std::string>& words) {
  std::vector<char*> arguments;
  for (const std::string& word : words) arguments.push_back(const_cast<char*>(word.c_str()));
  arguments.push_back(nullptr);
  pid_t process = 0;
  int status = 0;
  // True only when the program started, ended by itself and returned 0; being killed by a signal
  // counts as failure.
  return posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0 &&
         waitpid(process, &status, 0) == process && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

/// Draws the listed pictures into `folder`, unless neither lists nor scripts have changed since.
void DrawPictures(const Options& options, const fs::path& folder, Faults& faults) {
  const auto lists = FilesIn(options.in / "pictures", ".json");
  if (lists.empty()) return;
  std::string sources;
  for (const auto& files : {lists, FilesIn(options.art, ".py")}) {
    for (const fs::path& file : files) sources += file.filename().string() + '\n' + ReadFile(file);
  }
  const fs::path drawn_from = folder / "drawn-from";
  if (fs::exists(drawn_from) && ReadFile(drawn_from) == sources) return;

  fs::remove_all(folder);
  std::vector<std::string> words = {"python3", (options.art / "draw.py").string(), "--out", folder.string()};
  for (const fs::path& list : lists) words.push_back(list.string());
  if (!Run(words)) return faults.Add("The listed pictures could not be drawn; the reasons stand above.");
  // Written last, so that a failed drawing leaves no record and the next run tries again.
  std::ofstream(drawn_from, std::ios::binary) << sources;
}

}  // namespace

Written Pack(const Options& options, Faults& faults) {
  if (!fs::exists(options.in / "HotRes") && !fs::exists(options.in / "pictures")) {
    faults.Add(options.in.string() + ": there are no assets here");
    return {};
  }
  fs::path drawings = options.out;
  // += adds to the name without a slash: "data" becomes "data.drawings", next to the output and
  // not inside it.
  drawings += ".drawings";
  DrawPictures(options, drawings, faults);
  if (!faults.Lines().empty()) return {};
  AssetTree assets;
  assets.Add(drawings);
  assets.Add(options.in);
  assets.CheckKeys(faults);
  WriteOutTables(assets, options.in / "texts", faults);
  const Uses uses = CheckReferences(assets, faults);
  if (!faults.Lines().empty()) return {};
  AddResourceCodes(assets);
  return WriteBundles(assets, uses, options.out / "Assetbundles/Android", faults);
}

}  // namespace pack
