#include "battle/perform/fallen_hero.h"

#include <utility>

#include "engine/core/object.h"
#include "foundation/audio_mgr.h"

namespace Game {

DESCRIBED(FallenHero)

namespace {
constexpr float kDustSettles = 0.6f;  // seconds after he stands again
}

void FallenHero::Fall(engine::SpritePtr picture, bool isEnemy, bool lies) {
  if (Folded) Folded->sprite = std::move(picture);
  if (Packet) Packet->sprite = isEnemy ? TheirSeal : MySeal;
  if (Motion) Motion->Play(lies ? "lie" : "fall");
  if (!lies) AudioMgr::PlayEffect("HeroFall");
}

void FallenHero::Rise(engine::Owner owner, std::function<void()> risen) {
  const float length = Motion ? Motion->LengthOf("rise") : 0;
  owner_ = std::move(owner);
  risen_ = std::move(risen);
  if (length <= 0) return Finish();
  Motion->Play("rise");
  AudioMgr::PlayEffect("BuffUp");
  Invoke("risen", length, 0, [this] { Finish(); });
}

void FallenHero::Finish() {
  const auto risen = std::exchange(risen_, nullptr);
  const engine::Owner owner = std::exchange(owner_, {});
  Invoke("recycle", kDustSettles, 0, [this] { DoRecycle(); });
  if (risen && !owner.Died()) risen();
}

void FallenHero::OnRecycle() {
  RecycleAsset::OnRecycle();
  CancelInvoke("risen");
  CancelInvoke("recycle");
  risen_ = nullptr;
}

}  // namespace Game
