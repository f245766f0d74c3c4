#include "model/active_task_model.h"

#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtStart<ActiveTaskModel> kStarts("ActiveTaskModel");
static const AtLogout kForget("ActiveTaskModel", [] { Singleton<ActiveTaskModel>::Ref().Clear(); });
static const AtLogin kActive("ActiveTaskModel.ParseActive", [](const Protocol::response1002& reply) {
  if (reply.pyr().has_active()) Singleton<ActiveTaskModel>::Ref().ParseActive(reply.pyr().active());
});

void ActiveTaskModel::ParseActive(const Protocol::Active& active) {
  curActive = Active{active.pstate()};
}

}  // namespace Game
