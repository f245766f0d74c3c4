/*
 * Joins the socket, whose events arise on other threads, to the dispatcher, which belongs to the
 * main thread. A received frame is posted to the main thread with the number of its connection and
 * dropped there if that number is no longer current; the status itself goes straight to the
 * caller's callback. On the way out the dispatcher builds the frame and remembers the reply
 * action, then the socket sends it. Scripts reach the same object through three functions that are
 * registered during static initialisation.
 */
#include "net/pb_net_mgr.h"

#include <map>

#include "foundation/do_on_main_thread.h"
#include "foundation/scripts/lua_classes.h"
#include "foundation/singleton.h"
#include "net/update_heartbeat.h"

namespace Game {

DESCRIBED(PBNetMgr)

void PBNetMgr::Connect(const std::string& host, int port, OnResult onResult) {
  // Taken before the socket connects, so that frames of the previous connection still queued for
  // the main thread are already out of date.
  const int connection = EndConnection();
  clientSocket_.Connect(host, port,
                        [this, connection, onResult = std::move(onResult)](
                            ClientSocket::EStatus status, std::optional<std::string> payload) {
                          OnNetResult(connection, onResult, status, std::move(payload));
                        });
}

void PBNetMgr::DisConnect() {
  EndConnection();
  clientSocket_.CloseSocket();
}

// Drops the reply actions of the old connection and makes its queued frames stale. If frames
// carrying 4 are waiting and this returns 5, the comparison in OnNetResult discards them.
int PBNetMgr::EndConnection() {
  protoDispatcher_.ForgetRequests();
  return ++connection_;
}

bool PBNetMgr::IsConnected() const {
  return clientSocket_.IsConnected();
}

/// On the thread where the event arose.
void PBNetMgr::OnNetResult(int connection, const OnResult& onResult, ClientSocket::EStatus status,
                           std::optional<std::string> payload) {
  if (status == ClientSocket::EStatus::RECV_END) {
    // Read on the receiving thread, so that the difference taken on the main thread is the time
    // spent in the queue.
    const double came = UpdateHeartbeat::RealClock();
    DoOnMainThread::Post([this, connection, came, payload = std::move(payload)] {
      // Comes before the check of the number: the socket is told of the bytes of a dropped frame
      // too.
      if (payload) clientSocket_.Consumed(payload->size());
      if (connection != connection_) return;  // it has been closed meanwhile
      waited_ = UpdateHeartbeat::RealClock() - came;
      protoDispatcher_.OnDispatch(payload);
      // Waited() therefore has a value only while OnDispatch runs, which is when handlers can ask
      // for it.
      waited_ = 0;
      UpdateHeartbeat::Instance().ResetHeartbeatCount();
    });
  }
  // Runs for RECV_END as well, and does not wait for the posted frame to be handled.
  if (onResult) onResult(status);
}

void PBNetMgr::SendMessage(int messageID, const google::protobuf::MessageLite& body, ReplyAction action,
                           bool showLoading, EnumLoadingStyle loadingStyle) {
  if (showLoading) DoOnMainThread::ShowNetWorkLoading(messageID, static_cast<int>(loadingStyle));
  // The icon is shown under the message number, by which OnDispatch hides it when a frame with
  // that number comes. The action is stored while the frame is built, so it is in place before the
  // reply can arrive.
  clientSocket_.SendMessage(protoDispatcher_.BuildMessage(messageID, body, std::move(action)));
}

void PBNetMgr::LuaSendMessage(int messageID, std::string body, ReplyAction action, bool showLoading,
                              EnumLoadingStyle loadingStyle) {
  if (showLoading) DoOnMainThread::ShowNetWorkLoading(messageID, static_cast<int>(loadingStyle));
  clientSocket_.SendMessage(protoDispatcher_.LuaBuildMessage(messageID, std::move(body), std::move(action)));
}

// ---------------------------------------------------------------- for the scripts

//   local net = PBNetMgr.Ref()
//   net:RegMessage(5001, function(body) ... end)
//   net:LuaSendMessage(1801, pb.encode('Protocol.request1801', {}), function() ... end, true)
//   net:Connect(host, port, function(status) ... end)
namespace {

// A missing argument becomes an empty value, so scripts may leave out trailing ones. Index 0 is
// the object itself, as the scripts call with a colon; their own arguments start at 1.
engine::Value At(engine::Args args, size_t i) {
  return i < args.size() ? args[i] : engine::Value();
}

void SendFromScript(engine::Args args) {
  const auto style = static_cast<PBNetMgr::EnumLoadingStyle>(At(args, 5).ToInt());
  Singleton<PBNetMgr>::Ref().LuaSendMessage(At(args, 1).ToInt(), At(args, 2).ToText(),
                                            At(args, 3).To<std::function<void()>>(), At(args, 4).ToBool(),
                                            style);
}

void ListenFromScript(engine::Args args) {
  // Scripts that have been started anew take the place of the old ones.
  static std::map<int, std::function<void(std::string_view)>> handlers;
  const auto number = static_cast<int>(At(args, 1).ToInt());
  // The dispatcher throws on a second handler for a number, so it gets one lasting function per
  // number. That function looks up the script's handler at each call, which lets a later
  // registration replace it.
  if (!handlers.contains(number))
    Singleton<PBNetMgr>::Ref().Dispatcher().RegMessage(
        number, [number](const Protocol::AddField&, std::string_view body) {
          if (const auto& handler = handlers[number]) handler(body);
          return true;
        });
  handlers[number] = At(args, 2).To<std::function<void(std::string_view)>>();
}

void ConnectFromScript(engine::Args args) {
  static std::function<void(int)> on_status;  // of the latest connection; only the main thread may touch it
  // Set before connecting, so that the first event already finds the new function.
  on_status = At(args, 3).To<std::function<void(int)>>();
  Singleton<PBNetMgr>::Ref().Connect(At(args, 1).ToText(), At(args, 2).ToInt(),
                                     [](ClientSocket::EStatus status) {
                                       // The event may arise on another thread. Only the status is
                                       // captured, and the script function is touched on the main
                                       // thread alone.
                                       DoOnMainThread::Post([status] {
                                         if (on_status) on_status(static_cast<int>(status));
                                       });
                                     });
}

const ScriptSingleton<PBNetMgr> g_for_scripts;
// The variable exists for its initialiser, which adds the functions that take script arguments by
// hand to the class's script interface.
const bool g_entered = [] {
  LuaClasses::AddExtras("PBNetMgr", {{{"Connect", &ConnectFromScript}},
                                     {{"LuaSendMessage", &SendFromScript}},
                                     {{"RegMessage", &ListenFromScript}}});
  return true;
}();

}  // namespace

}  // namespace Game
