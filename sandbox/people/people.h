#pragma once

#include "sandbox/battle/room.h"

namespace sandbox {

class Change;
class Sandbox;

/// What somebody does now, a game state; 0: he is away. Also for those who live here.
int DoingOf(Sandbox& servers, int user);
/// When he left; 0: he is here.
int AwaySince(Sandbox& servers, int user);
/// Those who know him hear what he does now.
void TellDoing(Sandbox& servers, int user);

/// Each of them begins a month at a third of his height, and climbs by a point a day until he is there. To be
/// called every day.
void LetPeopleClimb(Sandbox& servers);

/// One of those who live here: the same number finds the same one.
int PersonBy(int number);
/// Somebody who lives here, with his own lineup. He plays by himself.
battle::Room::Guest GuestAs(Sandbox& servers, int person);
/// Whom a player meets when nobody else looks for a battle: one of them who is about as strong, of about his
/// rank, and free.
battle::Room::Guest RivalOf(Sandbox& servers, battle::Room::Guest player, int wins, int battle_type);
/// For whoever looks at his profile: there are battles of the last day.
void LetPlay(Sandbox& servers, int person);
/// One of them who is free to play, or who plays and may be watched. 0: nobody.
enum class Looking { ToPlay, ToWatch };
int FindPerson(Sandbox& servers, Looking why, int but = 0);

/// Somebody who lives here has lost to the player: he applauds, and looks who that was.
void Admire(Change& change, int person);

}  // namespace sandbox
