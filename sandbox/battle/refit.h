#pragma once

#include <array>

#include "sandbox/battle/rules.h"

/// What a player may change in the middle of a trial. The battle stays possible: nobody has more health than
/// he can, no card exists twice.
namespace sandbox::battle {

/// Another piece of equipment for a hero.
void Equip(const Rules& rules, Battle& battle, int cell, int equipment, int level);
/// Another talent; 0: none. The card that it brings comes into the hand.
void Teach(const Rules& rules, Battle& battle, int cell, int talent);
/// An item's card comes into the hand. False when there is no such card, or no room.
bool Hand(const Rules& rules, Battle& battle, int side, int item);
/// Heroes of a side change places: the one at place `order[i]` goes to place i.
void Rearrange(Battle& battle, int side, const std::array<int, kPlaces>& order);

}  // namespace sandbox::battle
