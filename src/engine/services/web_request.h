#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "engine/core/routine.h"
#include "engine/graphics/sprite.h"

namespace engine {

/// Takes a body piece by piece. Called on the main thread; never sees the body of an error reply.
class DownloadHandler {
 public:
  virtual ~DownloadHandler() = default;
  virtual void ReceiveStatus(int status) {}                  // 206 when the server sends the wanted part only
  virtual void ReceiveContentLength(uint64_t length) {}      // of this reply; left out when unknown
  virtual bool ReceiveData(std::span<const char> data) = 0;  // false stops the request
  virtual void CompleteContent() {}
  virtual float GetProgress() { return 0; }
};

struct WebReply {
  bool network_error = false;  // no whole reply: no connection, cut, time-out, stopped by the handler
  bool http_error = false;     // a reply of status 400 or above
  int status = 0;              // 0: no reply at all
  std::string error;           // set with either of the two
  std::string text;            // the body, unless it went to a file or handler; 16 MB at most
  std::vector<std::pair<std::string, std::string>> headers;

  bool Ok() const { return !network_error && !http_error; }
  std::string Header(std::string_view name) const;  // in any case of letters; empty when missing
};

/// One web request, moved on by the frame loop; http and https only.
///
///   WebRequest::Get(url).SetTimeout(10).Send(this, [this](const WebReply& reply) { ... });
///
///   WebRequest list = WebRequest::Get(url).ToFile(path).Send(this);
///   co_await list;
///   if (!list.Reply().Ok()) ...
///
/// A handle: copies mean the same request. It goes on without handles, and is stopped when its owner is gone.
/// `done` is called exactly once, in a later frame than Send, unless the request was aborted or the owner is
/// gone. Time-outs count real time.
class WebRequest {
 public:
  using Fields = std::vector<std::pair<std::string, std::string>>;
  using Done = std::function<void(const WebReply&)>;

  WebRequest() = default;
  static WebRequest Get(std::string url);
  static WebRequest Head(std::string url);
  static WebRequest Post(std::string url, const Fields& form);

  WebRequest& SetHeader(std::string_view name, std::string_view value);
  WebRequest& SetTimeout(float seconds);  // for the whole request; 0: none
  WebRequest& SetMost(uint64_t bytes);    // a longer reply fails; 0: any
  /// Replaces the file once everything has arrived; a failed request leaves nothing behind.
  WebRequest& ToFile(std::filesystem::path path);
  WebRequest& ToHandler(std::shared_ptr<DownloadHandler> handler);
  WebRequest& Send(Owner owner, Done done = {});

  bool Finished() const;          // with a reply, or aborted
  const WebReply& Reply() const;  // empty until finished
  float Progress() const;         // 0..1: the handler's answer when there is one
  uint64_t ReceivedBytes() const;
  void Abort();  // no further call to `done` or the handler

  bool await_ready() const { return Finished(); }
  void await_suspend(Routine::Frame frame) const;
  void await_resume() const {}

 private:
  friend class WebClient;
  struct State;
  static WebRequest Make(std::string_view method, std::string url);
  explicit WebRequest(std::shared_ptr<State> state) : state_(std::move(state)) {}
  std::shared_ptr<State> state_;
};

/// Fetches a PNG or JPEG as a sprite with its pivot in the middle; none when it fails (logged).
void FetchSprite(std::string url, float timeout, Owner owner, std::function<void(SpritePtr)> done);

}  // namespace engine
