/*
 * Remembers what the player was last said to be doing, so the server is told only of changes and
 * again after a reconnect, and passes on the steps a new player reaches.
 */
#include "model/player/reports.h"

#include <utility>

#include "foundation/after_event.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "net/connection_events.h"
#include "proto/proto_Request/BaseRequest.pb.h"

namespace Game {

namespace {

auto reported_doing = Constant::EnumGameModelType::None;

void TellDoing() {
  Protocol::request1605 request;
  request.set_ty(static_cast<int>(reported_doing));
  Ask(request);
}
const AfterEvent kTellsDoingAgain(kReconnected, TellDoing);  // nobody knows it of the new connection
// Without this, the next login would send nothing if its first doing equalled the last one before
// the logout.
const AtLogout kForgetDoing("ReportDoing", [] { reported_doing = Constant::EnumGameModelType::None; });

}  // namespace

void ReportDoing(Constant::EnumGameModelType doing) {
  // The new value is stored before TellDoing runs, which reads it from there.
  if (std::exchange(reported_doing, doing) != doing) TellDoing();
}

Constant::EnumGameModelType ReportedDoing() {
  return reported_doing;
}

void ReportStep(int step) {
  Singleton<PlayerModel>::Ref().BaseInfo.LogStep(step);
}

void ReportTutorialStep(int position, int level) {
  // Level 3, position 7 gives 10307. Positions have to stay below 100, or they run into the next
  // level's numbers.
  ReportStep(10000 + level * 100 + position);
}

}  // namespace Game
