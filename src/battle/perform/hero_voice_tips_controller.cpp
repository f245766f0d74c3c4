/*
 * Decides which hero speaks on which occasion, and breaks the silence when the player idles. Lines
 * with a bubble go through PlayHeroVoice or PlayHeroChat, which ask Speaker whether the hero can
 * talk, stop the tips being shown and start a new HeroVoiceAndTips; cries of pain and death go
 * straight to AudioMgr. Update measures idleness from lastUpdataTime_, so Start must have read the
 * two limits, and ResetTime must follow the player's actions.
 */
#include "battle/perform/hero_voice_tips_controller.h"

#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/hero_pos.h"
#include "battle/perform/hero_voice_and_tips.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "foundation/audio_mgr.h"
#include "foundation/battle_end.h"
#include "foundation/singleton.h"
#include "foundation/utility.h"
#include "model/player/tutorial_model.h"

namespace Game {

namespace {

using PVP::RolePtr;
using PVP::TeamType;

double Now() {
  return engine::World::Get().Time.now;
}

bool Runs() {
  return Battle().battleStatus == PVP::BattleStatus::None;
}

/// None when he cannot speak.
RolePtr Speaker(std::string_view cellID) {
  const RolePtr role = Runs() ? Battle().GetRole(cellID) : nullptr;
  return role && role->IsAlive() && role->heroPos && role->heroPos->container ? role : nullptr;
}

const AtBattleEnd kForgetHeroVoiceTipsController("HeroVoiceTipsController",
                                                 [] { Singleton<HeroVoiceTipsController>::Ref().Clear(); });

}  // namespace

void HeroVoiceTipsController::Start() {
  voiceThinking1Time_ = LoadConfigMgr::GetGlobalInt("voiceThinking1Time");
  voiceThinking2Time_ = LoadConfigMgr::GetGlobalInt("voiceThinking2Time");
  ResetTime();
}

void HeroVoiceTipsController::ResetTime() {
  lastUpdataTime_ = updataFrequency_ = Now();
}

void HeroVoiceTipsController::Clear() {
  lastUpdataTime_ = updataFrequency_ = 0;
}

void HeroVoiceTipsController::Update() {
  // The idle clock is not moved here, so time spent in this state counts as idle afterwards unless
  // ResetTime is called.
  if (Singleton<PvpInitCardController>::Ref().CheckInitSelectCard() ||
      Singleton<TutorialModel>::Ref().IsTutorialLevel())
    return;
  if (Now() - updataFrequency_ < 1) return;
  updataFrequency_ = Now();
  const int idle = static_cast<int>(Now() - lastUpdataTime_);
  // Looks are at least a second apart and idle is cut to whole seconds, so a limit cannot match
  // twice in one silence. With a limit of 15, looks at 14.3, 15.3 and 16.3 seconds give 14, 15 and
  // 16, and only the middle one speaks.
  if (idle == voiceThinking1Time_)
    DoThingVoice(HeroVoiceEnum::Voice1);
  else if (idle == voiceThinking2Time_)
    DoThingVoice(HeroVoiceEnum::Voice2);
}

void HeroVoiceTipsController::DoThingVoice(HeroVoiceEnum voiceType) {
  PlayRandomHeroVoice(Battle().CheckTurnMe() ? TeamType::My : TeamType::Other, voiceType);
}

void HeroVoiceTipsController::DoTimingVoice(TeamType ty) {
  PlayRandomHeroVoice(ty, HeroVoiceEnum::Voice3);
}

void HeroVoiceTipsController::PlayRandomHeroVoice(TeamType ty, HeroVoiceEnum voiceType) {
  if (!Runs()) return;
  // There is one draw only: when the hero drawn cannot speak, PlayHeroVoice drops the line and
  // nobody else takes it.
  if (const RolePtr role = Battle().GetRandomRole(ty)) PlayHeroVoice(role->CellId, voiceType);
}

void HeroVoiceTipsController::PlayHeroVoice(std::string_view cellID, HeroVoiceEnum voiceType) {
  const RolePtr role = Speaker(cellID);
  if (!role) return;
  PVP::Stage::Heroes().StopTips(role);
  if (HeroVoiceAndTips* bubble = HeroVoiceAndTips::Create(role)) bubble->Play(role, voiceType, true);
}

void HeroVoiceTipsController::PlayHeroChat(std::string_view cellID, const std::string& msg,
                                           const std::string& voice, PVP::Once action) {
  const RolePtr role = Speaker(cellID);
  // The action is called or handed on along each path, here and below, so that a dialogue waiting
  // for it goes on without a speaker or a bubble.
  if (!role) return action();
  PVP::Stage::Heroes().StopTips(role);
  if (HeroVoiceAndTips* bubble = HeroVoiceAndTips::Create(role))
    bubble->PlayChat(role, msg, voice, std::move(action));
  else
    action();
}

void HeroVoiceTipsController::DoSuperSkillReadyVoice(std::string_view cellID) {
  const RolePtr role = Runs() ? Battle().GetRole(cellID) : nullptr;
  if (!role || !role->CheckCanPlaySkillReadyVoice()) return;
  // Counted before the bubble is checked: a hero who is already talking uses up this turn to speak
  // without a word.
  role->AddSkillReadyVoicePlayNum();
  if (!role->heroVoiceAndTips) PlayHeroVoice(cellID, HeroVoiceEnum::Voice6);
}

void HeroVoiceTipsController::DoSuperSkillReadyVoiceByTurn(bool isTureMe) {
  const PVP::TeamPtr team = Battle().GetTeam(isTureMe ? TeamType::My : TeamType::Other);
  if (!team) return;
  for (const RolePtr& role : team->Roles)
    if (role->IsAlive() && role->IsAngerFull() && role->GetStateTypeCount(PVP::StateType::NoSuperSkill) == 0)
      DoSuperSkillReadyVoice(role->CellId);
}

void HeroVoiceTipsController::DoHeroHurtVoice(std::string_view cellID, float delay) {
  const RolePtr role = Battle().GetRole(cellID);
  if (!role || !role->IsAlive() || !role->Cfg) return;
  const int skin = role->SkinID;
  const std::string cries[] = {role->Cfg->GetHitVoice1(skin), role->Cfg->GetHitVoice2(skin),
                               role->Cfg->GetHitVoice3(skin)};
  // Each of the three is equally likely, and an empty one means silence: a hero with a single cry
  // is heard at about one hit in three.
  const std::string& cry = cries[std::uniform_int_distribution<size_t>(0, 2)(random_)];
  if (!cry.empty()) AudioMgr::PlayEffectPathDelay(cry, delay);
}

void HeroVoiceTipsController::DoHeroDieVoice(std::string_view cellID) {
  const RolePtr role = Battle().GetRole(cellID);
  // The reverse of the test in DoHeroHurtVoice: the hero must already count as dead when this is
  // called, or nothing is heard.
  if (!role || role->IsAlive() || !role->Cfg) return;
  const std::string voice = role->Cfg->GetDieVoice(role->SkinID);
  if (Battle().IsMyTeam(role->TeamId))
    AudioMgr::PlayVocal(voice);
  else
    AudioMgr::PlayVocal2(voice);
}

}  // namespace Game
