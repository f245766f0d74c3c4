#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/base_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class ArenaReward;
class NewArena;
class NewArenaRank;
class Ranking;
class response1442;
}  // namespace Protocol

namespace Game {

struct Cfg_ArenaStarTotal_JsonData;

/// The player's standing in the rated modes: the star road, the seasons of standard (battle type 5) and
/// ranked play (7), and what they earn. `Singleton<NewArenaModel>`.
class NewArenaModel : public BaseModel {
 public:
  enum class MatchType { BeginMatch = 1, CancelMatch = 2 };
  enum class AreanRewardType { None, StarReward, FirstWinReward, RankReward };  // whose reward is claimed
  enum class StarRewardStatus { None = -1, Available, Received };
  enum class RewardStatus { UnAvailable = -1, Available, Received };
  enum class WeekRewardStatus { None = -1, UnAvailable, Available, Received };
  enum class FirstWinStatus { None, Available, Received };
  enum class StarUnlockFuncType { Unlock_TaskUI = 1, Unlock_ArenaUI, Unlock_RankUI };

  struct StarReward {
    const Cfg_ArenaStarTotal_JsonData* cfg = nullptr;
    StarRewardStatus status = StarRewardStatus::None;
  };
  struct StarUnlockFunc {
    int starLv = 0, totalStar = 0;
    StarUnlockFuncType unlockType = StarUnlockFuncType::Unlock_TaskUI;
    StarRewardStatus status = StarRewardStatus::None;
  };
  struct DuelRewardItem {
    int id = 0;
    std::string icon;
    int num = 0;
  };
  /// What a rank earns in this season.
  struct DuelReward {
    int id = 0;    // of its row in the table of rank rewards
    int rank = 0;  // from which one gets it
    std::string name, icon;
    std::vector<DuelRewardItem> duelRewardItems;
    RewardStatus status = RewardStatus::UnAvailable;
  };

  /// The star road.
  struct NewArena {
    NewArena();

    int starLv = 0, star = 0;          // the level is never below 1 once the server has told it
    int lastStarLv = 0, lastStar = 0;  // before the last update
    std::vector<std::shared_ptr<StarReward>> starRewards;  // by the stars they need
    FirstWinStatus firstWinSt = FirstWinStatus::None;
    int winBattleCount = 0;
    int firstWinNextRefreshTime = 0;
    std::vector<StarUnlockFunc> starUnlocks;

    /// The one that can be claimed: the lowest, whatever else is due. None when nothing is.
    std::shared_ptr<StarReward> GetAvailableStarReward() const;
    std::shared_ptr<StarReward> GetStarRewardByStar(int totalStar) const;
    void RefreshStarRewards(const google::protobuf::RepeatedPtrField<Protocol::ArenaReward>& rewards);
    void RefreshStarUnlockAvailabel(int lv);
    void RefreshStarUnlockStatus(int lv, StarRewardStatus status);
    bool JudegeStarUnlock(StarUnlockFuncType type) const;
    const StarUnlockFunc* GetStarUnlockData(StarUnlockFuncType type) const;
  };

  /// The list of a season.
  struct NewArenaRank {
    std::shared_ptr<const Protocol::NewArenaRank> selfRank;
    std::vector<std::shared_ptr<const Protocol::NewArenaRank>> ranks;
    std::vector<std::string> months;
    int battleType = 0;
  };
  using RankingPtr = std::shared_ptr<Protocol::Ranking>;

  /// Before a login fills it anew.
  void Clear();

  NewArena* ParseNewArena(const Protocol::NewArena& record);
  /// Nothing before there is a star road.
  void ParseNewArenaStars(int stars);
  RankingPtr ParseRanking(const Protocol::Ranking& record);
  RankingPtr ParseStandard(const Protocol::Ranking& record);
  NewArenaRank* ParseNewArenaRank(const Protocol::response1442& reply);

  void SaveLastRankScore(int score) { lastScore = score; }
  void SaveLastStandardScore(int score) { lastStandarScore = score; }
  void SaveLables(std::vector<int> list) { lables = std::move(list); }

  /// Victories in a row, kept on the device for each player. Only battles against strangers count.
  void SetContinuousField(bool isWin, int battleType);
  void RecordTaskOpenBattleWinCount(bool isWin);
  int GetBattleWinCount(const std::string& name) const;

  // Whether a season's reward waits.
  bool HasReward() const;
  bool HasStandardReward() const;
  /// What an award of the tables brings.
  static std::vector<NewArenaModel::DuelRewardItem> CreateDuelRewardItemList(int awardId);
  /// What the ranks of the running season earn, and what this record says of it.
  static void ParseDuelRewards(std::vector<DuelReward>& rewards, const Protocol::Ranking& record,
                               int battleType);
  static void RefreshDuelRewards(std::vector<DuelReward>& rewards, const Protocol::Ranking& record);
  static void RefreshRewardStatus(DuelReward& reward, const Protocol::Ranking& record);

  /// `star`: how many of them open ranked play.
  bool IsRankingUnavailable(int& star) const;
  const std::vector<DuelReward>& GetRewardDataByBattleType(int battleType) const;
  void ClearSeasonReward();

  std::vector<DuelReward>& DuelRewards() { return duelRewards; }
  std::vector<DuelReward>& StandardRewards() { return standardRewards; }

  std::unique_ptr<NewArena> newArena;          // none before the first login
  std::unique_ptr<NewArenaRank> newArenaRank;  // none before it was asked for
  RankingPtr ranking, standard;                // none: the mode is not open
  int lastScore = 0, lastStandarScore = 0;     // before the last battle of each mode
  int starNumOfArenaReward = 0;                // of the claim under way
  AreanRewardType saveArenaRewardType = AreanRewardType::None;
  std::vector<int> lables;  // of the last result

 private:
  std::vector<DuelReward> duelRewards, standardRewards;  // of the running seasons
};

}  // namespace Game
