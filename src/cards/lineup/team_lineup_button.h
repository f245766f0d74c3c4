#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/toggle.h"
#include "model/cards/lineup_events.h"
#include "model/cards/team_lineup_model.h"
#include "model/offers/task_events.h"

namespace Game {

/// The tab of a lineup: the face of its first hero. The last two belong to the war order: locked until it is
/// paid.
class TeamLineupButton : public engine::Component {
 public:
  int BtnIndex = 0;  // the lineup

  /// Whom the screen with it is for; in a duel nobody buys anything.
  void SetBattleType(TeamLineupModel::TeamLineupChooseType battleType) { battleType_ = battleType; }
  void RefreshUI();
  bool IsLocked() const;
  /// The player has been here.
  void TeamLineupButtonRedPoint();
  /// A tap on the lock.
  void OnClickTeamLineupButton();

  void Start() override { RefreshUI(); }

 private:
  std::string RedPointKey() const;

  TeamLineupModel::TeamLineupChooseType battleType_{};
  engine::Ref<engine::Toggle> Tab;
  engine::Ref<engine::Image> Face;
  engine::Ref<engine::Object> BtnLock, RedPoint;

  DESCRIBE(TeamLineupButton, engine::Component, FIELDS(BtnIndex, Tab, Face, BtnLock, RedPoint),
           METHODS(OnClickTeamLineupButton),
           EVENTS(RefreshUI, kWarOrderPaid, RefreshUI, kWarOrderTold, RefreshUI, kLineupSaved))
};

}  // namespace Game
