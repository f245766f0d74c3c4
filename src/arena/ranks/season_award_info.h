#pragma once

#include <vector>

#include "arena/ranks/rank_des_dialog_layer.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "model/battles/new_arena_model.h"

namespace Game {

struct Cfg_RankReward_JsonData;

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
           METHODS(OnClickSeasonAward), EVENTS(Refresh, kArenaTold, Refresh, kSeasonRewardTaken))
};

/// The prize that a month of the standard ladder promises, as a picture with the rank that earns it.
class RankSeasonAwardInfo : public engine::Component {
 public:
  void Init(const std::string& month);  // "2026-12"
  void OnClickSkinAward();
  void OnRemove();

 private:
  const Cfg_RankReward_JsonData* _rankRewardCfgs = nullptr;
  int _seanMonth = -1;
  std::string _seanAwardTips;
  engine::Ref<engine::Image> ImgAward;
  engine::Ref<engine::Text> TextNeedRank;

  DESCRIBE(RankSeasonAwardInfo, engine::Component, FIELDS(ImgAward, TextNeedRank),
           METHODS(Init, OnClickSkinAward, OnRemove))
};

/// A line of rewards and what they take.
class RinkRewardInfo : public engine::Component {
 public:
  void Enter(int rewardStatus) { Object().SetActive(true); }
  void OnRemove() { Object().SetActive(false); }
  void SetViewTxtValue(const std::string& title, const std::string& content);
  /// "Coins x100, Glitter x5".
  static std::string GetWeekAwardItem(int awardID);

 private:
  engine::Ref<engine::Image> ImgAward;
  engine::Ref<engine::Text> TextTitle, TextNeedStar;

  DESCRIBE(RinkRewardInfo, engine::Component, FIELDS(ImgAward, TextTitle, TextNeedStar),
           METHODS(Enter, OnRemove, SetViewTxtValue))
};

}  // namespace Game
