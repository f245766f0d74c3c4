/*
 * Builds a performance out of events and plays it. Each event goes into the open step, or into a
 * step of its own, with cells resolved to heroes and sides when it is added. Once FightModel has
 * marked the performance as complete, OnPlaying moves it from stage to stage, and a
 * FightSkillPerformPlayer does the showing in between. Model and screen differ in time: a hero's
 * status changes while the step is built, before the hit is played.
 */
#include "battle/core/fight_perform.h"

#include <charconv>

#include "battle/core/fight_controller.h"
#include "battle/core/fight_skill_perform_player.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace PVP {

namespace {

// Reads the digits at the front: "12_3" gives 12. Empty text, text that starts with a letter and a
// number too large for an int all leave the 0.
int Number(std::string_view text) {
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

}  // namespace

std::optional<FrameEvent> KindOf(const Protocol::AttributeEvent& event) {
  constexpr FrameEvent kKinds[] = {FrameEvent::Null, FrameEvent::HP,     FrameEvent::MP,
                                   FrameEvent::Rage, FrameEvent::Shield, FrameEvent::FxEffect};
  // The cast turns a negative type into a huge number, so one comparison covers both ends. Type 4
  // gives Shield, type 6 gives nothing, and type 0 gives Null, which is a known kind.
  const auto kind = static_cast<size_t>(event.ty());
  return kind < std::size(kKinds) ? std::optional(kKinds[kind]) : std::nullopt;
}

CardEventInfo::CardEventInfo(const Protocol::CardGroupEvent& event)
    : teamType(Game::Battle().SideOf(event.teamid())), Cards(event.cards().begin(), event.cards().end()) {
  attribEvent = FrameEvent::Card;
  SkillUid = event.skuid();
  Skillid = Number(SkillUid);
}

CardEventInfo::~CardEventInfo() = default;

// Takes the same way as cards without a skill, but with the skill's uid, and not before the
// performance reaches this event.
void CardEventInfo::Play() {
  Game::PvpNCardController& player = Game::Singleton<Game::PvpNCardController>::Ref();
  player.AddCard2Cache(Cards, SkillUid, teamType);
  player.PlayCard();
}

void SkillEffectPerform::AddRoleEvent(const Protocol::AttributeEvent& event) {
  const std::optional<FrameEvent> kind = KindOf(event);
  if (!kind) {
    // Type 0 does not get here, so this warns of types above 5, while negative ones are dropped
    // silently.
    if (event.ty() > 0) engine::LogWarning("AddRoleEvent Error, Error Event Type: {0}", event.ty());
    return;
  }
  AttribEventInfo info;
  info.attribEvent = *kind;
  info.SkillEffectData = Game::Cfg_SkillEffect_JsonReader::GetConfig(event.skeffcfgid());
  // The first event with a config id names the step's effect. If that is 7 and a later event
  // brings 9, the step keeps 7, a warning is logged, and the event is still added with the data of
  // 9.
  if (SkillEffectCfgId == 0) {
    SkillEffectCfgId = event.skeffcfgid();
    SkillEffectData = info.SkillEffectData;
  }
  if (SkillEffectCfgId != event.skeffcfgid())
    engine::LogWarning(
        "SkillEffectPerform Waring! EffectCfgId not matched! Perform Cfg == {0}, Event Cfg == {1}",
        SkillEffectCfgId, event.skeffcfgid());
  info.hurtState = event.strshowtype();
  info.installerCellID = event.showinstaller();
  const Game::PvpSceneModel& battle = Game::Battle();
  info.defender = battle.GetRole(event.defcell());
  // Mana belongs to a side, which the event then names.
  if (const TeamPtr team = battle.GetTeam(info.defender ? info.defender->TeamId : event.defcell()))
    info.DefendTeamIndex = team == battle.GetMyTeam() ? battle.MyTeamIndex : battle.OtherTeamIndex;
  info.SkillUid = event.skillid();
  info.Skillid = Number(info.SkillUid);
  info.effectValue = Whole(event.fvalue());
  info.ShowValue = Whole(event.fvalueshow());
  // Known at once: the hand and later events count on it, although the blow has yet to be seen.
  if (info.attribEvent == FrameEvent::HP && info.defender)
    info.defender->SetStatus(info.effectValue == 0 ? RoleStatus::Die : RoleStatus::Alive);
  mAttribEventList.push_back(std::move(info));
}

}  // namespace PVP

namespace Game {

FightPerform::FightPerform(std::string_view skillUid, int skillCfgId)
    : SkillUid(skillUid), SkillCfgId(skillCfgId) {}

// Defined here, where FightSkillPerformPlayer is complete; the unique_ptr could not delete it from
// the header.
FightPerform::~FightPerform() = default;

PVP::SkillEffectPerform& FightPerform::CreateOrGetBuildingSkillEffectPerform(int64_t damageUid) {
  // With package 5 open, 0 or 5 returns that step, and 8 starts a new one. The former step stays
  // in steps_, which shares its ownership.
  if (!open_ || (damageUid != 0 && damageUid != open_->DamageUid)) {
    open_ = std::make_shared<PVP::SkillEffectPerform>();
    open_->DamageUid = damageUid;
    open_->IsSingleEffectPerform = damageUid == 0;
    steps_.push_back(open_);
  }
  return *open_;
}

template <class Add>
void FightPerform::AddToStep(Add add) {
  PVP::SkillEffectPerform& step = CreateOrGetBuildingSkillEffectPerform(0);
  add(step);
  // A step without a package is closed after its one event, so the next event gets another step.
  // Inside a package it stays open until EndDamage.
  if (step.DamageUid == 0) FinishBuildingSkillEffectPerform();
}

void FightPerform::AddRoleEvent(const Protocol::AttributeEvent& event) {
  AddToStep([&](PVP::SkillEffectPerform& step) { step.AddRoleEvent(event); });
}

void FightPerform::AddEvent(PVP::SkillEffectPerform::Event event) {
  AddToStep([&](PVP::SkillEffectPerform& step) { step.mEventList.push_back(std::move(event)); });
}

// Goes through one stage per call, so even an empty performance takes three frames: the player is
// made, it finishes, and the end is reported. A performance that is still being built falls to the
// default and changes nothing.
bool FightPerform::OnPlaying() {
  switch (Step) {
    case PerformStep::BuildCompleted:
      Step = PerformStep::PlayingOrignPerform;
      player_ = std::make_unique<FightSkillPerformPlayer>(*this);
      return false;
    case PerformStep::PlayingOrignPerform:
      // A missing player counts as finished, so the performance cannot get stuck here.
      if (!player_ || player_->Update()) {
        player_.reset();
        Step = PerformStep::PlayEnd;
      }
      return false;
    case PerformStep::PlayEnd:
      // If another performance waits, it joins the playing ones and sets its scene state before
      // this one's PopState, all while FightModel::Play is still in its loop.
      Singleton<FightController>::Ref().TryPlayFight();
      PVP::Stage::Scene().PopState();
      return true;
    default:
      return false;
  }
}

void FightPerform::OnDispose() {
  // A player exists just between the first stage and the end of its showing; before and after that
  // there is nothing to dispose of.
  if (player_) player_->OnDispose();
}

}  // namespace Game
