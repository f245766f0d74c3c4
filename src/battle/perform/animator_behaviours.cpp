/*
 * Three components that work on the Animator of their own object and do nothing when there is
 * none. One sets its speed once; the other two subscribe to its state events in Start. The
 * material one remembers what each drawable wore, dresses it in a copy on entry, feeds the copy
 * from the curve each frame and gives the old material back on leaving.
 */
#include "battle/perform/animator_behaviours.h"

#include "battle/core/role.h"
#include "battle/perform/battle_time_scale.h"  // templates name its class
#include "battle/perform/hero_pos.h"
#include "battle/perform/hero_voice_tips_controller.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(AniSpeed)
DESCRIBED(AnimatorControllerAudio)
DESCRIBED(AnimatorControllerMaterial)

void AniSpeed::Start() {
  if (auto* animator = Get<engine::Animator>()) animator->speed = Speed;
}

void AnimatorControllerAudio::Start() {
  if (auto* animator = Get<engine::Animator>())
    animator->OnEnterState.Add(this, [this](const std::string& state) { OnEnterState(state); });
}

void AnimatorControllerAudio::OnEnterState(const std::string& state) const {
  if (AudioClip.empty() || (!State.empty() && state != State)) return;
  const engine::Object* place = &Object();
  // The HeroPos is looked for exactly three parents up, so moving the object within its hierarchy
  // silences it.
  for (int level = 0; level < 3 && place; ++level) place = place->Parent();
  const HeroPos* hero = place ? place->Get<HeroPos>() : nullptr;
  if (hero && hero->bindRole)
    Singleton<HeroVoiceTipsController>::Ref().DoHeroHurtVoice(hero->bindRole->CellId, 0);
}

void AnimatorControllerMaterial::Start() {
  auto* animator = Get<engine::Animator>();
  if (!animator) return;
  const auto mine = [this](const std::string& state) { return State.empty() || state == State; };
  animator->OnEnterState.Add(this, [=, this](const std::string& state) {
    if (mine(state)) OnEnter();
  });
  animator->OnLeaveState.Add(this, [=, this](const std::string& state) {
    if (mine(state)) OnLeave();
  });
}

void AnimatorControllerMaterial::OnEnter() {
  // The list is normally gathered once, on the first entry. Drawables added below later are missed
  // unless IsLookforRendererEveryTime is set.
  if (parts_.empty() || IsLookforRendererEveryTime) {
    parts_.clear();
    for (engine::Drawable* drawable : Object().GetAllBelow<engine::Drawable>(true))
      parts_.push_back({drawable, drawable->material});
  }
  playing_ = true;
  if (!Material) return;
  for (const Part& part : parts_) {
    if (!part.drawable) continue;
    // Each drawable gets a copy of its own, since LateUpdate writes into it and must not change
    // the shared Material.
    auto worn = std::make_shared<engine::Material>(*Material);
    if (part.own) worn->second = part.own->second;  // its own picture stays
    part.drawable->material = std::move(worn);
  }
}

void AnimatorControllerMaterial::LateUpdate() {
  const auto* animator = playing_ ? Get<engine::Animator>() : nullptr;
  if (!animator || !Material) return;
  // With the default straight curve, a state that is half over gives 0.5.
  for (const Part& part : parts_)
    if (part.drawable && part.drawable->material)
      part.drawable->material->params[0].x = Curve.At(animator->NormalizedTime());
}

void AnimatorControllerMaterial::OnLeave() {
  playing_ = false;
  for (const Part& part : parts_)
    if (part.drawable) part.drawable->material = part.own;
}

}  // namespace Game
