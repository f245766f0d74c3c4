#pragma once

namespace PVP {

/// The kind of a battle, as the messages count it.
enum class BattleType {
  None,
  Training,  // practice against the computer
  PVE,
  PVPFriend,
  PVPTutorial,
  Standard,
  Peak,
  Ranking,
  PracticeTraninig,
  Trial,
  UnlimitVs,
  ArenaVs,
  Psw_FairVs,
  Psw_UnlimitVs,
  Psw_ArenaVs,
  Activity_Battle,
  Arena2Vs,
  Psw_Arena2Vs,
};

}  // namespace PVP
