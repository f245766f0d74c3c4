/*
 * Checks what StartPlayer puts into a fresh account and what Complete adds to or takes from one
 * that already exists. The fixture hands each test an account with nothing but a user id, and the
 * tests work on the saved messages directly, with no server running. Some go on into the battle
 * code and look at the rivals drawn for the player and at his chances with the lineups he was
 * given.
 */
#include "sandbox/player/start_player.h"

#include <random>
#include <set>

#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/balance.h"
#include "sandbox/state.pb.h"
#include "sandbox/tables.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

class StartPlayerTest : public testing::Test {
 protected:
  // The id is there before StartPlayer runs; the test of the first six rivals writes the same id
  // into its battle records.
  StartPlayerTest() { player.mutable_actinfo()->set_userid(10001); }

  /// Fit for a battle, and for being saved again: all places filled, no card twice.
  void ExpectWholeLineups() {
    std::set<int> numbers;
    int in_use = 0;
    for (const Protocol::Lineup& lineup : player.lineups()) {
      numbers.insert(lineup.lineupid());
      in_use += lineup.used();
      // Sets drop what occurs twice: a hero named twice among four members leaves three names. The
      // cards of itemsid and the equipment of the members go into one set, so a card that stands
      // in both leaves five instead of six.
      std::set<std::string> heroes;
      std::set<int> cards(lineup.itemsid().begin(), lineup.itemsid().end());
      for (const Protocol::LineupMember& member : lineup.members()) {
        heroes.insert(member.roleuid());
        cards.insert(member.equipid());
      }
      EXPECT_EQ(heroes.size(), 4u);
      EXPECT_EQ(cards.size(), 6u);
      // An unset field reads as "" or 0 and would count as one more value, so the sizes alone
      // would let one empty place pass.
      EXPECT_FALSE(heroes.contains("") || cards.contains(0));
    }
    EXPECT_EQ(numbers, (std::set{0, 1, 2, 3, 4, 5, 6}));
    // used() is added up as 0 or 1: just one lineup may be marked.
    EXPECT_EQ(in_use, 1);
  }

  Tables tables{GameStage::Data()};
  SavedAccount account;
  // Refers into account, which therefore has to be declared first. What a test changes here is
  // what StartPlayer and Complete find.
  Protocol::Player& player = *account.mutable_player();
  // One moment for all calls, so that a second pass cannot differ because of the time.
  static constexpr int kNow = 1800000000;
};

TEST_F(StartPlayerTest, ANewPlayerCanFightAtOnce) {
  StartPlayer(account, tables, kNow);
  ExpectWholeLineups();
  // The text shows each field that is set, so a row added or a value changed by the second pass
  // makes it differ.
  const std::string before = account.ShortDebugString();
  Complete(account, tables, kNow);
  EXPECT_EQ(account.ShortDebugString(), before) << "nothing is missing";
}

TEST_F(StartPlayerTest, FirstBattlesAreQuickAndMostlyWonAndThenHarderStepByStep) {
  StartPlayer(account, tables, kNow);
  const battle::Rules rules(tables);
  // Only wins and rank vary from call to call; the lineup is the one StartPlayer made.
  const auto fortune = [&](int wins, int rank) {
    battle::Room::Guest guest = battle::GuestOf(player);
    guest.seat.rank = rank;
    return battle::FortuneOf(rules, tables, guest, wins, /*mistakes=*/30, /*battles=*/1000);
  };
  EXPECT_GE(fortune(0, 1).won, 80) << "until he has won for the first time";
  const battle::Fortune first = fortune(2, 1), next = fortune(battle::kEasyWins, 3),
                        later = fortune(battle::kSeasoned, 5);
  EXPECT_NEAR(first.won, 66, 8);
  EXPECT_GE(first.rounds, 5);
  EXPECT_LE(first.rounds, 7);
  EXPECT_NEAR(next.won, 56, 8);
  // Measured against the stage before: if the first battles take 7 rounds, the next may take 10,
  // and if they do, the later ones 12.
  EXPECT_LE(next.rounds, first.rounds + 3);
  EXPECT_NEAR(later.won, next.won, 10);
  EXPECT_LE(later.rounds, next.rounds + 2);
}

TEST_F(StartPlayerTest, TheFirstSixRivalsAreSixPeopleWithChangingLineups) {
  StartPlayer(account, tables, kNow);
  const battle::Rules rules(tables);
  std::mt19937 random(1);
  const std::set kOpenHanded{1002, 1007, 1003, 1013, 1005, 1010, 1015};
  std::set<std::string> people;
  std::set<std::set<int>> lineups;
  for (int battles = 0; battles < 12; ++battles) {
    const battle::Room::Guest rival = battle::RivalFor(battle::GuestOf(player), tables, random, /*wins=*/0);
    people.insert(rival.seat.id);
    // The sixth battle has index 5, so six ids by then mean that nobody came twice. The other six
    // battles must bring no seventh.
    if (battles == 5) EXPECT_EQ(people.size(), 6u);
    std::set<int> heroes, classes;
    for (const battle::Member& member : rival.lineup.members) {
      if (!member.hero) continue;
      EXPECT_TRUE(kOpenHanded.contains(member.hero)) << "he takes nobody's turn away";
      heroes.insert(member.hero);
      classes.insert(rules.ClassOf(member.hero));
    }
    EXPECT_EQ(heroes.size(), 3u);
    EXPECT_EQ(classes.size(), 3u) << "one hero of each class, as for everybody";
    // A set as key: the same three heroes in another order are no new lineup.
    lineups.insert(heroes);
    // RivalFor learns of earlier battles only through the guest, which is built from player anew
    // in each round. Without this record the player would look the same each time.
    Protocol::BattleRecord& record = *player.add_brs();
    for (const int who : {player.actinfo().userid(), std::stoi(rival.seat.id)})
      record.add_lineups()->set_userid(who);
  }
  EXPECT_EQ(people.size(), 6u) << "no veteran yet";
  EXPECT_GT(lineups.size(), 5u);
}

TEST_F(StartPlayerTest, RivalsBringHeroesAndEquipmentOfHisOwnLevels) {
  std::mt19937 random(1);
  // Made by hand, without StartPlayer. Places 0 to 2 carry equipment of levels 2, 3 and 4, whose
  // mean is the 3 expected of the rival; from place 3 on there is none.
  battle::Room::Guest guest;
  for (int place = 0; place < battle::kPlaces; ++place)
    guest.lineup.members[place] = {.hero = 1001 + place,
                                   .level = 7,
                                   .equipment = place < 3 ? 2001 + place : 0,
                                   .equipment_level = 2 + place};
  const battle::Room::Guest rival = battle::RivalFor(guest, tables, random);
  for (const battle::Member& member : rival.lineup.members) {
    EXPECT_EQ(member.level, 7);
    EXPECT_EQ(member.equipment_level, 3);
  }
  EXPECT_EQ(std::ranges::count(rival.lineup.members, 0, &battle::Member::equipment), 1);
}

TEST_F(StartPlayerTest, AnOlderAccountGetsWhatItLacksAndKeepsTheRest) {
  StartPlayer(account, tables, kNow);
  player.clear_equips();
  // This level and the 7 below are marks: they would be lost if Complete wrote existing rows
  // again.
  player.mutable_roles(2)->set_rolelv(4);
  player.mutable_bagitems(0)->set_itemnum(7);
  // A copy, taken before clear_lineups removes the original. Its first and last heroes change
  // places, so that his own order can be told from the one he started with.
  Protocol::Lineup mine = player.lineups(0);
  std::swap(*mine.mutable_members(0)->mutable_roleuid(), *mine.mutable_members(3)->mutable_roleuid());
  for (Protocol::LineupMember& member : *mine.mutable_members()) member.clear_equipid();
  mine.clear_itemsid();
  player.clear_lineups();
  *player.add_lineups() = mine;

  Complete(account, tables, kNow);
  ExpectWholeLineups();
  EXPECT_EQ(player.lineups(0).members(0).roleuid(), mine.members(0).roleuid());
  EXPECT_EQ(player.roles(2).rolelv(), 4);
  EXPECT_EQ(player.bagitems(0).itemnum(), 7);
}

/// Clients call new what has never been in the bag.
TEST_F(StartPlayerTest, NothingIsNewToHimThatHeHasHadFromTheStart) {
  // The order matters: the second round goes on with the account of the first, whose cards are
  // there but whose bag has been emptied.
  for (const bool is_older : {false, true}) {
    if (!is_older) StartPlayer(account, tables, kNow);
    if (is_older) player.clear_bagitems();
    Complete(account, tables, kNow);
    // With no cards at all the loop below would pass without checking anything.
    EXPECT_GE(player.cards_size(), 10);
    for (const Protocol::Card& card : player.cards())
      EXPECT_EQ(std::ranges::count(player.bagitems(), card.cardid(), &Protocol::BagItem::itemid), 1)
          << card.cardid() << (is_older ? " of an older account" : "");
  }
}

TEST_F(StartPlayerTest, AnOlderAccountLosesLentCardsAndRemembersItsWins) {
  StartPlayer(account, tables, kNow);
  const int own = player.cards_size();
  Protocol::Card& lent = *player.add_cards();
  lent.set_cardid(1012);
  lent.set_cardtype(3);
  player.mutable_cards(0)->set_standardwincount(6);
  player.mutable_cards(0)->set_arenawincount(2);  // in drafts
  // The second pass must neither add another battlewindata entry nor count the same wins again.
  // The 6 standard wins become 6 wins in 6 * 2 = 12 battles, and the 2 from drafts turn up as
  // peakwincount.
  for (int i = 0; i < 2; ++i) {                   // he wins every second battle
    Complete(account, tables, kNow);
    ASSERT_EQ(player.cards_size(), own);
    ASSERT_EQ(player.cards(0).battlewindata_size(), 1);
    EXPECT_EQ(player.cards(0).battlewindata(0).arenawincount(), 6);
    EXPECT_EQ(player.cards(0).battlewindata(0).arenabattlecount(), 12);
    EXPECT_EQ(player.cards(0).peakwincount(), 2);
  }
}

}  // namespace
}  // namespace sandbox
