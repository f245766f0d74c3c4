/*
 * Turns a friend record into a Social; a follow state beyond 0 to 3 is clamped.
 */
#include "model/social_model.h"

#include <algorithm>

#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

Social::Social(const Protocol::Friend& record)
    : userId(record.friendid()),
      name(record.name()),
      relationshipState(static_cast<Relationship>(std::clamp(record.followstat(), 0, 3))) {}

}  // namespace Game
