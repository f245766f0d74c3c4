#pragma once

#include "model/cards/card_events.h"
#include "ui/award/common_card_detail.h"

namespace Game {

/// A big card in a list of its hero's cards, or alone over the screen. The words on the one in the middle are
/// explained after a moment, whose card it is comes first.
class UICardDetailCell : public CommonCardDetail {
 public:
  /// For lists of cards that may rise a level meanwhile.
  void UpdateContent(CardDetailPtr cardDetail);
  /// From 0 to 1 across the list; 0.5 is the middle.
  void UpdatePosition(float position);
  void SetShowUpgradeAnim() { showUpgradeAnim_ = true; }

 protected:
  void AddFirstTip(engine::Object& place) override;
  engine::Object* TipPlace() const override { return PanelTipLeft.Get(); }

 private:
  void OnRefreshCard();

  bool showUpgradeAnim_ = false;

  DESCRIBE(UICardDetailCell, CommonCardDetail,
           EVENTS(OnRefreshCard, kCardGained, OnRefreshCard, kCardUpgraded))
};

}  // namespace Game
