#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Game {

/// What the user centre has told and what it is told: `Singleton<LoginModel>`. Survives the return to the
/// login screen.
class LoginModel {
 public:
  /// The "code" of a web login.
  enum class ServerStatus {
    Freeze = -2,
    UnNormal = -1,
    Normal = 1,
    StopService = 20,
    ForcedUpdate = 30,
    UpdatePrompt = 40
  };
  enum class ReconnectStatus { RECON_OK, RECON_FAIL, RECON_TIMEOUT };
  enum class LoginStep {
    Logo = 1000,
    InitConfig = 2000,
    PrivacyPolicy = 2100,
    InitSDK = 3000,
    ServerList = 4000,
    ServerListError = 4001,
    DownloadObb = 4100,
    LoginScene = 5000,
    LoginSDK = 6000,
    LoginLoginServer = 7000,
    LoginLoginServerError = 7001,
    Upgrade = 7100,
    HotUpdate = 7200,
    LoginServerErrorCodeStopService = 8100,
    LoginServerErrorCodeFreeze = 8200,
    TcpConnect = 9000,
    TcpConnectError = 9100,
    TcpConnectTimeout = 9200,
    TcpConnectOk = 9300,
    LoginProtocol = 10000,
    LoginProtocolRecv = 10100,
    HomeScene = 11000,
  };
  struct ServerInfo {
    int serverId = 0;
    std::string name;
    int status = 0;
    std::string svrOpenDate;
  };

  LoginModel();

  // The bodies of the requests: JSON with its members in a fixed order.
  std::string CreateGetSrvListReq() const;
  std::string CreateLoginWebReq(int serverId);
  std::string CreateCdKeyRequest(const std::string& code) const;
  static std::string CreateLogReq(int step, const std::string& info);

  // The replies. Members that are missing or of another type throw std::runtime_error, which never quotes the
  // reply.
  void ParseServerList(std::string_view reply);
  void ParseLoginWeb(std::string_view reply);
  /// 0 received, -1 unreadable, else an error code.
  int ParseCdKeyResult(std::string_view reply) const;

  void AddServerInfo(ServerInfo info);
  const ServerInfo* FindServerInfo(std::string_view name) const;
  const ServerInfo* FindServer(int id) const;
  bool IsWhitelist() const { return iswhitelist == 1; }
  void Clear() {}

  /// The game's language as the user centre and the game server are told it, "English".
  static std::string Language();

  int Waitbattle = 0;  // 1: the latest login again found a battle that still runs
  std::string randomName;
  bool IsAccountError = false;
  std::string ServerVersion;
  std::vector<ServerInfo> ServerInfos;

  int gameid = 0;
  std::string version;
  std::string channel = "2000";
  std::string phoneUuid;
  std::string UUID;
  std::string deviceModel;
  std::string deviceName;
  std::string deviceSysName;
  std::string sdkDeviceId;

  int serverID = 0;
  std::string serverName;
  int iswhitelist = 0;
  int hideweb = 0;
  int debugInfo = 0;
  std::string resVersion;
  std::string resUrl;
  std::string obbUrl;
  std::string payNotifyUrl;
  std::string ip;
  std::string localIp;
  int port = 0;
  int userId = 0;
  int loginTime = 0;
  std::string loginToken;
  int code = 0;
  std::string desct;
  std::string descc;
  std::string appUrl;
  std::string maintainUrl;
  std::string maintainImgUrl;
};

}  // namespace Game
