#pragma once

#include <string>

namespace Protocol {
class Player;
}

namespace sandbox {

class Sandbox;
class Tables;

/// As much of a name as fits, in any alphabet.
std::string ShortName(const Tables& tables, const std::string& name);
/// For one who comes for the first time: the name that he has typed, or the other one when that is taken.
/// What others have, too, gets a number.
std::string FirstName(Sandbox& servers, const Protocol::Player& player, const std::string& other);
bool IsTaken(Sandbox& servers, const std::string& name, const Protocol::Player& but);

}  // namespace sandbox
