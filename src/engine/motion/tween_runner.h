#pragma once

#include <deque>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/motion/tween.h"

namespace engine {

/// Keeps and steps all tweens of the world that now lives. Features use the functions of tween.h.
class TweenRunner {
 public:
  enum class Motion : uint8_t {
    Value,
    Move,
    MoveLocal,
    MoveAnchored,
    Rotate,
    RotateLocal,
    Scale,
    Size,
    Color,
    GroupAlpha,
    Sequence
  };
  enum class Event : uint8_t { Start, Step, Complete, Kill };

  struct Listener {
    Event event;
    Owner owner;
    Tween::Call call;
  };
  /// A place on a sequence's timeline: a tween inside it, or a call.
  struct Entry {
    double at = 0;
    uint32_t child = ~0u;
    Owner owner;
    Tween::Call call;
    bool done = false;  // the call, in this pass
  };

  struct Record {
    uint32_t generation = 1;
    Motion motion = Motion::Value;
    Ease ease = Ease::OutQuad;
    uint8_t parts = 15;  // which numbers of `to` count
    bool ended = false;
    bool nested = false;
    bool started = false;
    bool busy = false;  // inside one of its own callbacks
    bool real_time = false;
    bool yoyo = false;
    bool whole_units = false;
    int loops = 1;
    int pass = 0;
    float delay = 0;
    double length = 0;   // of one pass
    double time = 0;     // since it was made, the delay included
    double place = -1;   // where the last move left it; below 0: not reached yet
    double inside = -1;  // sequences: the same on the timeline of one pass
    Owner subject;       // what it changes
    void* changed = nullptr;
    Owner target;  // what it belongs to
    Vec4 from{0}, to{0};
    Curve curve;
    std::string id;
    std::function<float()> get;
    std::function<void(float)> set;
    std::vector<std::unique_ptr<Listener>> listeners;
    std::vector<Entry> entries;
  };

  static TweenRunner& Get();
  ~TweenRunner();

  uint64_t Make(Motion motion);
  Record* Find(uint64_t key);
  Record& At(uint32_t index) { return records_[index]; }
  void Step(float delta, float real_delta);

  void Kill(Record& record);
  void Complete(Record& record);
  void Nest(Record& sequence, double at, Record& child, uint32_t index);
  /// Calls `visit` for every tween that runs by itself now, in the order of making.
  template <class F>
  void Each(F visit) {
    const size_t count = order_.size();
    for (size_t i = 0; i < count; ++i) {
      Record& record = records_[order_[i]];
      if (!record.ended && !record.nested) visit(record);
    }
  }
  /// Whether the tween belongs to one of those that `is` knows; see Sequence.
  template <class F>
    requires std::is_invocable_v<F, const Owner&>
  bool BelongsTo(const Record& record, F is) const {
    if ((record.target && is(record.target)) || (record.subject && is(record.subject))) return true;
    if (record.motion != Motion::Sequence || record.target) return false;
    for (const Entry& entry : record.entries)
      if (entry.child != ~0u) return BelongsTo(records_[entry.child], is);
    return false;
  }
  bool BelongsTo(const Record& record, const Tracked* target) const {
    return BelongsTo(record, [target](const Owner& owner) { return owner == target; });
  }
  bool Any() const { return !order_.empty(); }

  static double Total(const Record& record);

 private:
  void Emit(Record& record, Event event);
  void Finish(Record& record);
  void EndInside(Record& sequence);
  bool Orphaned(const Record& record) const { return record.subject.Died() || record.target.Died(); }
  /// Whether anything of it still lives.
  bool Moves(const Record& record) const;
  void Seek(Record& record, double time);
  void MoveTimeline(Record& sequence, double to);
  void PutBack(Record& record);
  void PutBackInside(Record& sequence);
  void ReadStart(Record& record);
  void Apply(Record& record, float share);
  void Reclaim(uint32_t index);

  std::deque<Record> records_;  // never moved: callbacks may make new ones
  std::vector<uint32_t> free_;
  std::vector<uint32_t> order_;  // in the order of making
  std::vector<uint32_t> ended_;  // what a step gives back at its end
};

}  // namespace engine
