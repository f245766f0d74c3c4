#pragma once

#include <string_view>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "model/battles/new_arena_model.h"
#include "model/cards/card_events.h"
#include "model/player/player_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// The star road at a glance: how many stars he has, how far the next level is, and what it brings. What was
/// won fills its bar level by level, from where it stood at the last visit.
class UIMainUIStarReward : public UIView<UIMainUIStarReward> {
 public:
  static constexpr std::string_view kViewPath = LayerType::LobbyMainStarRewardLayer;

  /// `bundle` keeps what it shows from one visit to the next.
  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;
  /// Shows what it did at the last visit, until the stars arrive.
  void SetStar();

  void OnClickEnterStarRewarLayer();

 private:
  struct Shown {
    float progress = 0;
    int level = 0, star = 0;
  };
  using Reward = std::shared_ptr<NewArenaModel::StarReward>;

  void ShowStarInfo();
  void ShowReward(int level);
  void ShowClaim();
  void MarkClaim(const Reward& reward);
  void ShowLevel(int level);
  void PlayProgress(float seconds);
  void RefreshPlayerStar(float seconds, int stars);

  engine::Ref<engine::Object> LevelUpVfx, AwardNumObj, BattlePassRedPointTran, AwardEffect;
  engine::Ref<engine::Image> ImgAward, ImgStarSlice, ImgStar;
  engine::Ref<engine::Text> TxtAwardNum, TxtTitle, TxtTotalStarNum, TxtStarLevel, TxtMaxLevel;

  Shown cur_, last_;   // now, and at the last visit
  int maxLevel_ = -1;  // the level when it is the last one
  int passed_ = 0;     // levels, of those that are being counted
  std::string needStarTips_;

  DESCRIBE(UIMainUIStarReward, IUIView,
           FIELDS(LevelUpVfx, AwardNumObj, BattlePassRedPointTran, AwardEffect, ImgAward, ImgStarSlice,
                  ImgStar, TxtAwardNum, TxtTitle, TxtTotalStarNum, TxtStarLevel, TxtMaxLevel),
           METHODS(OnClickEnterStarRewarLayer),
           EVENTS(ShowClaim, kStarRewardTaken, ShowClaim, kStarRewardChosen, ShowStarInfo, kStarsChanged,
                  RefreshPlayerStar, kStarsCount))
};

}  // namespace Game
