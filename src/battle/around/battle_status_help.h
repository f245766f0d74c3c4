#pragma once

#include <vector>

#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/battle_status_model.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "foundation/recycle_asset.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// One kind of state: what it is called and what it does.
class UIBattleStatusHelpItem : public RecycleAsset {
 public:
  void Init(const BattleStatusModel::BattleStatus& status);

 private:
  engine::Ref<engine::Image> ImgIcon;
  engine::Ref<engine::Text> TextNum, TextName, TextDesc;
  engine::Ref<engine::Object> TranMask;  // nobody has it now
  std::string icon_;

  DESCRIBE(UIBattleStatusHelpItem, RecycleAsset, FIELDS(ImgIcon, TextNum, TextName, TextDesc, TranMask))
};

class UIBattleStatusHelpCell : public engine::ListItem {
 public:
  void OnUpdateItem(int index) override;
  void OnDestroy() override;

 private:
  std::vector<engine::Ref<engine::Object>> Boxes;  // as many as stand in a row

  DESCRIBE(UIBattleStatusHelpCell, ListItem, FIELDS(Boxes))
};

/// Everything that can last on a hero, what is on the stage now first.
class UIBattleStatusHelpDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose() { CloseSelf(); }

 private:
  void Fill();

  engine::Ref<engine::ListView> ScrollView;
  int Column = 2;

  DESCRIBE(UIBattleStatusHelpDialog, BaseDialogLayer, FIELDS(ScrollView, Column), METHODS(OnClickClose),
           EVENTS(Fill, BattleReconnectController::RebuiltEvent))
};

}  // namespace Game
