#pragma once

#include "engine/core/event.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_detail.h"
#include "ui/award/card_detail_cell.h"

namespace Game {

/// The picture of a card, and below it what the card does. A tap shows the whole card; its
/// screen says when that ends.
class UICardViewer : public engine::Component {
 public:
  /// True: one is shown. False: all go.
  static constexpr engine::Event<bool> CardZoomInEvent{"UICardViewer.CardZoomInEvent"};

  engine::Ref<engine::Object> CardItemTrans;  // where the large one appears; the screen's own place

  void SetCardDetail(CardDetailPtr cardDetail);
  const CardDetailPtr& GetCardDetail() const { return cardDetail_; }
  /// How much more it does since the last level.
  void ShowGain(int gain);
  void OnItemClicked();

  void LateUpdate() override;
  void OnDestroy() override;

 private:
  void OnCardZoomInEvent(bool zoomed);

  CardDetailPtr cardDetail_;
  engine::Ref<UICardDetailCell> cell_;
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Gain, Name, Rules, TextCost;
  engine::Ref<engine::Object> Super;  // marks the super skill
  engine::Ref<engine::Object> Cost;   // of cards that take mana
  engine::Ref<engine::Object> Picture, Words;
  bool roomy_ = false;

  DESCRIBE(UICardViewer, engine::Component,
           FIELDS(Icon, Gain, Name, Rules, TextCost, Super, Cost, Picture, Words), OPTIONAL(CardItemTrans),
           METHODS(OnItemClicked), EVENTS(OnCardZoomInEvent, CardZoomInEvent))
};

}  // namespace Game
