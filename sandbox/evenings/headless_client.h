#pragma once

#include <asio.hpp>
#include <deque>
#include <string>

namespace google::protobuf {
class MessageLite;
}

namespace sandbox {

class Sandbox;

/// A client without a screen: signs in over a real socket, says what it is told to, and keeps what it hears.
class HeadlessClient {
 public:
  struct Line {
    int number = 0, errcode = 0;
    std::string body;
  };

  HeadlessClient(Sandbox& servers, const std::string& name, int reconnect = 1);

  void Send(int number, const google::protobuf::MessageLite& body);
  void SendBytes(int number, const std::string& body);
  void SendRaw(const std::string& bytes);
  /// Takes in what has come, or waits for a millisecond.
  void Listen();

  int id = 0;
  std::deque<Line> heard;  // the oldest first
  bool is_deaf = false;    // the connection swallows what he says of having heard
  bool is_closed = false;

 private:
  asio::io_context io_;
  asio::ip::tcp::socket socket_;
  std::string received_;
};

}  // namespace sandbox
