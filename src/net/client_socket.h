#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Game {

/// The one TCP connection to the game server: opens it, cuts what arrives into frames, writes whole frames.
/// Knows nothing of messages. Called on the main thread; reports on the thread where a thing happens.
class ClientSocket {
 public:
  enum class EStatus {
    CONN_OK,       // connected; reading starts right after
    CONN_ERR,      // no connection: refused, unreachable, or the host has no address
    CONN_TIMEOUT,  // not within "socketConnTimeout" seconds
    SEND_BEG,
    SEND_END,
    SEND_ERR,
    RECV_END,  // one frame; the only status with a payload
    RECV_ERR,  // the server has closed, reading failed, or the stream makes no sense: nothing more arrives
  };
  using OnResult = std::function<void(EStatus, std::optional<std::string> payload)>;

  static constexpr int SEND_TIMEOUT = 1000;  // milliseconds
  static constexpr int SEND_BUFFER_SIZE = 16384;
  static constexpr int RECV_BUFFER_SIZE = 1048576;  // also the largest frame

  ClientSocket();
  ~ClientSocket();

  /// Replaces any connection and returns at once: how the attempt ends is reported.
  void Connect(const std::string& host, int port, OnResult onResult);
  void CloseSocket();
  /// `frame` with its length in front. Dropped when there is no connection.
  void SendMessage(std::string frame);
  bool IsConnected() const;
  /// To be called from any thread when a payload has been dealt with: while megabytes of them wait, nothing
  /// more is read, so that a flood fills the server's buffers and not our memory.
  void Consumed(size_t payload);

 private:
  class Worker;
  class Connection;
  std::unique_ptr<Worker> worker_;
  std::shared_ptr<Connection> tcpClient_;
};

}  // namespace Game
