#pragma once

#include "battle/perform/puppet.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "foundation/recycle_asset.h"

namespace Game {

/// What lies on the stage for a hero who is out of the play: his knees give, he folds up and is sealed, until
/// somebody opens him again. The monument that a player has chosen is a template with this on it.
class FallenHero : public RecycleAsset {
 public:
  /// From the pose in which he stood. `face` is the stamp on his letter. `lies`: he fell long ago.
  void Fall(const Puppet* hero, engine::SpritePtr face, bool isEnemy, bool lies);
  /// He stands there again: the dust settles, and it goes back to its pool.
  void Rise();

  void OnRecycle() override;

 private:
  engine::SpritePtr MySeal, TheirSeal;
  engine::Ref<engine::SpriteRenderer> Packet, Face;
  engine::Ref<Puppet> Figure;
  engine::Ref<engine::Animator> Motion;

  DESCRIBE(FallenHero, RecycleAsset, FIELDS(MySeal, TheirSeal), OPTIONAL(Packet, Face, Figure, Motion))
};

}  // namespace Game
