/*
 * Keeps the states (buffs) of heroes, teams and cards and reckons values from them. A server event
 * becomes a StateEventInfo, whose Play finds the owner, changes his list through
 * PvpBuffController::ProcessBuff and then tells the listeners. A full record goes through
 * ParseState instead, which draws nothing, so effects have to be created separately. Only states
 * of heroes get effects here, on the hero and on his cards in the player's hand. The queries work
 * on plain lists, and ResetCardPower combines those of card, hero and team into a card's cost.
 */
#include "battle/core/battle_state.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/debug_model.h"
#include "foundation/message_center.h"
#include "foundation/recycle_asset.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace PVP {

// AddSuffix("x", 3) gives "x_3". ResetCardPower looks up such keys by skill type, and with 0 for
// those that don't depend on it.
std::string StateType::AddSuffix(std::string_view key, int suffix) {
  return fmt::format("{}_{}", key, suffix);
}

// Delegates to the default constructor first, so that fields the event doesn't set have their
// defaults.
StateEventInfo::StateEventInfo(const Protocol::StateEvent& event) : StateEventInfo() {
  SkillUid = event.skillid();
  // Reads the number at the front and stops at the first other character: "1203_7" gives 1203.
  // Without a leading number Skillid keeps its default.
  std::from_chars(SkillUid.data(), SkillUid.data() + SkillUid.size(), Skillid);
  OwnerId = event.ownerid();
  // A card's uid may hold the other mark too.
  OwnerType = OwnerId.starts_with("skill")        ? StateOwnerType::Card
              : OwnerId.find('_') != OwnerId.npos ? StateOwnerType::Role
                                                  : StateOwnerType::Team;
  if (OwnerType == StateOwnerType::Role) defender = Game::Battle().GetRole(OwnerId);
  actionType = static_cast<StateActionType>(event.ty());
  stackNum = event.stacknum();
  // Rounded up, so a state with 1.2 left counts as 2 and one that still runs never shows 0.
  duration = Whole(std::ceil(event.duration()));
  InstallId = event.installid();
  StateUId = event.stateuid();
  StateCfgId = event.statecfgid();
  Seqtypes.assign(event.seqtype().begin(), event.seqtype().end());
  Seqvalues.assign(event.seqvalue().begin(), event.seqvalue().end());
  Disable = event.disable() == 1;
}

void StateEventInfo::Play() {
  using namespace Game;
  // Listeners get a pointer to this very object and must not keep it longer than the object lives.
  const StateEventInfo* event = this;
  switch (OwnerType) {
    case StateOwnerType::Role:
      if (!defender) {
        engine::LogWarning("ProcessBuff Error, Role not found, cell id == {0}", OwnerId);
        return;
      }
      // ProcessBuff runs before the dispatch, as its argument, so listeners find the list already
      // changed.
      MessageCenter::DispatchMessage(RoleEvent::UpdateBuffEvent, event, defender->ProcessBuff(*this));
      break;
    case StateOwnerType::Team: {
      const TeamPtr team = Battle().GetTeam(OwnerId);
      if (!team) {
        engine::LogWarning("ProcessBuff Error, Team not found, Team id == {0}", OwnerId);
        return;
      }
      MessageCenter::DispatchMessage(RoleEvent::UpdateTeamBuffEvent, event, team->ProcessBuff(*this));
      break;
    }
    case StateOwnerType::Card:
      // The state is none if the card isn't known yet; the event has then gone into the card
      // model's cache.
      MessageCenter::DispatchMessage(CardEvent::UpdateBuffEvent, event,
                                     Singleton<PvpCardBuffController>::Ref().ProcessBuff(*this));
      break;
  }
}

}  // namespace PVP

namespace Game {

using PVP::State;
using PVP::StateActionType;
using PVP::StateEventInfo;
using PVP::StatePtr;
using PVP::States;
using PVP::TeamType;

namespace {

// Looks at the key alone: a disabled state carries it too, unlike in EachValue.
bool Carries(const State& buff, std::string_view key) {
  return std::find(buff.Seqtypes.begin(), buff.Seqtypes.end(), key) != buff.Seqtypes.end();
}

/// The values of a key in the states that are not disabled, one entry after the other. Single precision in
/// this order: the server reckons so too.
template <class Each>
void EachValue(const States& buffs, std::string_view key, Each each) {
  for (const StatePtr& buff : buffs) {
    if (buff->Disable) continue;
    // A type without a value beside it is passed over.
    const size_t entries = std::min(buff->Seqtypes.size(), buff->Seqvalues.size());
    // Stacks multiply the value: 0.25 with 3 stacks gives 0.75. A key that stands twice in a state
    // is handed on twice.
    for (size_t i = 0; i < entries; ++i)
      if (buff->Seqtypes[i] == key) each(buff->Seqvalues[i] * static_cast<float>(buff->NowStack));
  }
}

PVP::Cards CardsOfHero(std::string_view cell) {
  return Cards().GetCardsByCellID(TeamType::My, cell);
}

}  // namespace

// Applies one event and returns the state concerned. Set and Del for an unknown uid change nothing
// and return none; Add for a known uid leaves the state as it is and returns it. A deleted state
// is still returned, so that listeners can see what has gone.
StatePtr PvpBuffController::ProcessBuff(States& buffs, const StateEventInfo& event) {
  StatePtr buff = GetBuffsByUID(buffs, event.StateUId);
  switch (event.actionType) {
    case StateActionType::Set:
      if (buff) UpdateBuffData(*buff, *FixBuffData(event));
      break;
    case StateActionType::Del:
      if (!buff) break;
      // The effects go while the state still knows them; after the erase nobody would recycle
      // them.
      RemoveBuffEffect(buff);
      std::erase(buffs, buff);
      break;
    case StateActionType::Add:
      if (buff) break;
      buff = FixBuffData(event);
      // Equipment goes to the front, the newest first, other states to the end. Queries that take
      // the first or last match depend on this order.
      buffs.insert(CheckEquip(buff->StateCfgId) ? buffs.begin() : buffs.end(), buff);
      AddBuffEffect(event, buff);
      break;
  }
  return buff;
}

StatePtr PvpBuffController::FixBuffData(const StateEventInfo& event) {
  auto buff = std::make_shared<State>();
  buff->Uid = event.StateUId;
  buff->Installer = event.InstallId;
  buff->Owner = event.OwnerId;
  buff->NowStack = event.stackNum;
  buff->NowDuration = static_cast<float>(event.duration);
  buff->StateCfgId = event.StateCfgId;
  buff->Seqtypes = event.Seqtypes;
  buff->Seqvalues = event.Seqvalues;
  buff->Disable = event.Disable;
  return buff;
}

// Takes over everything from the new data but the uid and the running effect. Without keeping
// StateEffectObj the effect could no longer be recycled.
void PvpBuffController::UpdateBuffData(State& buff, const State& newBuff) {
  State updated = newBuff;
  updated.Uid = buff.Uid;
  updated.StateEffectObj = buff.StateEffectObj;
  buff = std::move(updated);
}

// Like FixBuffData, but from a full record, whose duration is taken unrounded.
StatePtr PvpBuffController::ParseState(const Protocol::BState& state) {
  auto buff = std::make_shared<State>();
  buff->Uid = state.uid();
  buff->Installer = state.installer();
  buff->Owner = state.owner();
  buff->NowStack = state.nowstack();
  buff->NowDuration = state.nowduration();
  buff->StateCfgId = state.statecfgid();
  buff->Seqtypes.assign(state.seqtype().begin(), state.seqtype().end());
  buff->Seqvalues.assign(state.seqvalue().begin(), state.seqvalue().end());
  buff->Disable = state.disable() == 1;
  return buff;
}

bool PvpBuffController::CheckEquip(int stateCfgId) {
  // A state without a config counts as no equipment.
  const auto* config = Cfg_SkillState_JsonReader::GetConfig(stateCfgId);
  return config && config->mark == 5;
}

void PvpBuffController::AddBuffEffect(const StateEventInfo& event, const StatePtr& buff) {
  if (event.OwnerType != PVP::StateOwnerType::Role) return;
  CreateStateEffect4Role(buff);
  CreateStateEffect4CardOfRole(buff);
}

void PvpBuffController::RemoveBuffEffect(const StatePtr& buff) {
  if (RecycleAsset* effect = buff->StateEffectObj.Get()) effect->DoRecycle();
  buff->StateEffectObj = nullptr;
  RemoveBuffEffectCardOfRole(buff);
}

void PvpBuffController::CreateStateEffect4Role(const StatePtr& buff) {
  const PVP::RolePtr role = Battle().GetRole(buff->Owner);
  if (!role || !role->heroPos) return;
  const auto* config = Cfg_SkillState_JsonReader::GetConfig(buff->StateCfgId);
  if (!config || config->hide == 1) return;
  // Makes a second call for the same state harmless: the old effect goes back before a new one is
  // loaded, so two never lie on the hero.
  if (RecycleAsset* old = buff->StateEffectObj.Get()) old->DoRecycle();
  buff->StateEffectObj = nullptr;
  const std::string asset =
      config->GetLastingFx(GetBuffInstallerSkinID(buff->Installer), role->SpecialStateFlag);
  if (asset.empty()) return;
  auto* effect = AssetBundleManager::Instance().LoadPrefab<RecycleAsset>(asset);
  if (!effect) return;
  // With effects switched off it is still loaded and bound, only inactive.
  effect->Object().SetActive(Singleton<DebugModel>::Ref().IsShowFx());
  buff->StateEffectObj = effect;
  PVP::Stage::Heroes().BindFx(role, *effect, false);
}

void PvpBuffController::CreateStateEffect4CardOfRole(const StatePtr& buff) {
  // Cards of items, with Owner 0, get no effect.
  for (const PVP::CardPtr& card : CardsOfHero(buff->Owner))
    if (card->Owner != 0) PVP::Stage::Cards().FxAdd(card, buff);
}

void PvpBuffController::RemoveBuffEffectCardOfRole(const StatePtr& buff) {
  for (const PVP::CardPtr& card : CardsOfHero(buff->Owner)) PVP::Stage::Cards().FxRm(card, buff);
}

int PvpBuffController::GetBuffInstallerSkinID(std::string_view installer) {
  // An installer who is no hero of this battle gives skin 0.
  const PVP::RolePtr role = Battle().GetRole(installer);
  return role ? role->SkinID : 0;
}

StatePtr PvpBuffController::GetBuffsByUID(const States& buffs, std::string_view uid) {
  const auto found =
      std::find_if(buffs.begin(), buffs.end(), [&](const auto& buff) { return buff->Uid == uid; });
  return found == buffs.end() ? nullptr : *found;
}

StatePtr PvpBuffController::GetBuffsStateID(const States& buffs, int stateID) {
  const auto found =
      std::find_if(buffs.begin(), buffs.end(), [&](const auto& buff) { return buff->StateCfgId == stateID; });
  return found == buffs.end() ? nullptr : *found;
}

// Stacks of the first match only: two states of the same ID with 2 and 3 stacks give 2, not 5.
int PvpBuffController::GetBuffsStateNum(const States& buffs, int stateID) {
  const StatePtr buff = GetBuffsStateID(buffs, stateID);
  return buff ? buff->NowStack : 0;
}

States PvpBuffController::GetBuffsByType(const States& buffs, std::string_view key) {
  States found;
  for (const StatePtr& buff : buffs)
    if (Carries(*buff, key)) found.push_back(buff);
  return found;
}

int PvpBuffController::GetStateTypeCount(const States& buffs, std::string_view key) {
  return static_cast<int>(
      std::count_if(buffs.begin(), buffs.end(), [&](const auto& buff) { return Carries(*buff, key); }));
}

// True if the state has these keys and no others, in whatever order. The keys must differ from
// each other, since only the number and the presence are compared.
bool PvpBuffController::CheckBuffByTypes(const State& buff, Keys keys) {
  return buff.Seqtypes.size() == keys.size() &&
         std::all_of(keys.begin(), keys.end(), [&](auto key) { return Carries(buff, key); });
}

// One shared key is enough; with no keys given the answer is false.
bool PvpBuffController::CheckBuffByTypesJustOne(const State& buff, Keys keys) {
  return std::any_of(keys.begin(), keys.end(), [&](auto key) { return Carries(buff, key); });
}

bool PvpBuffController::CheckBuffByTypesJustOne(const States& buffs, Keys keys) {
  return std::any_of(buffs.begin(), buffs.end(),
                     [&](const auto& buff) { return CheckBuffByTypesJustOne(*buff, keys); });
}

// The sum over the states that are not disabled, 0 if none has the key: 0.25 with 2 stacks and
// another 0.5 give 1.
float PvpBuffController::GetBuffValueAdd(const States& buffs, std::string_view key) {
  float sum = 0;
  EachValue(buffs, key, [&](float value) { sum += value; });
  return sum;
}

// A factor, 1 if no state has the key: 0.5 and -0.5 give 1.5 * 0.5 = 0.75. Stacks are multiplied
// in before the 1 is added, so 0.5 with 2 stacks gives 2, not 2.25. Below -1 a value counts as
// factor 0, else two negative ones would make a positive.
float PvpBuffController::GetBuffValue(const States& buffs, std::string_view key) {
  float product = 1;
  EachValue(buffs, key, [&](float value) { product *= std::max(0.0f, 1 + value); });
  return product;
}

// The last state in the list that is not disabled wins, with its first entry for the key and
// without its stacks: 2 and then 5 give 5. None gives 0.
float PvpBuffController::GetBuffValueByType(const States& buffs, std::string_view key) {
  float value = 0;
  for (const StatePtr& buff : buffs) {
    const auto found = std::find(buff->Seqtypes.begin(), buff->Seqtypes.end(), key);
    const size_t place = static_cast<size_t>(found - buff->Seqtypes.begin());
    if (!buff->Disable && place < buff->Seqvalues.size()) value = buff->Seqvalues[place];
  }
  return value;
}

float PvpBuffController::GetBuffValueByType(const google::protobuf::RepeatedPtrField<Protocol::BState>& buffs,
                                            std::string_view key) {
  States parsed;
  for (const Protocol::BState& buff : buffs) parsed.push_back(ParseState(buff));
  return GetBuffValueByType(parsed, key);
}

// --- cards

namespace {

// Returns a reference, hence the static empty list for an unknown card. For a known one it holds
// only as long as the model keeps the card.
const States& StatesOf(TeamType side, std::string_view uid) {
  static const States none;
  const PVP::CardPtr card = Cards().GetCard(side, uid);
  return card ? card->Buffs : none;
}

}  // namespace

StatePtr PvpCardBuffController::ProcessBuff(const StateEventInfo& event) {
  PvpCardModel& cards = Cards();
  if (const PVP::CardPtr card = cards.GetCard(event.OwnerId))
    return PvpBuffController::ProcessBuff(card->Buffs, event);
  // A state may arrive before its card does; it is put aside with the model instead of being lost.
  cards.AddCardBuffCache(event);
  return nullptr;
}

States PvpCardBuffController::GetBuffs(TeamType side, std::string_view uid, std::string_view key) const {
  return PvpBuffController::GetBuffsByType(StatesOf(side, uid), key);
}

bool PvpCardBuffController::CheckBuffByTypesJustOne(TeamType side, std::string_view uid, Keys keys) const {
  return PvpBuffController::CheckBuffByTypesJustOne(StatesOf(side, uid), keys);
}

float PvpCardBuffController::GetBuffValue(TeamType side, std::string_view uid, std::string_view key) const {
  return PvpBuffController::GetBuffValue(StatesOf(side, uid), key);
}

float PvpCardBuffController::GetBuffValueAdd(TeamType side, std::string_view uid,
                                             std::string_view key) const {
  return PvpBuffController::GetBuffValueAdd(StatesOf(side, uid), key);
}

// Works on the server's records before they are parsed, and counts disabled ones too.
bool PvpCardBuffController::CheckBuffByTypes(
    const google::protobuf::RepeatedPtrField<Protocol::BState>& buffs, std::string_view key) {
  return std::any_of(buffs.begin(), buffs.end(), [&](const Protocol::BState& buff) {
    return std::find(buff.seqtype().begin(), buff.seqtype().end(), key) != buff.seqtype().end();
  });
}

// Adds everything up first and rounds up once, never below 0: 3 - 0.5 - 0.25 = 2.25 gives 3, and 2
// - 5 gives 0.
int PvpCardBuffController::GetBuffValueResult(float oldValue, std::span<const float> add) {
  for (const float value : add) oldValue += value;
  return std::max(0, PVP::Whole(std::ceil(oldValue)));
}

// Starts from ServerPower and leaves it alone, so it can be called again after any change of
// states without adding up. Hero and team may be missing and then add nothing.
int PvpCardBuffController::ResetCardPower(PVP::Card& card, TeamType side) const {
  using PVP::StateType;
  const PvpSceneModel& battle = Battle();
  const PVP::RolePtr role = battle.GetRole(card.OwnerCellId);
  const PVP::TeamPtr team = battle.GetTeam(side);
  // Looked up in the model by uid rather than read from `card`: a clone is reckoned with the
  // states of the card in the model.
  const States& own = StatesOf(side, card.Id);
  const auto sum = [](const States* buffs, std::string_view key, int type) {
    return buffs ? PvpBuffController::GetBuffValueAdd(*buffs, StateType::AddSuffix(key, type)) : 0;
  };
  const States* hero = role ? &role->Buffs : nullptr;
  const States* all = team ? &team->Buffs : nullptr;
  const int type = card.CfgSkillType;
  const float first[] = {sum(&own, StateType::Cost, type),     sum(&own, StateType::Cost, 0),
                         sum(hero, StateType::Cost, type),     sum(hero, StateType::Cost, 0),
                         sum(all, StateType::Cost, type),      sum(all, StateType::Cost, 0),
                         sum(&own, StateType::LateCost, type), sum(&own, StateType::LateCost, 0),
                         sum(all, StateType::LateCost, type),  sum(all, StateType::LateCost, 0)};
  // What the hero adds counts from there on: a card that has become free may cost something again.
  const float second[] = {sum(hero, StateType::LateCost, type), sum(hero, StateType::LateCost, 0)};
  // The floor at 0 is applied between the two steps. With ServerPower 2, -3 in the first and +1 in
  // the second the card costs 0 and then 1; in a single sum it would stay at 0.
  const int cost = GetBuffValueResult(static_cast<float>(card.ServerPower), first);
  return card.Power = GetBuffValueResult(static_cast<float>(cost), second);
}

}  // namespace Game
