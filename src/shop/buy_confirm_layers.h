#pragma once

#include <functional>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/cards/card_events.h"
#include "model/offers/shop_model.h"
#include "model/player/player_events.h"
#include "ui/award/common_award.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_item.h"
#include "ui/tiles/common_hero_voice.h"

// "Is this what I meant?": what is bought, what it costs, what the player has. They send nothing themselves.

namespace Game {

/// What all purchase dialogs of the shop share. Runs the caller's callback when he buys.
class UIBuyConfirmBaseLayer : public BaseDialogLayer {
 public:
  static constexpr auto BuyInfoModelKey = DialogExtra::kBuyInfo;
  static constexpr auto OnBuyCallBackKey = DialogExtra::kOnBuy;

  void OnEnter(const IntentPtr& intent) override;
  void OnBuyClicked();
  void OnCloseClicked() { OnClose(); }

 protected:
  virtual void OnClose() = 0;
  virtual void InitUI();
  void RefreshHeld();
  /// A battle against oneself with the costume that is for sale, at most once a second.
  void TryOut();

  BuyInfoPtr buyInfo_;
  Action onBuy_;
  engine::Ref<engine::Text> CurrencyNum;
  engine::Ref<engine::Image> CurrencyIcon;

 private:
  engine::Ref<engine::Text> Name, SubTitle, Description, HaveNum;
  engine::Ref<engine::Object> SplitLine, DescriptionObj;
  engine::Ref<CommonHeroVoice> HeroVoice;

  DESCRIBE(UIBuyConfirmBaseLayer, BaseDialogLayer,
           FIELDS(Name, SubTitle, Description, CurrencyNum, HaveNum, SplitLine, DescriptionObj, CurrencyIcon,
                  HeroVoice),
           METHODS(OnBuyClicked, OnCloseClicked), EVENTS(RefreshHeld, kHoldingsChanged))
};

/// One thing with its picture: coins, costumes, things for the wardrobe.
class UIBuyConfirmLayer : public UIBuyConfirmBaseLayer {
 public:
  void OnTrialClicked() { TryOut(); }

 protected:
  void OnClose() override;
  void InitUI() override;

 private:
  float SkinZoom = 1;  // pictures of costumes are drawn so much smaller than others
  engine::Ref<engine::Image> Icon, RelatedIcon;
  engine::Ref<engine::Object> SmallBackground, BigBackground, SkinFrame, TrialBtn;

  DESCRIBE(UIBuyConfirmLayer, UIBuyConfirmBaseLayer,
           FIELDS(SkinZoom, Icon, RelatedIcon, SmallBackground, BigBackground, SkinFrame, TrialBtn),
           METHODS(OnTrialClicked))
};

/// Copies of a card.
class UICardBuyConfirmLayer : public UIBuyConfirmBaseLayer {
 public:
  static constexpr Extra<int> kItemNum{"ItemNum"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnPreviewClicked();

 protected:
  void OnClose() override;
  void InitUI() override;

 private:
  void ShowCard();

  int itemNum_ = 0;
  engine::Ref<CommonCardItem> card_;

  engine::Ref<engine::Object> CardTrans, PreviewBtn;
  engine::Ref<engine::Text> CardNum;

  DESCRIBE(UICardBuyConfirmLayer, UIBuyConfirmBaseLayer, FIELDS(CardTrans, PreviewBtn, CardNum),
           METHODS(OnPreviewClicked), EVENTS(ShowCard, kCardUpgraded))
};

/// A parcel, or anything else that is no card: all that is in it.
class UIMultiItemsBuyConfirmLayer : public UIBuyConfirmBaseLayer {
 public:
  static constexpr Extra<std::vector<ShopModel::DiscountItem::Award>> kAwardList{"AwardList"};

  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnTrialClicked() { TryOut(); }
  void OnPreviewClicked();

 protected:
  void OnClose() override;
  void InitUI() override;

 private:
  std::vector<ShopModel::DiscountItem::Award> awards_;
  float topPadding_ = 0;  // as designed
  int previewed_ = 0;     // card

  float CardAwardScale = 1.32f;
  engine::Ref<engine::Image> Icon, SmallIcon;
  engine::Ref<engine::LayoutGroup> AwardLayoutGroup;
  engine::Ref<engine::Object> Halo, AwardLayout, AwardItemTrans, TrialBtn, PreviewBtn;

  DESCRIBE(UIMultiItemsBuyConfirmLayer, UIBuyConfirmBaseLayer,
           FIELDS(CardAwardScale, Icon, SmallIcon, AwardLayoutGroup, Halo, AwardLayout, AwardItemTrans,
                  TrialBtn, PreviewBtn),
           METHODS(OnTrialClicked, OnPreviewClicked))
};

/// The subscription.
class UIBuySomethingConfirmDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnCloseClicked();
  void OnBuyClicked();

 private:
  Action onBuy_;
  engine::Ref<engine::Text> Name, SubTitle, Description, CurrencyNum;
  engine::Ref<engine::Object> DescriptionObj;

  DESCRIBE(UIBuySomethingConfirmDialog, BaseDialogLayer,
           FIELDS(Name, SubTitle, Description, CurrencyNum, DescriptionObj),
           METHODS(OnCloseClicked, OnBuyClicked))
};

/// Draw tickets that are missing. Tells its caller however it closes.
class UILobbyDrawCardBuyConfirmLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<std::function<void(bool)>> kCallBack{"CallBack"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnCloseClicked();
  void OnBuyClicked();

 private:
  bool confirmed_ = false;
  std::function<void(bool)> callback_;
  engine::Ref<engine::Text> Title, SubTitle, Description, ConsumeNum, HaveNum;
  engine::Ref<engine::Image> Icon, ConsumeIcon;

  DESCRIBE(UILobbyDrawCardBuyConfirmLayer, BaseDialogLayer,
           FIELDS(Title, SubTitle, Description, ConsumeNum, HaveNum, Icon, ConsumeIcon),
           METHODS(OnCloseClicked, OnBuyClicked))
};

}  // namespace Game
