/*
 * Checks where rows, columns and grids put their children, how a panel takes its height from its
 * text, and when a layout runs again. Screens are built from markup; LayoutNow lays them out at
 * once, Step as part of a frame. PlaceOf turns the resulting places into short strings that read
 * like the rect attributes of the markup, so a table can compare all children of a box in one go.
 */
#include "engine/ui/layout.h"

#include "engine/ui/image.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

/// From the parent's upper left corner: x, y, width, height.
std::string PlaceOf(const Object& object) {
  const Rect own = object.LocalRect(), around = object.Parent()->LocalRect();
  const Vec3 at = object.LocalPosition();
  // The y axis points up, so the distance from the top is the parent's upper edge minus the
  // child's. With pivots in the middle, a parent 100 high has its edge at 50; a child 40 high at y
  // 25 ends at 45, which gives 5. Rounding to whole units hides small errors of floats.
  return fmt::format("{:.0f} {:.0f} {:.0f} {:.0f}", at.x + own.min.x - around.min.x,
                     around.Max().y - at.y - own.Max().y, own.size.x, own.size.y);
}

struct LayoutCase {
  const char* name;
  const char* xml;
  const char* places;  // of the children, in their order
};
class LayoutPlaces : public Stage, public testing::WithParamInterface<LayoutCase> {};
TEST_P(LayoutPlaces, AreRightInTheSameFrame) {
  Object& box = *Make(GetParam().xml).Child(0);
  // No step runs between building and checking, so the places must be right as soon as this
  // returns.
  LayoutNow(box);
  std::string places;
  // Hidden and ignored children are listed too, which shows that the layout leaves them where they
  // were.
  for (const Object* child : box.Children()) places += (places.empty() ? "" : "|") + PlaceOf(*child);
  EXPECT_EQ(places, GetParam().places);
}
// In the middled row, 50 + 10 + 40 = 100 of 300 leaves 200, so it begins at 100. Flexible widths
// share what the preferred 100 leaves, 200 split 1 to 3 into 50 and 150. The hidden child of the
// column takes neither room nor spacing: the next one stands at 40 + 6 = 46. Three cells and two
// gaps fill the 230 of the grid exactly, so the fourth goes to the next row, at 50 + 5; a last row
// set in the middle begins at (230 - 70) / 2 = 80.
INSTANTIATE_TEST_SUITE_P(
    Kinds, LayoutPlaces,
    testing::Values(
        LayoutCase{"row", R"(<HorizontalLayout rect="0 0 300 100" padding="10 5 10 5" spacing="8">
            <Image rect="0 0 50 40"/><Image rect="0 0 60 40"/></HorizontalLayout>)",
                   "10 5 50 40|68 5 60 40"},
        LayoutCase{"row in the middle",
                   R"(<HorizontalLayout rect="0 0 300 100" align_children="center" spacing="10">
            <Image rect="0 0 50 40"/><Image rect="0 0 40 20"/></HorizontalLayout>)",
                   "100 30 50 40|160 40 40 20"},
        LayoutCase{
            "shares what is left",
            R"(<HorizontalLayout rect="0 0 300 100" control_width="1" control_height="1" expand_height="1">
            <Image LayoutElement.preferred_width="100"/><Image LayoutElement.flexible_width="1"/>
            <Image LayoutElement.flexible_width="3"/></HorizontalLayout>)",
            "0 0 100 100|100 0 50 100|150 0 150 100"},
        LayoutCase{"column", R"(<VerticalLayout rect="0 0 100 300" spacing="6" align_children="upper center">
            <Image rect="0 0 50 40"/><Image rect="0 0 60 30" active="0"/><Image rect="0 0 60 30"/></VerticalLayout>)",
                   "25 0 50 40|0 0 60 30|20 46 60 30"},
        LayoutCase{"reversed, without one", R"(<VerticalLayout rect="0 0 100 300" reversed="1">
            <Image rect="0 0 50 40"/><Image rect="9 9 9 9" LayoutElement.ignore_layout="1"/><Image rect="0 0 60 30"/></VerticalLayout>)",
                   "0 30 50 40|9 9 9 9|0 0 60 30"},
        LayoutCase{"grid", R"(<GridLayout rect="0 0 230 300" cell="70 50" gap="10 5">
            <repeat count="4"><Image/></repeat></GridLayout>)",
                   "0 0 70 50|80 0 70 50|160 0 70 50|0 55 70 50"},
        LayoutCase{"grid with a short last row in the middle",
                   R"(<GridLayout rect="0 0 230 300" cell="70 50" gap="10 5" align_children="upper center"
            aligns_last_row="1"><repeat count="4"><Image/></repeat></GridLayout>)",
                   "0 0 70 50|80 0 70 50|160 0 70 50|80 55 70 50"},
        LayoutCase{"grid by columns", R"(<GridLayout rect="0 0 230 300" cell="70 50" rows="2" by_column="1">
            <repeat count="3"><Image/></repeat></GridLayout>)",
                   "0 0 70 50|0 50 70 50|70 0 70 50"}),
    [](const auto& row) {
      std::string name = row.param.name;
      // Names of test cases may not hold blanks or commas, so "row in the middle" becomes
      // rowinthemiddle. The cast is needed because isalnum is undefined for negative values.
      std::erase_if(name, [](char letter) { return !std::isalnum(static_cast<unsigned char>(letter)); });
      return name;
    });

class LayoutTest : public Stage {};

TEST_F(LayoutTest, APanelGrowsWithItsText) {
  Object& panel = *Make(R"(<Image name="Panel" rect="0 0 300 0" VerticalLayout.control_width="1"
      VerticalLayout.expand_width="1" VerticalLayout.control_height="1" VerticalLayout.padding="20 10 20 10"
      ContentSizeFitter.fit_height="1"><Text name="Words" font_size="20" text="One line"/></Image>)")
                       .Child(0);
  auto* words = panel.Child(0)->Get<Text>();
  Step();
  const float one = panel.Size().y;
  EXPECT_GT(one, 35);
  // The padding takes 20 on both sides of the 300.
  EXPECT_EQ(panel.Child(0)->Size().x, 260);
  words->SetText("A text that is much too long for a single line of this narrow panel, so it breaks.");
  LayoutNow(panel);
  // The padding of 10 above and below counts once however many lines there are: two lines are 2 *
  // (one - 20) + 20 high, which is 2 * one - 20.
  EXPECT_GT(panel.Size().y, one * 2 - 20);
  EXPECT_NEAR(panel.Size().y, words->PreferredHeight() + 20, 0.5f);

  // A text drawn at double size and half scale takes up the same room.
  const float before = panel.Size().y;
  // All three changes belong together: twice the font, half the unit and half the scale. The text
  // then gets a box of 520, which covers the same 260 of the panel.
  words->font_size *= 2;
  words->unit = 0.5f;
  words->Object().SetLocalScale(0.5f);
  Step();
  EXPECT_NEAR(panel.Size().y, before, 2);
  EXPECT_NEAR(panel.Child(0)->Size().x, 520, 0.5f);
}

TEST_F(LayoutTest, LeavesChildrenAloneWhileNothingChanges) {
  Object& box =
      *Make(R"(<HorizontalLayout rect="0 0 300 100"><Image rect="0 0 50 40"/><Image rect="0 0 50 40"/>
      </HorizontalLayout>)")
           .Child(0);
  Step();
  // Nothing that matters to the layout has changed, so the next step must not put the child back.
  box.Child(0)->SetAnchoredPosition({7, 7});
  Step();
  EXPECT_EQ(box.Child(0)->AnchoredPosition(), Vec2(7, 7)) << "a tween may move it";
  Object& last = *box.Child(1);
  // Leaving the parent and coming back does count as a change, so the child is placed again behind
  // the first one, at 50.
  last.SetParent(nullptr);
  last.SetParent(&box);
  last.SetAnchoredPosition({0, 0});
  Step();
  EXPECT_EQ(PlaceOf(last), "50 0 50 40") << "it was in a pool";
  box.Child(1)->SetActive(false);
  Step();
  EXPECT_EQ(PlaceOf(*box.Child(0)), "0 0 50 40");
  box.Get<HorizontalLayout>()->SetEnabled(false);
  box.Child(1)->SetActive(true);
  // Were the layout on, the wider first child would push the second to 90.
  box.Child(0)->SetWidth(90);
  Step();
  EXPECT_EQ(PlaceOf(*box.Child(1)), "50 0 50 40") << "a layout that is off keeps the places";
}

}  // namespace
