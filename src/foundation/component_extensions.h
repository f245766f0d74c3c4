#pragma once

#include <functional>
#include <string_view>

#include "engine/core/object.h"

namespace engine {
class Button;
}

namespace Game {

/// Short ways to components and clicks.
namespace ComponentExtensions {

template <class T>
T* componentGet(const engine::Object* current) {
  return current ? current->Get<T>() : nullptr;
}
/// Of the child at this path.
template <class T>
T* componentGet(const engine::Object* current, std::string_view childName) {
  return componentGet<T>(current ? current->Find(childName) : nullptr);
}
/// Of the first object of this name below.
template <class T>
T* subComponentGet(const engine::Object* current, std::string_view childName) {
  return componentGet<T>(current ? current->FindBelow(childName) : nullptr);
}

/// `resetListeners` removes those that code has added before.
void addClickCallback(engine::Button* btn, engine::Owner owner, std::function<void()> action,
                      bool resetListeners);

}  // namespace ComponentExtensions

}  // namespace Game
