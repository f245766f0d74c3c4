/*
 * Shows card exchange offers in the feed, the panel beside the feed, and the history with its
 * rows. In a feed post, ShowButton stores the result of StateOf in _exchangeState, and that stored
 * state decides both the look of the button and what a tap does. A confirmed tap sends request
 * 1941, and deleting an offer sends 1943; their replies, handled elsewhere, update Exchanges() and
 * the feed. The panel asks for finished exchanges when it starts, and the history list reads its
 * rows straight from Exchanges().
 */
#include "social/exchange_items.h"

#include <algorithm>
#include <vector>

#include "config/item_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "social/exchange_layer.h"
#include "social/friend_controller.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIFriendGroupCardExchangeItem)
DESCRIBED(ExchangePanel)
DESCRIBED(UIFriendGroupCardExchangeRecordItem)
DESCRIBED(UIFriendGroupCardExchangeRecords)

// ---------------------------------------------------------------- in the feed

/// Common, rare and epic cards have counts of their own, and the last limit is that of his own offer.
static int WordOfLimit(UIFriendGroupCardExchangeItem::ExchangeState state) {
  // Ties the state values to the word numbers: state 1 gives word 41, 2 gives 40 and 4 gives 38.
  // Renumbering the states would change the texts.
  return 42 - static_cast<int>(state);
}

void UIFriendGroupCardExchangeItem::UIUpdateOnce() {
  UIFriendGroupMomentItem::UIUpdateOnce();
  const MomentModel::SwapInfoModel& offer = Offer();
  const bool is_mine = IsMine();
  ContentTxt->SetText(MomentWord(is_mine ? 14 : 13));
  const auto show = [](engine::Ref<CommonCardSimple>& tile, engine::Object* place, engine::Text& copies,
                       const Protocol::BagItem* cards) {
    // A tile is made on the first update and reused by later ones. If it couldn't be made or the
    // item is missing, only the count is written, which is 0 without an item.
    if (!tile)
      tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, place);
    if (tile && cards) {
      tile->Init(cards->itemid());
      tile->HideStar();
      tile->SetTalentActive(false);
      tile->HideLv(true);
    }
    copies.SetText(Format(MomentWord(16), cards ? cards->itemnum() : 0));
  };
  show(_leftCard, LeftCardTrans.Get(), *LeftCardCountTxt, offer.PublisherItem.get());
  show(_rightCard, RightCardTrans.Get(), *RightCardCountTxt, offer.ReviewerItem.get());
  // The publisher's card stays on the left for everybody; only the words swap. The publisher reads
  // "give" on the left, another player reads "get" there.
  LeftWordTxt->SetText(LanguageMgr::LanguageUI(is_mine ? "swap_you_give" : "swap_you_get"));
  RightWordTxt->SetText(LanguageMgr::LanguageUI(is_mine ? "swap_you_get" : "swap_you_give"));
  ShowStatus();
  ShowButton();
}

void UIFriendGroupCardExchangeItem::ShowStatus() {
  // Status 0 is an open offer. Exactly one of the three objects shows: the waiting sign for the
  // publisher, the button for others, or the taken sign for both.
  const bool is_open = Offer().Status == 0;
  WaitingExchangeObj->SetActive(is_open && IsMine());
  ExchangeButton->Object().SetActive(is_open && !IsMine());
  TakenObj->SetActive(!is_open);
}

void UIFriendGroupCardExchangeItem::ShowButton() {
  // The publisher has no button, so no state is worked out for his own post.
  if (!_moment || IsMine()) return;
  _exchangeState = StateOf();
  SetPicture(ExchangeButton->Object().Get<engine::Image>(), _exchangeState == ExchangeState::Available
                                                                ? "button.secondary.normal"
                                                                : "button.secondary.disabled");
  const int word = _exchangeState == ExchangeState::Available     ? 21
                   : _exchangeState == ExchangeState::Unlock      ? 45
                   : _exchangeState == ExchangeState::Unavailable ? 36
                                                                  : WordOfLimit(_exchangeState);
  ExchangeButtonTxt->SetText(MomentWord(word));
}

bool UIFriendGroupCardExchangeItem::IsMine() const {
  // Dereferences _moment without a test, so a caller that may have none must check first, as
  // ShowButton does.
  return _moment->PublisherId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
}

void UIFriendGroupCardExchangeItem::UIUpdatePart() {
  UIFriendGroupMomentItem::UIUpdatePart();
  // Only the status is refreshed. The button keeps its look and _exchangeState until the next
  // UIUpdateOnce.
  ShowStatus();
}

// The first obstacle found is the one reported, so the order matters: exchanges left in total,
// then whether the player has the offered card active, then the limit for the rarity he would
// give, and last his copies.
UIFriendGroupCardExchangeItem::ExchangeState UIFriendGroupCardExchangeItem::StateOf() const {
  const MomentModel::SwapInfoModel& offer = Offer();
  if (MomentModel::CardExchangeData::GetCardExchangeLeftCount() < 1) return ExchangeState::Limit;
  if (!offer.PublisherItem ||
      !Singleton<CardModel>::Ref().GetActiveBaseCardByItemID(offer.PublisherItem->itemid()))
    return ExchangeState::Unlock;
  if (!offer.ReviewerItem) return ExchangeState::Unavailable;
  // The reviewer's item is what the viewing player gives away, so rarity and copies are tested on
  // that one.
  const int gives = offer.ReviewerItem->itemid(), rarity = Singleton<CardModel>::Ref().GetCardRarity(gives);
  // A rarity doubles as the state for its limit, so the two numberings must agree. Rarity 0 has no
  // limit of its own and goes on to the count.
  if (rarity && MomentModel::CardExchangeData::GetCardExchangeLeftCount(rarity) < 1)
    return static_cast<ExchangeState>(rarity);
  // At least one copy is needed even if the offer says 0. If it asks for 3 and the player owns 2,
  // then 2 < 3 makes it unavailable.
  if (Singleton<ItemModel>::Ref().GetNum(gives) < std::max(1, offer.ReviewerItem->itemnum()))
    return ExchangeState::Unavailable;
  return ExchangeState::Available;
}

void UIFriendGroupCardExchangeItem::ShowExchangeUnavailableTips(ExchangeState state) const {
  std::string words;
  switch (state) {
    case ExchangeState::Available:
      break;
    case ExchangeState::Unavailable:
      words = MomentWord(37);
      break;
    case ExchangeState::CopperCardLimit:
    case ExchangeState::SilverCardLimit:
    case ExchangeState::GoldCardLimit:
    case ExchangeState::Limit:
      words = MomentWord(WordOfLimit(state));
      break;
    case ExchangeState::Unlock: {
      const auto* item =
          Offer().PublisherItem ? Cfg_Item_JsonReader::GetConfig(Offer().PublisherItem->itemid()) : nullptr;
      // An item without an entry in the table leaves the name blank instead of failing.
      words = Format(MomentWord(46), item ? item->itemName() : "");
    }
  }
  const int rarity = static_cast<int>(state);
  // States above 0 are read as a rarity again: if an exchange of that rarity is still running,
  // word 42 is added behind the reason.
  if (rarity > 0 && Exchanges().HasOngoingExchange(rarity)) words += MomentWord(42);
  ToastManage::MakeUIText(words);
}

void UIFriendGroupCardExchangeItem::OnExchangeButtonClicked() {
  if (!_moment) return;
  // Uses the state stored when the button was drawn, so the tip agrees with the look and the word
  // the player sees.
  if (_exchangeState != ExchangeState::Available) return ShowExchangeUnavailableTips(_exchangeState);
  // The dialog holds its own copy of the post and not the tile, which may show another post or be
  // destroyed before the player confirms.
  UITools::ShowConfirm(LanguageMgr::LanguageUI("system_1"), MomentWord(30),
                       LanguageMgr::LanguageUI("system_11"), [held = _moment] {
                         if (std::ranges::count(Exchanges().ExchangeHistoryList(), held->TweetId,
                                                &MomentModel::CardExchangeData::ExchangeRecord::Id))
                           return;  // a hasty second tap has asked again
                         // The cast to a reference throws if the post is of another kind. Both
                         // items are dereferenced below; StateOf gives Available only when both
                         // are set.
                         const auto& offer = dynamic_cast<const MomentModel::SwapInfoModel&>(*held);
                         Singleton<FriendController>::Ref().OnReq1941(offer.TweetId, offer.PublisherId,
                                                                      *offer.PublisherItem, offer.ReviewerId,
                                                                      *offer.ReviewerItem);
                       });
}

std::string UIFriendGroupCardExchangeItem::GetDeleteTips() const {
  return MomentWord(Offer().Status == 0 ? 25 : 24);  // after a swap no cards come back
}

// The callback is left unused. The reply to 1943 removes the record and the post and presents the
// returned cards.
void UIFriendGroupCardExchangeItem::OnRequestDeleteMoment(const MomentModel::Moment& moment, Done) {
  Singleton<FriendController>::Ref().OnReq1943(moment->TweetId);  // the cards come back: that says it
}

void UIFriendGroupCardExchangeItem::OnDestroy() {
  UIFriendGroupMomentItem::OnDestroy();
  // Tiles are handed back for reuse. Either may be null if the post was never drawn.
  for (const auto& tile : {_leftCard, _rightCard})
    if (tile) tile->DoRecycle();
}

// ---------------------------------------------------------------- beside the feed

void ExchangePanel::Start() {
  Show();
  CheckUncollectedCard();
}

void ExchangePanel::Show() {
  // Sets the look only; a tap on the grey button is still answered, with a tip.
  const bool may = MomentModel::CardExchangeData::GetCardExchangeLeftCount() > 0;
  SetPicture(ExchangeButton->Object().Get<engine::Image>(),
             may ? "button.secondary.normal" : "button.secondary.disabled");
  ExchangeTxt->color = may ? NormalColor : DisabledColor;
}

void ExchangePanel::CheckUncollectedCard() {
  // Nothing is asked when no offer is running and no card waits. Otherwise the reply to 1942 marks
  // the finished exchanges and shows their cards.
  if (Exchanges().HasOngoingExchange() || Exchanges().HasUncollectedCard())
    Singleton<FriendController>::Ref().OnReq1942();
}

void ExchangePanel::OnExchangeButtonClicked() {
  // The count is read again at the tap, since it may have changed after Show drew the button.
  if (MomentModel::CardExchangeData::GetCardExchangeLeftCount() < 1)
    return ToastManage::MakeUIText(MomentWord(38));
  LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeLayer, LayerKind::PopUp,
                          Bundle().Put(UIFriendGroupCardExchange::FilterRarityKey, -1));
}

void ExchangePanel::OnExchangeRecordsClicked() {
  LayerManager::ShowLayer(LayerType::FriendGroupCardExchangeRecordsLayer,
                          Intent::ACTION_TOUCH_CLOSE | Intent::ACTION_BG_BLUR | Intent::ACTION_ANIM_SCALE);
}

// ---------------------------------------------------------------- what was exchanged

void UIFriendGroupCardExchangeRecordItem::SetRecord(
    const MomentModel::CardExchangeData::ExchangeRecord& record) {
  const auto show = [](engine::Ref<CommonCardSimple>& tile, engine::Object* place, int item) {
    if (!tile)
      tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, place);
    // Without a tile there is nothing to fill, but the time and the name are still written.
    if (!tile) return;
    tile->Init(item);
    tile->HideLv(true);
    tile->HideStar();
    tile->SetTalentActive(false);
  };
  show(_myCard, MyCardTrans.Get(), record.MyCardItemId);
  show(_targetCard, TargetCardTrans.Get(), record.TargetItemId);
  TimeTxt->SetText(TimeTools::ConvertToDateTime(record.Time).ToString("yyyy/MM/dd HH:mm"));
  PlayerNameFactory::OnCreatePlayerName(
      _playerNameBase, PlayerNameRoot.Get(),
      UIFriendGroupMomentItemBase::GetNickNameById(record.FriendId, record.NickName), record.FriendId, 24,
      "#241a26");
}

void UIFriendGroupCardExchangeRecordItem::OnDestroy() {
  PlayerNameFactory::OnReleasePlayerName(_playerNameBase);
  for (const auto& tile : {_myCard, _targetCard})
    if (tile) tile->DoRecycle();
}

void UIFriendGroupCardExchangeRecords::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const auto& records = Exchanges().ExchangeHistoryList();
  Empty->SetActive(records.empty());
  std::vector<int> friends;
  // Each friend is listed once, in order of first appearance: ids 7, 9, 7 become 7, 9. The names
  // are then requested together, and an empty history sends no request.
  for (const auto& record : records)
    if (std::ranges::find(friends, record.FriendId) == friends.end()) friends.push_back(record.FriendId);
  if (!friends.empty()) PlayerNameFactory::OnReqProtePlayerName(friends);
  LoopListView->InitListView(
      static_cast<int>(records.size()), [](engine::ListView& list, int index) -> engine::Object* {
        // The history is fetched anew for each row, not captured. The list was given its length on
        // entry, so an index may lie beyond a history that has since shrunk; such a row is null.
        const auto& history = Exchanges().ExchangeHistoryList();
        if (index < 0 || index >= static_cast<int>(history.size())) return nullptr;
        engine::Object* made = list.NewItem();
        if (auto* row = made ? made->Get<UIFriendGroupCardExchangeRecordItem>() : nullptr)
          row->SetRecord(history[static_cast<size_t>(index)]);
        return made;
      });
}

}  // namespace Game
