#pragma once

#include <string_view>

namespace Game {

/// What is forgotten when a battle is left, in the fixed order that battle_end.cpp keeps. A class enters
/// itself in its own source file:
///
///   static const AtBattleEnd kForget("PvpHistoryCardController",
///                                    [] { Singleton<PvpHistoryCardController>::Ref().Clear(); });
struct AtBattleEnd {
  using Step = void (*)();
  AtBattleEnd(std::string_view name, Step clear);
  static void Run();
};

}  // namespace Game
