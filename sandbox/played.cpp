/*
 * Books a finished battle into the player's saved data and writes the same changes into the reply.
 * Played pays first, then moves the star road, then the season's points or the arena run, and last
 * the cards and lineups. The order matters between Rate and CountForCards: the first adds the star
 * entry that the second fills through a pointer. BringUpToDate works on a reply that has been kept
 * for a while; it puts present totals in place of the old ones and leaves coins and applause
 * gained as they were.
 */
#include "sandbox/played.h"

#include <algorithm>
#include <cstdlib>

#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battles.h"
#include "sandbox/items.h"
#include "sandbox/ranks.h"
#include "sandbox/tables.h"

namespace sandbox {

namespace {

using namespace Protocol;

// A win with three felled heroes brings 40 + 3 * 5 = 55 coins, and 155 when it is the first of the
// day.
constexpr int kCoinsOfAWin = 40, kCoinsOfALoss = 15, kCoinsOfAFall = 5, kCoinsOfTheFirstWin = 100;
constexpr int kApplauseOfAWin = 30, kApplauseOfALoss = 10;

// Id and kind are compared together, since heroes and equipment share one list. A missing card is
// added, so its record starts with its first battle, won or lost.
Card& CardOf(Player& player, int id, int kind) {
  for (Card& card : *player.mutable_cards())
    if (card.cardid() == id && card.cardtype() == kind) return card;
  Card& made = *player.add_cards();
  made.set_cardid(id);
  made.set_cardtype(kind);
  return made;
}

/// The highest row whose limit has been reached.
int LevelOf(const Tables& tables, const std::string& table, const char* level, const char* limit,
            int reached) {
  // Starts at 1, so that level holds even when no limit has been reached. All rows are looked at,
  // so their order in the table does not matter.
  int found = 1;
  for (const nlohmann::json& row : tables.Rows(table))
    if (row.value(limit, 0) <= reached) found = std::max(found, row.value(level, 0));
  return found;
}

/// Points of a season. The first ranks are never lost again.
void Rate(Ranking& ranking, const Tables& tables, int type, bool won, response1444& result) {
  const int before = ranking.score();
  // The highest protected step that he has already reached. With one at 3 points, a loss at 4
  // leads to 3 and a loss at 3 changes nothing; without any, the floor is 0.
  int floor = 0;
  for (const nlohmann::json& row : tables.Rows("Cfg_Rank_Json")) {
    // Steps above the present score must be passed over, or the floor could lift the score of a
    // loser.
    if (row.value("mods", 0) != type || row.value("totalPoint", 0) > before) continue;
    if (row.value("rankProtect", 0)) floor = std::max(floor, row.value("totalPoint", 0));
  }
  ranking.set_score(won ? before + 1 : std::max(floor, before - 1));
  if (!won && ranking.score() == before) result.add_lables(CURRANK_DONT_MINUS_PONIT);
  ranking.set_maxscore(std::max(ranking.maxscore(), ranking.score()));
  ranking.set_winbattlecount(ranking.winbattlecount() + won);
  ranking.set_rank(RankFor(tables, type, ranking.score()));

  GrStar& stars = *result.mutable_result()->add_star();
  stars.set_stars(StarsFor(ranking));
  // 1 after a win, -1 after a loss, 0 where the floor has held.
  stars.set_tfstars(ranking.score() - before);
}

/// As much applause again, as far as his zest goes. What was full begins to grow anew.
void SpendZest(Player& player, const Tables& tables, int applause, int now, response1444& result) {
  // Read before anything is paid, because the test for a full store below needs the old number.
  // With 12 held and 30 earned he is to get 12 more; with 50 held, 30.
  const int held = Held(player, kZest);
  const int more =
      Give(player, tables, kApplause, std::min(held, applause)).originaward().bagitem().itemnum();
  // The price is what the award says was given, not what was asked for. When that is 0, the reply
  // gets no cheese part, and BringUpToDate tests for that.
  const auto spent = more > 0 ? Pay(player, kZest, more) : std::nullopt;
  if (!spent) return;
  (*result.mutable_result()->mutable_incas())[player.active().allexp()] = more;
  Base& base = *player.mutable_baseinfo();
  if (held >= tables.Number("cheeseMaxNum")) base.set_cheeseupdatetime(now);
  *result.mutable_cheese()->mutable_award() = *spent;
  result.mutable_cheese()->set_cheeseupdatetime(base.cheeseupdatetime());
}

/// Coins, applause, and as much applause again for his zest.
void PayFor(const PlayedBattle& battle, Player& player, const Tables& tables, response1444& result) {
  const int coins = (battle.won ? kCoinsOfAWin : kCoinsOfALoss) + kCoinsOfAFall * battle.felled;
  // Given in one award with the other coins but counted apart, so that the reply can show both
  // numbers.
  const int extra = battle.first_win ? kCoinsOfTheFirstWin : 0;
  *result.add_awards() = Give(player, tables, kCoins, coins + extra);
  GameResult& counts = *result.mutable_result();
  counts.set_wingold(coins);
  counts.set_firstwingold(extra);
  counts.set_killroles(battle.felled);

  const int applause = battle.won ? kApplauseOfAWin : kApplauseOfALoss;
  // The key is allexp as it stands after the gift, the value is the gain. BringUpToDate relies on
  // there being just one such entry.
  const CAwardMsg earned = Give(player, tables, kApplause, applause);
  (*counts.mutable_excas())[player.active().allexp()] = earned.originaward().bagitem().itemnum();
  SpendZest(player, tables, earned.originaward().bagitem().itemnum(), battle.now, result);
  *result.mutable_active() = player.active();
}

/// A win is a step on the star road.
void WalkOn(NewArena& road, const Tables& tables) {
  road.set_stars(road.stars() + 1);
  road.set_winbattlecount(road.winbattlecount() + 1);
  road.set_starlv(LevelOf(tables, "Cfg_ArenaStarTotal_Json", "lv", "totalStar", road.stars()));
}

/// One more battle of a run through the arena.
void CountInRun(NewPeak& run, const Tables& tables, bool won, response1444& result) {
  constexpr int kMostWins = 7, kMostLosses = 3, kPrizeWaits = 3;
  run.add_battleresult(won);
  run.set_accwins(run.accwins() + won);
  run.set_monthtotalwins(run.monthtotalwins() + won);
  Rate(*run.mutable_ranking(), tables, kPeak, won, result);
  // Rate has added a star entry, which a run does not report; its effect on the run's ranking
  // stays.
  result.mutable_result()->clear_star();
  // At 6 wins and 2 losses, the next battle ends the run either way.
  if (std::ranges::count(run.battleresult(), 1) >= kMostWins ||
      std::ranges::count(run.battleresult(), 0) >= kMostLosses)
    run.set_currstate(kPrizeWaits);
}

void CountWin(Card& card, int type) {
  if (type == kRanked)
    card.set_rankingwincount(card.rankingwincount() + 1);
  else if (type == kStandard)
    card.set_standardwincount(card.standardwincount() + 1);
  else
    card.set_arenawincount(card.arenawincount() + 1);
}

/// The heroes and their equipment have won, too. `stars`: where a season counts theirs; else null.
void CountForCards(const PlayedBattle& battle, Player& player, const Tables& tables, GrStar* stars,
                   response1444& result) {
  const int most_stars = std::max(1, tables.Number("starUpperLimit"));
  const auto count = [&](int id, int kind) {
    Card& card = CardOf(player, id, kind);
    // Noted before the rise below, so that the reply tells where the card has started. With a
    // limit of 5, a winner at 4 rises to 5 and gets an entry in cardstars; one at 5 only has his
    // win counted.
    if (stars) (*stars->mutable_cardoriginalstars())[id] = card.star();
    if (battle.won) CountWin(card, battle.type);
    if (battle.won && stars && card.star() < most_stars) {
      card.set_star(card.star() + 1);
      card.set_maxstar(std::max(card.maxstar(), card.star()));
      (*stars->mutable_cardstars())[id] = 1;
    }
    *result.add_cards() = card;
  };
  for (const int hero : battle.heroes) count(hero, kHeroCard);
  for (const int equipment : battle.equipment) count(equipment, kEquipmentCard);
}

}  // namespace

void Played(Player& player, const Tables& tables, const PlayedBattle& battle, response1444& result) {
  result.set_battleresult(battle.won);
  result.set_battletype(battle.type);
  PayFor(battle, player, tables, result);

  if (battle.won) WalkOn(*player.mutable_newarena(), tables);
  *result.mutable_newarena() = player.newarena();

  // Stays null outside standard and ranked battles; CountForCards then leaves the cards' stars
  // alone.
  GrStar* stars = nullptr;
  if (battle.type == kStandard || battle.type == kRanked) {
    Ranking& ranking = battle.type == kRanked ? *player.mutable_ranking() : *player.mutable_standard();
    Rate(ranking, tables, battle.type, battle.won, result);
    *result.mutable_ranking() = ranking;
    // Index 0 is the entry that Rate has just added, provided that the reply came in without star
    // entries.
    stars = result.mutable_result()->mutable_star(0);
    stars->set_teamid(player.actinfo().userid());
  }
  if (battle.type == kPeak) CountInRun(*player.mutable_newpeak(), tables, battle.won, result);
  *result.mutable_newpeak() = player.newpeak();

  CountForCards(battle, player, tables, stars, result);
  // Each lineup marked as used gets the win, but the reply has room for one: the last of them
  // stays in it.
  for (Lineup& lineup : *player.mutable_lineups()) {
    if (!lineup.used() || !battle.won) continue;
    lineup.set_win(lineup.win() + 1);
    *result.mutable_lineup() = lineup;
  }
}

void BringUpToDate(response1444& result, const Player& player, const Tables& tables) {
  for (CAwardMsg& award : *result.mutable_awards()) TellHeld(player, tables, award);
  if (result.has_cheese()) TellHeld(player, tables, *result.mutable_cheese()->mutable_award());
  for (auto* applause :
       {result.mutable_result()->mutable_excas(), result.mutable_result()->mutable_incas()}) {
    // Without zest spent there is no second entry, and none is made up here. Otherwise a gain of
    // 30 under an old total of 140 moves to the present one, say 200.
    if (applause->empty()) continue;
    const int gained = applause->begin()->second;
    applause->clear();
    (*applause)[player.active().allexp()] = gained;
  }
  if (result.has_active()) *result.mutable_active() = player.active();
  if (result.has_newarena()) *result.mutable_newarena() = player.newarena();
  if (result.has_newpeak()) *result.mutable_newpeak() = player.newpeak();
  if (result.has_ranking())
    *result.mutable_ranking() = result.battletype() == kRanked ? player.ranking() : player.standard();
  for (Card& told : *result.mutable_cards())
    for (const Card& card : player.cards())
      if (card.cardid() == told.cardid() && card.cardtype() == told.cardtype()) told = card;
  // A lineup that no longer exists stays in the reply as it was told.
  for (const Lineup& lineup : player.lineups())
    if (result.has_lineup() && lineup.itype() == result.lineup().itype() &&
        lineup.lineupid() == result.lineup().lineupid())
      *result.mutable_lineup() = lineup;
}

}  // namespace sandbox
