/*
 * Talks to clients on the loopback address in frames that hold a protobuf envelope, whose number
 * picks the handler. A session reads bytes, cuts them into frames and gives each to `Handle`,
 * where a planted fault or refusal may come before the handler. Answers gather in the session
 * until one posted `Speak` has committed the store and lets every session write, so a client does
 * not hear of a change that could still be lost. Settings made from outside are carried out on the
 * loop.
 */
#include "sandbox/servers/game_server.h"

#include <lz4.h>

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "net/frame_cutter.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "protocol/messages.h"
#include "sandbox/servers/store.h"

namespace sandbox {
namespace {

using asio::ip::tcp;

constexpr size_t kLongestRequest = 64 << 10;
constexpr float kAcceptAgain = 0.1f, kLookAround = 5;  // seconds
constexpr std::chrono::seconds kSilence(30);           // clients speak every second

std::string Frame(const std::string& payload) {
  return Game::FrameCutter::Prefix(payload.size()) + payload;
}

}  // namespace

Session::Session(GameServer& server, tcp::socket socket) : server_(server), socket_(std::move(socket)) {}

// Needs `account` to be set, so `Leave` checks that first.
int Session::UserId() const {
  return account->player->actinfo().userid();
}

void Session::Reply(const google::protobuf::MessageLite& body, int number) {
  // Number 0 stands for the latest request. Whoever answers after another request may have come in
  // must give the number himself.
  Send(uid_, number ? number : number_, 0, &body);
}

void Session::Fail(int errcode) {
  engine::LogInfo("sandbox: refuses {} with {}", Protocol::MessageName(number_), errcode);
  Send(uid_, number_, errcode, nullptr);
}

void Session::Push(int number, const google::protobuf::MessageLite& body) {
  Send(0, number, 0, &body);
}

void Session::WhenHeard(std::function<void()> work) {
  int64_t time = server_.clock_.NowMs();
  // The time is also the key, so it must grow with each question. Two calls at 5000 ms ask with
  // 5000 and 5001; an answer of 5001 runs the work of both, oldest first.
  if (!unheard_.empty()) time = std::max(time, unheard_.rbegin()->first + 1);
  unheard_[time].push_back(std::move(work));
  Protocol::response1010 question;
  question.set_servertime(time);
  Push(1010, question);
}

/// He answers in order: what was sent before an older question has been heard, too.
void Session::HasHeard(int64_t time) {
  // A time that was not asked, or has been answered already, runs nothing.
  if (!unheard_.contains(time)) return;
  while (!unheard_.empty() && unheard_.begin()->first <= time) {
    // The entry leaves the map before its work runs, because that work may call `WhenHeard` again.
    const auto heard = unheard_.extract(unheard_.begin());
    for (const auto& work : heard.mapped()) work();
  }
}

void Session::Send(int64_t uid, int number, int errcode, const google::protobuf::MessageLite* body) {
  Protocol::Lv1Msg message;
  message.mutable_fields()->set_uid(uid);
  message.mutable_fields()->set_cmdid(number);
  message.mutable_fields()->set_errcode(errcode);
  message.mutable_fields()->set_tm(server_.clock_.Now());
  std::string bytes = body ? body->SerializeAsString() : "";
  if (server_.compressed_ && !bytes.empty()) {
    // Room for the worst case, cut down afterwards to what the compression has used.
    std::string packed(LZ4_compressBound(static_cast<int>(bytes.size())), '\0');
    packed.resize(LZ4_compress_default(bytes.data(), packed.data(), static_cast<int>(bytes.size()),
                                       static_cast<int>(packed.size())));
    message.mutable_fields()->set_iszip(true);
    // Carries the size before compression, which an LZ4 block does not tell by itself.
    message.mutable_fields()->set_secretkey(static_cast<int>(bytes.size()));
    bytes = std::move(packed);
  }
  message.set_lv2msg(std::move(bytes));
  SendRaw(Frame(message.SerializeAsString()));
}

void Session::SendRaw(std::string bytes) {
  constexpr size_t kMost = 64 << 20;
  // Checked before adding, so the buffer may pass 64 MiB by one message.
  if (waiting_.size() > kMost) return Close();  // he does not listen any more
  waiting_ += bytes;
  server_.SpeakSoon();
}

void Session::Write() {
  // A filled `outgoing_` means that a write is under way. Asio needs the buffer unchanged until it
  // ends, and two such writes on one socket must not overlap.
  if (!outgoing_.empty()) return;
  // Size 0 sends all at once. With a size of 3, ten bytes go out as 3, 3, 3 and 1, each piece in a
  // later round of `Speak`.
  const size_t piece = server_.piece_size_ ? server_.piece_size_ : waiting_.size();
  outgoing_ = waiting_.substr(0, piece);
  waiting_.erase(0, piece);
  if (outgoing_.empty()) return;
  asio::async_write(socket_, asio::buffer(outgoing_),
                    [self = shared_from_this()](const asio::error_code& error, size_t) {
                      self->outgoing_.clear();
                      if (!error && !self->waiting_.empty()) self->server_.SpeakSoon();
                    });
}

// Leaves the list of sessions alone. The pending read ends with an error, and that calls `Leave`.
void Session::Close() {
  asio::error_code ignored;
  socket_.close(ignored);
}

void Session::Read() {
  socket_.async_read_some(asio::buffer(chunk_),
                          [self = shared_from_this()](const asio::error_code& error, size_t count) {
                            if (error) return self->server_.Leave(self);
                            self->heard_ = std::chrono::steady_clock::now();
                            self->received_.append(self->chunk_, count);
                            self->CutFrames();
                            self->Read();
                          });
}

void Session::CutFrames() {
  // A handler may close the session, and then the frames behind it are not handled.
  while (received_.size() >= 4 && socket_.is_open()) {
    size_t length = 0;
    // The highest byte comes first, and the length counts these four bytes too: 00 00 00 0A is a
    // frame of ten bytes with six of payload.
    for (int i = 0; i < 4; ++i) length = length << 8 | static_cast<unsigned char>(received_[i]);
    // Much shorter than what a client takes: what he says may go on to others. The next read ends the
    // session.
    if (length < 4 || length > kLongestRequest) return Close();
    // The rest of the frame is still on its way; the next read goes on from here.
    if (received_.size() < length) return;
    const std::string payload = received_.substr(4, length - 4);
    received_.erase(0, length);
    server_.Handle(*this, payload);
  }
}

GameServer::GameServer(Loop& loop, const Clock& clock, uint16_t port, Accounts& accounts, Store& store)
    : loop_(loop),
      clock_(clock),
      accounts_(accounts),
      store_(store),
      acceptor_(loop.io, tcp::endpoint(asio::ip::address_v4::loopback(), port)),
      port_(acceptor_.local_endpoint().port()) {
  // The client's answer to the question from `WhenHeard` brings its time back.
  OnPlayer<Protocol::request1010>(1010, [](Session& session, const Protocol::request1010& answer) {
    session.HasHeard(answer.servertime());
  });
}

void GameServer::LetIn() {
  Accept();
  DropSilent();
}

/// After all handlers that are ready now: what they have changed is kept at once.
void GameServer::SpeakSoon() {
  // However many messages one turn sends, only one `Speak` is posted.
  if (!std::exchange(will_speak_, true)) asio::post(loop_.io, [this] { Speak(); });
}

void GameServer::Speak() {
  constexpr float kAgain = 1;
  // Nothing goes out while the store cannot be written. The flag stays set meanwhile, so
  // `SpeakSoon` does not start a second round beside this one.
  if (!store_.Commit()) return loop_.Later(kAgain, [this] { Speak(); });
  will_speak_ = false;
  for (const auto& session : sessions_) session->Write();
}

/// Those who have vanished without a word would count as present.
void GameServer::DropSilent() {
  // With a look every 5 seconds and a limit of 30, a silent session is closed about 30 to 35
  // seconds after its last bytes.
  const auto now = std::chrono::steady_clock::now();
  for (const auto& session : std::vector(sessions_))
    if (now - session->heard_ > kSilence) session->Close();
  loop_.Later(kLookAround, [this] { DropSilent(); });
}

void GameServer::Add(int number, std::function<void(Session&, const std::string&)> handler) {
  // The first handler for a number stays; a second one is only logged.
  if (!handlers_.emplace(number, std::move(handler)).second)
    engine::LogError("sandbox: {} has two answers", Protocol::MessageName(number));
}

void GameServer::Accept() {
  acceptor_.async_accept([this](const asio::error_code& error, tcp::socket socket) {
    // Closing the acceptor ends the chain of accepts here, and `SetOpen` begins a new one.
    if (!acceptor_.is_open()) return;
    // The pause keeps a lasting error from turning this into a busy loop.
    if (error) return loop_.Later(kAcceptAgain, [this] { Accept(); });  // out of descriptors, for one
    asio::error_code ignored;
    socket.set_option(tcp::no_delay(true), ignored);
    ++connections_;
    const auto session = std::make_shared<Session>(*this, std::move(socket));
    sessions_.push_back(session);
    session->Read();
    // A fault planted under number 0 strikes at the connection, before any message has come.
    if (const auto fault = faults_.find(0); fault != faults_.end()) {
      const Fault kind = fault->second;
      faults_.erase(fault);
      Do(*session, kind);
    }
    Accept();
  });
}

void GameServer::Leave(const std::shared_ptr<Session>& session) {
  std::erase(sessions_, session);
  // After a new login the old connection may end later than the new one began. The player has left
  // only if no other session has his number, which is why this session is erased first.
  if (!session->account || Find(session->UserId())) return;
  for (const auto& work : after_leaving_) work(session->UserId());
}

void GameServer::Handle(Session& session, const std::string& payload) {
  Protocol::Lv1Msg message;
  if (!message.ParseFromString(payload)) return session.Close();
  const int number = message.fields().cmdid();
  // Noted before faults and refusals, so `Received` lists those requests as well.
  received_.push_back(number);
  session.uid_ = message.fields().uid();
  session.number_ = number;
  // A fault goes before a refusal, and either one is used up by the request it meets.
  if (const auto fault = faults_.find(number); fault != faults_.end()) {
    const Fault kind = fault->second;
    faults_.erase(fault);
    return Do(session, kind);
  }
  if (const auto refusal = refusals_.find(number); refusal != refusals_.end()) {
    const int errcode = refusal->second;
    refusals_.erase(refusal);
    return session.Fail(errcode);
  }
  const auto handler = handlers_.find(number);
  if (handler == handlers_.end())
    return engine::LogInfo("sandbox: no answer to {}", Protocol::MessageName(number));
  try {
    handler->second(session, message.lv2msg());
  } catch (const std::exception& error) {  // it is one client's trouble, not everybody's
    engine::LogError("sandbox: {} failed: {}", Protocol::MessageName(number), error.what());
  }
}

void GameServer::Do(Session& session, Fault fault) {
  Protocol::Lv1Msg message;
  message.mutable_fields()->set_uid(session.uid_);
  message.mutable_fields()->set_cmdid(session.number_);
  switch (fault) {
    case Fault::Silence:
      return;
    case Fault::Close:
      return session.Close();
    // The prefix promises the whole frame, but only half is sent. It is written directly, because
    // `Close` would come before the buffered bytes go out.
    case Fault::CutFrame: {
      message.set_lv2msg(std::string(100, 'x'));
      const std::string frame = Frame(message.SerializeAsString());
      asio::error_code ignored;
      asio::write(session.socket_, asio::buffer(frame.data(), frame.size() / 2), ignored);
      return session.Close();
    }
    // The prefix announces 2147483647 bytes.
    case Fault::TooLongFrame:
      return session.SendRaw(std::string("\x7f\xff\xff\xff", 4) + "the rest never comes");
    // Read as a signed 32-bit number, this length is -16.
    case Fault::NegativeFrame:
      return session.SendRaw(std::string("\xff\xff\xff\xf0", 4));
    // The frame is well formed, but its payload does not parse as protobuf.
    case Fault::Garbage:
      return session.SendRaw(Frame(std::string(64, '\xff')));
    // Claims 2147483647 bytes after unpacking, for a body of 13 that was never compressed.
    case Fault::BadCompression:
      message.mutable_fields()->set_iszip(true);
      message.mutable_fields()->set_secretkey(0x7fffffff);
      message.set_lv2msg("no such block");
      return session.SendRaw(Frame(message.SerializeAsString()));
  }
}

std::vector<int> GameServer::Numbers() const {
  std::vector<int> numbers;
  for (const auto& [number, handler] : handlers_) numbers.push_back(number);
  return numbers;
}

// The pointer is good only while the session stays in the list; null when he is not connected.
Session* GameServer::Find(int user_id) {
  for (const auto& session : sessions_)
    if (session->account && session->account->player->actinfo().userid() == user_id) return session.get();
  return nullptr;
}

void GameServer::Spoil(int number, Fault fault) {
  loop_.Do([&] { faults_.emplace(number, fault); });
}

void GameServer::Refuse(int number, int errcode) {
  loop_.Do([&] { refusals_.emplace(number, errcode); });
}

void GameServer::SetPieceSize(size_t size) {
  loop_.Do([&] { piece_size_ = size; });
}

void GameServer::SetCompressed(bool compressed) {
  loop_.Do([&] { compressed_ = compressed; });
}

std::vector<int> GameServer::Received() {
  return loop_.Do([&] { return received_; });
}

int GameServer::Connections() {
  return loop_.Do([&] { return connections_; });
}

void GameServer::CloseAll() {
  loop_.Do([&] {
    // The sessions leave the list later, when their reads end.
    for (const auto& session : std::vector(sessions_)) session->Close();
  });
}

void GameServer::SetOpen(bool open) {
  loop_.Do([&] {
    // Opening twice would start a second chain of accepts.
    if (open == acceptor_.is_open()) return;
    if (!open) return acceptor_.close();
    // Takes the port found at the start, even if the system chose it, so clients can come back to
    // the same address.
    const tcp::endpoint address(asio::ip::address_v4::loopback(), port_);
    acceptor_.open(address.protocol());
    // Lets the port be bound again while connections of the closed acceptor still linger in the
    // system.
    acceptor_.set_option(tcp::acceptor::reuse_address(true));
    acceptor_.bind(address);
    acceptor_.listen();
    Accept();
  });
}

}  // namespace sandbox
