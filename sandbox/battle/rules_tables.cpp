#include <cstdlib>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "sandbox/battle/rules.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using Row = nlohmann::json;

[[noreturn]] void Refuse(const std::string& table, int row, const std::string& why) {
  throw std::runtime_error(table + " " + std::to_string(row) + ": " + why);
}

std::string Text(const Row& row, const char* field) {
  const auto found = row.find(field);
  if (found == row.end() || found->is_null()) return {};
  return found->is_string() ? found->get<std::string>() : found->dump();
}
float Number(const Row& row, const char* field) {
  return std::strtof(Text(row, field).c_str(), nullptr);
}
int Whole(const Row& row, const char* field) {
  return static_cast<int>(Number(row, field));
}

std::vector<std::string> Split(const std::string& text, char separator) {
  std::vector<std::string> parts;
  for (size_t start = 0; start < text.size();) {
    const size_t end = std::min(text.find(separator, start), text.size());
    parts.push_back(text.substr(start, end - start));
    start = end + 1;
  }
  return parts;
}

/// "LE5_1=0.5"
Rules::StateKind::Effect ReadEffect(const std::string& text, int state) {
  static const std::unordered_map<std::string, Key> keys = {
      {"LE1", Key::AttackShare}, {"LE2", Key::Attack},     {"LE3", Key::HealthShare},
      {"LE4", Key::Health},      {"LE5", Key::Damage},     {"LE6", Key::DamageTaken},
      {"LE9", Key::Healing},     {"LE13", Key::Cost},      {"LE18", Key::Shield},
      {"LE19", Key::Spotlight},  {"LE20", Key::Wound},     {"LE21", Key::Regrowth},
      {"LE23", Key::NoAttacks},  {"LE24", Key::NoSkills},  {"LE25", Key::NoSuperSkill},
      {"LE31", Key::Shielding},  {"LE33", Key::HandLimit}, {"LE113", Key::Looks}};
  const size_t equals = std::min(text.find('='), text.size());
  const std::string name = text.substr(0, equals);
  const size_t bar = name.find('_');
  const auto key = keys.find(name.substr(0, bar));
  if (key == keys.end()) Refuse("Cfg_SkillState_Json", state, "no rule for " + name);
  return {.key = key->second,
          .type = bar == name.npos ? 0 : std::atoi(name.c_str() + bar + 1),
          .value = equals < text.size() ? std::strtof(text.c_str() + equals + 1, nullptr) : 0,
          .name = name};
}

Rules::Step::Whom ReadWhom(const std::string& text, int step) {
  using Whom = Rules::Step::Whom;
  static const std::unordered_map<std::string, Whom> whom = {
      {"target", Whom::Target},   {"self", Whom::Self},     {"team", Whom::Team},
      {"enemies", Whom::Enemies}, {"others", Whom::Others}, {"random", Whom::Random}};
  const auto found = whom.find(text);
  if (found == whom.end()) Refuse("Cfg_SkillEffect_Json", step, "nobody is called " + text);
  return found->second;
}

/// "attacker.curAtk*A*Damage": what it grows with, a number of the card, and the states' share. Or a plain
/// number.
void ReadAmount(const std::string& formula, const Row& card, Rules::Step& step) {
  using Does = Rules::Step::Does;
  using Power = Rules::Step::Power;
  const std::vector<std::string> parts = Split(formula, '*');
  if (parts.size() <= 1) {
    step.factor = std::strtof(formula.c_str(), nullptr);
    return;
  }
  const auto refuse = [&] { Refuse("Cfg_SkillEffect_Json", step.id, "cannot reckon " + formula); };
  if (parts.size() != 3 || parts[1].size() != 1) refuse();
  if (parts[0] == "attacker.curAtk")
    step.power = Power::Hero;
  else if (parts[0] == "equipStdAtk")
    step.power = Power::Equipment;
  else if (parts[0] == "playerStdAtk")
    step.power = Power::Player;
  else
    refuse();
  const char* kind = step.does == Does::Damage ? "Damage" : step.does == Does::Shield ? "Shield" : "Heal";
  if (parts[2] != kind) refuse();
  step.factor = Number(card, parts[1].c_str());
  if (step.factor <= 0) refuse();
}

Rules::Target TargetOf(int kind, int card) {
  switch (kind) {
    case 0:
    case 100:
    case 101:
    case 103:
      return Rules::Target::None;
    case 1:
      return Rules::Target::Enemy;
    case 2:
      return Rules::Target::Friend;
    case 4:
      return Rules::Target::Fallen;
    default:
      Refuse("Cfg_SkillDefine_Json", card, "no rule for target " + std::to_string(kind));
  }
}

}  // namespace

Rules::Rules(const Tables& tables) {
  ReadStates(tables);
  ReadCards(tables);

  for (const Row& row : tables.Rows("Cfg_HeroLvUp_Json"))
    levels_[Whole(row, "id")] = {.health = Whole(row, "hpMax"), .attack = Whole(row, "attack")};
  for (const Row& row : tables.Rows("Cfg_EquipLvUp_Json"))
    levels_[Whole(row, "id")] = {
        .health = Whole(row, "hpMaxAdd"), .attack = Whole(row, "atkAdd"), .power = Whole(row, "equipStdAtk")};
  for (const Row& row : tables.Rows("Cfg_Hero_Json"))
    classes_[Whole(row, "hero_id")] = Whole(row, "heroType");
  for (const Row& row : tables.Rows("Cfg_PlayerLevel_Json"))
    player_power_[Whole(row, "playerLv")] = Whole(row, "playerStdAtk");
  for (const Row& row : tables.Rows("Cfg_HeroTalent_Json")) {
    const Talent talent{.card = Whole(row, "derivedSkill"), .number = Number(row, "A")};
    if (talent.card && !CardOf(talent.card))
      Refuse("Cfg_HeroTalent_Json", Whole(row, "id"), "brings no such card");
    talents_[Whole(row, "id")] = talent;
  }
  hand_limit_ = tables.Number("cardsNowMaxNum");
  tired_round_ = tables.Number("tiredRound");
  if (levels_.empty() || hand_limit_ < 1 || tired_round_ < 1) throw std::runtime_error("there are no tables");
}

void Rules::ReadStates(const Tables& tables) {
  for (const Row& row : tables.Rows("Cfg_SkillState_Json")) {
    StateKind kind{.id = Whole(row, "state_id"),
                   .good = Whole(row, "positive") == 1,
                   .removable = Whole(row, "remove") == 1,
                   .ends_in_fall = Whole(row, "dead_clear") == 1,
                   .turns = Whole(row, "duration"),
                   .most_stacks = std::max(1, Whole(row, "stack_limit"))};
    for (const std::string& effect : Split(Text(row, "trigger"), ';')) {
      kind.effects.push_back(ReadEffect(effect, kind.id));
      kind.keys |= Rules::StateKind::Bit(kind.effects.back().key);
    }
    if (states_.size() == UINT8_MAX) Refuse("Cfg_SkillState_Json", kind.id, "one too many");
    if (kind.Has(Key::Shield)) shield_ = static_cast<uint8_t>(states_.size());
    state_of_[kind.id] = static_cast<uint8_t>(states_.size());
    states_.push_back(std::move(kind));
  }
  const auto own = [&](int id) {
    const uint8_t* state = StateOf(id);
    if (!state) Refuse("Cfg_SkillState_Json", id, "is missing");
    return *state;
  };
  head_down_ = own(515);
  fury_ = own(516);
  flat_ = own(517);
}

void Rules::ReadCards(const Tables& tables) {
  std::unordered_map<int, const Row*> steps;
  for (const Row& row : tables.Rows("Cfg_SkillEffect_Json")) steps[Whole(row, "id")] = &row;

  for (const Row& row : tables.Rows("Cfg_SkillDefine_Json")) {
    CardKind card{.id = Whole(row, "skill_id"), .type = Whole(row, "skill_type"), .mana = Whole(row, "mp")};
    card.target = TargetOf(Whole(row, "skillTarget"), card.id);
    for (int id = card.id * 10 + 1; steps.contains(id); ++id) {
      const Row& from = *steps[id];
      Step step{.id = id, .does = static_cast<Step::Does>(Whole(from, "effect_id"))};
      if (step.does < Step::Does::Damage || step.does > Step::Does::Choose)
        Refuse("Cfg_SkillEffect_Json", id, "no such effect");
      step.whom = ReadWhom(Text(from, "para2"), id);
      if (step.whom == Step::Whom::Target && card.target == Target::None)
        Refuse("Cfg_SkillEffect_Json", id, "its card has no target");
      ReadAmount(Text(from, "para1"), row, step);
      if (step.does == Step::Does::State) {
        const uint8_t* state = StateOf(Whole(from, "para3"));
        if (!state) Refuse("Cfg_SkillEffect_Json", id, "no such state");
        step.state = *state;
      }
      card.steps.push_back(step);
    }
    if (card.steps.empty()) Refuse("Cfg_SkillDefine_Json", card.id, "does nothing");
    if (cards_.size() == UINT8_MAX) Refuse("Cfg_SkillDefine_Json", card.id, "one too many");
    card_of_[card.id] = static_cast<uint8_t>(cards_.size());
    cards_.push_back(std::move(card));
  }
}

int Rules::ClassOf(int hero) const {
  const int* found = Find(classes_, hero);
  return found ? *found : 0;
}
int Rules::PlayerPower(int level) const {
  const int* power = Find(player_power_, level);
  return power ? *power : 0;
}
int Rules::TalentCard(int talent) const {
  const Talent* found = Find(talents_, talent);
  return found ? found->card : 0;
}
float Rules::TalentNumber(int talent) const {
  const Talent* found = Find(talents_, talent);
  return found ? found->number : 0;
}

}  // namespace sandbox::battle
