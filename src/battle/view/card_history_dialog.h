#pragma once

#include "battle/core/battle_card.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"

namespace Game {

class PvpCardView;
class UIBattleCardHistoryDialog;

/// One card on the line of what has been played.
class PlayedCardTile : public engine::Component {
 public:
  void Show(const PVP::CardPtr& card, UIBattleCardHistoryDialog& dialog);
  void Choose(bool chosen) { Glow->SetActive(chosen); }
  void OnPressed();
  const PVP::CardPtr& card() const { return card_; }

 private:
  engine::Ref<engine::Object> Glow, Mine, Theirs;
  engine::Ref<engine::Image> ImgSkill, ImgFrame;
  engine::Ref<engine::Text> TextName;
  PVP::CardPtr card_;
  engine::Ref<UIBattleCardHistoryDialog> dialog_;

  DESCRIBE(PlayedCardTile, engine::Component, FIELDS(Glow, Mine, Theirs, ImgSkill, ImgFrame, TextName),
           METHODS(OnPressed))
};

/// The last cards of both sides, the newest at the right; the chosen one is shown whole.
class UIBattleCardHistoryDialog : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void Choose(PlayedCardTile& tile);

 private:
  void DropCardView();

  engine::Ref<engine::Object> TranRoot, TranPreview, EmptyObj;
  engine::Ref<PvpCardView> cardView_;

  DESCRIBE(UIBattleCardHistoryDialog, BaseDialogLayer, FIELDS(TranRoot, TranPreview, EmptyObj))
};

}  // namespace Game
