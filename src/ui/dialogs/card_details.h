#pragma once

#include <memory>

namespace Game {

struct BaseCard;

/// All there is to say about a card, over whatever is open. Nothing without one.
void ShowCardDetails(const std::shared_ptr<BaseCard>& card);

}  // namespace Game
