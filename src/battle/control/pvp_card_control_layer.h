#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/battle_events.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer.h"

namespace Game {

class HeroVoiceTipsController;
class PvpCardView;
class PvpControlUILayer;

/// Turns the player's drags over his hand into plays. It holds no cards: what is selected, hovered or waits
/// for a target stands in PvpCardModel.
///
/// Who stays low browses the hand. Above it the card follows the finger, if it can be played at all; let go
/// there it is played, or asks for its target. Whatever goes wrong, the card comes back.
class PvpCardControlLayer : public engine::PointerTarget {
 public:
  uint8_t TakenEvents() const override { return kDrag; }
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;

  /// Whether a card can be seen there, and only this clear veil lies over it.
  static bool HasCardBelow(const engine::Object& veil, engine::Vec2 screen);

  void Start() override;
  void Update() override;

 private:
  using CardPtr = PVP::CardPtr;

  void OnRoundTimer(const std::string& teamId);
  void OnRoundTimerStop();
  void OnTimeOut();
  void OnCardReplaceEvent();
  void BattleEndEvent();
  void OnCancelDirectivityCardEvent() { ResetDirectivityCard(PVP::DragState::DragEnd); }
  void OnEventCardError();

  // While a finger is down.
  bool IsAboveHand(engine::Vec2 screen) const;
  bool Strolls(engine::Vec2 screen);
  void SetOff(engine::Vec2 screen);
  void NoteWay();
  CardPtr PulledCard(engine::Vec2 out) const;
  void FanForScreen();
  void TryResetCardZoom(PVP::DragState state);
  void BeginDragCard(PVP::DragState state);
  void JustResetCardZoom(PVP::DragState state, bool zoom);
  void DragCardHeroReadyAction(const CardPtr& card);
  void DragCardHeroIdelAction(const CardPtr& card);

  // May it be played? If not, the card says why.
  bool CheckCanDrag(const CardPtr& card);
  using Complaint = void (HeroVoiceTipsController::*)(std::string_view cell);  // of the card's hero
  bool Refuse(const CardPtr& card, const char* why, Complaint complaint);
  void ShowForbidCardFx(const CardPtr& card, const char* text);
  bool IsInIntervalTime();

  // Let go.
  void DoDragEndAction(const CardPtr& card);
  void DoSkillAllCardEnd(const CardPtr& card);
  void DoDirectivitySkillCardEnd(const CardPtr& card, PVP::CardType kind);
  void ShowSelectTarget(const CardPtr& card, PVP::CardType kind);
  void ResetErrorZoomCard();
  void DragEndFinish();
  void DragError();
  void ResetDirectivityCard(PVP::DragState state);
  void PlayMySortCardAnim();
  void TakeBackSelectCard();

  engine::Ref<engine::Object> cardStartArea;    // the draw pile
  engine::Ref<engine::Object> cardShowPos;      // where a played card is shown
  engine::Ref<engine::Object> myCardArea;       // the cards
  engine::Ref<engine::Object> arrwoArea;        // their effects
  engine::Ref<engine::Object> CardDragMaxArea;  // as high as the hand reaches
  engine::Ref<engine::Image> PantlTouch;        // takes all other touches while a card is dragged
  engine::Ref<PvpControlUILayer> pvpControlUILayer;
  float CheckInterval = 1;  // seconds between two complaints

  int pointer_ = -1;  // that drags; -1: none
  engine::Vec2 last_point_{0};
  engine::Vec2 heading_from_{0};  // a little way behind it
  bool strolls_ = false;          // in this frame, from card to card
  struct Waypoint {
    engine::Vec2 point;
    CardPtr lifted;
    double when;
  };
  std::vector<Waypoint> way_;  // over the hand, since it was pressed or the finger rested
  bool hero_ready_ = false;
  bool my_time_is_up_ = false;
  float fanned_for_ = 0;  // the height of the screen
  double last_complaint_ = -1e9;

  DESCRIBE(PvpCardControlLayer, engine::PointerTarget,
           FIELDS(cardStartArea, cardShowPos, myCardArea, arrwoArea, CardDragMaxArea, PantlTouch,
                  CheckInterval),
           EVENTS(OnRoundTimer, PVP::RoleEvent::RoundTimer, OnRoundTimerStop, PVP::RoleEvent::RoundTimerStop,
                  OnTimeOut, PVP::RoleEvent::TimeOut, OnCardReplaceEvent, PVP::RoleEvent::CardReplaceEvent,
                  BattleEndEvent, PVP::RoleEvent::BattleEndEvent, OnCancelDirectivityCardEvent,
                  PVP::CardEvent::CancelDirectivityCardEvent, OnEventCardError,
                  PVP::CardEvent::EventCardError))
};

}  // namespace Game
