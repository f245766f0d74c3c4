#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {
class Object;
}

namespace Game {

/// Where the publisher's account service stands.
enum class SDKState2 {
  NoInit,
  Initing,
  InitFail,
  InitSucc,
  Logining,
  LoginFail,
  LoginSucc,
  LoginCancel,
  ExitLogin,
  PayBegin,
  PayEnd,
};

/// What the account service's login returned: `Singleton<SDKData>`. Without that service `Uuid` is the name
/// that the player has typed. Survives the return to the login screen.
struct SDKData {
  std::string Uuid;
  std::string Token;
  std::string Platform;
  std::string UnionId;
  std::string NickName;
  std::string UserName;
  std::string Extra;
  std::string IdentityBirthday;
  std::string IdentityAge;

  void Clear();
};

/// One payment order.
struct Product {
  int rechargeID = 0;
  std::string productId;
  std::string productName;
  int currencyNum = 0;  // hundredths of the currency's unit
  int roleId = 0;
  std::string roleName;
  int serverId = 0;
  std::string serverName;
  std::string orderId;
  std::string notifyURL;
  int amountExchange = 0;
  std::string currency;
  std::string countryCode;
};

/// What the game asks of the publisher's account service. As it stands here it does nothing and answers the
/// defaults of a game without that service.
class SDKInterface {
 public:
  virtual ~SDKInterface() = default;
  void SetState(SDKState2 state) { sdkState = state; }
  SDKState2 GetState() const { return sdkState; }
  virtual void DoStart() {}
  virtual void DoInit() {}
  virtual void DoLogin() {}
  virtual void DoLogout() {}
  virtual void UnbindAccount() {}
  virtual void DoExitGame() {}
  virtual void AccountLinkChect() {}
  virtual void SetAcountLink(int state) {}
  virtual void DoSwitchAccount() {}
  virtual void DoUserCenter(int roleId, const std::string& roleName) {}
  virtual void GetCountryCode() {}
  /// None when there is no service to pay with.
  virtual std::shared_ptr<Product> DoPay(int rechargeID, const std::string& productId,
                                         const std::string& productName, int amountExchange,
                                         const std::string& currency, int currencyNum, int shopID) {
    return nullptr;
  }
  virtual std::shared_ptr<Product> DoSubPay(int rechargeID, const std::string& productId,
                                            const std::string& productName, int amountExchange,
                                            const std::string& currency, int currencyNum) {
    return DoPay(rechargeID, productId, productName, amountExchange, currency, currencyNum, 0);
  }
  virtual void ServiceDoInit() {}
  virtual void ServiceShowService(int serverId, int playerId, const std::string& playerName, int playerLevel,
                                  int vipLevel, const std::string& gameVersion, const std::string& uuid,
                                  bool enterGame) {}
  virtual std::string GetDataAppId() { return "0"; }
  virtual std::string GetChannelId() { return "2000"; }
  virtual std::string GetPlatfromName() { return "brisco"; }
  virtual std::string GetDeviceId() { return {}; }
  virtual void GetMigrationCode() {}
  virtual void QueryMigrationCode(const std::string& migrationCode) {}
  virtual void ConfirmMigrationCode(const std::string& migrationCode) {}
  virtual void EventGameActivity() {}
  virtual void EventInitSuccess() {}
  virtual void EventResourceLoad() {}
  virtual void EventLogin(const std::string& uuid) {}
  virtual void EventEnterGame() {}
  virtual void EventPaySucc(const std::string& amount) {}
  virtual void EventPayFail() {}
  virtual void EventRoleLevel(int previousStarLevel, int starLevel) {}
  virtual void EventRoleChat(int starLevel, const std::string& text, int time, int toUserId,
                             const std::string& toName) {}

 private:
  SDKState2 sdkState = SDKState2::NoInit;
};

/// The way to the publisher's account service and its event reports.
class SDKManager {
 public:
  // Bus events.
  static constexpr const char* SDK_Event_PayCallback = "SDK_Event_PayCallback";
  static constexpr const char* SDK_Event_ShareFinish = "SDK_Event_ShareFinish";
  static constexpr const char* SDK_Event_AccountLinkCheck = "SDK_Event_AccountLinkCheck";
  static constexpr const char* SDK_Event_AccountLinkCallBack = "SDK_Event_AccountLinkCallBack";
  static constexpr const char* SDK_Event_LoginSuccess = "SDK_Event_LoginSuccess";
  static constexpr const char* SDK_Event_Logout = "SDK_Event_Logout";

  static SDKInterface& GetInstance();
  /// Reports what a player has reached, "reportDraw"; 0 for an event without a value.
  static void AddSDKEvents(const std::string& event, float value = 0, const std::string& key = {});
  /// Reports what a player has paid in all, before and after a recharge, in hundredths.
  static void IsAddEventTotalPayment(int oldTotalPay, int newTotalPay) {}
  /// Ends the program.
  static void DoKillGame();

  /// The next login screen starts the game by itself.
  static inline bool AUTO_LOGIN = false;
};

/// What kind of build this is.
class SysPlatform {
 public:
  /// Off unless a run setting turns it on: the game then takes a typed name as the account.
  static inline bool SDK_FLAG = false;

  static bool IsUsingSDK() { return SDK_FLAG; }
  static void DisableSDK() { SDK_FLAG = false; }
  static bool IsDebug();
  static bool isLogin();
  static std::string GetUuid();
  static int GetOs() { return 2; }
  /// Shows it in debug builds only.
  static void HideDebugCompent(engine::Object* object);
};

// The attribution and analytics services: silent without the publisher's account service.

class AdjustSdkManager {
 public:
  static void InitAdjust() {}
  static void TrackEventActive() {}
  static void TrackEventReg() {}
  static void TrackEventLogin() {}
  /// In hundredths.
  static void TrackEventIncome(double money, const std::string& currency) {}
};

class SDKAppsFlyer {
 public:
  static void Init() {}
  static void TrackEvent(const std::string& eventName) {}
};

class KesTrinSDKManager {
 public:
  static void Init() {}
  static void OnBuy(const std::string& item, float value, int count, const std::string& param) {}
};

class TrackingIOSDKManager {
 public:
  static void Init() {}
  static void Register(const std::string& account) {}
  static void Login(const std::string& account) {}
};

/// Records battles as videos, where a device can.
class GameRecorderManager {
 public:
  static constexpr const char* UpdateImageDragEvent = "GameRecorderManager.UpdateImageDrag";
  static GameRecorderManager& Instance();
  bool JudgeMechineSupportRecording() const { return false; }
  bool ForceCloseRecording() const { return true; }
  /// What the player has chosen: 1 a button, 2 off, 3 every battle; 0 nothing yet.
  int GetPlayerRecorderData() const;
  void SavePlayerRecorderData(int sign);
  void JudgeShowRecorder() {}
  void StopAutoRecorder() {}
};

}  // namespace Game
