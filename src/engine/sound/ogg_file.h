#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

/// Samples of each side in an Ogg Vorbis file, from its first and its last bytes; 0 when it is none, or not
/// one of 44100 Hz, left and right.
size_t OggLength(std::string_view start, std::string_view end);

/// Left and right of such a file, as long as OggLength says; empty when it cannot be read. For any thread.
std::vector<int16_t> DecodeOgg(std::string_view bytes);

}  // namespace engine
