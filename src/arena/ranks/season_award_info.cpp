/*
 * Shows what a season pays: the lobby parcel with last month's prize, a small view of what a given
 * month promises, and a list of rewards as text. The parcel follows _battleType, which Refresh
 * sets from Find: it drops when the value leaves 0 and is pulled up when no prize is left. A tap
 * just sends the claim; the parcel goes when an arena event calls Refresh and Find comes back
 * empty.
 */
#include "arena/ranks/season_award_info.h"

#include <cstdlib>
#include <string>
#include <utility>

#include "arena/new_arena_controller.h"
#include "config/item_tables.h"
#include "config/rank_tables.h"
#include "engine/core/log.h"
#include "engine/motion/tween.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/battles/battle_names.h"
#include "model/battles/match_level_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(SeasonAwardInfo)
DESCRIBED(RankSeasonAwardInfo)
DESCRIBED(RinkRewardInfo)

namespace {

/// Of a season like "2026-12"; 0: it is none.
int MonthOf(const std::string& season) {
  // "2026-12" gives 12. A dash with no number behind it also ends as 0, but without the warning.
  const size_t dash = season.find('-');
  if (dash != std::string::npos) return std::atoi(season.c_str() + dash + 1);
  engine::LogWarning("Server send Ranking Data month is Error! month:{} ", season);
  return 0;
}

}  // namespace

// The ranked season is looked at before the standard one and the first prize found is returned;
// the other comes up on a later Refresh, once the first no longer qualifies. The rank is worked
// out from last month's score, not the present one.
SeasonAwardInfo::Prize SeasonAwardInfo::Find() {
  const NewArenaModel& arena = Singleton<NewArenaModel>::Ref();
  constexpr int kMonths = 12;
  for (const auto& [type, record] :
       {std::pair{MatchLevelModel::kRanked, arena.ranking}, {MatchLevelModel::kStandard, arena.standard}}) {
    if (!record || record->lastmonthscore() <= 0 || record->monthrewardst() == 1) continue;
    // The season that ended is the month before: 12 gives 11, and 1 wraps round to 12. A month
    // that could not be read is 0 and is dropped by the next line.
    const int now = MonthOf(record->month()), month = now > 1 ? now - 1 : kMonths;
    if (now < 1) continue;
    const auto rank = MatchLevelModel::GetRankDataFromPoint(record->lastmonthscore(), type);
    auto* table = Cfg_RankReward_JsonReader::Get<Cfg_RankReward_JsonReader>();
    if (!rank.cfgData || !table) continue;
    for (const auto* row : table->GetRankRewardListFromMonth(month, type))
      if (row->rankId == rank.cfgData->id)
        return {type, month, rank.cfgData->rankName(), NewArenaModel::CreateDuelRewardItemList(row->award)};
  }
  return {};
}

void SeasonAwardInfo::Refresh() {
  const Prize prize = Find();
  if (!prize.battleType && !Parcel->ActiveSelf()) return;
  const bool was_there = _battleType != 0;
  _battleType = prize.battleType;
  for (const auto& lantern : Lanterns) lantern->SetActive(_battleType == 0);
  if (!_battleType) {
    leaves_ = Run(PullUp());
    return;
  }
  TextTitle->SetText(
      Format(LanguageMgr::LanguageUI("UI_Season_Prize"), NameOf(static_cast<PVP::BattleType>(_battleType))));
  TextSeason->SetText(Format(LanguageMgr::LanguageUI("UI_Season_Of"),
                             LanguageMgr::LanguageUI("UI_Month_" + std::to_string(prize.month)), prize.rank));
  for (size_t i = 0; i < AwardObj.size(); ++i) {
    const bool has = i < prize.items.size();
    AwardObj[i]->Object().SetActive(has);
    if (has) AwardObj[i]->Init(prize.items[i], false);
  }
  // A parcel that already hangs there gets its new texts and items in place; without this test
  // each event would make it fall again.
  if (!was_there) Drop();
}

void SeasonAwardInfo::Drop() {
  constexpr float kHeight = 330, kSeconds = 0.3f, kSway = 3, kSwing = 2;
  // A pull-up still waiting on its tween would hide the parcel at its end, so it is stopped before
  // the parcel is shown.
  leaves_.Stop();
  engine::KillTweens(*Parcel, true);
  Parcel->SetActive(true);
  home_ = Parcel->LocalPosition().y;
  Parcel->SetLocalPosition({Parcel->LocalPosition().x, home_ + kHeight, 0});
  engine::MoveLocalTo(*Parcel, engine::Axis::Y, home_, kSeconds).SetEase(engine::Ease::OutBack);
  Parcel->SetLocalEuler({0, 0, -kSway});
  engine::RotateLocalTo(*Parcel, {0, 0, kSway}, kSwing)
      .SetEase(engine::Ease::InOutSine)
      .SetLoops(-1, engine::Tween::Loop::Yoyo);
}

engine::Routine SeasonAwardInfo::PullUp() {
  constexpr float kHeight = 330, kSeconds = 0.35f;
  if (!Parcel->ActiveSelf()) co_return;
  co_await engine::MoveLocalTo(*Parcel, engine::Axis::Y, home_ + kHeight, kSeconds)
      .SetEase(engine::Ease::InBack);
  // The sway loops without end, so it has to be killed here. The hidden parcel is then put back at
  // home_, because Drop reads the resting height from where the parcel stands.
  engine::KillTweens(*Parcel);
  Parcel->SetActive(false);
  Parcel->SetLocalPosition({Parcel->LocalPosition().x, home_, 0});
}

void SeasonAwardInfo::OnClickSeasonAward() {
  constexpr int kSeason = 2, kOfLastMonth = 0;
  // While the parcel is being pulled up _battleType is already 0, so a tap then sends nothing.
  if (_battleType) Singleton<NewArenaController>::Ref().OnReq1449(kSeason, _battleType, kOfLastMonth);
}

// ---------------------------------------------------------------- small views

void RankSeasonAwardInfo::Init(const std::string& month) {
  const int number = MonthOf(month);
  if (number < 1) return OnRemove();
  // The tables are read just when the month differs from the one kept; the year plays no part.
  // OnRemove sets the kept month to -1, so the next Init looks everything up afresh.
  if (std::exchange(_seanMonth, number) != number) {
    const auto* rewards = Cfg_RankReward_JsonReader::Get<Cfg_RankReward_JsonReader>();
    const auto* ranks = Cfg_Rank_JsonReader::Get<Cfg_Rank_JsonReader>();
    _rankRewardCfgs = rewards ? rewards->GetRankRewardFromMonth(number, MatchLevelModel::kStandard) : nullptr;
    const auto* rank = _rankRewardCfgs && ranks ? ranks->GetRankJsonDataFromRank(_rankRewardCfgs->rankId,
                                                                                 MatchLevelModel::kStandard)
                                                : nullptr;
    _seanAwardTips =
        rank ? Format(LanguageMgr::LanguageUI("UI_Lobby_PVP_Rank_SeasonAwardContent"), rank->rankName()) : "";
  }
  if (!_rankRewardCfgs) return OnRemove();
  if (const auto items = NewArenaModel::CreateDuelRewardItemList(_rankRewardCfgs->award); !items.empty())
    SetPicture(ImgAward, items.front().icon);
  TextNeedRank->SetText(_seanAwardTips);
  Object().SetActive(true);
}

void RankSeasonAwardInfo::OnClickSkinAward() {
  if (_rankRewardCfgs)
    UITools::ShowItemTips(LanguageMgr::LanguageUI("UI_Lobby_PVP_Rank_SeasonAwardTitle"), _seanAwardTips, 1);
}

void RankSeasonAwardInfo::OnRemove() {
  _seanMonth = -1;
  Object().SetActive(false);
}

void RinkRewardInfo::SetViewTxtValue(const std::string& title, const std::string& content) {
  TextTitle->SetText(title);
  TextNeedStar->SetText(content);
}

std::string RinkRewardInfo::GetWeekAwardItem(int awardID) {
  std::string list;
  for (const CfgAwardItem& line : Cfg_Award_JsonReader::BuildAwardItemList(awardID)) {
    const auto* item = Cfg_Item_JsonReader::GetConfig(line.id);
    if (!item) continue;
    // The test is on the text so far, not on the line's index, so an unknown item at the front
    // leaves no stray separator.
    if (!list.empty()) list += LanguageMgr::LanguageUI("UI_Lobby_PVP_Rank_WeekAward_07");
    list += Format(LanguageMgr::LanguageUI("UI_Lobby_PVP_Rank_WeekAward_06"), item->itemName(), line.num);
  }
  return list;
}

}  // namespace Game
