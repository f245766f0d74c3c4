/*
 * Feeds a dispatcher serialized replies and checks who hears them, and in which order: the handler
 * registered for the number, then the callback left with the request, then the Lua function
 * Game.OnReceiveMsg. Handler and callback write into one string of the fixture, the scripts into a
 * Lua variable, and Receive joins both into one line to compare. Ask has to come before Receive
 * where an answer is expected, because the first reply uses the callback up. The WrongFrames cases
 * spoil a good reply and then show that the same dispatcher still serves the next one.
 */
#include "net/proto_dispatcher.h"

#include <lz4.h>

#include "engine/core/log.h"
#include "foundation/scripts/lua_manager.h"
#include "net/frame_cutter.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

// Global, because the function in kHears captures nothing and so cannot reach a fixture. It
// outlives a test, so whoever compares it clears it first.
std::string heard;
// The unary plus turns the lambda into a plain function pointer. The object exists before a test
// makes its dispatcher, which is why number 9 is already taken there.
const FromServer kHears(
    9, +[](const Protocol::BagItem& item) { heard += std::to_string(item.itemid()) + " "; });

const FromServer kUpsetsAScreen(
    10, +[](const Protocol::BagItem&) { engine::UsedEmpty(typeid(engine::Object)); });

class Dispatch : public GameStage {
 protected:
  Dispatch() {
    LuaManager& scripts = LuaManager::Instance();
    AssetBundleManager::Instance().LoadAssetBundle("assets/hotres/lua.bundle");
    scripts.Init();
    // The stub goes in after Init, so it replaces whatever Init left under that name. It writes
    // number and body without a gap: 7 and "body" become "7body ".
    scripts.DoString(
        "seen = '' function Game.OnReceiveMsg(id, code, body) seen = seen .. id .. body .. ' ' end");
    dispatcher.RegMessage(7, [this](const Protocol::AddField&, std::string_view body) {
      told += "handled " + std::string(body) + " ";
      // Thrown after the trace is written, so a failing handler still shows as "handled bad ".
      if (body == "bad") throw std::runtime_error("cannot read it");
      return true;
    });
  }
  /// A request of this number, and the frame that answers it.
  Protocol::Lv1Msg Ask(int number) {
    // The callback stays in the dispatcher under this number until a reply comes.
    const std::string frame =
        dispatcher.LuaBuildMessage(number, "question", {[this] { told += "answered "; }});
    // The prefix counts what follows it and not its own four bytes: a frame of 30 bytes starts
    // with Prefix(26).
    EXPECT_EQ(frame.substr(0, 4), FrameCutter::Prefix(frame.size() - 4));
    Protocol::Lv1Msg message;
    EXPECT_TRUE(message.ParseFromString(frame.substr(4)));
    EXPECT_EQ(message.fields().cmdid(), number);
    EXPECT_EQ(message.lv2msg(), "question");
    // The request itself becomes the reply: it keeps its header with the number, and only the body
    // is exchanged.
    message.set_lv2msg("body");
    return message;
  }
  std::string Receive(const std::string& payload) {
    told.clear();
    // The stub only appends, so without this a second Receive in one test would show the first
    // one's text again.
    LuaManager::Instance().SetValue("", "seen", "");
    const bool handled = dispatcher.OnDispatch(payload);
    return told + "scripts " + LuaManager::Instance().GetValue("", "seen").ToText() +
           (handled ? "" : "not handled");
  }

  ProtoDispatcher dispatcher;
  std::string told;
};

TEST_F(Dispatch, HandlesThenAnswersThenTellsTheScripts) {
  const std::string reply = Ask(7).SerializeAsString();
  EXPECT_EQ(Receive(reply), "handled body answered scripts 7body ");
  EXPECT_EQ(Receive(reply), "handled body scripts 7body ");  // answered once
  // Nobody is registered for 8, so the dispatch counts as not handled although callback and
  // scripts were both served.
  EXPECT_EQ(Receive(Ask(8).SerializeAsString()), "answered scripts 8body not handled");
  EXPECT_THROW(dispatcher.RegMessage(7, {}), std::invalid_argument);
}

/// Who has asked waits for it.
TEST_F(Dispatch, AnswersAlsoWhenAScreenFailsAtTheNews) {
  Protocol::Lv1Msg reply = Ask(10);
  // Number 10 reads its body as a BagItem, which "body" is not: its first byte announces a field
  // with a length, the second gives 111 bytes, and only two follow. An empty body is a valid item,
  // so the function is reached.
  reply.clear_lv2msg();
  EXPECT_EQ(Receive(reply.SerializeAsString()), "answered scripts 10 ");
}

TEST_F(Dispatch, LetsGoOfWhatWaitsForARefusedRequest) {
  const auto held = std::make_shared<int>();
  Protocol::Lv1Msg refusal;
  refusal.ParseFromString(dispatcher.LuaBuildMessage(7, "", {[held] {}}).substr(4));
  refusal.mutable_fields()->set_errcode(42);
  // One count is the test's own, the other belongs to the callback that waits in the dispatcher.
  EXPECT_EQ(held.use_count(), 2);
  dispatcher.OnDispatch(refusal.SerializeAsString());
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(Dispatch, FunctionsHearTheirMessagesFromTheStart) {
  heard.clear();
  Protocol::BagItem item;
  item.set_itemid(42);
  Protocol::Lv1Msg push;
  push.mutable_fields()->set_cmdid(9);
  push.set_lv2msg(item.SerializeAsString());
  EXPECT_TRUE(dispatcher.OnDispatch(push.SerializeAsString()));
  // A lone byte with its top bit set is an unfinished number, so parsing fails and the function is
  // not called: heard keeps its "42 ".
  push.set_lv2msg("\xff");
  EXPECT_FALSE(dispatcher.OnDispatch(push.SerializeAsString()));
  EXPECT_EQ(heard, "42 ");
  EXPECT_THROW(dispatcher.RegMessage(9, {}), std::invalid_argument);
  EXPECT_EQ(FromServer::Doubled(), std::vector<int>()) << "two functions hear the same message";
}

/// Other functions may be missing: the program has its own way then.
TEST_F(Dispatch, ScriptsThatReceiveNothingAreAnError) {
  LuaManager::Instance().DoString("Game.OnReceiveMsg = nil");
  const engine::LogRecorder log;
  // Looking the function up must stay silent; the one error counted below comes from the dispatch.
  EXPECT_FALSE(LuaManager::Instance().GetFunction("Game.OnReceiveMsg"));
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
  EXPECT_EQ(Receive(Ask(7).SerializeAsString()), "handled body answered scripts ");
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

TEST_F(Dispatch, UnpacksBodies) {
  Protocol::Lv1Msg reply = Ask(7);
  const std::string body(300, 'x');
  std::string packed(LZ4_compressBound(300), '\0');
  // The return value is the number of bytes really used, out of the 317 that the bound allows for
  // 300.
  packed.resize(LZ4_compress_default(body.data(), packed.data(), 300, static_cast<int>(packed.size())));
  reply.set_lv2msg(packed);
  reply.mutable_fields()->set_iszip(true);
  // In a packed reply this field carries the length before packing, which a raw LZ4 block does not
  // record.
  reply.mutable_fields()->set_secretkey(300);
  EXPECT_EQ(Receive(reply.SerializeAsString()), "handled " + body + " answered scripts 7" + body + " ");
}

struct WrongFrame {
  const char* name;
  void (*spoil)(Protocol::Lv1Msg& reply);
  const char* log;
  // The usual outcome: neither handler, callback nor scripts heard anything.
  const char* told = "scripts not handled";
};
class WrongFrames : public Dispatch, public testing::WithParamInterface<WrongFrame> {};

TEST_P(WrongFrames, EndTheirOwnDispatchOnly) {
  const engine::LogRecorder log;
  Protocol::Lv1Msg reply = Ask(7);
  GetParam().spoil(reply);
  EXPECT_EQ(Receive(reply.SerializeAsString()), GetParam().told);
  EXPECT_TRUE(log.Has(GetParam().log));
  // "answered" stands here once, so the callback of the spoiled request does not run along with
  // the new one.
  EXPECT_EQ(Receive(Ask(7).SerializeAsString()), "handled body answered scripts 7body ");
}
// Marks the body as packed without packing it. The size is the caller's claim, and with "body"
// left in place it is a false one.
constexpr auto kZipped = [](Protocol::Lv1Msg& reply, int size) {
  reply.mutable_fields()->set_iszip(true);
  reply.mutable_fields()->set_secretkey(size);
};
/// A sound block that would fill the memory.
void MakeBomb(Protocol::Lv1Msg& reply) {
  // 64 MiB of zeros shrink to roughly 260 KB. The size given below is the true one, so the block
  // would unpack without an error of its own.
  const std::string zeros(64 << 20, '\0');
  std::string packed(LZ4_compressBound(static_cast<int>(zeros.size())), '\0');
  packed.resize(LZ4_compress_default(zeros.data(), packed.data(), static_cast<int>(zeros.size()),
                                     static_cast<int>(packed.size())));
  reply.set_lv2msg(packed);
  kZipped(reply, static_cast<int>(zeros.size()));
}
// In failing_handler the exception ends the dispatch before callback and scripts get their turn,
// unlike a screen that fails at number 10.
INSTANTIATE_TEST_SUITE_P(
    Net, WrongFrames,
    testing::Values(WrongFrame{"error_code", [](auto& reply) { reply.mutable_fields()->set_errcode(42); },
                               "server error code :42"},
                    WrongFrame{"busy", [](auto& reply) { reply.mutable_fields()->set_errcode(195002); },
                               "server error code :195002"},
                    WrongFrame{"no_header", [](auto& reply) { reply.clear_fields(); }, "协议解析异常:"},
                    WrongFrame{"no_block", [](auto& reply) { kZipped(reply, 300); }, "协议解析异常:"},
                    WrongFrame{"negative_size", [](auto& reply) { kZipped(reply, -1); }, "协议解析异常:"},
                    WrongFrame{"impossible_size", [](auto& reply) { kZipped(reply, INT32_MAX); },
                               "协议解析异常:"},
                    WrongFrame{"bomb", &MakeBomb, "cannot become"},
                    WrongFrame{"failing_handler", [](auto& reply) { reply.set_lv2msg("bad"); },
                               "cannot read it", "handled bad scripts not handled"}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(Dispatch, SurvivesGarbage) {
  EXPECT_EQ(Receive(std::string(64, '\xff')), "scripts not handled");
  EXPECT_FALSE(dispatcher.OnDispatch(std::nullopt));
}

}  // namespace
}  // namespace Game
