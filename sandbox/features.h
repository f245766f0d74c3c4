#pragma once

namespace Protocol {
class Player;
}

namespace sandbox {

class GameServer;
class Sandbox;
class Tables;

// Each feature adds its messages to the game server. They live beside each other: login.cpp ...

void ServeLogin(GameServer& server);
void ServeBattles(Sandbox& servers);

/// What a new player starts with.
void StartPlayer(Protocol::Player& player, const Tables& tables);

}  // namespace sandbox
