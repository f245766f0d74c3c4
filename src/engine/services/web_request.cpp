/*
 * Runs web requests on the frame loop through one libcurl multi handle. A WebRequest only fills in
 * a shared State; Send hands it to the client of the living world, whose step in the Input phase
 * moves the transfers on, notes which have ended and then finishes them. Bodies go to memory, to a
 * part file or to a handler. Address, headers and time-out are read once, when the request starts,
 * so they must be set before Send. Pictures come in the same way and are then measured, decoded
 * and premultiplied.
 */
#include "engine/services/web_request.h"

#include <SDL_image.h>
#include <curl/curl.h>

#include <algorithm>
#include <fstream>
#include <optional>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"

namespace engine {

namespace {

constexpr long kReceiveBuffer = 512 * 1024;
constexpr int kRoundsPerFrame = 16;  // so that big downloads are not bound to one buffer a frame
constexpr double kSilence = 20;      // seconds with a server that says nothing more
constexpr int kLargestPicture = 4096;
constexpr size_t kLongestText = 16 << 20;  // more than any reply that is kept in memory

// The form with four iterators also compares the lengths. The letters are unsigned because tolower
// is undefined for a negative char.
bool SameName(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

}  // namespace

// Shared by the handles, the client's list and waiting routines. curl keeps bare pointers to it,
// to its body and to its header list, so it has to outlive the easy handle: running_ holds it
// until Release.
struct WebRequest::State {
  std::string method, url, body;
  std::vector<std::string> headers;
  float timeout = 0;
  uint64_t most = 0;  // bytes of the reply
  std::filesystem::path file;
  std::shared_ptr<DownloadHandler> handler;
  Owner owner;
  Done done;

  WebReply reply;
  bool sent = false;
  bool finished = false;
  // On the clock of real_now; 0 stands for none.
  double deadline = 0;
  uint64_t first_frame = 0;
  uint64_t received = 0;
  uint64_t counted = 0;  // of them, when it was last heard
  double heard = 0;
  int64_t expected = -1;
  bool begun = false;     // the handler or file has been told that a body comes
  bool stopped = false;   // by the handler, or by a full disk
  std::string own_error;  // not the network's
  std::ofstream stream;
  // Kept here until Step may finish the request, as curl can be done within the very frame of
  // Send.
  std::optional<CURLcode> result;
  CURL* easy = nullptr;
  curl_slist* list = nullptr;

  /// The client lets go of it in its next step.
  void Abandon() {
    // This only sets marks, because a handler may call it from inside a curl callback, where the
    // easy handle must not be removed. `done` is not called, and a reply that is already complete
    // stays as it is.
    if (finished) return;
    finished = true;
    reply = {};
    reply.network_error = true;
    reply.error = "stopped";
  }

  std::filesystem::path PartFile() const {
    // Beside the target, so that the last rename stays within one directory: "a/b.zip" gives
    // "a/b.zip.part".
    std::filesystem::path part = file;
    return part += ".part";
  }

  /// The reply's own body is about to begin, not that of an error or a redirection.
  bool Begin() {
    // Comes from Receive with the first piece of a body, or from Finish when a good reply had
    // none. False ends the request.
    begun = true;
    if (!file.empty()) {
      std::error_code ignored;
      // A failure here shows itself when the file is opened.
      std::filesystem::create_directories(file.parent_path(), ignored);
      stream.open(PartFile(), std::ios::binary | std::ios::trunc);
      if (!stream) own_error = "cannot write " + PartFile().string();
      return own_error.empty();
    }
    if (handler) {
      long status = 0;
      curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
      Guard("download handler", [&] { handler->ReceiveStatus(static_cast<int>(status)); });
    }
    if (handler && expected >= 0) {
      Guard("download handler", [&] { handler->ReceiveContentLength(static_cast<uint64_t>(expected)); });
    }
    // The handler may have called Abort in one of the two calls above.
    return !finished;
  }

  // False makes OnBody stop the transfer.
  bool Receive(std::span<const char> data) {
    long status = 0;
    curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
    // The body of a 404 goes to reply.text even if a file or handler was set, so that neither
    // takes an error page for the content.
    const bool wanted = status < 400;
    if (!begun) {
      curl_off_t length = -1;
      curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
      expected = length;
      if (wanted && !Begin()) return false;
    }
    received += data.size();
    // Checked before the piece is stored: with a limit of 1000, 900 bytes received and a new piece
    // of 200, the sum of 1100 ends the request and the piece goes nowhere.
    if (most && received > most) {
      own_error = "the reply is too long";
      return false;
    }
    if (!wanted || (file.empty() && !handler)) {
      // A subtraction cannot wrap here, because the text never grows beyond the limit.
      if (data.size() > kLongestText - reply.text.size()) {
        reply.text.clear();
        own_error = "the reply is too long";
        return false;
      }
      reply.text.append(data.data(), data.size());
      return true;
    }
    if (!file.empty()) {
      stream.write(data.data(), static_cast<std::streamsize>(data.size()));
      if (!stream) own_error = "cannot write " + PartFile().string();
      return own_error.empty();
    }
    // Starts as false, so that only a clear yes from the handler lets the transfer go on.
    bool goes_on = false;
    Guard("download handler", [&] { goes_on = handler->ReceiveData(data); });
    return goes_on && !finished;
  }

  // curl passes one whole header line per call. "Content-Type: text/html" is split at 12, with its
  // value from 14; a line without a colon, such as the blank one at the end, adds nothing.
  void ReceiveHeader(std::string_view line) {
    while (!line.empty() && (line.back() == '\r' || line.back() == '\n')) line.remove_suffix(1);
    if (line.starts_with("HTTP/")) reply.headers.clear();  // of a redirection before this one
    const size_t colon = line.find(':');
    if (colon == line.npos) return;
    const size_t value = line.find_first_not_of(' ', colon + 1);
    reply.headers.emplace_back(line.substr(0, colon), value == line.npos ? "" : line.substr(value));
  }
};

/// Runs all requests of the world that now lives.
class WebClient {
 public:
  using State = WebRequest::State;

  // client_ does not own the client. The destructor clears it, so the first request after that
  // builds a new client in the world that lives then.
  static WebClient& Get() {
    if (!client_) {
      const auto client = std::make_shared<WebClient>();  // lives as long as the world's list of systems
      client_ = client.get();
      World::Get().AddSystem(Phase::Input, {}, [client] { client->Step(); });
    }
    return *client_;
  }

  WebClient() {
    // A static, so that the library is set up once per process however many clients follow each
    // other.
    static const CURLcode once = curl_global_init(CURL_GLOBAL_ALL);
    (void)once;
    multi_ = curl_multi_init();
  }
  // The easy handles have to leave the multi handle before it is cleaned up; Release also removes
  // their part files.
  ~WebClient() {
    for (const auto& state : running_) Release(*state);
    curl_multi_cleanup(multi_);
    client_ = nullptr;
  }

  void Start(const std::shared_ptr<State>& state) {
    const Time& time = World::Get().Time;
    state->first_frame = time.frame + 1;
    // Step watches the time-out itself: at a real_now of 100, a time-out of 10 gives a deadline of
    // 110.
    state->deadline = state->timeout > 0 ? time.real_now + state->timeout : 0;
    state->heard = time.real_now;
    CURL* easy = state->easy = curl_easy_init();
    for (const std::string& header : state->headers)
      state->list = curl_slist_append(state->list, header.c_str());
    curl_easy_setopt(easy, CURLOPT_URL, state->url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    // Redirections have a list of their own; one that leads to another protocol fails.
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 10L);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    // A request that is given up must not hold the frame until the name server has been given up as well.
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(easy, CURLOPT_BUFFERSIZE, kReceiveBuffer);
    curl_easy_setopt(easy, CURLOPT_PRIVATE, state.get());
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &WebClient::OnBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, state.get());
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &WebClient::OnHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, state.get());
    if (state->method == "HEAD") curl_easy_setopt(easy, CURLOPT_NOBODY, 1L);
    if (state->method == "POST") {
      // With the size given, curl does not look for a terminating zero in the body. It does not
      // copy the body either, so the string must not change while the request runs.
      curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(state->body.size()));
      curl_easy_setopt(easy, CURLOPT_POSTFIELDS, state->body.c_str());
      state->list = curl_slist_append(state->list, "Expect:");  // no pause before larger bodies
    }
    // Set after the last append: the first append to an empty list creates its head, and curl
    // stores just that pointer.
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, state->list);
    curl_multi_add_handle(multi_, easy);
    running_.push_back(state);
  }

 private:
  // The element size is 1 by curl's contract, so the second size is the count of bytes. An
  // abandoned request is refused here until the client drops it.
  static size_t OnBody(char* data, size_t, size_t size, void* user) {
    auto* state = static_cast<State*>(user);
    if (!state->finished && state->Receive({data, size})) return size;
    state->stopped = true;
    return CURL_WRITEFUNC_ERROR;
  }
  static size_t OnHeader(char* data, size_t, size_t size, void* user) {
    auto* state = static_cast<State*>(user);
    // Headers count as a sign of life at once; body bytes are noticed in Step by comparing
    // counters.
    state->heard = World::Get().Time.real_now;
    state->ReceiveHeader({data, size});
    return size;
  }

  // The order matters: requests of dead owners are dropped before curl can call their handlers,
  // and all results are collected before Finish removes any handle from curl.
  void Step() {
    const Time& time = World::Get().Time;
    for (const auto& state : running_)
      if (state->owner.Died()) state->Abandon();
    DropFinished();
    if (running_.empty()) return;

    for (int round = 0; round < kRoundsPerFrame; ++round) {
      const uint64_t before = Received();
      int busy = 0;
      curl_multi_perform(multi_, &busy);
      // Stops early once nothing is running or a round has brought no body bytes, so an idle
      // connection costs one round.
      if (!busy || Received() == before) break;
    }
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
      char* state = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &state);
      if (message->msg == CURLMSG_DONE) reinterpret_cast<State*>(state)->result = message->data.result;
    }
    // Sending pushes to running_, which may move its elements. The copy stays valid, keeps each
    // state alive, and leaves the new requests for the next frame.
    const auto now = running_;  // callbacks send new ones
    for (const auto& state : now) {
      if (state->finished || time.frame < state->first_frame) continue;
      // The exchange stores the new count and gives the old one, so any growth since the last look
      // renews the time.
      if (std::exchange(state->counted, state->received) != state->received) state->heard = time.real_now;
      // The result is asked first: a reply that is complete in the frame of its deadline still
      // counts.
      if (state->result)
        Finish(*state, *state->result);
      else if (time.real_now >= state->heard + kSilence ||
               (state->deadline > 0 && time.real_now >= state->deadline))
        Finish(*state, CURLE_OPERATION_TIMEDOUT);
    }
    DropFinished();
  }

  uint64_t Received() const {
    uint64_t sum = 0;
    for (const auto& state : running_) sum += state->received;
    return sum;
  }

  // Works on a local reply and puts it back at the end, since a handler called on the way may
  // abort and so write a reply of its own into the state.
  void Finish(State& state, CURLcode result) {
    WebReply reply = std::move(state.reply);
    long status = 0;
    curl_easy_getinfo(state.easy, CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    // At most one of the two flags is set: a 404 that breaks off midway is a network error.
    reply.http_error = result == CURLE_OK && status >= 400;
    if (result == CURLE_OK && !reply.http_error) {
      // A good reply without a single byte never reached Receive. Begin is made up for here, so
      // that an empty file appears or the handler hears of a length of 0.
      if (!state.begun && state.method != "HEAD") {
        state.expected = 0;
        if (!state.Begin()) result = CURLE_WRITE_ERROR;
      }
      if (result == CURLE_OK && !state.file.empty()) {
        // Closing writes out what is still buffered and can fail on a full disk, so the stream is
        // tested after it and before the old file is replaced.
        state.stream.close();
        std::error_code error;
        if (state.stream) std::filesystem::rename(state.PartFile(), state.file, error);
        if (!state.stream || error) {
          state.own_error = "cannot write " + state.file.string();
          result = CURLE_WRITE_ERROR;
        }
      }
      if (result == CURLE_OK && state.handler && state.method != "HEAD")
        Guard("download handler", [&] { state.handler->CompleteContent(); });
    }
    reply.network_error = result != CURLE_OK;
    // The most exact reason wins; curl itself would only speak of a failed write.
    if (!state.own_error.empty())
      reply.error = state.own_error;
    else if (state.stopped)
      reply.error = "stopped by its handler";
    else if (reply.network_error)
      reply.error = curl_easy_strerror(result);
    else if (reply.http_error)
      reply.error = "HTTP status " + std::to_string(status);
    if (state.finished) return;  // stopped by its own handler just now
    state.finished = true;
    state.reply = std::move(reply);
    // Before `done`, which may send a new request for the same file: its part file must not be
    // deleted by this one.
    Release(state);
    // The owner is asked again because a callback earlier in this step may have ended it.
    if (state.done && !state.owner.Died())
      Guard("reply to " + state.method, [&] { state.done(state.reply); });
  }

  void DropFinished() {
    std::erase_if(running_, [this](const auto& state) {
      if (state->finished) Release(*state);
      return state->finished;
    });
  }

  void Release(State& state) {
    // Makes a second call harmless: Finish releases first, and DropFinished comes by again.
    if (!state.easy) return;
    curl_multi_remove_handle(multi_, state.easy);
    curl_easy_cleanup(std::exchange(state.easy, nullptr));
    curl_slist_free_all(std::exchange(state.list, nullptr));
    if (!state.file.empty()) {
      state.stream.close();
      std::error_code ignored;
      // After a successful rename there is nothing left under this name.
      std::filesystem::remove(state.PartFile(), ignored);
    }
  }

  static inline WebClient* client_ = nullptr;
  CURLM* multi_;
  std::vector<std::shared_ptr<State>> running_;
};

std::string WebReply::Header(std::string_view name) const {
  // The first match wins; of several headers with one name, the later ones are found only in the
  // list itself.
  for (const auto& [known, value] : headers)
    if (SameName(known, name)) return value;
  return {};
}

WebRequest WebRequest::Make(std::string_view method, std::string url) {
  auto state = std::make_shared<State>();
  state->method = method;
  state->url = std::move(url);
  return WebRequest(std::move(state));
}

WebRequest WebRequest::Get(std::string url) {
  return Make("GET", std::move(url));
}
WebRequest WebRequest::Head(std::string url) {
  return Make("HEAD", std::move(url));
}
// Names and values are escaped one by one, so that their own signs cannot be taken for separators:
// the field "a b" with "1&2" becomes "a%20b=1%262".
WebRequest WebRequest::Post(std::string url, const Fields& form) {
  WebRequest request = Make("POST", std::move(url));
  std::string& body = request.state_->body;
  const auto add = [&](const std::string& text) {
    char* escaped = curl_easy_escape(nullptr, text.c_str(), static_cast<int>(text.size()));
    if (escaped) body += escaped;
    curl_free(escaped);
  };
  for (const auto& [name, value] : form) {
    if (!body.empty()) body += '&';
    add(name);
    body += '=';
    add(value);
  }
  return request;
}

WebRequest& WebRequest::SetHeader(std::string_view name, std::string_view value) {
  const auto is_break = [](char c) { return c == '\r' || c == '\n'; };
  std::string line = std::string(name) + ": " + std::string(value);
  // "a\r\nB: c" as a value ends up as "aB: c" in the same line.
  std::erase_if(line, is_break);  // a value never begins another header
  state_->headers.push_back(std::move(line));
  return *this;
}
WebRequest& WebRequest::SetTimeout(float seconds) {
  state_->timeout = seconds;
  return *this;
}
WebRequest& WebRequest::SetMost(uint64_t bytes) {
  state_->most = bytes;
  return *this;
}
WebRequest& WebRequest::ToFile(std::filesystem::path path) {
  state_->file = std::move(path);
  return *this;
}
WebRequest& WebRequest::ToHandler(std::shared_ptr<DownloadHandler> handler) {
  state_->handler = std::move(handler);
  return *this;
}

WebRequest& WebRequest::Send(Owner owner, Done done) {
  // The mark lies in the shared state, so a second Send through any copy does nothing, and its
  // owner and callback are ignored.
  if (std::exchange(state_->sent, true)) return *this;
  state_->owner = std::move(owner);
  state_->done = std::move(done);
  WebClient::Get().Start(state_);
  return *this;
}

bool WebRequest::Finished() const {
  // A handle without a request counts as finished, so awaiting it does not suspend.
  return !state_ || state_->finished;
}
// The reference points into the shared state; keep a handle for as long as it is used.
const WebReply& WebRequest::Reply() const {
  static const WebReply none;
  return state_ && state_->finished ? state_->reply : none;
}
uint64_t WebRequest::ReceivedBytes() const {
  return state_ ? state_->received : 0;
}

float WebRequest::Progress() const {
  if (!state_) return 0;
  if (state_->handler) return state_->handler->GetProgress();
  if (state_->finished) return 1;
  // 300 of 1200 bytes give 0.25; an unknown length gives 0 until the end.
  return state_->expected > 0 ? static_cast<float>(state_->received) / static_cast<float>(state_->expected)
                              : 0;
}

void WebRequest::Abort() {
  if (state_) state_->Abandon();
}

void WebRequest::await_suspend(Routine::Frame frame) const {
  // The condition shares the state and does not refer to this handle, which may be gone by then.
  // Abort ends the wait too.
  WaitFor ends{{[state = state_] { return state->finished; }}};
  ends.await_suspend(frame);
}

namespace {

/// Whether a PNG or JPEG file says that it is no larger than we take: a small file can unpack to gigabytes.
bool HasFairSize(std::string_view file) {
  // Two bytes, high one first: 04 00 is 1024. Beyond the end it gives 0, which `fair` refuses as a
  // side.
  const auto number = [&](size_t at) {
    return at + 1 < file.size() ? static_cast<uint8_t>(file[at]) << 8 | static_cast<uint8_t>(file[at + 1])
                                : 0;
  };
  const auto fair = [](int width, int height) {
    return width > 0 && width <= kLargestPicture && height > 0 && height <= kLargestPicture;
  };
  // A PNG has its width at 16 and its height at 20, four bytes each. The upper halves must be
  // zero, the lower ones hold the size.
  if (file.starts_with("\x89PNG")) return !number(16) && !number(20) && fair(number(18), number(22));
  if (!file.starts_with("\xff\xd8")) return false;
  // Walks from segment to segment. A length counts its own two bytes but not the mark: a segment
  // at 2 with length 16 leads to 20. Even a length of 0 moves on by 2, so the loop ends.
  for (size_t at = 2; at + 9 < file.size(); at += 2 + static_cast<size_t>(number(at + 2))) {
    const int mark = number(at);
    // The three exceptions lie in the same range but are not frame headers and hold no size.
    const bool is_frame =
        mark >= 0xffc0 && mark <= 0xffcf && mark != 0xffc4 && mark != 0xffc8 && mark != 0xffcc;
    if (is_frame) return fair(number(at + 7), number(at + 5));
    if (mark < 0xff00) return false;
  }
  return false;
}

SpritePtr DecodePicture(const std::string& name, const std::string& bytes) {
  // Before decoding, which is what takes the memory.
  if (!HasFairSize(bytes)) return nullptr;
  SDL_RWops* stream = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  // The 1 makes the library close the stream, also when it fails.
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> decoded(IMG_Load_RW(stream, 1), SDL_FreeSurface);
  if (!decoded) return nullptr;
  const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> plain(
      SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
  if (!plain) return nullptr;
  std::vector<uint8_t> pixels;
  pixels.reserve(static_cast<size_t>(plain->w) * plain->h * 4);
  for (int y = 0; y < plain->h; ++y) {
    // Rows may be padded, so each one is found by the pitch and not by the width.
    const uint8_t* row =
        static_cast<const uint8_t*>(plain->pixels) + static_cast<ptrdiff_t>(y) * plain->pitch;
    for (int x = 0; x < plain->w; ++x, row += 4) {
      // Colours are multiplied by alpha and rounded: 200 at alpha 128 gives (25600 + 127) / 255 =
      // 100.
      for (int part = 0; part < 3; ++part)
        pixels.push_back(static_cast<uint8_t>((row[part] * row[3] + 127) / 255));
      pixels.push_back(row[3]);
    }
  }
  return MakeSprite(name, plain->w, plain->h, std::move(pixels));
}

}  // namespace

void FetchSprite(std::string url, float timeout, Owner owner, std::function<void(SpritePtr)> done) {
  WebRequest request = WebRequest::Get(url);
  request.SetTimeout(timeout).Send(std::move(owner), [url, done = std::move(done)](const WebReply& reply) {
    // Both kinds of failure end as a null sprite, and `done` is called with it all the same.
    SpritePtr sprite = reply.Ok() ? DecodePicture(url, reply.text) : nullptr;
    if (!sprite) LogWarning("No picture from {}: {}", url, reply.Ok() ? "it cannot be read" : reply.error);
    done(std::move(sprite));
  });
}

}  // namespace engine
