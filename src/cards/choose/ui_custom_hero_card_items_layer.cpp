/*
 * Lets the player pick one card from a list narrowed by type toggles and gives its id to the
 * callback from the intent. ShowCards queries CardModel, cuts the result into rows and has FillRow
 * put shared tiles into them; it runs again after a toggle or a choice. These steps share
 * selectedCard_, in which 0 means no choice yet.
 */
#include "cards/choose/ui_custom_hero_card_items_layer.h"

#include <algorithm>

#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/card_filter.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

DESCRIBED(UICustomCardGroupItem)
DESCRIBED(UICustomHeroCardItemsLayer)

namespace {

constexpr std::string_view kQuery = "CustomCardItems";

}  // namespace

void UICustomCardGroupItem::OnDestroy() {
  // The tiles come from UxShareManager, so they are recycled rather than left to go with the row.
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
  // ShowCards steps through the cards by this number, so 0 would keep its loop from ending.
  maxItemsPerLine_ = std::max(1, wish.Get(kMaxItemsPerLine));
  selectedCard_ = 0;
  // Types count from 1: a default of 2 switches on Types[1], and 0 leaves the toggles off.
  for (size_t i = 0; i < Types.size(); ++i)
    Types[i]->SetOnSilently(static_cast<int>(i) + 1 == wish.Get(kDefaultType));
  ShowCards(true);
}

void UICustomHeroCardItemsLayer::ShowCards(bool from_start) {
  OKBtn->interactable = selectedCard_ != 0;
  const auto classes = CardFilter(Types).Classes();
  CardModel& model = Singleton<CardModel>::Ref();
  // With no class chosen, the query asks for hero cards as a type instead of passing an empty set.
  const auto& cards = classes.empty() ? model.Query(kQuery, false, !activeOnly_,
                                                    CardModel::CardItemTypes{CardItemType::HeroCard})
                                      : model.Query(kQuery, false, !activeOnly_, classes);

  const auto perLine = static_cast<size_t>(maxItemsPerLine_);
  using Group = std::vector<CardModel::Card>;
  std::vector<Group> rows;
  // 7 cards at 3 per line make rows of 3, 3 and 1; std::min stops the last row at the end of the
  // cards.
  for (size_t i = 0; i < cards.size(); i += perLine)
    rows.emplace_back(cards.begin() + static_cast<std::ptrdiff_t>(i),
                      cards.begin() + static_cast<std::ptrdiff_t>(std::min(i + perLine, cards.size())));
  if (from_start) Cards->Clear();
  engine::FillList<UICustomCardGroupItem>(
      *Cards, rows, [this](UICustomCardGroupItem& row, const Group& group) { FillRow(row, group); });
}

void UICustomHeroCardItemsLayer::FillRow(UICustomCardGroupItem& row,
                                         const std::vector<CardModel::Card>& cards) {
  // A row can be filled again, so tiles already made are kept and reset below instead of created
  // anew.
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
    tile.Init(card->id);
    tile.SetGray(grayIfUnactive_ && !card->active);
    tile.SetSelectState(card->id == selectedCard_);
    // Captures the shared pointer by value, because the rows it came from are local to ShowCards.
    tile.SetClickAction([this, card](CommonCardItem*) { OnCardItemSelected(card); });
  }
}

// The choice outlives a change of filter: the OK button stays enabled even if the chosen card is
// no longer listed.
void UICustomHeroCardItemsLayer::OnToggleValueChanged(engine::Toggle* toggle) {
  CardFilter(Types).OnTap(toggle);
  ShowCards(true);
}

void UICustomHeroCardItemsLayer::OnCardItemSelected(const CardModel::Card& card) {
  if (!card->active) {
    ToastManage::MakeUIText(LanguageMgr::LanguageUI("UI_Lobby_Basic_Custom_HeroCard_Items_Prefab_1"));
    return;
  }
  selectedCard_ = card->id;
  // Refills the rows without clearing the list first, which is enough to move the selection mark.
  ShowCards(false);
}

void UICustomHeroCardItemsLayer::OnOKClicked() {
  if (selectedCard_ == 0) return;
  if (callback_) callback_(selectedCard_);
  CloseSelf();
}

// The query result is kept in CardModel under kQuery, so it has to be released there when the
// dialog goes.
void UICustomHeroCardItemsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  Cards->Clear();
  Singleton<CardModel>::Ref().ClearQueryResult(kQuery);
}

}  // namespace Game
