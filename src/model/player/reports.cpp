#include "model/player/reports.h"

#include <utility>

#include "foundation/singleton.h"
#include "model/player/player_model.h"
#include "net/ask.h"
#include "proto/proto_Request/BaseRequest.pb.h"

namespace Game {

void ReportDoing(Constant::EnumGameModelType doing) {
  static auto reported = Constant::EnumGameModelType::None;
  if (std::exchange(reported, doing) == doing) return;
  Protocol::request1605 request;
  request.set_ty(static_cast<int>(doing));
  Ask(request);
}

void ReportStep(int step) {
  Singleton<PlayerModel>::Ref().BaseInfo.LogStep(step);
}

void ReportTutorialStep(int position, int level) {
  ReportStep(10000 + level * 100 + position);
}

}  // namespace Game
