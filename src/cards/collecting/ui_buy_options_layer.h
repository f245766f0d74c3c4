/*
 * Declares the buy dialog, which keeps its own copy of the offer and passes a tap on either option
 * to Buy with that option's number.
 */
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/cards/card_events.h"
#include "model/offers/shop_model.h"
#include "ui/dialogs/price.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A collectable that is for sale, at one price or two.
class UIBuyOptionsLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<BuyOptionsModel> kBuyOptionsModel{"BuyOptionsModel"};
  static constexpr Extra<Action> kCallBack{"CallBack"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickOption1() { Buy(1); }
  void OnClickOption2() { Buy(2); }
  void OnClose() { CloseSelf(); }

 private:
  // Option 1 takes the first price, any other number the second.
  void Buy(int option);
  void ShowPicture();
  void ShowPrice(size_t place, const Price& price);

  BuyOptionsModel item_;
  Action callback_;

  engine::Ref<engine::Text> TxtName;
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> SmallBackground, BigBackground;
  // Of both prices.
  std::vector<engine::Ref<engine::Object>> Option;
  // Index 0 belongs to the first price and index 1 to the second, in Option too, so each list
  // needs two entries.
  std::vector<engine::Ref<engine::Image>> ImgCost;
  std::vector<engine::Ref<engine::Text>> TxtNum, TxtHave, TxtPay;

  // Any kCollectableUnlocked message closes the dialog, whichever item it names.
  DESCRIBE(UIBuyOptionsLayer, BaseDialogLayer,
           FIELDS(TxtName, Icon, SmallBackground, BigBackground, Option, ImgCost, TxtNum, TxtHave, TxtPay),
           METHODS(OnClickOption1, OnClickOption2, OnClose), EVENTS(OnClose, kCollectableUnlocked))
};

}  // namespace Game
