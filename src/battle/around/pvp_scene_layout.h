#pragma once

#include <vector>

#include "engine/core/component.h"

namespace Game {

/// Stands two teams in straight rows that face each other a little. The theatre places its heroes itself.
class PVPSceneLayout : public engine::Component {
 public:
  float teamAngle = 5;        // degrees
  float teamPosDistX = 0.5f;  // from one to the next
  engine::Ref<engine::Object> myTeamRoot, enemyTeamRoot;
  std::vector<engine::Ref<engine::Object>> myTeamList, enemyTeamList;

  void Update() override;

  DESCRIBE(PVPSceneLayout, engine::Component, FIELDS(teamAngle, teamPosDistX, myTeamList, enemyTeamList),
           OPTIONAL(myTeamRoot, enemyTeamRoot))
};

}  // namespace Game
