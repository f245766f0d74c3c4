/*
 * Runs the Japanese edition: login, payment and feedback go to the bridge's QBJa module, reports
 * to QBJaStatistic and partly to AppsFlyer. DoStart acts on the state in SDKInterface, and DoLogin
 * first demands the player's stored agreement, opening the rules dialog when it is missing. Both
 * kinds of payment set PayBegin and meet in Order, which builds and sends the order. The dialogs
 * share Open, which loads their asset bundle first. Account calls go through AskTesmo and stop
 * when the services are off; the reports call the bridge directly.
 */
#include "publisher/sdk_tesmo_japan.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "foundation/app_info.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/who_plays.h"
#include "net/login_controller.h"
#include "publisher/activity.h"
#include "publisher/analytics.h"
#include "publisher/qb_sdk2_bridge.h"

namespace Game {

namespace {

using OrderedJson = nlohmann::ordered_json;  // members go out in the order in which they stand here
using Key = JPEventType;
using engine::LogInfo;

// Names under which the two agreements are stored on the device. Renaming one makes an agreement
// already given count as missing, and the player would be asked again.
constexpr const char* kAgreed = "qbjapanAgree";
constexpr const char* kAgreedPrivacy = "qbjapanPrivateAgree";

QBSDK2Bridge& Bridge() {
  return QBSDK2Bridge::GetInstance();
}

// The members that the role reports share, read afresh on each call. OnSendSDKRoleLevel appends
// its own to the copy it gets; RoleChatData builds its object itself, since its members stand in
// another order.
OrderedJson Role() {
  const LoginModel& login = Singleton<LoginModel>::Ref();
  const WhoPlays account = WhoPlays::Now();
  return {{Key::KEY_EVT_SERVERID, login.serverID},
          {Key::KEY_EVT_SERVERNAME, login.serverName},
          {Key::KEY_EVT_ROLEID, account.userId},
          {Key::KEY_EVT_ROLENAME, account.nickname},
          {Key::KEY_EVT_AF_PUID, ""},
          {Key::KEY_EVT_AF_CHANNEL, ""}};
}

std::shared_ptr<Product> Order(bool monthly, int rechargeID, const std::string& productId,
                               const std::string& productName, int amountExchange,
                               const std::string& currency, int currencyNum, int shopID) {
  // The order takes role, server and order id at this moment; what is sent below is read from it,
  // so the returned product and the sent data agree.
  auto product =
      Product::CreateProduct(rechargeID, productId, productName, amountExchange, currency, currencyNum);
  // ext packs seven fields split by semicolons, in the same order as the extra of
  // SDKBrisco::DoPay: "gem60;980;JPY;7;3;1001;0" for recharge 7, server 3, role 1001 and shop 0.
  OrderedJson info = {{"ext", fmt::format("{};{};{};{};{};{};{}", productId, amountExchange, currency,
                                          rechargeID, product->serverId, product->roleId, shopID)},
                      {"goodsId", productId},
                      {"goodsName", productName}};
  // The two kinds differ in one member each: a monthly order carries goodsPrice as text, so 980
  // goes as "980", and a single one carries rolelevel as the number 1. They are added one by one
  // because OrderedJson sends members in the order in which they were added.
  if (monthly) info["goodsPrice"] = std::to_string(currencyNum);
  info["roleId"] = product->roleId;
  info["roleName"] = product->roleName;
  if (!monthly) info["rolelevel"] = 1;
  info["sId"] = product->serverId;
  info["cpOrderId"] = product->orderId;
  const char* function = monthly ? "subPay" : "pay";
  Bridge().CallFunc("QBJa", function, info);
  // Strict dumping throws on text that is not valid UTF-8, which a role or product name could
  // contain. With replace, such bytes become a substitute character, so the log line cannot fail
  // on them once the order is out.
  LogInfo("[qb japan sdk] QBJa.{} {}", function,
          info.dump(-1, ' ', false, OrderedJson::error_handler_t::replace));
  return product;
}

/// A call of the account services; nothing without them.
void AskTesmo(const char* function) {
  // The check sits here, so the one-line account methods below need none. The bridge's answer is
  // dropped.
  if (SysPlatform::IsUsingSDK()) Bridge().CallFunc("QBJa", function);
}
void AskTesmo(const char* function, const OrderedJson& info) {
  if (SysPlatform::IsUsingSDK()) Bridge().CallFunc("QBJa", function, info);
}

void Open(std::string_view dialog, const Screens::Extras& extras = {}, bool tap_closes = true) {
  // Let go with the login scene.
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_sdk.bundle");
  // The bundle is loaded before the screen is opened, on every call. Opening one of these dialogs
  // past this helper would skip that.
  Screens::Get().Open(dialog, extras, tap_closes);
}

}  // namespace

// ---------------------------------------------------------------- the account

void SDKTesmoJapan::DoStart() {
  if (!SysPlatform::IsUsingSDK()) return;
  // Unlike SDKBrisco, a finished initialisation is treated like a failed or ended login: all of
  // them go to DoLogin, with no extra requests for country or device.
  switch (GetState()) {
    case SDKState2::NoInit:
      // What an earlier login left is dropped before the services start anew.
      Singleton<SDKData>::Ref().Clear();
      DoInit();
      break;
    case SDKState2::Initing:
      Screens::Get().Tell(LanguageMgr::LanguageUI("qbsdk_2"));
      break;
    case SDKState2::Logining:
      Screens::Get().Tell(LanguageMgr::LanguageUI("qbsdk_3"));
      break;
    case SDKState2::InitFail:
    case SDKState2::InitSucc:
    case SDKState2::LoginFail:
    case SDKState2::LoginCancel:
    case SDKState2::ExitLogin:
      DoLogin();
      break;
    case SDKState2::LoginSucc:
    case SDKState2::PayBegin:
    case SDKState2::PayEnd:
      break;
  }
}

void SDKTesmoJapan::DoInit() {
  if (!SysPlatform::IsUsingSDK()) return;
  // Cleared before the services start, so a wish for automatic login from earlier does not outlast
  // a new initialisation.
  SDKManager::AUTO_LOGIN = false;
  // Set before the device's side is touched, so that a state it reports during that call is not
  // overwritten with Initing.
  SetState(SDKState2::Initing);
  // The returned object is not needed; the call is made for its effect. No doInit goes to the
  // bridge, despite the wording of the log line.
  Activity::Current();  // these services start with the device's side, and tell when they stand
  LogInfo("[qb japan sdk] QBJa.doInit gameVersion={}", AppInfo::BundleVersion);
}

void SDKTesmoJapan::DoLogin() {
  if (!SysPlatform::IsUsingSDK()) return;
  // Leaves before the login step and the state change, so the state stays as it was and DoStart
  // can come here again after the player agrees. Only the agreement to the rules is asked for, not
  // the one to privacy.
  if (!CheckSdkQbJapanAgree()) return ShowSdkRuleDialog(0);
  Singleton<LoginController>::Ref().LoginStep(LoginModel::LoginStep::LoginSDK);
  // From here until the state changes, another DoStart only shows the waiting message instead of
  // sending a second quickLogin.
  SetState(SDKState2::Logining);
  AskTesmo("quickLogin");
  LoginController::LoginLog(401);
}

void SDKTesmoJapan::DoLogout() {
  if (!SysPlatform::IsUsingSDK()) return;
  // ExitLogin makes the next DoStart go to DoLogin without initialising again.
  SetState(SDKState2::ExitLogin);
  AskTesmo("logout");
}

std::string SDKTesmoJapan::GetChannelId() {
  // A fixed text for each case; unlike SDKBrisco, the bridge is not asked.
  return SysPlatform::IsUsingSDK() ? "5000" : "2000";
}

void SDKTesmoJapan::GetMigrationCode() {
  AskTesmo("getMigrationCode");
}
void SDKTesmoJapan::QueryMigrationCode(const std::string& migrationCode) {
  AskTesmo("queryMigrationCode", {{"migrationCode", migrationCode}});
}
void SDKTesmoJapan::ConfirmMigrationCode(const std::string& migrationCode) {
  AskTesmo("confirmMigrationCode", {{"migrationCode", migrationCode}});
}
void SDKTesmoJapan::UnbindAccount() {
  AskTesmo("unbindAccount");
}
void SDKTesmoJapan::AccountLinkChect() {
  AskTesmo("accountLinkCheck");
}
void SDKTesmoJapan::SetAcountLink(int state) {
  // The number goes as text, so a state of 2 is sent as "2".
  AskTesmo("accountLink", {{"lintType", std::to_string(state)}});
}

// ---------------------------------------------------------------- payment and customer service

std::shared_ptr<Product> SDKTesmoJapan::DoPay(int rechargeID, const std::string& productId,
                                              const std::string& productName, int amountExchange,
                                              const std::string& currency, int currencyNum, int shopID) {
  // Null means that no order was made, and neither the state nor the tracking changes. The check
  // stands here and in DoSubPay; DoPayQBJapan and DoSubPayQBJapan do not repeat it.
  if (!SysPlatform::CanPay()) return nullptr;
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_OpenCharge);
  return DoPayQBJapan(rechargeID, productId, productName, amountExchange, currency, currencyNum, shopID);
}

std::shared_ptr<Product> SDKTesmoJapan::DoSubPay(int rechargeID, const std::string& productId,
                                                 const std::string& productName, int amountExchange,
                                                 const std::string& currency, int currencyNum) {
  if (!SysPlatform::CanPay()) return nullptr;
  // No shopID is passed, so the default from the declaration of DoSubPayQBJapan ends up as the
  // last field of ext. Unlike DoPay, no AF_EVT_OpenCharge is tracked.
  return DoSubPayQBJapan(rechargeID, productId, productName, amountExchange, currency, currencyNum);
}

std::shared_ptr<Product> SDKTesmoJapan::DoPayQBJapan(int rechargeID, const std::string& productId,
                                                     const std::string& productName, int amountExchange,
                                                     const std::string& currency, int currencyNum,
                                                     int shopID) {
  // While PayBegin holds, DoStart does nothing, so a start during the payment does not begin a new
  // login.
  SetState(SDKState2::PayBegin);
  return Order(false, rechargeID, productId, productName, amountExchange, currency, currencyNum, shopID);
}

std::shared_ptr<Product> SDKTesmoJapan::DoSubPayQBJapan(int rechargeID, const std::string& productId,
                                                        const std::string& productName, int amountExchange,
                                                        const std::string& currency, int currencyNum,
                                                        int shopID) {
  SetState(SDKState2::PayBegin);
  return Order(true, rechargeID, productId, productName, amountExchange, currency, currencyNum, shopID);
}

void SDKTesmoJapan::ServiceShowService(int serverId, int playerId, const std::string& playerName,
                                       int playerLevel, int vipLevel, const std::string& gameVersion,
                                       const std::string& uuid, bool enterGame) {
  if (!SysPlatform::IsUsingSDK()) return;
  // Captures by value because the player answers after this method has returned, when the
  // reference parameters may be gone. The server's name is not captured: it is read from
  // LoginModel when the player says yes.
  const auto write = [=] {
    const OrderedJson info = {{"roleId", std::to_string(playerId)},
                              {"roleName", playerName},
                              {"serverId", std::to_string(serverId)},
                              {"serverName", Singleton<LoginModel>::Ref().serverName},
                              {"uuid", uuid}};
    LogInfo("{}-{}-{}-{}-{}-{}-{}", serverId, playerId, playerName, playerLevel, vipLevel, gameVersion, uuid);
    // AskTesmo checks the services again at that time, so nothing is sent if they were switched
    // off while the question was open.
    AskTesmo("feedback", info);
  };
  // Nothing is sent until the player confirms. With must_answer false the question can also be
  // left without an answer, and then no feedback is sent.
  Screens::Get().Ask({.kind = Screens::Question::Kind::Confirm,
                      .must_answer = false,
                      .words = LanguageMgr::LanguageUI("UI_SDK_18"),
                      .title = LanguageMgr::LanguageUI("UI_SDK_17"),
                      .button = LanguageMgr::LanguageUI("system_11"),
                      .yes = write});
}

// ---------------------------------------------------------------- reports

void SDKTesmoJapan::ActiveApp() {
  Bridge().CallFunc("QBJaStatistic", "activeApp");
}
void SDKTesmoJapan::CreateRole() {
  Bridge().CallFunc("QBJaStatistic", "createRole", Role());
}
void SDKTesmoJapan::EnterGame() {
  Bridge().CallFunc("QBJaStatistic", "enterGame", Role());
}

void SDKTesmoJapan::EventGameActivity() {
  // Goes straight to the bridge without asking IsUsingSDK(), as do the other QBJaStatistic
  // reports.
  ActiveApp();
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_Activegame);
}

void SDKTesmoJapan::EventEnterGame() {
  // Creation is reported before entry, on every entry and not just for a new role. Both calls read
  // Role() themselves, so player and server must be set by now.
  CreateRole();
  EnterGame();
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_GameStart);
}

void SDKTesmoJapan::EventLogin(const std::string&) {
  // Only the event's name is tracked; the account's id is not passed on.
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_Login);
}

void SDKTesmoJapan::EventResourceLoad() {
  Bridge().CallFunc("QBJaStatistic", "completeLoadRes");
}

void SDKTesmoJapan::EventPaySucc(const std::string& amount) {
  // The amount is sent to both receivers as the text the caller gives, with no conversion, so its
  // unit is the caller's matter.
  Bridge().CallFunc("QBJaStatistic", "purchaseSucc", {{Key::KEY_EVT_PAY_AMOUNT, amount}});
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_af_purchase, {{AFInAppEvents::REVENUE, amount}});
}

void SDKTesmoJapan::EventPayFail() {
  Bridge().CallFunc("QBJaStatistic", "chargeFail");
  SDKAppsFlyer::TrackEvent(AFInAppEvents::AF_EVT_Chargefailed);
}

void SDKTesmoJapan::EventRoleLevel(int previousStarLevel, int starLevel) {
  OnSendSDKRoleLevel(previousStarLevel, starLevel);
}
void SDKTesmoJapan::EventRoleChat(int starLevel, const std::string& text, int time, int toUserId,
                                  const std::string& toName) {
  RoleChatData(starLevel, text, time, toUserId, toName);
}

void SDKTesmoJapan::OnSendSDKRoleLevel(int oldLevel, int level) {
  // Starts from the shared members and appends the levels at the end. A rise from 4 to 5 sends 4
  // as the level before and 5 as the level; the VIP level is always the number 1. Whether the
  // level really rose is not checked, so the caller should call only on a change.
  OrderedJson info = Role();
  info[Key::KEY_EVT_ROLE_LEVLE_BEFORE] = oldLevel;
  info[Key::KEY_EVT_ROLE_LEVEL] = level;
  info[Key::KEY_EVT_ROLE_VIP_LEVEL] = 1;
  Bridge().CallFunc("QBJaStatistic", "roleLevelUp", info);
}

void SDKTesmoJapan::RoleChatData(int level, const std::string& content, int time, int id,
                                 const std::string& name) {
  const LoginModel& login = Singleton<LoginModel>::Ref();
  const WhoPlays account = WhoPlays::Now();
  // Here the level is the one the caller passes and the time goes out unchanged, as a number. The
  // sender comes from WhoPlays, while id and name belong to the receiver.
  Bridge().CallFunc("QBJaStatistic", "roleChatData",
                    {{Key::KEY_EVT_SERVERNAME, login.serverName},
                     {Key::KEY_EVT_SERVERID, login.serverID},
                     {Key::KEY_EVT_ROLEID, account.userId},
                     {Key::KEY_EVT_ROLENAME, account.nickname},
                     {Key::KEY_EVT_ROLE_LEVEL, level},
                     {Key::KEY_EVT_CHAT_CHANNEL, ""},
                     {Key::KEY_EVT_CHAT_TYPE, ""},
                     {Key::KEY_EVT_CHAT_CONTENT, content},
                     {Key::KEY_EVT_CHAT_SEND_TIME, time},
                     {Key::KEY_EVT_CHAT_TO_ROLEID, id},
                     {Key::KEY_EVT_CHAT_TO_ROLENAME, name},
                     {Key::KEY_EVT_IP, ""}});
}

// ---------------------------------------------------------------- what the player has agreed to

bool SDKTesmoJapan::CheckSdkQbJapanAgree() {
  // Only the value 1 counts as agreed; any other stored number sends the player back to the rules
  // dialog at the next DoLogin.
  return engine::Settings::GetInt(kAgreed) == 1;
}
void SDKTesmoJapan::SetSdkQbJapanAgree() {
  // An agreement already stored is not written again, which spares a Save(). It is only ever set
  // here, not taken back.
  if (CheckSdkQbJapanAgree()) return;
  engine::Settings::SetInt(kAgreed, 1);
  // Written out at once, so the agreement does not depend on a later save.
  engine::Settings::Save();
}
bool SDKTesmoJapan::CheckSdkQbJapanPrivateAgree() {
  // Kept apart from the agreement to the rules: setting one leaves the other as it was.
  return engine::Settings::GetInt(kAgreedPrivacy) == 1;
}
void SDKTesmoJapan::SetSdkQbJapanPrivateAgree() {
  if (CheckSdkQbJapanPrivateAgree()) return;
  engine::Settings::SetInt(kAgreedPrivacy, 1);
  engine::Settings::Save();
}

// ---------------------------------------------------------------- the dialogs

void SDKTesmoJapan::ShowSdkRuleDialog(int enterType) {
  // The only dialog here that a tap does not close, so the player cannot brush the rules aside
  // that way. DoLogin passes 0 as enterType, which travels in the extras.
  Open("UI_Sdk_RuleDialog_Prefab", {{kEnterType.key, enterType}}, false);
}
void SDKTesmoJapan::ShowSdkAccountDialog() {
  Open("UI_Sdk_AccountDialog_Prefab");
}
void SDKTesmoJapan::ShowSdkAlertDialog() {
  Open("UI_Sdk_AlertDialog_Prefab");
}
void SDKTesmoJapan::ShowSdkGetMigrationCodeDialog(const std::string& code) {
  // The code is handed over in the extras under kMigrationCode.key, so the dialog needs no request
  // of its own to get it.
  Open("UI_Sdk_GetMigrationCodeDialog_Prefab", {{kMigrationCode.key, code}});
}
void SDKTesmoJapan::ShowSdkConfirmMigrationCodeDialog() {
  Open("UI_Sdk_ConfirmMigrationCodeDialog_Prefab");
}
void SDKTesmoJapan::ShowAccountLinkSettingDialog() {
  Open("UI_Sdk_AccountLink_Setting_Prefab");
}
void SDKTesmoJapan::ShowAccountLinkTipsDialog(const std::string& uid) {
  Open("UI_Sdk_AccountLink_Tips_Prefab", {{kLinkedAccount.key, uid}});
}

void SDKTesmoJapan::SignInAnew() {
  // The account dialog itself stays open; what lies above it goes before the login begins, so a
  // rules dialog opened by DoLogin is not closed along with the rest.
  Screens::Get().CloseDownTo("UI_Sdk_AccountDialog_Prefab");
  // Needed before DoStart, which does nothing in LoginSucc. ExitLogin leads it to DoLogin, without
  // a logout call to the bridge and without emptying SDKData.
  SDKManager::GetInstance().SetState(SDKState2::ExitLogin);
  SDKManager::GetInstance().DoStart();
}

}  // namespace Game
