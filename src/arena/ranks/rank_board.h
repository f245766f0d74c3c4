#pragma once

#include <memory>
#include <string>
#include <vector>

#include "arena/rank_controller.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/list_view.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "net/connection_events.h"
#include "ui/tiles/player_avatar.h"
#include "ui/tiles/player_name.h"

namespace Protocol {
class NewArenaRank;
}

namespace Game {

/// A row of a rank list. A tap looks the player up.
class UILobbyArenaNormalRankItem : public engine::Component {
 public:
  void ShowPersonalInfo(const Protocol::NewArenaRank& row);
  void OnClick();
  void OnDestroy() override;

 private:
  void ShowPlace(int place);

  int userId_ = 0;
  std::vector<engine::Color> PlaceColors;  // of the plates of the first ones
  engine::Ref<engine::Image> imgRanking, imgGrade;
  engine::Ref<engine::Text> textRanking, textPlace, textSign, textStar, textScore, textMaxLevelNum;
  engine::Ref<engine::Object> imgIcon, PlayerNameRoot, imgStar, imgScore, imgMaxLevelObj;
  engine::Ref<PlayerAvatar> avatar_;
  PlayerNameFactory::Holder name_;

  DESCRIBE(UILobbyArenaNormalRankItem, engine::Component,
           FIELDS(PlaceColors, imgRanking, imgGrade, textRanking, textPlace, textSign, textStar, textScore,
                  textMaxLevelNum, imgIcon, PlayerNameRoot, imgStar, imgScore, imgMaxLevelObj),
           METHODS(OnClick))
};

/// A rank list with the player's own row, the choice of a season, and the time that is left of this one.
class RankBoard : public engine::Component {
 public:
  /// The running season of that list.
  void Ask(int rankType, int rankId);
  void OnValueChange();

 private:
  using Reply = std::shared_ptr<const Protocol::response3000>;
  void OnRefreshRankInfo(const Reply& reply);
  void AskAgain();  // the line may have taken the answer with it, or the list is yesterday's
  void ShowTimeLeft();
  void ShowWinners();
  void ShowMonths();

  int rankType_ = 0, rankId_ = 0;
  bool begins_anew_ = true;  // another list was asked for: it is shown from its start
  Reply _rankData;
  std::vector<std::string> _months;  // as offered
  engine::Ref<engine::ListView> LoopListView;
  engine::Ref<UILobbyArenaNormalRankItem> MyRecord;
  engine::Ref<engine::Text> CountDownTitleTxt, CountDownTxt;
  engine::Ref<engine::Dropdown> DropdownDate;
  std::vector<engine::Ref<engine::Image>> Winners;  // the first ones, on their steps

  DESCRIBE(RankBoard, engine::Component,
           FIELDS(LoopListView, MyRecord, CountDownTitleTxt, CountDownTxt, DropdownDate), OPTIONAL(Winners),
           METHODS(OnValueChange),
           EVENTS(OnRefreshRankInfo, RankController::EventRefreshRank, AskAgain, kReconnected, AskAgain,
                  kArenaDayBegan))
};

}  // namespace Game
