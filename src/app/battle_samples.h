#pragma once

#include <functional>
#include <map>
#include <string>

namespace Game {

/// A battle in my fifth turn, with eight heroes, built from a start message: for pictures and tests of single parts.
/// No scene, no pictures yet. `cards` in my hand, seven in the rival's.
void BeginSampleBattle(int cards = 10);
/// Where the cards of both hands lie when there is no HUD, below the canvas of the layers; and the cards there.
void LaySampleHands();

/// Pictures of the parts of a battle, by the key of their template.
std::map<std::string, std::function<void()>> BattleSamples();
std::map<std::string, std::function<void()>> HeroSamples();

}  // namespace Game
