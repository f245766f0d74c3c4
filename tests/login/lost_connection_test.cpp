/*
 * Runs whole logins against sandbox servers that go wrong in a chosen way, and checks that the
 * game ends up playing or back at the login scene. A `Trouble` row arms the servers, and the
 * parameterised suites differ in when they do so: before the login, after the connections were
 * closed, or while the game is already in. The tests follow the flow through the text gathered in
 * `told`, and `PlaysOn` then shows by counting messages that the connection carries traffic again.
 */
#include <algorithm>

#include "tests/login/login_flow.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

using sandbox::Fault;
using sandbox::Sandbox;

/// Something that goes wrong once.
struct Trouble {
  const char* name;
  void (*make)(Sandbox& servers);

  // GoogleTest finds this through argument-dependent lookup, so a failing row is printed by its
  // name and not as raw bytes.
  friend void PrintTo(const Trouble& row, std::ostream* out) { *out << row.name; }
};

// Fault and number are template arguments because `make` is a plain function pointer:
// `&Spoil<Fault::Close, 1002>` fits it without any captured state.
template <Fault fault, int number>
void Spoil(Sandbox& servers) {
  servers.game.Spoil(number, fault);
}
void Web(Sandbox& servers, sandbox::HttpReply reply) {
  servers.centre.http.Spoil("loginWeb", std::move(reply));
}

// At every step of a login.
const auto kTroubles = testing::Values(
    Trouble{"web_refused", [](Sandbox& servers) { Web(servers, {.status = 503, .body = "<html>"}); }},
    Trouble{"web_cut", [](Sandbox& servers) { Web(servers, {.status = 0, .cut_after = 20}); }},
    Trouble{"web_garbage", [](Sandbox& servers) { Web(servers, {.body = "<html>"}); }},
    Trouble{"web_wrong_port",
            [](Sandbox& servers) { Web(servers, {.body = R"({"code":1,"ip":"127.0.0.1","port":1})"}); }},
    Trouble{"closed_at_once", &Spoil<Fault::Close, 0>}, Trouble{"garbage_at_once", &Spoil<Fault::Garbage, 0>},
    Trouble{"no_answer", &Spoil<Fault::Silence, 1002>}, Trouble{"closed", &Spoil<Fault::Close, 1002>},
    Trouble{"cut", &Spoil<Fault::CutFrame, 1002>}, Trouble{"too_long", &Spoil<Fault::TooLongFrame, 1002>},
    Trouble{"negative", &Spoil<Fault::NegativeFrame, 1002>}, Trouble{"garbage", &Spoil<Fault::Garbage, 1002>},
    Trouble{"bad_compression", &Spoil<Fault::BadCompression, 1002>},
    Trouble{"refused", [](Sandbox& servers) { servers.game.Refuse(1002, 195002); }});

class LostConnection : public LoginFlow, public testing::WithParamInterface<Trouble> {
 protected:
  // A running total over all that the game server lists as received, so callers compare two
  // readings.
  int Beats() {
    const std::vector<int> received = servers.game.Received();
    return static_cast<int>(std::count(received.begin(), received.end(), 1001));
  }
  /// Beats go out and are answered, and nothing lies over the game.
  bool PlaysOn() {
    // With 4 beats counted before, the condition can hold from the 7th on, and only in a round
    // where the layer check passes and no reconnect is running.
    const int before = Beats();
    return UntilLater([&] {
      return Beats() >= before + 3 && LayerManager::GetInstance().CheckLeftRootLayer() &&
             !login.IsReconnectIng();
    });
  }
  /// Answers whatever dialog has come up.
  void Confirm() {
    // The dialog needs these steps to finish opening before its button is tapped.
    Step(30);
    Tap("OkBtn");
    Step(2);
  }
};

class OnTheWayIn : public LostConnection {};
TEST_P(OnTheWayIn, TheNextTryLeadsIn) {
  GetParam().make(servers);
  LogIn();
  // Either end will do: the first try failed, or the client got over the trouble by itself.
  ASSERT_TRUE(UntilLater([&] { return told.find("failed") != told.npos || told.find("in ") != told.npos; }));
  // The predicate turns true at its 60th call, so this merely lets time pass for a dialog or a
  // late "in ".
  UntilLater([steps = 60]() mutable { return --steps == 0; });
  if (told.find("in ") == told.npos) {
    const std::string_view trouble = GetParam().name;
    const bool refused = trouble == "web_wrong_port" || trouble == "refused";  // is told by a toast
    // Both sides are booleans, so exactly one must hold: an alert is up, or the row is one of the
    // two that are told by a toast.
    ASSERT_NE(Shows(LayerType::AlertDialogLayer), refused);
    if (!refused) Confirm();
    // The alert of a user centre out of reach sends its request again.
    if (refused || trouble == "web_garbage" || told.find("10000") != told.npos) LogIn();
  }
  EXPECT_TRUE(UntilTold("in ")) << told;
  EXPECT_TRUE(PlaysOn());
}
INSTANTIATE_TEST_SUITE_P(Login, OnTheWayIn, kTroubles, [](const auto& row) { return row.param.name; });

class OnTheWayBack : public LostConnection {};
TEST_P(OnTheWayBack, TheGameRecoversOrReturnsToTheLogin) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  engine::Settings::SetInt("ServerID", 1);
  // Emptied so that the searches below see only what is told after the connections were closed.
  told.clear();
  servers.game.CloseAll();
  GetParam().make(servers);
  // Two ends are accepted: the reconnect succeeds, or it runs out of time and the player is sent
  // to the login, where no beats can be expected.
  ASSERT_TRUE(UntilLater([&] { return told.find("back ") != told.npos || login.IsReconnectTimeOut(); }))
      << told;
  if (login.IsReconnectTimeOut()) {
    ASSERT_TRUE(Shows(LayerType::AlertDialogLayer));
    Confirm();
    ASSERT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
    return;
  }
  EXPECT_TRUE(PlaysOn());
}
INSTANTIATE_TEST_SUITE_P(Login, OnTheWayBack, kTroubles, [](const auto& row) { return row.param.name; });
// Rows for the way back alone. Their own prefix keeps the test names apart from the instantiation
// above.
INSTANTIATE_TEST_SUITE_P(
    LoginForEver, OnTheWayBack,
    testing::Values(Trouble{"web_silent", [](Sandbox& servers) { Web(servers, {.silent = true}); }},
                    Trouble{"gone", [](Sandbox& servers) { servers.game.SetOpen(false); }}),
    [](const auto& row) { return row.param.name; });

TEST_F(LoginFlow, AFrozenAccountCanLeaveTheLobby) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  // Changed on the servers' loop, where requests are answered, and before the close, so that the
  // reconnect already meets the code -2.
  servers.loop.Do([&] { servers.centre.answers.code = -2; });
  servers.game.CloseAll();
  ASSERT_TRUE(UntilLater([] { return Shows(LayerType::AlertDialogLayer); }));
  Step(30);
  Tap("OkBtn");
  Step(2);
  ASSERT_TRUE(Shows(LayerType::EmptyDialogLayer));
  Tap("ReturnButton");
  EXPECT_TRUE(Until([] { return GameSceneManager::GetCurScene() == "Scene_Login"; }));
}

class InTheLobby : public LostConnection {};
TEST_P(InTheLobby, TheGameGoesOnByItself) {
  LogIn();
  ASSERT_TRUE(UntilTold("in "));
  engine::Settings::SetInt("ServerID", 1);
  GetParam().make(servers);
  // The trouble hangs on message 1001, so one has to arrive before there is anything to recover
  // from.
  EXPECT_TRUE(UntilLater([&] { return Beats() > 0; }));
  EXPECT_TRUE(PlaysOn());
}
// Frame faults as in the login suites, but tied to the number that `Beats` counts, so that they
// strike after the login.
INSTANTIATE_TEST_SUITE_P(
    Login, InTheLobby,
    testing::Values(Trouble{"no_answer", &Spoil<Fault::Silence, 1001>},
                    Trouble{"closed", &Spoil<Fault::Close, 1001>},
                    Trouble{"cut", &Spoil<Fault::CutFrame, 1001>},
                    Trouble{"too_long", &Spoil<Fault::TooLongFrame, 1001>},
                    Trouble{"negative", &Spoil<Fault::NegativeFrame, 1001>},
                    Trouble{"garbage", &Spoil<Fault::Garbage, 1001>},
                    Trouble{"bad_compression", &Spoil<Fault::BadCompression, 1001>},
                    Trouble{"refused", [](Sandbox& servers) { servers.game.Refuse(1001, 195002); }}),
    [](const auto& row) { return row.param.name; });

}  // namespace
}  // namespace Game
