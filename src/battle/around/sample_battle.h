#pragma once

#include <string>

namespace Protocol {
class BCard;
}

namespace Game {

/// A battle in my fifth turn, with eight heroes, built from a start message: for pictures and tests of single
/// parts. No scene, no pictures yet. `cards` in my hand, seven in the rival's.
void BeginSampleBattle(int cards = 10);
/// Where the cards of both hands lie when there is no HUD, below the canvas of the layers; and the cards
/// there.
void LaySampleHands();
/// The cards where the battle's screen has its hands.
void ShowSampleHands();
/// A new card, as the server tells of it.
Protocol::BCard SampleCard(int id, int number, const std::string& team);

}  // namespace Game
