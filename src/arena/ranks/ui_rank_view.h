#pragma once

#include "arena/ranks/rank_board.h"
#include "model/cards/card_model.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// Who has the most stars with a card: a tab of its details.
class UIRankView : public UIView<UIRankView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UI_Lobby_Rank_View;

  void OnEnter(const BundlePtr& bundle) override;

 private:
  int _lastId = 0;
  engine::Ref<RankBoard> Board;
  engine::Ref<engine::Text> TextCardName;

  DESCRIBE(UIRankView, IUIView, FIELDS(Board, TextCardName))
};

}  // namespace Game
