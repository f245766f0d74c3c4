/*
 * Keeps the player's card exchanges in two lists, ongoing and history, and works out which cards
 * he may still give. The login reply fills both lists through Parse; later changes come in through
 * UpdateOngoingExchange, Insert, UpdateStatus and Remove, which find a swap by its id. Record
 * turns each swap round to the player's side before it is stored. For choosing a card, GetCardList
 * takes a query from CardModel and rearranges its own copy, while CheckIfCanSelect decides on a
 * single card.
 */
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <iterator>

#include "config/load_config_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/people/moment_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

// The player's exchanges of cards.

namespace Game {

namespace {

using CardExchangeData = MomentModel::CardExchangeData;
using ExchangeRecord = CardExchangeData::ExchangeRecord;

const AtLogin kOffers("MomentModel.CardExchangeData.Parse", [](const Protocol::response1002& reply) {
  Singleton<MomentModel>::Ref().CardExchangeModel.Parse(reply.pyr().swaps());
});

int ItemOf(const Protocol::BagItem* item) {
  return item ? item->itemid() : 0;
}

/// The offer from the player's side.
ExchangeRecord Record(const MomentModel::SwapInfoModel& swap) {
  // If the player published an offer of item 5 for item 9, his card is 5 and the target 9; if he
  // is the reviewer, it is the other way round. The account must be known by now, since the side
  // is fixed in the record.
  const bool is_mine = swap.PublisherId == Singleton<PlayerModel>::Ref().AccountInfo.userId;
  const int offered = ItemOf(swap.PublisherItem.get()), asked = ItemOf(swap.ReviewerItem.get());
  ExchangeRecord record;
  record.Id = swap.TweetId;
  record.Time = swap.Time;
  record.FriendId = is_mine ? swap.ReviewerId : swap.PublisherId;
  record.NickName = is_mine ? swap.ReviewerNickName : swap.NickName;
  record.MyCardItemId = is_mine ? offered : asked;
  record.TargetItemId = is_mine ? asked : offered;
  record.Status = swap.Status;
  // Looked up once and kept, so CardModel must already know the card; otherwise the record stays
  // at rarity 0.
  record.Rarity = Singleton<CardModel>::Ref().GetCardRarity(record.MyCardItemId);
  return record;
}

ExchangeRecord Record(const Protocol::SwapInfo& swap) {
  google::protobuf::Any any;
  any.PackFrom(swap);
  // The cast is to a reference, so a message of another type throws std::bad_cast instead of
  // giving a null pointer.
  return Record(dynamic_cast<const MomentModel::SwapInfoModel&>(*MomentModel::Moments::Read(any)));
}

bool CanGive(const BaseCard& card) {
  const ItemModel::Item* copies = Singleton<ItemModel>::Ref().GetItem(card);
  // Rarities outside 1 to 3 fail at the first test, as their limit is 0; the second alone would
  // let them pass with 0 copies needed.
  return CardExchangeData::GetCardExchangeLeftCount(card.rare) > 0 &&
         (copies ? copies->num : 0) >= CardExchangeData::GetExchangedCardNum(card.rare);
}

}  // namespace

int CardExchangeData::GetExchangedCardNum(int rarity) {
  const std::vector<int> copies = LoadConfigMgr::GetGlobalInts("friendCardChangeNum");
  // Rarity counts from 1, the list from 0: with 20, 10, 2, rarity 2 needs 10 copies.
  return rarity >= 1 && rarity <= static_cast<int>(copies.size()) ? copies[static_cast<size_t>(rarity) - 1]
                                                                  : 0;
}

int CardExchangeData::GetCardExchangeLimitCount(int rarity) {
  static constexpr const char* kKeys[] = {"friendCopperCardExchangeCount", "friendSilverCardExchangeCount",
                                          "friendGoldCardExchangeCount"};
  return rarity >= 1 && rarity <= 3 ? LoadConfigMgr::GetGlobalInt(kKeys[rarity - 1]) : 0;
}

int CardExchangeData::GetCardExchangeLeftCount(int rarity) {
  const int used = Singleton<PlayerModel>::Ref().GetCardExchangeCount(rarity);
  return std::max(0, GetCardExchangeLimitCount(rarity) - used);
}

const CardModel::Cards& CardExchangeData::GetCardList(bool includeUnactive, const std::vector<int>& heroTypes,
                                                      bool includeEquip, int filterRare, int filterId,
                                                      bool checkNum, bool limitMaxLevel) {
  CardModel::HeroTypes classes;
  for (const int each : heroTypes) classes.push_back(static_cast<HeroType>(each));
  CardModel::CardItemTypes kinds;
  if (includeEquip) kinds.push_back(CardItemType::EquipCard);
  cards_ = Singleton<CardModel>::Ref().Query(FriendMoments, false, includeUnactive, classes, kinds);
  // Without a positive filterRare the list stays in query order, and filterId, checkNum and
  // limitMaxLevel have no effect.
  if (filterRare <= 0) return cards_;
  std::erase_if(cards_, [&](const auto& card) { return card->id == filterId; });
  // Nothing is dropped here: cards that fail a requested check move behind the others, and both
  // groups keep their order. If A lacks copies and C is at its top level, A, B, C, D becomes B, D,
  // A, C with both checks on.
  std::ranges::stable_partition(cards_, [&](const auto& card) {
    return !(checkNum && !CanGive(*card)) && !(limitMaxLevel && card->IsMaxLevel());
  });
  return cards_;
}

bool CardExchangeData::CheckIfCanSelect(const BaseCard* card) const {
  if (!card) return false;
  // While the target is being chosen, or none is set, owning the card is enough. After that the
  // card is one to give away, so copies and remaining exchanges count.
  return ExchangeState == State::SelectTarget || !TargetCard ? card->active : CanGive(*card);
}

void CardExchangeData::Clear() {
  Singleton<CardModel>::Ref().ClearQueryResult(FriendMoments);
  cards_.clear();
  TargetCard = nullptr;
  SelectedCardId = 0;
}

void CardExchangeData::Parse(const Swaps& swaps) {
  if (swaps.empty()) return;
  ongoing_.clear();
  history_.clear();
  for (const Protocol::SwapInfo& swap : swaps) (swap.status() ? history_ : ongoing_).push_back(Record(swap));
  // Newest first. Insert relies on this order when it puts a swap at the front without sorting
  // again.
  std::ranges::stable_sort(history_, std::greater(), &ExchangeRecord::Time);
}

void CardExchangeData::UpdateOngoingExchange(const Protocol::SwapInfo& swap) {
  if (swap.tweetid().empty()) return;
  // Takes out the older record of the same swap, which would otherwise be listed twice.
  std::erase_if(ongoing_, [&](const ExchangeRecord& record) { return record.Id == swap.tweetid(); });
  ongoing_.push_back(Record(swap));
}

void CardExchangeData::Insert(const SwapInfoModel& swap) {
  const int me = Singleton<PlayerModel>::Ref().AccountInfo.userId;
  if (swap.PublisherId != me && swap.ReviewerId != me) return;
  // Clears the swap from both lists first, so that a finished exchange is no longer ongoing and
  // stands in the history once.
  Remove(swap.TweetId);
  history_.insert(history_.begin(), Record(swap));
}

void CardExchangeData::UpdateStatus(std::string_view swapId, int status) {
  if (const auto known = std::ranges::find(history_, swapId, &ExchangeRecord::Id); known != history_.end())
    known->Status = status;
  // The swap stops being ongoing whatever its new status. One that the history does not hold yet
  // is not added there by this call.
  std::erase_if(ongoing_, [&](const ExchangeRecord& record) { return record.Id == swapId; });
}

void CardExchangeData::Remove(std::string_view swapId) {
  if (swapId.empty()) return;
  for (Records* records : {&ongoing_, &history_})
    std::erase_if(*records, [&](const ExchangeRecord& record) { return record.Id == swapId; });
}

bool CardExchangeData::HasUncollectedCard() const {
  constexpr int kTaken = 1;
  return std::ranges::count(history_, kTaken, &ExchangeRecord::Status) > 0;
}

bool CardExchangeData::HasOngoingExchange(int rarity) const {
  // A record's rarity is that of the card the player gives, not of the one he asks for.
  return std::ranges::count(ongoing_, rarity, &ExchangeRecord::Rarity) > 0;
}

int CardExchangeData::GetCardExchangeLeftCount() {
  // One exchange in all, whatever the rarity: 0 used leaves 1, and 1 or more leaves 0.
  return std::max(0, 1 - Singleton<PlayerModel>::Ref().GetCardExchangeCount());
}

}  // namespace Game
