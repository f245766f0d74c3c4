#include "battle/control/stage_view.h"

#include <fmt/format.h>

#include "battle/core/role.h"
#include "engine/core/world.h"
#include "engine/graphics/hit_box.h"
#include "engine/graphics/sprite_renderer.h"

namespace Game {

namespace {

engine::Camera* CameraNamed(std::string_view name) {
  for (engine::Camera* camera : engine::Camera::All())
    if (camera->Object().Name() == name) return camera;
  return nullptr;
}

engine::Object* FightRoot() {
  return engine::World::Get().Find("fightRoot");
}

std::string_view NameOf(PVP::CardType zone) {
  return zone == PVP::CardType::MyAll         ? "MyAllTarget"
         : zone == PVP::CardType::OtherRandom ? "OtherRandomTarget"
                                              : "OtherAllTarget";
}

/// From its beginning, although it may have been shown before.
void Replay(engine::Object* effect) {
  if (!effect) return;
  effect->SetActive(false);
  effect->SetActive(true);
}

}  // namespace

engine::Camera* StageView::SceneCamera() {
  return CameraNamed("SceneCamera");
}
engine::Camera* StageView::UiCamera() {
  return CameraNamed("UICamera");
}

engine::Object* StageView::Place(int pos) {
  const engine::Object* root = FightRoot();
  return root ? root->Find(fmt::format("Place{}", pos)) : nullptr;
}

engine::Object* StageView::TapArea(int pos) {
  const engine::Object* place = Place(pos);
  return place ? place->Find("heroCollider") : nullptr;
}

engine::Object* StageView::Figure(int pos) {
  const engine::Object* place = Place(pos);
  const engine::Object* container = place ? place->Find("container") : nullptr;
  auto* sprite = container ? container->GetBelow<engine::SpriteRenderer>() : nullptr;
  return sprite ? &sprite->Object() : nullptr;
}

void StageView::PlayTargetEnd(int pos) {
  const engine::Object* place = Place(pos);
  Replay(place ? place->FindBelow("UI_Battle_TargetIndicator_End") : nullptr);
}

engine::Object* StageView::Zone(PVP::CardType kind) {
  const engine::Object* root = FightRoot();
  return root ? root->FindBelow(NameOf(kind)) : nullptr;
}

void StageView::PlayZoneEnd(PVP::CardType kind) {
  const engine::Object* root = FightRoot();
  Replay(root ? root->FindBelow(std::string(NameOf(kind)) + "AnimEnd") : nullptr);
}

std::optional<engine::Vec2> StageView::HeadOf(const PVP::RolePtr& role, const engine::Object& rect) {
  const engine::Object* place = role ? Place(role->Pos) : nullptr;
  const engine::Camera* camera = SceneCamera();
  if (!place || !camera) return std::nullopt;
  const auto* box = place->GetBelow<engine::HitBox>(true);
  const engine::Vec3 head =
      box ? box->center + engine::Vec3(0, box->size.y / 2, 0) : engine::Vec3(0, 2.3f, 0);
  const engine::Vec3 screen = camera->WorldToScreen(place->LocalToWorld(head));
  return engine::ScreenToLocal(rect, engine::Vec2(screen), UiCamera());
}

}  // namespace Game
