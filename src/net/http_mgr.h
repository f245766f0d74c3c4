#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/core/describe.h"

namespace engine {
class Component;
}

namespace Game {

/// What a failed request does. As it stands: nothing but its error action.
struct HttpRetry {
  bool onFailure = false;  // shows the error, with a button
  bool automatic = false;  // first sends it again at once, up to 8 times
  bool repeat = false;     // the button sends it again
  bool alone = false;      // ends an older one to the same address, and its alert
};

/// Text requests to the user centre: `Singleton<HttpMgr>`. They run on a host and are silent once it has
/// gone.
class HttpMgr {
 public:
  using Success = std::function<void(const std::string& reply)>;
  using Failure = std::function<void()>;

  void HttpGet(engine::Component* host, std::string url, Success success, Failure failure = {},
               HttpRetry retry = {}, int retries = 0);
  /// Sends `body` as the form field "data".
  void HttpPost(engine::Component* host, std::string url, std::string body, Success success,
                Failure failure = {}, HttpRetry retry = {}, int retries = 0);
  /// Whatever comes of it.
  void HttpPostSimple(std::string url, std::string body);

  static std::string FormatErrorCode(const std::string& error, long responseCode);

 private:
  struct Request;
  void Send(std::shared_ptr<const Request> request, int retries);
  bool IsOver(const Request& request) const;
  void OnFailure(const std::shared_ptr<const Request>& request, const std::string& message, int retries);

  int alert_ = 0;  // shows the latest failure
  std::string alertAddress_;
  std::map<std::string, int> latest_;  // how many requests that stand alone have gone to each address

  DESCRIBE_RECORD(HttpMgr, METHODS(HttpPostSimple))
};

}  // namespace Game
