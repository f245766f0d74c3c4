// Heroes on the stage, at rest and in motion, for `--shot` and `--frames`.

#include "app/battle_samples.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/role.h"
#include "battle/perform/pvp_fight_root.h"
#include "battle/view/hero_bar.h"
#include "battle/view/hero_panel_buff.h"
#include "engine/core/world.h"
#include "foundation/singleton.h"

namespace Game {

namespace {

// Null while the world has no object named fightRoot.
PvpFightRoot* FightRoot() {
  const engine::Object* root = engine::World::Get().Find("fightRoot");
  return root ? root->Get<PvpFightRoot>() : nullptr;
}

// Checks neither the root nor the index, so it may be used only after BeginSampleBattle has set up
// the stage.
HeroPos& Place(size_t index) { return *FightRoot()->heroPositions[index]; }

/// Eight heroes with what a battle does to them.
void Stand() {
  // No cards in my hand, as these pictures are about the heroes.
  BeginSampleBattle(0);
  FightRoot()->Init();
  const auto carry = [](size_t place, int id, int stacks, const std::string& value = "") {
    // A place without a hero bar is passed over, so a buff listed for it simply does not appear.
    if (Place(place).heroBar) Place(place).heroBar->heroPanelBuff->AddBuff(id, stacks, 2, value);
  };
  carry(0, 504, 1);
  carry(0, 501, 2);
  carry(1, 511, 1);
  carry(3, 509, 3);
  carry(4, 508, 2);
  carry(4, 2003, 1);
  carry(6, 502, 1);
}

// Wraps a sample so that it builds its own battle when it is called, not when the map is made.
// What one picture changes is therefore set up anew for the next.
std::function<void()> With(std::function<void()> then) {
  return [then = std::move(then)] {
    Stand();
    // One frame passes before the action, so that it starts from heroes who already stand.
    engine::World::Get().Step(1 / 60.f);
    then();
  };
}

}  // namespace

std::map<std::string, std::function<void()>> HeroSamples() {
  return {
      {"battle.heroes", With([] {
         Place(0).ReadyFx1->SetActive(true);
         Place(4).SetHeroTargetEffect(true);
       })},
      {"battle.attack", With([] { Place(0).Actor->PlayAction(GameActor::Atk, true); })},
      {"battle.cast", With([] { Place(0).Actor->PlayAction(GameActor::Cast, true); })},
      {"battle.hit", With([] { Place(4).Actor->PlayAction(GameActor::Hit, true); })},
      {"battle.heavy", With([] { Place(4).Actor->PlayHeavyHit(); })},
  };
}

}  // namespace Game
