/*
 * Sends GET and POST requests and, when they fail, repeats them silently or asks the player in an
 * alert. Both entry points pack their arguments into a shared Request; Send keeps it alive in the
 * reply callback, and OnFailure hands it back to Send for a repeat. The manager remembers the
 * latest alert with its address, and the newest turn for each address whose requests stand alone.
 * The last part offers both calls to scripts.
 */
#include "net/http_mgr.h"

#include <optional>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/web_request.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/constant.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/scripts/lua_classes.h"

namespace Game {

DESCRIBED(HttpMgr)

using engine::LogInfo;
using engine::LogUsual;
using engine::LogWarning;
using engine::WebReply;
using engine::WebRequest;

namespace {

constexpr float kTimeout = 10;

WebRequest Form(const std::string& url, const std::string& body) {
  return WebRequest::Post(url, {{"data", body}});
}

}  // namespace

// Shared and constant once sent: the reply callback and the alert's answer use it after the call
// that made it has returned. A repeat with other settings works on a copy.
struct HttpMgr::Request {
  engine::Ref<engine::Component> host;
  std::string url;
  // Its presence makes the request a POST, not its content: an empty text is still posted.
  std::optional<std::string> body;  // of a POST
  Success success;
  Failure failure;
  HttpRetry retry;
  int turn = 0;  // among those to its address that stand alone
};

void HttpMgr::HttpGet(engine::Component* host, std::string url, Success success, Failure failure,
                      HttpRetry retry, int retries) {
  Send(std::make_shared<Request>(
           Request{host, std::move(url), {}, std::move(success), std::move(failure), retry}),
       retries);
}

void HttpMgr::HttpPost(engine::Component* host, std::string url, std::string body, Success success,
                       Failure failure, HttpRetry retry, int retries) {
  auto request = std::make_shared<Request>(
      Request{host, std::move(url), std::move(body), std::move(success), std::move(failure), retry});
  if (retry.alone) {
    // The first request to an address gets turn 1, the next one 2. From then on IsOver holds for
    // the first, and its late reply calls neither success nor failure.
    request->turn = ++latest_[request->url];
    // That alert offers to repeat a request which this one replaces.
    if (alertAddress_ == request->url) Screens::Get().Close(alert_);
  }
  Send(std::move(request), retries);
}

/// A newer one has taken its place.
bool HttpMgr::IsOver(const Request& request) const {
  // The order of the tests matters: at() throws for an address that has no turn yet.
  return request.retry.alone && latest_.at(request.url) != request.turn;
}

void HttpMgr::HttpPostSimple(std::string url, std::string body) {
  auto* host = engine::World::Get().FindComponent<DoOnMainThread>();
  // Without this component there is no host to send from, and the message is dropped.
  if (!host) return;
  LogUsual("{}, {}", url, body);
  Form(url, body).SetTimeout(kTimeout).Send(host);
}

void HttpMgr::Send(std::shared_ptr<const Request> request, int retries) {
  // Tested at each sending, because a repeat may come after the host has gone. Neither callback is
  // called then.
  if (!request->host) return;
  WebRequest web = request->body ? Form(request->url, *request->body) : WebRequest::Get(request->url);
  web.SetTimeout(kTimeout).Send(request->host, [this, request, retries](const WebReply& reply) {
    // Stands before the error test, so that an outdated request does not raise an alert either.
    if (IsOver(*request)) return;
    if (!reply.Ok()) return OnFailure(request, FormatErrorCode(reply.error, reply.status), retries);
    // The trouble is over. Alerts of others stay: they wait for an answer.
    Screens::Get().Close(alert_);
    if (request->success) request->success(reply.text);
  });
}

void HttpMgr::OnFailure(const std::shared_ptr<const Request>& request, const std::string& message,
                        int retries) {
  const bool post = request->body.has_value();
  LogWarning("{}", message);
  // Without onFailure there is no repeat and no alert, just the callback.
  if (!request->retry.onFailure) {
    if (request->failure) request->failure();
    return;
  }
  // The count travels as an argument from one sending to the next. With a limit of 3 and a start
  // at 0, three repeats follow, and the next failure goes on to the alert.
  if (request->retry.automatic && retries < Constant::MAX_RECONNECT_COUNT) {
    ++retries;
    if (post)
      LogWarning("auto ReHttpPost:[{}]{}", retries, request->url);
    else
      LogWarning("auto HttpGet:[{}] {}", retries, request->url);
    return Send(request, retries);
  }

  if (post) AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/ui/ui_common.bundle");
  const auto retry = [this, request, post] {
    LogWarning("{}:{}", post ? "ReHttpPost" : "HttpGet", request->url);
    if (!request->retry.repeat) return;
    // The copy has no failure callback because a POST has already had its call at the end of this
    // method. With automatic off, another failure leads straight back to the alert. The turn is
    // copied as well, so a newer request still replaces this one.
    auto again = std::make_shared<Request>(*request);
    again->failure = {};
    again->retry.automatic = false;
    Send(std::move(again), 0);
  };
  // An answer of 0 is not remembered, so the earlier alert stays on record. Otherwise the number
  // lets a later success close the alert.
  if (const int shown = Screens::Get().Ask({.words = message, .yes = retry})) {
    alert_ = shown;
    alertAddress_ = request->url;
  }
  // Runs without waiting for the player's answer. A GET that ends in an alert does not call its
  // failure callback.
  if (post && request->failure) request->failure();
}

std::string HttpMgr::FormatErrorCode(const std::string& error, long responseCode) {
  // For a status of 0 the error text is dropped in favour of a translated one. Otherwise "Not
  // Found" with 404 becomes "Not Found,ErrorCode:404".
  if (responseCode == 0) return LanguageMgr::LanguageUI("system_8");
  return error + ",ErrorCode:" + std::to_string(responseCode);
}

// ---------------------------------------------------------------- for the scripts

namespace {

/// HttpMgr.Ref():HttpPost(host, url, data, callback, [action on errors,] on failure, automatic, repeat);
/// HttpGet has no data.
void FromScript(engine::Args args, bool post) {
  size_t next = 1;  // behind the manager
  // Arguments that the script has left out at the end are read as empty values.
  const auto take = [&] { return next < args.size() ? args[next++] : engine::Value(); };
  auto* host = take().To<engine::Component*>();
  std::string url = take().ToText();
  std::string body = post ? take().ToText() : "";
  auto success = take().To<HttpMgr::Success>();
  // The type tells whether the optional callback was given: a boolean in its place is already the
  // onFailure flag and must not be consumed here. Anything else, nil included, is taken as the
  // callback.
  const bool has_action = next < args.size() && !std::holds_alternative<bool>(args[next].Data());
  auto failure = has_action ? take().To<HttpMgr::Failure>() : HttpMgr::Failure();
  HttpRetry retry;
  retry.onFailure = take().ToBool();
  retry.automatic = take().ToBool();
  retry.repeat = take().ToBool();
  HttpMgr& http = Singleton<HttpMgr>::Ref();
  if (post)
    http.HttpPost(host, std::move(url), std::move(body), std::move(success), std::move(failure), retry);
  else
    http.HttpGet(host, std::move(url), std::move(success), std::move(failure), retry);
}

void GetFromScript(engine::Args args) {
  FromScript(args, false);
}
void PostFromScript(engine::Args args) {
  FromScript(args, true);
}

const ScriptSingleton<HttpMgr> g_http_for_scripts;
// The variable exists so that its initialiser runs at program start and enters both functions.
const bool g_http_entered = [] {
  LuaClasses::AddExtras("HttpMgr", {{{"HttpGet", &GetFromScript}}, {{"HttpPost", &PostFromScript}}});
  return true;
}();

}  // namespace

}  // namespace Game
