/*
 * Shows what a battle did to the player's rank: the old rank first, then its stars turning light
 * or dark one by one, then the new rank where it differs. OnEnter reads both scores and triggers
 * "show", whose end calls PlayStarAnimCallback. A change of rank then triggers "change", whose end
 * calls PlayChangeRankAnimCallback; that swaps the rank, sets a new start for the stars and
 * triggers "show" again. Both passes share the anim fields, which must be set before "show" is
 * triggered. At the highest rank a number replaces the stars.
 */
#include "battle/around/ui_battle_result_rank_layer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "engine/core/log.h"
#include "engine/core/template.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "model/battles/new_arena_model.h"
#include "model/battles/peak_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(BattleResultExtInfo)
DESCRIBED(UIBattleResultRankLayer)

namespace {

// The value handed to BattleResultExtInfo::Init is the place in this table, so 4 gives the card
// master words with icon.collection. A row put anywhere but at the end would shift the values
// after it.
constexpr struct {
  const char *words, *icon;
} kLables[] = {{"battle_result_STREAK_BONUS", "icon.anger"},
               {"battle_result_RESET_RANK_BONUS", "icon.gift"},
               {"battle_result_CURRANK_DONT_MINUS_PONIT", "icon.shield"},
               {"battle_result_CURRANK_DONT_MINUS_RANK", "icon.shield"},
               {"battle_result_CARD_MASTER_BONUS", "icon.collection"}};

// A rank of n stars uses row n - kFewestStars of kAngles: three stars take row 1, which is 240,
// 270 and 300.
constexpr int kFewestStars = 2, kMostStars = 7;
// Where the stars of a rank lie on their arc, in degrees, by their number.
constexpr float kAngles[kMostStars - kFewestStars + 1][kMostStars] = {
    {250, 290},
    {240, 270, 300},
    {220, 250, 290, 320},
    {230, 250, 270, 290, 310},
    {220, 240, 260, 280, 300, 320},
    {180, 210, 240, 270, 300, 330, 360},
};
constexpr float kStarSeconds = 0.5f;

/// In its own size. One that cannot be loaded leaves the old one.
void ShowIcon(engine::Image& image, const std::string& path) {
  // A rank without a record hands over an empty path, and UI_Px_Alpha is then loaded to replace
  // the icon of the last rank.
  auto icon = UITools::LoadObject<engine::Sprite>(path.empty() ? LoadConfigMgr::GetResourceCode("UI_Px_Alpha")
                                                               : path);
  if (!icon) return;
  image.sprite = std::move(icon);
  image.SetNativeSize();
}

// A missing record counts as rank 0, so two missing ones compare as the same rank.
int RankOf(const MatchLevelModel::RankData& rank) {
  return rank.cfgData ? rank.cfgData->rank : 0;
}

}  // namespace

// A value outside the table, below 0 or above 4, empties the text and leaves the icon as it was.
void BattleResultExtInfo::Init(int lable) {
  lable_ = lable;
  const bool known = lable >= 0 && lable < static_cast<int>(std::size(kLables));
  TextInfo->SetText(known ? LanguageMgr::LanguageUI(kLables[lable].words) : std::string());
  if (known) SetPicture(Icon, kLables[lable].icon);
}

// The order matters: the points give the rank data, the rank data gives isMaxRank_, and ShowChange
// reads that. The star counts are stored before the trigger, because the callback at the end of
// "show" needs them.
void UIBattleResultRankLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  battleType_ = static_cast<PVP::BattleType>(intent->Extras().Get(PVP::ScreenStage::kBattleType));
  ReadPoints();

  const engine::TemplatePtr star = engine::Template::Of(*RankStarPrefab);
  RankStarPrefab->SetActive(false);
  // No more stars are made than kAngles has columns, whatever MaxStar says. They stay hidden until
  // CreateRankStar puts them in place.
  for (int i = 0; i < std::min(MaxStar, kMostStars); ++i) {
    engine::Object* made = star->Make(TranScore.Get());
    stars_.emplace_back(made->Get<engine::Animator>());
    made->SetActive(false);
  }

  const int mode = static_cast<int>(battleType_);
  lastRankData_ = MatchLevelModel::GetRankDataFromPoint(lastScore_, mode);
  curRankData_ = MatchLevelModel::GetRankDataFromPoint(score_, mode);
  isMaxRank_ = curRankData_.needPoint == 0;
  ShowRank(lastRankData_);
  ShowHero();
  ShowChange();
  // The difference counts stars only within one rank: from 2 to 4 it is 2. When the rank changes,
  // it is not read before PlayChangeRankAnimCallback replaces it.
  SetChangeRankInfo(RankOf(lastRankData_) != RankOf(curRankData_),
                    curRankData_.currPoint - lastRankData_.currPoint);
  ShowLables();
  SetAnimStar(lastRankData_.needPoint, lastRankData_.currPoint);
  Trigger("show");
}

// The score from before the battle is kept by the model and the new one comes from its current
// record, where a missing record counts as 0. Other battle types leave both at 0, so nothing seems
// won or lost.
void UIBattleResultRankLayer::ReadPoints() {
  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  const PeakModel& peak = Singleton<PeakModel>::Ref();
  switch (battleType_) {
    case PVP::BattleType::Ranking:
      lastScore_ = arena.lastScore;
      score_ = arena.ranking ? arena.ranking->score() : 0;
      break;
    case PVP::BattleType::Peak:
      lastScore_ = peak.lastScore;
      score_ = peak.NewPeak ? peak.NewPeak->ranking().score() : 0;
      break;
    case PVP::BattleType::Standard:
      lastScore_ = arena.lastStandarScore;
      score_ = arena.standard ? arena.standard->score() : 0;
      break;
    default:
      break;
  }
}

void UIBattleResultRankLayer::ShowRank(const RankData& rank) {
  ShowIcon(*ImgRank, rank.cfgData ? rank.cfgData->rankIconBig : std::string());
  ShowIcon(*ImgRankNum, rank.cfgData ? rank.cfgData->rankIconNum : std::string());
  TextRankName->SetText(rank.cfgData ? rank.cfgData->rankName() : std::string());
}

/// Somebody who has come through.
void UIBattleResultRankLayer::ShowHero() {
  const PVP::TeamPtr team = Battle().GetMyTeam();
  if (!team || team->Roles.empty()) return SetPicture(Hero, "");
  const auto standing =
      std::ranges::find_if(team->Roles, [](const PVP::RolePtr& hero) { return hero && hero->IsAlive(); });
  // With nobody left standing, the first of the team is shown.
  const PVP::RolePtr& hero = standing == team->Roles.end() ? team->Roles.front() : *standing;
  if (!hero || !hero->Cfg) return SetPicture(Hero, "");
  SetPicture(Hero, InMood(FigureOf(hero->Cfg->GetPeakPortrait(hero->Skin())),
                          Battle().battleResult.IsWin ? Mood::Triumphant : Mood::Hurt));
}

/// A star won is celebrated in the sun; after a defeat the moon shines.
void UIBattleResultRankLayer::ShowChange() {
  const int change = score_ - lastScore_;
  Change->SetActive(change != 0 && !isMaxRank_);  // up there the points have this place
  TextChange->SetText(fmt::format("{:+}", change));
  // After a gain, or a win that brought no points, the pictures stay as they are. A defeat that
  // cost nothing still goes on to the moon.
  if (change > 0 || (change == 0 && Battle().battleResult.IsWin)) return;
  SetPicture(Cockade, "SglPic_Ranking_Moon");
  SetPicture(Sun, "scene.moon");
  SetPicture(Ribbon, "ribbon.moon");
  SetPicture(ChangeStar, "icon.star.off");
}

// The labels come from the arena model whatever the battle type, Peak included. A prefab that
// gives no BattleResultExtInfo is passed over, and the next label still follows.
void UIBattleResultRankLayer::ShowLables() {
  for (const int lable : Singleton<NewArenaModel>::Ref().lables) {
    engine::LogUsual("SetLables:{}", lable);
    engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(
        "Assets/HotRes/UI/UI_Battle/UI_Battle_Rank/LableItem.prefab", lableParent.Get());
    if (auto* item = made ? made->Get<BattleResultExtInfo>() : nullptr) item->Init(lable);
  }
}

void UIBattleResultRankLayer::SetChangeRankInfo(bool isChangeRank, int changeStarNum) {
  isChangeRank_ = isChangeRank;
  changeStarNum_ = changeStarNum;
}

void UIBattleResultRankLayer::SetAnimStar(int totalStar, int lightStar) {
  animTotalStar_ = totalStar;
  animLightStar_ = lightStar;
}

void UIBattleResultRankLayer::Trigger(const char* name) {
  if (auto* animator = Get<engine::Animator>()) animator->SetTrigger(name);
}

// Runs once when the rank stays and twice when it changes, since PlayChangeRankAnimCallback
// triggers "show" again.
void UIBattleResultRankLayer::PlayStarAnimCallback() {
  if (isMaxRank_) {
    HightStar->SetActive(true);
    const int from = curRankData_.cfgData ? curRankData_.cfgData->totalPoint : 0;
    // Counted from 1: with a totalPoint of 100, a score of 100 shows 1 and a score of 120 shows
    // 21. This path never triggers "change", so the new rank has to be shown right here.
    TextStarNum->SetText(std::to_string(std::max(0, score_ - from + 1)));
    ShowRank(curRankData_);
    return;
  }
  TranScore->SetActive(true);
  CreateRankStar();
  Run(PlayStarAnimCo());
}

void UIBattleResultRankLayer::CreateRankStar() {
  // The second rank may have fewer stars than the first, so the earlier ones are hidden before the
  // new ones are laid out.
  for (const auto& star : stars_) star->Object().SetActive(false);
  if (animTotalStar_ == 0) return;  // the highest rank, just lost
  // A rank has two to seven stars; others show as many as fit.
  const int total = std::clamp(animTotalStar_, kFewestStars, static_cast<int>(stars_.size()));
  for (int i = 0; i < total && i < static_cast<int>(stars_.size()); ++i) {
    // In radians, roughly: 270 degrees become 4.71, with a cosine near 0 and a sine near -1. With
    // R at 100 that star gets the x of Center and a y smaller by 100.
    const float angle = kAngles[total - kFewestStars][i] * 3.14f / 180;
    engine::Object& star = stars_[i]->Object();
    star.SetAnchoredPosition(Center + R * engine::Vec2(std::cos(angle), std::sin(angle)));
    star.SetActive(true);
    stars_[i]->SetTrigger(i < animLightStar_ ? "light" : "dark");
  }
}

engine::Routine UIBattleResultRankLayer::PlayStarAnimCo() {
  if (!isChangeRank_) {
    // Stars count from 0: with 2 lit and 2 won, those at 2 and 3 turn light; with 4 lit and 1
    // lost, the one at 3 turns dark.
    if (changeStarNum_ > 0) co_await PlayStarDartToLightCo(animLightStar_, changeStarNum_);
    if (changeStarNum_ < 0) co_await PlayStarLightToDartCo(animLightStar_, -changeStarNum_);
    co_return;
  }
  const bool full = lastRankData_.currPoint == lastRankData_.needPoint;
  if (full)
    co_await engine::Seconds(kStarSeconds);
  else if (RankOf(lastRankData_) < RankOf(curRankData_))
    co_await PlayStarDartToLightCo(lastRankData_.currPoint, lastRankData_.needPoint);
  else
    co_await PlayStarLightToDartCo(lastRankData_.currPoint, curRankData_.currPoint);
  PlayRankChange();
}

// Hidden stars are skipped without being counted, and the count may exceed what is left: from 3
// with a count of 5, a rank of five stars lights 3 and 4 and then the list ends. Half a second
// passes after each star, the last included.
engine::Routine UIBattleResultRankLayer::PlayStarDartToLightCo(int from, int count) {
  for (int i = std::max(from, 0); i < static_cast<int>(stars_.size()) && count > 0; ++i) {
    if (!stars_[i] || !stars_[i]->Object().Active()) continue;
    stars_[i]->SetTrigger("darkToLight");
    AudioMgr::PlayEffect("StarUp");
    --count;
    co_await engine::Seconds(kStarSeconds);
  }
}

// Goes down from the star just under the limit, so below at 4 with a count of 2 darkens stars 3
// and 2. Capping it at the size of stars_ keeps the first index inside the list.
engine::Routine UIBattleResultRankLayer::PlayStarLightToDartCo(int below, int count) {
  for (int i = std::min(below, static_cast<int>(stars_.size())) - 1; i >= 0 && count > 0; --i) {
    if (!stars_[i] || !stars_[i]->Object().Active()) continue;
    stars_[i]->SetTrigger("lightToDark");
    --count;
    co_await engine::Seconds(kStarSeconds);
  }
}

void UIBattleResultRankLayer::PlayRankChange() {
  Trigger("change");
  for (const auto& star : stars_)
    if (star && star->Object().Active()) star->SetTrigger("scale");
}

void UIBattleResultRankLayer::PlayChangeRankAnimCallback() {
  TranScore->SetActive(false);
  ShowRank(curRankData_);
  if (RankOf(lastRankData_) < RankOf(curRankData_)) {
    AudioMgr::PlayEffect("RankUp");
    // The flag goes back to false so that the next "show" moves stars instead of changing the rank
    // again. On the way up the new rank starts dark: at 3 of 5 points, three stars turn light.
    SetChangeRankInfo(false, curRankData_.currPoint);
    SetAnimStar(curRankData_.needPoint, 0);
  } else {
    // On the way down the new rank starts fully lit: at 3 of 5 points the change is 3 - 5 = -2, so
    // stars 4 and 3 turn dark.
    SetChangeRankInfo(false, curRankData_.currPoint - curRankData_.needPoint);
    SetAnimStar(curRankData_.needPoint, curRankData_.needPoint);
  }
  Trigger("show");
}

void UIBattleResultRankLayer::OnClickClose() {
  CloseSelf();
}

void UIBattleResultRankLayer::OnExit() {
  // The next layer is opened here and not in OnClickClose, so it follows any close that ends in
  // OnExit.
  BaseDialogLayer::OnExit();
  Singleton<PvpSceneController>::Ref().ShowBattleResultInfoLayer(battleType_);
}

}  // namespace Game
