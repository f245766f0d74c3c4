/*
 * Runs web requests against a small server in this process, which answers on its own thread with
 * fixed text chosen by path. The tests send a request and then step the world until it has
 * finished or patience runs out. They compare the reply, the files written or the calls a download
 * handler recorded. Failures of the connection, error statuses, limits, timeouts and vanished
 * owners are each provoked by a path made for it.
 */
#include "engine/services/web_request.h"

#include <gmock/gmock.h>

#include <asio.hpp>
#include <chrono>
#include <fstream>
#include <functional>
#include <map>
#include <thread>

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/device.h"
#include "tests/others_rest.h"
#include "tests/patience.h"

namespace engine {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::StartsWith;

/// Answers every request with what its path stands for in `replies`, then closes. A path without a reply is
/// never answered.
class WebServer {
 public:
  // Port 0 lets the system choose a free one, which Url reads back from the acceptor, so servers
  // can run side by side.
  explicit WebServer(std::map<std::string, std::string> replies)
      : replies_(std::move(replies)),
        acceptor_(context_, {asio::ip::address_v4::loopback(), 0}),
        thread_([this] { Serve(); }) {}
  // The thread is blocked in accept, so a connection is made just to wake it. The flag must be set
  // first, or Serve would take that connection for a request and the join could wait forever.
  ~WebServer() {
    stopping_ = true;
    asio::io_context context;
    asio::ip::tcp::socket(context).connect(acceptor_.local_endpoint());
    thread_.join();
  }
  std::string Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()) + path;
  }

 private:
  void Serve() {
    // Keeps unanswered connections open. If the socket were let go, the client would see it close
    // and fail at once instead of waiting.
    std::vector<asio::ip::tcp::socket> silent;
    while (true) {
      asio::ip::tcp::socket socket = acceptor_.accept();
      if (stopping_) return;
      std::error_code error;
      std::string request;
      asio::read_until(socket, asio::dynamic_buffer(request), "\r\n\r\n", error);
      // Without the header, find gives npos, which is larger than `body`, so the test below also
      // covers requests that have no body.
      const size_t length = request.find("Content-Length: ");
      const size_t body = request.find("\r\n\r\n") + 4;
      if (length < body) {
        // read_until may already have taken part of the body. With headers of 100 bytes, a length
        // of 5 and 102 bytes read, 5 + 100 - 102 = 3 are missing. The 16 skips the header's name,
        // colon and space.
        const size_t missing = std::stoul(request.substr(length + 16)) + body - request.size();
        asio::read(socket, asio::dynamic_buffer(request), asio::transfer_exactly(missing), error);
      }
      // The path stands between the first two spaces: in "GET /hello HTTP/1.1" it starts at 4 and
      // ends before 10.
      const size_t start = request.find(' ') + 1;
      const auto reply = replies_.find(request.substr(start, request.find(' ', start) - start));
      if (reply == replies_.end()) {
        silent.push_back(std::move(socket));
        continue;
      }
      // A copy, so that the mark is still in the stored reply for the next request. The socket
      // closes at the end of this round, which is what ends a reply that gives no length.
      std::string text = reply->second;
      if (const size_t mark = text.find("{request}"); mark != text.npos) text.replace(mark, 9, request);
      asio::write(socket, asio::buffer(text), error);
    }
  }

  std::map<std::string, std::string> replies_;
  std::atomic<bool> stopping_ = false;
  asio::io_context context_;
  asio::ip::tcp::acceptor acceptor_;
  // Declared last because Serve uses all the other members, which must be initialised before the
  // thread starts.
  std::thread thread_;
};

std::string Ok(const std::string& body) {
  return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\nX-Kind: plain\r\n\r\n" +
         body;
}

/// A red pixel and a half transparent green one, as PNG.
std::string Picture() {
  constexpr std::string_view hex =
      "89504e470d0a1a0a0000000d4948445200000002000000010806000000f4227f8a0000000f4944415478da63f8cfc0f01f081b"
      "001079037ec41872900000000049454e44ae426082";
  std::string bytes;
  // Two hex digits make one byte.
  for (size_t i = 0; i < hex.size(); i += 2)
    bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
  return bytes;
}

/// The same, but it claims to be 60,000 pixels wide.
std::string HugePicture() {
  std::string bytes = Picture();
  // A PNG's width is a big-endian number in bytes 16 to 19, so these two are its lower half:
  // 0xea60 is 60,000.
  bytes[18] = static_cast<char>(0xea);
  bytes[19] = 0x60;
  return bytes;
}

class WebRequestTest : public testing::Test {
 protected:
  WebRequestTest()
      : server({{"/hello", Ok("hello")},
                {"/empty", Ok("")},
                {"/picture", Ok(Picture())},
                {"/bomb", Ok(HugePicture())},
                {"/long", Ok(std::string(3'000'000, 'x'))},
                {"/echo", "HTTP/1.1 200 OK\r\n\r\n{request}"},
                {"/rest", "HTTP/1.1 206 Partial Content\r\nContent-Length: 2\r\n\r\nlo"},
                {"/missing", "HTTP/1.1 404 Not Found\r\nContent-Length: 7\r\n\r\nsorry!\n"},
                {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this"},
                {"/moved", "HTTP/1.1 302 Found\r\nLocation: /hello\r\nContent-Length: 4\r\n\r\nmove"},
                {"/trap",
                 "HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n"}}) {
    fs::remove_all(folder);
  }
  ~WebRequestTest() override { fs::remove_all(folder); }

  bool Until(const std::function<bool()>& is_so) {
    const auto limit = std::chrono::steady_clock::now() + kPatience;
    while (!is_so() && std::chrono::steady_clock::now() < limit)
      if (OthersRest()) world.Step(0.001f);  // else time runs out before a busy machine has sent the reply
    // Asked once more, so a condition that came true just at the limit still counts.
    return is_so();
  }
  // The reference comes from the request, so the request must live as long as the reply is read.
  const WebReply& Await(const WebRequest& request) {
    EXPECT_TRUE(Until([&] { return request.Finished(); }));
    return request.Reply();
  }
  // A folder that does not exist counts as empty. The order of the names is whatever the file
  // system gives.
  std::vector<std::string> Files() const {
    std::vector<std::string> names;
    if (fs::exists(folder))
      for (const auto& entry : fs::directory_iterator(folder)) names.push_back(entry.path().filename());
    return names;
  }

  World world;
  WebServer server;
  fs::path folder = Device::PersistentFolder() / "web_request_test";
};

// The two kinds of error are told apart: a reply may bear status 200 and still have failed on the
// network.
struct Answer {
  const char *name, *path;
  bool network_error, http_error;
  int status;
  const char* text;
};
class WebAnswers : public WebRequestTest, public testing::WithParamInterface<Answer> {};

TEST_P(WebAnswers, TellsNetworkErrorsFromErrorReplies) {
  const Answer& expected = GetParam();
  // Rows that do not begin with a slash are complete addresses and bypass the server.
  WebRequest request = WebRequest::Get(*expected.path == '/' ? server.Url(expected.path) : expected.path);
  int calls = 0;
  request.Send({}, [&](const WebReply&) { ++calls; });
  const WebReply& reply = Await(request);
  EXPECT_EQ(reply.network_error, expected.network_error) << reply.error;
  EXPECT_EQ(reply.http_error, expected.http_error);
  EXPECT_EQ(reply.status, expected.status);
  EXPECT_EQ(reply.text, expected.text);
  // There is an error text exactly when the reply is not Ok, and the callback comes once in either
  // case.
  EXPECT_EQ(reply.error.empty(), reply.Ok());
  EXPECT_EQ(calls, 1);
}

// An error status keeps its body. A reply cut short keeps its status and the nine bytes that came.
// A redirect to another path is followed, but one to a file is not and stays at 302. Where no
// server ever answered, the status is 0.
INSTANTIATE_TEST_SUITE_P(WebRequest, WebAnswers,
                         testing::Values(Answer{"text", "/hello", false, false, 200, "hello"},
                                         Answer{"empty", "/empty", false, false, 200, ""},
                                         Answer{"error_status", "/missing", false, true, 404, "sorry!\n"},
                                         Answer{"cut", "/cut", true, false, 200, "only this"},
                                         Answer{"moved", "/moved", false, false, 200, "hello"},
                                         Answer{"moved_to_a_file", "/trap", true, false, 302, ""},
                                         Answer{"a_file", "file:///etc/hostname", true, false, 0, ""},
                                         Answer{"nobody_there", "http://127.0.0.1:1/", true, false, 0, ""}),
                         [](const auto& row) { return std::string(row.param.name); });

TEST_F(WebRequestTest, KeepsNoEndlessReplyInMemory) {
  // 17 MiB without a Content-Length, so the excess can only be noticed while receiving. The limit
  // holds for the body of an error status too, and nothing of the text is kept.
  const WebServer endless({{"/", "HTTP/1.1 404 Not Found\r\n\r\n" + std::string(17 << 20, 'x')}});
  const WebRequest request = WebRequest::Get(endless.Url("/")).Send({});
  const WebReply& reply = Await(request);
  EXPECT_TRUE(reply.network_error);
  EXPECT_EQ(reply.error, "the reply is too long");
  EXPECT_EQ(reply.text, "");
}

TEST_F(WebRequestTest, SendsFormsAndHeaders) {
  WebRequest post = WebRequest::Post(server.Url("/echo"), {{"data", "{\"a\": \"ü & =\"}"}, {"b", ""}});
  // The line break is taken out of the value, so what follows it remains part of X-Token and does
  // not become a header of its own.
  post.SetHeader("X-Token", "one\r\nX-Evil: two").SetHeader("Range", "bytes=3-").Send({});
  const std::string text = Await(post).text;
  EXPECT_THAT(text, HasSubstr("\r\nRange: bytes=3-\r\n"));
  EXPECT_THAT(text, StartsWith("POST /echo HTTP/1.1"));
  EXPECT_THAT(text, HasSubstr("\r\nX-Token: oneX-Evil: two\r\n"));
  // Everything special in a value is percent-encoded, ü as its two UTF-8 bytes, and an empty value
  // still keeps its name and equals sign.
  EXPECT_THAT(text, HasSubstr("\r\n\r\ndata=%7B%22a%22%3A%20%22%C3%BC%20%26%20%3D%22%7D&b="));

  WebRequest head = WebRequest::Head(server.Url("/long"));
  head.Send({});
  // HEAD reports the length without keeping a body, and the header is found although the server
  // writes its name in capitals.
  EXPECT_EQ(Await(head).Header("content-length"), "3000000");
  EXPECT_EQ(head.Reply().text, "");
}

TEST_F(WebRequestTest, TimesOutByTheFrameClock) {
  // With game time standing still, a timeout can only come from the unscaled step.
  world.Time.scale = 0;
  // A limit of 10 ends the request in the tenth step. A limit of 1000 does not help against a
  // server that says nothing: that ends in the twentieth.
  constexpr std::pair<int, int> kLimits[] = {{10, 10}, {1000, 20}};  // allowed; waited for a silent server
  for (const auto& [allowed, waited] : kLimits) {
    WebRequest request = WebRequest::Get(server.Url("/never"));
    request.SetTimeout(static_cast<float>(allowed)).Send({});
    // One step short of the limit it must still be running, so ending too early fails as well as
    // ending too late.
    for (int i = 1; i < waited; ++i) world.Step(1);
    EXPECT_FALSE(request.Finished());
    world.Step(1);
    ASSERT_TRUE(request.Finished());
    EXPECT_TRUE(request.Reply().network_error);
    EXPECT_EQ(request.Reply().status, 0);
  }
}

TEST_F(WebRequestTest, FilesAppearWholeOrNotAtAll) {
  // The detour through "sub" leads back to the folder itself, where Files looks. "sub" must exist
  // for the path to resolve, and so it appears in each listing.
  const fs::path file = folder / "sub" / ".." / "file";
  fs::create_directories(folder / "sub");
  for (const char* path : {"/cut", "/missing"}) {
    WebRequest failing = WebRequest::Get(server.Url(path)).ToFile(file);
    failing.Send({});
    EXPECT_FALSE(Await(failing).Ok());
    // Nothing but "sub": a failed download leaves neither the file nor an unfinished piece of it.
    EXPECT_THAT(Files(), testing::ElementsAre("sub"));
  }
  // The reply has 3,000,000 bytes: a limit one below refuses it, and the exact size passes further
  // down.
  WebRequest too_long = WebRequest::Get(server.Url("/long")).SetMost(2'999'999).ToFile(file);
  too_long.Send({});
  EXPECT_EQ(Await(too_long).error, "the reply is too long");
  EXPECT_THAT(Files(), testing::ElementsAre("sub"));
  WebRequest good = WebRequest::Get(server.Url("/long")).SetMost(3'000'000).ToFile(file);
  good.Send({});
  EXPECT_TRUE(Await(good).Ok());
  EXPECT_EQ(good.ReceivedBytes(), 3'000'000u);
  EXPECT_EQ(fs::file_size(file), 3'000'000u);
  // "sub" and the file, with no temporary file left beside them.
  EXPECT_EQ(Files().size(), 2u);
}

// Writes down the handler calls in order as one text. The status is noted only when it is 206, so
// an ordinary reply begins with its length.
struct Recorder : DownloadHandler {
  void ReceiveStatus(int status) override { told += status == 206 ? "part " : ""; }
  void ReceiveContentLength(uint64_t length) override { told += "length " + std::to_string(length) + " "; }
  bool ReceiveData(std::span<const char> data) override {
    // Runs before the bytes are counted, so a test can act in the middle of a delivery.
    if (on_data) on_data();
    received += data.size();
    // False asks for the download to stop. With stop_at 1, the five bytes of "hello" are counted
    // first and then refused, so received is 5.
    return received < stop_at;
  }
  void CompleteContent() override { told += "complete"; }
  // A fixed value, by which the test sees that the request's progress is taken from its handler.
  float GetProgress() override { return 0.25f; }
  std::string told;
  uint64_t received = 0, stop_at = ~0ull;
  std::function<void()> on_data;
};

TEST_F(WebRequestTest, HandlersGetTheBodyInPiecesAndMayStopIt) {
  struct Case {
    const char* path;
    uint64_t stop_at;
    const char* told;
    uint64_t received;
    bool ok;
  };
  // An empty body is still completed, while one cut short is not. With an error status the handler
  // gets neither length nor data.
  for (const Case& row :
       {Case{"/long", ~0ull, "length 3000000 complete", 3'000'000, true},
        Case{"/empty", ~0ull, "length 0 complete", 0, true}, Case{"/cut", ~0ull, "length 100 ", 9, false},
        Case{"/missing", ~0ull, "", 0, false}, Case{"/hello", 1, "length 5 ", 5, false}}) {
    const auto handler = std::make_shared<Recorder>();
    handler->stop_at = row.stop_at;
    WebRequest request = WebRequest::Get(server.Url(row.path)).ToHandler(handler);
    request.Send({});
    EXPECT_EQ(Await(request).Ok(), row.ok) << row.path;
    EXPECT_EQ(handler->told, row.told);
    EXPECT_EQ(handler->received, row.received);
    EXPECT_EQ(request.Progress(), 0.25f);
  }
}

TEST_F(WebRequestTest, IsSilentOnceStoppedOrItsOwnerIsGone) {
  Object& owner = Object::Create("owner");
  int calls = 0;
  WebRequest orphan = WebRequest::Get(server.Url("/hello"));
  orphan.Send(owner, [&](const WebReply&) { ++calls; });
  owner.DestroyNow();
  const auto handler = std::make_shared<Recorder>();
  WebRequest stopped = WebRequest::Get(server.Url("/long")).ToHandler(handler);
  // Set after the request exists, since it refers to it, and before Send, so that the first piece
  // already aborts from within its own delivery.
  handler->on_data = [&] { stopped.Abort(); };
  stopped.Send({}, [&](const WebReply&) { ++calls; });
  EXPECT_FALSE(Await(orphan).Ok());
  EXPECT_FALSE(Await(stopped).Ok());
  // Further steps, so that a callback that came late would still be counted.
  for (int i = 0; i < 5; ++i) world.Step(0.1f);
  EXPECT_EQ(calls, 0);
  EXPECT_EQ(handler->told, "length 3000000 ");
}

class Loader : public Component {
 public:
  Routine Load(std::string url, std::string* out) {
    WebRequest request = WebRequest::Get(url);
    // The component is the owner here; the routine then waits for the request itself and needs no
    // callback.
    request.Send(*this);
    co_await request;
    *out = request.Reply().text;
  }
  DESCRIBE(Loader, Component)
};
DESCRIBED(Loader)

TEST_F(WebRequestTest, RoutinesAwaitThem) {
  Loader& loader = Object::Create("loader").Add<Loader>();
  std::string text;
  const RoutineHandle running = loader.Run(loader.Load(server.Url("/hello"), &text));
  EXPECT_TRUE(Until([&] { return !running.Running(); }));
  EXPECT_EQ(text, "hello");
}

TEST_F(WebRequestTest, PicturesBecomeSprites) {
  LogRecorder log;
  std::vector<SpritePtr> sprites;
  for (const char* path : {"/picture", "/hello", "/missing", "/bomb"})
    FetchSprite(server.Url(path), 5, {}, [&](const SpritePtr& sprite) { sprites.push_back(sprite); });
  // Each fetch calls back, the three failures with a null sprite. The order of arrival is not
  // fixed, so the good one is searched for.
  ASSERT_TRUE(Until([&] { return sprites.size() == 4; }));
  const auto good = std::ranges::find_if(sprites, [](const SpritePtr& sprite) { return sprite != nullptr; });
  ASSERT_NE(good, sprites.end());
  EXPECT_EQ((*good)->size, Vec2(2, 1));
  // The half transparent green has 128 in both green and alpha: colours are stored already
  // multiplied by their alpha.
  EXPECT_EQ((*good)->texture->pixels, (std::vector<uint8_t>{255, 0, 0, 255, 0, 128, 0, 128}));
  // One warning each for the text that is no picture, the missing page and the picture that claims
  // too much width.
  EXPECT_EQ(log.Count(LogLevel::Warning), 3);
}

}  // namespace
}  // namespace engine
