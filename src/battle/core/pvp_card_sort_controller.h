#pragma once

#include <string_view>

#include "battle/core/battle_types.h"

namespace Game {

/// What each player sees of the other one's hand: which card he looks at, lifts and puts back.
/// `Singleton<PVPCardSortController>`. Mine are sent in my turn; the other side's come back one after
/// another.
class PVPCardSortController {
 public:
  void SendSortCardData(std::string_view cardUID, PVP::SortCardType ty);
  /// A card of the opening hand is marked for exchange: told at any time.
  void SendSortCardDataForInitCard(std::string_view cardUID);

  void StartSort();  // the other side's turn begins
  void StopSort();   // mine does
  /// There is something new in PvpCardModel's queue.
  void PlaySortCard();
  void Clear();

 private:
  void PlayNext();

  bool isSort_ = false;
  bool isPlaySort_ = false;
  int pass_ = 0;  // counts them: a motion that ends late belongs to an older one
};

}  // namespace Game
