// Heroes on the stage, at rest and in motion, for `--shot` and `--frames`.

#include <algorithm>

#include "battle/around/sample_battle.h"
#include "battle/core/battle_events.h"
#include "battle/core/battle_state.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/card_shots.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/view/hero_bar.h"
#include "battle/view/hero_panel_buff.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/world.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Null when the scene has no object fightRoot, or it has no PvpFightRoot.
PvpFightRoot* StageRoot() {
  const engine::Object* root = engine::World::Get().Find("fightRoot");
  return root ? root->Get<PvpFightRoot>() : nullptr;
}

// Needs a stage, an index within heroPositions and a place there that is not null.
HeroPos& Place(size_t index) {
  return *StageRoot()->heroPositions[index];
}

/// Eight heroes with what a battle does to them.
void Stand() {
  // The battle comes first, as teamList and Init read it.
  BeginSampleBattle(0);
  for (const PVP::TeamPtr& team : Battle().teamList)
    team->tombstonePath = LoadConfigMgr::GetResourceCode("Battle_Fallen");
  StageRoot()->Init();
  // Puts a state's sign on the bar only; the role's Buffs stay as they are, unlike with Suffer.
  const auto carry = [](size_t place, int id, int stacks, const std::string& value = "") {
    if (Place(place).heroBar) Place(place).heroBar->heroPanelBuff->AddBuff(id, stacks, 2, value);
  };
  carry(0, 504, 1);
  carry(0, 501, 2);
  carry(1, 511, 1);
  carry(3, 509, 3);
  carry(4, 508, 2);
  carry(4, 2003, 1);
  carry(6, 502, 1);
}

std::function<void()> With(std::function<void()> then) {
  // Nothing happens until the sample is asked for. Then the stage is set anew, and one frame
  // passes before the action, so that it meets objects which have been through an update.
  return [then = std::move(then)] {
    Stand();
    engine::World::Get().Step(1 / 60.f);
    then();
  };
}

/// One hero uses a skill on others, the way a performance shows it: the blow lands a quarter of a second
/// later.
void Use(size_t from, int skill, std::vector<size_t> at, int change, const std::string& state = "A") {
  const auto* record = Cfg_SkillDefine_JsonReader::GetConfig(skill);
  const PVP::RolePtr attacker = Place(from).bindRole;
  const PvpSceneModel& battle = Battle();
  // Copies everything, for it runs after Use has returned.
  const auto blow = [=] {
    // The first effect of a skill has its number with a 1 behind: 10010 gives 100101. Without such
    // a row the numbers still change, only ShowHit is left out.
    const auto* effect = Cfg_SkillEffect_JsonReader::GetConfig(skill * 10 + 1);
    for (const size_t place : at) {
      const PVP::RolePtr role = Place(place).bindRole;
      // State "E" takes the change from the shield, others from the health, and neither goes below
      // 0. The change shown stays whole: -13 on 5 left gives 0 and shows -13.
      const bool shield = state == "E";
      (shield ? role->Shield : role->CurHp) = std::max(0, (shield ? role->Shield : role->CurHp) + change);
      (shield ? role->ChangeShield : role->ChangeHp) = change;
      PVP::Stage::Heroes().RefreshHp(role, shield);
      PVP::Stage::Heroes().ShowHurtValue(role, change, state, false);
      if (state.find('F') != std::string::npos) PVP::Stage::Performs().Shake();
      if (effect) PVP::Stage::Performs().ShowHit({.effect = effect, .defender = role});
    }
  };
  std::vector<PVP::RolePtr> targets;
  for (const size_t place : at) targets.push_back(Place(place).bindRole);
  const bool mine = from < PVP::MAX_TEAM_HERO_COUNT;
  // battle stands for what Battle() returned, not for a local copy, so the reference holds when
  // this runs later.
  const auto open = [=, &battle] {
    PVP::Stage::Performs().OpenSkill({.skill = record,
                                      .attacker = attacker,
                                      .attackers = mine ? battle.GetMyTeam() : battle.GetOtherTeam(),
                                      .defenders = mine ? battle.GetOtherTeam() : battle.GetMyTeam(),
                                      .targets = targets});
    StageRoot()->Invoke("blow", 0.25f, 0, blow);
  };
  // A plain skill opens now. A super skill (3) opens after the time that BeginSuperSkill returns,
  // its blow lands 0.25 s after that, and its end comes 1.6 s from now, whatever that time is.
  if (record->skill_type != 3) return open();
  StageRoot()->Invoke("open", PVP::Stage::Performs().BeginSuperSkill(attacker, 0), 0, open);
  StageRoot()->Invoke("over", 1.6f, 0, [] { PVP::Stage::Performs().EndSuperSkill(); });
}

/// A card as a battle shows it, step by step: mine stand in places 0 to 3.
void PlayCard(int card) {
  // The last digit of a card is its number with the hero: 10013 is card 3 of hero 1001.
  const int hero = card / 10;
  if (const auto* record = Cfg_Hero_JsonReader::GetConfig(hero)) {
    Place(0).bindRole->CharacterPath = record->GetModel(0);
    Place(0).ReLoadRole(Place(0).bindRole, false, true);
    Place(0).Actor->Style = record->heroType;
  }
  const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(card);
  // The places that a step reaches, by its para2. "random" follows from the step's id, so a sample
  // looks the same each time: 100131 leaves 3, which is place 7. Other words mean one place: 1 for
  // a skillTarget of 2 or 4, else 4.
  const auto reached = [=](const Cfg_SkillEffect_JsonData& step) -> std::vector<size_t> {
    if (step.para2 == "self") return {0};
    if (step.para2 == "team") return {0, 1, 2, 3};
    if (step.para2 == "enemies") return {4, 5, 6, 7};
    if (step.para2 == "others") return {5, 6, 7};
    if (step.para2 == "random") return {4 + static_cast<size_t>(step.id) % 4};
    return {skill->skillTarget == 2 || skill->skillTarget == 4 ? 1u : 4u};
  };
  const auto hit = [=](const Cfg_SkillEffect_JsonData& step) {
    constexpr int kDamage = 1, kHealing = 2;
    for (const size_t place : reached(step)) {
      const PVP::RolePtr role = Place(place).bindRole;
      const int change = step.effect_id == kDamage ? -14 : step.effect_id == kHealing ? 9 : 0;
      // At least 1 is left, so no one falls in a card's sample, whatever the number of steps.
      role->CurHp = std::max(1, role->CurHp + change);
      role->ChangeHp = change;
      PVP::Stage::Heroes().RefreshHp(role, false);
      if (change) PVP::Stage::Heroes().ShowHurtValue(role, change, change < 0 ? "A" : "B", false);
      PVP::Stage::Performs().ShowHit({.effect = &step, .defender = role});
    }
  };
  const bool is_super = skill->skill_type == 3;
  float at = is_super ? PVP::Stage::Performs().BeginSuperSkill(Place(0).bindRole, 0) : 0;
  const auto* first = Cfg_SkillEffect_JsonReader::GetConfig(card * 10 + 1);
  // Cards of heroes below 1001 go without OpenSkill; for the others the first effect row must
  // exist, as its targets are read.
  if (hero >= 1001)
    StageRoot()->Invoke("open", at, 0, [=] {
      std::vector<PVP::RolePtr> targets;
      for (const size_t place : reached(*first)) targets.push_back(Place(place).bindRole);
      PVP::Stage::Performs().OpenSkill({.skill = skill,
                                        .attacker = Place(0).bindRole,
                                        .attackers = Battle().GetMyTeam(),
                                        .defenders = Battle().GetOtherTeam(),
                                        .targets = std::move(targets)});
    });
  // The showInterval of effect 1 is the wait before the first step.
  at += Cfg_SkillEffect_JsonReader::GetConfig(1)->showInterval;
  // Steps are numbered from 1 without gaps: 100131, 100132 and so on, and the first missing row
  // ends the loop.
  for (int number = 1; const auto* step = Cfg_SkillEffect_JsonReader::GetConfig(card * 10 + number);
       ++number) {
    StageRoot()->Invoke("step" + std::to_string(number), at, 0, [=] { hit(*step); });
    at += step->showInterval;
  }
  if (is_super) StageRoot()->Invoke("over", at, 0, [] { PVP::Stage::Performs().EndSuperSkill(); });
}

void Fell(size_t index, bool falls) {
  Place(index).bindRole->CurHp = falls ? 0 : 18;
  Place(index).bindRole->SetStatus(falls ? PVP::RoleStatus::Die : PVP::RoleStatus::Alive);
  Place(index).bindRole->CheckRoleStatus();
}

/// A state begins, with what it does to him on the stage.
void Suffer(size_t place, int id, int stacks) {
  auto state = std::make_shared<PVP::State>();
  // The effect is made from the state alone, so owner, number and stacks are filled in before.
  // Here the state joins the role's Buffs as well, and ShowBuff adds its sign.
  state->Owner = Place(place).bindRole->CellId;
  state->StateCfgId = id;
  state->NowStack = stacks;
  Place(place).bindRole->Buffs.push_back(state);
  PvpBuffController::CreateStateEffect4Role(state);
  PVP::Stage::Heroes().ShowBuff(Place(place).bindRole, id, stacks, 1, "");
}

// Only functions are stored here. Heroes() runs while static objects are set up, before there is a
// stage, so tables and places may be touched only inside them.
std::map<std::string, std::function<void()>> Heroes() {
  std::map<std::string, std::function<void()>> samples = {
      {"battle.heroes", With([] {
         Place(0).ReadyFx1->SetActive(true);
         for (const size_t place : {1, 2, 4}) Place(place).SetHeroTargetEffect(true);
       })},
      {"battle.heavy", With([] { Use(0, 10010, {4}, -27, "AF"); })},
      {"battle.blows", With([] {
         // A plain skill's blow lands after 0.25 s, so with 0.3 s between the uses each one has
         // landed before the next begins: at 0.25, 0.55 and 0.85 s.
         for (int blow = 0; blow < 3; ++blow)
           StageRoot()->Invoke("again" + std::to_string(blow), 0.3f * static_cast<float>(blow), 0,
                               [] { Use(0, 10020, {4}, -13); });
       })},
      {"battle.super", With([] { Use(0, 10013, {4}, -24, "AF"); })},
      {"battle.super.theirs", With([] { Use(4, 10023, {0, 1, 2, 3}, -12); })},
      {"battle.heal", With([] { Use(2, 10041, {0}, 12, "B"); })},
      {"battle.shield", With([] {
         Place(0).bindRole->CurHp = 20;  // the number lies on the shield's end
         Use(0, 10014, {0}, 19, "E");
       })},
      {"battle.shield.breaks", With([] {
         Place(0).bindRole->Shield = 6;
         Use(4, 10010, {0}, -6, "E");
       })},
      {"battle.states", With([] {
         constexpr int kStates[] = {504, 505, 501, 502, 508, 510, 509, 508};
         for (size_t place = 0; place < 8; ++place) Suffer(place, kStates[place], 1);
       })},
      {"battle.states.many", With([] {
         for (size_t place = 0; place < 8; ++place)
           for (const int state : {2003, 501, 502, 504, 505, 508, 509}) Suffer(place, state, 2);
       })},
      {"battle.fury", With([] {
         // One of mine and two of the rival's fall; the stacks of 516 below are 1 and 2 in the
         // same way, and the states go only to those who stand.
         for (const size_t place : {2, 5, 7}) Fell(place, true);
         for (const size_t place : {0, 4}) Suffer(place, 515, 1);
         Suffer(6, 517, 1);
         for (const size_t place : {0, 1, 3}) Suffer(place, 516, 1);
         for (const size_t place : {4, 6}) Suffer(place, 516, 2);
       })},
      {"battle.angry", With([] {
         for (const size_t place : {0, 3, 4}) {
           Place(place).bindRole->Anger = 100;
           PVP::Stage::Heroes().RefreshAnger(Place(place).bindRole);
           MessageCenter::DispatchMessage(PVP::RoleEvent::UpdateAngerEvent, Place(place).bindRole,
                                          PVP::EValue::ADD_RAGE);
         }
       })},
      {"battle.last", With([] {
         for (const size_t place : {5, 6, 7}) {
           Fell(place, true);
           Place(place).RefreshRoleStatus(PVP::RoleStatus::Die, true);
         }
         Use(0, 10010, {4}, -Place(4).bindRole->CurHp, "AF");
       })},
      {"battle.bow", With([] {
         for (const size_t place : {4, 5, 6, 7}) Fell(place, true);
         StageRoot()->TakeABow(true);
       })},
      {"battle.fall", With([] {
         Use(4, 10020, {0}, -Place(0).bindRole->CurHp);
         // Use brings the health to 0 but leaves the status alone; Fell sets that after the blow.
         StageRoot()->Invoke("falls", 0.5f, 0, [] { Fell(0, true); });
       })},
      {"battle.rise", With([] {
         // He must be dead in the picture and in the model before Fell raises him with 18 health.
         Place(0).RefreshRoleStatus(PVP::RoleStatus::Die, true);
         Place(0).bindRole->SetStatus(PVP::RoleStatus::Die);
         Fell(0, false);
       })},
      {"battle.words", With([] {
         for (const size_t place : {0, 1, 4, 7}) {
           const PVP::RolePtr& role = Place(place).bindRole;
           Singleton<HeroVoiceTipsController>::Ref().PlayHeroChat(
               role->CellId, role->Cfg->GetThinkingWords(role->SkinID), "", nullptr);
         }
         PVP::Stage::Heroes().ShowWords(Place(3).bindRole, "Stage Fright");
       })},
      {"battle.sides", With([] {
         for (const PVP::CardType side : {PVP::CardType::MyAll, PVP::CardType::OtherAll})
           PVP::Stage::Heroes().SuperSkillTargetEffect(side, true);
         PVP::Stage::Heroes().Lift(Place(5).bindRole, true);
       })},
  };
  // The five classes, as attackers: battle.attack.1 and battle.skill.1 are the defender's.
  constexpr int kHeroShots[] = {1001, 1002, 1003, 1004, 1005};
  for (int i = 0; i < 5; ++i) {
    const std::string number = "." + std::to_string(i + 1);
    const auto as = [hero = kHeroShots[i]](int card) {
      // hero and card are copied, as the sample runs long after this loop: for 1003 and 1, place 0
      // uses skill 10031.
      return With([=] {
        const auto* record = Cfg_Hero_JsonReader::GetConfig(hero);
        Place(0).bindRole->CharacterPath = record->GetModel(0);
        Place(0).ReLoadRole(Place(0).bindRole, false, true);
        Place(0).Actor->Style = record->heroType;
        Use(0, hero * 10 + card, {4}, -8);
      });
    };
    samples["battle.attack" + number] = as(0);
    samples["battle.skill" + number] = as(1);
  }
  return samples;
}
const ShotOf kHeroShots(Heroes());

}  // namespace

void EnterCardShots() {
  constexpr int kEquipment = 8;
  // Reads the skill table, so it has to be called when that is loaded. Each ShotOf is a temporary;
  // the function it gets holds a copy of the id.
  for (const auto& [id, card] : Cfg_SkillDefine_JsonReader::DataInFile())
    if (card.skill_type != kEquipment)
      ShotOf("battle.card." + std::to_string(id), With([id] { PlayCard(id); }));
}

}  // namespace Game
