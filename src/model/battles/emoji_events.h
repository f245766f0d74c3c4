#pragma once

#include "engine/core/event.h"
#include "model/cards/collecting_model.h"

namespace Game {

/// Somebody in the battle shows one; empty: none that is known here. True: the player himself.
inline constexpr engine::Event<CollectingModel::EmojiIcon, bool> kEmojiShown{
    "CollectingController.PlayEmojiEvent"};

}  // namespace Game
