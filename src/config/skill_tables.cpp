/*
 * Gives the skill, state and effect records getters that pick one effect or sound name for a
 * hero's skin. Each VARIANT line passes its own list, with skin and special state unchanged, to
 * Cfg_HeroSkin_JsonReader::FindVariant, so the choosing rules live in one place and an empty list
 * gives an empty name. A static list then names the three readers.
 */
#include "config/skill_tables.h"

#include "config/reader_entry.h"
#include "config/skin_tables.h"

namespace Game {

DESCRIBED(Cfg_SkillDefine_JsonData)
DESCRIBED(Cfg_SkillState_JsonData)
DESCRIBED(Cfg_SkillEffect_JsonData)

#define VARIANT(record, getter, list)                                            \
  std::string record::getter(int skinID, int specialStateFlag) const {           \
    return Cfg_HeroSkin_JsonReader::FindVariant(skinID, list, specialStateFlag); \
  }
VARIANT(Cfg_SkillDefine_JsonData, GetSkillFx, skillFx)
VARIANT(Cfg_SkillDefine_JsonData, GetSkillAudio, skillAudio)
VARIANT(Cfg_SkillDefine_JsonData, GetLeftFx, leftFx)
VARIANT(Cfg_SkillDefine_JsonData, GetLeftAudio, leftAudio)
VARIANT(Cfg_SkillDefine_JsonData, GetRightFx, rightFx)
VARIANT(Cfg_SkillDefine_JsonData, GetRightAudio, rightAudio)
VARIANT(Cfg_SkillState_JsonData, GetLastingFx, lastingFx)
VARIANT(Cfg_SkillEffect_JsonData, GetHitFx, hitFx)
VARIANT(Cfg_SkillEffect_JsonData, GetHitAudio, hitAudio)
#undef VARIANT

static const CfgReaders kSkillTables{CFG_READER(SkillDefine), CFG_READER(SkillState),
                                     CFG_READER(SkillEffect)};

}  // namespace Game
