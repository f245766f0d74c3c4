#include "sandbox/sandbox.h"

#include "sandbox/awards.h"
#include "sandbox/features.h"

namespace sandbox {

Sandbox::Sandbox() : Sandbox(Options()) {}

Sandbox::Sandbox(const Options& options)
    : battle_times(options.battle_times),
      tables(options.data),
      accounts(options.accounts, [this](Protocol::Player& player) { StartPlayer(player, tables); }),
      game(loop, options.game_port, accounts),
      centre(loop, options.web_port, accounts, options.data) {
  loop.Do([this, welcome = options.welcome] {
    centre.answers.gamePort = game.Port();
    ServeLogin(game);
    ServeBattles(*this);
    if (welcome) game.on_login = [this](Session& session) { WelcomeSoon(*this, session); };
  });
}

}  // namespace sandbox
