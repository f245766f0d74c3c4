#pragma once

#include <random>

#include "sandbox/battle/rules.h"

/// Any four heroes with equipment, talents and two items. Twenty heroes, twelve pieces of equipment and eight
/// items there are; unknown ones would be left out.
inline sandbox::battle::Lineup SomeLineup(std::mt19937& random, int level) {
  const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  sandbox::battle::Lineup lineup{.player_level = level * 3};
  const int first = any(20);
  for (int place = 0; place < sandbox::battle::kPlaces; ++place) {
    sandbox::battle::Member& member = lineup.members[place];
    member.hero = 1001 + (first + place * (1 + any(5))) % 20;
    member.level = member.equipment_level = level;
    member.equipment = 2001 + any(12);
    member.talent = member.hero * 10 + 1 + any(2);
  }
  lineup.items = {3001 + any(4), 3005 + any(4)};
  return lineup;
}
