#pragma once

#include <vector>

#include "arena/ranks/rank_des_dialog_layer.h"
#include "engine/ui/text.h"
#include "model/arena_events.h"
#include "model/new_arena_model.h"

namespace Game {

/// The prize of the season that has ended: a parcel on two strings in the lobby, until it is taken.
class SeasonAwardInfo : public engine::Component {
 public:
  void Start() override { Refresh(); }
  void OnClickSeasonAward();

 private:
  struct Prize {
    int battleType = 0;  // 0: none waits
    int month = 0;
    std::string rank;
    std::vector<NewArenaModel::DuelRewardItem> items;
  };
  static Prize Find();
  void Refresh();
  void Drop();
  engine::Routine PullUp();

  engine::Ref<engine::Object> Parcel;
  std::vector<engine::Ref<engine::Object>> Lanterns;  // hang there otherwise
  engine::Ref<engine::Text> TextTitle, TextSeason;
  std::vector<engine::Ref<UIShowRankRewardIconTips>> AwardObj;
  int _battleType = 0;  // of the prize that hangs there
  float home_ = 0;
  engine::RoutineHandle leaves_;

  DESCRIBE(SeasonAwardInfo, engine::Component, FIELDS(Parcel, Lanterns, TextTitle, TextSeason, AwardObj),
           METHODS(OnClickSeasonAward),
           EVENTS(Refresh, kArenaTold, Refresh, kSeasonRewardTaken))
};

}  // namespace Game
