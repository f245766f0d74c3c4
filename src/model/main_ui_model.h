#pragma once

#include "foundation/base_model.h"

namespace Game {

/// What the lobby shows: `Singleton<MainUIModel>`.
class MainUIModel : public BaseModel {
 public:
  enum class PVPType { Normal, Arena, Rank };  // stored on the device by number

  /// The battle type that the lineup is chosen for; 0: none is chosen.
  static int GetBattleTypeFromLobbyType(PVPType type) {
    return type == PVPType::Normal ? 5 : type == PVPType::Rank ? 7 : 0;
  }

  PVPType CurrentSelectLobby = PVPType::Normal;
};

}  // namespace Game
