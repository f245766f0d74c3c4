#pragma once

#include <string>

#include "battle/core/pvp_scene_controller.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"

namespace Game {

struct UIBattleWatcherItem : engine::ListItem {
  void OnUpdateItem(int index) override;

  engine::Ref<engine::Text> TextName;
  DESCRIBE(UIBattleWatcherItem, ListItem, FIELDS(TextName))
};

/// Who watches the player's battle.
class UIBattleWatcher : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;

 private:
  void Refresh();

  engine::Ref<engine::ListView> ScrollView;
  engine::Ref<engine::Text> TextCount;

  DESCRIBE(UIBattleWatcher, BaseDialogLayer, FIELDS(ScrollView), OPTIONAL(TextCount),
           EVENTS(Refresh, PvpSceneController::ProtRsp1130))
};

/// A button that explains something: put it beside an engine::Button.
class UIBattleTips : public engine::Component {
 public:
  void Awake() override;
  void OnClickTips();

 private:
  std::string textTitle, textBody;          // keys of texts
  engine::Ref<engine::Text> textBodyValue;  // what it says stands in the body's "{0}"

  DESCRIBE(UIBattleTips, engine::Component, FIELDS(textTitle, textBody), OPTIONAL(textBodyValue),
           METHODS(OnClickTips))
};

}  // namespace Game
