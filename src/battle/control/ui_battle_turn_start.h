#pragma once

#include "engine/ui/text.h"

namespace Game {

/// On the announcement of a turn: says when everybody is about to tire.
class UIBattleTurnStart : public engine::Component {
 public:
  void OnEnable() override { ShowTiredRound(); }

 private:
  void ShowTiredRound();

  engine::Ref<engine::Object> TiredRound;
  engine::Ref<engine::Text> TextTiredRound;

  DESCRIBE(UIBattleTurnStart, engine::Component, FIELDS(TiredRound, TextTiredRound))
};

}  // namespace Game
