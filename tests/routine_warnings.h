/*
 * Decides whether a warning in the game's log belongs to its usual course, so that whoever reads
 * the log can pass over it. A line is compared with a fixed list of beginnings, then with two
 * endings and last by its first character. A line that matches none of these, the empty one
 * included, is not routine.
 */
#pragma once

#include <algorithm>
#include <array>
#include <string_view>

/// Warnings that the game gives on its usual way, for whoever reads its log afterwards.
inline bool IsRoutineWarning(std::string_view line) {
  using namespace std::string_view_literals;
  // These are compared with the start of a line only, so a text further inside it does not count.
  // A short entry such as "Range:" covers everything that begins with it; longer ones keep other
  // warnings visible.
  constexpr std::array kRoutine{
      "AudioMgr Create"sv,
      "FmodComponent Create"sv,
      "TimeActiomManager Create"sv,
      "load ab immediately :"sv,
      "CheckAppVersion "sv,
      "ClearDownLoadRes "sv,
      "Range:"sv,
      "socket connect 111 "sv,
      "socket connect 222 "sv,
      "socket connect success"sv,
      "validConn CloseSocket"sv,
      "SendMessage error"sv,
      "read: "sv,
      "http://"sv,  // what is posted without waiting for an answer
      "Connect start"sv,
      "OnReq1002 "sv,
      "Roleuid:"sv,
      "ShowTalentDialog talentID "sv,
      "UpdateTeamLineupTalent hero"sv,
      "OnRsp1002 "sv,
      "OnApplicationPause "sv,
      "OnApplicationQuit"sv,
      "Screen:"sv,
      "Roleuid:"sv,
      "OnReq1449 "sv,
      "OnRsp1443 "sv,
      "OnRsp1444"sv,
      "OnRsp1482 "sv,
      "OnClickHeroIcon "sv,
      "OnClickCard on choose card flag:"sv,
      "ShowRewardTips:"sv,
      "OnMatchingEvent "sv,
      "SetLables:"sv,
      "OnClickExit ShowEnd"sv,
      "OnCardReplaceEvent"sv,
      "role die!!"sv,
      "PopMsg ShowEnd"sv,
      "OnReq1113"sv,
      "Req1140"sv,
      "OnRsp1140"sv,
      "skip playSortCardAnim"sv,
      "OnReq1202 "sv,
      "OnReq2506"sv,
      "OnRsp2506"sv,
      "OnReq2701 "sv,
      "curTime:"sv,
      "ResetTeamLineupTalentID "sv,
      "UpdateTeamLineupTalent "sv,
      "OnEnterGameScene "sv,
      "GetTrialModeHeroTalentsWithLineup "sv,
      "ClickReward "sv,
      "Restore all layer"sv,
      "AddEventID:"sv,
      "resource play eventID:"sv,
      "no eventID to play"sv,
      "DoProcressWithAnimation "sv,
      "assets/hotres/ui/ui_award/ui_lobby_basic_itemmerge_"sv,  // the effect of the dust
      "UIMagicDustAsh:"sv,
  };
  // The two endings are for lines that begin with a changing name. The check for an empty line has
  // to come before the look at its first character.
  return std::ranges::any_of(kRoutine, [&](std::string_view text) { return line.starts_with(text); }) ||
         line.ends_with(" assetbundle not found") || line.ends_with(" assetbundle have loaded") ||
         (!line.empty() && line[0] >= '0' && line[0] <= '9');  // the beats: who plays, and the clocks
}
