/*
 * Takes away the marks that the client reports as seen and replies with what is still marked under
 * each of those types. Marks come as plain ids or as ids with parts; an activity's task has a
 * second flag of its own, which is lowered along with its mark.
 */
#include "proto/proto_Request/CommonRequest.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/change.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// An activity says itself which of its tasks are new.
void NoLongerNew(Change& change, int activity, int task) {
  // Looked up with find, as brackets would make an empty activity for an unknown id.
  const auto mine = change.saved.mutable_activities()->mutable_common()->find(activity);
  if (mine == change.saved.mutable_activities()->mutable_common()->end()) return;
  for (ActivityTask& each : *mine->second.mutable_tasks())
    if (each.taskid() == task) each.set_taskstate(false);
}

/// He has seen them.
void Clear(Change& change, const request2102& request) {
  response2102 reply;
  for (const auto& [type, seen] : request.redpos()) {
    for (const auto& [id, value] : seen.redpos()) change.Unmark(type, id);
    for (const auto& [id, parts] : seen.redposs())
      for (const int part : parts.taskid()) {
        change.Unmark(type, id, part);
        if (type == ACTIVITY_TASK) NoLongerNew(change, id, part);
      }
    // Made even when no marks are known for the type, so that the reply still names it.
    RedPosMessage& left = (*reply.mutable_redpos())[type];
    left.set_redposvalue(MAP_VALUE);
    if (const auto known = change.saved.red_points().find(type); known != change.saved.red_points().end())
      left = known->second;
  }
  change.Reply(reply);
}
const Answers kRedPoints(2102, Clear);

}  // namespace
}  // namespace sandbox
