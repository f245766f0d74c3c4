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

  void SetIsShowPlayer(bool show) { Set(ms_IsShowPlayer, show, Shown::Players); }
  void SetIsShowScene(bool show) { Set(ms_IsShowScene, show, Shown::Scene); }
  void SetIsShowBattleUI(bool show);
  void SetIsShowCard(bool show) { Set(ms_IsShowCard, show, Shown::Cards); }
  void SetIsShowFx(bool show) { Set(ms_IsShowFx, show, Shown::Effects); }
  void SetIsShowFPS(bool show);

  /// Shows these parts of a running battle by their switch; the battle sets it.
  enum class Shown { Players, Scene, Cards, Effects };
  inline static std::function<void(Shown)> RefreshBattle;

 private:
  static void Set(bool& field, bool show, Shown what);

  bool ms_IsShowPlayer = true, ms_IsShowScene = true, ms_IsShowBattleUI = true, ms_IsShowCard = true;
  bool ms_IsShowFx = true, ms_IsShowFPS = false;
};

}  // namespace Game
