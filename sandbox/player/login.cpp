/*
 * Lets a player in and gives his client all it has to know. `Login` checks the token, ties the
 * session to the account, brings the saved state up to date, and then replies with a copy of the
 * player in which letters are translated and friends listed. Someone who returns after a lost
 * connection is also told anew what may have changed. Choosing a language uses some of the same
 * steps, and two small requests tell the time and a player's profile.
 */
#include <vector>

#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Response/MailResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/matches/missed.h"
#include "sandbox/offers/shop.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/posts.h"
#include "sandbox/people/welcome.h"
#include "sandbox/people/words.h"
#include "sandbox/player/boxes.h"
#include "sandbox/player/names.h"
#include "sandbox/player/notices.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kWrongToken = 111401;

/// What his client only knows in the language that he had before.
void TellInHisLanguage(Change& change) {
  TellNotices(change);
  response1970 people;
  // Tells of accounts that `IsPerson` accepts, those whose names nobody typed according to
  // names.cpp, and leaves out the others.
  for (const Accounts::Account* one : change.servers.accounts.All())
    if (const int id = one->player->actinfo().userid(); Accounts::IsPerson(id))
      *people.add_socialbeings() = FriendOf(change.servers, id, change.saved);
  change.Push(1970, people);
}

/// His client keeps the words of letters that it has: it is given them anew.
void TranslateLetters(Change& change) {
  // Each letter goes out as 1803 first, then all of them together in one 1804. The translation is
  // made on copies, so the saved letters stay as they were.
  response1804 again;
  for (const Mail& mail : change.player.mails()) {
    response1803 old;
    *old.mutable_mail() = mail;
    change.Push(1803, old);
    *again.add_mail() = InHisLanguage(mail, change.saved);
  }
  if (again.mail_size()) change.Push(1804, again);
}

void ChooseLanguage(Change& change, const request1011& request) {
  // Compared before the new language is saved, and saved before anything is told, since the texts
  // are made from `change.saved`. Choosing the same language again repeats notices and people, but
  // no letters.
  const bool is_new = change.saved.language() != request.languagestr();
  change.saved.set_language(request.languagestr());
  TellInHisLanguage(change);
  if (is_new) TranslateLetters(change);
}
const Answers kChooseLanguage(1011, ChooseLanguage);

void Login(Sandbox& servers, Session& session, const request1002& request) {
  GameServer& server = servers.game;
  Accounts::Account* account = server.GetAccounts().Find(request.userid());
  // An account without a token lets nobody in, even if the request has an empty one too. The time
  // of login has to match as well.
  if (!account || account->token.empty() || account->token != request.logintoken() ||
      account->login_time != request.logintime())
    return session.Fail(kWrongToken);
  // A second login over the same connection must not throw itself out, hence the comparison with
  // `session`.
  if (Session* older = server.Find(request.userid()); older && older != &session) {
    older->Push(1006, response1006());  // one player, one stage
    older->account = nullptr;
  }
  session.account = account;
  session.since = servers.clock.Now();
  session.returns = request.reconnect() == 2;
  // A fresh client has read no lists yet; one that returns still has them.
  if (!session.returns) account->lists_read.clear();
  Change::Make(servers, request.userid(), [&](Change& change) {
    Complete(change.saved, servers.tables, change.Now());
    // Starts the time that career.cpp counts. A mark that is still running stays, so that a quick
    // return loses no minutes.
    if (!change.saved.time_known()) change.saved.set_time_known(change.Now());
    ThrowAwayOld(change);
    OpenBoxes(change);
    Account& who = *change.player.mutable_actinfo();
    // Has to be set before the notices and letters below are put into his language.
    change.saved.set_language(request.languagestr());
    // No nickname yet means his first login. The letter of welcome must be written before the
    // player is copied into the reply.
    if (who.nickname().empty()) {
      who.set_nickname(FirstName(servers, change.player, request.nickname()));
      if (!IsInTutorial(change.player)) Write(change.player, WelcomeLetter(), change.Now());
    }
    if (!session.returns) WriteOfMissed(change);
    response1002 reply;
    for (Marquee& notice : Notices(change)) *reply.add_marquees() = std::move(notice);
    *reply.mutable_pyr() = change.player;
    // Changes the copy in the reply alone; the player keeps his letters as they were written.
    for (Mail& mail : *reply.mutable_pyr()->mutable_mails()) mail = InHisLanguage(mail, change.saved);
    change.Untell(1804);  // a letter that the new day has brought is among them
    ListFriends(servers, change.saved, *reply.mutable_pyr());
    if (!session.returns) ListDuels(change.saved, *reply.mutable_pyr());
    reply.set_nowtime(change.Now());
    reply.set_reconnect(request.reconnect());
    reply.set_serverversion("sandbox");
    // The hook may be unset, and then no battle is waiting.
    reply.set_waitbattle(server.waits_in_battle && server.waits_in_battle(request.userid()));
    // Goes out before the news of `TellAll`, which builds on the player that the client gets here.
    session.Reply(reply);
    if (server.on_return) server.on_return(session, change, session.returns);
    if (session.returns) {
      TellInHisLanguage(change);  // he may have chosen another one meanwhile
      TellShop(change);           // he buys what this connection has told him of
      TellDuel(change);
    }
    change.TellAll();
    MarkLists(change);
  });
  server.HasLoggedIn(session);
}

const Serves kLogin([](Sandbox& servers) {
  servers.game.OnPlayer<request1001>(1001, [&servers](Session& session, const request1001&) {
    response1001 reply;
    // In milliseconds, while `nowtime` at login is in seconds.
    reply.set_servertime(servers.clock.NowMs());
    session.Reply(reply);
  });
  // `session.account` can't be relied on here, as `Login` is what sets it.
  servers.game.On<request1002>(
      1002, [&servers](Session& session, const request1002& request) { Login(servers, session, request); });
  servers.game.On<request1012>(1012, [&servers](Session& session, const request1012& request) {
    response1012 reply;
    // For an unknown id the reply goes out without a role.
    if (const Accounts::Account* account = servers.accounts.Find(request.uuid())) {
      const Player& player = *account->player;
      RoleBaseInfo& role = *reply.mutable_role();
      role.set_userid(player.actinfo().userid());
      role.set_username(player.actinfo().nickname());
      role.set_level(player.baseinfo().playerlv());
      role.set_avatar(player.baseinfo().avatar());
      role.set_starts(player.newarena().stars());
    }
    session.Reply(reply);
  });
});

}  // namespace
}  // namespace sandbox
