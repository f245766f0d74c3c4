#include "battle/around/pvp_scene_layout.h"

namespace Game {

DESCRIBED(PVPSceneLayout)

/// `step`: to the next one; the row's middle lies half a step beside the root.
static void StandInARow(const std::vector<engine::Ref<engine::Object>>& team, float step) {
  for (size_t i = 0; i < team.size(); ++i) {
    const auto place = static_cast<float>(i);
    if (team[i])
      team[i]->SetLocalPosition({step * (place - static_cast<float>(team.size()) / 2), 0, -0.001f * place});
  }
}

static void TurnTo(engine::Object& root, float angle) {
  const engine::Vec3 turn = root.LocalEuler();
  root.SetLocalEuler({turn.x, angle, turn.z});
}

void PVPSceneLayout::Update() {
  if (!myTeamRoot || !enemyTeamRoot) return;
  StandInARow(myTeamList, -teamPosDistX);
  StandInARow(enemyTeamList, teamPosDistX);
  TurnTo(*myTeamRoot, teamAngle);
  TurnTo(*enemyTeamRoot, -teamAngle);
}

}  // namespace Game
