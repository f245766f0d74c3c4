#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_types.h"
#include "engine/core/ref.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class BState;
class StateEvent;
}  // namespace Protocol
namespace Game {
class RecycleAsset;
}

namespace PVP {

/// A buff or debuff on a hero, a card or a whole side: `owner` tells which, by cell, card uid or team id.
struct State {
  static constexpr int kForGood = 99;  // nobody counts its turns

  std::string Uid;
  std::string Installer;  // cell of the hero who put it on; may be empty
  std::string Owner;
  int NowStack = 0;                                // every value counts this often
  float NowDuration = 0;                           // turns in which it will still do something, or kForGood
  int StateCfgId = 0;                              // key of Cfg_SkillState_Json
  std::vector<std::string> Seqtypes;               // effect keys, see StateType; one may come twice
  std::vector<float> Seqvalues;                    // their values: as many as there are keys
  bool Disable = false;                            // listed, but without effect
  engine::Ref<Game::RecycleAsset> StateEffectObj;  // what shows on the hero as long as it lasts
};
using States = std::vector<StatePtr>;

/// Names of effects. Those that this client acts on; states may carry others, which only the server knows.
/// Where "per type" is said, the key has the skill type behind it, "LE13_2", and 0 there means all types.
struct StateType {
  // Sums over a hero, or over side, hero and card.
  static constexpr std::string_view AttackShare = "LE1";  // a factor
  static constexpr std::string_view Attack = "LE2";
  static constexpr std::string_view HealthShare = "LE3";  // of full health: a factor
  static constexpr std::string_view Health = "LE4";       // of full health
  static constexpr std::string_view Damage = "LE5";       // a factor, per type
  static constexpr std::string_view MoreDamage = "LE34";  // the same again
  static constexpr std::string_view Healing = "LE9";      // a factor, per type
  static constexpr std::string_view Shielding = "LE31";   // a factor, per type
  static constexpr std::string_view Power = "LE35";       // damage, healing and shields: a factor, per type
  static constexpr std::string_view Cost = "LE13";        // mana, per type
  static constexpr std::string_view LateCost = "LE14";    // the same, but a hero's counts last
  // On heroes and sides.
  static constexpr std::string_view Shield = "LE18";     // its points
  static constexpr std::string_view Spotlight = "LE19";  // draws all aimed blows
  static constexpr std::string_view NoAttacks = "LE23";
  static constexpr std::string_view NoSkills = "LE24";  // nothing but attacks
  static constexpr std::string_view NoSuperSkill = "LE25";
  static constexpr std::string_view ManaLimit = "LE30";    // raises it
  static constexpr std::string_view HandLimit = "LE33";    // raises it
  static constexpr std::string_view OwnTargets = "LE109";  // its cards keep their own targets
  static constexpr std::string_view Frozen = "LE113";      // its attack cards look so
  // On cards.
  static constexpr std::string_view Free = "LE101";  // needs no mana
  static constexpr std::string_view Echo = "LE102";
  static constexpr std::string_view Doubled = "LE103";        // twice the damage
  static constexpr std::string_view DrawnTogether = "LE104";  // with its like
  static constexpr std::string_view LeavesWithEffect = "LE105";
  static constexpr std::string_view NeverOutlined = "LE106";
  static constexpr std::string_view Vision = "LE107";
  static constexpr std::string_view TurnsInto = "LE108";  // this card
  static constexpr std::string_view Recalled = "LE111";
  static constexpr std::string_view Golden = "LE114";     // its outline
  static constexpr std::string_view Destroyed = "LE115";  // when it leaves
  static constexpr std::string_view Treasury = "LE116";
  static constexpr std::string_view LeavesInSkin = "LE117";

  /// The key for one skill type (a Game::SkillType), 0 for all: "LE13_0".
  static std::string AddSuffix(std::string_view key, int suffix);
};

/// One event of a performance: what a use of a skill does besides numbers.
struct FrameEventInfo {
  virtual ~FrameEventInfo() = default;
  /// Applies it, at the moment when its step is shown.
  virtual void Play() {}

  RolePtr defender;  // whom it happens to, when that is a hero
  FrameEvent attribEvent = FrameEvent::Null;
  int DefendTeamIndex = 0x7fffffff;  // of PvpSceneModel::teamList; this when unknown
  int Skillid = 0;                   // the number in SkillUid, if it is one
  std::string SkillUid;              // the use of a skill that it belongs to
};

/// A state is put on, changed or taken off.
struct StateEventInfo : FrameEventInfo {
  StateEventInfo() { attribEvent = FrameEvent::BUFF; }
  explicit StateEventInfo(const Protocol::StateEvent& event);
  /// Changes the states of its owner and announces it: UpdateBuffEvent of RoleEvent or CardEvent, or
  /// UpdateTeamBuffEvent.
  void Play() override;

  StateActionType actionType = StateActionType::Add;
  int stackNum = 0;
  int duration = 0;
  std::string InstallId, OwnerId;
  StateOwnerType OwnerType = StateOwnerType::Role;
  std::string StateUId;
  int StateCfgId = -1;
  std::vector<std::string> Seqtypes;
  std::vector<float> Seqvalues;
  bool Disable = false;
};

}  // namespace PVP

namespace Game {

/// What lists of states say, of a hero, a side or a card.
class PvpBuffController {
 public:
  using Keys = std::span<const std::string_view>;

  /// Does what the event says. Answers the state it has touched; none when there was none to touch.
  static PVP::StatePtr ProcessBuff(PVP::States& buffs, const PVP::StateEventInfo& event);
  static PVP::StatePtr FixBuffData(const PVP::StateEventInfo& event);
  /// Takes over all but uid and effect.
  static void UpdateBuffData(PVP::State& buff, const PVP::State& newBuff);
  static PVP::StatePtr ParseState(const Protocol::BState& state);

  /// Lent by equipment: such states come first.
  static bool CheckEquip(int stateCfgId);

  // What shows while a state lasts, on its hero and on the hero's cards.
  static void AddBuffEffect(const PVP::StateEventInfo& event, const PVP::StatePtr& buff);
  static void RemoveBuffEffect(const PVP::StatePtr& buff);
  static void CreateStateEffect4Role(const PVP::StatePtr& buff);
  static void CreateStateEffect4CardOfRole(const PVP::StatePtr& buff);
  static void RemoveBuffEffectCardOfRole(const PVP::StatePtr& buff);
  static int GetBuffInstallerSkinID(std::string_view installer);

  static PVP::StatePtr GetBuffsByUID(const PVP::States& buffs, std::string_view uid);
  static PVP::StatePtr GetBuffsStateID(const PVP::States& buffs, int stateID);
  static int GetBuffsStateNum(const PVP::States& buffs, int stateID);  // its stacks

  // These find disabled states too.
  static PVP::States GetBuffsByType(const PVP::States& buffs, std::string_view key);
  static int GetStateTypeCount(const PVP::States& buffs, std::string_view key);
  static bool CheckBuffByTypes(const PVP::State& buff, Keys keys);         // exactly these
  static bool CheckBuffByTypesJustOne(const PVP::State& buff, Keys keys);  // one of these
  static bool CheckBuffByTypesJustOne(const PVP::States& buffs, Keys keys);

  // These leave disabled ones out.
  static float GetBuffValueAdd(const PVP::States& buffs, std::string_view key);  // sum of value x stacks
  static float GetBuffValue(const PVP::States& buffs, std::string_view key);  // product of 1 + value x stacks
  static float GetBuffValueByType(const PVP::States& buffs,
                                  std::string_view key);  // the last one's bare value
  static float GetBuffValueByType(const google::protobuf::RepeatedPtrField<Protocol::BState>& buffs,
                                  std::string_view key);
};

/// The same for cards by their uid, and what they cost: `Singleton<PvpCardBuffController>`.
class PvpCardBuffController {
 public:
  using Keys = PvpBuffController::Keys;

  /// An event for a card that is in no hand yet waits until it comes, and answers none.
  PVP::StatePtr ProcessBuff(const PVP::StateEventInfo& event);

  // Without such a card: no states, false, 1 and 0.
  PVP::States GetBuffs(PVP::TeamType side, std::string_view uid, std::string_view key) const;
  bool CheckBuffByTypesJustOne(PVP::TeamType side, std::string_view uid, Keys keys) const;
  float GetBuffValue(PVP::TeamType side, std::string_view uid, std::string_view key) const;
  float GetBuffValueAdd(PVP::TeamType side, std::string_view uid, std::string_view key) const;
  /// True when one of the states has the key.
  static bool CheckBuffByTypes(const google::protobuf::RepeatedPtrField<Protocol::BState>& buffs,
                               std::string_view key);

  /// The sum from left to right, rounded up, at least 0.
  static int GetBuffValueResult(float oldValue, std::span<const float> add);
  /// What the card costs with all states of card, hero and side. Keeps it in `Power`.
  int ResetCardPower(PVP::Card& card, PVP::TeamType side) const;
};

}  // namespace Game
