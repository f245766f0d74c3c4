/*
 * Forwards the game's requests to the platform's side through Activity::Current(), and turns the
 * answers into text or numbers. Both forms of CallFunc meet in CallWith, which picks the platform
 * method. The two event logs start themselves: each event first calls its Init method, which a
 * flag limits to one effect, so callers need no order.
 */
#include "publisher/qb_sdk2_bridge.h"

#include <nlohmann/json.hpp>

#include "config/split.h"
#include "engine/core/log.h"
#include "engine/core/object.h"
#include "publisher/activity.h"

namespace Game {

namespace {

// Prefixes for calls to a named class; the method's name is added directly, so the dot at the end
// is needed.
constexpr std::string_view kEventLog = "com.vorlen.wendmark.AndroidUtil.";
constexpr std::string_view kAppLog = "com.vorlen.halvex.RangersBridge.";

}  // namespace

QBSDK2Bridge& QBSDK2Bridge::GetInstance() {
  static QBSDK2Bridge bridge;
  return bridge;
}

std::string QBSDK2Bridge::CallWith(const std::string& sdkName, const std::string& funcName,
                                   const std::string& json) {
  Activity& activity = Activity::Current();
  // "doInit" has a platform method of its own, which gets no function name. Any other function
  // goes to the common one, with its name as the second argument.
  const engine::Value answer = funcName == "doInit"
                                   ? activity.Call("QBSDK2BridgeDoInit", sdkName, json)
                                   : activity.Call("QBSDK2BridgeCallFunc", sdkName, funcName, json);
  return answer.ToText();
}

std::string QBSDK2Bridge::CallFunc(const std::string& sdkName, const std::string& funcName) {
  return CallWith(sdkName, funcName, {});
}

std::string QBSDK2Bridge::CallFunc(const std::string& sdkName, const std::string& funcName,
                                   const nlohmann::ordered_json& info) {
  return CallWith(
      sdkName, funcName,
      info.dump(-1, ' ', /*ensure_ascii=*/true, nlohmann::ordered_json::error_handler_t::replace));
}

void QBSDK2Bridge::DoKillGame() {
  Activity::Current().Call("ExitGame");
}

int64_t QBSDK2Bridge::GetFreeDiskSpace() {
  return Activity::Current().Call("GetFreeDiskSpace").ToInt();
}

std::string QBSDK2Bridge::GetDeviceId() {
  return Activity::Current().Call("GetDeviceId").ToText();
}

void QBSDK2Bridge::InitFBEventLog() {
  // exchange returns the old value and sets the flag in one step, so the call below is made once
  // for this object.
  if (std::exchange(event_Fb_, true)) return;
  Activity::Current().Call(std::string(kEventLog) + "InitFaceBookLogger");
}

void QBSDK2Bridge::AddFBEventLog(const std::string& str) {
  InitFBEventLog();
  Activity::Current().Call(std::string(kEventLog) + "SetLogger", str);
}

void QBSDK2Bridge::AddFBParmsEventLog(const std::string& str, float param) {
  InitFBEventLog();
  Activity::Current().Call(std::string(kEventLog) + "SetParamLogger", str, param);
}

void QBSDK2Bridge::InitRangersApplog() {
  // Sets the flag and writes one log line; nothing is sent to the platform here.
  if (!std::exchange(rangersApplog_, true)) engine::LogInfo("AppLog------->, InitRangersApplog");
}

void QBSDK2Bridge::RangersApplogStart() {
  InitRangersApplog();
  engine::LogInfo("AppLog------->, RangersApplogStart");
  Activity::Current().Call(std::string(kAppLog) + "InitRequestPermission");
}

void QBSDK2Bridge::OnEventRegister(const std::string& name) {
  InitRangersApplog();
  engine::LogInfo("AppLog------->, OnEventRegister name:{}", name);
  Activity::Current().Call(std::string(kAppLog) + "onEventRegister", name);
}

void QBSDK2Bridge::OnEventPurchase(const std::string& productType, const std::string& productName,
                                   const std::string& productID, int productNum,
                                   const std::string& payChannel, const std::string& var5, bool isSuccess,
                                   const std::string& money) {
  InitRangersApplog();
  engine::LogInfo(
      "AppLog------->, OnEventPurchase productType:{}, productName:{}, productID:{}, productNum:{}, "
      "payChannel:{}"
      ",var5:{},isSuccess:{},money:{}  ",
      productType, productName, productID, productNum, payChannel, var5, isSuccess, money);
  // Integer division drops the hundredths: "1299" is passed on as 12 and "99" as 0. Text that is
  // no number gives 0 as well. The log line above shows the text undivided.
  Activity::Current().Call(std::string(kAppLog) + "onEventPurchase", productType, productName, productID,
                           productNum, payChannel, var5, isSuccess, ParseInt(money).value_or(0) / 100);
}

}  // namespace Game
