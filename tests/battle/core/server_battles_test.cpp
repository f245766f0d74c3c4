/*
 * Lets a sandbox server and a client play the same battles and compares what the two know after
 * each play. Follow resets the client, loads the server's snapshot, deals the opening hands and
 * then sends one play at a time through Hear, while Watch runs frames until the replay rests. The
 * comparison needs that rest, since the client's model lags behind while events are waiting.
 */
#include <google/protobuf/any.pb.h>

#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/fight_controller.h"
#include "battle/core/fight_model.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "sandbox/tables.h"
#include "tests/battle/battle_stage.h"
#include "tests/battle/no_pictures.h"
#include "tests/battle/refereed_battle.h"

namespace {

using namespace Game;
using PVP::SceneState;
namespace server = sandbox::battle;

/// A client without pictures takes part in battles of the stand-in server.
class ServerBattles : public BattleStage {
 protected:
  static const server::Rules& Rules() {
    // Built at the first call and shared by all battles, so the tables are read once.
    static const server::Rules rules{sandbox::Tables(Data())};
    return rules;
  }

  void Hear(const RefereedBattle::Packed& told) {
    battle.IsTv ? fight.RecvPBFrameMsgTv(told) : fight.RecvPBFrameMsg(told);
  }
  void Watch(int most_frames = 500) {
    for (int frames = 0; frames < most_frames; ++frames) {
      Step(1, 0.5f);
      states->Update();
      if (!Singleton<FightModel>::Ref().HasFrameMsg() && states->GetState() == SceneState::PostMsg) return;
    }
    // Only the full limit counts as a standstill. A shorter one is meant to stop midway, as Follow
    // does before a reconnect.
    if (most_frames == 500)
      ADD_FAILURE() << "the replay stands still in state " << static_cast<int>(states->GetState());
  }

  /// From the opening hands until somebody has won. False at the first difference.
  bool Follow(unsigned seed, bool is_recorded) {
    RefereedBattle server(Rules(), seed);
    battle.ClearAllBattle();
    fight.ExitFight();
    states->SetState(SceneState::PostMsg, false);
    battle.IsTv = is_recorded;
    battle.WatcherUserID = 10001;
    Singleton<PvpSceneController>::Ref().ProcressEvent1111(server.Snapshot(server::Stream::Join::New));
    Singleton<PvpNCardController>::Ref().Start();
    Singleton<PvpInitCardController>::Ref().InitCards();
    for (const int side : {1, 0}) {
      Hear(server.Do(server.AnyExchange(side)));
      Watch();
    }
    for (int plays = 0; !server.IsOver() && plays < 400; ++plays) {
      const server::Intention wish = server.AnyPlay();
      Hear(server.Do(wish));
      // The connection is lost in the middle of it.
      if (!is_recorded && server.Any(20) == 0) {
        // Runs a few frames at most, so the snapshot can arrive while events of the last play are
        // still waiting.
        Watch(static_cast<int>(server.Any(4)));
        Singleton<BattleReconnectController>::Ref().DoBattleReconnect(
            server.Snapshot(server::Stream::Join::Again));
      }
      Watch();
      EXPECT_EQ(Differences(server.Knows(), ClientKnows()), "");
      if (!HasFailure()) continue;
      ADD_FAILURE() << "seed " << seed << ", play " << plays << ": kind " << static_cast<int>(wish.kind)
                    << " card " << wish.card << " of side " << static_cast<int>(wish.side);
      return false;
    }
    return true;
  }

  FightController& fight = Singleton<FightController>::Ref();
  NoPictures stage;
  PVP::SceneStates* states = stage.states;
};

TEST_F(ServerBattles, TheClientKnowsWhatTheServerKnows) {
  // Seeds 4, 8, 12 and so on are played as recorded battles, which take the other way through Hear
  // and lose no connection.
  for (unsigned seed = 1; seed <= 200; ++seed)
    if (!Follow(seed, /*is_recorded=*/seed % 4 == 0)) break;
}

}  // namespace
