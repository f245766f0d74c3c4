/*
 * Holds the state of a dialog that replays a gain or loss of points as stars, and of the label
 * lines shown with it. OnEnter fills the scores and the rank data, the two Set methods record what
 * the next star pass has to show, and the callbacks carry on when an animation ends.
 */
#pragma once

#include <vector>

#include "battle/core/battle_types.h"
#include "engine/motion/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "model/battles/match_level_model.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Why the points of a battle are what they are.
class BattleResultExtInfo : public engine::Component {
 public:
  void Init(int lable);  // a value of response1444.lables

 private:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> TextInfo;
  int lable_ = 0;

  DESCRIBE(BattleResultExtInfo, engine::Component, FIELDS(Icon, TextInfo))
};

/// Points won or lost, star by star, and the rank that they lead to.
class UIBattleResultRankLayer : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose();
  // changeStarNum is signed: 2 lights two more stars, -1 darkens one. It is ignored while
  // isChangeRank is set.
  void SetChangeRankInfo(bool isChangeRank, int changeStarNum);
  // Only stores the start of the next pass; the stars themselves change in CreateRankStar.
  void SetAnimStar(int totalStar, int lightStar);

  // Called at the end of the animations "show" and "change".
  void PlayStarAnimCallback();
  void PlayChangeRankAnimCallback();

 private:
  using RankData = MatchLevelModel::RankData;

  void ReadPoints();
  void ShowRank(const RankData& rank);
  void ShowHero();
  void ShowChange();
  void ShowLables();
  void CreateRankStar();
  engine::Routine PlayStarAnimCo();
  engine::Routine PlayStarDartToLightCo(int from, int count);
  engine::Routine PlayStarLightToDartCo(int below, int count);
  void PlayRankChange();
  void Trigger(const char* name);

  engine::Ref<engine::Image> ImgRank, ImgRankNum, Hero, Cockade, Sun, Ribbon, ChangeStar;
  engine::Ref<engine::Text> TextRankName, TextStarNum, TextChange;
  engine::Ref<engine::Object> TranScore, RankStarPrefab, HightStar, Change, lableParent;
  engine::Vec2 Center{0};
  // A value above 7 has no effect, as the table of angles ends there.
  int MaxStar = 7;
  float R = 100;

  // Made in OnEnter and used again for the second rank; a hidden star is not part of the rank on
  // show.
  std::vector<engine::Ref<engine::Animator>> stars_;
  PVP::BattleType battleType_ = PVP::BattleType::None;
  int lastScore_ = 0, score_ = 0;
  RankData lastRankData_, curRankData_;
  // isChangeRank_ falls back to false once the new rank is shown, which ends the chain of
  // animations.
  bool isMaxRank_ = false, isChangeRank_ = false;
  int changeStarNum_ = 0, animTotalStar_ = 0, animLightStar_ = 0;

  DESCRIBE(UIBattleResultRankLayer, BaseDialogLayer,
           FIELDS(ImgRank, ImgRankNum, Hero, Cockade, Sun, Ribbon, ChangeStar, TextRankName, TextStarNum,
                  TextChange, TranScore, RankStarPrefab, HightStar, Change, lableParent, Center, MaxStar, R),
           METHODS(OnClickClose, PlayStarAnimCallback, PlayChangeRankAnimCallback))
};

}  // namespace Game
