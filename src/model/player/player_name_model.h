#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/base_model.h"
#include "net/reply_action.h"

namespace Game {

/// What is known of another player's name.
struct PlayerNickName {
  std::string name;
  int playerId = 0;
  bool battlePassFlag = false;  // has bought the war order
  bool attentionFlag = false;   // the signed-in player follows him
};

/// A name for a sentence whose tags count. Its own tags are shown as they were typed.
std::string InWords(std::string_view name);

/// The names of other players that the server has told, so many of them: `Singleton<PlayerNameModel>`.
class PlayerNameModel : public BaseModel {
 public:
  void Clear();
  /// The first record of a player stays, until he is told of anew.
  void SavePlayerNameData(const PlayerNickName& data);
  /// He has changed, if he is known here at all.
  void Renew(const PlayerNickName& data);
  const PlayerNickName* GetPlayerNameData(int playerId) const;

  static constexpr int kFirstPlayerId = 10000;  // lower ones belong to the server itself
  /// Asks for the name and marks of other players; the answers come one by one.
  static void Ask(const std::vector<int>& userIds, ReplyAction callback = {});

  size_t maxCacheCount = 5000;

 private:
  std::unordered_map<int, PlayerNickName> playerNameDic;
  std::vector<int> pool_;  // a ring of their ids
  size_t cycleCount = 0;   // the next one to forget
};

}  // namespace Game
