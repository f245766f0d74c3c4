#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sandbox/servers/loop.h"

namespace sandbox {

struct HttpRequest {
  std::string method;
  std::string path;                            // decoded, without a query
  std::map<std::string, std::string> headers;  // by their lower-case names
  std::string body;

  /// A field of a posted form.
  std::string Field(std::string_view name) const;
};

struct HttpReply {
  int status = 200;
  std::string body;
  std::map<std::string, std::string> headers;
  float seconds = 0;  // that the body takes, so that its progress can be seen

  // On command only.
  size_t cut_after = std::numeric_limits<size_t>::max();  // closes after so many bytes of the body
  bool silent = false;                                    // never answers
  bool whole = false;                                     // knows no ranges
};

/// A small web server for tests and for playing: one request a connection, ranges included.
/// Stop the loop before it goes.
class HttpServer {
 public:
  using Handler = std::function<HttpReply(const HttpRequest&)>;
  /// Port 0: any free one. Without a handler whoever comes waits until there is one.
  HttpServer(Loop& loop, uint16_t port, Handler handler = nullptr);
  void Serve(Handler handler);
  ~HttpServer();
  uint16_t Port() const { return port_; }

  /// The next `times` requests whose path holds `part` get this instead of an answer; a status of 0 keeps the
  /// true answer and only cuts it or holds it back.
  void Spoil(std::string part, HttpReply reply, int times = 1);
  int RequestCount(std::string_view part) const;
  /// Of the latest request whose path holds `part`; empty when there was none.
  HttpRequest Latest(std::string_view part) const;

 private:
  class Session;
  void Accept();
  HttpReply Answer(const HttpRequest& request);

  Loop& loop_;
  asio::ip::tcp::acceptor acceptor_;
  uint16_t port_;
  Handler handler_;
  struct Fault {
    std::string part;
    HttpReply reply;
    int times;
  };
  std::vector<Fault> faults_;
  std::deque<HttpRequest> log_;
};

}  // namespace sandbox
