#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/battle_state.h"
#include "battle/core/battle_types.h"
#include "engine/core/ref.h"

namespace Game {
class EmojiTips;
class HeroPos;
class HeroVoiceAndTips;
struct Cfg_Hero_JsonData;
struct EquipCard;
}  // namespace Game

namespace PVP {

/// A hero's super skill.
struct SuperSkill {
  std::weak_ptr<Role> Owner;
  std::string SuperSkillId;     // uid of its card
  std::string SuperSkillCfgId;  // key of Cfg_SkillDefine_Json, as text
  CardType SuperSkillCardType = CardType::Null;
  CardPtr CardData;

  /// Asks the server for it; without a target for none.
  void ExecuteSuperSkill(const RolePtr& targetRole) const;
};

/// One hero of a battle. `BaseHp`, `CurHp`, `Anger`, `Shield` and `BaseAtk` are the server's; what equipment
/// and states add is reckoned when it is asked for.
struct Role : std::enable_shared_from_this<Role> {
  static constexpr int DefaultAddAnger = 22;
  static constexpr int DefaultMaxSuperSkill = 100;

  int Id = 0;      // hero id
  int SkinID = 0;  // 0: the default one; see Skin
  int FlashCard = 0;
  std::string FlashCardPath;
  int TalentID = 0;
  int SpecialStateFlag = -1;  // which of the states that change its look it has; -1: none
  std::string UID;            // Role.roleuid
  std::string CellId;         // its key in the battle
  std::string TeamId;
  std::string CharacterPath;
  int Pos = 0;                                        // 0 to 3 mine, 4 to 7 the other side's
  const Game::Cfg_Hero_JsonData* HeroData = nullptr;  // never none in PvpSceneModel
  const Game::Cfg_Hero_JsonData* Cfg = nullptr;       // the same
  engine::Ref<Game::HeroPos> heroPos;                 // its place on the stage, once that has loaded it
  engine::Ref<Game::EmojiTips> emojiTips;             // while they show
  engine::Ref<Game::HeroVoiceAndTips> heroVoiceAndTips;
  bool CanActionSuperskill = false;  // its button lets it act
  int skillReadyVoicePlayNum = 0;
  bool IsNeedRefresh = false;  // it fell or rose, and its place does not show it yet
  int Lv = 0;
  int CurHp = 0;
  int BaseHp = 0;    // full health, bare
  int ChangeHp = 0;  // the last changes, to show
  int Anger = 0;
  int MaxAnger = 100;
  int ChangeAnger = 0;
  int Shield = 0;
  int ChangeShield = 0;
  int CommonSkillId = 0;
  SuperSkillPtr SuperSkillData;  // may be none
  int BaseAtk = 0;               // bare
  std::string Name;
  std::vector<std::shared_ptr<Game::EquipCard>> Equips;
  States Buffs;

  int Skin() const { return SkinID ? SkinID : Id * 10; }
  RoleStatus Status() const { return status_; }
  bool IsAlive() const { return status_ == RoleStatus::Alive; }
  /// Announces a change at once; the stage shows it with CheckRoleStatus.
  void SetStatus(RoleStatus status);
  /// After a performance: the death cry, the monument, or the hero again.
  void CheckRoleStatus();

  bool CheckCanPlaySkillReadyVoice() const { return skillReadyVoicePlayNum == 0; }
  void AddSkillReadyVoicePlayNum() { skillReadyVoicePlayNum = 1; }
  void ResetSkillReadyVoicePlayNum() { skillReadyVoicePlayNum = 0; }

  /// The hero's equipment; none when it has none.
  std::shared_ptr<Game::EquipCard> HaveEquip() const { return Equips.empty() ? nullptr : Equips.front(); }
  void ReplaceEquip(std::shared_ptr<Game::EquipCard> equipCard);
  int GetExtraHP() const;  // what the equipment adds
  int GetExtraATK() const;
  int BaseMaxHp() const { return BaseHp + GetExtraHP(); }
  int MaxHp() const;  // with states
  int Atk() const {
    return BaseAtk + GetExtraATK();
  }  // without; PvpNCardController::GetAtkValueAdd adds them
  std::string GetEquipFlashCardPath() const;

  StatePtr ProcessBuff(const StateEventInfo& event);
  void ProcessSpecialState(const StateEventInfo& event);
  States GetBuffs(std::string_view key) const { return Game::PvpBuffController::GetBuffsByType(Buffs, key); }
  float GetBuffValue(std::string_view key) const { return Game::PvpBuffController::GetBuffValue(Buffs, key); }
  float GetBuffValueAdd(std::string_view key) const {
    return Game::PvpBuffController::GetBuffValueAdd(Buffs, key);
  }
  int GetStateTypeCount(std::string_view key) const {
    return Game::PvpBuffController::GetStateTypeCount(Buffs, key);
  }

  /// The server has replaced the card of its super skill.
  void ReplaceSuperskillData(const Protocol::BCard& card);
  bool IsAngerFull() const { return Anger >= MaxAnger; }
  // These answer the new value.
  int AddRoleAnger(int add);
  int ResetRoleAnger();
  int AddRoleShield(int add);
  int RedRoleShield(int red);
  int ResetRoleShield();

  /// Takes its effects and bubbles from the stage.
  void Dispose();

 private:
  RoleStatus status_ = RoleStatus::Alive;
};

}  // namespace PVP
