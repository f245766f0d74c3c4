#pragma once

#include <string>

namespace Game {

/// The player, as far as reports and prices need to know him. The model of the player answers; before the
/// first login there is nobody.
struct WhoPlays {
  int userId = 0;
  std::string nickname;
  int level = 0, vipLevel = 0;

  static WhoPlays Now();
  static void AnsweredBy(WhoPlays (*answer)());
  /// Where his device says that he is.
  static inline std::string CountryCode = "US";
};

}  // namespace Game
