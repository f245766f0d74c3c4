/*
 * Checks in what order the message bus calls its listeners, what a change made during a dispatch
 * does, and how handlers leave by handler, name, type or destroyed component. Handlers append to
 * one string through g_calls, which each fixture points at its own member, so a whole pass is
 * compared as text. The bus is static and outlives a test, hence the fixture clears it on its way
 * out.
 */
#include "foundation/message_center.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/core/world.h"
#include "foundation/after_event.h"

namespace {

using namespace Game;

std::string* g_calls = nullptr;

/// Notes its calls; the first one of each object runs `once`.
struct Listener {
  std::string name;
  std::function<void()> once = {};
  void OnEvent() {
    *g_calls += name;
    // The function is emptied before it runs, so the change happens in one pass only and the
    // second dispatch shows the list it left.
    if (once) std::exchange(once, nullptr)();
  }
};

constexpr engine::Event<> kEvent{"X.Event"}, kOther{"Y.Event"};
constexpr engine::Event<int, std::string> kStep{"X.Step"};

class MessageCenterTest : public testing::Test {
 protected:
  MessageCenterTest() { g_calls = &calls; }
  ~MessageCenterTest() override { MessageCenter::ClearALLMsgListener(); }
  void Listen(Listener& listener) { MessageCenter::AddMsgListener(kEvent, &listener, &Listener::OnEvent); }
  std::string Dispatch() {
    calls.clear();
    MessageCenter::DispatchMessage(kEvent);
    return calls;
  }
  std::string calls;
  Listener a{"a"}, b{"b"}, c{"c"}, d{"d"};
};

TEST_F(MessageCenterTest, CallsInOrderAndARepeatedHandlerMovesToTheEnd) {
  Listen(a), Listen(b), Listen(a);
  EXPECT_EQ(Dispatch(), "ba");
}

// The expected texts follow from walking the live list by position. From a, b, c, removing a at
// position 0 leaves b, c, and position 1 is now c: "ac". Moving a to the end gives b, c, a, so
// positions 1 and 2 call c and a: "aca". Once the name is removed the pass ends, even if a new
// list exists by then.
TEST_F(MessageCenterTest, ChangesByHandlersCountInTheRunningPass) {
  const auto remove = [](Listener& listener) {
    MessageCenter::RemoveMsgListener(kEvent, {&listener, &Listener::OnEvent});
  };
  struct Case {
    const char* name;
    std::function<void()> change;
    const char* now;
    const char* next;
  };
  const Case cases[] = {
      {"removes itself: the next one is skipped", [&] { remove(a); }, "ac", "bc"},
      {"removes a later one", [&] { remove(b); }, "ac", "ac"},
      {"adds one", [&] { Listen(d); }, "abcd", "abcd"},
      {"moves itself to the end", [&] { Listen(a); }, "aca", "bca"},
      {"removes the name", [] { MessageCenter::RemoveMsgListener(kEvent.name); }, "a", ""},
      {"removes the name and starts a new list",
       [&] {
         MessageCenter::ClearALLMsgListener();
         Listen(d);
       },
       "a", "d"},
  };
  for (const Case& row : cases) {
    MessageCenter::ClearALLMsgListener();
    Listen(a), Listen(b), Listen(c);
    a.once = row.change;
    EXPECT_EQ(Dispatch(), row.now) << row.name;
    EXPECT_EQ(Dispatch(), row.next) << row.name;
  }
}

constexpr engine::Event<> kTold{"X.Told"};
// Made before any fixture, so it finds the text through g_calls when it runs, not when it is made.
const AfterEvent kHeardByModels(kTold, [] { *g_calls += "models"; });

TEST_F(MessageCenterTest, ModelsHearOfItAlsoWhenAScreenFailsAtTheNews) {
  MessageCenter::AddMsgListener(kTold, [](engine::Args) { throw std::runtime_error("no such widget"); });
  EXPECT_THROW(MessageCenter::DispatchMessage(kTold), std::runtime_error);
  EXPECT_EQ(calls, "models");
}

// The first removal takes a from kEvent and a from kOther, leaving b; the second takes b.
TEST_F(MessageCenterTest, RemovalByTypeTakesOneHandlerOfEachName) {
  Listen(a), Listen(b);
  MessageCenter::AddMsgListener(kOther, &a, &Listener::OnEvent);
  MessageCenter::RemoveMsgListener(typeid(Listener));
  EXPECT_EQ(Dispatch(), "b");
  EXPECT_EQ(MessageCenter::Count(kOther.name), 0u);
  MessageCenter::RemoveMsgListener(typeid(Listener));
  EXPECT_EQ(Dispatch(), "");
}

class Panel : public engine::Component {
 public:
  void OnStep(int step, std::string text) { *g_calls += fmt::format("{}{}{} ", Object().Name(), step, text); }
  void OnAll(engine::Args param) { *g_calls += fmt::format("all{} ", param.size()); }

  DESCRIBE(Panel, engine::Component, EVENTS(OnStep, kStep, OnAll, kStep))
};
DESCRIBED(Panel)

TEST_F(MessageCenterTest, EventsOfAComponentComeAndGoWithIt) {
  engine::World world;
  Panel& panel = engine::Object::Create("p").Add<Panel>();
  engine::Object::Create("q").Add<Panel>();
  MessageCenter::DispatchMessage(kStep, 7, "up");
  EXPECT_EQ(std::exchange(calls, ""), "p7up all2 q7up all2 ");
  // Object and method decide whether two handlers are the same, so this one replaces what EVENTS
  // added and the count stays at two for each panel.
  MessageCenter::AddMsgListener(kStep, &panel, &Panel::OnStep);  // the same handler, made anew
  EXPECT_EQ(MessageCenter::Count(kStep.name), 4u);
  panel.Object().DestroyNow();
  // Values that were not sent arrive as 0 and empty text, while the handler taking Args sees size
  // 0.
  MessageCenter::DispatchMessage(kStep);  // none of the values
  EXPECT_EQ(calls, "q0 all0 ");
}

}  // namespace
