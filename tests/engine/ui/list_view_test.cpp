/*
 * Checks a list that makes objects just for the rows in sight and uses them again as it scrolls. A
 * test hands over a row count and a factory, which the list calls with an index and which gets its
 * rows from NewItem, or it fills rows from data; then the list is scrolled by offset, index or
 * finger, and its shown rows are compared with the places computed from heights and spacing. Later
 * tests add paging, snapping, taps and lists inside other scroll views.
 */
#include "engine/ui/list_view.h"

#include <set>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/stage.h"

namespace {

using namespace engine;

class ListTest : public Stage {
 protected:
  ListView& MakeList(std::string_view attributes = "") {
    // With the spacing of 10 an Item takes 100 and a Big 200, so six Items fill the 600 of the
    // view. Most numbers below follow from this.
    Object& screen =
        Make(R"(<Image rect="0 0 400 600" name="List" ListView.spacing="10" )" + std::string(attributes) +
             R"(><node name="Content"><Image name="Item" rect="0 0 400 90"/>
                             <Image name="Big" rect="0 0 400 190"/></node></Image>)");
    Step();
    return *screen.Find("List")->Get<ListView>();
  }
  /// Upper edges and heights of the rows, checked to follow each other without gaps.
  static void ExpectStacked(const ListView& list) {
    float next = 0;
    bool first = true;
    for (int i = list.FirstShownIndex(); i < list.Count(); ++i) {
      Object* row = list.ShownItem(i);
      // No object for an index means that the rows in sight have ended.
      if (!row) break;
      // A position is that of the pivot, with y pointing up. A row 90 high with its pivot in the
      // middle at y -45 has its top at 45 - 45 = 0, counted downwards.
      const float top = -row->LocalPosition().y - row->Size().y * (1 - row->Pivot().y);
      if (!first) EXPECT_NEAR(top, next, 0.1f) << "row " << i;
      first = false;
      next = top + row->Size().y + list.spacing;
    }
  }
};

TEST_F(ListTest, KeepsTenThousandRowsOfChangingHeightWithAFewObjects) {
  ListView& list = MakeList();
  std::set<Object*> made;
  // Gives heights from 40 to 189 that depend on the index alone, so a row that comes back has the
  // height it had before: row 1 gets 77, row 5 gets 40 + 185 % 150 = 75.
  const auto height = [](int index) { return 40.f + static_cast<float>(index * 37 % 150); };
  list.InitListView(10000, [&](ListView& of, int index) {
    Object* row = of.NewItem(index % 3 ? "Item" : "Big");
    // An object used again still has the height of its last row, so it is set on each call.
    row->SetHeight(height(index));
    made.insert(row);
    return row;
  });
  const size_t objects = world.LiveObjects();
  for (int i = 0; i < 200; ++i) {
    list.SetOffset(list.Offset() + Vec2(0, 211));
    Step();
    ExpectStacked(list);
  }
  // 200 moves of 211 make 42200. A row takes about 124.5 on average with its spacing, which leads
  // to row 339 or so.
  EXPECT_GT(list.FirstShownIndex(), 300);
  EXPECT_LT(made.size(), 50u);
  EXPECT_LT(world.LiveObjects(), objects + 40);

  list.MoveToItem(9999);
  Step();
  ASSERT_TRUE(list.ShownItem(9999));
  // The list cannot scroll past its end, so the last row lies at the bottom of the view instead of
  // the top.
  EXPECT_NEAR(list.ItemCorner(9999).y + height(9999), 600, 1) << "the last row ends the list";
  list.MoveToItem(5000);
  EXPECT_EQ(list.FirstShownIndex(), 5000);
  EXPECT_NEAR(list.ItemCorner(5000).y, 0, 0.5f);

  // Scrolling back into rows whose heights were only guessed moves nothing that is in sight.
  for (int i = 0; i < 50; ++i) {
    const int first = list.FirstShownIndex();
    const float before = list.ItemCorner(first).y;
    list.SetOffset(list.Offset() - Vec2(0, 30));
    Step();
    // The real height of a row above replaces the guess, and the offset has to make up for the
    // difference; the rows in sight may move by the 30 scrolled and no more.
    ASSERT_NEAR(list.ItemCorner(first).y, before + 30, 0.6f) << i;
  }
}

TEST_F(ListTest, RowsFollowWhenOneGrows) {
  ListView& list = MakeList();
  list.InitListView(20, [](ListView& of, int) { return of.NewItem(); });
  EXPECT_NEAR(list.ItemCorner(2).y, 200, 0.1f);
  list.ShownItem(0)->SetHeight(150);
  // The list is told of the new height by this call. Row 2 then moves at once, without a step,
  // from 200 to 260.
  list.ShownItem(0)->Get<ListItem>()->SizeChanged();
  EXPECT_NEAR(list.ItemCorner(2).y, 260, 0.1f);
  ExpectStacked(list);
}

TEST_F(ListTest, EndsWhereTheFactoryGivesNothing) {
  ListView& list = MakeList();
  list.InitListView(
      300, [](ListView& of, int index) { return index == 2 || index >= 8 ? nullptr : of.NewItem(); });
  Step(2);
  EXPECT_NEAR(list.ItemCorner(3).y, 200, 0.1f) << "an empty row takes no room";
  // Aims at a row that never comes, so the list needs some steps to settle at its true end.
  list.MoveToItem(299);
  Step(60);
  EXPECT_NEAR(list.Content->Size().y, 690, 0.5f);
  EXPECT_NEAR(list.Offset().y, 90, 0.5f);
}

TEST_F(ListTest, ShowsItsRowsBehindAHiddenFirstOneHoweverOftenItIsFilled) {
  ListView& list = MakeList();
  for (int visit = 0; visit < 4; ++visit) {
    list.InitListView(30, [](ListView& of, int index) {
      Object* row = of.NewItem(index == 0 ? "Big" : "Item");
      row->SetActive(index > 0);
      return row;
    });
    Step(2);
    ASSERT_TRUE(list.ShownItem(1) && list.ShownItem(5)) << visit;
    // The hidden row takes no room, so four Items lie above row 5.
    EXPECT_NEAR(list.ItemCorner(5).y, 400, 0.1f) << visit;
    // The hidden row and the six in sight make 7; rows left over from an earlier visit would raise
    // the number.
    EXPECT_LT(list.ShownCount(), 8) << visit;
  }
}

TEST_F(ListTest, RefreshesTheSameRowsAndSetsCounts) {
  ListView& list = MakeList();
  int calls = 0;
  list.InitListView(100, [&](ListView& of, int) {
    ++calls;
    return of.NewItem();
  });
  list.MoveToItem(50);
  Object* row = list.ShownItem(52);
  calls = 0;
  list.RefreshShownItems();
  // A refresh calls the factory again for the shown rows, here six to nine times, but row 52 gets
  // back the object it had.
  EXPECT_EQ(list.ShownItem(52), row);
  EXPECT_GE(calls, 6);
  EXPECT_LT(calls, 10);
  const float before = list.Offset().y;
  // With false the list stays where it is; with true it goes back to its start.
  list.SetCount(101, false);
  EXPECT_EQ(list.Offset().y, before);
  list.SetCount(3, true);
  EXPECT_EQ(list.Offset().y, 0);
  EXPECT_EQ(list.ShownCount(), 3);
  EXPECT_FALSE(list.ShownItem(50));
  // A second call replaces both count and factory, and no place of the old Items may be left: row
  // 1 now lies at 190 + 10.
  list.InitListView(5, [](ListView& of, int) { return of.NewItem("Big"); });
  EXPECT_NEAR(list.ItemCorner(1).y, 200, 0.1f);
}

TEST_F(ListTest, ATapMeansTheRowOnWhichItBegan) {
  Object& screen = Make(R"(<Image rect="0 0 400 600" name="List" ListView.spacing="0">
      <Image name="Row" rect="0 0 400 60" active="0" Button.interactable="1"/></Image>)");
  auto* list = screen.Find("List")->Get<ListView>();
  int tapped = -1;
  list->OnClickRow.Add(list, [&](int index) { tapped = index; });
  const auto show = [&](int count) {
    list->ShowRows(count, [](ListView& of, int index) { return of.NewRow("", index); });
    Step();
  };
  const auto tap = [&](int left) {
    tapped = -1;
    // The rows are filled again between press and release, as when new data arrives in the middle
    // of a tap. The point at y 90 lies on row 1, which covers 60 to 120.
    show(3);
    input.Press({200, 90});
    Step();
    show(left);
    input.Release({200, 90});
    Step();
    return tapped;
  };
  EXPECT_EQ(tap(3), 1);
  // Row 1 of the two still lies under the finger, but it no longer counts as the one that was
  // pressed.
  EXPECT_EQ(tap(2), -1) << "another one has moved up";
}

// A row that fills itself: the list calls OnUpdateItem with the index, and the row looks up its
// number in the list's data. That data must hold a vector of int with an entry for the index. The
// -1 shows that a row was never filled or placed.
class NumberRow : public ListItem {
 public:
  int shown = -1;
  float position = -1;
  void OnPosition(float now) override { position = now; }
  void OnUpdateItem(int index) override {
    shown = List()->data.To<std::vector<int>>()[static_cast<size_t>(index)];
  }
  DESCRIBE(NumberRow, ListItem)
};
DESCRIBED(NumberRow)

TEST_F(ListTest, FillsRowsFromItsData) {
  Object& screen = Make(R"(<Image rect="0 0 400 600" name="List" ListView.spacing="0">
      <Image name="Row" rect="0 0 400 60" active="0"><component type="NumberRow"/></Image></Image>)");
  Step();
  auto* list = screen.Find("List")->Get<ListView>();
  list->data = std::vector<int>{7, 8, 9};
  list->SetCount(3);
  ASSERT_EQ(list->ShownCount(), 3);
  EXPECT_EQ(list->ShownItem(2)->Get<NumberRow>()->shown, 9);
  // The offset of -270 lies before the start of the list, where other edges might not let it rest.
  // It puts the middle of row 0 at 270 + 30 = 300, half of the view's 600.
  list->edge = ScrollEdge::Free;
  list->SetOffset({0, -270});
  Step();
  EXPECT_EQ(list->ShownItem(0)->Get<NumberRow>()->position, 0.5f) << "in the middle";
  list->Clear();
  EXPECT_EQ(list->ShownCount(), 0);
}

TEST_F(ListTest, ScrollsUnderTheFingerGlidesAndSnaps) {
  ListView& list = MakeList(R"(ListView.snap="1" ListView.snap_speed="99999")");
  list.InitListView(50, [](ListView& of, int) { return of.NewItem(); });
  std::string nearest;
  list.OnSnapNearestChanged.Add(
      &list, [&](Object* row) { nearest += std::to_string(row->Get<ListItem>()->Index()); });
  input.Press({200, 500});
  Step();
  // The first move only begins the drag and does not scroll: the offset of 160 comes from the way
  // from 480 to 320.
  input.Move({200, 480});
  Step();
  input.Move({200, 320});
  Step();
  EXPECT_NEAR(list.Offset().y, 160, 1);
  input.Release({200, 320});
  Step(60);
  // Rows begin at multiples of 100, and 160 is nearer to 200 than to 100.
  EXPECT_NEAR(list.Offset().y, 200, 1) << "rests with a row at the start";
  EXPECT_EQ(list.SnapNearestIndex(), 2);
  EXPECT_EQ(nearest.back(), '2');
  // A target before the first row is taken as the first.
  list.SetSnapTarget(-3);
  Step(60);
  EXPECT_NEAR(list.Offset().y, 0, 1);
}

TEST_F(ListTest, PullsAndLoadsPageByPage) {
  Object& screen = Make(R"(<Image rect="0 0 400 600" name="List" ListView.spacing="0" ListPager.time_out="5">
      <node name="Content"><node name="Item" rect="0 0 400 90"/>
        <node name="Refresh" rect="0 0 400 0"><Image name="Icon" rect="180 -50 40 40"/></node>
        <Image name="LoadMore" rect="0 0 400 60" Button.interactable="1"/></node></Image>)");
  Step();
  auto* list = screen.Find("List")->Get<ListView>();
  auto* pager = list->Get<ListPager>();
  int rows = 2, refreshes = 0;
  ListPager::Finished finish;
  // The functions give, in this order, the number of rows, whether more can be loaded, and what to
  // do for a refresh and for loading more. The last two receive a callback, which the test keeps
  // so that it can answer later.
  pager->Init(
      *list, [&] { return rows; }, [&] { return rows < 4; },
      [&](ListPager::Finished done) {
        ++refreshes;
        finish = done;
      },
      [&](ListPager::Finished done) { finish = done; });
  list->InitListView(pager->RowCount(), [&](ListView& of, int index) {
    Object* row = pager->GetItem(of, index);
    // The header has index 0, so the data rows run from 1 to rows. GetItem supplies header and
    // footer and gives null for the rest.
    return row ? row : index <= rows ? of.NewItem() : nullptr;
  });
  EXPECT_EQ(list->Count(), 4) << "header, two rows, footer";
  Step();
  // The header has no height, so the footer begins below two rows of 90 and covers 180 to 240.
  input.Click({200, 210});  // the footer
  Step();
  ASSERT_TRUE(finish);
  EXPECT_TRUE(pager->Loading());
  // The new count must be in place before finish is called, since the pager reads it then: header
  // and four rows make 5.
  rows = 4;
  finish();
  EXPECT_EQ(list->Count(), 5) << "all is loaded: no footer";
  EXPECT_FALSE(pager->Loading());

  input.Press({200, 100});
  Step();
  input.Move({200, 150});
  Step();
  // Pulls the list well past its start; the refresh follows once the finger lets go.
  input.Move({200, 400});
  Step(2);
  input.Release({200, 400});
  Step(2);
  EXPECT_EQ(refreshes, 1);
  EXPECT_TRUE(pager->Loading());
  Step(6, 1);
  EXPECT_FALSE(pager->Loading()) << "no answer: it gives up";
  // An answer after the time is up, even given twice, must change nothing.
  finish();
  finish();
  EXPECT_EQ(list->Count(), 5);
}

class MailRow : public Component {
 public:
  // No line of the test sets this: it refers to the child Text of the same name in the markup, and
  // FillList can use it straight away.
  Ref<Text> Title;
  DESCRIBE(MailRow, Component, FIELDS(Title))
};
DESCRIBED(MailRow)

TEST_F(ListTest, ItsRowsAreFilledFromDataAndTellTaps) {
  Object& screen = Make(R"(<Image rect="0 0 400 600" name="Around" ScrollView.Content="Long">
      <node name="Long" rect="0 0 400 2000"><Image rect="0 0 400 600" name="List" ListView.spacing="10">
        <Image name="Item" active="0" rect="0 0 400 90" Button.interactable="1"><component type="MailRow"/><Text name="Title"/></Image>
      </Image></node></Image>)");
  Step();
  auto* list = screen.FindBelow("List")->Get<ListView>();
  int tapped = -1;
  list->OnClickRow.Set(list, [&](int index) { tapped = index; });
  const auto show = [&](std::vector<std::string> mails) {
    FillList<MailRow>(*list, std::move(mails),
                      [](MailRow& row, const std::string& mail) { row.Title->SetText(mail); });
    Step();
  };
  show({"first", "second", "third"});
  // Filling again with less data uses the rows anew, so row 1 must now read third instead of
  // second.
  show({"first", "third"});
  EXPECT_EQ(list->Count(), 2);
  EXPECT_EQ(list->ShownItem(1)->Get<MailRow>()->Title->text, "third");
  // Row 1 covers 100 to 190.
  input.Click({200, 140});
  Step(2);
  EXPECT_EQ(tapped, 1);

  // Two rows leave nothing to scroll: the wheel moves what lies around them.
  input.Post({.kind = InputEvent::Kind::Wheel, .position = {0, -1}});
  Step(2);
  EXPECT_GT(screen.Find("Around")->Get<ScrollView>()->Offset().y, 10);
}

TEST_F(ListTest, ANarrowColumnStaysWhereItWasPut) {
  struct Case {
    const char *way, *content;
    Vec2 rests;
  };
  // A column narrower than the view keeps its 50 at the side, an offset of -50, while the 30 above
  // it closes. One wider than the view is pulled to its edge. If the view scrolls sideways, both
  // offsets go to 0.
  for (const Case& row : {Case{"", "50 30 300 900", {-50, 0}}, Case{"", "50 0 500 900", {0, 0}},
                          Case{R"( horizontal="1" vertical="0")", "50 30 300 500", {0, 0}}}) {
    const auto* view =
        Make(fmt::format(R"(<ScrollView rect="0 0 400 600"{}><node name="Content" rect="{}"/></ScrollView>)",
                         row.way, row.content))
            .GetBelow<ScrollView>();
    // Gives the content time to come to rest, as it may glide back over many frames.
    Step(120);
    EXPECT_NEAR(glm::distance(view->Offset(), row.rests), 0, 0.1f) << row.content;
  }
}

}  // namespace
