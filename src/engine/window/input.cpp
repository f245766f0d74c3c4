/*
 * Collects input events in a queue and turns them, once a frame, into the state that the questions
 * answer from. Post only appends to waiting_; NextFrame makes that queue the frame's events_,
 * drops those of extra fingers if multi_touch is off, and plays the rest in order onto the held
 * bits, the flags and the two positions. What is posted while a frame runs therefore shows in the
 * next one.
 */
#include "engine/window/input.h"

#include "engine/graphics/canvas.h"

namespace engine {
namespace {

// The place wraps at 32, which keeps the shift defined: 33 gives the same bit as 1.
uint32_t Bit(int place) {
  return 1u << (static_cast<uint32_t>(place) & 31u);
}

// Design points count y downward from the top, the screen upward from the bottom: design (0, 0)
// becomes (0, ScreenSize().y).
Vec2 ToScreen(Vec2 design_point) {
  return Vec2(0, ScreenSize().y) + Vec2(design_point.x, -design_point.y) * DesignScale();
}

}  // namespace

Input& Input::Get() {
  static Input input;
  return input;
}

void Input::Post(InputEvent event) {
  waiting_.push_back(std::move(event));
}

void Input::Reset() {
  *this = {};
}

void Input::Interrupt() {
  // Presses still waiting count as held, since they would go down next frame with perhaps nothing
  // to end them; the Cancel lands behind them in the queue.
  uint32_t held = pointers_held_;
  for (const InputEvent& event : waiting_)
    if (event.kind == InputEvent::Kind::Press) held |= Bit(event.pointer);
  for (int pointer = 0; pointer < 32; ++pointer)
    if (held >> pointer & 1)
      Post({.kind = InputEvent::Kind::Cancel, .pointer = pointer, .position = position_});
  for (int key = 0; key < static_cast<int>(Key::Count); ++key)
    if (keys_held_ & Bit(key)) Post({.kind = InputEvent::Kind::KeyUp, .key = static_cast<Key>(key)});
}

void Input::NextFrame() {
  events_.clear();
  std::swap(events_, waiting_);
  uint32_t first = pointers_held_;  // what comes from others while it is down, nobody hears
  if (!multi_touch)
    std::erase_if(events_, [&](const InputEvent& event) {
      using Kind = InputEvent::Kind;
      const uint32_t bit = Bit(event.pointer);
      if (event.kind >= Kind::Wheel) return false;
      // While a pointer holds, only its own events pass; while none does, a finger must begin with
      // Press, though the mouse may move freely. Press 1, Press 2, Release 1, Move 2 leaves just
      // Press 1 and Release 1.
      if (first ? !(first & bit) : event.pointer > 0 && event.kind != Kind::Press) return true;
      if (event.kind != Kind::Move) first = event.kind == Kind::Press ? first | bit : first & ~bit;
      return false;
    });
  keys_down_ = 0;
  // The flags tell of one frame only, while the held bits carry over. A Click sets both flags in
  // the same frame and ends with its pointer no longer held.
  pressed_ = released_ = false;
  for (const InputEvent& event : events_) {
    switch (event.kind) {
      case InputEvent::Kind::Press:
        pointers_held_ |= Bit(event.pointer);
        pressed_ = true;
        position_ = touched_ = event.position;
        break;
      case InputEvent::Kind::Move:
        position_ = event.position;
        if (pointers_held_ & Bit(event.pointer)) touched_ = event.position;
        break;
      case InputEvent::Kind::Release:
        position_ = touched_ = event.position;
        [[fallthrough]];
      case InputEvent::Kind::Cancel:
        pointers_held_ &= ~Bit(event.pointer);
        released_ = true;
        break;
      case InputEvent::Kind::KeyDown:
        keys_down_ |= Bit(static_cast<int>(event.key));
        keys_held_ |= Bit(static_cast<int>(event.key));
        break;
      case InputEvent::Kind::KeyUp:
        keys_held_ &= ~Bit(static_cast<int>(event.key));
        break;
      default:
        break;
    }
  }
}

bool Input::KeyDown(Key key) const {
  return keys_down_ & Bit(static_cast<int>(key));
}

bool Input::KeyHeld(Key key) const {
  return keys_held_ & Bit(static_cast<int>(key));
}

Vec2 Input::PointerPosition() const {
  return position_;
}

Vec2 Input::TouchPosition() const {
  return touched_;
}

bool Input::PointerHeld() const {
  return pointers_held_ != 0;
}

bool Input::PointerPressed() const {
  return pressed_;
}

bool Input::PointerReleased() const {
  return released_;
}

void Input::Press(Vec2 design_point, int pointer) {
  Post({.kind = InputEvent::Kind::Press, .pointer = pointer, .position = ToScreen(design_point)});
}

void Input::Move(Vec2 design_point, int pointer) {
  Post({.kind = InputEvent::Kind::Move, .pointer = pointer, .position = ToScreen(design_point)});
}

void Input::Release(Vec2 design_point, int pointer) {
  Post({.kind = InputEvent::Kind::Release, .pointer = pointer, .position = ToScreen(design_point)});
}

void Input::Click(Vec2 design_point) {
  Press(design_point);
  Release(design_point);
}

void Input::Type(std::string text) {
  Post({.kind = InputEvent::Kind::Text, .text = std::move(text)});
}

void Input::Tap(Key key) {
  Post({.kind = InputEvent::Kind::KeyDown, .key = key});
  Post({.kind = InputEvent::Kind::KeyUp, .key = key});
}

void Input::StartText(Rect caret) {
  takes_text_ = true;
  caret_ = caret;
}

}  // namespace engine
