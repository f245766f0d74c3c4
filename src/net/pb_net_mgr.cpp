#include "net/pb_net_mgr.h"

namespace Game {

void PBNetMgr::DisConnect() {
  _clientSocket.CloseSocket();
}

void PBNetMgr::SendMessage(int, const google::protobuf::MessageLite&, ReplyAction, bool, EnumLoadingStyle) {}

}  // namespace Game
