/*
 * Forwards what is asked through RunningBattle to the battle model and the scene controller, and
 * enters itself for this during static initialisation.
 */
#include "foundation/running_battle.h"

#include "battle/core/card_words.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/hero_tables.h"

// What the lower floors ask for.

namespace Game {
namespace {

class ThisBattle final : public RunningBattle {
 public:
  bool IsMyTeam(std::string_view team) override { return Battle().IsMyTeam(team); }
  Talents TalentsOf(int hero) override {
    const PVP::TeamPtr team = Battle().GetMyTeam();
    if (!team) return {};
    // The first hero with this id answers, and the returned function keeps it alive through its
    // own shared pointer.
    for (const PVP::RolePtr& role : team->Roles)
      if (role->Id == hero)
        return {role->TalentID, [role](int talent) {
                  return DescribeTalent(role, *Cfg_HeroTalent_JsonReader::GetConfig(talent));
                }};
    return {};
  }
  bool IsWatched() override { return Battle().IsSpectator(); }
  void StopWatching() override {
    Battle().ResetWatchStatus();
    Battle().ResetTvStatus();
  }
  void Leave() override { Singleton<PvpSceneController>::Ref().ExitFight(); }
};

// The constant exists for its initialiser, which registers the object; a static local keeps that
// object in place for the rest of the program.
const bool kBattleAnswers = [] {
  static ThisBattle battle;
  RunningBattle::AnsweredBy(battle);
  return true;
}();

}  // namespace
}  // namespace Game
