/*
 * Fills a lobby badge from a season record. Refresh turns the score into a rank through
 * GetRankDataFromPoint; PlaceStars then sets out that rank's sockets on an arc, while the stars in
 * them are lit separately. OnEnter takes the mode and the record from the bundle, but Refresh
 * prefers the record that NewArenaModel holds for that mode, so later events show the newest
 * score. The click handlers open other layers and leave the badge as it is.
 */
#include "lobby/panels/match_level_info.h"

#include <array>
#include <cmath>

#include "arena/new_arena_controller.h"
#include "arena/peak_controller.h"
#include "arena/rank_controller.h"
#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "lobby/main_ui_controller.h"
#include "model/battles/match_level_model.h"
#include "model/battles/new_arena_model.h"
#include "model/player/red_point_tree.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/parts/red_point_controller.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(MatchLevelInfo)

namespace {

// A row is picked by the number of stars minus kFewest: row 0 has the two angles for two stars,
// row 5 the seven for seven. Shorter rows end in zeros, which PlaceStars doesn't read.
constexpr size_t kMaxStar = 7, kFewest = 2;
/// Degrees, by the number of stars.
constexpr std::array<std::array<float, kMaxStar>, 6> kAngles = {{{250, 290},
                                                                 {240, 270, 300},
                                                                 {220, 250, 290, 320},
                                                                 {230, 250, 270, 290, 310},
                                                                 {220, 240, 260, 280, 300, 320},
                                                                 {180, 210, 240, 270, 300, 330, 360}}};

}  // namespace

void MatchLevelInfo::OnEnter(const BundlePtr& bundle) {
  if (bundle) {
    battleType = bundle->Get(MatchLevelModel::BattleTypeKey);
    rankData = bundle->Get(kRankData);
  }
  // Without a record the badge is neither filled nor activated here, even if NewArenaModel has one
  // by now, because Refresh is what looks there.
  if (rankData) FullUI();
}

void MatchLevelInfo::FullUI() {
  Refresh();
  Object().SetActive(true);
}

void MatchLevelInfo::OnLeave() {
  Object().SetActive(false);
}

void MatchLevelInfo::Refresh() {
  const bool random = PeakController::IsRandomCardPool();
  TextCardPool->color =
      random ? engine::Color(0.682f, 0.749f, 0.737f, 1) : engine::Color(0.965f, 0.914f, 0.804f, 1);
  // The button is tinted grey but still takes taps; OnClickCardPool then answers with a toast.
  BtnCardPool->Get<engine::Image>()->color =
      random ? engine::Color(0.75f, 0.75f, 0.75f, 1) : engine::Color(1, 1, 1, 1);

  const auto path =
      battleType == MatchLevelModel::kRanked ? RedPointConst::rankingReward : RedPointConst::standardReward;
  RedPointController::CreateRedPoint(RedPointTran.Get(), path);
  const bool has_road = battleType != MatchLevelModel::kRanked;
  StarRoadBtn->Object().SetActive(has_road);
  StarRedPointTran->SetActive(has_road);
  if (has_road) RedPointController::CreateRedPoint(StarRedPointTran.Get(), RedPointConst::starReward);
  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  // The model's record is stored in rankData, not just read, so OnClickRankDes hands on the same
  // record that the badge shows.
  if (const auto& now = battleType == MatchLevelModel::kRanked ? arena.ranking : arena.standard)
    rankData = now;  // after a battle
  // What comes before works without a record; from here on the score is needed.
  if (!rankData) return;

  const MatchLevelModel::RankData rank = MatchLevelModel::GetRankDataFromPoint(rankData->score(), battleType);
  // Sockets move only when their number changes. The field starts at -1, so the first refresh lays
  // them out even for a rank that needs 0.
  if (rank.needPoint != _CurrStarImgNum) PlaceStars(rank.needPoint);
  // The index is compared as an int: 3 points light places 0 to 2, and a negative number lights
  // none instead of turning into a huge unsigned one.
  for (size_t i = 0; i < LightImg.size(); ++i)
    LightImg[i]->Object().SetActive(static_cast<int>(i) < rank.currPoint);
  // A rank that needs no points has no sockets, so its points are shown as a number.
  HightLevelObj->SetActive(rank.needPoint == 0);
  HightLevelTxt->SetText(std::to_string(rank.currPoint));
  if (rank.cfgData) {
    LevelTxt->SetText(rank.cfgData->rankName());
    SetPicture(BgImg, rank.cfgData->rankIconBig);
    SetPicture(LevelImg, rank.cfgData->rankIconNum);
  }
  const int rate = rankData->extrarate();
  MultipleImg->Object().SetActive(rate >= 1);
  // The text gets one more than the stored rate: 1 is shown as 2, and 0 hides the mark.
  if (rate >= 1) MutTipleTxt->SetText(Format(LanguageMgr::LanguageUI("UI_RankDes_Tips_05"), rate + 1));
}

void MatchLevelInfo::PlaceStars(int count) {
  // Stored before the range check, so a count without a row isn't tried again at each refresh. For
  // such a count, 0 or 8 for example, the arc stays empty.
  _CurrStarImgNum = count;
  for (const auto& socket : StarImg) socket->Object().SetActive(false);
  const auto stars = static_cast<size_t>(std::max(0, count));
  if (stars < kFewest || stars > kMaxStar) return;
  for (size_t i = 0; i < stars && i < StarImg.size(); ++i) {
    // Three stars use 240, 270 and 300 degrees: the middle one lands about (0, -150) from Center,
    // the first about (-75, -130).
    const float angle = kAngles[stars - kFewest][i] * 3.14f / 180;
    engine::Object& socket = StarImg[i]->Object();
    socket.SetAnchoredPosition(Center + engine::Vec2(std::cos(angle), std::sin(angle)) * R);
    socket.SetActive(true);
  }
}

void MatchLevelInfo::OnClickRankDes() {
  LayerManager::ShowLayer(
      LayerType::UI_RankDes_Dialog_Prefab, LayerKind::DialogTapOutside,
      Bundle().Put(MatchLevelModel::BattleTypeKey, battleType).Put(MatchLevelInfo::kRankData, rankData));
}

void MatchLevelInfo::OnClickStarRoad() {
  NewArenaController::ShowNewArenaStarRewardLayer();
}

void MatchLevelInfo::OnClickCardPool() {
  if (PeakController::IsRandomCardPool())
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_BtnCardPool_Tips"));
  else
    PeakController::ShowPeakCardPoolLayer();
}

void MatchLevelInfo::OnClickHelp() {
  Singleton<MainUIController>::Ref().OnShowLobbyTips(
      battleType == MatchLevelModel::kRanked ? MainUIModel::PVPType::Rank : MainUIModel::PVPType::Normal);
}
void MatchLevelInfo::OnClickRankStandar() {
  RankController::ShowRankLayer(0);
}
void MatchLevelInfo::OnClickRankRanking() {
  RankController::ShowRankLayer(2);
}

}  // namespace Game
