#pragma once

#include <string>

namespace Game {

struct Cfg_ActiveReward_JsonData;

/// What a level of the season ticket brings, for the tip beside it: also what is inside of a trunk, and what
/// there is to choose from.
std::string WordsFor(const Cfg_ActiveReward_JsonData& reward);

}  // namespace Game
