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
  std::string Uid;
  std::string Installer;  // cell of the hero who put it on; may be empty
  std::string Owner;
  int NowStack = 0;  // every value counts this often
  float NowDuration = 0;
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
  static constexpr std::string_view LE1 = "LE1", LE2 = "LE2";      // attack: factor, addition
  static constexpr std::string_view LE3 = "LE3", LE4 = "LE4";      // full health: factor, addition
  static constexpr std::string_view LE5 = "LE5", LE34 = "LE34";    // damage, per type
  static constexpr std::string_view LE9 = "LE9", LE31 = "LE31";    // healing, shield, per type
  static constexpr std::string_view LE35 = "LE35";                 // damage, healing and shield, per type
  static constexpr std::string_view LE13 = "LE13", LE14 = "LE14";  // mana cost, per type
  // On heroes and sides.
  static constexpr std::string_view LE18 = "LE18";    // shield points
  static constexpr std::string_view LE19 = "LE19";    // draws all aimed blows
  static constexpr std::string_view LE23 = "LE23";    // no attack cards
  static constexpr std::string_view LE24 = "LE24";    // no other cards
  static constexpr std::string_view LE25 = "LE25";    // no super skill
  static constexpr std::string_view LE30 = "LE30";    // more mana at most
  static constexpr std::string_view LE33 = "LE33";    // more cards in the hand
  static constexpr std::string_view LE109 = "LE109";  // its cards keep their own targets
  static constexpr std::string_view LE113 = "LE113";  // its attack cards are frozen
  // On cards.
  static constexpr std::string_view LE101 = "LE101";  // needs no mana
  static constexpr std::string_view LE102 = "LE102";  // echo
  static constexpr std::string_view LE103 = "LE103";  // twice the damage
  static constexpr std::string_view LE104 = "LE104";  // drawn together with its like
  static constexpr std::string_view LE105 = "LE105";  // leaves with an effect
  static constexpr std::string_view LE106 = "LE106";  // never outlined
  static constexpr std::string_view LE107 = "LE107";  // vision
  static constexpr std::string_view LE108 = "LE108";  // turns into this card
  static constexpr std::string_view LE111 = "LE111";  // recalled
  static constexpr std::string_view LE114 = "LE114";  // golden outline
  static constexpr std::string_view LE115 = "LE115";  // leaves destroyed
  static constexpr std::string_view LE116 = "LE116";  // treasury
  static constexpr std::string_view LE117 = "LE117";  // leaves in the look of this skin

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
