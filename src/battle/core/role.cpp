/*
 * Carries out changes to one hero and passes them on to listeners, the stage or the server. A fall
 * or rise is announced at once by SetStatus, while its picture waits until CheckRoleStatus finds
 * the flag that SetStatus left. MaxHp is built up on request, from bare health over equipment to
 * states, so it needs no update when those change. SetStatus, CheckRoleStatus and Dispose call
 * shared_from_this, so the hero must already be owned by a shared pointer.
 */
#include "battle/core/role.h"

#include <algorithm>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/stage.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "foundation/message_center.h"
#include "foundation/recycle_asset.h"
#include "foundation/singleton.h"
#include "model/cards/collection_cards.h"
#include "model/cards/flash_card_model.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace PVP {

void SuperSkill::ExecuteSuperSkill(const RolePtr& targetRole) const {
  // The hero holds this skill, so the way back is weak to avoid a cycle; once the hero is gone,
  // nothing is sent.
  const RolePtr owner = Owner.lock();
  if (!owner) return;
  Game::Singleton<Game::PvpSceneController>::Ref().ReqUseCardEvent(SuperSkillId, owner->TeamId, owner->CellId,
                                                                   targetRole ? targetRole->TeamId : "",
                                                                   targetRole ? targetRole->CellId : "");
}

void Role::SetStatus(RoleStatus status) {
  if (status_ == status) return;
  // Both are set before the message, so listeners already see the new status.
  status_ = status;
  IsNeedRefresh = true;
  Game::MessageCenter::DispatchMessage(RoleEvent::UpdateRoleStatus, shared_from_this());
}

void Role::CheckRoleStatus() {
  if (!IsNeedRefresh) return;
  IsNeedRefresh = false;
  const RolePtr self = shared_from_this();
  // A hero that fell and rose again before this call is alive here and gives no cry.
  if (!IsAlive()) Stage::Heroes().DoHeroDieVoice(self);
  Stage::Heroes().RefreshRoleStatus(self);
}

void Role::ReplaceEquip(std::shared_ptr<Game::EquipCard> equipCard) {
  if (equipCard) Equips = {std::move(equipCard)};
}

int Role::GetExtraHP() const {
  const auto equip = HaveEquip();
  return equip && equip->cfgLvUp ? equip->cfgLvUp->hpMaxAdd : 0;
}

int Role::GetExtraATK() const {
  const auto equip = HaveEquip();
  return equip && equip->cfgLvUp ? equip->cfgLvUp->atkAdd : 0;
}

int Role::MaxHp() const {
  return Game::PvpNCardController::GetMaxHpValueAdd(BaseMaxHp(), *this);
}

std::string Role::GetEquipFlashCardPath() const {
  const auto equip = HaveEquip();
  return Game::FlashCardModel::CardFront(Cfg ? Cfg->heroType : 1, equip ? equip->flashCardType() : 0, true);
}

StatePtr Role::ProcessBuff(const StateEventInfo& event) {
  ProcessSpecialState(event);
  return Game::PvpBuffController::ProcessBuff(Buffs, event);
}

void Role::ProcessSpecialState(const StateEventInfo& event) {
  if (!HeroData) return;
  const std::vector<int>& special = HeroData->specialState;
  // The flag is the state's position in the list: with {501, 502}, adding 502 gives 1, and its
  // removal -1.
  const auto found = std::find(special.begin(), special.end(), event.StateCfgId);
  if (found == special.end()) return;
  if (event.actionType == StateActionType::Add) SpecialStateFlag = static_cast<int>(found - special.begin());
  if (event.actionType == StateActionType::Del) SpecialStateFlag = -1;
}

void Role::ReplaceSuperskillData(const Protocol::BCard& card) {
  if (!SuperSkillData) return;
  if (const auto* skill = Game::Cfg_SkillDefine_JsonReader::GetConfig(card.cardid()))
    SuperSkillData->SuperSkillCardType = static_cast<CardType>(skill->GetSkillTarget());
  SuperSkillData->SuperSkillCfgId = std::to_string(card.cardid());
  SuperSkillData->SuperSkillId = card.uid();
  if (CardPtr data = Game::PvpCardModel::ParseCardData(card, TeamType::My))
    SuperSkillData->CardData = std::move(data);
}

int Role::AddRoleAnger(int add) {
  // Keeps what was asked for, not what fitted: at Anger 90 of 100, adding 22 leaves ChangeAnger 22
  // and Anger 100.
  ChangeAnger = add;
  // A negative maximum would put clamp's bounds in the wrong order, which is undefined.
  return Anger = std::clamp(Anger + add, 0, std::max(0, MaxAnger));
}

int Role::ResetRoleAnger() {
  return Anger = 0;
}

int Role::AddRoleShield(int add) {
  ChangeShield = add;
  return Shield += add;
}

int Role::RedRoleShield(int red) {
  ChangeShield = -red;
  return Shield = std::max(0, Shield - red);
}

int Role::ResetRoleShield() {
  return Shield = 0;
}

void Role::Dispose() {
  for (const StatePtr& buff : Buffs) {
    if (Game::RecycleAsset* effect = buff->StateEffectObj.Get()) effect->DoRecycle();
    // Without this a second Dispose would recycle the same effect again.
    buff->StateEffectObj = nullptr;
  }
  Stage::Heroes().StopTips(shared_from_this());
}

}  // namespace PVP
