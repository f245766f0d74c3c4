#include "foundation/message_center.h"

#include <algorithm>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "foundation/lua_state.h"

namespace Game {

struct MessageHandler::Body {
  void* self = nullptr;
  const std::type_info* type = nullptr;
  engine::Owner owner;
  std::optional<engine::MethodInfo> method;
  std::function<void(engine::Args)> call;  // when there is no method
};

MessageHandler::MessageHandler(void* self, const std::type_info* type, engine::Owner owner,
                               const engine::MethodInfo& method)
    : body_(std::make_shared<Body>(Body{self, type, std::move(owner), method, {}})) {}

MessageHandler::MessageHandler(const std::type_info* type, engine::Owner owner,
                               std::function<void(engine::Args)> call)
    : body_(std::make_shared<Body>(Body{nullptr, type, std::move(owner), {}, std::move(call)})) {}

MessageHandler::MessageHandler(void (*function)(engine::Args)) : MessageHandler(nullptr, {}, function) {}

bool MessageHandler::operator==(const MessageHandler& other) const {
  if (body_ == other.body_) return true;
  if (!body_ || !other.body_) return false;
  if (body_->method && other.body_->method)
    return body_->self == other.body_->self && *body_->method == *other.body_->method;
  const auto same = [&]<class F>(std::type_identity<F>) {
    const F* mine = body_->call.target<F>();
    const F* others = other.body_->call.target<F>();
    return mine && others && *mine == *others;
  };
  return same(std::type_identity<void (*)(engine::Args)>()) || same(std::type_identity<LuaFunction>());
}

void MessageHandler::operator()(engine::Args param) const {
  if (body_->method)
    (*body_->method)(body_->self, param);
  else
    body_->call(param);
}

bool MessageHandler::OwnerDied() const {
  return body_ && body_->owner.Died();
}

const std::type_info* MessageHandler::Type() const {
  return body_ ? body_->type : nullptr;
}

namespace {

using Handlers = std::vector<MessageHandler>;

struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

/// A name is here only while it has handlers. Passes hold their list, since a handler may drop its name.
using Registry = std::unordered_map<std::string, std::shared_ptr<Handlers>, TextHash, std::equal_to<>>;

Registry& Messages() {
  static Registry& messages = *new Registry;
  return messages;
}

int g_passes = 0;  // dispatches on the stack: meanwhile handlers of dead objects keep their places

void RemoveDead(Handlers& handlers) {
  if (g_passes == 0)
    std::erase_if(handlers, [](const MessageHandler& handler) { return handler.OwnerDied(); });
}

bool RemoveFirst(Handlers& handlers, const auto& fits) {
  const auto found = std::find_if(handlers.begin(), handlers.end(), fits);
  if (found == handlers.end()) return false;
  handlers.erase(found);
  return true;
}

}  // namespace

MessageHandler MessageCenter::AddMsgListener(std::string_view messageType, MessageHandler handler) {
  auto found = Messages().find(messageType);
  if (found == Messages().end()) found = Messages().emplace(messageType, std::make_shared<Handlers>()).first;
  Handlers& handlers = *found->second;
  RemoveDead(handlers);
  std::erase(handlers, handler);
  handlers.push_back(handler);
  return handler;
}

void MessageCenter::DispatchMessage(std::string_view messageType, engine::Args param) {
  const auto found = Messages().find(messageType);
  if (found == Messages().end()) return;
  const std::shared_ptr<Handlers> handlers = found->second;
  bool dead = false;
  {
    struct Pass {
      Pass() { ++g_passes; }
      ~Pass() { --g_passes; }
    } pass;
    // The live list, by position: what a handler adds, removes or moves counts in this pass already.
    for (size_t i = 0; i < handlers->size(); ++i) {
      const MessageHandler handler = (*handlers)[i];
      if (!handler) continue;
      if (handler.OwnerDied())
        dead = true;
      else
        handler(param);
    }
  }
  if (!dead) return;
  RemoveDead(*handlers);
  const auto now = Messages().find(messageType);
  if (now != Messages().end() && now->second->empty()) Messages().erase(now);
}

void MessageCenter::RemoveMsgListener(std::string_view messageType, const MessageHandler& handler) {
  const auto found = Messages().find(messageType);
  if (found == Messages().end()) return;
  RemoveFirst(*found->second, [&](const MessageHandler& entry) { return entry == handler; });
  if (found->second->empty()) Messages().erase(found);
}

void MessageCenter::RemoveMsgListener(std::string_view messageType) {
  const auto found = Messages().find(messageType);
  if (found == Messages().end()) return;
  found->second->clear();
  Messages().erase(found);
}

void MessageCenter::RemoveMsgListener(const std::type_info& target) {
  std::erase_if(Messages(), [&](const auto& entry) {
    RemoveFirst(*entry.second,
                [&](const MessageHandler& handler) { return handler.Type() && *handler.Type() == target; });
    return entry.second->empty();
  });
}

void MessageCenter::ClearALLMsgListener() {
  for (const auto& [name, handlers] : Messages()) handlers->clear();
  Messages().clear();
}

void MessageCenter::AddEvents(void* self, const std::type_info* type, const engine::Owner& owner,
                              const engine::ClassInfo& described) {
  if (described.base) AddEvents(self, type, owner, *described.base);
  for (const engine::EventInfo& row : described.events)
    AddMsgListener(row.event, MessageHandler(self, type, owner, row.method));
}

size_t MessageCenter::Count(std::string_view messageType) {
  const auto found = Messages().find(messageType);
  if (found == Messages().end()) return 0;
  return std::count_if(found->second->begin(), found->second->end(),
                       [](const MessageHandler& handler) { return handler && !handler.OwnerDied(); });
}

/// Enters the events of every component, as the engine asks.
struct BusOfComponents {
  BusOfComponents() {
    engine::SetEventBinder([](engine::Component& component) {
      MessageCenter::AddEvents(&component, &typeid(component), engine::Owner(component),
                               component.GetClass());
    });
  }
};
static const BusOfComponents g_bus_of_components;

}  // namespace Game
