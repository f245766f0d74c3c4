/*
 * Builds a session of 201 messages, joins their packed frames into one stream and times the way
 * from there to the handlers. A round copies the stream piece by piece into the FrameCutter, whose
 * callback posts each payload to DoOnMainThread. Updating the queue runs the posted work, which
 * gives the payload to the ProtoDispatcher and so to the handlers that Listen has registered. The
 * reference parses uncompressed envelopes of the same messages, which each Frame keeps beside its
 * packed form.
 */
#include <benchmark/benchmark.h>
#include <lz4.h>

#include <algorithm>
#include <cstring>

#include "bench/reference.h"
#include "engine/core/world.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/scripts/lua_manager.h"
#include "net/frame_cutter.h"
#include "net/proto_dispatcher.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

// A session's frames from the stream to their handlers and the scripts, beside what protobuf alone takes to
// parse the same messages and their envelopes.

namespace {

using namespace Game;

constexpr size_t kPacked = 512;  // longer bodies travel compressed

struct Frame {
  int number;
  Protocol::Lv1Msg plain;
  std::string packed;  // as the server sends it, its length in front
};

Frame Make(int number, const google::protobuf::MessageLite& message) {
  Frame frame{number};
  const std::string body = message.SerializeAsString();
  Protocol::AddField& head = *frame.plain.mutable_fields();
  // The number goes into the upper 32 bits and 77 into the lower. It is widened first, because
  // shifting an int by 32 is undefined.
  head.set_uid(int64_t{number} << 32 | 77);
  head.set_cmdid(number);
  head.set_tm(1'790'000'000);
  frame.plain.set_lv2msg(body);
  // Only this copy is changed below; frame.plain keeps the uncompressed body for the reference.
  Protocol::Lv1Msg sent = frame.plain;
  // A body of exactly 512 bytes still goes out plain.
  if (body.size() > kPacked) {
    // Room for the worst case, since LZ4 can make data that doesn't compress slightly longer; the
    // resize then cuts the block to what was written.
    std::string block(LZ4_compressBound(static_cast<int>(body.size())), '\0');
    block.resize(LZ4_compress_default(body.data(), block.data(), static_cast<int>(body.size()),
                                      static_cast<int>(block.size())));
    sent.set_lv2msg(block);
    sent.mutable_fields()->set_iszip(true);
    // This field carries the body's length before compression, which an LZ4 block doesn't record
    // itself.
    sent.mutable_fields()->set_secretkey(static_cast<int>(body.size()));
  }
  // Comes after the fields are set, as the prefix is made from the size of the finished envelope.
  frame.packed = FrameCutter::Prefix(sent.ByteSizeLong()) + sent.SerializeAsString();
  return frame;
}

Protocol::response1002 Login() {
  Protocol::response1002 reply;
  Protocol::Player& player = *reply.mutable_pyr();
  player.mutable_actinfo()->set_nickname("Maren");
  for (int i = 0; i < 60; ++i) {
    Protocol::Role& role = *player.add_roles();
    role.set_roleuid("10001_" + std::to_string(1001 + i));
    role.set_rolecfgid(1001 + i);
    role.set_rolelv(i % 15);
    Protocol::Card& card = *player.add_cards();
    card.set_cardid(1001 + i);
    card.set_star(i * 37);
    player.add_bagitems()->set_itemid(3001 + i);
  }
  return reply;
}

/// A card is played: it leaves the hand, hits, and heroes change.
Protocol::response1112 Turn(int seed) {
  Protocol::response1112 reply;
  for (int i = 0; i < 6; ++i) {
    Protocol::AttributeEvent event;
    // Goes round through 1 to 4: seed 3 gives 4, 1, 2, 3, 4, 1.
    event.set_ty(1 + (seed + i) % 4);
    event.set_skillid("sk_" + std::to_string(seed * 31 + i));
    event.set_skcfgid(100101 + seed % 60);
    event.set_skeffcfgid(200101 + i);
    event.set_atkcell("cell_" + std::to_string(seed % 4));
    event.set_defcell("cell_" + std::to_string(4 + i % 4));
    // Wraps the event with the name of its type, so the list itself doesn't fix what an entry is.
    reply.add_srvevents()->PackFrom(event);
  }
  return reply;
}

// Numbers that nobody else hears.
constexpr int kBeat = 5901, kLogin = 5902, kTurn = 5903;

const std::vector<Frame>& Session() {
  static const std::vector<Frame> frames = [] {
    std::vector<Frame> made = {Make(kLogin, Login())};
    Protocol::response1001 beat;
    beat.set_servertime(1'790'000'000'000);
    // Every fifth message is a beat, starting with i = 0: 40 beats and 160 turns follow the one
    // login.
    for (int i = 0; i < 200; ++i) made.push_back(i % 5 ? Make(kTurn, Turn(i)) : Make(kBeat, beat));
    return made;
  }();
  return frames;
}

template <class Message>
void Listen(ProtoDispatcher& dispatcher, int number) {
  // The handler only marks the parsed message as used, so what is timed is the way to it.
  dispatcher.RegMessage(number,
                        Parsed<Message>([](const Message& message) { benchmark::DoNotOptimize(&message); }));
}

template <class Message>
void Parse(const std::string& body) {
  Message message;
  // A message that fails to parse would falsify the reference, so the program ends instead.
  if (!message.ParseFromString(body)) std::abort();
  benchmark::DoNotOptimize(&message);
}

void ParseByProtobufAlone(const std::vector<std::pair<int, std::string>>& frames) {
  for (const auto& [number, bytes] : frames) {
    Protocol::Lv1Msg envelope;
    if (!envelope.ParseFromString(bytes)) std::abort();
    // Each number stands for one message type, the same pairing that the Listen calls set up for
    // the dispatcher.
    if (number == kBeat) Parse<Protocol::response1001>(envelope.lv2msg());
    if (number == kLogin) Parse<Protocol::response1002>(envelope.lv2msg());
    if (number == kTurn) Parse<Protocol::response1112>(envelope.lv2msg());
  }
}

/// The argument: whether the scripts listen.
void FramesCutAndDispatched(benchmark::State& state) {
  engine::World world;
  DoOnMainThread& queue = engine::Object::Create("queue").Add<DoOnMainThread>();
  if (state.range(0)) {
    LuaManager::Instance().Init();
    LuaManager::Instance().DoString("Game = {OnReceiveMsg = function(id, code, bytes) end}");
  }
  ProtoDispatcher dispatcher;
  Listen<Protocol::response1001>(dispatcher, kBeat);
  Listen<Protocol::response1002>(dispatcher, kLogin);
  Listen<Protocol::response1112>(dispatcher, kTurn);
  std::string stream;
  std::vector<std::pair<int, std::string>> plain;
  for (const Frame& frame : Session()) {
    stream += frame.packed;
    plain.emplace_back(frame.number, frame.plain.SerializeAsString());
  }
  FrameCutter cutter(1 << 20);
  const Reference reference(state, [&] { ParseByProtobufAlone(plain); });
  for (auto _ : state) {
    for (std::string_view rest = stream; !rest.empty();) {
      // The smallest of what is left, what the cutter has room for and 16384. Pieces take no
      // notice of where frames end, so a frame can start in one piece and finish in a later one.
      const size_t count = std::min({rest.size(), cutter.Free().size(), size_t{16384}});
      std::memcpy(cutter.Free().data(), rest.data(), count);
      rest.remove_prefix(count);
      // The cutter learns here how many bytes were just written to Free(), so the copy has to come
      // first.
      cutter.PackMessage(count, [&](std::string payload) {
        // The payload moves into the closure because it is used only when the queue runs, after
        // the callback has returned. The dispatcher is held by reference and outlives the loop.
        DoOnMainThread::Post([&dispatcher, payload = std::optional(std::move(payload))] {
          if (!dispatcher.OnDispatch(payload)) std::abort();
        });
      });
      // Runs what this piece has posted before the next is copied, so the payloads of the whole
      // stream don't pile up.
      queue.Update();
    }
  }
  state.SetItemsProcessed(state.iterations() * static_cast<int64_t>(Session().size()));
}
BENCHMARK(FramesCutAndDispatched)->ArgName("scripts")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
