/*
 * Declares the result screen and the small component that plays its entrance and unlocks the way
 * on. UxBattleResultLayer starts with OnEnter and is then driven by the animations, which call its
 * public methods; the private part turns the server's GameResult into the numbers that they show.
 * The gains and levels in the fields mean something only once InitData has run, which happens just
 * for battles with rewards. OnExit leads on to the next screen.
 */
#pragma once

#include <any>
#include <string>
#include <vector>

#include "battle/core/battle_types.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/parts/ui_effects.h"
#include "ui/stack/base_layer.h"

namespace Protocol {
class GameResult;
}

namespace Game {

/// How a victory or a defeat enters. The way on opens when it has ended.
class UI_Battle_Result_WinFailAnim : public engine::Component {
 public:
  void Start() override;
  void PlayShortAnim();
  void PlayLongAnim();  // makes room for the rewards
  void PlayAnimFinish();

 private:
  engine::Ref<engine::Button> BtnTouchClose;
  // Never goes back to false, so one finished entrance opens the button for good.
  bool finished_ = false;

  DESCRIBE(UI_Battle_Result_WinFailAnim, engine::Component, FIELDS(BtnTouchClose), METHODS(PlayAnimFinish))
};

/// The first screen after a battle: the applause, and what it has earned. What comes next depends on the kind
/// of battle.
class UxBattleResultLayer : public BaseDialogLayer {
 public:
  // Whoever opens the screen puts these into the intent's extras; without extras OnEnter stops
  // early.
  static constexpr Extra<int> BattleTypeKey{"BattleType"};
  static constexpr Extra<bool> IsWinKey{"IsWin"};
  static constexpr const char* ResultExternDataKey = "ResultExternData";  // a std::any
  static constexpr const char* WEEKLY_EXP_LIMIT_CONFIG_FIELD = "cheeseWeeklyLimit";

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;
  void OnClickClose();
  UI_Battle_Result_WinFailAnim* GetWinFailAnim() const;

  // Called by the animations, at the moments that they set.
  void FullRewardInfo();
  // Sets the same trigger as FullRewardInfo, without writing the kills anew.
  void ShowLvProgress() { PlayCheeseAnim(); }
  void AnimShowLineA();
  void AnimShowLineB();
  void AnimShowLineC();
  void PlayRewardAnim();
  // Shows the pool as it was before the bonus; PlayRewardAnim then counts to what is left, so this
  // comes first.
  void DelayShowTriplePoolReward();
  void PlayLvProgressAnim();

 private:
  void ShowHeroes();
  bool HasRewards() const;
  void InitData(const Protocol::GameResult& result);
  void ShowRewards();
  void PlayCheeseAnim();
  // The second run of the bar, for the bonus. It starts from curLvProgress_, so PlayLvProgressAnim
  // must have ended.
  void PlayCheeseAnimFinish();
  void CountWithSound(UINumberAnim& anim, engine::Text& text, int total, const char* loop, const char* end);
  engine::Sequence PlayLvUpAnim();
  engine::Routine DelayShowRewards();
  // Borrowed from Battle().battleResult, which keeps it; null when there is no result.
  const Protocol::GameResult* Result() const;

  engine::Ref<engine::Object> WinRoot, FailedRoot, PanelRewardInfo, TriplePoolObj, GoldenPassObj, FirstWinObj,
      DiffictBattleObj, ExpObj, MaxExpObj, HeroesRoot;
  engine::Ref<UI_Battle_Result_WinFailAnim> Win_UI_Battle_Result_WinFailAnim,
      Failed_UI_Battle_Result_WinFailAnim;
  engine::Ref<engine::Image> ImgProgress, ImgLvBg, ImgLvUpFx;
  engine::Ref<engine::Text> TextExpKillText, TextGoldResult, TextExpKill, TextExpCheese, TextExpTotal,
      TextGoldTotal, BattlePassTxt, TriplePoolTxt, GoldenPassAddValue, FirstWinAddValue, DiffictAddGoldTxt,
      TextLv;
  engine::Ref<UINumberAnim> AnimTextGoldResult, AnimTextExpKill, AnimTextExpCheese, AnimTextExpTotal,
      AnimTextGoldTotal, BattlePassNumAnim, TriplePoolNumAnim, AnimTextGoldenPass, AnimTextGoldStyle,
      AnimDiffictBattleAnim;

  float ShowGameResultInfoDelayTime = 1;
  float AnimTime = 1;
  // Seconds taken off the counting sound against the number; keep it below AnimTime, or the loop
  // gets no time to play.
  float soundInterval = 0.062f;
  // Seconds: playTime1 for filling the bar to its end, playTime2 for the climb to a new mark.
  float playTime1 = 0.35f, playTime2 = 0.5f;

  PVP::BattleType battleType_ = PVP::BattleType::Training;
  bool isWin_ = false;
  std::any resultExternData_;
  // Of the season pass: before the battle, with what it earned, and with the bonus on top.
  int lastLv_ = 0, curLv_ = 0, cheeseLv_ = 0;
  // Shares of the bar, where 1 is full; a value no larger than the one before it, though
  // experience came, means that a level was passed.
  float lastLvProgress_ = 0, curLvProgress_ = 0, cheeseLvProgress_ = 0;
  bool isCheese_ = false;
  int expA_ = 0, expB_ = 0;

  DESCRIBE(UxBattleResultLayer, BaseDialogLayer,
           FIELDS(WinRoot, FailedRoot, PanelRewardInfo, Win_UI_Battle_Result_WinFailAnim,
                  Failed_UI_Battle_Result_WinFailAnim, HeroesRoot, ImgProgress, ImgLvBg, ImgLvUpFx,
                  TriplePoolObj, GoldenPassObj, FirstWinObj, DiffictBattleObj, ExpObj, MaxExpObj,
                  TextExpKillText, TextGoldResult, TextExpKill, TextExpCheese, TextExpTotal, TextGoldTotal,
                  TriplePoolTxt, GoldenPassAddValue, FirstWinAddValue, DiffictAddGoldTxt, TextLv,
                  AnimTextGoldResult, AnimTextExpKill, AnimTextExpCheese, AnimTextExpTotal, AnimTextGoldTotal,
                  AnimTextGoldenPass, AnimTextGoldStyle, AnimDiffictBattleAnim, ShowGameResultInfoDelayTime,
                  AnimTime, soundInterval, playTime1, playTime2),
           OPTIONAL(BattlePassTxt, BattlePassNumAnim, TriplePoolNumAnim),
           METHODS(OnClickClose, FullRewardInfo, ShowLvProgress, AnimShowLineA, AnimShowLineB, AnimShowLineC,
                   PlayRewardAnim, DelayShowTriplePoolReward, PlayLvProgressAnim))
};

}  // namespace Game
