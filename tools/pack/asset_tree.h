#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "faults.h"

namespace pack {

/// One file of the game's content, as it is found in the bundles.
struct Asset {
  std::string name;              // "Assets/HotRes/UI/UI_Common/Parts/panel.paper.png"
  std::string path;              // the same in lower case: how bundles name it
  std::string key;               // file name without extension: how code, templates and tables name it
  std::filesystem::path source;  // the file that it is made from
  std::string bytes;             // of the source

  bool EndsWith(std::string_view extension) const { return path.ends_with(extension); }
};

std::string Lower(std::string_view text);

/// Every asset of the game, in the order of their paths.
class AssetTree {
 public:
  /// Takes in all files below `folder`/HotRes. Pictures (.svg and .tray) become .png, scores (.sound) .ogg,
  /// scripts .lua.bytes.
  void Add(const std::filesystem::path& folder);

  /// Two files of one name would answer to the same key.
  void CheckKeys(Faults& faults) const;

  /// By path in any letter case, or by key; null when there is none.
  const Asset* Find(std::string_view name) const;
  const Asset* FindKey(std::string_view key) const;
  /// Whether any path begins with this text (in any letter case).
  bool HasPathsFrom(std::string_view beginning) const;

  std::map<std::string, Asset, std::less<>>& All() { return assets_; }
  const std::map<std::string, Asset, std::less<>>& All() const { return assets_; }

 private:
  std::map<std::string, Asset, std::less<>> assets_;  // by path
  std::multimap<std::string, const Asset*, std::less<>> keys_;
};

/// Tables and scripts are not looked up by key.
bool HasKey(const Asset& asset);

std::string ReadFile(const std::filesystem::path& file);

}  // namespace pack
