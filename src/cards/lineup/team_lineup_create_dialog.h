#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/team_lineup_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// A place for a lineup: free, taken, or the one in use.
class TeamLineupAddNewItem : public engine::Component {
 public:
  enum class CreateTeamLineupStatus { New, Idle, Edit };

  void Init(int teamLineupIndex, CreateTeamLineupStatus status);
  /// Saves the current lineup; then one of everybody's heroes stands here and is in use.
  void OnClickAddNew();
  void OnClickReName();

 private:
  void InitWithStatus(CreateTeamLineupStatus status);

  int teamLineupIndex_ = 0;
  engine::Ref<engine::Object> TranAddNew, TranEdit, ImgEdit, ImgIdle, BtnReName;
  engine::Ref<engine::Text> TextMp, TextName;
  std::vector<engine::Ref<engine::Image>> Heads;  // of its heroes

  DESCRIBE(TeamLineupAddNewItem, engine::Component,
           FIELDS(TranAddNew, TranEdit, ImgEdit, ImgIdle, BtnReName, TextMp, TextName, Heads),
           METHODS(OnClickAddNew, OnClickReName))
};

/// All places for lineups, to fill the free ones.
class TeamLineupCreateDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickClose() { CloseSelf(); }

 private:
  void CreateList();

  std::vector<engine::Ref<TeamLineupAddNewItem>> PanelList;

  DESCRIBE(TeamLineupCreateDialog, BaseDialogLayer, FIELDS(PanelList), METHODS(OnClickClose))
};

}  // namespace Game
