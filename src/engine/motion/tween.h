#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/object.h"
#include "engine/core/routine.h"
#include "engine/motion/curve.h"
#include "engine/motion/ease.h"

namespace engine {

class CanvasGroup;
class Drawable;
class Image;
class Text;

/// A change over time that runs by itself once made:
///
///   MoveLocalTo(*card, {0, 40, 0}, 0.2f).SetEase(Ease::OutExpo).SetId("Zoom_7").OnComplete(this, Land);
///
///   co_await FadeTo(*group, 0, 0.3f);
///
/// This class is only a handle: copies mean the same tween, letting go of it changes nothing, and after the
/// end every call on it does nothing. Start values are read when the tween starts, after its delay. Follows
/// game time unless told otherwise. Steps after all updates, in the order of making: of two that drive one
/// value the later one wins. Starting one never stops another.
///
/// Ends: naturally (OnComplete, then OnKill), killed (OnKill alone), killed with completion (jumps to its end
/// values, OnComplete, OnKill), or silently without any call when its target is gone. A callback is left out
/// when its owner is gone; with owner {} it always runs.
class Tween {
 public:
  using Call = std::function<void()>;
  enum class Loop : uint8_t { Restart, Yoyo };  // yoyo: every second pass runs backwards

  Tween() = default;

  Tween& SetEase(Ease ease);    // OutQuad unless told, Linear for sequences
  Tween& SetEase(Curve curve);  // over 0..1
  Tween& SetDelay(float seconds);
  /// -1: until killed. The delay counts once.
  Tween& SetLoops(int count, Loop loop = Loop::Restart);
  /// Many may share one.
  Tween& SetId(std::string_view id);
  /// What it belongs to, for KillTweens and the silent end; set already where a tween changes an object.
  Tween& SetTarget(const Tracked& target);
  Tween& SetRealTime(bool real = true);
  /// Places, sizes and plain numbers move in whole steps.
  Tween& SetWholeUnits(bool whole = true);

  Tween& OnStart(Owner owner, Call call);     // once, after the delay, before start values are read
  Tween& OnStep(Owner owner, Call call);      // after every change of the value, the last one included
  Tween& OnComplete(Owner owner, Call call);  // natural end and Complete()
  Tween& OnKill(Owner owner, Call call);      // every end but the silent one

  bool Running() const;  // waiting for its delay included
  void Kill();           // stops where it stands
  void Complete();       // jumps to the end; endless ones just stop

  // A routine that awaits a tween goes on after any of its ends.
  bool await_ready() const { return !Running(); }
  void await_suspend(Routine::Frame frame) const;
  void await_resume() const {}

  explicit Tween(uint64_t key) : key_(key) {}  // for the functions below

 protected:
  friend class Sequence;
  Tween& Listen(int event, Owner owner, Call call);
  uint64_t key_ = 0;
};

/// Tweens, waits and calls on one timeline, which runs by itself like a tween. Everything set on it (ease,
/// loops, id, callbacks) counts for the whole: an ease bends the timeline, on top of the eases inside.
///
///   Sequence pop;
///   pop.Append(ScaleTo(tile, 1.1f, 0.2f)).Append(ScaleTo(tile, 1, 0.1f)).CallAt(0.1f, this, [this] { ... });
///   pop.SetId("pop");
///
/// What is added must be fresh, and belongs to the sequence from then on: its delay becomes part of the
/// timeline, its id no longer counts. Add everything before the sequence first steps. An empty one still
/// keeps its delay and completes. A tween inside whose object is gone is skipped and the rest goes on; the
/// whole ends silently only with a target of its own; an endless one also when all in it is gone. Without
/// one, KillTweens finds it by the target of its first tween.
class Sequence : public Tween {
 public:
  Sequence();
  Sequence& Append(Tween tween);            // at the end
  Sequence& Join(Tween tween);              // together with the one added last
  Sequence& Insert(float at, Tween tween);  // at this time, whatever else runs then
  Sequence& Wait(float seconds);            // at the end
  Sequence& Then(Owner owner, Call call);   // at the end
  Sequence& CallAt(float at, Owner owner, Call call);
  float Length() const;

 private:
  float last_ = 0;  // where the one added last begins
};

// --- any value. The owner is the target: the tween ends silently with it.
Tween ValueTo(const Tracked& owner, std::function<float()> get, std::function<void(float)> set, float to,
              float seconds);
/// For values of no scene object, such as a volume: ends only by itself or when killed.
Tween ValueTo(std::function<float()> get, std::function<void(float)> set, float to, float seconds);

// --- place. The target is the object.
enum class Axis : uint8_t { X, Y, Z };
Tween MoveTo(Object& object, Vec3 position, float seconds);  // in the world
Tween MoveTo(Object& object, Axis axis, float to, float seconds);
Tween MoveLocalTo(Object& object, Vec3 position, float seconds);
Tween MoveLocalTo(Object& object, Axis axis, float to, float seconds);
Tween MoveAnchoredTo(Object& object, Vec2 position, float seconds);
Tween MoveAnchoredTo(Object& object, Axis axis, float to, float seconds);
Tween RotateTo(Object& object, Vec3 degrees, float seconds);  // in the world; both the shortest way
Tween RotateLocalTo(Object& object, Vec3 degrees, float seconds);
Tween ScaleTo(Object& object, Vec3 scale, float seconds);
Tween ScaleTo(Object& object, float scale, float seconds);
Tween SizeTo(Object& object, Vec2 size, float seconds);

struct Shake {
  float strength = 1;     // in the object's local units
  int vibrato = 10;       // swings per second
  float randomness = 90;  // degrees by which each swing may leave the line of the last one
  bool fade_out = true;
  bool whole_units = false;  // every place on its way is a whole one; SetWholeUnits does not help here
};
/// Swings about the local position and ends exactly there.
Tween ShakeLocal(Object& object, float seconds, Shake shake = {});

// --- looks. The target is the component.
Tween FadeTo(Drawable& drawable, float alpha, float seconds);
Tween FadeTo(CanvasGroup& group, float alpha, float seconds);
Tween FillTo(Image& image, float amount, float seconds);
/// Shows the text letter by letter; tags count as nothing and never show. In 0 seconds: at once. After any
/// end the whole text stands there.
Tween TypeText(Text& text, std::string content, float seconds);

// --- by id or target, in the order of making
bool IsTweening(std::string_view id);
bool IsTweening(const Object& target);
bool IsTweening(const Component& target);
void KillTweens(std::string_view id, bool complete = false);
/// An object's tweens are its own and those of its components.
void KillTweens(const Object& target, bool complete = false);
void KillTweens(const Component& target, bool complete = false);
/// Also those of everything below it, without any callback: for views that go back to a pool.
void DropTweens(const Object& root);
size_t TweenCount();

}  // namespace engine
