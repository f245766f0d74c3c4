/*
 * Builds the requests with which the player changes his own data and hands them to Ask together
 * with the caller's action. Those sent with Loading::Icon are the player's own choices; the one
 * for zest goes without it.
 */
#include "model/player/requests.h"

#include <fmt/format.h>

#include <utility>

#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "proto/proto_Request/BaseRequest.pb.h"

namespace Game {

void ChangeName(const std::string& name, ReplyAction action) {
  Protocol::request1602 request;
  request.set_nickname(name);
  request.set_isnewhandchangename(Singleton<PlayerModel>::Ref().BaseInfo.isNewbie);
  Ask(request, std::move(action), Loading::Icon);
}

void ChangeAvatar(int avatar, int frame, ReplyAction action) {
  Protocol::request1607 request;
  // Both ids travel in one string: avatar 7 with frame 12 becomes "7_12".
  request.set_avatarid(fmt::format("{}_{}", avatar, frame));
  Ask(request, std::move(action), Loading::Icon);
}

void ChooseFavourite(int hero, ReplyAction action) {
  Protocol::request1614 request;
  request.set_cardid(hero);
  Ask(request, std::move(action), Loading::Icon);
}

void AnswerQuestionnaire(ReplyAction action) {
  Ask(Protocol::request1603(), std::move(action), Loading::Icon);
}

void AskForZest(ReplyAction action) {
  Ask(Protocol::request1609(), std::move(action));
}

void RefreshZest() {
  PlayerModel& player = Singleton<PlayerModel>::Ref();
  // Has to come first, as the checks below read CheeseData after it.
  player.RefreshCheese();
  const PlayerModel::Cheese& cheese = player.CheeseData;
  if (cheese.cheeseNum >= cheese.cheeseMaxNum) return;
  // More than a full interval has to have passed: at an interval of 300, a difference of 300 asks
  // nothing and 301 does.
  if (Singleton<TimeTools>::Ref().GetServerTime() - cheese.cheeseUpdateTime <= cheese.cheeseIncreaseInterval)
    return;
  AskForZest();
  engine::LogInfo("SendRefreshCheese...");
}

}  // namespace Game
