/*
 * Drives the game's small UI parts the way a player would: markup is built into objects, a finger
 * is pressed, moved and released at fixed points, frames are stepped, and the outcome is read back
 * from the objects. Most event handlers write into one shared text of notes, which a test takes
 * and empties, so each check covers what happened since the last one. Frames must pass between
 * input and check wherever a part answers over time. The later tests need no stage: they call
 * static or free functions, or build a world of their own.
 */
#include <gtest/gtest.h>

#include "engine/core/template.h"
#include "tests/engine/ui/stage.h"
#include "ui/parts/auto_scale_text.h"
#include "ui/parts/game_system_info.h"
#include "ui/parts/html_color.h"
#include "ui/parts/language_tools.h"
#include "ui/parts/object_tools.h"
#include "ui/parts/page_view.h"
#include "ui/parts/pointer_click_listener.h"
#include "ui/parts/tab_group.h"
#include "ui/parts/toggle_button.h"
#include "ui/parts/touch_events.h"
#include "ui/parts/ui_effects.h"
#include "ui/parts/ui_tools.h"

namespace Game {
namespace {

// Collects what handlers were called with, in order, as words that each end in a space. An
// expected text such as "1 2 " therefore checks the order and the number of calls as well as their
// arguments.
class Notes : public engine::Component {
 public:
  void OnPlain(engine::Ref<engine::Object> object) { told += object->Name() + " "; }
  void OnWith(engine::Ref<engine::Object>, int number) { told += std::to_string(number) + " "; }
  void OnNote(const std::string& what, bool on) { told += what + (on ? "+ " : "- "); }
  // Empties the text while returning it, so a forgotten call would let old events leak into the
  // next check.
  std::string Take() { return std::exchange(told, ""); }
  std::string told;
  DESCRIBE(Notes, engine::Component, METHODS(OnPlain, OnWith, OnNote))
};
DESCRIBED(Notes)

class UiWidgets : public Stage {
 protected:
  // The canvas belongs to the base class and so exists before this initializer runs. gtest builds
  // a new fixture for each test, so the notes start empty.
  Notes& notes = canvas->Add<Notes>();
  // Holds the finger for whole frames of 0.02 s: 0.6 s make 30 frames, 0.1 s make 5. The frame
  // after the release lets the parts see it before the test checks.
  void Press(engine::Vec2 at, float seconds) {
    input.Press(at);
    Step(static_cast<int>(seconds * 50), 0.02f);
    input.Release(at);
    Step(1, 0.02f);
  }
};

// Goes through the handlers one tile can have at once. The order of the steps matters, because
// each builds on the handlers that the earlier ones left registered.
TEST_F(UiWidgets, ClickListenersTellClicksFromLongPresses) {
  engine::Object* tile = Make(R"(<Image name="Tile" rect="0 0 200 200"/>)").Find("Tile");
  const MessageHandler plain{&notes, &Notes::OnPlain};
  UITools::RegisterClickListener(tile, plain);
  Press({100, 100}, 0.6f);
  EXPECT_EQ(notes.Take(), "Tile ");  // long presses are off: any press is a click

  // The number in braces reaches OnWith as its second argument, so 1 marks the beginning of a long
  // press and 2 its end. Holding for 0.5 s gives both and no click; 0.1 s still gives the plain
  // click.
  UITools::RegisterBeginLongClickListener(tile, {&notes, &Notes::OnWith}, {1});
  UITools::RegisterEndLongClickListener(tile, {&notes, &Notes::OnWith}, {2});
  Press({100, 100}, 0.5f);
  EXPECT_EQ(notes.Take(), "1 2 ");
  Press({100, 100}, 0.1f);
  EXPECT_EQ(notes.Take(), "Tile ");

  UITools::RegisterClickListener(tile, {&notes, &Notes::OnWith}, {7});  // now the plain one is passed by
  Press({100, 100}, 0.1f);
  EXPECT_EQ(notes.Take(), "7 ");
  // Taking the newer click handler away does not bring the plain one back: a short press now tells
  // nothing. The long press handlers stay, although they call the same method.
  UITools::UnRegisterClickListener(tile, MessageHandler{&notes, &Notes::OnWith});
  Press({100, 100}, 0.1f);
  EXPECT_EQ(notes.Take(), "");
  Press({100, 100}, 0.5f);
  EXPECT_EQ(notes.Take(), "1 2 ");
  // The null needs the cast to have the type of an object pointer. Registration reports the
  // missing object by returning false.
  EXPECT_FALSE(UITools::RegisterClickListener(static_cast<engine::Object*>(nullptr), plain));

  PointerClickListener& listener = PointerClickListener::Get(*tile);
  listener.EnableLongClick(false);
  listener.SetParam({});
  UITools::RegisterClickListener(tile, {&notes, &Notes::OnWith}, {3});
  // The three presses begin 0.12 s apart, five frames held and one after the release, which is too
  // close for the interval check: just the first counts.
  listener.EnableClickIntervalCheck(true);
  for (int i = 0; i < 3; ++i) Press({100, 100}, 0.1f);
  EXPECT_EQ(notes.Take(), "3 ");
}

/// Neither a finger that has slipped off nor one that held a tile when it was put away.
TEST_F(UiWidgets, OnlyAFingerOnTheTileBeginsALongPress) {
  engine::Object* tile = Make(R"(<Image name="Tile" rect="0 0 200 200"/>)").Find("Tile");
  UITools::RegisterBeginLongClickListener(tile, {&notes, &Notes::OnPlain});
  // Both rounds hold the tile for 0.1 s, too short for a long press, before the finger leaves or
  // the tile is put away.
  for (const bool put_away : {false, true}) {
    input.Press({100, 100});
    Step(5, 0.02f);
    put_away ? tile->SetActive(false) : input.Move({400, 400});
    Step(1, 0.02f);
    // In the second round the finger is still down at the same place when the tile comes back. The
    // 30 frames that follow last 0.6 s, longer than the 0.5 s that begin a long press in the test
    // above, so a count that went on would be told.
    tile->SetActive(true);
    Step(30, 0.02f);
    input.Release({400, 400});
    Step(1, 0.02f);
    EXPECT_EQ(notes.Take(), "") << put_away;
  }
}

// A press of 0.4 s is too short to tell anything, and one of 0.7 s begins and ends. In the last
// part the press has begun after 0.6 s when the finger slides off the tile: that cancels it, and
// the later release adds no end.
TEST_F(UiWidgets, LongPressEventsEndOrCancel) {
  engine::Object* tile = Make(R"(<Image name="Tile" rect="0 0 200 200"/>)").Find("Tile");
  auto& hold = tile->Add<LongClickEvent>();
  hold.onLongPress.Add({}, [&] { notes.told += "begin "; });
  hold.onLongPressEnd.Add({}, [&] { notes.told += "end "; });
  hold.onLongPressCancel.Add({}, [&] { notes.told += "cancel "; });
  Press({100, 100}, 0.4f);
  EXPECT_EQ(notes.Take(), "");
  Press({100, 100}, 0.7f);
  EXPECT_EQ(notes.Take(), "begin end ");
  input.Press({100, 100});
  Step(30, 0.02f);
  input.Move({400, 400});
  Step(1, 0.02f);
  input.Release({400, 400});
  Step(1, 0.02f);
  EXPECT_EQ(notes.Take(), "begin cancel ");
}

// The step of 120 puts the tabs at x 0 to 100, 120 to 220 and 240 to 340, so the taps at 170 and
// 290 hit the second and the third.
constexpr const char* kTabs = R"(
  <node name="Group" stretch="0 0 0 0" UITabGroup.AllowRepeatSelected="0">
    <repeat count="3" step="120 0">
      <Button name="Tab" rect="0 0 100 60" Image.color="#ffffff"><Text name="Title" rect="0 0 100 60"/>
        <component type="UITextTabEntry" Tab="."/></Button>
    </repeat>
  </node>)";

TEST_F(UiWidgets, TabsAreSelectedByTapAndHeldBack) {
  auto& group = *Make(kTabs).FindBelow("Group")->Get<UITabGroup>();
  int index = 0;
  for (UITabEntry* entry : group.Object().GetAllBelow<UITabEntry>()) {
    entry->TabIndex = 10 + index++;
    // The handler runs while the group still has the former selection, which is why it can note
    // both, as in "11>10". A 0 stands for no selection before.
    entry->OnSelected = [&](UITabEntry& now) {
      const UITabEntry* before = group.Selected();
      notes.told += std::to_string(before ? before->TabIndex : 0) + ">" + std::to_string(now.TabIndex) + " ";
    };
    group.AddEntry(entry);
  }
  // SelectTabEntry goes by TabIndex, here 10 to 12, whereas SelectTabIndex goes by position: 0 is
  // the entry numbered 10. Position 5 does not exist and changes nothing.
  group.SelectTabEntry(11);
  group.SelectTabIndex(0);
  group.SelectTabIndex(5);
  EXPECT_EQ(notes.Take(), "0>11 11>10 ");
  input.Click({290, 30});
  Step(3);
  input.Click({290, 30});  // selected already
  Step(3);
  EXPECT_EQ(notes.Take(), "10>12 ");
  // An entry with OnPreSelected holds a tap back: the handler is called in place of the selection.
  // Selecting waits until Callback is called for the entry, and the group still has 12 until then.
  group.GetEntry(11)->OnPreSelected = [](UITabEntry&) {};
  input.Click({170, 30});
  Step(3);
  EXPECT_EQ(notes.Take(), "");
  group.GetEntry(11)->Callback(*group.GetEntry(11));
  EXPECT_EQ(notes.Take(), "12>11 ");
  group.ClearEntry();
  EXPECT_FALSE(group.Selected());
}

TEST_F(UiWidgets, ToggleButtonsOfAGroup) {
  engine::Object& screen = Make(R"(
    <node name="Group" ToggleButtonGroup.allowSwitchOff="0"/>
    <repeat count="2" step="120 0">
      <Image name="Toggle" rect="0 0 100 60" ToggleButton.group="Group"/>
    </repeat>)");
  auto& group = *screen.GetBelow<ToggleButtonGroup>();
  const auto toggles = screen.GetAllBelow<ToggleButton>();
  ASSERT_EQ(toggles.size(), 2u);
  for (ToggleButton* toggle : toggles) toggle->SetGroup(&group);
  // The index is captured by value, since the handlers run long after the loop variable has gone.
  for (int i = 0; i < 2; ++i)
    toggles[i]->onValueChanged.Add({}, [this, i](bool on) { notes.OnNote(std::to_string(i), on); });
  toggles[0]->SetIsOn(true);  // from code: silent
  EXPECT_EQ(notes.Take(), "");
  // This hits the second toggle, at x 120 to 220. The group turns the first one off without an
  // event of its own, so the notes hold "1+ " and no "0- ".
  input.Click({170, 30});
  Step(3);
  EXPECT_EQ(notes.Take(), "1+ ");
  EXPECT_FALSE(toggles[0]->IsOn());
  input.Click({170, 30});  // the last one stays on and says so
  Step(3);
  EXPECT_EQ(notes.Take(), "1+ ");
  // Code may turn the whole group off even though allowSwitchOff is 0, which binds taps.
  group.SetAllTogglesOff();
  EXPECT_FALSE(group.AnyTogglesOn());
  // A toggle that was never put into the group may not speak for it, and the group throws.
  ToggleButton& stranger = engine::Object::Create("stranger").Add<ToggleButton>();
  EXPECT_THROW(group.NotifyToggleOn(stranger), std::invalid_argument);
}

TEST_F(UiWidgets, SwitchTellsOfEachTurnOnce) {
  engine::Object& screen = Make(R"(
    <node name="Switch" stretch="0 0 0 0" SwitchButton.ColorOn="#ffffff" SwitchButton.ColorOff="#000000">
      <Toggle name="ToggleA" rect="0 0 100 60" Image.color="#ffffff"/>
      <Toggle name="ToggleB" rect="120 0 100 60" Image.color="#ffffff"/>
      <Text name="TextToggleA"/><Text name="TextToggleB"/>
    </node>)");
  auto& button = *screen.GetBelow<SwitchButton>();
  button.onValueChanged.Add({}, [this](bool on) { notes.OnNote("", on); });
  Step();
  // Two clicks on the first toggle and one on the second make three clicks but two turns, so one
  // click has to pass without an event.
  for (const engine::Vec2& at : {engine::Vec2(50, 30), engine::Vec2(50, 30), engine::Vec2(170, 30)}) {
    input.Click(at);
    Step(3);
  }
  EXPECT_EQ(notes.Take(), "+ - ");
}

// The toggle starts off, so the label is blue after the first frame; the click turns it on and the
// label red.
TEST_F(UiWidgets, LabelsTakeTheColorOfTheirToggle) {
  engine::Object& screen = Make(R"(
    <Toggle name="Tab" rect="0 0 100 60" Image.color="#ffffff" ToggleLabelColor.OnColor="#ff0000"
            ToggleLabelColor.OffColor="#0000ff"><Text name="Label"/></Toggle>)");
  const engine::Text& label = *screen.GetBelow<engine::Text>();
  Step();
  EXPECT_EQ(label.color, engine::Color(0, 0, 1, 1));
  input.Click({50, 30});
  Step(3);
  EXPECT_EQ(label.color, engine::Color(1, 0, 0, 1));
}

TEST_F(UiWidgets, PageMarksGrowAndHide) {
  auto& pages = *Make(R"(
    <node name="Pages" rect="0 0 400 40">
      <node name="ContentLayout" stretch="0 0 0 0" HorizontalLayout.spacing="10"/>
      <Image name="PageItem" size="20 20"/>
      <Image name="Highlight" size="20 20" LayoutElement.ignore_layout="1"/>
      <component type="UIPageView"/>
    </node>)")
                     .GetBelow<UIPageView>();
  engine::Object& marks = *pages.Object().Find("ContentLayout");
  // Counts the active marks, not the existing ones; the difference between the two is what this
  // test is about.
  const auto shown = [&] {
    int count = 0;
    for (engine::Object* mark : marks.Children()) count += mark->ActiveSelf();
    return count;
  };
  pages.Init(5, 2);
  EXPECT_EQ(shown(), 5);
  Step(2);
  EXPECT_EQ(pages.Object().Find("Highlight")->AnchoredPosition(), marks.Child(2)->AnchoredPosition());
  // Going from 5 pages to 3 hides two marks, and going to 4 shows one of them again. The layout
  // keeps its 5 children throughout, so marks are reused and not made anew.
  pages.Init(3, 0);
  EXPECT_EQ(shown(), 3);
  pages.Init(4, 0);
  EXPECT_EQ(shown(), 4);
  EXPECT_EQ(marks.Children().size(), 5u);
}

// The finger drags 90 to the left, less than a quarter of the page's width of 400, so it is the
// flick and not the distance that turns the page.
TEST_F(UiWidgets, AFlickGoesOnePageOnUnlessACallInterruptsIt) {
  auto& pages = *Make(R"(
    <ScrollPageAnimation name="Pages" rect="0 0 400 300">
      <Image name="List" stretch="0 0 0 0" ListView.horizontal="1" ListView.vertical="0">
        <node name="Page" size="400 300" active="0"/></Image></ScrollPageAnimation>)")
                     .GetBelow<ScrollPageAnimation>();
  int turned_to = -1;
  pages.Init([](engine::ListView& list, int) { return list.NewItem("Page"); }, 3, true, {},
             [&](int page) { turned_to = page; });
  // The interrupted round comes first because it must leave the list on page 0; the same drag with
  // a proper release then leads to page 1. As turned_to starts at -1, the 0 shows that the handler
  // was called.
  for (const bool called : {true, false}) {
    input.Press({300, 100});
    for (const float x : {270.f, 240.f, 210.f}) {
      Step();
      input.Move({x, 100});
    }
    Step();
    called ? input.Interrupt() : input.Release({210, 100});
    Step(60);
    EXPECT_EQ(turned_to, called ? 0 : 1);
  }
}

TEST_F(UiWidgets, NumbersCountUpFrameByFrame) {
  engine::Object& screen = Make(R"(<Text name="Number" text="10" rect="0 0 100 40"/>)");
  auto& text = *screen.GetBelow<engine::Text>();
  auto& count = screen.Add<UINumberAnim>();
  // Counts from the 10 in the text to 20 within one second, with a plus sign. The first frame
  // still shows the start; 30 frames in all are half the way, 15.
  count.Do(&text, 1, 20, true);
  Step(1);
  EXPECT_EQ(text.text, "+10");
  Step(29);
  EXPECT_EQ(text.text, "+15");
  count.Do(&text, 0.5f, 0);  // from where it stands
  Step(32);
  EXPECT_EQ(text.text, "0");
  // A text that is no number gives nothing to count from, so the target stands there at once,
  // without a frame in between.
  text.SetText("soon");
  count.Do(&text, 1, 7);
  EXPECT_EQ(text.text, "7");
}

TEST_F(UiWidgets, TextsAreDrawnAtDoubleSizeAndKeepTheirPlace) {
  engine::Object& screen = Make(R"(<Text name="Words" text="some words that need two lines" font_size="20"
      best_fit_min="10" rect="100 100 150 100"/>)");
  auto& text = *screen.Find("Words")->Get<engine::Text>();
  // Has to be measured before AutoResize, which changes the font size and the box.
  const float height = text.PreferredHeight();
  // The answer is the size before doubling, 150 wide, while the object itself becomes 300 wide. A
  // second call finds the text doubled already, changes nothing and returns zeros.
  EXPECT_EQ(AutoScaleText::AutoResize(&text, AutoScaleText::Vertical), engine::Vec2(150, height));
  EXPECT_EQ(text.Object().Size(), engine::Vec2(300, 2 * height + 1));
  EXPECT_EQ(text.font_size, 40);
  EXPECT_EQ(text.best_fit_min, 20);
  EXPECT_NEAR(text.PreferredHeight(), height, 1);
  EXPECT_EQ(AutoScaleText::AutoResize(&text, AutoScaleText::Vertical), engine::Vec2(0, 0));
}

TEST_F(UiWidgets, AChangedTextSwellsAndIsAsLargeAsBefore) {
  auto& text = *Make(R"(<Text name="Number" text="4" rect="0 0 100 40"/>)").GetBelow<engine::Text>();
  // A text at double size rests at a scale of 0.5, so the swelling has to return to 0.5 and not to
  // 1.
  text.Object().GetOrAdd<AutoScaleText>().AutoReSize();
  UITools::PlayTextChangeScaleAnim(&text, 4);
  Step(10, 0.02f);
  EXPECT_EQ(text.Object().LocalScale().x, 0.5f) << "nothing has changed";
  // After 15 frames, 0.3 s, the text is larger than at rest; after 35 frames, 0.7 s, it must be
  // back exactly, or repeated changes would make it drift.
  UITools::PlayTextChangeScaleAnim(&text, 5);
  Step(15, 0.02f);
  EXPECT_GT(text.Object().LocalScale().x, 1);
  Step(20, 0.02f);
  EXPECT_EQ(text.text, "5");
  EXPECT_EQ(text.Object().LocalScale().x, 0.5f);
}

TEST_F(UiWidgets, TextsAtDoubleSizeFollowTheirParent) {
  engine::Object& screen = Make(R"(<node name="Row" rect="0 0 100 40">
      <Text name="Words" stretch="10 5 20 5"/></node>)");
  engine::Object& row = *screen.Find("Row");
  row.GetOrAdd<AutoScaleText>().AutoReSize();
  const engine::Object& words = *row.Child(0);
  // The margins of 10 and 20 leave 70 of a width of 100, and the text is twice that, 140; a width
  // of 300 gives 540. No frame is stepped, so the size must follow at once.
  for (const float width : {100.f, 300.f}) {
    row.SetWidth(width);
    EXPECT_EQ(words.Size(), engine::Vec2(2 * (width - 30), 60));
    // Going through world space takes in the text's own scale: its visible left edge must stay 10
    // inside the row, whatever the row's width.
    const engine::Vec3 left = words.LocalToWorld({words.LocalRect().min, 0});
    EXPECT_FLOAT_EQ(row.WorldToLocal(left).x - row.LocalRect().min.x, 10) << width;
  }
}

TEST_F(UiWidgets, ADialogKeepsItsShareOfATallWindow) {
  engine::Object* window = Make(R"(
    <node name="Window" anchor="0 0 0 0" size="1560 720">
      <Image name="Dialog" anchor="0.5 0.5 0.5 0.5" size="1200 576" FitsTallWindow.Stretches="1"/>
    </node>)")
                               .Find("Window");
  const engine::Object* dialog = window->Find("Dialog");
  // The dialog has 576 of 720, a share of 0.8. At 1170 it must be 936 high, and scaling alone
  // would make it 1950 wide, beyond the 1440 allowed. At 877 scaling would give about 1462, just
  // past that limit. The 720 in between checks that it shrinks again.
  for (const float height : {1170.f, 720.f, 877.f}) {
    window->SetSize({1560, height});
    Step(1, 0.02f);
    // The part may change the size, the scale or both, so only their product says what is seen.
    const engine::Vec2 seen = dialog->Size() * dialog->LocalScale().x;
    EXPECT_NEAR(seen.y, height * 0.8f, 0.1f);
    EXPECT_LE(seen.x, 1440.1f);
  }
}

// The negative x scale of the parent mirrors its children. The particles with a trail get a
// negative scale of their own in answer, and those without one keep 3.
TEST_F(UiWidgets, MirroredParentsTurnDrawnOutParticles) {
  engine::Object& effect = *Make(R"(
    <node name="Effect" scale="-2 1 1">
      <ParticleSystem name="Sparks" trail="0.1" scale="3"/>
      <ParticleSystem name="Scraps" scale="3"/>
      <component type="VfxStretchedBillboardFlip"/>
    </node>)")
                                .Find("Effect");
  Step(3, 0.02f);
  EXPECT_EQ(effect.Find("Sparks")->LocalScale().x, -3);
  EXPECT_EQ(effect.Find("Scraps")->LocalScale().x, 3);
}

TEST(SystemSigns, FollowTheirLimits) {
  struct Row {
    float battery;
    const char* battery_sign;
    int ping;
    const char* wifi_sign;
  };
  // The pings 350 and 351 lie on both sides of a limit: 350 still has the second sign.
  for (const Row& row : {Row{1, "UI_Battle_Power1", 150, "UI_Battle_Signal1"},
                         Row{0.2f, "UI_Battle_Power2", 350, "UI_Battle_Signal2"},
                         Row{0.1f, "UI_Battle_Power3", 351, "UI_Battle_Signal3"}}) {
    EXPECT_EQ(GameSystemInfo::BatterySign(row.battery), row.battery_sign);
    EXPECT_EQ(GameSystemInfo::WifiSign(row.ping), row.wifi_sign);
  }
}

// The times add up over the calls: at 0.05 s the shake is still waiting, at 0.15 s it is felt, and
// at 1.05 s it is over and has left the list.
TEST(Shakes, AreFeltAfterTheirDelayUntilTheirEnd) {
  engine::World world;
  auto& shake = *engine::Template::Parse(R"(<template root="ShakenInstance" Params="2 3"/>)", "shake")
                     ->Make()
                     ->Get<ShakenInstance>();
  ASSERT_EQ(ShakenInstance::Of(0).size(), 1u);
  EXPECT_EQ(shake.OnUpdateInstance(0.05f).Magnitude, 0);
  ShakenParams felt;
  // Blending adds to what is there, so the sum has to start from zero.
  felt.ZeroParams();
  felt.BlendParams(shake.OnUpdateInstance(0.1f));
  EXPECT_EQ(felt.Magnitude, 2);
  EXPECT_EQ(felt.Roughness, 3);
  EXPECT_FLOAT_EQ(felt.PosInfluence.x, 0.15f);
  shake.OnUpdateInstance(0.9f);
  EXPECT_TRUE(ShakenInstance::Of(0).empty());
}

TEST(ColorText, IsReadAsInWebPages) {
  engine::Color color;
  EXPECT_TRUE(ParseHtmlColor("#FFE96F", color));
  EXPECT_FLOAT_EQ(color.g, 0xe9 / 255.f);
  EXPECT_TRUE(ParseHtmlColor("#ffffff80", color));
  EXPECT_FLOAT_EQ(color.a, 128 / 255.f);
  EXPECT_TRUE(ParseHtmlColor("Orange", color));
  // The bad texts are too short, have a letter that is no hex digit, or merely begin like a
  // color's name. A failed read still writes the color, with an alpha of 0, so callers can't count
  // on keeping their old value.
  for (const char* bad : {"", "#12", "#12345g", "orangish"}) {
    EXPECT_FALSE(ParseHtmlColor(bad, color)) << bad;
    EXPECT_EQ(color.a, 0) << bad;
  }
}

// Only points in the file name count: "a.b/title" has one in its folder alone and gives an empty
// text, as does a missing language.
TEST(LanguageFiles, HaveTheirSuffixBeforeTheFirstPoint) {
  EXPECT_EQ(LanguageVariant("a/b/title.png", "ja"), "a/b/title_ja.png");
  EXPECT_EQ(LanguageVariant("a.b.png", "en"), "a_en.b.png");
  EXPECT_EQ(LanguageVariant("a.b/title", "en"), "");
  EXPECT_EQ(LanguageVariant("title.png", ""), "");
}

// One screen and what the part should make of it. The edges left and right are measured from the
// anchors; the name becomes part of the test's name, where gtest takes letters, digits and
// underscores.
struct ShapeCase {
  const char* name;
  engine::Vec2 screen;
  float scale, anchor, left, right;
};
class ScreenShapes : public testing::TestWithParam<ShapeCase> {};
TEST_P(ScreenShapes, AreFitted) {
  engine::World world;
  engine::SetScreenSize(GetParam().screen);
  engine::Object& parent = engine::Object::Create("parent");
  parent.MakeRect();
  engine::Object& rect = engine::Object::Create("rect", &parent);
  rect.MakeRect();
  rect.Stretch();
  rect.Add<UIResolutionAdapt>();
  world.Step(0.02f);
  world.Step(0.02f);
  // The screen size outlives this test's world, so it is put back for the tests that follow.
  engine::SetScreenSize({1560, 720});
  EXPECT_NEAR(rect.LocalScale().x, GetParam().scale, 1e-4);
  EXPECT_NEAR(rect.AnchorMin().x, GetParam().anchor, 1e-4);
  // The position is that of the pivot, so the pivot's share of the width is taken off to get the
  // left edge.
  const float left = rect.AnchoredPosition().x - rect.SizeDelta().x * rect.Pivot().x;
  EXPECT_NEAR(left, GetParam().left, 0.01);
  EXPECT_NEAR(left + rect.SizeDelta().x, GetParam().right, 0.01);
}
// The wide screen moves the left anchor in by 1/26, which is 60 of 1560. The narrow one is 4:3,
// and 4:3 divided by 16:9 gives the scale of 0.75; the rect then reaches past its anchors to fill
// the width.
INSTANTIATE_TEST_SUITE_P(Ui, ScreenShapes,
                         testing::Values(ShapeCase{"usual", {1280, 720}, 1, 0, 0, 0},
                                         ShapeCase{"wide", {2340, 1080}, 1, 0.03846f, 0, 0},
                                         ShapeCase{"narrow", {1280, 960}, 0.75f, 0, -160, 161}),
                         [](const auto& row) { return std::string(row.param.name); });

}  // namespace
}  // namespace Game
