/*
 * Carries one TCP connection on a thread of its own, so that lookup, connecting, reading and
 * writing do not hold up the caller. Each Connect makes a fresh Connection, whose work goes from
 * Resolve through Open and OnConnect to a loop of RecvMessage and OnRead; results leave through
 * Report. Once made, its socket and queue are touched only on the worker thread, while a mutex
 * guards closed_. The backlog outlives a single connection: OnRead raises it, Consumed lowers it,
 * and RecvMessage pauses while it is too high.
 */
#include "net/client_socket.h"

#include <algorithm>
#include <asio.hpp>
#include <atomic>
#include <deque>
#include <mutex>
#include <thread>

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "net/address.h"
#include "net/frame_cutter.h"

namespace Game {
namespace {

using asio::ip::tcp;
using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr size_t kBacklogLimit = 16 << 20;
// Makes even an empty frame count, so that 65,536 of them reach the limit of 16,777,216; otherwise
// a flood of tiny frames would go unnoticed.
constexpr size_t kFrameCost = 256;  // what a waiting frame costs beside its payload

}  // namespace

/// The thread on which all completions run.
class ClientSocket::Worker {
 public:
  // Members are made in the order of their declaration, so thread_ must stay last: it runs io at
  // once. The guard keeps run() from returning while no work is pending.
  Worker() : guard_(asio::make_work_guard(io)), thread_([this] { io.run(); }) {}
  ~Worker() {
    io.stop();
    thread_.join();
  }
  asio::io_context io;
  std::atomic<size_t> backlog = 0;

 private:
  asio::executor_work_guard<asio::io_context::executor_type> guard_;
  std::thread thread_;
};

/// One connection with everything that belongs to it, so that a late completion of a replaced one can touch
/// nothing of its successor.
class ClientSocket::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(Worker& worker, OnResult onResult)
      : worker_(worker),
        resolver_(worker.io),
        socket_(worker.io),
        pause_(worker.io),
        deadline_(worker.io),
        onResult_(std::move(onResult)) {}

  void Start(const std::string& host, int port, seconds limit, int receive_timeout) {
    asio::post(worker_.io, [self = shared_from_this(), host, port, limit, receive_timeout] {
      self->host_ = host;
      self->port_ = port;
      self->receive_timeout_ = receive_timeout;
      self->deadline_.expires_after(limit);
      self->deadline_.async_wait([self](const asio::error_code& error) {
        if (error) return;
        self->LogAttempt(false);
        self->GiveUp(EStatus::CONN_TIMEOUT);
      });
      if (IsIPAddress(host))
        self->Resolve(host, {tcp::v4()});
      else
        self->Resolve(host, {tcp::v4(), tcp::v6()});
    });
  }

  /// Nothing is reported any more once this has returned.
  void Close() {
    {
      // Waits for a callback that is just running and keeps later ones from starting; the socket
      // itself is closed afterwards, on the worker thread.
      std::lock_guard lock(mutex_);
      closed_ = true;
    }
    asio::post(worker_.io, [self = shared_from_this()] { self->Shut(); });
  }

  void Send(std::string frame) {
    Report(EStatus::SEND_BEG);
    asio::post(worker_.io, [self = shared_from_this(), frame = std::move(frame)]() mutable {
      self->outgoing_.push_back(std::move(frame));
      // With more than one in the queue a write is under way, and its completion takes the next;
      // overlapping writes could mix their bytes.
      if (self->outgoing_.size() == 1) self->Write();
    });
  }

  bool IsConnected() const { return connected_; }

 private:
  void Resolve(const std::string& host, std::vector<tcp> families) {
    // Taken from the back: {v4, v6} asks for IPv6 first, and for IPv4 only if that lookup fails or
    // finds nothing.
    const tcp family = families.back();
    families.pop_back();
    const auto flags = family == tcp::v6() ? tcp::resolver::address_configured : tcp::resolver::flags();
    resolver_.async_resolve(family, host, "", flags,
                            [self = shared_from_this(), host, families](
                                const asio::error_code& error, const tcp::resolver::results_type& found) {
                              if (self->Closed()) return;
                              if (error) engine::LogWarning("GetIPAddress error: {}", error.message());
                              if (!error && !found.empty()) {
                                tcp::endpoint last;
                                for (const auto& entry : found) last = entry.endpoint();
                                self->Open(last.address());
                              } else if (!families.empty()) {
                                self->Resolve(host, families);
                              } else {
                                engine::LogWarning("Can't get IP address");
                                self->GiveUp(EStatus::CONN_ERR);
                              }
                            });
  }

  void Open(const asio::ip::address& address) {
    engine::LogInfo("Connecting to {}, protocol {}, socketRecvTimeout:{}", address.to_string(),
                    address.is_v6() ? "IPv6" : "IPv4", receive_timeout_);
    const tcp::endpoint to(address, static_cast<asio::ip::port_type>(port_));
    asio::error_code error;
    // Opened here rather than left to async_connect, so that the options are set before the
    // handshake, which fixes the window scaling for the receive buffer.
    socket_.open(to.protocol(), error);
    if (!error) {
      const auto option = [this](auto value) {
        asio::error_code ignored;
        socket_.set_option(value, ignored);
      };
      option(tcp::no_delay(true));
      option(asio::socket_base::linger(true, 0));
      option(asio::socket_base::receive_buffer_size(RECV_BUFFER_SIZE));
      option(asio::socket_base::send_buffer_size(SEND_BUFFER_SIZE));
      SetTimeout(SO_RCVTIMEO, seconds(receive_timeout_));
      SetTimeout(SO_SNDTIMEO, milliseconds(SEND_TIMEOUT));
    }
    if (error) return OnConnect(error);
    socket_.async_connect(
        to, [self = shared_from_this()](const asio::error_code& result) { self->OnConnect(result); });
  }

  void SetTimeout(int option, milliseconds time) {
    // Splits into seconds and microseconds: 1500 ms become 1 and 500,000.
    const timeval value{time.count() / 1000, time.count() % 1000 * 1000};
    setsockopt(socket_.native_handle(), SOL_SOCKET, option, &value, sizeof(value));
  }

  void OnConnect(const asio::error_code& error) {
    // Close() may have come during the attempt, or after it succeeded but before this ran.
    if (Closed()) {
      if (!error) engine::LogUsual("validConn CloseSocket.....");
      return Shut();
    }
    deadline_.cancel();
    LogAttempt(true);
    if (error) {
      engine::LogWarning("socket connect fail, {}", error.message());
      return GiveUp(EStatus::CONN_ERR);
    }
    engine::LogUsual("socket connect success");
    // Set before the report, so that a frame sent in answer to CONN_OK is not dropped. Reading
    // starts after it, so CONN_OK precedes the first frame.
    connected_ = true;
    Report(EStatus::CONN_OK);
    RecvMessage();
  }

  void LogAttempt(bool in_time) const {
    engine::LogUsual("socket connect 222 host:{}, port:{} {}", host_, port_, in_time ? "True" : "False");
  }

  /// Nobody was reached: says so, then nothing more.
  void GiveUp(EStatus why) {
    std::lock_guard lock(mutex_);
    // An expired deadline may already be queued when OnConnect cancels it; this check keeps it
    // from ending a live connection or reporting a second failure.
    if (closed_ || connected_) return;
    // Must come before closed_ is set, or Report would stay silent. It locks the mutex a second
    // time, which a plain mutex would not allow.
    Report(why);
    closed_ = true;
    Shut();
  }

  void RecvMessage() {
    if (Closed()) return;
    if (worker_.backlog > kBacklogLimit) return PauseReading();
    const std::span<char> free = buffer_.Free();
    socket_.async_read_some(asio::buffer(free.data(), free.size()),
                            [self = shared_from_this()](const asio::error_code& error, size_t count) {
                              if (!self->Closed()) self->OnRead(error, count);
                            });
  }

  /// Until everything that waits has been dealt with, so that the main thread comes to an end of it.
  void PauseReading() {
    pause_.expires_after(milliseconds(5));
    pause_.async_wait([self = shared_from_this()](const asio::error_code& error) {
      if (error || self->Closed()) return;
      if (self->worker_.backlog > 0) return self->PauseReading();
      self->RecvMessage();
    });
  }

  void OnRead(const asio::error_code& error, size_t count) {
    if (error) {
      connected_ = false;  // what is sent from now on reaches nobody
      if (error != asio::error::eof) engine::LogUsual("read: {}", error.message());
      Report(EStatus::RECV_ERR);
      return;
    }
    const FrameCutter::Fault fault = buffer_.PackMessage(count, [this](std::string payload) {
      const size_t cost = payload.size() + kFrameCost;
      // Counted before the report, since another thread may call Consumed before Report returns,
      // and the unsigned counter would wrap below zero. A payload of 1000 bytes adds 1256, and
      // Consumed(1000) takes the same off; if nobody was told, it is taken off here.
      worker_.backlog += cost;
      if (!Report(EStatus::RECV_END, std::move(payload))) worker_.backlog -= cost;
    });
    if (fault == FrameCutter::Fault::TooLong)
      engine::LogWarning("packlen > RECV_BUFFER_SIZE, packlen == {}", buffer_.FaultyLength());
    if (fault == FrameCutter::Fault::None)
      RecvMessage();
    else
      Report(EStatus::RECV_ERR);
  }

  void Write() {
    if (Closed()) return;
    // The bytes are not copied, so the frame has to stay at the front until completion. Appending
    // to a deque leaves its elements where they are, so Send may add more meanwhile.
    asio::async_write(socket_, asio::buffer(outgoing_.front()),
                      [self = shared_from_this()](const asio::error_code& error, size_t) {
                        if (error) engine::LogUsual("SendMessage error.......");
                        self->Report(error ? EStatus::SEND_ERR : EStatus::SEND_END);
                        self->outgoing_.pop_front();
                        if (!self->outgoing_.empty()) self->Write();
                      });
  }

  bool Closed() {
    std::lock_guard lock(mutex_);
    return closed_;
  }

  /// False when the connection has been closed: then nobody is told.
  bool Report(EStatus status, std::optional<std::string> payload = {}) {
    // Held during the callback, so Close() on another thread waits for it. The callback must
    // therefore not wait for the main thread, which may be in Close(), or both stand still.
    std::lock_guard lock(mutex_);
    if (closed_) return false;
    try {
      onResult_(status, std::move(payload));
    } catch (const std::exception& error) {
      engine::LogWarning("socket result: {}", error.what());
    }
    return true;
  }

  // May run twice for one connection, after GiveUp and again after Close; the second time finds
  // nothing left to cancel. Operations still pending complete later and find closed_ set.
  void Shut() {
    asio::error_code ignored;
    connected_ = false;
    resolver_.cancel();
    pause_.cancel();
    deadline_.cancel();
    socket_.close(ignored);
  }

  Worker& worker_;
  tcp::resolver resolver_;
  tcp::socket socket_;
  asio::steady_timer pause_;
  asio::steady_timer deadline_;  // of the attempt to connect
  FrameCutter buffer_{RECV_BUFFER_SIZE};
  std::deque<std::string> outgoing_;  // the first is being written
  std::string host_;
  int port_ = 0;
  int receive_timeout_ = 0;
  std::atomic<bool> connected_ = false;

  std::recursive_mutex mutex_;  // held while reporting, so that Close() can promise silence
  bool closed_ = false;
  const OnResult onResult_;
};

ClientSocket::ClientSocket() : worker_(std::make_unique<Worker>()) {}

ClientSocket::~ClientSocket() {
  CloseSocket();
}

void ClientSocket::Connect(const std::string& host, int port, OnResult onResult) {
  // Comes first, so that the old callback is silent before the new one can be called.
  CloseSocket();
  // A setting of 0 or less still gives one second.
  const int limit = std::max(1, LoadConfigMgr::GetGlobalInt("socketConnTimeout", 5));
  engine::LogUsual("socket connect 111 host:{}, port:{}, socketConnTimeout:{}", host, port, limit);
  tcpClient_ = std::make_shared<Connection>(*worker_, std::move(onResult));
  tcpClient_->Start(host, port, seconds(limit), LoadConfigMgr::GetGlobalInt("socketRecvTimeout"));
}

void ClientSocket::CloseSocket() {
  if (!tcpClient_) return;
  engine::LogInfo("CloseSocket.....");
  tcpClient_->Close();
  // Gives up only this share: the posted Shut holds the connection until it has run.
  tcpClient_.reset();
}

void ClientSocket::SendMessage(std::string frame) {
  if (IsConnected()) tcpClient_->Send(std::move(frame));
}

bool ClientSocket::IsConnected() const {
  return tcpClient_ && tcpClient_->IsConnected();
}

// Needs the size exactly as reported, since the fixed cost of the frame is added here. Payloads of
// a replaced connection must be given back too, as the backlog belongs to the worker.
void ClientSocket::Consumed(size_t payload) {
  worker_->backlog -= payload + kFrameCost;
}

}  // namespace Game
