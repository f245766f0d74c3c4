#pragma once

namespace Protocol {
class Player;
}

namespace sandbox {

class Tables;

/// What a new player starts with: four heroes, their equipment, two items, and all lineups made of them.
void StartPlayer(Protocol::Player& player, const Tables& tables);

/// Gives an older account what it lacks of that. True when something was missing.
bool Complete(Protocol::Player& player, const Tables& tables);

}  // namespace sandbox
