/*
 * Shows the season pass's level, experience bar, stamina and waiting rewards in the lobby, and
 * replays gains from the state of the last visit. Refresh writes the model's state to the widgets
 * and into the bundle, from which OnEnter reads it back into last_. SetProgressInfo puts last_ on
 * screen until gains are announced; OnRefreshPlayerCheese counts them in waiting_, and
 * PlayProgress works them off, moving from last_ to cur_. EndProgress makes cur_ the new last_, so
 * the next run begins where this one stopped.
 */
#include "lobby/panels/ui_main_ui_war_order.h"

#include <algorithm>

#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/task_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/player_controller.h"
#include "model/offers/active_task_model.h"
#include "shop/active_task_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UIMainUIWarOrder)

namespace {

constexpr Extra<float> kTicketProgress{"warOrderCurProgress"};
constexpr Extra<int> kTicketLevel{"warOrderCurLevel"}, kLvExp{"warOrderCurLvExp"};
constexpr const char *kFreePass = "UI_Lobby_Basic_BattlePassIcon1",
                     *kGoldPass = "UI_Lobby_Basic_BattlePassIcon2";

/// Experience beyond the last level that brings one more reward.
int ExtraSpan() {
  return LoadConfigMgr::GetGlobalInt("cheeseNumForExtraReward");
}

/// From a level to the next, or to the next reward behind the last.
int SpanAfter(int level) {
  // A zero for the next level means there is none, so the last level falls through to the span of
  // an extra reward.
  const int span = ActiveTaskModel::GetLevelUpExp(level + 1);
  return span > 0 ? span : ExtraSpan();
}

/// What the bar counts: behind the last level it begins anew with each reward.
int ExpShown(int level, int exp, int all) {
  const int extra = ExtraSpan();
  // With an extra span of 100 and 250 points in all, the bar behind the last level shows 50.
  // Testing extra > 0 first keeps the remainder from dividing by zero.
  return ActiveTaskModel::GetLevelUpExp(level + 1) == 0 && extra > 0 ? all % extra : exp;
}

float Share(int exp, int span) {
  return span > 0 ? static_cast<float>(exp) / static_cast<float>(span) : 0;
}

}  // namespace

void UIMainUIWarOrder::OnEnter(const BundlePtr& bundle) {
  bundle_ = bundle;
  // While the last visit is on show, a Refresh here would overwrite it with the present state
  // before the gains were played.
  if (isSetProgressInfo_) return;
  // Store writes the three values together, so finding the level is enough to know that the others
  // are there.
  if (bundle_ && bundle_->Has(kTicketLevel))
    last_ = {bundle_->Get(kTicketProgress), bundle_->Get(kTicketLevel), bundle_->Get(kLvExp)};
  Refresh();
}

void UIMainUIWarOrder::Refresh() {
  if (const auto& season = ActiveTasks().curActive) SetLevel(season->level, season->lvExp);
  RefreshCheese();
  RefreshMarks();
  Store();
  RefreshPassIcon();
}

void UIMainUIWarOrder::Store() {
  if (bundle_)
    bundle_->Put(kTicketProgress, cur_.progress).Put(kTicketLevel, cur_.level).Put(kLvExp, cur_.lvExp);
}

void UIMainUIWarOrder::SetLevel(int level, int exp) {
  maxLv_ = -1;
  int span = ActiveTaskModel::GetLevelUpExp(level + 1);
  // Without a next level the exp argument gives way to the remainder of all experience. If there
  // is no extra span either, the full total is shown and Share leaves the bar empty.
  if (span == 0) {
    span = ExtraSpan();
    maxLv_ = level;
    const int all = ActiveTasks().curActive ? ActiveTasks().curActive->allExp : 0;
    exp = span > 0 ? all % span : all;
  }
  TextLevel->SetText(std::to_string(level));
  TextExp->SetText(std::to_string(exp));
  TextExpSpan->SetText(Format("/{0}", span));
  TextMaxLevel->SetText("");
  cur_ = {Share(exp, span), level, exp};
  ImgProgress->fill = cur_.progress;
  const auto* next = ActiveTasks().FindLevelReward(level + 1, ActiveTaskModel::AwardType::Normal);
  TextNext->SetText(next ? Format(LanguageMgr::LanguageUI("UI_Lobby_Pass_Next"), level, next->awardDesc())
                         : "");
  ExtraAwardObj->SetActive(maxLv_ != -1);
  LevelObj->SetActive(maxLv_ == -1);
}

void UIMainUIWarOrder::RefreshCheese() {
  TextCheese->SetText(Singleton<PlayerController>::Ref().GetCheeseString());
}

void UIMainUIWarOrder::SetRedPointShow(int upToLevel) {
  const int count = ActiveTasks().GetRedPointNum(upToLevel);
  RedPointController::CreateRedPoint(RedPointTran.Get(), RedPointType::Img, count);
  GlowObj->SetActive(count > 0);
  TextRewards->SetText(count > 0 ? Format(LanguageMgr::LanguageUI("UI_Lobby_Pass_Take"), count)
                                 : LanguageMgr::LanguageUI("UI_Lobby_Pass_Play"));
  TextRewards->color =
      count > 0 ? engine::Color(1, 0.776f, 0.31f, 1) : engine::Color(0.663f, 0.776f, 0.761f, 1);
}

void UIMainUIWarOrder::RefreshPassIcon() {
  const bool paid = ActiveTasks().IsPaid();
  const std::string path = LoadConfigMgr::GetResourceCode(paid ? kGoldPass : kFreePass);
  // The path doubles as the mark of what is shown: while it is unchanged, neither the picture nor
  // the title is set again.
  if (path == path_) return;
  path_ = path;
  SetPicture(ImgPassIcon, path);
  TextTitle->SetText(LanguageMgr::LanguageUI(paid ? "UI_Lobby_BattlePass_Prefab_10" : "UI_BattlePass_Free"));
}

// ---------------------------------------------------------------- what was won

void UIMainUIWarOrder::SetProgressInfo() {
  if (std::exchange(isSetProgressInfo_, true)) return;
  // Level 0 is the default, left when no earlier state was read, so the model's own last values
  // stand in. Progress may stay 0 because the fill is worked out from lvExp below.
  if (const auto& season = ActiveTasks().curActive; season && last_.level == 0)
    last_ = {0, season->lastLevel, ExpShown(season->lastLevel, season->lastLvExp, season->lastAllExp)};
  const int span = SpanAfter(last_.level);
  TextExp->SetText(std::to_string(last_.lvExp));
  TextExpSpan->SetText(Format("/{0}", span));
  TextLevel->SetText(std::to_string(last_.level));
  ImgProgress->fill = Share(last_.lvExp, span);
  // At level 0 the subtraction gives -1, which would count all rewards, hence the floor of 0.
  SetRedPointShow(std::max(0, last_.level - 1));
  constexpr float kLongest = 3;  // until something flies here; what was announced may not come
  Invoke("ShowNow", kLongest, 0, [this] {
    // A running animation clears the flag itself in EndProgress. Otherwise the present state comes
    // up now, without animation, and becomes the last one.
    if (isPlaying_ || !std::exchange(isSetProgressInfo_, false)) return;
    Refresh();
    last_ = cur_;
  });
}

void UIMainUIWarOrder::OnEnable() {
  // A screen has covered the lobby: what was playing has ended there, what arrived meanwhile still waits.
  if (isPlaying_) {
    engine::KillTweens(TextLevel->Object());
    TextLevel->Object().SetLocalScale(1);
    EndProgress();
  }
  isPlaying_ = waiting_ > 0;
  if (isPlaying_) Run(PlayProgress());
}

void UIMainUIWarOrder::OnRefreshPlayerCheese() {
  // Counted before the early return: a running routine finds the new gain in its loop, and
  // OnEnable serves an object that was inactive.
  ++waiting_;
  if (isPlaying_ || !Object().Active()) return;
  isPlaying_ = true;
  Run(PlayProgress());
}

engine::Routine UIMainUIWarOrder::PlayProgress() {
  while (waiting_ > 0) {
    --waiting_;
    // Where the model stands by now; the bar still shows the last visit.
    const Shown before = last_;
    if (ActiveTasks().curActive) {
      const ActiveTaskModel::Active& season = *ActiveTasks().curActive;
      const int extra = ExtraSpan();
      const bool beyond = ActiveTaskModel::GetLevelUpExp(season.level + 1) == 0;
      const int exp = ExpShown(season.level, season.lvExp, season.allExp);
      cur_ = {Share(exp, SpanAfter(season.level)), season.level, exp};
      maxLv_ = beyond ? season.level : -1;
      int steps = cur_.level - before.level;
      // On the last level the level number no longer rises, so the steps are the extra rewards
      // crossed. With a span of 100 and experience going from 250 to 420, (50 + 170) / 100 gives 2
      // full bars, and the rest fills to 20.
      if (before.level == maxLv_)
        steps = extra > 0 ? (season.lastAllExp % extra + season.allExp - season.lastAllExp) / extra : 0;
      const engine::Ref counter = TextExp->Object().GetOrAdd<UINumberAnim>();
      for (int passed = 0; passed < steps; ++passed) {
        counter->Do(TextExp.Get(), kFillSeconds, SpanAfter(before.level + passed));
        co_await engine::FillTo(*ImgProgress, 1, kFillSeconds).SetEase(engine::Ease::Linear);
        engine::ScaleTo(TextLevel->Object(), 1.5f, 0.3f).SetEase(engine::Ease::InOutExpo);
        co_await engine::Seconds(0.2f);
        LevelUpEffect->SetActive(false);
        LevelUpEffect->SetActive(true);
        co_await engine::Seconds(0.1f);
        co_await engine::ScaleTo(TextLevel->Object(), 1, 0.3f).SetEase(engine::Ease::InOutExpo);
        ImgProgress->fill = 0;
        TextExp->SetText("0");
        // Capped at the current level, since extra rewards fill the bar again without raising it.
        PlayLvUpAnim(std::min(before.level + passed + 1, cur_.level));
        // The pauses and the shrinking take 0.6 s and the fill 0.35 s, so 0.05 s is left to make
        // each step last one second.
        co_await engine::Seconds(kStepSeconds - kFillSeconds - 0.6f);
      }
      counter->Do(TextExp.Get(), kFillSeconds, cur_.lvExp);
      co_await engine::FillTo(*ImgProgress, cur_.progress, kFillSeconds).SetEase(engine::Ease::Linear);
    }
    EndProgress();
  }
  isPlaying_ = false;
}

void UIMainUIWarOrder::EndProgress() {
  // Taken before Refresh, which computes cur_ anew from the model; last_ must keep the state that
  // was played to, so that a waiting gain starts from there.
  last_ = cur_;
  isSetProgressInfo_ = false;
  Refresh();
  DropSortingOrder();
}

void UIMainUIWarOrder::PlayLvUpAnim(int lv) {
  TextLevel->SetText(std::to_string(lv));
  TextExpSpan->SetText(Format("/{0}", SpanAfter(lv)));
  SetRedPointShow(lv);
}

// ---------------------------------------------------------------- its place

void UIMainUIWarOrder::UpSortingOrder(int sortingOrder) {
  auto* canvas = Get<engine::Canvas>();
  if (!canvas) return;
  ++sortingOrderNum_;
  // A reset still pending from an earlier drop would lower the panel under the new flight.
  CancelInvoke("ResetSortingOrder");
  canvas->override_sorting = true;
  canvas->sorting_order = sortingOrder;
}

void UIMainUIWarOrder::DropSortingOrder() {
  // Two lifts need two drops: the first leaves 1 and returns. At 0 there is nothing to undo, as
  // EndProgress also runs when nobody raised the panel.
  if (sortingOrderNum_ == 0 || --sortingOrderNum_ > 0) return;
  Invoke("ResetSortingOrder", 1, 0, [this] {
    if (auto* canvas = Get<engine::Canvas>()) canvas->override_sorting = false;
  });
}

// ---------------------------------------------------------------- doors

void UIMainUIWarOrder::OnClickEnterWarOrderLayer() {
  ActiveTaskController::ShowWarOrderLayer();
}

void UIMainUIWarOrder::OnShowCheeseTips() {
  const auto* stamina = Cfg_Item_JsonReader::GetConfig(Constant::CheeseItemId);
  std::string words = Singleton<PlayerController>::Ref().GetCheeseTipsInfo();
  if (words.empty() && stamina) words = stamina->itemDesc();
  UITools::ShowItemTips(stamina ? stamina->itemName() : "", words, 1);
}

}  // namespace Game
