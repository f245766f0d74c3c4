#pragma once

#include "model/peak_model.h"
#include "net/reply_action.h"

namespace Protocol {
class response1451;
class response1452;
class response1453;
}  // namespace Protocol

namespace Game {

/// The way into the draft tournament and out of it again: `Singleton<PeakController>`.
class PeakController {
 public:
  static constexpr int PID1451 = 1451, PID1452 = 1452, PID1453 = 1453;

  // Bus events. Without a word: they carry nothing.
  static constexpr const char* ProtRsp1451 = "Rsp1451";
  static constexpr const char* ProtRsp1452 = "Rsp1452";
  static constexpr const char* ProtRsp1453 = "Rsp1453";  // when the pool changes

  PeakController();

  /// Buys an entry, `multiple` times over.
  void OnReq1451(PeakModel::BuyType buyType, int multiple, ReplyAction callback = {});
  /// Ends a run with the award that was chosen; 0: there was none to choose.
  void OnReq1452(int itemId, ReplyAction callback = {});
  void OnReq1453(ReplyAction callback = {});  // today's pool

  /// What the start button does: buys an entry, looks for a rival, or lets choose the award.
  void RotationStarButtonFunc();
  void ShowSelectAward();
  static void ShowPeakBuyLayer();
  static void ShowPeakCardPoolLayer();

  /// On some days of the week the cards of ranked play are drawn from a pool.
  static bool IsRandomCardPool();

 private:
  void OnRsp1451(const Protocol::response1451& reply);
  void OnRsp1452(const Protocol::response1452& reply);
  void OnRsp1453(const Protocol::response1453& reply);
};

}  // namespace Game
