/*
 * Answers requests for the server's time, for a login and for a short description of some player.
 * A login must show the token and the login time that the account holds; then the session gets the
 * account, gaps in the saved player are filled, and the whole player is sent. The hooks for
 * returning players run after that reply, so what they push arrives behind it.
 */
#include <chrono>

#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"
#include "sandbox/start_player.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kWrongToken = 111401;

int64_t NowMs() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

void Login(Sandbox& servers, Session& session, const request1002& request) {
  GameServer& server = servers.game;
  Accounts::Account* account = server.GetAccounts().Find(request.userid());
  // An account without a token admits nobody, even if the request's token is empty as well.
  if (!account || account->token.empty() || account->token != request.logintoken() ||
      account->login_time != request.logintime())
    return session.Fail(kWrongToken);
  // The older session is told first and then loses its account. A login repeated on the same
  // session must not throw itself out.
  if (Session* older = server.Find(request.userid()); older && older != &session) {
    older->Push(1006, response1006());  // one player, one stage
    older->account = nullptr;
  }
  session.account = account;
  const bool was_incomplete = Complete(*account->player, servers.tables);
  const bool is_nameless = account->player->actinfo().nickname().empty();
  // The name in the request counts only while the account has none.
  if (is_nameless) account->player->mutable_actinfo()->set_nickname(request.nickname());
  // Saved only when something has changed, not at each login.
  if (was_incomplete || is_nameless) server.GetAccounts().Save(*account);
  response1002 reply;
  *reply.mutable_pyr() = *account->player;
  reply.set_nowtime(static_cast<int>(NowMs() / 1000));
  reply.set_reconnect(request.reconnect());
  reply.set_serverversion("sandbox");
  reply.set_waitbattle(server.waits_in_battle && server.waits_in_battle(request.userid()));
  session.Reply(reply);
  if (server.on_return) server.on_return(session, request.reconnect() == 2);
  server.HasLoggedIn(session);
}

const Serves kLogin([](Sandbox& servers) {
  servers.game.On<request1001>(1001, [](Session& session, const request1001&) {
    // Before a login there is no answer.
    if (!session.account) return;
    response1001 reply;
    reply.set_servertime(NowMs());
    session.Reply(reply);
  });
  servers.game.On<request1002>(
      1002, [&servers](Session& session, const request1002& request) { Login(servers, session, request); });
  servers.game.On<request1012>(1012, [&servers](Session& session, const request1012& request) {
    response1012 reply;
    // An unknown number still gets a reply, just without a role.
    if (const Accounts::Account* account = servers.accounts.Find(request.uuid())) {
      const Player& player = *account->player;
      RoleBaseInfo& role = *reply.mutable_role();
      role.set_userid(player.actinfo().userid());
      role.set_username(player.actinfo().nickname());
      role.set_level(player.baseinfo().playerlv());
      role.set_avatar(player.baseinfo().avatar());
    }
    session.Reply(reply);
  });
});

}  // namespace
}  // namespace sandbox
