/*
 * Opens a zip archive through libzip, checks its index once and then reads entries by path. Open
 * creates the object and lets ReadIndex fill paths_ and places_; an archive with an entry that
 * fails the checks never reaches the caller. After that, each read finds the entry's index in
 * places_ and opens a stream of its own on the shared archive_. ReadManifest uses Read to turn the
 * text of one entry into lists of names.
 */
#include "engine/assets/bundle_file.h"

#include <zip.h>

#include <algorithm>
#include <ranges>

#include "engine/core/log.h"

namespace engine {
namespace {

constexpr std::string_view kManifestEntry = "manifest";

// Empty parts between separators are kept, so "a||b" gives three; an empty text gives none at all.
std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  for (auto part : text | std::views::split(separator)) parts.emplace_back(part.begin(), part.end());
  return parts;
}

/// What an asset path can be: relative, with "/" between folders, and never leading out of its root.
bool IsAssetPath(std::string_view path) {
  // Only a whole part of ".." is refused: "a/../b" fails, "a..b/c" passes.
  return !path.empty() && path.front() != '/' && path.find_first_of("\\:") == path.npos &&
         std::ranges::count(Split(path, '/'), "..") == 0;
}

}  // namespace

std::unique_ptr<BundleFile> BundleFile::Open(const std::filesystem::path& file) {
  int error = 0;
  zip* archive = zip_open(file.c_str(), ZIP_RDONLY, &error);
  if (!archive) {
    if (error == ZIP_ER_NOENT) return nullptr;
    zip_error_t reason;
    zip_error_init_with_code(&reason, error);
    LogWarning("Bundle {} cannot be opened: {}", file.string(), zip_error_strerror(&reason));
    zip_error_fini(&reason);
    return nullptr;
  }
  // The constructor is private, which rules out make_unique. From here on the destructor closes
  // the archive, also when ReadIndex refuses it.
  std::unique_ptr<BundleFile> bundle(new BundleFile(file, archive));
  return bundle->ReadIndex() ? std::move(bundle) : nullptr;
}

BundleFile::BundleFile(std::filesystem::path file, zip* archive)
    : file_(std::move(file)), archive_(archive) {}

BundleFile::~BundleFile() {
  zip_discard(archive_);
}

bool BundleFile::ReadIndex() {
  std::error_code unreadable;
  const auto file_size = std::filesystem::file_size(file_, unreadable);
  const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive_, 0));
  paths_.reserve(count);
  for (zip_uint64_t i = 0; i < count; ++i) {
    zip_stat_t entry;
    // A stored entry is as long in the archive as outside it, so a size beyond that of the file
    // must be wrong, and Read would size its buffer by it.
    if (zip_stat_index(archive_, i, 0, &entry) != 0 || !(entry.valid & ZIP_STAT_NAME) ||
        !IsAssetPath(entry.name) || entry.comp_method != ZIP_CM_STORE || entry.size > file_size) {
      LogWarning("Bundle {} is refused: its entry {} is not one of a bundle", file_.string(), i);
      return false;
    }
    paths_.emplace_back(entry.name);
  }
  // The keys are views of the strings in paths_, so paths_ must not change after this. Of two
  // entries with the same path the first is found, as emplace replaces nothing.
  for (std::size_t i = 0; i < paths_.size(); ++i) places_.emplace(paths_[i], i);
  return true;
}

bool BundleFile::Contains(std::string_view asset_path) const {
  return places_.contains(asset_path);
}

std::string BundleFile::Read(std::string_view asset_path) const {
  const auto place = places_.find(asset_path);
  if (place == places_.end()) return {};
  zip_stat_t entry;
  std::string bytes;
  if (zip_file_t* stream = zip_fopen_index(archive_, place->second, 0)) {
    if (zip_stat_index(archive_, place->second, 0, &entry) == 0) bytes.resize(entry.size);
    // The read that reaches the end also compares the checksum.
    const zip_int64_t length = zip_fread(stream, bytes.data(), bytes.size());
    char beyond;
    // The second read must give 0: 1 would mean more bytes than the index told, and -1 an error
    // such as a wrong checksum. An entry without bytes passes, with 0 both times.
    const bool whole = length == static_cast<zip_int64_t>(bytes.size()) && zip_fread(stream, &beyond, 1) == 0;
    zip_fclose(stream);
    if (whole) return bytes;
  }
  LogWarning("Bundle {}: {} is damaged", file_.string(), asset_path);
  return {};
}

bool BundleFile::IsDamaged(std::string_view asset_path) const {
  const auto place = places_.find(asset_path);
  zip_stat_t entry;
  // Read gives an empty text for an empty entry as well as for a damaged one, so the size has to
  // tell them apart.
  return place != places_.end() && zip_stat_index(archive_, place->second, 0, &entry) == 0 &&
         entry.size > 0 && Read(asset_path).empty();
}

std::string BundleFile::ReadPart(std::string_view asset_path, std::size_t length, bool at_end) const {
  const auto place = places_.find(asset_path);
  zip_stat_t entry;
  if (place == places_.end() || zip_stat_index(archive_, place->second, 0, &entry) != 0) return {};
  zip_file_t* stream = zip_fopen_index(archive_, place->second, 0);
  if (!stream) return {};
  std::string bytes(std::min<std::size_t>(length, entry.size), '\0');
  // The last 30 of 100 bytes start at 70; asking for 200 is cut to 100 and starts at 0, without a
  // seek. Seeking relies on ReadIndex letting in stored entries only, as libzip cannot seek in
  // compressed ones.
  const auto from = static_cast<zip_int64_t>(at_end ? entry.size - bytes.size() : 0);
  const bool there = from == 0 || zip_fseek(stream, from, SEEK_SET) == 0;
  const zip_int64_t count = there ? zip_fread(stream, bytes.data(), bytes.size()) : 0;
  zip_fclose(stream);
  bytes.resize(count > 0 ? static_cast<std::size_t>(count) : 0);
  return bytes;
}

std::string BundleFile::ReadStart(std::string_view asset_path, std::size_t length) const {
  return ReadPart(asset_path, length, false);
}

std::string BundleFile::ReadEnd(std::string_view asset_path, std::size_t length) const {
  return ReadPart(asset_path, length, true);
}

std::vector<ManifestEntry> ReadManifest(const BundleFile& manifest) {
  std::vector<ManifestEntry> entries;
  const std::string text = manifest.Read(kManifestEntry);
  for (std::string_view line : Split(text, '\n')) {
    const auto names = Split(line, '|');
    // In "a|b|c", a depends on b and c. One bad or empty name drops the whole line, as in "a|"; an
    // empty line has no names.
    if (names.empty() || !std::ranges::all_of(names, IsAssetPath)) continue;
    entries.push_back({std::string(names.front()), {names.begin() + 1, names.end()}});
  }
  if (entries.empty()) LogWarning("The bundle manifest lists nothing");
  return entries;
}

}  // namespace engine
