#pragma once

#include <functional>
#include <string>

#include "model/cards/lineup_events.h"
#include "model/cards/team_lineup_model.h"
#include "net/reply_action.h"
#include "ui/stack/bundle.h"

namespace Game {

/// Saves lineups and opens their screens: `Singleton<TeamLineupController>`.
class TeamLineupController {
 public:
  static constexpr int PID1201 = 1201, PID1202 = 1202;

  // Bus events.
  static constexpr auto EventSaveTeamLineup = kLineupSaved;
  static constexpr auto EventExitAndSaveTeamLineup = kLineupEdited;
  static constexpr auto EventRefreshTeamLineup = kLineupChanged;
  static constexpr auto EventRefreshTeamLineupCardColor = kLineupCardsMoved;
  static constexpr auto EventRefreshTeamLineMainUI = kLineupSwitched;

  /// Saves it as the one in use. Check it first (TeamLineupModel::CheckTeamLineup).
  void OnReq1201(const TeamLineupModel::TeamLineup& lineup, ReplyAction action = {}, bool showLoading = true);
  /// A hero's talent has changed outside of the lineups. There is no answer.
  void OnReq1202(const std::string& cardUid, int talentId);
  /// Takes a forgotten talent out of all lineups.
  void ResetTeamLineupTalentID(int heroID, int talentID);

  /// Whether the cards of the current lineup have reached this level.
  static bool JudgeCardslevelIsSatisfy(int level);

  /// The editor, with the lineup in use of that kind.
  static void ShowTeamLineupMainLayer(int battleType, const std::string& title);
  static void ShowTeamLineupCreateDialog();
  /// What is wrong with a lineup. The layer below gets the answer as result of request 1.
  static void ShowTeamLineupALert(const std::string& msg, Action onContinueCallback, Action onCancelCallback);
  static void ShowTeamLineupReNameDialog(int id);
  /// `action` gets the battle type chosen, `id` and the text.
  static void ShowSelectBattleTypeDialog(std::function<void(int, int, std::string)> action, bool touchClose,
                                         int id = 0, const std::string& str = {}, bool isPswMatch = false,
                                         bool isMoment = false);
  /// The player chooses a lineup. `action` runs once he wants to go on with it (the lineup in use),
  /// `cancel` when he goes back.
  static void ShowTeamLineupChooseDialog(TeamLineupModel::TeamLineupChooseType type, Action action,
                                         Action cancel = {}, const std::string& titileName = {});
};

}  // namespace Game
