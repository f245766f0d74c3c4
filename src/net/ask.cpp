#include "net/ask.h"

#include <google/protobuf/message_lite.h>

#include <charconv>
#include <chrono>
#include <map>
#include <string>

#include "foundation/singleton.h"
#include "net/pb_net_mgr.h"

namespace Game {

void Ask(const google::protobuf::MessageLite& request, ReplyAction action, Loading loading) {
  const std::string type = request.GetTypeName();
  int number = 0;  // of Protocol.request1712
  std::from_chars(type.data() + type.find_first_of("0123456789"), type.data() + type.size(), number);
  using Style = PBNetMgr::EnumLoadingStyle;
  Singleton<PBNetMgr>::Ref().SendMessage(
      number, request, std::move(action), loading != Loading::None,
      loading == Loading::LightIcon ? Style::WeakNetWorkLoading : Style::CommonLoading);
}

void AskOnce(const google::protobuf::MessageLite& request, ReplyAction action) {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds kAnswerTakes{1500};
  static std::map<std::string, Clock::time_point> asked;
  const Clock::time_point now = Clock::now();
  std::erase_if(asked, [&](const auto& before) { return now - before.second > kAnswerTakes; });
  const std::string what = request.GetTypeName() + request.SerializeAsString();
  if (!asked.emplace(what, now).second) return;
  Ask(request, [what, action = std::move(action)](const Protocol::AddField& head) {
    asked.erase(what);
    action(head);
  });
}

}  // namespace Game
