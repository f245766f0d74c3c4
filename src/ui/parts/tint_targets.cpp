/*
 * Gathers the drawables of one class from an object and paints them in one colour. Collect looks
 * them up once, and Paint then skips those that have gone.
 */
#include "ui/parts/tint_targets.h"

#include <string_view>

namespace Game {

void TintTargets::Collect(const engine::Object& object, Type type, bool with_children) {
  // Indexed by Type, so both must keep the same order: ColorInRawImage is 2 and picks "RawImage".
  static constexpr std::string_view kClasses[] = {"", "Image", "RawImage", "SpriteRenderer", "MeshRenderer"};
  const engine::ClassInfo* wanted = type == ColorOnly ? nullptr : engine::FindClass(kClasses[type]);
  if (!wanted) return;
  std::vector<engine::Ref<engine::Drawable>> found;
  const auto take = [&](engine::Object& one) {
    for (engine::Component* component : one.Components())
      if (component->GetClass().IsA(*wanted)) found.push_back(dynamic_cast<engine::Drawable*>(component));
    return with_children;
  };
  object.EachBelow(take, false);
  // With children, an empty result does clear the old list.
  if (with_children || !found.empty()) drawables_ = std::move(found);
}

void TintTargets::Paint(engine::Color color) const {
  for (const auto& drawable : drawables_)
    if (drawable) drawable->color = color;
}

}  // namespace Game
