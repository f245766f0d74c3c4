#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/parts/curve_adapt.h"

namespace Game {

/// One star, which can appear and fade.
class SingleStar : public engine::Component {
 public:
  enum class State { None, AddAnim, ReduceAnim };

  void Light(State how);
  /// Only its socket stays.
  void PutOut();

  void Awake() override;
  void OnEnable() override { Refresh(); }
  void OnDisable() override;

 private:
  void Refresh();

  engine::Ref<engine::Image> Star, StarBg;
  engine::Ref<engine::Object> StarEffectRoot;  // sparkles when it has appeared
  engine::Ref<TransformAnimation> AddStarAnim;
  engine::Ref<Tools::Common::ColorAnimation> ReduceStarAnim;
  State state_ = State::None;

  DESCRIBE(SingleStar, engine::Component, FIELDS(Star, StarBg),
           OPTIONAL(StarEffectRoot, AddStarAnim, ReduceStarAnim))
};

/// A rank's stars on an arc. Beyond the last rank they are only counted.
class StarInfo : public engine::Component {
 public:
  int StarNum = 0;
  bool IsFullRank = false;

  /// How the last star comes or goes.
  void Refresh(SingleStar::State animState);
  /// Follows the two numbers above.
  void Update() override;

 private:
  void Place();

  int StarNumMax = 5;
  float singleStarAngle = 30, radiusOffset = 199;  // degrees between two stars, and how far out they stand
  std::vector<engine::Ref<SingleStar>> StarList;
  engine::Ref<engine::Text> TextFullRankLvNum;
  engine::Ref<engine::Object> NormalStarRoot, FullRankLvStarRoot;
  int shownNum_ = -1;
  bool shownFull_ = false;

  DESCRIBE(StarInfo, engine::Component,
           FIELDS(StarNum, IsFullRank, StarNumMax, singleStarAngle, radiusOffset, StarList, TextFullRankLvNum,
                  NormalStarRoot, FullRankLvStarRoot))
};

}  // namespace Game
