#include "net/pb_net_mgr.h"

namespace Game {

void PBNetMgr::DisConnect() {
  _clientSocket.CloseSocket();
}

}  // namespace Game
