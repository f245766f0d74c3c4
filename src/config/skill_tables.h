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
  int skill_id = 0;                  // the skill id; the key. It is the card id of battle cards
  CFG_TEXT(name)                     // card name
  CFG_TEXT(skillDesc)                // card description, a format text with the placeholders {0} to {3}
  std::string image;                 // card picture: skill, battle item and equipment cards, keyword tips
  std::vector<std::string> skillFx;  // effect bound to the attacking hero when the skill is played
  std::vector<std::string>
      skillAudio;         // sound of the skill, an FMOD event named by its bank and event joined with an
  std::string skillAnim;  // the attacker's action when the skill is played
  std::vector<std::string> leftFx;      // effect placed on the attacking side of the battlefield
  std::vector<std::string> leftAudio;   // sound clip played with leftFx
  std::vector<std::string> rightFx;     // effect placed on the defending side
  std::vector<std::string> rightAudio;  // sound clip played with rightFx
  float removeTime = 0;
  int owner = 0;             // the hero whose talents can grant this skill
  int skill_type = 0;        // the skill's SkillType
  int skill_type_extra = 0;  // 1: the card counts as an attack card for the states that block attack cards
  int unDirectUse = 0;       // 1: the card cannot be played directly
  int mp = 0;                // mana cost. Battle cards take their cost from the server
  int xp = 0, skipCheck = 0;
  int skillTarget = 0;  // what the card targets, a CardType value of the battle model
  std::vector<int> stateSkillTarget;
  std::string AITarget, AIWeight;
  int inst_effect = 0, afterChooseEffect = 0;
  std::vector<int> keyWords;  // keyword ids
  std::string extraSkillID;
  std::string A, B, C, D;  // numeric parameters of the description formulas, as decimal texts
  std::string descPara1, descPara2, descPara3,
      descPara4;      // the formulas whose values fill {0} to {3} of the description
  CFG_TEXT(atkTips1)  // first upgrade tip line of the skill
  CFG_TEXT(atkTips2)  // second upgrade tip line
  int skillIndex = 0;
  CFG_TEXT(skillDesc_extra)  // A second description format with the same placeholders, filled the same way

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
                  METHODS(name, skillDesc, atkTips1, atkTips2, skillDesc_extra, GetSkillTarget, GetSkillFx,
                          GetSkillAudio, GetLeftFx, GetLeftAudio, GetRightFx, GetRightAudio))
};
class Cfg_SkillDefine_JsonReader
    : public CfgFile<Cfg_SkillDefine_JsonData, &Cfg_SkillDefine_JsonData::skill_id> {};

/// A state that skills put on heroes and cards.
struct Cfg_SkillState_JsonData {
  int state_id = 0;  // the state id
  std::string icon;  // state icon: hero bar and hero panel, state tips, the battle status list
  std::vector<std::string> lastingFx;  // effect shown on the hero while the state is on it
  CFG_TEXT(toast)                      // text floated over the hero when the state is added or set
  CFG_TEXT(name)                       // state name: state tips, battle status list, battle log
  CFG_TEXT(desc)                       // state description, a format text
  std::string state_value;             // format of the number on the state's icon
  int state_type = 0;                  // category in the battle status list
  int hide = 0;           // 1: the state is hidden: no icon, no lasting effect, not in the state tips
  int hidestatusbar = 0;  // 1: the state shows no icon on the hero bar
  int mark = 0;           // 5: the state comes from the hero's equipment
  int positive = 0;
  int remove = 0;  // 0: the state's icon is drawn with its frame; any other value: without frame
  int dead_clear = 0, duration = 0;
  int stack_effet = 0;  // 1: the number on the state's icon is the remaining duration instead of the
  int stack_type = 0, stack_limit = 0, dur_effect = 0;
  std::string trigger;
  int stackImpact = 0, trig_times = 0, trig_pro = 0, trig_effect = 0, priority = 0, synchronization = 0,
      durationPoint = 0, ownerDeadValid = 0;

  std::string GetLastingFx(int skinID, int specialStateFlag) const;

  DESCRIBE_RECORD(Cfg_SkillState_JsonData,
                  FIELDS(state_id, icon, lastingFx, toast_language, name_language, desc_language, state_value,
                         state_type, hide, hidestatusbar, mark, positive, remove, dead_clear, duration,
                         stack_effet, stack_type, stack_limit, dur_effect, trigger, stackImpact, trig_times,
                         trig_pro, trig_effect, priority, synchronization, durationPoint, ownerDeadValid),
                  METHODS(toast, name, desc, GetLastingFx))
};
class Cfg_SkillState_JsonReader
    : public CfgFile<Cfg_SkillState_JsonData, &Cfg_SkillState_JsonData::state_id> {};

/// How one step of a skill shows on its targets.
struct Cfg_SkillEffect_JsonData {
  int id = 0;  // the skill-effect id that the server's attribute events carry
  int effect_id = 0, needShow = 0;
  std::string para1, para2, para3;
  std::vector<std::string> hitFx;     // effect bound to each target hero of the step
  std::string colorAnim;              // name of a colour animation that each target's character plays
  std::vector<std::string> hitAudio;  // sound clip played for each target
  std::string hitAnim;                // non-empty: each target plays its hit action and its hurt line
  float showInterval = 0;             // duration of the step in seconds

  std::string GetHitFx(int skinID, int specialStateFlag) const;
  std::string GetHitAudio(int skinID, int specialStateFlag) const;

  DESCRIBE_RECORD(Cfg_SkillEffect_JsonData,
                  FIELDS(id, effect_id, needShow, para1, para2, para3, hitFx, colorAnim, hitAudio, hitAnim,
                         showInterval),
                  METHODS(GetHitFx, GetHitAudio))
};
class Cfg_SkillEffect_JsonReader : public CfgFile<Cfg_SkillEffect_JsonData, &Cfg_SkillEffect_JsonData::id> {};

}  // namespace Game
