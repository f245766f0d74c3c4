#pragma once

#include <string>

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

  /// The start button. Colours are "#top;#bottom".
  struct StartGameParams {
    std::string buttonAssetPath, buttonTxt, buttonTxtFontColor;
    bool free = false;
  };
  /// False when the arena has no say in it.
  bool TryGetStartGameParams(StartGameParams& out) const;

  /// What a mode looks like. Paths of assets.
  struct ModeParams {
    std::string backgroundPath, title, titleFontColor, modeIcon, effectPath;
  };
  bool TryGetModeParams(ModeParams& out) const;

  /// Something in the lobby calls: nobody needs a hint what to do.
  static bool IsExistRedInMainUI();

  PVPType CurrentSelectLobby = PVPType::Normal;
};

}  // namespace Game
