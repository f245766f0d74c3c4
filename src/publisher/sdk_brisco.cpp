/*
 * Passes the game's account, payment, customer service and report calls to QBSDK2Bridge, each as a
 * module name, a function name and a JSON object. DoStart is the way in: it reads the state kept
 * in SDKInterface and initialises, logs in, asks the player to wait or does nothing. Steps that
 * change the state do so before they call the bridge. Role and server are read from WhoPlays and
 * LoginModel at the time of the call, so the reports for entering the game need both to be set.
 * While IsUsingSDK() is false the account methods do nothing or give a fixed value; DoPay asks
 * CanPay() instead.
 */
#include "publisher/sdk_brisco.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "foundation/app_info.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/who_plays.h"
#include "net/login_controller.h"
#include "publisher/qb_sdk2_bridge.h"

namespace Game {

namespace {

using OrderedJson = nlohmann::ordered_json;  // members go out in the order in which they stand here
using engine::LogInfo;

// CallFunc is reached only through here in this file. The bridge's text answer goes back to the
// caller, which the getters below rely on.
std::string Call(const char* module, const char* function, const OrderedJson& info) {
  return QBSDK2Bridge::GetInstance().CallFunc(module, function, info);
}

/// A call without anything to say.
std::string AskBrisco(const char* function) {
  LogInfo("[Brisco sdk] QBCombine.{}", function);
  // object() makes an empty {}, where a default-made OrderedJson would be null.
  return Call("QBCombine", function, OrderedJson::object());
}

// For calls whose answer is not needed. The log line follows the call, so it is missing when the
// call throws; AskBrisco logs first.
void Report(const char* module, const char* function, const OrderedJson& info) {
  Call(module, function, info);
  LogInfo("[Brisco sdk] {}.{}", module, function);
}

// A reference into SDKData, not a copy: a reference that is kept changes with the next Clear() or
// login.
const std::string& Uuid() {
  return Singleton<SDKData>::Ref().Uuid;
}
LoginModel& Login() {
  return Singleton<LoginModel>::Ref();
}

}  // namespace

// ---------------------------------------------------------------- the account

void SDKBrisco::DoStart() {
  if (!SysPlatform::IsUsingSDK()) return;
  // A repeated call depends on how far the last one came: during Initing and Logining it only
  // shows a message, and after LoginSucc or in the payment states it does nothing.
  switch (GetState()) {
    case SDKState2::NoInit:
      // Drops what an earlier login left. DoInit then moves the state on, so this case runs again
      // only if something sets NoInit.
      Singleton<SDKData>::Ref().Clear();
      DoInit();
      EventGameActivity();
      break;
    case SDKState2::Initing:
      Screens::Get().Tell(LanguageMgr::LanguageUI("qbsdk_2"));
      break;
    case SDKState2::InitSucc:
      // Only a login straight from InitSucc also asks for the country code and device id.
      // GetDeviceId is called for what it stores in LoginModel; its result is dropped.
      DoLogin();
      GetCountryCode();
      GetDeviceId();
      break;
    case SDKState2::InitFail:
    case SDKState2::LoginFail:
    case SDKState2::LoginCancel:
    case SDKState2::ExitLogin:
      DoLogin();
      break;
    case SDKState2::Logining:
      Screens::Get().Tell(LanguageMgr::LanguageUI("qbsdk_3"));
      break;
    case SDKState2::LoginSucc:
    case SDKState2::PayBegin:
    case SDKState2::PayEnd:
      break;
  }
}

void SDKBrisco::DoInit() {
  if (!SysPlatform::IsUsingSDK()) return;
  // Set before the call, so that a state set by an answer during the call is not overwritten
  // afterwards.
  SetState(SDKState2::Initing);
  Call("QBCombine", "doInit", {{"gameVersion", AppInfo::BundleVersion}});
  LogInfo("[Brisco sdk] QBCombine.doInit gameVersion={}", AppInfo::BundleVersion);
}

void SDKBrisco::DoLogin() {
  if (!SysPlatform::IsUsingSDK()) return;
  Singleton<LoginController>::Ref().LoginStep(LoginModel::LoginStep::LoginSDK);
  SetState(SDKState2::Logining);
  AskBrisco("doLogin");
  LoginController::LoginLog(401);
}

void SDKBrisco::DoLogout() {
  if (!SysPlatform::IsUsingSDK()) return;
  // DoStart answers ExitLogin with DoLogin, so the next start signs in without another doInit.
  SetState(SDKState2::ExitLogin);
  AskBrisco("doLogout");
}

void SDKBrisco::DoExitGame() {
  if (SysPlatform::IsUsingSDK()) AskBrisco("doExitGame");
}

void SDKBrisco::DoSwitchAccount() {
  if (SysPlatform::IsUsingSDK()) AskBrisco("doSwitchAccount");
}

void SDKBrisco::DoUserCenter(int roleId, const std::string& roleName) {
  if (!SysPlatform::IsUsingSDK()) return;
  // roleId goes as text but serverId as it stands in LoginModel; both levels are the fixed text
  // "1".
  Call("QBCombine", "doUserCenter",
       {{"roleId", std::to_string(roleId)},
        {"roleName", roleName},
        {"roleLevel", "1"},
        {"serverId", Login().serverID},
        {"serverName", Login().serverName},
        {"vipLevel", "1"}});
  LogInfo("[Brisco sdk] QBCombine.doUserCenter, {}, {}", Login().serverID, Login().serverName);
}

void SDKBrisco::GetCountryCode() {
  if (SysPlatform::IsUsingSDK()) AskBrisco("getCountryCode");
}

std::string SDKBrisco::GetDataAppId() {
  // Without the service, this and the next two getters give the same values as the defaults in
  // SDKInterface.
  return SysPlatform::IsUsingSDK() ? AskBrisco("getAppId") : "0";
}
std::string SDKBrisco::GetChannelId() {
  return SysPlatform::IsUsingSDK() ? AskBrisco("getChannelId") : "2000";
}
std::string SDKBrisco::GetPlatfromName() {
  return SysPlatform::IsUsingSDK() ? AskBrisco("getPlatformName") : "brisco";
}

std::string SDKBrisco::GetDeviceId() {
  if (!SysPlatform::IsUsingSDK()) return {};
  // Stored in LoginModel as well as returned. Without the service the stored id stays as it was
  // and the result is empty.
  Login().sdkDeviceId = QBSDK2Bridge::GetInstance().GetDeviceId();
  LogInfo("sdkDeviceId:{}", Login().sdkDeviceId);
  return Login().sdkDeviceId;
}

// ---------------------------------------------------------------- payment and customer service

std::shared_ptr<Product> SDKBrisco::DoPay(int rechargeID, const std::string& productId,
                                          const std::string& productName, int amountExchange,
                                          const std::string& currency, int currencyNum, int shopID) {
  // CanPay() can also be true without the account service, through AppInfo::publisherPay. The
  // order then still goes to the bridge, while AddSDKEvents sends nothing.
  if (!SysPlatform::CanPay()) return nullptr;
  SetState(SDKState2::PayBegin);
  auto product =
      Product::CreateProduct(rechargeID, productId, productName, amountExchange, currency, currencyNum);
  // The amount goes as text in hundredths: a currencyNum of 499 becomes "499", not "4.99".
  OrderedJson info = {{"roleId", product->roleId},
                      {"roleName", product->roleName},
                      {"roleLevel", "1"},
                      {"serverId", product->serverId},
                      {"serverName", product->serverName},
                      {"productId", product->productId},
                      {"productName", product->productName},
                      {"amount", std::to_string(product->currencyNum)},
                      {"orderId", product->orderId},
                      {"notifyURL", product->notifyURL},
                      {"vipLevel", "1"}};
  // Seven fields in a fixed order, split by semicolons: product "gem60", exchange 100, "USD",
  // recharge 7, server 3, role 1001 and shop 0 give "gem60;100;USD;7;3;1001;0". A semicolon inside
  // productId or currency would shift the fields after it.
  const std::string extra = fmt::format("{};{};{};{};{};{};{}", productId, amountExchange, currency,
                                        rechargeID, product->serverId, product->roleId, shopID);
  // SDKArea() clamps to these three values, so there is no default. CN gets a fixed coinType,
  // Oversea the caller's currency and the country code, and Japan none of them, not even extra.
  switch (SysPlatform::SDKArea()) {
    case SysPlatform::CN:
      info["coinType"] = "CNY";
      info["extra"] = extra;
      break;
    case SysPlatform::Oversea:
      info["extra"] = extra;
      info["amountExchange"] = std::to_string(amountExchange);
      info["currency"] = currency;
      info["countryCode"] = product->countryCode;
      break;
    case SysPlatform::Japan:
      break;
  }
  // A std::exception from this report is caught and logged in SDKManager, so it does not stop the
  // payment.
  SDKManager::AddSDKEvents(SDKManager::SDK_EventName_ReportStartCheckOut);
  Call("QBCombine", "doPay", info);
  LogInfo(
      "[Brisco sdk] QBCombine.doPay orderId:{}, productId:{}productName:{}amount:{}, amountExchange:{}, "
      "currency:{}, countryCode:{}serverName:{}serverId:{}",
      product->orderId, productId, productName, currencyNum, amountExchange, currency, product->countryCode,
      product->serverName, product->serverId);
  return product;
}

void SDKBrisco::ServiceDoInit() {
  if (!SysPlatform::IsUsingSDK()) return;
  const int role = WhoPlays::Now().userId, server = Login().serverID;
  Call("QBService", "doInit",
       {{"gameVersion", AppInfo::BundleVersion}, {"roleId", role}, {"serverId", server}, {"userId", Uuid()}});
  LogInfo("[Brisco sdk] QBService.doInit gameVersion:{} roleId:{} serverId:{} userId:{} ",
          AppInfo::BundleVersion, role, server, Uuid());
}

void SDKBrisco::ServiceShowService(int serverId, int playerId, const std::string& playerName, int playerLevel,
                                   int vipLevel, const std::string& gameVersion, const std::string& uuid,
                                   bool enterGame) {
  if (!SysPlatform::IsUsingSDK()) return;
  OrderedJson info = OrderedJson::object();
  const bool signed_in = SysPlatform::isLogin();
  // The assignment replaces the whole object, so gameVersion and userId have to be added after it.
  // Signed in but outside the game, only those two go out; before login, gameVersion alone.
  if (signed_in && enterGame)
    info = {{"roleId", std::to_string(playerId)},
            {"roleName", playerName},
            {"roleLevel", std::to_string(playerLevel)},
            {"serverId", serverId},
            {"vipLevel", std::to_string(vipLevel)}};
  info["gameVersion"] = gameVersion;
  if (signed_in) info["userId"] = uuid;
  LogInfo("{}-{}-{}-{}-{}-{}-{}", serverId, playerId, playerName, playerLevel, vipLevel, gameVersion, uuid);
  Call("QBService", "showService", info);
}

// ---------------------------------------------------------------- reports

void SDKBrisco::EventGameActivity() {
  if (!SysPlatform::IsUsingSDK()) return;
  // DoStart sends these right after DoInit, without waiting for InitSucc.
  const OrderedJson version = {{"gameVersion", AppInfo::BundleVersion}};
  Report("QBADReport", "open", version);
  Report("QBADReport", "activity", version);
  SDKManager::AddSDKEvents(SDKManager::SDK_EventName_Activation);
  Report("QBGameReport", "open", version);
  Report("QBGameReport", "activity", version);
}

void SDKBrisco::EventInitSuccess() {
  Report("QBGameReport2", "start", {{"gameVersion", AppInfo::BundleVersion}});
}

void SDKBrisco::EventLogin(const std::string& uuid) {
  if (!SysPlatform::IsUsingSDK()) return;
  // The one uuid also fills username here, and openId and unionId in the report to QBGameReport2.
  const OrderedJson user = {{"userId", uuid}, {"username", uuid}}, account = {{"userId", uuid}};
  Report("QBADReport", "user", user);
  SDKManager::AddSDKEvents(SDKManager::SDK_EventName_Register);
  Report("QBADReport", "accountLogin", account);
  Report("QBGameReport", "user", user);
  Report("QBGameReport2", "accountLogin", {{"userId", uuid}, {"openId", uuid}, {"unionId", uuid}});
  Report("QBGameReport", "accountLogin", account);
}

void SDKBrisco::EventEnterGame() {
  if (!SysPlatform::IsUsingSDK()) return;
  GetCountryCode();
  ServiceDoInit();
  const WhoPlays player = WhoPlays::Now();
  const int role = player.userId, server = Login().serverID;
  // The same three members in two orders, roleId first for ads and userId first for the game.
  // OrderedJson keeps the order, so merging the two would change what goes out.
  const OrderedJson for_ads = {{"roleId", role}, {"serverId", server}, {"userId", Uuid()}};
  const OrderedJson for_game = {{"userId", Uuid()}, {"roleId", role}, {"serverId", server}};
  // The level is the fixed text "1" here; the player's own level and VIP level go out only with
  // the last report below.
  const OrderedJson whole_role = {{"roleId", role},
                                  {"roleName", player.nickname},
                                  {"serverId", server},
                                  {"userId", Uuid()},
                                  {"level", "1"}};
  Report("QBADReport", "login", for_ads);
  SDKManager::AddSDKEvents(SDKManager::SDK_EventName_ReportOnline);
  Report("QBGameReport", "login", for_game);
  Report("QBGameReport", "createRole", whole_role);
  Report("QBGameReport", "updateRole", whole_role);
  Report("QBADReport", "enterGame", for_ads);
  Report("QBGameReport", "enterGame", for_game);
  Report(
      "QBGameReport2", "enterGame",
      {{"playerId", role}, {"serverId", server}, {"playerLev", player.level}, {"vipLev", player.vipLevel}});
}

}  // namespace Game
