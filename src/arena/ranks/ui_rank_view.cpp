/*
 * Shows the rank board of the card found in the bundle, titled with its name. Nothing is asked
 * when the card is missing or the same as last time.
 */
#include "arena/ranks/ui_rank_view.h"

#include "cards/details/ui_card_detail_info_layer.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(UIRankView)

void UIRankView::OnEnter(const BundlePtr& bundle) {
  const auto card = bundle ? bundle->Get(UICardDetailInfoLayer::BaseCardKey) : nullptr;
  if (!card || card->id == _lastId) return;
  _lastId = card->id;
  TextCardName->SetText(Singleton<CardModel>::Ref().GetCardName(card->id) +
                        LanguageMgr::LanguageUI("UI_Lobby_PVPNew_11"));
  Board->Ask(RankController::GetRankType(*card), card->id);
}

}  // namespace Game
