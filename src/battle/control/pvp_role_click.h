#pragma once

#include <string>

#include "battle/core/battle_types.h"
#include "battle/perform/pvp_fight_root.h"
#include "engine/core/component.h"
#include "engine/graphics/camera.h"

namespace Game {

/// Taps on heroes. While a card or a super skill waits for its target, a tap chooses it, and one elsewhere
/// takes the play back. Otherwise it tells about the hero. A tap begins and ends on the same hero.
class PvpRoleClick : public engine::Component {
 public:
  void ShowHeroInfoTipsDialog(const PVP::RolePtr& role);
  /// As if the player had tapped the button on the hero's bar.
  static void OnClickSuperSkill(const PVP::RolePtr& role);

  /// These end a choice without a target.
  static void DoCancelSuperSkill();
  static void DoCancelDirectivitySkill();
  static void DoCancelChooseCard();
  static void ClearChooseCardEffect();

  static bool HasSelectSuperSkill();
  static bool HasDirectivitySkill();
  static bool HasChooseCard();

  void Awake() override { fightRoot = Get<PvpFightRoot>(); }
  void Update() override;

 private:
  void Press(engine::Vec2 screen);
  void Release(engine::Vec2 screen);
  void Tap(const engine::Ray& ray);
  int TouchedAt(const engine::Ray& ray) const;
  PVP::CardType ZoneOn(const engine::Ray& ray) const;
  /// The hero whom the ray hits; `offered`: among those who may be chosen.
  HeroPos* HeroOn(const engine::Ray& ray, bool offered) const;
  static bool IsOnItsButton(const engine::Ray& ray);
  void DoSuperSkillRayHit(const engine::Ray& ray);
  void DoDirectivitySkill(const engine::Ray& ray);
  void DoChooseCardRayHit(const engine::Ray& ray);
  void DoHeroTipsRayHit(const engine::Ray& ray);

  bool down_ = false;        // on the stage, not on a widget
  bool was_asking_ = false;  // for the target of a super skill, in the frame before
  bool takes_back_ = false;  // the play that waits for its target
  int touched_ = 0;          // what the press began on; 0: nothing
  int pointer_ = 0;
  engine::Ref<engine::Object> figure_;  // shrinks under the finger

  engine::Ref<PvpFightRoot> fightRoot;  // on the same object

  DESCRIBE(PvpRoleClick, engine::Component)
};

}  // namespace Game
