/*
 * Reads the files below HotRes into memory, names them as the bundles do, and answers lookups by
 * path, key or beginning of a path. The assets live in a map by lower-case path, and the keys
 * point into its entries, which a std::map never moves; erasing an entry would leave its key
 * dangling.
 */
#include "asset_tree.h"

#include <cctype>
#include <fstream>
#include <iterator>

namespace pack {

namespace fs = std::filesystem;

std::string Lower(std::string_view text) {
  std::string lower(text);
  // The cast matters because tolower is undefined for negative chars.
  for (char& letter : lower) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  return lower;
}

// A file that can't be opened reads as empty, without an error.
std::string ReadFile(const fs::path& file) {
  std::ifstream stream(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(stream), {}};
}

// Compares with lower-case beginnings, so the path must be filled in first.
bool HasKey(const Asset& asset) {
  return !asset.path.starts_with("assets/hotres/cfg/") && !asset.path.starts_with("assets/hotres/lua/");
}

void AssetTree::Add(const fs::path& folder) {
  if (!fs::exists(folder / "HotRes")) return;
  for (const auto& entry : fs::recursive_directory_iterator(folder / "HotRes")) {
    if (!entry.is_regular_file() || entry.path().filename().string().starts_with(".")) continue;
    fs::path target = entry.path().lexically_relative(folder);
    const std::string extension = Lower(target.extension().string());
    if (extension == ".svg" || extension == ".tray") target.replace_extension(".png");
    if (extension == ".sound") target.replace_extension(".ogg");
    if (extension == ".lua") target += ".bytes";

    Asset asset{"Assets/" + target.generic_string(), "", target.stem().string(), entry.path(),
                ReadFile(entry.path())};
    asset.path = Lower(asset.name);
    // A later folder replaces an asset of the same path in place, so the existing key still points
    // to it and isn't entered twice.
    const auto [place, is_new] = assets_.insert_or_assign(asset.path, std::move(asset));
    if (is_new && HasKey(place->second)) keys_.emplace(place->second.key, &place->second);
  }
}

void AssetTree::CheckKeys(Faults& faults) const {
  // Equal keys are neighbors in a multimap, so three files of one name give two faults.
  for (auto row = keys_.begin(); row != keys_.end(); ++row) {
    const auto next = std::next(row);
    if (next == keys_.end() || next->first != row->first) continue;
    faults.Add(next->second->source.string(), 1,
               "the name " + row->first + " is taken by " + row->second->source.string());
  }
}

const Asset* AssetTree::Find(std::string_view name) const {
  const auto found = assets_.find(Lower(name));
  return found == assets_.end() ? nullptr : &found->second;
}

// Unlike paths, keys must match in letter case.
const Asset* AssetTree::FindKey(std::string_view key) const {
  const auto found = keys_.find(key);
  return found == keys_.end() ? nullptr : found->second;
}

bool AssetTree::HasPathsFrom(std::string_view beginning) const {
  const std::string lower = Lower(beginning);
  // The first path not below the text begins with it if any does.
  const auto next = assets_.lower_bound(lower);
  return next != assets_.end() && next->first.starts_with(lower);
}

}  // namespace pack
