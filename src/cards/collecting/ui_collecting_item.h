#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/cards/collecting_model.h"
#include "model/player/red_point_model.h"

namespace Game {

/// The player chooses a collectable that he owns: its kind, and its item.
inline constexpr engine::Event<CollectingType, int> kCollectableChosen{"UICollectingItem.OnSelectedEvent"};

/// A collectable in a grid, and whether it can be had. A tap chooses an own one, sells one that is for sale,
/// and tells how to get a locked one.
class UICollectingItem : public engine::Component {
 public:
  using Item = CollectingModel::CollectingItem;

  void Show(CollectingType type, const Item& item);
  bool IsNew() const;
  int ActivateItemID() const { return item_.ActivateItemID; }
  void OnItemClicked();

  /// The marks of new ones of this kind, and what the server calls their items.
  static RedPosType GetRedPosType(CollectingType type);

 private:
  void ShowStatus();
  void OnChosen(CollectingType type, int itemId);
  void OnUnlocked(CollectingType type, int id);

  CollectingType type_ = CollectingType::CardBack;
  Item item_;

  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Object> LockObj, UsingObj, NewObj, PriceObj, Highlight;
  engine::Ref<engine::Image> ItemIcon;  // what it costs
  engine::Ref<engine::Text> ItemNum;
  engine::Ref<engine::Object> DisabledMask;  // on what is for sale
  engine::Ref<engine::Text> Name, Note;      // kinds that are shown with their names
  engine::Ref<engine::Image> AvatarInside;   // frames are tried around the chosen picture

  DESCRIBE(UICollectingItem, engine::Component,
           FIELDS(Icon, LockObj, UsingObj, NewObj, PriceObj, Highlight, ItemIcon, ItemNum),
           METHODS(OnItemClicked), OPTIONAL(DisabledMask, Name, Note, AvatarInside),
           EVENTS(OnChosen, kCollectableChosen, OnUnlocked, kCollectableUnlocked))
};

/// A row of them.
class UICollectingGroupItem : public engine::ListItem {
 public:
  std::vector<engine::Ref<UICollectingItem>> Items;
  std::vector<int>* seen = nullptr;  // gets the new ones that come into sight; outlives the row

  void OnPosition(float position) override;

  DESCRIBE(UICollectingGroupItem, engine::ListItem, FIELDS(Items))
};

}  // namespace Game
