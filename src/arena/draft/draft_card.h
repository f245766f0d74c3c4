#pragma once

#include "engine/core/signal.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "model/battles/peak_model.h"
#include "ui/tiles/common_card_simple.h"

namespace Game {

/// A card of the pool in its place, and what has become of it. Places without a card stay hidden.
class DraftCard : public engine::Component {
 public:
  enum class State { Free, Locked, Mine, Theirs };  // Locked: fits his team no more
  enum class Mark { None, Mine, Theirs };           // who looks at it

  /// None: nobody.
  void Show(const PeakModel::PeakCard* card);
  void SetState(State state, bool animated = false);
  void SetMark(Mark mark);
  State GetState() const { return state_; }
  const PeakModel::PeakCard& Card() const { return card_; }

  void OnClickCard() { OnTap(this); }
  engine::Signal<DraftCard*> OnTap;

  void OnDestroy() override;

 private:
  void ShowState();

  PeakModel::PeakCard card_;
  State state_ = State::Free;
  engine::Ref<CommonCardSimple> tile_;
  engine::Ref<engine::Object> Seat, Veil;
  engine::Ref<engine::Image> Medallion, Taken, TakenSign, GlowMine, GlowTheirs;
  std::vector<engine::Color> TakenColors;  // by him, by his rival

  DESCRIBE(DraftCard, engine::Component,
           FIELDS(Seat, Veil, Medallion, Taken, TakenSign, GlowMine, GlowTheirs, TakenColors),
           METHODS(OnClickCard))
};

/// The whole pool: heroes column by column, then equipment, then items.
void ShowPool(const std::vector<engine::Ref<DraftCard>>& heroes,
              const std::vector<engine::Ref<DraftCard>>& equips,
              const std::vector<engine::Ref<DraftCard>>& items);

}  // namespace Game
