#pragma once

#include <memory>
#include <vector>

#include "foundation/base_model.h"
#include "model/cards/collection_cards.h"

namespace Game {

struct Cfg_ArenaNPC_JsonData;

/// Rivals that the server plays itself: `Singleton<NpcModel>`.
class NpcModel : public BaseModel {
 public:
  /// None for an id that belongs to nobody.
  static const Cfg_ArenaNPC_JsonData* GetCfg(int id);
  /// The heroes he brings, at their levels.
  static std::vector<std::shared_ptr<HeroCard>> CreateHerosFromNpc(int id);
  /// Without the first one, which every hero has.
  static std::vector<HeroCard::Skill> CreateHerosSkillFromNpc(int heroCfgID);
};

}  // namespace Game
