#pragma once

#include <string>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/perform/game_actor.h"
#include "engine/graphics/hit_box.h"
#include "foundation/recycle_asset.h"

namespace Game {

class HeroBar;

/// One of the eight places of a battle, and the hero who stands there: his figure, his bar, the marks under
/// his feet, and what is left of him when he falls. Whoever wants to know where a hero is asks his place
/// (`role->heroPos`, which may be empty).
class HeroPos : public engine::Component {
 public:
  /// Puts the hero here. False when there is no figure for him; the battle goes on without it.
  bool LoadRole(const PVP::RolePtr& role, bool isEnemy);
  /// After a battle has been built anew.
  void ReLoadRole(const PVP::RolePtr& role, bool isEnemy, bool isInBattleScene);
  /// He fell or rose. `isReconnect`: long ago, nobody waits for it.
  void RefreshRoleStatus(PVP::RoleStatus state, bool isReconnect);
  void RefreshRoleBar(const PVP::RolePtr& role);

  /// Puts an effect where its BindInfo says. Bound ones move with the figure.
  void BindFx(RecycleAsset& fxObj, bool IsBindTransform);

  /// A number jumps before his feet; one that follows close behind stands beside the last.
  void ShowNumber(int change, const std::string& hurtState, bool isCrit);
  /// The shield takes a blow, or breaks under it. Only its bar tells how much.
  void ShowShieldHit(bool breaks);

  // Marks under the hero. The first two only in the player's turn.
  void ShowReadyFx1(bool isShow);
  void ShowReadyFx2(bool isShow);
  void ShowReadySuperSkilFx(bool isShow);
  void HideAllFx();
  void ShowRoleSuperSkillReadyFx() {}
  void HideRoleSuperSkillReadyFx() {}
  /// He can be chosen; above everything while it shows.
  void SetHeroTargetEffect(bool isShow, bool isIn = false, float scale = 1, bool isSuperSKill = false);
  void SetHeroTargetEffectForSuperSkill(bool isShow) { SetHeroTargetEffect(isShow); }
  void PlayHeroTargetEnd();  // he has been chosen

  // Where to hold on to him. None while nobody stands here.
  engine::Object* GetHeadBip() const { return HeadBip ? HeadBip.Get() : MarkPointTarget.Get(); }
  engine::Object* GetMiddleBip() const { return MiddleBip ? MiddleBip.Get() : MarkPointTarget.Get(); }
  engine::Object* GetLogicPositon() const { return MarkPointTarget.Get(); }
  engine::Object* GetHeadTarget() const { return Target ? Target.Get() : MarkPointTarget.Get(); }

  void RefreshDebugModelSetting();
  void UpdateShadow();

  /// Pictures of a pose: "..._X0_Idle.png"; `state` from 1 counts special looks, 0 is the ordinary one.
  static std::string PosePath(const std::string& characterPath, GameActor::ActorAction pose, int state = 0);

  engine::Ref<engine::HitBox> heroCollider;  // to be tapped; its first child is the target's mark
  engine::Ref<engine::Object> heroMainTransform;
  engine::Ref<engine::Object> container;  // figure, bar, letter and bubbles
  engine::Ref<GameActor> Actor;
  engine::Ref<RecycleAsset> DeadFxObj;  // lies here while the hero is out of the play
  engine::Ref<engine::Object> shadowRoot;
  engine::Ref<engine::Object> MarkPointTarget;
  engine::Ref<HeroBar> heroBar;
  PVP::RolePtr bindRole;
  engine::Ref<engine::Object> HeadBip, MiddleBip, Target;
  engine::Ref<engine::Object> ReadyFx1, ReadyFx2, ReadySuperSkillFx;
  bool IsEnemy = false;

  void Awake() override;
  void LateUpdate() override;

 private:
  engine::Vec3 Mirrored() const { return {IsEnemy ? -1 : 1, 1, 1}; }
  engine::Object& Stand() const;  // what the figure hangs on
  void LoadRoleFrameSprite();
  void ShowFigure(bool show);
  void ShowTombstone(bool isReconnect);
  void DropTombstone();

  engine::Ref<engine::Object> heroTarget_, heroTargetEnd_;
  std::vector<engine::Ref<engine::Drawable>> heroRendereres_;

  DESCRIBE(HeroPos, engine::Component, FIELDS(heroCollider, container),
           OPTIONAL(heroMainTransform, shadowRoot, Target, ReadyFx1, ReadyFx2, ReadySuperSkillFx))
};

}  // namespace Game
