#pragma once

#include "engine/core/event.h"

// Marks of something new have come or gone. Whoever shows cards, skins ... with marks of their own listens.

namespace Game {

/// Any badge of the lobby was counted again.
inline constexpr engine::Event<> kRedPointsCounted{"MainUIController.OnCreateMainUIRedPointEvent"};

/// RedPointModel has others: the server told them, or the player has seen what was marked.
inline constexpr engine::Event<> kMarksChanged{"RedPointModel.MarksChanged"};
/// What waits in the shop, among the draws or in the collection may have changed.
inline constexpr engine::Event<> kEntriesChanged{"MainUIController.OnRefrshMainUIRedPointEvent"};

inline constexpr engine::Event<> kCircleMarksChanged{"FriendController.CircleRedPointRefreshEvent"};
inline constexpr engine::Event<> kActivityTaskMarksChanged{"ActiveTaskController.OnRedPointNewTask"};
inline constexpr engine::Event<> kFlashCardMarksChanged{"CollectingController.RefreshFlashRedPointEvent"};
inline constexpr engine::Event<> kSkinMarksChanged{"CardController.RefreshSkinRedPoint"};
inline constexpr engine::Event<> kVoiceMarksChanged{"CollectingController.RefreshVoiceRedPoint"};

}  // namespace Game
