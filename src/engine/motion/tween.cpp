/*
 * Builds tweens as records in the TweenRunner and hands out handles that find their record by key.
 * The factories fill a record with a motion, a target and a length, and the setters change it
 * afterwards, or do nothing once it is gone. A Sequence is a tween itself that takes in others at
 * given times, and it must be put together before it starts. The functions at the end go through
 * the runner's records to ask about tweens, end them or drop them, chosen by id or by what they
 * belong to.
 */
#include "engine/motion/tween.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "engine/motion/tween_runner.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

using Record = TweenRunner::Record;
using Motion = TweenRunner::Motion;

// The key goes into the handle that is returned; the record is for filling in at once.
struct Made {
  uint64_t key;
  Record& record;
};

Made Make(Motion motion, const Tracked* subject, void* changed, float seconds) {
  TweenRunner& runner = TweenRunner::Get();
  const uint64_t key = runner.Make(motion);
  // Found without a test, as the key has just been made.
  Record& record = *runner.Find(key);
  record.subject = subject;
  record.changed = changed;
  record.length = std::max(seconds, 0.0f);
  return {key, record};
}

// parts is a mask with one bit for each component of `to`; 15 stands for all four.
Made Make(Motion motion, Object& object, Vec4 to, float seconds, int parts = 15) {
  const Made made = Make(motion, &object, &object, seconds);
  made.record.to = to;
  made.record.parts = static_cast<uint8_t>(parts);
  return made;
}

// The quaternion travels in the Vec4 that other motions use for positions, with w last.
Vec4 Turn(Vec3 degrees) {
  const Quat turn = FromEuler(degrees);
  return {turn.x, turn.y, turn.z, turn.w};
}

int Part(Axis axis) {
  return 1 << static_cast<int>(axis);
}

/// None once the tween has ended.
Record* Of(uint64_t key) {
  // Key 0 and a world that is gone are answered before the runner is asked. The handle's methods
  // pass through here, which is why they may still be called after the end.
  return key && World::Exists() ? TweenRunner::Get().Find(key) : nullptr;
}

}  // namespace

Tween& Tween::SetEase(Ease ease) {
  if (Record* record = Of(key_)) {
    record->ease = ease;
    // Drops a curve set earlier, so that the ease chosen last does not stand beside it.
    record->curve = {};
  }
  return *this;
}

Tween& Tween::SetEase(Curve curve) {
  if (Record* record = Of(key_)) record->curve = std::move(curve);
  return *this;
}

Tween& Tween::SetDelay(float seconds) {
  if (Record* record = Of(key_)) record->delay = std::max(seconds, 0.0f);
  return *this;
}

Tween& Tween::SetLoops(int count, Loop loop) {
  if (Record* record = Of(key_)) {
    // Any negative count becomes -1 and 0 becomes 1, so a tween runs at least once.
    record->loops = count < 0 ? -1 : std::max(count, 1);
    record->yoyo = loop == Loop::Yoyo;
  }
  return *this;
}

Tween& Tween::SetId(std::string_view id) {
  if (Record* record = Of(key_)) record->id = id;
  return *this;
}

Tween& Tween::SetTarget(const Tracked& target) {
  if (Record* record = Of(key_)) record->target = target;
  return *this;
}

Tween& Tween::SetRealTime(bool real) {
  if (Record* record = Of(key_)) record->real_time = real;
  return *this;
}

Tween& Tween::SetWholeUnits(bool whole) {
  if (Record* record = Of(key_)) record->whole_units = whole;
  return *this;
}

Tween& Tween::Listen(int event, Owner owner, Call call) {
  if (Record* record = Of(key_)) {
    // An empty call adds no listener.
    if (call)
      record->listeners.push_back(std::make_unique<TweenRunner::Listener>(
          static_cast<TweenRunner::Event>(event), std::move(owner), std::move(call)));
  }
  return *this;
}

Tween& Tween::OnStart(Owner owner, Call call) {
  return Listen(static_cast<int>(TweenRunner::Event::Start), std::move(owner), std::move(call));
}
Tween& Tween::OnStep(Owner owner, Call call) {
  return Listen(static_cast<int>(TweenRunner::Event::Step), std::move(owner), std::move(call));
}
Tween& Tween::OnComplete(Owner owner, Call call) {
  return Listen(static_cast<int>(TweenRunner::Event::Complete), std::move(owner), std::move(call));
}
Tween& Tween::OnKill(Owner owner, Call call) {
  return Listen(static_cast<int>(TweenRunner::Event::Kill), std::move(owner), std::move(call));
}

bool Tween::Running() const {
  return Of(key_);
}

void Tween::Kill() {
  if (Record* record = Of(key_)) TweenRunner::Get().Kill(*record);
}

void Tween::Complete() {
  if (Record* record = Of(key_)) TweenRunner::Get().Complete(*record);
}

void Tween::await_suspend(Routine::Frame frame) const {
  // Waits on a copy of the handle and asks only whether its record can still be found, so a tween
  // that was killed releases the routine just like one that was completed.
  WaitFor ends{{[tween = *this] { return !tween.Running(); }}};
  ends.await_suspend(frame);
}

// ---------------------------------------------------------------------------------------------- sequences

Sequence::Sequence() : Tween(TweenRunner::Get().Make(Motion::Sequence)) {}

// Places a tween at a time of the sequence. It refuses, with a log entry and no change, a tween
// that has ended, has started or is nested already, the sequence itself, and anything once the
// sequence has started.
Sequence& Sequence::Insert(float at, Tween tween) {
  TweenRunner& runner = TweenRunner::Get();
  if (Record* record = Of(key_)) {
    Record* child = runner.Find(tween.key_);
    if (!child || child == record || child->nested || child->started || record->started) {
      LogError("A sequence takes only fresh tweens, before it has begun");
      return *this;
    }
    // Remembered for Join, which starts its tween together with the one placed last.
    last_ = std::max(at, 0.0f);
    runner.Nest(*record, last_, *child, static_cast<uint32_t>(tween.key_));
  }
  return *this;
}

Sequence& Sequence::Append(Tween tween) {
  return Insert(Length(), tween);
}

Sequence& Sequence::Join(Tween tween) {
  return Insert(last_, tween);
}

Sequence& Sequence::Wait(float seconds) {
  if (Record* record = Of(key_)) {
    // The wait counts as the last thing placed. With a length of 1, Wait(0.5) makes it 1.5: a Join
    // then begins at 1 and an Append at 1.5.
    last_ = static_cast<float>(record->length);
    record->length += std::max(seconds, 0.0f);
  }
  return *this;
}

// Leaves last_ alone, so a Join after it still goes with the tween or wait before the call.
Sequence& Sequence::CallAt(float at, Owner owner, Call call) {
  if (Record* record = Of(key_)) {
    TweenRunner::Entry entry;
    entry.at = std::max(at, 0.0f);
    entry.owner = std::move(owner);
    entry.call = std::move(call);
    // A call beyond the end lengthens the sequence so that its time lies within.
    record->length = std::max(record->length, entry.at);
    // Keeps the entries sorted by time; upper_bound puts a new one behind those of the same time,
    // in the order they were added.
    const auto place = std::upper_bound(record->entries.begin(), record->entries.end(), entry.at,
                                        [](double time, const auto& other) { return time < other.at; });
    record->entries.insert(place, std::move(entry));
  }
  return *this;
}

Sequence& Sequence::Then(Owner owner, Call call) {
  return CallAt(Length(), std::move(owner), std::move(call));
}

float Sequence::Length() const {
  if (Record* record = Of(key_)) return static_cast<float>(record->length);
  return 0;
}

// ------------------------------------------------------------------------------------------- what changes

Tween ValueTo(const Tracked& owner, std::function<float()> get, std::function<void(float)> set, float to,
              float seconds) {
  // The overload without an owner makes the record; the owner is then set as its target.
  const Tween tween = ValueTo(std::move(get), std::move(set), to, seconds);
  return Tween(tween).SetTarget(owner);
}

Tween ValueTo(std::function<float()> get, std::function<void(float)> set, float to, float seconds) {
  // There is neither subject nor changed object here: the record reaches what it alters through
  // get and set alone.
  const auto [key, record] = Make(Motion::Value, nullptr, nullptr, seconds);
  record.get = std::move(get);
  record.set = std::move(set);
  record.to.x = to;
  return Tween(key);
}

Tween MoveTo(Object& object, Vec3 position, float seconds) {
  return Tween(Make(Motion::Move, object, Vec4(position, 0), seconds).key);
}
Tween MoveTo(Object& object, Axis axis, float to, float seconds) {
  // The value fills all components and the mask picks the one of this axis, so the other axes are
  // left out of the tween.
  return Tween(Make(Motion::Move, object, Vec4(to), seconds, Part(axis)).key);
}
Tween MoveLocalTo(Object& object, Vec3 position, float seconds) {
  return Tween(Make(Motion::MoveLocal, object, Vec4(position, 0), seconds).key);
}
Tween MoveLocalTo(Object& object, Axis axis, float to, float seconds) {
  return Tween(Make(Motion::MoveLocal, object, Vec4(to), seconds, Part(axis)).key);
}
Tween MoveAnchoredTo(Object& object, Vec2 position, float seconds) {
  return Tween(Make(Motion::MoveAnchored, object, Vec4(position, 0, 0), seconds).key);
}
Tween MoveAnchoredTo(Object& object, Axis axis, float to, float seconds) {
  return Tween(Make(Motion::MoveAnchored, object, Vec4(to), seconds, Part(axis)).key);
}
Tween RotateTo(Object& object, Vec3 degrees, float seconds) {
  return Tween(Make(Motion::Rotate, object, Turn(degrees), seconds).key);
}
Tween RotateLocalTo(Object& object, Vec3 degrees, float seconds) {
  return Tween(Make(Motion::RotateLocal, object, Turn(degrees), seconds).key);
}
Tween ScaleTo(Object& object, Vec3 scale, float seconds) {
  return Tween(Make(Motion::Scale, object, Vec4(scale, 0), seconds).key);
}
Tween ScaleTo(Object& object, float scale, float seconds) {
  return ScaleTo(object, Vec3(scale), seconds);
}
Tween SizeTo(Object& object, Vec2 size, float seconds) {
  return Tween(Make(Motion::Size, object, Vec4(size, 0, 0), seconds).key);
}

// Lays out the whole path at once and then tweens a share from 0 to 1 along it. The getter does
// not read a value but notes the home position when it is called, and the setter adds the offset
// to that. The linear ease gives each swing the same time.
Tween ShakeLocal(Object& object, float seconds, Shake shake) {
  // Swings to points around the place: each about opposite to the last one, the last of them the place
  // itself.
  struct Path {
    bool whole_units;
    Vec3 home{0};
    std::vector<Vec2> points;
  };
  const auto path = std::make_shared<Path>(shake.whole_units);
  // One generator for all shakes, with its default seed, so a run of the program repeats the same
  // numbers.
  static std::minstd_rand random;
  // vibrato counts swings in a second: 10 over 0.5 seconds makes 5. At least 2 are needed to go
  // out and come back.
  const int swings = std::max(2, static_cast<int>(std::round(static_cast<float>(shake.vibrato) * seconds)));
  std::uniform_real_distribution<float> leaves(-shake.randomness, shake.randomness);
  float angle = std::uniform_real_distribution<float>(0, 360)(random);
  path->points.push_back(Vec2(0));
  // Adds one point less than there are swings; with home at both ends, 5 swings have 6 points.
  for (int i = 0; i + 1 < swings; ++i) {
    // With 5 swings the four outer points get 1, 0.8, 0.6 and 0.4 of the strength.
    const float fades = shake.fade_out ? 1 - static_cast<float>(i) / static_cast<float>(swings) : 1;
    path->points.push_back(Vec2(std::cos(glm::radians(angle)), std::sin(glm::radians(angle))) *
                           shake.strength * fades);
    // With randomness 0 the swings go exactly to and fro; otherwise the opposite direction is
    // missed by up to that many degrees.
    angle += 180 + leaves(random);
  }
  path->points.push_back(Vec2(0));
  const Ref<Object> ref = object;
  return ValueTo(
             object,
             [path, ref] {
               path->home = ref->LocalPosition();
               return 0.0f;
             },
             [path, ref](float share) {
               const float at = share * static_cast<float>(path->points.size() - 1);
               // Held at the last but one point so that last + 1 exists at share 1. With 6 points,
               // share 0.5 gives 2.5, halfway from point 2 to point 3.
               const size_t last = std::min(static_cast<size_t>(at), path->points.size() - 2);
               const Vec2 offset =
                   glm::mix(path->points[last], path->points[last + 1], at - static_cast<float>(last));
               const Vec3 place = path->home + Vec3(offset, 0);
               // The end is not rounded, so the object returns to exactly the place it had.
               ref->SetLocalPosition(path->whole_units && share < 1 ? glm::round(place) : place);
             },
             1, seconds)
      .SetEase(Ease::Linear);
}

Tween FadeTo(Drawable& drawable, float alpha, float seconds) {
  const Made made = Make(Motion::Color, &drawable, &drawable, seconds);
  made.record.to = Vec4(alpha);
  // The fourth bit alone, the alpha of the colour; red, green and blue are left out.
  made.record.parts = 8;
  return Tween(made.key);
}
Tween FadeTo(CanvasGroup& group, float alpha, float seconds) {
  const Made made = Make(Motion::GroupAlpha, &group, &group, seconds);
  made.record.to.x = alpha;
  return Tween(made.key);
}

Tween FillTo(Image& image, float amount, float seconds) {
  const Ref<Image> ref = image;
  return ValueTo(image, [ref] { return ref->fill; }, [ref](float now) { ref->fill = now; }, amount, seconds);
}

// Tweens a share from 0 to 1 and turns it into a number of letters. The text is set and measured
// when the getter is called, not here, so a delayed tween leaves the old text standing until then.
Tween TypeText(Text& text, std::string content, float seconds) {
  const Ref<Text> ref = text;
  // Shared, because begin writes the count and show reads it in a closure of its own.
  const auto letters = std::make_shared<int>(0);
  const auto begin = [ref, letters, content = std::move(content)] {
    ref->SetText(content);
    *letters = ref->Layout().Letters();
    return 0.0f;
  };
  const auto show = [ref, letters](float share) {
    // Of 10 letters, share 0.25 shows 2. At the end -1 takes the place of a count.
    ref->letters = share < 1 ? static_cast<int>(share * static_cast<float>(*letters)) : -1;
  };
  // Being killed halfway also calls show(1), so the text is not left cut off.
  return ValueTo(text, begin, show, 1, seconds).SetEase(Ease::Linear).OnKill(text, [show] { show(1); });
}

// -------------------------------------------------------------------------------------- by id and target

bool IsTweening(std::string_view id) {
  bool found = false;
  TweenRunner::Get().Each([&](const Record& record) { found |= record.id == id; });
  return found;
}

void KillTweens(std::string_view id, bool complete) {
  // An empty id selects nothing, rather than matching records whose id is empty.
  if (id.empty()) return;
  TweenRunner& runner = TweenRunner::Get();
  runner.Each([&](Record& record) {
    if (record.id == id) complete ? runner.Complete(record) : runner.Kill(record);
  });
}

namespace {

// Visits the tweens of an object and of its components.
template <class F>
void EachOf(const Object& object, F visit) {
  const TweenRunner& runner = TweenRunner::Get();
  TweenRunner::Get().Each([&](Record& record) {
    bool belongs = runner.BelongsTo(record, &object);
    for (const Component* component : object.Components())
      belongs = belongs || runner.BelongsTo(record, component);
    // Visited once, however many of the components it belongs to.
    if (belongs) visit(record);
  });
}

}  // namespace

bool IsTweening(const Object& target) {
  bool found = false;
  EachOf(target, [&](const Record&) { found = true; });
  return found;
}

// Looks at this component alone, while the overload for an object also takes in the object's other
// components.
bool IsTweening(const Component& target) {
  bool found = false;
  const TweenRunner& runner = TweenRunner::Get();
  TweenRunner::Get().Each([&](const Record& record) { found |= runner.BelongsTo(record, &target); });
  return found;
}

void KillTweens(const Object& target, bool complete) {
  TweenRunner& runner = TweenRunner::Get();
  const Ref<const Object> alive = target;  // a callback may destroy it
  EachOf(target, [&](Record& record) {
    if (alive) complete ? runner.Complete(record) : runner.Kill(record);
  });
}

void KillTweens(const Component& target, bool complete) {
  TweenRunner& runner = TweenRunner::Get();
  runner.Each([&](Record& record) {
    if (runner.BelongsTo(record, &target)) complete ? runner.Complete(record) : runner.Kill(record);
  });
}

// Ends the tweens that belong to objects and components below root. It only marks their records as
// ended, where KillTweens goes through the runner's Kill or Complete.
void DropTweens(const Object& root) {
  TweenRunner& runner = TweenRunner::Get();
  // Spares the walk through the tree when there is nothing to drop.
  if (!runner.Any()) return;
  std::vector<const Tracked*> below;
  root.EachBelow([&](Object& object) {
    below.push_back(&object);
    below.insert(below.end(), object.Components().begin(), object.Components().end());
    return true;
  });
  // Sorted by address for the binary search below, which is done for the owners of each record.
  std::ranges::sort(below);
  runner.Each([&](Record& record) {
    // Passed to BelongsTo as a test on owners, so one pass over the records covers the whole tree
    // instead of one pass for each object.
    const auto is_below = [&](const Owner& owner) { return std::ranges::binary_search(below, owner.Get()); };
    if (runner.BelongsTo(record, is_below)) record.ended = true;
  });
}

size_t TweenCount() {
  size_t count = 0;
  TweenRunner::Get().Each([&](const Record&) { ++count; });
  return count;
}

}  // namespace engine
