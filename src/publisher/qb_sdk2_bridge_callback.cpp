/*
 * Turns the JSON answers of the publisher's services into changes of the game's state. A handler
 * usually wraps its text in Answer, logs it through Hear, and then acts on the status, where "0"
 * means success in one edition and "Success" in the other. Results go to the SDK state, the
 * SDKData account, the login controller, and to listeners by MessageCenter. What is missing or
 * malformed throws out of the handler, so what a step needs should be read before anything is
 * changed.
 */
#include "publisher/qb_sdk2_bridge_callback.h"

#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/window/window.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/who_plays.h"
#include "net/login_controller.h"
#include "publisher/analytics.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"

namespace Game {

DESCRIBED(QBSDK2BridgeCallback)
DESCRIBED(QBSDK3BridgeCallback)

namespace {

using Json = nlohmann::json;
using engine::LogError;
using engine::LogInfo;

// Set by the first Awake, and the test for whether a hearer exists.
engine::Ref<QBSDK2BridgeCallback> g_hearing;

/// What an answer says. What is missing throws, and ends the handler; the error never quotes the answer.
class Answer {
 public:
  // Without exceptions a syntax error yields a discarded value, which is no object either. Broken
  // text and valid JSON such as [] therefore end in the same error.
  explicit Answer(const std::string& text) : json_(Json::parse(text, nullptr, /*allow_exceptions=*/false)) {
    if (!json_.is_object()) throw std::runtime_error("the answer is no JSON object");
  }

  // Absent and wrong are kept apart: a missing key gives nullopt, but a value that is not a string
  // throws. "status": "0" is read, while "status": 0 or null is an error.
  std::optional<std::string> Find(const char* key) const {
    const auto member = json_.find(key);
    if (member == json_.end()) return std::nullopt;
    if (!member->is_string()) throw std::runtime_error(std::string(key) + " is no text");
    return member->get<std::string>();
  }
  std::string Need(const char* key) const {
    const auto text = Find(key);
    if (!text) throw std::runtime_error(std::string(key) + " is missing");
    return *text;
  }
  // A null or a plain value under the key counts as absent. contains comes first, because
  // operator[] on a const object requires the key to exist.
  bool Has(const char* key) const { return json_.contains(key) && json_[key].is_object(); }
  Answer Data() const {
    if (!Has("data")) throw std::runtime_error("data is missing");
    return Answer(json_["data"]);
  }
  // Erases from a copy, so the handler can still read the token afterwards. Only a member at the
  // top level is erased, which is where the Japanese login has it.
  std::string WithoutToken() const {
    Json shown = json_;
    shown.erase("token");
    return shown.dump(-1, ' ', false, Json::error_handler_t::replace);
  }

 private:
  // Does not check for an object, as the public constructor does; Data has already done so through
  // Has.
  explicit Answer(Json json) : json_(std::move(json)) {}
  Json json_;
};

/// Status and message, which most answers have, and their line in the log.
struct Told {
  std::string status, message;
};
// Both members are required, so an answer without one ends its handler here. The message is logged
// in full: an answer whose message is secret must not come this way.
Told Hear(const char* edition, const char* callback, const Answer& answer) {
  Told told{answer.Need("status"), answer.Need("message")};
  LogInfo("[{}] {} status={}  message={}", edition, callback, told.status, told.message);
  return told;
}
constexpr const char* kBrisco = "Brisco sdk";
constexpr const char* kJapan = "qb japan sdk";

void ShowToast(const char* key) {
  Screens::Get().Tell(LanguageMgr::LanguageUI(key));
}

SDKInterface& Sdk() {
  return SDKManager::GetInstance();
}

/// Starting failed: the login is tried all the same.
void CannotStart(const Told& told) {
  // The failed state is set before DoStart, which goes on with the login in spite of it.
  Sdk().SetState(SDKState2::InitFail);
  Sdk().DoStart();
  LogError("SDK 初始化出错!, status={}  message={}", told.status, told.message);
  LoginController::LoginLog(103, told.message);
}

/// True when it is another account than before: the next login screen then starts by itself.
bool TakeAccount(const std::string& uuid, const std::string& token, const std::string& platform) {
  SDKData& account = Singleton<SDKData>::Ref();
  // Compared before Clear, while the old account is still there. With "A" stored, a login as "B"
  // is a switch and a login as "A" is not. An empty Uuid, as the logout handlers leave it, is
  // never a switch.
  const bool switched = !account.Uuid.empty() && account.Uuid != uuid;
  if (switched) SDKManager::AUTO_LOGIN = true;
  account.Clear();
  account.Uuid = uuid;
  account.Token = token;
  account.Platform = platform;
  // The account is filled in by now, so whoever reacts to LoginSucc or to the event finds the new
  // one.
  Sdk().SetState(SDKState2::LoginSucc);
  Sdk().EventLogin(uuid);
  return switched;
}

// The separator stands between status and message in the login log, and differs between the
// editions: status 5 and message "x" give "5, x" in one and "5,x" in the other.
void LoginFailed(const char* text_key, const Told& told, const char* separator) {
  Sdk().SetState(SDKState2::LoginFail);
  ShowToast(text_key);
  LogError("SDK 登录出错!, status={}  message={}", told.status, told.message);
  LoginController::LoginLog(402, told.status + separator + told.message);
}

void PaymentEnded(const char* edition, const char* callback, const std::string& status,
                  const std::string& order, bool paid) {
  LogInfo("[{}] {} status={} orderId={}", edition, callback, status, order);
  if (!paid) Screens::Get().HideLoading();  // else the screen that sells closes it
  // Sent for failed and cancelled payments too; listeners tell them apart by the last argument.
  // Status and order can be empty texts.
  MessageCenter::DispatchMessage(SDKManager::SDK_Event_PayCallback, status, order, paid);
}

}  // namespace

QBSDK2BridgeCallback& QBSDK2BridgeCallback::Instance() {
  // The services find the object by this name, so it must be created with ObjectName. Awake runs
  // within Add and sets g_hearing for the line below.
  if (!g_hearing) engine::Object::Create(ObjectName).Add<QBSDK2BridgeCallback>();
  return *g_hearing;
}

void QBSDK2BridgeCallback::Awake() {
  // A later one leaves before Persist and removes its whole object, so the first keeps the name
  // and the answers.
  if (g_hearing) return Object().Destroy();  // only one may answer
  g_hearing = this;
  Object().Persist();
}

// ---------------------------------------------------------------- the publisher's own edition

void QBSDK2BridgeCallback::QBCombineInitCallback(const std::string& text) {
  const Told told = Hear(kBrisco, "QBCombineInitCallback", Answer(text));
  // CannotStart sets the state, tries the login and writes the log, so nothing below may run after
  // it.
  if (told.status != "0") return CannotStart(told);
  Sdk().SetState(SDKState2::InitSucc);
  Sdk().EventGameActivity();
  Sdk().EventInitSuccess();
  LoginController::LoginLog(102);
}

void QBSDK2BridgeCallback::QBCombineLoginCallback(const std::string& text) {
  const Answer answer(text);
  const Told told = Hear(kBrisco, "QBCombineLoginCallback", answer);
  // The player's own cancelling is logged but shows no toast, unlike a failure.
  if (told.status == "10002") {
    Sdk().SetState(SDKState2::LoginCancel);
    LoginController::LoginLog(402, told.status);
  } else if (told.status != "0") {
    LoginFailed("qbsdk_1", told, ", ");
  } else {
    // Read on success only, so a failed answer needs no data. All three members are fetched before
    // TakeAccount begins; if one is missing, the old account stays as it was.
    const Answer data = answer.Data();
    const bool switched = TakeAccount(data.Need("uuid"), data.Need("token"), data.Need("platform"));
    LoginController::LoginLog(403);
    // After a switch the game goes back to the login scene, where AUTO_LOGIN, set by TakeAccount,
    // lets the new account in. A first login or the same account stays where it is.
    if (switched) Singleton<LoginController>::Ref().ReturnToLoginScene();
  }
}

void QBSDK2BridgeCallback::QBCombinePayCallback(const std::string& text) {
  const Answer answer(text);
  // Optional here, unlike in the login: without a status no toast is shown, but the payment still
  // ends as unpaid and listeners hear of it.
  const std::optional<std::string> status = answer.Find("status");
  const bool paid = status == "0";
  if (paid) {
    ShowToast("common_pay_success");
  } else if (status == "11003") {
    ShowToast("common_pay_cancel");
    SDKManager::AddSDKEvents(SDKManager::SDK_EventName_ReportCancelPay);
  } else if (status) {
    ShowToast("common_pay_failed");
  }
  // Has is asked first because Data throws when there is none. A missing order becomes an empty
  // text, so that PaymentEnded is still reached.
  const std::string order = answer.Has("data") ? answer.Data().Find("cp_order_id").value_or("") : "";
  PaymentEnded(kBrisco, "QBCombinePayCallback", status.value_or(""), order, paid);
}

void QBSDK2BridgeCallback::QBCombineLogoutCallback(const std::string& text) {
  const Told told = Hear(kBrisco, "QBCombineLogoutCallback", Answer(text));
  if (told.status != "0") return LogError("SDK 退出出错!, status={}  message={}", told.status, told.message);
  // Keeps the login screen from signing in again by itself after a logout.
  SDKManager::AUTO_LOGIN = false;
  // With no Uuid left, the next login is not taken for a switch, whoever it is.
  Singleton<SDKData>::Ref().Uuid.clear();
  Sdk().SetState(SDKState2::ExitLogin);
  const bool leaves = Singleton<LoginController>::Ref().ReturnToLoginScene();
  // The logout message goes out only when ReturnToLoginScene returns false.
  if (!leaves) MessageCenter::DispatchMessage(SDKManager::SDK_Event_Logout);
}

void QBSDK2BridgeCallback::QBCombineExitGameCallback(const std::string& text) {
  const Told told = Hear(kBrisco, "QBCombineExitGameCallback", Answer(text));
  if (told.status == "0") return engine::LeaveGame();
  LogInfo("返回status={}, 未能退出游戏", told.status);
  // The service did not end the game, so the player is asked here, and yes leaves without the
  // service. The callbacks hold this, which Persist keeps alive across scenes.
  Screens::Get().Ask({.kind = Screens::Question::Kind::Confirm,
                      .must_answer = false,
                      .words = LanguageMgr::LanguageUI("system_10"),
                      .title = LanguageMgr::LanguageUI("system_1"),
                      .button = LanguageMgr::LanguageUI("system_11"),
                      .yes = [this] { OnExitEvent(); },
                      .no = [this] { OnCancelExitEvent(); }});
}

void QBSDK2BridgeCallback::OnExitEvent() {
  engine::LeaveGame();
}

void QBSDK2BridgeCallback::QBCombineGetCountryCodeCallback(const std::string& text) {
  const Answer answer(text);
  const std::string status = answer.Need("status");
  // A failed answer needs no data and leaves the country code as it was.
  if (status != "0") return;
  std::string code = answer.Data().Need("country_code");
  // Catches the word "null" sent as text. A real JSON null does not get this far: Need throws on
  // it.
  if (code.empty() || code == "null") code = Constant::DefaultCountryCode;
  LogInfo("[{}] QBCombineGetCountryCodeCallback status={}  country_code={}", kBrisco, status, code);
  WhoPlays::CountryCode = code;
}

void QBSDK2BridgeCallback::QBSInitCallback(const std::string& text) {
  const Answer answer(text);
  // Only logs. An answer without data or hint throws before the line is written, and nothing else
  // depends on it.
  LogInfo("[{}] QBSInitCallback status={}  message={} hint={}", kBrisco, answer.Need("status"),
          answer.Need("message"), answer.Data().Need("hint"));
}

void QBSDK2BridgeCallback::QBQInitCallback(const std::string& text) {
  const Answer answer(text);
  LogInfo("[{}] QBQInitCallback status={}  message={} hint={}", kBrisco, answer.Need("status"),
          answer.Need("message"), answer.Data().Need("hint"));
}

void QBSDK2BridgeCallback::QBSHShareFinish(const std::string& text) {
  const Told told = Hear(kBrisco, "QBSHShareFinish", Answer(text));
  Screens::Get().Tell(told.status == "0" ? "分享成功" : "分享失败");
  // Sent after success and failure alike, with the raw status for listeners to judge.
  MessageCenter::DispatchMessage(SDKManager::SDK_Event_ShareFinish, told.status);
}

// ---------------------------------------------------------------- the Japanese edition

void QBSDK2BridgeCallback::QBJapanInitCallback(const std::string& text) {
  const Told told = Hear(kJapan, "QBJapanInitCallback", Answer(text));
  if (told.status != "Success") return CannotStart(told);
  Sdk().SetState(SDKState2::InitSucc);
  LoginController::LoginLog(102);
}

void QBSDK2BridgeCallback::QBJapanLoginCallback(const std::string& text) {
  const Answer answer(text);
  // The whole answer is logged here in place of Hear's line, so the token has to be taken out
  // first.
  LogInfo("[{}] QBJapanLoginCallback infoJson={} ", kJapan, answer.WithoutToken());
  const Told told{answer.Need("status"), answer.Need("message")};
  if (told.status == "Success") {
    // This edition has the account at the top level and not under data; "extra" takes the place of
    // the platform.
    const bool switched = TakeAccount(answer.Need("uid"), answer.Need("token"), answer.Need("extra"));
    SDKAppsFlyer::SetCustomerUserId(answer.Need("uid"));
    LoginController::LoginLog(403);
    if (switched) Singleton<LoginController>::Ref().ReturnToLoginScene();
    // Comes last, when the account is stored and a switch has already led back to the login scene.
    MessageCenter::DispatchMessage(SDKManager::SDK_Event_LoginSuccess);
  } else if (told.status == "Cancel") {
    Sdk().SetState(SDKState2::LoginCancel);
    LoginController::LoginLog(402, told.status);
  } else {
    // Needed for failures only. Two codes have texts of their own, and any other gets the general
    // "qbsdk_1".
    const std::string code = answer.Need("errCode");
    LoginFailed(code == "-2209" ? "UI_SDK_48" : code == "-2218" ? "UI_SDK_47" : "qbsdk_1", told, ",");
  }
}

void QBSDK2BridgeCallback::QBJapanLogoutCallback(const std::string& text) {
  const Told told = Hear(kJapan, "QBJapanLogoutCallback", Answer(text));
  if (told.status != "Success")
    return LogError("SDK 退出出错!, status={}  message={}", told.status, told.message);
  // Emptied so that the next login does not count as a switch.
  Singleton<SDKData>::Ref().Uuid.clear();
  Sdk().SetState(SDKState2::ExitLogin);
  Singleton<LoginController>::Ref().ReturnToLoginScene();
}

void QBSDK2BridgeCallback::QBJapanPayCallback(const std::string& text) {
  const Answer answer(text);
  const std::optional<std::string> status = answer.Find("status");
  const bool paid = status == "Success";
  if (paid) {
    ShowToast("common_pay_success");
  } else if (status) {
    const bool cancelled = status == "Cancel";
    ShowToast(cancelled ? "common_pay_cancel" : "common_pay_failed");
    if (cancelled) SDKManager::AddSDKEvents(SDKManager::SDK_EventName_ReportCancelPay);
    Sdk().EventPayFail();
  }
  PaymentEnded(kJapan, "QBJapanPayCallback", status.value_or(""), answer.Find("platformOrderId").value_or(""),
               paid);
}

void QBSDK2BridgeCallback::QBJapanGetMigrationCallback(const std::string& text) {
  const Answer answer(text);
  // Read directly and not through Hear, which would write the message to the log.
  const std::string status = answer.Need("status"), message = answer.Need("message");
  if (status == "Success") {
    // The message is the code that moves the account: not for the log.
    LogInfo("[{}] QBJapanGetMigrationCallback status={}", kJapan, status);
    return SDKTesmoJapan::ShowSdkGetMigrationCodeDialog(message);
  }
  Screens::Get().Tell(message);
  LogError("SDK GetMigration fail, status={}  message={}", status, message);
}

void QBSDK2BridgeCallback::QBJapanQueryMigrationCallback(const std::string& text) {
  // The text is passed on unread, so a malformed answer does not throw here; whoever listens has
  // to parse it.
  MessageCenter::DispatchMessage(SDKTesmoJapan::QueryMigrationEvent, text);
}

void QBSDK2BridgeCallback::QBJapanConfirmMigrationCallback(const std::string& text) {
  MessageCenter::DispatchMessage(SDKTesmoJapan::ConfirmMigrationEvent, text);
}

void QBSDK2BridgeCallback::QBJapanUnbindAccountCallback(const std::string& text) {
  const Told told = Hear(kJapan, "QBJapanUnbindAccountCallback", Answer(text));
  // Success signs in anew and leaves the dialog to that path; a failure shows the message and
  // closes the dialog itself.
  if (told.status == "Success") return SDKTesmoJapan::SignInAnew();
  Screens::Get().Tell(told.message);
  Screens::Get().Close("UI_Sdk_AlertDialog_Prefab");
  LogError("SDK 迁移失败!, status={}  message={}", told.status, told.message);
}

void QBSDK2BridgeCallback::QBJapanAdditionalEmailCallback(const std::string& text) {
  const Told told = Hear(kJapan, "QBJapanAdditionalEmailCallback", Answer(text));
  // Success is silent, except for the line Hear logs.
  if (told.status != "Success") Screens::Get().Tell(told.message);
}

void QBSDK2BridgeCallback::QBJapanAccountLinkCheckCallback(const std::string& text) {
  const Answer answer(text);
  // errCode is required even on success; without it the handler ends and no listener is told.
  const std::string status = answer.Need("status"), message = answer.Need("message"),
                    code = answer.Need("errCode");
  LogInfo("[{}] QBJapanAccountLinkCheckCallback status={}  message={} code={}", kJapan, status, message,
          code);
  if (status != "Success") Screens::Get().Tell(message);
  MessageCenter::DispatchMessage(SDKManager::SDK_Event_AccountLinkCheck, status, code, message);
}

void QBSDK2BridgeCallback::QBJapanAuthLinkCallback(const std::string& text) {
  const Answer answer(text);
  Told told = Hear(kJapan, "QBJapanAuthLinkCallback", answer);
  // Two codes of a failure get a text from the game's language tables in place of the service's
  // message, "0" with the name filled in. Other codes and other statuses keep the message they
  // came with, and listeners are told in every case.
  if (told.status == "Fail") {
    const std::string code = answer.Need("errCode");
    if (code == "0") told.message = Format(LanguageMgr::LanguageUI("UI_SDK_35"), "Google");
    if (code == "-2405") told.message = LanguageMgr::LanguageUI("UI_SDK_52");
  }
  MessageCenter::DispatchMessage(SDKManager::SDK_Event_AccountLinkCallBack, told.status, told.message);
}

}  // namespace Game
