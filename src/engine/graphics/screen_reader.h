#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Finished frames as pictures of one size, without ever waiting for the graphics device: each arrives some
/// frames after it was asked for, in order. Lives no longer than the renderer.
class ScreenReader {
 public:
  ScreenReader(int width, int height);
  ~ScreenReader();
  ScreenReader(const ScreenReader&) = delete;

  /// Wants the frame that has just been drawn; false while too many are on their way.
  bool Ask(int64_t number);
  struct Picture {
    int64_t number = -1;          // as it was asked for; -1: none has arrived
    std::vector<uint8_t> pixels;  // RGBA, first row on top
  };
  /// The oldest one that has arrived.
  Picture Take();

 private:
  struct Slot {
    uint32_t buffer = 0;
    void* fence = nullptr;
    int64_t number = 0;
  };
  const int width_, height_;
  uint32_t frame_buffer_ = 0, picture_ = 0;
  std::vector<Slot> free_;
  std::deque<Slot> coming_;
};

}  // namespace engine
