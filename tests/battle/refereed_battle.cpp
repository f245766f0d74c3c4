/*
 * Plays a battle by the server's rules and lets the client's picture of it be compared with the
 * truth. The constructor draws both lineups from the seed, Do moves the state on and packs what
 * the stream tells of it, and Snapshot gives the whole state to someone who joins. Knows and
 * ClientKnows describe both sides in the same words under the same keys, so Differences can
 * compare plain text. A change to the wording of one therefore has to be made in the other too.
 */
#include "tests/battle/refereed_battle.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <google/protobuf/any.pb.h>

#include <set>
#include <stdexcept>

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/collectable_tables.h"
#include "foundation/singleton.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "sandbox/battle/balance.h"

namespace server = sandbox::battle;

/// A card back, and the letter of the fallen.
static std::vector<int> Collection() {
  // The first loop takes one item and the second adds one if exactly one is there. Without any
  // card back the second loop would add nothing either.
  std::vector<int> items;
  for (const auto& [id, row] : Game::Cfg_CardBack_JsonReader::DataInFile())
    if (items.empty()) items.push_back(row.activeItem);
  for (const auto& [id, row] : Game::Cfg_Monument_JsonReader::DataInFile())
    if (items.size() == 1) items.push_back(row.activeItem);
  return items;
}

static std::string NewId() {
  // Counts on for as long as the process runs, so battles made one after another have different
  // ids.
  static int last = 0;
  return std::to_string(++last);
}

RefereedBattle::RefereedBattle(const server::Rules& rules, unsigned seed)
    : id(NewId()),
      rules(rules),
      stream(rules, {server::Seat{.id = "10001", .collects = Collection()},
                     server::Seat{.id = "101", .is_ai = true, .collects = Collection()}}),
      random(seed) {
  // The seed decides level and first side: 7 gives level 3 and side 1. The lineups are drawn from
  // one random source, mine first, so another order of the draws would change the battle that
  // belongs to a seed.
  const int level = 1 + static_cast<int>(seed % 5);
  const server::Lineup mine = server::AnyLineup(rules, random, level);
  const server::Lineup theirs = server::AnyLineup(rules, random, level);
  now = server::Begin(rules, {mine, theirs}, seed, static_cast<int>(seed % 2));
}

RefereedBattle::Packed RefereedBattle::Do(const Intention& wish) {
  // A refused wish throws before anything is changed, so the state and the stream stay as they
  // were.
  if (const int refused = server::Refusal(rules, now, wish))
    throw std::logic_error(fmt::format("The rules refuse it: {}", refused));
  server::Events events;
  now = server::Apply(rules, now, wish, &events);
  Packed packed;
  // The stream is told after the state has been replaced, so it describes the events beside the
  // new state.
  stream.Tell(now, events, packed);
  return packed;
}

RefereedBattle::Intention RefereedBattle::AnyExchange(int side) {
  Intention exchange{.kind = Intention::Kind::Exchange, .side = static_cast<int8_t>(side)};
  // The dice are thrown for each card, so the exchange may hold anything from no card to the whole
  // hand.
  for (const server::Card& card : now.sides[side].hand)
    if (Any(2)) exchange.cards.push_back(card.uid);
  return exchange;
}

RefereedBattle::Intention RefereedBattle::AnyPlay() {
  // The list must not come back empty, as there is no valid index to draw from zero choices.
  server::Choices(rules, now, choices_);
  return choices_[Any(choices_.size())];
}

Protocol::response1111 RefereedBattle::Snapshot(Join join, int ends) const {
  Protocol::response1111 start = stream.Snapshot(now, join, ends);
  start.set_battleid(id);
  return start;
}

Knowledge RefereedBattle::Knows() const {
  Knowledge known;
  for (int cell = 0; cell < server::kCells; ++cell) {
    const server::Hero& hero = now.heroes[cell];
    // An empty cell gets no entry and so takes no part in the comparison.
    if (!hero.id) continue;
    // Sorted, so that the order in which states came does not matter, and a multiset, so that two
    // alike are both kept.
    std::multiset<std::string> states;
    for (const server::State& state : hero.states)
      states.insert(fmt::format("{}x{} for {}", rules.state(state).id, state.stacks,
                                server::TurnsLeft(rules, now, cell, state)));
    known[stream.CellId(now, cell)] = fmt::format(
        "{} health {}/{} shield {} anger {} attack {} states {}", hero.Stands() ? "stands" : "fallen",
        hero.health, server::FullHealth(rules, hero), server::ShieldOf(rules, hero), hero.anger,
        server::Attack(rules, hero), fmt::join(states, " "));
  }
  for (int side = 0; side < 2; ++side) {
    std::set<std::string> hand;
    // The prefix makes the uid read like the card id on the client: uid 7 at a cost of 2 becomes
    // "skill7 for 2".
    for (const server::Card& card : now.sides[side].hand)
      hand.insert(fmt::format("skill{} for {}", card.uid, server::Cost(rules, now, card)));
    known[stream.seat(side).id] =
        fmt::format("mana {} of {} library {} hand {}", now.sides[side].mana, now.sides[side].most_mana,
                    now.sides[side].library.size(), fmt::join(hand, ", "));
  }
  known["my library"] = std::to_string(now.sides[0].library.size());
  known["turn"] = stream.seat(now.turn).id;
  known["half rounds"] = std::to_string(now.half_rounds);
  return known;
}

Knowledge ClientKnows() {
  using namespace Game;
  const PvpSceneModel& battle = Battle();
  Knowledge known;
  for (const PVP::RolePtr& role : battle.GetAllRoles()) {
    std::multiset<std::string> states;
    for (const PVP::StatePtr& state : role->Buffs)
      states.insert(fmt::format("{}x{} for {}", state->StateCfgId, state->NowStack, state->NowDuration));
    known[role->CellId] = fmt::format(
        "{} health {}/{} shield {} anger {} attack {} states {}", role->IsAlive() ? "stands" : "fallen",
        role->CurHp, role->MaxHp(), static_cast<int>(role->GetBuffValueAdd("LE18")), role->Anger,
        PvpNCardController::GetAtkValueAdd(role->Atk(), *role), fmt::join(states, " "));
  }
  for (const PVP::TeamPtr& team : battle.teamList) {
    const PVP::TeamType side = battle.SideOf(team->TeamId);
    std::set<std::string> hand;
    for (const PVP::CardPtr& card : Cards().GetCards(side))
      hand.insert(fmt::format("{} for {}", card->Id,
                              Singleton<PvpCardBuffController>::Ref().ResetCardPower(*card, side)));
    // The client keeps two counts of the library. If they disagree, both are written, as in "12 or
    // 11", which cannot equal the server's single number and so appears as a difference.
    known[team->TeamId] = fmt::format("mana {} of {} library {} hand {}", team->Mananow, team->Manamax,
                                      team->CardNum == team->CardLibraryNum
                                          ? std::to_string(team->CardNum)
                                          : fmt::format("{} or {}", team->CardNum, team->CardLibraryNum),
                                      fmt::join(hand, ", "));
    if (side == PVP::TeamType::My) known["my library"] = std::to_string(team->cardLibraryDatas().size());
  }
  // These are the ids given to the two seats in the constructor.
  known["turn"] = battle.CheckTurnMe() ? "10001" : "101";
  // The client's count is one behind the server's, so 4 here stands for 5 there.
  known["half rounds"] = std::to_string(battle.halfRoundNum + 1);
  return known;
}

std::string Differences(const Knowledge& server, const Knowledge& client) {
  std::string text;
  // Goes by the server's keys: one that the client lacks is reported as unknown, one that only the
  // client has is not reported. An empty text means that both agree on what the server knows.
  for (const auto& [who, truth] : server) {
    const auto seen = client.find(who);
    const std::string told = seen == client.end() ? "unknown" : seen->second;
    if (told != truth) text += fmt::format("{}\n  server: {}\n  client: {}\n", who, truth, told);
  }
  return text;
}
