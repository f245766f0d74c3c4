#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/fighting_a_duel.h"
#include "ui/tiles/player_name.h"

namespace Protocol {
class BattleRecord;
class BattleRecordLineup;
}  // namespace Protocol

namespace Game {

/// A finished battle as one of its players sees it: how it ended, both lineups, and its record to watch.
class UIBattleProfileItem : public engine::Component {
 public:
  void Show(const Protocol::BattleRecord& record, int userId);
  /// Gives back what it has borrowed.
  void Reset();

  void OnPlayVideoButtonClicked();
  void OnDestroy() override { Reset(); }

  /// The name of a battle type; empty for those without one.
  static std::string MatchTypeText(int battleType);

 private:
  static constexpr double kLongAgo = -1e9;

  void CreateLineup(const Protocol::BattleRecordLineup& lineup, engine::Object& parent);

  int userId_ = 0;
  int time_ = 0;
  std::string tvid_;
  FightingADuelModel::Duel duel_;
  double _clickTVTime = kLongAgo;  // when he last asked for the record
  PlayerNameFactory::Holder playerNameBase_;

  engine::Color VictoryColor{1, 0.922f, 0.016f, 1}, DefeatColor{1, 0, 0, 1};  // of the result's words
  engine::Ref<engine::Image> Result;
  engine::Ref<engine::Image> Star;  // one of his heroes, as the battle has left him
  engine::Ref<engine::Text> BattleResultTxt, MatchTypeTxt, TimeTxt;
  engine::Ref<engine::Button> PlayVideoButton;
  engine::Ref<engine::Object> LeftLineupTrans, RightLineupTrans, PlayerNameRoot;

  DESCRIBE(UIBattleProfileItem, engine::Component,
           FIELDS(VictoryColor, DefeatColor, Result, Star, BattleResultTxt, MatchTypeTxt, TimeTxt,
                  PlayVideoButton, LeftLineupTrans, RightLineupTrans, PlayerNameRoot),
           METHODS(OnPlayVideoButtonClicked))
};

}  // namespace Game
