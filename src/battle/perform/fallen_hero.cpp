#include "battle/perform/fallen_hero.h"

#include <utility>

#include "engine/core/object.h"

namespace Game {

void FallenHero::Fall(engine::SpritePtr picture, bool lies) {
  if (Folded) Folded->sprite = std::move(picture);
  if (Motion) Motion->Play(lies ? "lie" : "fall");
}

void FallenHero::Rise(engine::Owner owner, std::function<void()> risen) {
  const float length = Motion ? Motion->LengthOf("rise") : 0;
  owner_ = std::move(owner);
  risen_ = std::move(risen);
  if (length <= 0) return Finish();
  Motion->Play("rise");
  Invoke("risen", length, 0, [this] { Finish(); });
}

void FallenHero::Finish() {
  const auto risen = std::exchange(risen_, nullptr);
  const engine::Owner owner = std::exchange(owner_, {});
  DoRecycle();
  if (risen && !owner.Died()) risen();
}

void FallenHero::OnRecycle() {
  RecycleAsset::OnRecycle();
  CancelInvoke("risen");
  risen_ = nullptr;
}

}  // namespace Game
