#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace sandbox {
class Tables;
}

/// The rules of a battle. They know neither clock, connection nor protocol: a battle is its lineups, its seed
/// and the intentions of both sides, and the same ones always give the same battle.
///
///     const Rules rules(tables);
///     Battle battle = Begin(rules, {mine, theirs}, seed, /*first=*/0);
///     Events told;
///     if (const int refused = Refusal(rules, battle, wish)) ...      // the battle stays as it is
///     battle = Apply(rules, battle, wish, &told);                    // told: what the players get to see
namespace sandbox::battle {

inline constexpr int kPlaces = 4;   // heroes of a side
inline constexpr int kCells = 8;    // heroes of a battle: side * 4 + place
inline constexpr int kNobody = -1;  // in place of a cell or side
inline constexpr int kFullAnger = 100;
inline constexpr int kForGood = 99;  // turns of a state that does not end

constexpr int SideOf(int cell) {
  return cell / kPlaces;
}

/// A few things in a fixed place, so that a whole battle is copied in one go. What does not fit is left out.
template <class T, int kMost>
class Few {
 public:
  const T* begin() const { return items_.data(); }
  const T* end() const { return items_.data() + count_; }
  T* begin() { return items_.data(); }
  T* end() { return items_.data() + count_; }
  int size() const { return count_; }
  bool empty() const { return count_ == 0; }
  bool IsFull() const { return count_ == kMost; }
  T& operator[](int i) { return items_[i]; }
  const T& operator[](int i) const { return items_[i]; }
  void push_back(const T& item) {
    if (count_ < kMost) items_[count_++] = item;
  }
  void erase(const T* item) {
    std::copy(item + 1, static_cast<const T*>(end()), begin() + (item - begin()));
    --count_;
  }
  void clear() { count_ = 0; }
  friend bool operator==(const Few& a, const Few& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end());
  }

 private:
  std::array<T, kMost> items_{};
  uint8_t count_ = 0;
};

// ---- What is brought ----

struct Member {
  int hero = 0;  // 0: the place is empty
  int level = 1;
  int equipment = 0, equipment_level = 1;
  int talent = 0;
};
struct Lineup {
  std::array<Member, kPlaces> members;
  std::array<int, 2> items{};  // 0: none
  int player_level = 1;
};

// ---- What a battle is ----

struct Card {
  uint16_t uid = 0;        // new at every reshuffle. 1 to 8 are the super skills, see SuperSkill
  uint8_t kind = 0;        // Rules::card
  int8_t owner = kNobody;  // a cell; items have none
  bool operator==(const Card&) const = default;
};

/// What lasts on a hero. There is one of each kind: another one adds to it.
struct State {
  uint16_t uid = 0;
  uint8_t kind = 0;       // Rules::state
  int8_t from = kNobody;  // the cell that has put it on
  uint8_t stacks = 1;
  uint8_t turns = 0;
  int16_t amount = 0;  // a shield's points
  bool operator==(const State&) const = default;
};

struct Hero {
  int16_t id = 0;  // 0: the place is empty
  int16_t level = 1;
  int16_t equipment = 0, equipment_level = 1;
  int16_t talent = 0;
  int16_t bare_health = 0, bare_attack = 0;    // of hero and level alone, as clients want to be told
  int16_t added_health = 0, added_attack = 0;  // by the equipment
  int16_t health = 0;
  int16_t anger = 0;
  Few<State, 20> states;

  bool Stands() const { return health > 0; }
  bool operator==(const Hero&) const = default;
};

struct Side {
  int16_t player_level = 1;
  int16_t mana = 0, most_mana = 0;
  int16_t extra_mana = 0;  // in its first turn
  std::array<int16_t, 2> items{};
  bool ready = false;     // has settled its opening hand
  Few<Card, 32> library;  // the last one is drawn first
  Few<Card, 16> hand;     // in the order of arrival
  Few<Card, 32> used;     // shuffled into the library once that is empty; also the cards of the fallen
  Few<Card, 32> played;   // in this turn: used when it ends, so that nobody draws a card twice in a turn

  const Card* Held(uint16_t uid) const {
    const auto is_it = [&](const Card& card) { return card.uid == uid; };
    const Card* card = std::find_if(hand.begin(), hand.end(), is_it);
    return card == hand.end() ? nullptr : card;
  }
  bool operator==(const Side&) const = default;
};

enum class Phase : uint8_t {
  Opening,  // both sides may exchange cards of their first hand
  Turn,
  Choice,  // the side whose turn it is must take one of `offered`
  Over,
};

struct Battle {
  std::array<Hero, kCells> heroes;
  std::array<Side, 2> sides;
  Few<Card, 3> offered;  // they lie in the library until one is taken
  uint64_t random = 0;
  int16_t half_rounds = 0;  // turns begun so far
  uint16_t last_uid = 0;    // of cards, states and uses alike
  Phase phase = Phase::Opening;
  int8_t first = 0;
  int8_t turn = 0;  // whose turn it is
  int8_t winner = kNobody;
  bool ducks = true, mourns = true;  // rules for blows and falls that the first acts leave out

  int Round() const { return (half_rounds + 1) / 2; }  // 1 is the first
  bool operator==(const Battle&) const = default;
};

/// The uid of a hero's super skill. It is played like a card.
constexpr uint16_t SuperSkill(int cell) {
  return static_cast<uint16_t>(cell + 1);
}
constexpr bool IsSuperSkill(uint16_t uid) {
  return uid >= 1 && uid <= kCells;
}

// ---- What a side wants ----

struct Intention {
  enum class Kind : uint8_t {
    Play,      // a card of the hand or a super skill
    End,       // the turn
    Choose,    // one of the offered cards
    Exchange,  // these cards of the opening hand, or none
    GiveUp,
  };
  Kind kind = Kind::End;
  int8_t side = 0;
  int8_t target = kNobody;   // a cell
  uint16_t card = 0;         // its uid
  Few<uint16_t, 6> cards{};  // of an exchange
};

// ---- What players get to see ----

/// Where a card has gone.
enum class Fate : uint8_t {
  Drawn,
  Lost,
  TooMany,
  Settled
};  // TooMany: the hand was full. Settled: exchanged

struct Event {
  enum class What : uint8_t {
    Ready,       // side, cards: its opening hand is settled. Once for each side, then the first turn begins
    TurnBegins,  // side. What the turn itself does to heroes follows
    TurnOpen,    // side, value: its mana, change: cards in its library before it draws
    UseBegins,   // side, by, card, use, from
    UseEnds,
    HitBegins,  // step. What happens until its end is one blow
    HitEnds,
    Health,   // hero, value, change: below 0 a loss. A hero with 0 has fallen, and rises above it
    Shield,   // hero, value, change. The state that carries it follows
    Anger,    // hero, value, change
    Mana,     // side, value, change
    Touched,  // hero: a step reached it that changes no number
    StateOn,  // hero, state
    StateChanged,
    StateOff,
    Cards,         // side, cards, fate of each; use: what moved them, 0: nothing did
    LibraryEmpty,  // side, use
    Library,       // side, cards: all that it holds now
    Offer,         // side, cards: one must be chosen
    Chosen,        // side, cards: the chosen one
    Over,          // side: the winner
  };
  /// What a use comes from. One is open at a time.
  enum class By : uint8_t { Card, SuperSkill, Talent, Equipment, Turn };

  What what = What::Ready;
  By by = By::Card;
  int8_t side = kNobody;
  int8_t hero = kNobody;  // to whom it happens
  int8_t from = kNobody;  // who does it; items: nobody
  bool heavy = false;     // a blow of a quarter of the full health or more
  uint16_t use = 0;       // the card's uid, else a number of its own
  int16_t value = 0;      // afterwards
  int16_t change = 0;
  int32_t card = 0;  // row of Cfg_SkillDefine_Json; of Cfg_HeroTalent_Json for a talent; 0 for a turn
  int32_t step = 0;  // row of Cfg_SkillEffect_Json: how it looks and sounds; 0: not at all
  State state;
  std::vector<Card> cards;
  std::vector<Fate> fates;  // of these cards
};
using Events = std::vector<Event>;

// ---- The rules ----

/// What the states say that heroes carry.
enum class Key : uint8_t {
  AttackShare,   // LE1
  Attack,        // LE2
  HealthShare,   // LE3
  Health,        // LE4
  Damage,        // LE5_N, for skills of type N; 0: for all
  DamageTaken,   // LE6
  Healing,       // LE9_N
  Cost,          // LE13_N
  Shield,        // LE18: its amount
  Spotlight,     // LE19
  Wound,         // LE20
  Regrowth,      // LE21
  NoAttacks,     // LE23
  NoSkills,      // LE24
  NoSuperSkill,  // LE25
  Shielding,     // LE31_N
  HandLimit,     // LE33
  Looks,         // LE113: only clients care
};

/// All that the tables say, made once. Throws std::runtime_error, naming the row, at what it cannot read.
class Rules {
 public:
  struct StateKind {
    struct Effect {
      Key key;
      int type = 0;  // of skill; 0: any
      float value = 0;
      std::string name;  // "LE5_1"
    };
    int id = 0;
    bool good = false;
    bool removable = true;     // by cards
    bool ends_in_fall = true;  // of its hero
    int turns = 0;
    int most_stacks = 1;
    uint32_t keys = 0;  // a bit for each
    std::vector<Effect> effects;

    static constexpr uint32_t Bit(Key key) { return 1u << static_cast<int>(key); }
    bool Has(Key key) const { return keys & Bit(key); }
  };

  enum class Target : uint8_t { None, Enemy, Friend, Fallen };
  struct Step {
    enum class Does : uint8_t {
      Damage = 1,
      Heal,
      Shield,
      State,
      Draw,
      Mana,
      Anger,
      Cleanse,
      Strip,
      Raise,
      Choose
    };
    enum class Whom : uint8_t { Target, Self, Team, Enemies, Others, Random };
    enum class Power : uint8_t { One, Hero, Equipment, Player };  // what the amount grows with
    int id = 0;                                                   // row of Cfg_SkillEffect_Json
    Does does = Does::Damage;
    Whom whom = Whom::Target;
    Power power = Power::One;
    float factor = 0;
    uint8_t state = 0;  // to put on
  };
  struct CardKind {
    int id = 0;    // row of Cfg_SkillDefine_Json
    int type = 0;  // kAttack ...; 3 super skill, 4 a talent's card, 8 equipment
    int mana = 0;  // before states change it
    Target target = Target::None;
    std::vector<Step> steps;
  };
  struct Strength {
    int health = 0, attack = 0;
    int power = 0;  // of equipment: what its card reckons with
  };

  explicit Rules(const Tables& tables);

  static constexpr int kAttack = 1, kSkill = 2, kItem = 9;  // types of cards

  const CardKind& card(const Card& card) const { return cards_[card.kind]; }
  const StateKind& state(const State& state) const { return states_[state.kind]; }

  // By their numbers; null when there is no such row.
  const uint8_t* CardOf(int id) const { return Find(card_of_, id); }
  const uint8_t* StateOf(int id) const { return Find(state_of_, id); }
  const Strength* HeroAt(int hero, int level) const { return Find(levels_, hero * 100 + level); }
  const Strength* EquipmentAt(int id, int level) const { return Find(levels_, id * 100 + level); }
  int ClassOf(int hero) const;  // a lineup has one hero of each; 0: nobody is called so
  int PlayerPower(int level) const;
  int TalentCard(int talent) const;  // 0: it brings none
  float TalentNumber(int talent) const;

  // What the rules themselves put on.
  uint8_t shield() const { return shield_; }
  uint8_t head_down() const { return head_down_; }
  uint8_t flat() const { return flat_; }
  /// He ducks or lies flat, which only helps against cards.
  bool IsLow(const State& state) const { return state.kind == head_down_ || state.kind == flat_; }
  uint8_t fury() const { return fury_; }
  int hand_limit() const { return hand_limit_; }
  int tired_round() const { return tired_round_; }

 private:
  template <class Map>
  static const typename Map::mapped_type* Find(const Map& map, int id) {
    const auto found = map.find(id);
    return found == map.end() ? nullptr : &found->second;
  }
  void ReadStates(const Tables& tables);
  void ReadCards(const Tables& tables);

  struct Talent {
    int card = 0;
    float number = 0;
  };
  std::vector<CardKind> cards_;
  std::vector<StateKind> states_;
  std::unordered_map<int, uint8_t> card_of_, state_of_;
  std::unordered_map<int, Strength> levels_;  // of heroes and equipment: id * 100 + level
  std::unordered_map<int, int> player_power_, classes_;
  std::unordered_map<int, Talent> talents_;
  uint8_t shield_ = 0, head_down_ = 0, fury_ = 0, flat_ = 0;
  int hand_limit_ = 0, tired_round_ = 0;
};

/// Deals both opening hands; equipment and talents have done what they do at the start. `first` begins.
/// Heroes, items and talents that the tables don't know are left out.
Battle Begin(const Rules& rules, const std::array<Lineup, 2>& lineups, uint64_t seed, int first);

/// 0, or why not: the number of the text "ui_fight_errorcode_N". Players hear less, see Room::Wish.
int Refusal(const Rules& rules, const Battle& battle, const Intention& intention);

/// The battle afterwards; as it was when the intention is refused. With the end of a turn the next one
/// begins.
Battle Apply(const Rules& rules, Battle battle, const Intention& intention, Events* told = nullptr);

/// All that the side whose turn it is may do now, except giving up.
void Choices(const Rules& rules, const Battle& battle, std::vector<Intention>& choices);

/// The sum of what a hero's states say; of a Damage, Healing, Cost or Shielding only what concerns `type`.
float Sum(const Rules& rules, const Hero& hero, Key key, int type = 0);
bool Has(const Rules& rules, const Hero& hero, Key key);

/// All that players see of a battle, in one number: who stands how, what lies where, whose turn it is. It
/// only changes with the rules, never with the order of their tables.
uint64_t Standing(const Rules& rules, const Battle& battle);

// As clients reckon them, from equipment and states.
int FullHealth(const Rules& rules, const Hero& hero);
int Attack(const Rules& rules, const Hero& hero);
int ShieldOf(const Rules& rules, const Hero& hero);
int Cost(const Rules& rules, const Battle& battle, const Card& card);
int HandLimit(const Rules& rules, const Battle& battle, int side);

/// Whose turns a state lasts: it has one less whenever this side begins one.
int SideBehind(const Rules& rules, int cell, const State& state);
/// As players count them: the turns in which it will still do something, with the one that runs. 0 when it
/// has done its work; kForGood when no turns are counted: it stays for good, or until the hero's own turn.
int TurnsLeft(const Rules& rules, const Battle& battle, int cell, const State& state);

/// The hero's super skill as a card. It lies in no pile.
Card SuperSkillOf(const Rules& rules, const Battle& battle, int cell);

}  // namespace sandbox::battle
