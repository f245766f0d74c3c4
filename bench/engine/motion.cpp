/*
 * Times World::Step over 200 groups of a parent with nine children, once without tweens and once
 * with 200 endless ones. The tweens are started and run for a while before the reference is
 * measured and the loop begins.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "bench/engine/allocations.h"
#include "bench/reference.h"
#include "engine/core/component.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"

// One frame, without drawing, of 2,000 live objects of which every fourth steps and 200 are moved by tweens.
// Reference: the same steps and movements over plain arrays.

namespace {

using namespace engine;

constexpr int kObjects = 2000, kTweens = 200;

class Stepper : public Component {
 public:
  void Update() override { count += World::Get().Time.delta; }
  float count = 0;
  DESCRIBE(Stepper, Component)
};
DESCRIBED(Stepper)

struct Scene {
  World world;
  std::vector<Object*> objects;
  Scene() {
    Object* parent = nullptr;
    for (int i = 0; i < kObjects; ++i) {
      Object& object = Object::Create("thing", i % 10 ? parent : nullptr);
      if (i % 10 == 0) parent = &object;
      object.MakeRect();
      if (i % 4 == 0) object.Add<Stepper>();
      objects.push_back(&object);
    }
    world.Step(0.016f);
  }
};

void FrameOf2000Objects(benchmark::State& state) {
  Scene scene;
  // Takes objects 5, 15, 25 up to 1995: one child of each group, and none with a Stepper, as those
  // sit at multiples of four. More than 200 tweens would index past the end of the objects.
  for (int i = 0; i < state.range(0); ++i)
    MoveAnchoredTo(*scene.objects[static_cast<size_t>(i) * 10 + 5], {100, 50}, 1)
        .SetLoops(-1, Tween::Loop::Yoyo);
  // 100 steps of 0.016 make 1.6, so the tweens of length 1 have already turned round once when
  // measuring starts.
  for (int i = 0; i < 100; ++i) scene.world.Step(0.016f);

  struct Move {
    Vec2 from, to, now;
    float time;
  };
  // One number for each Stepper: 2000 / 4 = 500.
  std::vector<float> counts(kObjects / 4);
  std::vector<Move> moves(static_cast<size_t>(state.range(0)), {{0, 0}, {100, 50}, {0, 0}, 0});
  const AllocationCount count(state);
  const Reference reference(state, [&] {
    for (float& each : counts) each += 0.016f;
    for (Move& move : moves) {
      // A movement lasts 1, so its time is also the progress given to the ease. 0.992 + 0.016
      // would pass 1 and starts over at 0.
      move.time = move.time + 0.016f > 1 ? 0 : move.time + 0.016f;
      move.now = move.from + (move.to - move.from) * ApplyEase(Ease::OutQuad, move.time);
    }
    benchmark::DoNotOptimize(counts.data());
    benchmark::DoNotOptimize(moves.data());
    benchmark::ClobberMemory();
  });
  for (auto _ : state) scene.world.Step(0.016f);
}
BENCHMARK(FrameOf2000Objects)->Arg(0)->Arg(kTweens)->Unit(benchmark::kMicrosecond);

}  // namespace
