/*
 * Plays both the user and the server of a PagedView: the tests tap rows, read the words in sight
 * and answer requests for pages by hand. The loader given in Init notes the page number in asked
 * and keeps the callback in answered; a test then fills pages and calls it.
 */
#include "ui/parts/paged_view.h"

#include "engine/core/template.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

class PagedRow : public engine::Component {
 public:
  engine::Ref<engine::Text> Words;
  DESCRIBE(PagedRow, engine::Component, FIELDS(Words))
};
DESCRIBED(PagedRow)

class PagedLists : public GameStage {
 protected:
  PagedLists() {
    // The height of 600 leaves room for the few rows of 50 that these tests hold, so Rows() sees
    // the whole list.
    view = engine::Template::Parse(R"(
      <template root="PagedView" size="400 600">
        <ListView name="List" stretch="0 0 0 0">
          <Button name="Item" active="0" rect="0 0 400 50" PagedRow.Words="Words"><Text name="Words" stretch="0 0 0 0"/></Button>
          <Button name="LoadMore" active="0" rect="0 0 400 50"/>
        </ListView>
        <node name="Pager"><component type="ListPager"/></node>
        <node name="Empty"/>
      </template>)",
                                   "PagedLists")
               ->Make(LayerManager::GetInstance().GetRootCanvas())
               ->Get<PagedView>();
    Init();
    view->OnClickRow.Add(view, [this](int place) { tapped += std::to_string(place) + " "; });
  }
  void Init() {
    view->Init<PagedRow>(
        pages, [](PagedRow& row, const int& number) { row.Words->SetText(std::to_string(number)); },
        [this](int page, engine::ListPager::Finished finished) {
          asked += std::to_string(page) + " ";
          answered = std::move(finished);
        });
  }
  /// The words of all rows in sight; "..." for the one that loads more.
  std::string Rows() {
    Step();
    std::string rows;
    for (int i = 0;; ++i) {
      engine::Object* row = view->Object().FindBelow("List")->Get<engine::ListView>()->ShownItem(i);
      if (!row) return rows;
      const auto* shown = row->Get<PagedRow>();
      // The row that loads more has no PagedRow, which tells it from the others.
      rows += (shown ? shown->Words->text : "...") + " ";
    }
  }
  bool SaysEmpty() { return view->Object().FindBelow("Empty")->ActiveSelf(); }

  Paged<int> pages;
  engine::Ref<PagedView> view;
  // Calling it ends the request; letting go of it uncalled counts as a broken one, after which the
  // page can be asked for again.
  engine::ListPager::Finished answered;
  std::string asked, tapped;
};

TEST_F(PagedLists, GrowPageByPage) {
  view->Refresh();
  view->ShowRows();  // one has gone that it has never shown
  EXPECT_FALSE(SaysEmpty()) << "nobody knows yet";
  pages.Parse(0, 0, {});
  answered();
  EXPECT_TRUE(SaysEmpty());
  pages.Parse(0, 5, {1, 2, 3});
  answered();
  // Three of five are there, so the row that loads more stands behind them, at place 3.
  EXPECT_EQ(Rows(), "1 2 3 ... ");
  EXPECT_FALSE(SaysEmpty());
  engine::ListView& list = *view->Object().FindBelow("List")->Get<engine::ListView>();
  const auto ask_more = [&] {
    list.ShownItem(3)->Get<engine::Button>()->OnClick();
    Step(12, 1);
  };
  ask_more();
  ask_more();  // on a slow line
  // The second tap asks for nothing, since page 1 is still under way.
  EXPECT_EQ(asked, "0 1 ");
  answered = {};  // it has broken
  Step();
  ask_more();
  pages.Parse(1, 5, {4, 5});
  answered();
  EXPECT_EQ(Rows(), "1 2 3 4 5 ");
  EXPECT_EQ(asked, "0 1 1 ");
  list.ShownItem(3)->Get<engine::Button>()->OnClick();
  // The place is reported, not the number: the row at place 3 shows 4.
  EXPECT_EQ(tapped, "3 ");
  // What happens to the list in between counts, and the first page begins anew.
  pages.Insert(9);
  // Takes the 2 out of 9 1 2 3 4 5; one in and one out leave the total at 5.
  pages.RemoveAt(2);
  view->ShowRows();
  EXPECT_EQ(Rows(), "9 1 3 4 5 ");
  EXPECT_EQ(pages.Total(), 5);
  pages.Parse(0, 1, {7});
  view->ShowRows(true);
  EXPECT_EQ(Rows(), "7 ");
  pages.ParseNext(0, 1, {7});
  EXPECT_EQ(pages.Count(), 1) << "it came before";
}

TEST_F(PagedLists, GoOnFromTheirFirstPageWhileItComesAnew) {
  pages.Parse(0, 9, {1, 2});
  pages.Parse(1, 9, {3, 4});
  Init();
  const auto ask_more = [&] {
    Step();
    view->Object().FindBelow("List")->Get<engine::ListView>()->ShownItem(4)->Get<engine::Button>()->OnClick();
  };
  ask_more();
  const auto before = std::move(answered);
  Init();  // he has been at another tab
  view->Refresh();
  // Held to the end so that the request for page 0 stays open.
  const auto anew = std::move(answered);
  ask_more();
  before();
  ask_more();
  // Page 2 was asked for before the second Init. After Refresh the count goes on from page 0, so 1
  // comes next although four numbers are still shown, and the late answer to the old request
  // brings no further one.
  EXPECT_EQ(asked, "2 0 1 ");
}

}  // namespace
}  // namespace Game
