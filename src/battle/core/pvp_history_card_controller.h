#pragma once

#include <deque>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/once.h"
#include "engine/core/object.h"

namespace Game {

/// The strip of the last cards that either side has played: `Singleton<PvpHistoryCardController>`. Played
/// cards wait until a performance is over, then move in together; the newest stands at x = -71, older ones to
/// its left.
class PvpHistoryCardController {
 public:
  using CardPtr = PVP::CardPtr;
  using TeamType = PVP::TeamType;

  static constexpr int MaxHistoryCardCount = 7;
  static constexpr float DefaultIconWidth = 71;

  /// The strip, which shows what has been played so far, and the panel on which a held entry is shown large.
  void Init(engine::Object* historyCardPanel, engine::Object* panelCardHistoryPreview);
  engine::Object* PanelCardHistoryPreview() const { return preview_.Get(); }

  /// `oldCard`, or the card of that uid in the hand, knows what it cost and said. Opening cards don't count.
  void AddHistoryCardForWait(const Protocol::BCard& card, TeamType side, const CardPtr& oldCard = nullptr);
  /// Keeps what the card says now, as it is played. What follows doesn't change it any more.
  void SaveHistoryCardInfo(const CardPtr& card);
  /// Takes the waiting cards into the strip, now or when it stands still again.
  void ExecuteHistoryCard();
  size_t CheckWaitQueue() const;

  /// A finger rests on the strip: it does not change.
  bool IsHold = false;

  void ClearHistoryCardArea();
  /// Anew; what was on its way comes in again.
  void ShowHistoryCards();
  void Clear();
  void OnDestory() { batch_.clear(); }

 private:
  void AddToCache();
  void RemoveTailHistoryCard();
  void MoveLeftHistoryCards(PVP::Once callback);
  void MoveDownNewHistoryCards();
  int Places() const;  // that the batch takes
  void CreateView(const CardPtr& card, engine::Vec3 place);

  engine::Ref<engine::Object> strip_, preview_;
  std::vector<CardPtr> batch_;  // on its way into the strip
  bool executeNext_ = false;
};

}  // namespace Game
