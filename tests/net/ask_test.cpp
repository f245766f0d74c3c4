/*
 * Checks how `AskOnce` and `AskFor` send requests, pass on answers and give up. Handlers made by
 * `Tells` write into `told`, and `Asked` counts what reached the server, so a test can compare
 * what is heard with what was sent.
 */
#include "net/ask.h"

#include <algorithm>
#include <future>
#include <memory>

#include "engine/ui/text.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "tests/login/login_flow.h"
#include "ui/dialogs/toast_manage.h"

namespace Game {
namespace {

/// Somebody who is in, and wants something.
class Asking : public LoginFlow {
 protected:
  static constexpr int kNumber = 1012;
  Asking() {
    LogIn();
    EXPECT_TRUE(UntilTold("in "));
    told.clear();
    wish.set_uuid("maren");
    engine::Settings::SetInt("ServerID", 1);
  }
  ReplyAction Tells(const char* what) {
    return [this, what] { Tell(what); };
  }
  long Asked() { return std::ranges::count(servers.game.Received(), kNumber); }
  bool Toasts(const char* key) {
    const auto* toast = world.FindComponent<GameManaTips>();
    return toast && toast->text->text == LanguageMgr::LanguageUI(key);
  }

  Protocol::request1012 wish;
};

TEST_F(Asking, AHastySecondTapIsNotSentAndTheLatestHears) {
  std::promise<void> answers;
  // Holds up the servers' loop, so that no answer can arrive between the four calls below.
  asio::post(servers.loop.io, [&] { answers.get_future().wait(); });
  AskOnce(wish, Tells("first"));
  AskOnce(wish, Tells("second"));
  AskOnce(wish);
  AskFor(wish, Tells("meant"));
  answers.set_value();
  ASSERT_TRUE(UntilTold("meant "));
  AskOnce(wish, Tells("later"));
  ASSERT_TRUE(UntilTold("later "));
  EXPECT_EQ(told, "second meant later ");
  // "first", "meant" and "later" were sent. "second" only took over the answer to the first, and
  // the call without a handler left it in place.
  EXPECT_EQ(Asked(), 3);
}

TEST_F(Asking, WhatWasRefusedOrLostMayBeAskedAgain) {
  servers.game.Refuse(kNumber, 195003);
  AskOnce(wish, Tells("refused"));
  ASSERT_TRUE(Until([&] { return world.FindComponent<GameManaTips>(); }));
  AskOnce(wish, Tells("granted"));
  ASSERT_TRUE(UntilTold("granted "));

  servers.game.Spoil(kNumber, sandbox::Fault::Close);
  // Captured by the handler, so its use count shows when the handler has been dropped.
  const auto held = std::make_shared<int>();
  AskOnce(wish, [this, held] { Tell("lost"); });
  ASSERT_TRUE(UntilLater([&] { return Toasts("network_5"); })) << "it may not have arrived";
  ASSERT_TRUE(UntilTold("back "));
  AskOnce(wish, Tells("anew"));
  ASSERT_TRUE(UntilTold("anew "));
  EXPECT_EQ(told.find("lost"), told.npos);
  EXPECT_EQ(held.use_count(), 1) << "nothing waits for it";
  EXPECT_EQ(told.find("refused"), told.npos);

  servers.game.CloseAll();
  ASSERT_TRUE(Until([] { return !Singleton<PBNetMgr>::Ref().IsConnected(); }));
  AskFor(wish);
  EXPECT_TRUE(Toasts("network_4")) << "nobody hears it";
  // Refused, granted, lost and anew make 4; the request without a connection was never sent.
  EXPECT_EQ(Asked(), 4);
}

}  // namespace
}  // namespace Game
