/*
 * Keeps the player's NewPeak record, copied from the login reply, and reads the state from it.
 */
#include "model/peak_model.h"

#include "foundation/singleton.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kRun("PeakModel.NewPeak", [](const Protocol::response1002& reply) {
  // Without this check protobuf would hand over a default record, and State() would no longer say
  // None.
  if (reply.pyr().has_newpeak()) Singleton<PeakModel>::Ref().SetNewPeak(&reply.pyr().newpeak());
});

void PeakModel::SetNewPeak(const Protocol::NewPeak* record) {
  NewPeak = record ? std::make_shared<Protocol::NewPeak>(*record) : nullptr;
}

PeakModel::PrePeakState PeakModel::State() const {
  return NewPeak ? static_cast<PrePeakState>(NewPeak->currstate()) : PrePeakState::None;
}

}  // namespace Game
