/*
 * Deals drawn cards face down one after another and turns each when it is tapped. OnEnter takes
 * the awards and the callback from the intent, InitUI prepares the places, and OnPrepareNextAnim
 * deals a card, whose own event then asks for the next. A tap goes through OnDrawCardEvent, which
 * turns the card at once or after the screen for a new card. When as many turns have ended as
 * there are cards, the bottom part with the OK button appears. The callback is taken out of its
 * field before it is called, so that closing and leaving don't both call it.
 */
#include "shop/draws/draw_cards_layer.h"

#include <algorithm>
#include <utility>

#include "config/collectable_tables.h"
#include "config/item_tables.h"
#include "engine/motion/tween.h"
#include "engine/ui/layout.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/cards/collecting_model.h"
#include "ui/award/award_controller.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UIDrawCardItem)
DESCRIBED(UIDrawCardsLayer)

namespace {

// 0 stands for an unknown card or one that is neither hero nor equipment. The upper bound is the
// number of rarity pictures there are.
int RarityOf(int card) {
  const CardModel::Card known = Singleton<CardModel>::Ref().GetBaseCard(card);
  if (!known || (known->ty != CardItemType::HeroCard && known->ty != CardItemType::EquipCard)) return 0;
  return std::min<int>(known->rare, std::size(Constant::ImgCardRarePaths));
}

}  // namespace

// ---------------------------------------------------------------- one card

void UIDrawCardItem::Awake() {
  // Shows the card back that the player has in use. If either table has no row for it, the picture
  // of the template stays.
  const auto* item = Cfg_Item_JsonReader::GetConfig(
      Singleton<CollectingModel>::Ref().GetInUsingID(CollectingType::CardBack));
  if (const auto* back = Cfg_CardBack_JsonReader::GetConfig(item ? item->para1 : 0))
    SetPicture(CardBack, back->cardBack);
}

void UIDrawCardItem::Init(std::optional<AwardDetail> awardDetail, int rarity, Action onPrepareNextAnimEvent,
                          std::function<void(UIDrawCardItem&)> onDrawCardEvent,
                          Action onDrawCardAnimFinishedEvent) {
  detail_ = std::move(awardDetail);
  _rarity = rarity;
  onPrepareNext_ = std::move(onPrepareNextAnimEvent);
  onDraw_ = std::move(onDrawCardEvent);
  onFinished_ = std::move(onDrawCardAnimFinishedEvent);
  // Face-down cards can't be tapped until OnPrepareAnimFinished, so a card is not opened while it
  // is still being dealt.
  Touch->interactable = false;
}

void UIDrawCardItem::PlayAnim(std::string_view animState) {
  Animator->Object().SetActive(true);
  // OnPrepareAnimFinished has switched the animator off, so it must be on again before the opening
  // can play.
  Animator->SetEnabled(true);
  Animator->Play(animState);
}

void UIDrawCardItem::OnPrepareAnimFinished() {
  Animator->SetEnabled(false);
  Touch->interactable = true;
}

void UIDrawCardItem::OnDrawCardClicked() {
  // Without this a second tap would count the same card twice in the layer's _openCardCount.
  Touch->interactable = false;
  onDraw_(*this);
}

void UIDrawCardItem::PlayDrawCardAnim(bool skipScale) {
  engine::ScaleTo(CardBack->Object(), SCALE_TO, skipScale ? 0 : SCALE_TIME);
  NewObj->SetActive(skipScale);  // it comes from its own screen
  // The shine is the greater of the rarity given to Init and that of the award's row: 0 from the
  // layer and 3 from the row give 3. The card's own rarity only picks the icon.
  int rarity = _rarity;
  if (detail_ && detail_->CardDetail) {
    const int own = RarityOf(detail_->CardDetail->id);
    CardDetailCell->Init(detail_->CardDetail, true, false);
    SetPicture(RarityIcon, Constant::Pick(Constant::ImgCardRarePaths, own));
    CountText->SetText(
        Format(LanguageMgr::LanguageUI("UI_Lobby_Basic_DrawCards_Prefab_3"), detail_->CardDetail->num));
    const auto* award = Cfg_Award_JsonReader::GetConfig(detail_->AwardId);
    rarity = std::max(rarity, award ? award->rare : 0);
  }
  // Rarity 0 and 1 have no effects, and ShowEffects relies on that, since it subtracts 2 without a
  // sign.
  if (rarity > 1) Invoke("ShowEffects", DELAY_TIME, 0, [this, rarity] { ShowEffects(rarity); });
  PlayAnim(DRAW_CARD_ANIM_STATE);
  AudioMgr::PlayEffect("UiCard");
}

/// The template has them side by side, the first for silver cards.
void UIDrawCardItem::ShowEffects(int rarity) {
  // The layer has moved the back rays under RaysTrans, so they have to be brought to the card's
  // place.
  BackEffectTrans->SetPosition(Object().Position());
  for (const auto& looks : {BackEffectTrans, FrontEffectTrans, TipsEffectTrans}) {
    // Rarity 2 lights child 0 and rarity 3 child 1; a rarity beyond the last look gets the last
    // one.
    const auto all = looks->Children();
    if (!all.empty()) all[std::min(static_cast<size_t>(rarity) - 2, all.size() - 1)]->SetActive(true);
  }
}

// ---------------------------------------------------------------- the table

void UIDrawCardsLayer::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  _awardModel = intent->Extras().Get(AwardKey);
  _callback = intent->Extras().Get(CallBackKey);
  if (_awardModel) _cardDetailList = _awardModel->CreateCardAwardDetailList(false);
  // Awards beyond the number of places are not shown.
  if (_cardDetailList.size() > UIDrawCardItems.size()) _cardDetailList.resize(UIDrawCardItems.size());
  InitUI();
}

void UIDrawCardsLayer::InitUI() {
  for (int i = 0; i < static_cast<int>(UIDrawCardItems.size()); ++i) {
    // Places without a card are set up too, with no detail, and are switched off so that the
    // layout below counts just the cards that are there.
    UIDrawCardItem& card = *UIDrawCardItems[static_cast<size_t>(i)];
    const bool is_there = i < CardCount();
    card.Init(
        is_there ? std::optional(_cardDetailList[static_cast<size_t>(i)]) : std::nullopt, 0,
        [this] { OnPrepareNextAnim(); }, [this](UIDrawCardItem& item) { OnDrawCardEvent(item); },
        [this] { OnDrawCardAnimFinished(); });
    card.BackEffects().SetParent(RaysTrans.Get(), true);
    card.Object().SetActive(is_there);
  }
  // The grid has to be laid out while the cards are active, because ResetUI then freezes it and
  // hides them.
  UITools::ForceRebuildLayoutImmediate(GridTrans.Get());
  ResetUI();
  OnPrepareNextAnim();
}

/// The places stay when the grid rests.
void UIDrawCardsLayer::ResetUI() {
  // Comes before the hiding: a working grid could move the remaining cards together as their
  // neighbours vanish.
  GridTrans->Get<engine::GridLayout>()->SetEnabled(false);
  for (const engine::Ref<UIDrawCardItem>& card : UIDrawCardItems) card->Object().SetActive(false);
  BottomTrans->SetLocalScale(0);
  BtnOK->interactable = false;
  ShowTips(CardCount() > 0);
}

void UIDrawCardsLayer::OnPrepareNextAnim() {
  // InitUI deals the first card and each dealt card asks for the next, until the index reaches the
  // count. With no cards nothing is dealt.
  if (_curAnimIndex >= CardCount()) return;
  UIDrawCardItem& card = *UIDrawCardItems[static_cast<size_t>(_curAnimIndex++)];
  card.Object().SetActive(true);
  card.PlayAnim(UIDrawCardItem::DEFAULT_ANIM_STATE);
}

void UIDrawCardsLayer::OnDrawCardEvent(UIDrawCardItem& item) {
  const int id = item.Detail() ? item.Detail()->ItemId : 0;
  if (const auto card = _awardModel->FindActivatingItem(id)) {
    _awardModel->RemoveActivatedItem(id);
    // The turn waits for the other screen, and the card may be gone by then, so it is held by a
    // reference that is tested first.
    const auto turn = [card = engine::Ref<UIDrawCardItem>(&item)] {
      if (card) card->PlayDrawCardAnim(true);
    };
    AwardController::ShowNewCardActivatingLayer(card, turn, this);
  } else {
    item.PlayDrawCardAnim(false);
  }
  // Counts taps, not finished turns: of ten cards the tips stay after the ninth tap and go with
  // the tenth.
  ++_openCardCount;
  ShowTips(_openCardCount < CardCount());
}

void UIDrawCardsLayer::OnDrawCardAnimFinished() {
  // With five cards the first four ends return at the count; the fifth passes and sets the flag,
  // so that any further end returns too.
  if (++shownCardCount_ < CardCount() || std::exchange(_onDrawCardFinished, true)) return;
  BottomTrans->SetLocalScale(SCALE_FROM);
  // The button works only once the panel has reached its full size.
  engine::ScaleTo(*BottomTrans, 1, ALPHA_FADE_TIME).OnComplete(this, [this] { BtnOK->interactable = true; });
}

void UIDrawCardsLayer::OnCloseClicked() {
  // Taken out before closing, so that an OnExit on the way finds it empty, and called when the
  // layer has been told to close.
  const Action next = std::exchange(_callback, {});
  CloseSelf();
  if (next) next();
}

void UIDrawCardsLayer::OnExit() {
  BaseDialogLayer::OnExit();
  _cardDetailList.clear();
  // A rebuild is not a real leave, so the callback stays unused.
  if (LayerManager::IsRebuilding()) return;
  // Serves the ways out that don't pass through OnCloseClicked.
  if (const Action next = std::exchange(_callback, {})) next();
}

}  // namespace Game
