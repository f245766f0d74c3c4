#pragma once

namespace Game {

/// Enters a `ShotOf` for each card of the loaded tables: "battle.card.10031".
void EnterCardShots();

}  // namespace Game
