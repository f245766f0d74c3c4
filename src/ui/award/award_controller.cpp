#include "ui/award/award_controller.h"

#include <algorithm>
#include <utility>

#include "foundation/constant.h"
#include "model/card_events.h"
#include "model/card_model.h"
#include "model/item_model.h"
#include "model/player_events.h"
#include "model/player_model.h"
#include "model/skin_model.h"
#include "net/login_data.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/choose_award_layers.h"
#include "ui/parts/resource_anim_controller.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/ui_view.h"

namespace Game {

namespace {

const AtLogin kClear("AwardController.OnClear",
                     [](const Protocol::response1002&) { AwardController::OnClear(); });

ItemModel& Bag() {
  return Singleton<ItemModel>::Ref();
}

void Call(const Action& action) {
  if (action) action();
}

// ---------------------------------------------------------------- screens

/// A screen of a chain, from the moment it is asked for until it closes. Its scene may end meanwhile: then it
/// comes again in the lobby.
struct ChainScreen {
  LayerType type;
  int actions;
  Bundle extras;
  std::string next_key;
  Action next;
  int player;
  engine::Ref<engine::Component> parent;  // what it has been asked for from inside
  std::weak_ptr<Intent> open;             // none while it waits
};
using ChainScreenPtr = std::shared_ptr<ChainScreen>;

std::vector<ChainScreenPtr>& Screens() {
  static auto& screens = *new std::vector<ChainScreenPtr>;
  return screens;
}

int Player() {
  return Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

/// What opens now would go with the scene.
bool IsSceneEnding() {
  return !LayerManager::GetInstance().GetRootCanvas() ||
         LayerManager::IsOpen(LayerType::UI_CommonLoadingLayer_Prefab) ||
         LayerManager::IsOpen(LayerType::UI_Common_VsLayer_Prefab);
}

void ShowWaiting();

void Finish(const ChainScreenPtr& screen) {
  if (std::erase(Screens(), screen) == 0) return;
  Call(screen->next);
  ShowWaiting();
}

/// One award after the other: a screen that covers another one brings that back afterwards, as if it were
/// new. What lies below its parent waits for the parent, so the screen waits only for others from inside it.
bool IsAnotherOpen(const ChainScreenPtr& screen) {
  return std::ranges::any_of(Screens(), [&](const ChainScreenPtr& other) {
    if (other == screen || (screen->parent && other->parent != screen->parent)) return false;
    const IntentPtr open = other->open.lock();
    return open && LayerManager::IsOpen(open->LayerType);
  });
}

/// Waits while another one, or its like, is open. One that cannot be made hands over at once.
BaseLayer* Show(const ChainScreenPtr& screen) {
  if (IsSceneEnding() || IsAnotherOpen(screen) || LayerManager::IsOpen(screen->type)) return nullptr;
  Bundle extras = screen->extras;
  extras.PutObject(screen->next_key, [screen] { Finish(screen); });
  const IntentPtr intent = Intent::Make(screen->type, screen->actions, std::move(extras));
  screen->open = intent;
  BaseLayer* layer = LayerManager::ShowLayer(intent);
  if (!layer && std::erase(Screens(), screen) > 0) Call(screen->next);
  return layer;
}

/// Those that still find another one wait on, in their order.
void ShowWaiting() {
  std::erase_if(Screens(), [](const ChainScreenPtr& screen) { return screen->player != Player(); });
  for (const ChainScreenPtr& screen : std::vector(Screens()))
    if (screen->open.expired() && std::ranges::count(Screens(), screen) > 0) Show(screen);
}

/// Opens a screen that hands over to `next` when it closes.
BaseLayer* Open(const LayerType& type, int actions, Bundle extras, std::string_view next_key,
                const Action& next, engine::Component* parent = nullptr) {
  const auto screen = std::make_shared<ChainScreen>(
      ChainScreen{type, actions, std::move(extras), std::string(next_key), next, Player(), parent, {}});
  Screens().push_back(screen);
  return Show(screen);
}

/// The reveals of drawn cards lie over the layers, not among them.
IUIView* OpenDrawView(std::string_view key, const std::shared_ptr<AwardModel>& model, CfgAwardItem extra,
                      const Action& callback, Bundle extras = {}) {
  engine::Object* canvas = LayerManager::GetInstance().GetRootCanvas();
  const std::string path = canvas ? AssetBundleManager::Instance().FindPath(key) : "";
  engine::Object* made =
      path.empty() ? nullptr : AssetBundleManager::Instance().LoadPrefabNotPool(path, canvas->Parent());
  IUIView* view = made ? made->Get<IUIView>() : nullptr;
  if (!view) {
    if (made) made->Destroy();
    Call(callback);
    return nullptr;
  }
  extras.PutObject("Award", model).PutObject("ExtraAward", extra).PutObject("CallBack", callback);
  view->OnEnter(std::make_shared<Bundle>(std::move(extras)));
  return view;
}

// ---------------------------------------------------------------- awards

Awards MessagesOf(const AwardResults& results) {
  Awards awards;
  for (const Protocol::AwardResult& result : results)
    if (result.has_award()) *awards.Add() = result.award();
  return awards;
}

ConvertMsgs ConversionsOf(const Awards& awards) {
  ConvertMsgs conversions;
  for (const Protocol::CAwardMsg& award : awards)
    if (award.has_convertmsg()) *conversions.Add() = award.convertmsg();
  return conversions;
}

Awards ListOf(const Protocol::CAwardMsg& award) {
  Awards awards;
  *awards.Add() = award;
  return awards;
}

/// A message's award that was not set.
bool IsNothing(const Protocol::CAwardMsg& award) {
  return !award.has_originaward() && !award.has_realaward() && !award.has_convertmsg();
}

template <class Source>
std::shared_ptr<AwardModel> ModelOf(const Source& awards) {
  auto model = std::make_shared<AwardModel>();
  model->Init(awards);
  return model;
}

/// With both marks for the store-rating prompt.
std::shared_ptr<AwardModel> MarkedModelOf(const AwardResults& results) {
  auto model = ModelOf(results);
  AwardController::SetNewGoldHeroCard(*model);
  AwardController::SetGoldCardRare(*model);
  return model;
}

ItemType TypeOf(int item_id) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(item_id);
  return item ? item->GetItemType() : ItemType::None;
}

bool Has(const AwardResults& results, std::initializer_list<ItemType> types) {
  return std::ranges::any_of(results, [&](const Protocol::AwardResult& result) {
    const Protocol::AwardMsg& origin = result.award().originaward();
    return origin.has_bagitem() && std::ranges::find(types, TypeOf(origin.bagitem().itemid())) != types.end();
  });
}

/// What is held of an item now, and how much of it came.
void Tell(const Protocol::AwardMsg& real, const Protocol::AwardMsg& origin) {
  if (!real.has_bagitem() || !Cfg_Item_JsonReader::GetConfig(real.bagitem().itemid())) return;
  AwardController::ExcuteDispatchMessage(TypeOf(real.bagitem().itemid()), real.bagitem().itemid(),
                                         real.bagitem().itemnum(), origin.bagitem().itemnum());
}

}  // namespace

// ---------------------------------------------------------------- the bag

void AwardController::RefreshAwardNotDispatchMessage(const Protocol::CAwardMsg& award) {
  Bag().ParseAward(award);
}
void AwardController::RefreshAwardNotDispatchMessage(const Awards& awards) {
  Bag().ParseAwards(awards);
}
void AwardController::RefreshAwardNotDispatchMessage(const Protocol::ConvertMsg& conversion) {
  Bag().ParseAward(conversion);
}

void AwardController::RefreshAward(const Protocol::CAwardMsg& award) {
  RefreshAwardNotDispatchMessage(award);
  DispatchMessage(award);
}
void AwardController::RefreshAward(const Awards& awards) {
  RefreshAwardNotDispatchMessage(awards);
  DispatchMessage(awards);
}
void AwardController::RefreshAward(const AwardResults& results) {
  RefreshAward(MessagesOf(results));
}
void AwardController::RefreshAward(const Protocol::ConvertMsg& conversion) {
  RefreshAwardNotDispatchMessage(conversion);
  DispatchMessage(conversion);
}

void AwardController::DispatchMessage(const Protocol::CAwardMsg& award) {
  if (award.has_convertmsg())
    DispatchMessage(award.convertmsg());
  else
    Tell(award.realaward(), award.originaward());
}
void AwardController::LetFly(const Protocol::CAwardMsg& award, const Action& landed) {
  if (Singleton<ResourceAnimController>::Ref().Play(award, landed)) return;
  DispatchMessage(award);
  MessageCenter::DispatchMessage(kWarOrderChanged);  // applause is counted there
  Call(landed);
}
void AwardController::DispatchMessage(const Awards& awards) {
  for (const Protocol::CAwardMsg& award : awards) DispatchMessage(award);
}
void AwardController::DispatchMessage(const Protocol::ConvertMsg& conversion) {
  Tell(conversion.realaward(), conversion.originaward());
  Tell(conversion.torealaward(), conversion.tooriginaward());
}

void AwardController::ExcuteDispatchMessage(ItemType itemType, int itemID, int itemNum, int addedNum) {
  switch (itemType) {
    case ItemType::Hero:
    case ItemType::Equip:
    case ItemType::Battle:
      MessageCenter::DispatchMessage(kCardGained, itemID, itemNum, addedNum);
      break;
    case ItemType::Coin:
      MessageCenter::DispatchMessage(kItemGained, itemID, itemNum, addedNum);
      break;
    case ItemType::TalentStone:
      MessageCenter::DispatchMessage(kTalentStonesChanged, itemID, itemNum, addedNum);
      break;
    default:
      break;
  }
}

AwardController::ModelPtr AwardController::OnRefreshAward(const Protocol::CAwardMsg& award) {
  if (IsNothing(award)) return nullptr;
  const ModelPtr model = ModelOf(award);
  RefreshAward(award);
  return model;
}
AwardController::ModelPtr AwardController::OnRefreshAward(const Awards& awards) {
  if (awards.empty()) return nullptr;
  const ModelPtr model = ModelOf(awards);
  RefreshAward(awards);
  return model;
}
AwardController::ModelPtr AwardController::OnRefreshAward(const AwardResults& results) {
  if (results.empty()) return nullptr;
  const ModelPtr model = MarkedModelOf(results);
  RefreshAward(results);
  return model;
}

// ---------------------------------------------------------------- marks

void AwardController::SetNewGoldHeroCard(const AwardModel& awardModel) {
  if (ExistsNewGoldHeroCard) return;
  ExistsNewGoldHeroCard = awardModel.Exists([](const AwardItem& item) {
    const auto card = Singleton<CardModel>::Ref().GetBaseCardByItemID(item.ItemId);
    return card && card->ty == CardModel::CardItemType::HeroCard &&
           card->rare == static_cast<int>(Constant::CardRarity::Gold) && !Bag().GetItem(item.ItemId);
  });
}

void AwardController::SetGoldCardRare(const AwardModel& awardModel) {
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

void AwardController::GoOn() {
  ShowWaiting();
}

// ---------------------------------------------------------------- the common chain

void AwardController::ShowCommonAward(const AwardResults& results, bool flushBag, const std::string& title,
                                      bool convertPreview, Action callback) {
  if (results.empty()) return Call(callback);
  const ModelPtr model = MarkedModelOf(results);
  const Awards awards = MessagesOf(results);
  if (flushBag) RefreshAwardNotDispatchMessage(awards);
  ShowCommonAward(model, convertPreview ? ConversionsOf(awards) : ConvertMsgs(), title, [=] {
    if (flushBag) DispatchMessage(awards);
    Call(callback);
  });
}

void AwardController::ShowCommonAward(const Awards& awards, bool flushBag, const std::string& title,
                                      bool convertPreview, Action callback) {
  if (awards.empty()) return Call(callback);
  const ModelPtr model = ModelOf(awards);
  SetNewGoldHeroCard(*model);
  if (flushBag) RefreshAwardNotDispatchMessage(awards);
  ShowCommonAward(model, convertPreview ? ConversionsOf(awards) : ConvertMsgs(), title, [=] {
    if (flushBag) DispatchMessage(awards);
    Call(callback);
  });
}

void AwardController::ShowCommonAward(const Protocol::CAwardMsg& award, bool flushBag,
                                      const std::string& title, Action callback) {
  if (IsNothing(award)) return Call(callback);
  const ModelPtr model = ModelOf(award);
  if (flushBag) RefreshAwardNotDispatchMessage(award);
  ShowCommonAward(model, ConversionsOf(ListOf(award)), title, [=] {
    if (flushBag) DispatchMessage(award);
    Call(callback);
  });
}

void AwardController::ShowCommonAward(const ModelPtr& awardModel, const ConvertMsgs& convertMsgs,
                                      const std::string& title, Action callback) {
  if (!awardModel) return Call(callback);
  const Action show_list = [=] {
    ShowItemListLayer(awardModel, title, [=] { ShowAwardConvertOverviewLayer(convertMsgs, callback); });
  };
  const std::vector<Card> cards = awardModel->CreateNewCardActivatingList();
  if (cards.empty()) return show_list();
  ShowNewCardActivatingLayer(cards, awardModel->OverviewItemList.empty() ? callback : show_list);
}

void AwardController::ShowItemListLayer(const ModelPtr& awardModel, const std::string& title,
                                        Action callback) {
  Open(LayerType::UI_ItemList_Prefab, LayerKind::PopUpOnBlur,
       Bundle().PutString("Title", title).PutObject("Award", awardModel), "OnClickCallBack", callback);
}

// ---------------------------------------------------------------- activation screens

void AwardController::Enqueue(Card card) {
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
  newCardActivatingQueue.clear();
  ++list_;
  for (const Card& card : cards) Enqueue(card);
  DequeueNewActivatingCard(std::move(callback));
}

void AwardController::DequeueNewActivatingCard(Action callback) {
  const Card card = Dequeue();
  if (!card) return Call(callback);
  ShowNewCardActivatingLayer(card, [this, callback, list = list_] {
    list == list_ ? DequeueNewActivatingCard(callback)
                  : Call(callback);  // the cards of a new list are not its own
  });
}

BaseLayer* AwardController::ShowNewCardActivatingLayer(const Card& card, Action callback,
                                                       engine::Component* parent) {
  const LayerType* screen = nullptr;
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
  return Open(*screen, LayerKind::Screen, Bundle().PutObject("CardActivatingModel", card), "Callback",
              callback, parent);
}

// ---------------------------------------------------------------- conversions

ConvertMsgs AwardController::LimitSpecialAwardConvert(const ConvertMsgs& convertMsgs) {
  ConvertMsgs kept;
  for (const Protocol::ConvertMsg& conversion : convertMsgs)
    if (conversion.realaward().has_bagitem() &&
        conversion.realaward().bagitem().itemid() != Constant::ExtraCheeseAwardItemId)
      *kept.Add() = conversion;
  return kept;
}

void AwardController::ShowAwardConvertOverviewLayer(const ConvertMsgs& convertMsgs, Action callback) {
  if (LimitSpecialAwardConvert(convertMsgs).empty()) return Call(callback);
  Open(LayerType::UI_AwardConvert_Overview_Prefab, LayerKind::PopUpOnBlur,
       Bundle().PutObject("ConvertMsgs", convertMsgs), "Callback", callback);
}

void AwardController::ShowAwardConvertOverviewLayer(const Protocol::ConvertMsg& convertMsg, bool flushBag,
                                                    Action callback) {
  if (!convertMsg.has_realaward() || !convertMsg.has_tooriginaward()) return Call(callback);
  if (flushBag) RefreshAwardNotDispatchMessage(convertMsg);
  ConvertMsgs one;
  *one.Add() = convertMsg;
  ShowAwardConvertOverviewLayer(one, [=] {
    if (flushBag) DispatchMessage(convertMsg);
    Call(callback);
  });
}

// ---------------------------------------------------------------- two parts

void AwardController::ShowSegmentedAwards(int awardId, int multiAwardId, const AwardResults& part1,
                                          const AwardResults& part2, const Awards& awards,
                                          Action callbackEvent) {
  const Action finish = [=] {
    RefreshAward(awards);
    Call(callbackEvent);
  };
  if (Has(part1, {ItemType::BlindBox, ItemType::MiniDrawBox, ItemType::ItemPack})) {
    const bool drawn = Has(part1, {ItemType::MiniDrawBox});
    const Action convert = [=] { ShowAwardConvertOverviewLayer(ConversionsOf(awards), finish); };
    return ShowCommonAward(part1, false, "", false, [=, this] {
      if (drawn)
        ShowSingleDrawCardLayer(part2, {}, false, convert);
      else
        ShowCommonAward(part2, false, "", false, convert);
    });
  }
  const auto* award = Cfg_Award_JsonReader::GetConfig(awardId);
  switch (award ? TypeOf(award->itemId1) : ItemType::None) {
    case ItemType::MiniDrawBox:
      return ShowSingleDrawCardLayer(part1, {}, false, finish);
    case ItemType::TargetedCard:
      return ShowMergeAward(multiAwardId, awards, false, finish);
    default:
      return ShowCommonAward(awards, true, "", true, callbackEvent);
  }
}

// ---------------------------------------------------------------- merges

void AwardController::ShowMergeAward(int itemId, const Awards& awards, bool flushBag, Action callback) {
  if (awards.empty()) return Call(callback);
  ShowItemMergeLayer(itemId, ModelOf(awards), [=] {
    if (flushBag) RefreshAward(awards);
    Call(callback);
  });
}
void AwardController::ShowMergeAward(int itemId, const AwardResults& results, bool flushBag,
                                     Action callback) {
  ShowMergeAward(itemId, MessagesOf(results), flushBag, std::move(callback));
}

void AwardController::ShowItemMergeLayer(int itemId, const ModelPtr& awardModel, Action callback) {
  Open(LayerType::UI_ItemMerge_Prefab, LayerKind::Dialog,
       Bundle().PutInt("MagicDustItemId", itemId).PutObject("Award", awardModel), "OnClickCallBack",
       callback);
}

// ---------------------------------------------------------------- draws

void AwardController::ShowSingleDrawCardLayer(const AwardResults& results, CfgAwardItem extraAwardItem,
                                              bool flushBag, Action callback) {
  if (results.empty()) return Call(callback);
  const ModelPtr model = MarkedModelOf(results);
  if (flushBag) RefreshAward(results);
  const size_t reveals = model->CreateCardAwardDetailList(true).size();
  if (reveals == 0) return Singleton<AwardController>::Ref().ShowCommonAward(model, {}, "", callback);
  OpenDrawView(reveals == 1 ? LayerType::UI_Lobby_DrawCard_Single_View : LayerType::UI_Lobby_DrawCard_View,
               model, extraAwardItem, callback);
}

IUIView* AwardController::ShowDrawCardsLayer(const AwardResults& results, CfgAwardItem extraAwardItem,
                                             int shopId, bool flushBag, Action callback) {
  if (results.empty()) {
    Call(callback);
    return nullptr;
  }
  const ModelPtr model = MarkedModelOf(results);
  if (flushBag) RefreshAward(results);
  return OpenDrawView(LayerType::UI_Lobby_DrawCard_View, model, extraAwardItem, callback,
                      Bundle().PutInt("ShopID", shopId));
}

void AwardController::ShowDrawCardsLayer(const AwardResults& results, bool flushBag, bool convertPreview,
                                         Action callback) {
  if (results.empty()) return Call(callback);
  const ModelPtr model = MarkedModelOf(results);
  if (flushBag) RefreshAward(results);
  const ConvertMsgs conversions = convertPreview ? ConversionsOf(MessagesOf(results)) : ConvertMsgs();
  ShowDrawCardsLayer(model, [=] { ShowAwardConvertOverviewLayer(conversions, callback); });
}

void AwardController::ShowDrawCardsLayer(const Protocol::CAwardMsg& award, bool flushBag, Action callback) {
  if (IsNothing(award)) return Call(callback);
  const ModelPtr model = ModelOf(award);
  if (flushBag) RefreshAward(award);
  const ConvertMsgs conversions = ConversionsOf(ListOf(award));
  ShowDrawCardsLayer(model, [=] { ShowAwardConvertOverviewLayer(conversions, callback); });
}

void AwardController::ShowDrawCardsLayer(const ModelPtr& awardModel, Action callback) {
  if (!awardModel) return;
  if (awardModel->CreateCardAwardDetailList(false).empty())
    Singleton<AwardController>::Ref().ShowCommonAward(awardModel, {}, "", callback);
  else
    Open(LayerType::UI_DrawCards_Prefab, LayerKind::PopUpOnBlur, Bundle().PutObject("Award", awardModel),
         "CallBack", callback);
}

// ---------------------------------------------------------------- choices

void AwardController::ShowSelectItemLayer(const ItemRecords& items, OnChosen callback,
                                          const std::string& tips) {
  LayerManager::ShowLayer(
      LayerType::UI_SelectItemLayer_Prefab, LayerKind::DialogOnBlur,
      Bundle()
          .PutObject("ItemRecord", items)
          .PutObject("callback", std::move(callback))
          .PutString("noreceiveTips", tips)
          .PutBool("bottonTipsVisible", !Singleton<SkinModel>::Ref().IsAllSkinItem(items)));
}

void AwardController::ShowSelectAwardLayer(int itemId, const ItemRecords& items, Action onEmptyCallBack,
                                           OnChosen callback, const std::string& tips, bool bottomTip,
                                           bool isSmall) {
  if (items.empty()) return Call(onEmptyCallBack);
  LayerManager::ShowLayer(LayerType::UI_SelectAwardLayer_Prefab, LayerKind::PopUp,
                          Bundle()
                              .PutInt("ItemId", itemId)
                              .PutObject("ItemRecord", items)
                              .PutObject("callback", std::move(callback))
                              .PutString("noreceiveTips", tips)
                              .PutBool("bottonTipsVisible", bottomTip)
                              .PutBool("isSmall", isSmall));
}

void AwardController::ShowTargetedChoice(int itemId, int itemNum, OnChosen callback) {
  const bool counted = itemNum != -1;
  if (counted) UISelectAwardLayer::ResItemNum = itemNum;
  const auto choices = Singleton<ItemModel>::Ref().GetTargetedItems(itemId, itemNum);
  if (!choices || choices->empty()) return;
  ShowSelectAwardLayer(
      itemId, *choices, {},
      [callback = std::move(callback)](int chosen) {
        if (chosen > 0) callback(chosen);
      },
      "", true, counted);
}

}  // namespace Game
