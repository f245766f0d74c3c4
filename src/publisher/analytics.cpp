/*
 * Passes game events on to the attribution and analytics services as named calls on the current
 * Activity. They go through Report, which drops them when SysPlatform::IsUsingSDK() is false,
 * except for income, which calls the Activity directly. Keys come from AppInfo, and an empty one
 * skips the call that needs it. GetSDKEventName stands apart: it sends nothing and only translates
 * a game event and its value into the name to report.
 */
#include "publisher/analytics.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <iterator>

#include "engine/core/log.h"
#include "foundation/app_info.h"
#include "publisher/activity.h"
#include "publisher/sdk_manager.h"

namespace Game {

namespace {

/// Everything but what a player has paid waits for the publisher's services.
template <class... A>
void Report(std::string_view method, const A&... arguments) {
  if (SysPlatform::IsUsingSDK()) Activity::Current().Call(method, arguments...);
}

// One translation. The first row that fits wins, so a row with value 0 would hide later rows of
// the same event. "reportCardUpGrad" with 2 gives AF_EVT_zq_LeveUP_S; with 4 it fits no row.
struct EventName {
  std::string_view event;
  float value;  // 0: any
  std::string_view name;
};

// In the order of the game's events. A name that ends with the value has "{}" there.
constexpr EventName kEventNames[] = {
    {"reportTradSuccess", 0, AFInAppEvents::AF_EVT_zq_TradeSuccess},
    {"reportStarUpGrade", 0, AFInAppEvents::AF_EVT_zq_StarLevelUp},
    {"reportUnlockItem", 0, AFInAppEvents::AF_EVT_zq_Item_Unlock},
    {"reportFWBounus", 0, AFInAppEvents::AF_EVT_zq_FWBonus},
    {"reportPassPlus", 0, AFInAppEvents::AF_EVT_zq_BPUpgrade30},
    {"reportPassGolden", 0, AFInAppEvents::AF_EVT_zq_BPUpgrade},
    {"reportFinishTask", 0, AFInAppEvents::AF_EVT_zq_MissionClear},
    {"reportBuyGoldCoin", 0, AFInAppEvents::AF_EVT_zq_BuyCoin},
    {"reportFinishGuide", 0, "zq_Tutorial_completed"},
    {"reportCardUpGrad", 1, AFInAppEvents::AF_EVT_zq_LeveUP_B},
    {"reportCardUpGrad", 2, AFInAppEvents::AF_EVT_zq_LeveUP_S},
    {"reportCardUpGrad", 3, AFInAppEvents::AF_EVT_zq_LeveUP_G},
    {"reportUnlockTask", 1, AFInAppEvents::AF_EVT_zq_Mission_Unlock},
    {"reportUnlockTask", 2, AFInAppEvents::AF_EVT_zq_Arena_Unlock},
    {"reportUnlockTask", 3, AFInAppEvents::AF_EVT_zq_GrandPix_Unlock},
    {"reportDraw", 1, AFInAppEvents::AF_EVT_zq_DiamondDraw_1},
    {"reportDraw", 2, AFInAppEvents::AF_EVT_zq_DiamondDraw_10},
};

template <size_t N>
bool IsOneOf(float value, const std::array<float, N>& values) {
  // Exact comparison works here because small whole numbers such as 5 have an exact float; 5.5
  // equals none of them.
  return std::ranges::find(values, value) != values.end();
}

}  // namespace

void AdjustSdkManager::InitAdjust() {
  if (AppInfo::attributionApp.empty()) return;
  const bool debug = SysPlatform::IsDebug();
  Report("Attribution.start", AppInfo::attributionApp, debug ? "sandbox" : "production",
         debug ? "verbose" : "suppress");
  // Has to follow the start call above, so that the service is told to start before it gets its
  // first event.
  TrackEventActive();
}

void AdjustSdkManager::TrackEvent(const std::string& key, const std::string& parameterKey,
                                  const std::string& parameterValue) {
  // Report tests for the SDK as well. Testing here first keeps the log from naming events that are
  // not sent.
  if (!SysPlatform::IsUsingSDK() || key.empty()) return;
  engine::LogInfo("[adjust] key:{} value:{}", parameterKey, parameterValue);
  // The number of arguments differs on purpose: an event without a parameter goes out as the key
  // alone, not with two empty texts.
  if (parameterKey.empty())
    Report("Attribution.trackEvent", key);
  else
    Report("Attribution.trackEvent", key, parameterKey, parameterValue);
}

// Where AppInfo holds no key for the event, TrackEvent returns early and nothing goes out.
// TrackEventReg and TrackEventLogin work the same way.
void AdjustSdkManager::TrackEventActive() {
  TrackEvent(AppInfo::attributionActive);
}
void AdjustSdkManager::TrackEventReg() {
  TrackEvent(AppInfo::attributionRegister);
}
void AdjustSdkManager::TrackEventLogin() {
  TrackEvent(AppInfo::attributionLogin);
}

// Does not use Report, so income goes out even when IsUsingSDK() is false. The amount comes in
// hundredths: 499 is sent as 4.99.
void AdjustSdkManager::TrackEventIncome(double money, const std::string& currency) {
  if (AppInfo::attributionIncome.empty()) return;
  Activity::Current().Call("Attribution.trackRevenue", AppInfo::attributionIncome, money / 100, currency);
}

void SDKAppsFlyer::SetCustomerUserId(const std::string& uid) {
  Report("Attribution.setCustomerUserId", uid);
}

// Tries the table first, then the events whose names end with their value. An empty result means
// that there is no name for this event and value.
std::string AFInAppEvents::GetSDKEventName(std::string_view str, float value) {
  const auto found = std::ranges::find_if(kEventNames, [&](const EventName& row) {
    return row.event == str && (row.value == 0 || row.value == value);
  });
  if (found != std::end(kEventNames)) return std::string(found->name);
  if (str == "reportTutorialLevel" && value <= 4) return fmt::format("{}{}", AF_EVT_zq_Tutorial, value);
  // Only these levels have a name: 10 is appended to AF_EVT_zq_BPRankReach, while 11 falls through
  // to the empty result.
  if (str == "reportBattlePasslevel" && IsOneOf(value, std::array{2.f, 5.f, 10.f, 20.f, 30.f}))
    return fmt::format("{}{}", AF_EVT_zq_BPRankReach, value);
  if (str == "reportStarlevel" && IsOneOf(value, std::array{5.f, 10.f, 15.f, 20.f, 30.f, 40.f, 50.f}))
    return fmt::format("{}{}", AF_EVT_zq_StarLevel, value);
  return {};
}

void KesTrinSDKManager::Init() {
  if (AppInfo::analyticsKey.empty()) return;
  Report("Analytics.init", AppInfo::analyticsKey, SDKManager::GetInstance().GetChannelId());
  // Comes after the init call, and an empty key skips both.
  SetSessionInterval(SESSION_INTERVAL);
}
void KesTrinSDKManager::SetSessionInterval(int interval) {
  Report("Analytics.setSessionInterval", interval);
}
void KesTrinSDKManager::OnSubStart(const std::string& param) {
  Report("Analytics.stageStart", param);
}
void KesTrinSDKManager::OnSubEnd(const std::string& param) {
  Report("Analytics.stageEnd", param);
}
void KesTrinSDKManager::OnPassFail(bool pass) {
  Report("Analytics.stagePassed", pass);
}
// The Activity takes the arguments in another order than this method: the channel first, then the
// item, and the count before the value. They are matched by position, so a swap of the two numbers
// would go unnoticed here.
void KesTrinSDKManager::OnBuy(const std::string& item, float value, int count, const std::string& param) {
  Report("Analytics.purchase", SDKManager::GetInstance().GetChannelId(), item, count, value, param);
}
void KesTrinSDKManager::OnEvent(const std::string& name, const std::string& param) {
  Report("Analytics.event", name, param);
}

}  // namespace Game
