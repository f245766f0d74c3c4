/*
 * Declares the view of an opposing card as a variant of the common card view. The public overrides
 * start the stages of a card's life, the private animations carry them out, and two flags here,
 * next to those of the base, keep the stages from overlapping.
 */
#pragma once

#include <string_view>

#include "battle/core/battle_events.h"
#include "battle/view/pvp_base_card_view.h"

namespace Game {

/// A card in the rival's hand: its back, until it is played. Shows what the rival does with it.
class PvpEnemyCardView : public PvpBaseCardView {
 public:
  void Init(const CardPtr& card, bool isHistoryCard) override;
  void ExitCard();
  /// The face is shown; FlipFinish then takes the back away.
  void FlipStart(const CardPtr& card);
  void FlipFinish();
  void FlipCard() override;
  void UpdateBuffEvent(const CardPtr& card);
  void DoReplaceCard(const CardPtr& newCard) override;
  void ReOrderSibling();
  int ResetMaxAngle(int num) override;

  // Without a type the card peeks out and returns by itself.
  void Zoom(Once callback) override { Zoom(PVP::SortCardType::Auto, std::move(callback)); }
  void Zoom(PVP::SortCardType ty, Once callback) override;
  void ReZoom() override;
  // Overriding one overload hides the base's others; the using line below brings them back, as it
  // does for ShowLightEffect.
  void AnimDrag(Once callback) override;
  using PvpBaseCardView::AnimDrag;
  void ShowLightEffect(bool show) override { BattleEffectLight2->SetActive(show); }
  using PvpBaseCardView::ShowLightEffect;

  bool CheckHaveChangeCardBuff() const;
  void PlayFlopCardAnim(engine::Object* effects, Once callback) override;
  void PlayRemoveOverfollCardEffect(engine::Object* effects, TeamType side, Once callback) override;
  void PlayRemoveCardWithEffectAnim(std::string_view key, engine::Object* effects, TeamType side,
                                    Once callback) override;
  // index counts from 0 to count - 1 and gives the card's place in a centred row.
  void PlaySpecialRemoveCardAnim(int index, int count, engine::Object* effects, TeamType side,
                                 Once callback) override;

  void OnReset() override;
  void OnRecycle() override;

 private:
  void InitCardInfo();
  // With complete the tweens jump to their end, otherwise they stop where they are.
  void StopTouches(bool complete);
  void Open(float seconds);
  void Dissolve(engine::Object* effects);
  void PlayCardAnim(engine::Object* effects, engine::Vec3 flyToPos, float fFlyTime, float fDisplayTime,
                    Once callback);
  // cloneDelay is how long the clone stands after its flight, newCardDelay how long the real card
  // stands after it.
  void PlayChangeCardAnim(engine::Object* effects, engine::Vec3 flyToPos, float fFlyTime, float cloneDelay,
                          float newCardDelay, Once callback);
  void ReplaceCloneCard(engine::Object* effects, CardPtr clone, float newCardDelay, Once callback);

  engine::Ref<engine::Image> CardBack;
  engine::Ref<engine::Object> ImageFront;
  engine::Ref<engine::Object> BattleEffectLight2;  // while the rival looks at it, or when he takes it
  // Raised by Zoom; lowered by ReZoom, a drag, OnReset and OnRecycle.
  bool mIsZoom_ = false;
  // Raised when the card is played and not lowered by Dissolve, only by OnReset and OnRecycle.
  bool isPlayFlopCardAnim_ = false;

  DESCRIBE(PvpEnemyCardView, PvpBaseCardView, FIELDS(CardBack, ImageFront, BattleEffectLight2),
           EVENTS(ExitCard, PVP::CardEvent::ExitCard))
};

}  // namespace Game
