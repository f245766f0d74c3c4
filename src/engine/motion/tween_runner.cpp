/*
 * Moves running tweens on once a frame and writes their values into objects, drawables, groups or
 * setters. A tween is a record in a slot of a deque, reached by a key made of slot and generation.
 * Step adds the frame time, Seek turns time into a pass and an eased share, and Apply writes the
 * value; for a sequence, Seek moves a timeline instead, which seeks the records inside. Callbacks
 * may kill or make tweens, so Seek and its callers look at `ended` again after them, and slots are
 * given back once the loop in Step is done.
 */
#include "engine/motion/tween_runner.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"

namespace engine {

namespace {

constexpr double kRoundingError = 1e-6;  // sums of frame times miss whole numbers by less than this

TweenRunner* g_runner = nullptr;

}  // namespace

// Makes the runner on first use and hooks it into the world's Motion phase. The system's lambda
// holds the shared pointer; g_runner only points at it, and the destructor clears it so that the
// next call makes a new runner for the world of that time.
TweenRunner& TweenRunner::Get() {
  if (!g_runner) {
    const auto runner = std::make_shared<TweenRunner>();  // lives as long as the world's list of systems
    g_runner = runner.get();
    World::Get().AddSystem(Phase::Motion, {}, [runner] {
      const Time& time = World::Get().Time;
      runner->Step(time.delta, time.real_delta);
    });
  }
  return *g_runner;
}

TweenRunner::~TweenRunner() {
  g_runner = nullptr;
}

// The key holds the generation in its upper 32 bits and the slot in the lower: generation 1 in
// slot 3 gives 0x100000003. Generations start at 1, so the key 0 of an empty handle finds nothing
// in a fresh slot.
uint64_t TweenRunner::Make(Motion motion) {
  if (free_.empty()) {
    free_.push_back(static_cast<uint32_t>(records_.size()));
    records_.emplace_back();
  }
  const uint32_t index = free_.back();
  free_.pop_back();
  order_.push_back(index);
  Record& record = records_[index];
  record.motion = motion;
  if (motion == Motion::Sequence) record.ease = Ease::Linear;
  return static_cast<uint64_t>(record.generation) << 32 | index;
}

TweenRunner::Record* TweenRunner::Find(uint64_t key) {
  const auto index = static_cast<uint32_t>(key);
  if (index >= records_.size() || records_[index].generation != key >> 32) return nullptr;
  return records_[index].ended ? nullptr : &records_[index];
}

// Goes down into a sequence first, since Step has dropped nested records from order_ and nothing
// else frees them. The raised generation makes old handles to this slot miss in Find.
void TweenRunner::Reclaim(uint32_t index) {
  Record& record = records_[index];
  for (const Entry& entry : record.entries)
    if (entry.child != ~0u) Reclaim(entry.child);
  const uint32_t generation = record.generation + 1;
  std::string id = std::move(record.id);  // keeps the room it has
  id.clear();
  record = Record();
  record.generation = generation;
  record.id = std::move(id);
  free_.push_back(index);
}

double TweenRunner::Total(const Record& record) {
  // Tested before the loops, so an endless tween of no length has a total of 0 and ends on its
  // first step.
  if (record.length <= 0) return 0;
  return record.loops < 0 ? std::numeric_limits<double>::infinity() : record.length * record.loops;
}

void TweenRunner::Nest(Record& sequence, double at, Record& child, uint32_t index) {
  child.nested = true;
  if (child.loops < 0) {
    LogWarning("An endless tween inside a sequence runs once");
    child.loops = 1;
  }
  Entry entry;
  // The child's delay is spent here and not counted again. A child at 0.2 with delay 0.1 and two
  // loops of 0.5 begins at 0.3 and stretches the sequence to at least 1.3.
  entry.at = at + child.delay;
  entry.child = index;
  // upper_bound puts an entry behind those of the same time, so they run in the order they were
  // added.
  const auto place = std::upper_bound(sequence.entries.begin(), sequence.entries.end(), entry.at,
                                      [](double time, const Entry& other) { return time < other.at; });
  sequence.length = std::max(sequence.length, entry.at + Total(child));
  sequence.entries.insert(place, std::move(entry));
}

void TweenRunner::Step(float delta, float real_delta) {
  const size_t count = order_.size();  // what callbacks make begins with the next frame
  for (size_t i = 0; i < count; ++i) {
    // The reference outlives tweens made by callbacks, because growing a deque at its end moves no
    // element; order_ may move, hence the index.
    Record& record = records_[order_[i]];
    if (record.ended || record.nested) continue;
    // Marked as ended without Finish or Kill, which is what makes this end silent.
    if (Orphaned(record) || (record.loops < 0 && !Moves(record))) {
      record.ended = true;
      continue;
    }
    record.time += record.real_time ? real_delta : delta;
    // What a frame overshoots the delay by counts for the motion: with delay 0.1 and frames of
    // 0.04, the third frame starts it at 0.02.
    const double time = record.time - record.delay;
    if (time < -kRoundingError) continue;
    Seek(record, time);
    if (!record.ended && time >= Total(record) - kRoundingError) Finish(record);
  }
  ended_.clear();
  std::erase_if(order_, [this](uint32_t index) {
    const Record& record = records_[index];
    if (record.ended && !record.nested) ended_.push_back(index);
    return record.ended || record.nested;  // a sequence keeps its own
  });
  for (const uint32_t index : ended_) Reclaim(index);
}

// Step asks this for endless tweens; those with a count of loops end by time even if all inside
// them is gone.
bool TweenRunner::Moves(const Record& record) const {
  if (Orphaned(record)) return false;
  if (record.motion != Motion::Sequence || record.entries.empty()) return true;
  bool has_tweens = false;
  for (const Entry& entry : record.entries) {
    has_tweens |= entry.child != ~0u;
    if (entry.child != ~0u ? Moves(records_[entry.child]) : static_cast<bool>(entry.owner)) return true;
  }
  // Only calls are left: those whose owners were never set go on, unless they went along with something.
  return !has_tweens &&
         std::ranges::any_of(record.entries, [](const Entry& entry) { return !entry.owner.Died(); });
}

void TweenRunner::Emit(Record& record, Event event) {
  if (record.listeners.empty()) return;
  // The old value is put back afterwards because calls nest: an OnStep that kills its tween emits
  // Kill inside Step, and the record must stay busy until the outer one returns.
  const bool outer = std::exchange(record.busy, true);
  for (size_t i = 0; i < record.listeners.size(); ++i) {
    // Listeners are held by pointer, so this reference stays good if the call adds another and the
    // vector grows.
    const Listener& listener = *record.listeners[i];
    if (listener.event == event && !listener.owner.Died()) Guard("tween callback", listener.call);
  }
  record.busy = outer;
}

void TweenRunner::Finish(Record& record) {
  // Set before the callbacks, so a Kill or Complete from within them returns at once and the tween
  // no longer counts as running.
  record.ended = true;
  Emit(record, Event::Complete);
  EndInside(record);
  Emit(record, Event::Kill);
}

void TweenRunner::Kill(Record& record) {
  if (record.ended) return;
  record.ended = true;
  if (Orphaned(record)) return;
  EndInside(record);
  Emit(record, Event::Kill);
}

// A tween that reached its end inside a sequence is not marked as ended, since a later pass may
// move it again. Its OnKill therefore comes from here, when the whole ends.
void TweenRunner::EndInside(Record& sequence) {
  for (const Entry& entry : sequence.entries)
    if (entry.child != ~0u) Kill(records_[entry.child]);
}

void TweenRunner::Complete(Record& record) {
  if (record.ended) return;
  if (record.loops < 0) return Kill(record);
  const double total = Total(record);
  // Also serves the busy case below: with the time at its end, the next Step finishes the record.
  record.time = record.delay + total;
  if (record.busy) return;  // asked from its own callback: ends with its next step
  if (Orphaned(record)) {
    record.ended = true;
    return;
  }
  Seek(record, total);
  if (!record.ended) Finish(record);
}

// Example: length 0.5, three yoyo loops, time 0.7. The pass is 1 and 0.2 lies inside it, a share
// of 0.4; the pass runs backwards, so 0.6 goes into the ease.
void TweenRunner::Seek(Record& record, double time) {
  if (!record.started) {
    record.started = true;
    Emit(record, Event::Start);
    // The start callback may have killed the tween or destroyed its object, which ReadStart would
    // then touch.
    if (record.ended || Orphaned(record)) return;
    ReadStart(record);
  }
  const double total = Total(record);
  time = std::clamp(time, 0.0, total);
  int pass = 0;
  double inside = time;
  if (record.length > 0) {
    pass = static_cast<int>((time + kRoundingError) / record.length);
    // At the very end the division gives one pass too many: 1.5 / 0.5 is 3 with three loops. Held
    // at 2, the time inside is 0.5 and the share 1, not 0.
    if (record.loops > 0) pass = std::min(pass, record.loops - 1);
    inside = std::clamp(time - pass * record.length, 0.0, record.length);
  }
  record.place = time;
  const bool back = record.yoyo && pass % 2 == 1;
  float share = record.length > 0 ? static_cast<float>(inside / record.length) : 1;
  if (back) share = 1 - share;
  const float eased = record.curve.Empty() ? ApplyEase(record.ease, share) : record.curve.At(share);
  if (record.motion != Motion::Sequence) {
    record.pass = pass;
    Apply(record, eased);
  } else {
    // Runs each finished pass to its plain end, even when one long frame skips several, so that no
    // call on the way is lost.
    for (; record.pass < pass && !record.ended; ++record.pass) {
      MoveTimeline(record, record.yoyo && record.pass % 2 == 1 ? 0 : record.length);
      if (record.ended) return;
      if (record.yoyo) {  // a call on the turning point is not repeated
        for (Entry& entry : record.entries) entry.done = std::abs(entry.at - record.inside) < kRoundingError;
      } else {
        PutBackInside(record);
      }
    }
    MoveTimeline(record, record.length * eased);
  }
  if (!record.ended) Emit(record, Event::Step);
}

/// Brings everything inside to a time of the sequence's own line, calling what lies on the way.
void TweenRunner::MoveTimeline(Record& sequence, double to) {
  const bool forward = to >= sequence.inside;
  sequence.inside = to;
  const size_t count = sequence.entries.size();
  for (size_t i = 0; i < count && !sequence.ended; ++i) {
    // Backwards the last entry goes first, so where two tweens drive one value the earlier one has
    // the final word.
    Entry& entry = sequence.entries[forward ? i : count - 1 - i];
    if (entry.child == ~0u) {
      if (entry.done || (forward ? to < entry.at - kRoundingError : to > entry.at + kRoundingError)) continue;
      entry.done = true;
      if (entry.owner.Died()) continue;
      // While busy, a Complete of this sequence from the call is put off to the next step and does
      // not enter this loop again.
      const bool outer = std::exchange(sequence.busy, true);
      Guard("call of a sequence", entry.call);
      sequence.busy = outer;
      continue;
    }
    Record& child = records_[entry.child];
    if (child.ended || Orphaned(child)) continue;
    const double time = to - entry.at;
    if (time < -kRoundingError) {
      if (child.place >= 0) PutBack(child);
      continue;
    }
    const double total = Total(child);
    // Snaps to the exact total, so the end value is reached in full and the comparison below that
    // emits Complete can hold.
    const double place = time >= total - kRoundingError ? total : std::max(time, 0.0);
    // A child resting at its end is not written again, so it does not overwrite a later tween of
    // the same value, and its Complete is not repeated.
    if (place == child.place) continue;
    Seek(child, place);
    if (!child.ended && forward && place == total) Emit(child, Event::Complete);
  }
}

/// To the values it started from, without any callback.
void TweenRunner::PutBack(Record& record) {
  if (record.ended || !record.started || Orphaned(record)) return;
  record.place = -1;
  record.pass = 0;
  record.motion == Motion::Sequence ? PutBackInside(record) : Apply(record, 0);
}

void TweenRunner::PutBackInside(Record& sequence) {
  // Last to first, because later tweens read what earlier ones left. With A from 0 to 1 and then B
  // from 1 to 2, B goes back to 1 and A to 0; the other way round would leave 1.
  for (size_t i = sequence.entries.size(); i-- > 0;) {
    Entry& entry = sequence.entries[i];
    entry.done = false;
    if (entry.child != ~0u) PutBack(records_[entry.child]);
  }
  // Below all times, so the next move counts as forward, even one to 0, and a call at 0 runs
  // again.
  sequence.inside = -1;
}

void TweenRunner::ReadStart(Record& record) {
  // Good only for the cases that use `object`; Color and GroupAlpha cast the same pointer to their
  // own type.
  auto* object = static_cast<Object*>(record.changed);
  const auto quat = [](Quat q) { return Vec4(q.x, q.y, q.z, q.w); };
  switch (record.motion) {
    case Motion::Value:
      record.from.x = 0;
      if (record.get) Guard("tween value", [&] { record.from.x = record.get(); });
      break;
    case Motion::Move:
      record.from = Vec4(object->Position(), 0);
      break;
    case Motion::MoveLocal:
      record.from = Vec4(object->LocalPosition(), 0);
      break;
    case Motion::MoveAnchored:
      record.from = Vec4(object->AnchoredPosition(), 0, 0);
      break;
    case Motion::Rotate:
      record.from = quat(object->Rotation());
      break;
    case Motion::RotateLocal:
      record.from = quat(object->LocalRotation());
      break;
    case Motion::Scale:
      record.from = Vec4(object->LocalScale(), 0);
      break;
    case Motion::Size:
      record.from = Vec4(object->Size(), 0, 0);
      break;
    case Motion::Color: {
      const Color color = static_cast<Drawable*>(record.changed)->color;
      record.from = {color.r, color.g, color.b, color.a};
      break;
    }
    case Motion::GroupAlpha:
      record.from.x = static_cast<CanvasGroup*>(record.changed)->alpha;
      break;
    case Motion::Sequence:
      break;
  }
}

void TweenRunner::Apply(Record& record, float share) {
  auto* object = static_cast<Object*>(record.changed);
  Vec4 now = record.from + (record.to - record.from) * share;
  if (record.whole_units) now = glm::round(now);
  // Takes the numbers whose bit is not set from the object as it is now. With parts 2 only y comes
  // from the tween, so another one can drive x at the same time.
  const auto only_parts = [&](Vec4 current) {
    for (int i = 0; i < 4; ++i)
      if (!(record.parts >> i & 1)) now[i] = current[i];
  };
  // Works on the stored ends and not on `now`, so whole units leave rotations alone. Quat takes w
  // first, while the vectors keep it last.
  const auto turned = [&] {
    const Vec4 &a = record.from, &b = record.to;
    return glm::slerp(Quat(a.w, a.x, a.y, a.z), Quat(b.w, b.x, b.y, b.z), share);
  };
  switch (record.motion) {
    case Motion::Value:
      if (record.set) Guard("tween value", [&] { record.set(now.x); });
      break;
    case Motion::Move:
      if (record.parts != 15) only_parts(Vec4(object->Position(), 0));
      object->SetPosition(Vec3(now));
      break;
    case Motion::MoveLocal:
      if (record.parts != 15) only_parts(Vec4(object->LocalPosition(), 0));
      object->SetLocalPosition(Vec3(now));
      break;
    case Motion::MoveAnchored:
      if (record.parts != 15) only_parts(Vec4(object->AnchoredPosition(), 0, 0));
      object->SetAnchoredPosition(Vec2(now));
      break;
    case Motion::Rotate:
      object->SetRotation(turned());
      break;
    case Motion::RotateLocal:
      object->SetLocalRotation(turned());
      break;
    case Motion::Scale:
      object->SetLocalScale(Vec3(now));
      break;
    case Motion::Size:
      object->SetSize(Vec2(now));
      break;
    case Motion::Color: {
      Color& color = static_cast<Drawable*>(record.changed)->color;
      if (record.parts != 15) only_parts({color.r, color.g, color.b, color.a});
      color = {now.x, now.y, now.z, now.w};
      break;
    }
    case Motion::GroupAlpha:
      static_cast<CanvasGroup*>(record.changed)->alpha = now.x;
      break;
    case Motion::Sequence:
      break;
  }
}

}  // namespace engine
