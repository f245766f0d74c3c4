/*
 * Declares the shop screen, a layer with one horizontally scrolled page divided into areas. Shop()
 * hands out the current data of the ShopModel singleton, the Refresh methods carry it into tiles
 * and texts, and the messages listed under EVENTS report what has changed since. The bars and the
 * scrolling influence each other: a tap on a bar can move the page, and a move of the page can
 * change the bar that is lit. NavigationType is the shared index that keeps areas, bars,
 * highlights and labels together.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/routine.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "model/offers/shop_events.h"
#include "model/offers/shop_model.h"
#include "model/player/player_events.h"
#include "net/connection_events.h"
#include "shop/currency_packs.h"
#include "shop/discount_item.h"
#include "shop/goods_items.h"
#include "shop/offer_items.h"
#include "ui/stack/titled_layer.h"
#include "ui/tiles/common_hero_voice.h"

namespace Game {

/// The shop: one page that scrolls sideways through its five areas, and a bar for each of them.
///
/// Tiles are made when a list outgrows them, and reused from then on. They ask and buy by themselves; the
/// screen keeps them up to date, and leads to the treasury whoever runs out of money.
class UIGeneralShopView : public TitledLayer {
 public:
  // The order matters, because each value is also a position in the Navigation lists below and
  // arrives as a plain int in OnNavigationTo: Discount is 0, Currency is 4. Count has to stay
  // last, so that it equals the number of areas, 5. A new area needs an entry at the same position
  // in each of those lists.
  enum class NavigationType { Discount, Card, Collection, Exchange, Currency, Count };
  enum class NavigationBarState { Normal, Highlight, Disabled };
  // Both keys are other names for DialogExtra constants. Changing the constant changes what is
  // looked up here as well as what other screens write under it.
  static constexpr auto ScrollToCurrencyItemIDKey = DialogExtra::kCurrency;
  static constexpr auto CallBackKey = DialogExtra::kShopClosed;

  std::string TopBarTitle() override;
  bool OnViewWillDismiss() override;
  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnResume() override;
  void OnSaveInstanceState(Bundle& outState) override;
  void OnDestroy() override;

  // For its controls.
  void OnNavigationTo(int type);
  void OnClickAgreement(int index);
  void OnPurchaseBattlePassClicked();

  void RefreshUI();
  void SetNavigationBarHighlight(NavigationType type);
  /// Draws the wardrobe anew when it hides something that is on sale.
  void ForceRebuildCollectGroup();

  // What happens meanwhile.
  void OnReconnectEvent();
  void OnRefreshEvent(bool newGoods);
  void OnUpdateShopItemEvent(int type, int id);
  void OnRechargeSuccessEvent(int id);
  void OnCollectItemSuccessEvent(int id, int buyTimes);
  void OnBuyMiniDrawBoxEvent(int voice);
  void OnBuyTimeLimitedAppearanceSuccessEvent(int id);

 private:
  static constexpr float COUNT_DOWN_REFRESH_INTERVAL = 60;  // seconds
  static constexpr float SCROLL_VELOCITY_THRESHOLD = 50;
  static constexpr const char* SCROLL_TO_AREA_ANIM_ID = "UIShopView.ScrollToAreaAnimID";

  // Looks the model up at each call and returns a reference, not a copy. In a routine it is better
  // to call it again after a pause than to hold on to a list from before.
  const ShopModel::GeneralShop& Shop() const { return Singleton<ShopModel>::Ref().Shop(); }
  // A routine can pause between its steps, and events may arrive meanwhile. Whatever it has read
  // before a pause may have changed when it goes on.
  engine::Routine RefreshUICo();
  engine::Routine DeferredToCurrencyCo();
  void RefreshGroups();
  void RefreshDiscountGroup();
  void RefreshTimeLimitedAppearanceGroup();
  void RefreshCardGroup();
  void RefreshExchangeGroup();
  /// What the player holds of that which the exchange takes.
  void ShowExchangePurses();
  void RefreshCollectionGroup();
  void RefreshCollectionArea();
  void InitRechargeItem();
  // Takes the id of a single offer, so that a change to it need not go through
  // RefreshDiscountGroup and the whole list.
  void UpdateDiscountItem(int id);
  void ShowDiscountArea();
  /// The one of its tiles that shows these goods.
  template <class Tile>
  static Tile* FindTile(const std::vector<engine::Ref<Tile>>& tiles, int id);

  /// Writes what is left until a group changes, now and every minute.
  void CountDown(const char* name, int64_t ShopModel::GeneralShop::* end,
                 engine::Ref<engine::Text> UIGeneralShopView::* text, bool inDays);
  // CountDown above takes pointers to members: one to the field of GeneralShop that holds the end,
  // one to the text of this class. So one method can serve several groups, and the end can be read
  // afresh from the model each time. This helper gets the finished values instead and, being
  // static, touches nothing of the screen but the text it is given.
  static bool WriteCountDown(engine::Text& text, int64_t end, bool inDays);
  void RefreshDiscountCountDown();

  // Bars.
  void SetNavigationBar(NavigationType type, NavigationBarState state);
  void ResetNavigationBars(bool includeUnActive);
  void OnNavigationChanged();
  void OnNavigationBarNewTagChanged();
  void MarkBar(NavigationType type, bool isNew);
  void ShowArea(NavigationType type, bool shown);

  // Scrolling.
  void ScrollToArea(const engine::Object& area, bool animated, Action completed = {});
  void ScrollToCurrencyArea(bool animated, Action completed = {});
  // Unlike in the two methods above, completed has no default here. When their callers leave it
  // out it is an empty Action, so it must be tested before it is run.
  void ScrollTo(float left, bool animated, Action completed);
  void OnBeginDrag();
  void OnScrollValueChanged();

  void OnCurrencyNotEnoughEvent(int itemId);
  void CloseOldQuestions();

  Action closeCallback_;
  int currencyItemId_ = 0;        // the screen was opened for it
  float place_ = 0;               // of the page, when a battle began
  bool isScrollStopped_ = false;  // the bars stay as they are
  bool isRefreshRequested_ = false;
  engine::RoutineHandle refreshing_;

  // The tile lists are not among the FIELDS: they start empty and grow while the screen is in use.
  // As tiles are kept for reuse, a list may be longer than the goods now on sale, so its size
  // doesn't tell how many there are.
  std::vector<engine::Ref<UIGeneralShopDiscountItem>> discountTiles_;
  // Both lists hold the same kind of tile but belong to different groups. Kept apart, a search by
  // id in one can't return a tile of the other.
  std::vector<engine::Ref<UIShopCollectingItem>> lookTiles_, collectionTiles_;
  std::vector<engine::Ref<UIShopCardItem>> cardTiles_;
  std::vector<engine::Ref<UIShopExchangeItem>> exchangeTiles_;

  // Red, green, blue and alpha from 0 to 1, so white and an opaque yellow. Both are in FIELDS, as
  // are the font sizes, so these numbers are only starting values.
  engine::Color NormalColor{1, 1, 1, 1}, HighlightColor{1, 0.92f, 0.016f, 1};
  float NormalFontSize = 24, HighlightFontSize = 28;
  engine::Ref<engine::ScrollView> ScrollRectEx;
  engine::Ref<engine::HorizontalLayout> ContentLayout;
  // By NavigationType.
  std::vector<engine::Ref<engine::Object>> NavigationAreas, NavigationBars, NavigationHighlights,
      NavigationBarNewTags;
  std::vector<engine::Ref<engine::Text>> NavigationLabels;
  engine::Ref<engine::Object> NavigationBar, NavigationBarTag, NavigationBarFreeTag;
  std::vector<engine::Ref<engine::Object>> UniqueTags, FreeTags;

  engine::Ref<engine::Object> GiftGroup, DiscountGroup, CardGroup, CardGrid, TimeLimitedAppearanceGroup,
      TimeLimitedAppearanceTrans, NewTimeLimitedAppearanceObj, CollectionGroup, CollectionTrans,
      NewCollectObj, ExchangeGroup, ExchangeGrid, NewExchangeObj, CurrencyItems, NewCurrencyObj, AgreementObj;
  std::vector<engine::Ref<engine::Image>> ExchangePurses;
  engine::Ref<UIShopGiftItem> GiftItem;
  engine::Ref<engine::Text> CardRefreshCountDownTxt, TimeLimitedAppearanceRefreshCountDownTxt,
      CollectionRefreshCountDownTxt, ExchangeRefreshCountDownTxt;
  std::vector<engine::Ref<UIRechargeItem>> RechargeItems;
  std::vector<engine::Ref<UICoinsItem>> UICoinsItems;
  engine::Ref<UIShopCheeseItem> CheeseItem;
  engine::Ref<CommonHeroVoice> HeroVoice;

  // Ties the members to their names. A new control, a method for a button or a handler has to be
  // entered here too. EVENTS lists pairs, first the handler and then its message, and the
  // parameters of the handler must fit what the message carries. ShowExchangePurses hangs directly
  // on kHoldingsChanged, so a change of holdings reaches the purses without a full RefreshUI.
  DESCRIBE(UIGeneralShopView, TitledLayer,
           FIELDS(NormalColor, HighlightColor, NormalFontSize, HighlightFontSize, ScrollRectEx, ContentLayout,
                  NavigationAreas, NavigationBars, NavigationHighlights, NavigationBarNewTags,
                  NavigationLabels, NavigationBar, NavigationBarTag, NavigationBarFreeTag, UniqueTags,
                  FreeTags, GiftGroup, DiscountGroup, CardGroup, CardGrid, TimeLimitedAppearanceGroup,
                  TimeLimitedAppearanceTrans, NewTimeLimitedAppearanceObj, CollectionGroup, CollectionTrans,
                  NewCollectObj, ExchangeGroup, ExchangeGrid, NewExchangeObj, ExchangePurses, CurrencyItems,
                  NewCurrencyObj, AgreementObj, GiftItem, CardRefreshCountDownTxt,
                  TimeLimitedAppearanceRefreshCountDownTxt, CollectionRefreshCountDownTxt,
                  ExchangeRefreshCountDownTxt, RechargeItems, UICoinsItems, CheeseItem, HeroVoice),
           METHODS(OnNavigationTo, OnClickAgreement, OnPurchaseBattlePassClicked, ForceRebuildCollectGroup),
           EVENTS(OnReconnectEvent, kReconnected, OnRefreshEvent, kShopChanged, OnUpdateShopItemEvent,
                  kShopItemChanged, OnRechargeSuccessEvent, kRecharged, OnCollectItemSuccessEvent,
                  kGoodsBought, OnBuyMiniDrawBoxEvent, kPurchasePraised, ShowExchangePurses, kHoldingsChanged,
                  OnBuyTimeLimitedAppearanceSuccessEvent, kLookBought))
};

}  // namespace Game
