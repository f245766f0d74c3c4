#pragma once

#include <memory>

#include "config/item_tables.h"
#include "foundation/extra.h"
#include "ui/award/new_card_activating_model.h"
#include "ui/stack/bundle.h"

namespace Game {
class AwardModel;
}

/// What the reveals of drawn cards take.
namespace Game::DrawExtra {

inline constexpr Extra<std::shared_ptr<AwardModel>> kAward{"Award"};
inline constexpr Extra<CfgAwardItem> kExtraAward{"ExtraAward"};
inline constexpr Extra<int> kShopId{"ShopID"};  // the pool
inline constexpr Extra<Action> kCallBack{"CallBack"};

}  // namespace Game::DrawExtra

/// What the screens take that present something new.
namespace Game::NewCardExtra {

inline constexpr Extra<NewCardActivatingModel::CardPtr> kCard{"CardActivatingModel"};
inline constexpr Extra<Action> kCallback{"Callback"};

}  // namespace Game::NewCardExtra
