#pragma once

#include <memory>

#include "config/item_tables.h"
#include "foundation/extra.h"
#include "ui/stack/bundle.h"

namespace Game {
class AwardModel;
}

/// What the reveals of drawn cards take.
namespace Game::DrawExtra {

inline constexpr Extra<std::shared_ptr<AwardModel>> kAward{"Award"};
inline constexpr Extra<CfgAwardItem> kExtraAward{"ExtraAward"};
inline constexpr Extra<Action> kCallBack{"CallBack"};

}  // namespace Game::DrawExtra
