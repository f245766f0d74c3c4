/*
 * Shows the player's place on the star road and can replay what was gained since the last visit.
 * OnEnter reads the earlier state into last_, draws the present one, which fills cur_, and stores
 * that in the bundle for the next visit. For the replay, SetStar puts the display back to last_,
 * and RefreshPlayerStar then runs it forward to cur_. Both rely on ShowStarInfo having set cur_
 * and maxLevel_.
 */
#include "lobby/panels/ui_main_ui_star_reward.h"

#include <algorithm>
#include <string>

#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_effects.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIMainUIStarReward)

namespace {

constexpr Extra<float> kProgress{"starRewardCurProgress"};
constexpr Extra<int> kLevel{"starRewardCurLevel"}, kStar{"starRewardCurStar"};
constexpr const char* kHighest = "UI_Lobby_Main_HighestLV_ICON";

using Step = Cfg_ArenaStarTotal_JsonReader::Step;

const NewArenaModel::NewArena* Road() {
  return Singleton<NewArenaModel>::Ref().newArena.get();
}

/// How much of the way from one step to the next so many stars are.
float Share(int stars, Step from, Step to) {
  // From a step at 20 stars to one at 40, 25 stars give 0.25. Missing steps or totals that don't
  // rise give 0, which also avoids a division by zero.
  if (!from || !to || to->totalStar <= from->totalStar) return 0;
  return static_cast<float>(std::max(0, stars - from->totalStar)) /
         static_cast<float>(to->totalStar - from->totalStar);
}

}  // namespace

void UIMainUIStarReward::OnEnter(const BundlePtr& bundle) {
  // Must be read before the Put below overwrites the same keys.
  if (bundle) last_ = {bundle->Get(kProgress), bundle->Get(kLevel), bundle->Get(kStar)};
  ShowClaim();
  Object().SetActive(true);
  if (bundle) bundle->Put(kProgress, cur_.progress).Put(kLevel, cur_.level).Put(kStar, cur_.star);
}

void UIMainUIStarReward::OnLeave() {
  Object().SetActive(false);
}

void UIMainUIStarReward::ShowStarInfo() {
  const auto* road = Road();
  if (!road) return;
  TxtTotalStarNum->SetText(std::to_string(road->star));
  // The level on show is one lower than the stored one: starLv 1 reads as 0.
  TxtStarLevel->SetText(std::to_string(road->starLv - 1));
  ShowReward(road->starLv);
  // Taken after ShowReward, which has just set the fill.
  cur_ = {ImgStarSlice->fill, road->starLv, road->star};
}

void UIMainUIStarReward::ShowReward(int level) {
  const Step step = Cfg_ArenaStarTotal_JsonReader::FindStep(level),
             next = Cfg_ArenaStarTotal_JsonReader::FindStep(level + 1);
  // Road() isn't checked here; the caller has to make sure that there is one.
  const Reward due = Road()->GetAvailableStarReward();
  // A reward waiting to be claimed goes before that of the next step. At the last step with
  // nothing due this is null, and the icon for the highest level is used.
  const Step shown = due ? due->cfg : next;
  // While there is a next step this is -1, which matches no level on the road, so the comparisons
  // with it fail.
  maxLevel_ = next ? -1 : level;
  if (next) {
    ImgStarSlice->fill = Share(Road()->star, step, next);
    needStarTips_ =
        Format(LanguageMgr::LanguageUI("UI_NewMainUI_Txt_NextStarAward"), next->totalStar - Road()->star);
    TxtMaxLevel->SetText("");
  } else {
    // At the last step the bar covers the way from the step before, so it is full once this step's
    // total is reached.
    ImgStarSlice->fill = Share(Road()->star, Cfg_ArenaStarTotal_JsonReader::FindStep(level - 1), step);
    needStarTips_.clear();
    TxtTotalStarNum->SetText("");
    TxtMaxLevel->SetText(LanguageMgr::LanguageUI("UI_StarReward_MaxLevelTips"));
  }
  AwardNumObj->SetActive(next != nullptr);
  ImgStar->Object().SetActive(next != nullptr);
  TxtAwardNum->SetText(shown ? shown->awardName() : "");
  const std::string icon = shown ? shown->awardIcon : LoadConfigMgr::GetResourceCode(kHighest);
  ImgAward->Object().SetActive(!icon.empty());
  if (!icon.empty()) SetPicture(ImgAward, icon);
}

void UIMainUIStarReward::ShowClaim() {
  if (!Road()) return;
  ShowStarInfo();
  const Reward due = Road()->GetAvailableStarReward();
  // needStarTips_ has just been written through ShowStarInfo; at the last step it is empty.
  TxtTitle->SetText(due ? LanguageMgr::LanguageUI("UI_NewMainUI_Txt_AvailabStarAward") : needStarTips_);
  MarkClaim(due);
}

void UIMainUIStarReward::MarkClaim(const Reward& reward) {
  RedPointController::CreateRedPoint(BattlePassRedPointTran.Get(), RedPointType::Img, reward ? 1 : 0);
  AwardEffect->SetActive(reward != nullptr);
}

// ---------------------------------------------------------------- what was won

void UIMainUIStarReward::SetStar() {
  const auto* road = Road();
  if (!road) return;
  // Level 0 means no earlier visit is known. The model's previous level and stars stand in, and
  // the progress is worked out from them.
  if (last_.level == 0) {
    last_ = {0, road->lastStarLv, road->lastStar};
    last_.progress = Share(last_.star, Cfg_ArenaStarTotal_JsonReader::FindStep(last_.level),
                           Cfg_ArenaStarTotal_JsonReader::FindStep(last_.level + 1));
  }
  ImgStarSlice->fill = last_.progress;
  // At the last step ShowReward has emptied this text, and it stays empty.
  if (maxLevel_ != cur_.level) TxtTotalStarNum->SetText(std::to_string(last_.star));
  ShowLevel(last_.level);
}

void UIMainUIStarReward::ShowLevel(int level) {
  TxtStarLevel->SetText(std::to_string(level - 1));
  const Reward due = Road() ? Road()->GetAvailableStarReward() : nullptr;
  // The claim is marked once the level on show has reached the reward's own, so during the replay
  // it lights up as that level is passed.
  MarkClaim(due && level >= due->cfg->lv ? due : nullptr);
}

void UIMainUIStarReward::RefreshPlayerStar(float seconds, int stars) {
  if (maxLevel_ != cur_.level)
    TxtTotalStarNum->Object().GetOrAdd<UINumberAnim>().Do(TxtTotalStarNum.Get(), seconds, stars);
  PlayProgress(seconds);
}

void UIMainUIStarReward::PlayProgress(float seconds) {
  constexpr float kSwell = 0.3f;
  const int gained = cur_.level - last_.level;
  // There is nothing to play if the bar was already at the last step or the level has dropped.
  if (last_.level == maxLevel_ || gained < 0) return;
  // The time is shared evenly: two levels gained in 3 seconds make two full bars and the
  // remainder, 1 second each.
  const float step = seconds / static_cast<float>(gained + 1);
  // These helpers capture locals by reference and are used up within this call; the callbacks
  // below run later and capture just the object.
  const auto fill = [&](float to) {
    return engine::FillTo(*ImgStarSlice, to, step).SetEase(engine::Ease::Linear);
  };
  const auto scale = [&](float to) {
    return engine::ScaleTo(TxtStarLevel->Object(), to, kSwell).SetEase(engine::Ease::InOutExpo);
  };
  passed_ = 0;
  for (int i = 0; i < gained; ++i) {
    const float begin = step * static_cast<float>(i), end = begin + step;
    engine::Sequence level;
    level.Insert(begin, fill(1)).Insert(end, scale(1.5f)).Insert(end + kSwell, scale(1));
    level.CallAt(end, this, [this] {
      // Switching it off and on starts the effect anew for the next level.
      LevelUpVfx->SetActive(false);
      LevelUpVfx->SetActive(true);
      // The count is a member because the callbacks share it after this method has returned. From
      // level 3 with two gained, they show 4 and then 5.
      ShowLevel(last_.level + ++passed_);
    });
  }
  engine::Sequence rest;
  rest.Wait(step * static_cast<float>(gained));
  // After a level gained, the last stretch starts from an empty bar; without one it goes on from
  // last_.progress.
  if (gained > 0) rest.Then(this, [this] { ImgStarSlice->fill = 0; });
  rest.Append(fill(cur_.progress));
  rest.OnComplete(this, [this] { ShowLevel(last_.level + passed_); });
}

void UIMainUIStarReward::OnClickEnterStarRewarLayer() {
  LayerManager::ShowLayer(LayerType::UI_Lobby_Career_Prefab, LayerKind::Screen);
}

}  // namespace Game
