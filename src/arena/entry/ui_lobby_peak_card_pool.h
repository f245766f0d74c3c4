/*
 * Declares the dialog for the day's card pool, which asks the server on entering and is filled by
 * the reply.
 */
#pragma once

#include <vector>

#include "arena/draft/draft_card.h"
#include "arena/peak_controller.h"
#include "engine/ui/text.h"
#include "model/battles/arena_events.h"
#include "net/connection_events.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The cards that today's drafts are made of. A tap shows one from near.
class UILobbyPeakCardPool : public BaseDialogLayer {
 public:
  void OnEnter(const IntentPtr& intent) override;
  void OnClickClose() { CloseSelf(); }

 private:
  void OnRsp1453(int refreshTime);
  // A reply may be lost with the connection, and a new day brings other cards, so both events
  // repeat the request.
  void AskAgain() { Singleton<PeakController>::Ref().OnReq1453(); }

  std::vector<engine::Ref<DraftCard>> TranHeroCardList, TranEquipCardList, TranItemCardList;
  engine::Ref<engine::Text> TextInfo;
  // Hidden by the first reply; repeated requests leave the old cards in view until the new ones
  // arrive.
  engine::Ref<engine::Object> Loading;

  DESCRIBE(UILobbyPeakCardPool, BaseDialogLayer,
           FIELDS(TranHeroCardList, TranEquipCardList, TranItemCardList, TextInfo, Loading),
           METHODS(OnClickClose),
           EVENTS(OnRsp1453, PeakController::ProtRsp1453, AskAgain, kReconnected, AskAgain, kArenaDayBegan))
};

}  // namespace Game
