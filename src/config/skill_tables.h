#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

enum class SkillType {
  ATTACK = 1,
  BASE_SKILL,
  SUPER_SKILL,
  DERIVATIVE_SKILL,
  SPECIAL,
  TALENT,
  SELECTION,
  EQUIP,
  ITEM
};

/// One card of a battle: hero skills, derived cards, talents, equipment and items alike.
struct Cfg_SkillDefine_JsonData {
  int skill_id = 0;  // of the card in battle
  CFG_TEXT(name)
  CFG_TEXT(skillDesc)  // with places {0} to {3}
  std::string image;
  std::vector<std::string> skillFx;     // on the hero who plays it. Lists hold a name for each skin
  std::vector<std::string> skillAudio;  // "bank@event"
  std::string skillAnim;                // "Attack", another text for casting, or none
  std::vector<std::string> leftFx;      // on the side of the attacker
  std::vector<std::string> leftAudio;   // clips
  std::vector<std::string> rightFx;     // on the other side
  std::vector<std::string> rightAudio;
  float removeTime = 0;
  int owner = 0;             // the hero whose talents grant it
  int skill_type = 0;        // a SkillType
  int skill_type_extra = 0;  // 1: counts as an attack
  int unDirectUse = 0;       // 1: cannot be played by hand
  int mp = 0;                // mana; in battle the server tells it
  int xp = 0, skipCheck = 0;
  int skillTarget = 0;                // a CardType of the battle; 0: all
  std::vector<int> stateSkillTarget;  // pairs: with that state on the hero, that target
  std::string AITarget, AIWeight;
  int inst_effect = 0, afterChooseEffect = 0;
  std::vector<int> keyWords;  // explained beside the card
  std::string extraSkillID;
  std::string A, B, C, D;  // numbers of the formulas
  std::string descPara1, descPara2, descPara3,
      descPara4;      // formulas for {0} to {3}
  CFG_TEXT(atkTips1)  // how its numbers grow
  CFG_TEXT(atkTips2)
  int skillIndex = 0;
  CFG_TEXT(skillDesc_extra)  // another text with the same places

  void Refresh() {}  // scripts call it on every skill, state and effect
  const std::vector<int>& GetKeyWords() const { return keyWords; }
  int GetSkillTarget() const { return skillTarget == 0 ? -1 : skillTarget; }  // -1: all
  // The variant for a hero's skin and special state (-1: none).
  std::string GetSkillFx(int skinID, int specialStateFlag) const;
  std::string GetSkillAudio(int skinID, int specialStateFlag) const;
  std::string GetLeftFx(int skinID, int specialStateFlag) const;
  std::string GetLeftAudio(int skinID, int specialStateFlag) const;
  std::string GetRightFx(int skinID, int specialStateFlag) const;
  std::string GetRightAudio(int skinID, int specialStateFlag) const;

  DESCRIBE_RECORD(Cfg_SkillDefine_JsonData,
                  FIELDS(skill_id, name_language, skillDesc_language, image, skillFx, skillAudio, skillAnim,
                         leftFx, leftAudio, rightFx, rightAudio, removeTime, owner, skill_type,
                         skill_type_extra, unDirectUse, mp, xp, skipCheck, skillTarget, stateSkillTarget,
                         AITarget, AIWeight, inst_effect, afterChooseEffect, keyWords, extraSkillID, A, B, C,
                         D, descPara1, descPara2, descPara3, descPara4, atkTips1_language, atkTips2_language,
                         skillIndex, skillDesc_extra_language),
                  METHODS(name, skillDesc, atkTips1, atkTips2, skillDesc_extra, Refresh, GetKeyWords,
                          GetSkillTarget, GetSkillFx, GetSkillAudio, GetLeftFx, GetLeftAudio, GetRightFx,
                          GetRightAudio))
};
class Cfg_SkillDefine_JsonReader
    : public CfgFile<Cfg_SkillDefine_JsonData, &Cfg_SkillDefine_JsonData::skill_id> {};

/// A state that skills put on heroes and cards.
struct Cfg_SkillState_JsonData {
  int state_id = 0;
  std::string icon;
  std::vector<std::string> lastingFx;  // on the hero; a name for each skin
  CFG_TEXT(toast)                      // floats up when it begins
  CFG_TEXT(name)
  CFG_TEXT(desc)            // {0} is its value, {1} its count
  CFG_TEXT(effect)          // the same without its length, of those that last for some turns
  std::string state_value;  // the number on the icon; empty: the count
  int state_type = 0;       // categories of the status list; 0: none
  int hide = 0;             // 1: never seen
  int hidestatusbar = 0;    // 1: not on the hero bar
  int mark = 0;             // 5: lent by equipment
  int positive = 0;
  int remove = 0;  // 0: the icon has a frame
  int dead_clear = 0, duration = 0;
  int stack_effet = 0;  // 1: the icon counts turns
  int stack_type = 0, stack_limit = 0, dur_effect = 0;
  std::string trigger;
  int stackImpact = 0, trig_times = 0, trig_pro = 0, trig_effect = 0, priority = 0, synchronization = 0,
      durationPoint = 0, ownerDeadValid = 0;

  void Refresh() {}
  std::string GetLastingFx(int skinID, int specialStateFlag) const;

  DESCRIBE_RECORD(Cfg_SkillState_JsonData,
                  FIELDS(state_id, icon, lastingFx, toast_language, name_language, desc_language,
                         effect_language, state_value, state_type, hide, hidestatusbar, mark, positive,
                         remove, dead_clear, duration, stack_effet, stack_type, stack_limit, dur_effect,
                         trigger, stackImpact, trig_times, trig_pro, trig_effect, priority, synchronization,
                         durationPoint, ownerDeadValid),
                  METHODS(toast, name, desc, effect, Refresh, GetLastingFx))
};
class Cfg_SkillState_JsonReader
    : public CfgFile<Cfg_SkillState_JsonData, &Cfg_SkillState_JsonData::state_id> {};

/// How one step of a skill shows on its targets.
struct Cfg_SkillEffect_JsonData {
  int id = 0;  // the server names the step by it
  int effect_id = 0, needShow = 0;
  std::string para1, para2, para3;
  std::vector<std::string> hitFx;     // on each target; a name for each skin
  std::string colorAnim;              // of the target
  std::vector<std::string> hitAudio;  // clips
  std::string hitAnim;                // not empty: targets flinch and cry out
  float showInterval = 0;             // seconds until the next step

  void Refresh() {}
  std::string GetHitFx(int skinID, int specialStateFlag) const;
  std::string GetHitAudio(int skinID, int specialStateFlag) const;

  DESCRIBE_RECORD(Cfg_SkillEffect_JsonData,
                  FIELDS(id, effect_id, needShow, para1, para2, para3, hitFx, colorAnim, hitAudio, hitAnim,
                         showInterval),
                  METHODS(Refresh, GetHitFx, GetHitAudio))
};
class Cfg_SkillEffect_JsonReader : public CfgFile<Cfg_SkillEffect_JsonData, &Cfg_SkillEffect_JsonData::id> {};

}  // namespace Game
