#pragma once

#include "engine/core/event.h"
#include "model/battles/arena_events.h"
#include "model/battles/peak_model.h"
#include "net/reply_action.h"

namespace Protocol {
class Lineup;
}

namespace Game {

/// The draft tournament, from its entry over the draft itself to the prize; friends draft in the same way:
/// `Singleton<PeakController>`.
class PeakController {
 public:
  static constexpr int PID1451 = 1451, PID1452 = 1452, PID1453 = 1453, PID1470 = 1470, PID1471 = 1471,
                       PID1472 = 1472, PID1473 = 1473, PID1475 = 1475, PID1480 = 1480, PID1481 = 1481,
                       PID1482 = 1482;

  static constexpr auto ProtRsp1451 = kDraftEntryBought;
  static constexpr auto ProtRsp1452 = kDraftRunEnded;
  static constexpr engine::Event<int> ProtRsp1453{"Rsp1453"};            // when the pool changes
  static constexpr engine::Event<> ProtRsp1470{"Rsp1470"};               // a draft begins, or is told anew
  static constexpr engine::Event<> ProtRsp1471{"Rsp1471"};               // a card was taken
  static constexpr engine::Event<> ProtRsp1472{"Rsp1472"};               // a player looks at one
  static constexpr engine::Event<> ProtRsp1473{"Rsp1473"};               // the turn has passed
  static constexpr engine::Event<> ProtRsp1475{"Rsp1475"};               // a hero wears something else
  static constexpr engine::Event<> ProtRsp1480{"Rsp1480"};               // both line up
  static constexpr engine::Event<int> ProtRsp1481{"Rsp1481"};            // who is ready
  static constexpr engine::Event<int, int, int> ProtRsp1482{"Rsp1482"};  // player, hero and his new talent
  /// The card that a player looks at, and who; 0: none any more.
  static constexpr engine::Event<int, int> CardMarked{"PeakController.CardMarked"};

  /// Buys an entry, `multiple` times over.
  void OnReq1451(PeakModel::BuyType buyType, int multiple, ReplyAction callback = {});
  /// Ends a run with the award that was chosen; 0: there was none to choose.
  void OnReq1452(int itemId, ReplyAction callback = {});
  void OnReq1453(ReplyAction callback = {});  // today's pool
  enum class Pick { Look = 1, Take };
  void OnReq1471(int carId, Pick ty, ReplyAction callback = {});
  void OnReq1475(int carId, int skinID, ReplyAction callback = {});
  enum class LineUp { Change = 1, Ready };
  void OnReq1481(const Protocol::Lineup& lineup, LineUp ty, ReplyAction callback = {});
  void OnReq1482(int userID, int cardID, int telentID, ReplyAction callback = {});

  /// What the start button does: buys an entry, looks for a rival, or lets choose the award.
  void RotationStarButtonFunc();
  void ShowSelectAward();
  static void ShowPeakBuyLayer();
  static void ShowPeakCardPoolLayer();
  static void ShowPeakMainLayer();
  /// Whether a draft that begins now is the player's wish: he looks for a rival, or has arranged one with a
  /// friend.
  static bool CheckInPeakMainLayer();
  static void StartPeak();
  static void StarFriendArenaVs() { ShowPeakMainLayer(); }
  /// The lobby has opened: a draft that waits goes on. False when there is none.
  static bool StartPeakByReconnect();

  static bool IsRandomCardPool() { return PeakModel::IsRandomCardPool(); }
  /// A friend was challenged to a draft, in which heroes always have talents.
  static bool CheckIsArenaVs();
  /// Whether the heroes of this draft have talents; without one, those of today's.
  static bool HasTalents();
};

}  // namespace Game
