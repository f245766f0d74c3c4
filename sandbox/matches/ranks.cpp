/*
 * Turns points and months into ranks and their rewards, and answers request 3000 with a ranking
 * list. RankRewards picks the rows of a month; RewardsLeft and PrizeLeft narrow them by what a
 * Ranking record says was reached and taken. They change nothing, so a caller that hands out a
 * reward has to mark it in that record. For the list, TellRanks settles the month, takes a score
 * per account from ScoreOf and a row from RowFor, then sorts, numbers and cuts the rows.
 */
#include "sandbox/matches/ranks.h"

#include <algorithm>
#include <vector>

#include "config/rank_tables.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Response/RankRespose.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/words.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

namespace sandbox {

using namespace Protocol;

// The highest fitting rank wins, whatever the order of the rows. With ranks 1, 2 and 3 at 0, 4 and
// 9 points, 6 points give 2; where no row fits, the answer is 1.
int RankFor(const Tables& tables, int battle_type, int points) {
  int rank = 1;
  for (const auto& row : tables.Rows<Game::Cfg_Rank_JsonReader>())
    if (row.mods == battle_type && row.totalPoint <= points) rank = std::max(rank, row.rank);
  return rank;
}

int RankIn(int battle_type, const Player& player) {
  return std::max(1, (battle_type == kStandard ? player.standard() : player.ranking()).rank());
}

int StarsFor(const Protocol::Ranking& season) {
  return season.score() + 1;
}

// The points come from the rank's own row, so a reward whose rank is not in the table is left out.
std::vector<RankReward> RankRewards(const Tables& tables, int battle_type, int month) {
  std::vector<RankReward> rewards;
  for (const auto& row : tables.Rows<Game::Cfg_RankReward_JsonReader>())
    if (const auto* rank = tables.Row<Game::Cfg_Rank_JsonReader>(row.rankId);
        rank && row.mods == battle_type && row.month == month)
      rewards.push_back({row.id, row.award, rank->rank, rank->totalPoint});
  return rewards;
}

namespace {

constexpr int kPrizeTaken = 1;

// Reads the number after the first hyphen: a month that ends in -03 gives 3. An empty month gives
// 0, since std::stoi would throw on it.
int MonthOf(const Ranking& season) {
  return season.month().empty() ? 0 : std::stoi(season.month().substr(season.month().find('-') + 1));
}

}  // namespace

std::vector<RankReward> RewardsLeft(const Tables& tables, int battle_type, const Ranking& season) {
  std::vector<RankReward> rewards = RankRewards(tables, battle_type, MonthOf(season));
  // The bar is maxscore and not the present score, so a later loss of points takes no reward away.
  std::erase_if(rewards, [&](const RankReward& reward) {
    return reward.points > season.maxscore() ||
           std::ranges::count(season.seasonrewards(), reward.id, &ItemRecord::index);
  });
  return rewards;
}

int PrizeLeft(const Tables& tables, int battle_type, const Ranking& season) {
  if (season.lastmonthscore() <= 0 || season.monthrewardst() == kPrizeTaken) return 0;
  // The month before, kept within 1 to 12: 3 gives (3 + 10) % 12 + 1 = 2, and 1 gives 11 % 12 + 1
  // = 12.
  constexpr int kMonths = 12;
  const int rank = RankFor(tables, battle_type, season.lastmonthscore());
  for (const RankReward& reward :
       RankRewards(tables, battle_type, (MonthOf(season) + kMonths - 2) % kMonths + 1))
    if (reward.rank == rank) return reward.award;
  return 0;
}

namespace {

/// What a list compares. `season`: the number of the month that it is about.
int ScoreOf(const SavedAccount& account, const request3000& request, bool is_past, int season) {
  const Player& player = account.player();
  // The account of somebody who is away still holds the month in which he left.
  const auto in_month = [&](int latest, const auto& past) {
    // The month of the standard record decides for the ranked and peak lists too. Other months are
    // looked up in the past records, and one without a record counts 0.
    if (player.standard().month() == request.month()) return latest;
    const auto record = std::ranges::find(past, request.month(), &ArenaRecord::month);
    return record == past.end() ? 0 : record->score();
  };
  switch (request.ranktype()) {
    case STANDARD_RANK:
      return in_month(player.standard().score(), account.past_standard());
    case RANKING_RANK:
      return in_month(player.ranking().score(), account.past_ranked());
    case PEAK_RANK:
      return in_month(player.newpeak().monthtotalwins(), account.past_arena());
    case HERO_RANK:
    case EQUIP_RANK:
    case ITEM_RANK: {
      const auto card = std::ranges::find(player.cards(), request.rankid(), &Card::cardid);
      if (card == player.cards().end()) return 0;
      const auto& months = card->battlewindata();
      const auto month = std::ranges::find(months, season, &BattleWinData::seasonid);
      return month == months.end() ? 0 : month->arenawincount() + month->rankingwincount();  // a star each
    }
    default:
      return is_past ? 0 : player.newarena().stars();
  }
}

NewArenaRank RowFor(const Player& player, int type, int score, const SavedAccount& reader) {
  NewArenaRank row;
  row.set_order(-1);  // not on the list
  row.set_nickname(Sayings::For(player.actinfo().nickname(), reader));
  row.set_userid(player.actinfo().userid());
  row.set_signature(Sayings::For(player.baseinfo().signature(), reader));
  row.set_avatar(player.baseinfo().avatar());
  if (type == STANDARD_RANK || type == RANKING_RANK) row.set_rank(score);
  row.set_score(score);
  row.set_star(score);
  row.set_ty(type);
  return row;
}

void TellRanks(Change& change, const request3000& asked) {
  constexpr int kMonths = 3, kMostRows = 100;
  const Clock& clock = change.servers.clock;
  request3000 request = asked;
  if (request.month().empty()) request.set_month(clock.Season());
  const bool is_past = request.month() != clock.Season();
  // How many months back the asked one lies, 0 for the current one. The search gives up at
  // kMonths.
  int ago = 0;
  while (is_past && ago < kMonths && request.month() != clock.Season(ago)) ++ago;
  const int season = SeasonAt(change.tables, change.Now()) - ago;
  response3000 reply;
  reply.set_ranktype(request.ranktype());
  std::vector<NewArenaRank> rows;
  for (const Accounts::Account* account : change.servers.accounts.All())
    if (const int score = ScoreOf(*account->saved, request, is_past, season); score > 0)
      rows.push_back(RowFor(*account->player, request.ranktype(), score, change.saved));
  // Negated scores put the highest first, and among equals the lower user id leads: (-9, 4), (-9,
  // 7), (-5, 1).
  std::ranges::sort(rows, {}, [](const NewArenaRank& row) { return std::pair(-row.score(), row.userid()); });
  const int me = change.player.actinfo().userid();
  *reply.mutable_selfrank() = RowFor(change.player, request.ranktype(),
                                     ScoreOf(change.saved, request, is_past, season), change.saved);
  for (int i = 0; i < static_cast<int>(rows.size()) && i < kMostRows; ++i) {
    rows[i].set_order(i + 1);
    // The id has to be read before the row is moved into the reply. Whoever stands beyond the
    // first 100 rows keeps the -1 from RowFor.
    if (rows[i].userid() == me) reply.mutable_selfrank()->set_order(i + 1);
    *reply.add_ranks() = std::move(rows[i]);
  }
  for (int month = 0; month < kMonths; ++month) reply.add_months(clock.Season(month));
  reply.set_nextrefreshtime(clock.NextMonth());
  change.Reply(reply);
}
const Answers kTellRanks(3000, TellRanks);

}  // namespace
}  // namespace sandbox
