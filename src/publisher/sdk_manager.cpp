/*
 * Picks the edition of the publisher's services for the build's area, makes payment orders and
 * sends event reports. Callers reach the edition through SDKManager::GetInstance(), and its DoPay
 * builds the order with Product::CreateProduct from the current player and server. AddSDKEvents
 * leads to the bridge only while SysPlatform::IsUsingSDK() is true, whereas the AppsFlyer path and
 * sharing do not ask. The SysPlatform answers rest on that flag, on AppInfo and on the Uuid in
 * SDKData.
 */
#include "publisher/sdk_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "config/split.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "foundation/app_info.h"
#include "foundation/singleton.h"
#include "foundation/tables.h"
#include "foundation/time_tools.h"
#include "foundation/who_plays.h"
#include "net/login_model.h"
#include "publisher/analytics.h"
#include "publisher/qb_sdk2_bridge.h"
#include "publisher/sdk_brisco.h"
#include "publisher/sdk_tesmo_japan.h"

namespace Game {

void SDKData::Clear() {
  Uuid.clear();
  Token.clear();
  Platform.clear();
  UnionId.clear();
  NickName.clear();
  UserName.clear();
  Extra.clear();
}

// ---------------------------------------------------------------- orders

std::string Product::GgenerateOrderID(int rechargeID) {
  // User 1001 buying recharge 7 at millisecond 1700000000000 gets "1001_7_1700000000000". Only the
  // time tells two orders of the same user and recharge apart, so two within one millisecond share
  // an id.
  return fmt::format("{}_{}_{}", WhoPlays::Now().userId, rechargeID, TimeTools::GetTimeStampMs());
}

std::shared_ptr<Product> Product::CreateProduct(int rechargeID, const std::string& productId,
                                                const std::string& productName, int amountExchange,
                                                const std::string& currency, int currencyNum) {
  const WhoPlays player = WhoPlays::Now();
  const LoginModel& login = Singleton<LoginModel>::Ref();
  // Role, server and notify URL are copied now, so a later change of player or server leaves the
  // order as it was. Designated initialisers must follow the order of the fields in Product.
  return std::make_shared<Product>(Product{.rechargeID = rechargeID,
                                           .productId = productId,
                                           .productName = productName,
                                           .currencyNum = currencyNum,
                                           .roleId = player.userId,
                                           .roleName = player.nickname,
                                           .serverId = login.serverID,
                                           .serverName = login.serverName,
                                           .orderId = GgenerateOrderID(rechargeID),
                                           .notifyURL = login.payNotifyUrl,
                                           .amountExchange = amountExchange,
                                           .currency = currency,
                                           .countryCode = WhoPlays::CountryCode});
}

// ---------------------------------------------------------------- the services in use

SDKInterface& SDKManager::GetInstance() {
  // The area counts only on the first call. The edition also holds the login state, so replacing
  // _sdk would start again from NoInit.
  if (!_sdk) {
    if (SysPlatform::SDKArea() == SysPlatform::Japan)
      _sdk = std::make_unique<SDKTesmoJapan>();
    else
      _sdk = std::make_unique<SDKBrisco>();
  }
  return *_sdk;
}

void SDKManager::AddSDKEvents(const std::string& event, float value, const std::string& key) {
  SetFaceBookAndFireBaseEvent(event, value);
}

void SDKManager::SetFaceBookAndFireBaseEvent(const std::string& name, float value) {
  if (!SysPlatform::IsUsingSDK()) return;
  // Reports are sent in the middle of login and payment; a std::exception from the bridge is
  // logged here and goes no further.
  try {
    QBSDK2Bridge& bridge = QBSDK2Bridge::GetInstance();
    // A value of exactly 0 means an event without a value, so a real 0 cannot be reported as one.
    value == 0 ? bridge.AddFBEventLog(name) : bridge.AddFBParmsEventLog(name, value);
  } catch (const std::exception& fault) {
    engine::LogInfo("AddFacebookEvents = {}", fault.what());
  }
}

void SDKManager::SetAppsFkyerEvent(const std::string& name, float value, const std::string& key) {
  // The value needs a key to travel under; without one, or with 0, only the name is sent. A value
  // of 2.5 with key "k" goes as {"k": "2.5"}.
  if (value == 0 || key.empty())
    SDKAppsFlyer::TrackEvent(name);
  else
    SDKAppsFlyer::TrackEvent(name, {{key, fmt::format("{}", value)}});
}

void SDKManager::IsAddEventTotalPayment(int oldTotalPay, int newTotalPay) {
  // Read on first need and tried again on later calls while the list is empty. Without the table
  // or the setting, no threshold is ever reached.
  if (TotalPayments.empty() && Tables::GlobalConfig) {
    if (const auto setting = Tables::GlobalConfig("totalPayment")) TotalPayments = SplitInts(*setting);
  }
  // True for a threshold passed by this very recharge. With 1000 in the list, going from 800 to
  // 1200 counts, but from 1000 to 1500 does not, as 1000 was reached before.
  const bool reached = std::ranges::any_of(TotalPayments, [&](int threshold) {
    return threshold != 0 && oldTotalPay < threshold && threshold <= newTotalPay;
  });
  // One event however many thresholds were passed, with the new total as its value, not the
  // threshold. The event below does not depend on thresholds.
  if (reached) AddSDKEvents(SDK_EventName_ReportPaymentTotal, static_cast<float>(newTotalPay));
  if (newTotalPay > 0) AddSDKEvents(SDK_EventName_ReportPaytimes);
}

void SDKManager::QBShareAdd() {
  QBSDK2Bridge::GetInstance().CallFunc("QBShare", "add", {{"plugin", "QBSHPluginFB"}});
  engine::LogInfo("[Brisco sdk] QBShare.add");
}

void SDKManager::QBShare(const std::string& title, const std::string& content, const std::string& url) {
  QBSDK2Bridge::GetInstance().CallFunc(
      "QBShare", "share",
      {{"title", title}, {"content", content}, {"image", ""}, {"url", url}, {"mediaType", "web"}});
  engine::LogInfo("[Brisco sdk] QBShare.share title:{}, content:{}, url:{}", title, content, url);
}

void SDKManager::DoKillGame() {
  QBSDK2Bridge::GetInstance().DoKillGame();
}

// ---------------------------------------------------------------- the build

bool SysPlatform::CanPay() {
  return IsUsingSDK() || AppInfo::publisherPay;
}

SysPlatform::SDKAreaEnum SysPlatform::SDKArea() {
  // Out-of-range settings land on the nearest area: 0 becomes CN and 7 becomes Japan. Switches
  // over the area rely on this.
  return static_cast<SDKAreaEnum>(std::clamp<int>(AppInfo::publisherArea, CN, Japan));
}

bool SysPlatform::IsDebug() {
  return AppInfo::IsDebug();
}

bool SysPlatform::isLogin() {
  // Without the account service everyone counts as signed in; with it, a filled Uuid is the sign.
  return !IsUsingSDK() || !Singleton<SDKData>::Ref().Uuid.empty();
}

std::string SysPlatform::GetUuid() {
  // Empty without the service, even though SDKData may then hold the typed name.
  return IsUsingSDK() ? Singleton<SDKData>::Ref().Uuid : std::string();
}

void SysPlatform::HideDebugCompent(engine::Object* object) {
  if (object) object->SetActive(IsDebug());
}

}  // namespace Game
