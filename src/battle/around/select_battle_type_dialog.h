#pragma once

#include <functional>
#include <string>

#include "battle/core/battle_types.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "foundation/extra.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// Which kind of battle shall it be? Asked by whoever challenges a friend, answers a challenge from the
/// moments, or has met somebody by password.
class SelectBattleTypeDialog : public BaseDialogLayer {
 public:
  /// Hears the kind (PVP::BattleType), the friend's id and name.
  using Action = std::function<void(int, int, std::string)>;

  static constexpr Extra<Action> kAction{"action"};
  static constexpr Extra<int> kId{"id"};              // the friend's
  static constexpr Extra<std::string> kName{"name"};  // the same
  static constexpr Extra<bool> kPswbattle{"pswbattle"};
  static constexpr Extra<bool> kIsMoment{"isMoment"};

  void OnEnter(const IntentPtr& intent) override;

  void OnClickTraining() { Choose(PVP::BattleType::PVPFriend, PVP::BattleType::Psw_FairVs); }
  void OnClickStandard() { Choose(PVP::BattleType::UnlimitVs, PVP::BattleType::Psw_UnlimitVs); }
  void OnClickRanking() { Choose(PVP::BattleType::ArenaVs, PVP::BattleType::Psw_ArenaVs); }
  void OnClickRanking2() { Choose(PVP::BattleType::Arena2Vs, PVP::BattleType::Psw_Arena2Vs); }
  void OnClose() { CloseSelf(); }

 private:
  void Choose(PVP::BattleType with_friend, PVP::BattleType by_password);
  /// Says why the friend cannot be challenged now; false when he can.
  bool OnLimitClicked() const;
  void OnInvokeEvent(PVP::BattleType type) const;
  void CheckRankBattleStatus();

  Action action_;
  int id_ = 0;
  std::string name_;
  bool password_ = false, moment_ = false;

  engine::Ref<engine::Text> Title;
  engine::Ref<engine::Button> BtnRanking2;
  engine::Ref<engine::Object> Closed;  // lies over it while it is closed

  DESCRIBE(SelectBattleTypeDialog, BaseDialogLayer, FIELDS(Title, BtnRanking2), OPTIONAL(Closed),
           METHODS(OnClickTraining, OnClickStandard, OnClickRanking, OnClickRanking2, OnClose))
};

}  // namespace Game
