#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"

namespace Game {

struct Cfg_Version_JsonData {
  std::string time;
};

/// A list of plain texts; the first one is the version.
class versionReader : public CfgFileBase {
 public:
  bool Init(CfgJson* json) override;
  std::string GetVersion() const { return versions_.empty() ? "" : versions_[0].time; }

 private:
  std::vector<Cfg_Version_JsonData> versions_;
};

}  // namespace Game
