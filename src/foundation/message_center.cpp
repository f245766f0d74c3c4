/*
 * Keeps an ordered list of handlers for each message name and calls them synchronously when the
 * name is dispatched. Dispatch walks the live list, so handlers may change the registry while it
 * runs; a global pass counter makes removal park handlers until the outermost dispatch ends.
 * Entries whose object has died are skipped, then swept when no pass is running. Described events
 * of components become ordinary handlers through a binder that is set during static
 * initialisation.
 */
#include "foundation/message_center.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "foundation/after_event.h"
#include "foundation/scripts/lua_state.h"

namespace Game {

// Const once built and shared by all copies of a handler, which is what makes copies of any
// callable equal. Either `method` is set and runs on `self`, or `call` is set and `self` stays
// null.
struct MessageHandler::Body {
  void* self = nullptr;
  const std::type_info* type = nullptr;
  engine::Owner owner;
  std::optional<engine::MethodInfo> method;
  std::function<void(engine::Args)> call;  // when there is no method

  void Call(engine::Args param) const {
    if (method)
      (*method)(self, param);
    else
      call(param);
  }
};

MessageHandler::MessageHandler(void* self, const std::type_info* type, engine::Owner owner,
                               const engine::MethodInfo& method)
    : body_(std::make_shared<Body>(Body{self, type, std::move(owner), method, {}})) {}

MessageHandler::MessageHandler(const std::type_info* type, engine::Owner owner,
                               std::function<void(engine::Args)> call)
    : body_(std::make_shared<Body>(Body{nullptr, type, std::move(owner), {}, std::move(call)})) {}

MessageHandler::MessageHandler(void (*function)(engine::Args)) : MessageHandler(nullptr, {}, function) {}

// Two empty handlers are equal, an empty and a filled one are not. Methods compare by object and
// method, so a handler built afresh from the same pair finds the registered one.
bool MessageHandler::operator==(const MessageHandler& other) const {
  if (body_ == other.body_) return true;
  if (!body_ || !other.body_) return false;
  if (body_->method && other.body_->method)
    return body_->self == other.body_->self && *body_->method == *other.body_->method;
  // std::function has no comparison of its own, so the stored target is compared instead. `target`
  // gives null for any other stored type, so two handlers made separately from the same lambda are
  // unequal.
  const auto same = [&]<class F>(std::type_identity<F>) {
    const F* mine = body_->call.target<F>();
    const F* others = other.body_->call.target<F>();
    return mine && others && *mine == *others;
  };
  return same(std::type_identity<void (*)(engine::Args)>()) || same(std::type_identity<LuaFunction>());
}

void MessageHandler::operator()(engine::Args param) const {
  const std::shared_ptr<const Body> body = body_;  // the call may replace this handler
  if (body && !body->owner.Died()) body->Call(param);
}

// False for an empty handler too, so callers that want a usable handler must also test it for
// being empty, as Count does.
bool MessageHandler::OwnerDied() const {
  return body_ && body_->owner.Died();
}

const std::type_info* MessageHandler::Type() const {
  return body_ ? body_->type : nullptr;
}

namespace {

using Handlers = std::vector<MessageHandler>;

// Together with std::equal_to<> this lets `find` take a string_view without building a
// std::string.
struct TextHash {
  using is_transparent = void;
  size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

/// A name is here only while it has handlers. Passes hold their list, since a handler may drop its name.
using Registry = std::unordered_map<std::string, std::shared_ptr<Handlers>, TextHash, std::equal_to<>>;

// Created at the first call and never freed, so static initialisers can register handlers and code
// that runs at program exit still finds a valid registry.
Registry& Messages() {
  static Registry& messages = *new Registry;
  return messages;
}

// Dispatches on the stack. Meanwhile handlers of dead objects keep their places, and removed ones stay alive:
// the one that runs may be among them.
int g_passes = 0;
std::vector<MessageHandler>& Removed() {
  static auto& removed = *new std::vector<MessageHandler>;
  return removed;
}

// Counts by scope, so an exception from a handler lowers the count as well. If a handler of one
// dispatch starts another, the count goes 1, 2, 1, 0, and parked handlers are freed only at 0.
struct Pass {
  Pass() { ++g_passes; }
  ~Pass() {
    if (--g_passes == 0) Removed().clear();
  }
};

void RemoveAll(Handlers& handlers) {
  if (g_passes > 0) std::move(handlers.begin(), handlers.end(), std::back_inserter(Removed()));
  handlers.clear();
}

void RemoveFirst(Handlers& handlers, const auto& fits) {
  const auto found = std::find_if(handlers.begin(), handlers.end(), fits);
  if (found == handlers.end()) return;
  if (g_passes > 0) Removed().push_back(std::move(*found));
  handlers.erase(found);
}

// During a pass this does nothing, since erasing would shift positions under the running loop. The
// dead entries then wait for a later registration or dispatch under the same name.
void RemoveDead(Handlers& handlers) {
  if (g_passes == 0)
    std::erase_if(handlers, [](const MessageHandler& handler) { return handler.OwnerDied(); });
}

}  // namespace

// The returned handler shares its body with the stored one. Keep it to remove a lambda later, as a
// newly built handler would not match.
MessageHandler MessageCenter::AddMsgListener(std::string_view messageType, MessageHandler handler) {
  auto found = Messages().find(messageType);
  if (found == Messages().end()) found = Messages().emplace(messageType, std::make_shared<Handlers>()).first;
  Handlers& handlers = *found->second;
  RemoveDead(handlers);
  // Taking out the equal entry first keeps the list free of duplicates: adding A to [A, B, C]
  // gives [B, C, A].
  RemoveFirst(handlers, [&](const MessageHandler& entry) { return entry == handler; });
  handlers.push_back(handler);
  return handler;
}

void MessageCenter::DispatchMessage(std::string_view messageType, engine::Args param) {
  // Declared first so that it is destroyed last, after the pass has closed and dead entries were
  // swept. It also runs for a name without handlers.
  const struct Afterwards {  // also when a handler throws
    std::string_view event;
    ~Afterwards() { AfterEvent::Run(event); }
  } afterwards{messageType};
  if (const auto found = Messages().find(messageType); found != Messages().end()) {
    // Keeps the list alive if a handler removes the name. If the name is then registered again it
    // gets a new list, and this pass stays with the old one.
    const std::shared_ptr<Handlers> handlers = found->second;
    bool dead = false;
    {
      const Pass pass;
      // The live list, by position: what a handler adds, removes or moves counts in this pass already.
      for (size_t i = 0; i < handlers->size(); ++i) {
        // Points to the body, not to the list entry: an added handler may reallocate the vector,
        // but the body stays where it is.
        const MessageHandler::Body* handler = (*handlers)[i].body_.get();
        if (!handler) continue;
        if (handler->owner.Died())
          dead = true;
        else
          handler->Call(param);
      }
    }
    if (dead) {
      RemoveDead(*handlers);
      // Looked up again because handlers may have erased the entry or caused a rehash, either of
      // which invalidates `found`.
      const auto now = Messages().find(messageType);
      if (now != Messages().end() && now->second->empty()) Messages().erase(now);
    }
  }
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
  RemoveAll(*found->second);
  Messages().erase(found);
}

// The null check on the type passes over functions, which serve no object. Names left without
// handlers are erased in the same sweep.
void MessageCenter::RemoveMsgListener(const std::type_info& target) {
  std::erase_if(Messages(), [&](const auto& entry) {
    RemoveFirst(*entry.second,
                [&](const MessageHandler& handler) { return handler.Type() && *handler.Type() == target; });
    return entry.second->empty();
  });
}

void MessageCenter::ClearALLMsgListener() {
  // Each list is emptied, not just dropped from the map, because a running pass holds its own
  // reference and would go on calling what is left in it.
  for (const auto& [name, handlers] : Messages()) RemoveAll(*handlers);
  Messages().clear();
}

void MessageCenter::EachEvent(void* self, const std::type_info* type, const engine::Owner& owner,
                              const engine::ClassInfo& described, Change change) {
  // Base classes come first, so for an event that both describe, the base's handler is registered
  // ahead of the derived one.
  if (described.base) EachEvent(self, type, owner, *described.base, change);
  for (const engine::EventInfo& row : described.events)
    change(row.event, MessageHandler(self, type, owner, row.method));
}

void MessageCenter::AddEvents(engine::Component& component) {
  EachEvent(&component, &typeid(component), component, component.GetClass(),
            [](std::string_view name, const MessageHandler& handler) { AddMsgListener(name, handler); });
}

// Builds the handlers anew; they match the registered ones because object and method are the same.
void MessageCenter::RemoveEvents(engine::Component& component) {
  EachEvent(&component, &typeid(component), component, component.GetClass(),
            [](std::string_view name, const MessageHandler& handler) { RemoveMsgListener(name, handler); });
}

size_t MessageCenter::Count(std::string_view messageType) {
  const auto found = Messages().find(messageType);
  if (found == Messages().end()) return 0;
  return std::count_if(found->second->begin(), found->second->end(),
                       [](const MessageHandler& handler) { return handler && !handler.OwnerDied(); });
}

// The variable exists only so that its initialiser installs the binder before components are made.
static const bool g_components_listen = [] {
  engine::SetEventBinder(&MessageCenter::AddEvents);
  return true;
}();

}  // namespace Game
