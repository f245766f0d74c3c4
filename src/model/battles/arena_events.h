#pragma once

#include "engine/core/event.h"

// The rated modes, the star road and the entry to the draft are others than before.

namespace Game {

/// The server has told how the player stands in them.
inline constexpr engine::Event<> kArenaTold{"Rsp1441"};
/// Another day has begun while he is here: with other cards to draft from, and others at the top of the
/// lists.
inline constexpr engine::Event<> kArenaDayBegan{"PeakModel.DayBegan"};
/// Battles have brought stars: a reward of the road may be due.
inline constexpr engine::Event<> kStarsWon{"UILobbyMainLayer.StarRewardRedPointEvent"};
/// A reward of the star road is the player's; the second: one that he chose.
inline constexpr engine::Event<> kStarRewardTaken{"Rsp1446"};
inline constexpr engine::Event<> kStarRewardChosen{"Rsp1447"};
/// A season's.
inline constexpr engine::Event<> kSeasonRewardTaken{"Rsp1449"};
/// Another number of free ranked battles.
inline constexpr engine::Event<> kFreeBattlesTold{"Rsp1450"};
inline constexpr engine::Event<> kDraftEntryBought{"Rsp1451"};
inline constexpr engine::Event<> kDraftRunEnded{"Rsp1452"};

}  // namespace Game
