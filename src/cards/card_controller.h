#pragma once

#include <string>

#include "model/card_events.h"
#include "net/reply_action.h"

namespace Protocol {
class response1304;
}

namespace Game {

/// What the player does with the cards of the collection: `Singleton<CardController>`.
class CardController {
 public:
  static constexpr int PID1304 = 1304;

  static constexpr auto EventRefreshSkin = kSkinChanged;

  CardController();

  /// The hero puts on this skin.
  void OnReq1304(const std::string& roleUID, int skinID, ReplyAction action = {});

  /// The next scene has the tiles of the first cards ready.
  static void AddPreLoadCommonCardItem();

 private:
  void OnRsp1304(const Protocol::response1304& reply);
};

}  // namespace Game
