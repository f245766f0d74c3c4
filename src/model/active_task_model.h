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
    int pState = 0;  // above 0: paid
  };

  void ParseActive(const Protocol::Active& active);
  void Clear() { curActive.reset(); }
  bool IsPaid() const { return curActive && curActive->pState > 0; }
  /// Whether a task asks for this hero: the war order has no such tasks.
  bool IsHeroDoTask(int) const { return false; }

  std::optional<Active> curActive;  // none before the first login
};

}  // namespace Game
