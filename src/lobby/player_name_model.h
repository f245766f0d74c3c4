#pragma once

#include <unordered_map>
#include <vector>

#include "foundation/base_model.h"
#include "ui/player_name.h"

namespace Game {

/// The names of other players that the server has told, so many of them: `Singleton<PlayerNameModel>`.
class PlayerNameModel : public BaseModel {
 public:
  using PlayerNickName = Game::PlayerNickName;

  void Clear();
  /// The first record of a player stays.
  void SavePlayerNameData(const PlayerNickName& data);
  const PlayerNickName* GetPlayerNameData(int playerId) const;

  size_t maxCacheCount = 5000;

 private:
  std::unordered_map<int, PlayerNickName> playerNameDic;
  std::vector<int> mPool;  // a ring of their ids
  size_t cycleCount = 0;   // the next one to forget
};

}  // namespace Game
