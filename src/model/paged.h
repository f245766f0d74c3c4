#pragma once

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace Game {

/// What the server tells page by page, as far as it has been read: posts, people, comments, draws. Models
/// have one for each list; PagedView shows it.
template <class T>
struct Paged {
  int PageIndex = -1;  // of the last page that came; -1: none yet
  int total = 0;       // on the server, when it last told
  // Since the first page was read. They keep counting when another page comes: the server goes on with the
  // list as it was then, so that nothing comes twice or never, and its total knows only of those gone that
  // have not been read.
  int InsertedMsgNum = 0, DeletedMsgNum = 0;
  int NewMsgNum = 0;  // announced, not yet in the list
  std::vector<T> list;

  int Count() const { return static_cast<int>(list.size()); }
  int Total() const { return total + InsertedMsgNum - DeletedMsgNum; }
  bool HasMoreData() const { return Count() < Total(); }
  /// None outside of the list.
  const T* Get(int index) const {
    return index >= 0 && index < Count() ? &list[static_cast<size_t>(index)] : nullptr;
  }

  /// A page as it comes. The first one takes the place of all.
  void Parse(int page, int count, std::vector<T> entries) {
    if (page == 0) Clear();
    PageIndex = page;
    total = count;
    list.insert(list.end(), std::make_move_iterator(entries.begin()), std::make_move_iterator(entries.end()));
  }
  /// The same for lists that only grow: a page that came before is not read again.
  void ParseNext(int page, int count, std::vector<T> entries) {
    total = count;
    if (page <= PageIndex) return;
    PageIndex = page;
    list.insert(list.end(), std::make_move_iterator(entries.begin()), std::make_move_iterator(entries.end()));
  }

  void Insert(T entry, int index = 0) {
    list.insert(list.begin() + std::clamp(index, 0, Count()), std::move(entry));
    ++InsertedMsgNum;
  }
  void RemoveAt(int index) {
    if (!Get(index)) return;
    list.erase(list.begin() + index);
    ++DeletedMsgNum;
  }
  void Clear() { *this = {}; }
};

}  // namespace Game
