/*
 * Calls Played on an account in memory, without servers or clients, and checks what a finished
 * battle changes in it and reports in response1444. The tests prepare only the part of the account
 * that their rule depends on. The account carries over from one call to the next, so many of the
 * expected numbers are running totals. Limits and promised amounts are read from the game's tables
 * where they can be, so that the tests follow the data.
 */
#include "sandbox/matches/played.h"

#include <gmock/gmock.h>

#include <string>

#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/player/start_player.h"
#include "sandbox/sandbox.h"
#include "sandbox/state.pb.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

TEST(PlayedBattles, TurnZestIntoApplause) {
  constexpr int kZest = 120604, kFull = 120;
  const Tables tables(GameStage::Data());
  SavedAccount account;
  Protocol::Player& player = *account.mutable_player();
  Give(player, tables, kZest, kFull);
  int applause = 0;
  // Each victory turns 30 zest into as much extra applause, on top of the 30 that it brings
  // anyway. The 120 last for four battles and the fifth brings just 30.
  for (const int left : {90, 60, 30, 0, 0}) {
    Protocol::response1444 result;
    Played(account, tables, {.type = 5, .won = true, .now = 1000}, result);
    // Without zest the map is empty, so its first entry may only be read after that check.
    const int more = result.result().incas().empty() ? 0 : result.result().incas().begin()->second;
    applause += 30 + more;
    EXPECT_EQ(Held(player, kZest), left);
    EXPECT_EQ(player.active().allexp(), applause);
    EXPECT_EQ(result.has_cheese(), more > 0);
  }
  EXPECT_EQ(applause, 5 * 30 + kFull);
  EXPECT_EQ(player.baseinfo().cheeseupdatetime(), 1000) << "it grows from the battle on, not from long ago";
}

TEST(PlayedBattles, PayWhatTheGildedTicketPromises) {
  constexpr int kCoins = 120600;
  const Tables tables(GameStage::Data());
  SavedAccount account;
  Protocol::Player& player = *account.mutable_player();
  Protocol::response1444 plain, gilded;
  Played(account, tables, {.type = 5, .won = true}, plain);
  // The account began without coins, so this is what one victory pays and can be counted twice
  // below.
  const int before = Held(player, kCoins);
  player.mutable_active()->set_pstate(1);
  Played(account, tables, {.type = 5, .won = true}, gilded);
  const int more = gilded.result().goldenpassgold();
  EXPECT_EQ(plain.result().goldenpassgold(), 0);
  EXPECT_EQ(Held(player, kCoins), 2 * before + more);
  // The number in the ticket's description must be the one that is paid, in both languages.
  const auto& promise = tables.Text("UI_BattlePass_Counts");
  for (const std::string& words : {promise.en, promise.zh})
    EXPECT_NE(words.find(std::to_string(more)), words.npos) << words;
}

TEST(PlayedBattles, BringSoMuchApplauseAWeekAndTasksAlwaysWhatTheyPromise) {
  constexpr int kApplause = 120603;
  const Tables tables(GameStage::Data());
  SavedAccount account;
  Protocol::Active& pass = *account.mutable_player()->mutable_active();
  const int limit = tables.Number("cheeseWeeklyLimit");
  // Leaves room for 10 where a victory would bring 30, so the first battle brings 10 and the
  // second nothing.
  pass.set_weekexp(limit - 10);
  for (const int gained : {10, 0}) {
    const int before = pass.allexp();
    Protocol::response1444 result;
    Played(account, tables, {.type = 5, .won = true}, result);
    EXPECT_EQ(pass.allexp(), before + gained);
  }
  // Applause that is given directly passes the limit and doesn't count towards the week: 10 + 50 =
  // 60, while weekexp stays where it was.
  Give(*account.mutable_player(), tables, kApplause, 50);
  EXPECT_EQ(pass.allexp(), 60);
  EXPECT_EQ(pass.weekexp(), limit);
}

TEST(PlayedBattles, LiftRanksAndHeroesAndTheFirstRanksAreNeverLost) {
  constexpr int kTraining = 1, kRanked = 7, kHero = 1001;
  const Tables tables(GameStage::Data());
  const int most_stars = std::stoi(std::string(tables.Setting("starUpperLimit")));
  SavedAccount account;
  Protocol::Player& player = *account.mutable_player();
  Give(player, tables, kHero, 1);
  // Also checks after each battle that the reply tells the same stars as the account.
  const auto play = [&](int type, bool won) {
    Protocol::response1444 result;
    Played(account, tables, {.type = type, .won = won, .heroes = {kHero}}, result);
    EXPECT_EQ(result.cards(0).star(), player.cards(0).star());
    return result;
  };
  struct Step {
    int score;  // before the battle
    bool won;
    int then;
  };
  // A defeat costs one point, from 1 to 0 or from 14 to 13, but a score of 2 is held: from 3 he
  // falls to 2 and from 2 no further. Only that held defeat comes with a label.
  for (const Step& step :
       {Step{1, false, 0}, Step{1, true, 2}, Step{2, false, 2}, Step{3, false, 2}, Step{14, false, 13}}) {
    player.mutable_ranking()->set_score(step.score);
    const Protocol::response1444 result = play(kRanked, step.won);
    EXPECT_EQ(player.ranking().score(), step.then) << step.score;
    EXPECT_EQ(result.ranking().score(), step.then);
    EXPECT_EQ(result.result().star(0).stars(), step.then + 1) << "a rank begins with one star";
    EXPECT_EQ(result.lables_size(), step.score == 2) << "he hears that it was kept";
  }
  EXPECT_EQ(player.cards(0).star(), 1) << "one victory";
  // A reference into the account, so the check after the last battles sees the lines that they
  // have added.
  const auto& lines = (*(*account.mutable_red_points())[Protocol::VOICE].mutable_redposs())[kHero].taskid();
  EXPECT_THAT(lines, testing::ElementsAre(0)) << "it has unlocked his first line";
  // Training moves neither the hero's stars nor the score, which stays at the 13 of the last step.
  play(kTraining, true);
  EXPECT_EQ(player.cards(0).star(), 1);
  EXPECT_EQ(player.ranking().score(), 13);
  // One victory more than the limit, on top of the star he has, so the count would go past it if
  // nothing held it.
  for (int i = 0; i <= most_stars; ++i) play(kRanked, true);
  EXPECT_EQ(player.cards(0).star(), most_stars);
  EXPECT_THAT(lines, testing::ElementsAre(0, 1, 2, 3, 4));
  EXPECT_TRUE(account.red_points().at(Protocol::PICTURE).redpos().contains(kHero));
}

TEST(PlayedBattles, CountForOnesOwnCardsInTheirSeason) {
  constexpr int kDraft = 6, kStandard = 5, kOwn = 1001, kLent = 1002, kItem = 3001, kNow = 1800471600;
  const Tables tables(GameStage::Data());
  SavedAccount account;
  Protocol::Player& player = *account.mutable_player();
  // Only these two are his; the other hero and the equipment appear in the battles without
  // belonging to him.
  for (const int card : {kOwn, kItem}) Give(player, tables, card, 1);
  // Four battles of each kind, by turns, with three victories in each kind.
  for (const bool won : {true, true, false, true})
    for (const int type : {kDraft, kStandard}) {
      Protocol::response1444 result;
      const PlayedBattle battle{.type = type,
                                .won = won,
                                .now = kNow,
                                .heroes = {kOwn, kLent},
                                .equipment = {2001},
                                .items = {kItem}};
      Played(account, tables, battle, result);
      EXPECT_EQ(result.cards_size(), 2);
    }
  // Battles must not add the cards that he doesn't own to his collection.
  ASSERT_EQ(player.cards_size(), 2) << "a draft lends the others";
  for (const Protocol::Card& card : player.cards()) {
    ASSERT_EQ(card.battlewindata_size(), 1);
    EXPECT_EQ(card.battlewindata(0).seasonid(), SeasonAt(tables, kNow));
    // The two kinds are counted apart: three of four here, although he played eight battles
    // altogether.
    EXPECT_EQ(card.battlewindata(0).arenawincount(), 3);
    EXPECT_EQ(card.battlewindata(0).arenabattlecount(), 4);
    EXPECT_EQ(card.battlewindata(0).peakwincount(), 3);
    EXPECT_EQ(card.peakwincount(), 3);
    // The streak runs across both kinds: the first two rounds are four victories in a row, then
    // come two defeats and two more victories.
    EXPECT_EQ(card.winstreakmax(), 4);
  }
}

}  // namespace
}  // namespace sandbox
