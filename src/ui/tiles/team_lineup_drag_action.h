#pragma once

#include "engine/ui/image.h"
#include "engine/ui/pointer.h"
#include "model/cards/team_lineup_model.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

/// A place of a lineup and the card in it. The card can be lifted, and let go over another place of its kind,
/// where both change places, or over the list of cards, which takes it out. Anywhere else it flies home.
/// Edits the lineup and tells it: kLineupCardsMoved, kLineupChanged.
class TeamLineupDragAction : public engine::PointerTarget {
 public:
  /// Which one it edits: a TeamLineupModel::TeamLineupTy.
  int TeamLineupType = 0;

  /// Lifted cards move in `dragLayer`, above all places.
  void Init(CardItemType kind, size_t place, engine::Object& dragLayer);
  CardItemType Kind() const { return kind_; }
  size_t Place() const { return place_; }

  /// None while the place is empty.
  CommonCardBase* Tile() const { return tile_.Get(); }
  /// Takes a new tile. With `from`, a point in the world, it comes flying from there.
  void SetTile(CommonCardBase& tile, const engine::Vec3* from = nullptr);
  /// The tile goes back to its pool.
  void Clear();
  void ShowError(bool error) { ErrorAnim->SetActive(error); }

  uint8_t TakenEvents() const override { return kDrag; }
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;
  void Update() override;
  void OnDisable() override;

 private:
  TeamLineupModel::Lineup Edited() const;
  bool IsFor(const TeamLineupDragAction& card) const;
  TeamLineupDragAction* PlaceUnder(const engine::PointerEvent& event) const;
  float SizeThere() const;
  void MarkPlaces(bool dragging);
  void LetGo();
  void FlyHome(float seconds);
  void Flash();

  CardItemType kind_{};
  size_t place_ = 0;
  engine::Ref<CommonCardBase> tile_;
  bool canDrag_ = false;     // its card is being dragged
  engine::Vec2 pointer_{0};  // in the units of the drag layer
  float tilt_ = 0;           // degrees

  engine::Ref<engine::Object> TranDragParent;
  engine::Ref<engine::Object> TranDrag;         // where the card lies
  engine::Ref<engine::Object> ErrorAnim, Sign;  // Sign: of what belongs into the empty place
  engine::Ref<engine::Image> Glow;

  DESCRIBE(TeamLineupDragAction, engine::PointerTarget,
           FIELDS(TeamLineupType, TranDrag, ErrorAnim, Sign, Glow))
};

}  // namespace Game
