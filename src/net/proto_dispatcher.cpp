/*
 * Wraps request bodies in an envelope with a header and a length prefix, and takes received
 * envelopes apart again. Each request gets a uid; an action given with it waits under that uid
 * until a reply carries the same one. A received frame is parsed, checked for an error code,
 * unpacked if compressed, and then passed to the handler, the waiting action and the scripts in
 * that order. The envelope and the unpacking buffer are reused, so a body is valid only while its
 * frame is being dispatched.
 */
#include "net/proto_dispatcher.h"

#include <lz4.h>

#include <algorithm>
#include <chrono>
#include <memory>
#include <stdexcept>

#include "engine/core/log.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "net/frame_cutter.h"
#include "net/login_controller.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "protocol/messages.h"

namespace Game {
namespace {

constexpr int kTooManyRequests = 195002, kTooManyRequests2 = 195003;  // no reason to interrupt the player
constexpr int kLoginExpired = 111401;
constexpr int64_t kMostPerByte = 255;       // an LZ4 block cannot say more with one byte
constexpr int32_t kLongestBody = 16 << 20;  // far beyond any account
constexpr size_t kUsualRoom = 64 << 10, kKeptRoom = 1 << 20;

/// Unique for as long as a reply may come, also across restarts of the client.
int64_t RequestId(int64_t count) {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  const auto now = std::chrono::duration_cast<Ticks>(std::chrono::system_clock::now().time_since_epoch());
  // The low half is the request count, which separates requests of one run even within one tick.
  // The upper half is the low 32 bits of the clock in 100 ns ticks and separates runs; it comes
  // round again after about 429 seconds. The shift is unsigned so that the high bits simply fall
  // away.
  return count | static_cast<int64_t>(static_cast<uint64_t>(now.count()) << 32);
}

}  // namespace

ProtoDispatcher::ProtoDispatcher() : received_(std::make_unique<Protocol::Lv1Msg>()) {}
ProtoDispatcher::~ProtoDispatcher() = default;

std::string ProtoDispatcher::BuildMessage(int messageID, const google::protobuf::MessageLite& body,
                                          ReplyAction action) {
  return LuaBuildMessage(messageID, body.SerializeAsString(), std::move(action));
}

std::string ProtoDispatcher::LuaBuildMessage(int messageID, std::string body, ReplyAction action) {
  Protocol::Lv1Msg envelope;
  Protocol::AddField& head = *envelope.mutable_fields();
  head.set_cmdid(messageID);
  head.set_tm(static_cast<int32_t>(Singleton<TimeTools>::Ref().GetServerTimePb()));
  head.set_uid(RequestId(messageCount_++));
  // Requests without an action leave nothing behind, so their replies find no entry and only the
  // handler and the scripts see them.
  if (action) sendActions_[head.uid()] = std::move(action);
  envelope.set_lv2msg(std::move(body));
  return FrameCutter::Prefix(envelope.ByteSizeLong()) + envelope.SerializeAsString();
}

std::string_view ProtoDispatcher::Decompress(std::string_view block, int32_t size) {
  // The size is a claim made by the frame, so it is checked before memory is reserved for it. A
  // block of 10 bytes may claim at most 255 * 10 + 255 = 2805 bytes; 3000 throws.
  if (size < 0 || size > kLongestBody ||
      size > kMostPerByte * static_cast<int64_t>(block.size()) + kMostPerByte)
    throw std::runtime_error(fmt::format("a body of {} bytes cannot become {}", block.size(), size));
  const auto length = static_cast<size_t>(size);
  // Grows when the body does not fit, and also starts afresh after an unusually large one. A body
  // of 3 MiB gets 3 MiB; the next, of 10 KiB, goes back to 64 KiB, so one big reply does not hold
  // its memory for good.
  if (room_ < length || room_ > kKeptRoom) {
    room_ = std::max(length, kUsualRoom);
    unpacked_ = std::make_unique_for_overwrite<char[]>(room_);
  }
  // LZ4 returns the number of bytes written, or a negative number for a malformed block; a shorter
  // result than announced is refused too.
  if (LZ4_decompress_safe(block.data(), unpacked_.get(), static_cast<int>(block.size()), size) != size)
    throw std::runtime_error("a body that does not decompress");
  return {unpacked_.get(), length};
}

void ProtoDispatcher::RegMessage(int messageID, OnMessage handler) {
  // Both tables are checked because OnDispatch looks here first: a number in both would silence
  // the FromServer handler.
  if (FromServer::Find(messageID) || !messages_.emplace(messageID, std::move(handler)).second)
    throw std::invalid_argument("two handlers for message " + Protocol::MessageName(messageID));
}

bool ProtoDispatcher::OnDispatch(const std::optional<std::string>& payload) {
  if (!payload) {
    engine::LogWarning("Get a empty package! TODO");
    return false;
  }
  int number = 0;
  try {
    if (!received_->ParseFromString(*payload)) throw std::runtime_error("an unreadable frame");
    if (!received_->has_fields()) throw std::runtime_error("a frame without a header");
    const Protocol::AddField& head = received_->fields();
    number = head.cmdid();
    DoOnMainThread::HideNetWorkLoading(number);
    // Taking the entry out here means that a refused or unreadable reply uses up its action as
    // well. The extracted node also outlives ForgetRequests, should a handler close the
    // connection.
    const auto asked = sendActions_.extract(head.uid());  // whatever becomes of the answer
    if (CheckErrorCode(head.errcode())) {
      if (const auto found = refusals_.find(number); found != refusals_.end()) found->second();
      return false;
    }

    // Points into received_, or into unpacked_ after decompression. Handlers must copy what they
    // want to keep beyond this call.
    std::string_view body = received_->lv2msg();
    // For a compressed body, secretkey carries the unpacked size.
    if (head.iszip()) body = Decompress(body, head.secretkey());
    bool handled = false;
    if (const auto found = messages_.find(number); found != messages_.end()) {
      const OnMessage& handler = found->second;  // stays where it is when it registers others
      handled = handler(head, body);
    } else if (const OnMessage* hear = FromServer::Find(number)) {
      handled = (*hear)(head, body);
    }
    // Does not depend on the handler's result: the action and the scripts also get replies for
    // which no handler is registered.
    if (asked) asked.mapped()(head);
    _LuaReceive(number, 0, body);
    return handled;
  } catch (const std::exception& error) {
    // Covers exceptions from handlers and actions too, so one bad frame does not stop the ones
    // after it. If the header could not be read, number is still 0.
    DoOnMainThread::HideNetWorkLoading(number);
    engine::LogError("协议解析异常:{} {}", Protocol::MessageName(number), error.what());
    return false;
  }
}

bool ProtoDispatcher::CheckErrorCode(int code) {
  if (code == 0) return false;
  engine::LogWarning("server error code :{}", code);
  std::string text = LanguageMgr::LanguageErrorCode(code);
  // These codes give at most a passing notice, and none when there is no text for them; they still
  // count as errors, so the frame stops here.
  if (code == kTooManyRequests || code == kTooManyRequests2) {
    if (!text.empty()) Screens::Get().Tell(text);
    return true;
  }
  if (text.empty()) text = fmt::format("Error code {}", code);
  // Other codes open a dialog, with the bare number if there is no text. An expired login must be
  // answered, and the answer clears the login data.
  Screens::Get().Ask({.must_answer = code == kLoginExpired, .words = text, .yes = [code] {
                        if (code == kLoginExpired) Singleton<LoginController>::Ref().ClearData();
                      }});
  return true;
}

void ProtoDispatcher::_LuaReceive(int id, int retCode, std::string_view body) {
  // Looked up again with each message until the scripts provide it, then kept.
  if (!receiveCallback_) receiveCallback_ = LuaManager::Instance().GetFunction("Game.OnReceiveMsg");
  if (!receiveCallback_) return engine::LogError("script: nobody receives message {}", id);
  receiveCallback_(id, retCode, body);
}

}  // namespace Game
