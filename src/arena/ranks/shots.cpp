// How the ranks are shown for their pictures.

#include "arena/new_arena_controller.h"
#include "arena/ranks/sample_ranks.h"
#include "cards/details/ui_hero_detail_info_layer.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/battles/match_level_model.h"
#include "model/cards/card_model.h"
#include "proto/proto_Request/RankRequest.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

// Puts a made-up standard season into the model and opens the ladder on it. The model is filled
// first because OnEnter picks the page from the record at that moment; a later refresh redraws but
// does not choose a page again.
void Climb(int score, int taken) {
  Protocol::Ranking season;
  season.set_month("2026-12");
  season.set_score(score);
  season.set_maxscore(score);
  season.set_rank(score >= 23 ? 6 : 3);
  season.set_nextseasonendtime(static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime()) + 9 * 86400 +
                               8 * 3600 + 60);
  for (int rank = 1; rank <= taken; ++rank) season.add_seasonrewards()->set_index(51200 + rank);
  Singleton<NewArenaModel>::Ref().ParseStandard(season);
  LayerManager::ShowLayer(LayerType::UI_RankDes_Dialog_Prefab, LayerKind::DialogTapOutside,
                          Bundle().Put(MatchLevelModel::BattleTypeKey, MatchLevelModel::kStandard));
}

const ShotOf kLadder("UI_RankDesTips_Prefab", [] { Climb(10, 2); });
// From 23 points on the rank is 6, so 6 / 5 opens the second page if there are more than five
// rewards; the 10 points above give rank 3 and the first page.
const ShotOf kTop("ranks.top", [] { Climb(25, 5); });
const ShotOf kOfHero("hero.ranks", [] {
  LayerManager::ShowLayer(
      LayerType::UI_Lobby_Hero_DetailInfo, LayerKind::Screen,
      Bundle()
          .Put(UICardDetailInfoLayer::BaseCardKey, Singleton<CardModel>::Ref().GetBaseCard(1003))
          .Put(UIGeneralTabBarsLayer::kTabType, static_cast<int>(UIHeroDetailInfoLayer::RankList)));
  // Sent after the layer is up, since the sample goes to those who listen at that moment.
  ShowSampleRanks(Protocol::HERO_RANK);
});

}  // namespace

}  // namespace Game
