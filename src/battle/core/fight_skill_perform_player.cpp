/*
 * Plays one FightPerform frame by frame: each step writes its results into the model, shows them,
 * and runs for its interval before the next begins. The constructor finds the two sides and wraps
 * the steps, whose events are gathered by hero and by side. Update then drives everything: it
 * waits out the announcement of a super skill, opens the skill, plays the steps in order and
 * finishes. Once it has returned true it must not be called again, for the index then lies past
 * the last step.
 */
#include "battle/core/fight_skill_perform_player.h"

#include <algorithm>
#include <functional>

#include "battle/core/battle_events.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_history_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"

namespace Game {

using PVP::FrameEvent;
using PVP::RoleEvent;
using PVP::Stage;

namespace {

constexpr float kBetweenCries = 0.1f;  // seconds, when several are hit at once

float FrameTime() {
  return engine::World::Get().Time.delta;
}

}  // namespace

HpData& DefenderAttribuData::GetOrNewHpData(std::string_view hurtState) {
  for (HpData& data : hpDataList)
    if (data.hurtState == hurtState) return data;
  HpData& data = hpDataList.emplace_back();
  data.hurtState = hurtState;
  return data;
}

// --- one step

SkillEffectPerformStep::SkillEffectPerformStep(std::shared_ptr<PVP::SkillEffectPerform> step)
    : step_(std::move(step)) {
  if (step_->SkillEffectData) totalTime_ = step_->SkillEffectData->showInterval;
  for (const PVP::AttribEventInfo& info : step_->mAttribEventList) AddAttribInfo(info);
}

// The first event that names a hero sets installerCell for the whole step; later ones join that
// entry, whoever installed them.
DefenderAttribuData& SkillEffectPerformStep::GetOrNewRoleData(const PVP::AttribEventInfo& info) {
  for (DefenderAttribuData& data : RoleDataList)
    if (data.Defeneder == info.defender) return data;
  DefenderAttribuData& data = RoleDataList.emplace_back();
  data.Defeneder = info.defender;
  data.installerCell = info.installerCellID;
  return data;
}

void SkillEffectPerformStep::AddAttribInfo(const PVP::AttribEventInfo& info) {
  if (info.attribEvent == FrameEvent::MP) {
    const auto& teams = Battle().teamList;
    // A negative index turns into a huge number here, so the one comparison below catches both
    // ends of the range.
    const auto index = static_cast<size_t>(info.DefendTeamIndex);
    if (index >= teams.size()) {
      engine::LogWarning("Mana of no side: {}", info.SkillUid);
      return;
    }
    auto found = std::find_if(TeamDataList.begin(), TeamDataList.end(),
                              [&](const TeamAttribuData& data) { return data.team == teams[index]; });
    if (found == TeamDataList.end()) found = TeamDataList.insert(found, {.team = teams[index]});
    found->ManaValue = info.effectValue;
    found->ManaShowValue += info.ShowValue;
    return;
  }
  // Mana belongs to a side and is dealt with above, so only from here on is a hero needed.
  if (!info.defender) return;
  DefenderAttribuData& data = GetOrNewRoleData(info);
  switch (info.attribEvent) {
    case FrameEvent::HP: {
      // Events of one look melt into one number: health 100 hit by -30 and then -20 arrives as
      // effectValue 70 and 50, which leaves HpValue 50 and HpShowValue -50.
      HpData& hp = data.GetOrNewHpData(info.hurtState);
      data.hasHpEvent = hp.hasHpValue = true;
      hp.HpValue = info.effectValue;
      hp.HpShowValue += info.ShowValue;
      break;
    }
    case FrameEvent::Shield: {
      HpData& hp = data.GetOrNewHpData(info.hurtState);
      data.hasShieldEvent = hp.hasShieldValue = true;
      hp.ShieldValue = info.effectValue;
      hp.ShieldShowValue += info.ShowValue;
      break;
    }
    case FrameEvent::Rage:
      data.hasRageEvent = true;
      data.RageValue = info.effectValue;
      data.RageShowValue += info.ShowValue;
      break;
    case FrameEvent::FxEffect:
      data.IsFxCell = true;
      break;
    default:
      break;
  }
}

/// From 1. What strikes as a turn begins belongs to it, though it only counts once that has been shown.
static int CurrentRound() {
  const int turn =
      Battle().halfRoundNum + (Singleton<FightModel>::Ref().mTrigger == "trigger_turn_start" ? 1 : 0);
  // Two turns make a round: turns 0 and 1 give 1, turns 2 and 3 give 2. At halfRoundNum 1 a
  // start-of-turn trigger counts as turn 2 and so as round 2.
  return std::max(turn, 0) / 2 + 1;
}

/// Whatever of a blow cannot be shown, all of it counts.
void SkillEffectPerformStep::DoPlay(const FightSkillPerformPlayer& player) {
  // Only the showing goes through this. Writes to the model stay outside it and come before the
  // messages that announce them, since listeners are handed the role itself and would otherwise
  // read old values.
  const auto show = [](const std::function<void()>& part) { engine::Guard("a part of a blow", part); };
  float delay = 0;
  for (const DefenderAttribuData& data : RoleDataList) {
    const PVP::RolePtr& role = data.Defeneder;
    // Taken before the health changes, so that only a hero who falls in this very step is entered
    // in Falls, not one who lay there already.
    const bool stood = role->CurHp > 0;
    int blow = 0;
    for (const HpData& hp : data.hpDataList) {
      // Sums losses only, as a positive number: -30 health and -20 shield make 50, and a gain of
      // 10 adds nothing.
      blow -= std::min(hp.HpShowValue, 0) + std::min(hp.ShieldShowValue, 0);
      if (hp.hasHpValue) {
        // The change is 0 when the model already holds this health, as with a healing at full
        // health.
        role->ChangeHp = role->CurHp == hp.HpValue ? 0 : hp.HpShowValue;
        role->CurHp = hp.HpValue;
      }
      if (hp.hasShieldValue) {
        role->Shield = hp.ShieldValue;
        role->ChangeShield = hp.ShieldShowValue;
      }
      show([&] {
        MessageCenter::DispatchMessage(RoleEvent::UpdateHpEvent, role, data.IsCrit, hp.hurtState,
                                       hp.hasShieldValue ? FrameEvent::Shield : FrameEvent::HP,
                                       step_->IsSingleEffectPerform);
        if (hp.hurtState.find('F') != std::string::npos) Stage::Performs().Shake();
      });
    }
    if (stood && role->CurHp <= 0)
      Battle().Falls.push_back(
          {.cellid = role->CellId, .round = CurrentRound(), .skill = player.GetSkillId(), .blow = blow});
    if (const Cfg_SkillEffect_JsonData* effect = step_->SkillEffectData) {
      // Each hero reached is shown kBetweenCries after the one before: at 0, 0.1 and 0.2 seconds
      // for three.
      PVP::SkillHit hit{.effect = effect, .defender = role, .delay = delay};
      hit.skin = FightSkillPerformPlayer::GetAttackerSkinID(player.GetAttacker(), player.GetSkillUID(),
                                                            data.installerCell);
      hit.specialState =
          FightSkillPerformPlayer::GetAttackerRoleSpecialStateFlag(player.GetAttacker(), data.installerCell);
      show([&] { Stage::Performs().ShowHit(hit); });
      delay += kBetweenCries;
    }
    if (data.hasRageEvent) {
      role->Anger = data.RageValue;
      role->ChangeAnger = data.RageShowValue;
      show([&] {
        MessageCenter::DispatchMessage(RoleEvent::UpdateAngerEvent, role,
                                       role->Anger < 1 ? PVP::EValue::SUB_RAGE : PVP::EValue::ADD_RAGE);
      });
    }
  }
  for (const TeamAttribuData& data : TeamDataList) {
    data.team->Mananow = data.team->ClientMananow = data.ManaValue;
    show([] { MessageCenter::DispatchMessage(RoleEvent::UpdateMpEvent); });
  }
  for (const PVP::SkillEffectPerform::Event& event : step_->mEventList) show([&] { event->Play(); });
}

bool SkillEffectPerformStep::ShowsHits() const {
  return !RoleDataList.empty() && step_->SkillEffectData && !step_->SkillEffectData->hitFx.empty();
}

bool SkillEffectPerformStep::Update() {
  // DoPlay ran in an earlier call, so a step without effect data, whose totalTime_ is 0, still
  // lasts until the next frame.
  passTime_ += FrameTime();
  return totalTime_ <= passTime_;
}

// --- the whole

FightSkillPerformPlayer::FightSkillPerformPlayer(const FightPerform& perform)
    : skill_(Cfg_SkillDefine_JsonReader::GetConfig(perform.SkillCfgId)),
      skillUid_(perform.SkillUid),
      isSkillPerform_(perform.IsSkillPerform) {
  const PvpSceneModel& battle = Battle();
  attacker_ = battle.GetRole(perform.AttackerUid);
  // When AttackerUid names no hero it is tried as the id of a team, for performances in which a
  // side acts by itself.
  attackers_ = battle.GetTeam(attacker_ ? attacker_->TeamId : perform.AttackerUid);
  if (attackers_) defenders_ = attackers_ == battle.GetMyTeam() ? battle.GetOtherTeam() : battle.GetMyTeam();
  for (const auto& step : perform.GetSteps()) steps_.emplace_back(step);
  OnInitSuperSkillAnimation();
}

void FightSkillPerformPlayer::OnInitSuperSkillAnimation() {
  if (!skill_ || static_cast<SkillType>(skill_->skill_type) != SkillType::SUPER_SKILL || !isSkillPerform_)
    return;
  if (!attacker_) {
    engine::LogWarning(
        "Init Super Skill Animation Error! Attacker == null. skill id == {0}. close the super skill "
        "animation to make perform normally.",
        skill_->skill_id);
    return;
  }
  // Set before the stage is asked, so OnDispose ends the super skill even when its beginning
  // breaks off.
  isSuperSkill_ = true;
  attacker_->ResetSkillReadyVoicePlayNum();
  engine::Guard("the announcement of a super skill", [this] {
    wait_ = Stage::Performs().BeginSuperSkill(attacker_, GetAttackerSkinID(attacker_, skillUid_, ""));
  });
}

bool FightSkillPerformPlayer::Update() {
  if (isSuperSkill_ && curPerformIndex_ < 0) {
    wait_ -= FrameTime();
    if (wait_ >= 0) return false;
  }
  if (curPerformIndex_ < 0) {
    if (isSkillPerform_ && attacker_) engine::Guard("the opening of a skill", [this] { OpenSkill(); });
  } else if (!steps_[static_cast<size_t>(curPerformIndex_)].Update()) {
    return false;
  }
  // The next step starts in the same call in which the last one ended. With no steps at all the
  // performance opens and finishes in one call.
  ++curPerformIndex_;
  if (curPerformIndex_ < static_cast<int>(steps_.size())) {
    steps_[static_cast<size_t>(curPerformIndex_)].DoPlay(*this);
    return false;
  }
  engine::Guard("the end of a super skill", [this] { OnDispose(); });
  engine::Guard("the end of a skill", [this] { OnFinishPlay(); });
  return true;
}

// The targets are the heroes of the first step with a visible hit; without one the list stays
// empty. This runs before the first DoPlay, so the model still has everyone as they stood before
// the blow.
void FightSkillPerformPlayer::OpenSkill() {
  if (!skill_) return;
  std::vector<PVP::RolePtr> targets;
  const auto first = std::ranges::find_if(steps_, &SkillEffectPerformStep::ShowsHits);
  if (first != steps_.end())
    for (const DefenderAttribuData& data : first->GetRoles()) targets.push_back(data.Defeneder);
  Stage::Performs().OpenSkill({.skill = skill_,
                               .attacker = attacker_,
                               .skin = GetAttackerSkinID(attacker_, skillUid_, ""),
                               .attackers = attackers_,
                               .defenders = defenders_,
                               .targets = std::move(targets)});
}

void FightSkillPerformPlayer::OnDispose() {
  if (isSuperSkill_) Stage::Performs().EndSuperSkill();
  // Cleared so that a second call, from Update or from outside, does not end the super skill
  // twice.
  isSuperSkill_ = false;
}

void FightSkillPerformPlayer::OnFinishPlay() {
  for (const SkillEffectPerformStep& step : steps_)
    for (const DefenderAttribuData& data : step.GetRoles())
      if (data.Defeneder->CurHp == 0 || data.Defeneder->IsAlive()) data.Defeneder->CheckRoleStatus();
  Singleton<PvpHistoryCardController>::Ref().ExecuteHistoryCard();
  Cards().ReducePlayEnemyFlopCardCount();
  if (!Singleton<FightModel>::Ref().HasFrameMsg()) Singleton<PvpNCardController>::Ref().DoEnableSkillAction();
}

int FightSkillPerformPlayer::GetSkillId() const {
  return skill_ && isSkillPerform_ ? skill_->skill_id : 0;
}

int FightSkillPerformPlayer::GetAttackerSkinID(const PVP::RolePtr& attacker, std::string_view skillUID,
                                               std::string_view installerCell) {
  // The installer's look wins outright, even when there is no attacker. Otherwise the skin of the
  // card that was played goes before the hero's own, and 0 means that there is nobody to ask.
  if (!installerCell.empty()) return PvpBuffController::GetBuffInstallerSkinID(installerCell);
  if (!attacker) return 0;
  const int cardSkin = Singleton<PvpNCardController>::Ref().GetRemoveCardSkin(skillUID);
  return cardSkin > 0 ? cardSkin : attacker->SkinID;
}

int FightSkillPerformPlayer::GetAttackerRoleSpecialStateFlag(const PVP::RolePtr& attacker,
                                                             std::string_view installerCell) {
  const PVP::RolePtr role = installerCell.empty() ? attacker : Battle().GetRole(installerCell);
  // -1 when no role is found; a missing installer does not fall back on the attacker.
  return role ? role->SpecialStateFlag : -1;
}

}  // namespace Game
