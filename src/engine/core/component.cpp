/*
 * Connects components to the world's shared services: routines and delayed calls live in `World`,
 * while enabling goes through the owning object. Delayed calls are told apart by component and
 * name, and a cancelled one is marked in the world's list rather than taken out.
 */
#include "engine/core/component.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"

namespace engine {

void UsedEmpty(const std::type_info& type) {
  int status = 0;
  // The demangled name is allocated with malloc, hence `std::free`. When demangling fails, the raw
  // name is reported.
  const std::unique_ptr<char, void (*)(void*)> name(
      abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
  throw std::logic_error(fmt::format("An empty Ref<{}> was used", name ? name.get() : type.name()));
}

// Written by hand as the root: it has no base, so searches through the bases end here.
const ClassInfo& Component::StaticClass() {
  static const ClassInfo info = [] {
    ClassInfo made;
    made.name = "Component";
    return made;
  }();
  return info;
}

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  // On an inactive object only the flag changes.
  if (!object_ || !object_->Active()) return;
  if (enabled)
    object_->Wake(*this);
  else
    object_->Rest(*this);
}

RoutineHandle Component::Run(Routine routine) {
  return World::Get().Routines.Start(*this, std::move(routine));
}

void Component::Invoke(std::string_view name, float delay, float period, std::function<void()> action,
                       Clock clock) {
  // Has to come before the push, or the new call would be cancelled too.
  CancelInvoke(name);
  World& world = World::Get();
  world.delayed_.push_back({Ref<Component>(*this), std::string(name), clock == Clock::Real,
                            (clock == Clock::Real ? world.Time.real_now : world.Time.now) + delay, period,
                            std::move(action)});
}

void Component::CancelInvoke(std::string_view name) {
  // Marking leaves the other entries in place.
  for (auto& call : World::Get().delayed_)
    if (call.target == this && call.name == name) call.gone = true;
}

bool Component::IsInvoking(std::string_view name) const {
  // Cancelled calls may still be in the list.
  for (const auto& call : World::Get().delayed_)
    if (!call.gone && call.target == this && call.name == name) return true;
  return false;
}

bool Component::Call(std::string_view method, Args args) {
  // Finds inherited methods and bus event methods too.
  const MethodInfo* found = GetClass().FindMethod(method);
  if (!found) {
    LogWarning("{} has no method {}", Describe(*this), method);
    return false;
  }
  return Guard(method, [&] { (*found)(this, args); });
}

std::string Describe(const Component& component) {
  return fmt::format("{} on {}", component.GetClass().name, component.Object().Path());
}

}  // namespace engine
