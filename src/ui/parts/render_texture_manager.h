#pragma once

#include <map>

#include "engine/graphics/camera.h"
#include "engine/ui/image.h"

namespace Game {

/// What one off-screen camera draws of the chosen render layers.
struct RenderToTextureInfo {
  uint32_t cullLayer = 0;  // mask of the layers
  engine::Ref<engine::Camera> camera;
  engine::TexturePtr texture;
};

/// Draws render layers into textures of the screen's size, one for each mask. Persistent.
class RenderTextureManager : public engine::Component {
 public:
  static constexpr int renderDepth = -3;  // before the usual cameras

  static RenderTextureManager* Instance();
  static RenderTextureManager& Create();

  /// `CopyLayer`: the render layer whose camera is copied, as it stands now. No camera sees it: none.
  RenderToTextureInfo& GetLayerRenderTextureInfo(uint32_t layer, int CopyLayer);

  void Awake() override;

 private:
  std::map<uint32_t, RenderToTextureInfo> table_;

  DESCRIBE(RenderTextureManager, engine::Component)
};

/// Shows the part of such a texture that lies behind its own rectangle, as if the world shone through.
class RenderTextureShower : public engine::Component {
 public:
  engine::LayerMask textureMask = 0;  // the render layers to show

  /// An instance of the template on the shown layers, at the parent's place.
  engine::Object* CreateObjectForShower(const std::string& path, engine::Object* parentTransform);
  /// The object and everything below it, widgets excepted.
  static void ResetGameObjectLayer(engine::Object* root, int layer);

  void Awake() override;
  void LateUpdate() override;

 private:
  void Bind();

  engine::Ref<engine::RawImage> rawImage;
  engine::Ref<engine::Camera> camera_;

  DESCRIBE(RenderTextureShower, engine::Component, FIELDS(textureMask))
};

}  // namespace Game
