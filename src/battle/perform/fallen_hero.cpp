/*
 * Shows a hero's fall or his lying there, and later his rising, after which the object is
 * recycled. Parts that the template lacks are passed over.
 */
#include "battle/perform/fallen_hero.h"

#include <utility>

#include "engine/core/object.h"
#include "foundation/audio_mgr.h"

namespace Game {

DESCRIBED(FallenHero)

void FallenHero::Fall(const Puppet* hero, engine::SpritePtr face, bool isEnemy, bool lies) {
  if (Figure) {
    Figure->BecomeNobody();  // whoever lay here before
    if (hero) Figure->TakeOver(*hero);
    Figure->Play("Fall");
  }
  if (Packet) Packet->sprite = isEnemy ? TheirSeal : MySeal;
  if (Face) Face->sprite = std::move(face);
  if (Motion) Motion->Play(lies ? "lie" : "fall");
  if (!lies) AudioMgr::PlayEffect("HeroFall");
}

void FallenHero::Rise() {
  const float length = Motion ? Motion->LengthOf("rise") : 0;
  // Without a "rise" animation there is nothing to wait for, and it is recycled at once.
  if (length <= 0) return DoRecycle();
  Motion->Play("rise");
  AudioMgr::PlayEffect("BuffUp");
  Invoke("recycle", length, 0, [this] { DoRecycle(); });
}

void FallenHero::OnRecycle() {
  RecycleAsset::OnRecycle();
  // Otherwise a recycling still pending from Rise could strike the object in its next use.
  CancelInvoke("recycle");
}

}  // namespace Game
