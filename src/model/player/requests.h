#pragma once

#include <string>

#include "net/reply_action.h"

// What the player changes about himself, from any screen. PlayerController hears the answers.

namespace Game {

void ChangeName(const std::string& name, ReplyAction action = {});
/// Both are items that he owns.
void ChangeAvatar(int avatar, int frame, ReplyAction action = {});
void ChooseFavourite(int hero, ReplyAction action = {});
/// It opens in the browser.
void AnswerQuestionnaire(ReplyAction action = {});

void AskForZest(ReplyAction action = {});
/// Only when it should have grown.
void RefreshZest();

}  // namespace Game
