/*
 * Drives toggles, sliders, dropdowns, links and progress bars as a player would and checks their
 * values, events and sizes. Templates build the widgets, clicks and moves wait for a step of the
 * world, and listeners note the events. Calls from code, such as setting a value, are checked
 * straight away without a step.
 */
#include "engine/ui/dropdown.h"
#include "engine/ui/layout.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

class Widgets : public Stage {};

TEST_F(Widgets, TogglesOfAGroupTurnOffBeforeTheNewOneTurnsOn) {
  Object& screen = Make(R"(<ToggleGroup rect="0 0 300 50">
      <Image name="A" rect="0 0 100 50" Toggle.on="1"/><Image name="B" rect="100 0 100 50" Toggle.on="0"/></ToggleGroup>)");
  std::string heard;
  Toggle* toggles[2];
  for (int i = 0; i < 2; ++i) {
    toggles[i] = screen.Child(0)->Child(static_cast<size_t>(i))->Get<Toggle>();
    // The index is captured by value, as the loop variable is gone when the event comes; the text
    // is captured by reference and outlives the clicks.
    toggles[i]->OnValueChanged.Add(
        toggles[i], [&heard, i](bool on) { heard += "AB"[i] + std::string(on ? "+ " : "- "); });
  }
  // Empties the text as it returns it, so each check sees only the events since the last one.
  const auto take = [&] { return std::exchange(heard, ""); };
  input.Click({150, 20});
  Step();
  EXPECT_EQ(take(), "A- B+ ");
  input.Click({150, 20});
  Step();
  EXPECT_EQ(take(), "B+ ") << "the only one stays on, and says so";
  toggles[0]->SetOn(true);
  EXPECT_EQ(take(), "B- A+ ") << "code raises events too";
  toggles[0]->SetOn(true);
  EXPECT_EQ(take(), "") << "the same value does not";
  // The group still keeps a single toggle on: the first one goes off, but neither of them raises
  // an event.
  toggles[1]->SetOnSilently(true);
  EXPECT_EQ(take(), "");
  EXPECT_FALSE(toggles[0]->IsOn());
}

TEST_F(Widgets, ASliderFollowsTheFinger) {
  Object& screen = Make(R"(<Image name="Slider" rect="100 0 200 40" Slider.max="10" Slider.whole="1">
      <Image name="Fill"/></Image>)");
  auto* slider = screen.Find("Slider")->Get<Slider>();
  std::string heard;
  slider->OnValueChanged.Add(slider, [&](float now) { heard += fmt::format("{:g} ", now); });
  // The slider starts at 100 and is 200 wide, with values up to 10. A press at 200 gives 100 / 200
  // * 10 = 5, a move to 261 gives 8.05, rounded to 8, and 900 is held at 10. The release adds no
  // event.
  input.Press({200, 20});
  Step();
  input.Move({261, 20});
  Step();
  input.Move({900, 20});
  Step();
  input.Release({900, 20});
  Step();
  EXPECT_EQ(heard, "5 8 10 ");
  EXPECT_EQ(slider->Fill->Size().x, 200);
  // Values set from code are rounded to whole numbers as well and raise the event.
  slider->SetValue(3.4f);
  EXPECT_EQ(heard, "5 8 10 3 ");
}

TEST_F(Widgets, ADropdownOpensChoosesAndClosesOnATouchElsewhere) {
  Object& screen = Make(R"(<Image name="Servers" rect="0 0 200 40" Dropdown.options="One|Two|Three">
      <Text name="Caption"/>
      <VerticalLayout name="List" rect="0 40 200 200"><Image name="Item" rect="0 0 200 40"><Text/></Image></VerticalLayout>
      </Image>)");
  auto* servers = screen.Find("Servers")->Get<Dropdown>();
  int changes = 0;
  servers->OnValueChanged.Add(servers, [&](int) { ++changes; });
  EXPECT_EQ(servers->Caption->text, "One");
  input.Click({50, 20});
  Step();
  ASSERT_TRUE(servers->Opened());
  // The list starts at 40 and its rows are 40 high, so the third reaches from 120 to 160. Its
  // index is 2, as values count from zero.
  input.Click({50, 140});  // the third one
  Step();
  EXPECT_FALSE(servers->Opened());
  EXPECT_EQ(servers->value, 2);
  EXPECT_EQ(servers->Caption->text, "Three");
  EXPECT_EQ(changes, 1);
  input.Click({50, 20});
  Step();
  // Hits neither the field nor the list: the dropdown closes and the choice stays, which the
  // unchanged count below confirms.
  input.Click({800, 600});
  Step();
  EXPECT_FALSE(servers->Opened());
  servers->SetOptions({"Four"});
  EXPECT_EQ(servers->Caption->text, "Four");
  EXPECT_EQ(changes, 1) << "filling is silent";
  servers->SetValue(-1);
  EXPECT_EQ(servers->Caption->text, "");
}

TEST_F(Widgets, ADropdownAtTheLowerEdgeOpensUpwards) {
  // The field stands 60 above the lower edge of the canvas. The list needs 120 and a gap of 4, so
  // it does not fit below and has to open upwards.
  Object& screen = Make(
      R"(<Image name="Servers" anchor="0 0 0 0" pivot="0 0" size="200 40" offset="0 60" Dropdown.options="One|Two|Three">
      <VerticalLayout name="List" anchor="0 0 1 0" pivot="0.5 1" size="0 120" offset="0 -4"><Image name="Item" size="200 40"><Text/></Image></VerticalLayout>
      </Image>)");
  Object* list = screen.Find("Servers")->Find("List");
  screen.Find("Servers")->Get<Dropdown>()->Open();
  // Measured from the lower edge of the field, which is its pivot: 40 for its height and 4 for the
  // gap, now kept on the upper side.
  EXPECT_FLOAT_EQ(list->LocalRect().min.y + list->LocalPosition().y, 44) << "above the field";
  screen.Find("Servers")->SetAnchoredPosition({0, 300});
  // The side is chosen on opening, so the list is closed and opened again after the move. With 300
  // below the field there is room for the 124, and the top of the list lies 4 under it.
  screen.Find("Servers")->Get<Dropdown>()->Close();
  screen.Find("Servers")->Get<Dropdown>()->Open();
  EXPECT_FLOAT_EQ(list->LocalRect().Max().y + list->LocalPosition().y, -4);
}

TEST_F(Widgets, LinksAreFoundColouredAndTapped) {
  Object& screen = Make(R"(<RichText name="Terms" rect="0 0 600 30" font_size="20" align="left"/>)");
  auto* terms = screen.Find("Terms")->Get<RichText>();
  // The second address holds a space and is not taken for a link, so only one is found.
  terms->SetText("阅读 <a href=terms>the terms</a>. <a href=a b>no</a>");
  std::string opened;
  terms->OnLink.Add(terms, [&](std::string address) { opened += address; });
  Step();
  ASSERT_EQ(terms->Links().size(), 1u);
  const auto boxes = terms->Boxes(terms->Links()[0]);
  ASSERT_EQ(boxes.size(), 1u);
  // Boxes are in the coordinates of the text object. Taking off its left edge gives the distance
  // from that edge, which is also the screen position, since the object starts at 0.
  const float middle = boxes[0].Center().x - terms->Object().LocalRect().min.x;
  input.Click({middle, 15});
  // Falls on the words before the link and must add nothing to the address.
  input.Click({5, 15});
  Step();
  EXPECT_EQ(opened, "terms");
  EXPECT_EQ(ColorLinks("Read <a href=terms>the terms</a>.", "#4fa5e1", nullptr),
            "Read <color=#4fa5e1>the terms</color>.");
  // A link that is never closed comes back as it was, even with 60000 letters behind it.
  const std::string open(60000, 'x');
  EXPECT_EQ(ColorLinks("<a href=u>" + open, "#fff", nullptr), "<a href=u>" + open);
}

TEST_F(Widgets, BarsGlideAndAPalerStripFollows) {
  Object& screen = Make(R"(<Image name="Bar" rect="0 0 100 10" ProgressBar.value="1">
      <Image name="Trail"/><Image name="Fill"/></Image>)");
  auto* bar = screen.Find("Bar")->Get<ProgressBar>();
  Step();
  EXPECT_EQ(bar->Fill->Size().x, 100);
  bar->value = 0.5f;
  // After 0.1 seconds the fill is still on its way and the strip has not moved. At 0.3 seconds the
  // fill has arrived at half, and by 0.8 the strip has too.
  Step(1, 0.1f);
  EXPECT_GT(bar->Fill->Size().x, 50);
  EXPECT_EQ(bar->Trail->Size().x, 100);
  Step(2, 0.1f);
  EXPECT_EQ(bar->Fill->Size().x, 50);
  Step(5, 0.1f);
  EXPECT_EQ(bar->Trail->Size().x, 50);
}

TEST_F(Widgets, AnObjectIsCopiedAsItIs) {
  Object& screen =
      Make(R"(<Image name="Card" rect="10 20 100 50" Toggle.on="0"><Image name="Check"/></Image>)");
  Object* card = screen.Find("Card");
  // Changed after the template built the card, so the copy can only match if it is taken from the
  // object as it is now.
  card->Get<Image>()->color = {1, 0, 0, 1};
  card->Get<Toggle>()->SetOn(true);
  Object* copy = Template::Of(*card)->Make(&screen);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->Name(), "Card");
  EXPECT_EQ(copy->LocalPosition(), card->LocalPosition());
  EXPECT_EQ(copy->Get<Image>()->color, (Color{1, 0, 0, 1}));
  EXPECT_TRUE(copy->Get<Toggle>()->IsOn());
  // A reference between objects inside the copied tree has to point into the copy; otherwise
  // switching the copy would change the mark of the first card.
  EXPECT_EQ(&copy->Get<Toggle>()->Check->Object(), copy->Child(0)) << "its own mark, not the first one's";
}

}  // namespace
