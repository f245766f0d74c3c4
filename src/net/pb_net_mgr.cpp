#include "net/pb_net_mgr.h"

#include "foundation/do_on_main_thread.h"
#include "foundation/singleton.h"
#include "net/update_heartbeat.h"

namespace Game {

void PBNetMgr::Connect(const std::string& host, int port, OnResult onResult) {
  _clientSocket.Connect(host, port,
                        [this, onResult = std::move(onResult)](ClientSocket::EStatus status,
                                                               std::optional<std::string> payload) {
                          OnNetResult(onResult, status, std::move(payload));
                        });
}

void PBNetMgr::DisConnect() {
  _clientSocket.CloseSocket();
}

bool PBNetMgr::IsConnected() const {
  return _clientSocket.IsConnected();
}

/// On the thread where the event arose.
void PBNetMgr::OnNetResult(const OnResult& onResult, ClientSocket::EStatus status,
                           std::optional<std::string> payload) {
  if (status == ClientSocket::EStatus::RECV_END) {
    DoOnMainThread::Post([this, payload = std::move(payload)] {
      _protoDispatcher.OnDispatch(payload);
      if (payload) _clientSocket.Consumed(payload->size());
      UpdateHeartbeat::Instance().ResetHeartbeatCount();
    });
  }
  if (onResult) onResult(status);
}

void PBNetMgr::SendMessage(int messageID, const google::protobuf::MessageLite& body, ReplyAction action,
                           bool showLoading, EnumLoadingStyle loadingStyle) {
  if (showLoading) DoOnMainThread::ShowNetWorkLoading(messageID, static_cast<int>(loadingStyle));
  _clientSocket.SendMessage(_protoDispatcher.BuildMessage(messageID, body, std::move(action)));
}

void PBNetMgr::LuaSendMessage(int messageID, std::string body, ReplyAction action, bool showLoading,
                              EnumLoadingStyle loadingStyle) {
  if (showLoading) DoOnMainThread::ShowNetWorkLoading(messageID, static_cast<int>(loadingStyle));
  _clientSocket.SendMessage(_protoDispatcher.LuaBuildMessage(messageID, std::move(body), std::move(action)));
}

void PBNetMgr::RegMessage(int messageID, ProtoDispatcher::OnMessage handler) {
  _protoDispatcher.RegMessage(messageID, std::move(handler));
}

}  // namespace Game
