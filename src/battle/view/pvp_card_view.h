#pragma once

#include <string>
#include <string_view>

#include "battle/core/battle_events.h"
#include "battle/view/pvp_base_card_view.h"
#include "engine/motion/animator.h"
#include "engine/ui/pointer.h"

namespace PVP {
struct StateEventInfo;
}

namespace Game {

/// A card of the player's own hand: glows while it can be played, is lifted under the pointer, follows a
/// drag. Copies in the history and the library only show a card. Drags are led by PvpCardControlLayer.
class PvpCardView : public PvpBaseCardView {
 public:
  // --- binding: to the hand, to the history, or to look at
  void Init(const CardPtr& card, bool isHistoryCard) override;
  void InitHistoryCrad(const CardPtr& card, bool isHistoryCard);
  void InitUI(const CardPtr& card);

  // --- can it be played, and for how much
  void CardPowerFull();
  void CardPowerHide();
  void ChangeCardPower();
  void ResetCardPower();
  void PlayCardPowerAnim(int num);
  void PlayCardScaleAnim();
  bool FxAdd(const PVP::StatePtr& buff) override;
  void FxRm(const PVP::StatePtr& buff) override;
  /// Why it cannot be played.
  void ShowForbidCardFx(const std::string& tips);

  // --- the pointer
  void OnPointerEnter(const engine::PointerEvent& event);
  void OnPointerExit(const engine::PointerEvent& event);
  void OnClickCard(engine::Object* go);
  void DoDiscard();
  void SendCardSort(PVP::SortCardType ty);

  // --- the notes beside it, and what newcomers are told
  void RefreshKeyWordTip();
  void DelayShowKeyWordTip(float delay);
  void HideShowKeyWordTip();
  void ClearKeyWordItem();
  void SetTutorialManaTips(bool active);
  void SetTutorialUseCardTips(bool active);
  void HideTutorialTips();

  // --- motion
  void Zoom(Once callback) override;
  void ReZoom() override;
  void Reset(Once callback) override;
  void ResetNoAnim();
  void ZoomErrorReset();
  void ExitCard();
  void ResetVal() override;
  void DoTimeOutReset() override;
  void ReOrderSibling();
  void ShowHeroReadyAnim(bool isShow);
  void AnimTryDrag(const engine::Object& rect, const engine::PointerEvent& event) override;
  void AnimDrag(const engine::Object& rect, const engine::PointerEvent& event) override;
  void AnimCardDragEffect(engine::Vec2 moved);
  void RunDragEffect(bool isShow);
  void SetSibling() { Object().SetAsLastSibling(); }
  void AnimMoveToCenter(engine::Object& myCardArea, engine::Object& arrwoArea, Once callback) override;
  void AnimMoveToCenterReverse(engine::Object& myCardArea, engine::Object& arrwoArea, Once callback,
                               Once callback2) override;
  void PlayAddCardAnim(TeamType side, Once callback) override;
  void ResetCardAreaRMax() override;
  void LieInFan(float step, bool on_top, engine::Vec2 place, float turn) override;
  int ResetMaxAngle(int num) override;
  void DoReplaceCard(const CardPtr& newCard) override;
  void ResetUiImgDisCard() override { UiImgDisCard->SetActive(false); }
  void PlayFlopCardAnim(engine::Object* cardEffectArea, Once callback) override;
  void PlayRemoveOverfollCardEffect(engine::Object* effects, TeamType side, Once callback) override;
  void PlayRemoveCardWithEffectAnim(std::string_view key, engine::Object* effects, TeamType side,
                                    Once callback) override;
  void PlaySpecialRemoveCardAnim(int index, int count, engine::Object* effects, TeamType side,
                                 Once callback) override;

  void OnReset() override;
  void OnRecycle() override;

 private:
  void PlaceUseCardTips(const engine::Object& screen, float finger);
  void UpdateBuffEvent(const PVP::StateEventInfo* event, PVP::StatePtr buff);
  void UpdateTeamBuffEvent(const PVP::StateEventInfo* event, PVP::StatePtr buff);
  void UpdateRoleBuffEvent(const PVP::StateEventInfo* event, PVP::StatePtr buff);
  void OnCardOwnerDieEvent(const std::string& cell);

  void InitCardInfo();
  void CheckInitCard();
  void InitFxAdd();
  bool CanBePlayed() const;
  bool HasPrice() const;
  bool ChangesPrice(const PVP::StatePtr& buff) const;
  bool IsOpeningCard() const;
  void CreateKeyWordTip();
  void CreteKeyWorldRoleInfo();
  std::string GetEquipColorIcon(int heroType) const;
  void ChangeTipDirection();
  float SeenOfCard(engine::Vec2 place, float turn, float left, float width) const;
  void PlaceName();
  void ShowNameTag(bool show);
  void ShowUseless(bool useless);
  void StickOut();
  void DrawIn();
  void PutDown();
  void LayDown(float root_above, float picture_above);
  void AfterReset();
  void TakeBackPicture();
  template <class Change>
  void Glide(float seconds, engine::Ease ease, Change change);
  void PlayCardAnim(engine::Object* effects, engine::Vec3 flyToPos, float fFlyTime, engine::Ease ease,
                    float fDisplayTime, Once callback);

  engine::Ref<engine::Object> Reach;  // filled by its touch area: its place, and as far as it sticks out
  engine::Ref<engine::Object> PanelTipLeft, PanelTipRight;
  engine::Ref<engine::Object> UiImgDisCard;  // marked for exchange
  engine::Ref<engine::Object> NameTag;  // in the fan its neighbour and the screen's edge hide the face's name
  engine::Ref<engine::Text> NameTagText;
  engine::Ref<engine::Object> Shade;  // over one that cannot be played
  engine::Ref<engine::Object>
      Gap;  // where it is missing while it is lifted: this place still feels the pointer
  engine::Ref<engine::Animator> AnimCardPrompts;
  engine::Ref<engine::Object> FxCardPrompts;
  engine::Ref<engine::Text> TextCardPrompts;
  engine::Ref<engine::Object> TutorialManaTips, TutorialUseCardTips;
  engine::Ref<engine::Object> keyWordTip_;  // the notes, made when they are first shown

  float imgIncreaseScale = 1, imgNormalScale = 1;  // of the picture, lifted and at rest
  bool mIsZoom_ = false;
  bool mIsLockEvent_ = false;
  bool inHand_ = false;  // hears what happens in the battle
  bool ignoreSystemEvent_ = false;
  bool isTimeOutReset_ = false;
  bool sticksOut_ = false;  // new, and not yet touched
  bool isUseless_ = false;  // for now
  bool needsNameTag_ = false;
  float nameWidth_ = 0, nameSeen_ = 0;  // of the face's strip that the next card and the screen's edge leave
  bool hops_ = false;                   // to show that it can be played

  /// All that can be seen. It follows CardTransform's jumps smoothly.
  engine::Ref<engine::Object> Picture;
  engine::Tween follow_, tilt_, lean_;  // of a drag

  float maxDragAngle_ = 26;
  float dragAngleTime_ = 0.2f;
  engine::Ease easeDragAngleTime_ = engine::Ease::InOutQuad;
  float cardDragTime_ = 0.1f;
  engine::Ease easeCardDragTime_ = engine::Ease::OutQuad;
  engine::Vec2 mLastMousePos_{0};  // on the screen

  DESCRIBE(PvpCardView, PvpBaseCardView,
           FIELDS(Reach, Picture, PanelTipLeft, PanelTipRight, UiImgDisCard, NameTag, NameTagText, Shade, Gap,
                  AnimCardPrompts, FxCardPrompts, TextCardPrompts, TutorialManaTips, TutorialUseCardTips,
                  maxDragAngle_, dragAngleTime_, easeDragAngleTime_, cardDragTime_, easeCardDragTime_),
           EVENTS(CardPowerFull, PVP::CardEvent::CardPowerFull, CardPowerHide, PVP::CardEvent::CardPowerHide,
                  ExitCard, PVP::CardEvent::ExitCard, UpdateBuffEvent, PVP::CardEvent::UpdateBuffEvent,
                  OnCardOwnerDieEvent, PVP::CardEvent::CardOwnerDieEvent, UpdateTeamBuffEvent,
                  PVP::RoleEvent::UpdateTeamBuffEvent, UpdateRoleBuffEvent, PVP::RoleEvent::UpdateBuffEvent))
};

/// Hands the hover of a card's touch area on to the card.
class PvpCardViewPointer : public engine::PointerTarget {
 public:
  engine::Ref<PvpCardView> cardView;

  uint8_t TakenEvents() const override { return kHover; }
  void OnPointerEnter(const engine::PointerEvent& event) override {
    if (cardView) cardView->OnPointerEnter(event);
  }
  void OnPointerExit(const engine::PointerEvent& event) override {
    if (cardView) cardView->OnPointerExit(event);
  }

  DESCRIBE(PvpCardViewPointer, engine::PointerTarget, OPTIONAL(cardView))
};

}  // namespace Game
