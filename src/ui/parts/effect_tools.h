#pragma once

#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/line_renderer.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/ui/image.h"

namespace Game {

/// Tells when the particles of its object are gone, and may hide something then.
class UIParticleSystemEvent : public engine::Component {
 public:
  engine::Ref<engine::Object> Root;
  bool HideOnStopped = false;
  engine::Signal<> OnParticleSystemStoppedEvent;

  void Start() override;

  DESCRIBE(UIParticleSystemEvent, engine::Component, FIELDS(HideOnStopped, OnParticleSystemStoppedEvent),
           OPTIONAL(Root))
};

/// Shows a template of the world inside the interface: in its own stretch of space, through its own camera.
class UI3DEffect : public engine::Component {
 public:
  std::string effectPrefab;  // key of the template; its objects lie on the layer "UI3D"
  float effectGOScale = 0.0035f;
  engine::Vec3 effectOffSet{0};

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;

  static constexpr int kLayer = 8;       // "UI3D"
  inline static int LocalXIndex = 1000;  // of the latest camera

 private:
  engine::Ref<engine::Object> effectGO;
  engine::Ref<engine::Camera> rtCamera;
  engine::Ref<engine::RawImage> rawImage;

  DESCRIBE(UI3DEffect, engine::Component, FIELDS(effectPrefab, effectGOScale, effectOffSet))
};

/// A trail behind its object: one point of the line for each frame of the last `time` seconds.
class TrailEx : public engine::Component {
 public:
  float time = 5;

  void Awake() override;
  void OnEnable() override { Fill(); }
  void LateUpdate() override;

 private:
  size_t PointCount() const { return static_cast<size_t>(time * 60) + 1; }
  engine::Vec3 Place() const;
  void Fill();

  engine::Ref<engine::LineRenderer> lineRenderer_;

  DESCRIBE(TrailEx, engine::Component, FIELDS(time))
};

/// Keeps drawn-out particles flying the right way when a mirrored parent turns them about.
class VfxStretchedBillboardFlip : public engine::Component {
 public:
  void Awake() override;
  void OnEnable() override;

 private:
  void ResetFlip();

  std::vector<engine::Ref<engine::ParticleSystem>> particleSystemRenderers;

  DESCRIBE(VfxStretchedBillboardFlip, engine::Component)
};

/// A sorting order of its own for something of the world.
class MeshRenderSortingOrder : public engine::Component {
 public:
  int SortingOrder = 0;

  void Start() override;

  DESCRIBE(MeshRenderSortingOrder, engine::Component, FIELDS(SortingOrder))
};

/// Starts its owner's timeline after a while; until then the owner is hidden.
class DelayPlay : public engine::Component {
 public:
  float Delay = 0;  // seconds
  engine::Ref<engine::TimelinePlayer> Owner;

  void Awake() override;

  DESCRIBE(DelayPlay, engine::Component, FIELDS(Delay, Owner))
};

}  // namespace Game
