#include "sandbox/played.h"

#include <algorithm>

#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/tables.h"

namespace sandbox {

namespace {

using namespace Protocol;

constexpr int kStandard = 5, kRanked = 7;
constexpr int kHeroCard = 3;
constexpr int kCoins = 120600;
constexpr int kCoinsOfAWin = 40, kCoinsOfALoss = 15, kCoinsOfAFall = 5;
constexpr int kApplauseOfAWin = 30, kApplauseOfALoss = 10;

Card& CardOf(Player& player, int hero) {
  for (Card& card : *player.mutable_cards())
    if (card.cardid() == hero && card.cardtype() == kHeroCard) return card;
  Card& made = *player.add_cards();
  made.set_cardid(hero);
  made.set_cardtype(kHeroCard);
  return made;
}

/// The highest row whose limit has been reached.
int LevelOf(const Tables& tables, const std::string& table, const char* level, const char* limit,
            int reached) {
  int found = 1;
  for (const nlohmann::json& row : tables.Rows(table))
    if (row.value(limit, 0) <= reached) found = std::max(found, row.value(level, 0));
  return found;
}

void Rate(Ranking& ranking, const Tables& tables, bool won) {
  ranking.set_score(std::max(0, ranking.score() + (won ? 1 : -1)));
  ranking.set_maxscore(std::max(ranking.maxscore(), ranking.score()));
  ranking.set_winbattlecount(ranking.winbattlecount() + won);
  ranking.set_rank(LevelOf(tables, "Cfg_Rank_Json", "rank", "totalPoint", ranking.score()));
}

}  // namespace

void Played(Player& player, const Tables& tables, const PlayedBattle& battle, response1444& result) {
  result.set_battleresult(battle.won);
  result.set_battletype(battle.type);

  const int coins = (battle.won ? kCoinsOfAWin : kCoinsOfALoss) + kCoinsOfAFall * battle.felled;
  *result.add_awards() = Give(player, tables, kCoins, coins);
  GameResult& counts = *result.mutable_result();
  counts.set_wingold(coins);
  counts.set_killroles(battle.felled);

  const int applause = battle.won ? kApplauseOfAWin : kApplauseOfALoss;
  Active& pass = *player.mutable_active();
  pass.set_allexp(pass.allexp() + applause);
  pass.set_weekexp(pass.weekexp() + applause);
  (*counts.mutable_excas())[pass.allexp()] = applause;
  *result.mutable_active() = pass;

  NewArena& road = *player.mutable_newarena();
  if (battle.won) {
    road.set_stars(road.stars() + 1);
    road.set_winbattlecount(road.winbattlecount() + 1);
    road.set_starlv(LevelOf(tables, "Cfg_ArenaStarTotal_Json", "lv", "totalStar", road.stars()));
  }
  *result.mutable_newarena() = road;

  const bool is_ranked = battle.type == kRanked;
  if (is_ranked || battle.type == kStandard) {
    Ranking& ranking = is_ranked ? *player.mutable_ranking() : *player.mutable_standard();
    Rate(ranking, tables, battle.won);
    *result.mutable_ranking() = ranking;
  }

  for (const int hero : battle.heroes) {
    Card& card = CardOf(player, hero);
    if (battle.won) {
      if (is_ranked)
        card.set_rankingwincount(card.rankingwincount() + 1);
      else if (battle.type == kStandard)
        card.set_standardwincount(card.standardwincount() + 1);
      else
        card.set_arenawincount(card.arenawincount() + 1);
    }
    *result.add_cards() = card;
  }
  for (Lineup& lineup : *player.mutable_lineups()) {
    if (!lineup.used() || !battle.won) continue;
    lineup.set_win(lineup.win() + 1);
    *result.mutable_lineup() = lineup;
  }
}

}  // namespace sandbox
