#pragma once

#include <simdjson.h>

namespace Game {

/// A parsed table file while it is read. Source files only.
struct CfgJson {
  simdjson::dom::element root;
};

}  // namespace Game
