/*
 * Checks how the world runs its objects by having components write down their calls. Probe appends
 * its callbacks to the string behind g_calls, which the fixture points at its own member; Take
 * returns and clears it, so an expectation covers only what happened since the last Take. The
 * tests move time on with world.Step. On this base they cover destruction and rescue, templates,
 * routines, named calls, the places of nested objects and scene changes.
 */
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/template.h"

namespace engine {
namespace {

std::string* g_calls = nullptr;

class Probe : public Component {
 public:
  void Awake() override { Note("awake"); }
  void OnEnable() override { Note("enable"); }
  void OnDisable() override { Note("disable"); }
  void Start() override {
    Note("start");
    if (throws) throw std::runtime_error("start fails");
  }
  void Update() override { Note("update"); }
  void OnDestroy() override { Note("destroy"); }
  void Note(std::string_view what) const {
    if (g_calls) *g_calls += Object().Name() + "." + std::string(what) + " ";
  }
  void OnTap(int times, std::string from) { tapped = times, sender = from; }

  bool throws = false;
  int tapped = 0;
  std::string sender;
  Ref<Probe> Partner;
  // Written with its namespace, as plain Object names the component's own method in here. The
  // vector takes all nodes called Star, where a single Ref takes one.
  std::vector<Ref<::engine::Object>> Star;
  Signal<std::string> OnClick;

  // FIELDS can be set by attributes such as tapped="7" or on-click; Partner and Star are bound to
  // the nodes of that name; OnTap can be named in on-click.
  DESCRIBE(Probe, Component, FIELDS(throws, tapped, OnClick), OPTIONAL(Partner, Star), METHODS(OnTap))
};
DESCRIBED(Probe)

class WorldTest : public testing::Test {
 protected:
  WorldTest() { g_calls = &calls; }
  // Runs before the members go, so probes that die together with world find null and write
  // nothing.
  ~WorldTest() override { g_calls = nullptr; }
  std::string Take() { return std::exchange(calls, ""); }
  std::string calls;
  World world;
};

TEST_F(WorldTest, CallsComponentsInTheirOrder) {
  Object& a = Object::Create("a");
  a.Add<Probe>();
  EXPECT_EQ(Take(), "a.awake a.enable ");
  world.Step(0.1f);
  EXPECT_EQ(Take(), "a.start a.update ");
  a.SetActive(false);
  world.Step(0.1f);
  a.SetActive(true);
  EXPECT_EQ(Take(), "a.disable a.enable ");
  a.Destroy();
  const Ref<Object> ref = a;
  // Destroy only marks the object; the callbacks and the end of the reference come with the next
  // Step.
  EXPECT_TRUE(ref);
  world.Step(0.1f);
  EXPECT_EQ(Take(), "a.disable a.destroy ");
  EXPECT_FALSE(ref);
  EXPECT_TRUE(ref.Died());
  EXPECT_TRUE(Owner(ref).Died()) << "whatever it is handed on as";
  EXPECT_FALSE(Owner(Ref<Object>()).Died()) << "it was never set";
  EXPECT_EQ(world.LiveObjects(), 0u);
}

/// Moves an object away as soon as its own one goes, as views do that return parts to their pools.
class Saver : public Component {
 public:
  void OnDestroy() override {
    if (saves) saves->SetParent(nullptr);
  }
  Ref<::engine::Object> saves;
};

TEST_F(WorldTest, WhatIsMovedOutOfADestroyedTreeLivesOn) {
  struct Case {
    const char* name;
    bool later;   // the parent goes at the end of the frame
    bool doomed;  // the part, too, was told to go
    const char* calls;
  };
  // In the first row the part was never switched off, so it hears nothing of its rescue. In the
  // second, the disabling of the tree comes before the parent's OnDestroy, so the part is enabled
  // again and then gets its first start. In the third, moving out does not help, as the part has
  // an order of its own.
  for (const Case& row : {Case{"moved out before the frame ends", true, false, "part.start part.update "},
                          Case{"saved by its parent's OnDestroy", false, false,
                               "part.disable part.enable "
                               "part.start part.update "},
                          Case{"told to go itself", true, true, "part.disable part.destroy "}}) {
    SCOPED_TRACE(row.name);
    Object& parent = Object::Create("parent");
    Object& part = Object::Create("part", &parent);
    part.Add<Probe>();
    const Ref<Object> ref = part;
    if (!row.later) parent.Add<Saver>().saves = part;
    Take();
    if (row.later) {
      parent.Destroy();
      EXPECT_TRUE(part.Destroying());
      if (row.doomed) part.Destroy();
      part.SetParent(nullptr);
    } else {
      parent.DestroyNow();
    }
    world.Step(0.1f);
    EXPECT_EQ(Take(), row.calls);
    EXPECT_EQ(static_cast<bool>(ref), !row.doomed);
    if (ref) ref->DestroyNow();
  }
}

TEST_F(WorldTest, NothingSavesWhatHasHeardItsEnd) {
  Object& parent = Object::Create("parent");
  Object& early = Object::Create("early", &parent);
  const Ref<Object> ref = early;
  // The children hear their end in order, so early has been told before late tries to save it. It
  // has to go, and must not be left behind as a root either.
  Object::Create("late", &parent).Add<Saver>().saves = early;
  parent.DestroyNow();
  world.Step(0.1f);
  EXPECT_FALSE(ref);
  EXPECT_EQ(world.Roots().size(), 0u);
}

TEST_F(WorldTest, AFailingStartIsLoggedAndTheFrameGoesOn) {
  LogRecorder log;
  Object::Create("a").Add<Probe>([](Probe& probe) { probe.throws = true; });
  Object::Create("b").Add<Probe>();
  Take();
  world.Step(0.1f);
  // Both starts come before the first update, and a still gets its update after its failed start.
  EXPECT_EQ(Take(), "a.start b.start a.update b.update ");
  EXPECT_TRUE(log.Has("start fails"));
}

TEST_F(WorldTest, TemplatesSetFieldsBindReferencesAndWakeParentsFirst) {
  const TemplatePtr made = Template::Parse(R"xml(
    <template root="Probe" tapped="7">
      <Probe name="Partner" rect="10 20 100 50" on-click="OnTap(3)">
        <repeat count="2" step="30 0"><node name="Star" rect="0 0 20 20"/></repeat>
      </Probe>
      <Probe name="Hidden" active="0" layer="SelectTarget"><node name="Mark"/></Probe>
    </template>)xml",
                                           "dialogs/Top.prefab");
  ASSERT_TRUE(made);
  Object* top = made->Make();
  // The name Top comes from the last part of the path without its ending. Hidden is inactive, so
  // it stays asleep until it is switched on below.
  EXPECT_EQ(Take(), "Top.awake Top.enable Partner.awake Partner.enable ");
  Probe& probe = *top->Get<Probe>();
  EXPECT_EQ(probe.tapped, 7);
  ASSERT_TRUE(probe.Partner);
  EXPECT_EQ(probe.Star.size(), 2u);
  // The second repetition starts at x = 30; half of its 20 x 20 size leads to the middle, (40,
  // 10), and y counts upwards here, hence -10.
  EXPECT_EQ(probe.Star[1]->AnchoredPosition(), Vec2(40, -10));
  probe.Partner->OnClick("me");  // the method of the nearest component above that has it: its own
  EXPECT_EQ(probe.Partner->tapped, 3);
  EXPECT_EQ(probe.Partner->sender, "me");
  EXPECT_EQ(top->Find("Hidden/Mark")->Layer(), RenderLayer("SelectTarget"));
  top->Find("Hidden")->SetActive(true);
  EXPECT_EQ(Take(), "Hidden.awake Hidden.enable ");
}

TEST_F(WorldTest, BrokenTemplatesAreNamedWithTheirLine) {
  struct Case {
    const char* xml;
    const char* complaint;
  };
  for (const Case& row :
       {Case{"<template>\n<Prob/></template>", "x:2: no component class Prob"},
        Case{"<template>\n\n<Probe tapped='many'/></template>", "x:3: \"many\" does not fit"},
        Case{"<template>\n<Probe colour='1'/></template>", "x:2: unknown attribute colour"},
        Case{"<template>\n<Probe type='1'/></template>", "x:2: unknown attribute type"},
        Case{"<template><Probe></template>", "x:1: "}}) {
    LogRecorder log;
    Template::Parse(row.xml, "x");
    EXPECT_TRUE(log.Has(row.complaint)) << row.complaint;
  }
}

Routine Inner(Component&, std::string* out) {
  *out += "inner ";
  co_await NextFrame();
  *out += "done ";
}

Routine Outer(Component& host, std::string* out) {
  co_await Inner(host, out);
  *out += "outer ";
  co_await Seconds(0.25f);
  *out += "late ";
}

TEST_F(WorldTest, RoutinesWaitInsideEachOtherAndEndWithTheirHost) {
  Probe& host = Object::Create("a").Add<Probe>();
  Take();
  std::string told;
  const RoutineHandle first = host.Run(Outer(host, &told));
  // Run goes up to the first wait at once, before any frame.
  EXPECT_EQ(told, "inner ");
  world.Step(0.1f);
  EXPECT_EQ(told, "inner done outer ");
  world.Step(0.1f);
  world.Step(0.1f);
  // Two frames make 0.2 of the 0.25 seconds. The step after DestroyNow would reach 0.3, so the
  // lack of "late" shows that the routine ended with its host.
  EXPECT_TRUE(first.Running());
  host.Object().DestroyNow();
  world.Step(0.1f);
  EXPECT_EQ(told, "inner done outer ");
  EXPECT_FALSE(first.Running());
}

Routine StopsItself(Component&, RoutineHandle* self, std::string* out) {
  // Lets Run return first, so that self points to a filled handle by the time Stop is called.
  co_await NextFrame();
  // The routine is still running its own code here, so Stop takes effect only at the next wait.
  self->Stop();
  *out += "still here ";
  co_await NextFrame();
  *out += "never";
}

TEST_F(WorldTest, ARoutineThatStopsItselfRunsToItsNextWait) {
  Probe& host = Object::Create("a").Add<Probe>();
  std::string told;
  RoutineHandle handle;
  handle = host.Run(StopsItself(host, &handle, &told));
  for (int i = 0; i < 4; ++i) world.Step(0.1f);
  EXPECT_EQ(told, "still here ");
}

Routine StartsAnew(Probe& host, int* runs) {
  ++*runs;
  // True from the start, yet it costs a frame; otherwise each start would lead to the next within
  // one frame, without end.
  co_await Until([] { return true; });
  host.Run(StartsAnew(host, runs));
}

TEST_F(WorldTest, ARoutineThatStartsItselfAnewHoldsNoFrame) {
  Probe& host = Object::Create("a").Add<Probe>();
  int runs = 0;
  host.Run(StartsAnew(host, &runs));
  for (int i = 0; i < 3; ++i) world.Step(0.1f);
  // One from Run and one for each of the 3 frames.
  EXPECT_EQ(runs, 4);
}

TEST_F(WorldTest, NamedCallsFollowTheirClockAndReplaceEachOther) {
  Probe& host = Object::Create("a").Add<Probe>();
  host.Object().SetActive(false);  // they run all the same
  std::string told;
  const auto tell = [&](const char* what) { return [&told, what] { told += what; }; };
  host.Invoke("game", 0.2f, 0, tell("game "));
  host.Invoke("beat", 0.1f, 0.1f, tell("old "));
  host.Invoke("beat", 0.2f, 0.1f, tell("beat "), Clock::Real);
  world.Time.scale = 0.5f;
  for (int i = 0; i < 4; ++i) world.Step(0.1f);
  // At half speed a step is 0.05 of game time, so game is due at step 4; beat runs on real time
  // and comes at steps 2, 3 and 4. "old" is never told because the second beat took its name.
  EXPECT_EQ(told, "beat beat game beat ");
  host.CancelInvoke("beat");
  world.Step(1);
  EXPECT_EQ(told, "beat beat game beat ");
}

struct GoesOnWhenDropped {
  std::function<void()> call;
  ~GoesOnWhenDropped() { call(); }
};

TEST_F(WorldTest, WhatANamedCallDropsMayNameOthers) {
  Probe& host = Object::Create("a").Add<Probe>();
  constexpr int kMany = 100;
  int told = 0;
  for (int i = 0; i < kMany; ++i) {
    const std::string name = std::to_string(i);
    // Shared, because std::function copies what it holds: the destructor has to run once, when the
    // last copy goes.
    const auto next = std::make_shared<GoesOnWhenDropped>(
        [&host, &told, name] { host.Invoke("after " + name, 0, 0, [&told] { ++told; }); });
    host.Invoke(name, 1, 0, [next] {});
    // Odd calls are cancelled, even ones dropped after running in Step, so new names can arrive
    // while the calls are being worked through.
    if (i % 2) host.CancelInvoke(name);
  }
  for (int i = 0; i < 3; ++i) world.Step(1);
  EXPECT_EQ(told, kMany);
}

TEST_F(WorldTest, RectanglesFollowTheirParents) {
  Object& parent = Object::Create("parent");
  parent.MakeRect();
  parent.SetSize({400, 200});
  Object& child = Object::Create("child", &parent);
  child.Stretch(10, 20, 30, 40);
  // 400 - 10 - 30 and 200 - 20 - 40. The middle moves by half the difference of the margins: (10 -
  // 30) / 2 = -10 and, upwards, (40 - 20) / 2 = 10.
  EXPECT_EQ(child.Size(), Vec2(360, 140));
  EXPECT_EQ(Vec2(child.LocalPosition()), Vec2(-10, 10));
  parent.SetSize({500, 200});
  EXPECT_EQ(child.Size(), Vec2(460, 140));
  parent.SetLocalEuler({0, 0, 90});
  // A quarter turn takes (-10, 10) to (-10, -10).
  EXPECT_NEAR(child.Position().y, -10, 1e-4);
}

TEST_F(WorldTest, WhatLiesBelowFollowsEveryChangeOfPlace) {
  Object& holder = Object::Create("holder");
  Object& held = Object::Create("held", &holder);
  held.SetLocalPosition({1, 0, 0});
  const auto lies_at = [&](Vec3 place) { EXPECT_LT(glm::distance(held.Position(), place), 1e-5f); };
  holder.SetLocalScale(2);
  lies_at({2, 0, 0});
  holder.SetLocalEuler({0, 0, 90});
  lies_at({0, 2, 0});
  holder.ResetLocal();  // its position was 0 before
  lies_at({1, 0, 0});
}

TEST_F(WorldTest, SceneChangeKeepsPersistentObjectsAndStartsTheNewOnes) {
  Object::Create("kept").Persist();
  Object::Create("old").Add<Probe>();
  Take();
  world.BuildScene = [](const std::string& name) { Object::Create(name).Add<Probe>(); };
  const auto load = world.LoadScene("Home");
  load->hold = true;
  for (int i = 0; i < 3; ++i) world.Step(0.1f);
  EXPECT_FLOAT_EQ(load->progress, 0.9f);
  Take();
  load->hold = false;
  world.Step(0.1f);
  EXPECT_TRUE(load->done);
  // The old scene gets its last update and is cleared before the new one is built, all within one
  // frame; Home has its start but no update yet.
  EXPECT_EQ(Take(), "old.update old.disable old.destroy Home.awake Home.enable Home.start ");
  EXPECT_EQ(world.Roots().size(), 2u);

  // One after the other: nobody waits for ever for a scene that another one has overtaken.
  const auto first = world.LoadScene("First"), second = world.LoadScene("Second");
  for (int i = 0; i < 4; ++i) world.Step(0.1f);
  EXPECT_TRUE(first->done && second->done);
  EXPECT_EQ(world.SceneName(), "Second");
}

/// Takes its object along when it is taken off, and uses what was never set.
class Careless : public Component {
 public:
  void Update() override { Partner->Object(); }
  void OnDestroy() override { Object().DestroyNow(); }
  Ref<Probe> Partner;
  DESCRIBE(Careless, Component)
};
DESCRIBED(Careless)

TEST_F(WorldTest, CarelessCodeCostsALogLine) {
  const LogRecorder log;
  Object& twice = Object::Create("twice");
  twice.Add<Probe>();
  twice.DestroyNow();
  twice.DestroyNow();
  Object& careless = Object::Create("careless");
  Careless& component = careless.Add<Careless>();
  world.Step(0.1f);
  EXPECT_TRUE(log.Has("An empty Ref<engine::(anonymous namespace)::Probe> was used"));
  // Taking the component off calls its OnDestroy, which destroys the object while the removal is
  // still going on.
  careless.Remove(component);
  world.Step(0.1f);
  EXPECT_EQ(world.Roots().size(), 0u);
}

}  // namespace
}  // namespace engine
