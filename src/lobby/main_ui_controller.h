#pragma once

namespace Game {

/// Opens the lobby's screens: `Singleton<MainUIController>`.
class MainUIController {
 public:
  /// The lobby itself; it takes the place of every other layer.
  void ShowMainUILayout();
};

}  // namespace Game
