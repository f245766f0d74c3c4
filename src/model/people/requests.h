#pragma once

#include "net/reply_action.h"

// What the player wants of somebody whom he meets, on any screen. FriendController hears the answers,
// PlayerController that with the profile.

namespace Game {

/// Who is he? kSocialFound and kFriendFound tell.
void LookUp(int userId, ReplyAction action = {});
/// Opens his profile as soon as the server has told it.
void AskForProfile(int userId, ReplyAction action = {});
/// kFollowAnswered tells what has come of it. `status`: 2 follow him.
void AskToFollow(int userId, int status = 2, ReplyAction action = {});
void Applaud(int userId, ReplyAction action = {});

}  // namespace Game
