#pragma once

#include <any>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/core/once.h"
#include "engine/core/event.h"
#include "foundation/singleton.h"
#include "net/reply_action.h"

namespace google::protobuf {
class Message;
}
namespace Protocol {
class response1111;
}

namespace Game {

/// A battle's way to the server and back: `Singleton<PvpSceneController>`. Starts and leaves battles, hands
/// their events to FightController, sends what the player wants, opens the battle's layers, and tells whom a
/// card may be played on.
class PvpSceneController {
 public:
  using RolePtr = PVP::RolePtr;
  using Roles = std::vector<RolePtr>;

  /// Ids of my heroes in their new order.
  static constexpr engine::Event<std::vector<std::string>> HeroPositionChangedEvent{
      "PvpSceneController.HeroPositionChangedEvent"};
  static constexpr engine::Event<> ClickEndTurnEvent{"PvpSceneController.ClickEndTurnEvent"};
  /// Though he has ended it or his time was up: the server still waited for his choice.
  static constexpr engine::Event<> TurnGoesOnEvent{"PvpSceneController.TurnGoesOnEvent"};
  static constexpr engine::Event<> PrepareMyTurnEvent{"PvpSceneController.PrepareMyTurnEvent"};
  static constexpr engine::Event<> PlayMyTurnAnimEvent{"PvpSceneController.PlayMyTurnAnimEvent"};
  /// The other player's super skill: 1 it is at the ready, 2 no longer; his side, the hero's cell.
  static constexpr engine::Event<int, std::string, std::string> ProtRsp1122{"ProtRsp1122"};
  static constexpr engine::Event<std::string> ProtRsp1123Op1{"ProtRsp1123Op1"};  // who wants no opening words
  static constexpr engine::Event<> ProtRsp1123Op2{"ProtRsp1123Op2"};             // nobody does
  static constexpr engine::Event<> ProtRsp1130{"ProtRsp1130"};                   // who watches has changed

  // What the player wants. Nothing is sent while he only watches.
  void ReqUseCardEvent(std::string_view cardId, std::string_view atkTeamId, std::string_view atkCellId,
                       std::string_view defTeamId, std::string_view defCellId);
  void ReqChooseCardEvent(std::string_view cardId, std::string_view defcellId);
  void ReqEndRoundEvent();
  void ReqDiscardEvent(const std::set<std::string>& cardIds);
  void Req1118(std::string_view cardUID, PVP::SortCardType ty);
  /// Shows an emoji to both players; 0 is the one of a player who gives up.
  void Req1121(int emoji);
  void ReadySuperSkill(std::string_view cellID);
  void CancelSuperSkill();
  void Req1123(std::string_view teamID);
  /// Leaves the battle: 1 gives up, 2 wins (debug builds only).
  void OnReq1113(int op, ReplyAction callback = {});
  /// Asks for the battle that runs.
  void OnReq1111(ReplyAction callback = {});

  // Watching, replays, trials.
  void Req1130(int lookUserID, int ty, ReplyAction callback = {});  // 1 starts, 2 stops
  void Req1140(std::string_view battleID, int watcherUserID, ReplyAction callback = {});
  void Req1501(int heroId, int skinId, ReplyAction callback = {});
  void Req1504(ReplyAction callback = {});
  void Req1505(int itemId, ReplyAction callback = {});
  void Req1506(const std::vector<std::string>& roleuids, ReplyAction callback = {});
  void Req1507(int talentId, int heroId, ReplyAction callback = {});

  // The battle's beginning and end.
  void ProcressEvent1111(const Protocol::response1111& rsp1111);
  /// Opens the battle scene, unless it is open.
  void StartBattle(PVP::Once onSceneLoadCompleted = {});
  /// Leaves a battle, and every listener of the message bus with it: screens register theirs when they are
  /// next shown.
  void ExitFight();

  // Layers.
  void ShowPvpControlUILayer();
  void ShowBattleStatusHelpLayer();
  void ShowBattleCardHistoryLayer();
  void ShowSuperSkillLayer();
  void ShowFightLog();
  void ShowWatcherListLayer();
  void ShowBattleResultLayer(PVP::BattleType battleType, bool IsWin, const std::any& resultExtraData = {});
  void ShowBattleResultRankLayer(PVP::BattleType battleType);
  void ShowBattleResultInfoLayer(PVP::BattleType battleType);
  void ShowReloginAlert();

  // Targets. These answer the heroes whom a card of this kind may be played on, and mark them, or unmark
  // them.
  PVP::CardType GetCardType(const PVP::Card& card) const;
  Roles ShowHeroTargetAction(PVP::CardType ty, int roleID, bool bIsShow, bool isSuerSkill = false);
  Roles ShowHeroTargetActionForSuperSkill(PVP::CardType ty, int roleID, bool bIsShow) {
    return ShowHeroTargetAction(ty, roleID, bIsShow, true);
  }
  Roles ShowSuerSkillTargetAction(PVP::CardType ty, const RolePtr& role, bool bIsShow);
  void SuperSkillTargetEffect(PVP::CardType ty, bool isShow);
  void HeroTargetEffect(int pos, bool isShow);
  void HideAllHeroTargetAction();
  /// Ends every choice of a target, with its dialogs.
  void ClearAllTargetAction();

  void ShowRoleSuperSkillReady(std::string_view cellID);
  void HideRoleSuperSkillReady(std::string_view cellID);  // empty: of the whole other side
  void HideAllHeroReadyEffect();
  void StopAllHeroChatTips();
  void ShowOrHideHeroOptionBar(const RolePtr& role, bool isShow);

 private:
  void OnReq1112(const google::protobuf::Message& event);
  void Req1122(std::string_view cellID, int op);
  void StartFight(PVP::Once onSceneLoadCompleted);
};

inline PvpSceneController& Net() {
  return Singleton<PvpSceneController>::Ref();
}

}  // namespace Game
