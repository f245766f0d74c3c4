/*
 * Cuts whole frames out of a buffer that the caller fills through Free, and makes the length
 * prefix for frames to send. What is left of an unfinished frame moves to the front, where the
 * next bytes join it.
 */
#include "net/frame_cutter.h"

#include <cstring>

namespace Game {
namespace {

int32_t ReadLength(const char* at) {
  // Unsigned, so that bytes above 127 are not sign-extended.
  const auto* bytes = reinterpret_cast<const unsigned char*>(at);
  return static_cast<int32_t>(uint32_t{bytes[0]} << 24 | uint32_t{bytes[1]} << 16 | uint32_t{bytes[2]} << 8 |
                              bytes[3]);
}

}  // namespace

std::string FrameCutter::Prefix(size_t payload) {
  // A payload of 10 gives 14, sent as 0, 0, 0, 14.
  const auto length = static_cast<uint32_t>(payload + PACK_SIZE);
  return {static_cast<char>(length >> 24), static_cast<char>(length >> 16), static_cast<char>(length >> 8),
          static_cast<char>(length)};
}

FrameCutter::Fault FrameCutter::PackMessage(size_t count, const std::function<void(std::string)>& deliver) {
  rstorage_ += count;
  size_t start = 0;
  while (rstorage_ - start >= PACK_SIZE) {
    const int32_t length = ReadLength(rbuffer_.get() + start);
    // A longer frame could never fit the buffer. A set top bit reads as negative and counts as too
    // short; exactly 4 is an empty payload.
    if (length < static_cast<int32_t>(PACK_SIZE) || static_cast<size_t>(length) > capacity_) {
      faulty_length_ = length;
      return length < static_cast<int32_t>(PACK_SIZE) ? Fault::TooShort : Fault::TooLong;
    }
    if (rstorage_ - start < static_cast<size_t>(length)) break;
    deliver(std::string(rbuffer_.get() + start + PACK_SIZE, length - PACK_SIZE));
    start += length;
  }
  rstorage_ -= start;
  // The ranges may overlap, which rules out memcpy.
  if (start > 0 && rstorage_ > 0) std::memmove(rbuffer_.get(), rbuffer_.get() + start, rstorage_);
  return Fault::None;
}

}  // namespace Game
