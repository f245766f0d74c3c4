/*
 * Packs the game's assets into zip archives and writes only those whose content differs from the
 * last run. BundleOf groups the assets by path; Compare hashes each group, checks it against the
 * update list from the output folder and collects what is left to do in a Plan. MakeEntries then
 * converts sources in parallel. Only when there are no faults does WriteBundles touch the folder:
 * archives first, then the removal of stale ones, then the list, which needs the size and MD5 of
 * the finished files.
 */
#include "bundles.h"

#include <openssl/evp.h>
#include <zip.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <fstream>
#include <set>
#include <sstream>
#include <stdexcept>
#include <thread>

#include "picture_maker.h"
#include "sound_maker.h"

namespace pack {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kRoot = "assets/hotres/";
constexpr std::string_view kManifest = "Android";
constexpr std::string_view kUpdateList = "updateFiles";

// Each ends in a slash, so that a folder whose name merely begins alike does not match. BundleOf
// drops the slash again before it adds ".bundle".
constexpr std::array<std::string_view, 13> kWholeFolders = {
    "cfg/",          "shaders/",          "materials/",          "audio/",     "lua/",
    "ui/ui_common/", "ui/ui_maincommon/", "ui/ui_active/",       "ui/ui_sdk/", "ui/ui_lobby/",
    "ui/ui_battle/", "ui/ui_separated/",  "ui/ui_tutoriallevel/"};
constexpr std::array<std::string_view, 3> kBundlePerFolder = {"char/", "hero/", "battleground/"};

/// One line of the update list.
struct Listed {
  std::string hash;  // of the assets, not of the file: tells whether the bundle must be written
  std::uintmax_t size = 0;
  std::string md5;
};

std::string Md5(std::string_view bytes) {
  std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
  unsigned length = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, EVP_md5(), nullptr);
  std::string text;
  for (unsigned i = 0; i < length; ++i) {
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return text;
}

// A file that is absent gives an empty map, so every bundle then counts as changed. Of two lines
// with the same path the first one stays, since emplace does not overwrite.
std::map<std::string, Listed> ReadUpdateList(const fs::path& file) {
  std::map<std::string, Listed> listed;
  std::ifstream stream(file);
  std::string line;
  std::getline(stream, line);  // the header
  while (std::getline(stream, line)) {
    std::istringstream fields(line);
    std::string path, size;
    Listed entry;
    std::getline(fields, path, '|');
    std::getline(fields, entry.hash, '|');
    std::getline(fields, size, '|');
    std::getline(fields, entry.md5);
    entry.size = std::strtoull(size.c_str(), nullptr, 10);
    listed.emplace(path, entry);
  }
  return listed;
}

struct Entry {
  std::string name;
  std::string bytes;
};

/// The same entries always give the same file. Throws when it cannot be written.
void WriteArchive(const fs::path& file, const std::vector<Entry>& entries) {
  fs::create_directories(file.parent_path());
  // ZIP_EXCL refuses a file that exists, so the old archive has to go first.
  fs::remove(file);
  int error = 0;
  zip_t* archive = zip_open(file.c_str(), ZIP_CREATE | ZIP_EXCL, &error);
  if (!archive) throw std::runtime_error("it cannot be created");
  for (const Entry& entry : entries) {
    // The last argument, 0, leaves the bytes with the caller. libzip reads them as late as
    // zip_close, so the entries must stay alive and unchanged until then.
    zip_source_t* source = zip_source_buffer(archive, entry.bytes.data(), entry.bytes.size(), 0);
    const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0) {
      // The archive takes over a source only when it is added, so after a failure it must be freed
      // here.
      zip_source_free(source);
      zip_discard(archive);
      throw std::runtime_error("it cannot take " + entry.name);
    }
    zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
    // With the time of the run, the same entries would give other bytes and another MD5. The date
    // holds the day in its low five bits and the month above them: 1 * 32 + 1 = 0x21, with years
    // counted from 1980.
    zip_file_set_dostime(archive, index, 0, 0x21, 0);  // 1 January 1980
  }
  if (zip_close(archive) != 0) {
    // The reason belongs to the archive and has to be copied before zip_discard frees it.
    const std::string reason = zip_strerror(archive);
    zip_discard(archive);
    throw std::runtime_error(reason);
  }
}

/// Turns the source of an asset into what the game reads; null when that is the source itself.
struct Maker {
  std::string (*make)(const std::string& source) = nullptr;
  int version = 0;
};
Maker MakerOf(const Asset& asset) {
  const std::string source = Lower(asset.source.extension().string());
  if (source == ".svg" || source == ".tray") return {&MakePicture, kPictureVersion};
  if (source == ".sound") return {&MakeSound, kSoundVersion};
  return {};
}

/// What decides the content of an asset: its source, so that what has not changed need not be made again.
void AddFingerprint(const Asset& asset, std::string& text) {
  const Maker maker = MakerOf(asset);
  // The version counts only for assets that are made, so raising it renews just the bundles that
  // hold such assets.
  text += asset.path + '\n' + Md5(asset.bytes) + (maker.make ? std::to_string(maker.version) : "") + '\n';
}

/// Everything that `bundle` needs, directly or not, nearest first.
std::vector<std::string> AllDependencies(const std::string& bundle,
                                         const std::map<std::string, std::set<std::string>>& direct) {
  // Walks the graph breadth first; `open` grows while it is being read, hence the index. With a
  // needing b and c, and b needing d, the order for a is b, c, d. The bundle starts out as seen,
  // so a circle never lists it as its own dependency.
  std::vector<std::string> order;
  std::set<std::string> seen = {bundle};
  std::vector<std::string> open = {bundle};
  for (std::size_t i = 0; i < open.size(); ++i) {
    const auto found = direct.find(open[i]);
    if (found == direct.end()) continue;
    for (const std::string& next : found->second) {
      if (!seen.insert(next).second) continue;
      open.push_back(next);
      order.push_back(next);
    }
  }
  return order;
}

std::string ManifestText(const std::map<std::string, std::vector<const Asset*>>& bundles, const Uses& uses) {
  std::map<std::string, std::set<std::string>> direct;
  for (const auto& [path, needed] : uses) {
    for (const std::string& other : needed) direct[BundleOf(path)].insert(BundleOf(other));
  }
  std::string text;
  for (const auto& [name, assets] : bundles) {
    text += name;
    for (const std::string& other : AllDependencies(name, direct)) text += '|' + other;
    text += '\n';
  }
  return text;
}

/// Runs `work(i)` for every i below `count`, on all processors.
template <typename Work>
void InParallel(std::size_t count, Work work) {
  // One shared counter gives each index to exactly one thread. The threads are declared after it,
  // so they are joined before it goes, and the function returns only when all work is done. An
  // exception that leaves `work` would end the program.
  std::atomic<std::size_t> next = 0;
  std::vector<std::jthread> threads;
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i) {
    threads.emplace_back([&] {
      for (std::size_t mine; (mine = next++) < count;) work(mine);
    });
  }
}

void RemoveOthers(const fs::path& folder, const std::map<std::string, Listed>& listed) {
  // Collected first and removed afterwards, because deleting during the walk may upset the
  // iterator. The manifest and the update list survive, as their names do not end in ".bundle".
  std::vector<fs::path> old;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    const std::string name = entry.path().lexically_relative(folder).generic_string();
    if (entry.is_regular_file() && name.ends_with(".bundle") && !listed.contains(name)) old.push_back(entry);
  }
  for (const fs::path& file : old) fs::remove(file);
}

/// A bundle that must be written.
struct Changed {
  std::string name;
  std::vector<Entry> entries;
  Listed listed;
};

/// An entry of it that has yet to be made.
struct Making {
  // Indices and not pointers, since the vectors may still move their elements while Compare fills
  // them.
  std::size_t bundle, entry;
  const Asset* asset;
  std::string fault;
  std::size_t line = 1;
};

/// What has to be done, and the update list as far as it is known.
struct Plan {
  std::map<std::string, Listed> listed;
  std::vector<Changed> changed;
  std::vector<Making> makings;
};

Plan Compare(const AssetTree& assets, const Uses& uses, const fs::path& folder,
             const std::map<std::string, Listed>& before) {
  Plan plan;
  // Also carries the old entry over into the new list, which keeps RemoveOthers away from the
  // file. When the file is missing, file_size gives the largest possible number, which does not
  // match the listed size.
  const auto is_unchanged = [&](const std::string& name, const std::string& hash) {
    const auto old = before.find(name);
    std::error_code missing;
    if (old == before.end() || old->second.hash != hash ||
        fs::file_size(folder / name, missing) != old->second.size) {
      return false;
    }
    plan.listed[name] = old->second;
    return true;
  };
  std::map<std::string, std::vector<const Asset*>> bundles;
  for (const auto& [path, asset] : assets.All()) bundles[BundleOf(path)].push_back(&asset);
  for (const auto& [name, members] : bundles) {
    std::string content;
    for (const Asset* asset : members) AddFingerprint(*asset, content);
    const std::string hash = Md5(content);
    if (is_unchanged(name, hash)) continue;
    // Only the hash is known yet; size and MD5 follow once the archive is written.
    Changed& bundle = plan.changed.emplace_back(Changed{name, {}, {hash}});
    for (const Asset* asset : members) {
      const bool made = MakerOf(*asset).make;
      if (made) plan.makings.push_back({plan.changed.size() - 1, bundle.entries.size(), asset});
      bundle.entries.push_back({asset->path, made ? "" : asset->bytes});
    }
  }
  const std::string manifest = ManifestText(bundles, uses);
  if (const std::string hash = Md5(manifest); !is_unchanged(std::string(kManifest), hash)) {
    plan.changed.push_back({std::string(kManifest), {{"manifest", manifest}}, {hash}});
  }
  return plan;
}

void MakeEntries(Plan& plan, Faults& faults) {
  // Each task writes to its own entry and its own Making, so no lock is needed. Faults go into the
  // shared list afterwards, on one thread and in the order of the plan.
  InParallel(plan.makings.size(), [&](std::size_t i) {
    Making& making = plan.makings[i];
    try {
      plan.changed[making.bundle].entries[making.entry].bytes =
          MakerOf(*making.asset).make(making.asset->bytes);
    } catch (const ScoreFault& fault) {
      making.fault = fault.what();
      making.line = fault.line;
    } catch (const std::exception& fault) {
      making.fault = fault.what();
    }
  });
  for (const Making& making : plan.makings) {
    if (!making.fault.empty()) faults.Add(making.asset->source.string(), making.line, making.fault);
  }
}

void WriteUpdateList(const fs::path& file, const std::map<std::string, Listed>& listed, Faults& faults) {
  std::ofstream list(file);
  list << "path|hash|size|md5\n";
  for (const auto& [name, entry] : listed) {
    list << name << '|' << entry.hash << '|' << entry.size << '|' << entry.md5 << '\n';
  }
  // Closing flushes the rest, so that a full disk shows in the state tested next.
  list.close();
  if (!list) faults.Add(file.string() + ": it cannot be written");
}

}  // namespace

std::string BundleOf(std::string_view path) {
  const std::string_view inside = path.substr(std::min(kRoot.size(), path.size()));
  for (std::string_view folder : kWholeFolders) {
    if (inside.starts_with(folder))
      return std::string(kRoot) + std::string(folder.substr(0, folder.size() - 1)) + ".bundle";
  }
  const std::string_view folder = path.substr(0, path.rfind('/'));
  // The folder that holds the asset counts, however deep it lies: "assets/hotres/hero/a/b.png"
  // goes into "assets/hotres/hero/a.bundle".
  const bool is_shared =
      path.find("hero_com") != path.npos ||
      std::ranges::any_of(kBundlePerFolder, [&](auto root) { return inside.starts_with(root); });
  if (is_shared) return std::string(folder) + ".bundle";
  std::string_view alone = path.substr(0, path.rfind('.'));
  // An "@" in the name of a folder marks no second picture, so it must stand behind the last
  // slash.
  if (const auto at = alone.rfind('@'); at != alone.npos && at > folder.size()) alone = alone.substr(0, at);
  return std::string(alone) + ".bundle";
}

Written WriteBundles(const AssetTree& assets, const Uses& uses, const fs::path& folder, Faults& faults) {
  const auto before = ReadUpdateList(folder / kUpdateList);
  Plan plan = Compare(assets, uses, folder, before);
  MakeEntries(plan, faults);
  if (!faults.Lines().empty()) return {};

  fs::create_directories(folder);
  for (Changed& bundle : plan.changed) {
    const fs::path file = folder / bundle.name;
    try {
      WriteArchive(file, bundle.entries);
    } catch (const std::exception& fault) {
      faults.Add(file.string() + ": " + fault.what());
      return {};
    }
    const std::string bytes = ReadFile(file);
    bundle.listed.size = bytes.size();
    bundle.listed.md5 = Md5(bytes);
    plan.listed[bundle.name] = bundle.listed;
  }
  RemoveOthers(folder, plan.listed);
  if (!plan.changed.empty() || plan.listed.size() != before.size())
    WriteUpdateList(folder / kUpdateList, plan.listed, faults);
  // Both numbers include the manifest, which is listed like a bundle.
  return {static_cast<int>(plan.listed.size()), static_cast<int>(plan.changed.size())};
}

}  // namespace pack
