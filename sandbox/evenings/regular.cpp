/*
 * Lives one evening of a player at a time: signs in, collects, plays, buys, draws and improves his
 * cards, then signs out and waits until the servers have let him go. Decisions rest on copies of
 * the saved account, fetched on the servers' thread, and most actions then go out as requests
 * through Ask, which waits for the answer. Battles and payments skip the socket and run directly
 * on that thread. A copy doesn't follow later changes, so methods fetch a new one where an earlier
 * step matters. SpendEvening must have signed him in before anything else is called, since `me_`
 * is set there.
 */
#include "sandbox/evenings/regular.h"

#include <algorithm>
#include <iterator>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <thread>
#include <tuple>
#include <utility>
#include <vector>

#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/shop_tables.h"
#include "foundation/constant.h"
#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Request/HeroRequest.pb.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Request/ShopRequest.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/tournament.h"
#include "sandbox/people/people.h"
#include "sandbox/state.pb.h"

namespace sandbox {

using namespace Protocol;

namespace {

constexpr const char* kName = "Ava";

}  // namespace

Regular::Regular(Sandbox& servers, const Habits& habits)
    : servers_(servers),
      tables_(servers.loop.Do([&] { return servers.tables; })),
      habits_(habits),
      random_(habits.seed) {
  // The battles draw from a generator of their own, so it's seeded too; `random_` only decides
  // what he does.
  servers.loop.Do([&] { servers.battles->Random().seed(habits.seed); });
}
Regular::~Regular() = default;

// A full copy, made on the servers' thread, so the caller can read it at leisure while they go on.
// The account must exist: `me_` is 0 before the first evening.
SavedAccount Regular::Saved() const {
  return servers_.loop.Do([&] { return SavedAccount(*servers_.accounts.Find(me_)->saved); });
}

// Asks for the present count, unlike a look into a copy from Saved(), so it's right for checks
// between two purchases.
int Regular::Held(int item) const {
  return servers_.loop.Do([&] { return sandbox::Held(*servers_.accounts.Find(me_)->player, item); });
}

std::set<std::string> Regular::Owned() const {
  const SavedAccount saved = Saved();
  std::set<std::string> all;
  const auto add = [&](const char* kind, int number) { all.insert(kind + (" " + std::to_string(number))); };
  for (const Role& role : saved.player().roles()) {
    // A hero with a rolestate other than 0 isn't counted as owned, though his talents are.
    if (!role.rolestate()) add("hero", role.rolecfgid());
    for (const Talent& talent : role.talents()) add("talent", talent.talentid());
  }
  for (const Equip& equipment : saved.player().equips()) add("equipment", equipment.equipid());
  for (const BagItem& stack : saved.player().bagitems()) {
    // A stack that has run out gets kind 0, so that its item isn't listed.
    const int kind = stack.itemnum() > 0 ? KindOf(tables_, stack.itemid()) : 0;
    if (kind == kItemCard) add("item", stack.itemid());
    if (IsLook(kind)) add("look", stack.itemid());
  }
  return all;
}

int Regular::Ask(int number, const Request& request, int answer) {
  client_->Send(number, request);
  return Settle(number, answer);
}

// Sends 1001 behind the request and reads until its answer comes back, which relies on the servers
// answering in order. Other lines heard on the way are dropped. If none had the wanted number the
// result is -1, which callers treat like a refusal; if several had it, the last one counts.
int Regular::Settle(int number, int answer) {
  client_->Send(1001, request1001());
  int code = -1;
  while (!client_->is_closed) {
    while (!client_->heard.empty()) {
      const HeadlessClient::Line line = std::move(client_->heard.front());
      client_->heard.pop_front();
      if (line.number == 1001) return code;  // and all that was said before has been answered
      if (line.number == number || line.number == answer) code = line.errcode;
    }
    client_->Listen();
  }
  throw std::runtime_error("the servers have hung up at message " + std::to_string(number));
}

// A refusal is only counted, while a success sets the flag that makes TakeAll go round again.
void Regular::Take(const std::string& what, int number, const Request& request, int answer) {
  if (Ask(number, request, answer))
    ++refused[what];
  else
    has_taken_ = true;
}

void Regular::SpendEvening() {
  constexpr int kFirstLook = 10;  // seconds in the lobby, until he has got his welcome present
  constexpr int kEvening = 40 * 60;
  client_ = std::make_unique<HeadlessClient>(servers_, kName);
  me_ = client_->id;
  request1605 doing;
  doing.set_ty(static_cast<int>(Game::Constant::EnumGameModelType::StandardModeIdle));
  Ask(1605, doing);
  servers_.loop.Do([&] { servers_.clock.Advance(kFirstLook); });

  // From here to `earned` he may gain coins from friends, rewards, battles, offers and draws.
  const int before = Held(kCoins);
  MakeFriends();
  TakeAll();
  Play();
  if (habits_.buys) SpendMoney();
  TakeOffers();
  TakeAll();
  Draw();
  TakeAll();
  // Measured before he raises cards and shops, so that what he spends there doesn't lower it.
  earned = Held(kCoins) - before;
  // Learn and Raise come more than once because each step may open the next: raising changes
  // levels, and the shop may bring new heroes, stones or cards.
  Learn();
  Raise();
  Learn();
  Dress();
  Shop();
  Raise();
  Learn();
  TakeAll();
  Draw();
  servers_.loop.Do([&] { servers_.clock.Advance(kEvening); });
  // Destroying the client closes its socket. The wait that follows keeps the next evening from
  // signing in while the servers still have him in the game.
  client_ = nullptr;
  while (servers_.loop.Do([&] { return servers_.game.Find(me_) != nullptr; })) std::this_thread::yield();
}

void Regular::MakeFriends() {
  request1904 back;
  back.set_status(1);
  // Collects everyone who follows him, so that one request answers them all.
  servers_.loop.Do([&] {
    for (const Accounts::Account* fan : servers_.accounts.All())
      if (fan->saved->follows().contains(me_)) back.add_friendids(fan->player->actinfo().userid());
  });
  Ask(1904, back);
  TakeForFriends();
}

// ---- Battles ----

/// Standard, until the star road has opened more. Of a draft only the battle is played, with his own cards.
void Regular::Play() {
  // Two to four battles: the remainder is 0, 1 or 2.
  for (int left = 2 + static_cast<int>(random_() % 3); left > 0; --left) {
    // A finished draft may have left a prize; it's taken before the copy below, which then shows
    // the run and the cards as they are afterwards.
    TakeForDraft(Saved());
    const SavedAccount saved = Saved();
    // With both modes open and a draft possible, each type comes up a third of the time: a draft
    // in 1 of 3, and the other 2 of 3 split evenly between ranked and standard. While a mode is
    // closed, no number is drawn for it.
    int type = IsOpen(saved, "peakModSwitch") && random_() % 2 ? kRanked : kStandard;
    if (IsOpen(saved, "duelModeSwitch") && random_() % 3 == 0) {
      // A ticket is spent only when he has no run to play on. The account is read again after it,
      // so a refused entry leaves the type chosen above.
      if (!MayDraft(saved.player()) && Held(kArenaTickets)) {
        request1451 entry;
        entry.set_type(2);
        entry.set_multiple(1);
        Take("entry", 1451, entry);
      }
      if (MayDraft(Saved().player())) type = kPeak;
    }
    // The whole battle runs as one task on the servers' thread. He is the first guest, hence
    // winner 0 is his win.
    won += servers_.loop.Do([&] {
      Battles& battles = *servers_.battles;
      // Must come before the guest is built, since GuestOf and the count of wins read the player
      // as he is after it.
      if (type == kPeak) Change::Make(servers_, me_, EnterRun);
      const Player& player = *servers_.accounts.Find(me_)->player;
      battle::Room::Guest guest = battle::GuestOf(player);
      guest.mistakes = habits_.mistakes;
      const int wins = player.newarena().winbattlecount();
      const Battles::RoomPtr room = battles.Open({guest, RivalOf(servers_, guest, wins, type)}, type);
      room->PlayOut();
      return room->Now().winner == 0;
    });
    Settle();  // a client speaks every second; who is silent for long counts as gone
    ++played;
  }
}

// ---- What he spends ----

bool Regular::HasAllCards(const Player& player) const {
  // Compares the number of his hero and equipment cards with the rows of those kinds in the item
  // table: with 40 heroes and 60 pieces of equipment he needs 100. It doesn't look at which ones
  // they are, so it counts on each card being listed once.
  const auto count = [&](int kind) {
    return std::ranges::count(tables_.Rows<Game::Cfg_Item_JsonReader>(), kind,
                              &Game::Cfg_Item_JsonData::itemType);
  };
  return std::ranges::count_if(player.cards(), [](const Card& card) {
           return card.cardtype() != kItemCard;
         }) >= count(kHeroCard) + count(kEquipmentCard);
}

// Draws until nothing is left to draw with: special pools first, then tickets, then diamonds in
// tens. Each round reads the account again, because a draw changes both the pools and the purse.
void Regular::Draw() {
  constexpr int kOne = 1, kTen = 2, kPriceOfTen = 300;
  constexpr int kGildedBox = 6, kFirstWin = 16;  // rows of Cfg_DrawShop_Json
  while (true) {
    const SavedAccount saved = Saved();
    int special = 0, standing = 0;
    for (const ShopData& pool : saved.player().newshop().drawcards()) {
      // The gilded box counts only while he has a key. If both special pools are there, the later
      // in the list is used.
      const bool is_special =
          pool.shopid() == kFirstWin || (pool.shopid() == kGildedBox && Held(kGildedKeys));
      if (is_special) special = pool.shopid();
      // Of the ordinary pools he takes the one with the highest number.
      if (pool.shopid() != kFirstWin && pool.shopid() != kGildedBox)
        standing = std::max(standing, pool.shopid());
    }
    request1713 request;
    request.set_type(kOne);
    request.set_shopid(special ? special : standing);
    if (!special && !Held(kDrawTickets)) {
      // He keeps a reserve of one more ten: with 650 diamonds he draws once, has 350 left and
      // stops below 600.
      if (HasAllCards(saved.player()) || Held(kDiamonds) < 2 * kPriceOfTen) return;
      request.set_type(kTen);
    }
    // Leaving here matters: after a refusal nothing has changed, and the loop would ask the same
    // again.
    if (Ask(1713, request)) return void(++refused["draw"]);
    draws += request.type() == kTen ? 10 : 1;
  }
}

void Regular::Learn() {
  const SavedAccount saved = Saved();
  for (const Role& role : saved.player().roles()) {
    const auto* hero = tables_.Row<Game::Cfg_Hero_JsonReader>(role.rolecfgid());
    if (role.rolestate() || !hero || !sandbox::Held(saved.player(), hero->talentStoneConsume)) continue;
    // A hero's two talents are numbered after him: 1005 has 10051 and 10052. The stones were
    // checked in the copy, so the second request may find them spent; a refusal is simply ignored.
    for (const int talent : {role.rolecfgid() * 10 + 1, role.rolecfgid() * 10 + 2}) {
      if (std::ranges::count(role.talents(), talent, &Talent::talentid)) continue;
      request1620 request;
      request.set_rolecfgid(role.rolecfgid());
      request.set_talentid(talent);
      Ask(1620, request);
    }
  }
}

/// The weakest first, as long as he can pay.
void Regular::Raise() {
  // Each pass asks once for every card and ends the loop when all were refused. Fetching and
  // sorting anew lets the weakest hero of the moment go first; equipment follows the heroes.
  for (bool has_raised = true; has_raised;) {
    has_raised = false;
    Player player = Saved().player();
    std::ranges::sort(*player.mutable_roles(), {}, &Role::rolelv);
    for (const Role& role : player.roles()) {
      request1301 request;
      request.set_roleuid(role.roleuid());
      if (!role.rolestate()) has_raised |= Ask(1301, request) == 0;
    }
    for (const Equip& equipment : player.equips()) {
      request1303 request;
      request.set_equipid(equipment.equipid());
      has_raised |= Ask(1303, request) == 0;
    }
  }
}

/// What is free or new to him, then copies while he is rich. Dust is kept for heroes.
void Regular::Shop() {
  constexpr int kRich = 1500, kGlitter = 20;
  Ask(1741, request1741());
  Settle();  // the goods are his to buy once the servers know that he has seen them
  const SavedAccount saved = Saved();
  // Whether a slot holds a copy is judged by the account as it was before shopping, so each slot
  // belongs to one pass and isn't asked for twice. Goods that are no cards count as new.
  for (const bool wants_copies : {false, true})
    for (const auto* slots :
         {&saved.shop().cardshops(), &saved.shop().collectionshops(), &saved.shop().rainbowshops()})
      for (const GeneralShop& slot : *slots) {
        const int item = slot.bagitem().itemid(), kind = KindOf(tables_, item);
        const bool is_card = IsCard(kind);
        const bool is_copy = is_card && std::ranges::count(saved.player().cards(), item, &Card::cardid);
        // Coins are counted before each copy: with 1600 he buys one for 200, then has 1400 and
        // leaves the other copies.
        if (slot.isbuy() || is_copy != wants_copies || (is_copy && Held(kCoins) < kRich)) continue;
        if (slots == &saved.shop().rainbowshops() && !is_card) continue;
        request1742 request;
        request.set_shopid(slot.shopid());
        // For the hero who is nearest to his first talent.
        int highest = 0;
        // Glitter needs a hero to go with it: the one with the highest level among those without a
        // talent.
        for (const Role& role : saved.player().roles())
          if (kind == kGlitter && !role.rolestate() && role.talents().empty() && role.rolelv() > highest) {
            highest = role.rolelv();
            request.set_itemid(role.rolecfgid());
          }
        if (kind == kGlitter && (!highest || Held(kCoins) < kRich)) continue;
        Ask(1742, request);
      }
}

/// The cheapest look that he lacks, of those that are always on sale. The shop has others.
void Regular::Dress() {
  // Buys at most one look for each currency.
  enum Kind { kBacks = 1, kKeepsakes = 3, kFoils, kFrames = 7 };
  const SavedAccount saved = Saved();
  const auto has_use_for = [&](const auto& look) {
    if (look.defaultPossess || sandbox::Held(saved.player(), look.activeItem)) return false;
    // Only rows of foils have a cardId; a foil is of use only with the card it belongs to.
    if constexpr (requires { look.cardId; })  // a foil
      return std::ranges::count(saved.player().cards(), look.cardId, &Card::cardid) > 0;
    return true;
  };
  for (const int money : {kWardrobeCoins, kMagicDust, kDiamonds}) {
    if (money == kDiamonds && !HasAllCards(saved.player())) continue;  // he draws with them
    // One more than he has, so that the strict comparison below lets him spend everything: with
    // 300 coins the limit is 301 and a price of 300 passes. Each find lowers the limit, and the
    // first of equal prices stays.
    int cheapest = Held(money) + 1;
    request1611 request;
    const auto choose = [&](Kind kind, const auto& looks) {
      // A look may have two prices in different currencies; `way` tells the servers which one he
      // pays.
      for (const auto& look : looks)
        for (const auto& [way, currency, cost] : {std::tuple(1, look.resourceType, look.consume),
                                                  std::tuple(2, look.resourceType2, look.consume2)}) {
          if (!look.activeItem || currency != money || cost < 1 || cost >= cheapest || !has_use_for(look))
            continue;
          cheapest = cost;
          request.set_itemid(look.activeItem);
          request.set_itype(kind);
          request.set_consume(way);
        }
    };
    choose(kBacks, tables_.Rows<Game::Cfg_CardBack_JsonReader>());
    choose(kKeepsakes, tables_.Rows<Game::Cfg_Monument_JsonReader>());
    choose(kFoils, tables_.Rows<Game::Cfg_FlashCard_JsonReader>());
    choose(kFrames, tables_.Rows<Game::Cfg_PortraitFrame_JsonReader>());
    // Still 0 if nothing was affordable, as rows without an item were passed over.
    if (request.itemid()) Ask(1611, request);
  }
}

// Calls the handler of the payment page directly, with the body that a payment service would post.
// Each order gets the next number, so no two of his orders share one.
void Regular::Pay(int recharge, int offer) {
  const nlohmann::json told = {
      {"userId", me_}, {"rechargeId", recharge}, {"shopId", offer}, {"orderId", std::to_string(++orders_)}};
  servers_.loop.Do([&] { servers_.centre.pages.at("/usercenter/pay")({.body = "data=" + told.dump()}); });
}

void Regular::SpendMoney() {
  constexpr int kNewcomersParcel = 20, kTicket = -1000, kGluePot = 12;  // rows of Cfg_Recharge_Json
  const SavedAccount saved = Saved();
  // No order yet means his first evening as a buyer; paying raises `orders_`, so the parcel is
  // bought once.
  if (orders_ == 0) Pay(kNewcomersParcel, 1);
  if (!saved.player().active().pstate()) Pay(kTicket);
  // Renewed once the end has been reached, not before.
  if (saved.player().actinfo().subexpires() <= servers_.loop.Do([&] { return servers_.clock.NowMs(); }))
    Pay(kGluePot);
}

/// For diamonds. Who saves them only takes what brings a card that he lacks, and looks once he has all cards.
void Regular::TakeOffers() {
  const SavedAccount saved = Saved();
  for (const auto& offer : tables_.Rows<Game::Cfg_Discount_JsonReader>()) {
    const auto items = ItemsOf(tables_, std::atoi(offer.award.c_str()));
    // One item that he lacks is enough to make the whole offer new.
    const bool is_new =
        std::ranges::any_of(items, [&](const auto& item) { return !Has(saved.player(), item.first); });
    if (Game::CurrencyOfOffer(offer.buyType) != kDiamonds) continue;
    if (offer.discountType == offer.kLook) {
      request1715 look;
      look.set_shopid(offer.id);
      // This holds for buyers too: diamonds go into looks only when draws have no more cards for
      // him.
      if (is_new && HasAllCards(saved.player())) Ask(1715, look);
    } else if (habits_.buys || is_new) {
      request1712 request;
      request.set_shopid(offer.id);
      Ask(1712, request);
    }
  }
}

}  // namespace sandbox
