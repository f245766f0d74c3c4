#pragma once

#include "engine/core/event.h"

// What happens to the player's lineups.

namespace Game {

/// The server has stored one, or a forgotten talent has left them all.
inline constexpr engine::Event<> kLineupSaved{"TeamLineupModel.OnSaveTeamLineup"};
/// The editor has saved and closed.
inline constexpr engine::Event<> kLineupEdited{"TeamLineupModel.OnEventExitAndSaveTeamLineup"};
/// The current one has changed here; the server knows nothing of it yet.
inline constexpr engine::Event<> kLineupChanged{"TeamLineupModel.OnRefreshTeamLineup"};
/// Its cards have changed places.
inline constexpr engine::Event<> kLineupCardsMoved{"TeamLineupModel.OnRefreshTeamLineupCardColor"};
/// Another one has become current, or it has a new name.
inline constexpr engine::Event<> kLineupSwitched{"TeamLineupModel.OnRefreshTeamLineMainUI"};

}  // namespace Game
