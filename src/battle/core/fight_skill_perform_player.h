#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/core/fight_perform.h"

namespace Game {

struct Cfg_SkillDefine_JsonData;

/// Change of health and shield that shows as one number.
struct HpData {
  std::string hurtState;  // its look
  bool hasShieldValue = false;
  int ShieldValue = 0, ShieldShowValue = 0;  // the last value, the sum of the changes
  bool hasHpValue = false;
  int HpValue = 0, HpShowValue = 0;
};

/// What one step does to one hero.
struct DefenderAttribuData {
  PVP::RolePtr Defeneder;
  std::string installerCell;
  bool IsCrit = false;
  bool IsFxCell = false;  // only the effect of a hit
  bool hasHpEvent = false, hasShieldEvent = false, hasRageEvent = false;
  std::vector<HpData> hpDataList;  // one for each look
  int RageValue = 0, RageShowValue = 0;

  HpData& GetOrNewHpData(std::string_view hurtState);
};

struct TeamAttribuData {
  PVP::TeamPtr team;
  int ManaValue = 0, ManaShowValue = 0;
};

/// One step as it plays: changes the model at its beginning, then takes its time.
class SkillEffectPerformStep {
 public:
  explicit SkillEffectPerformStep(std::shared_ptr<PVP::SkillEffectPerform> step);

  void DoPlay(const FightSkillPerformPlayer& player);
  /// One frame. True once its time has passed.
  bool Update();

  const std::vector<DefenderAttribuData>& GetRoles() const { return RoleDataList; }
  /// Something is seen on those whom it reaches.
  bool ShowsHits() const;

 private:
  void AddAttribInfo(const PVP::AttribEventInfo& info);
  DefenderAttribuData& GetOrNewRoleData(const PVP::AttribEventInfo& info);

  std::shared_ptr<PVP::SkillEffectPerform> step_;
  std::vector<DefenderAttribuData> RoleDataList;
  std::vector<TeamAttribuData> TeamDataList;
  float passTime_ = 0, totalTime_ = 0;  // seconds
};

/// Plays a performance. What is seen and heard of it comes from PVP::PerformStage.
class FightSkillPerformPlayer {
 public:
  explicit FightSkillPerformPlayer(const FightPerform& perform);

  /// One frame. True in the one in which the last step has ended.
  bool Update();
  /// The battle goes away in the middle of it.
  void OnDispose();

  const PVP::RolePtr& GetAttacker() const { return attacker_; }
  const std::string& GetSkillUID() const { return skillUid_; }
  int GetSkillId() const;

  // Whose look the effects have: the installer's, when there is one, else the attacker's.
  static int GetAttackerSkinID(const PVP::RolePtr& attacker, std::string_view skillUID,
                               std::string_view installerCell);
  static int GetAttackerRoleSpecialStateFlag(const PVP::RolePtr& attacker, std::string_view installerCell);

 private:
  void OnInitSuperSkillAnimation();
  void OpenSkill();
  void OnFinishPlay();

  std::vector<SkillEffectPerformStep> steps_;
  int curPerformIndex_ = -1;
  const Cfg_SkillDefine_JsonData* skill_ = nullptr;
  PVP::RolePtr attacker_;
  PVP::TeamPtr attackers_, defenders_;  // both none when nobody acts
  std::string skillUid_;
  bool isSkillPerform_ = false;
  bool isSuperSkill_ = false;  // the stage is dark
  float wait_ = 0;             // seconds that the super skill's announcement takes
};

}  // namespace Game
