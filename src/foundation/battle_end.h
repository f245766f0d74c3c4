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

/// What only this client knows of a battle, and goes on showing, outlives the end above: after a lost line
/// the same battle is built anew. It is forgotten, in any order, when another one begins:
///
///   static const AtNewBattle kNobodyFell([] { Battle().Falls.clear(); });
struct AtNewBattle {
  explicit AtNewBattle(AtBattleEnd::Step forget);
  static void Run();
};

}  // namespace Game
