#pragma once

#include <optional>

#include "foundation/base_model.h"

namespace Protocol {
class Active;
}

namespace Game {

/// The war order, this season's battle pass: `Singleton<ActiveTaskModel>`.
class ActiveTaskModel : public BaseModel {
 public:
  struct Active {
    int pState = 0;                    // above 0: paid
    int allExp = 0;                    // of the season
    int level = 0, lvExp = 0;          // and what that makes: the level, and how far beyond it
    int weekExp = 0;                   // of this week, which has a limit
    int lastAllExp = 0, lastLevel = 0, lastLvExp = 0;  // before the last change
  };

  void ParseActive(const Protocol::Active& active);
  void Clear() { curActive.reset(); }
  /// New experience, from whatever message; nothing without a season.
  void UpdateActiveData(int totalExp);
  static int GetLevelFromExp(int exp);
  static int GetCurExpFromLevel(int level, int exp);
  /// What lies between a level and the one before it.
  static int GetLevelUpExp(int level);
  /// Steps a bar level by level: how full it is in `lv`. `outPreTotalExp` carries what the level before took.
  static float GetActiveProgress(int lv, int& outLvExp, int& outPreTotalExp);
  bool IsPaid() const { return curActive && curActive->pState > 0; }
  /// Whether a task asks for this hero: the war order has no such tasks.
  bool IsHeroDoTask(int) const { return false; }

  std::optional<Active> curActive;  // none before the first login
};

}  // namespace Game
