#pragma once

namespace sandbox {

class Tables;

/// The rank of so many points in the ladder of a battle type, from 1.
int RankFor(const Tables& tables, int battle_type, int points);

}  // namespace sandbox
