#pragma once

#include "engine/ui/text.h"

namespace Game {

/// On the announcement of a turn: says whose it is, and on the player's own when everybody is about to tire.
class UIBattleTurnStart : public engine::Component {
 public:
  void OnEnable() override {
    ShowWhoseTurn();
    ShowTiredRound();
  }

 private:
  void ShowWhoseTurn();
  void ShowTiredRound();

  engine::Ref<engine::Object> TiredRound;
  engine::Ref<engine::Text> Title, TextTiredRound;

  DESCRIBE(UIBattleTurnStart, engine::Component, FIELDS(Title), OPTIONAL(TiredRound, TextTiredRound))
};

/// Its frame lights up as the announcement folds: from now on the player may act.
class UIBattleTurnAnim : public engine::Component {
 public:
  void OnTurnStart() { PanelTurnFrame->SetActive(false); }
  void OnTurnEnd() { PanelTurnFrame->SetActive(true); }

 private:
  engine::Ref<engine::Object> PanelTurnFrame;

  DESCRIBE(UIBattleTurnAnim, engine::Component, FIELDS(PanelTurnFrame), METHODS(OnTurnStart, OnTurnEnd))
};

}  // namespace Game
