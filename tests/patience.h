#pragma once

#include <chrono>

/// How long tests wait for what must happen. They go on as soon as it does, so only a fault takes this long,
/// however busy the machine is.
inline constexpr std::chrono::seconds kPatience(90);
