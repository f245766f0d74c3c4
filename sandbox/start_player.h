#pragma once

#include <vector>

namespace Protocol {
class Player;
}

namespace sandbox {

class Tables;

/// What a new player starts with: four heroes, their equipment, two items, and all lineups made of them.
void StartPlayer(Protocol::Player& player, const Tables& tables);

/// Gives an older account what it lacks of that. True when something was missing.
bool Complete(Protocol::Player& player, const Tables& tables);

/// The emojis, the card back and the stage piece that everybody has.
std::vector<int> FirstCollection(const Tables& tables);

}  // namespace sandbox
