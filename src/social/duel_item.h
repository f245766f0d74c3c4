#pragma once

#include "model/battles/fighting_a_duel.h"
#include "social/moment_items.h"
#include "ui/tiles/lineup_board.h"

namespace Game {

/// A post about a battle: a challenge that waits for somebody, a battle that runs and can be watched, or one
/// that is over and can be seen again.
class UIFriendGroupFightItem : public UIFriendGroupMomentItem {
 public:
  enum class DuelStatus { Waiting = 1, SelectLineup, Fighting, End };

  void UIUpdateOnce() override;
  void UIUpdatePart() override;
  std::string GetDeleteTips() const override;
  void OnRequestDeleteMoment(const MomentModel::Moment& moment, Done callback) override;
  bool IsInteractionForbbidden() const override { return !Duel(); }
  void OnDestroy() override;

  void OnAcceptButtonClicked();
  void OnWatchButtonClicked();
  void OnViewButtonClicked();

 private:
  void ShowDuel();
  static const Protocol::FightingADuel* DuelOf(const MomentModel::Moment& moment);
  static DuelStatus StatusOf(const MomentModel::Moment& moment);
  const Protocol::FightingADuel* Duel() const { return DuelOf(_moment); }
  DuelStatus Status() const { return StatusOf(_moment); }
  /// Its record is no longer kept.
  bool IsVideoForbidden() const;
  /// Not again right away.
  static bool HasCooled(double& last);

  static constexpr double kLongAgo = -1000;
  double _clickWatchTime = kLongAgo, _clickTVTime = kLongAgo;  // of this post
  PlayerNameFactory::Holder leftNameBase_, _otherPlayerNameBase;

  engine::Ref<engine::Object> WaitingObj, FightingObj;
  engine::Ref<engine::Image> BattleTypeIcon;
  engine::Ref<engine::Text> BattleTypeTxt, WaitingTxt, BattleStateTxt, AcceptButtonTxt, WatchButtonTxt;
  engine::Ref<LineupBoard> Heros, FriendLineUpHeros;
  engine::Ref<engine::Button> AcceptButton, WatchButton;
  engine::Ref<engine::Object> ViewButton, VictoryObj, FriendVicotoryObj, LiveObj;
  engine::Ref<engine::Object> PublisherNameRoot, FightOhterPlayerNameRoot;

  DESCRIBE(UIFriendGroupFightItem, UIFriendGroupMomentItem,
           FIELDS(WaitingObj, FightingObj, BattleTypeIcon, BattleTypeTxt, WaitingTxt, BattleStateTxt,
                  AcceptButtonTxt, WatchButtonTxt, Heros, FriendLineUpHeros, AcceptButton, WatchButton,
                  ViewButton, VictoryObj, FriendVicotoryObj, LiveObj, PublisherNameRoot,
                  FightOhterPlayerNameRoot),
           METHODS(OnAcceptButtonClicked, OnWatchButtonClicked, OnViewButtonClicked))
};

}  // namespace Game
