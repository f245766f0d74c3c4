/*
 * Turns the pointer flags and `interactable` into one state, and shows that state in each
 * LateUpdate as a picture, a label colour and a sinking depth. Subclasses change the look through
 * Picture and LabelColor, while the motion stays here. A change between pressed and not pressed
 * restarts the clock of the motion.
 */
#include "engine/ui/selectable.h"

#include <algorithm>

#include "engine/core/object.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/motion/ease.h"

namespace engine {

DESCRIBED(Selectable)
namespace {

constexpr float kPressTime = 0.06f, kReleaseTime = 0.12f;
constexpr float kOvershoot = 0.08f;

}  // namespace

Selectable::State Selectable::CurrentState() const {
  // The order is the rank: a widget disabled while held shows as disabled and comes up again.
  if (!interactable) return State::Disabled;
  if (pressed_) return State::Pressed;
  return hovered_ ? State::Highlighted : State::Normal;
}

SpritePtr Selectable::Picture(State state) const {
  switch (state) {
    case State::Highlighted:
      return highlighted_sprite;
    case State::Pressed:
      return pressed_sprite;
    case State::Disabled:
      return disabled_sprite;
    default:
      return nullptr;
  }
}

Color Selectable::LabelColor(State state) const {
  return state == State::Disabled ? disabled_label : Color::Clear;
}

void Selectable::ColorLabel(Color color) {
  if (color.a > 0) {
    // The own colour is saved on the first change only; going from one state colour to another
    // must not overwrite it.
    if (!std::exchange(colored_, true)) label_ = Label->color;
    Label->color = color;
  } else if (std::exchange(colored_, false)) {
    Label->color = label_;
  }
}

void Selectable::OnDisable() {
  pressed_ = hovered_ = down_ = false;
  // One second is longer than both motions, so none goes on after enabling. The depth is put back
  // here.
  time_ = 1;
  if (depth_ != 0) Sink(0);
}

void Selectable::LateUpdate() {
  const State state = CurrentState();
  if (Image* image = target ? target.Get() : Get<Image>()) {
    SpritePtr picture = Picture(state);
    if (image->override_sprite != picture) image->override_sprite = std::move(picture);
  }
  if (Label) ColorLabel(LabelColor(state));
  if (sink <= 0) return;
  const bool down = state == State::Pressed;
  if (down != down_) {
    down_ = down;
    time_ = 0;
  }
  const float length = down ? kPressTime : kReleaseTime;
  // Tested before the time is added, so the last step still runs with a share of 1 and leaves the
  // exact end depth.
  if (time_ > length) return;
  time_ += World::Get().Time.real_delta;
  const float share = std::min(time_ / length, 1.f);
  // Comes up a little too far before it rests.
  const float up = ApplyEase(Ease::OutQuad, share) + kOvershoot * 4 * share * (1 - share);
  // At 0.88 of the release `up` is about 1.019, so with a sink of 4 it stands some 0.08 above its
  // rest.
  Sink(sink * (down ? ApplyEase(Ease::OutQuad, share) : 1 - up));
}

void Selectable::Sink(float depth) {
  depth_ = depth;
  Nudge& nudge = Object().GetOrAdd<Nudge>();
  nudge.by = Vec2(0, -depth);
  nudge.itself = !pressed_sprite;
}

}  // namespace engine
