#pragma once

#include "battle/core/battle_events.h"
#include "battle/core/battle_types.h"
#include "battle/view/anger_bar.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"

namespace PVP {
struct StateEventInfo;
}

namespace Game {

/// The button on a hero's bar that casts the super skill: there in the player's turn, while the hero's anger
/// is full.
class SuperSkillTap : public engine::Component {
 public:
  /// The bar calls these.
  void Init(const PVP::RolePtr& role, AngerBar* heroBarMp);
  void MaskTapButton(bool isDie);
  void EnableSuperSkillButton(bool enable);

  /// At the beginning of a turn.
  void RefreshTurn();
  static void RefreshTurnOfAll();

  const engine::Object& Button() const { return BtnSuperSkill->Object(); }
  void OnClickSuperSkill();
  /// Asks on whom. The heroes who may be chosen stand out of the darkened battle.
  static void ShowSelectTarget(const PVP::RolePtr& role);
  /// The refusal that the player reads; with the sound of an error, or silently.
  static void Refuse(const char* text, bool sound);

  void OnDestroy() override;

 private:
  void OnUpdateAnger(const PVP::RolePtr& role);
  void OnUpdateRoleStatus(const PVP::RolePtr& role);
  void OnUpdateBuff(const PVP::StateEventInfo* event, const PVP::StatePtr& state);

  bool IsMine() const;
  bool IsFull() const;
  bool CheckButtonAll() const;
  bool CheckButton();
  void CheckRoleAnger();
  void ShowAnger();
  void ShowButton(bool show);

  engine::Ref<engine::Button> BtnSuperSkill;
  engine::Ref<engine::Animator> ForbidAnim;  // a lock that shakes its head
  engine::Ref<AngerBar> bar_;
  PVP::RolePtr role_;
  bool can_cast_ = true;

  DESCRIBE(SuperSkillTap, engine::Component, FIELDS(BtnSuperSkill, ForbidAnim), METHODS(OnClickSuperSkill),
           EVENTS(OnUpdateAnger, PVP::RoleEvent::UpdateAngerEvent, OnUpdateRoleStatus,
                  PVP::RoleEvent::UpdateRoleStatus, OnUpdateBuff, PVP::RoleEvent::UpdateBuffEvent))
};

}  // namespace Game
