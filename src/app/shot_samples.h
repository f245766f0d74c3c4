#pragma once

#include <functional>
#include <string>

#include "ui/stack/bundle.h"

namespace Game {

/// How a layer is opened for its picture, and for the test that opens every layer.
struct ShotSample {
  int actions = 0;
  Bundle extras;
  std::function<void()> open;  // in place of the two above, for screens that a function opens
  float seconds = 1;           // after which its opening animation has ended
};
/// Without a row in the table: no arguments.
ShotSample SampleOf(const std::string& key);
/// Shows a layer or template as its sample says. False, with the reason in the log, when it cannot be made.
bool OpenSample(const std::string& key);

}  // namespace Game
