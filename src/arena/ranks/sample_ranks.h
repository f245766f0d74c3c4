#pragma once

namespace Game {

/// For pictures: what the server would tell of that list.
void ShowSampleRanks(int rankType);

}  // namespace Game
