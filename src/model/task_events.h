#pragma once

#include "engine/core/event.h"

// The season pass and the activities have changed.

namespace Game {

inline constexpr engine::Event<> kWarOrderExpChanged{"ActiveTaskController.OnRefreshTotalExp"};
/// Another number of its rewards can be claimed.
inline constexpr engine::Event<> kWarOrderMarksChanged{"ActiveTaskController.OnRedPointRefresh"};
/// What was won flies to the pass: its panel first shows what it did before.
inline constexpr engine::Event<> kWarOrderShowsBefore{"MainUIController.OnResetTaskProgressEvent"};
/// It stands above this sorting order while things fly to it.
inline constexpr engine::Event<int> kWarOrderLifted{"MainUIController.RefreshTaskEvent"};

/// They have arrived there. With a value: what the flight says of them.
inline constexpr engine::Event<> kWarOrderGains{"PlayerController.RefreshPlayerCheese"};

inline constexpr engine::Event<> kActivitiesChanged{"ActiveTaskController.RefreshActivity"};

}  // namespace Game
