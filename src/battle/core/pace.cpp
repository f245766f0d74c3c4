/*
 * Picks how long the plays of the visible turn are shown, anew at each call from the state of the
 * battle: unhurried for a replay and the player's own turn, shorter for onlookers and for the
 * rival's turn.
 */
#include "battle/core/pace.h"

#include <limits>

#include "battle/core/pvp_scene_model.h"

namespace PVP {

namespace {

constexpr int kFirstPlays = 2;
constexpr float kToItsEnd = std::numeric_limits<float>::infinity();

constexpr Pace kWhole{
    .card = 0.7f, .super_skill = 0.7f, .portrait = 0.7f, .step = kToItsEnd, .next_card = kToItsEnd};
// Every card can be read, but who looks on must not fall behind.
constexpr Pace kWatched{
    .card = 0.7f, .super_skill = 0.7f, .portrait = 0.7f, .step = 0.25f, .next_card = 0.1f};
constexpr Pace kRival{.card = 0.7f, .super_skill = 0.15f, .portrait = 0.7f, .step = 0.25f, .next_card = 0.1f};
constexpr Pace kHurriedRival{
    .card = 0.15f, .super_skill = 0.15f, .portrait = 0.45f, .step = 0.15f, .next_card = 0.1f};

}  // namespace

const Pace& Pace::Now() {
  const Game::PvpSceneModel& battle = Game::Battle();
  if (battle.IsTv) return kWhole;
  if (battle.IsWatch) return kWatched;
  const TeamPtr rival = battle.GetOtherTeam();
  if (!rival || rival->TeamId != battle.CurTeamID) return kWhole;
  // With kFirstPlays 2, RivalPlays 2 still gets kRival and 3 gets kHurriedRival.
  return battle.RivalPlays <= kFirstPlays ? kRival : kHurriedRival;
}

}  // namespace PVP
