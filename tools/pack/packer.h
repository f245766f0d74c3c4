#pragma once

#include <filesystem>

#include "bundles.h"
#include "faults.h"

namespace pack {

struct Options {
  std::filesystem::path in = "assets";      // holds HotRes/ and the lists of pictures/
  std::filesystem::path out;                // gets Assetbundles/Android/
  std::filesystem::path art = "tools/art";  // the scripts that draw what the lists name
};

/// Turns the assets into what the game loads. With any fault nothing is written.
Written Pack(const Options& options, Faults& faults);

}  // namespace pack
