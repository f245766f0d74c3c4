/*
 * Runs the dialog in which a player picks a card to ask for, then one to give, and sends both to
 * the server as an offer. The step, the wanted card, the list and the selected id live in
 * MomentModel's shared CardExchangeModel, while the two large tiles live in the dialog and tell
 * whether a choice has been made. SetState changes the step and refills the list; a tap in a line
 * comes back through OnClick to OnCardItemSelected, which updates the model and redraws the shown
 * lines. The dialog stays open after sending, until the event for a made offer closes it.
 */
#include "social/exchange_layer.h"

#include <algorithm>

#include "config/item_tables.h"
#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "model/player/reports.h"
#include "social/friend_controller.h"
#include "social/words.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/card_filter.h"
#include "ui/parts/ui_tools.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UIFriendGroupCardExchangeLineItem)
DESCRIBED(UIFriendGroupCardExchange)

namespace {

void ShowCopies(engine::Text& text, int copies) {
  text.SetText(Format(ExchangeWord(9), copies));
}

// Sets everything that a former use of the tile may have left behind. The selection mark is
// cleared here, so a caller that wants it sets it afterwards.
void ShowCard(CommonCardItem& tile, const BaseCard& card) {
  tile.SetUnActive(!card.active);
  tile.SetGrayIfUnActive(false);
  tile.Init(card.id);
  tile.ShowProgress(false);
  tile.SetSelectState(false);
}

/// The item that stands for a hero or equipment; none for other cards.
const Cfg_Item_JsonData* ItemOf(const BaseCard& card) {
  if (card.ty == CardItemType::HeroCard) return Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(card.id);
  if (card.ty == CardItemType::EquipCard) return Cfg_Item_JsonReader::GetItemDataFromEquipCfgId(card.id);
  return nullptr;
}

// Returns void, which lets callers leave with "return Refuse(...)" in one statement.
void Refuse(const std::string& why) {
  AudioMgr::PlayEffect("UiCardError");
  ToastManage::MakeUIText(why);
}

}  // namespace

// ---------------------------------------------------------------- a line of cards

void UIFriendGroupCardExchangeLineItem::OnUpdateItem(int index) {
  const MomentModel::CardExchangeData& model = Singleton<MomentModel>::Ref().CardExchangeModel;
  // Tiles made for an earlier index are kept and filled again, since a line is reused while the
  // list scrolls.
  tiles_.resize(Boxes.size());
  const size_t first = static_cast<size_t>(index) * Boxes.size();
  for (size_t box = 0; box < Boxes.size(); ++box) {
    auto& tile = tiles_[box];
    const bool has_card = first + box < model.CardList().size();
    // A tile is made when its box first needs one. The click action is handed over just then, so
    // OnClick must be set before the first OnUpdateItem.
    if (has_card && !tile) {
      tile = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, Boxes[box].Get());
      if (tile) tile->SetClickAction(OnClick);
    }
    if (!tile) continue;
    // A box without a card hides its tile instead of giving it back, ready for the next index.
    tile->Object().SetActive(has_card);
    if (!has_card) continue;
    const CardModel::Card& card = model.CardList()[first + box];
    ShowCard(*tile, *card);
    // Has to follow ShowCard, which clears the mark.
    tile->SetSelectState(card->id == model.SelectedCardId);
    tile->SetGray(!model.CheckIfCanSelect(card.get()));
  }
}

// The tiles come from UxShareManager and are handed back with the line. Boxes that never held a
// card have none.
void UIFriendGroupCardExchangeLineItem::OnDestroy() {
  for (const auto& tile : tiles_)
    if (tile) tile->DoRecycle();
}

// ---------------------------------------------------------------- the dialog

void UIFriendGroupCardExchange::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  ReportDoing(Constant::EnumGameModelType::CardExchange);
  // Both counts start at 0 here; SetState resets just the one of the card to give.
  ShowCopies(*TargetCountTxt, 0);
  ShowCopies(*MyCardCountTxt, 0);
  SetState(State::SelectTarget);
}

void UIFriendGroupCardExchange::OnExit() {
  BaseDialogLayer::OnExit();
  // The model is shared and outlives the dialog, so a choice left in it would show up at the next
  // opening.
  Model().Clear();
  Leave(_displayTargetCard);
  Leave(_displayMyCard);
  ReportDoing(Constant::EnumGameModelType::Moments);
}

void UIFriendGroupCardExchange::SetState(State state) {
  const bool wants = state == State::SelectTarget;
  Title->SetText(ExchangeWord(wants ? 1 : 2));
  PreviousTxt->SetText(ExchangeWord(wants ? 5 : 7));
  NextTxt->SetText(ExchangeWord(wants ? 8 : 6));
  // Which cards may be given depends on the wanted one, so going back to the first step drops the
  // card to give. The wanted card stays and can be kept or replaced.
  if (wants) {
    Leave(_displayMyCard);
    ShowCopies(*MyCardCountTxt, 0);
  }
  // Next is open at once if this step's card is already there, as the wanted one is after going
  // back.
  NextButton->interactable = bool(wants ? _displayTargetCard : _displayMyCard);
  // Must be set before the list is refilled, because ShowCards reads the step from the model.
  Model().ExchangeState = state;
  RefreshCardItemList();
}

void UIFriendGroupCardExchange::RefreshCardItemList() {
  ShowCards();
  ScrollView->ScrollToStart();
}

void UIFriendGroupCardExchange::ShowCards() {
  MomentModel::CardExchangeData& model = Model();
  // In the second step the rarity and id of the wanted card go into the query; in the first, -1
  // stands for both.
  const bool gives = model.ExchangeState == State::SelectMycard && model.TargetCard;
  const CardFilter filter(HeroTypeToggleButtons, ItemTypeToggleButton);
  const bool equipment = !filter.Kinds().empty();
  std::vector<int> classes;
  for (const HeroType each : filter.Classes()) classes.push_back(static_cast<int>(each));
  // With no filter on, all five classes are asked for. With equipment alone on, the class list
  // stays empty.
  if (classes.empty() && !equipment) classes = {1, 2, 3, 4, 5};
  model.GetCardList(true, classes, equipment, gives ? model.TargetCard->rare : -1,
                    gives ? model.TargetCard->id : -1, gives, false);
  const auto& shown = model.ExchangeState == State::SelectTarget ? _displayTargetCard : _displayMyCard;
  // Takes the selection from the large tile of this step, so it survives a change of filter. 0
  // means that nothing is chosen.
  model.SelectedCardId = shown ? shown->GetBaseCard()->id : 0;
  constexpr int kColumns = UIFriendGroupCardExchangeLineItem::MAX_COLUMN;
  // Rounds up: 8 cards give 11 / 4 = 2 lines, 9 give 12 / 4 = 3, and none gives 0.
  const int rows = (static_cast<int>(model.CardList().size()) + kColumns - 1) / kColumns;
  ScrollView->ShowRows(rows, [this](engine::ListView& list, int index) {
    engine::Object* made = list.NewItem();
    auto* line = made ? made->Get<UIFriendGroupCardExchangeLineItem>() : nullptr;
    if (!line) return made;
    // Set before OnUpdateItem, which passes it on to the tiles it makes.
    line->OnClick = [this](CommonCardItem* tile) { OnCardItemSelected(tile); };
    line->OnUpdateItem(index);
    return made;
  });
}

// A tap is first checked and may be refused with a message, leaving the choice as it was. If it
// passes, the card goes to the large tile, Next opens, and the shown lines are redrawn to move the
// mark.
void UIFriendGroupCardExchange::OnCardItemSelected(CommonCardItem* tile) {
  const CardModel::Card card = tile->GetBaseCard();
  if (!card) return;
  MomentModel::CardExchangeData& model = Model();
  const int copies = MomentModel::CardExchangeData::GetExchangedCardNum(card->rare);
  if (model.ExchangeState == State::SelectTarget) {
    // A card that is not active cannot be asked for. The message names its item, or nothing if the
    // card has none.
    if (!card->active) {
      const Cfg_Item_JsonData* item = ItemOf(*card);
      return Refuse(Format(ExchangeWord(19), item ? item->itemName() : ""));
    }
    model.TargetCard = card;
    Sit(_displayTargetCard, TargetCardTrans.Get(), *card, *tile);
    ShowCopies(*TargetCountTxt, copies);
    ShowCopies(*MyCardCountTxt, 0);
  } else {
    // The limit is checked before the card itself, so that a player without exchanges left hears
    // of that and not of too few copies. The word is 14 less the rarity: 13 for rarity 1, 11 for
    // rarity 3.
    if (MomentModel::CardExchangeData::GetCardExchangeLeftCount(card->rare) < 1)
      return Refuse(ExchangeWord(14 - card->rare));
    if (!model.CheckIfCanSelect(card.get()))
      return Refuse(Format(ExchangeWord(10), copies, Singleton<CardModel>::Ref().GetCardName(card->id)));
    Sit(_displayMyCard, MyCardTrans.Get(), *card, *tile);
    ShowCopies(*MyCardCountTxt, copies);
  }
  // Set before RefreshShownItems, since the lines compare their cards with it.
  model.SelectedCardId = card->id;
  NextButton->interactable = true;
  ScrollView->RefreshShownItems();
}

void UIFriendGroupCardExchange::Sit(engine::Ref<CommonCardItem>& shown, engine::Object* place,
                                    const BaseCard& card, const CommonCardItem& from) {
  // The large tile is made for the first choice and reused for later ones until Leave gives it
  // back.
  if (!shown) shown = UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, place);
  if (!shown) return;
  ShowCard(*shown, card);
  engine::Object& tile = shown->Object();
  // A second tap may come while the tile still flies; the old motion must end before the tile is
  // put over the tapped one and sent to its place again.
  engine::KillTweens(tile);
  tile.SetPosition(from.Object().Position());
  constexpr float kFlight = 0.22f;
  engine::MoveAnchoredTo(tile, {0, 0}, kFlight);
}

// Ends a running flight, gives the tile back and empties the reference. Emptying it matters: an
// empty reference is what tells SetState and OnNextClicked that no card is chosen.
void UIFriendGroupCardExchange::Leave(engine::Ref<CommonCardItem>& shown) {
  if (!shown) return;
  engine::KillTweens(shown->Object(), true);
  shown->DoRecycle();
  shown = nullptr;
}

void UIFriendGroupCardExchange::OnPreviousClicked() {
  if (Model().ExchangeState == State::SelectTarget) return CloseSelf();
  SetState(State::SelectTarget);
}

void UIFriendGroupCardExchange::OnNextClicked() {
  // The first press finds no card to give and goes to the second step; the next one, with both
  // chosen, sends the offer.
  if (!_displayTargetCard || !_displayMyCard) return SetState(State::SelectMycard);
  // The request takes item ids, not card ids, the given one first. A card without an item yields
  // 0.
  const auto item = [](const CommonCardItem& tile) {
    const Cfg_Item_JsonData* found = ItemOf(*tile.GetBaseCard());
    return found ? found->itemId : 0;
  };
  Singleton<FriendController>::Ref().OnReq1940(item(*_displayMyCard), item(*_displayTargetCard));
}

void UIFriendGroupCardExchange::OnClickTips() {
  UITools::ShowScrollDialog(LanguageMgr::LanguageUI("UIFriendGroupCardExchangeChooseRarity_1"),
                            LanguageMgr::LanguageUI("UIFriendGroupCardExchangeChooseRarity_2"));
}

void UIFriendGroupCardExchange::OnHeroTypeChanged(engine::Toggle* toggle) {
  // The filter is built for this tap alone; what is chosen stays in the toggles, from which
  // ShowCards builds its own.
  CardFilter(HeroTypeToggleButtons).OnTap(toggle);
  RefreshCardItemList();
}

void UIFriendGroupCardExchange::OnItemTypeChanged(engine::Toggle* toggle) {
  CardFilter(HeroTypeToggleButtons, ItemTypeToggleButton).OnTap(toggle);
  RefreshCardItemList();
}

void UIFriendGroupCardExchange::OnLaunchCardExchangeSuccess() {
  AudioMgr::PlayEffect("Btn002");
  CloseSelf();
}

// With no exchange left the dialog closes as after a made offer. Otherwise the list is read anew,
// and the chosen cards and the step remain.
void UIFriendGroupCardExchange::OnReconnected() {
  if (MomentModel::CardExchangeData::GetCardExchangeLeftCount() < 1) return OnLaunchCardExchangeSuccess();
  ShowCards();
}

}  // namespace Game
