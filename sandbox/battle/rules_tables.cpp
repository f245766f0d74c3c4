/*
 * Turns the configuration tables into the lookups that Rules offers during a battle, and throws at
 * the first row it cannot make sense of. States are read first, because the steps of cards refer
 * to them, and cards before talents, because a talent may bring one. States and cards are stored
 * in vectors and known by their position there, a single byte; the maps lead from the ids of the
 * tables to these positions. Once the constructor is through, nothing here changes them again.
 */
#include <cstdlib>
#include <stdexcept>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "config/split.h"
#include "sandbox/battle/rules.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using Skill = Game::Cfg_SkillDefine_JsonData;

// Marked as never returning, so callers may go on as if the value they checked were there, and
// TargetOf needs no return after it.
[[noreturn]] void Refuse(const std::string& table, int row, const std::string& why) {
  throw std::runtime_error(table + " " + std::to_string(row) + ": " + why);
}

// Text that does not begin with a number gives 0 instead of an error, so callers who need more
// must check, as ReadAmount does for its factor.
float Number(const std::string& text) {
  return std::strtof(text.c_str(), nullptr);
}

/// "LE5_1=0.5"
Rules::StateKind::Effect ReadEffect(std::string_view text, int state) {
  static const std::unordered_map<std::string, Key> keys = {
      {"LE1", Key::AttackShare}, {"LE2", Key::Attack},     {"LE3", Key::HealthShare},
      {"LE4", Key::Health},      {"LE5", Key::Damage},     {"LE6", Key::DamageTaken},
      {"LE9", Key::Healing},     {"LE13", Key::Cost},      {"LE18", Key::Shield},
      {"LE19", Key::Spotlight},  {"LE20", Key::Wound},     {"LE21", Key::Regrowth},
      {"LE23", Key::NoAttacks},  {"LE24", Key::NoSkills},  {"LE25", Key::NoSuperSkill},
      {"LE31", Key::Shielding},  {"LE33", Key::HandLimit}, {"LE113", Key::Looks}};
  // Without an equals sign the whole text is the name and the value is 0, as for a bare "LE19".
  // "LE5_1=0.5" is cut into the name "LE5_1", the key "LE5", type 1 and value 0.5; without a bar
  // the type is 0.
  const size_t equals = std::min(text.find('='), text.size());
  const std::string name(text.substr(0, equals));
  const size_t bar = name.find('_');
  const auto key = keys.find(name.substr(0, bar));
  if (key == keys.end()) Refuse("Cfg_SkillState_Json", state, "no rule for " + name);
  return {.key = key->second,
          .type = bar == name.npos ? 0 : std::atoi(name.c_str() + bar + 1),
          .value = equals < text.size() ? Number(std::string(text.substr(equals + 1))) : 0,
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
void ReadAmount(const std::string& formula, const Skill& card, Rules::Step& step) {
  using Does = Rules::Step::Does;
  using Power = Rules::Step::Power;
  static const std::unordered_map<std::string_view, std::string Skill::*> numbers = {
      {"A", &Skill::A}, {"B", &Skill::B}, {"C", &Skill::C}, {"D", &Skill::D}};
  const std::vector<std::string_view> parts = Game::Split(formula, '*');
  // A plain number leaves the power at One and may be 0, so steps that need no amount get through.
  // Only formulas must have a factor above 0.
  if (parts.size() <= 1) {
    step.factor = Number(formula);
    return;
  }
  const auto refuse = [&] { Refuse("Cfg_SkillEffect_Json", step.id, "cannot reckon " + formula); };
  // Checked before parts[1] and parts[2] are used, and so that the lookup by letter below cannot
  // fail.
  if (parts.size() != 3 || !numbers.contains(parts[1])) refuse();
  if (parts[0] == "attacker.curAtk")
    step.power = Power::Hero;
  else if (parts[0] == "equipStdAtk")
    step.power = Power::Equipment;
  else if (parts[0] == "playerStdAtk")
    step.power = Power::Player;
  else
    refuse();
  // The last word must agree with what the step does; anything but damage and shields has to say
  // "Heal". So "attacker.curAtk*B*Heal" on a healing step, with "1.5" in the card's column B,
  // gives Power::Hero and a factor of 1.5.
  const char* kind = step.does == Does::Damage ? "Damage" : step.does == Does::Shield ? "Shield" : "Heal";
  if (parts[2] != kind) refuse();
  step.factor = Number(card.*numbers.at(parts[1]));
  if (step.factor <= 0) refuse();
}

// Unknown codes are refused while the tables load, so that no card gets into a battle without a
// rule for whom it may hit.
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

// Heroes and equipment share levels_, under ids made of id * 100 + level: hero 12 at level 5 is
// row 1205. Equipment is read second and would replace a hero's row of the same id, so the two
// ranges must not overlap.
Rules::Rules(const Tables& tables) {
  ReadStates(tables);
  ReadCards(tables);

  for (const auto& row : tables.Rows<Game::Cfg_HeroLvUp_JsonReader>())
    levels_[row.id] = {.health = row.hpMax, .attack = row.attack};
  for (const auto& row : tables.Rows<Game::Cfg_EquipLvUp_JsonReader>())
    levels_[row.id] = {.health = row.hpMaxAdd, .attack = row.atkAdd, .power = row.equipStdAtk};
  for (const auto& row : tables.Rows<Game::Cfg_Hero_JsonReader>()) classes_[row.hero_id] = row.heroType;
  for (const auto& row : tables.Rows<Game::Cfg_PlayerLevel_JsonReader>())
    player_power_[row.playerLv] = row.playerStdAtk;
  for (const auto& row : tables.Rows<Game::Cfg_HeroTalent_JsonReader>()) {
    // A derived skill that is empty or no number becomes 0, which stands for no card and skips the
    // check below.
    const Talent talent{.card = std::atoi(row.derivedSkill.c_str()), .number = Number(row.A)};
    if (talent.card && !CardOf(talent.card)) Refuse("Cfg_HeroTalent_Json", row.id, "brings no such card");
    talents_[row.id] = talent;
  }
  hand_limit_ = tables.Number("cardsNowMaxNum");
  tired_round_ = tables.Number("tiredRound");
  if (levels_.empty() || hand_limit_ < 1 || tired_round_ < 1) throw std::runtime_error("there are no tables");
}

void Rules::ReadStates(const Tables& tables) {
  for (const auto& row : tables.Rows<Game::Cfg_SkillState_JsonReader>()) {
    StateKind kind{.id = row.state_id,
                   .good = row.positive == 1,
                   .removable = row.remove == 1,
                   .ends_in_fall = row.dead_clear == 1,
                   .turns = row.duration,
                   .most_stacks = std::max(1, row.stack_limit)};
    for (const std::string_view effect : Game::Split(row.trigger, ';')) {
      kind.effects.push_back(ReadEffect(effect, kind.id));
      kind.keys |= Rules::StateKind::Bit(kind.effects.back().key);
    }
    // Positions must fit into the uint8_t of State::kind, so 255 kinds are the most, at 0 to 254.
    if (states_.size() == UINT8_MAX) Refuse("Cfg_SkillState_Json", kind.id, "one too many");
    // Taken before the push_back, the size is the position that this kind is about to get. If
    // several states carry a shield, the last one read is used.
    if (kind.Has(Key::Shield)) shield_ = static_cast<uint8_t>(states_.size());
    state_of_[kind.id] = static_cast<uint8_t>(states_.size());
    states_.push_back(std::move(kind));
  }
  // The battle puts these states on by itself, so a table without them is refused at once.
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
  for (const auto& row : tables.Rows<Game::Cfg_SkillDefine_JsonReader>()) {
    CardKind card{.id = row.skill_id, .type = row.skill_type, .mana = row.mp};
    card.target = TargetOf(row.skillTarget, card.id);
    // Steps are numbered without gaps: card 42 has rows 421, 422 and so on, and the first missing
    // number ends the list, so rows behind a gap are not read.
    for (int id = card.id * 10 + 1; const auto* from = tables.Row<Game::Cfg_SkillEffect_JsonReader>(id);
         ++id) {
      Step step{.id = id, .does = static_cast<Step::Does>(from->effect_id)};
      if (step.does < Step::Does::Damage || step.does > Step::Does::Choose)
        Refuse("Cfg_SkillEffect_Json", id, "no such effect");
      step.whom = ReadWhom(from->para2, id);
      // A step aimed at the target needs a card that is played on somebody; the other words for
      // whom work without one.
      if (step.whom == Step::Whom::Target && card.target == Target::None)
        Refuse("Cfg_SkillEffect_Json", id, "its card has no target");
      // Needs the step's id and what it does to be set already, for its messages and for checking
      // the formula's last word.
      ReadAmount(from->para1, row, step);
      if (step.does == Step::Does::State) {
        const uint8_t* state = StateOf(std::atoi(from->para3.c_str()));
        if (!state) Refuse("Cfg_SkillEffect_Json", id, "no such state");
        step.state = *state;
      }
      card.steps.push_back(step);
    }
    // Also catches a card whose first step row is missing, as the loop above then ends at once.
    if (card.steps.empty()) Refuse("Cfg_SkillDefine_Json", card.id, "does nothing");
    if (cards_.size() == UINT8_MAX) Refuse("Cfg_SkillDefine_Json", card.id, "one too many");
    card_of_[card.id] = static_cast<uint8_t>(cards_.size());
    cards_.push_back(std::move(card));
  }
}

// This and the three lookups below answer 0 for an unknown number instead of throwing, so a caller
// cannot tell it from a row that says 0.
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
