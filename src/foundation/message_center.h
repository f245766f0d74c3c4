#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeinfo>

#include "engine/core/component.h"
#include "engine/core/describe.h"

namespace Game {

/// What the message bus calls: a method of an object, a function, or a callable that serves an object.
/// Two handlers are equal when they call the same method of the same object; a callable equals only its
/// copies. A handler falls silent when its object (a component or another `Tracked` one) dies.
class MessageHandler {
 public:
  MessageHandler() = default;
  MessageHandler(std::nullptr_t) {}

  /// The payload's values become the method's arguments; a method of one `engine::Args` takes the payload
  /// whole.
  template <class T, class R, class C, class... A>
    requires std::is_base_of_v<C, T>
  MessageHandler(T* target, R (C::*method)(A...))
      : MessageHandler(static_cast<C*>(target), TypeOf(target), OwnerOf(target),
                       engine::MethodInfo("", method)) {}

  template <class T>
  MessageHandler(T* owner, std::function<void(engine::Args)> call)
      : MessageHandler(TypeOf(owner), OwnerOf(owner), std::move(call)) {}

  /// A callable without object, such as a function of the scripts (which equals itself): never removed by
  /// type.
  explicit MessageHandler(std::function<void(engine::Args)> call)
      : MessageHandler(nullptr, {}, std::move(call)) {}
  /// A function without object: never removed by type.
  MessageHandler(void (*function)(engine::Args));

  /// `self` is the object as the class that describes `method` sees it.
  MessageHandler(void* self, const std::type_info* type, engine::Owner owner,
                 const engine::MethodInfo& method);

  explicit operator bool() const { return body_ != nullptr; }
  bool operator==(const MessageHandler& other) const;
  /// For what calls handlers outside of the bus, such as click listeners. Nothing once its object has died.
  void operator()(engine::Args param) const;
  bool OwnerDied() const;
  /// Of the object it serves; none for functions.
  const std::type_info* Type() const;

 private:
  friend class MessageCenter;
  struct Body;
  MessageHandler(const std::type_info* type, engine::Owner owner, std::function<void(engine::Args)> call);

  template <class T>
  static const std::type_info* TypeOf(T* target) {
    return target ? &typeid(*target) : &typeid(T);
  }
  template <class T>
  static engine::Owner OwnerOf(T* target) {
    if constexpr (std::is_base_of_v<engine::Tracked, T>)
      return engine::Owner(target);
    else
      return {};
  }

  std::shared_ptr<const Body> body_;
};

/// The message bus between models and screens. Names are "Class.Event". Handlers run at once, in the order
/// of registration; what they change on the bus acts on the running pass. Main thread only.
///
///   MessageCenter::DispatchMessage(kHoldingsChanged, id, total, added);   // an event of src/model/*_events.h
///   MessageCenter::AddMsgListener(kHoldingsChanged, this, &Shelf::OnHoldingsChanged);
///
/// The EVENTS of a described component are registered before its Awake and go with it. Scripts and tables
/// know events by their names; here these don't compile.
class MessageCenter {
 public:
  using MessageDelegate = MessageHandler;

  /// A handler that is already there moves to the end.
  static MessageHandler AddMsgListener(std::string_view messageType, MessageHandler handler);

  static void DispatchMessage(std::string_view messageType, engine::Args param);
  template <size_t N, class... A>
  static void DispatchMessage(const char (&)[N], const A&...) = delete;
  template <size_t N, class... A>
  static MessageHandler AddMsgListener(const char (&)[N], const A&...) = delete;

  /// What the event carries, or nothing.
  template <class... A>
  static void DispatchMessage(const engine::Event<A...>& event, const std::type_identity_t<A>&... values) {
    const engine::Value param[] = {engine::Value(values)..., {}};
    DispatchMessage(event.name, engine::Args(param, sizeof...(A)));
  }
  template <class... A>
    requires(sizeof...(A) > 0)
  static void DispatchMessage(const engine::Event<A...>& event) {
    DispatchMessage(event.name, engine::Args());
  }
  /// The method takes the first of its values, or all.
  template <class... A, class T, class Method>
  static MessageHandler AddMsgListener(const engine::Event<A...>& event, T* target, Method method) {
    static_assert(engine::Hears<Method, std::tuple<A...>>::Check(),
                  "it does not take what this event carries");
    return AddMsgListener(event.name, MessageHandler(target, method));
  }
  template <class... A>
  static MessageHandler AddMsgListener(const engine::Event<A...>& event,
                                       std::function<void(engine::Args)> call) {
    return AddMsgListener(event.name, MessageHandler(std::move(call)));
  }

  static void RemoveMsgListener(std::string_view messageType, const MessageHandler& handler);
  template <class... A>
  static void RemoveMsgListener(const engine::Event<A...>& event, const MessageHandler& handler) {
    RemoveMsgListener(event.name, handler);
  }
  static void RemoveMsgListener(std::string_view messageType);
  /// Under every name the first handler that serves an object of exactly this type.
  static void RemoveMsgListener(const std::type_info& target);
  static void ClearALLMsgListener();

  /// The EVENTS of a component, as they come by themselves with its Awake. Pooled views rest from them while
  /// they are free.
  static void AddEvents(engine::Component& component);
  static void RemoveEvents(engine::Component& component);

  /// Number of handlers that still serve a living object.
  static size_t Count(std::string_view messageType);

 private:
  using Change = void (*)(std::string_view messageType, const MessageHandler& handler);
  static void EachEvent(void* self, const std::type_info* type, const engine::Owner& owner,
                        const engine::ClassInfo& described, Change change);
};

}  // namespace Game
