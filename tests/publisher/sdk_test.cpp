/*
 * Drives the publisher layer the way the game does and checks the text of the device calls that
 * come out of it. Requests run from SDKManager, the bridge or AdjustSdkManager to the recorded
 * calls, and Take hands these over and empties the record, so each check sees what came since the
 * one before. Answers run the other way: Activity::Tell hands a text to the callback object, and a
 * Step follows before the result is read. Flags, tokens and models are shared statics and
 * singletons, so the tests set the ones they depend on before they act.
 */
#include <nlohmann/json.hpp>

#include "config/load_config_mgr.h"
#include "foundation/app_info.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "model/player/player_model.h"
#include "net/login_controller.h"
#include "publisher/analytics.h"
#include "publisher/qb_sdk2_bridge.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"
#include "tests/config/settings.h"
#include "tests/publisher/device_calls.h"
#include "tests/ui/stage.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {
namespace {

class PublisherServices : public GameStage {
 protected:
  PublisherServices() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    world.Step(0.01f);
    // The answers pass through this queue and the callback object, so both have to exist before a
    // test calls Answer.
    engine::Object& queue = engine::Object::Create("Queue");
    queue.Persist();
    queue.Add<DoOnMainThread>();
    QBSDK2BridgeCallback::Instance();
    // The flag is static and tests switch it off, so it is set anew for each of them.
    SysPlatform::SDK_FLAG = true;
  }

  /// As the services do it.
  void Answer(const char* callback, const nlohmann::json& answer) {
    // The callback takes one string, so the answer is dumped first; the step then lets it take
    // effect before the caller looks at the result.
    Activity::Tell(QBSDK2BridgeCallback::ObjectName, callback, answer.dump());
    Step();
  }
  static SDKInterface& Sdk() { return SDKManager::GetInstance(); }

  std::shared_ptr<DeviceCalls> device = DeviceCalls::Use();
  SDKData& account = Singleton<SDKData>::Ref();
};

// An init call has an entry of its own and leaves out the function name, while other functions go
// through the general entry with their name. An empty object arrives as {} and an argument left
// out as an empty field.
TEST_F(PublisherServices, CallsGoOutAsPlainJson) {
  QBSDK2Bridge& bridge = QBSDK2Bridge::GetInstance();
  bridge.CallFunc("QBService", "doInit", {{"z", 1}, {"a", "灯\"\x01"}});
  bridge.CallFunc("QBCombine", "doLogin", nlohmann::ordered_json::object());
  bridge.CallFunc("QBJa", "quickLogin");
  bridge.OnEventPurchase("", "", "", 1, "", "", true, "199");
  // The last argument is a text: 199 is reported as 1, and one that is no number as 0 instead of
  // stopping the report.
  bridge.OnEventPurchase("", "", "", 1, "", "", true, "many");
  EXPECT_EQ(device->Take(),
            "QBSDK2BridgeDoInit|QBService|{\"z\":1,\"a\":\"\\u706f\\\"\\u0001\"}\n"
            "QBSDK2BridgeCallFunc|QBCombine|doLogin|{}\n"
            "QBSDK2BridgeCallFunc|QBJa|quickLogin|\n"
            "com.vorlen.halvex.RangersBridge.onEventPurchase||||1|||true|1\n"
            "com.vorlen.halvex.RangersBridge.onEventPurchase||||1|||true|0\n");
}

TEST_F(PublisherServices, WithoutThemNothingIsSent) {
  SysPlatform::SDK_FLAG = false;
  Sdk().DoStart();
  Sdk().EventEnterGame();
  SDKManager::AddSDKEvents("reportDraw", 2);
  AdjustSdkManager::TrackEventLogin();
  // The flag alone does not decide this: the order test below pays with the flag off, once
  // AppInfo::publisherPay and the login data are set.
  EXPECT_FALSE(Sdk().DoPay(3, "com.x", "Pot", 499, "USD", 499, 0));
  EXPECT_EQ(Sdk().GetChannelId() + Sdk().GetDataAppId() + Sdk().GetPlatfromName(), "20000brisco");
  EXPECT_EQ(device->Take(), "");
}

TEST_F(PublisherServices, ThePlayerSignsIn) {
  // Reduces the calls to those of four names that occur. They come in the order of this list, not
  // in that of the calls, and an empty result means that none of the four was called. Asking also
  // empties the record.
  const auto told = [&] {
    const std::string calls = device->Take();
    std::string functions;
    for (const char* function : {"DoInit", "doLogin", "getCountryCode", "GetDeviceId"})
      if (calls.find(function) != std::string::npos) functions += std::string(function) + " ";
    return functions;
  };
  // What DoStart does depends on how far the sign-in has come: it starts the service, does nothing
  // while that is pending, asks for the login once the service is ready, and does nothing again
  // after a login.
  Sdk().DoStart();
  EXPECT_EQ(told(), "DoInit ");
  Sdk().DoStart();  // still starting
  EXPECT_EQ(told(), "");
  Answer("QBCombineInitCallback", {{"status", "0"}, {"message", ""}});
  Sdk().DoStart();
  // Country and device are asked for along with the first login only; the retry further down sends
  // doLogin alone.
  EXPECT_EQ(told(), "doLogin getCountryCode GetDeviceId ");
  // Status 10002 means that the player gave up, while another status that isn't 0, such as 7,
  // counts as a failure. After either one the next DoStart may ask again.
  Answer("QBCombineLoginCallback", {{"status", "10002"}, {"message", ""}});
  EXPECT_EQ(Sdk().GetState(), SDKState2::LoginCancel);
  Answer("QBCombineLoginCallback", {{"status", "7"}, {"message", "no"}});
  EXPECT_EQ(Sdk().GetState(), SDKState2::LoginFail);
  EXPECT_FALSE(SysPlatform::isLogin());
  Sdk().DoStart();
  EXPECT_EQ(told(), "doLogin ");

  const auto sign_in = [&](const char* uuid) {
    Answer("QBCombineLoginCallback",
           {{"status", "0"}, {"message", ""}, {"data", {{"uuid", uuid}, {"token", "t"}, {"platform", "p"}}}});
  };
  // The same account twice leaves AUTO_LOGIN off; it is the change from Ada to Bo that turns it
  // on.
  sign_in("Ada");
  sign_in("Ada");
  EXPECT_EQ(account.Uuid + account.Token + account.Platform, "Adatp");
  EXPECT_FALSE(SDKManager::AUTO_LOGIN);
  sign_in("Bo");
  EXPECT_TRUE(SDKManager::AUTO_LOGIN);  // the next login screen goes on by itself
  // Drops what the sign-ins have sent, so that the next check sees DoStart alone.
  told();
  Sdk().DoStart();
  EXPECT_EQ(told(), "");  // signed in already

  engine::LogRecorder log;
  // A success without account data and a text that isn't JSON must both be logged as errors and
  // leave Bo signed in.
  Answer("QBCombineLoginCallback", {{"status", "0"}, {"message", ""}});
  Activity::Tell(QBSDK2BridgeCallback::ObjectName, "QBCombineLoginCallback", "<html>");
  Step();
  EXPECT_EQ(account.Uuid, "Bo");
  EXPECT_GE(log.Count(engine::LogLevel::Error), 2);
}

TEST_F(PublisherServices, CountriesAreKnownByTheirCode) {
  std::string& code = Singleton<PlayerModel>::Ref().CountryCode;
  // Returns a copy of the code as it stands after the answer, so a refused answer shows the
  // earlier value.
  const auto after = [&](const char* status, const char* told) {
    Answer("QBCombineGetCountryCodeCallback", {{"status", status}, {"data", {{"country_code", told}}}});
    return code;
  };
  EXPECT_EQ(after("0", "JP"), "JP");
  // A failed answer changes nothing even when it names a country, so JP stays. The text "null" in
  // a successful one is replaced by US.
  EXPECT_EQ(after("1", "CN"), "JP");
  EXPECT_EQ(after("0", "null"), "US");
}

TEST_F(PublisherServices, AnOrderNamesWhatIsPaidAndByWhom) {
  Singleton<PlayerModel>::Ref().AccountInfo.userId = 1001;
  LoginModel& login = Singleton<LoginModel>::Ref();
  login.serverID = 1;
  login.payNotifyUrl = "http://pay";
  AppInfo::publisherPay = true;
  SysPlatform::SDK_FLAG = false;  // paying works for typed accounts, too
  device->Take();                 // what the login has asked
  // The two prices differ, which shows where each one goes: 499 into extra and 498 into amount.
  const auto product = Sdk().DoPay(3, "com.x", "Pot", 499, "USD", 498, 0);
  ASSERT_TRUE(product);
  EXPECT_EQ(Sdk().GetState(), SDKState2::PayBegin);
  EXPECT_TRUE(product->orderId.starts_with("1001_3_"));
  const std::string call = device->Take();
  // The JSON starts at the first brace of the recorded call. It is parsed as ordered JSON, as the
  // plain kind would sort the members and hide their order from the check below.
  const auto sent = nlohmann::ordered_json::parse(call.substr(call.find('{')));
  std::string members;
  for (const auto& [key, value] : sent.items()) members += key + " ";
  EXPECT_EQ(
      members,
      "roleId roleName roleLevel serverId serverName productId productName amount orderId notifyURL vipLevel "
      "extra amountExchange currency countryCode ");
  // Semicolons separate the parts; among them are the 3 from the call, server 1 and user 1001.
  EXPECT_EQ(sent["extra"], "com.x;499;USD;3;1;1001;0");
  EXPECT_EQ(sent["amount"], "498");
  EXPECT_EQ(sent["notifyURL"], "http://pay");
}

struct PaidCase {
  const char* name;
  // Raw text instead of a JSON value, as the callback receives it; a row can leave out the status
  // or the data.
  const char* answer;
  const char* told;  // status and order, as the screens that sell hear them
  // GoogleTest finds this through the type of its argument and prints the row's name; without it a
  // failure would show the bytes of the struct.
  friend void PrintTo(const PaidCase& row, std::ostream* out) { *out << row.name; }
};
class PaymentAnswers : public PublisherServices, public testing::WithParamInterface<PaidCase> {};

TEST_P(PaymentAnswers, ReachWhoSells) {
  std::string told;
  // The listener has to be there before the answer is told, as it fills the text that is checked
  // afterwards.
  MessageCenter::AddMsgListener(SDKManager::SDK_Event_PayCallback, MessageHandler([&](engine::Args payload) {
                                  told = payload[0].ToText() + " " + payload[1].ToText();
                                }));
  Activity::Tell(QBSDK2BridgeCallback::ObjectName, "QBCombinePayCallback", GetParam().answer);
  Step();
  EXPECT_EQ(told, GetParam().told);
  // A cancelled payment is also reported to the analytics. The check works both ways: the other
  // rows must not send that report.
  const bool cancelled = device->Take().find("SetLogger|reportCancelPay") != std::string::npos;
  EXPECT_EQ(cancelled, std::string_view(GetParam().name) == "cancelled");
}

// A missing status or order reaches the listener as empty text, as in " 7" and "11003 ". The last
// argument names each test after its row, so names must be unique and consist of letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(Sdk, PaymentAnswers,
                         testing::Values(PaidCase{"paid", R"({"status":"0","data":{"cp_order_id":"7"}})",
                                                  "0 7"},
                                         PaidCase{"cancelled", R"({"status":"11003"})", "11003 "},
                                         PaidCase{"failed", R"({"status":"5","data":{}})", "5 "},
                                         PaidCase{"without_status", R"({"data":{"cp_order_id":"7"}})", " 7"}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST_F(PublisherServices, PaymentMilestonesAreReportedOnce) {
  const auto reports = [&](int before, int after) {
    device->Take();
    SDKManager::IsAddEventTotalPayment(before, after);
    std::string calls = device->Take();
    std::string short_calls;
    // Cuts each call from "Set" to the end of its line, which drops the class name before it.
    // Adding one to the position lets the search move on past the match it has just handled.
    for (size_t at = 0; (at = calls.find("Set", at)) != std::string::npos; ++at)
      short_calls += calls.substr(at, calls.find('\n', at) - at) + " ";
    return short_calls;
  };
  // From 90 to 120 the total passes 100 and is reported; from 150 to 160 it passes nothing. From
  // 50 to 250 it passes both marks, yet one report with the final 250 is enough.
  SDKManager::TotalPayments = {100, 200};
  EXPECT_EQ(reports(90, 120), "SetParamLogger|reportPaymentTotal|120 SetLogger|reportPaytimes ");
  EXPECT_EQ(reports(150, 160), "SetLogger|reportPaytimes ");
  EXPECT_EQ(reports(50, 250), "SetParamLogger|reportPaymentTotal|250 SetLogger|reportPaytimes ");
}

TEST_F(PublisherServices, TokensOfOthersComeFromTheSettings) {
  AdjustSdkManager::InitAdjust();
  EXPECT_EQ(device->Take(), "");  // without one the service does not start
  AppInfo::attributionApp = "app";
  AppInfo::attributionActive = "act";
  AppInfo::attributionIncome = "inc";
  engine::LogRecorder log;
  AdjustSdkManager::InitAdjust();
  // Starting already sends "act" by itself, so the token appears twice in the calls: first bare,
  // then with k and v.
  AdjustSdkManager::TrackEvent("act", "k", "v");
  SysPlatform::SDK_FLAG = false;
  // Income is still sent with the services switched off, and 600 arrives as 6.
  AdjustSdkManager::TrackEventIncome(600, "USD");
  EXPECT_EQ(device->Take(),
            "Attribution.start|app|production|suppress\nAttribution.trackEvent|act\nAttribution.trackEvent|"
            "act|k|v\n"
            "Attribution.trackRevenue|inc|6|USD\n");
  // The token goes to the device but must stay out of the game's log.
  EXPECT_FALSE(log.Has("act"));
}

// Names exist just for certain numbers: star level 15 has one and 16 has none. An empty name is
// the answer for a number without one.
TEST(AttributionNames, FollowTheGamesEvents) {
  const auto name = &AFInAppEvents::GetSDKEventName;
  EXPECT_EQ(name("reportStarlevel", 15), "zq_StarLevel_15");
  EXPECT_EQ(name("reportStarlevel", 16), "");
  EXPECT_EQ(name("reportTutorialLevel", 3), "zq_Tutorial_3");
  EXPECT_EQ(name("reportTutorialLevel", 5), "");
  EXPECT_EQ(name("reportCardUpGrad", 3), "zq_LeveUP_G");
  EXPECT_EQ(name("reportCardUpGrad", 4), "");
  EXPECT_EQ(name("reportTradSuccess", 9), "zq_TradeSuccess");
}

}  // namespace
}  // namespace Game
