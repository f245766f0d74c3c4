/*
 * Lays the latest played cards out on a fixed row of tiles and shows one of them large. Each tile
 * keeps its card and a way back to the dialog; a press goes to the dialog's Choose, which moves
 * the glow and replaces the large view. The dialog holds one such view at a time and recycles it
 * before loading the next and on exit.
 */
#include "battle/view/card_history_dialog.h"

#include <utility>

#include "battle/core/card_words.h"
#include "battle/core/pvp_card_model.h"
#include "battle/view/pvp_card_view.h"
#include "config/load_config_mgr.h"
#include "foundation/asset_bundle_manager.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(PlayedCardTile)
DESCRIBED(UIBattleCardHistoryDialog)

void PlayedCardTile::Show(const PVP::CardPtr& card, UIBattleCardHistoryDialog& dialog) {
  card_ = card;
  dialog_ = dialog;
  Mine->SetActive(!card->IsEnemy);
  Theirs->SetActive(card->IsEnemy);
  ImgFrame->sprite =
      engine::FindSprite(card->IsEnemy ? "UI_Battle_RecordBorderRed" : "UI_Battle_RecordBorderBlue");
  // A card without Cfg leaves the tile's picture as it was.
  if (card->Cfg) ImgSkill->sprite = UITools::LoadObject<engine::Sprite>(PictureOfCard(card));
  TextName->SetText(card->Name);
  Choose(false);
}

void PlayedCardTile::OnPressed() {
  if (dialog_) dialog_->Choose(*this);
}

void UIBattleCardHistoryDialog::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const auto& played = Cards().HistoryCards;
  const auto tiles = TranRoot->GetAllBelow<PlayedCardTile>(true);
  // The row fills from the right. With 8 tiles and 5 cards, 3 tiles are hidden and the fourth gets
  // card 0; with 20 cards, left_out is 12 and the tiles show cards 12 to 19.
  const size_t unused = tiles.size() - std::min(tiles.size(), played.size());
  const size_t left_out = played.size() - std::min(tiles.size(), played.size());
  for (size_t i = 0; i < tiles.size(); ++i) {
    tiles[i]->Object().SetActive(i >= unused);
    if (i >= unused) tiles[i]->Show(played[left_out + i - unused], *this);
  }
  EmptyObj->SetActive(played.empty());
  // The last tile holds the newest card. There has to be at least one tile under TranRoot.
  if (!played.empty()) Choose(*tiles.back());
}

void UIBattleCardHistoryDialog::OnExit() {
  BaseDialogLayer::OnExit();
  DropCardView();
}

void UIBattleCardHistoryDialog::DropCardView() {
  // Let go before it is recycled, so cardView_ does not point to a view that has been handed back.
  const engine::Ref<PvpCardView> shown = std::exchange(cardView_, nullptr);
  if (shown) shown->DoRecycle();
}

void UIBattleCardHistoryDialog::Choose(PlayedCardTile& chosen) {
  for (PlayedCardTile* tile : TranRoot->GetAllBelow<PlayedCardTile>()) tile->Choose(tile == &chosen);
  DropCardView();
  cardView_ = AssetBundleManager::Instance().LoadPrefab<PvpCardView>(
      LoadConfigMgr::GetResourceCode(PvpCardModel::CardPrefabPath));
  if (!cardView_) return;
  engine::Object& object = cardView_->Object();
  object.SetParent(TranPreview.Get());
  object.ResetLocal();
  cardView_->EnableTaycastTarget(false);
  cardView_->Init(chosen.card(), true);
  object.SetPosition({chosen.Object().Position().x, TranPreview->Position().y, object.Position().z});
}

}  // namespace Game
