#pragma once

#include <string_view>

#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/role.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace PVP {
struct State;
}

namespace Game {

/// What a hero of the battle can do, and what lasts on him. Stands beside him until the next touch,
/// which does nothing else, unless it takes a card.
class BattleRoleInfoTips : public BaseDialogLayer {
 public:
  static constexpr Extra<PVP::RolePtr> kRole{"role"};

  /// What happens in this part of the battle's screen is seen above any sheet.
  static void StayBelow(engine::Object& part);
  static constexpr const char* BUFF_ITEM_PREFAB = "UI_Battle_RoleInfo_Tips_BuffItem_Prefab";

  void OnEnter(const IntentPtr& intent) override;
  void Update() override;
  void OnDestroy() override;

 private:
  /// A picture, a name, and what it does.
  struct Block {
    engine::Ref<engine::Object>& panel;
    engine::Ref<engine::Text>&name, &text;
  };

  void KeepHintBelow();
  bool LeavesCardFree(engine::Vec2 screen) const;
  void OnChange() { is_old_ = true; }  // many changes of one moment are written down once
  void OnRebuilt();
  void Fill();
  void WriteAnew();
  void GiveTilesBack();
  void CreateHeroInfo();
  void CreateCard();
  void CreateBuffList();
  void PlaceSecondSheet();
  void Place();
  void InitTutorialTips();
  /// Puts the panel below what is there already.
  void AddPanel(engine::Object& panel, float height);
  void AddBlock(Block block, const std::string& name, const std::string& text);
  void AddBuff(const PVP::State& state);
  void ShowSkill(engine::Object* holder, int skill);

  engine::Ref<engine::Object> TipsRoot, PanelBase, PanelFlag;
  engine::Ref<engine::Image> ImgAttribute;
  engine::Ref<engine::Text> TextHeroName, TextHeroLv, TextAtk, TextHp;
  engine::Ref<engine::Object> SuperSkillIcon, EquiIcon;
  engine::Ref<engine::Text> TextSuperSkillName, TextSuperSkillDesc, TextEquipName, TextEquipLv, TextEquipDesc;
  engine::Ref<engine::Image> TalentIcon;
  engine::Ref<engine::Text> TextTalentName, TextTalentDesc;
  engine::Ref<engine::Object> PanelSuperSkill, PanelEquip, PanelTalent;
  engine::Ref<engine::Object> PanelBuffs, PanelLeftMoreBuffs, PanelRightMoreBuffs;
  engine::Ref<engine::Object> TutorialTips, EquipTips, TalentTips, BuffsTips;
  float MinPanelHeight = 80;
  float MaxHeight = 700;  // what does not fit stands in a second sheet beside it

  PVP::RolePtr role_;
  bool is_old_ = false;
  float height_ = 0, buffs_height_ = 0, side_height_ = 0;

  DESCRIBE(BattleRoleInfoTips, BaseDialogLayer,
           FIELDS(TipsRoot, PanelBase, PanelFlag, ImgAttribute, TextHeroName, TextHeroLv, TextAtk, TextHp,
                  SuperSkillIcon, EquiIcon, TextSuperSkillName, TextSuperSkillDesc, TextEquipName,
                  TextEquipLv, TextEquipDesc, TalentIcon, TextTalentName, TextTalentDesc, PanelSuperSkill,
                  PanelEquip, PanelTalent, PanelBuffs, PanelLeftMoreBuffs, PanelRightMoreBuffs, TutorialTips,
                  EquipTips, TalentTips, BuffsTips, MinPanelHeight, MaxHeight),
           EVENTS(OnChange, PVP::RoleEvent::UpdateHpEvent, OnChange, PVP::RoleEvent::UpdateBuffEvent,
                  OnChange, PVP::RoleEvent::UpdateTeamBuffEvent, OnChange, PVP::RoleEvent::UpdateRoleStatus,
                  OnChange, PVP::CardEvent::EventTurnEvent, OnRebuilt,
                  BattleReconnectController::RebuiltEvent))
};

}  // namespace Game
