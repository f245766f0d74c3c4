#pragma once

#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The chances of a pool: beside the draw, and on the sheet with its rules.
class DrawOddsView : public engine::Component {
 public:
  void Show(int pool);

 private:
  engine::Ref<engine::Text> EpicText, RareText, CommonText, PromiseText;
  engine::Ref<engine::Object> CommonRow;  // not in every pool

  DESCRIBE(DrawOddsView, engine::Component, FIELDS(EpicText, RareText, CommonText, PromiseText, CommonRow))
};

/// The rules of a pool.
class UIDrawCardOddsLayer : public BaseDialogLayer {
 public:
  inline static const LayerType kLayer{"UI_Lobby_DrawCard_Odds_Prefab"};
  static constexpr Extra<int> kPool{"Pool"};
  static constexpr Extra<std::string> kTips{"Tips"};

  /// `tips`: a rule on each line.
  static void Show(int pool, const std::string& tips);

  void OnEnter(const IntentPtr& intent) override;
  void OnCloseClicked() { CloseSelf(); }

 private:
  engine::Ref<DrawOddsView> Odds;
  engine::Ref<engine::Text> TipsText;

  DESCRIBE(UIDrawCardOddsLayer, BaseDialogLayer, FIELDS(Odds, TipsText), METHODS(OnCloseClicked))
};

}  // namespace Game
