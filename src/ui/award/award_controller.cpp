/*
 * Leads the player through awards as chains of screens, and offers the bag writes and events of
 * Award under static names. Most paths build an Award, which sees to marks, bag and events, and
 * then open a layer through AwardQueue; the callback of that layer opens the next step or ends the
 * chain. Marks are set while the bag still lacks the new cards, so a write to the bag has to come
 * after them. The queue of activation cards and the number of its list belong to the object, while
 * the two marks are static and stay set until they are cleared.
 */
#include "ui/award/award_controller.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "config/item_tables.h"
#include "foundation/constant.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "model/cards/skin_model.h"
#include "model/cards/talent_model.h"
#include "model/player/item_model.h"
#include "model/player/player_events.h"
#include "net/login_data.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_extras.h"
#include "ui/award/award_layers.h"
#include "ui/award/award_queue.h"
#include "ui/award/choose_award_layers.h"
#include "ui/award/item_merge_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/ui_view.h"

namespace Game {

namespace {

// Clears the marks at login, so that what one player won does not count for the next who signs in.
const AtLogin kClearAwardController("AwardController.OnClear",
                                    [](const Protocol::response1002&) { AwardController::OnClear(); });

void Call(const Action& action) {
  if (action) action();
}

// With flushBag the Award writes the bag and tells the features itself. Without it there are only
// marks and screens, and the bag is left to the caller, who must not have written it before this
// call if a new hero is to be noticed.
void Show(const Award& award, bool flushBag, const std::string& title, bool conversions, const Action& then) {
  if (flushBag) return award.Present(then, title, conversions);
  award.Mark();
  award.Show(title, conversions, then);
}

// The check has to come first: Model() is never null, not even for an empty Award, so null must be
// returned here for callers to see that there is nothing to show.
AwardController::ModelPtr Take(const Award& award) {
  if (award.IsNothing()) return nullptr;
  award.Take();
  return award.Model();
}

/// What a draw has brought is in the bag before it is seen.
AwardController::ModelPtr Drawn(const Award& award, bool flushBag) {
  // Mark must run before Take, which puts the very heroes into the bag that Mark looks for as
  // missing.
  award.Mark();
  if (flushBag) award.Take();
  return award.Model();
}

ItemType TypeOf(int item_id) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(item_id);
  return item ? item->GetItemType() : ItemType::None;
}

// Goes by the origin award, not the real one, so a box is found by what was granted. One match
// among the results is enough. An id the item table lacks counts as None, which no caller here
// asks for.
bool Has(const AwardResults& results, std::initializer_list<ItemType> types) {
  return std::ranges::any_of(results, [&](const Protocol::AwardResult& result) {
    const Protocol::AwardMsg& origin = result.award().originaward();
    return origin.has_bagitem() && std::ranges::find(types, TypeOf(origin.bagitem().itemid())) != types.end();
  });
}

}  // namespace

// ---------------------------------------------------------------- the bag

void AwardController::RefreshAward(const Protocol::CAwardMsg& award) {
  Award(award).Take();
}
void AwardController::RefreshAward(const Awards& awards) {
  Award(awards).Take();
}
void AwardController::RefreshAward(const AwardResults& results) {
  Award(results).Take();
}
void AwardController::RefreshAward(const Protocol::ConvertMsg& conversion) {
  Award(conversion).Take();
}
void AwardController::RefreshAwardNotDispatchMessage(const Protocol::CAwardMsg& award) {
  Award(award).Keep();
}
void AwardController::RefreshAwardNotDispatchMessage(const Awards& awards) {
  Award(awards).Keep();
}
void AwardController::RefreshAwardNotDispatchMessage(const Protocol::ConvertMsg& conversion) {
  Award(conversion).Keep();
}
void AwardController::DispatchMessage(const Protocol::CAwardMsg& award) {
  Award(award).Tell();
}
void AwardController::DispatchMessage(const Awards& awards) {
  Award(awards).Tell();
}
void AwardController::DispatchMessage(const Protocol::ConvertMsg& conversion) {
  Award(conversion).Tell();
}
AwardController::ModelPtr AwardController::OnRefreshAward(const Protocol::CAwardMsg& award) {
  return Take(Award(award));
}
AwardController::ModelPtr AwardController::OnRefreshAward(const Awards& awards) {
  return Take(Award(awards));
}
AwardController::ModelPtr AwardController::OnRefreshAward(const AwardResults& results) {
  // Unlike the two overloads above, this one also sets the marks. The Award is kept in a variable
  // so that Mark can run before Take writes the bag.
  const Award award(results);
  award.Mark();
  return Take(award);
}

void AwardController::ExcuteDispatchMessage(ItemType itemType, int itemID, int itemNum, int addedNum) {
  // Kinds without a case send nothing and raise no error, so a feature that wants to hear of
  // another kind needs a case here.
  switch (itemType) {
    case ItemType::Hero:
    case ItemType::Equip:
    case ItemType::Battle:
      MessageCenter::DispatchMessage(kCardGained, itemID, itemNum, addedNum);
      break;
    case ItemType::Coin:
      MessageCenter::DispatchMessage(kHoldingsChanged, itemID, itemNum, addedNum);
      break;
    case ItemType::TalentStone:
      MessageCenter::DispatchMessage(kTalentStonesChanged, itemID, itemNum, addedNum);
      break;
    default:
      break;
  }
}

// ---------------------------------------------------------------- marks

void AwardController::SetNewGoldHeroCard(const AwardModel& awardModel) {
  // A mark that is set stays set, so a later award without such a hero does not wipe it out. The
  // item must be a hero card, of gold rarity and absent from the bag; a call made after the bag
  // was written finds nothing new.
  if (ExistsNewGoldHeroCard) return;
  ExistsNewGoldHeroCard = awardModel.Exists([](const AwardItem& item) {
    const auto card = Singleton<CardModel>::Ref().GetBaseCardByItemID(item.ItemId);
    return card && card->ty == CardModel::CardItemType::HeroCard &&
           card->rare == static_cast<int>(Constant::CardRarity::Gold) &&
           !Singleton<ItemModel>::Ref().GetItem(item.ItemId);
  });
}

void AwardController::SetGoldCardRare(const AwardModel& awardModel) {
  // Goes by the row in the award table and not by the bag, so unlike the mark above it gives the
  // same answer before and after the award is written.
  if (ExistsGoldCardRare) return;
  ExistsGoldCardRare = awardModel.Exists([](const AwardItem& item) {
    const auto* award = Cfg_Award_JsonReader::GetConfig(item.AwardId);
    return award && award->rare == 4;
  });
}

void AwardController::OnClear() {
  ExistsNewGoldHeroCard = false;
  ExistsGoldCardRare = false;
}

// ---------------------------------------------------------------- the common chain

void AwardController::ShowCommonAward(const AwardResults& results, bool flushBag, const std::string& title,
                                      bool convertPreview, Action callback) {
  Show(Award(results), flushBag, title, convertPreview, callback);
}
void AwardController::ShowCommonAward(const Awards& awards, bool flushBag, const std::string& title,
                                      bool convertPreview, Action callback) {
  Show(Award(awards), flushBag, title, convertPreview, callback);
}
void AwardController::ShowCommonAward(const Protocol::CAwardMsg& award, bool flushBag,
                                      const std::string& title, Action callback) {
  // This overload has no switch for conversions: those in the message are passed on each time.
  Show(Award(award), flushBag, title, true, callback);
}

void AwardController::ShowCommonAward(const ModelPtr& awardModel, const ConvertMsgs& convertMsgs,
                                      const std::string& title, Action callback) {
  if (!awardModel) return Call(callback);
  // The tail of the chain is built first and handed to the list as its callback: the list closes,
  // the conversions open, and the caller's callback comes last. The lambda holds its own copy of
  // the messages, because the caller's may be gone by then.
  const Action convert = [=] { ShowAwardConvertOverviewLayer(convertMsgs, callback); };
  const std::vector<Card> cards = awardModel->CreateNewCardActivatingList();
  if (cards.empty()) return ShowItemListLayer(awardModel, title, convert);
  ShowNewCardActivatingLayer(cards, [=] {
    awardModel->OverviewItemList.empty() ? Call(callback) : ShowItemListLayer(awardModel, title, convert);
  });
}

void AwardController::ShowItemListLayer(const ModelPtr& awardModel, const std::string& title,
                                        Action callback) {
  AwardQueue::Show(LayerType::UI_ItemList_Prefab, LayerKind::PopUpOnBlur,
                   Bundle().Put(UIItemListLayer::TitleKey, title).Put(UIItemListLayer::AwardKey, awardModel),
                   UIItemListLayer::OnClickCallBackKey, callback);
}

// ---------------------------------------------------------------- activation screens

void AwardController::Enqueue(Card card) {
  // A null card must not get into the queue: Dequeue returns null to say that the queue is empty,
  // so a null in the middle would end the list early.
  if (card) newCardActivatingQueue.push_back(std::move(card));
}

AwardController::Card AwardController::Dequeue() {
  if (newCardActivatingQueue.empty()) return nullptr;
  Card card = std::move(newCardActivatingQueue.front());
  newCardActivatingQueue.pop_front();
  return card;
}

void AwardController::ShowNewCardActivatingLayer(const std::vector<Card>& cards, Action callback) {
  if (cards.empty()) return Call(callback);
  // What is left of an earlier list is dropped, and the list gets a new number. Both must happen
  // before the first screen opens, since that screen remembers the number it was opened under.
  newCardActivatingQueue.clear();
  ++list_;
  for (const Card& card : cards) Enqueue(card);
  DequeueNewActivatingCard(std::move(callback));
}

void AwardController::DequeueNewActivatingCard(Action callback) {
  const Card card = Dequeue();
  // Each screen that closes comes back here, so an empty queue means the last card has been seen
  // and the callback is due.
  if (!card) return Call(callback);
  // Say list 1 has three cards and list 2 arrives while the first is open. When that screen
  // closes, 1 no longer equals 2, so list 1 ends with its own callback and its other two cards are
  // not shown. Without the check it would take cards out of list 2.
  ShowNewCardActivatingLayer(card, [this, callback, list = list_] {
    list == list_ ? DequeueNewActivatingCard(callback)
                  : Call(callback);  // the cards of a new list are not its own
  });
}

BaseLayer* AwardController::ShowNewCardActivatingLayer(const Card& card, Action callback,
                                                       engine::Component* parent) {
  const LayerType* screen = nullptr;
  // A null card counts as None and ends in the default branch. The callback must run there too: in
  // a list it is what brings up the next card, so one card of a kind without a screen would
  // otherwise stop the rest.
  switch (card ? card->ItemType : ItemType::None) {
    case ItemType::Hero:
      screen = &LayerType::UI_Hero_Activating_Prefab;
      break;
    case ItemType::Equip:
      screen = &LayerType::UI_Equip_Activating_Prefab;
      break;
    case ItemType::Battle:
      screen = &LayerType::UI_Item_Activating_Prefab;
      break;
    case ItemType::Skin:
      screen = &LayerType::UI_Skin_Activating_Prefab;
      break;
    default:
      Call(callback);
      return nullptr;
  }
  return AwardQueue::Show(*screen, LayerKind::Screen, Bundle().Put(NewCardExtra::kCard, card),
                          NewCardExtra::kCallback, callback, parent);
}

// ---------------------------------------------------------------- conversions

ConvertMsgs AwardController::LimitSpecialAwardConvert(const ConvertMsgs& convertMsgs) {
  ConvertMsgs kept;
  // Conversions whose real award holds no bag item are dropped as well, since they have no item id
  // to compare.
  for (const Protocol::ConvertMsg& conversion : convertMsgs)
    if (conversion.realaward().has_bagitem() &&
        conversion.realaward().bagitem().itemid() != Constant::ExtraCheeseAwardItemId)
      *kept.Add() = conversion;
  return kept;
}

void AwardController::ShowAwardConvertOverviewLayer(const ConvertMsgs& convertMsgs, Action callback) {
  // Two conversions that both brought ExtraCheeseAwardItemId leave nothing after the filter, so no
  // pop-up opens and the chain goes on at once.
  if (LimitSpecialAwardConvert(convertMsgs).empty()) return Call(callback);
  AwardQueue::Show(LayerType::UI_AwardConvert_Overview_Prefab, LayerKind::PopUpOnBlur,
                   Bundle().Put(UIAwardConvertOverviewLayer::ConvertMsgsKey, convertMsgs),
                   UIAwardConvertOverviewLayer::CallbackKey, callback);
}

void AwardController::ShowAwardConvertOverviewLayer(const Protocol::ConvertMsg& convertMsg, bool flushBag,
                                                    Action callback) {
  if (!convertMsg.has_realaward() || !convertMsg.has_tooriginaward()) return Call(callback);
  const Award award(convertMsg);
  // Keeps the order of Award::Present: the bag before the screen, the events after it. The
  // callback holds a copy of the Award, as the message passed in may not live that long.
  if (flushBag) award.Keep();
  ShowAwardConvertOverviewLayer(award.Conversions(), [=] {
    if (flushBag) award.Tell();
    Call(callback);
  });
}

// ---------------------------------------------------------------- two parts

void AwardController::ShowSegmentedAwards(int awardId, int multiAwardId, const AwardResults& part1,
                                          const AwardResults& part2, const Awards& awards,
                                          Action callbackEvent) {
  // Writes the whole of awards to the bag after the last screen. Paths that end in finish
  // therefore pass flushBag as false to the steps before it, or the same items would be written
  // twice.
  const Action finish = [=] {
    Award(awards).Take();
    Call(callbackEvent);
  };
  // A container in part1 is shown first, then part2 as its content, then the conversions, then
  // finish. An empty part2 does not break the chain, because both ways of showing it call convert
  // at once when there is nothing to show.
  if (Has(part1, {ItemType::BlindBox, ItemType::MiniDrawBox, ItemType::ItemPack})) {
    const bool drawn = Has(part1, {ItemType::MiniDrawBox});
    const Action convert = [=] { ShowAwardConvertOverviewLayer(Award(awards).Conversions(), finish); };
    return ShowCommonAward(part1, false, "", false, [=, this] {
      if (drawn)
        ShowSingleDrawCardLayer(part2, {}, false, convert);
      else
        ShowCommonAward(part2, false, "", false, convert);
    });
  }
  // With no container in part1 the configured award decides, and only by its first item. An award
  // id without a row gives None and takes the common chain.
  const auto* award = Cfg_Award_JsonReader::GetConfig(awardId);
  switch (award ? TypeOf(award->itemId1) : ItemType::None) {
    case ItemType::MiniDrawBox:
      return ShowSingleDrawCardLayer(part1, {}, false, finish);
    case ItemType::TargetedCard:
      return ShowMergeAward(multiAwardId, awards, false, finish);
    default:
      // Passes callbackEvent and not finish: with flushBag true the common chain writes the bag
      // and tells the features itself, and finish would take the awards a second time.
      return ShowCommonAward(awards, true, "", true, callbackEvent);
  }
}

// ---------------------------------------------------------------- merges

void AwardController::ShowMergeAward(int itemId, const Awards& awards, bool flushBag, Action callback) {
  const Award award(awards);
  if (award.IsNothing()) return Call(callback);
  ShowItemMergeLayer(itemId, award.Model(), [=] {
    if (flushBag) award.Take();
    Call(callback);
  });
}
void AwardController::ShowMergeAward(int itemId, const AwardResults& results, bool flushBag,
                                     Action callback) {
  // The temporary Award lives until this call returns, and the overload called copies the messages
  // into an Award of its own, so the reference does not outlast its owner.
  ShowMergeAward(itemId, Award(results).Messages(), flushBag, std::move(callback));
}

void AwardController::ShowItemMergeLayer(int itemId, const ModelPtr& awardModel, Action callback) {
  AwardQueue::Show(
      LayerType::UI_ItemMerge_Prefab, LayerKind::Dialog,
      Bundle().Put(UIItemMergeLayer::MagicDustItemIdKey, itemId).Put(UIItemMergeLayer::AwardKey, awardModel),
      UIItemMergeLayer::OnClickCallBackKey, callback);
}

// ---------------------------------------------------------------- draws

void AwardController::ShowSingleDrawCardLayer(const AwardResults& results, CfgAwardItem extraAwardItem,
                                              bool flushBag, Action callback) {
  if (results.empty()) return Call(callback);
  // After this the marks are set and, with flushBag, the bag is written and the features told. The
  // fallback below can therefore use the overload that only shows.
  const ModelPtr model = Drawn(Award(results), flushBag);
  // The number of reveals picks the screen: 0 leads to the item list, 1 to the single view, 2 or
  // more to the view for several. Three results with one card among them thus open the single
  // view.
  const size_t reveals = model->CreateCardAwardDetailList(true).size();
  if (reveals == 0) return Singleton<AwardController>::Ref().ShowCommonAward(model, {}, "", callback);
  AwardQueue::ShowView(
      reveals == 1 ? LayerType::UI_Lobby_DrawCard_Single_View : LayerType::UI_Lobby_DrawCard_View,
      Bundle().Put(DrawExtra::kAward, model).Put(DrawExtra::kExtraAward, extraAwardItem),
      DrawExtra::kCallBack, callback);
}

IUIView* AwardController::ShowDrawCardsLayer(const AwardResults& results, CfgAwardItem extraAwardItem,
                                             int shopId, bool flushBag, Action callback) {
  // For empty results the callback has already run when null comes back, so the caller must not
  // run it again on seeing null.
  if (results.empty()) {
    Call(callback);
    return nullptr;
  }
  return AwardQueue::ShowView(LayerType::UI_Lobby_DrawCard_View,
                              Bundle()
                                  .Put(DrawExtra::kAward, Drawn(Award(results), flushBag))
                                  .Put(DrawExtra::kExtraAward, extraAwardItem)
                                  .Put(DrawExtra::kShopId, shopId),
                              DrawExtra::kCallBack, callback);
}

void AwardController::ShowDrawCardsLayer(const AwardResults& results, bool flushBag, bool convertPreview,
                                         Action callback) {
  if (results.empty()) return Call(callback);
  const Award award(results);
  // An empty list stands for no preview: the overview step then goes straight to the callback, so
  // both cases share one chain.
  const ConvertMsgs conversions = convertPreview ? award.Conversions() : ConvertMsgs();
  ShowDrawCardsLayer(Drawn(award, flushBag), [=] { ShowAwardConvertOverviewLayer(conversions, callback); });
}

void AwardController::ShowDrawCardsLayer(const Protocol::CAwardMsg& message, bool flushBag, Action callback) {
  const Award award(message);
  if (award.IsNothing()) return Call(callback);
  ShowDrawCardsLayer(Drawn(award, flushBag),
                     [=] { ShowAwardConvertOverviewLayer(award.Conversions(), callback); });
}

void AwardController::ShowDrawCardsLayer(const ModelPtr& awardModel, Action callback) {
  if (!awardModel) return;
  // With no card to reveal, the common chain takes over. It gets no conversions, because the
  // overloads above already show them in the callback they pass; handing them over here would show
  // them twice.
  if (awardModel->CreateCardAwardDetailList(false).empty())
    Singleton<AwardController>::Ref().ShowCommonAward(awardModel, {}, "", callback);
  else
    AwardQueue::Show(LayerType::UI_DrawCards_Prefab, LayerKind::PopUpOnBlur,
                     Bundle().Put(DrawExtra::kAward, awardModel), DrawExtra::kCallBack, callback);
}

// ---------------------------------------------------------------- choices

void AwardController::ShowSelectItemLayer(const ItemRecords& items, OnChosen callback,
                                          const std::string& tips) {
  // Opened directly by LayerManager, so it does not go through AwardQueue as the award screens do.
  // The bottom tips are hidden when the items are all skins.
  LayerManager::ShowLayer(
      LayerType::UI_SelectItemLayer_Prefab, LayerKind::DialogOnBlur,
      Bundle()
          .Put(ChooseAwardLayer::ItemRecordInfoKey, items)
          .Put(ChooseAwardLayer::CallbackKey, std::move(callback))
          .Put(ChooseAwardLayer::NoReceivedTips, tips)
          .Put(ChooseAwardLayer::BottomTipsVisible, !Singleton<SkinModel>::Ref().IsAllSkinItem(items)));
}

void AwardController::ShowSelectAwardLayer(int itemId, const ItemRecords& items, Action onEmptyCallBack,
                                           OnChosen callback, const std::string& tips, bool bottomTip,
                                           bool isSmall) {
  // For an empty list no layer opens: onEmptyCallBack runs, and callback is not called.
  if (items.empty()) return Call(onEmptyCallBack);
  LayerManager::ShowLayer(LayerType::UI_SelectAwardLayer_Prefab, LayerKind::PopUp,
                          Bundle()
                              .Put(UISelectAwardLayer::ItemIdKey, itemId)
                              .Put(ChooseAwardLayer::ItemRecordInfoKey, items)
                              .Put(ChooseAwardLayer::CallbackKey, std::move(callback))
                              .Put(ChooseAwardLayer::NoReceivedTips, tips)
                              .Put(ChooseAwardLayer::BottomTipsVisible, bottomTip)
                              .Put(UISelectAwardLayer::IsSmall, isSmall));
}

/// Stones of a hero who has learned everything.
static bool IsSpent(const Protocol::ItemRecord& choice) {
  // For a talent stone para1 is the key of its hero. If that hero can learn 5 talents, the stone
  // is spent at 5 learned and still useful at 4. Other kinds of item, and ids without a row, are
  // not spent.
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(choice.itemid());
  return item && item->GetItemType() == ItemType::TalentStone &&
         Singleton<TalentModel>::Ref().GetHeroLearnedTalentNum(item->para1) >=
             TalentModel::GetHeroMaxTalentNum(item->para1);
}

void AwardController::ShowTargetedChoice(int itemId, int itemNum, OnChosen callback) {
  const bool counted = itemNum != -1;
  // The count travels in a static field, not in the bundle, so it has to be set before the layer
  // opens. For -1 the field is left as it was and isSmall is passed as false.
  if (counted) UISelectAwardLayer::ResItemNum = itemNum;
  auto choices = Singleton<ItemModel>::Ref().GetTargetedItems(itemId, itemNum);
  if (!choices || choices->empty()) return;
  // Moves spent stones to the back and keeps the order within both groups: A, spent B, C becomes
  // A, C, B, with useful pointing at B.
  const auto useful = std::stable_partition(choices->begin(), choices->end(), std::not_fn(&IsSpent));
  // Cuts off the spent ones, here B, but only if something useful stands before them. When all are
  // spent the list stays whole, so the player still gets a choice.
  if (useful != choices->begin()) choices->erase(useful, choices->end());
  // The callback for an empty list can stay empty, since at least one choice is left at this
  // point.
  ShowSelectAwardLayer(
      itemId, *choices, {},
      [callback = std::move(callback)](int chosen) {
        if (chosen > 0) callback(chosen);
      },
      "", true, counted);
}

}  // namespace Game
