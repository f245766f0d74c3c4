#pragma once

#include <random>

#include "sandbox/battle/room.h"

namespace Protocol {
class Player;
}

namespace sandbox::battle {

/// A player with one of his ordinary lineups, as strong as its cards are now; -1: the lineup in use.
Room::Guest GuestOf(const Protocol::Player& player, int lineup = -1);

constexpr int kEasyWins = 5;   // until then only gentle rivals come, and bring three heroes
constexpr int kSeasoned = 20;  // wins

/// A rival about as strong as the player: heroes and equipment of the same levels, as much of it and as many
/// items. His first ones are gentle; later ones play the better, the more of his latest battles he has won.
/// `row` of Cfg_ArenaNPC_Json; 0: any.
Room::Guest RivalFor(const Room::Guest& player, const Tables& tables, std::mt19937& random,
                     int wins = kSeasoned, int row = 0);

/// Both play with cards of the same level, the highest that either of them brings. That of items is their
/// player's.
void MakeEven(std::array<Room::Guest, 2>& guests);

}  // namespace sandbox::battle
