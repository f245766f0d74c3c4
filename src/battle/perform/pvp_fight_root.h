#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/core/battle_reconnect_controller.h"
#include "battle/perform/hero_pos.h"
#include "foundation/debug_model.h"

namespace Game {

/// The places of a battle: 0 to 3 mine, 4 to 7 the rival's, and an area for each whole side.
class PvpFightRoot : public engine::Component {
 public:
  static constexpr int MAX_TEAM_HERO_COUNT = PVP::MAX_TEAM_HERO_COUNT;

  /// Puts the heroes of the model on their places.
  void Init();

  /// Moves a tree to another render layer. Widgets ("UI"), and what lies below them, stay as they are.
  static void ChangeLayer(engine::Object* root, int layer);

  /// The mark of a whole side; none for cards that aim at single heroes.
  engine::Object* GetSuperSkillTarget(PVP::CardType ty) const;
  void PlaySuperSkillTargetEnd(PVP::CardType ty) const;

  void SetHerosActive(bool active);

  /// The battle is decided: who still stands there jumps for joy, the public throws paper when I have won.
  void TakeABow(bool iWon);

  /// In rehearsals heroes change places: with the place that they stand on, until the battle is built anew.
  void MovePosition(const std::vector<std::string>& roleuids);
  void MovePosition(HeroPos* heroPos, int index);

  float PositionSpacing = 1.6f;  // between neighbours, where the scene has no places to take it from
  std::vector<engine::Ref<HeroPos>> heroPositions;
  engine::Ref<engine::HitBox> MyAllTarget, MyRandomTarget, OtherAllTarget, OtherRandomTarget;
  engine::Ref<engine::Object> MyAllTargetAnim, MyAllTargetAnimEnd, MyRandomTargetAnim, MyRandomTargetAnimEnd;
  engine::Ref<engine::Object> OtherAllTargetAnim, OtherAllTargetAnimEnd, OtherRandomTargetAnim,
      OtherRandomTargetAnimEnd;

  void Awake() override;
  void Start() override;  // loads the heroes, unless the scene has done so

 private:
  /// As testers have switched it.
  void Refresh(DebugModel::Shown what);
  void PutPlacesHome();
  void SortPlaces();

  bool loaded_ = false;
  std::vector<engine::Vec3> homes_;  // where the template has put the places

  DESCRIBE(PvpFightRoot, engine::Component, FIELDS(PositionSpacing, heroPositions),
           OPTIONAL(MyAllTarget, MyRandomTarget, OtherAllTarget, OtherRandomTarget, MyAllTargetAnim,
                    MyAllTargetAnimEnd, MyRandomTargetAnim, MyRandomTargetAnimEnd, OtherAllTargetAnim,
                    OtherAllTargetAnimEnd, OtherRandomTargetAnim, OtherRandomTargetAnimEnd),
           EVENTS(PutPlacesHome, BattleReconnectController::RebuiltEvent))
};

}  // namespace Game
