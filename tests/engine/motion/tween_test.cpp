/*
 * Steps a World by hand and checks what tweens, sequences, eases, curves and noise do to objects
 * and in which order callbacks come. The fixture's Watch makes a tween append its start, complete
 * and kill to one shared string, so the order across several tweens can be compared as a single
 * text. Time passes in steps of a tenth of a second unless a test asks otherwise, and the expected
 * values are worked out from the number of steps. Eases, curves and noise are plain functions of
 * their input and are tested without a world.
 */
#include "engine/motion/tween.h"

#include <gtest/gtest.h>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"
#include "engine/motion/noise.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

// The least a Drawable can be: it draws nothing, but gives the fades a colour to work on.
class Picture : public Drawable {
 public:
  void Draw(DrawList&) override {}
  DESCRIBE(Picture, Drawable)
};
DESCRIBED(Picture)

class TweenTest : public testing::Test {
 protected:
  // Inside, the named parameter is an lvalue, so the call goes to the overload below and not back
  // to this one. The returned reference may point to a temporary, so use it within the same full
  // expression.
  Tween& Watch(Tween&& tween, std::string name) { return Watch(tween, std::move(name)); }
  Tween& Watch(Tween& tween, std::string name) {
    // The name is copied into each listener because they run long after Watch has returned. The
    // empty first argument means no owner whose death would silence them.
    return tween.OnStart({}, [=, this] { calls += name + ".start "; })
        .OnComplete({}, [=, this] { calls += name + ".complete "; })
        .OnKill({}, [=, this] { calls += name + ".kill "; });
  }
  void Step(int times, float seconds = 0.1f) {
    for (int i = 0; i < times; ++i) world.Step(seconds);
  }
  // Reading also empties the record, so the next check sees only what was called since.
  std::string Take() { return std::exchange(calls, ""); }

  // Stands before `object` because members are initialised in the order of declaration, and the
  // World must exist when Object::Create runs.
  World world;
  std::string calls;
  Object& object = Object::Create("object");
};

// One way for a tween to end: `end` is run at half time, and `calls` is the whole record expected
// from first to last step.
struct End {
  const char* name;
  std::function<void(Tween&, Object&)> end;
  const char* calls;
  float x;  // where the object stands afterwards
};
class TweenEnds : public TweenTest, public testing::WithParamInterface<End> {};

TEST_P(TweenEnds, CallsItsListenersInOrder) {
  // 100 units in one second at an even pace, so the five steps before `end` bring it to 50. That
  // is the x of each row that cuts the tween off without completing it.
  Tween tween = MoveLocalTo(object, Axis::X, 100, 1).SetEase(Ease::Linear).SetId("move");
  Watch(tween, "t");
  // Tells whether the object still exists. After the row that destroys it the position must not be
  // read, so that row's x is never compared.
  const Ref<Object> still = object;
  Step(5);
  GetParam().end(tween, object);
  Step(6);
  EXPECT_EQ(calls, GetParam().calls);
  EXPECT_FALSE(tween.Running());
  EXPECT_FALSE(IsTweening("move"));
  EXPECT_EQ(TweenCount(), 0u);
  if (still) {
    EXPECT_NEAR(still->LocalPosition().x, GetParam().x, 1e-3);
  }
}

// Killing leaves the value at 50 and skips complete, while passing true jumps to 100 and calls
// complete first. Dropping calls neither complete nor kill. After one Complete, a second one and a
// Kill add no further calls.
INSTANTIATE_TEST_SUITE_P(
    Tween, TweenEnds,
    testing::Values(End{"natural", [](Tween&, Object&) {}, "t.start t.complete t.kill ", 100},
                    End{"killed", [](Tween& tween, Object&) { tween.Kill(); }, "t.start t.kill ", 50},
                    End{"killed_by_id", [](Tween&, Object&) { KillTweens("move"); }, "t.start t.kill ", 50},
                    End{"killed_by_target", [](Tween&, Object& o) { KillTweens(o); }, "t.start t.kill ", 50},
                    End{"completed_by_id", [](Tween&, Object&) { KillTweens("move", true); },
                        "t.start t.complete t.kill ", 100},
                    End{"completed_twice",
                        [](Tween& tween, Object&) { tween.Complete(), tween.Complete(), tween.Kill(); },
                        "t.start t.complete t.kill ", 100},
                    End{"dropped", [](Tween&, Object& o) { DropTweens(o); }, "t.start ", 50},
                    End{"target_gone", [](Tween&, Object& o) { o.Destroy(); }, "t.start ", 0}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(TweenTest, ReadsItsStartValueAfterItsDelay) {
  MoveLocalTo(object, {10, 0, 0}, 0.2f).SetEase(Ease::Linear).SetDelay(0.5f);
  // 0.4 s is still within the delay, so moving the object now changes the value the tween starts
  // from. At 0.6 s half of the 0.2 s has passed: halfway from 20 to 10 is 15. A start value read
  // at creation would give 5.
  Step(4);
  object.SetLocalPosition({20, 5, 0});
  Step(2);
  EXPECT_NEAR(object.LocalPosition().x, 15, 1e-3);
  Step(1);
  EXPECT_EQ(object.LocalPosition(), Vec3(10, 0, 0));
}

TEST_F(TweenTest, TurnsTheShortestWayAndKeepsTheOtherAxes) {
  // From 350 to 10 is 20 degrees by way of 360, so half time stands at 0; the long way round would
  // stand at 180. The remainder makes 359.99 and 0.01 both count as near 0.
  object.SetLocalEuler({0, 0, 350});
  RotateLocalTo(object, {0, 0, 10}, 1).SetEase(Ease::Linear);
  // Two tweens move the same position at once. Each may write only its own axis, or the later one
  // would undo the other's step.
  MoveLocalTo(object, Axis::X, 8, 1).SetEase(Ease::Linear);
  MoveLocalTo(object, Axis::Y, 4, 1).SetEase(Ease::Linear);
  Step(5);
  EXPECT_NEAR(std::remainder(object.LocalEuler().z, 360), 0, 0.01);
  EXPECT_NEAR(object.LocalPosition().x, 4, 1e-4);
  EXPECT_NEAR(object.LocalPosition().y, 2, 1e-4);
}

TEST_F(TweenTest, FollowsGameTimeUnlessToldOtherwise) {
  // Five steps are 0.5 s of real time but only 0.25 s of game time, hence 0.25 for the scaled
  // value and 0.5 for the real one.
  world.Time.scale = 0.5f;
  float scaled = 0, real = 0;
  ValueTo([&] { return scaled; }, [&](float v) { scaled = v; }, 1, 1).SetEase(Ease::Linear);
  ValueTo([&] { return real; }, [&](float v) { real = v; }, 1, 1).SetEase(Ease::Linear).SetRealTime();
  Step(5);
  EXPECT_NEAR(scaled, 0.25f, 1e-5);
  EXPECT_NEAR(real, 0.5f, 1e-5);
}

TEST_F(TweenTest, LoopsRestartOrRunBack) {
  float value = 0;
  std::vector<int> seen;
  const auto make = [&] {
    // The start is a constant 0 so that each run covers 0 to 4 in four steps. Rounding hides the
    // small errors of summed float time.
    return ValueTo([&] { return 0.0f; }, [&](float v) { seen.push_back(static_cast<int>(std::lround(v))); },
                   4, 0.4f)
        .SetEase(Ease::Linear);
  };
  Watch(make().SetLoops(2, Tween::Loop::Yoyo), "yoyo");
  Step(8);
  // The turning point 4 is seen once, and the way back ends at the start value 0. The listeners
  // are called once for both runs together, not once per run.
  EXPECT_EQ(seen, (std::vector<int>{1, 2, 3, 0 + 4, 3, 2, 1, 0}));
  EXPECT_EQ(Take(), "yoyo.start yoyo.complete yoyo.kill ");
  seen.clear();
  Tween endless = make().SetLoops(-1);
  Step(40);
  EXPECT_TRUE(endless.Running());
  // Forty steps are ten runs of four steps, and a run that restarts passes 3 once. Running back
  // and forth would also pass it once a run, so the yoyo case above is what tells the two apart.
  EXPECT_EQ(std::count(seen.begin(), seen.end(), 3), 10);
  EXPECT_EQ(value, 0);
}

TEST_F(TweenTest, ASequenceRunsItsTimelineInOrder) {
  // The timeline: a runs from 0 to 0.3, the callback follows at 0.3, the wait lasts until 0.5 and
  // inner fills 0.5 to 0.7. The joined move begins with inner at 0.5 and, after its delay of 0.1,
  // also ends at 0.7. CallAt counts from the beginning of the sequence and does not lengthen it.
  Sequence all;
  all.Append(Watch(MoveLocalTo(object, Axis::X, 10, 0.3f), "a"));
  all.Then({}, [&] { calls += "then "; });
  all.Wait(0.2f);
  Sequence inner;
  // A part of no length still starts, sets its value and completes; the next part then begins from
  // the scale of 2 it left.
  inner.Append(Watch(ScaleTo(object, 2, 0), "at-once")).Append(ScaleTo(object, 3, 0.2f));
  all.Append(inner);
  all.Join(MoveLocalTo(object, Axis::Y, 5, 0.1f).SetDelay(0.1f));
  all.CallAt(0.1f, {}, [&] { calls += "early "; });
  Watch(all, "all");
  EXPECT_FLOAT_EQ(all.Length(), 0.7f);
  Step(4);
  EXPECT_EQ(Take(), "all.start a.start early a.complete then ");
  EXPECT_NEAR(object.LocalPosition().x, 10, 1e-4);
  EXPECT_EQ(object.LocalScale().x, 1);
  Step(1);
  EXPECT_EQ(object.LocalScale().x, 2);
  Step(2);
  EXPECT_EQ(object.LocalPosition().y, 5);
  EXPECT_EQ(object.LocalScale().x, 3);
  // Parts are not killed when they complete: their kill calls come after the sequence's complete
  // and before its own kill.
  EXPECT_EQ(Take(), "at-once.start at-once.complete all.complete a.kill at-once.kill all.kill ");

  // The same in one long frame, and by completion.
  for (const bool by_hand : {false, true}) {
    object.ResetLocal();
    Sequence once;
    once.Append(MoveLocalTo(object, Axis::X, 10, 1)).Then({}, [&] { calls += "x "; });
    once.Append(MoveLocalTo(object, Axis::X, 3, 1)).OnComplete({}, [&] { calls += "done "; });
    // Five seconds jump over both moves at once, yet the callback between them must still run, and
    // the later move must have the last word: 3, not 10.
    by_hand ? once.Complete() : world.Step(5);
    EXPECT_EQ(Take(), "x done ");
    EXPECT_EQ(object.LocalPosition().x, 3);
  }
}

TEST_F(TweenTest, AnEaseOnASequenceBendsItsTimeline) {
  Sequence all;
  all.Append(MoveLocalTo(object, Axis::X, 1, 1).SetEase(Ease::Linear));
  all.Append(MoveLocalTo(object, Axis::X, 2, 1).SetEase(Ease::Linear));
  all.SetEase(Ease::InQuad);
  // InQuad turns half into 0.25, and a quarter of the two-second timeline is 0.5 s, the middle of
  // the first move.
  Step(10);  // half the time is a quarter of the way
  EXPECT_NEAR(object.LocalPosition().x, 0.5f, 1e-3);
}

TEST_F(TweenTest, ALoopedSequenceStartsOverFromItsFirstValues) {
  std::string marks;
  Sequence pulse;
  pulse.Append(ScaleTo(object, 1.4f, 0.1f))
      .Then({}, [&] { marks += "top "; })
      .Append(ScaleTo(object, 1, 0.1f));
  // The delay comes once, not before every loop: 0.1 plus three times 0.2 makes the 0.7 s stepped
  // below.
  pulse.SetLoops(3).SetDelay(0.1f);
  Watch(pulse, "pulse");
  Step(7);
  EXPECT_EQ(marks, "top top top ");
  EXPECT_EQ(Take(), "pulse.start pulse.complete pulse.kill ");
  EXPECT_NEAR(object.LocalScale().x, 1, 1e-5);

  // With nothing in it, a sequence lasts just as long as its delay, so all three calls arrive
  // together at 0.3 s.
  Sequence empty;
  Watch(empty.SetDelay(0.3f), "empty");
  Step(2);
  EXPECT_EQ(Take(), "");
  Step(1);
  EXPECT_EQ(Take(), "empty.start empty.complete empty.kill ");
}

TEST_F(TweenTest, ASequenceOutlivesTheObjectsItMoves) {
  Object& other = Object::Create("other");
  Sequence all;
  all.Append(MoveLocalTo(other, Axis::X, 1, 0.2f)).Append(MoveLocalTo(object, Axis::X, 1, 0.2f));
  Watch(all, "all");
  // Gone before the first step. Its part must neither stop the one after it nor keep the sequence
  // from completing.
  other.DestroyNow();
  Step(4);
  EXPECT_EQ(object.LocalPosition().x, 1);
  EXPECT_EQ(calls, "all.start all.complete all.kill ");
}

TEST_F(TweenTest, CallbacksMayDoAnything) {
  // Ends itself, starts others under its id, throws, destroys its own target.
  Tween self = MoveLocalTo(object, Axis::X, 1, 1).SetId("fan");
  // The tween kills itself while it is being stepped, so its record shows a start and a kill but
  // no complete.
  self.OnStep({}, [&] { self.Kill(); });
  Watch(self, "self");
  // Watch's own listener was added first and runs first; this one is added to it and does not
  // replace it.
  Watch(MoveLocalTo(object, Axis::X, 1, 0.1f).SetId("fan"), "first").OnComplete({}, [&] {
    // The completing tween bears this id too, yet it is not completed again: its record shows
    // complete once. The tween started next, under the same id, is first stepped in the following
    // frame.
    KillTweens("fan", true);
    Watch(MoveLocalTo(object, Axis::X, 2, 0.1f).SetId("fan"), "second").OnComplete({}, [&] {
      object.DestroyNow();
    });
  });
  // What a callback throws ends up in the log, and the other tweens of the frame go on.
  MoveLocalTo(object, Axis::Y, 1, 0.1f).OnComplete({}, [] { throw std::runtime_error("no luck"); });
  LogRecorder log;
  Step(1);
  EXPECT_TRUE(log.Has("no luck"));
  EXPECT_EQ(Take(), "self.start self.kill first.start first.complete first.kill ");
  Step(1);
  EXPECT_EQ(Take(), "second.start second.complete second.kill ");
  Step(1);
  EXPECT_EQ(TweenCount(), 0u);
}

TEST_F(TweenTest, CallbacksOfADeadOwnerAreSilent) {
  Object& owner = Object::Create("owner");
  Tween tween = MoveLocalTo(object, Axis::X, 1, 0.2f);
  // The owner is given per listener, so its death silences the first one only and the tween itself
  // runs on.
  tween.OnComplete(owner, [&] { calls += "owner "; }).OnComplete({}, [&] { calls += "free "; });
  owner.DestroyNow();
  Step(2);
  EXPECT_EQ(calls, "free ");
}

TEST_F(TweenTest, AnObjectsTweensAreAlsoThoseOfItsComponentsAndSequences) {
  Picture& picture = object.Add<Picture>();
  CanvasGroup& group = object.Add<CanvasGroup>();
  FadeTo(picture, 0, 1);
  FadeTo(group, 0, 1);
  Sequence pop;
  pop.Append(ScaleTo(object, 2, 1));
  Object& other = Object::Create("other");
  ScaleTo(other, 2, 1);
  // Four are running: two fades, the sequence and the other object's tween; the part inside the
  // sequence is not counted apart. Killing the group's fade leaves three. Killing the object's
  // also takes the picture's fade and the sequence that scales it, which leaves one.
  EXPECT_TRUE(IsTweening(object));
  KillTweens(group);
  EXPECT_FALSE(IsTweening(group));
  EXPECT_EQ(TweenCount(), 3u);
  KillTweens(object);
  EXPECT_EQ(TweenCount(), 1u);
}

TEST_F(TweenTest, FadesKeepTheColour) {
  Picture& picture = object.Add<Picture>();
  picture.color = {0.2f, 0.4f, 0.6f, 1};
  FadeTo(picture, 0.5f, 0.1f);
  Step(1);
  EXPECT_EQ(picture.color, (Color{0.2f, 0.4f, 0.6f, 0.5f}));
}

TEST_F(TweenTest, TextsAreTypedLetterByLetter) {
  Text& text = object.Add<Text>([](Text& made) { made.text = "old"; });
  TypeText(text, "<color=#ff0000>ab</color>cd", 0.4f).SetDelay(0.1f);
  Step(1);
  EXPECT_EQ(text.text, "<color=#ff0000>ab</color>cd");
  // The text is set whole, and only the number of shown letters grows. Tags do not count, so four
  // letters in 0.4 s make one per step, and the end is told by -1 instead of 4.
  for (const int letters : {1, 2, 3, -1}) {
    Step(1);
    EXPECT_EQ(text.letters, letters);
  }
  TypeText(text, "cut short", 1);
  Step(3);
  EXPECT_GT(text.letters, 0);
  KillTweens(text);
  EXPECT_EQ(text.letters, -1);
  TypeText(text, "dropped", 1);
  Step(3);
  DropTweens(object);
  // The words are the same as those being typed, so all letters must show even though the text
  // does not change.
  text.SetText("dropped");
  EXPECT_EQ(text.letters, -1);

  Image& image = Object::Create("bar").Add<Image>();
  FillTo(image, 0.5f, 0.2f).SetEase(Ease::Linear);
  Step(1);
  EXPECT_FLOAT_EQ(image.fill, 0.75f);
}

TEST_F(TweenTest, AShakeStaysWithinItsStrengthAndComesHome) {
  object.SetLocalPosition({5, 6, 7});
  float furthest = 0;
  ShakeLocal(object, 0.5f, {.strength = 3}).OnStep({}, [&] {
    furthest = std::max(furthest, glm::distance(object.LocalPosition(), Vec3(5, 6, 7)));
  });
  // Fifty steps of 0.01 s are the full length. The bound above 1 proves that the shake moves at
  // all, and the final comparison is exact because it must end on the start itself.
  Step(50, 0.01f);
  EXPECT_GT(furthest, 1);
  EXPECT_LE(furthest, 3.001f);
  EXPECT_EQ(object.LocalPosition(), Vec3(5, 6, 7));

  object.SetLocalPosition({5.5f, 6, 7});
  ShakeLocal(object, 0.5f, {.strength = 9, .whole_units = true}).OnStep({}, [&] {
    const Vec3 place = object.LocalPosition();
    // The start is not on whole units, so it is the one unrounded place allowed: rounding it as
    // well would leave the object beside its home.
    EXPECT_TRUE(place == glm::round(place) || place == Vec3(5.5f, 6, 7));
  });
  Step(60, 0.01f);
  EXPECT_EQ(object.LocalPosition(), Vec3(5.5f, 6, 7));
}

TEST(Noises, AreSmoothAndKeepWithinTheirRange) {
  // The extremes start at the opposite ends of the range so that the first samples replace them.
  float least = 1, most = 0;
  for (int i = 0; i < 4000; ++i) {
    const float x = static_cast<float>(i) * 0.037f;
    least = std::min(least, Noise(x, x * 0.3f));
    most = std::max(most, Noise(x, x * 0.3f));
    EXPECT_LT(std::abs(Noise(x, 0.4f) - Noise(x + 0.001f, 0.4f)), 0.01f);
  }
  EXPECT_GE(least, 0);
  EXPECT_LE(most, 1);
  EXPECT_GT(most - least, 0.5f);
  EXPECT_FLOAT_EQ(Noise(3, 8), 0.5f);
}

class Host : public Component {
 public:
  Routine Move(std::string* told) {
    // The awaited tween is a temporary; it lives in the coroutine until the whole expression is
    // done.
    co_await MoveLocalTo(Object(), Axis::X, 1, 0.2f);
    *told += "moved";
  }
  DESCRIBE(Host, Component)
};
DESCRIBED(Host)

TEST_F(TweenTest, RoutinesAwaitAnyEnd) {
  std::string told;
  Host& host = object.Add<Host>();
  host.Run(host.Move(&told));
  // The tween's time is up after two steps, but the routine goes on only in the third.
  Step(2);
  EXPECT_EQ(told, "");
  Step(1);
  EXPECT_EQ(told, "moved");
  told.clear();
  host.Run(host.Move(&told));
  // Run has already brought the routine to its co_await, so there is a tween to kill. A kill wakes
  // the routine as completion does, so code after the await cannot take the target as reached.
  KillTweens(object);
  Step(1);
  EXPECT_EQ(told, "moved");
}

TEST(Ease, EveryEaseRunsFrom0To1AndMirrors) {
  // Relies on InOutBounce being the last value; an ease added behind it would not be tested here.
  for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
    const Ease ease = static_cast<Ease>(i);
    EXPECT_EQ(ApplyEase(ease, 0), 0) << i;
    EXPECT_EQ(ApplyEase(ease, 1), 1) << i;
    for (float t = 0; t < 1; t += 0.01f)
      EXPECT_LT(std::abs(ApplyEase(ease, t + 0.01f) - ApplyEase(ease, t)), 0.25f) << i << " jumps at " << t;
  }
  Ease ease;
  ASSERT_TRUE(Parse("OutExpo", ease));
  EXPECT_EQ(ease, Ease::OutExpo);
  // OutQuad mirrors InQuad: 1 - 0.5 * 0.5 = 0.75. InOutCubic in its first half is 4 * 0.25 cubed =
  // 0.0625. OutBack goes beyond 1 on its way.
  EXPECT_NEAR(ApplyEase(Ease::OutQuad, 0.5f), 0.75f, 1e-6);
  EXPECT_NEAR(ApplyEase(Ease::InOutCubic, 0.25f), 0.0625f, 1e-6);
  EXPECT_GT(ApplyEase(Ease::OutBack, 0.6f), 1.05f);
  EXPECT_FALSE(Parse("Outexpo", ease));
}

TEST(Curve, PassesThroughItsKeysAndStaysLevelOutside) {
  Curve curve;
  ASSERT_TRUE(Parse("0 0; 1 2; 3 2; 4 -1 0; 5 0 1 1", curve));
  for (const auto& key : curve.keys) EXPECT_NEAR(curve.At(key.time), key.value, 1e-5);
  EXPECT_EQ(curve.At(-1), 0);
  EXPECT_EQ(curve.At(9), 0);
  EXPECT_NEAR(curve.At(2), 2, 1e-5);  // between equal neighbours no overshoot
  // The arguments are time and value of two points, so time 1 lies halfway between 1 and 5.
  EXPECT_NEAR(Curve::Line(0, 1, 2, 5).At(1), 3, 1e-5);
  // Refused are a key without a value, times that run backwards, words, and a key of five numbers.
  for (const char* bad : {"0", "1 1; 0 2", "a b", "0 1 2 3 4"}) EXPECT_FALSE(Parse(bad, curve)) << bad;
}

TEST_F(TweenTest, EndlessSequencesEndWithWhatTheyMove) {
  Object& other = Object::Create("other");
  Object& image = Object::Create("image");
  image.MakeRect();
  Sequence pulse;
  pulse.Append(FillTo(image.Add<Image>(), 0.5f, 0.2f))
      .Append(ShakeLocal(other, 0.3f))
      .Then({}, [] {})
      .SetLoops(-1);
  // The inner sequence moves only the image, so the outer one ends with it despite its endless
  // loops. The pulse still has the shake of `other` and lives on; once that is gone too, its bare
  // callback does not keep it alive.
  Sequence inner;
  inner.Append(ScaleTo(image, 2, 0.2f));
  Sequence outer;
  outer.Append(inner).SetLoops(-1, Tween::Loop::Yoyo);
  Step(9);
  image.Destroy();
  Step(9);
  EXPECT_EQ(TweenCount(), 1u) << "one part of the pulse lives";
  other.Destroy();
  Step(2);
  EXPECT_EQ(TweenCount(), 0u);
}

}  // namespace
}  // namespace engine
