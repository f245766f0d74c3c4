#pragma once

#include <string>

#include "instruments.h"

namespace pack {

/// The bytes of an Ogg Vorbis file that plays exactly as long as the samples: loops stay seamless.
std::string WriteOgg(const Samples& left, const Samples& right);

}  // namespace pack
