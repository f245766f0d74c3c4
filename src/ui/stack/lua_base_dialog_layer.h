#pragma once

#include "ui/stack/base_layer.h"

namespace Game {

/// Hosts a dialog that the scripts fill: they are told when it opens and closes.
class LuaBaseDialogLayer : public AnimateLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

  DESCRIBE(LuaBaseDialogLayer, AnimateLayer)
};

}  // namespace Game
