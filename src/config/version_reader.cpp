/*
 * Fills a list of texts from the members of a JSON object, replacing what an earlier call left.
 */
#include "config/version_reader.h"

#include "config/cfg_json.h"

namespace Game {

bool versionReader::Init(CfgJson* json) {
  if (!json) return false;
  versions_.clear();
  for (const auto& member : json->root.get_object())
    versions_.push_back({std::string(std::string_view(member.value.get_string()))});
  Finish();
  return true;
}

}  // namespace Game
