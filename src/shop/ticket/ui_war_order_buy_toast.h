#pragma once

#include <array>

#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Sells the paid tickets of a season, side by side. "WarOrderSeasonID" says which season; "paid" is called
/// when one was paid for. What they bring comes from the server.
class UIWarOrderBuyToast : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kWarOrderSeasonID{"WarOrderSeasonID"};
  static constexpr Extra<Action> kPaid{"paid"};

  void OnEnter(const IntentPtr& intent) override;

  void OnClickLeft() { Buy(0); }
  void OnClickRight() { Buy(1); }
  void OnClickClose() { CloseSelf(); }

 private:
  void Buy(size_t tier);

  engine::Ref<engine::Text> TextGoldTitle, TextGoldDesc, TextGoldPrice;
  engine::Ref<engine::Text> TextCollectTitle, TextCollectDesc, TextCollectPrice;
  engine::Ref<engine::Text> TextTime;

  std::array<int, 2> rechargeIds_{};  // the gilded ticket, and the one above it

  DESCRIBE(UIWarOrderBuyToast, BaseDialogLayer,
           FIELDS(TextGoldTitle, TextGoldDesc, TextGoldPrice, TextCollectTitle, TextCollectDesc,
                  TextCollectPrice, TextTime),
           METHODS(OnClickLeft, OnClickRight, OnClickClose))
};

}  // namespace Game
