#include "net/ask.h"

#include <google/protobuf/message_lite.h>

#include <charconv>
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

}  // namespace Game
