/*
 * Plays battles by the game's own tables and checks the rules from three sides: random battles
 * against bounds and an observer who hears only events, single cards and states through Scene, and
 * the computer player against others. Begin makes a Battle, Refusal tells why a wish isn't
 * allowed, and Apply returns the battle that follows and reports events to a listener. Scene wraps
 * these three and lets a test write into the battle between plays. Heroes 0 to 3 belong to side 0
 * and 4 to 7 to side 1. Random numbers start from fixed seeds, so a failure comes back on the next
 * run.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <map>
#include <set>

#include "config/cfg_mgr.h"
#include "config/desc_expression.h"
#include "config/hero_tables.h"
#include "config/skill_tables.h"
#include "engine/assets/bundle_file.h"
#include "sandbox/battle/acts.h"
#include "sandbox/battle/balance.h"
#include "sandbox/battle/rules.h"
#include "sandbox/battle/think.h"
#include "sandbox/tables.h"
#include "tests/ui/stage.h"

namespace sandbox::battle {
namespace {

using Kind = Intention::Kind;
using What = Event::What;

const Rules& TheRules() {
  // Read on the first call and shared by the tests from then on, so nothing may depend on changing
  // it.
  static const Rules rules{Tables(GameStage::Data())};
  return rules;
}

/// What somebody knows who was there from the start and has only been told what happened since.
class Witness {
 public:
  // Starts with the full truth; from here on only Hear may change it, so an event that is missing
  // or wrong shows up as a difference in Compare.
  explicit Witness(const Battle& battle) : seen_(Known(battle)) {}

  void Hear(const Events& events) {
    for (const Event& event : events) Hear(event);
  }
  void Compare(const Battle& battle) const {
    const Knowledge truth = Known(battle);
    EXPECT_EQ(seen_.numbers, truth.numbers);
    EXPECT_EQ(seen_.states, truth.states);
    EXPECT_EQ(seen_.hands, truth.hands);
    EXPECT_EQ(seen_.libraries, truth.libraries);
    EXPECT_EQ(seen_.turns, truth.turns);
    // Between two steps no use and no hit may be left open, so every beginning needs its end
    // within the same step.
    EXPECT_FALSE(is_use_open_ || is_hit_open_);
  }

 private:
  struct Knowledge {
    // The second part of the key keeps the mana of side 0 apart from the numbers of hero 0.
    std::map<std::pair<int, int>, int> numbers;            // hero and what: health, shield, anger; side: mana
    std::map<int, std::tuple<int, int, int, int>> states;  // by uid: hero, kind, stacks, amount
    std::array<std::set<int>, 2> hands, libraries;
    int turns = 0;
  };
  static int Key(What what) { return static_cast<int>(what); }

  // Reads the battle into the same shape that the events build up, so that the two can be compared
  // member by member. Cards count by their uid alone, and the order within a pile is ignored.
  static Knowledge Known(const Battle& battle) {
    Knowledge known{.turns = battle.half_rounds};
    for (int cell = 0; cell < kCells; ++cell) {
      const Hero& hero = battle.heroes[cell];
      known.numbers[{cell, Key(What::Health)}] = hero.health;
      // A hero has no single number for this; it is worked out from his states.
      known.numbers[{cell, Key(What::Shield)}] = ShieldOf(TheRules(), hero);
      known.numbers[{cell, Key(What::Anger)}] = hero.anger;
      for (const State& state : hero.states)
        known.states[state.uid] = {cell, state.kind, state.stacks, state.amount};
    }
    for (int side = 0; side < 2; ++side) {
      known.numbers[{side, Key(What::Mana)}] = battle.sides[side].mana;
      for (const Card& card : battle.sides[side].hand) known.hands[side].insert(card.uid);
      for (const Card& card : battle.sides[side].library) known.libraries[side].insert(card.uid);
    }
    return known;
  }

  void Hear(const Event& event) {
    switch (event.what) {
      case What::TurnBegins:
        ++seen_.turns;
        break;
      // Both events carry the mana that the side has now, not the change, so the value simply
      // replaces the old one. The same holds for health, shield and anger below.
      case What::TurnOpen:
      case What::Mana:
        seen_.numbers[{event.side, Key(What::Mana)}] = event.value;
        break;
      case What::Health:
      case What::Shield:
      case What::Anger:
        seen_.numbers[{event.hero, Key(event.what)}] = event.value;
        break;
      case What::StateOn:
      case What::StateChanged:
        // A new state must be unknown so far and a changed one known already; the comparison
        // covers both cases at once.
        EXPECT_EQ(seen_.states.contains(event.state.uid), event.what == What::StateChanged);
        seen_.states[event.state.uid] = {event.hero, event.state.kind, event.state.stacks,
                                         event.state.amount};
        break;
      case What::StateOff:
        EXPECT_EQ(seen_.states.erase(event.state.uid), 1u);
        break;
      // Cards and fates run side by side by index. Lost takes a card out of the hand, TooMany
      // means that it never got there, and any other fate puts it in.
      case What::Cards:
        for (size_t i = 0; i < event.cards.size(); ++i) {
          std::set<int>& hand = seen_.hands[event.side];
          const int uid = event.cards[i].uid;
          if (event.fates[i] == Fate::Lost)
            EXPECT_EQ(hand.erase(uid), 1u);
          else if (event.fates[i] != Fate::TooMany)
            EXPECT_TRUE(hand.insert(uid).second);
          if (seen_.turns > 0)
            continue;  // an exchange: the library is as large as before, so nobody tells of it
          // Before the first turn the witness works out the library himself: a card given back
          // goes into it and a drawn one leaves it.
          if (event.fates[i] == Fate::Lost)
            seen_.libraries[event.side].insert(uid);
          else
            seen_.libraries[event.side].erase(uid);
        }
        break;
      // Names the whole library as it is now, so what was known before is dropped first.
      case What::Library:
        seen_.libraries[event.side].clear();
        for (const Card& card : event.cards) seen_.libraries[event.side].insert(card.uid);
        break;
      case What::UseBegins:
      case What::UseEnds:
        // A beginning must find the bracket closed and an end must find it open, so uses can't be
        // nested. Hits follow the same rule below.
        EXPECT_EQ(is_use_open_, event.what == What::UseEnds);
        is_use_open_ = event.what == What::UseBegins;
        break;
      case What::HitBegins:
      case What::HitEnds:
        EXPECT_EQ(is_hit_open_, event.what == What::HitEnds);
        is_hit_open_ = event.what == What::HitBegins;
        break;
      // Other events change nothing that Compare looks at.
      default:
        break;
    }
  }

  Knowledge seen_;
  bool is_use_open_ = false, is_hit_open_ = false;
};

// A failed ASSERT leaves only this function, so the caller has to ask for failures itself before
// it goes on.
void CheckBounds(const Battle& battle) {
  for (const Hero& hero : battle.heroes) {
    ASSERT_GE(hero.health, 0);
    ASSERT_LE(hero.health, FullHealth(TheRules(), hero));
    ASSERT_TRUE(hero.anger >= 0 && hero.anger <= kFullAnger);
    // The lists hold a fixed number of entries. Being full is already a failure, although nothing
    // has been lost at that point.
    ASSERT_FALSE(hero.states.IsFull()) << "the next one would be lost";
  }
  for (int side = 0; side < 2; ++side) {
    const Side& own = battle.sides[side];
    ASSERT_TRUE(own.mana >= 0 && own.mana <= 10) << own.mana;
    ASSERT_LE(own.hand.size(), HandLimit(TheRules(), battle, side));
    ASSERT_FALSE(own.hand.IsFull() || own.library.IsFull() || own.used.IsFull() || own.played.IsFull())
        << "the next card would be lost";
    std::set<int> uids;
    for (const Card& card : own.hand) uids.insert(card.uid);
    for (const Card& card : own.library) uids.insert(card.uid);
    for (const Card& card : own.used) uids.insert(card.uid);
    for (const Card& card : own.played) uids.insert(card.uid);
    // The set holds each uid once. If it is smaller than the four piles together, a card lies in
    // two places or twice in one.
    ASSERT_EQ(static_cast<int>(uids.size()),
              own.hand.size() + own.library.size() + own.used.size() + own.played.size());
    ASSERT_GE(uids.size(), 20u);  // only items are used up
  }
}

/// Anything, whether it is allowed or not.
Intention Nonsense(std::mt19937& random, const Battle& battle) {
  const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  // The ranges reach past both ends of what is valid: sides from -1 to 2, targets from -2 to 9,
  // and cards from 0 to one more than the last uid given out.
  Intention wish{.kind = static_cast<Kind>(any(4)), .side = static_cast<int8_t>(any(4) - 1)};
  wish.target = static_cast<int8_t>(any(12) - 2);
  wish.card = static_cast<uint16_t>(any(battle.last_uid + 2));
  if (any(2)) wish.cards.push_back(wish.card);
  return wish;
}

// Plays 10000 random battles to their end, with either side beginning in turn. Every twentieth is
// also followed by a Witness and checked for its bounds after each step.
TEST(BattleRules, AnyBattleEndsInGoodOrder) {
  std::mt19937 random(1);
  std::vector<Intention> choices;
  for (int round = 0; round < 10000; ++round) {
    SCOPED_TRACE(round);
    Battle battle = Begin(TheRules(), {AnyLineup(TheRules(), random, 1), AnyLineup(TheRules(), random, 1)},
                          random(), round % 2);
    const bool is_watched = round % 20 == 0;
    Witness witness(battle);
    // Without a listener Apply has nobody to tell, which is how the unwatched battles run.
    Events told, *listener = is_watched ? &told : nullptr;
    // Both sides have to make their exchange before the first turn, so the events of the opening
    // are in the list when the witness first hears it.
    for (int8_t side = 0; side < 2; ++side)
      battle = Apply(TheRules(), battle, Think(TheRules(), battle, side, 0), listener);
    for (int step = 0; battle.phase != Phase::Over; ++step) {
      // Stops a battle that would otherwise go on for ever.
      ASSERT_LT(step, 1000);
      if (step % 8 == 0) {
        const Intention wish = Nonsense(random, battle);
        const Battle after = Apply(TheRules(), battle, wish, listener);
        // A refused wish must leave the battle exactly as it was. One that happens to be allowed
        // counts as an ordinary move.
        if (Refusal(TheRules(), battle, wish)) ASSERT_EQ(after, battle);
        battle = after;
      } else {
        Choices(TheRules(), battle, choices);
        // While a battle isn't over there must be something to do, if only to end the turn.
        ASSERT_FALSE(choices.empty());
        battle = Apply(TheRules(), battle, choices[random() % choices.size()], listener);
      }
      if (!is_watched) continue;
      witness.Hear(told);
      told.clear();
      witness.Compare(battle);
      CheckBounds(battle);
      // Ends the test at the first failure, since the checks above return only from their own
      // functions and each later step would fail again.
      if (testing::Test::HasFailure()) return;
    }
    // There is always a winner; no battle may end in a draw.
    EXPECT_THAT(battle.winner, testing::AnyOf(0, 1));
  }
}

// ---- Single cards ----

Lineup Four(int hero, int level, int equipment = 0, int talent = 0) {
  // Puts the hero in the first place and fills the rest with the second to fourth after him, going
  // round after twenty. With 1002 these are 1004, 1005 and 1006; with 1020 they are 1002, 1003 and
  // 1004. So nobody stands there twice.
  Lineup lineup;
  lineup.members[0] = {.hero = hero, .level = level, .equipment = equipment, .talent = talent};
  for (int place = 1; place < kPlaces; ++place) lineup.members[place] = {.hero = 1001 + (hero + place) % 20};
  return lineup;
}

/// A battle in the first turn of side 0, whose hand and purse are full of what a test needs.
class Scene {
 public:
  explicit Scene(const Lineup& mine, const Lineup& theirs = Four(1006, 1), uint64_t seed = 1)
      : battle(Begin(TheRules(), {mine, theirs}, seed, 0)) {
    // An exchange without cards from both sides closes the opening, after which side 0 has its
    // first turn.
    for (int8_t side = 0; side < 2; ++side) Do({.kind = Kind::Exchange, .side = side});
  }

  /// What happened; nothing when the card was refused.
  Events Play(int card, int target = kNobody, int owner = 0) {
    // Plays for whichever side has the turn, so to let an enemy play a test ends the turn first
    // and names the owner's cell, such as 5.
    Side& side = battle.sides[battle.turn];
    side.mana = 10;
    const uint8_t* kind = TheRules().CardOf(card);
    if (!kind) throw std::runtime_error("no such card");
    // Numbers below 10000 are items, which belong to no hero. Hero cards are the hero's number
    // with one more digit, so 10021 belongs to hero 1002.
    const bool is_item = card < 10000;
    Intention wish{.kind = Kind::Play, .side = battle.turn, .target = static_cast<int8_t>(target)};
    // A last digit of 3 marks the super skill. It never lies in the hand but is paid with anger,
    // so anger is filled here and the card is named by its owner.
    if (card % 10 == 3 && !is_item) {
      battle.heroes[owner].anger = kFullAnger;
      wish.card = SuperSkill(owner);
    } else {
      // The hand is replaced by this one card, so tests that count cards must not rely on what was
      // there before. The new uid comes from the battle's own counter and can't meet one in use.
      side.hand.clear();
      wish.card = ++battle.last_uid;
      side.hand.push_back(
          {.uid = wish.card, .kind = *kind, .owner = static_cast<int8_t>(is_item ? kNobody : owner)});
    }
    return Do(wish);
  }
  Events Do(const Intention& wish) {
    Events told;
    // Asked before the wish is applied, as Refusal judges the battle in which it is made. 0 stands
    // for a wish that is allowed.
    refused = Refusal(TheRules(), battle, wish);
    battle = Apply(TheRules(), battle, wish, &told);
    return told;
  }
  void EndTurns(int count) {
    // Each call ends one side's turn, so an odd count hands over to the other side and an even one
    // comes back to the same side.
    for (; count > 0; --count) Do({.kind = Kind::End, .side = battle.turn});
  }
  // The pointer leads into the current battle, which the next Do overwrites, so it has to be read
  // before anything else is played.
  const State* Find(int cell, int state) const {
    for (const State& each : battle.heroes[cell].states)
      if (TheRules().state(each).id == state) return &each;
    return nullptr;
  }
  // Returns what the hero in the cell has lost through the card, which is negative if it healed
  // him. The card is always played as that of hero 0 or 4 places further by nobody: owner 0 is the
  // default.
  int Lost(int cell, int card, int target = kNobody) {
    const int before = battle.heroes[cell].health;
    Play(card, target);
    return before - battle.heroes[cell].health;
  }

  Battle battle;
  int refused = 0;
};

// Rounds up as the rules do, but forgives tiny float errors: 6.00001 stays 6, whereas 6.2 becomes
// 7.
int Up(float amount) {
  return static_cast<int>(std::ceil(amount - 1e-4f));
}
/// The first number on a card; what an attack card takes from somebody on whom nothing lasts.
int NumberOn(int card, int attack, float share = 1) {
  // The factor of the card's first step times the attack, rounded once at the end. A share is
  // multiplied in before rounding, so 1.5 is not the same as adding half of the rounded number.
  return Up(TheRules().card({.kind = *TheRules().CardOf(card)}).steps[0].factor * attack * share);
}
int Strike(int attack, float share = 1) {
  // Tests also use this for the attack cards of other heroes, such as 10010 or 10050, so these
  // have to share the factor of 10020.
  return NumberOn(10020, attack, share);
}
float NumberOf(int state) {
  // A share of 1 and not a number of points: positive values add to what the state affects and
  // negative ones take away.
  return TheRules().state({.kind = *TheRules().StateOf(state)}).effects[0].value;
}

/// The numbers that a card shows its player, in the order of its text.
std::vector<int> Printed(int card, int attack, float damage) {
  // Comes from the client's own tables, which the calling test has to load first.
  const auto* row = Game::Cfg_SkillDefine_JsonReader::GetConfig(card);
  Game::ExpressionParam input{.CfgSkillDefine = row, .CurAtk = attack};
  // Only damage gets the multiplier of the equipment; healing and shields are printed without one.
  input.Damage = [=] { return damage; };
  input.Heal = input.Shield = [] { return 1.0f; };
  std::vector<int> numbers;
  for (const std::string& formula : {row->descPara1, row->descPara2}) {
    int now = 0, unchanged = 0;
    // A text without a formula that can be worked out is skipped, so the result has two numbers,
    // one or none.
    if (Game::SkillDescExpression::RunParameterExpNum(formula, input, now, unchanged)) numbers.push_back(now);
  }
  return numbers;
}

// Holds the client's card texts against the sandbox's rules: for each hero, level and card, the
// amounts that the text prints must be those by which health and shields really change.
TEST(BattleRules, CardsDoWhatTheySay) {
  Game::CfgMgr& tables = Game::Singleton<Game::CfgMgr>::Ref();
  const auto bundle =
      engine::BundleFile::Open(GameStage::Data() / "Assetbundles/Android/assets/hotres/cfg.bundle");
  for (const std::string table : {"SkillDefine", "EquipLvUp", "PlayerLevel"}) {
    std::string path = "assets/hotres/cfg/cfg_" + table + "_json.json";
    // Files in the bundle have lower-case names, so SkillDefine is read as
    // cfg_skilldefine_json.json. The name under which the table is added below keeps its capitals.
    std::ranges::transform(path, path.begin(), [](unsigned char c) { return std::tolower(c); });
    tables.Add("Cfg_" + table + "_Json.json", bundle->Read(path));
  }
  int cards = 0;
  const Tables heroes(GameStage::Data());
  for (const auto& row : heroes.Rows<Game::Cfg_Hero_JsonReader>())
    for (int level = 1; level <= 10; ++level)
      for (int hero = row.hero_id, card = hero * 10; card < hero * 10 + 5; ++card) {
        // Odd levels carry a curtain rod, which makes skill cards a fifth stronger.
        Scene scene(Four(hero, level, level % 2 ? 2006 : 0));
        for (int cell = 0; cell < kCells; ++cell) {
          scene.battle.heroes[cell].bare_health = 9999;  // room for all that a card heals
          // Side 0 starts at 1, so that whatever a card heals arrives in full. Side 1 starts at
          // 9999, so that no blow is cut short because somebody falls.
          scene.battle.heroes[cell].health = cell < 4 ? 1 : 9999;
        }
        const Hero& owner = scene.battle.heroes[0];
        // 0 is the attack card and 3 the super skill, and neither is helped by the rod. The other
        // three are.
        const bool is_skill = card % 10 == 1 || card % 10 == 2 || card % 10 == 4;
        // Worked out before the card is played, as the card may itself change the attack on which
        // its numbers rest.
        const std::vector<int> printed =
            Printed(card, owner.bare_attack + owner.added_attack, level % 2 && is_skill ? 1.2f : 1.0f);
        const Rules::Target target = TheRules().card({.kind = *TheRules().CardOf(card)}).target;
        const Events told = scene.Play(card, target == Rules::Target::Enemy    ? 5
                                             : target == Rules::Target::Friend ? 1
                                                                               : kNobody);
        ASSERT_EQ(scene.refused, 0) << card;
        // Sets are compared, so order doesn't matter and three blows of the same size count as one
        // number. Taking the absolute change puts damage and healing on the same footing.
        std::set<int> done;
        for (const Event& event : told)
          if (event.what == What::Health || event.what == What::Shield) done.insert(std::abs(event.change));
        EXPECT_EQ(done, std::set(printed.begin(), printed.end())) << card << " at level " << level;
        cards += !printed.empty();
      }
  // Guards against a test that passes because no text gave any number.
  EXPECT_GT(cards, 800);
  // The tables are shared by the whole program, so they are taken out again for the tests that
  // follow.
  tables.Clear();
}

TEST(BattleRules, StatesDoWhatTheySay) {
  // Every case gets a fresh scene with this hero in cell 0, so none sees what another has left
  // behind.
  const auto runa = [] { return Four(1002, 1); };  // attack 8
  const struct {
    const char* name;
    std::function<void(Scene&)> run;
  } cases[] = {
      {"an ovation raises attack",
       [](Scene& s) {
         s.Play(10074);
         // The raised attack is cut down to a whole number, while the damage that comes from it is
         // rounded up.
         const int attack = static_cast<int>(8 * (1 + NumberOf(501)));
         EXPECT_GT(attack, 8);
         EXPECT_EQ(Attack(TheRules(), s.battle.heroes[0]), attack);
         EXPECT_EQ(s.Lost(5, 10020, 5), Strike(attack));
       }},
      {"the damp take more",
       [](Scene& s) {
         s.Play(10144, 5);
         // The number is rounded twice: first as it is printed on the card, then again after the
         // state has raised it.
         EXPECT_EQ(s.Lost(5, 10020, 5), Up(Strike(8) * (1 + NumberOf(510))));
         EXPECT_GT(NumberOf(510), 0);
       }},
      {"the laminated take less",
       [](Scene& s) {
         s.Play(10164);
         // Gives side 1 the turn, so that hero 5 can strike at the hero who is protected.
         s.EndTurns(1);
         const int before = s.battle.heroes[0].health;
         s.Play(10010, 0, 5);  // attack 5 at most
         const int printed = Strike(Attack(TheRules(), s.battle.heroes[5]));
         EXPECT_EQ(before - s.battle.heroes[0].health, Up(printed * (1 + NumberOf(511))));
         EXPECT_LT(NumberOf(511), 0);
       }},
      {"who ducks takes half of what lamination leaves",
       [](Scene& s) {
         for (int i = 0; i < 2; ++i) s.Play(10164);
         s.EndTurns(1);
         const int printed = Strike(Attack(TheRules(), s.battle.heroes[5]));
         // Two of them add up before they are applied, so the number counts twice within one
         // factor instead of being multiplied in turn.
         const float share = 1 + 2 * NumberOf(511);
         // The first blow takes this share; having been struck, he ducks, and the second takes
         // half of it.
         for (const float left : {share, share / 2}) {
           const int before = s.battle.heroes[0].health;
           s.Play(10010, 0, 5);
           EXPECT_EQ(before - s.battle.heroes[0].health, Up(printed * left));
         }
       }},
      {"the spotlight draws aimed blows",
       [](Scene& s) {
         s.Play(10061);
         s.EndTurns(1);
         s.Play(10010, 1, 5);
         // 5 is the answer to a target that isn't allowed. Hero 1 can't be aimed at as long as
         // hero 0 draws the blows to himself.
         EXPECT_EQ(s.refused, 5);
         s.Play(10010, 0, 5);
         EXPECT_EQ(s.refused, 0);
         s.EndTurns(1);
         EXPECT_FALSE(s.Find(0, 504)) << "one turn is enough";
       }},
      {"a frozen pose plays nothing for one turn",
       [](Scene& s) {
         s.Play(10154, 5);
         s.EndTurns(1);
         s.Play(10010, 0, 5);
         // 6 means that this can't be played now. Attack, skill and super skill are all refused
         // alike, and the target plays no part.
         EXPECT_EQ(s.refused, 6);
         s.Play(10011, kNobody, 5);
         EXPECT_EQ(s.refused, 6);
         s.Play(10013, 0, 5);
         EXPECT_EQ(s.refused, 6);
         // Two more ends lead to the next turn of the same side, in which he is free again.
         s.EndTurns(2);
         s.Play(10010, 0, 5);
         EXPECT_EQ(s.refused, 0);
       }},
      {"a jammed prop still casts, lost lines still strike",
       [](Scene& s) {
         s.Play(10121, 5);
         s.Play(10081, 6);
         s.EndTurns(1);
         s.Play(10010, 0, 5);
         EXPECT_EQ(s.refused, 6);
         // The same hero who can't use his attack card may still play a skill.
         s.Play(10011, kNobody, 5);
         EXPECT_EQ(s.refused, 0);
         s.EndTurns(2);
       }},
      {"a tear wounds at two turns, past the shield, and stacks",
       [](Scene& s) {
         s.Play(10021, 5);
         s.Play(10021, 5);
         EXPECT_EQ(s.Find(5, 508)->stacks, 2);
         const int before = s.battle.heroes[5].health;
         // Two stacks take 6 together as side 1's turn begins. The four ends that follow bring two
         // more such beginnings, but only the first still wounds, which makes 12 in all.
         s.EndTurns(1);
         EXPECT_EQ(s.battle.heroes[5].health, before - 6);
         s.EndTurns(4);
         EXPECT_EQ(s.battle.heroes[5].health, before - 12);
         EXPECT_FALSE(s.Find(5, 508));
       }},
      {"cues make cards cheaper, ink dearer",
       [](Scene& s) {
         // Cost only reads the card, so it need not lie in any hand.
         const Card card{.uid = 999, .kind = *TheRules().CardOf(10021), .owner = 0};
         EXPECT_EQ(Cost(TheRules(), s.battle, card), 2);
         s.Play(10191, 0);
         EXPECT_EQ(Cost(TheRules(), s.battle, card), 1);
         s.EndTurns(1);
         s.Play(10202, kNobody, 5);
         // The two effects add up instead of replacing each other: one less and one more bring the
         // price back to 2.
         EXPECT_EQ(Cost(TheRules(), s.battle, card), 2);
       }},
      {"an attack, which shows no price, costs nothing, even in ink",
       [](Scene& s) {
         s.EndTurns(1);
         s.Play(10202, kNobody, 5);
         s.EndTurns(1);
         for (int mana : {0, 3}) {
           // Sets mana and hand directly, since Play would fill the mana up to 10 and hide whether
           // the card can be had for nothing.
           s.battle.sides[0].mana = mana;
           s.battle.sides[0].hand.push_back({.uid = 999, .kind = *TheRules().CardOf(10020), .owner = 0});
           s.Do({.kind = Kind::Play, .target = 5, .card = 999});
           EXPECT_EQ(s.refused, 0);
           EXPECT_EQ(s.battle.sides[0].mana, mana);
         }
       }},
      {"a shield takes blows first",
       [](Scene& s) {
         s.Play(10174);
         const int shield = ShieldOf(TheRules(), s.battle.heroes[0]);
         s.EndTurns(1);
         const int before = s.battle.heroes[0].health;
         s.Play(10010, 0, 5);
         EXPECT_EQ(s.battle.heroes[0].health, before);
         // The blow is smaller than the shield, so some of it must be left while health has not
         // moved at all.
         EXPECT_LT(ShieldOf(TheRules(), s.battle.heroes[0]), shield);
         EXPECT_GT(ShieldOf(TheRules(), s.battle.heroes[0]), 0);
       }},
      {"errata strikes good states only, and no equipment",
       [](Scene& s) {
         s.Play(10074);
         s.Play(10174);
         s.EndTurns(1);
         s.Play(10141, 5, 5);  // bad ones of his own team: none
         s.Play(10134, 0, 5);
         EXPECT_FALSE(s.Find(0, 501));
         EXPECT_TRUE(s.Find(0, 503));
       }},
  };
  for (const auto& [name, run] : cases) {
    SCOPED_TRACE(name);
    Scene scene(runa());
    run(scene);
  }
}

// The moments at which a state can act, seen from the hero who has it: during his side's turns,
// during those of the other side, or just as one of his own begins.
enum class Works { InHisTurns, InTheOthers, AsHisBegin };

/// When a state does something. More attack also helps some talents, whoever's turn it is.
std::vector<Works> WorksOf(const Hero& hero, const State& state) {
  static const std::map<int, Works> kWorks{
      {501, Works::InHisTurns},  {502, Works::InHisTurns}, {504, Works::InTheOthers},
      {505, Works::InHisTurns},  {506, Works::InHisTurns}, {507, Works::InHisTurns},
      {508, Works::AsHisBegin},  {509, Works::AsHisBegin}, {510, Works::InTheOthers},
      {511, Works::InTheOthers}, {512, Works::InHisTurns}, {513, Works::InHisTurns}};
  static const std::map<int, Works> kTalentsWithAttack{{10041, Works::AsHisBegin},
                                                       {10061, Works::InTheOthers},
                                                       {10161, Works::AsHisBegin},
                                                       {10171, Works::InTheOthers},
                                                       {10191, Works::InTheOthers}};
  const int id = TheRules().state(state).id;
  std::vector<Works> works;
  // A state that isn't in the table gives an empty list. More attack, 501 or 502, can give two
  // entries, one of its own and one through the hero's talent.
  if (const auto found = kWorks.find(id); found != kWorks.end()) works.push_back(found->second);
  if (const auto found = kTalentsWithAttack.find(hero.talent);
      found != kTalentsWithAttack.end() && (id == 501 || id == 502))
    works.push_back(found->second);
  return works;
}

/// How many turns will still see a state at this work, if nobody does anything any more.
int TurnsOfWork(Battle battle, int cell, const State& state, Works works) {
  const auto lasts = [&] {
    // Looked up by uid and not by kind, since a hero may get another state of the same kind.
    return std::ranges::any_of(battle.heroes[cell].states,
                               [&](const State& each) { return each.uid == state.uid; });
  };
  int turns = 0;
  const auto note = [&](bool is_beginning) {
    const bool is_his = battle.turn == SideOf(cell);
    // Adds 1 if the moment fits and 0 if not. A beginning counts only for AsHisBegin on his own
    // side; the rest of a turn counts for whichever of the other two fits the side that has it.
    turns += is_beginning ? works == Works::AsHisBegin && is_his
                          : works == (is_his ? Works::InHisTurns : Works::InTheOthers);
  };
  // The turn under way still counts for what remains of it. In the opening no turn has begun yet.
  if (battle.phase != Phase::Opening) note(false);
  while (lasts()) {
    for (Hero& hero : battle.heroes)
      if (hero.Stands()) hero.health = 20000;  // nobody falls of tears or tiredness
    Intention wish{.kind = Kind::End, .side = battle.turn};
    // An open choice blocks the end of the turn, so the first card on offer is taken.
    if (battle.phase == Phase::Choice)
      wish = {.kind = Kind::Choose, .side = battle.turn, .card = battle.offered[0].uid};
    // The one who still has to exchange is side 0 until it is ready, and side 1 after that.
    if (battle.phase == Phase::Opening)
      wish = {.kind = Kind::Exchange, .side = static_cast<int8_t>(battle.sides[0].ready)};
    const int before = battle.half_rounds;
    battle = Apply(TheRules(), battle, wish);
    // A choice or the first of two exchanges starts no new turn, so there is nothing to count.
    if (battle.half_rounds == before) continue;
    // The beginning counts even if the state goes with it, as a last wound does. The rest of the
    // turn counts only if the state is still there.
    note(true);
    if (lasts()) note(false);
  }
  return turns;
}

// Compares TurnsLeft, at every moment of 100 random battles, with the number found by playing on
// until the state has gone.
TEST(BattleRules, TheTurnsLeftOfAStateAreThoseInWhichItWillDoSomething) {
  std::mt19937 random(1);
  std::vector<Intention> choices;
  std::map<int, std::set<int>> seen;  // the numbers of each state
  for (int round = 0; round < 100; ++round) {
    Battle battle = Begin(TheRules(), {AnyLineup(TheRules(), random, 1), AnyLineup(TheRules(), random, 1)},
                          random(), round % 2);
    while (battle.phase != Phase::Over) {
      for (int cell = 0; cell < kCells; ++cell)
        for (const State& state : battle.heroes[cell].states) {
          const int id = TheRules().state(state).id;
          int turns = 0;
          for (const Works works : WorksOf(battle.heroes[cell], state))
            turns = std::max(turns, TurnsOfWork(battle, cell, state, works));
          // States that stay for good, and those that the rules call low, show no number, so
          // kForGood is expected for them.
          const bool is_counted = state.turns != kForGood && !TheRules().IsLow(state);
          const int left = TurnsLeft(TheRules(), battle, cell, state);
          ASSERT_EQ(left, is_counted ? turns : kForGood)
              << "state " << id << " of hero " << cell << " with talent " << battle.heroes[cell].talent
              << ", turn " << battle.half_rounds << " of side " << static_cast<int>(battle.turn)
              << ", battle " << round;
          seen[id].insert(left);
        }
      if (battle.phase == Phase::Opening) {
        // Chooses the exchange for the side that isn't ready yet; Choices is used only for what
        // comes after the opening.
        battle = Apply(TheRules(), battle, Think(TheRules(), battle, battle.sides[0].ready, 0));
        continue;
      }
      Choices(TheRules(), battle, choices);
      battle = Apply(TheRules(), battle, choices[random() % choices.size()]);
    }
  }
  // The numbers that must have been seen for each state, no more and no fewer. This also shows
  // that the random battles reached every case: 501, for one, was met with 0, 1 and 2 turns left.
  const std::map<int, std::set<int>> numbers{
      {501, {0, 1, 2}},  {502, {1, 2, 3}}, {503, {kForGood}},   {504, {1}},        {505, {1}},
      {506, {1}},        {507, {1}},       {508, {0, 1, 2, 3}}, {509, {1, 2}},     {510, {0, 1, 2, 3}},
      {511, {1, 2}},     {512, {0, 1, 2}}, {513, {1, 2, 3}},    {514, {kForGood}}, {515, {kForGood}},
      {516, {kForGood}}, {517, {kForGood}}};
  for (const auto& [id, each] : numbers) EXPECT_EQ(seen[id], each) << id;  // 3: by Bleeding Ink
}

TEST(BattleRules, TalentsDoWhatTheySay) {
  // Hands over only if side 0 has the turn, so a second call strikes again within the same enemy
  // turn.
  const auto blow = [](Scene& s) {  // of an enemy at hero 0
    const int before = s.battle.heroes[0].health;
    if (s.battle.turn == 0) s.EndTurns(1);
    s.Play(10010, 0, 5);
    return before - s.battle.heroes[0].health;
  };
  const struct {
    int talent;
    int expected;
    std::function<int(Scene&)> measure;
  } cases[] = {
      {10011, 6, [](Scene& s) { return ShieldOf(TheRules(), s.battle.heroes[0]); }},
      {10021, 8,
       [](Scene& s) {
         // Leaves room for healing and puts the victim at 1, so that the blow fells him.
         s.battle.heroes[0].health = 10;
         s.battle.heroes[5].health = 1;
         s.Play(10020, 5);
         return s.battle.heroes[0].health - 10;
       }},
      {10031, 4, [](Scene& s) { return s.Lost(5, 10031, 5) - s.Lost(6, 10031, 6); }},  // 20 and 16
      {10041, Up(6 * TheRules().TalentNumber(10041)),
       [](Scene& s) {
         s.battle.heroes[2].health = 1;
         // Two ends lead to the beginning of side 0's next turn, which is when this talent acts.
         s.EndTurns(2);
         return s.battle.heroes[2].health - 1;
       }},
      {10051, Strike(7, 1.4f), [](Scene& s) { return s.Lost(5, 10050, 5); }},
      {10061, Strike(7) - 1, blow},
      {10071, 10 + 8 + static_cast<int>(TheRules().TalentNumber(10071)),
       [&](Scene& s) {
         blow(s);
         return s.battle.heroes[0].anger;
       }},
      {10081, 0, blow},
      {10081, Strike(7),
       [&](Scene& s) {
         blow(s);
         return blow(s);
       }},
      {10091, 10 + static_cast<int>(TheRules().TalentNumber(10091)),
       [](Scene& s) { return s.battle.heroes[3].anger; }},
      {10101, 3, [](Scene& s) { return s.battle.sides[0].mana; }},
      {10111, 3, [](Scene& s) { return s.battle.heroes[3].health - s.battle.heroes[3].bare_health; }},
      {10131, 6, [](Scene& s) { return s.battle.sides[0].hand.size(); }},
      {10131, 11, [](Scene& s) { return HandLimit(TheRules(), s.battle, 0); }},
      {10141, NumberOn(10141, 6, 1.15f),
       [](Scene& s) {
         s.battle.heroes[1].health = 1;
         s.Play(10141, 1);
         return s.battle.heroes[1].health - 1;
       }},
      {10151, Up(8 * TheRules().TalentNumber(10151)),
       [](Scene& s) {
         s.Play(10021, 5);
         // Lets both enemies stand up again, so that the tear is all that tells hero 5 from hero
         // 6.
         s.EndTurns(2);
         return s.Lost(5, 10150, 5) - s.Lost(6, 10150, 6);
       }},
      {10161, 3,
       [](Scene& s) {
         s.battle.heroes[0].health = 1;
         s.EndTurns(2);
         return s.battle.heroes[0].health - 1;
       }},
      {10171, 2,
       [&](Scene& s) {
         const int before = s.battle.heroes[5].health;
         blow(s);
         return before - s.battle.heroes[5].health;
       }},
      {10181, 3,
       [](Scene& s) {
         // The third end leaves side 1 on turn, so the count is taken just before side 0 draws for
         // its third turn.
         s.EndTurns(3);
         const int before = s.battle.sides[0].hand.size();
         s.EndTurns(1);
         return s.battle.sides[0].hand.size() - before;
       }},
      {10191, 12,
       [&](Scene& s) {
         // Starts the friend at 1 as well, so that the 12 points aren't cut off at his full
         // health.
         s.battle.heroes[0].health = s.battle.heroes[1].health = 1;
         blow(s);
         return s.battle.heroes[1].health - 1;
       }},
      {10201, 3,
       [](Scene& s) {
         s.Play(10201, 5);
         return static_cast<int>(s.Find(5, 510)->turns);
       }},
      {10201, 1,
       [](Scene& s) {
         s.Play(3004, 5);  // an item, which isn't hers
         return static_cast<int>(s.Find(5, 505)->turns);
       }},
  };
  // Works by chance, so it can't have a row above. It is marked as tried here and measured over
  // many seeds at the end.
  constexpr int kDoubleRow = 10121;
  std::set<int> tried{kDoubleRow};
  for (const auto& [talent, expected, measure] : cases) {
    // The talent's number without its last digit is the hero: 10011 belongs to 1001.
    Scene scene(Four(talent / 10, 1, 0, talent));
    EXPECT_EQ(measure(scene), expected) << talent;
    tried.insert(talent);
  }
  const Tables tables(GameStage::Data());
  for (const auto& talent : tables.Rows<Game::Cfg_HeroTalent_JsonReader>()) {
    // A talent that brings no card must have a row above, so one that is added to the tables
    // without a test fails here.
    if (talent.derivedSkill.empty()) {
      EXPECT_TRUE(tried.contains(talent.id)) << talent.id << " may do nothing";
      continue;
    }
    const auto* brought = tables.Row<Game::Cfg_SkillDefine_JsonReader>(std::stoi(talent.derivedSkill));
    ASSERT_TRUE(brought) << talent.derivedSkill;
    // A talent that brings a card is not played here. It is enough that its two numbers agree with
    // those of the card, which the card test covers.
    EXPECT_EQ(std::pair(talent.A, talent.B), std::pair(brought->A, brought->B))
        << talent.id << " promises other numbers than its card has";
  }

  int twice = 0;  // by chance
  for (uint64_t seed = 0; seed < 300; ++seed)
    twice += Scene(Four(1012, 1, 0, kDoubleRow), Four(1006, 1), seed).Lost(5, 10120, 5) > Strike(8);
  // One card in three should strike twice, so 100 of 300. Chance alone strays by about 8, so the
  // allowance of 40 is wide.
  EXPECT_NEAR(twice, 100, 40);
}

TEST(BattleRules, EquipmentIsThereWhenTheCurtainOpens) {
  const Battle bare = Begin(TheRules(), {Four(1002, 1), Four(1006, 1)}, 1, 0);
  const auto with = [](int equipment) { return Scene(Four(1002, 1, equipment)); };
  EXPECT_EQ(ShieldOf(TheRules(), with(2001).battle.heroes[0]), 10);
  EXPECT_EQ(with(2002).Lost(5, 10020, 5), Strike(9, 1.5f));
  // Looks at the battle before the exchange, since a Scene has already drawn the cards of the
  // first turn.
  EXPECT_EQ(Begin(TheRules(), {Four(1002, 1, 2003), Four(1006, 1)}, 1, 0).sides[0].hand.size(),
            bare.sides[0].hand.size() + 1);
  for (const auto& [equipment, state] :
       {std::pair(2004, 511), {2005, 501}, {2008, 514}, {2009, 512}, {2011, 509}, {2006, 2006}})
    EXPECT_TRUE(with(equipment).Find(0, state)) << equipment;
  EXPECT_EQ(with(2010).battle.sides[0].mana, 3);
  EXPECT_EQ(with(2012).battle.heroes[0].anger, 40);
  int health = 0;
  // Adds up what all heroes lack, so it doesn't matter whom the 5 points have hit.
  for (const Hero& hero : with(2007).battle.heroes) health += hero.health - FullHealth(TheRules(), hero);
  EXPECT_EQ(health, -5) << "the rubber band";
}

TEST(BattleRules, TheLampsRunLow) {
  Scene scene(Four(1002, 1), Four(1006, 1));
  // Clients count rounds from 0 and announce it one round before the setting.
  const int calm = 2 * (TheRules().tired_round() - 1);
  // One end short of the limit nobody has lost anything yet; the next one begins the first tiring
  // turn of side 0.
  scene.EndTurns(calm - 1);
  const Hero& hero = scene.battle.heroes[0];
  const int full = hero.bare_health;
  EXPECT_EQ(hero.health, full);
  scene.EndTurns(1);
  EXPECT_EQ(hero.health, full - Up(0.05f * full));
  scene.EndTurns(2);
  // A side tires as its own turn begins, first by a twentieth and then by a tenth of full health.
  // Each loss is rounded up by itself, so the two must not be added before rounding.
  EXPECT_EQ(hero.health, full - Up(0.05f * full) - Up(0.1f * full));
}

TEST(BattleRules, WhoeverIsStruckDucks) {
  Scene scene(Four(1002, 1));
  EXPECT_EQ(scene.Lost(5, 10020, 5), Strike(8));
  EXPECT_EQ(scene.Lost(5, 10020, 5), Up(0.5f * Strike(8)));
  // Ducking starts after a card is done, so its second blow still finds the hero upright.
  EXPECT_EQ(scene.Lost(6, 10022, 6), 2 * NumberOn(10022, 8)) << "both blows of one card count in full";
  EXPECT_FALSE(scene.Find(7, 515));
  // Hero 5 is still ducking from the blows before, which makes the full number meaningful.
  EXPECT_EQ(scene.Lost(5, 10023), NumberOn(10023, 8)) << "nobody ducks a super skill";
  scene.EndTurns(1);
  EXPECT_FALSE(scene.Find(5, 515)) << "he rises for his own turn";
  scene.EndTurns(1);
  EXPECT_EQ(scene.Lost(5, 10020, 5), Strike(8));
}

TEST(BattleRules, WhenAHeroFallsHisFriendsLieFlatUntilTheTurnEnds) {
  // One of them has a shield of 10 and soft steps, which spare her the first blow.
  Scene scene(Four(1002, 1), Four(1008, 1, 2001, 10081));
  // Leaves the hero one point, so that any blow fells him whatever the card's number is.
  const auto fell = [&](int cell, int card) {
    scene.battle.heroes[cell].health = 1;
    return scene.Play(card, cell);
  };
  const auto shield = [&] { return ShieldOf(TheRules(), scene.battle.heroes[4]); };
  fell(5, 10020);
  // Whoever lies flat loses a single point for each blow, regardless of the attack.
  EXPECT_EQ(scene.Lost(6, 10020, 6), 1);
  EXPECT_EQ(scene.Lost(6, 10022, 6), 2) << "two blows";
  scene.Play(10144, 6);
  EXPECT_EQ(scene.Lost(6, 10020, 6), 1) << "however damp he is";
  scene.Play(10020, 4);
  // Her talent takes the first blow completely, so the shield stays whole. The next one costs it
  // the single point of somebody lying flat.
  EXPECT_EQ(shield(), 10);
  scene.Play(10020, 4);
  EXPECT_EQ(shield(), 9);
  EXPECT_EQ(scene.Lost(7, 10023), NumberOn(10023, 8)) << "a super skill hits in full";
  scene.EndTurns(2);
  EXPECT_EQ(scene.Lost(7, 10020, 7), Strike(8)) << "up again in the next turn";
}

TEST(BattleRules, OfCardsOnlyABlowOnEverybodyFellsSeveral) {
  Scene scene(Four(1010, 1));
  auto& heroes = scene.battle.heroes;
  heroes[4].health = heroes[5].health = 1;
  // Strikes everybody at once, so the first to fall doesn't protect the second.
  scene.Play(10032);
  EXPECT_FALSE(heroes[4].Stands() || heroes[5].Stands());
  scene.EndTurns(2);
  // The first of three blows fells one of the two from 5. The other then lies flat and loses 1 for
  // each of the two left, so 0 and 3 remain together.
  heroes[6].health = heroes[7].health = 5;
  scene.Play(10102);
  EXPECT_EQ(heroes[6].health + heroes[7].health, 5 - 2) << "two of three blows find somebody lying flat";
}

TEST(BattleRules, FriendsOfTheFallenHitHarder) {
  Scene scene(Four(1002, 1));
  // Lets hero 7 strike in his own turn and gives the turn back, so that each call starts and ends
  // with side 0.
  const auto strike = [&](int target) {
    scene.EndTurns(1);
    const int before = scene.battle.heroes[target].health;
    scene.Play(10100, target, 7);
    scene.EndTurns(1);
    return before - scene.battle.heroes[target].health;
  };
  const int attack = Attack(TheRules(), scene.battle.heroes[7]);
  EXPECT_EQ(strike(0), Strike(attack));
  for (const int fallen : {4, 5}) {
    scene.battle.heroes[fallen].health = 1;
    const Events told = scene.Play(10020, fallen);
    // With two of four fallen, two friends are left, and each of them must be told about his new
    // or stronger state.
    EXPECT_GE(std::ranges::count(told, What::StateOn, &Event::what) +
                  std::ranges::count(told, What::StateChanged, &Event::what),
              2);
    // When 4 falls, target 1 is struck with one stack; when 5 falls, target 2 with two. The
    // changing target keeps earlier blows out of the measure.
    EXPECT_EQ(strike(fallen - 3), Strike(attack, 1 + NumberOf(516) * (fallen - 3)));
  }
  EXPECT_FALSE(scene.Find(0, 516));
}

TEST(BattleRules, NobodyDrawsACardTwiceInATurn) {
  Scene scene(Four(1009, 1, 0, 10092));
  Side& side = scene.battle.sides[0];
  const uint8_t encore = *TheRules().CardOf(10094);  // costs nothing and draws a card
  // With all three piles empty, the only card that could be drawn is the one just played, and that
  // must not come back before the next turn.
  side.library.clear();
  side.used.clear();
  side.hand.clear();
  side.hand.push_back({.uid = 900, .kind = encore, .owner = 0});
  scene.Do({.kind = Kind::Play, .card = 900});
  EXPECT_EQ(scene.refused, 0);
  EXPECT_TRUE(side.hand.empty());
  scene.EndTurns(2);
  EXPECT_EQ(side.hand.size(), 1) << "the next turn brings it back";
}

TEST(BattleRules, ItemsComeInTheFirstTurn) {
  Lineup mine = Four(1002, 1), theirs = Four(1006, 1);
  mine.items = theirs.items = {3001, 3002};
  const auto items = [](const Side& side) {
    // Items are the cards without an owner, which is how they are told from those of the heroes.
    return std::ranges::count(side.hand, int8_t{kNobody}, &Card::owner);
  };
  for (uint64_t seed = 0; seed < 20; ++seed) {
    Battle battle = Begin(TheRules(), {mine, theirs}, seed, 0);
    EXPECT_EQ(battle.sides[0].hand.size(), 3);
    EXPECT_EQ(battle.sides[1].hand.size(), 4);
    for (int8_t side = 0; side < 2; ++side) {
      Intention exchange{.kind = Kind::Exchange, .side = side};
      // Gives the whole hand back, which must not change its size: whoever begins has 3 cards and
      // the other side 4, before and after.
      for (const Card& card : battle.sides[side].hand) exchange.cards.push_back(card.uid);
      battle = Apply(TheRules(), battle, exchange);
    }
    EXPECT_EQ(battle.sides[0].hand.size(), 3 + 2 + 2) << "two cards are drawn, and both items";
    EXPECT_EQ(items(battle.sides[0]), 2);
    // The other side's items wait for its own first turn, which starts with the End below.
    EXPECT_EQ(items(battle.sides[1]), 0);
    battle = Apply(TheRules(), battle, {.kind = Kind::End, .side = 0});
    EXPECT_EQ(battle.sides[1].hand.size(), 4 + 2 + 2);
    EXPECT_EQ(items(battle.sides[1]), 2);
  }
}

TEST(BattleRules, TheFallenReturn) {
  Scene scene(Four(1002, 1));
  scene.Play(3008, 1);
  EXPECT_EQ(scene.refused, 5) << "nobody has fallen";
  scene.EndTurns(1);
  scene.battle.heroes[1].health = 1;
  scene.Play(10010, 1, 5);
  EXPECT_FALSE(scene.battle.heroes[1].Stands());
  // The library must lose the cards of a fallen hero, or his side would go on drawing what nobody
  // can play.
  for (const Card& card : scene.battle.sides[0].library) EXPECT_NE(card.owner, 1) << "his cards are gone";
  scene.EndTurns(1);
  scene.battle.heroes[2].health = 1;
  scene.EndTurns(1);
  scene.Play(10010, 2, 5);
  scene.EndTurns(1);
  EXPECT_EQ(scene.Find(0, 516)->stacks, 2);
  for (const int back : {1, 2}) {
    // After the first return one friend is still missed, so 1 stack is left of 2; after the second
    // there is none and the state is gone.
    scene.Play(3008, back);
    EXPECT_EQ(scene.battle.heroes[back].health, NumberOn(3008, TheRules().PlayerPower(1)));
    const State* fury = scene.Find(0, 516);
    EXPECT_EQ(fury ? fury->stacks : 0, 2 - back) << "who is back is mourned no longer";
    EXPECT_EQ(scene.Find(back, 516) != nullptr, back == 1) << "he mourns who still lies there";
  }
}

TEST(BattleRules, OneCardOfThree) {
  Scene scene(Four(1002, 1));
  const Events told = scene.Play(3003);
  // The offer is the last thing told, since the battle then waits for the player.
  EXPECT_EQ(told.back().what, What::Offer);
  ASSERT_EQ(told.back().cards.size(), 3u);
  scene.Do({.kind = Kind::End});
  EXPECT_EQ(scene.refused, 6) << "first the choice";
  scene.Do({.kind = Kind::Choose, .card = 9999});
  // 3 is the answer to a card that isn't among those on offer; the offer stays open after it.
  EXPECT_EQ(scene.refused, 3);
  const Card wanted = told.back().cards[1];
  scene.Do({.kind = Kind::Choose, .card = wanted.uid});
  ASSERT_EQ(scene.battle.sides[0].hand.size(), 1);
  // The whole card is compared, so what arrives in the hand has the uid, kind and owner that were
  // shown.
  EXPECT_EQ(scene.battle.sides[0].hand[0], wanted);
  EXPECT_EQ(scene.battle.phase, Phase::Turn);
}

TEST(BattleRules, TheStandingTellsAllThatPlayersSee) {
  struct Case {
    const char* name;
    // A plain function pointer is enough, as none of the changes captures anything.
    void (*change)(Battle&);
    bool is_seen = true;
  };
  Battle battle = Scene(Four(1002, 1)).battle;
  // Gives hero 5 a state, so that the cases below have its kind, stacks, turns and amount to
  // change.
  battle.heroes[5].states.push_back({.kind = 1, .turns = 2, .amount = 3});
  const uint64_t standing = Standing(TheRules(), battle);
  for (const Case& each :
       {Case{"health", [](Battle& now) { --now.heroes[5].health; }},
        Case{"full health", [](Battle& now) { ++now.heroes[5].bare_health; }},
        Case{"attack", [](Battle& now) { ++now.heroes[5].bare_attack; }},
        Case{"anger", [](Battle& now) { ++now.heroes[5].anger; }},
        Case{"another effect", [](Battle& now) { now.heroes[5].states[0].kind = 2; }},
        Case{"more of it", [](Battle& now) { ++now.heroes[5].states[0].stacks; }},
        Case{"its turns", [](Battle& now) { --now.heroes[5].states[0].turns; }},
        Case{"a shield", [](Battle& now) { --now.heroes[5].states[0].amount; }},
        Case{"mana", [](Battle& now) { --now.sides[1].mana; }},
        Case{"another card", [](Battle& now) { ++now.sides[1].hand[0].kind; }},
        Case{"a card less", [](Battle& now) { now.sides[0].hand.erase(now.sides[0].hand.begin()); }},
        Case{"the deck", [](Battle& now) { now.sides[0].library.clear(); }},
        Case{"whose turn", [](Battle& now) { now.turn = 1; }},
        Case{"the numbers of cards", [](Battle& now) { ++now.sides[0].hand[0].uid; }, false},
        Case{"what chance will bring", [](Battle& now) { ++now.random; }, false}}) {
    // Each change is made to a fresh copy, so exactly one thing differs from the first standing.
    Battle changed = battle;
    each.change(changed);
    // The last two cases must leave the number alone: players see neither the uids of cards nor
    // the random numbers to come, so two clients that agree on the rest agree here too.
    EXPECT_EQ(Standing(TheRules(), changed) != standing, each.is_seen) << each.name;
  }
}

TEST(BattleRules, NewcomersWinTheActs) {
  const Tables tables(GameStage::Data());
  const Rules rules(tables);
  // The newcomer is played by the same Think as the rival, with this amount of mistakes allowed.
  constexpr int kBattles = 60, kMistakes = 60;
  for (int level = 1; level <= Act::kCount; ++level) {
    SCOPED_TRACE(level);
    std::array<Room::Guest, 2> guests;
    ASSERT_TRUE(CastOf(tables, level, guests));
    int won = 0;
    for (int i = 1; i <= kBattles; ++i) {
      // The number of the battle is its seed, so the 60 battles differ from each other but are the
      // same on every run.
      Battle battle = BeginAct(rules, Act::Of(level), {guests[0].lineup, guests[1].lineup}, i);
      for (const int8_t side : {0, 1})
        battle = Apply(rules, battle, {.kind = Intention::Kind::Exchange, .side = side});
      if (level == 1) {  // as the owl says: "Then tap the ram"
        constexpr int kComet = 10031, kRam = kPlaces;
        const auto comet = std::ranges::find_if(
            battle.sides[0].hand, [&](const Card& card) { return rules.card(card).id == kComet; });
        ASSERT_NE(comet, battle.sides[0].hand.end());
        // Makes the one move that the text asks for and checks that it fells the first enemy; the
        // rest of the battle is then played by Think.
        battle = Apply(rules, battle, {.kind = Intention::Kind::Play, .target = kRam, .card = comet->uid});
        EXPECT_FALSE(battle.heroes[kRam].Stands());
      }
      while (battle.phase != Phase::Over)
        battle = Apply(rules, battle,
                       Think(rules, battle, battle.turn, battle.turn ? guests[1].mistakes : kMistakes));
      won += battle.winner == 0;
    }
    // Kept in whole numbers: 95 percent of 60 battles means at least 57 won.
    EXPECT_GE(100 * won, 95 * kBattles);
  }
}

TEST(BattleRules, TheRivalUsesHisSuperSkillWhileEverybodyLiesFlat) {
  // Goes on until the rules know no hero with the next number, so new heroes are covered as long
  // as the numbers have no gap.
  for (int hero = 1001; TheRules().HeroAt(hero, 1); ++hero) {
    SCOPED_TRACE(hero);
    const uint8_t* super = TheRules().CardOf(hero * 10 + 3);
    ASSERT_TRUE(super);
    const auto& steps = TheRules().card({.kind = *super}).steps;
    // Leaves out super skills that do anything besides damage, as holding those back may be the
    // better choice.
    if (std::ranges::any_of(steps, [](const auto& step) { return step.does != Rules::Step::Does::Damage; }))
      continue;
    Scene scene(Four(hero, 1));
    scene.battle.heroes[4].health = 1;
    scene.Play(10020, 4);
    // With an empty hand and full anger, the super skill is the only card left to play, so any
    // Play must be it. It strikes in full even at those who lie flat, so waiting gains nothing.
    scene.battle.sides[0].hand.clear();
    scene.battle.heroes[0].anger = kFullAnger;
    EXPECT_EQ(Think(TheRules(), scene.battle, 0, /*mistakes=*/0).kind, Kind::Play);
  }
}

TEST(BattleRules, TheRivalPlaysBetterThanChance) {
  std::mt19937 random(2);
  std::vector<Intention> choices;
  int won = 0;
  for (int round = 0; round < 100; ++round) {
    Battle battle = Begin(TheRules(), {AnyLineup(TheRules(), random, 1), AnyLineup(TheRules(), random, 1)},
                          random(), round % 2);
    for (int side = 0; side < 2; ++side)
      battle = Apply(TheRules(), battle, Think(TheRules(), battle, side, 0));
    while (battle.phase != Phase::Over) {
      Choices(TheRules(), battle, choices);
      // Side 0 thinks without mistakes while side 1 takes any allowed move. Who begins changes
      // from battle to battle, so the first turn favours neither.
      battle = Apply(TheRules(), battle,
                     battle.turn == 0 ? Think(TheRules(), battle, 0, 0) : choices[random() % choices.size()]);
    }
    won += battle.winner == 0;
  }
  EXPECT_GT(won, 80);
}

}  // namespace
}  // namespace sandbox::battle
