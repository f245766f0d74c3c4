#pragma once

#include <filesystem>

#include "app/client.h"

namespace Game {

/// Walks through the game by itself and writes a picture of every station into `folder`. False when it did
/// not come through.
bool Tour(Client& client, const std::filesystem::path& folder);

}  // namespace Game
