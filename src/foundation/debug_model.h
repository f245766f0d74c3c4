#pragma once

#include <functional>

#include "engine/core/event.h"
#include "foundation/base_model.h"

namespace Game {

/// What testers may hide. `Singleton<DebugModel>`; every run starts with everything shown but the frame rate.
class DebugModel : public BaseModel {
 public:
  static constexpr engine::Event<> ShowBattleUIChange{"ShowBattleUIChange"};
  static constexpr engine::Event<> ShowFPSChange{"ShowFPSChange"};

  bool IsShowPlayer() const { return ms_IsShowPlayer; }
  bool IsShowScene() const { return ms_IsShowScene; }
  bool IsShowBattleUI() const { return ms_IsShowBattleUI; }
  bool IsShowCard() const { return ms_IsShowCard; }
  bool IsShowFx() const { return ms_IsShowFx; }
  bool IsShowFPS() const { return ms_IsShowFPS; }

  void SetIsShowPlayer(bool show) { Set(ms_IsShowPlayer, show); }
  void SetIsShowScene(bool show) { Set(ms_IsShowScene, show); }
  void SetIsShowBattleUI(bool show);
  void SetIsShowCard(bool show) { Set(ms_IsShowCard, show); }
  void SetIsShowFx(bool show) { Set(ms_IsShowFx, show); }
  void SetIsShowFPS(bool show);

  /// Shows a running battle by the switches again; the battle sets it.
  inline static std::function<void()> RefreshBattle;

 private:
  bool Set(bool& field, bool show);

  bool ms_IsShowPlayer = true, ms_IsShowScene = true, ms_IsShowBattleUI = true, ms_IsShowCard = true;
  bool ms_IsShowFx = true, ms_IsShowFPS = false;
};

}  // namespace Game
