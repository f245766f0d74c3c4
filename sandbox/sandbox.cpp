/*
 * Builds the servers member by member and then, as one task on the loop, fills and opens them.
 * Functions handed to `Serves` objects gather in one list, which each new sandbox runs over
 * itself. Clients are let in last, once features, battles and prepared accounts are in place and
 * the store has been committed.
 */
#include "sandbox/sandbox.h"

#include <utility>
#include <vector>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/player/rich_player.h"
#include "sandbox/player/start_player.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"

namespace sandbox {

namespace {

std::vector<std::function<void(Sandbox&)>>& Features() {
  // Made at the first call, so that a `Serves` built during static initialisation finds the list
  // ready, whichever source file comes first.
  static std::vector<std::function<void(Sandbox&)>> features;
  return features;
}

}  // namespace

Serves::Serves(std::function<void(Sandbox&)> add) {
  Features().push_back(std::move(add));
}
void Serves::All(Sandbox& servers) {
  for (const auto& add : Features()) add(servers);
}

Sandbox::Sandbox() : Sandbox(Options()) {}

Sandbox::Sandbox(const Options& options)
    : welcomes(options.welcome),
      battle_times(options.battle_times),
      clock(loop, options.midnight, options.clock_stands_at),
      tables(options.data),
      store(options.accounts),
      accounts(store,
               [this, options](SavedAccount& account) {
                 // Runs when a new name enters, and needs `tables` and `clock`, which are declared
                 // before `accounts`.
                 StartPlayer(account, tables, clock.Now());
                 if (options.tutorial) BeginWithTutorial(*account.mutable_player());
               }),
      game(loop, clock, options.game_port, accounts, store),
      centre(loop, clock, options.web_port, accounts, store, options.data),
      battles(std::make_shared<Battles>(*this)) {
  loop.Do([&] {
    centre.answers.gamePort = game.Port();
    if (!options.release.empty()) centre.Offer(MakeRelease(options.data, options.release));
    Serves::All(*this);
    battles->GoOn();
    for (const std::string& name : options.rich) MakeRich(name);
    if (options.prepare) options.prepare(*this);
    store.Commit();
    game.LetIn();
    centre.LetIn();
  });
}

void Sandbox::MakeRich(const std::string& name) {
  // Without this, `Enter` would return the known account and it would be changed.
  if (accounts.Find(name)) return;
  Change::Make(*this, accounts.Enter(name).player->actinfo().userid(), sandbox::MakeRich);
}

}  // namespace sandbox
