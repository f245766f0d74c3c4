/*
 * Sends requests under the number in their type name and keeps track of purchases that still wait
 * for an answer. AskFor notes a wish that only watches the action, while the reply callback owns
 * it, so the wish expires together with the callback. AskOnce searches the wishes for the same
 * request and, if it finds one, exchanges the action instead of sending again.
 */
#include "net/ask.h"

#include <google/protobuf/message_lite.h>

#include <algorithm>
#include <charconv>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/world.h"
#include "foundation/after_event.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "net/connection_events.h"
#include "net/pb_net_mgr.h"

namespace Game {

void Ask(const google::protobuf::MessageLite& request, ReplyAction action, Loading loading) {
  const std::string type = request.GetTypeName();
  int number = 0;  // of Protocol.request1712
  // Reads from the first digit to the end of the number, so the type name must contain one.
  std::from_chars(type.data() + type.find_first_of("0123456789"), type.data() + type.size(), number);
  using Style = PBNetMgr::EnumLoadingStyle;
  Singleton<PBNetMgr>::Ref().SendMessage(
      number, request, std::move(action), loading != Loading::None,
      loading == Loading::LightIcon ? Style::WeakNetWorkLoading : Style::CommonLoading);
}

namespace {

/// What the player wants and has no answer to.
struct Wish {
  std::string request;
  std::weak_ptr<ReplyAction> action;  // goes with an answer, a refusal, or the connection
  double since;
};
std::vector<Wish> wishes;

void ForgetOldWishes() {
  constexpr double kAnswerTakes = 10;  // seconds, at most; the server has kept silent then
  std::erase_if(wishes, [](const Wish& wish) {
    return wish.action.expired() || engine::World::Get().Time.real_now - wish.since > kAnswerTakes;
  });
}

std::string BytesOf(const google::protobuf::MessageLite& request) {
  // The type name goes in front because requests of different types can have the same bytes, for
  // instance when both are empty.
  return request.GetTypeName() + request.SerializeAsString();
}

void TellWhoWishes(std::string_view text) {
  Screens::Get().Tell(LanguageMgr::LanguageUI(text));
}

const AfterEvent kWishesAreLost(kConnectionLost, [] {
  // Answered wishes are dropped first, or the player would be told of a loss that did not happen.
  ForgetOldWishes();
  if (!wishes.empty()) TellWhoWishes("network_5");
  wishes.clear();
});

}  // namespace

void AskFor(const google::protobuf::MessageLite& request, ReplyAction action, Loading loading) {
  if (!Singleton<PBNetMgr>::Ref().IsConnected()) return TellWhoWishes("network_4");
  ForgetOldWishes();
  auto waits = std::make_shared<ReplyAction>(std::move(action));
  wishes.push_back({BytesOf(request), waits, engine::World::Get().Time.real_now});
  Ask(
      request,
      [waits = std::move(waits)](const Protocol::AddField& head) mutable {
        // Emptying `waits` expires the wish before the action runs; otherwise AskOnce would take a
        // repeated request for one still open.
        const ReplyAction answered = std::move(*std::exchange(waits, nullptr));  // it may ask the same again
        answered(head);
      },
      loading);
}

void AskOnce(const google::protobuf::MessageLite& request, ReplyAction action) {
  ForgetOldWishes();
  const auto before = std::ranges::find(wishes, BytesOf(request), &Wish::request);
  if (before == wishes.end()) return AskFor(request, std::move(action));
  // ForgetOldWishes has just removed the expired entries, so the lock finds an action. An empty
  // new action leaves the first one in place.
  if (action) *before->action.lock() = std::move(action);
}

}  // namespace Game
