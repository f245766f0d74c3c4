#pragma once

#include <functional>
#include <string>

#include "engine/core/describe.h"
#include "net/client_socket.h"
#include "net/proto_dispatcher.h"

namespace Game {

/// The connection to the game server: `Singleton<PBNetMgr>`. Main thread only. Features neither send nor
/// listen here: see Ask and FromServer.
class PBNetMgr {
 public:
  /// How the loading icon looks; only the first one blocks touches.
  enum class EnumLoadingStyle { CommonLoading, WeakNetWorkLoading };
  /// Called on the thread where the event arose.
  using OnResult = std::function<void(ClientSocket::EStatus)>;

  ~PBNetMgr() { DisConnect(); }

  /// See ClientSocket::Connect.
  void Connect(const std::string& host, int port, OnResult onResult);
  void DisConnect();
  bool IsConnected() const;
  /// Seconds for which the frame that is being handled has waited for the main thread.
  double Waited() const { return waited_; }

  /// `action` runs once, after the reply has been handled; a reply with an error code does not run it.
  /// Lost without a trace when there is no connection.
  void SendMessage(int messageID, const google::protobuf::MessageLite& body, ReplyAction action = {},
                   bool showLoading = false, EnumLoadingStyle loadingStyle = EnumLoadingStyle::CommonLoading);
  /// The same for scripts, which bring the body as bytes.
  void LuaSendMessage(int messageID, std::string body, ReplyAction action = {}, bool showLoading = false,
                      EnumLoadingStyle loadingStyle = EnumLoadingStyle::CommonLoading);

  ProtoDispatcher& Dispatcher() { return protoDispatcher_; }

 private:
  /// Gives the number of the next one.
  int EndConnection();
  void OnNetResult(int connection, const OnResult& onResult, ClientSocket::EStatus status,
                   std::optional<std::string> payload);

  double waited_ = 0;
  int connection_ = 0;  // changes with every one that is opened or closed
  ProtoDispatcher protoDispatcher_;
  ClientSocket clientSocket_;

  DESCRIBE_RECORD(PBNetMgr, METHODS(DisConnect, IsConnected))
};

}  // namespace Game
