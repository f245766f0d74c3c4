/*
 * Turns the state number that a player reports into what others see of him: a text, a sign and,
 * where he can't be challenged, the reason. DoingOf looks the number up in kDoings and falls back
 * to kThere, so its callers get a row for any number. MayBeChallenged goes by the refusal of that
 * row, while IsInBattle keeps a list of its own and doesn't consult the table. It is all constexpr
 * and holds no changing state.
 */
#pragma once

#include "foundation/constant.h"

// What somebody is doing, as he shows it to others.

namespace Game {

enum class DoingSign { Online, Busy, Offline };

struct Doing {
  Constant::EnumGameModelType state;
  const char* text;  // language key
  DoingSign sign;
  // Must not be null, since MayBeChallenged reads its first character. It may differ from `text`:
  // somebody in the Shop state is shown with friend_72 but refused with friend_73.
  const char* refusal;  // why nobody can challenge him now: a language key. Empty: they can
};

// A state without a row here is shown as kThere, online and open to challenges, so a new busy
// state needs its row. In these rows Online goes with an empty refusal, Busy and Offline with a
// filled one; nothing enforces that, as both are typed by hand.
inline constexpr Doing kDoings[] = {
    {Constant::EnumGameModelType::Offline, "friend_90", DoingSign::Offline, "friend_90"},
    {Constant::EnumGameModelType::StandardModeBattle, "friend_61", DoingSign::Busy, "friend_61"},
    {Constant::EnumGameModelType::FriendBattle, "friend_58", DoingSign::Busy, "friend_58"},
    {Constant::EnumGameModelType::WaitBattle, "friend_59", DoingSign::Busy, "friend_59"},
    {Constant::EnumGameModelType::StandardModeIdle, "friend_60", DoingSign::Online, ""},
    {Constant::EnumGameModelType::StandardModeMatch, "friend_57", DoingSign::Busy, "friend_57"},
    {Constant::EnumGameModelType::ChangeLineup, "friend_67", DoingSign::Busy, "friend_67"},
    {Constant::EnumGameModelType::ArenaChoose, "friend_68", DoingSign::Busy, "friend_68"},
    {Constant::EnumGameModelType::ArenaBattle, "friend_69", DoingSign::Busy, "friend_69"},
    {Constant::EnumGameModelType::ArenaIdle, "friend_70", DoingSign::Online, ""},
    {Constant::EnumGameModelType::ArenaMatch, "friend_71", DoingSign::Busy, "friend_71"},
    {Constant::EnumGameModelType::Shop, "friend_72", DoingSign::Busy, "friend_73"},
    {Constant::EnumGameModelType::WatchBattle, "friend_79", DoingSign::Busy, "friend_79"},
    {Constant::EnumGameModelType::Moments, "friend_80", DoingSign::Online, ""},
    {Constant::EnumGameModelType::PostAMoment, "friend_81", DoingSign::Busy, "friend_84"},
    {Constant::EnumGameModelType::ReplyAMoment, "friend_82", DoingSign::Busy, "friend_85"},
    {Constant::EnumGameModelType::CardExchange, "friend_83", DoingSign::Busy, "friend_86"},
    {Constant::EnumGameModelType::TvBattle, "friend_87", DoingSign::Busy, "friend_88"},
    {Constant::EnumGameModelType::RankIdle, "friend_98", DoingSign::Online, ""},
    {Constant::EnumGameModelType::RankMatch, "friend_99", DoingSign::Busy, "friend_99"},
    {Constant::EnumGameModelType::RankBattle, "friend_100", DoingSign::Busy, "friend_100"},
    {Constant::EnumGameModelType::BattleEnd, "friend_94", DoingSign::Busy, "friend_94"},
    {Constant::EnumGameModelType::DrawCards, "friend_95", DoingSign::Busy, "friend_95"},
    {Constant::EnumGameModelType::Collecting, "friend_96", DoingSign::Online, ""},
    {Constant::EnumGameModelType::BattlePass, "friend_97", DoingSign::Online, ""},
    {Constant::EnumGameModelType::BeingInvited, "friend_101", DoingSign::Busy, "friend_101"},
    {Constant::EnumGameModelType::MomentFighting, "friend_102", DoingSign::Busy, "friend_102"},
    {Constant::EnumGameModelType::Trial, "friend_103", DoingSign::Busy, "friend_103"},
    {Constant::EnumGameModelType::SearchMatching, "friend_106", DoingSign::Busy, "friend_106"},
    {Constant::EnumGameModelType::PswMatchBattle, "friend_108", DoingSign::Busy, "friend_108"},
    {Constant::EnumGameModelType::InvitaFriendMatch, "friend_111", DoingSign::Busy, "friend_111"},
    {Constant::EnumGameModelType::PostCardComment, "friend_112", DoingSign::Busy, "friend_112"},
    {Constant::EnumGameModelType::ActivityBattle, "friend_113", DoingSign::Busy, "friend_113"},
    {Constant::EnumGameModelType::ActivityIdle, "friend_114", DoingSign::Busy, "friend_114"},
    {Constant::EnumGameModelType::RankChoose, "friend_115", DoingSign::Busy, "friend_115"},
};

/// For states that the table does not know: somebody who is simply there.
inline constexpr Doing kThere{Constant::EnumGameModelType::Online, "friend_32", DoingSign::Online, ""};

// The reference is to a constant with static storage, so it may be kept.
constexpr const Doing& DoingOf(int state) {
  for (const Doing& doing : kDoings)
    if (static_cast<int>(doing.state) == state) return doing;
  return kThere;
}

// ArenaIdle has an empty refusal and gives true, ArenaMatch has friend_71 and gives false. An
// unknown number gives true by way of kThere.
constexpr bool MayBeChallenged(int state) {
  return *DoingOf(state).refusal == '\0';
}

/// In a battle that others may watch.
constexpr bool IsInBattle(int state) {
  using State = Constant::EnumGameModelType;
  // A new kind of battle has to be added here as well as in kDoings. WaitBattle, WatchBattle,
  // TvBattle and PswMatchBattle are not in this list and give false.
  for (const State battle : {State::StandardModeBattle, State::FriendBattle, State::ArenaBattle,
                             State::RankBattle, State::Trial, State::ActivityBattle})
    if (static_cast<int>(battle) == state) return true;
  return false;
}

}  // namespace Game
