#pragma once

#include <memory>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "model/battles/arena_events.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Protocol {
class Ranking;
}

namespace Game {

/// The rank badge of the lobby, for one of the two rated modes: the rank, its stars on an arc, what a victory
/// counts now, and the doors to prizes, cards and lists.
class MatchLevelInfo : public UIView<MatchLevelInfo> {
 public:
  static constexpr std::string_view kViewPath = LayerType::MatchLevelLayer;
  using Record = std::shared_ptr<Protocol::Ranking>;
  static constexpr Extra<Record> kRankData{"RankData"};

  /// With `MatchLevelModel::BattleTypeKey` (5 or 7) and `kRankData`, the record of its season.
  void OnEnter(const BundlePtr& bundle) override;
  void OnLeave() override;

  void OnClickRankDes();  // what the ranks earn, to be claimed there
  void OnClickHelp();
  void OnClickCardPool();
  void OnClickStarRoad();
  void OnClickRankStandar();
  void OnClickRankRanking();

 private:
  void OnRsp1441() { Refresh(); }
  void FullUI();
  void Refresh();
  void PlaceStars(int count);

  static constexpr float R = 150;

  std::vector<engine::Ref<engine::Image>> StarImg, LightImg;  // sockets, and the stars in them
  engine::Ref<engine::Image> MultipleImg, BgImg, LevelImg;
  engine::Ref<engine::Text> MutTipleTxt, LevelTxt, HightLevelTxt, TextCardPool;
  engine::Ref<engine::Object> HightLevelObj, RedPointTran, StarRedPointTran;
  engine::Ref<engine::Button> BtnCardPool, StarRoadBtn;
  engine::Vec2 Center{0};  // of the arc

  int _CurrStarImgNum = -1;  // sockets laid out
  int battleType = 7;
  Record rankData;

  DESCRIBE(MatchLevelInfo, IUIView,
           FIELDS(StarImg, LightImg, MultipleImg, BgImg, LevelImg, MutTipleTxt, LevelTxt, HightLevelTxt,
                  HightLevelObj, RedPointTran, StarRedPointTran, StarRoadBtn, TextCardPool, BtnCardPool,
                  Center),
           METHODS(OnClickRankDes, OnClickHelp, OnClickCardPool, OnClickStarRoad, OnClickRankStandar,
                   OnClickRankRanking),
           EVENTS(OnRsp1441, kArenaTold, OnRsp1441, kStarRewardTaken, OnRsp1441, kStarRewardChosen, OnRsp1441,
                  kSeasonRewardTaken))
};

}  // namespace Game
