#include <google/protobuf/any.pb.h>

#include <map>
#include <random>
#include <set>

#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/fight_controller.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "sandbox/battle/balance.h"
#include "sandbox/battle/rules.h"
#include "sandbox/battle/stream.h"
#include "sandbox/battle/think.h"
#include "sandbox/tables.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/no_pictures.h"

namespace {

using namespace Game;
using PVP::SceneState;
namespace server = sandbox::battle;

/// What both sides know of a battle, as texts: easy to compare, easy to read when they differ.
using Knowledge = std::map<std::string, std::string>;

/// A client without pictures takes part in battles of the stand-in server.
class ServerBattles : public BattleStage {
 protected:
  static const server::Rules& Rules() {
    static const server::Rules rules{sandbox::Tables(Data())};
    return rules;
  }

  Knowledge ServerKnows(const server::Battle& now) const {
    Knowledge known;
    for (int cell = 0; cell < server::kCells; ++cell) {
      const server::Hero& hero = now.heroes[cell];
      if (!hero.id) continue;
      std::multiset<std::string> states;
      for (const server::State& state : hero.states)
        states.insert(fmt::format("{}x{}", Rules().state(state).id, state.stacks));
      known[stream.CellId(now, cell)] =
          fmt::format("health {}/{} shield {} anger {} attack {} states {}", hero.health,
                      server::FullHealth(Rules(), hero), server::ShieldOf(Rules(), hero), hero.anger,
                      server::Attack(Rules(), hero), fmt::join(states, " "));
    }
    for (int side = 0; side < 2; ++side) {
      std::set<std::string> hand;
      for (const server::Card& card : now.sides[side].hand)
        hand.insert(fmt::format("skill{} for {}", card.uid, server::Cost(Rules(), now, card)));
      known[stream.seat(side).id] = fmt::format("mana {} library {} hand {}", now.sides[side].mana,
                                                now.sides[side].library.size(), fmt::join(hand, ", "));
    }
    known["turn"] = fmt::format("{} of {}", now.half_rounds, stream.seat(now.turn).id);
    return known;
  }

  Knowledge ClientKnows() const {
    Knowledge known;
    for (const PVP::RolePtr& role : battle.GetAllRoles()) {
      std::multiset<std::string> states;
      for (const PVP::StatePtr& state : role->Buffs)
        states.insert(fmt::format("{}x{}", state->StateCfgId, state->NowStack));
      known[role->CellId] =
          fmt::format("health {}/{} shield {} anger {} attack {} states {}", role->CurHp, role->MaxHp(),
                      static_cast<int>(role->GetBuffValueAdd("LE18")), role->Anger,
                      PvpNCardController::GetAtkValueAdd(role->Atk(), *role), fmt::join(states, " "));
      EXPECT_EQ(role->IsAlive(), role->CurHp > 0) << role->CellId;
    }
    for (const PVP::TeamPtr& team : battle.teamList) {
      const PVP::TeamType side = battle.SideOf(team->TeamId);
      std::set<std::string> hand;
      for (const PVP::CardPtr& card : cards.GetCards(side))
        hand.insert(fmt::format("{} for {}", card->Id,
                                Singleton<PvpCardBuffController>::Ref().ResetCardPower(*card, side)));
      known[team->TeamId] =
          fmt::format("mana {} library {} hand {}", team->Mananow, team->CardNum, fmt::join(hand, ", "));
      EXPECT_EQ(team->CardNum, team->CardLibraryNum);
      if (side == PVP::TeamType::My)
        EXPECT_EQ(team->CardNum, static_cast<int>(team->cardLibraryDatas().size()));
    }
    known["turn"] = fmt::format("{} of {}", battle.halfRoundNum + 1, battle.CheckTurnMe() ? "10001" : "101");
    return known;
  }

  void Hear(const server::Battle& after, const server::Events& events) {
    server::Stream::Packed packed;
    stream.Tell(after, events, packed);
    fight.RecvPBFrameMsg(packed);
  }
  void Enter(const server::Battle& now) {
    Singleton<BattleReconnectController>::Ref().DoBattleReconnect(
        stream.Snapshot(now, server::Stream::Road::Again, 0));
  }
  void Watch(int most_frames = 500) {
    for (int frames = 0; frames < most_frames; ++frames) {
      Step(1, 0.5f);
      states->Update();
      if (!Singleton<FightModel>::Ref().HasFrameMsg() && states->GetState() == SceneState::PostMsg) return;
    }
    if (most_frames == 500)
      ADD_FAILURE() << "the replay stands still in state " << static_cast<int>(states->GetState());
  }

  /// From the opening hands until somebody has won. False at the first difference.
  bool Follow(unsigned seed) {
    std::mt19937 random(seed);
    const auto any = [&](size_t count) {
      return std::uniform_int_distribution<size_t>(0, count - 1)(random);
    };
    const int first = static_cast<int>(seed % 2);
    server::Battle now = server::Begin(Rules(),
                                       {server::AnyLineup(Rules(), random, 1 + static_cast<int>(seed) % 5),
                                        server::AnyLineup(Rules(), random, 1 + static_cast<int>(seed) % 5)},
                                       seed, first);
    const auto act = [&](const server::Intention& wish) {
      EXPECT_EQ(server::Refusal(Rules(), now, wish), 0);
      server::Events events;
      now = server::Apply(Rules(), now, wish, &events);
      return events;
    };

    battle.ClearAllBattle();
    fight.ExitFight();
    states->SetState(SceneState::PostMsg, false);
    Singleton<PvpSceneController>::Ref().ProcressEvent1111(
        stream.Snapshot(now, server::Stream::Road::New, 0));
    Singleton<PvpNCardController>::Ref().Start();
    Singleton<PvpInitCardController>::Ref().InitCards();
    for (const int8_t side : {1, 0}) {
      server::Intention exchange{.kind = server::Intention::Kind::Exchange, .side = side};
      for (const server::Card& card : now.sides[side].hand)
        if (any(2)) exchange.cards.push_back(card.uid);
      Hear(now, act(exchange));
      Watch();
    }

    std::vector<server::Intention> choices;
    for (int plays = 0; now.phase != server::Phase::Over && plays < 400; ++plays) {
      server::Choices(Rules(), now, choices);
      const server::Intention wish = choices[any(choices.size())];
      const server::Events events = act(wish);
      Hear(now, events);
      // The connection is lost in the middle of it. (Who comes back takes it that he has begun.)
      if (first == 0 && any(20) == 0) {
        Watch(static_cast<int>(any(4)));
        Enter(now);
      }
      Watch();
      const Knowledge truth = ServerKnows(now);
      const Knowledge seen = ClientKnows();
      for (const auto& [who, what] : truth) {
        const auto found = seen.find(who);
        EXPECT_EQ(found == seen.end() ? "" : found->second, what) << who;
      }
      if (!HasFailure()) continue;
      ADD_FAILURE() << "seed " << seed << ", play " << plays << ": kind " << static_cast<int>(wish.kind)
                    << " card " << wish.card << " of side " << static_cast<int>(wish.side);
      return false;
    }
    return true;
  }

  server::Stream stream{Rules(), {server::Seat{.id = "10001"}, server::Seat{.id = "101", .is_rival = true}}};
  FightController& fight = Singleton<FightController>::Ref();
  NoPictures stage;
  PVP::SceneStates* states = stage.states;
};

TEST_F(ServerBattles, TheClientKnowsWhatTheServerKnows) {
  for (unsigned seed = 1; seed <= 60; ++seed)
    if (!Follow(seed)) break;
}

}  // namespace
