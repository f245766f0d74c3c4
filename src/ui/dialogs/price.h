#pragma once

#include <string>

#include "engine/core/ref.h"
#include "ui/stack/bundle.h"

namespace Game {

/// What something costs: so many of an item.
///
///   const Price price{row->itemId, row->num};
///   if (!price.Has()) return price.AskForMore(this);
struct Price {
  int item = 0, count = 0;

  bool Has() const;      // nothing to pay is always there
  int Held() const;      // of the item, whatever it costs
  bool IsMoney() const;  // coins or diamonds: the shop has more
  std::string Name() const;
  std::string Icon() const;  // small, to stand beside a number

  /// Coins and diamonds: asks whether the player wants some, and leads to the shop; `back` runs when he
  /// leaves it. Of all else a toast says that there is too little. The question closes with its owner;
  /// without one it stays.
  void AskForMore(engine::Owner owner = {}, Action back = {}) const;
};

}  // namespace Game
