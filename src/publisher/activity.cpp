/*
 * Keeps the Activity in use and carries its messages back into the game. Tell posts a message to
 * the main thread, where Deliver finds the object by name and calls the first of its components
 * that has the method.
 */
#include "publisher/activity.h"

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "foundation/do_on_main_thread.h"
#include "publisher/desktop_activity.h"

namespace Game {

namespace {

// A static inside the function exists from the first call on, whatever the order in which other
// globals are set up.
std::shared_ptr<Activity>& InUse() {
  static std::shared_ptr<Activity> activity;
  return activity;
}

void Deliver(const std::string& object, const std::string& method, const std::string& text) {
  if (const engine::Object* target = engine::World::Get().Find(object)) {
    for (engine::Component* component : target->Components()) {
      const engine::MethodInfo* info = component->GetClass().FindMethod(method);
      if (!info) continue;
      const engine::Value argument(text);
      component->Call(method, engine::Args(&argument, 1));
      return;
    }
  }
  engine::LogWarning("Nobody hears {}.{}", object, method);
}

}  // namespace

Activity& Activity::Current() {
  std::shared_ptr<Activity>& activity = InUse();
  // After Use with a null pointer the next call builds a new DesktopActivity here.
  if (!activity) activity = std::make_shared<DesktopActivity>();
  return *activity;
}

void Activity::Use(std::shared_ptr<Activity> activity) {
  InUse() = std::move(activity);
}

void Activity::Tell(std::string object, std::string method, std::string text) {
  // The closure owns the strings, because it runs after Tell has returned.
  DoOnMainThread::Post([object = std::move(object), method = std::move(method), text = std::move(text)] {
    Deliver(object, method, text);
  });
}

}  // namespace Game
