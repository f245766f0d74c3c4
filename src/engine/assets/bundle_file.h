#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

struct zip;

namespace engine {

/// One asset bundle on disk: an archive of stored entries, named by their lower-case asset paths.
/// Reads an entry when asked for it and keeps nothing. Not to be used by two threads at once.
class BundleFile {
 public:
  /// Null when the file is missing, is no archive, or holds an entry that a bundle cannot hold (an absolute
  /// path, "..", a compressed entry). All but a missing file is logged with the file's name.
  static std::unique_ptr<BundleFile> Open(const std::filesystem::path& file);
  ~BundleFile();

  /// In the bundle's own order, which sub-asset references ("path|2") count in.
  const std::vector<std::string>& AssetPaths() const { return paths_; }
  bool Contains(std::string_view asset_path) const;

  /// The whole entry; empty when there is none or when it is damaged, which is logged.
  std::string Read(std::string_view asset_path) const;
  /// Whether an entry has bytes that cannot be read.
  bool IsDamaged(std::string_view asset_path) const;
  /// Its first or last bytes, as many as there are, unchecked.
  std::string ReadStart(std::string_view asset_path, std::size_t length) const;
  std::string ReadEnd(std::string_view asset_path, std::size_t length) const;

 private:
  BundleFile(std::filesystem::path file, zip* archive);
  bool ReadIndex();
  std::string ReadPart(std::string_view asset_path, std::size_t length, bool at_end) const;

  std::filesystem::path file_;
  zip* archive_;
  std::vector<std::string> paths_;
  std::unordered_map<std::string_view, std::size_t> places_;  // asset path to its place in paths_
};

/// One bundle of the manifest, with everything it depends on, directly or not.
struct ManifestEntry {
  std::string name;
  std::vector<std::string> dependencies;
};

/// What the manifest bundle ("Android") lists, in its order. Empty when it cannot be read, which is logged.
std::vector<ManifestEntry> ReadManifest(const BundleFile& manifest);

}  // namespace engine
