/*
 * Plays animations, a timeline and particles by stepping a world by hand, so each result follows
 * from the sum of the steps. Make parses an animation and puts it on a Stage with a Panel and a
 * Badge below it. Marks in the animation call the Stage's methods by name; what Note writes down
 * is compared as text, in the order of the calls.
 */
#include "engine/motion/animator.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"

namespace engine {
namespace {

class Stage : public Component {
 public:
  // A mark that gives no number leaves 0, so Note(tick) adds "tick0 ".
  void Note(std::string text, int number) { told += text + std::to_string(number) + " "; }
  void Close() { Object().SetActive(false); }
  void Leave() { Object().Destroy(); }
  std::string told;
  int lamps = 0;
  // Animations reach fields and methods by the names listed here, such as Stage.lamps.
  DESCRIBE(Stage, Component, FIELDS(lamps), METHODS(Note, Close, Leave))
};
DESCRIBED(Stage)

class AnimatorTest : public testing::Test {
 protected:
  Animator& Make(std::string_view xml) {
    const AnimationPtr animation = Animation::Parse(xml, "test.anim");
    EXPECT_TRUE(animation);
    stage = &Object::Create("stage").Add<Stage>();
    Object& panel = Object::Create("Panel", &stage->Object());
    panel.MakeRect();
    panel.Add<CanvasGroup>();
    Object::Create("Badge", &panel).Add<SpriteRenderer>();
    Animator& animator = stage->Object().Add<Animator>([&](Animator& made) { made.animation = animation; });
    // A step of no length applies the first state at time 0, so tests can look at it before any
    // time has passed.
    world.Step(0);
    return animator;
  }
  Object& Part(std::string_view path) { return *stage->Object().Find(path); }
  // Empties the record as well, so each comparison sees just the calls since the last one.
  std::string Take() { return std::exchange(stage->told, ""); }
  void Step(int tenths) {
    for (int i = 0; i < tenths; ++i) world.Step(0.1f);
  }
  World world;
  // Turns false once the object is destroyed, which the test of Leave relies on.
  Ref<Stage> stage;
};

TEST_F(AnimatorTest, ShowsEveryKindOfProperty) {
  Animator& animator = Make(R"xml(
    <animation><state name="show" length="1">
      <part name="Panel" x="0 0; 1 100" scale="0 1; 1 3" turn="0 0; 1 90" alpha="0 0; 1 1" ease="Linear" width="0 50; 1 150"/>
      <part name="Badge" y="0 0; 1 4" ease="InQuad" color="0 #000000; 1 #ff0000" flip_x="0 0; 0.4 1"/>
      <part Stage.lamps="0 0; 1 9"/>
      <part name="Panel/Badge" active="0 1; 0.8 0"/>
    </state></animation>)xml");
  EXPECT_EQ(Part("Panel").Get<CanvasGroup>()->alpha, 0);
  Step(5);
  EXPECT_NEAR(Part("Panel").AnchoredPosition().x, 50, 1e-3);
  EXPECT_NEAR(Part("Panel").LocalScale().x, 2, 1e-5);
  EXPECT_NEAR(Part("Panel").LocalEuler().z, 45, 1e-3);
  EXPECT_NEAR(Part("Panel").Size().x, 100, 1e-3);
  EXPECT_NEAR(Part("Panel").Get<CanvasGroup>()->alpha, 0.5f, 1e-5);
  // InQuad squares the half: 0.25 * 4 = 1. The colour, written after the ease, still runs evenly
  // and stands at 0.5.
  EXPECT_NEAR(Part("Panel/Badge").LocalPosition().y, 1, 1e-4);
  const auto& badge = *Part("Panel/Badge").Get<SpriteRenderer>();
  EXPECT_NEAR(badge.color.r, 0.5f, 1e-5);
  EXPECT_TRUE(badge.flip_x);
  // Half of 9 is 4.5, and a whole number drops the fraction.
  EXPECT_EQ(stage->lamps, 4);
  EXPECT_TRUE(Part("Panel/Badge").Active()) << "a switch was blended";
  Step(5);
  EXPECT_FALSE(Part("Panel/Badge").Active());
  EXPECT_EQ(animator.NormalizedTime(), 1);
  animator.Play("show", 0.25f);
  animator.speed = 0;
  // With speed 0 the time stays at a quarter, yet the steps still show that moment: x is 25.
  Step(3);
  EXPECT_NEAR(Part("Panel").AnchoredPosition().x, 25, 1e-3);
  EXPECT_EQ(animator.NormalizedTime(), 0.25f);
}

// A way without a condition is taken at the end of its state, one with a condition as soon as all
// its parts hold; "!" negates and "=" compares exactly. The way outside the states can be taken
// from "broken", which has none of its own.
constexpr std::string_view kDoor = R"xml(
  <animation>
    <state name="closed" length="0.4" loop="1">
      <mark at="0" call="Note(tick)"/>
      <go to="opening" when="open, !locked"/>
      <go to="broken" when="hits=3"/>
    </state>
    <state name="opening" length="0.3"><mark at="0.3" call="Note(open, 7)"/><go to="opened"/></state>
    <state name="opened"><go to="closed" when="close"/></state>
    <state name="broken" length="1"/>
    <go to="closed" when="repair"/>
  </animation>)xml";

TEST_F(AnimatorTest, GoesItsWays) {
  Animator& animator = Make(kDoor);
  std::string seen;
  animator.OnEnterState.Add({}, [&](const std::string& name) { seen += "+" + name + " "; });
  animator.OnLeaveState.Add({}, [&](const std::string& name) { seen += "-" + name + " "; });
  Step(9);
  // In 0.9 seconds a loop of 0.4 passes its start at 0, 0.4 and 0.8, hence three ticks and a time
  // of 0.9 / 0.4 = 2.25.
  EXPECT_EQ(Take(), "tick0 tick0 tick0 ");
  EXPECT_NEAR(animator.NormalizedTime(), 2.25f, 1e-4);
  animator.SetBool("locked", true);
  // The trigger waits while the door is locked and works one step after the lock is gone, without
  // being set again.
  animator.SetTrigger("open");
  Step(1);
  EXPECT_EQ(animator.StateName(), "closed");
  animator.SetBool("locked", false);
  Step(1);
  EXPECT_EQ(animator.StateName(), "opening");
  Step(3);
  EXPECT_EQ(animator.StateName(), "opened");
  EXPECT_EQ(Take(), "open7 ");
  animator.SetTrigger("close");
  Step(1);
  EXPECT_EQ(animator.StateName(), "closed");  // the trigger "open" was used up
  animator.SetInteger("hits", 2);
  Step(1);
  animator.SetInteger("hits", 3);
  Step(1);
  EXPECT_EQ(animator.StateName(), "broken");
  // Left at 3, it would lead from "closed" straight back to "broken".
  animator.SetInteger("hits", 0);
  animator.SetTrigger("repair");
  Step(1);
  EXPECT_EQ(seen, "-closed +opening -opening +opened -opened +closed -closed +broken -broken +closed ");
  EXPECT_FLOAT_EQ(animator.LengthOf("opening"), 0.3f);
  EXPECT_EQ(animator.LengthOf("nothing"), 0);
}

TEST_F(AnimatorTest, BeginsAnewWhenItsObjectWasHiddenAndGoesOnWhenItWasSwitchedOff) {
  Animator& animator = Make(kDoor);
  animator.Play("broken");
  Step(3);
  animator.SetEnabled(false);
  Step(5);
  // Five steps while switched off add nothing to the 0.3 reached before.
  EXPECT_NEAR(animator.NormalizedTime(), 0.3f, 1e-5);
  animator.SetEnabled(true);
  Step(1);
  EXPECT_NEAR(animator.NormalizedTime(), 0.4f, 1e-5);
  // Hiding and showing is enough for a fresh start, with no step in between.
  stage->Object().SetActive(false);
  stage->Object().SetActive(true);
  EXPECT_EQ(animator.StateName(), "closed");
  EXPECT_EQ(animator.NormalizedTime(), 0);
}

TEST_F(AnimatorTest, MarksMayHideOrDestroyWhatPlaysThem) {
  for (const char* method : {"Close", "Leave", "Missing"}) {
    LogRecorder log;
    Make(
        fmt::format(R"xml(<animation><state name="a"><mark at="0.1" call="{}"/><mark at="0.2" call="Note(x)"/>
                        <go to="a"/></state></animation>)xml",
                    method));
    // Reaches both marks. After Close or Leave the animator is hidden or gone in the middle of its
    // own step and must end quietly; the unknown method costs one warning.
    Step(2);
    EXPECT_EQ(log.Count(LogLevel::Warning), method == std::string("Missing") ? 1 : 0);
    // Leave has destroyed the stage already. The others must go, as the next round uses the same
    // world.
    if (stage) stage->Object().DestroyNow();
  }
}

TEST(Animation, FaultsAreNamedWithTheirLine) {
  struct Case {
    const char* xml;
    const char* complaint;
  };
  // The complaint begins with the name given to Parse and the line: the unknown target stands in
  // the third line, hence "a:3".
  for (const Case& row :
       {Case{"<animation>\n<state", "a:2: "}, Case{"<anim/>", "no <animation>"},
        Case{"<animation/>", "without states"},
        Case{"<animation>\n<state name='s'>\n<go to='t'/></state></animation>", "a:3: no state t"},
        Case{"<animation><state name='s'><part x='0'/></state></animation>", "a:1: \"0\" are no keys"},
        Case{"<animation><state name='s'><part x='0 1' ease='Soft'/></state></animation>", "no such ease"},
        Case{"<animation><state name='s' loop='1'/></animation>", "a loop without a length"},
        Case{"<animation><state name='s'><go to='s' when='a=b'/></state></animation>", "is no condition"}}) {
    LogRecorder log;
    Animation::Parse(row.xml, "a");
    EXPECT_TRUE(log.Has(row.complaint)) << row.complaint;
  }
}

class SlowMotion : public TimelineClip {
 public:
  void OnClip(float time) override { World::Get().Time.scale = 1 - time / length * 0.5f; }
  // Two different values tell whether the clip ran to its end or was broken off.
  void OnStop(bool played) override { World::Get().Time.scale = played ? 0.5f : 2; }
  DESCRIBE(SlowMotion, TimelineClip)
};
DESCRIBED(SlowMotion)

TEST(Timeline, PlaysItsClipsAndTellsThemOfItsEnd) {
  World world;
  const TemplatePtr made = Template::Parse(R"xml(
    <template root="TimelinePlayer">
      <node name="Speed"><SlowMotion name="slow" start="0.5" length="1"/></node>
      <node name="Empty"/>
    </template>)xml",
                                           "Intro");
  TimelinePlayer& player = *made->Make()->Get<TimelinePlayer>();
  // The node without clips makes no track.
  ASSERT_EQ(player.Tracks().size(), 1u);
  EXPECT_EQ(player.Tracks()[0].name, "Speed");
  EXPECT_EQ(player.Tracks()[0].clips[0]->Object().Name(), "slow");
  for (int i = 0; i < 6; ++i) world.Step(0.1f);
  // After 0.6 seconds the clip, which starts at 0.5, is at 0.1: 1 - 0.1 * 0.5 = 0.95.
  EXPECT_NEAR(world.Time.scale, 0.95f, 1e-3);
  world.Step(2);  // a long frame plays the last moment, too
  EXPECT_EQ(world.Time.scale, 0.5f);
  EXPECT_FALSE(player.IsPlaying());
  player.Play();
  // Comes before the clip's start is reached, yet the clip is told that it was not played.
  player.Stop();
  EXPECT_EQ(world.Time.scale, 2);
}

TEST(Particles, AreThrownFallAndEndWithANotice) {
  World world;
  Object& object = Object::Create("fx");
  int stopped = 0;
  ParticleSystem& system = object.Add<ParticleSystem>([&](ParticleSystem& made) {
    made.burst = 5;
    made.rate = 10;
    made.duration = 0.5f;
    // Equal limits leave nothing to chance, so the particles can be counted exactly.
    made.life = {0.3f, 0.3f};
    made.speed = {10, 10};
    made.spread = 0;
    made.gravity = 100;
    made.shape = ParticleShape::Spark;
    made.OnStopped.Add({}, [&] { ++stopped; });
  });
  const auto count = [&] {
    DrawList list;
    list.SetView(Mat4(1), {{0, 0}, {100, 100}});
    list.SetPlace(object.ToWorld());
    system.Draw(list);
    // A spark is drawn with 12 vertices.
    return list.vertices.size() / 12;
  };
  world.Step(0.1f);
  world.Step(0.1f);
  // The burst of 5 and, at 10 a second, 2 more in 0.2 seconds; none has lived for 0.3 yet.
  EXPECT_EQ(count(), 7u);
  for (int i = 0; i < 5; ++i) world.Step(0.1f);
  EXPECT_EQ(stopped, 0);
  // Particles are made until 0.5 and live for 0.3, so the last ends at 0.8, the eighth step. The
  // notice waits for it.
  world.Step(0.1f);
  EXPECT_EQ(count(), 0u);
  EXPECT_EQ(stopped, 1);
  object.SetActive(false);
  object.SetActive(true);  // plays again
  world.Step(0.1f);
  EXPECT_EQ(count(), 6u);
}

}  // namespace
}  // namespace engine
