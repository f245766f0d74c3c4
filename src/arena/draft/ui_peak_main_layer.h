#pragma once

#include <array>
#include <vector>

#include "arena/peak_controller.h"
#include "battle/core/battle_events.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/cards/team_lineup_model.h"
#include "ui/stack/base_layer.h"
#include "ui/tiles/common_card_simple.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Protocol {
class Peak;
}

namespace Game {

/// A draft from its first card to the battle: both players with what they have picked, and between them the
/// pool, later the lineup. The left side is the player's.
class UIPeakMainLayer : public BaseLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnDestroy() override;

 private:
  enum Kind { kHeroes, kEquips, kItems };
  struct Side {
    engine::Ref<engine::Object> head, name;
    engine::Ref<engine::Text> order;
    engine::Ref<engine::Image> badge, next;
    std::array<const std::vector<engine::Ref<engine::Object>>*, 3> places{};
    std::array<std::vector<engine::Ref<CommonCardSimple>>, 3> tiles;
    engine::Ref<PlayerAvatar> avatar;
    PlayerNameFactory::Holder player;
  };

  void FullUI();
  void ShowPlayer(Side& side, const Protocol::Peak& player, bool isFirst, const char* color);
  void SlideIn();
  void RefreshTeams();
  void RefreshTeam(Side& side, const Protocol::Peak& player);
  /// The same cards in the order of his lineup.
  void OnRsp1470();
  void OnRsp1480();
  /// The draft and its battle have gone on without him, and are over.
  void OnBattleResult();
  engine::Routine DelayRefreshStageView();
  void RefreshStageView();
  void ClearTiles();
  void OnCardMarked(int card, int user);

  engine::Ref<engine::Image> ImgBg, ImgLeftFrist, ImgRightFrist, NextLeft, NextRight;
  engine::Ref<engine::Object> TopTrans, PanelContent, PanelLeftHead, PanelRightHead, FirstHandEffect,
      MyPlayerNameRoot, EnemyPlayerNameRoot;
  engine::Ref<engine::CanvasGroup> LeftPlayerCanvasGrp, RightPlayerCanvasGrp;
  engine::Ref<engine::Text> TextLeftFrist, TextRightFrist;
  std::vector<engine::Ref<engine::Object>> LeftHeros, LeftEquips, LeftItems, RightHeros, RightEquips,
      RightItems;

  Side left_, right_;
  engine::Ref<engine::Object> stage_view_;
  int shown_stage_ = 0;
  engine::RoutineHandle delayed_;

  DESCRIBE(UIPeakMainLayer, BaseLayer,
           FIELDS(ImgBg, ImgLeftFrist, ImgRightFrist, NextLeft, NextRight, TopTrans, PanelContent,
                  PanelLeftHead, PanelRightHead, FirstHandEffect, MyPlayerNameRoot, EnemyPlayerNameRoot,
                  LeftPlayerCanvasGrp, RightPlayerCanvasGrp, TextLeftFrist, TextRightFrist, LeftHeros,
                  LeftEquips, LeftItems, RightHeros, RightEquips, RightItems),
           EVENTS(OnRsp1470, PeakController::ProtRsp1470, OnRsp1480, PeakController::ProtRsp1480,
                  RefreshTeams, PeakController::ProtRsp1471, OnCardMarked, PeakController::CardMarked,
                  OnBattleResult, PVP::RoleEvent::BattleResultEvent))
};

}  // namespace Game
