/*
 * Shows the cards of today's drafts and the hours until they change. Entering only sends request
 * 1453; the reply fills in the time, hides the loading sign, shows the three lists and makes each
 * card open its details.
 */
#include "arena/entry/ui_lobby_peak_card_pool.h"

#include <algorithm>

#include "cards/card_controller.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"

namespace Game {

DESCRIBED(UILobbyPeakCardPool)

void UILobbyPeakCardPool::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  // Cleared until the reply brings the time.
  TextInfo->SetText("");
  Singleton<PeakController>::Ref().OnReq1453();
}

void UILobbyPeakCardPool::OnRsp1453(int refreshTime) {
  constexpr int64_t kHour = 3600, kDay = 24 * kHour;
  // Just after midnight our clock may still be a moment before it.
  const int64_t left =
      std::clamp<int64_t>(refreshTime - Singleton<TimeTools>::Ref().GetServerTime(), 0, kDay - 1);
  // Whole hours, rounded down: 5,400 seconds show as 1, and the cap of one second under a day
  // keeps the figure at 23 or less.
  TextInfo->SetText(Format(LanguageMgr::LanguageUI("UI_RankDes_5"), left / kHour));
  Loading->SetActive(false);
  ShowPool(TranHeroCardList, TranEquipCardList, TranItemCardList);
  for (const auto* cards : {&TranHeroCardList, &TranEquipCardList, &TranItemCardList})
    for (const engine::Ref<DraftCard>& card : *cards)
      card->OnTap.Set(this, [](DraftCard* tapped) {
        // The card is looked up at the moment of the tap, so it is the one then shown.
        CardController::ShowCardDetailInfoLayer(Singleton<CardModel>::Ref().GetBaseCard(tapped->Card().id));
      });
}

}  // namespace Game
