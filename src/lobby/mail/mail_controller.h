#pragma once

#include <string>

#include "foundation/constant.h"
#include "model/people/mail_events.h"
#include "net/reply_action.h"
#include "ui/award/award_model.h"

namespace Protocol {
class CAwardMsg;
}

namespace Game {

/// Reads, empties and deletes the player's mails: `Singleton<MailController>`.
class MailController {
 public:
  static constexpr int PID1801 = 1801, PID1802 = 1802, PID1803 = 1803, PID1804 = 1804;

  void ShowMailLayer();
  /// Whether "take everything" would bring anything.
  bool CheckHaveAttachment() const;
  /// Takes what is attached to a mail. Of dust for a card of his choice the player chooses that first.
  void TakeAttachments(const MailModel::Mail& mail);
  /// The next step of taking everything, while MailModel::IsAutoOpenMail: reads one mail, takes what is in
  /// it, and goes on when the player has seen that. A refusal ends it.
  void AutoReadAllMail();

  void OnReq1801(const std::string& id, ReplyAction action = {});  // has read it
  void OnReq1802(const std::string& mailID, int itemID, Constant::EnumAnimType animType,
                 ReplyAction action = {});
  void OnReq1803(const std::string& id, ReplyAction action = {});  // throws it away

  void ShowMailAward(int itemId, const Awards& awards, const Awards& magicDustAwards);
  /// Coins, diamonds and wardrobe coins fly to their counters when they come alone.
  static bool IsCurrencyAward(const Protocol::CAwardMsg& award);
  /// The flight of such an item; 0 for others.
  static int FlightOf(int itemId);
  /// Counts the unread ones anew.
  static void RefreshRedPoint();
};

}  // namespace Game
