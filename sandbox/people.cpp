/*
 * Keeps twelve resident accounts on the server and makes them look alive. At the start each one is
 * set up once from a small table, some with a name and heroes from the game's own rows. After
 * that, two of them follow each player who logs in, and every five minutes players hear what the
 * residents they know are doing. That is not stored anywhere: DoingOf works it out from the user
 * id and the clock, while for real players it asks their session.
 */
#include "sandbox/people.h"

#include <algorithm>
#include <iterator>

#include "foundation/constant.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battles.h"
#include "sandbox/change.h"
#include "sandbox/posts.h"
#include "sandbox/profile.h"
#include "sandbox/ranks.h"
#include "sandbox/start_player.h"
#include "sandbox/state.pb.h"

// A dozen who live here, so that nobody plays in an empty house. They have accounts like everybody else.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kTurnSeconds = 300;  // so often they do something else

struct Person {
  int rival;  // row of Cfg_ArenaNPC_Json whose name and heroes he has; 0: none
  const char* name;
  const char* signature;
  int picture, level, stars, points;  // points of a season
};
// The position in this list decides the account: the first row lives at kFirstPerson, the next one
// id higher. Accounts already set up are not rewritten, so a changed row reaches new accounts
// only.
constexpr Person kPeople[] = {
    {101, "", "I only came in to get out of the rain.", 100, 4, 9, 4},
    {102, "", "Reeds bend. So do rules.", 115, 7, 16, 9},
    {103, "", "Water your heroes twice a week.", 110, 9, 24, 14},
    {104, "", "Undefeated, except for the times I lost.", 105, 14, 47, 31},
    {0, "Paper Wren", "Folds under pressure, unfolds again.", 102, 3, 5, 2},
    {0, "灯阿圆", "灯亮着，我就在。", 103, 5, 11, 7},
    {0, "Velvet Oak", "Looking for friends who don't play foxes.", 108, 6, 13, 8},
    {0, "墨小满", "输了也要谢幕。", 111, 8, 21, 12},
    {0, "Brass Penny", "Tossed a coin. It is still up there.", 104, 2, 3, 1},
    {0, "月石头", "白天睡觉，晚上登台。", 117, 11, 33, 20},
    {0, "Merry Tate", "Collects left gloves.", 113, 10, 28, 17},
    {0, "风十一", "第十一次试镜，这次一定。", 119, 5, 8, 6},
};

/// Plays with his rival's heroes.
void Dress(Player& player, const Tables& tables, const nlohmann::json& row) {
  Lineup& lineup = *player.mutable_lineups(0);
  for (int place = 0; place < lineup.members_size(); ++place) {
    const std::string number = std::to_string(place);
    const int hero = row.value("heroId" + number, 0), equip = row.value("equip" + number, 0);
    // The hero has to be given before the loop below, which looks for it among the roles to learn
    // its roleuid.
    Give(player, tables, hero, 1);
    Give(player, tables, equip, 1);
    LineupMember& member = *lineup.mutable_members(place);
    member.set_equipid(equip);
    for (Role& role : *player.mutable_roles())
      if (role.rolecfgid() == hero) {
        role.set_rolelv(row.value("heroLv0", 1));
        member.set_roleuid(role.roleuid());
      }
  }
  player.mutable_baseinfo()->set_favouritecardid(row.value("heroId0", 0));
}

void MoveIn(Sandbox& servers, int id, const Person& person) {
  SavedAccount& account = *servers.accounts.Invite(id).saved;
  Player& player = *account.mutable_player();
  // Comes before the early return, so it also runs for those already set up.
  MovePosts(account);
  if (player.has_baseinfo()) return;  // has lived here before
  StartPlayer(account, servers.tables, servers.clock.Now());
  const nlohmann::json* rival = servers.tables.Row("Cfg_ArenaNPC_Json", person.rival);
  player.mutable_actinfo()->set_nickname(rival ? servers.tables.Text(rival->value("name_language", ""))
                                               : person.name);
  if (rival) Dress(player, servers.tables, *rival);
  Base& base = *player.mutable_baseinfo();
  base.set_signature(person.signature);
  base.set_avatar(std::to_string(person.picture) + "_200");
  base.set_playerlv(person.level);
  base.set_logindays(person.level * 5);
  player.mutable_newarena()->set_stars(person.stars);
  player.mutable_newarena()->set_winbattlecount(person.stars);
  // Score, best score and wins are all the same number, and the rank follows from it. 31 points
  // give 31 in standard and, halved without the remainder, 15 in ranked.
  const auto climb = [&](int mode, Ranking& season, int points) {
    season.set_score(points);
    season.set_maxscore(points);
    season.set_winbattlecount(points);
    season.set_rank(RankFor(servers.tables, mode, points));
    season.set_month(servers.clock.Season());
  };
  climb(kStandard, *player.mutable_standard(), person.points);
  climb(kRanked, *player.mutable_ranking(), person.points / 2);
  player.mutable_newpeak()->set_monthtotalwins(person.level / 3);
  for (Card& card : *player.mutable_cards()) card.set_star(person.stars / 4);
}

/// Two of them take notice of everybody who comes.
void Notice(Sandbox& servers, Session& session) {
  // User 7 is followed by numbers 7 and 0 of the twelve, as (7 + 5) % 12 is 0. The step of 5 picks
  // two different people unless the count is 5 or 1.
  constexpr int kCount = std::size(kPeople);
  const int user = session.UserId();
  for (int i = 0; i < 2; ++i)
    Change::Make(servers, Accounts::kFirstPerson + (user + i * 5) % kCount, [&](Change& change) {
      // Runs at each login, so an existing follow is left alone and keeps its since.
      if (!change.saved.follows().contains(user))
        (*change.saved.mutable_follows())[user].set_since(change.Now());
    });
}

/// Those who know them hear when they come, go, or begin a battle.
void LiveOn(Sandbox& servers) {
  // Each run books the next one as its last step. What is sent is the present state, whether it
  // has changed or not.
  servers.clock.Later(kTurnSeconds, [&servers] {
    for (const auto& session : servers.game.Sessions())
      for (const Accounts::Account* person : servers.accounts.All()) {
        const int id = person->player->actinfo().userid();
        if (!Accounts::IsPerson(id) || !session->account || !Knows(*session->account->saved, *person->saved))
          continue;
        response1971 news;
        news.set_userid(id);
        news.set_status(DoingOf(servers, id));
        session->Push(1971, news);
      }
    LiveOn(servers);
  });
}

const Serves kMoveIn([](Sandbox& servers) {
  if (servers.tables.Rows("Cfg_Hero_Json").empty()) return;  // without the game's tables nobody can play
  int id = Accounts::kFirstPerson;
  for (const Person& person : kPeople) MoveIn(servers, id++, person);
  // The accounts must exist before anybody logs in, because Notice changes them.
  servers.game.AfterLogin([&servers](Session& session) { Notice(servers, session); });
  LiveOn(servers);
});

}  // namespace

int DoingOf(Sandbox& servers, int user) {
  using State = Game::Constant::EnumGameModelType;
  if (!Accounts::IsPerson(user)) {
    const Session* session = servers.game.Find(user);
    if (!session) return 0;
    return session->doing ? session->doing : static_cast<int>(State::Online);
  }
  constexpr State kDays[] = {State::Offline, State::Idle,    State::StandardModeBattle, State::Collecting,
                             State::Moments, State::Offline, State::RankBattle,         State::Shop,
                             State::Idle,    State::Offline, State::ChangeLineup};
  // Each turn of 300 seconds moves a person one entry on, so a round takes 55 minutes; neighbours
  // by id are 7 entries apart. If user * 7 plus the turn is 25, the entry is 25 % 11 = 3,
  // Collecting.
  return static_cast<int>(kDays[(user * 7 + servers.clock.Now() / kTurnSeconds) % std::size(kDays)]);
}

}  // namespace sandbox
