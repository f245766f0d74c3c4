/*
 * Declares the dialog for buying a collectable, whose two buttons both end in Buy with the number
 * of their price, 1 or 2.
 */
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/card_events.h"
#include "model/collecting_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A collectable that is for sale, at one price or two.
class UIBuyOptionsLayer : public BaseDialogLayer {
 public:
  static void Show(CollectingType type, const CollectingModel::CollectingItem& item);

  void OnEnter(const IntentPtr& intent) override;
  void OnClickOption1() { Buy(1); }
  void OnClickOption2() { Buy(2); }
  // Serves the close button and is also bound to kCollectableUnlocked, so the dialog goes away by
  // itself once that event arrives.
  void OnClose() { CloseSelf(); }

 private:
  void Buy(int option);

  CollectingType type_ = CollectingType::CardBack;
  CollectingModel::CollectingItem item_;

  engine::Ref<engine::Text> TxtName, TxtNum1, TxtNum2;
  engine::Ref<engine::Image> Icon, ImgCost1, ImgCost2;
  engine::Ref<engine::Object> Option1, Option2;

  DESCRIBE(UIBuyOptionsLayer, BaseDialogLayer,
           FIELDS(TxtName, TxtNum1, TxtNum2, Icon, ImgCost1, ImgCost2, Option1, Option2),
           METHODS(OnClickOption1, OnClickOption2, OnClose), EVENTS(OnClose, kCollectableUnlocked))
};

}  // namespace Game
