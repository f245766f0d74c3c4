/*
 * Checks how touches become enter, press, click, drag and drop calls on the objects of a user
 * interface. A template builds the objects, input is queued, and a step of the world delivers it.
 * The listeners append what they hear to one shared string, and the tests compare it with the
 * calls they expect, in order. That string outlives a test, so each test that reads it clears it
 * before the part it checks. Press, Move, Release and Click count y from the top of the screen,
 * while posted events and hit tests count it from the bottom.
 */
#include <functional>

#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

// Shared by all Ears, so that calls to different objects stand in the order in which they came.
std::string g_heard;

/// Writes down what it hears.
class Ear : public PointerTarget {
 public:
  // A sum of bits that a template can set. The cases below show them at work: 1 is press, 2 click,
  // 4 drag, 8 drop and 16 hover, so 19 hears everything about a tap but takes no drags.
  int takes = kPress | kClick | kHover;
  uint8_t TakenEvents() const override { return static_cast<uint8_t>(takes); }
  void Note(std::string_view what) { g_heard += Object().Name() + "." + std::string(what) + " "; }
  void OnPointerEnter(const PointerEvent&) override { Note("enter"); }
  void OnPointerExit(const PointerEvent&) override { Note("exit"); }
  void OnPointerDown(const PointerEvent&) override { Note("down"); }
  // An up that was cancelled is written as "cut", so a case can tell a lifted finger from a lost
  // one.
  void OnPointerUp(const PointerEvent& event) override { Note(event.cancelled ? "cut" : "up"); }
  void OnLongPress(const PointerEvent&) override { Note("long"); }
  void OnPointerClick(const PointerEvent&) override { Note("click"); }
  void OnBeginDrag(const PointerEvent&) override { Note("begin"); }
  void OnDrag(const PointerEvent&) override { Note("drag"); }
  void OnEndDrag(const PointerEvent& event) override { Note(event.cancelled ? "interrupted" : "end"); }
  void OnDrop(const PointerEvent& event) override { Note("drop:" + event.dragged->Name()); }
  void OnWheel(const PointerEvent&) override { Note("wheel"); }
  DESCRIBE(Ear, PointerTarget, FIELDS(takes))
};
DESCRIBED(Ear)

struct OrderCase {
  const char* name;
  // Input for up to three frames. Entries that a case leaves out stay empty functions.
  std::function<void(Input&)> frame[3];
  const char* heard;
};

// Stage is already a testing::Test, so only the parameter interface is added; TestWithParam would
// bring in a second Test base.
class PointerOrder : public Stage, public testing::WithParamInterface<OrderCase> {};

TEST_P(PointerOrder, IsKept) {
  // A list with a button in it, a sheet that takes drops, and a button below a sheet that hides it.
  Make(R"(<Image name="List" rect="0 0 400 720" Ear.takes="4">
            <Image name="Button" rect="100 100 100 100" Ear.takes="19"><Image name="Icon" rect="0 0 100 100"/></Image>
          </Image>
          <Image name="Sheet" rect="600 0 400 720" Ear.takes="8"/>
          <Image name="Hidden" rect="1200 0 100 100" Ear.takes="3"/>
          <Image name="Cover" rect="1200 0 100 100"/>
          <Image name="Ghost" rect="0 0 1560 720" takes_touches="0" Ear.takes="3"/>)");
  // One frame runs before the string is cleared, so what happens while the screen is set up does
  // not count.
  Step();
  g_heard.clear();
  for (const auto& act : GetParam().frame) {
    // An empty function must not be called, but its frame still runs, so a late or repeated call
    // would show up in the string.
    if (act) act(input);
    Step();
  }
  EXPECT_EQ(g_heard, GetParam().heard);
}

// The button lies in the list, so a press on it may end as a tap of the button or a drag of the
// list. A move of 5 pixels leaves it a tap; one of 40 makes it a drag, and the button gets its up
// without a click before the list begins. A drop is told before the end of the drag. The posted
// cancels give y from the bottom: 570 is 720 - 150, the height of the press.
INSTANTIATE_TEST_SUITE_P(
    Pointer, PointerOrder,
    testing::Values(
        OrderCase{"tap",
                  {[](Input& in) { in.Press({150, 150}); }, [](Input& in) { in.Release({150, 150}); }},
                  "Button.enter Button.down Button.up Button.click "},
        OrderCase{"tap in one frame",
                  {[](Input& in) { in.Click({150, 150}); }},
                  "Button.enter Button.down Button.up Button.click "},
        OrderCase{"released elsewhere",
                  {[](Input& in) { in.Press({150, 150}); }, [](Input& in) { in.Release({500, 500}); }},
                  "Button.enter Button.down Button.up Button.exit "},
        OrderCase{"the list takes the drag, and the button lets go",
                  {[](Input& in) { in.Press({150, 150}); }, [](Input& in) { in.Move({150, 190}); },
                   [](Input& in) { in.Release({150, 190}); }},
                  "Button.enter Button.down Button.up List.begin List.drag List.end "},
        OrderCase{"a small move is no drag",
                  {[](Input& in) { in.Press({150, 150}); }, [](Input& in) { in.Move({150, 155}); },
                   [](Input& in) { in.Release({150, 155}); }},
                  "Button.enter Button.down Button.up Button.click "},
        OrderCase{"dropped on the sheet",
                  {[](Input& in) { in.Press({50, 50}); }, [](Input& in) { in.Move({700, 50}); },
                   [](Input& in) { in.Release({700, 50}); }},
                  "List.begin List.drag Sheet.drop:List List.end "},
        OrderCase{"what lies on top keeps the touch", {[](Input& in) { in.Click({1250, 50}); }}, ""},
        OrderCase{"lost focus: no click",
                  {[](Input& in) { in.Press({150, 150}); },
                   [](Input& in) { in.Post({.kind = InputEvent::Kind::Cancel, .position = {150, 570}}); }},
                  "Button.enter Button.down Button.cut "},
        OrderCase{"a call comes in the middle of a drag",
                  {[](Input& in) { in.Press({150, 300}); }, [](Input& in) { in.Move({700, 50}); },
                   [](Input& in) { in.Post({.kind = InputEvent::Kind::Cancel, .position = {700, 670}}); }},
                  "List.begin List.drag List.interrupted "}),
    [](const auto& row) {
      std::string name = row.param.name;
      // Test names may hold only letters, digits and underscores, so "tap in one frame" becomes
      // "tapinoneframe". The cast is needed because isalnum is undefined for negative char values.
      std::erase_if(name, [](char letter) { return !std::isalnum(static_cast<unsigned char>(letter)); });
      return name;
    });

class Pointer : public Stage {};

// The canvas is 200 * 0.01 = 2 units wide and 10 units from the second camera. With a field of
// view of 40 degrees that camera sees 2 * 10 * tan(20) = 7.28 units in 720 pixels, about 99 pixels
// a unit. The sign so reaches from about 681 to 879. The camera tagged as the main one stands
// elsewhere and must not be used for the hit.
TEST_F(Pointer, TouchesWidgetsOfTheWorldThroughTheCameraThatSeesThem) {
  Template::Parse(R"(
    <template>
      <Camera tag="MainCamera" culling_mask="UI" position="50 0 0"/>
      <Camera culling_mask="Default" position="0 0 -10" orthographic="0" field_of_view="40"/>
      <Canvas mode="world" scale="0.01" size="200 100"><Image name="Sign" stretch="0 0 0 0" Ear.takes="3"/></Canvas>
    </template>)",
                  "World")
      ->Make();
  g_heard.clear();
  for (const float x : {780.f, 870.f}) {  // the sign is 198 pixels wide on the screen
    input.Click({x, 360});
    Step();
  }
  EXPECT_EQ(g_heard, "Sign.down Sign.up Sign.click Sign.down Sign.up Sign.click ");
  // 110 pixels right of the middle, just past the edge of the sign at 99. Clearing after the click
  // is fine, as the click waits for the step.
  input.Click({890, 360});
  g_heard.clear();
  Step();
  EXPECT_EQ(g_heard, "");
}

TEST_F(Pointer, HearsWhatOpensAboveIt) {
  Object& screen = Make(R"(<Image name="Button" rect="0 0 100 100" Ear.takes="19"/>
                           <Image name="Dialog" rect="0 0 1560 720" active="0"/>)");
  input.Press({50, 50});
  Step();
  g_heard.clear();
  // The finger does not move here. The button must hear the exit only because something now covers
  // it, and the later release gives it an up but no click.
  screen.Find("Dialog")->SetActive(true);
  Step();
  EXPECT_EQ(g_heard, "Button.exit ");
  input.Release({50, 50});
  Step();
  EXPECT_EQ(g_heard, "Button.exit Button.up ") << "the dialog was hit at the release";
}

TEST_F(Pointer, TellsALongPressOnce) {
  Make(R"(<Image name="Button" rect="0 0 100 100" Ear.takes="3"/>)");
  input.Press({50, 50});
  // Sixty frames of 1/60 hold the finger for a second. What is heard meanwhile is cleared, so the
  // check covers the release alone: a click still follows the up after such a hold.
  Step(60);
  input.Release({50, 50});
  g_heard.clear();
  Step();
  EXPECT_EQ(g_heard, "Button.up Button.click ");
}

TEST_F(Pointer, IgnoresGroupsThatTakeNoTouchesAndFindsAllOthers) {
  Object& screen = Make(R"(<Image name="Back" rect="0 0 100 100"/>
                           <node name="Group" rect="0 0 100 100" CanvasGroup.takes_touches="0">
                             <Image name="Locked" rect="0 0 100 100"/></node>
                           <Image name="Clear" rect="0 0 100 100" color="#ffffff00"/>)");
  Step();
  // Hits come topmost first, and later siblings lie above earlier ones. 670 is 720 - 50, inside
  // all three images, but the group keeps its child out of the list.
  const auto hits = EventSystem::HitAll({50, 670});
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_EQ(hits[0].graphic->Object().Name(), "Clear") << "what is clear takes touches";
  EXPECT_EQ(hits[1].graphic->Object().Name(), "Back");
  screen.Find("Clear")->SetActive(false);
  // No step is needed in between: a hit test sees at once that an object was switched off.
  EXPECT_EQ(EventSystem::HitTest({50, 670})->Object().Name(), "Back");
  EXPECT_EQ(EventSystem::HitTest({500, 670}), nullptr);
}

TEST_F(Pointer, AButtonMayDestroyItsScreen) {
  Object& screen = Make(R"(<Image name="Button" rect="0 0 100 100" Button.interactable="1"/>)");
  // Turns false when the object is destroyed. The plain references and the button pointer dangle
  // from then on, so only this may be asked after the step.
  const Ref<Object> living = &screen;
  int clicks = 0;
  auto* button = screen.Find("Button")->Get<Button>();
  button->OnClick.Add(button, [&] {
    ++clicks;
    living->DestroyNow();
  });
  // Comes after the listener that destroys the screen and must not run any more. Together with the
  // second click of the same frame it would raise the count above 1.
  button->OnClick.Add(button, [&] { ++clicks; });
  input.Click({50, 50});
  input.Click({50, 50});
  Step(2);
  EXPECT_FALSE(living);
  EXPECT_EQ(clicks, 1);
}

TEST_F(Pointer, TheEchoOfATapReachesNoOtherScreen) {
  Object& below = Make(R"(<Image name="Below" rect="0 0 100 100" Ear.takes="3"/>)");
  Object& dialog = Make(R"(<Image name="First" rect="0 0 100 100" Ear.takes="3"/>
                           <Image name="Second" rect="0 0 100 100" active="0" Ear.takes="3"/>)");
  // The pause passes as one frame before the click and the click takes a frame of 1/60, so
  // tap(0.2f) lands about 0.217 seconds after the tap before it.
  const auto tap = [&](float after) {
    Step(1, after);
    input.Click({50, 50});
    Step();
  };
  tap(1);
  g_heard.clear();
  dialog.Find("Second")->SetActive(true);
  // A quick second tap counts although another object now lies under the finger, because both
  // belong to the same screen.
  tap(0.1f);
  EXPECT_EQ(g_heard, "Second.down Second.up Second.click ") << "the same screen";
  g_heard.clear();
  dialog.DestroyNow();
  tap(0.1f);
  EXPECT_EQ(g_heard, "") << "what the closed dialog has lain on";
  // Half a second is long enough for a tap at the same place to count as a new one.
  tap(0.5f);
  EXPECT_EQ(g_heard, "Below.down Below.up Below.click ") << "a tap of its own";

  // The server answers, and another screen opens just before he taps again.
  below.SetActive(false);
  Object& opened = Make(R"(<Image name="Opened" rect="0 0 100 100" active="0" Ear.takes="3"/>
                           <Image name="Far" rect="200 0 100 100" Ear.takes="3"/>)");
  // Lets the last tap grow old. The tap that follows is then ignored because its target has only
  // just appeared, not because it came soon after another.
  Step(1, 0.5f);
  opened.Find("Opened")->SetActive(true);
  g_heard.clear();
  tap(0.1f);
  EXPECT_EQ(g_heard, "") << "nobody has seen it yet";
  // Comes right after an ignored tap but 200 pixels away, so it is not taken for an echo.
  input.Click({250, 50});
  Step();
  EXPECT_EQ(g_heard, "Far.down Far.up Far.click ") << "another finger";

  // Who taps on and on is heard again after a second.
  tap(0.5f);
  opened.Find("Opened")->DestroyNow();
  below.SetActive(true);
  g_heard.clear();
  // Ignored taps do not put off the end for good. Four of them take 4 * 0.217 = 0.87 seconds and
  // stay silent; the next two reach 1.3 seconds, and at least one is heard.
  for (int i = 0; i < 4; ++i) tap(0.2f);
  EXPECT_EQ(g_heard, "");
  for (int i = 0; i < 2; ++i) tap(0.2f);
  EXPECT_NE(g_heard, "");

  tap(4);
  // Tells the event system that the tapped thing is gone though its screen stays. A tap 0.2
  // seconds later is then dropped, and one after another half second is heard.
  EventSystem::Get().TappedHasGone();
  g_heard.clear();
  tap(0.2f);
  EXPECT_EQ(g_heard, "") << "the row that took the place of the tapped one";
  tap(0.5f);
  EXPECT_NE(g_heard, "") << "by now he means it";
}

/// Whoever explains why it is grey hears them all the same.
TEST_F(Pointer, ADisabledButtonTakesNoClicks) {
  // The Ear on the same object takes clicks only, so it hears the clicks that the disabled button
  // refuses.
  Object& screen = Make(R"(<Image name="Button" rect="0 0 100 100" Button.interactable="0" Ear.takes="2"/>)");
  int clicks = 0;
  auto* button = screen.Find("Button")->Get<Button>();
  button->OnClick.Add(button, [&] { ++clicks; });
  g_heard.clear();
  input.Click({50, 50});
  Step();
  EXPECT_EQ(clicks, 0);
  input.Press({50, 50});
  Step();
  // Being enabled at the release is not enough: a button that was disabled at the press refuses
  // the click. The next click, pressed and released while enabled, counts.
  button->interactable = true;
  input.Release({50, 50});
  Step();
  EXPECT_EQ(clicks, 0) << "it lit up below the finger";
  EXPECT_EQ(g_heard, "Button.click Button.click ");
  input.Click({50, 50});
  Step();
  EXPECT_EQ(clicks, 1);
}

TEST_F(Pointer, DragsNothingBelowWhatAHoldHasOpened) {
  Make(R"(<Image name="List" rect="0 0 400 720" Ear.takes="4"/>)");
  Object& opened = Make(R"(<Image rect="0 0 1560 720"/>)");
  opened.SetActive(false);
  // Holds for 40 frames, about 0.67 seconds, then moves 100 pixels. The call that opens the cover
  // has to come last, since it leaves the cover open and a later press would land on it.
  const auto drag = [&](bool opens) {
    g_heard.clear();
    input.Press({150, 150});
    Step(40);
    opened.SetActive(opens);
    input.Move({150, 250});
    Step();
    input.Release({150, 250});
    Step();
    return g_heard;
  };
  EXPECT_EQ(drag(false), "List.begin List.drag List.end ");
  EXPECT_EQ(drag(true), "");
}

/// Remembers where a drag set off.
class Hand : public PointerTarget {
 public:
  uint8_t TakenEvents() const override { return kDrag; }
  void OnBeginDrag(const PointerEvent& event) override { begun = event.touched; }
  void OnEndDrag(const PointerEvent& event) override { ended = event.touched; }
  // The full name is needed because the inherited Object() method hides the type of that name
  // inside the class.
  Ref<::engine::Object> begun, ended;
  DESCRIBE(Hand, PointerTarget)
};
DESCRIBED(Hand)

TEST_F(Pointer, ADragKnowsTheGraphicThatWasPressed) {
  Object& screen = Make(R"(<Hand name="Hand" rect="0 0 400 200"><Image name="A" rect="0 0 100 200"/>
                             <Image name="B" rect="100 0 300 200"/></Hand>)");
  auto* hand = screen.Find("Hand")->Get<Hand>();
  // 95 is inside A, which ends at 100, and the move goes on to 200, over B. Both calls must still
  // name A, the graphic under the press and not the one under the finger now.
  input.Press({95, 100});
  Step();
  input.Move({200, 100});
  Step();
  EXPECT_EQ(hand->begun, screen.FindBelow("A"));
  input.Release({200, 100});
  Step();
  EXPECT_EQ(hand->ended, screen.FindBelow("A"));
}

}  // namespace
