#pragma once

#include <string>
#include <vector>

#include "ui/stack/intent.h"

namespace Game {

/// One of the scenes that the game moves between, by the engine's name for it.
class SceneType {
 public:
  explicit constexpr SceneType(const char* name) : Name(name) {}
  bool operator==(const SceneType& other) const { return std::string_view(Name) == other.Name; }

  const char* Name;

  static const SceneType MainScene, LoginScene, HomeScene, PVPScene, UpgradeScene, ObbScene, LoadingScene,
      ReconnectBattleLoadingScene, VsScene, CommonScene;
};

inline constexpr SceneType SceneType::MainScene{"Scene_Main"};
inline constexpr SceneType SceneType::LoginScene{"Scene_Login"};
inline constexpr SceneType SceneType::HomeScene{"Scene_Home"};
inline constexpr SceneType SceneType::PVPScene{"Scene_Pvp"};
inline constexpr SceneType SceneType::UpgradeScene{"Scene_Upgrade"};
inline constexpr SceneType SceneType::ObbScene{"Scene_Obb"};
inline constexpr SceneType SceneType::LoadingScene{"Scene_Loading"};
inline constexpr SceneType SceneType::ReconnectBattleLoadingScene{"Scene_ReconnectBattleLoading"};
inline constexpr SceneType SceneType::VsScene{"Scene_VS"};
inline constexpr SceneType SceneType::CommonScene{"Scene_Common"};

/// The layer stack of a scene while the player is elsewhere.
struct SceneData {
  std::vector<std::vector<IntentPtr>> intentList;
};

}  // namespace Game
