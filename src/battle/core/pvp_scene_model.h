#pragma once

#include <any>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/core/role.h"
#include "battle/core/team.h"
#include "engine/core/math.h"
#include "foundation/base_model.h"
#include "foundation/singleton.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class BCell;
class BState;
class BattleShowLog;
class GameResult;
class response1111;
}  // namespace Protocol

namespace PVP {

/// One line of the statistics after a battle: a hero, or a side's items when `cellid` is empty.
struct BattleShowLog {
  std::string teamid, cellid;
  int roleid = 0;
  int equipid = 0, equipLv = 0;
  int dam = 0, heal = 0, obs = 0;
  int max = 0;  // the largest sum of the three in any line
  int lv = 0;
};

/// A hero who fell, as the replay has shown it.
struct Fall {
  std::string cellid;
  int round = 0;  // from 1
  int skill = 0;  // key of Cfg_SkillDefine_Json; 0 when nobody's
  int blow = 0;   // the damage that felled him
};

}  // namespace PVP

namespace Game {

/// How a battle has ended. Set when the server tells it, shown when the replay has come so far.
class BattleResult {
 public:
  BattleResult();
  ~BattleResult();

  PVP::BattleType type = PVP::BattleType::Training;
  bool HasResult = false;
  bool IsWin = false;
  bool IsShowResultImmd = false;                     // whatever is still to be replayed
  std::any ResultExternData;                         // for the result screen
  std::unique_ptr<Protocol::GameResult> GameResult;  // rewards and counts; may be none
  int lastLv = 0, lastExp = 0;                       // of the battle pass, before the rewards
  std::map<int, int> difficultUpStars;

  /// Opens the result screen.
  void ShowEnd();
};

/// The one battle that runs: `Battle()`. Built from the server's start message, then written
/// by the replay of its events. Screens read it.
class PvpSceneModel : public BaseModel {
 public:
  using TeamType = PVP::TeamType;
  using RolePtr = PVP::RolePtr;
  using TeamPtr = PVP::TeamPtr;

  template <class T>
  using Repeated = google::protobuf::RepeatedPtrField<T>;

  struct Watcher {
    int userID = 0;
    std::string uaerName;
  };
  struct RoundTimeOut {
    std::string TeamID;
    int EndTime = 0;  // server time in seconds
  };

  PvpSceneModel();
  ~PvpSceneModel() override;

  /// Who I am depends on IsTv and WatcherUserID: set them before. Heroes and cards that no table has are left
  /// out with a warning.
  void Init(const Protocol::response1111& rsp);
  /// Leaves the battle: every model of it is empty afterwards, and what still waited for a picture stays
  /// silent.
  void ClearAllBattle();

  // Sides. None when there is no battle.
  TeamPtr GetMyTeam() const { return TeamAt(MyTeamIndex); }
  TeamPtr GetOtherTeam() const { return TeamAt(OtherTeamIndex); }
  TeamPtr GetTeam(TeamType side) const { return side == TeamType::My ? GetMyTeam() : GetOtherTeam(); }
  TeamPtr GetTeam(std::string_view teamID) const;
  /// While watching or replaying, the side that is watched.
  bool IsMyTeam(std::string_view teamID) const;
  TeamType SideOf(std::string_view teamID) const { return IsMyTeam(teamID) ? TeamType::My : TeamType::Other; }
  int GetMyTeamLevel() const;
  int GetOtherTeamLevel() const;
  int GetTeamAvgAtk(bool isMyTeam) const;
  int GetCurMp(bool isMyTeam) const;
  int GetMaxMp(bool isMyTeam) const;
  std::string GetCardBackAssetPath(bool isMyTeam) const;
  std::string GetTombstoneAssetPath(bool isMyTeam) const;

  // Heroes. None when there is no such hero.
  RolePtr GetRole(std::string_view cellId) const;
  RolePtr GetRole(int heroId, int teamIndex) const;
  std::vector<RolePtr> GetRoles(int heroId) const;
  const std::vector<RolePtr>& GetAllRoles() const { return roles_; }  // of both sides
  RolePtr GetRoleFromPos(int pos, int teamIndex) const;
  RolePtr GetRandomRole(TeamType side) const;  // a living one
  RolePtr GetRandomRole(TeamType side, int heroId) const;
  static RolePtr PickLiving(const std::vector<RolePtr>& roles);
  int GetDeadAtkCellsNum(bool isMyTeam) const;
  int GetDeadAllCellsNum() const;
  int ChangePos(int pos, std::string_view teamId) const;  // the server's place (1 to 4) as ours (0 to 7)

  // Turns.
  bool CheckTurnMe() const { return isSelfTurn_; }
  void SetTurnMe(bool me) { isSelfTurn_ = me; }
  void SetCurrentTeamID(std::string_view teamId);
  void SetRoundTimeOut(std::string_view teamID, int endTime);
  float GetTiredRound() const;            // tiredness in percent
  std::string GetTiredRoundInfo() const;  // a notice for the turn's start; empty: none

  // Mana. A card is paid for twice: at once from the client's copy, and when the server's events say so.
  int GetPower() const;
  bool CheckPower(int cost) const;
  bool CheckClientPower(int cost) const;
  void UsePower(int cost);
  void UseClientPower(int cost);

  // Watchers.
  const std::vector<Watcher>& GetWatcherRequser() const { return watchers_; }
  void ParseWatcherRequser(const std::vector<int>& ids, const std::vector<std::string>& names);
  void AddWatcherRequser(int id, std::string_view name);
  void RemoveWatcherRequser(int id);
  void ResetWatchStatus() { IsWatch = false; }
  void ResetTvStatus() { IsTv = false; }
  /// Nothing that a player does may be sent: he only looks on.
  bool IsSpectator() const { return IsWatch || IsTv; }

  // Trials.
  void ReplaceRoleEquip(std::string_view roleuid, int equipId, int equipLv);
  void ChangePosition(const std::vector<std::string>& roleuids);

  // Middles of the stage, in its space. Zero while it is empty.
  engine::Vec3 GetFightCenter() const;
  engine::Vec3 GetTeamCenter(const TeamPtr& team) const;
  engine::Vec3 GetTeamCenterOld(const TeamPtr& team) const;

  // The end.
  void SetBattleResult(bool isWin, bool isShowResultImmd, PVP::BattleType type, std::any externData = {});
  void SetBattleGameResult(const Protocol::GameResult& gameResult, std::map<int, int> dificultStars);
  void ParseBattleShowLog(const Repeated<Protocol::BattleShowLog>& logs);
  void CreateDefauleBattleShowLog();

  int ClientBattleUID = 0;  // battles begun in this run
  std::vector<TeamPtr> teamList;
  int MyTeamIndex = -1, OtherTeamIndex = -1;
  PVP::BattleStatus battleStatus = PVP::BattleStatus::None;
  std::vector<std::string> RoleResPathes;  // folders of the heroes' looks
  BattleResult battleResult;
  std::vector<PVP::BattleShowLog> BattleShowLogs;
  std::vector<PVP::Fall> Falls;  // in their order; who fell while the line was lost is not known
  std::string CurTeamID;         // whose turn it is
  std::string battleID;
  PVP::BattleType battleType = PVP::BattleType::Training;
  int pveGameLevelID = 0;
  int halfRoundNum = -1;  // turns begun, from 0; -1 before the first
  int RoundNum = 0;       // half of that
  bool IsReconnect = false;
  bool IsBattleExist = false;
  bool IsTv = false;  // replays a finished battle
  bool IsTvForResource = false;
  bool IsWatch = false;  // somebody else's
  bool IsWatchForResource = false;
  int WatcherUserID = 0;   // who is watched
  int BattleIdleTime = 0;  // seconds without a play
  int CancleDirectiveSkillTimes = 0;
  int LackOfMpTipsTimes = 0;
  bool IsRoundTimeOut = false;
  RoundTimeOut roundTimeOut;

 private:
  int Me() const;  // whose side is mine
  TeamPtr TeamAt(int index) const {
    return index >= 0 && index < static_cast<int>(teamList.size()) ? teamList[index] : nullptr;
  }

  std::vector<RolePtr> roles_;  // in the order of the start message
  std::map<std::string, RolePtr, std::less<>> roleDict_;
  std::vector<Watcher> watchers_;
  bool isSelfTurn_ = false;
  std::string seen_;  // the last battle, and through whose eyes
};

inline PvpSceneModel& Battle() {
  return Singleton<PvpSceneModel>::Ref();
}

}  // namespace Game
