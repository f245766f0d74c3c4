#pragma once

namespace Protocol {

/// How far the arrangement of a battle with a friend has come: response1913.status.
enum class FriendFight {
  Revice = 1,  // a challenge has come
  Cancel,      // it was taken back
  Accept,
  Refuse,
  Fight,  // the other one is in a battle
  NoFriend,
  ChooseStart,  // both choose lineups
  ChooseEnd,    // one has chosen
  MatchEnd,     // the battle starts
  TimeOver,     // nobody has answered in time
};

}  // namespace Protocol
