/*
 * Books a finished battle into a player's saved account and fills the response1444 that tells him
 * of it. Played pays coins and applause first, then moves the star road, the ranking or the arena
 * run, and last the cards and lineups, copying the new state into the result as it goes. The
 * ranking has to come before the cards, because it creates the star entry they write into.
 * RecallWins makes season records for cards that have wins but no record, and BringUpToDate renews
 * the totals of an old result before it is sent again.
 */
#include "sandbox/matches/played.h"

#include <algorithm>
#include <cstdlib>

#include "config/rank_tables.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"
#include "sandbox/tables.h"

namespace sandbox {

namespace {

using namespace Protocol;

constexpr int kCoinsOfAWin = 40, kCoinsOfALoss = 15, kCoinsOfAFall = 5, kCoinsOfTheFirstWin = 100;
constexpr int kCoinsOfTheTicket = 5;  // the gilded one: UI_BattlePass_Counts promises them
constexpr int kApplauseOfAWin = 30, kApplauseOfALoss = 10;

/// None when he has no such card.
Card* CardOf(Player& player, int id, int kind) {
  const auto card = std::ranges::find_if(*player.mutable_cards(), [&](const Card& each) {
    return each.cardid() == id && each.cardtype() == kind;
  });
  return card == player.mutable_cards()->end() ? nullptr : &*card;
}

/// Points of a season. The first ranks are never lost again.
void Rate(Ranking& ranking, const Tables& tables, int type, bool won, response1444& result) {
  // floor is the highest protected rank the score has reached, so a defeat cannot go below it.
  // With a floor of 10, a defeat at 12 gives 11, but at 10 the score stays, the label is added and
  // tfstars is 0.
  const int before = ranking.score();
  int floor = 0;
  for (const auto& row : tables.Rows<Game::Cfg_Rank_JsonReader>())
    if (row.mods == type && row.rankProtect && row.totalPoint <= before)
      floor = std::max(floor, row.totalPoint);
  ranking.set_score(won ? before + 1 : std::max(floor, before - 1));
  if (!won && ranking.score() == before) result.add_lables(CURRANK_DONT_MINUS_RANK);
  ranking.set_maxscore(std::max(ranking.maxscore(), ranking.score()));
  ranking.set_winbattlecount(ranking.winbattlecount() + won);
  ranking.set_rank(RankFor(tables, type, ranking.score()));

  GrStar& stars = *result.mutable_result()->add_star();
  stars.set_stars(StarsFor(ranking));
  stars.set_tfstars(ranking.score() - before);
}

/// Battles bring only so much of it a week; what was promised for a task comes in any case.
int Applaud(Player& player, const Tables& tables, int count) {
  // A limit of 0 means none. With a limit of 1000 and 985 already earned, 30 becomes 15; past the
  // limit it becomes 0. The count must not be negative, as clamp needs ordered bounds. Callers
  // must go on with the returned amount, not the one they asked for.
  Active& pass = *player.mutable_active();
  if (const int limit = tables.Number("cheeseWeeklyLimit"))
    count = std::clamp(limit - pass.weekexp(), 0, count);
  pass.set_weekexp(Sum(pass.weekexp(), count));
  Give(player, tables, kApplause, count);
  return count;
}

/// As much applause again, as far as his zest goes. What was full begins to grow anew.
void SpendZest(Player& player, const Tables& tables, int applause, int now, response1444& result) {
  // Zest is paid only for applause really given: 12 zest against 30 earned bring 12 more if the
  // week allows it, and cost 12 zest. At the weekly limit nothing is paid and the result gets no
  // cheese.
  const int held = Held(player, kZest);
  const int more = Applaud(player, tables, std::min(held, applause));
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
  // A win with 3 felled brings 40 + 15 = 55; with the first win and the ticket it is 55 + 100 + 5
  // = 160. That is given as one award, while the counts below name the parts.
  const int coins = (battle.won ? kCoinsOfAWin : kCoinsOfALoss) + kCoinsOfAFall * battle.felled;
  const int extra = battle.first_win ? kCoinsOfTheFirstWin : 0;
  const int gilded = player.active().pstate() ? kCoinsOfTheTicket : 0;
  *result.add_awards() = Give(player, tables, kCoins, coins + extra + gilded);
  GameResult& counts = *result.mutable_result();
  counts.set_wingold(coins);
  counts.set_goldenpassgold(gilded);
  counts.set_firstwingold(extra);
  counts.set_killroles(battle.felled);

  const int applause = battle.won ? kApplauseOfAWin : kApplauseOfALoss;
  // The key written next is the total right after this gain, so it must be stored before SpendZest
  // raises the total again.
  const int earned = Applaud(player, tables, applause);
  (*counts.mutable_excas())[player.active().allexp()] = earned;
  SpendZest(player, tables, earned, battle.now, result);
  *result.mutable_active() = player.active();
}

/// A win is a step on the star road.
void WalkOn(NewArena& road, const Tables& tables) {
  road.set_stars(road.stars() + 1);
  road.set_winbattlecount(road.winbattlecount() + 1);
  // Takes the highest level whose star total is reached, whatever the order of the rows, and at
  // least 1.
  int level = 1;
  for (const auto& step : tables.Rows<Game::Cfg_ArenaStarTotal_JsonReader>())
    if (step.totalStar <= road.stars()) level = std::max(level, step.lv);
  road.set_starlv(level);
}

/// One more battle of a run through the arena.
void CountInRun(NewPeak& run, const Tables& tables, bool won, response1444& result) {
  constexpr int kMostWins = 7, kMostLosses = 3, kPrizeWaits = 3;
  run.add_battleresult(won);
  run.set_accwins(run.accwins() + won);
  run.set_monthtotalwins(run.monthtotalwins() + won);
  Rate(*run.mutable_ranking(), tables, kPeak, won, result);
  // Rate has added a star entry, which the result of a run goes without.
  result.mutable_result()->clear_star();
  // After 6 wins and 2 losses the next battle ends the run either way.
  if (std::ranges::count(run.battleresult(), 1) >= kMostWins ||
      std::ranges::count(run.battleresult(), 0) >= kMostLosses)
    run.set_currstate(kPrizeWaits);
}

// Adds a record if the season has none, so merely asking makes the card's list non-empty, and
// RecallWins then skips the card.
BattleWinData& RecordOf(Card& card, int season) {
  for (BattleWinData& record : *card.mutable_battlewindata())
    if (record.seasonid() == season) return record;
  BattleWinData& made = *card.add_battlewindata();
  made.set_seasonid(season);
  return made;
}

/// In the card's whole life, and in this season.
void CountBattle(Card& card, int season, int type, bool won) {
  BattleWinData& record = RecordOf(card, season);
  if (type == kRanked) {
    card.set_rankingwincount(card.rankingwincount() + won);
    record.set_rankingwincount(record.rankingwincount() + won);
    record.set_rankbattlecount(record.rankbattlecount() + 1);
  } else if (type == kPeak) {
    card.set_peakwincount(card.peakwincount() + won);
    record.set_peakwincount(record.peakwincount() + won);
    record.set_peakbattlecount(record.peakbattlecount() + 1);
  } else {
    // Standard wins are kept apart from the rest in the card's life, but share the season's arena
    // counts with them.
    if (type == kStandard)
      card.set_standardwincount(card.standardwincount() + won);
    else
      card.set_arenawincount(card.arenawincount() + won);
    record.set_arenawincount(record.arenawincount() + won);
    record.set_arenabattlecount(record.arenabattlecount() + 1);
  }
}

/// The lines and the portrait that so many stars have unlocked are new.
void MarkUnlocked(SavedAccount& account, const Tables& tables, const Card& hero) {
  const int stars = hero.maxstar();
  if (stars == tables.Number("illustrationUnlockStars")) Mark(account, PICTURE, hero.cardid());
  const std::vector<int> lines = Numbers(tables.Setting("voiceUnlockStars"));
  for (size_t line = 0; line < lines.size(); ++line)
    if (lines[line] == stars) Mark(account, VOICE, hero.cardid(), static_cast<int>(line));
}

/// His own cards have played, too. `stars`: where a season counts theirs; else null.
void CountForCards(const PlayedBattle& battle, SavedAccount& account, const Tables& tables, GrStar* stars,
                   response1444& result) {
  const int most_stars = std::max(1, tables.Number("starUpperLimit"));
  const int season = SeasonAt(tables, battle.now);
  const auto count = [&](int id, int kind) {
    Card* card = CardOf(*account.mutable_player(), id, kind);
    if (!card) return;
    if (stars) (*stars->mutable_cardoriginalstars())[id] = card->star();
    CountBattle(*card, season, battle.type, battle.won);
    int& streak = (*account.mutable_card_streaks())[id];
    streak = battle.won ? streak + 1 : 0;
    card->set_winstreakmax(std::max(card->winstreakmax(), streak));
    // Needs a win, a type with a season and a card below the limit. MarkUnlocked reads maxstar, so
    // that is set first; the copy into the result comes last, to hold all changes.
    if (battle.won && stars && card->star() < most_stars) {
      card->set_star(card->star() + 1);
      if (card->star() > card->maxstar()) {
        card->set_maxstar(card->star());
        if (kind == kHeroCard) MarkUnlocked(account, tables, *card);
      }
      (*stars->mutable_cardstars())[id] = 1;
    }
    *result.add_cards() = *card;
  };
  for (const int hero : battle.heroes) count(hero, kHeroCard);
  for (const int equipment : battle.equipment) count(equipment, kEquipmentCard);
  for (const int item : battle.items) count(item, kItemCard);
}

}  // namespace

void Played(SavedAccount& account, const Tables& tables, const PlayedBattle& battle, response1444& result) {
  Player& player = *account.mutable_player();
  result.set_battleresult(battle.won);
  result.set_battletype(battle.type);
  PayFor(battle, player, tables, result);

  if (battle.won) WalkOn(*player.mutable_newarena(), tables);
  if (battle.first_win) player.mutable_newarena()->set_firstwinst(1);
  *result.mutable_newarena() = player.newarena();

  GrStar* stars = nullptr;
  if (battle.type == kStandard || battle.type == kRanked) {
    Ranking& ranking = battle.type == kRanked ? *player.mutable_ranking() : *player.mutable_standard();
    Rate(ranking, tables, battle.type, battle.won, result);
    *result.mutable_ranking() = ranking;
    // Points at the entry Rate has just added, so the result must come in without stars. For other
    // types it stays null, and the cards gain no stars.
    stars = result.mutable_result()->mutable_star(0);
    stars->set_teamid(player.actinfo().userid());
  }
  if (battle.type == kPeak) CountInRun(*player.mutable_newpeak(), tables, battle.won, result);
  *result.mutable_newpeak() = player.newpeak();

  CountForCards(battle, account, tables, stars, result);
  // A win counts for every lineup marked used; the result holds one, so the last stays.
  for (Lineup& lineup : *player.mutable_lineups()) {
    if (!lineup.used() || !battle.won) continue;
    lineup.set_win(lineup.win() + 1);
    *result.mutable_lineup() = lineup;
  }
}

void RecallWins(Player& player, int season) {
  const int me = player.actinfo().userid();
  // The number of battles is estimated from the share of wins in the player's records: with 4 won
  // of 10, a card's 6 wins become 6 * 10 / 4 = 15 battles. Without records each win counts as 2
  // battles. Taking at least 1 for won avoids a division by zero.
  const int battles = player.brs().empty() ? 2 : player.brs_size();
  const int won =
      std::max(1, static_cast<int>(std::ranges::count(player.brs(), me, &BattleRecord::winnerid)));
  const auto with_lost = [&](int wins) { return std::max(wins, wins * battles / won); };
  for (Card& card : *player.mutable_cards()) {
    // Cards with a record are left alone, so a second call does not count their wins twice.
    if (!card.battlewindata().empty()) continue;
    // Arena wins move to the peak count first; the season's arena count below takes only the
    // standard wins.
    card.set_peakwincount(card.peakwincount() + card.arenawincount());
    card.clear_arenawincount();
    if (!card.peakwincount() && !card.standardwincount() && !card.rankingwincount()) continue;
    BattleWinData& record = RecordOf(card, season);
    record.set_arenawincount(card.standardwincount());
    record.set_arenabattlecount(with_lost(card.standardwincount()));
    record.set_rankingwincount(card.rankingwincount());
    record.set_rankbattlecount(with_lost(card.rankingwincount()));
    record.set_peakwincount(card.peakwincount());
    record.set_peakbattlecount(with_lost(card.peakwincount()));
  }
}

void BringUpToDate(response1444& result, const Player& player, const Tables& tables) {
  for (CAwardMsg& award : *result.mutable_awards()) TellHeld(player, tables, award);
  if (result.has_cheese()) TellHeld(player, tables, *result.mutable_cheese()->mutable_award());
  // Works backwards from the present total, as the bonus in incas came after excas: with 542 now,
  // gains of 12 and 30 get the keys 542 and 530. The gains themselves stay as they were.
  int total = player.active().allexp();
  for (auto* applause :
       {result.mutable_result()->mutable_incas(), result.mutable_result()->mutable_excas()}) {
    if (applause->empty()) continue;
    const int gained = applause->begin()->second;
    applause->clear();
    (*applause)[total] = gained;
    total -= gained;
  }
  if (result.has_active()) *result.mutable_active() = player.active();
  if (result.has_newarena()) *result.mutable_newarena() = player.newarena();
  if (result.has_newpeak()) *result.mutable_newpeak() = player.newpeak();
  if (result.has_ranking())
    *result.mutable_ranking() = result.battletype() == kRanked ? player.ranking() : player.standard();
  for (Card& told : *result.mutable_cards())
    for (const Card& card : player.cards())
      if (card.cardid() == told.cardid() && card.cardtype() == told.cardtype()) told = card;
  for (const Lineup& lineup : player.lineups())
    if (result.has_lineup() && lineup.itype() == result.lineup().itype() &&
        lineup.lineupid() == result.lineup().lineupid())
      *result.mutable_lineup() = lineup;
}

}  // namespace sandbox
