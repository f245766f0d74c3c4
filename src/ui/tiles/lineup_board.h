#pragma once

#include <functional>
#include <vector>

#include "model/cards/shown_lineup.h"
#include "ui/tiles/common_card_base.h"

namespace Game {

/// The cards of a lineup in their places, the player's own or anybody's:
///
///   <use template="UI_Common_LineupBoard" name="Board" rect="40 60 672 252"/>
///   Board->Show(ShownLineup(*duel, ShownLineup::Side::Publisher));
///
/// Templates of their own name the places. One that has a CommonCardItem shows the card there, others get a
/// small tile in their middle.
class LineupBoard : public engine::Component {
 public:
  using Action = std::function<void(CommonCardBase& tile)>;
  Action on_tap, on_hold;  // of a card; heroes, equipment and items alike

  enum class Change { AtOnce, CardByCard };  // the latter turns them over, one after the other
  void Show(const ShownLineup& lineup, Change change = Change::AtOnce);
  void Clear() { Show({}); }
  /// None: the place is empty.
  CommonCardBase* Hero(size_t place) const { return TileIn(Heros, place); }
  CommonCardBase* Equipment(size_t place) const { return TileIn(Equips, place); }

  void OnDestroy() override;

 private:
  using Places = std::vector<engine::Ref<engine::Object>>;
  struct Card {
    int id = 0, level = 0, skin = 0, talent = 0;
    int colour = 0;  // of equipment: its hero's
  };
  /// What lies in a place, counted through all heroes, then their equipment, then the items.
  Card CardAt(size_t place) const;
  void Fill(engine::Object& place, const Card& card);
  static CommonCardBase* TileIn(const Places& places, size_t place);

  ShownLineup lineup_;
  bool FacesOnly = false;  // no rarity, and no place for a talent that nobody has
  Places Heros, Equips, Items;
  std::vector<engine::Ref<RecycleAsset>> lent_;  // tiles from the pool

  DESCRIBE(LineupBoard, engine::Component, FIELDS(FacesOnly, Heros), OPTIONAL(Equips, Items))
};

}  // namespace Game
