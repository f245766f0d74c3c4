#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/toggle.h"
#include "model/cards/card_model.h"

namespace Game {

/// The buttons over a list of cards: one for each class of heroes, and where it has them, for equipment and
/// items. What they show is what is listed: the one that is lit, or everything.
class CardFilter {
 public:
  using Button = engine::Ref<engine::Toggle>;

  explicit CardFilter(const std::vector<Button>& classes, const Button& equipment = {},
                      const Button& items = {});

  /// All others go out.
  void OnTap(const engine::Toggle* tapped) const;
  CardModel::HeroTypes Classes() const;
  CardModel::CardItemTypes Kinds() const;
  /// See CardModel::Query.
  const CardModel::Cards& Query(std::string_view queryKey, bool isFilterLineup, bool needShowActive) const;

 private:
  std::vector<Button> classes_;
  Button equipment_, items_;
};

}  // namespace Game
