#pragma once

#include <vector>

#include "engine/graphics/sprite_renderer.h"
#include "engine/motion/curve.h"
#include "engine/motion/particles.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// An effect that many cards share: each shows its own picture in it (`Thing_10031`) before a burst in the
/// colour of its hero's class. What lies below `Flight` travels to whoever the card is meant for.
class CardEffect : public SelfRecycle {
 public:
  void ShowCard(int card);
  /// Sets out from where the effect is now.
  void FlyTo(engine::Vec3 target);
  bool Flies() const { return static_cast<bool>(Flight); }

  void Update() override;

 private:
  engine::Vec3 PlaceAt(float time) const;
  void Move();

  std::vector<engine::Ref<engine::SpriteRenderer>> Things, Bursts;
  std::vector<engine::Ref<engine::ParticleSystem>> Swarms;
  engine::Ref<engine::Object> Flight;
  engine::Curve Way;        // share of the way, over the seconds
  float Arc = 0;            // how high it rises above the straight way
  engine::Vec3 SetsOut{0};  // from where, seen from who throws it...
  bool FromAbove = false;   // ... or from who it falls on
  bool Aims = false;        // its right side goes first
  engine::Vec3 from_{0}, to_{0};

  DESCRIBE(CardEffect, SelfRecycle, OPTIONAL(Things, Bursts, Swarms, Flight),
           FIELDS(Way, Arc, SetsOut, FromAbove, Aims))
};

}  // namespace Game
