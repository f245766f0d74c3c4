#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>

namespace sandbox {

/// Bundles by their path among the others: "assets/hotres/cfg.bundle".
using Bundles = std::map<std::string, std::string>;

/// An update of the game, as a resource server hands it out.
struct Release {
  std::string version;
  Bundles bundles;   // those that differ from the packed ones
  std::string list;  // names these and all others
};

/// The packed assets in `data` with new tables, which say that they are of this version, and with `news`.
Release MakeRelease(const std::filesystem::path& data, const std::string& version, Bundles news = {});

/// A packed bundle after `change` has seen each of its entries; one that has lost its name is left out.
std::string ChangeBundle(const std::filesystem::path& bundle,
                         const std::function<void(std::string& name, std::string& bytes)>& change);

}  // namespace sandbox
