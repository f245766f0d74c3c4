/*
 * Builds the state of a new account and raises older accounts to the same state. StartPlayer
 * writes what is given once, such as the first coins, and ends in Complete, which can run again on
 * the same account because its helpers add only what is missing. Complete depends on its order:
 * lent cards go, the basic cards are given, and lineups are filled last from what the player then
 * owns. BeginWithTutorial takes back the finished-tutorial record that StartPlayer writes, so it
 * has to come after it.
 */
#include "sandbox/player/start_player.h"

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "config/battle_tables.h"
#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/settings_tables.h"
#include "config/task_tables.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/items.h"
#include "sandbox/matches/played.h"
#include "sandbox/people/posts.h"
#include "sandbox/state.pb.h"
#include "sandbox/tables.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kEquipment[] = {2001, 2002, 2004, 2007};
constexpr int kItems[] = {3001, 3002};

/// The number of the first row that everybody has from the start, or what stands in another column of it.
template <class Reader>
int FirstOwned(const Tables& tables, int Reader::Row::* column = &Reader::Row::id) {
  // The first match in table order wins. Without one the result is 0, which FirstCollection leaves
  // out.
  for (const auto& row : tables.Rows<Reader>())
    if (row.defaultPossess == 1) return row.*column;
  return 0;
}

void Own(Player& player, int card, int kind) {
  for (const Card& known : player.cards())
    if (known.cardid() == card && known.cardtype() == kind) return;
  Card& made = *player.add_cards();
  made.set_cardid(card);
  made.set_cardtype(kind);
}
void Hold(Player& player, int item, int count) {
  // A stack that is there stays as it is, even at 0. Complete can therefore ask for one item on
  // each run without refilling what he has used up.
  for (const BagItem& stack : player.bagitems())
    if (stack.itemid() == item) return;
  BagItem& stack = *player.add_bagitems();
  stack.set_itemid(item);
  stack.set_itemnum(count);
}

/// Drafts lend some, which older versions have counted as his own.
void DropLentCards(Player& player) {
  // A hero card is his own if a role with its id has no rolestate set, and an equipment card if
  // his equipment list has it. Cards of other kinds are kept.
  const auto is_lent = [&](const Card& card) {
    if (card.cardtype() == kHeroCard)
      return std::ranges::none_of(player.roles(), [&](const Role& role) {
        return role.rolecfgid() == card.cardid() && !role.rolestate();
      });
    return card.cardtype() == kEquipmentCard &&
           std::ranges::count(player.equips(), card.cardid(), &Equip::equipid) == 0;
  };
  auto& cards = *player.mutable_cards();
  cards.erase(std::remove_if(cards.begin(), cards.end(), is_lent), cards.end());
}

void GiveCards(Player& player, const Tables& tables) {
  for (const int hero : Numbers(tables.Setting("initTeam"))) {
    Hold(player, hero, 0);  // no copies yet, but not new to him either
    const auto is_it = [&](const Role& role) { return role.rolecfgid() == hero; };
    if (std::ranges::any_of(player.roles(), is_it)) continue;
    Role& role = *player.add_roles();
    // The uid joins player and hero: hero 1001 of user 12 becomes 12_1001. Lineups refer to roles
    // by this text, not by the hero's number.
    role.set_roleuid(std::to_string(player.actinfo().userid()) + "_" + std::to_string(hero));
    role.set_rolecfgid(hero);
    role.set_rolelv(1);
    Own(player, hero, kHeroCard);
  }
  for (const int id : kEquipment) {
    Hold(player, id, 0);
    const auto is_it = [&](const Equip& equipment) { return equipment.equipid() == id; };
    if (std::ranges::any_of(player.equips(), is_it)) continue;
    Equip& equipment = *player.add_equips();
    equipment.set_equipid(id);
    equipment.set_equiplv(1);
    Own(player, id, kEquipmentCard);
  }
  for (const int item : kItems) {
    Hold(player, item, 1);
    Own(player, item, kItemCard);
  }
}

/// Puts owned cards into the empty places of a lineup: heroes of four classes, no card twice.
void Fill(Lineup& lineup, const Player& player, const Tables& tables) {
  // Gives 0 for an empty uid and for a hero without a row. While a place is empty, 0 is among the
  // classes taken, so such a hero is not chosen.
  const auto class_of = [&](const std::string& uid) {
    for (const Role& role : player.roles())
      if (role.roleuid() == uid)
        if (const auto* row = tables.Row<Game::Cfg_Hero_JsonReader>(role.rolecfgid())) return row->heroType;
    return 0;
  };
  std::set<int> classes, cards;
  while (lineup.members_size() < kHeroPlaces) lineup.add_members();
  while (lineup.itemsid_size() < kItemPlaces) lineup.add_itemsid(0);
  // What is already placed is entered first, so that filling an early place cannot repeat a class
  // or card from a later one.
  for (const LineupMember& member : lineup.members()) {
    classes.insert(class_of(member.roleuid()));
    cards.insert(member.equipid());
  }
  cards.insert(lineup.itemsid().begin(), lineup.itemsid().end());

  for (LineupMember& member : *lineup.mutable_members()) {
    // The insert both tests and reserves a class. With class 1 placed and roles of classes 1, 2,
    // 2, 3 and 4, the empty places get the first 2, then 3 and 4. If no new class is left, the
    // place stays empty.
    if (member.roleuid().empty())
      for (const Role& role : player.roles())
        if (classes.insert(class_of(role.roleuid())).second) {
          member.set_roleuid(role.roleuid());
          break;
        }
    if (!member.equipid())
      for (const Equip& equipment : player.equips())
        if (cards.insert(equipment.equipid()).second) {
          member.set_equipid(equipment.equipid());
          break;
        }
  }
  for (int& item : *lineup.mutable_itemsid()) {
    if (item) continue;
    for (const BagItem& stack : player.bagitems()) {
      const auto is_it = [&](const Card& card) {
        return card.cardid() == stack.itemid() && card.cardtype() == kItemCard;
      };
      // The bag also has heroes and equipment at count 0, and currencies, so an item needs both a
      // stock of at least one and a card of the item kind.
      if (stack.itemnum() < 1 || !std::ranges::any_of(player.cards(), is_it)) continue;
      if (!cards.insert(stack.itemid()).second) continue;
      item = stack.itemid();
      break;
    }
  }
}

}  // namespace

int SeasonAt(const Tables& tables, int now) {
  int season = 0;
  // The first row is taken even if it has not begun, so there is an answer before any season
  // starts. With season 3 beginning at 100 and season 4 at 200, a time of 150 gives 3, 250 gives
  // 4, and 50 still gives 3.
  for (const auto& row : tables.Rows<Game::Cfg_ActiveSeason_JsonReader>())
    if (row.beginDate <= now || !season) season = std::max(season, row.season);
  return season;
}

void StartPlayer(SavedAccount& account, const Tables& tables, int now) {
  Player& player = *account.mutable_player();
  Base& base = *player.mutable_baseinfo();
  base.set_playerlv(1);
  base.set_logindays(1);
  base.set_avatar(std::to_string(FirstOwned<Game::Cfg_Portrait_JsonReader>(tables)) + "_" +
                  std::to_string(FirstOwned<Game::Cfg_PortraitFrame_JsonReader>(tables)));
  // This record and the tutorial's are added without a look for earlier ones, so the account must
  // be fresh.
  CoolDown& rename = *player.add_cools();
  rename.set_what("changeName");
  rename.set_count(-1);
  player.add_tutorials()->set_tutorialid(kTutorialDone);
  Hold(player, kCoins, 2000);
  Hold(player, kDiamonds, 300);
  player.mutable_newarena()->set_starlv(1);
  Complete(account, tables, now);
}

void BeginWithTutorial(Player& player) {
  player.clear_tutorials();
  player.mutable_baseinfo()->set_newhandchangename(true);
}

bool IsInTutorial(const Player& player) {
  return std::ranges::none_of(player.tutorials(),
                              [](const Tutorial& record) { return record.tutorialid() == kTutorialDone; });
}

std::vector<int> FirstCollection(const Tables& tables) {
  using Game::Cfg_CardBack_JsonReader, Game::Cfg_Monument_JsonReader;
  std::vector<int> items;
  for (const auto& row : tables.Rows<Game::Cfg_Emotion_JsonReader>())
    if (row.defaultPossess == 1) items.push_back(row.activeItem);
  for (const int item :
       {FirstOwned<Cfg_CardBack_JsonReader>(tables, &Cfg_CardBack_JsonReader::Row::activeItem),
        FirstOwned<Cfg_Monument_JsonReader>(tables, &Cfg_Monument_JsonReader::Row::activeItem)})
    if (item) items.push_back(item);
  return items;
}

void Complete(SavedAccount& account, const Tables& tables, int now) {
  MovePosts(account);
  Player& player = *account.mutable_player();
  player.mutable_newshop()->set_currencynum(Sum(player.newshop().currencynum(), account.paid()));
  // Cleared at once, so that the next run does not add the same sum again.
  account.clear_paid();
  Base& base = *player.mutable_baseinfo();
  for (const auto& row : tables.Rows<Game::Cfg_FunctionSwitch_JsonReader>()) {
    constexpr int kUsed = 2;
    // A mode not yet in the map starts at 0. A row with state 1 that needs 10 stars gives 0 at 4
    // stars and 1 at 10. A row with state 2 that needs stars gives 1 however many he has, unless
    // the account already has 2.
    int& state = (*account.mutable_functions())[row.id];
    const int full = row.switchState, needed = row.needTotalStar;
    // Modes open when he takes them on the star road.
    const bool is_earned =
        state == kUsed || !needed || (full != kUsed && needed <= player.newarena().stars());
    state = is_earned ? full : full - 1;  // modes show what they wait for; nobody rates what he has not seen
  }
  DropLentCards(player);
  GiveCards(player, tables);
  RecallWins(player, SeasonAt(tables, now));
  if (base.mycollects().empty())  // without them the others would see none of him
    for (const int item : FirstCollection(tables)) base.add_mycollects(item);
  if (!base.favouritecardid() && !player.roles().empty())
    base.set_favouritecardid(player.roles(0).rolecfgid());
  // A time of 0 lets this in, and the time set here keeps later runs out.
  if (!base.cheeseupdatetime()) {
    Hold(player, kZest, 120);
    base.set_cheeseupdatetime(now);
  }
  for (BagItem& old : *player.mutable_bagitems()) {
    if (old.itemid() != kOldDrawTickets || !old.itemnum()) continue;
    // The count is read before the stack is emptied, and the loop ends after Give, which gets the
    // whole player and may change the list being walked.
    const int count = old.itemnum();
    old.set_itemnum(0);
    Give(player, tables, kDrawTickets, count);
    break;
  }
  for (Ranking* ranking : {player.mutable_standard(), player.mutable_ranking()})
    if (!ranking->rank()) ranking->set_rank(1);

  NewPeak& run = *player.mutable_newpeak();
  run.set_currmultiple(std::max(1, run.currmultiple()));
  run.mutable_ranking()->set_rank(std::max(1, run.ranking().rank()));

  for (int number = 0; number < kLineups; ++number) {
    const auto is_it = [&](const Lineup& lineup) {
      return lineup.itype() == kOrdinary && lineup.lineupid() == number;
    };
    const auto known = std::ranges::find_if(*player.mutable_lineups(), is_it);
    Lineup& lineup = known == player.mutable_lineups()->end() ? *player.add_lineups() : *known;
    lineup.set_itype(kOrdinary);
    lineup.set_lineupid(number);
    Fill(lineup, player, tables);
  }
  // The loop above leaves at least kLineups entries, so index 0 exists.
  if (std::ranges::none_of(player.lineups(), [](const Lineup& lineup) { return lineup.used(); }))
    player.mutable_lineups(0)->set_used(1);
}

}  // namespace sandbox
