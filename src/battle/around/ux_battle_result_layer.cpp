/*
 * Runs the screen that follows a battle, from the entrance to the choice of the next screen.
 * OnEnter reads the outcome from the intent, poses the heroes and, if the battle pays rewards,
 * lets InitData work out levels and gains before a delayed routine opens the reward panel. From
 * there the animations lead: they call the AnimShowLine and progress methods at their moments, and
 * these read the numbers that InitData left in the fields. OnExit then uses the battle type to
 * open what comes next.
 */
#include "battle/around/ux_battle_result_layer.h"

#include <algorithm>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "engine/core/world.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/offers/active_task_model.h"
#include "model/player/item_model.h"
#include "model/player/reports.h"
#include "model/player/teacher.h"
#include "model/player/tutorial_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UI_Battle_Result_WinFailAnim)
DESCRIBED(UxBattleResultLayer)

namespace {

constexpr const char* kExpRises = "CheeseRaise";
constexpr const char* kExpRisen = "CheeseRaiseEnd";
constexpr const char* kGoldRises = "GoldCoinRaise";
constexpr const char* kGoldRisen = "GoldCoinRaiseEnd";

/// None when the replay has shown nobody of them fall.
PVP::RolePtr LastToFall(const PVP::Team& team) {
  // Falls is read from front to back and each match overwrites the one before, so the latest fall
  // of this team remains.
  PVP::RolePtr last;
  for (const PVP::Fall& fall : Battle().Falls)
    if (const PVP::RolePtr hero = Battle().GetRole(fall.cellid); hero && hero->TeamId == team.TeamId)
      last = hero;
  return last;
}

/// Of the bonus pool that is left.
int PoolCount() {
  const auto* pool = Singleton<ItemModel>::Ref().GetItem(Constant::CheeseItemId);
  return pool ? pool->num : 0;
}

/// The server has counted on already.
void LogAct(int position) {
  ReportTutorialStep(position, Singleton<TutorialModel>::Ref().CurTutorialLevel() - 1);
}

// Lets a layout leave a part out: an unset reference is skipped.
void Show(const engine::Ref<engine::Object>& object, bool show) {
  if (object) object->SetActive(show);
}

}  // namespace

void UI_Battle_Result_WinFailAnim::Start() {
  // Copies the flag instead of writing false, since PlayAnimFinish may have run before Start and
  // the button must then stay open.
  BtnTouchClose->interactable = finished_;
}

void UI_Battle_Result_WinFailAnim::PlayShortAnim() {
  if (auto* animator = Get<engine::Animator>()) animator->SetTrigger("PlayShortAnim");
}

void UI_Battle_Result_WinFailAnim::PlayLongAnim() {
  if (auto* animator = Get<engine::Animator>()) animator->SetTrigger("PlayLongAnim");
}

void UI_Battle_Result_WinFailAnim::PlayAnimFinish() {
  finished_ = true;
  BtnTouchClose->interactable = true;
}

void UxBattleResultLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // A replay's speed must not last into this screen, so it is reset even when the intent brings no
  // extras and the rest is skipped.
  if (Battle().IsTv) engine::World::Get().Time.scale = 1;
  if (!intent->GetExtras()) return;
  battleType_ = static_cast<PVP::BattleType>(intent->Extras().Get(BattleTypeKey));
  isWin_ = intent->Extras().Get(IsWinKey);
  // The data is taken over only when it arrives as a std::any; otherwise resultExternData_ stays
  // as it is. OnExit hands it to the teacher.
  if (const auto* extra = std::get_if<std::any>(&intent->Extras().GetObject(ResultExternDataKey).Data()))
    resultExternData_ = *extra;

  FmodComponent::StopBGM();
  Show(WinRoot, isWin_);
  Show(FailedRoot, !isWin_);
  AudioMgr::PlayEffect(isWin_ ? "FightVictory" : "FightFail");
  if (battleType_ == PVP::BattleType::PVPTutorial) LogAct(isWin_ ? 7 : 8);
  if (battleType_ == PVP::BattleType::PVPTutorial && isWin_) {
    constexpr float kUntilTheApplause = 0.8f;
    Invoke("owl", kUntilTheApplause, 0, [] { Teacher::Get().Applaud(); });
  }
  ShowHeroes();

  Show(PanelRewardInfo, false);
  UI_Battle_Result_WinFailAnim* entrance = GetWinFailAnim();
  if (HasRewards()) {
    if (entrance) entrance->PlayLongAnim();
    // Must come before the routine starts, because the animations count up to the numbers set
    // here.
    InitData(*Result());
    Run(DelayShowRewards());
  } else if (entrance) {
    entrance->PlayShortAnim();
  }
}

UI_Battle_Result_WinFailAnim* UxBattleResultLayer::GetWinFailAnim() const {
  return (isWin_ ? Win_UI_Battle_Result_WinFailAnim : Failed_UI_Battle_Result_WinFailAnim).Get();
}

const Protocol::GameResult* UxBattleResultLayer::Result() const {
  return Battle().battleResult.GameResult.get();
}

// A replay or a watched battle shows no rewards, and of the kinds of battle only these four do.
// OnEnter relies on a true answer to mean that Result() exists.
bool UxBattleResultLayer::HasRewards() const {
  if (!Result() || Battle().IsTv || Battle().IsWatch) return false;
  return battleType_ == PVP::BattleType::Training || battleType_ == PVP::BattleType::Standard ||
         battleType_ == PVP::BattleType::Peak || battleType_ == PVP::BattleType::Ranking;
}

void UxBattleResultLayer::ShowHeroes() {
  if (!HeroesRoot) return;
  const PVP::TeamPtr team = Battle().GetMyTeam();
  // When all have fallen, the last one gets up again and faces the house.
  const bool is_anyone_left = team && std::ranges::any_of(team->Roles, [](const PVP::RolePtr& hero) {
                                return hero && hero->IsAlive();
                              });
  const PVP::RolePtr last = team ? LastToFall(*team) : nullptr;
  // The last places are those in the middle: few heroes stand there, together.
  const auto places = HeroesRoot->Children();
  // Heroes fill the places from the back: with 5 places and 2 heroes first is 3, so place 3 gets
  // role 0 and place 4 role 1. Heroes beyond the number of places are left out.
  const size_t first = places.size() - (team ? std::min(team->Roles.size(), places.size()) : 0);
  const auto middle = [&](size_t from) {
    float sum = 0;
    for (size_t i = from; i < places.size(); ++i) sum += places[i]->AnchoredPosition().x;
    return sum / static_cast<float>(std::max<size_t>(places.size() - from, 1));
  };
  // Brings the centre of the used places to the centre of all. With places at -300, 300, -100 and
  // 100 and one hero, the centres are 0 and 100, so everything moves by -100 and the hero stands
  // at 0. The shift adds to the present position, so a second run would move them again.
  const engine::Vec2 aside(middle(0) - middle(first), 0);
  for (size_t i = 0; i < places.size(); ++i) {
    engine::Object* place = places[i];
    auto* picture = place->GetBelow<engine::Image>(true);
    const PVP::RolePtr hero = i < first ? nullptr : team->Roles[i - first];
    // With nobody alive one hero still stands: the last to fall, or the one in the last place if
    // no fall is known.
    const bool gets_up = !is_anyone_left && (last ? hero == last : i + 1 == places.size());
    place->SetAnchoredPosition(place->AnchoredPosition() + aside);
    place->SetActive(hero != nullptr);
    if (!hero || !picture || !hero->Cfg) continue;
    picture->sprite = UITools::LoadObject<engine::Sprite>(
        InMood(FigureOf(hero->Cfg->GetPeakPortrait(hero->Skin())), isWin_ ? Mood::Triumphant : Mood::Hurt));
    // After a defeat the fallen stay the letters they became.
    const bool stands = isWin_ || hero->IsAlive() || gets_up;
    picture->Object().SetActive(stands);
    if (engine::Object* letter = place->Find("Letter")) letter->SetActive(!stands);
  }
}

// In each pair the first number is the total that gives the level and the second is the gain:
// expA_ from the battle, expB_ from the bonus. Without a pair level and gain stay 0.
void UxBattleResultLayer::InitData(const Protocol::GameResult& result) {
  const BattleResult& before = Battle().battleResult;
  for (const auto& [total, gained] : result.excas()) {
    curLv_ = ActiveTaskModel::GetLevelFromExp(total);
    expA_ = gained;
  }
  for (const auto& [total, gained] : result.incas()) {
    cheeseLv_ = ActiveTaskModel::GetLevelFromExp(total);
    expB_ = gained;
  }
  lastLv_ = before.lastLv;
  // exp runs on through the three stages, so their order matters: the old experience, then expA_
  // added, then expB_.
  int exp = before.lastExp;
  int need = 0;
  lastLvProgress_ = ActiveTaskModel::GetActiveProgress(lastLv_, exp, need);
  exp += expA_;
  curLvProgress_ = ActiveTaskModel::GetActiveProgress(curLv_, exp, need);
  if (expB_ > 0) {
    exp += expB_;
    cheeseLvProgress_ = ActiveTaskModel::GetActiveProgress(cheeseLv_, exp, need);
    isCheese_ = true;
  }

  const auto& season = Singleton<ActiveTaskModel>::Ref().curActive;
  const int week = season ? season->weekExp : 0;
  // weekExp is taken to hold this battle already, so its gains come off first. At 500 with gains
  // of 30 and 20 the week stood at 450: a limit of 460 still counts the battle, a limit of 450
  // shows MaxExpObj.
  const bool counts = week - expA_ - expB_ < LoadConfigMgr::GetGlobalInt(WEEKLY_EXP_LIMIT_CONFIG_FIELD);
  Show(ExpObj, counts);
  Show(MaxExpObj, !counts);
  Show(GoldenPassObj, result.goldenpassgold() > 0);
  Show(FirstWinObj, result.firstwingold() > 0);
  Show(DiffictBattleObj, result.battlebonusgold() > 0);
  if (ImgProgress) ImgProgress->fill = lastLvProgress_;
  if (TextLv) TextLv->SetText(std::to_string(std::max(lastLv_, 1)));
}

engine::Routine UxBattleResultLayer::DelayShowRewards() {
  co_await engine::Seconds(ShowGameResultInfoDelayTime);
  Show(PanelRewardInfo, true);
  FullRewardInfo();
}

void UxBattleResultLayer::FullRewardInfo() {
  ShowRewards();
  PlayCheeseAnim();
}

void UxBattleResultLayer::ShowRewards() {
  if (Result())
    TextExpKillText->SetText(
        Format(LanguageMgr::LanguageUI("UI_Battle_ResultLayer_Prefab_3"), Result()->killroles()));
}

void UxBattleResultLayer::PlayCheeseAnim() {
  if (auto* animator = Get<engine::Animator>())
    animator->SetTrigger(expA_ + expB_ > 0 ? "playReward" : "playReward2");
}

void UxBattleResultLayer::AnimShowLineA() {
  if (!Result()) return;
  AnimTextGoldResult->Do(TextGoldResult.Get(), AnimTime, Result()->wingold(), true);
  AnimTextExpKill->Do(TextExpKill.Get(), AnimTime, expA_, true);
}

void UxBattleResultLayer::AnimShowLineB() {
  if (!Result()) return;
  AnimTextExpCheese->Do(TextExpCheese.Get(), AnimTime, expB_, true);
  const auto line = [&](int gold, const engine::Ref<engine::Object>& row, UINumberAnim& anim,
                        engine::Text& text) {
    if (gold <= 0) return;
    Show(row, true);
    anim.Do(&text, AnimTime, gold, true);
  };
  line(Result()->goldenpassgold(), GoldenPassObj, *AnimTextGoldenPass, *GoldenPassAddValue);
  line(Result()->firstwingold(), FirstWinObj, *AnimTextGoldStyle, *FirstWinAddValue);
  line(Result()->battlebonusgold(), DiffictBattleObj, *AnimDiffictBattleAnim, *DiffictAddGoldTxt);
  // The rows switched on above change what the panel has to lay out, so it is rebuilt once, after
  // the last of them.
  UITools::ForceRebuildLayoutImmediate(PanelRewardInfo.Get());
}

void UxBattleResultLayer::AnimShowLineC() {
  if (!Result()) return;
  const auto& result = *Result();
  // The total includes fsgold, which gets no line of its own: 100 won, 20 fsgold and 50 for the
  // first win end at 170.
  CountWithSound(*AnimTextGoldTotal, *TextGoldTotal,
                 result.wingold() + result.fsgold() + result.goldenpassgold() + result.firstwingold() +
                     result.battlebonusgold(),
                 kGoldRises, kGoldRisen);
  CountWithSound(*AnimTextExpTotal, *TextExpTotal, expA_ + expB_, kExpRises, kExpRisen);
}

void UxBattleResultLayer::CountWithSound(UINumberAnim& anim, engine::Text& text, int total, const char* loop,
                                         const char* end) {
  if (total < 1) {
    text.SetText("0");
    return;
  }
  anim.Do(&text, AnimTime, total, true);
  // The loop is given soundInterval less than the number, 0.938 of 1 second by default, and the
  // end sound follows. The lambda keeps the bare pointer, so callers must pass text that lives on,
  // such as the constants above.
  FmodComponent::PlayLoopAudioByKey(loop, AnimTime - soundInterval, this,
                                    [end] { FmodComponent::PlayAudioByKey(end); });
}

void UxBattleResultLayer::PlayRewardAnim() {
  if (BattlePassTxt && BattlePassNumAnim)
    BattlePassNumAnim->Do(BattlePassTxt.Get(), AnimTime, expA_ + expB_, true);
  if (TriplePoolNumAnim && TriplePoolNumAnim->Object().Active())
    TriplePoolNumAnim->Do(TriplePoolTxt.Get(), AnimTime, PoolCount());
}

void UxBattleResultLayer::DelayShowTriplePoolReward() {
  Show(TriplePoolObj, true);
  // PoolCount is what is left now, so adding the bonus back gives the pool before it was paid: 30
  // left and a bonus of 20 show 50, and PlayRewardAnim then counts to 30.
  if (TriplePoolTxt)
    TriplePoolTxt->SetText(std::to_string(expB_ >= 1 ? std::max(expB_ + PoolCount(), 0) : 0));
}

// Swells the level badge and lets it shrink, 0.7 seconds in all, and swaps the number at its
// largest, straight to the final level. Without the badge the sequence is empty and the bar goes
// on without a pause.
engine::Sequence UxBattleResultLayer::PlayLvUpAnim() {
  engine::Sequence pop;
  if (!ImgLvBg) return pop;
  constexpr float kHalf = 0.35f, kRays = 0.9f, kBright = 0.75f;
  pop.Append(engine::ScaleTo(ImgLvBg->Object(), 1.5f, kHalf).SetEase(engine::Ease::InOutExpo));
  pop.CallAt(kHalf, this, [this] {
    if (ImgLvUpFx) {
      ImgLvUpFx->Object().SetActive(true);
      ImgLvUpFx->color.a = kBright;  // the last level has let it fade
      engine::FadeTo(*ImgLvUpFx, 0, kRays);
    }
    if (TextLv) TextLv->SetText(std::to_string(std::max(curLv_, cheeseLv_)));
  });
  pop.Append(engine::ScaleTo(ImgLvBg->Object(), 1, kHalf).SetEase(engine::Ease::OutQuad));
  return pop;
}

/// Behind it the bar stays empty, and nobody rises.
static bool IsLastLevel(int level) {
  // Level 0 is treated as 1, as TextLv shows it, so it asks about level 2; a need of 0 means that
  // no level follows.
  return ActiveTaskModel::GetLevelUpExp(std::max(level, 1) + 1) == 0;
}

void UxBattleResultLayer::PlayLvProgressAnim() {
  if (!ImgProgress || IsLastLevel(lastLv_)) return;
  const auto fill = [this](float to, float seconds) {
    return engine::FillTo(*ImgProgress, to, seconds).SetEase(engine::Ease::Linear);
  };
  engine::Sequence bar;
  // Progress that did not grow though experience came means a new level: from 0.8 to 0.3 the bar
  // fills to 1, the badge pops, the bar drops to 0 at once and climbs to 0.3.
  if (curLvProgress_ <= lastLvProgress_ && expA_ > 0) {  // it has gone once round
    bar.Append(fill(1, playTime1)).Append(PlayLvUpAnim()).Append(fill(0, 0));
    bar.Append(fill(curLvProgress_, playTime2));
  } else if (curLvProgress_ == 1 && !isCheese_ && curLv_ == cheeseLv_) {
    bar.Append(fill(1, playTime1));
  } else if (isCheese_ || curLvProgress_ != 1) {
    // With a bonus still to come even a full bar just stops here; PlayCheeseAnimFinish carries on
    // from it.
    bar.Append(fill(curLvProgress_, playTime2));
  } else {
    // Exactly full, no bonus, and the two levels differ: the rise is shown and the bar ends empty.
    bar.Append(fill(1, playTime1)).Append(PlayLvUpAnim()).Append(fill(0, 0));
  }
  if (isCheese_) bar.Then(this, [this] { PlayCheeseAnimFinish(); });
}

void UxBattleResultLayer::PlayCheeseAnimFinish() {
  if (!ImgProgress || IsLastLevel(curLv_)) return;
  const auto fill = [this](float to, float seconds) {
    return engine::FillTo(*ImgProgress, to, seconds).SetEase(engine::Ease::Linear);
  };
  engine::Sequence bar;
  // The rule of the first run, measured from curLvProgress_: 0.7 to 0.2 goes round, 0.3 to 0.6
  // climbs straight.
  if (cheeseLvProgress_ <= curLvProgress_) {
    bar.Append(fill(1, playTime1)).Append(PlayLvUpAnim()).Append(fill(0, 0));
    bar.Append(fill(cheeseLvProgress_, playTime2));
  } else if (cheeseLvProgress_ != 1) {
    bar.Append(fill(cheeseLvProgress_, playTime2));
  } else {
    bar.Append(fill(1, playTime1));
    if (curLv_ != cheeseLv_) bar.Append(PlayLvUpAnim()).Append(fill(0, 0));
  }
}

void UxBattleResultLayer::OnClickClose() {
  if (battleType_ == PVP::BattleType::PVPTutorial && isWin_) LogAct(9);
  CloseSelf();
}

void UxBattleResultLayer::OnExit() {
  BaseDialogLayer::OnExit();
  PvpSceneController& controller = Singleton<PvpSceneController>::Ref();
  // A watcher gets the information screen for every kind of battle, so this precedes the switch.
  if (Battle().IsWatch) return controller.ShowBattleResultInfoLayer(battleType_);
  switch (battleType_) {
    case PVP::BattleType::None:
    case PVP::BattleType::PVE:
    case PVP::BattleType::Trial:
      break;
    case PVP::BattleType::PVPTutorial:
      Teacher::Get().EndLevel(isWin_, resultExternData_);
      controller.ExitFight();
      break;
    case PVP::BattleType::Standard:
    case PVP::BattleType::Ranking:
      // Only a battle that was played, not replayed, leads to the rank screen.
      if (Battle().IsTv)
        controller.ShowBattleResultInfoLayer(battleType_);
      else
        controller.ShowBattleResultRankLayer(battleType_);
      break;
    default:
      controller.ShowBattleResultInfoLayer(battleType_);
  }
}

}  // namespace Game
