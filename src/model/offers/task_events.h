#pragma once

#include <memory>

#include "engine/core/event.h"

// The season ticket, its tasks and the activities have changed.

namespace Protocol {
class response2065;
}

namespace Game {

inline constexpr engine::Event<> kWarOrderTold{"Rsp2061"};
/// A level's reward is the player's: the level, and its row (ActiveTaskModel::AwardType).
inline constexpr engine::Event<int, int> kLevelRewardTaken{"Rsp2064"};
/// The same for one that he chose, or that lay in a box. Whoever hears it shows it.
inline constexpr engine::Event<std::shared_ptr<const Protocol::response2065>> kLevelRewardChosen{"Rsp2065"};
inline constexpr engine::Event<> kWarOrderPaid{"Rsp2066"};
inline constexpr engine::Event<> kWarOrderTasksTold{"Rsp2068"};
inline constexpr engine::Event<> kWarOrderTaskDone{"Rsp2069"};  // its award is the player's
inline constexpr engine::Event<> kLevelBought{"Rsp2070"};
inline constexpr engine::Event<> kExtraAwardTaken{"Rsp2072"};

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
/// An award of this activity is the player's.
inline constexpr engine::Event<int> kActivityAwardTaken{"AtiveTaskController.RefreshActivityAward"};
inline constexpr engine::Event<> kSignInChanged{"ActiveTaskController.OnRefreshSignData"};
inline constexpr engine::Event<> kSignInMarksChanged{"ActiveTaskController.OnRedPointSign"};
inline constexpr engine::Event<> kReturnAwardTaken{"Rsp2510"};

}  // namespace Game
