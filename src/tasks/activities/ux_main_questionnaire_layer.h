#pragma once

#include <vector>

#include "foundation/recycle_asset.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Asks for answers on a web page, and shows what they are worth.
class UxMainQuestionnaireLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose() { CloseSelf(); }
  void OnClickConfirm();

 private:
  engine::Ref<engine::Object> ItemTran;
  std::vector<engine::Ref<RecycleAsset>> icons_;

  DESCRIBE(UxMainQuestionnaireLayer, BaseDialogLayer, FIELDS(ItemTran), METHODS(OnClickClose, OnClickConfirm))
};

}  // namespace Game
