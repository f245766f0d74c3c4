/*
 * Plays random accounts through the client's models and the server together and compares them. A
 * test reads from the models whether something is offered, sends the request with Try, which
 * expects error code 0 exactly when it is, and fills the models from the server's account again.
 * So each question starts with both sides alike, and what was spent before counts for the next
 * offer. The models are singletons that outlive a test, so Look has to run whenever the account
 * has changed on the server. State of the server is reached on its own loop, through loop.Do or
 * Make.
 */
#include <algorithm>
#include <cstdlib>
#include <functional>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "cards/details/card_growth.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "config/shop_tables.h"
#include "config/task_tables.h"
#include "foundation/date_time.h"
#include "foundation/singleton.h"
#include "model/battles/new_arena_model.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "model/cards/talent_model.h"
#include "model/offers/active_task_model.h"
#include "model/offers/shop_model.h"
#include "model/people/moment_model.h"
#include "model/player/item_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Request/ActiveTaskRequest.pb.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/evenings/regular.h"
#include "sandbox/items.h"
#include "sandbox/matches/played.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/player/boxes.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;
using Game::Singleton;

/// Client and server both know what a player may do and what it costs. For random accounts whatever the one
/// offers the other gives, at that price, and nothing else. `TWINS` is how many accounts are tried;
/// every fourth is one that has been played.
class Twins : public GameStage, public testing::WithParamInterface<unsigned> {
 protected:
  // The code stays -1 when no answer came, which Try counts as a refusal, since only 0 means that
  // the request was granted.
  struct Answer {
    int errcode = -1;
    std::string body;

    template <class Message>
    Message As() const {
      Message message;
      message.ParseFromString(body);
      return message;
    }
  };

  // The tables are loaded before the models are filled. The client's clock stands still at the
  // server's time, taken after the evenings have been played, so both agree on what has expired.
  // Accounts that have been played keep what they earned; only the others are furnished at random.
  Twins() {
    Singleton<Game::LoadConfigMgr>::Ref().LoadAll();
    Game::SetDeviceClock([now = servers.loop.Do([&] { return servers.clock.NowMs(); })] { return now; });
    if (!evenings_) Make([&](Change& change) { Furnish(change); });
    Look();
  }

  // From 0 to most, both included, so Any(1) is the toss of a coin.
  int Any(int most) { return static_cast<int>(random_() % (most + 1)); }
  template <class List>
  const auto& AnyOf(const List& list) {
    // The list must not be empty: Any(-1) would divide by zero. Callers check that first.
    return list[Any(static_cast<int>(std::size(list)) - 1)];
  }

  void Make(const std::function<void(Change&)>& work) {
    servers.loop.Do([&] { Change::Make(servers, he.id, work); });
  }
  /// The client knows of the account what the server knows.
  void Look() {
    response1002 login;
    servers.loop.Do([&] { *login.mutable_pyr() = *servers.accounts.Find(he.id)->player; });
    Game::FillModels(login);
    Singleton<Game::CardModel>::Ref().InitUnActiveCardItem();
  }
  Answer Ask(int number, const google::protobuf::MessageLite& request) {
    // Older answers go first, or one to an earlier request of the same number would be taken for
    // this one.
    he.Forget();
    he.Send(number, request);
    he.Settle();
    for (const auto& line : he.heard)
      if (line.number == number) return {line.errcode, line.body};
    return {};
  }
  /// Asks for what the client offers, or does not offer.
  Answer Try(const std::string& what, bool is_offered, int number,
             const google::protobuf::MessageLite& request) {
    const Answer answer = Ask(number, request);
    EXPECT_EQ(answer.errcode == 0, is_offered)
        << what << ": the client " << (is_offered ? "offers it" : "does not offer it")
        << ", the server answers " << answer.errcode;
    // After a refusal too, so that the next offer is always read from what the server has now.
    Look();
    return answer;
  }
  // A cost arrives as a negative count: 70 coins paid are noted as -70.
  static int Paid(const CAwardMsg& cost) { return -cost.originaward().bagitem().itemnum(); }
  static bool CanPay(int item, int count) { return Singleton<Game::ItemModel>::Ref().IsEnough(item, count); }

  // Seed 4 plays 4 evenings and seed 64 plays 64 - 61 = 3; seed 244 is divisible by both 4 and 61,
  // plays none and is furnished like a new account. Live() uses this number and servers while he
  // is being made, so the three must be declared in this order.
  const int evenings_ = GetParam() % 4 ? 0 : static_cast<int>(GetParam() % 61);
  Sandbox servers{{.data = GameStage::Data(), .clock_stands_at = kNow}};
  RawPlayer he{servers, Live()};

 private:
  static constexpr int kNow = 1800471600;

  /// Who has played until today.
  std::string Live() {
    // The clock moves on by a day after each evening, so the account is opened on the day after
    // the last one. The name returned is the one he then signs in with.
    Regular ava(servers, {.buys = GetParam() % 8 == 0, .seed = GetParam()});
    for (int i = 0; i < evenings_; ++i) {
      ava.SpendEvening();
      servers.loop.Do([&] { servers.clock.Advance(Clock::kDay); });
    }
    return evenings_ ? "Ava" : "he";
  }

  void Furnish(Change& change) {
    Player& player = change.player;
    player.mutable_newarena()->set_stars(Any(160));
    player.mutable_active()->set_allexp(Any(4000));
    player.mutable_active()->set_pstate(Any(1));
    // The two kinds of battle with a rank, by the numbers that the rank requests use as well. The
    // best score is never below the present one, and the rank is derived from the score, so the
    // record does not contradict itself.
    for (const auto& [record, type] :
         {std::pair(player.mutable_standard(), 5), {player.mutable_ranking(), 7}}) {
      record->set_score(Any(45));
      record->set_maxscore(record->score() + Any(5));
      record->set_lastmonthscore(Any(2) * Any(40));
      record->set_rank(RankFor(change.tables, type, record->score()));
    }
    for (int card = 0; card < 20; ++card) {
      if (Any(1)) change.Give(1001 + card, 1 + Any(60));
      if (Any(1) && card < 12) change.Give(2001 + card, 1 + Any(60));
      if (Any(1)) change.Give(5001 + card, Any(20));  // glitter
    }
    // Half of the gifts are at most 400 and half may reach 20000, so that some prices can be paid
    // and others cannot.
    for (const int money : {kCoins, kDiamonds, kMagicDust, kPaperScraps, kWardrobeCoins})
      change.Give(money, Any(1) ? Any(400) : Any(20000));
    // In milliseconds, nine days ahead. The product is about 1.8 million million, too much for an
    // int, hence the int64_t.
    if (Any(1)) player.mutable_actinfo()->set_subexpires(int64_t{1000} * (kNow + 9 * Clock::kDay));
    // After the gifts, so that roles and equipment they may have added get a level from 1 to 10
    // too.
    for (Role& role : *player.mutable_roles()) role.set_rolelv(1 + Any(9));
    for (Equip& equipment : *player.mutable_equips()) equipment.set_equiplv(1 + Any(9));
  }

  // Seeded with the test's parameter, so an account that failed can be made again by its number.
  std::mt19937 random_{GetParam()};
};

TEST_P(Twins, PayForTicketAndRanks) {
  using Ticket = Game::ActiveTaskModel;
  for (int level = 1; level <= 10; ++level)
    for (const auto track : {Ticket::AwardType(1), Ticket::AwardType(2)}) {
      // Rewards that do not wait are asked for as well; the server has to refuse them.
      const bool waits =
          Singleton<Ticket>::Ref().GetLevelRewardState(level, track) == Ticket::AwardState::CanReceived;
      request2064 request;
      request.set_activelv(level);
      request.set_awardtype(static_cast<int>(track));
      Try("ticket, level " + std::to_string(level), waits, 2064, request);
    }
  for (const int type : {5, 7}) {
    auto& arena = Singleton<Game::NewArenaModel>::Ref();
    // Loops over a copy, as Try fills the models again while the loop runs.
    for (const auto& reward : std::vector(type == 7 ? arena.DuelRewards() : arena.StandardRewards())) {
      request1449 request;
      request.set_module(2);
      request.set_battletype(type);
      request.set_id(reward.id);
      Try("rank " + std::to_string(reward.rank),
          reward.status == Game::NewArenaModel::RewardStatus::Available, 1449, request);
    }
  }
}

TEST_P(Twins, RaiseCardsAndTeachTalents) {
  // The second round meets the levels and the money that the first has left.
  for (int round = 0; round < 2; ++round)
    for (const auto& known : std::vector(Singleton<Game::CardModel>::Ref().Get())) {
      // Taken anew, because the copied list is from before the earlier purchases; only its ids are
      // used.
      const auto card = Singleton<Game::CardModel>::Ref().Get(known->id);
      const auto price = Game::LevelPrice::Of(*card);
      // Without a price there is no next level to compare.
      if (!price) continue;
      const std::string name = "card " + std::to_string(card->id);
      if (card->ty != Game::CardItemType::HeroCard) {
        request1303 request;
        request.set_equipid(card->id);
        Try(name, price->CanPay(), 1303, request);
        continue;
      }
      request1301 request;
      request.set_roleuid(card->uid);
      Try(name, price->CanPay(), 1301, request);
      // Two talents for each hero, numbered after him: 10011 and 10012 for hero 1001. They are
      // tried after his level, so a rise just paid for counts.
      for (const int talent : {card->id * 10 + 1, card->id * 10 + 2}) {
        request1620 lesson;
        lesson.set_rolecfgid(card->id);
        lesson.set_talentid(talent);
        Try("talent " + std::to_string(talent), Singleton<Game::TalentModel>::Ref().CanLearnTalent(talent),
            1620, lesson);
      }
    }
}

TEST_P(Twins, Trade) {
  using Shop = Game::ShopModel;
  Shop& model = Singleton<Shop>::Ref();
  // The goods are asked for with a request of their own and parsed into the model before the
  // shelves are read.
  const Answer told = Ask(1741, request1741());
  he.Settle();
  model.Parse(told.As<response1741>());
  const Shop::GeneralShop shop = model.Shop();
  // Subscribers pay 80 of 100 for targeted cards, rounded up: a price of 33 gives (2640 + 99) /
  // 100 = 27. subExpires is in milliseconds and the server's clock in seconds, hence the division
  // by 1000.
  const auto price_of = [&](const Shop::CollectingItem& goods) {
    constexpr int kOfAHundred = 80;  // who holds the glue pot
    const bool subscribes = Singleton<Game::PlayerModel>::Ref().AccountInfo.subExpires / 1000 >
                            servers.loop.Do([&] { return servers.clock.Now(); });
    const bool is_cheaper = subscribes && goods.ItemType == Game::ItemType::TargetedCard;
    return is_cheaper ? (goods.Price * kOfAHundred + 99) / 100 : goods.Price;
  };
  for (const auto* shelf : {&shop.CardItems, &shop.CollectingItems, &shop.ExchangeItems})
    for (const auto& goods : *shelf) {
      // Only on this shelf does owning a thing already rule out buying it.
      const bool is_look = shelf == &shop.CollectingItems;
      request1742 request;
      request.set_shopid(goods->Id);
      // Here the buyer has to say which card he wants. With nothing to choose from there is no
      // valid request, so the goods are passed over.
      if (goods->ItemType == Game::ItemType::TargetedCard) {
        const auto choices =
            Singleton<Game::ItemModel>::Ref().GetTargetedItems(goods->ItemId, goods->ItemNum);
        if (!choices || choices->empty()) continue;
        request.set_itemid(AnyOf(*choices).itemid());
      }
      const int price = price_of(*goods);
      const bool is_offered = !goods->Sellout && !goods->IsLocked() && !(is_look && goods->OwnItem()) &&
                              CanPay(goods->ConsumeId, price);
      const Answer answer = Try("goods " + std::to_string(goods->Id), is_offered, 1742, request);
      // That both sides agree on the offer is not enough: a granted purchase must also cost what
      // the client shows.
      if (!answer.errcode) EXPECT_EQ(Paid(answer.As<response1742>().cost()), price) << "goods " << goods->Id;
    }
  for (const auto& offer : shop.DiscountItems) {
    const int currency = Game::CurrencyOfOffer(offer->BuyType);
    if (!currency) continue;  // for money
    request1712 request;
    request.set_shopid(offer->ID);
    const bool is_offered = !offer->SellOut() && CanPay(currency, offer->BuyParam);
    const Answer answer = Try("offer " + std::to_string(offer->ID), is_offered, 1712, request);
    if (!answer.errcode)
      EXPECT_EQ(Paid(answer.As<response1712>().shopresult().cost(0)), offer->BuyParam)
          << "offer " << offer->ID;
  }
  for (const auto& look : shop.TimeLimitedAppearanceItems) {
    request1715 request;
    request.set_shopid(look->Id);
    Try("today's look " + std::to_string(look->Id),
        !look->Sellout && !look->OwnItem() && CanPay(look->ConsumeId, look->Price), 1715, request);
  }
}

TEST_P(Twins, Dress) {
  using Type = Game::CollectingType;
  using Status = Game::CollectingStatus;
  auto& wardrobe = Singleton<Game::CollectingModel>::Ref();
  // Built anew for this account, as the wardrobe would otherwise still hold the looks of the
  // account tested before.
  wardrobe.ClearCache();
  wardrobe.Init();
  wardrobe.InitAvatar();
  for (const Type type : {Type::CardBack, Type::Emoji, Type::Tombstone, Type::Avatar, Type::AvatarFrame})
    for (const auto& look : std::vector(wardrobe.Get(type)))
      for (const int way : {1, 2}) {
        // A look can have two prices in different currencies. A currency of 0 means that it is not
        // sold this way.
        const int money = way == 1 ? look.ConsumeID1 : look.ConsumeID2,
                  price = way == 1 ? look.ConsumeNum1 : look.ConsumeNum2;
        // look is a copy from before the loop, so its status does not know of a purchase made the
        // first way a moment ago. The bag is asked anew and does, so the second way has to be
        // refused.
        const bool is_his = look.Status == Status::Activated || look.Status == Status::InUse ||
                            Singleton<Game::ItemModel>::Ref().GetItem(look.ActivateItemID);
        request1611 request;
        request.set_itemid(look.ActivateItemID);
        request.set_consume(way);
        request.set_itype(static_cast<int>(type) + 1);
        const std::string name = "look " + std::to_string(look.ActivateItemID);
        const Answer answer = Try(name, !is_his && money && CanPay(money, price), 1611, request);
        if (!answer.errcode) EXPECT_EQ(Paid(answer.As<response1611>().cost()), price) << name;
      }
}

/// Also after a draft, which lends cards.
TEST_P(Twins, FindTheSameInBoxes) {
  Make([&](Change& change) {
    response1444 result;
    if (Any(1))
      Played(
          change.saved, change.tables,
          {.type = 6, .won = true, .heroes = {1005 + Any(7), 1013 + Any(7)}, .equipment = {2001 + Any(11)}},
          result);
  });
  // Make changes only the server's side; without this the client would not know of the lent cards.
  Look();
  constexpr int kWhole = 50;  // what the tables say is for so many
  // A count of -1 asks for the whole amount of each choice. With 20 of 50, an offer of 5 gives 20
  // * 5 / 50 = 2, and one of 2 gives 0 and is left out.
  for (const auto& [box, count] : {std::pair(7001, -1), {7002, -1}, {7006, -1}, {7005, 50}, {7005, 20}}) {
    std::map<int, int> shown, given;
    if (const auto choices = Singleton<Game::ItemModel>::Ref().GetTargetedItems(box, count))
      for (const auto& choice : *choices) shown[choice.itemid()] = choice.itemnum();
    // Changes nothing; Make serves here to read the player and the tables on the server's loop.
    Make([&](Change& change) {
      const int inside = change.tables.Row<Game::Cfg_Item_JsonReader>(box)->para1;
      for (const auto& offer : OffersOf(change.tables, change.player, inside))
        if (const int part = count < 0 ? offer.itemnum() : count * offer.itemnum() / kWhole)
          given[offer.itemid()] = part;
    });
    EXPECT_EQ(shown, given) << "box " << box;
  }
}

TEST_P(Twins, Swap) {
  using Swaps = Game::MomentModel::CardExchangeData;
  const auto is_card = [](const auto& card) { return card->ty != Game::CardItemType::ItemCard; };
  const std::vector<Game::CardModel::Card> cards = Singleton<Game::CardModel>::Ref().Get();
  for (const auto& mine : cards) {
    // A partner for the swap: another card of the same rarity that is no plain item. Where none
    // exists, the card is passed over.
    const auto other = std::ranges::find_if(cards, [&](const auto& card) {
      return card->id != mine->id && card->rare == mine->rare && is_card(card);
    });
    if (!is_card(mine) || other == cards.end()) continue;
    Swaps& swaps = Singleton<Game::MomentModel>::Ref().CardExchangeModel;
    // Sets by hand what CheckIfCanSelect depends on: that his own card is being chosen, and for
    // which one.
    swaps.ExchangeState = Swaps::State::SelectMycard;
    swaps.TargetCard = *other;
    const bool is_offered = swaps.CheckIfCanSelect(Singleton<Game::CardModel>::Ref().Get(mine->id).get()) &&
                            Swaps::GetCardExchangeLeftCount() > 0;
    request1940 request;
    request.set_swapoutitemid(mine->id);
    request.set_swapinitemid((*other)->id);
    // A refused swap leaves nothing behind that could be withdrawn.
    if (Try("swap of " + std::to_string(mine->id), is_offered, 1940, request).errcode) continue;
    // Each granted swap is ended at once, so the next card is tried without one left open. Its id
    // is that of the newest swap in the server's account.
    request1943 withdrawal;
    Make([&](Change& change) { withdrawal.set_tweetid(change.player.swaps().rbegin()->tweetid()); });
    Try("its end", true, 1943, withdrawal);
  }
}

TEST_P(Twins, WalkTheStarRoad) {
  using Game::ItemType;
  constexpr int kStarRoad = 1, kMostSteps = 30, kToChoose = 3;
  // The reward due is read anew at each step. If the server refused one, it would stay due for
  // ever, and the limit ends the loop.
  for (int step = 0; step < kMostSteps; ++step) {
    const auto due = Singleton<Game::NewArenaModel>::Ref().newArena->GetAvailableStarReward();
    if (!due) break;
    const std::string name = "star reward " + std::to_string(due->cfg->awardCode);
    // A reward may have no row in the table of awards; its kind is then None, and it takes the way
    // through request 1446.
    const auto* award = Game::Cfg_Award_JsonReader::GetConfig(due->cfg->commonAward);
    const auto* thing = award ? Game::Cfg_Item_JsonReader::GetConfig(award->itemId1) : nullptr;
    const ItemType kind = thing ? thing->GetItemType() : ItemType::None;
    const bool chooses = kind == ItemType::Optional || kind == ItemType::TargetedCard,
               opens = kind == ItemType::ItemPack || kind == ItemType::MiniDrawBox;
    request1447 choice;
    choice.set_module(kStarRoad);
    choice.set_param(due->cfg->awardCode);
    // A box or a card to choose, with no other choice or unlock on this step, is settled with the
    // one request 1447. The rest begin with 1446.
    if (!due->cfg->choiceAward1 && !due->cfg->unlock && (chooses || opens)) {
      if (chooses) {
        const auto choices = Singleton<Game::ItemModel>::Ref().GetTargetedItems(
            award->itemId1, kind == ItemType::Optional ? -1 : award->itemNum1);
        // Nothing to choose from would leave AnyOf with an empty list.
        ASSERT_TRUE(choices && !choices->empty()) << name;
        choice.set_sitemid(AnyOf(*choices).itemid());
      }
      Try(name, true, 1447, choice);
      continue;
    }
    request1446 request;
    request.set_module(kStarRoad);
    request.set_param(due->cfg->awardCode);
    const auto reply = Try(name, true, 1446, request).As<response1446>();
    // Only this type needs a second request, which takes the first of the things listed in the
    // reply. choice was filled in before Try, so due is not needed once the models have been
    // filled again.
    if (reply.rewardtype() != kToChoose) continue;
    choice.set_sitemid(reply.items(0).itemid());
    Try(name, true, 1447, choice);
  }
}

// One account unless TWINS says otherwise. A value that is no number is read as 0, and then no
// account is tried.
unsigned Accounts() {
  const char* wish = std::getenv("TWINS");
  return wish ? std::atoi(wish) : 1;
}

// The end of the range is left out, hence the 1 added. Seeds begin at 1, so it takes a TWINS of at
// least 4 to reach an account that has been played.
INSTANTIATE_TEST_SUITE_P(Seed, Twins, testing::Range(1u, Accounts() + 1));

}  // namespace
}  // namespace sandbox
