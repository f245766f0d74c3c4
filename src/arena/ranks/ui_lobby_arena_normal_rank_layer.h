/*
 * Declares a dialog with one rank board and three toggles that choose among the modes' lists. Taps
 * reach it through the methods named in DESCRIBE, while the result of a looked-up row comes back
 * later as the event kSocialFound.
 */
#pragma once

#include "arena/ranks/rank_board.h"
#include "engine/ui/toggle.h"
#include "foundation/extra.h"
#include "model/people/social_events.h"
#include "model/player/player_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The rank lists of the modes.
class UILobbyArenaNormalRankLayer : public BaseDialogLayer {
 public:
  static constexpr Extra<int> kCurLobbyType{"curLobbyType"};

  void OnEnter(const IntentPtr& intent) override;
  void OnClickRankType(engine::Toggle* toggle);
  void OnClose() { CloseSelf(); }

 private:
  /// A tapped row has been looked up.
  void OnSearchSocialEvent(engine::Args found);
  void LockUnless(engine::Toggle& toggle, PlayerModel::FunctionType function);
  void OnClickLocked();

  // The three toggles share this single board instead of having one each.
  engine::Ref<RankBoard> Board;
  engine::Ref<engine::Toggle> ToggleStandard, ToggleArena, ToggleRank;

  DESCRIBE(UILobbyArenaNormalRankLayer, BaseDialogLayer,
           FIELDS(Board, ToggleStandard, ToggleArena, ToggleRank), METHODS(OnClickRankType, OnClose),
           EVENTS(OnSearchSocialEvent, kSocialFound))
};

}  // namespace Game
