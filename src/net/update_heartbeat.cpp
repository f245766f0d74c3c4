/*
 * Pings the server at intervals, measures the round trip, sets the server clock by it and starts
 * reconnects. RunHeartbeat schedules Heartbeat, which raises heartbeatCount_ with the beats, while
 * ResetHeartbeatCount puts it back to 0 when an answer comes. That count drives the weak-signal
 * display and, at a threshold of its own, ReConnect, which a long pause of the application also
 * reaches. Now() paces the beats; RealClock measures round trips and pauses.
 */
#include "net/update_heartbeat.h"

#include "config/load_config_mgr.h"
#include "config/settings_tables.h"
#include "config/split.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "foundation/who_plays.h"
#include "net/ask.h"
#include "net/check_download_mgr.h"
#include "net/connection_events.h"
#include "net/from_server.h"
#include "net/login_controller.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "publisher/sdk_manager.h"

namespace Game {

DESCRIBED(UpdateHeartbeat)
namespace {

engine::Ref<UpdateHeartbeat> g_instance;

}  // namespace

double (*UpdateHeartbeat::RealClock)() = &engine::Device::SecondsAwakeOrAsleep;

UpdateHeartbeat& UpdateHeartbeat::Instance() {
  if (!g_instance) {
    engine::Object& object = engine::Object::Create("UpdateHeartbeat");
    object.Persist();
    // Awake has to run within Add: it sets g_instance, which the return below reads.
    object.Add<UpdateHeartbeat>();
  }
  return *g_instance;
}

double UpdateHeartbeat::Now() {
  return engine::World::Get().Time.real_now;
}

void UpdateHeartbeat::Awake() {
  // A second component removes its whole object, so that the first stays the only instance.
  if (g_instance) {
    Object().Destroy();
    return;
  }
  g_instance = this;
  const auto read = [](std::string_view key, int& field) {
    // A setting that is missing or no number leaves the field's default in place.
    if (const auto* setting = LoadConfigMgr::GetGlobalConfig(key))
      field = ParseInt(setting->value).value_or(field);
  };
  read("heartbeatFrequency", heartbeatFrequency_);
  read("reconnectHeartbeatNum", reconnectHeartbeatNum_);
  read("weakNetWorkNum", weakNetWorkNum_);
  read("applicationPauseTime", applicationPauseTime_);
  read("applicationPausePayTime", applicationPausePayTime_);
}

// heartbeatFrequency_ serves as a period in seconds, not as beats per second: 2 would mean a beat
// every two seconds.
void UpdateHeartbeat::RunHeartbeat() {
  lastTime_ = Now();
  const auto period = static_cast<float>(heartbeatFrequency_);
  Invoke("Heartbeat", period, period, [this] { Heartbeat(); }, engine::Clock::Real);
}

void UpdateHeartbeat::ResetHeartbeatCount() {
  heartbeatCount_ = 0;
  lastTime_ = Now();
}

bool UpdateHeartbeat::NeedHeartbeat() const {
  const Screens::Place place = Screens::Get().Where();
  // A login in the middle of an update would begin another one over the files of the first.
  return place != Screens::Place::Login && place != Screens::Place::Upgrade &&
         !Singleton<LoginModel>::Ref().IsAccountError;
}

void UpdateHeartbeat::Heartbeat() {
  LoginController& login = Singleton<LoginController>::Ref();
  // Whoever is shut out has a dialog that leads to the login. A scene that was on its way, another alert or a
  // late reply may have closed it: then it comes back.
  login.ShowAccountErrorDialog(true);
  // lastTime_ also moves with a reset, so a recent frame stands in for a beat. With a period of 1,
  // a beat less than 0.5 s after the last frame is skipped; the half second also forgives a timer
  // that fires a little early.
  if (!NeedHeartbeat() || Now() - lastTime_ < heartbeatFrequency_ - 0.5) return;
  lastTime_ = Now();
  if (login.IsReconnectTimeOut()) {
    if (!Screens::Get().AlertIsOpen()) login.ShowReturnLoginDialog();
    return;
  }
  if (login.IsReconnectIng()) return;  // once a beat: the answer counts the questions

  // A reconnect that is due already keeps its moment: pushed on by every beat, it would never come.
  if (heartbeatCount_ >= reconnectHeartbeatNum_ && !IsInvoking("RunReConnect")) ReConnect();
  // With the defaults 2 and 5, the third beat since the last reset shows the weak signal and the
  // sixth schedules a reconnect.
  if (heartbeatCount_ < weakNetWorkNum_) {
    if (isShowWeakNetWorkError_) Screens::Get().ShowWeakSignal(false);
    isShowWeakNetWorkError_ = false;
  } else if (!Screens::Get().IsLoading()) {
    isShowWeakNetWorkError_ = true;
    Screens::Get().ShowWeakSignal(true);
  }
  // Only the first beat after a reset sends a request. Later ones let PingTime grow, so that it
  // shows how long the answer has been out.
  if (++heartbeatCount_ > 1) {
    PingTime = static_cast<float>(RealClock() - beginTime);
    return;
  }
  beginTime = RealClock();
  const TimeTools& time = Singleton<TimeTools>::Ref();
  Protocol::request1001 request;
  request.set_clienttime(time.serverTimeMs() != 0 ? time.GetServerTimeMs() : 0);
  Ask(request);
}

void UpdateHeartbeat::OnRsp1001(const Protocol::response1001& reply) {
  ResetHeartbeatCount();
  if (beginTime == 0) return;  // somebody else has asked: it tells nothing of the way
  // The wait is taken off the round trip but counts in full for the clock. An answer handled after
  // 0.3 s, of which it waited 0.1 s, gives a PingTime of 0.2 and moves the server's time on by
  // 1000 * (0.1 + 0.1) = 200 ms.
  const double waited = Singleton<PBNetMgr>::Ref().Waited();
  PingTime = static_cast<float>(RealClock() - beginTime - waited);
  if (smallestPingTime < PingTime) return;  // the shorter the way, the truer the clock
  smallestPingTime = PingTime;
  Singleton<TimeTools>::Ref().UpdateServerTime(reply.servertime() +
                                               static_cast<int64_t>(1000 * (PingTime * 0.5 + waited)));
}

namespace {

void HearHeartbeat(const Protocol::response1001& reply) {
  UpdateHeartbeat::Instance().OnRsp1001(reply);
}
const FromServer kHeartbeat(1001, HearHeartbeat);

}  // namespace

// Lifts an earlier StopReConnect, then leaves a second before the attempt.
void UpdateHeartbeat::ReConnect() {
  isStopReconnect_ = false;
  Invoke("RunReConnect", 1, 0, [this] { RunReConnect(); }, engine::Clock::Real);
}

// Both steps are needed: the cancel removes an attempt that is still scheduled, and the flag keeps
// one already under way from scheduling the next when it fails.
void UpdateHeartbeat::StopReConnect() {
  CancelInvoke("RunReConnect");
  isStopReconnect_ = true;
}

void UpdateHeartbeat::RunReConnect() {
  // Leaves heartbeatCount_ alone, so a later beat that finds it over the threshold can schedule
  // another attempt.
  if (CheckDownloadMgr::IsAsking() || !NeedHeartbeat()) return;
  ResetHeartbeatCount();
  // The status may come after the component is gone, so the callback tests its reference before
  // using it.
  Singleton<LoginController>::Ref().ReConnect([self = engine::Ref(this)](LoginModel::ReconnectStatus status) {
    if (self && status == LoginModel::ReconnectStatus::RECON_FAIL && !self->isStopReconnect_)
      self->ReConnect();
  });
}

void UpdateHeartbeat::OnApplicationPause(bool paused) {
  constexpr std::string_view kFormat = "yyyy-MM-dd HH:mm:ss";
  const int64_t server_time = Singleton<TimeTools>::Ref().GetServerTimeMs();
  engine::LogUsual("{}, {}, {}, {}", WhoPlays::Now().userId,
                   TimeTools::ConvertMsToDateTime(server_time).ToString(kFormat),
                   DateTime::Now().ToString(kFormat), paused);
  const double now = RealClock();
  const double pauseSec = now - lastPause_;
  // Stored on pausing and on return alike, so on return pauseSec is the time since the pause
  // began.
  lastPause_ = now;
  if (paused) return;

  MessageCenter::DispatchMessage(kInFrontAgain);
  SDKInterface& sdk = SDKManager::GetInstance();
  int limit = applicationPauseTime_;
  // A payment may keep the player away for longer: by the defaults 120 s away is within its limit
  // of 300 but beyond the usual 20. The state goes back to LoginSucc, so that the next pause has
  // the usual limit again.
  if (sdk.GetState() == SDKState2::PayBegin) {
    limit = applicationPausePayTime_;
    sdk.SetState(SDKState2::LoginSucc);
  }
  engine::LogUsual("OnApplicationPause  pauseSec:{}", pauseSec);
  if (pauseSec <= limit || !NeedHeartbeat()) return;
  // Starts the count afresh, so that the next beat to get through sends a request instead of
  // adding to the misses from before the pause.
  heartbeatCount_ = 0;
  engine::LogUsual("OnApplicationPause too long reconnect...");
  ReConnect();
}

void UpdateHeartbeat::OnApplicationQuit() {
  engine::LogUsual("OnApplicationQuit....");
  Singleton<PBNetMgr>::Ref().DisConnect();
}

}  // namespace Game
