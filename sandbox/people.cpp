#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// What players know of each other.

namespace sandbox {
namespace {

using namespace Protocol;

const Serves kPeople([](Sandbox& servers) {
  servers.game.OnPlayer<request1605>(
      1605, [](Session& session, const request1605& request) { session.doing = request.ty(); });
  servers.game.OnPlayer<request1617>(1617, [&servers](Session& session, const request1617& request) {
    for (int i = 0; i < request.userid_size(); ++i) {
      response1617 info;
      info.set_userid(request.userid(i));
      if (const Accounts::Account* account = servers.accounts.Find(request.userid(i))) {
        info.set_nickname(account->player->actinfo().nickname());
        info.set_activestate(account->player->active().pstate());
      }
      if (i + 1 == request.userid_size())
        session.Reply(info);
      else
        session.Push(1617, info);
    }
  });
});

}  // namespace
}  // namespace sandbox
