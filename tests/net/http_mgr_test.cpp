/*
 * Checks what callers and players get from the HTTP manager: the reply, the failure action, an
 * alert, and requests sent again on their own or by the alert's button. A local server echoes the
 * method and the form field "data", and Spoil replaces a given number of its replies. Send writes
 * each outcome into `told`, and Until runs frames until a condition holds, so the tests compare
 * that text, the topmost alert and the number of requests at the server.
 */
#include "net/http_mgr.h"

#include <chrono>

#include "engine/core/log.h"
#include "engine/ui/text.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/tables.h"
#include "sandbox/servers/http_server.h"
#include "tests/ui/stage.h"
#include "ui/dialogs/dialog_extras.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"
#include "ui/stack/game_scene_manager.h"

namespace Game {
namespace {

class Requests : public GameStage {
 protected:
  Requests()
      : host(LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, 3072)),
        server(loop, 0, [](const sandbox::HttpRequest& request) {
          return sandbox::HttpReply{.body = request.method + " " + request.Field("data")};
        }) {
    // Every text is its own key, so an alert can be compared with a key such as "system_8"
    // whatever the language.
    Tables::Language = [](std::string_view key) { return Tables::Text{key, key, key, key}; };
  }
  ~Requests() override {
    // No handler may run while the members are taken down.
    loop.Stop();
    Tables::Language = nullptr;
  }

  std::string Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(server.Port()) + path;
  }
  void Send(bool post, HttpRetry retry = {}) {
    const auto success = [this](const std::string& reply) { told += "[" + reply + "]"; };
    const auto failure = [this] { told += "failed "; };
    if (post)
      http.HttpPost(host.Get(), Url("/asked"), R"({"a":"ü & ="})", success, failure, retry);
    else
      http.HttpGet(host.Get(), Url("/asked"), success, failure, retry);
  }
  /// Frames without game time, until the answer is there.
  template <class F>
  bool Until(F there) {
    return GameStage::Until(there, 0.0001f);
  }
  // Sees an alert only while it is the topmost layer; anything else on top gives an empty text.
  static std::string Alert() {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top && top->LayerType.SameName(LayerType::AlertDialogLayer) ? top->Extras().Get(DialogExtra::kMsg)
                                                                       : "";
  }
  int Asked() const { return server.RequestCount("/asked"); }

  sandbox::Loop loop;
  engine::Ref<BaseLayer> host;
  sandbox::HttpServer server;
  HttpMgr& http = Singleton<HttpMgr>::Ref();
  std::string told;
};

TEST_F(Requests, BringTheReply) {
  Send(true);
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  // The & and = would end the field or split it if the body were not encoded, so the echo shows
  // that it was.
  EXPECT_EQ(told, R"([POST {"a":"ü & ="}])");
  EXPECT_EQ(server.Latest("/asked").headers["content-type"], "application/x-www-form-urlencoded");
  told.clear();
  Send(false);
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(told, "[GET ]");
}

struct FailureCase {
  const char* name;
  bool post;
  HttpRetry retry;
  sandbox::HttpReply reply;
  const char* alert;  // empty: none
  const char* told;
  // Requests after one Send, the first included.
  int sent;
  // Requests that the tap on the button adds.
  int sent_by_button;

  friend void PrintTo(const FailureCase& row, std::ostream* out) { *out << row.name; }
};
class Failures : public Requests, public testing::WithParamInterface<FailureCase> {};

TEST_P(Failures, AreToldAndSentAgain) {
  const FailureCase& row = GetParam();
  // Spoils exactly as many replies as the row expects requests, so the one sent by the button is
  // answered well.
  server.Spoil("/asked", row.reply, row.sent);
  Send(row.post, row.retry);
  if (row.reply.silent) {
    // Waits for the request to arrive before game time runs. After 9 seconds nothing may be told,
    // and after 11 the timeout must have come.
    Until([&] { return Asked() == 1; });
    Step(9, 1);
    EXPECT_EQ(told + Alert(), "");
    Step(2, 1);
  }
  EXPECT_TRUE(Until([&] { return told + Alert() != ""; }));
  EXPECT_EQ(Alert(), row.alert);
  EXPECT_EQ(told, row.told);
  EXPECT_EQ(Asked(), row.sent);
  if (!*row.alert) return;

  told.clear();
  Tap("OkBtn");
  EXPECT_EQ(Alert(), "");
  if (row.sent_by_button)
    EXPECT_TRUE(Until([&] { return !told.empty(); }));
  else
    Step(30);
  // Where the button sends nothing, the 30 frames before this give an unwanted request the chance
  // to show up.
  EXPECT_EQ(Asked(), row.sent + row.sent_by_button);
  EXPECT_EQ(told.find("failed"), std::string::npos);
}

const sandbox::HttpReply kBroken{.status = 503, .body = "sorry"};
const sandbox::HttpReply kSilent{.silent = true};
constexpr const char* kBrokenText = "HTTP status 503,ErrorCode:503";
constexpr const char* kSilentText = "system_8";
// Without names the three flags are onFailure, automatic and repeat. The first row shows that the
// other two do nothing without onFailure: one request and no alert. With automatic there are 1 + 8
// = 9 requests before the alert, and with repeat the button sends once more. The GET rows show the
// alert without calling the failure action.
INSTANTIATE_TEST_SUITE_P(
    HttpMgr, Failures,
    testing::Values(
        FailureCase{"action_only", true, {.automatic = true, .repeat = true}, kBroken, "", "failed ", 1, 0},
        FailureCase{"post_shown", true, {.onFailure = true}, kBroken, kBrokenText, "failed ", 1, 0},
        FailureCase{"get_shown", false, {.onFailure = true}, kBroken, kBrokenText, "", 1, 0},
        FailureCase{"no_answer", true, {.onFailure = true}, kSilent, kSilentText, "failed ", 1, 0},
        FailureCase{"by_the_button", true, {true, false, true}, kBroken, kBrokenText, "failed ", 1, 1},
        FailureCase{"post_eight_more_times", true, {true, true, true}, kBroken, kBrokenText, "failed ", 9, 1},
        FailureCase{"get_eight_more_times", false, {true, true, false}, kBroken, kBrokenText, "", 9, 0}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(Requests, AResentOneFailsWithAnotherAlertAndWithoutItsAction) {
  server.Spoil("/asked", kBroken, 2);
  Send(true, {true, true, true});
  // Ten broken replies are needed in all: nine for the first round and one for the request of the
  // button.
  server.Spoil("/asked", kBroken, 9);
  EXPECT_TRUE(Until([&] { return Alert() != ""; }));
  told.clear();
  Tap("OkBtn");
  EXPECT_EQ(Alert(), "");
  EXPECT_TRUE(Until([&] { return Alert() != ""; }));
  // The failure action ran in the first round and is not called again for the resent request.
  EXPECT_EQ(told, "");
  EXPECT_EQ(Asked(), 10);  // no automatic ones this time
}

TEST_F(Requests, ASuccessClosesOnlyTheirOwnAlert) {
  server.Spoil("/asked", kBroken);
  Send(false, {.onFailure = true});
  EXPECT_TRUE(Until([&] { return Alert() != ""; }));
  Send(false);
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(Alert(), "");

  told.clear();
  // An alert that did not come from a request must survive the next success.
  UITools::ShowAlertBlock("of somebody else");
  Send(false);
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  EXPECT_EQ(Alert(), "of somebody else");
}

TEST_F(Requests, EndWithTheirHost) {
  Send(true);
  // The first request loses its host on the way and must not call back; the second starts with the
  // host already gone and must not be sent.
  host->Object().DestroyNow();
  Send(true);
  http.HttpPostSimple(Url("/asked"), "nobody to run on");
  Step(5);
  const int sent = Asked();
  EXPECT_LE(sent, 1);  // the first may have gone out
  EXPECT_EQ(told, "");
  // HttpPostSimple takes no host and runs on this object, so the same call now reaches the server.
  engine::Object::Create("start").Add<DoOnMainThread>();
  http.HttpPostSimple(Url("/asked"), "{}");
  EXPECT_TRUE(Until([&] { return Asked() == sent + 1; }));
  EXPECT_EQ(server.Latest("/asked").Field("data"), "{}");
}

TEST_F(Requests, ScriptsSendThemToo) {
  AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/lua.bundle");
  LuaManager& scripts = LuaManager::Instance();
  scripts.Init();
  scripts.SetValue("", "host", host.Get());
  scripts.SetValue("", "url", Url("/asked"));
  // The calls use both forms: the first leaves out the failure function and gives the three flags,
  // the second has the function and one flag.
  EXPECT_TRUE(scripts.DoString(R"(
    told = ''
    HttpMgr.Ref():HttpPost(host, url, 'one', function(reply) told = told .. reply end, true, false, false)
    HttpMgr.Ref():HttpPost(host, url .. '2', 'two', function() end, function() told = told .. ' failed' end, false)
  )"));
  server.Spoil("/asked2", kBroken);
  const auto heard = [&] { return scripts.GetValue("", "told").ToText(); };
  // "POST one" has 8 characters and " failed" has 7, so at 15 both have been heard, in whichever
  // order.
  EXPECT_TRUE(Until([&] { return heard().size() >= 15; }));
  EXPECT_NE(heard().find("POST one"), std::string::npos);
  EXPECT_NE(heard().find(" failed"), std::string::npos);
  scripts.Close();
}

}  // namespace
}  // namespace Game
