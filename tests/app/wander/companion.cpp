/*
 * Plays a second player over a headless client, answering the servers message by message.
 * Challenge only sends the invitation; the rest of a match is driven by Listen, which has to be
 * called repeatedly, since each call answers what has arrived by then and returns. Replies go by
 * the number of the message, and no progress of the match is kept here.
 */
#include "tests/app/wander/companion.h"

#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "sandbox/matches/battles.h"
#include "sandbox/sandbox.h"
#include "sandbox/state.pb.h"

namespace Game {

using namespace Protocol;

Companion::Companion(sandbox::Sandbox& servers, int friend_id)
    : servers_(servers),
      client_(std::make_unique<sandbox::HeadlessClient>(servers, kName)),
      friend_(friend_id) {
  // Runs after client_ is built, whose id both entries need.
  servers.loop.Do([&] {
    const auto follows = [&](int who, int whom) {
      (*servers.accounts.Find(who)->saved->mutable_follows())[whom].set_since(servers.clock.Now());
    };
    follows(friend_, client_->id);
    follows(client_->id, friend_);
  });
}

void Companion::Challenge() {
  constexpr int kInvite = 1;
  request1911 invitation;
  invitation.set_friendid(friend_);
  invitation.set_status(kInvite);
  invitation.set_battetype(sandbox::kFriendly);
  client_->Send(1911, invitation);
}

void Companion::Listen() {
  constexpr int kInvited = 1, kChoose = 7, kAccept = 1, kGiveUp = 1;
  client_->Listen();
  // What the old client had heard and not answered is dropped with it; the loop below reads the
  // messages of the new one.
  if (client_->is_closed) {
    client_ = std::make_unique<sandbox::HeadlessClient>(servers_, kName);
    request1113 end;
    end.set_op(kGiveUp);
    client_->Send(1113, end);
  }
  for (; !client_->heard.empty(); client_->heard.pop_front()) {
    // Refers into the queue, so it holds until the pop_front after this pass. The continue further
    // down goes through that pop as well.
    const sandbox::HeadlessClient::Line& line = client_->heard.front();
    if (line.number == 1913) {
      response1913 news;
      news.ParseFromString(line.body);
      if (news.status() == kInvited) {
        request1912 answer;
        answer.set_friendid(friend_);
        answer.set_status(kAccept);
        answer.set_battetype(news.battletype());
        client_->Send(1912, answer);
      } else if (news.status() == kChoose) {
        request1914 choice;
        choice.set_friendid(friend_);
        choice.set_itype(news.battletype());
        client_->Send(1914, choice);
      }
    } else if (line.number == 1111) {  // his hand suits him
      request1112 opening;
      opening.add_clntevents()->PackFrom(DiscardEvent());
      client_->Send(1112, opening);
    } else if (line.number == 1117) {
      response1117 turn;
      turn.ParseFromString(line.body);
      if (turn.teamid() != std::to_string(client_->id)) continue;
      request1112 pass;
      // Ends his round at once, without playing anything first.
      pass.add_clntevents()->PackFrom(EndRoundEvent());
      client_->Send(1112, pass);
    }
  }
}

}  // namespace Game
