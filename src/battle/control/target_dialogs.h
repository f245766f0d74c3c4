#pragma once

#include <string>
#include <vector>

#include "battle/core/battle_card.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// "On whom?": lies over the darkened battle while the player taps a hero. It only shows; the taps go through
/// it to PvpRoleClick, which closes it.
class TargetDialogLayer : public BaseDialogLayer {
 public:
  void OnExit() override;

 protected:
  using Roles = std::vector<PVP::RolePtr>;

  void Sing();
  void SkillInfoText(const PVP::CardPtr& card);
  /// Shows newcomers whom they may tap.
  void SetSkillTargetTips(PVP::CardType kind, const Roles& targets);

 private:
  void SetMultiTargets(PVP::CardType kind);

  engine::Ref<engine::Text> TextMsg, TextMsg2;  // their words are formats: {0} the card's name, what it does
  engine::Ref<engine::Object> TutorialTarget;   // holds the marks
  engine::Ref<engine::Object> SingleTarget, MyTeamTarget, EnemyTeamTarget;
  engine::Vec2 Offset{0};  // of SingleTarget from the hero's head
  int singing_ = -1;

  DESCRIBE(TargetDialogLayer, BaseDialogLayer,
           FIELDS(TextMsg, TextMsg2, TutorialTarget, SingleTarget, MyTeamTarget, EnemyTeamTarget, Offset))
};

/// For a card that has been let go over the stage.
class DirectivitySkillDialogLayer : public TargetDialogLayer {
 public:
  static constexpr Extra<PVP::CardPtr> kCard{"card"};

  void OnEnter(const IntentPtr& intent) override;
  /// Whatever has closed it: a card that still waits for its target goes back into the hand.
  void OnExit() override;

 private:
  engine::Ref<engine::Image> CardIcon, CardFrame;
  engine::Ref<engine::Text> CardCost;

  DESCRIBE(DirectivitySkillDialogLayer, TargetDialogLayer, OPTIONAL(CardIcon, CardFrame, CardCost))
};

/// For a super skill.
class SuperSkillDialogLayer : public TargetDialogLayer {
 public:
  static constexpr Extra<PVP::RolePtr> kRole{"role"};

  void OnEnter(const IntentPtr& intent) override;
  void OnExit() override;

 private:
  PVP::RolePtr role_;
  engine::Ref<engine::Image> HeroBust;
  engine::Ref<engine::Text> TextHero;  // a format: {0} the hero's name
  engine::Ref<engine::Text> TextWhom;  // whom to tap

  DESCRIBE(SuperSkillDialogLayer, TargetDialogLayer, OPTIONAL(HeroBust, TextHero, TextWhom))
};

}  // namespace Game
