#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "engine/ui/list_view.h"
#include "model/paged.h"

namespace Game {

/// A list that grows page by page, and a mark for an empty one:
///
///   <PagedView name="Posts"> <ListView name="List"> ... rows "Item" and "LoadMore" </ListView>
///                            <ListPager name="Pager"/> <Text name="Empty" text="@posts_none"/> </PagedView>
///
///   Posts->Init<PostRow>(model.Posts, [](PostRow& row, const Post& post) { row.Name->SetText(post.name); },
///                        [this](int page, auto done) { controller.OnReq1933(page, {this, done}); });
///   Posts->Refresh();   // asks for the first page; further ones are asked for by a tap on "LoadMore"
///
/// The model outlives the view. Who changes it in between calls ShowRows.
class PagedView : public engine::Component {
 public:
  /// Asks the server for a page and runs `finished` once the model has it. That may also never happen.
  using Ask = std::function<void(int page, engine::ListPager::Finished finished)>;
  enum class Pull { Nothing, Refreshes };  // what pulling the list down does; its row "Refresh" shows it

  template <class Row, class T, class Fill>
  void Init(const Paged<T>& pages, Fill fill, Ask ask, Pull pull = Pull::Nothing) {
    Bind([&pages] { return Pages{pages.Count(), pages.PageIndex, pages.HasMoreData()}; }, std::move(ask),
         pull,
         [&pages, fill = std::move(fill)](engine::Object& made, int index) {
           const T* entry = pages.Get(index);
           if (auto* row = made.Get<Row>(); row && entry) fill(*row, *entry);
         });
  }
  /// The same with several entries to a row: `fill(row, std::span<const T>)`.
  template <class Row, class T, class Fill>
  void InitLines(const Paged<T>& pages, int per_row, Fill fill, Ask ask, Pull pull = Pull::Nothing) {
    Bind(
        [&pages, per_row] {
          return Pages{(pages.Count() + per_row - 1) / per_row, pages.PageIndex, pages.HasMoreData()};
        },
        std::move(ask), pull,
        [&pages, per_row, fill = std::move(fill)](engine::Object& made, int index) {
          const int from = std::min(index * per_row, pages.Count()),
                    to = std::min(from + per_row, pages.Count());
          if (auto* row = made.Get<Row>())
            fill(*row, std::span<const T>(pages.list.data() + from, pages.list.data() + to));
        });
  }
  /// Asks for the first page, and goes back to the start when it has come.
  void Refresh();
  /// The same while it is being read: the rows stay where they are, and so does all that has been read
  /// further.
  void Renew();
  /// `reset`: from the start.
  void ShowRows(bool reset = false);

  /// A tap on the button that an entry's row is: its place in the model.
  engine::Signal<int> OnClickRow;
  std::string RowTemplate = "Item";
  /// For entries of several kinds, each with a template of its own; those without one have no row. Set before
  /// Init.
  std::function<std::string_view(int entry)> TemplateOf;

 private:
  struct Pages {
    int count, page;
    bool has_more;
  };
  void Bind(std::function<Pages()> pages, Ask ask, Pull pull, std::function<void(engine::Object&, int)> fill);
  void AskAnew(bool reset);

  std::function<Pages()> pages_;
  Ask ask_;
  std::function<void(engine::Object&, int)> fill_;
  int first_ = 0;             // row of the first entry
  std::weak_ptr<void> anew_;  // alive while the first page is on its way, to take the place of all

  engine::Ref<engine::ListView> List;
  engine::Ref<engine::ListPager> Pager;
  engine::Ref<engine::Object> Empty;

  DESCRIBE(PagedView, engine::Component, FIELDS(List, Pager, OnClickRow, RowTemplate), OPTIONAL(Empty))
};

}  // namespace Game
