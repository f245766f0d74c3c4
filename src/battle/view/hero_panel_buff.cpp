/*
 * Keeps the icons of a hero's states next to his health bar. HeroPanelBuff holds one icon for each
 * state id in buffs_; adding makes or refreshes it, removing destroys it, and Arrange then lays
 * out the row anew. Equipment goes another way: it has a single animated panel and does not enter
 * buffs_. Two special states also switch something outside the row, one of them on the health bar.
 * Init must come first, since it supplies that bar and measures the panel.
 */
#include "battle/view/hero_panel_buff.h"

#include <utility>

#include "battle/core/battle_state.h"
#include "battle/view/hero_bar.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/asset_bundle_manager.h"
#include "model/cards/collecting_model.h"

namespace Game {

DESCRIBED(Ux_Battle_HeroBarBuff)
DESCRIBED(UIBattleHeroTalentBarBuff)
DESCRIBED(HeroPanelBuff)

// ---------------------------------------------------------------- icons

const Cfg_SkillState_JsonData* Ux_Battle_HeroBarBuff::GetCfg(int id) {
  // The record is kept once found, so an icon stands for one state and later ids are ignored. A
  // failed search is not remembered: the next call looks again and warns again.
  if (fileData_) return fileData_;
  fileData_ = Cfg_SkillState_JsonReader::GetConfig(id);
  if (!fileData_) engine::LogWarning("skill_state id:{0} is not exist in table!", id);
  return fileData_;
}

std::string Ux_Battle_HeroBarBuff::GetIconPath(int id) {
  const auto* record = GetCfg(id);
  return record ? record->icon : "";
}

void Ux_Battle_HeroBarBuff::CreateBuff(int id, int num, int duration, const std::string& value) {
  const std::string path = GetIconPath(id);
  ImgBuff->sprite = path.empty() ? nullptr : AssetBundleManager::Instance().LoadAsset<engine::Sprite>(path);
  if (!ImgBuff->sprite) engine::LogWarning("img loading failed! path:{0}", path);
  RefreshBuff(num, duration, value);
}

void Ux_Battle_HeroBarBuff::SetIsRemoveState() {
  if (ImgBuffFrame) ImgBuffFrame->SetActive(fileData_ && fileData_->remove == 0);
}

void Ux_Battle_HeroBarBuff::RefreshBuff(int num, int duration, const std::string& value) {
  SetIsRemoveState();
  // Depending on the record, the number is the duration or the count: with num 3 and duration 2 it
  // reads 2 if stack_effet is 1, otherwise 3. A 1 is not shown. A given value replaces the number
  // and is shown in any case.
  const int count = fileData_ && fileData_->stack_effet == 1 ? duration : num;
  TextNum->Object().SetActive(!value.empty() || count > 1);
  TextNum->SetText(value.empty() ? std::to_string(count) : value);
}

void UIBattleHeroTalentBarBuff::Init(int role, int talentID, bool mine) {
  roleID = role;
  is_mine_ = mine;
  SetTalentBuff(talentID);
}

std::string UIBattleHeroTalentBarBuff::GetTalentIconPath(int talentID) {
  const auto* talent = Cfg_HeroTalent_JsonReader::GetConfig(talentID);
  // A talent without a record gets the default icon, so the place does not stay blank.
  return talent ? talent->icon_small : LoadConfigMgr::GetResourceCode("UI_Common_Talent_SmallIconDefault");
}

void UIBattleHeroTalentBarBuff::SetTalentBuff(int talentID) {
  if (ImgBuff)
    ImgBuff->sprite = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(GetTalentIconPath(talentID));
}

void UIBattleHeroTalentBarBuff::OnUseItemEvent(CollectingType type, int hero, int talent) {
  // The hero's id alone does not tell the side, so is_mine_ is needed to leave an opponent's icon
  // unchanged.
  if (type == CollectingType::Talent && hero == roleID && is_mine_) SetTalentBuff(talent);
}

// ---------------------------------------------------------------- the row

void HeroPanelBuff::Init(HeroBarHp* heroBarHp) {
  heroBarHp_ = heroBarHp;
  panelSkillBuffWith_ = PanelSkillBuff->Size().x;
}

void HeroPanelBuff::CreateTalentBuff(int roleID, int talentID, bool mine) {
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
      LoadConfigMgr::GetResourceCode(TalentBuffPath), PanelSkillBuff.Get());
  if (auto* icon = made ? made->Get<UIBattleHeroTalentBarBuff>() : nullptr)
    icon->Init(roleID, talentID, mine);
}

void HeroPanelBuff::AddBuff(int id, int num, int duration, const std::string& value) {
  if (PvpBuffController::CheckEquip(id)) return AddEquip(id);
  // A state that is already shown only gets new numbers and keeps its place. An entry whose icon
  // has gone is made anew.
  if (const auto found = buffs_.find(id); found != buffs_.end() && found->second)
    return found->second->RefreshBuff(num, duration, value);
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
      LoadConfigMgr::GetResourceCode(BuffPath), PanelSkillBuff.Get());
  if (auto* icon = made ? made->Get<Ux_Battle_HeroBarBuff>() : nullptr) {
    icon->CreateBuff(id, num, duration, value);
    // Entered before Arrange, which picks the size of the icons by the number of entries.
    buffs_[id] = icon;
    Arrange();
  }
  CheckTwine(id, true);
  CheckInvincible(id, num, true);
}

void HeroPanelBuff::RemoveBuff(int id) {
  // No return is needed: equipment is not in buffs_, so the search below ends the call.
  if (PvpBuffController::CheckEquip(id)) RemoveEquip();
  const auto found = buffs_.find(id);
  if (found == buffs_.end()) return;
  if (found->second) found->second->Object().Destroy();
  // Erased before Arrange, so that the remaining icons are sized by the new count.
  buffs_.erase(found);
  Arrange();
  CheckTwine(id, false);
  CheckInvincible(id, 0, false);
}

void HeroPanelBuff::Clear() {
  for (const auto& [id, icon] : std::exchange(buffs_, {}))
    if (icon) icon->Object().Destroy();
  Arrange();
}

/// In order of their coming, from the bar upwards. Many are small: the bars of other heroes stay free.
void HeroPanelBuff::Arrange() {
  constexpr int kLarge = 3, kInLine = 4;
  constexpr engine::Vec2 kStep{37, 45};
  // Up to three icons keep their full size. With five, the scale is 0.75: the fourth stands at
  // (83.25, 0) and the fifth opens the second line at (0, 33.75).
  const float scale = buffs_.size() > kLarge ? 0.75f : 1;
  int place = 0;
  for (engine::Object* child : PanelSkillBuff->Children()) {
    // A destroyed icon can still be among the children and must not take up a place. The talent's
    // icon is of another class and is left alone.
    if (child->Destroying() || !child->Get<Ux_Battle_HeroBarBuff>()) continue;
    child->SetLocalScale(scale);
    child->SetAnchoredPosition(scale * kStep * engine::Vec2(place % kInLine, place / kInLine));
    ++place;
  }
}

void HeroPanelBuff::CheckTwine(int id, bool isShow) {
  if (id == kTwine && AnimTwine) AnimTwine->SetActive(isShow);
}

void HeroPanelBuff::CheckInvincible(int id, int num, bool isShow) {
  if (id == kInvincible && heroBarHp_) heroBarHp_->UpdateInvincible(isShow, num);
}

// ---------------------------------------------------------------- equipment

void HeroPanelBuff::PlayEquip(const char* trigger) {
  // An inactive panel is not animated, which is why AddEquip activates it first. The animator is
  // enabled again because HideEquipBuff turns it off.
  if (!anim || !PanelEquipBuff || !PanelEquipBuff->Active()) return;
  anim->SetEnabled(true);
  anim->SetTrigger(trigger);
}

void HeroPanelBuff::AddEquip(int id) {
  HaveEquipIcon = true;
  if (!PanelEquipBuff) return;
  // Active but at scale zero, so nothing shows until the scale is raised.
  PanelEquipBuff->SetLocalScale(0);
  PanelEquipBuff->SetActive(true);
  const auto* record = Cfg_SkillState_JsonReader::GetConfig(id);
  if (record && ImgSkill)
    ImgSkill->sprite = AssetBundleManager::Instance().LoadAsset<engine::Sprite>(record->icon);
  PlayEquip("show");
}

void HeroPanelBuff::RemoveEquip() {
  HaveEquipIcon = false;
  PlayEquip("hide");
  PanelSkillBuff->SetWidth(panelSkillBuffWith_);
}

void HeroPanelBuff::ShowEquipBuff() {
  if (PanelEquipBuff) PanelEquipBuff->SetLocalScale(1);
}

void HeroPanelBuff::HideEquipBuff() {
  // Switched off first, as a running animator could write the scale again.
  if (anim) anim->SetEnabled(false);
  if (PanelEquipBuff) PanelEquipBuff->SetLocalScale(0);
}

}  // namespace Game
