#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/template.h"
#include "engine/ui/scroll_view.h"

namespace engine {

class ListView;

/// A row of a list. Rows are used again and again: whoever fills one sets everything.
class ListItem : public Component {
 public:
  bool initialised = false;  // for whoever fills it: stays while the row is used again

  int Index() const { return index_; }
  const Ref<ListView>& List() const { return list_; }
  /// Tells the list that its size has changed; the rows behind it move at once.
  void SizeChanged();

  /// Shows row `index` of the list's data.
  virtual void OnUpdateItem(int index) {}
  /// Where it stands in the view, whenever that changes: 0 before its start, 0.5 exactly in the middle, 1
  /// behind its end.
  virtual void OnPosition(float position) {}

  DESCRIBE(ListItem, Component)

 private:
  friend class ListView;
  Ref<ListView> list_;
  int index_ = -1;
  float position_ = -1;  // the last one told
  std::string template_;
};

/// A long list of which only the rows in sight exist. It runs along its scrolling axis. Row templates are the
/// children of its content and its own inactive ones, found by their names, or templates of the game by their
/// keys; rows may differ in template, height and width, and may change their size at any time.
///
/// Factory form: `InitListView(count, factory)`; the factory takes a row by `NewItem("Item")`, fills it and
/// returns it. None leaves that row empty, so that a count may be larger than the rows there are.
/// Data form: `data`, then `SetCount`; rows come from the first template and get `OnUpdateItem`.
class ListView : public ScrollView {
 public:
  using Factory = std::function<engine::Object*(ListView& list, int index)>;

  float spacing = 0;         // between rows
  float lead = 0, tail = 0;  // room before the first and behind the last row
  Value data;                // for the rows to read

  /// Anew with these rows, at the start; may be called again on a living list.
  void InitListView(int count, Factory factory);
  bool Initialised() const { return factory_ != nullptr; }
  int Count() const { return count_; }
  /// Other rows in the place where the list stands; the start when it had none.
  void ShowRows(int count, Factory factory);
  /// Called with every row that a list makes, before it is filled for the first time.
  static void OnNewRow(void (*call)(engine::Object& row));
  /// A tap on row `index`; see FillList.
  Signal<int> OnClickRow;
  /// The rows in sight are asked for again when the count changes. `reset`: back to the start.
  void SetCount(int count, bool reset = true);
  void Clear();              // no rows, no data
  void RefreshShownItems();  // asks for all rows in sight again
  void RefreshItem(int index);

  /// For the factory: a free row of this template, active. None (logged) when there is no such template.
  engine::Object* NewItem(std::string_view template_name = "Item");
  /// The same for FillList: none named is the list's first one, and taps on its button are told.
  engine::Object* NewRow(std::string_view template_name, int index);

  /// Its start stands `offset` design pixels behind the start of the view.
  void MoveToItem(int index, float offset = 0);
  int FirstShownIndex() const;  // -1: none
  int ShownCount() const;
  engine::Object* ShownItem(int index) const;  // none while it does not exist
  /// From the upper left corner of the view to that of the row: x to the right, y down.
  Vec2 ItemCorner(int index) const;
  float ItemSize(int index) const;

  // --- snapping: it comes to rest with a row at the start of the view, or in its middle
  bool snap = false;
  bool snap_center = false;
  float snap_speed = 145;  // design pixels a second, below which it snaps; 99999: always
  Signal<engine::Object*> OnSnapNearestChanged;
  int SnapNearestIndex() const { return nearest_; }
  void SetSnapTarget(int index);  // glides there; beyond the ends: to the first or last row
  void ClearSnapData();

  void LateUpdate() override;
  void OnBeginDrag(const PointerEvent& event) override;

  DESCRIBE(ListView, ScrollView,
           FIELDS(spacing, lead, tail, snap, snap_center, snap_speed, OnSnapNearestChanged, OnClickRow))

 protected:
  bool FindRest(Vec2& offset) override;

 private:
  friend class ListItem;
  struct Shown {
    int index;
    Ref<engine::Object> row;  // none: the factory gave nothing
  };
  /// Where rows stand: their sizes, and sums of them that are quick to ask for and to change.
  class Sizes {
   public:
    void Reset(int count, float size);
    void Resize(int count, float size);  // new ones get this size
    void Set(int index, float size);
    float Get(int index) const { return sizes_[static_cast<size_t>(index)]; }
    double Before(int index) const;  // all rows before this one
    int At(double position) const;   // the row that covers it; the number of rows beyond the last

   private:
    std::vector<float> sizes_;
    std::vector<double> sums_;  // a binary indexed tree
  };

  int Axis() const { return vertical ? 1 : 0; }
  double StartOf(int index) const { return lead + sizes_.Before(index); }
  void Prepare();
  void Refresh();
  void Arrange();
  engine::Object* RowOf(int index);
  int FindLast();                        // only empty rows in sight: the last real one before them, else -1
  float Step(const Shown& shown) const;  // what a row takes up, with its spacing
  void Free(Shown& shown);
  void Place(const Shown& shown);
  void FindNearest();
  void TellPositions();
  float SnapOffset(int index) const;

  struct Pool {
    TemplatePtr made_from;
    std::vector<Ref<engine::Object>> free;
  };
  Factory factory_;
  int count_ = 0;
  Sizes sizes_;
  float guess_ = 80;          // size of rows that nobody has seen yet
  bool guessed_ = false;      // by a real row
  std::vector<Shown> shown_;  // by index, without gaps
  std::map<std::string, Pool, std::less<>> pools_;
  std::string first_template_;
  bool prepared_ = false;
  int making_ = -1, nearest_ = -1, snap_target_ = -1;
};

/// Shows one row for each element. Row is the described class of the row template, which has its widgets as
/// FIELDS; the elements are copied. A tap on a row's own button tells the list's OnClickRow:
///
///   <ListView name="MailList" on-click-row="OnClickMail"> <Button name="Item" MailRow.x=...>
///   FillList<MailRow>(*MailList, mails, [](MailRow& row, const Mail& mail) { row.Show(mail); });
template <class Row, class Element, class Fill>
void FillList(ListView& list, std::vector<Element> elements, Fill fill, std::string_view row_template = {}) {
  const int count = static_cast<int>(elements.size());
  list.ShowRows(count,
                [elements = std::move(elements), fill = std::move(fill), name = std::string(row_template)](
                    ListView& in, int index) -> engine::Object* {
                  engine::Object* made = in.NewRow(name, index);
                  Row* row = made ? made->template Get<Row>() : nullptr;
                  if (row)
                    fill(*row, elements[static_cast<size_t>(index)]);
                  else if (made)
                    LogError("{}: its rows have no {}", Describe(in), Row::StaticClass().name);
                  return made;
                });
}

/// The first and last row of a list that loads its data page by page: a header that appears while the list is
/// pulled down, and a row with a button while there is more to load. The list's factory asks it first:
///
///   if (engine::Object* row = Pager->GetItem(list, index)) return row;
///
/// Both requests get a function to call when the page has arrived; the list then counts and shows its rows
/// anew. Dropped without a call, it tells that none will come. The call may also come again later.
class ListPager : public Component {
 public:
  using Finished = std::function<void()>;

  std::string Header = "Refresh", Footer = "LoadMore";  // names of the two row templates
  float pull_distance = 90;                             // design pixels after which letting go refreshes
  float time_out = 30;                                  // seconds: a slow line takes long

  /// Without `refresh` there is no header row.
  void Init(ListView& list, std::function<int()> data_count, std::function<bool()> has_more,
            std::function<void(Finished)> refresh, std::function<void(Finished)> load_more);
  int RowCount() const;  // with header and footer
  engine::Object* GetItem(ListView& list, int index);
  bool Loading() const { return loading_ != Request::None; }

  void LateUpdate() override;

  DESCRIBE(ListPager, Component, FIELDS(Header, Footer, pull_distance, time_out))

 private:
  enum class Request { None, Refresh, More };
  void Ask(Request what);
  void Finish();

  Ref<ListView> list_;
  std::function<int()> data_count_;
  std::function<bool()> has_more_;
  std::function<void(Finished)> refresh_, load_more_;
  Request loading_ = Request::None;
  std::weak_ptr<void> waits_;  // lives as long as the page may come
  double since_ = 0;
  bool pulled_ = false;
};

}  // namespace engine
