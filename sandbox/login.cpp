#include <chrono>

#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/features.h"
#include "sandbox/game_server.h"
#include "sandbox/tables.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kCoins = 120600, kDiamonds = 120601;
constexpr int kHeroCard = 3;
constexpr int kTutorialsDone = 5;
constexpr int kWrongToken = 111401;

int64_t NowMs() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void Login(GameServer& server, Session& session, const request1002& request) {
  Accounts::Account* account = server.GetAccounts().Find(request.userid());
  if (!account || account->token.empty() || account->token != request.logintoken() ||
      account->login_time != request.logintime())
    return session.Fail(kWrongToken);
  if (Session* older = server.Find(request.userid()); older && older != &session) {
    older->Push(1006, response1006());  // one player, one stage
    older->account = nullptr;
  }
  session.account = account;
  if (account->player->actinfo().nickname().empty()) {
    account->player->mutable_actinfo()->set_nickname(request.nickname());
    server.GetAccounts().Save(*account);
  }
  response1002 reply;
  *reply.mutable_pyr() = *account->player;
  reply.set_nowtime(static_cast<int>(NowMs() / 1000));
  reply.set_reconnect(request.reconnect());
  reply.set_serverversion("sandbox");
  reply.set_waitbattle(server.waits_in_battle && server.waits_in_battle(request.userid()));
  session.Reply(reply);
  if (server.on_return) server.on_return(session, request.reconnect() == 2);
  if (server.on_login) server.on_login(session);
}

/// The number of the first row that everybody has from the start.
int FirstOwned(const Tables& tables, const std::string& table) {
  for (const nlohmann::json& row : tables.Rows(table))
    if (row.value("defaultPossess", 0) == 1) return row.value("id", 0);
  return 0;
}

/// The season of the war order that runs now; 0 between two.
int Season(const Tables& tables) {
  const int64_t now = NowMs() / 1000;
  for (const nlohmann::json& row : tables.Rows("Cfg_ActiveSeason_Json"))
    if (row.value("beginDate", int64_t{0}) <= now && now < row.value("endDate", int64_t{0}))
      return row.value("season", 0);
  return 0;
}

}  // namespace

void ServeLogin(GameServer& server) {
  server.On<request1001>(1001, [](Session& session, const request1001&) {
    if (!session.account) return;
    response1001 reply;
    reply.set_servertime(NowMs());
    session.Reply(reply);
  });
  server.On<request1002>(
      1002, [&server](Session& session, const request1002& request) { Login(server, session, request); });
  server.On<request1012>(1012, [&server](Session& session, const request1012& request) {
    response1012 reply;
    if (const Accounts::Account* account = server.GetAccounts().Find(request.uuid())) {
      const Player& player = *account->player;
      RoleBaseInfo& role = *reply.mutable_role();
      role.set_userid(player.actinfo().userid());
      role.set_username(player.actinfo().nickname());
      role.set_level(player.baseinfo().playerlv());
      role.set_avatar(player.baseinfo().avatar());
    }
    session.Reply(reply);
  });
}

void StartPlayer(Player& player, const Tables& tables) {
  Base& base = *player.mutable_baseinfo();
  base.set_playerlv(1);
  base.set_logindays(1);
  base.set_avatar(std::to_string(FirstOwned(tables, "Cfg_Portrait_Json")) + "_" +
                  std::to_string(FirstOwned(tables, "Cfg_PortraitFrame_Json")));
  CoolDown& rename = *player.add_cools();
  rename.set_what("changeName");
  rename.set_count(-1);
  player.add_tutorials()->set_tutorialid(kTutorialsDone);

  for (const auto& [item, count] : {std::pair{kCoins, 2000}, {kDiamonds, 300}}) {
    BagItem& stack = *player.add_bagitems();
    stack.set_itemid(item);
    stack.set_itemnum(count);
  }

  player.mutable_standard()->set_rank(1);
  player.mutable_newarena()->set_starlv(1);
  player.mutable_active()->set_seasonid(Season(tables));

  Lineup& lineup = *player.add_lineups();
  lineup.set_itype(1);
  lineup.set_used(1);
  for (int hero : Numbers(tables.Setting("initTeam"))) {
    Role& role = *player.add_roles();
    role.set_roleuid(std::to_string(player.actinfo().userid()) + "_" + std::to_string(hero));
    role.set_rolecfgid(hero);
    role.set_rolelv(1);
    Card& card = *player.add_cards();
    card.set_cardid(hero);
    card.set_cardtype(kHeroCard);
    lineup.add_members()->set_roleuid(role.roleuid());
    if (base.favouritecardid() == 0) base.set_favouritecardid(hero);
  }
  lineup.add_itemsid(0);
  lineup.add_itemsid(0);
}

}  // namespace sandbox
