#pragma once

#include <cstdint>
#include <string>

#include "config/item_tables.h"
#include "engine/core/event.h"
#include "foundation/base_model.h"
#include "model/paged.h"

namespace Protocol {
class DrawCardRecord;
}

namespace Game {

/// The first page of the draw history has come, or a further one: the kind of pools, and how much they have.
inline constexpr engine::Event<int, int> kDrawRecordsTold{"ShopController.RefreshDrawCardRecordListEvent"};
inline constexpr engine::Event<int, int> kMoreDrawRecordsTold{"ShopController.LoadMoreDrawCardRecordEvent"};

/// What the player has drawn from the pools of one kind, as far as the server has told it.
/// `Singleton<DrawCardRecordModel>`.
class DrawCardRecordModel : public BaseModel {
 public:
  struct DrawCardRecordItem {
    int ItemId = 0, ItemNum = 0;
    ::Game::ItemType ItemType = ::Game::ItemType::None;
    std::string NameKey;
    std::string TypeIcon, RarityIcon;  // empty: none
    int64_t Time = 0;                  // in milliseconds
    bool IsUp = false;                 // the pool has featured it
    bool IsNew = false;

    std::string Name() const;
  };

  const Paged<DrawCardRecordItem>& Records() const { return records_; }
  int CardPoolType() const { return pool_type_; }

  /// Pages of another kind of pools take the place of these.
  template <class Records>
  void Parse(int cardPoolType, int pageIndex, int count, const Records& records) {
    if (cardPoolType != pool_type_) Clear();
    pool_type_ = cardPoolType;
    std::vector<DrawCardRecordItem> page;
    for (const Protocol::DrawCardRecord& record : records) page.push_back(Read(record));
    records_.ParseNext(pageIndex, count, std::move(page));
  }
  void Clear() { records_.Clear(); }

 private:
  static DrawCardRecordItem Read(const Protocol::DrawCardRecord& record);

  int pool_type_ = 0;
  Paged<DrawCardRecordItem> records_;
};

}  // namespace Game
