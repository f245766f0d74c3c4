/*
 * Films chosen render layers with an off-screen camera and puts the result on a RawImage. The
 * manager keeps one camera and one texture for each layer mask. A shower fetches its entry when it
 * awakes, and again from LateUpdate while it has no camera or the texture does not fit the screen.
 * In each late update it then sets the uv rectangle anew, so the image follows its own place on
 * the screen.
 */
#include "ui/parts/render_texture_manager.h"

#include <bit>

#include "engine/graphics/render_texture.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(RenderTextureManager)
DESCRIBED(RenderTextureShower)

namespace {

engine::Ref<RenderTextureManager> g_instance;

}  // namespace

RenderTextureManager* RenderTextureManager::Instance() {
  return g_instance.Get();
}

RenderTextureManager& RenderTextureManager::Create() {
  // The return below relies on Add running Awake, which sets g_instance.
  if (!g_instance) engine::Object::Create("RenderTextureManager").Add<RenderTextureManager>();
  return *g_instance;
}

void RenderTextureManager::Awake() {
  // A second manager takes its whole object away, so the first one and its table stay in charge.
  if (g_instance) {
    Object().Destroy();
    return;
  }
  Object().Persist();
  g_instance = this;
}

RenderToTextureInfo& RenderTextureManager::GetLayerRenderTextureInfo(uint32_t layer, int CopyLayer) {
  RenderToTextureInfo& info = table_[layer];
  info.cullLayer = layer;
  const engine::Vec2 screen = engine::ScreenSize();
  if (!info.texture || info.texture->width != static_cast<int>(screen.x) ||
      info.texture->height != static_cast<int>(screen.y))
    info.texture = engine::MakeRenderTexture(static_cast<int>(screen.x), static_cast<int>(screen.y));
  if (!info.camera) {  // new, or gone with its scene
    // The first camera that draws to the screen and sees CopyLayer is taken; those with a target,
    // like the ones made here, are passed over. The shift binds before the "&": mask 36 and layer
    // 5 give 36 >> 5 = 1, a match.
    const engine::Camera* source = nullptr;
    for (const engine::Camera* camera : engine::Camera::All())
      if (!source && !camera->target && camera->culling_mask >> CopyLayer & 1) source = camera;
    // The entry stays in the table with its texture but no camera, so a later call searches again.
    if (!source) return info;
    engine::Object& object = engine::Object::Create("RenderToTextureCam");
    object.SetPosition(source->Object().Position());
    object.SetRotation(source->Object().Rotation());
    info.camera = object.Add<engine::Camera>([&](engine::Camera& camera) {
      camera.orthographic = source->orthographic;
      camera.size = source->size;
      camera.field_of_view = source->field_of_view;
      camera.near_plane = source->near_plane;
      camera.far_plane = source->far_plane;
      camera.viewport = source->viewport;
      camera.projection = source->projection;
      camera.culling_mask = layer;
      camera.depth = renderDepth;
      camera.clears = true;
      camera.clear_color = engine::Color::Clear;
      camera.target = info.texture;
    });
  }
  // Needed for a camera that was kept: after a change of screen size it would else go on drawing
  // into the old texture.
  info.camera->target = info.texture;
  return info;
}

void RenderTextureShower::Awake() {
  rawImage = Get<engine::RawImage>();
  Bind();
}

void RenderTextureShower::Bind() {
  RenderToTextureInfo& info =
      RenderTextureManager::Create().GetLayerRenderTextureInfo(textureMask, Object().Layer());
  camera_ = info.camera;
  if (rawImage) rawImage->texture = info.texture;
}

void RenderTextureShower::LateUpdate() {
  const auto fits = [](const engine::TexturePtr& texture) {
    return texture && engine::Vec2(texture->width, texture->height) == engine::ScreenSize();
  };
  if (!camera_ || !fits(camera_->target)) Bind();  // no camera saw its layer yet, or the screen has changed
  if (!camera_ || !rawImage || !Object().IsRect()) return;
  // Read anew each time, as another shower with the same mask may have had the texture replaced.
  rawImage->texture = camera_->target;
  const engine::Rect rect = Object().LocalRect();
  // On a screen 1000 wide, corners at 200 and 500 give 0.2 and 0.5, so the uv starts at 0.2 and is
  // 0.3 wide.
  const auto on_screen = [&](engine::Vec2 corner) {
    return engine::Vec2(camera_->WorldToScreen(Object().LocalToWorld(engine::Vec3(corner, 0)))) /
           engine::ScreenSize();
  };
  const engine::Vec2 from = on_screen(rect.min);
  rawImage->uv = {from, on_screen(rect.Max()) - from};
}

engine::Object* RenderTextureShower::CreateObjectForShower(const std::string& path,
                                                           engine::Object* parentTransform) {
  engine::Object* made = AssetBundleManager::Instance().LoadPrefabNotPool(path, parentTransform);
  if (!made || textureMask.bits == 0) return made;
  if (parentTransform) made->ResetLocal();
  // The highest layer of the mask: bits 1010 have width 4, which gives layer 3. An empty mask
  // would give -1, hence the return above.
  ResetGameObjectLayer(made, std::bit_width(textureMask.bits) - 1);
  return made;
}

void RenderTextureShower::ResetGameObjectLayer(engine::Object* root, int layer) {
  if (!root) return;
  // A widget keeps its layer, but its children are still visited.
  if (!root->Get<engine::Graphic>()) root->SetLayer(layer);
  for (engine::Object* child : root->Children()) ResetGameObjectLayer(child, layer);
}

}  // namespace Game
