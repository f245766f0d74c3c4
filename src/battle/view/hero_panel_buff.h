#pragma once

#include <map>
#include <string>

#include "battle/core/battle_types.h"
#include "config/skill_tables.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"

namespace Game {

class HeroBarHp;

/// The icon of a state, with its count or value.
class Ux_Battle_HeroBarBuff : public engine::Component {
 public:
  void CreateBuff(int id, int num, int duration, const std::string& value);
  void RefreshBuff(int num, int duration, const std::string& value);
  std::string GetIconPath(int id);
  const Cfg_SkillState_JsonData* GetCfg(int id);

 private:
  void SetIsRemoveState();

  const Cfg_SkillState_JsonData* fileData_ = nullptr;
  engine::Ref<engine::Image> ImgBuff;
  engine::Ref<engine::Object> ImgBuffFrame;  // on those that nobody can take off
  engine::Ref<engine::Text> TextNum;

  DESCRIBE(Ux_Battle_HeroBarBuff, engine::Component, FIELDS(ImgBuff, TextNum), OPTIONAL(ImgBuffFrame))
};

/// The icon of a hero's talent. Rehearsals change the player's; his rival may have brought the same hero.
class UIBattleHeroTalentBarBuff : public engine::Component {
 public:
  void Init(int role, int talentID, bool mine);
  void SetTalentBuff(int talentID);
  static std::string GetTalentIconPath(int talentID);

 private:
  void OnUseItemEvent(CollectingType type, int hero, int talent);

  int roleID = 0;  // hero id
  bool is_mine_ = false;
  engine::Ref<engine::Image> ImgBuff;

  DESCRIBE(UIBattleHeroTalentBarBuff, engine::Component, OPTIONAL(ImgBuff),
           EVENTS(OnUseItemEvent, kCollectableWorn))
};

/// The states on a hero's bar, one icon each, with his talent and his equipment.
class HeroPanelBuff : public engine::Component {
 public:
  static constexpr const char* BuffPath = "UI_Battle_HeroBarBuff_Prefab";
  static constexpr const char* TalentBuffPath = "UI_Battle_HeroBarTalentBuff_Prefab";
  static constexpr int kTwine = 7, kInvincible = 8;  // states with a picture of their own

  void Init(HeroBarHp* heroBarHp);
  void CreateTalentBuff(int roleID, int talentID, bool mine);
  /// `value`: a text in place of the count; may be empty.
  void AddBuff(int id, int num, int duration, const std::string& value);
  void RemoveBuff(int id);
  void Clear();
  void ShowEquipBuff();
  void HideEquipBuff();
  size_t BuffCount() const { return buffs_.size(); }

  bool HaveEquipIcon = false;

 private:
  void Arrange();
  void AddEquip(int id);
  void RemoveEquip();
  void PlayEquip(const char* trigger);
  void CheckTwine(int id, bool isShow);
  void CheckInvincible(int id, int num, bool isShow);

  engine::Ref<engine::Object> PanelBuff, PanelSkillBuff, PanelEquipBuff, AnimTwine;
  engine::Ref<engine::Image> ImgSkill;
  engine::Ref<engine::Animator> anim;
  engine::Ref<HeroBarHp> heroBarHp_;
  std::map<int, engine::Ref<Ux_Battle_HeroBarBuff>> buffs_;
  float panelSkillBuffWith_ = 0;

  DESCRIBE(HeroPanelBuff, engine::Component, FIELDS(PanelSkillBuff),
           OPTIONAL(PanelBuff, PanelEquipBuff, AnimTwine, ImgSkill, anim))
};

}  // namespace Game
