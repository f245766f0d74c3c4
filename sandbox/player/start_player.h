#pragma once

#include <vector>

namespace Protocol {
class Player;
}

namespace sandbox {

class SavedAccount;
class Tables;

/// What a new player starts with: four heroes, their equipment, two items, and all lineups made of them.
void StartPlayer(SavedAccount& account, const Tables& tables, int now);

/// The four acts of the tutorial come first, then he chooses his name.
void BeginWithTutorial(Protocol::Player& player);
bool IsInTutorial(const Protocol::Player& player);
constexpr int kTutorialDone = 5;  // its record: the acts have 1 to 4

/// Gives an older account what it lacks of that, and everybody what a new day brings.
void Complete(SavedAccount& account, const Tables& tables, int now);

/// Lineups, each with four heroes and two items.
constexpr int kOrdinary = 1;                   // kind of lineup
constexpr int kLineups = 7, kFreeLineups = 5;  // the others are for those with a season ticket
constexpr int kHeroPlaces = 4, kItemPlaces = 2;

/// The season of the war order that runs now, or the nearest one.
int SeasonAt(const Tables& tables, int now);

/// The emojis, the card back and the stage piece that everybody has.
std::vector<int> FirstCollection(const Tables& tables);

}  // namespace sandbox
