/*
 * Remembers names told by the server, in a map whose size is bounded by a ring of player ids. New
 * players fill the ring and then push out the oldest entry, while renewing a record leaves its
 * place alone. A login empties everything.
 */
#include "model/player/player_name_model.h"

#include <utility>

#include "foundation/singleton.h"
#include "net/ask.h"
#include "net/login_data.h"
#include "proto/proto_Request/BaseRequest.pb.h"

namespace Game {

static const AtLogin kClearPlayerNameModel("PlayerNameModel.Clear", [](const Protocol::response1002&) {
  Singleton<PlayerNameModel>::Ref().Clear();
});

std::string InWords(std::string_view name) {
  std::string words;
  for (const char letter : name) {
    words += letter;
    // For example, "<i>" becomes "<<b></b>i>", which no longer reads as a tag.
    if (letter == '<') words += "<b></b>";  // shows nothing, and parts it from what would make it a tag
  }
  return words;
}

void PlayerNameModel::Clear() {
  playerNameDic.clear();
  pool_.clear();
  cycleCount = 0;
}

void PlayerNameModel::SavePlayerNameData(const PlayerNickName& data) {
  // Known players return before the ring is touched, so an id never stands in it twice.
  if (!playerNameDic.try_emplace(data.playerId, data).second) return;
  if (pool_.size() < maxCacheCount) {
    pool_.push_back(data.playerId);
    return;
  }
  // The new id takes the oldest one's slot, and that player's record goes with it.
  playerNameDic.erase(std::exchange(pool_[cycleCount], data.playerId));
  cycleCount = (cycleCount + 1) % pool_.size();
}

void PlayerNameModel::Renew(const PlayerNickName& data) {
  if (const auto known = playerNameDic.find(data.playerId); known != playerNameDic.end())
    known->second = data;
}

const PlayerNickName* PlayerNameModel::GetPlayerNameData(int playerId) const {
  const auto found = playerNameDic.find(playerId);
  return found == playerNameDic.end() ? nullptr : &found->second;
}

void PlayerNameModel::Ask(const std::vector<int>& userIds, ReplyAction callback) {
  // The callback is not called for an empty list.
  if (userIds.empty()) return;
  Protocol::request1617 request;
  request.mutable_userid()->Add(userIds.begin(), userIds.end());
  Game::Ask(request, std::move(callback));
}

}  // namespace Game
