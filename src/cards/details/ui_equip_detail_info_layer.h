/*
 * Declares the screen of an equipment card and the view in its first tab. The layer loads the
 * view, but afterwards the two do not call each other: each subscribes to kCardUpgraded and finds
 * the card for itself.
 */
#pragma once

#include "cards/details/card_growth.h"
#include "cards/details/ui_flash_card_entry.h"
#include "cards/details/ui_item_detail_info_layer.h"

namespace Game {

/// A piece of equipment in full.
class UIEquipDetailInfoLayer : public UIItemDetailInfoLayer {
 public:
  std::string TopBarTitle() override;
  IUIView* InitTabView(int tabIndex) override;
  void Reset() override;

 protected:
  int GuideStep() const override { return 2203; }
  const Cfg_SkillDefine_JsonData* SkillDefineJsonData() const override;

 private:
  // Shows the skill's gain, and only for the card on this screen.
  void OnCardUpgradeEvent(const std::shared_ptr<BaseCard>& card);

  engine::Ref<engine::Text> SkillUpgradeAddedValue;  // how much more its card does

  DESCRIBE(UIEquipDetailInfoLayer, UIItemDetailInfoLayer, FIELDS(SkillUpgradeAddedValue),
           EVENTS(OnCardUpgradeEvent, kCardUpgraded))
};

/// What it adds to its hero, its level and its story.
class UIEquipDetailInfoView : public UIView<UIEquipDetailInfoView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Equip_Info_View;

  void OnEnter(const BundlePtr& bundle) override;

 private:
  // Looks the card up by id_ on each call; null if the id is 0 or belongs to something other than
  // equipment.
  std::shared_ptr<EquipCard> Card() const;
  void Show();
  void RefreshUI();
  void OnCardUpgradeEvent(const std::shared_ptr<BaseCard>& card);

  // Taken from the bundle in OnEnter; 0 means no card.
  int id_ = 0;
  engine::Ref<engine::Text> Name, Story, TextStar;
  engine::Ref<engine::Image> CardRarityIcon;
  engine::Ref<UICardAttribute> HP, Attack;
  engine::Ref<UICardLevelStrip> UpgradeObj;
  engine::Ref<UIFlashCardEntry> FlashCard;
  engine::Ref<engine::Object> UnActiveObj, UpgradeEffect;

  // Each handler is followed by the event that calls it. After a reconnect Show redraws the whole
  // view from the model, as on entering.
  DESCRIBE(UIEquipDetailInfoView, IUIView,
           FIELDS(Name, Story, TextStar, CardRarityIcon, HP, Attack, UpgradeObj, FlashCard, UnActiveObj,
                  UpgradeEffect),
           EVENTS(OnCardUpgradeEvent, kCardUpgraded, RefreshUI, kCardGained, Show, kReconnected))
};

}  // namespace Game
