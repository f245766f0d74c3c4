#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "sandbox/battle/times.h"
#include "sandbox/servers/accounts.h"
#include "sandbox/servers/clock.h"
#include "sandbox/servers/game_server.h"
#include "sandbox/servers/store.h"
#include "sandbox/servers/user_centre.h"
#include "sandbox/tables.h"

namespace sandbox {

class Battles;

/// All servers that the game needs, on this machine only: user centre and resource server over HTTP, game
/// server over TCP.
class Sandbox {
 public:
  struct Options {
    uint16_t web_port = 0;  // 0: any free one
    uint16_t game_port = 0;
    std::filesystem::path data;      // the packed assets: the tables, and what the resource server hands out
    std::filesystem::path accounts;  // empty: in memory
    bool welcome = false;            // with a present, soon after the first login
    bool tutorial = false;           // new players learn the game before they see the lobby
    std::string release;             // offers an update of the game to this version
    std::vector<std::string> rich;   // names of players who have something to show on every screen
    battle::Times battle_times;
    Clock::Place midnight = Clock::Place::Greenwich;
    int clock_stands_at = 0;                // see Clock
    std::function<void(Sandbox&)> prepare;  // before anybody comes in
  };
  Sandbox();
  explicit Sandbox(const Options& options);
  ~Sandbox() { loop.Stop(); }

  /// A new player of this name, with something to show on every screen. Who is known already stays as he is.
  /// On the loop only.
  void MakeRich(const std::string& name);

  const bool welcomes;
  battle::Times battle_times;  // of the next battle
  Loop loop;
  Clock clock;
  Tables tables;
  Store store;
  Accounts accounts;
  GameServer game;
  UserCentre centre;
  std::shared_ptr<Battles> battles;
};

}  // namespace sandbox
