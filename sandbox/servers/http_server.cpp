/*
 * Serves HTTP/1.1 on the loopback address, one request for each connection. Accept hands a new
 * socket to a Session, which reads head and body, gets its reply from HttpServer::Answer, sends it
 * at once or in timed pieces and then waits for the client to hang up. A Session has no owner but
 * its pending callbacks, so it goes, and its socket closes, when none is left. Handler, faults and
 * log are used on the loop's thread, which is why the public methods go through Loop::Do.
 */
#include "sandbox/servers/http_server.h"

#include <algorithm>
#include <charconv>
#include <chrono>

#include "engine/core/log.h"

namespace sandbox {
namespace {

using asio::ip::tcp;

constexpr size_t kLongestHead = 64 << 10;
constexpr size_t kLongestBody = 4 << 20;
constexpr float kAcceptMore = 0.1f;                   // seconds
constexpr int kPieces = 20;                           // of a body that takes its time
constexpr std::chrono::seconds kRequestPatience(30);  // until a request has arrived

int Digit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

// A '%' counts only with two hex digits after it and is copied as it is otherwise: "a%20b" becomes
// "a b", while "100%" stays. Only in forms does '+' mean a blank.
std::string Decode(std::string_view text, bool form) {
  std::string out;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '%' && i + 2 < text.size() && Digit(text[i + 1]) >= 0 && Digit(text[i + 2]) >= 0) {
      out += static_cast<char>(Digit(text[i + 1]) * 16 + Digit(text[i + 2]));
      i += 2;
    } else {
      out += form && text[i] == '+' ? ' ' : text[i];
    }
  }
  return out;
}

// Takes a '\r' off the end too, so that the blank line that ends a head comes out empty. The
// result points into `text`.
std::string_view Trim(std::string_view text) {
  while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
  while (!text.empty() && (text.back() == ' ' || text.back() == '\r')) text.remove_suffix(1);
  return text;
}

/// The part of the body that "bytes=400-" or "bytes=400-499" asks for.
void ApplyRange(const HttpRequest& request, HttpReply& reply) {
  const auto found = request.headers.find("range");
  if (found == request.headers.end() || reply.status != 200 || !found->second.starts_with("bytes=")) return;
  const std::string_view range = std::string_view(found->second).substr(6);
  const size_t dash = range.find('-');
  // from_chars leaves a number alone that it can't read, so these stand for what is missing:
  // "bytes=400-" runs to the end of the body.
  size_t from = 0, to = reply.body.size();
  std::from_chars(range.data(), range.data() + std::min(dash, range.size()), from);
  if (dash != range.npos && dash + 1 < range.size()) {
    std::from_chars(range.data() + dash + 1, range.data() + range.size(), to);
    // The end is inclusive in the header and exclusive here: of 1000 bytes, "400-499" gives from
    // 400, to 500, and "bytes 400-499/1000" in the reply.
    to = std::min(to + 1, reply.body.size());
  }
  const size_t whole = reply.body.size();
  if (from >= whole || to <= from) {
    reply = {.status = 416};
    return;
  }
  reply.status = 206;
  reply.headers["Content-Range"] =
      "bytes " + std::to_string(from) + "-" + std::to_string(to - 1) + "/" + std::to_string(whole);
  reply.body = reply.body.substr(from, to - from);
}

}  // namespace

std::string HttpRequest::Field(std::string_view name) const {
  std::string_view rest = body;
  // Splits before it decodes, so an encoded '&' stays part of its value: with "a=1%262&b", "a"
  // gives "1&2" and "b" an empty text, as a missing field does. The first of several equal names
  // wins.
  while (!rest.empty()) {
    const size_t end = std::min(rest.find('&'), rest.size());
    const std::string_view field = rest.substr(0, end);
    const size_t equals = std::min(field.find('='), field.size());
    if (Decode(field.substr(0, equals), true) == name)
      return Decode(field.substr(std::min(equals + 1, field.size())), true);
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  return {};
}

class HttpServer::Session : public std::enable_shared_from_this<Session> {
 public:
  Session(HttpServer& server, tcp::socket socket)
      : server_(server), socket_(std::move(socket)), patience_(socket_.get_executor(), kRequestPatience) {}

  void Read() {
    // The wait holds only a weak pointer, or it would keep a session alive that has nothing else
    // to do. Closing the socket makes the pending read fail, and that lets go of the session.
    patience_.async_wait([weak = weak_from_this()](const asio::error_code& answered) {
      asio::error_code ignored;
      if (const auto self = weak.lock(); self && !answered) self->socket_.close(ignored);
    });
    // May read beyond the blank line: `head` counts the bytes up to its end, and what follows in
    // data_ is the start of the body.
    asio::async_read_until(socket_, asio::dynamic_buffer(data_, kLongestHead), "\r\n\r\n",
                           [self = shared_from_this()](const asio::error_code& error, size_t head) {
                             if (!error) self->ReadBody(head);
                           });
  }

 private:
  void ReadBody(size_t head) {
    std::string_view lines = std::string_view(data_).substr(0, head);
    const auto next_line = [&] {
      const size_t end = std::min(lines.find('\n'), lines.size());
      const std::string_view line = Trim(lines.substr(0, end));
      lines.remove_prefix(std::min(end + 1, lines.size()));
      return line;
    };
    const std::string_view first = next_line();
    const size_t blank = std::min(first.find(' '), first.size());
    request_.method = first.substr(0, blank);
    const std::string_view target = Trim(first.substr(blank));
    // Cut at the query before decoding, so that an encoded '?' stays in the path.
    request_.path = Decode(target.substr(0, target.find_first_of(" ?")), false);
    for (std::string_view line = next_line(); !line.empty(); line = next_line()) {
      const size_t colon = std::min(line.find(':'), line.size());
      std::string name(line.substr(0, colon));
      std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
      request_.headers[name] = Trim(line.substr(std::min(colon + 1, line.size())));
    }
    size_t length = 0;
    const std::string& told = request_.headers["content-length"];
    std::from_chars(told.data(), told.data() + told.size(), length);
    // Nothing holds the session after this, so the connection closes without an answer.
    if (length > kLongestBody) return;
    data_.erase(0, head);
    // Part of the body may have come with the head: of 100 bytes with 30 here, 70 are still to be
    // read.
    const size_t missing = length > data_.size() ? length - data_.size() : 0;
    asio::async_read(socket_, asio::dynamic_buffer(data_), asio::transfer_exactly(missing),
                     [self = shared_from_this()](const asio::error_code& error, size_t) {
                       if (error) return;
                       self->request_.body = std::move(self->data_);
                       self->Answer();
                     });
  }

  void Answer() {
    patience_.cancel();
    HttpReply reply;
    // An exception that got out of io.run() would end the whole process.
    try {
      reply = server_.Answer(request_);
    } catch (const std::exception& error) {  // it is one client's trouble, not everybody's
      engine::LogWarning("sandbox: {} failed: {}", request_.path, error.what());
      reply.status = 400;
    }
    if (reply.silent) return Hold();
    if (!reply.whole) ApplyRange(request_, reply);
    // Content-Length tells the full size even for HEAD or a body that is cut short, so the client
    // can notice what is missing.
    out_ = "HTTP/1.1 " + std::to_string(reply.status) +
           " -\r\nConnection: close\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n";
    for (const auto& [name, value] : reply.headers) out_ += name + ": " + value + "\r\n";
    out_ += "\r\n";
    if (request_.method != "HEAD") out_ += std::string_view(reply.body).substr(0, reply.cut_after);
    if (!reply.body.empty())
      pause_ = std::chrono::milliseconds(static_cast<int>(1000 * reply.seconds / kPieces));
    Send(0);
  }

  void Send(size_t from) {
    // At most kPieces pieces: 1000 bytes go as 19 of 51 and one of 31. Without a pause everything
    // goes in one.
    const size_t length = pause_.count() > 0 ? out_.size() / kPieces + 1 : out_.size();
    const std::string_view piece = std::string_view(out_).substr(from, length);
    asio::async_write(
        socket_, asio::buffer(piece),
        [self = shared_from_this(), next = from + piece.size()](const asio::error_code& error, size_t) {
          if (error || next >= self->out_.size()) return self->Finish();
          self->patience_.expires_after(self->pause_);
          self->patience_.async_wait([self, next](const asio::error_code&) { self->Send(next); });
        });
  }

  void Finish() {
    asio::error_code ignored;
    socket_.shutdown(tcp::socket::shutdown_send, ignored);
    Hold();
  }

  /// Until the client hangs up: closing first could take away what it has not read yet.
  void Hold() {
    // A read into no space would complete at once; with room for one byte it waits for data, the
    // end or an error.
    data_.resize(1);
    socket_.async_read_some(asio::buffer(data_),
                            [self = shared_from_this()](const asio::error_code&, size_t) {});
  }

  HttpServer& server_;
  tcp::socket socket_;
  asio::steady_timer patience_;
  std::string data_;
  std::string out_;
  std::chrono::milliseconds pause_{};  // between two pieces of it
  HttpRequest request_;
};

// The acceptor listens at once, so early clients queue until Serve() starts accepting. The port is
// asked back because `port` may be 0.
HttpServer::HttpServer(Loop& loop, uint16_t port, Handler handler)
    : loop_(loop),
      acceptor_(loop.io, tcp::endpoint(asio::ip::address_v4::loopback(), port)),
      port_(acceptor_.local_endpoint().port()) {
  if (handler) Serve(std::move(handler));
}

void HttpServer::Serve(Handler handler) {
  loop_.Do([&] {
    handler_ = std::move(handler);
    Accept();
  });
}

HttpServer::~HttpServer() {
  asio::error_code ignored;
  acceptor_.close(ignored);
}

void HttpServer::Accept() {
  acceptor_.async_accept([this](const asio::error_code& error, tcp::socket socket) {
    if (!acceptor_.is_open()) return;
    if (error) return loop_.Later(kAcceptMore, [this] { Accept(); });  // out of descriptors, for one
    std::make_shared<Session>(*this, std::move(socket))->Read();
    Accept();
  });
}

HttpReply HttpServer::Answer(const HttpRequest& request) {
  log_.push_back(request);
  // RequestCount() and Latest() see no further back than this.
  if (log_.size() > 1000) log_.pop_front();
  // The first fault that fits and has times left wins, in the order of the Spoil() calls. Used-up
  // ones stay in the list and are passed over.
  for (Fault& fault : faults_) {
    if (fault.times <= 0 || request.path.find(fault.part) == std::string::npos) continue;
    --fault.times;
    if (fault.reply.status != 0) return fault.reply;
    HttpReply reply = handler_(request);
    reply.cut_after = fault.reply.cut_after;
    reply.silent = fault.reply.silent;
    reply.whole = fault.reply.whole;
    return reply;
  }
  return handler_(request);
}

void HttpServer::Spoil(std::string part, HttpReply reply, int times) {
  loop_.Do([&] { faults_.push_back({std::move(part), std::move(reply), times}); });
}

int HttpServer::RequestCount(std::string_view part) const {
  return loop_.Do([&] {
    return static_cast<int>(std::count_if(log_.begin(), log_.end(), [&](const HttpRequest& request) {
      return request.path.find(part) != std::string::npos;
    }));
  });
}

HttpRequest HttpServer::Latest(std::string_view part) const {
  return loop_.Do([&] {
    const auto found = std::find_if(log_.rbegin(), log_.rend(), [&](const HttpRequest& request) {
      return request.path.find(part) != std::string::npos;
    });
    return found == log_.rend() ? HttpRequest() : *found;
  });
}

}  // namespace sandbox
