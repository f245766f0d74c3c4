#pragma once

#include <functional>
#include <string>

#include "engine/core/event.h"
#include "net/client_socket.h"
#include "net/login_model.h"
#include "net/reply_action.h"

namespace engine {
class Component;
}
namespace Protocol {
class RoleBaseInfo;
class response1002;
}  // namespace Protocol

namespace Game {

class PBNetMgr;

/// Carries a player from the server list into the game, and back in when the connection is lost:
/// `Singleton<LoginController>`. Main thread only.
///
/// First login: StartLogin -> web login -> server code -> update check -> Connect -> 1002 -> "Rsp1002".
/// The heartbeat asks for reconnects, which walk the same road without the login screen.
class LoginController {
 public:
  /// CONN_OK or CONN_ERR. CONN_OK also means that a dialog or the update has taken over.
  using StatusCallback = std::function<void(ClientSocket::EStatus)>;
  using ReconnectCallback = std::function<void(LoginModel::ReconnectStatus)>;

  static constexpr int PID1002 = 1002, PID1004 = 1004, PID1006 = 1006, PID1010 = 1010, PID1011 = 1011,
                       PID1012 = 1012;
  static constexpr engine::Event<bool> ProtRsp1002{"Rsp1002"};  // true when a battle waits
  /// A player, as the server knows him.
  static constexpr engine::Event<Protocol::RoleBaseInfo> CheckPlayerInfoEvent{
      "LoginController.CheckPlayerInfoEvent"};
  /// A LoginModel::LoginStep.
  static constexpr engine::Event<int> LoginStepEvent{"LoginController.LoginStepEvent"};

  static inline int ShowConnectToastCount = 0;  // failures since the last connection; only the first is shown
  static inline int ShowInitSdkCount = 0;       // code -1 since the last connection

  LoginController();

  void GetServerList(engine::Component* host, std::function<void()> completion);
  void StartLogin(engine::Component* host, int serverId, bool isReconnect, StatusCallback callback);
  void StartLogin(engine::Component* host, int serverId, StatusCallback callback) {
    StartLogin(host, serverId, false, std::move(callback));
  }
  void DoServerCodeEvent(engine::Component* host, int code, bool isReconnect, StatusCallback callback);
  void Connect(bool isReconnect, StatusCallback callback);

  void OnReq1002(int reconnect, ReplyAction action);
  void OnRsp1002(const Protocol::response1002& reply);
  /// Tells the server the new language.
  void OnReq1010(const std::string& language);
  /// Which role belongs to this publisher account? Answered by CheckPlayerInfoEvent.
  void OnReq1012(const std::string& uuid);

  /// The alert of an account in error comes back over every new layer until it is confirmed.
  void ShowAccountErrorDialog(bool judgeScene);
  /// False when the login scene is shown already.
  bool ReturnToLoginScene();
  /// Leaves the game for the login scene and forgets what belongs to the player.
  void ClearData();
  /// The same, but stays where it is.
  void SignOut();

  /// Logs in again. The heartbeat asks once more after every RECON_FAIL.
  void ReConnect(ReconnectCallback callback);
  /// Counts how often it is asked: the 20th time gives a hanging reconnect up. For the heartbeat only.
  bool IsReconnectIng();
  bool IsReconnectTimeOut() const { return isReconnectTimeOut_; }
  /// No reconnect any more until the player is back in the login scene.
  void SetReconnectTimeOut();
  /// Tells the player so, and leads there.
  void ShowReturnLoginDialog();
  void IncreaseReconnectCount() { ++reconnectCount_; }
  void ResetReconnectVariable();

  /// Tells how far the login is, to the log and on the bus.
  void LoginStep(LoginModel::LoginStep step);
  /// The same for the user centre, while it wants to know.
  static void LoginLog(int code, const std::string& info = {});

  void SetServerInfo(const std::string& host, int port);
  const std::string& GetServerIP() const { return hostUrl_; }

 private:
  void InitData(const Protocol::response1002& reply);
  void ProcressTutorialReconnect(bool waitBattle);
  void ForgetAttempts();
  void OnConnectResult(ClientSocket::EStatus status, bool isReconnect, StatusCallback callback);
  void OnNoReply(bool isReconnect);
  void OnRefused();
  void ShowReconnectDialog(int remaining);
  void DoReLogin(ReconnectCallback callback);
  void DoReConnectTimeOut(int count, const ReconnectCallback& callback);

  std::string hostUrl_;
  int port_ = 40004;
  int reconnectCount_ = 0;
  bool isReconnectIng_ = false;
  bool isReconnectTimeOut_ = false;
  static constexpr int maxCheckReconnectIngNum_ = 20;
  int checkReconnectIngNum_ = 0;
  static constexpr float kReplyTime = 10;  // seconds from the connection to reply 1002
  bool awaitsReply_ = false;
  int login_ = 0;               // counts the web logins, attempt_ the connections: only the latest of each
  int attempt_ = 0;             // may still have a result
  StatusCallback onConnected_;  // of that one; never leaves the main thread
  PBNetMgr& mpbNetMgr_;
};

}  // namespace Game
