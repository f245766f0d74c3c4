/*
 * Asks the server for a rival, sending the match type and battle type as integers; the caller's
 * action is moved on to Ask with the request.
 */
#include "model/battles/requests.h"

#include <utility>

#include "foundation/singleton.h"
#include "model/people/friend_model.h"
#include "net/ask.h"
#include "proto/proto_Request/ArenaRequest.pb.h"

namespace Game {

void SearchRival(NewArenaModel::MatchType what, PVP::BattleType type, ReplyAction action) {
  Singleton<FriendModel>::Ref().chooseBattleType = 1;  // of the last battle with a friend
  Protocol::request1443 request;
  request.set_itype(static_cast<int>(what));
  request.set_battletype(static_cast<int>(type));
  Ask(request, std::move(action));
}

}  // namespace Game
