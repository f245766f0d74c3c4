/*
 * Adds a click handler bound to an owner, clearing earlier ones first if asked; a null button only
 * gives a warning.
 */
#include "foundation/component_extensions.h"

#include "engine/core/log.h"
#include "engine/ui/button.h"

namespace Game {

void ComponentExtensions::addClickCallback(engine::Button* btn, engine::Owner owner,
                                           std::function<void()> action, bool resetListeners) {
  if (!btn) {
    engine::LogWarning("按钮为空");
    return;
  }
  if (resetListeners) btn->OnClick.Clear();
  btn->OnClick.Add(std::move(owner), std::move(action));
}

}  // namespace Game
