#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "sandbox/servers/accounts.h"
#include "sandbox/servers/clock.h"
#include "sandbox/servers/loop.h"

namespace google::protobuf {
class MessageLite;
}

namespace sandbox {

class Change;
class GameServer;
class Store;

/// One connected client, inside a handler or found by its user id.
class Session : public std::enable_shared_from_this<Session> {
 public:
  Session(GameServer& server, asio::ip::tcp::socket socket);

  /// None before the login.
  Accounts::Account* account = nullptr;
  Protocol::Player& Player() { return *account->player; }
  int UserId() const;
  int since = 0;         // his login
  bool returns = false;  // only his connection was lost: his screens are as he left them
  /// What the player does, as his client tells it: a game state.
  int doing = 0;
  /// Of when the shop's goods are that his client shows; 0: it does not know them yet.
  int goods_of = 0;
  /// Awards that he has, and is told of in a moment: see Change::MustHearLater.
  std::vector<int64_t> kept_back;

  /// Answers the message that is being handled; call it once. `number`: with another message than its own.
  void Reply(const google::protobuf::MessageLite& body, int number = 0);
  void Fail(int errcode);
  /// A message that nobody has asked for.
  void Push(int number, const google::protobuf::MessageLite& body);
  /// Runs `work` once the client has worked through all that it was sent before; never if he leaves earlier.
  void WhenHeard(std::function<void()> work);
  /// Whatever it is, as it is.
  void SendRaw(std::string bytes);
  void Close();

 private:
  friend class GameServer;
  void Read();
  void CutFrames();
  void Write();
  void HasHeard(int64_t time);
  void Send(int64_t uid, int number, int errcode, const google::protobuf::MessageLite* body);

  GameServer& server_;
  asio::ip::tcp::socket socket_;
  std::string received_;
  char chunk_[16384];
  std::string outgoing_;  // being written, then what came since
  std::string waiting_;
  int64_t uid_ = 0;  // of the message that is being handled
  int number_ = 0;
  std::chrono::steady_clock::time_point heard_ = std::chrono::steady_clock::now();
  std::map<int64_t, std::vector<std::function<void()>>> unheard_;  // by the time that the client is to repeat
};

/// What the server does instead of answering.
enum class Fault {
  Silence,
  Close,
  CutFrame,        // half of a frame, then closes
  TooLongFrame,    // a frame longer than the client takes
  NegativeFrame,   // a length below zero
  Garbage,         // a whole frame that is no message
  BadCompression,  // a body that does not decompress
};

/// Stand-in for the game server. Features add their messages with On(); without one a message gets no answer.
/// Handlers run on the loop; stop it before the server goes. Whatever they say leaves once all that they have
/// changed is kept.
class GameServer {
 public:
  GameServer(Loop& loop, const Clock& clock, uint16_t port, Accounts& accounts, Store& store);
  /// Once it has all its answers. Who comes earlier waits.
  void LetIn();
  uint16_t Port() const { return port_; }

  /// Only before the first client connects.
  template <class Request>
  void On(int number, std::function<void(Session&, const Request&)> handler) {
    Add(number, [handler = std::move(handler)](Session& session, const std::string& body) {
      Request request;
      if (request.ParseFromString(body)) handler(session, request);
    });
  }

  /// The same for those who have signed in; others get no answer.
  template <class Request>
  void OnPlayer(int number, std::function<void(Session&, const Request&)> handler) {
    On<Request>(number, [handler = std::move(handler)](Session& session, const Request& request) {
      if (session.account) handler(session, request);
    });
  }

  /// Runs after every login, in the order of these calls.
  void AfterLogin(std::function<void(Session&)> work) { after_login_.push_back(std::move(work)); }
  void HasLoggedIn(Session& session) {
    for (const auto& work : after_login_) work(session);
  }
  /// Runs once his client tells what he does: before that it has no screens, and news of them would be lost.
  void AfterEntering(std::function<void(Session&)> work) { after_entering_.push_back(std::move(work)); }
  void HasEntered(Session& session) {
    for (const auto& work : after_entering_) work(session);
  }
  /// Runs when a player's connection has ended and he has no other.
  void AfterLeaving(std::function<void(int user_id)> work) { after_leaving_.push_back(std::move(work)); }
  /// A player's battle goes on without him. He hears of it with the reply to his login, and comes back right
  /// after.
  std::function<bool(int user_id)> waits_in_battle;
  std::function<void(Session&, Change& change, bool lost_connection)> on_return;

  /// Of all messages that it answers.
  std::vector<int> Numbers() const;
  Session* Find(int user_id);
  const std::vector<std::shared_ptr<Session>>& Sessions() const { return sessions_; }
  Accounts& GetAccounts() { return accounts_; }
  asio::io_context& Io() { return loop_.io; }

  // On command.
  /// Instead of the answer to the next message of this number; 0: when the next client connects.
  void Spoil(int number, Fault fault);
  void Refuse(int number, int errcode);  // the next one of this number gets an error code
  void CloseAll();
  void SetOpen(bool open);         // closed: connections are refused
  void SetPieceSize(size_t size);  // of everything it sends; 0: as it comes
  void SetCompressed(bool compressed);
  /// Numbers of the messages received so far.
  std::vector<int> Received();
  int Connections();

 private:
  friend class Session;
  void Add(int number, std::function<void(Session&, const std::string&)> handler);
  void Accept();
  void DropSilent();
  void SpeakSoon();
  void Speak();
  void Leave(const std::shared_ptr<Session>& session);
  void Handle(Session& session, const std::string& payload);
  static void Do(Session& session, Fault fault);

  Loop& loop_;
  const Clock& clock_;
  Accounts& accounts_;
  Store& store_;
  asio::ip::tcp::acceptor acceptor_;
  uint16_t port_;
  std::map<int, std::function<void(Session&, const std::string&)>> handlers_;
  std::vector<std::function<void(Session&)>> after_login_, after_entering_;
  std::vector<std::function<void(int)>> after_leaving_;
  std::vector<std::shared_ptr<Session>> sessions_;
  bool will_speak_ = false;
  std::multimap<int, Fault> faults_;
  std::multimap<int, int> refusals_;
  size_t piece_size_ = 0;
  bool compressed_ = false;
  std::vector<int> received_;
  int connections_ = 0;
};

}  // namespace sandbox
