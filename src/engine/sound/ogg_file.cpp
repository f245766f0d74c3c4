/*
 * Reads the length of an Ogg Vorbis file from its first and last pages, and decodes whole files
 * from memory with vorbisfile. Just stereo at 44100 is taken; anything else gives 0 or an empty
 * result, so the caller can try another decoder.
 */
#include "engine/sound/ogg_file.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

// Low byte first: 44 AC 00 00 is 44100. Bytes beyond the end count as zero.
uint64_t Number(std::string_view bytes, size_t at, size_t count) {
  uint64_t value = 0;
  for (size_t i = 0; i < count && at + i < bytes.size(); ++i)
    value |= static_cast<uint64_t>(static_cast<uint8_t>(bytes[at + i])) << (8 * i);
  return value;
}

/// Hands the next bytes to the library and steps over them.
size_t ReadOn(void* to, size_t size, size_t count, void* source) {
  auto& rest = *static_cast<std::string_view*>(source);
  const size_t bytes = std::min(size * count, rest.size());
  std::memcpy(to, rest.data(), bytes);
  rest.remove_prefix(bytes);
  return bytes / size;
}

}  // namespace

size_t OggLength(std::string_view start, std::string_view end) {
  constexpr size_t kFirstPacket = 28;
  if (!start.starts_with("OggS") || start.size() < kFirstPacket ||
      start.substr(kFirstPacket, 7) != "\1vorbis")
    return 0;
  if (Number(start, kFirstPacket + 11, 1) != 2 || Number(start, kFirstPacket + 12, 4) != 44100) return 0;
  // The last page tells at its byte 6 how many samples per side have passed by its end.
  const size_t last_page = end.rfind("OggS");
  return last_page == end.npos ? 0 : Number(end, last_page + 6, 8);
}

std::vector<int16_t> DecodeOgg(std::string_view bytes) {
  const size_t length = OggLength(bytes, bytes);
  constexpr size_t kMostInAByte = 4096;  // silence; more is a damaged length
  // Refused before memory is taken: 1000 bytes that claim 5000000 samples give 1220, which is more
  // than 1000.
  if (length == 0 || length / kMostInAByte > bytes.size()) return {};
  OggVorbis_File file;
  if (ov_open_callbacks(&bytes, &file, nullptr, 0, {&ReadOn, nullptr, nullptr, nullptr}) != 0) return {};
  std::vector<int16_t> samples(2 * length);
  auto* at = reinterpret_cast<char*>(samples.data());
  char* const end = at + samples.size() * sizeof(int16_t);
  constexpr int kLittleEndian = 0, kBytes = 2, kSigned = 1;
  for (long count = 1; count > 0 && at < end; at += std::max(count, 0L))
    count = ov_read(&file, at, static_cast<int>(std::min<std::ptrdiff_t>(end - at, 1 << 20)), kLittleEndian,
                    kBytes, kSigned, nullptr);
  ov_clear(&file);
  // A decode that falls short gives nothing rather than a sound that ends in silence.
  return at == end ? std::move(samples) : std::vector<int16_t>();
}

}  // namespace engine
