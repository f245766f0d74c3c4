#pragma once

#include <string>

namespace Protocol {
class Friend;
}

namespace Game {

/// What the player knows of another one.
struct Social {
  enum class Relationship { None, Fans, Concerned, Followed };  // Fans: I follow him; Followed: he follows me

  Social() = default;  // nobody
  explicit Social(const Protocol::Friend& record);

  int userId = 0;
  std::string name;
  Relationship relationshipState = Relationship::None;
};

}  // namespace Game
