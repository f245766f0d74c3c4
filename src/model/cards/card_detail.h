#pragma once

#include <memory>
#include <string>
#include <vector>

#include "model/cards/collection_cards.h"

namespace Game {

enum class CardDetailType { SuperCard, HeroCard, AtkCard, SkillCard, EquipCard, ItemCard, ExtCard };

/// One face of a card, with everything the big card views show: a hero, one of its skills, equipment or a
/// battle item.
struct CardDetail {
  int id = 0;   // hero, equipment or item id, or that of the skill
  int num = 1;  // the number shown with it
  CardDetailType ty = CardDetailType::HeroCard;
  std::string icon;     // its picture; a hero's in the skin shown
  std::string iconBig;  // heroes: the large portrait
  std::string name;
  std::string desc;  // with its numbers; empty for heroes
  int mp = 0;
  int lv = 0;
  int flashCardType = 0;  // 0: the ordinary front
  int talentID = 0;       // whose skills it shows; 0: none
  int colorTy = 0;        // a hero's class
  bool active = false;    // owned
  const Cfg_SkillDefine_JsonData* cfgSkillDefine = nullptr;
  const Cfg_EquipLvUp_JsonData* cfgEquipLvUp = nullptr;
  const Cfg_HeroLvUp_JsonData* cfgHeroLvUp = nullptr;
  const Cfg_Hero_JsonData* cfgHero = nullptr;
};
using CardDetailPtr = std::shared_ptr<const CardDetail>;

/// The face of a card, owned or not; none when there is no such card. `skinID` 0: the skin it wears.
/// `flashCard`: the item of its front, 0 for the ordinary one, -1 for the one it wears. `lv` 0: its own
/// level.
CardDetailPtr CreateSingleCardDetail(int id, int skinID, int flashCard, int lv, int num);

/// All faces of a card: a hero's own one among those of his skills, or of what the talent makes of them
/// (0: none). Empty when there is no such card. `isExtra`: with their longer texts.
std::vector<CardDetailPtr> CreateCardDetail(int id, int flashCard, int talentId, bool isExtra);
/// One skill of a hero on this level; 0: on his own. `skinID`: the costume that he wears on it; 0: his first.
CardDetailPtr CreateSingleSkillCardDetail(int id, int skilID, int heroLv, int flashCard, int talentId,
                                          int skinID = 0);

/// How much more a skill does on the next level than on `level`, by the first of its numbers that grow.
struct CardUpdateTipsCell {
  int skillID = 0;
  std::string atkTips;
  const Cfg_SkillDefine_JsonData* cfgSkillDefine = nullptr;
  const Cfg_HeroLvUp_JsonData *curCfgHeroLvUp = nullptr, *nextCfgHeroLvUp = nullptr;
  const Cfg_EquipLvUp_JsonData *curCfgEquipLvUp = nullptr, *nextCfgEquipLvUp = nullptr;
};
std::vector<CardUpdateTipsCell> CreateHeroCardUpgradeTipsCells(
    int cardID, int level, const std::vector<CardDetailPtr>& cardDetailList);
CardUpdateTipsCell CreateEquipCardUpgradeTipsCell(int cardID, int level,
                                                  const Cfg_SkillDefine_JsonData& skillCfg);
int GetSkillAddedAttack(const CardUpdateTipsCell& cell);  // 0 when nothing grows

/// The text of a face, its numbers worked out for the level shown.
std::string GetCardDetailDesc(const CardDetail& cardDetail, bool isExtra);

}  // namespace Game
