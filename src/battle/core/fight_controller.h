#pragma once

#include <string>

namespace google::protobuf {
class Any;
template <class T>
class RepeatedPtrField;
}  // namespace google::protobuf

namespace Game {

/// The events of a battle on their way from the server to the screen: `Singleton<FightController>`.
/// They wait in a queue; the battle scene takes out one at a time, and waits while a performance plays.
class FightController {
 public:
  using Events = google::protobuf::RepeatedPtrField<google::protobuf::Any>;

  /// Live events: some things happen at once, ahead of all that is still to be shown.
  void RecvPBFrameMsg(const Events& srvevents);
  /// Those of a finished battle.
  void RecvPBFrameMsgTv(const Events& srvevents);
  void ClearMsg();

  /// Applies the oldest event. True while there are more. With none left, and a result, opens the result.
  bool PopMsg();
  /// All that was told has been shown, and nothing waits for the server's answer.
  bool IsAtRest() const;
  void ExecutePopMsg(const google::protobuf::Any& any);
  /// Advances what plays by one frame. True while something does.
  bool ShowFight();
  /// Starts the next performance, unless one is still being put together.
  bool TryPlayFight();
  bool TryPlayAllFight() { return TryPlayFight(); }

  /// The battle is left, or built anew: forgets events and performances.
  void ExitFight();
  void DestoryFight() {}
  /// Announces RoleEvent::BattleResultEvent. `missed`: what somebody reads who never came to the stage.
  static void BattleResult(const std::string& missed = "");
};

}  // namespace Game
