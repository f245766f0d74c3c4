#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "asset_tree.h"

namespace pack {

/// The bundle that an asset goes into, from its path. The game works these names out by itself for assets
/// that it has not met yet, so they cannot be chosen freely:
/// - tables, scripts, shaders, materials and sounds: one bundle each;
/// - a folder of screens that scenes load as a whole: one bundle;
/// - figures, effects and battlegrounds: one bundle for each folder;
/// - everything else stands alone. "Teo@1.png" joins "Teo.png", as its second picture ("Teo.png|1").
std::string BundleOf(std::string_view asset_path);

/// Which assets each asset needs, both by path.
using Uses = std::map<std::string, std::vector<std::string>>;

struct Written {
  int bundles = 0;  // in all
  int changed = 0;  // written anew
};

/// Writes the bundles of all assets into `folder`, with their manifest ("Android") and the list that updates
/// go by ("updateFiles"). Bundles whose assets have not changed are left alone, those of no asset any more
/// are removed.
Written WriteBundles(const AssetTree& assets, const Uses& uses, const std::filesystem::path& folder,
                     Faults& faults);

}  // namespace pack
