/*
 * Declares the detail tab of one hero, which is driven by its bundle on entry and afterwards by
 * events. The view stores the hero's id and no card, so the hero comes from Hero() as a shared
 * pointer. The helpers taking a HeroCard reference need that pointer checked first. The event
 * handlers are not called from here by name: the description at the end of the class ties each one
 * to its event, and the tap handlers are published there as well.
 */
#pragma once

#include <string>
#include <vector>

#include "cards/choose/card_detail_collecting_item.h"
#include "cards/details/card_growth.h"
#include "cards/details/ui_card_viewer.h"
#include "cards/details/ui_flash_card_entry.h"
#include "model/cards/card_events.h"
#include "model/cards/collecting_items.h"
#include "model/player/player_events.h"
#include "model/player/red_point_events.h"
#include "net/connection_events.h"
#include "ui/dialogs/battle_card_tip_item.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// A hero's numbers, cards and level, and the ways to his talents, skins and special fronts.
class UIHeroDetailInfoView : public UIView<UIHeroDetailInfoView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Hero_Info_View;

  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;
  void LateUpdate() override;

  void OnClickHeroStarTips();
  void OnClickStarTips();
  void OnClickLevelTips();
  void OnTalentSkillClicked();
  void OnSkinClicked();
  void OnDerivativeCardButtonClicked();
  void OnTouchToCloseClicked();

 private:
  std::shared_ptr<HeroCard> Hero() const;
  void ShowHero();
  void RefreshUI();
  void UpdateSkillDatas(int talentId);
  void SetTalent(int talentID);
  // Takes a reference, so an empty result of Hero() has to be dealt with before the call.
  void SetSkin(const HeroCard& hero);
  void TellTalentPrice() const;
  void RefreshRedPoint(CollectingType kind);
  // The event brings no kind with it, and this handler refreshes the skin point alone. A change of
  // the talent point needs its own call with the talent kind.
  void OnMarksChanged() { RefreshRedPoint(CollectingType::Skin); }
  engine::Routine PlayUpgradeAnim();

  void OnCardUpgradeEvent();
  void OnTalentStonesChanged();
  void OnCardZoomInEvent(bool zoomed);
  // The event hands over a BaseCard while SetSkin wants a HeroCard, so the card has to be cast
  // down first and may prove to be no hero.
  void OnRefreshSkinEvent(const std::shared_ptr<BaseCard>& card);
  void OnUseItemEvent(CollectingType type, int card, int item);
  void OnSelectedItemEvent(CollectingType type, UICardDetailCollectingItem* chosen);
  void OnCollectionItemActivetedEvent(CollectingType type, int id, int heroID);
  // Here the hero's id comes before the talent's, whereas the unlocking handler above gets the
  // item's id first and the hero's second. All are plain ints, so a swap would compile unnoticed.
  void OnCollectionItemRelockedEvent(CollectingType type, int heroID, int talentID, bool inUse);

  // Stays 0 until a card has been entered.
  int id_ = 0;
  std::vector<CardDetailPtr> cardDetailList_;
  // The view's one routine handle; PlayUpgradeAnim is the one method here that returns a routine.
  engine::RoutineHandle rise_;

  engine::Ref<engine::Text> HeroName, HeroicTitle, TextStar, TxtTalentProgress, TxtSkinNum;
  engine::Ref<engine::Image> TypeIcon, CardRarityIcon, SkinIcon, TalentIcon;
  engine::Ref<engine::Button> SkinButton;
  engine::Ref<UICardAttribute> HP, Attack;
  engine::Ref<UICardLevelStrip> UpgradeObj;
  engine::Ref<UIFlashCardEntry> FlashCard;
  std::vector<engine::Ref<UICardViewer>> UICardViewers;
  std::vector<engine::Ref<UICardDetailCell>> UIDerivativeCards;
  engine::Ref<BattleCardTipItem> DerivativeCardSourceTipItem;
  engine::Ref<engine::Object> UnActiveObj, UpgradeEffect, SkinRedPointTrans, TalentRedPointTrans,
      DerivativeCardsButton, DerivativeCardPanel, TouchToCloseButton, ZoomPlace, Cards;

  // In EVENTS each handler is followed by the event it answers, so RefreshUI goes with kCardGained
  // and ShowHero with kReconnected. Keep the pairs together when adding one, and rename a member
  // here along with its declaration.
  DESCRIBE(UIHeroDetailInfoView, IUIView,
           FIELDS(HeroName, HeroicTitle, TextStar, TxtTalentProgress, TxtSkinNum, FlashCard, TypeIcon,
                  CardRarityIcon, SkinIcon, TalentIcon, SkinButton, HP, Attack, UpgradeObj, UICardViewers,
                  UIDerivativeCards, DerivativeCardSourceTipItem, UnActiveObj, UpgradeEffect,
                  SkinRedPointTrans, TalentRedPointTrans, DerivativeCardsButton, DerivativeCardPanel,
                  TouchToCloseButton, ZoomPlace, Cards),
           METHODS(OnClickHeroStarTips, OnClickStarTips, OnClickLevelTips, OnTalentSkillClicked,
                   OnSkinClicked, OnDerivativeCardButtonClicked, OnTouchToCloseClicked),
           EVENTS(OnCardUpgradeEvent, kCardUpgraded, RefreshUI, kCardGained, OnCardZoomInEvent,
                  UICardViewer::CardZoomInEvent, OnRefreshSkinEvent, kSkinChanged, OnUseItemEvent,
                  kCollectableUsed, OnSelectedItemEvent, kSeatChosen, OnCollectionItemActivetedEvent,
                  kCollectableUnlocked, OnCollectionItemRelockedEvent, kTalentForgotten,
                  OnTalentStonesChanged, kTalentStonesChanged, ShowHero, kReconnected, OnMarksChanged,
                  kMarksChanged))
};

}  // namespace Game
