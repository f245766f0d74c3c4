#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/math.h"

namespace engine {

enum class Key : uint8_t {
  None,
  Back,  // the phone's own button, or Escape
  Enter,
  KeypadEnter,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Tab,
  SelectAll,  // with the platform's command key
  Copy,
  Cut,
  Paste,
  Count
};

/// One thing that the player did, in the order in which it came.
struct InputEvent {
  enum class Kind : uint8_t { Press, Move, Release, Cancel, Wheel, KeyDown, KeyUp, Text, Composition } kind;
  int pointer = 0;   // mouse 0, fingers from 1
  Vec2 position{0};  // pointers: screen pixels from the lower left corner; wheel: the turn
  Key key = Key::None;
  bool shift = false;
  std::string text;  // typed text, or what an input method is still composing
  int caret = 0;     // Composition: in characters
};

/// What the player does with mouse, fingers and keys. Main thread only.
///
/// Events wait until the next frame; all questions are about the frame that runs. Tests and the tour enter
/// events through the same door as the window.
class Input {
 public:
  static Input& Get();

  /// Makes the waiting events those of this frame. `World::Step` does it first of all.
  void NextFrame();
  void Post(InputEvent event);
  void Reset();  // nothing pressed, nothing waiting; for tests
  /// Somebody else has the screen now: what is down counts as cancelled, since its end may never be told.
  void Interrupt();

  std::span<const InputEvent> Events() const { return events_; }
  bool multi_touch = true;  // off: fingers beside the first one are ignored

  bool KeyDown(Key key) const;   // went down in this frame
  bool KeyHeld(Key key) const;   // is down
  Vec2 PointerPosition() const;  // of the latest pointer that moved
  Vec2 TouchPosition() const;    // where one was down last: a mouse may have moved on since
  bool PointerHeld() const;      // any is down
  bool PointerPressed() const;   // one went down in this frame
  bool PointerReleased() const;  // one went up in this frame

  // --- played by hand, at a point of the design (0, 0 upper left to 1560, 720)
  void Press(Vec2 design_point, int pointer = 0);
  void Move(Vec2 design_point, int pointer = 0);
  void Release(Vec2 design_point, int pointer = 0);
  void Click(Vec2 design_point);  // press and release in the next frame
  void Type(std::string text);
  void Tap(Key key);

  /// Opens the keyboard or input method; its candidates appear beside `caret` (screen pixels).
  void StartText(Rect caret);
  void StopText() { takes_text_ = false; }
  bool TakesText() const { return takes_text_; }
  Rect TextCaret() const { return caret_; }

 private:
  std::vector<InputEvent> waiting_, events_;
  uint32_t keys_held_ = 0, keys_down_ = 0;  // one bit a key
  uint32_t pointers_held_ = 0;              // one bit a pointer
  bool pressed_ = false, released_ = false;
  Vec2 position_{0}, touched_{0};
  bool takes_text_ = false;
  Rect caret_;
};

}  // namespace engine
