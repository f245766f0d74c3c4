/*
 * Hears the server's messages 2401 and 2402, updates or removes the marquee in MarqueeModel, and
 * then announces it on the bus.
 */
#include "lobby/marquee_controller.h"

#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "model/player/marquee_model.h"
#include "net/from_server.h"
#include "proto/proto_Response/MarqueeResponse.pb.h"

namespace Game {

namespace {

void HearMarquee(const Protocol::response2401& push) {
  // A push without a marquee leaves the model as it is, but listeners are told all the same.
  if (push.has_marquee()) Singleton<MarqueeModel>::Ref().Update(push.marquee());
  MessageCenter::DispatchMessage(kMarqueeUpdated);
}
const FromServer kMarquee(2401, HearMarquee);

void HearMarqueeEnd(const Protocol::response2402& push) {
  Singleton<MarqueeModel>::Ref().Remove(push.mid());
  MessageCenter::DispatchMessage(kMarqueeRemoved);
}
const FromServer kMarqueeEnd(2402, HearMarqueeEnd);

}  // namespace

}  // namespace Game
