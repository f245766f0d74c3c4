/*
 * Takes a login through its stages: the server list and the web login go over HTTP, the answered
 * code picks a dialog, an update or a socket connection, and reply 1002 fills the models. Web
 * logins are stamped with login_ and connections with attempt_; a result whose stamp is no longer
 * current is dropped, so ForgetAttempts cancels what is under way by raising both. awaitsReply_
 * tells whether reply 1002 is still due, and so whether a closing, a refusal or the timer still
 * counts. Reconnects reuse StartLogin with isReconnect set and count their tries in
 * reconnectCount_.
 */
#include "net/login_controller.h"

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/window/window.h"
#include "foundation/constant.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/time_tools.h"
#include "foundation/who_plays.h"
#include "net/ask.h"
#include "net/check_download_mgr.h"
#include "net/connection_events.h"
#include "net/download_model.h"
#include "net/from_server.h"
#include "net/http_mgr.h"
#include "net/login_data.h"
#include "net/pb_net_mgr.h"
#include "net/update_heartbeat.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "publisher/sdk_manager.h"

namespace Game {
namespace {

using EStatus = ClientSocket::EStatus;
using Step = LoginModel::LoginStep;

constexpr int kFirstLogin = 1, kLoginAgain = 2;  // `reconnect` of 1002

LoginModel& LoginData() {
  return Singleton<LoginModel>::Ref();
}

std::string Text(std::string_view key) {
  return LanguageMgr::LanguageUI(key);
}

// Searches a table whose texts are made from the enumerators themselves, so a renamed step is
// renamed in the log as well. A step that is not in the table gives an empty text, never null, and
// LoginStep then logs a blank name.
const char* NameOf(Step step) {
#define NAMED(name) {Step::name, #name}
  static constexpr std::pair<Step, const char*> kNames[] = {NAMED(Logo),
                                                            NAMED(InitConfig),
                                                            NAMED(PrivacyPolicy),
                                                            NAMED(InitSDK),
                                                            NAMED(ServerList),
                                                            NAMED(ServerListError),
                                                            NAMED(DownloadObb),
                                                            NAMED(LoginScene),
                                                            NAMED(LoginSDK),
                                                            NAMED(LoginLoginServer),
                                                            NAMED(LoginLoginServerError),
                                                            NAMED(Upgrade),
                                                            NAMED(HotUpdate),
                                                            NAMED(LoginServerErrorCodeStopService),
                                                            NAMED(LoginServerErrorCodeFreeze),
                                                            NAMED(TcpConnect),
                                                            NAMED(TcpConnectError),
                                                            NAMED(TcpConnectTimeout),
                                                            NAMED(TcpConnectOk),
                                                            NAMED(LoginProtocol),
                                                            NAMED(LoginProtocolRecv),
                                                            NAMED(HomeScene)};
#undef NAMED
  for (const auto& [known, name] : kNames)
    if (known == step) return name;
  return "";
}

void ShowFailure() {
  Screens::Get().Ask({.words = Text("network_1")});
}

}  // namespace

// The local address only fills the field until ParseLoginWeb hands over the real one through
// SetServerInfo. The handler keeps `this`, so the controller has to live as long as the dispatcher
// may call it.
LoginController::LoginController() : hostUrl_("127.0.0.1"), mpbNetMgr_(Singleton<PBNetMgr>::Ref()) {
  mpbNetMgr_.Dispatcher().WhenRefused(PID1002, [this] { OnRefused(); });
}

// ---------------------------------------------------------------- the user centre

void LoginController::GetServerList(engine::Component* host, std::function<void()> completion) {
  // The retry in the dialog may be confirmed long after this call, so the host is kept as an
  // engine::Ref and turned back into a pointer only when the request is sent again.
  const auto received = [this, host = engine::Ref(host), completion](const std::string& reply) {
    try {
      LoginData().ParseServerList(reply);
    } catch (const std::exception& error) {
      engine::LogWarning("ParseServerList error : {} {}", reply, error.what());
      Screens::Get().Ask({.words = reply + " " + error.what(),
                          .yes = [this, host, completion] { GetServerList(host.Get(), completion); }});
      // The raw reply goes along with the log entry, as the text that could not be parsed is what
      // explains the failure.
      LoginLog(203, reply);
      LoginStep(Step::ServerListError);
      return;
    }
    LoginLog(202);
    // Called outside the `try`, so an exception from the caller's own code is not taken for an
    // unreadable server list.
    completion();
  };
  // Needs no dialog of its own: the request is sent with `onFailure` and `repeat`, so the alert
  // and its button for sending again come from HttpMgr.
  const auto failed = [this] {
    LoginLog(204);
    LoginStep(Step::ServerListError);
  };
  Singleton<HttpMgr>::Ref().HttpPost(host, Constant::DEFAULT_SERVERLIST_URL(),
                                     LoginData().CreateGetSrvListReq(), received, failed,
                                     {.onFailure = true, .repeat = true});
}

// Sends the web login and passes the code of the answer to DoServerCodeEvent. A newer call makes
// this one obsolete: both handlers compare their copy of the stamp with login_ and return without
// a word when it differs.
void LoginController::StartLogin(engine::Component* host, int serverId, bool isReconnect,
                                 StatusCallback callback) {
  LoginLog(503, isReconnect ? "2" : "1");
  LoginStep(Step::LoginLoginServer);
  // A reconnect must skip this block: it would set reconnectCount_ back to 0 with each try, and
  // ReConnect would never reach its limit.
  if (!isReconnect) {  // whatever was under way has ended here
    ForgetAttempts();
    ResetReconnectVariable();
    Singleton<DownloadModel>::Ref().UpgradeResFinish = false;
  }
  // Taken after ForgetAttempts, which raises login_ too; a stamp taken earlier would be out of
  // date before the request was sent.
  const int login = ++login_;
  const auto failed = [this, login, callback](const std::string& why) {
    if (login != login_) return;
    callback(EStatus::CONN_ERR);
    LoginLog(504, why);
    LoginStep(Step::LoginLoginServerError);
  };
  const auto received = [this, login, host = engine::Ref(host), isReconnect, callback,
                         failed](const std::string& reply) {
    if (login != login_) return;
    try {
      LoginData().ParseLoginWeb(reply);
    } catch (const std::exception& error) {
      engine::LogWarning("StartLogin error:{}", error.what());
      // HttpMgr shows alerts for failed requests only, so a reply that arrives but can't be parsed
      // needs this one. A reconnect stays quiet and leaves the next step to its callback.
      if (!isReconnect) ShowFailure();
      return failed(error.what());
    }
    LoginLog(505);
    DoServerCodeEvent(host.Get(), LoginData().code, isReconnect, callback);
  };
  // Sending again from the alert keeps the same stamp, so a later success is still accepted after
  // `failed` has run. `alone` ends an older request to this address, which is the counterpart of
  // the stamp on the side of HttpMgr.
  Singleton<HttpMgr>::Ref().HttpPost(
      host, Constant::DEFAULT_LOGINWEB_URL(), LoginData().CreateLoginWebReq(serverId), received,
      [failed] { failed(""); }, {.onFailure = !isReconnect, .repeat = true, .alone = true});
}

// Decides by the code in a fixed order: an account problem or a forced update ends the matter
// here, then the resource check may take over, and only after that do the remaining codes count.
// So even a Normal answer does not connect while CheckDownloadMgr has work to do.
void LoginController::DoServerCodeEvent(engine::Component* host, int code, bool isReconnect,
                                        StatusCallback callback) {
  using Status = LoginModel::ServerStatus;
  const auto status = static_cast<Status>(code);
  if (status == Status::UnNormal) {
    // The first such code since the last connection offers a new SDK login, the second and later
    // ones only leaving the game. OnConnectResult sets the count back to 0 once a connection
    // stands.
    if (++ShowInitSdkCount > 1)
      Screens::Get().Ask({.words = Text("system_15"), .yes = [] { engine::LeaveGame(); }});
    else
      Screens::Get().Ask({.words = Text("UI_SDK_47"), .yes = [] { SDKManager::GetInstance().DoLogin(); }});
    return;
  }
  // Comes before the resource check, so no resources are fetched for a client that has to be
  // replaced first.
  if (status == Status::ForcedUpdate) {
    LoginLog(601);
    LoginStep(Step::Upgrade);
    Screens::Get().Ask({.words = LoginData().descc, .yes = [this, isReconnect, callback] {
                          if (!LoginData().maintainUrl.empty())
                            engine::Device::OpenAddress(LoginData().maintainUrl);
                          callback(EStatus::CONN_OK);
                          if (isReconnect) ReturnToLoginScene();
                        }});
    return;
  }

  // The update's routines run on the host; the checker itself has nothing to wait for.
  if (CheckDownloadMgr().Start(host)) return callback(EStatus::CONN_OK);
  switch (status) {
    case Status::Normal:
      LoginStep(Step::TcpConnect);
      Connect(isReconnect, callback);
      break;
    case Status::StopService:
      LoginStep(Step::LoginServerErrorCodeStopService);
      LoginLog(609);
      Screens::Get().Ask({.kind = Screens::Question::Kind::Maintenance,
                          .words = LoginData().descc,
                          .title = LoginData().desct,
                          .yes =
                              [this, isReconnect, callback] {
                                // The order matters: ReturnToLoginScene runs ForgetAttempts, which
                                // would cancel a connection begun before it. Connect therefore
                                // comes last, and only for players on the whitelist, who may enter
                                // during maintenance.
                                callback(EStatus::CONN_OK);
                                if (isReconnect) ReturnToLoginScene();
                                if (LoginData().IsWhitelist()) Connect(isReconnect, callback);
                              },
                          .picture = LoginData().maintainImgUrl,
                          .address = LoginData().maintainUrl});
      break;
    case Status::UpdatePrompt:
      Screens::Get().Ask({.words = LoginData().descc,
                          .yes = [this, isReconnect, callback] { Connect(isReconnect, callback); }});
      break;
    case Status::Freeze:
      LoginStep(Step::LoginServerErrorCodeFreeze);
      Screens::Get().Ask({.words = Text("login_freeze")});
      break;
    default:
      engine::LogWarning("The user centre answers with the unknown code {}", code);
      if (!isReconnect) ShowFailure();
      callback(EStatus::CONN_ERR);
  }
}

// ---------------------------------------------------------------- the game server

void LoginController::Connect(bool isReconnect, StatusCallback callback) {
  // Opens the socket to the address last given to SetServerInfo. The callback stays in
  // onConnected_, and the socket's handler carries only the stamp and the flag, so the callback is
  // neither copied nor destroyed on a socket thread.
  LoginLog(701);
  engine::LogUsual("Connect start");
  onConnected_ = std::move(callback);
  const int attempt = ++attempt_;
  const auto on_status = [this, attempt, isReconnect](EStatus status) {  // on a thread of the socket
    // RECV_ERR means that an open connection has ended, so it goes to OnNoReply and not to
    // OnConnectResult. Statuses other than these four say nothing about the outcome and are
    // dropped.
    const bool closed = status == EStatus::RECV_ERR;
    if (!closed && status != EStatus::CONN_OK && status != EStatus::CONN_ERR &&
        status != EStatus::CONN_TIMEOUT)
      return;
    // The stamp is compared after the change of thread: attempt_ belongs to the main thread, and
    // it may have moved on while the call was waiting in the queue.
    DoOnMainThread::Post([=, this] {
      if (attempt != attempt_) return;
      if (closed)
        OnNoReply(isReconnect);
      else
        OnConnectResult(status, isReconnect, onConnected_);
    });
  };
  // Cleared before connecting, so that a closing counts as a missing reply only after
  // OnConnectResult has seen CONN_OK.
  awaitsReply_ = false;
  mpbNetMgr_.Connect(hostUrl_, port_, on_status);
}

// An open connection is only half the way: request 1002 follows, and a reconnect's callback gets
// its CONN_OK through the reply action. A first login passes an empty action, since its success is
// announced by ProtRsp1002.
void LoginController::OnConnectResult(EStatus status, bool isReconnect, StatusCallback callback) {
  if (status == EStatus::CONN_OK) {
    LoginStep(Step::TcpConnectOk);
    LoginLog(703);
    LoginLog(704);
    LoginStep(Step::LoginProtocol);
    ShowConnectToastCount = ShowInitSdkCount = 0;
    engine::LogUsual("OnReq1002 isReconnect:{}", isReconnect);
    // Set before the timer and the request, because OnNoReply and OnRefused both ignore what
    // happens while no reply is due.
    awaitsReply_ = true;
    // Nothing here cancels the timer when the reply arrives. It may fire late, and then either the
    // stamp is old or awaitsReply_ is false, and it does nothing. With kReplyTime at 10 and the
    // real clock, a paused or slowed game time does not stretch the wait.
    UpdateHeartbeat::Instance().Invoke(
        "LoginReply", kReplyTime, 0,
        [this, attempt = attempt_, isReconnect] {
          if (attempt == attempt_) OnNoReply(isReconnect);
        },
        engine::Clock::Real);
    OnReq1002(isReconnect ? kLoginAgain : kFirstLogin,
              isReconnect ? ReplyAction([callback] { callback(EStatus::CONN_OK); }) : ReplyAction());
    return;
  }
  const bool timed_out = status == EStatus::CONN_TIMEOUT;
  // With three failures in a row the count goes 0, 1, 2 and only the first is shown and logged;
  // the callback still hears of each one.
  if (ShowConnectToastCount++ == 0) {
    Screens::Get().Tell(Text(timed_out ? "network_3" : "network_1"));
    LoginLog(timed_out ? 706 : 702);
    LoginStep(timed_out ? Step::TcpConnectTimeout : Step::TcpConnectError);
  }
  callback(EStatus::CONN_ERR);
}

/// The server has closed, sent nonsense or kept silent instead of letting the player in.
void LoginController::OnNoReply(bool isReconnect) {
  // A closing and the timer can both arrive for one attempt. The first clears the flag through
  // ForgetAttempts, so the callback runs once.
  if (!awaitsReply_) return;
  // Copied and then run last, because the callback may start a new login. That would replace
  // onConnected_ while it runs, and a ForgetAttempts after it would cancel the new login.
  const StatusCallback callback = onConnected_;
  ForgetAttempts();
  LoginStep(Step::TcpConnectError);
  if (!isReconnect) ShowFailure();
  callback(EStatus::CONN_ERR);
}

/// The player has been told why. A reconnect is not over yet: its next attempt may fare better.
void LoginController::OnRefused() {
  // During a reconnect awaitsReply_ stays true here, so the closing of the socket or the reply
  // timer still ends the attempt through OnNoReply, and the callback gets its CONN_ERR from there.
  if (!awaitsReply_ || isReconnectIng_) return;
  const StatusCallback callback = onConnected_;
  ForgetAttempts();
  callback(EStatus::CONN_ERR);
}

// Has to follow a web login, since userId, loginTime and loginToken are what ParseLoginWeb stored
// from its answer. `reconnect` comes back in the reply, where OnRsp1002 uses it to choose its
// branch.
void LoginController::OnReq1002(int reconnect, ReplyAction action) {
  const LoginModel& model = LoginData();
  Protocol::request1002 request;
  request.set_uuid(Singleton<SDKData>::Ref().Uuid);
  request.set_deviceuuid(model.phoneUuid);
  request.set_nickname(model.randomName);
  request.set_reconnect(reconnect);
  request.set_userid(model.userId);
  request.set_logintime(model.loginTime);
  request.set_logintoken(model.loginToken);
  request.set_languagestr(LoginModel::Language());
  request.set_countrycode(WhoPlays::CountryCode);
  request.set_did(model.sdkDeviceId);
  request.set_os(SysPlatform::GetOs());
  request.set_usingsdk(SysPlatform::IsUsingSDK());
  request.set_ip(model.localIp);
  request.set_channel(model.channel);
  Ask(request, std::move(action));
  engine::LogUsual("OnReq1002 SendMessage");
}

// Sends request1011, whatever the method's name says; request1010 is another message, the echo
// sent by HearServerClock.
void LoginController::OnReq1010(const std::string& language) {
  Protocol::request1011 request;
  request.set_languagestr(language);
  Ask(request);
}

void LoginController::OnReq1012(const std::string& uuid) {
  Protocol::request1012 request;
  request.set_uuid(uuid);
  Ask(request);
}

// Ends the wait for the reply first, so that a timer or closing from now on is no login failure.
// Models are filled before the news goes out, because listeners read them. A `reconnect` other
// than 1 or 2 fills nothing and announces nothing.
void LoginController::OnRsp1002(const Protocol::response1002& reply) {
  awaitsReply_ = false;
  LoginStep(Step::LoginProtocolRecv);
  LoginLog(705);
  UpdateHeartbeat::Instance().RunHeartbeat();  // first: a screen may fail at the news
  const bool battle_waits = reply.waitbattle() == 1;
  // Only a reconnect stores the value from the reply. A first login leaves 0 here and passes the
  // waiting battle on as the argument of ProtRsp1002.
  LoginData().Waitbattle = 0;
  if (reply.reconnect() == kFirstLogin) {
    InitData(reply);
    MessageCenter::DispatchMessage(ProtRsp1002, battle_waits);
  } else if (reply.reconnect() == kLoginAgain) {
    LoginData().Waitbattle = reply.waitbattle();
    InitData(reply);
    // Guarded so that a listener that throws does not keep the next call from running.
    engine::Guard(kReconnected.name, [] { MessageCenter::DispatchMessage(kReconnected); });
    ProcressTutorialReconnect(battle_waits);  // leaves the battle, and with it all who would have heard
  }
}

void LoginController::InitData(const Protocol::response1002& reply) {
  // The clock is set before FillModels, so the steps can already rely on server time. Widening
  // comes before the multiplication: 1700000000 * 1000 is 1700000000000, far beyond 32 bits.
  Singleton<TimeTools>::Ref().UpdateServerTime(int64_t{reply.nowtime()} * 1000);
  LoginData().ServerVersion = reply.serverversion();
  FillModels(reply);
}

void LoginController::ProcressTutorialReconnect(bool waitBattle) {
  if (!waitBattle) MessageCenter::DispatchMessage(kMayGoOn);
}

namespace {

void HearLogin(const Protocol::response1002& reply) {
  Singleton<LoginController>::Ref().OnRsp1002(reply);
}
const FromServer kLogin(1002, HearLogin);

void HearSentAway(const Protocol::response1004& push) {
  Screens::Get().Ask({.rank = Screens::Question::Rank::Replaces, .words = push.message(), .yes = [] {
                        Singleton<LoginController>::Ref().ReturnToLoginScene();
                      }});
}
const FromServer kSentAway(1004, HearSentAway);

void HearBadAccount(const Protocol::response1006&) {
  // Must be set before the call below, which returns at once without it. If a loading screen
  // prevents the alert, the flag stays and a later call can still show it.
  LoginData().IsAccountError = true;
  Singleton<LoginController>::Ref().ShowAccountErrorDialog(false);
  MessageCenter::DispatchMessage(kShutOut);
}
const FromServer kBadAccount(1006, HearBadAccount);

// Sends the server's own time back unchanged; the local clock plays no part in the answer.
void HearServerClock(const Protocol::response1010& push) {
  Protocol::request1010 answer;
  answer.set_servertime(push.servertime());
  Ask(answer);
}
const FromServer kServerClock(1010, HearServerClock);

void HearAccountRole(const Protocol::response1012& reply) {
  MessageCenter::DispatchMessage(LoginController::CheckPlayerInfoEvent, reply.role());
}
const FromServer kAccountRole(1012, HearAccountRole);

}  // namespace

// ---------------------------------------------------------------- back to the login

void LoginController::ShowAccountErrorDialog(bool judgeScene) {
  // With judgeScene the alert gives way: it is left out on the login screen or under another
  // alert, and otherwise waits its turn. Without it, the alert replaces what is shown and appears
  // on the login screen too. Loading holds it back in both cases.
  if (!LoginData().IsAccountError) return;
  const Screens::Place place = Screens::Get().Where();
  if (place == Screens::Place::Loading || (judgeScene && place == Screens::Place::Login)) return;
  if (judgeScene && Screens::Get().AlertIsOnTop()) return;
  using Rank = Screens::Question::Rank;
  Screens::Get().Ask(
      {.rank = judgeScene ? Rank::Waits : Rank::Replaces, .words = Text("network_2"), .yes = [this] {
         LoginData().IsAccountError = false;  // before the next layer, or it would come back over that
         ReturnToLoginScene();
       }});
}

bool LoginController::ReturnToLoginScene() {
  if (Screens::Get().Where() == Screens::Place::Login) return false;
  ClearData();
  return true;
}

void LoginController::ClearData() {
  SignOut();
  Screens::Get().Go(Screens::Place::Login);
}

// Screens are left first, while the models behind them are still filled. This is also the one
// place that lowers isReconnectTimeOut_, so after a timeout reconnecting stays barred until the
// player has been signed out.
void LoginController::SignOut() {
  Screens::Get().Leave();
  StartUp::ClearModels();
  ForgetAttempts();
  UpdateHeartbeat::Instance().StopReConnect();
  ResetReconnectVariable();
  isReconnectTimeOut_ = false;
}

/// A late answer must not log in a player who has been sent back to the login screen.
void LoginController::ForgetAttempts() {
  // Both stamps are raised before the connection is cut, so a status that the cutting itself
  // causes already counts as old and reaches no callback.
  ++login_;
  ++attempt_;
  awaitsReply_ = false;
  mpbNetMgr_.DisConnect();
}

// ---------------------------------------------------------------- a lost connection

void LoginController::ReConnect(ReconnectCallback callback) {
  engine::LogInfo("reconnect {}", reconnectCount_);
  // Each attempt gets a fresh allowance of polls in IsReconnectIng.
  checkReconnectIngNum_ = 0;
  isReconnectIng_ = true;
  const int most = LoadConfigMgr::GetGlobalInt("maxReconnectNum");
  if (reconnectCount_ >= most) return DoReConnectTimeOut(reconnectCount_, callback);
  ShowReconnectDialog(most - reconnectCount_);
  ++reconnectCount_;
  DoReLogin(std::move(callback));
}

void LoginController::ShowReconnectDialog(int remaining) {
  Screens& screens = Screens::Get();
  screens.HideLoading();
  screens.ShowWeakSignal(false);
  screens.ShowReconnecting(remaining);
}

void LoginController::DoReLogin(ReconnectCallback callback) {
  MessageCenter::DispatchMessage(kConnectionLost);
  // The heartbeat serves as host because a request falls silent once its host has gone, and a
  // screen may close during the reconnect.
  StartLogin(&UpdateHeartbeat::Instance(), engine::Settings::GetInt("ServerID"), true,
             [this, callback = std::move(callback)](EStatus status) {
               if (status != EStatus::CONN_OK) {
                 engine::LogInfo("reconnect fail!!!");
                 return callback(LoginModel::ReconnectStatus::RECON_FAIL);
               }
               engine::LogInfo("reconnect success!!!");
               callback(LoginModel::ReconnectStatus::RECON_OK);
               ResetReconnectVariable();
               Screens::Get().HideReconnecting();
             });
}

// The timeout flag is raised and old attempts are cancelled before anyone is told, so listeners
// and the callback already find IsReconnectTimeOut true.
void LoginController::DoReConnectTimeOut(int count, const ReconnectCallback& callback) {
  SetReconnectTimeOut();
  engine::LogInfo("[Reconnect] reconnect:{} , u must back to login scene and relogin yourself......", count);
  Screens::Get().HideReconnecting();
  MessageCenter::DispatchMessage(kReconnectFailed);
  ShowReturnLoginDialog();
  callback(LoginModel::ReconnectStatus::RECON_TIMEOUT);
}

void LoginController::ShowReturnLoginDialog() {
  Screens::Get().Ask(
      {.rank = Screens::Question::Rank::OnTop, .words = Text("system_4"), .yes = [this] { ClearData(); }});
}

void LoginController::SetReconnectTimeOut() {
  isReconnectTimeOut_ = true;
  ForgetAttempts();
}

bool LoginController::IsReconnectIng() {
  if (!isReconnectIng_) return false;
  // The count is raised before it is compared: polls 1 to 19 answer true, the 20th resets the
  // reconnect state and answers false.
  if (++checkReconnectIngNum_ < maxCheckReconnectIngNum_) return true;
  checkReconnectIngNum_ = 0;
  ResetReconnectVariable();
  return false;
}

void LoginController::ResetReconnectVariable() {
  reconnectCount_ = 0;
  isReconnectIng_ = false;
}

// ---------------------------------------------------------------- others

void LoginController::LoginStep(LoginModel::LoginStep step) {
  engine::LogInfo("LoginStep {}", NameOf(step));
  MessageCenter::DispatchMessage(LoginStepEvent, static_cast<int>(step));
}

// Sent without a handler for the outcome, so a failed log request can't disturb the login.
// Constant::IsLog may be switched by the server list, which means that entries made before its
// arrival follow the earlier setting.
void LoginController::LoginLog(int code, const std::string& info) {
  if (Constant::IsLog)
    Singleton<HttpMgr>::Ref().HttpPostSimple(Constant::DEFAULT_LOG_URL(),
                                             LoginModel::CreateLogReq(code, info));
}

// Takes effect with the next Connect; a connection that is already open keeps its address.
void LoginController::SetServerInfo(const std::string& host, int port) {
  hostUrl_ = host;
  port_ = port;
}

}  // namespace Game
