#include "cards/choose/ui_custom_hero_card_items_layer.h"

#include <algorithm>

#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UICustomCardGroupItem)
DESCRIBED(UICustomHeroCardItemsLayer)

namespace {

constexpr std::string_view kQuery = "CustomCardItems";

}  // namespace

void UICustomCardGroupItem::OnDestroy() {
  for (const auto& tile : tiles)
    if (tile) tile->DoRecycle();
}

void UICustomHeroCardItemsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  const Bundle& wish = intent->Extras();
  TitleTxt->SetText(wish.Get(kTitle));
  OKButtonTxt->SetText(wish.Get(kOKButtonTxt));
  callback_ = wish.Get(kCallback);
  activeOnly_ = wish.Get(kActiveOnly);
  grayIfUnactive_ = wish.Get(kGrayIfUnactive);
  heroType_ = wish.Get(kDefaultType);
  selectedCard_ = 0;
  for (size_t i = 0; i < Types.size(); ++i) Types[i]->SetOnSilently(static_cast<int>(i) + 1 == heroType_);
  ShowCards(true);
}

void UICustomHeroCardItemsLayer::ShowCards(bool from_start) {
  OKBtn->interactable = selectedCard_ != 0;
  CardModel::HeroTypes types;
  for (int type = 1; type <= static_cast<int>(Types.size()); ++type)
    if (heroType_ == 0 || heroType_ == type) types.push_back(static_cast<HeroType>(type));
  const auto& cards = Singleton<CardModel>::Ref().Query(kQuery, false, !activeOnly_, types);

  constexpr size_t kPerRow = 5;
  using Group = std::vector<CardModel::Card>;
  std::vector<Group> rows;
  for (size_t i = 0; i < cards.size(); i += kPerRow)
    rows.emplace_back(cards.begin() + static_cast<std::ptrdiff_t>(i),
                      cards.begin() + static_cast<std::ptrdiff_t>(std::min(i + kPerRow, cards.size())));
  if (from_start) Cards->Clear();
  engine::FillList<UICustomCardGroupItem>(
      *Cards, rows, [this](UICustomCardGroupItem& row, const Group& group) { FillRow(row, group); });
}

void UICustomHeroCardItemsLayer::FillRow(UICustomCardGroupItem& row,
                                         const std::vector<CardModel::Card>& cards) {
  row.tiles.resize(row.Place.size());
  for (size_t i = 0; i < row.Place.size(); ++i) {
    row.Place[i]->SetActive(i < cards.size());
    if (i >= cards.size()) continue;
    if (!row.tiles[i])
      row.tiles[i] =
          UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, row.Place[i].Get());
    if (!row.tiles[i]) continue;
    const CardModel::Card& card = cards[i];
    CommonCardItem& tile = *row.tiles[i];
    tile.OnReset();
    tile.SetUnActive(!card->active);
    tile.SetGrayIfUnActive(grayIfUnactive_);
    tile.Init(card->id);
    tile.SetSelectState(card->id == selectedCard_);
    tile.SetClickAction([this, card](CommonCardItem*) { OnCardItemSelected(card); });
  }
}

void UICustomHeroCardItemsLayer::OnToggleValueChanged(engine::Toggle* toggle) {
  AudioMgr::PlayEffect("Btn001");
  heroType_ = 0;
  for (size_t i = 0; i < Types.size(); ++i) {
    if (Types[i].Get() != toggle)
      Types[i]->SetOnSilently(false);
    else if (toggle->IsOn())
      heroType_ = static_cast<int>(i) + 1;
  }
  ShowCards(true);
}

void UICustomHeroCardItemsLayer::OnCardItemSelected(const CardModel::Card& card) {
  if (!card->active) {
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_Basic_Custom_HeroCard_Items_Prefab_1"));
    return;
  }
  selectedCard_ = card->id;
  ShowCards(false);
}

void UICustomHeroCardItemsLayer::OnOKClicked() {
  if (selectedCard_ == 0) return;
  if (callback_) callback_(selectedCard_);
  CloseSelf();
}

void UICustomHeroCardItemsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  Cards->Clear();
  Singleton<CardModel>::Ref().ClearQueryResult(kQuery);
}

}  // namespace Game
