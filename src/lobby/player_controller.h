#pragma once

namespace Game {

/// What the player does about the own account: `Singleton<PlayerController>`.
class PlayerController {
 public:
  static constexpr const char* RefreshPlayerInfo = "PlayerController.RefreshPlayerInfo";

  /// The publisher's pages. Before the first login they know nobody.
  void ShowUserCenter();
  void ShowCustomer(bool enterGame);
};

}  // namespace Game
