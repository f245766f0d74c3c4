/*
 * Runs the general shop page: areas side by side, with a navigation bar that follows the sideways
 * scroll. RefreshUI starts a routine that fills the areas from the shop model, lays them out and
 * scrolls to the start, to a restored place or to the currency area. Tiles are made once, then
 * kept and refilled. Countdowns are named repeating calls, which a refresh cancels and starts
 * anew. Purchases come back as events that find a tile by id, after which the area and its tags
 * are worked out again. isScrollStopped_ decides whether scrolling may move the highlight.
 */
#include "shop/ui_general_shop_view.h"

#include <algorithm>
#include <cmath>

#include "config/load_config_mgr.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "foundation/voice_model.h"
#include "model/player/red_point_model.h"
#include "model/player/reports.h"
#include "shop/shop_controller.h"
#include "ui/dialogs/price.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIGeneralShopView)

namespace {

using Area = UIGeneralShopView::NavigationType;
using ShopType = ShopModel::ShopType;

constexpr Extra<float> kPlace{"Place"};
constexpr const char* kTick = "RefreshDiscountCountDown";  // of the offers

// The value of an area is its place in the navigation lists, so areas, bars, labels and highlights
// have to be kept in the order of the enum.
size_t IndexOf(Area area) {
  return static_cast<size_t>(area);
}

/// Grows the tiles to so many. One that can't be made leaves its goods unseen.
template <class Tile, class Prepare>
void Grow(std::vector<engine::Ref<Tile>>& tiles, size_t count, const char* key, engine::Object& parent,
          Prepare prepare) {
  // Tiles are never taken away: with 3 tiles and 5 goods two are made, with 8 tiles and 5 goods
  // none. The surplus is left for the caller to hide.
  while (tiles.size() < count) {
    engine::Object* made = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode(key), &parent);
    Tile* tile = made ? made->Get<Tile>() : nullptr;
    // Leaving is necessary here, since the list would not grow and the loop would not end.
    if (!tile) return;
    // Runs once in a tile's life, so handlers set here are not added again by later refreshes.
    prepare(*tile);
    tiles.emplace_back(tile);
  }
}

// Hidden tiles don't count, so tiles have to be shown or hidden before this is asked.
template <class Tile>
bool AnyNew(const std::vector<engine::Ref<Tile>>& tiles) {
  return std::ranges::any_of(tiles,
                             [](const auto& tile) { return tile->Object().ActiveSelf() && tile->IsNew(); });
}

bool OnSale(const ShopModel::CollectingItemPtr& goods) {
  return goods && !goods->Sellout;
}
/// Nobody needs a look twice.
bool Wanted(const ShopModel::CollectingItemPtr& look) {
  return OnSale(look) && !look->OwnItem();
}

/// Each tile shows the goods of its place, as far as the list goes.
template <class Tile, class Goods, class Shown>
void Fill(const std::vector<engine::Ref<Tile>>& tiles, const std::vector<Goods>& goods, Shown shown) {
  for (size_t i = 0; i < tiles.size(); ++i) {
    // Tiles past the end of the list get null, so the shown test must accept null. With 5 tiles
    // and 3 goods, tiles 3 and 4 are emptied and hidden.
    const Goods one = i < goods.size() ? goods[i] : nullptr;
    tiles[i]->Object().SetActive(shown(one));
    // Hidden tiles are given their goods as well, which keeps tile and list places equal and lets
    // ForceRebuildCollectGroup compare them later.
    tiles[i]->SetItem(one);
  }
}

}  // namespace

// ---------------------------------------------------------------- life

std::string UIGeneralShopView::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_Lobby_MainLayer_Prefab_1");
}

void UIGeneralShopView::Awake() {
  TitledLayer::Awake();
  if (Shop().CardExpired()) {
    // Makes OnEnter skip its own refresh, as the page is filled by OnRefreshEvent instead. That
    // event also clears the flag.
    isRefreshRequested_ = true;
    Singleton<ShopController>::Ref().OnReq1741();
  }
  // One handler serves the fixed tiles. Tiles made later get theirs when Grow prepares them.
  const CurrencyNotEnough ask = [this](int item) { OnCurrencyNotEnoughEvent(item); };
  CheeseItem->CurrencyNotEnoughEvent = ask;
  UICoinsItem::InitAll(UICoinsItems);
  for (const auto& pack : UICoinsItems) pack->CurrencyNotEnoughEvent = ask;
  GiftItem->CurrencyNotEnoughEvent = ask;
  ScrollRectEx->OnDragBegins.Add(this, [this](const engine::PointerEvent&) { OnBeginDrag(); });
  ScrollRectEx->OnScroll.Add(this, [this](engine::Vec2) { OnScrollValueChanged(); });
  // A hand that rests before it lets go leaves nothing to scroll.
  ScrollRectEx->OnDragEnds.Add(this, [this](const engine::PointerEvent&) { OnScrollValueChanged(); });
  ResetNavigationBars(true);
  constexpr const char* kKeeper = "Hero_1010_Figure";
  HeroVoice->SetHeroIcon(kKeeper, "bubble.low");
  HeroVoice->SetLayerType(static_cast<int>(VoiceModel::LayerType::Shop));
}

void UIGeneralShopView::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  currencyItemId_ = intent->Extras().Get(ScrollToCurrencyItemIDKey);
  closeCallback_ = intent->Extras().Get(CallBackKey);
  if (intent->CheckAction(Intent::ACTION_RESTORE_DATA) && intent->GetOutState()) {
    // A restored page goes back to where it was, so the wish to land on a currency is dropped;
    // otherwise RefreshUI would choose the currency routine and ignore place_.
    currencyItemId_ = 0;
    place_ = intent->GetOutState()->Get(kPlace);
  }
  if (!isRefreshRequested_) RefreshUI();
  ReportDoing(Constant::EnumGameModelType::Shop);
  using Voice = VoiceModel::ConditionType;
  const Voice welcome = ShopModel::IsDayFreeDiscount() ? Voice::Condtn_1002 : Voice::Condtn_1001;
  HeroVoice->PlayHeroVoice(static_cast<int>(welcome));
}

void UIGeneralShopView::OnResume() {
  TitledLayer::OnResume();
  ReportDoing(Constant::EnumGameModelType::Shop);
}

void UIGeneralShopView::OnSaveInstanceState(Bundle& outState) {
  TitledLayer::OnSaveInstanceState(outState);
  // The offset is read back in OnEnter under the same key and used by the first full refresh.
  outState.Put(kPlace, ScrollRectEx->Offset().x);
}

bool UIGeneralShopView::OnViewWillDismiss() {
  constexpr int kLeft = 211;
  ReportStep(kLeft);
  return false;
}

void UIGeneralShopView::OnExit() {
  TitledLayer::OnExit();
  for (const RedPosType type : {RedPosType::DiscountShop, RedPosType::CardShop, RedPosType::CollectionShop,
                                RedPosType::LimitTime, RedPosType::Radinbow})
    if (const auto seen = Singleton<RedPointModel>::Ref().GetRedPosListFromType(type); !seen.empty())
      RedPointController::OnSyncStateRedPosProto(type, seen, 1);
}

void UIGeneralShopView::OnDestroy() {
  TitledLayer::OnDestroy();
  // Emptied before the call, so the callback runs once at most.
  if (const Action closed = std::exchange(closeCallback_, {})) closed();
}

// ---------------------------------------------------------------- the page

void UIGeneralShopView::RefreshUI() {
  // One routine at a time: a new refresh drops the old one wherever it waits, so the two can't
  // fill and scroll the page in turns.
  refreshing_.Stop();
  // currencyItemId_ stays set after use, so a later refresh of the same page goes to the currency
  // area again.
  refreshing_ = Run(currencyItemId_ > 0 ? DeferredToCurrencyCo() : RefreshUICo());
}

// Spreads the work over several frames, so the page may be half filled between two steps.
engine::Routine UIGeneralShopView::RefreshUICo() {
  RefreshGroups();
  co_await engine::EndOfFrame();
  InitRechargeItem();
  co_await engine::EndOfFrame();
  OnNavigationChanged();
  co_await engine::EndOfFrame();
  AgreementObj->SetActive(false);
  // The layout must be done before scrolling, because ScrollTo limits the target by the width of
  // the content.
  engine::LayoutNow(ContentLayout->Object());
  // The restored place is used up here; the next refresh finds 0 and starts at the left end.
  ScrollTo(std::exchange(place_, 0.f), false, {});
  co_await engine::EndOfFrame();
}

// Fills and scrolls within the first frame, so the page opens at the currency area instead of
// travelling there.
engine::Routine UIGeneralShopView::DeferredToCurrencyCo() {
  InitRechargeItem();
  RefreshGroups();
  engine::LayoutNow(ContentLayout->Object());
  ScrollToCurrencyArea(false, [this] { SetNavigationBar(Area::Currency, NavigationBarState::Highlight); });
  co_await engine::EndOfFrame();
  ScrollToCurrencyArea(false);  // taller windows have scaled the goods by now
  OnNavigationChanged();
  AgreementObj->SetActive(false);
}

void UIGeneralShopView::RefreshGroups() {
  RefreshDiscountGroup();
  RefreshTimeLimitedAppearanceGroup();
  RefreshCardGroup();
  RefreshExchangeGroup();
  RefreshCollectionGroup();
}

void UIGeneralShopView::InitRechargeItem() {
  CurrencyItems->SetActive(true);
  // A pack keeps its first recharge mark until the shop lists its ID among those already used.
  for (const auto& pack : RechargeItems) pack->SetFirstRecharge(!Shop().ContainsFirstRecharge(pack->ID));
  NewCurrencyObj->SetActive(false);
}

void UIGeneralShopView::ShowArea(Area area, bool shown) {
  const size_t i = IndexOf(area);
  if (i < NavigationAreas.size()) NavigationAreas[i]->SetActive(shown);
  // Read before the bar is set, so an area that is refreshed while chosen keeps its highlight.
  const bool chosen = i < NavigationHighlights.size() && NavigationHighlights[i]->ActiveSelf();
  SetNavigationBar(area, !shown   ? NavigationBarState::Disabled
                         : chosen ? NavigationBarState::Highlight
                                  : NavigationBarState::Normal);
}

// ---------------------------------------------------------------- offers

void UIGeneralShopView::RefreshDiscountGroup() {
  GiftGroup->SetActive(true);
  const auto free = Shop().FreeItem();
  GiftItem->Object().SetActive(free && !free->SellOut());
  // The free offer has a tile of its own and may be null, which empties that tile.
  GiftItem->SetDiscount(free);

  // Cancelled first, so repeated refreshes don't stack up ticks, and an expired list is left
  // without one.
  CancelInvoke(kTick);
  if (!Shop().DiscountExpired())
    Invoke(kTick, COUNT_DOWN_REFRESH_INTERVAL, COUNT_DOWN_REFRESH_INTERVAL,
           [this] { RefreshDiscountCountDown(); });

  // A copy, because the free offer is taken out below and must stay in the shop's own list.
  auto gifts = Shop().DiscountItems;
  if (free) std::erase(gifts, free);
  DiscountGroup->SetActive(!gifts.empty());
  Grow(discountTiles_, gifts.size(), "UI_Lobby_Shop_DiscountItem", *DiscountGroup, [this](auto& tile) {
    tile.CurrencyNotEnoughEvent = [this](int item) { OnCurrencyNotEnoughEvent(item); };
  });
  for (size_t i = 0; i < discountTiles_.size(); ++i) {
    const bool shown = i < gifts.size();
    discountTiles_[i]->Object().SetActive(shown);
    discountTiles_[i]->SetDiscount(shown ? gifts[i] : nullptr);
  }
  ShowDiscountArea();
}

void UIGeneralShopView::ShowDiscountArea() {
  const bool shown = Shop().Exists(ShopType::Discount);
  ShowArea(Area::Discount, shown);
  MarkBar(Area::Discount, AnyNew(discountTiles_));
  engine::LayoutNow(ContentLayout->Object());
  // The hidden area may have been the chosen one, and its neighbours have moved, so the nearest
  // has to be found again.
  if (!shown) OnNavigationChanged();
}

void UIGeneralShopView::RefreshDiscountCountDown() {
  if (Shop().DiscountExpired()) {
    // Stops the tick before asking for new goods, so the request goes out once and not at every
    // interval. RefreshDiscountGroup starts it again.
    CancelInvoke(kTick);
    Singleton<ShopController>::Ref().OnReq1741();
    return;
  }
  for (const auto& tile : discountTiles_) tile->DoCountDown();
}

void UIGeneralShopView::UpdateDiscountItem(int id) {
  if (id < 1) return;
  const auto gift = Shop().FindDiscountItem(id);
  if (GiftItem->discount() && GiftItem->discount()->ID == id) {
    GiftItem->SetDiscount(gift);
    // The free offer is hidden after any update of its id, whereas the tiles below stay while
    // their gift is neither sold out nor invalid.
    GiftItem->Object().SetActive(false);
  }
  for (const auto& tile : discountTiles_) {
    if (!tile->discount() || tile->discount()->ID != id) continue;
    tile->SetDiscount(gift);
    tile->Object().SetActive(gift && !gift->SellOut() && !gift->Invalid());
  }
  ShowDiscountArea();
}

// ---------------------------------------------------------------- goods

void UIGeneralShopView::RefreshCardGroup() {
  CardGroup->SetActive(true);
  CountDown("RefreshCountDown", &ShopModel::GeneralShop::NextFreshTime,
            &UIGeneralShopView::CardRefreshCountDownTxt, false);
  const auto& cards = Shop().CardItems;
  Grow(cardTiles_, cards.size(), "UI_Lobby_Shop_Card_Item", *CardGrid, [this](auto& tile) {
    tile.CurrencyNotEnoughEvent = [this](int item) { OnCurrencyNotEnoughEvent(item); };
  });
  // Only empty places are hidden here, so a card that is sold out stays in view, unlike the looks
  // and collectables below.
  Fill(cardTiles_, cards, [](const auto& goods) { return goods != nullptr; });
  ShowArea(Area::Card, Shop().Exists(ShopType::Card));
  // A free card counts as fresh even if no tile is new, so the free tag never stands without the
  // other.
  const bool free = Shop().ExistsFreeCard(), fresh = free || AnyNew(cardTiles_);
  for (const auto& tag : FreeTags) tag->SetActive(free);
  for (const auto& tag : UniqueTags) tag->SetActive(fresh);
  NavigationBarFreeTag->SetActive(free);
  NavigationBarTag->SetActive(fresh);
  engine::LayoutNow(*NavigationAreas.at(IndexOf(Area::Card)));
}

void UIGeneralShopView::RefreshTimeLimitedAppearanceGroup() {
  CountDown("RefreshTimeLimitedAppearanceCountDown", &ShopModel::GeneralShop::TimeLimitedNextFreshTime,
            &UIGeneralShopView::TimeLimitedAppearanceRefreshCountDownTxt, true);
  const auto& looks = Shop().TimeLimitedAppearanceItems;
  Grow(lookTiles_, looks.size(), "UI_Lobby_Shop_CollectingItem", *TimeLimitedAppearanceTrans,
       [this](auto& tile) {
         tile.Type = ShopType::TimeLimitedAppearance;
         tile.CurrencyNotEnoughEvent = [this](int item) { OnCurrencyNotEnoughEvent(item); };
         tile.OnBuyConfirmedEvent = [](int id) { Singleton<ShopController>::Ref().OnReq1715(id); };
       });
  // Looks that are sold out or already owned are hidden, but their tiles still hold them.
  Fill(lookTiles_, looks, Wanted);
  RefreshCollectionArea();
}

void UIGeneralShopView::RefreshCollectionGroup() {
  CountDown("CollectionRefreshCountDown", &ShopModel::GeneralShop::CollectionNextFreshTime,
            &UIGeneralShopView::CollectionRefreshCountDownTxt, false);
  const auto& looks = Shop().CollectingItems;
  Grow(collectionTiles_, looks.size(), "UI_Lobby_Shop_CollectingItem", *CollectionTrans, [this](auto& tile) {
    tile.CurrencyNotEnoughEvent = [this](int item) { OnCurrencyNotEnoughEvent(item); };
    tile.OnBuyConfirmedEvent = [](int id) {
      Singleton<ShopController>::Ref().OnReq1742(id, 0, static_cast<int>(Constant::EnumAnimType::None));
    };
  });
  // Owning a collectable does not hide it here; being sold out does.
  Fill(collectionTiles_, looks, OnSale);
  RefreshCollectionArea();
}

void UIGeneralShopView::ForceRebuildCollectGroup() {
  // Finds goods on sale whose tile is hidden, as OnCollectItemSuccessEvent leaves it after a
  // purchase. One such tile is reason enough to fill the group again.
  const auto missing = [](const auto& tile) { return !tile->Object().ActiveSelf() && OnSale(tile->Item()); };
  if (std::ranges::any_of(collectionTiles_, missing)) RefreshCollectionGroup();
}

/// Looks for a limited time and those that always come again share it.
void UIGeneralShopView::RefreshCollectionArea() {
  // Either group keeps the area open. With looks but no collection, the area and its bar stay and
  // just CollectionGroup is hidden. Both groups call this when refreshed, so the later call
  // settles the result.
  const bool looks = Shop().Exists(ShopType::TimeLimitedAppearance),
             collection = Shop().Exists(ShopType::Collection);
  TimeLimitedAppearanceGroup->SetActive(looks);
  CollectionGroup->SetActive(collection);
  ShowArea(Area::Collection, looks || collection);
  NewTimeLimitedAppearanceObj->SetActive(AnyNew(lookTiles_));
  NewCollectObj->SetActive(AnyNew(collectionTiles_));
  MarkBar(Area::Collection, AnyNew(lookTiles_) || AnyNew(collectionTiles_));
  engine::LayoutNow(*NavigationAreas.at(IndexOf(Area::Collection)));
}

void UIGeneralShopView::RefreshExchangeGroup() {
  CountDown("RefreshExchangeCountDown", &ShopModel::GeneralShop::ExchangeNextFreshTime,
            &UIGeneralShopView::ExchangeRefreshCountDownTxt, true);
  const auto& goods = Shop().ExchangeItems;
  Grow(exchangeTiles_, goods.size(), "UI_Lobby_Shop_ExchangeItem", *ExchangeGrid, [](auto&) {});
  Fill(exchangeTiles_, goods, [](const auto& one) { return one != nullptr; });
  ShowExchangePurses();
  ShowArea(Area::Exchange, Shop().Exists(ShopType::Exchange));
  NewExchangeObj->SetActive(AnyNew(exchangeTiles_));
  MarkBar(Area::Exchange, AnyNew(exchangeTiles_));
  engine::LayoutNow(*NavigationAreas.at(IndexOf(Area::Exchange)));
}

void UIGeneralShopView::ShowExchangePurses() {
  std::vector<int> taken;
  // Gathers each currency once, in the order it first appears: goods costing items 7, 3, 7 give
  // purses for 7 and 3.
  for (const auto& goods : Shop().ExchangeItems)
    if (goods && goods->ConsumeId > 0 && std::ranges::find(taken, goods->ConsumeId) == taken.end())
      taken.push_back(goods->ConsumeId);
  // Spare purses are hidden, and currencies beyond the number of purses are not shown.
  for (size_t i = 0; i < ExchangePurses.size(); ++i) {
    engine::Image& purse = *ExchangePurses[i];
    purse.Object().SetActive(i < taken.size());
    if (i >= taken.size()) continue;
    const Price price{taken[i]};
    SetPicture(&purse, price.Icon());
    purse.Object().GetBelow<engine::Text>()->SetText(std::to_string(price.Held()));
  }
}

// Null when no tile has the id. A hidden tile can be found too, since it keeps its goods.
template <class Tile>
Tile* UIGeneralShopView::FindTile(const std::vector<engine::Ref<Tile>>& tiles, int id) {
  const auto found =
      std::ranges::find_if(tiles, [&](const auto& tile) { return tile->Item() && tile->Item()->Id == id; });
  return found == tiles.end() ? nullptr : found->Get();
}

// ---------------------------------------------------------------- what is left of the day

bool UIGeneralShopView::WriteCountDown(engine::Text& text, int64_t end, bool inDays) {
  int days = 0, hours = 0, minutes = 0;
  // An end below 1 means no time is set: Convert is not called, the text shows zeros and the
  // result is false. One day, 2 hours and 5 minutes read as 1 and 2 in days, or as 26 and 5 in
  // hours.
  const bool runs = end >= 1 && TimeTools::Convert(end, days, hours, minutes);
  // Right after midnight a whole day is left.
  text.SetText(
      inDays ? Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_7"), days, hours)
             : Format(LanguageMgr::LanguageUI("UI_Lobby_General_Shop_Prefab_3"), days * 24 + hours, minutes));
  return runs;
}

// Takes the end and the text as member pointers, so one method serves several groups and each tick
// reads the end time anew from the shop. A time that has already run out is written once and gets
// no tick.
void UIGeneralShopView::CountDown(const char* name, int64_t ShopModel::GeneralShop::* end,
                                  engine::Ref<engine::Text> UIGeneralShopView::* text, bool inDays) {
  CancelInvoke(name);
  if (!WriteCountDown(*(this->*text), Shop().*end, inDays)) return;
  Invoke(name, COUNT_DOWN_REFRESH_INTERVAL, COUNT_DOWN_REFRESH_INTERVAL,
         [this, name = std::string(name), end, text, inDays] {
           const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
           // At the end the tick just stops; no new goods are requested from here.
           if (Shop().*end <= now)
             CancelInvoke(name);
           else
             WriteCountDown(*(this->*text), Shop().*end, inDays);
         });
}

// ---------------------------------------------------------------- bars

void UIGeneralShopView::SetNavigationBar(Area area, NavigationBarState state) {
  const size_t i = IndexOf(area);
  // Does nothing until both lists cover all the areas, so the indexing below stays in range.
  if (NavigationBars.size() < IndexOf(Area::Count) || NavigationLabels.size() < IndexOf(Area::Count)) return;
  const bool chosen = state == NavigationBarState::Highlight;
  NavigationBars[i]->SetActive(state != NavigationBarState::Disabled);
  // A hidden bar keeps its old highlight and label; ResetNavigationBars puts the highlight out.
  if (state == NavigationBarState::Disabled) return;
  NavigationHighlights[i]->SetActive(chosen);
  NavigationLabels[i]->color = chosen ? HighlightColor : NormalColor;
  NavigationLabels[i]->font_size = (chosen ? HighlightFontSize : NormalFontSize) / NavigationLabels[i]->unit;
}

void UIGeneralShopView::ResetNavigationBars(bool includeUnActive) {
  // Normal also makes a bar visible, so hidden ones are skipped unless the caller wants them all
  // back.
  for (size_t i = 0; i < NavigationBars.size(); ++i)
    if (includeUnActive || NavigationBars[i]->ActiveSelf())
      SetNavigationBar(static_cast<Area>(i), NavigationBarState::Normal);
  // Covers the highlights of hidden bars, which the loop may have passed over.
  for (const auto& highlight : NavigationHighlights) highlight->SetActive(false);
}

void UIGeneralShopView::SetNavigationBarHighlight(Area area) {
  // Resetting first leaves a single bar lit.
  ResetNavigationBars(false);
  SetNavigationBar(area, NavigationBarState::Highlight);
}

void UIGeneralShopView::MarkBar(Area area, bool isNew) {
  if (IndexOf(area) < NavigationBarNewTags.size()) NavigationBarNewTags[IndexOf(area)]->SetActive(isNew);
}

namespace {

/// How far an area begins from the left end of the page.
float LeftOf(const engine::Object& area) {
  // Works for any pivot. An area at 300 whose rect starts at -200, in a parent whose rect starts
  // at -1000, begins 300 - 200 + 1000 = 1100 from the left.
  return area.LocalPosition().x + area.LocalRect().min.x - area.Parent()->LocalRect().min.x;
}

}  // namespace

void UIGeneralShopView::OnNavigationChanged() {
  NavigationBar->SetActive(true);
  if (NavigationAreas.size() < IndexOf(Area::Count)) return;
  const auto distance = [left = ScrollRectEx->Offset().x](const engine::Object& area) {
    return std::abs(LeftOf(area) - left);
  };
  // Currency is the fallback and is measured without asking whether it is active. The others must
  // be strictly nearer: at offset 500, an area at 600 beats one at 0, by 100 against 500.
  Area nearest = Area::Currency;
  float shortest = distance(*NavigationAreas[IndexOf(nearest)]);
  for (const Area area : {Area::Discount, Area::Card, Area::Collection, Area::Exchange}) {
    const engine::Object& each = *NavigationAreas[IndexOf(area)];
    if (!each.ActiveSelf() || distance(each) >= shortest) continue;
    nearest = area;
    shortest = distance(each);
  }
  // At the right end nothing can come to the left edge any more.
  const float end = ContentLayout->Object().Size().x - ScrollRectEx->ViewSize().x;
  // With content 3000 wide and a window of 1200 the end is 1800, so Currency is chosen from 1799
  // on. A page that fits its window has no end to reach and is left to the distances.
  if (end > 0 && ScrollRectEx->Offset().x >= end - 1) nearest = Area::Currency;
  SetNavigationBarHighlight(nearest);
}

void UIGeneralShopView::OnNavigationBarNewTagChanged() {
  const bool free = Shop().ExistsFreeCard();
  MarkBar(Area::Discount, AnyNew(discountTiles_));
  NavigationBarFreeTag->SetActive(free);
  NavigationBarTag->SetActive(free || AnyNew(cardTiles_));
  // Follows the tag inside the area instead of asking the tiles again.
  MarkBar(Area::Exchange, NewExchangeObj->ActiveSelf());
  MarkBar(Area::Collection, AnyNew(lookTiles_) || AnyNew(collectionTiles_));
}

void UIGeneralShopView::OnNavigationTo(int type) {
  if (type < 0 || type >= static_cast<int>(Area::Count)) return;
  const Area area = static_cast<Area>(type);
  // Keeps OnScrollValueChanged from lighting the bars of the areas that are passed on the way.
  isScrollStopped_ = true;
  SetNavigationBarHighlight(area);
  if (area == Area::Currency)
    ScrollToCurrencyArea(true);
  else if (IndexOf(area) < NavigationAreas.size())
    ScrollToArea(*NavigationAreas[IndexOf(area)], true);
}

// ---------------------------------------------------------------- scrolling

void UIGeneralShopView::ScrollTo(float left, bool animated, Action completed) {
  // Never below 0, because std::clamp needs its upper bound to be no less than its lower one. With
  // 3000 of content in a window of 1200, a wish for 2500 becomes 1800 and one for -50 becomes 0.
  const float end = std::max(0.f, ContentLayout->Object().Size().x - ScrollRectEx->ViewSize().x);
  const float to = std::clamp(left, 0.f, end);
  // Both the drift of the last swipe and an earlier animation would go on moving the offset
  // against the new target.
  ScrollRectEx->StopMovement();
  engine::KillTweens(SCROLL_TO_AREA_ANIM_ID);
  const auto place = [this](float x) { ScrollRectEx->SetOffset({x, ScrollRectEx->Offset().y}); };
  if (!animated) {
    place(to);
    // Without animation the callback runs before ScrollTo returns.
    if (completed) completed();
    return;
  }
  engine::ValueTo(
      *this, [this] { return ScrollRectEx->Offset().x; }, place, to, 0.4f)
      .SetEase(engine::Ease::OutQuad)
      .SetId(SCROLL_TO_AREA_ANIM_ID)
      .OnComplete(this, completed ? std::move(completed) : Action([] {}));
}

void UIGeneralShopView::ScrollToArea(const engine::Object& area, bool animated, Action completed) {
  ScrollTo(LeftOf(area), animated, std::move(completed));
}

void UIGeneralShopView::ScrollToCurrencyArea(bool animated, Action completed) {
  // The area closes the page, so its start is the content's width less its own: 3000 - 1000 =
  // 2000. In a window of 1200, ScrollTo cuts that to 1800.
  const float width = NavigationAreas.at(IndexOf(Area::Currency))->Size().x;
  ScrollTo(ContentLayout->Object().Size().x - width, animated, std::move(completed));
}

void UIGeneralShopView::OnBeginDrag() {
  // The hand takes over from a running scroll, and clearing the flag lets the highlight follow it
  // again.
  engine::KillTweens(SCROLL_TO_AREA_ANIM_ID);
  isScrollStopped_ = false;
}

void UIGeneralShopView::OnScrollValueChanged() {
  if (ScrollRectEx->Dragging() || isScrollStopped_) return;
  OnNavigationChanged();
  // While the page still moves fast, just the highlight follows. Below the threshold the scroll
  // counts as finished, and the tags are brought up to date once until the next drag.
  if (std::abs(ScrollRectEx->velocity.x) >= SCROLL_VELOCITY_THRESHOLD) return;
  isScrollStopped_ = true;
  OnNavigationBarNewTagChanged();
}

// ---------------------------------------------------------------- what the player wants

void UIGeneralShopView::OnCurrencyNotEnoughEvent(int itemId) {
  UITools::ShowConfirm(
      LanguageMgr::LanguageUI(UITools::IsCoin(itemId) ? "common_go_to_buy_coins" : "common_go_to_recharge"),
      Owned(this, [this] {
        // Both coins and other currencies lead to the same area, and its bar is lit on arrival.
        // The flag keeps the bars still until then.
        isScrollStopped_ = true;
        ScrollToCurrencyArea(true, [this] { SetNavigationBarHighlight(Area::Currency); });
      }));
}

void UIGeneralShopView::OnPurchaseBattlePassClicked() {
  OfferTicket(this);
}

void UIGeneralShopView::OnClickAgreement(int index) {
  constexpr const char* kText = "UI_Shop_AgreementTips0{0}";
  // Index 0 takes the keys ending in 01 and 03, index 1 those ending in 02 and 04.
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI(Format(kText, index + 1)),
                            LanguageMgr::LanguageUI(Format(kText, index + 3)));
}

// ---------------------------------------------------------------- what happens meanwhile

void UIGeneralShopView::OnReconnectEvent() {
  // isRefreshRequested_ is left alone, so if new goods come back, open questions about the old
  // ones are closed.
  Singleton<ShopController>::Ref().OnReq1741();
}

void UIGeneralShopView::OnRefreshEvent(bool newGoods) {
  // The exchange comes first so that the flag is cleared on every refresh, new goods or not. A
  // refresh asked for in Awake closes no questions.
  if (!std::exchange(isRefreshRequested_, false) && newGoods) CloseOldQuestions();
  ScrollRectEx->ScrollToStart();
  RefreshUI();
}

/// They ask about goods that are no longer there.
void UIGeneralShopView::CloseOldQuestions() {
  for (const LayerType& type :
       {LayerType::UI_Card_BuyConfirm_Layer, LayerType::UI_MultiItems_BuyConfirm_Layer,
        LayerType::UI_BuyConfirm_Layer, LayerType::UI_SelectAwardLayer_Prefab})
    if (LayerManager::IsOpen(type)) LayerManager::Close(type);
  TellNewGoods();
}

void UIGeneralShopView::OnUpdateShopItemEvent(int type, int id) {
  if (type == static_cast<int>(ShopModel::Type::Discount)) UpdateDiscountItem(id);
}

void UIGeneralShopView::OnRechargeSuccessEvent(int id) {
  // Ids count from 1 and follow the order of RechargeItems: id 1 is the first pack. Others are
  // ignored.
  if (id >= 1 && id <= static_cast<int>(RechargeItems.size())) RechargeItems[id - 1]->SetFirstRecharge(false);
}

void UIGeneralShopView::OnCollectItemSuccessEvent(int id, int buyTimes) {
  // The id is looked up in cards, collectables and exchange goods in turn, and a match in one does
  // not end the search.
  if (UIShopCardItem* card = FindTile(cardTiles_, id)) {
    // Read before the tile hears of the purchase, while it surely still holds the card that was
    // bought.
    const bool free = card->Item()->Price == 0;
    card->OnBuySucceeded();
    if (free)
      for (const auto& tag : FreeTags) tag->SetActive(false);
    for (const auto& tag : UniqueTags) tag->SetActive(AnyNew(cardTiles_));
    OnNavigationBarNewTagChanged();
  }
  if (UIShopCollectingItem* look = FindTile(collectionTiles_, id)) {
    // Hidden before the area is refreshed, as the new tags count visible tiles.
    look->Object().SetActive(false);
    RefreshCollectionArea();
    OnNavigationChanged();
    engine::LayoutNow(ContentLayout->Object());
  }
  if (UIShopExchangeItem* traded = FindTile(exchangeTiles_, id)) traded->OnBuySucceeded(buyTimes);
}

void UIGeneralShopView::OnBuyTimeLimitedAppearanceSuccessEvent(int id) {
  if (UIShopCollectingItem* look = FindTile(lookTiles_, id)) look->Object().SetActive(false);
  RefreshCollectionArea();
  // The highlight is worked out again just when the last group has gone and taken the area with
  // it.
  if (!NavigationAreas.at(IndexOf(Area::Collection))->ActiveSelf()) OnNavigationChanged();
  engine::LayoutNow(ContentLayout->Object());
}

void UIGeneralShopView::OnBuyMiniDrawBoxEvent(int voice) {
  // A voice of 0 means that nothing is said.
  if (voice != 0) HeroVoice->PlayHeroVoice(voice);
}

}  // namespace Game
