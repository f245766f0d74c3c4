/*
 * Builds a rival's team from one table row, with up to four heroes at the row's levels and skills
 * from the hero tables.
 */
#include "model/battles/npc_model.h"

#include <utility>

#include "config/hero_tables.h"
#include "config/rank_tables.h"

namespace Game {

const Cfg_ArenaNPC_JsonData* NpcModel::GetCfg(int id) {
  return Cfg_ArenaNPC_JsonReader::GetConfig(id);
}

std::vector<std::shared_ptr<HeroCard>> NpcModel::CreateHerosFromNpc(int id) {
  std::vector<std::shared_ptr<HeroCard>> heroes;
  const auto* npc = GetCfg(id);
  if (!npc) return heroes;
  for (const auto& [hero, level] : {std::pair(npc->heroId0, npc->heroLv0),
                                    {npc->heroId1, npc->heroLv1},
                                    {npc->heroId2, npc->heroLv2},
                                    {npc->heroId3, npc->heroLv3}}) {
    // An empty slot is skipped, so the team can have fewer than four heroes, with no gaps.
    if (hero <= 0) continue;
    auto& card = heroes.emplace_back(std::make_shared<HeroCard>(hero));
    card->Refresh(level, 1);
    card->skills = CreateHerosSkillFromNpc(hero);
  }
  return heroes;
}

std::vector<HeroCard::Skill> NpcModel::CreateHerosSkillFromNpc(int heroCfgID) {
  std::vector<HeroCard::Skill> skills;
  const std::vector<int> owned = Cfg_Hero_JsonReader::GetOwerSkillIDList(heroCfgID, false);
  // Starting at 1 leaves out the first skill; a list of one or none gives an empty result.
  for (size_t i = 1; i < owned.size(); ++i) skills.emplace_back(owned[i]);
  return skills;
}

}  // namespace Game
