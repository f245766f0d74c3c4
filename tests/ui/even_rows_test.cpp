/*
 * Builds small lists from templates with EvenRows.Edge="7", lets them settle over a few steps and
 * then measures where the view cuts the last shown row or column. Row cases come from a table; a
 * list that runs across and one with unequal rows have tests of their own. The spacing may change
 * unless a case pins it, so what counts is the cut.
 */
#include "ui/parts/even_rows.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/ui/list_view.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

/// Where the last row in sight is cut: how much of it one sees.
struct Case {
  const char* name;
  int rows;
  float height, view;
  float spacing;  // -1: any
  float seen;     // of the row that the view ends in
};

using EvenColumnsTest = Stage;
class EvenRowsTest : public Stage, public testing::WithParamInterface<Case> {};

TEST_P(EvenRowsTest, CutsNoWords) {
  const Case& is = GetParam();
  Object& screen = Make(fmt::format(
      R"(<Image rect="0 0 400 {}" name="List" ListView.spacing="8" EvenRows.Edge="7"><node name="Content">)"
      R"(<Image name="Item" rect="0 0 400 {}"/></node></Image>)",
      is.view, is.height));
  auto& list = *screen.Find("List")->Get<ListView>();
  list.InitListView(is.rows, [](ListView& of, int) { return of.NewItem(); });
  for (int i = 0; i < 3; ++i) Step();
  if (is.spacing >= 0) EXPECT_FLOAT_EQ(list.spacing, is.spacing);
  const int last = list.FirstShownIndex() + list.ShownCount() - 1;
  // Held to the row's height because a row that fits ends before the view does: in all_fit row 3
  // starts at 276, which leaves 216 of 492, but only its 84 can be seen.
  EXPECT_NEAR(std::min(is.view - list.ItemCorner(last).y, is.height), is.seen, 0.6f);
}

TEST_F(EvenColumnsTest, CutsNoColumnsOfAListThatRunsAcross) {
  Object& screen = Make(
      R"(<Image rect="0 0 1198 400" name="List" ListView.spacing="12" ListView.horizontal="1" ListView.vertical="0")"
      R"( EvenRows.Edge="7"><node name="Content"><Image name="Item" rect="0 0 130 400"/></node></Image>)");
  auto& list = *screen.Find("List")->Get<ListView>();
  list.InitListView(20, [](ListView& of, int) { return of.NewItem(); });
  for (int i = 0; i < 3; ++i) Step();
  const int last = list.FirstShownIndex() + list.ShownCount() - 1;
  EXPECT_NEAR(1198 - list.ItemCorner(last).x, 7, 0.6f);
}

TEST_F(EvenColumnsTest, CutsNoWordsOfRowsThatDifferInHeight) {
  Object& screen = Make(
      R"(<Image rect="0 0 400 300" name="List" ListView.spacing="8" EvenRows.Edge="7"><node name="Content">)"
      R"(<Image name="Item" rect="0 0 400 80"><Text rect="0 20 400 40" text="Words"/></Image></node></Image>)");
  auto& list = *screen.Find("List")->Get<ListView>();
  list.InitListView(20, [](ListView& of, int index) {
    Object* row = of.NewItem();
    row->SetHeight(index == 0 ? 84.f : 80.f);
    return row;
  });
  for (int i = 0; i < 4; ++i) Step();
  // The words stand in the middle of the row, 28 to 52 below its upper edge.
  const float seen = 300 - list.ItemCorner(3).y;
  // With the spacing of 8 untouched, row 3 would start at 84 + 80 + 80 + 24 = 268 and show 32, a
  // cut right through the words.
  EXPECT_TRUE(seen < 29 || seen > 51) << seen;
}

// At spacing 8 the sixth row of moved_apart starts at 460 and shows 32 of itself; a spacing of 13
// puts it at 485, which leaves the 7 asked for.
INSTANTIATE_TEST_SUITE_P(
    Lists, EvenRowsTest,
    testing::Values(Case{"all_fit", 4, 84, 492, 8, 84}, Case{"moved_apart", 20, 84, 492, -1, 7},
                    Case{"moved_together", 20, 84, 455, -1, 7},
                    Case{"cards_end_in_their_pictures", 20, 240, 960, -1, 0.66f * 240 + 7}),
    [](const auto& row) { return std::string(row.param.name); });

}  // namespace
