#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>

#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/evenings/headless_client.h"
#include "sandbox/sandbox.h"
#include "tests/patience.h"

namespace sandbox {

/// A client whose test fails when it gets no answer.
class RawPlayer : public HeadlessClient {
 public:
  using HeadlessClient::HeadlessClient;

  /// The next message of this number; whatever else comes waits for its turn. An empty one, and a failure,
  /// when none comes within seconds.
  template <class Message>
  Message Get(int number, int* errcode = nullptr) {
    const auto end = std::chrono::steady_clock::now() + kPatience;
    do {
      if (const auto found = std::ranges::find(heard, number, &Line::number); found != heard.end()) {
        Message body;
        EXPECT_TRUE(body.ParseFromString(found->body));
        if (errcode) *errcode = found->errcode;
        heard.erase(found);
        return body;
      }
      Listen();
    } while (std::chrono::steady_clock::now() < end && !is_closed);
    ADD_FAILURE() << "no " << number << (is_closed ? ": the connection is closed" : "");
    return {};
  }
  /// Has such a message come?
  bool Heard(int number) {
    Listen();
    return std::ranges::count(heard, number, &Line::number) > 0;
  }
  /// Whatever the server has said by now.
  void Forget() {
    if (!is_closed) Settle();
    heard.clear();
  }

  /// Until the server has worked through all that was said to it, and heard what had to be heard.
  void Settle() {
    for (int i = 0; i < 2; ++i) {
      Send(1001, Protocol::request1001());
      Get<Protocol::response1001>(1001);
    }
  }
};

}  // namespace sandbox
