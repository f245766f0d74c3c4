#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

namespace Game {

/// Turns the received byte stream into frames: a big-endian length that counts its own 4 bytes, then the
/// payload; nothing between frames.
class FrameCutter {
 public:
  enum class Fault { None, TooShort, TooLong };

  /// `capacity` is also the length of the longest frame.
  explicit FrameCutter(size_t capacity) : rbuffer_(new char[capacity]), capacity_(capacity) {}

  /// Where the next bytes belong. Never empty while the stream is sound.
  std::span<char> Free() { return {rbuffer_.get() + rstorage_, capacity_ - rstorage_}; }

  /// `count` more bytes stand in Free(): hands on every frame that is complete now, in order.
  /// After a fault, which also has ended the stream, nothing more may be added.
  Fault PackMessage(size_t count, const std::function<void(std::string payload)>& deliver);

  /// The length that the latest fault complained about.
  int32_t FaultyLength() const { return faulty_length_; }

  static constexpr size_t PACK_SIZE = 4;
  /// The 4 bytes that stand in front of a payload of this size.
  static std::string Prefix(size_t payload);

 private:
  std::unique_ptr<char[]> rbuffer_;
  size_t capacity_;
  size_t rstorage_ = 0;  // received, not yet cut
  int32_t faulty_length_ = 0;
};

}  // namespace Game
