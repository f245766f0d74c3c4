/*
 * Small independent components for particles, trails, drawing order and timelines. The largest one
 * films a prefab with a camera of its own into a texture shown by a RawImage; it builds all this
 * when enabled and tears it down when disabled. The trail shifts its points each frame, and the
 * delayed player hides its owner before the timer starts.
 */
#include "ui/parts/effect_tools.h"

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/graphics/render_texture.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(UIParticleSystemEvent)
DESCRIBED(UI3DEffect)
DESCRIBED(TrailEx)
DESCRIBED(VfxStretchedBillboardFlip)
DESCRIBED(MeshRenderSortingOrder)
DESCRIBED(DelayPlay)

void UIParticleSystemEvent::Start() {
  auto* particles = Get<engine::ParticleSystem>();
  if (!particles) return;
  particles->OnStopped.Add(this, [this] {
    // Listeners hear of it before Root is hidden.
    OnParticleSystemStoppedEvent();
    if (HideOnStopped && Root) Root->SetActive(false);
  });
}

// ---------------------------------------------------------------- a piece of the world in the interface

void UI3DEffect::Awake() {
  rawImage = Object().GetOrAdd<engine::RawImage>();
}

void UI3DEffect::OnEnable() {
  AssetBundleManager& assets = AssetBundleManager::Instance();
  rawImage->texture = nullptr;
  if (effectPrefab.empty()) {
    engine::LogWarning("EffectPrefab can't be null");
    return;
  }
  engine::Object& eye = engine::Object::Create("UIEffectCamera");
  const engine::Vec2 size = Object().Size();
  // Sized once per enabling, in whole pixels and at least 1 x 1, as a rectangle may still be
  // empty.
  const engine::TexturePtr texture =
      engine::MakeRenderTexture(std::max(1, static_cast<int>(size.x)), std::max(1, static_cast<int>(size.y)));
  rtCamera = eye.Add<engine::Camera>([&](engine::Camera& camera) {
    camera.size = 1;
    camera.clears = true;
    camera.clear_color = engine::Color::Clear;
    camera.culling_mask = 1u << kLayer;
    camera.target = texture;
  });
  // Shared by all instances and never lowered: the cameras stand at 1010, 1020 and so on, which
  // keeps their prefabs apart.
  LocalXIndex += 10;
  eye.SetLocalPosition({LocalXIndex, 0, 0});
  // Being a child of the camera, the prefab moves with it and is placed 5 in front.
  effectGO = assets.LoadPrefabNotPool(assets.FindPath(effectPrefab), &eye);
  if (effectGO) {
    effectGO->SetLocalPosition(engine::Vec3(0, 0, 5) + effectOffSet);
    effectGO->SetLocalScale(effectGOScale);
  }
  rawImage->texture = texture;
  rawImage->SetEnabled(true);
}

void UI3DEffect::OnDisable() {
  if (effectGO) effectGO->Destroy();
  if (rtCamera) rtCamera->Object().Destroy();
  effectGO = nullptr;
  rtCamera = nullptr;
  if (!rawImage) return;
  rawImage->texture = nullptr;
  rawImage->SetEnabled(false);
}

// ---------------------------------------------------------------- trail

void TrailEx::Awake() {
  lineRenderer_ = Get<engine::LineRenderer>();
}

engine::Vec3 TrailEx::Place() const {
  return lineRenderer_->in_world ? Object().Position() : Object().LocalPosition();
}

void TrailEx::Fill() {
  // All points start at the present place, so no line is drawn from where the object was before. A
  // time of 5 makes 301 points, which last 5 seconds only at 60 frames a second.
  if (lineRenderer_) lineRenderer_->points.assign(PointCount(), Place());
}

void TrailEx::LateUpdate() {
  if (!lineRenderer_) return;
  std::vector<engine::Vec3>& points = lineRenderer_->points;
  if (points.size() != PointCount()) Fill();
  // Copies from the back, since the ranges overlap. There must be at least one point.
  std::move_backward(points.begin(), points.end() - 1, points.end());  // the newest one comes first
  points.front() = Place();
}

// ---------------------------------------------------------------- mirrored particles, order

void VfxStretchedBillboardFlip::Awake() {
  for (engine::ParticleSystem* particles : Object().GetAllBelow<engine::ParticleSystem>())
    particleSystemRenderers.emplace_back(particles);
}

void VfxStretchedBillboardFlip::OnEnable() {
  Invoke("ResetFlip", 0.02f, 0, [this] { ResetFlip(); });
}

void VfxStretchedBillboardFlip::ResetFlip() {
  const float side = Object().LocalScale().x < 0 ? -1 : 1;
  for (const auto& particles : particleSystemRenderers) {
    if (!particles || particles->trail <= 0) continue;
    engine::Vec3 scale = particles->Object().LocalScale();
    // Taking the absolute value first makes repeated runs harmless: under a parent at -1, both 2
    // and -2 end as -2.
    scale.x = std::abs(scale.x) * side;
    particles->Object().SetLocalScale(scale);
  }
}

void MeshRenderSortingOrder::Start() {
  if (auto* drawn = Get<engine::Drawable>()) drawn->sorting_order = SortingOrder;
}

// ---------------------------------------------------------------- late timeline

void DelayPlay::Awake() {
  if (!Owner) return;
  Owner->Stop();
  Owner->Object().SetActive(false);
  Invoke("DelayRun", Delay, 0, [this] {
    // The owner may have been destroyed during the wait.
    if (!Owner) return;
    Owner->Object().SetActive(true);
    Owner->Play();
  });
}

}  // namespace Game
