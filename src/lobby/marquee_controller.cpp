#include "lobby/marquee_controller.h"

#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/marquee_model.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Response/MarqueeResponse.pb.h"

namespace Game {

static const AtStart<MarqueeController> kStartMarqueeController("MarqueeController");

MarqueeController::MarqueeController() {
  PBNetMgr& net = Singleton<PBNetMgr>::Ref();
  net.RegMessage(PID2401, this, &MarqueeController::OnRsp2401);
  net.RegMessage(PID2402, this, &MarqueeController::OnRsp2402);
}

void MarqueeController::OnRsp2401(const Protocol::response2401& push) {
  if (push.has_marquee()) Singleton<MarqueeModel>::Ref().Update(push.marquee());
  MessageCenter::DispatchMessage(kMarqueeUpdated);
}

void MarqueeController::OnRsp2402(const Protocol::response2402& push) {
  Singleton<MarqueeModel>::Ref().Remove(push.mid());
  MessageCenter::DispatchMessage(kMarqueeRemoved);
}

}  // namespace Game
