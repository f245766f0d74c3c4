#pragma once

namespace Protocol {
class Player;
}

namespace sandbox {

class GameServer;
class Tables;

// Each feature adds its messages to the game server. They live beside each other: login.cpp ...

void ServeLogin(GameServer& server);

/// What a new player starts with.
void StartPlayer(Protocol::Player& player, const Tables& tables);

}  // namespace sandbox
