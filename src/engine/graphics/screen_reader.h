#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "engine/core/math.h"

namespace engine {

/// Finished frames as pictures of one size, without ever waiting for the graphics device: each arrives some
/// frames after it was asked for, in order. Lives no longer than the renderer.
///
/// The device first keeps a small copy of the frame, and hands it out once it is drawn: devices that draw on
/// the processor would finish the frame at once for whoever reads it.
class ScreenReader {
 public:
  ScreenReader(int width, int height);
  ~ScreenReader();
  ScreenReader(const ScreenReader&) = delete;

  /// Wants the frame that has just been drawn; false while too many are on their way.
  bool Ask(int64_t number);
  struct Picture {
    int64_t number = -1;          // as it was asked for
    std::vector<uint8_t> pixels;  // RGBA, first row on top
  };
  /// The oldest one that has arrived, in the memory that `picture` has; false when there is none.
  bool Take(Picture& picture);

 private:
  struct Slot {
    uint32_t frame_buffer = 0, picture = 0, buffer = 0;
    void* fence = nullptr;  // of the last step that the device was told
    int64_t number = 0;
    bool handed_out = false;  // from the picture into the buffer
  };
  bool IsDone(Slot& slot) const;
  void HandOut(Slot& slot) const;

  const int width_, height_;
  std::vector<Slot> free_;
  std::deque<Slot> coming_;
};

}  // namespace engine
