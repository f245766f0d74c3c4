#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"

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
  static std::shared_ptr<Product> CreateProduct(int rechargeID, const std::string& productId,
                                                const std::string& productName, int amountExchange,
                                                const std::string& currency, int currencyNum);
  /// By which the screen that sells knows the answer to its own payment.
  static std::string GgenerateOrderID(int rechargeID);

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

/// What the game asks of the publisher's services: accounts, payment, customer service, reports. What an
/// edition does not have stays as it is here. Without the services, see SysPlatform, nothing does anything.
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
  /// The same for what is paid month by month.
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

/// The way to the publisher's services and its event reports.
class SDKManager {
 public:
  // What is reported; the value is 0 for most.
  static constexpr const char *SDK_EventName_Activation = "reportActivation",
                              *SDK_EventName_Register = "reportRegister",
                              *SDK_EventName_ReportOnline = "reportOnline",
                              *SDK_EventName_ReportFinishGuide = "reportFinishGuide",
                              *SDK_EventName_ReportSkipGuide = "reportSkipGuide",
                              *SDK_EventName_ReportStartCheckOut = "reportStartCheckOut",
                              *SDK_EventName_ReportCancelPay = "reportCancelPay",
                              *SDK_EventName_ReportPay = "reportPay",
                              *SDK_EventName_ReportCardLevel = "reportCardLevel",
                              *SDK_EventName_ReportPaytimes = "reportPaytimes",
                              *SDK_EventName_ReportPassGolden = "reportPassGolden",
                              *SDK_EventName_ReportPassPlus = "reportPassPlus",
                              *SDK_EventName_ReportPaymentTotal = "reportPaymentTotal",
                              *SDK_EventName_ReportVictoryTotal = "reportVictoryTotal",
                              *SDK_Event_Tutorial_level = "reportTutorialLevel",
                              *SDK_Event_BattlePass_level = "reportBattlePasslevel",
                              *SDK_Event_Star_level = "reportStarlevel",
                              *SDK_Event_Star_UpGrade = "reportStarUpGrade",
                              *SDK_Event_Unlock_Task = "reportUnlockTask",
                              *SDK_Event_Unlock_Item = "reportUnlockItem",
                              *SDK_Event_FinishTask = "reportFinishTask",
                              *SDK_Event_DiamondDraw = "reportDraw",
                              *SDK_Event_CardUpGrad = "reportCardUpGrad",
                              *SDK_Event_FWBonus = "reportFWBounus",
                              *SDK_Event_BuyGoldCoin = "reportBuyGoldCoin",
                              *SDK_Event_TradeSuccess = "reportTradSuccess";

  // The first value is the status, as this edition words it.
  /// The order, and whether it is paid: src/shop/payment.h listens.
  static constexpr engine::Event<std::string, std::string, bool> SDK_Event_PayCallback{
      "SDK_Event_PayCallback"};
  static constexpr engine::Event<std::string> SDK_Event_ShareFinish{"SDK_Event_ShareFinish"};
  /// The error's code, and the platform or what to tell.
  static constexpr engine::Event<std::string, std::string, std::string> SDK_Event_AccountLinkCheck{
      "SDK_Event_AccountLinkCheck"};
  /// What to tell.
  static constexpr engine::Event<std::string, std::string> SDK_Event_AccountLinkCallBack{
      "SDK_Event_AccountLinkCallBack"};
  static constexpr engine::Event<> SDK_Event_LoginSuccess{"SDK_Event_LoginSuccess"};
  static constexpr engine::Event<> SDK_Event_Logout{"SDK_Event_Logout"};

  static SDKInterface& GetInstance();
  /// Reports what a player has reached, "reportDraw"; 0 for an event without a value.
  static void AddSDKEvents(const std::string& event, float value = 0, const std::string& key = {});
  /// Reports what a player has paid in all, before and after a recharge, in hundredths.
  static void IsAddEventTotalPayment(int oldTotalPay, int newTotalPay);
  static void SetFaceBookAndFireBaseEvent(const std::string& name, float value);
  static void SetAppsFkyerEvent(const std::string& name, float value, const std::string& key);
  static void QBShareAdd();
  /// Shares a web page; SDK_Event_ShareFinish tells the end.
  static void QBShare(const std::string& title, const std::string& content, const std::string& url);
  /// Ends the program.
  static void DoKillGame();

  /// The next login screen starts the game by itself.
  static inline bool AUTO_LOGIN = false;
  /// The edition for the publisher's area; made when it is first asked for.
  static inline std::unique_ptr<SDKInterface> _sdk;
  /// Of payments, in hundredths; the global setting "totalPayment" once it was needed.
  static inline std::vector<int> TotalPayments;
};

/// What kind of build this is.
class SysPlatform {
 public:
  enum SDKAreaEnum { CN = 1, Oversea = 2, Japan = 3 };
  enum OSEnum { iOS = 1, Android = 2, H5 = 3, Windows = 4 };

  /// Off unless a run setting turns it on: the game then takes a typed name as the account.
  static inline bool SDK_FLAG = false;

  static bool IsUsingSDK() { return SDK_FLAG; }
  /// Also for accounts that are typed, when a run setting says so.
  static bool CanPay();
  static SDKAreaEnum SDKArea();
  static void DisableSDK() { SDK_FLAG = false; }
  static bool IsDebug();
  static bool isLogin();
  static std::string GetUuid();
  static int GetOs() { return Android; }
  /// Shows it in debug builds only.
  static void HideDebugCompent(engine::Object* object);
};

}  // namespace Game
