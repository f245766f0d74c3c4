/*
 * Takes one lantern from closed to open and fills it with what was drawn. Light stores the award
 * in detail_, paints the lantern in its rarity and builds the tile inside; PlayDrawCardAnim then
 * opens it, and ShowCount follows a second later. Rarity, MakeTile and ShowCount read detail_, so
 * Light has to come before the opening. SetNew belongs between Reset, which clears the flag, and
 * PlayDrawCardAnim, which reads it. Taps and animation ends go back to the owner through the
 * callbacks given to Init.
 */
#include "shop/draws/draw_box.h"

#include <algorithm>
#include <string>

#include "engine/motion/tween.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/offers/shop_model.h"
#include "ui/award/award_items.h"
#include "ui/parts/picture.h"
#include "ui/parts/ux_share_manager.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

DESCRIBED(UIDrawCardBoxItem)

namespace {

constexpr int kHighestRarity = 3;

bool IsCard(const AwardDetail& detail) {
  return detail.ItemType == ItemType::Hero || detail.ItemType == ItemType::Equip;
}

/// One of several looks, which stand in the template side by side.
void ShowOnly(const engine::Object& looks, int number) {
  // Looks are numbered from 1, so number 0 hides them all, and so does a number beyond the last
  // child.
  int i = 0;
  for (engine::Object* look : looks.Children()) look->SetActive(++i == number);
}

}  // namespace

// The callbacks are called without a test for empty, so they must be set before the first tap or
// animation event.
void UIDrawCardBoxItem::Init(Action onDrawCardEvent, Action onLit, Action onDrawCardAnimFinishedEvent) {
  onDrawCardEvent_ = std::move(onDrawCardEvent);
  onLit_ = std::move(onLit);
  onFinished_ = std::move(onDrawCardAnimFinishedEvent);
}

void UIDrawCardBoxItem::PutRaysOn(engine::Object& wall) {
  // From here on the rays are no longer children of the box and don't move with it, which is why
  // Light puts them at its position again.
  for (const auto& rays : {GlowTrans, BackEffectTrans}) rays->SetParent(&wall, true);
}

void UIDrawCardBoxItem::Reset() {
  // A count still pending from the last opening would otherwise pop up on the closed lantern.
  CancelInvoke("ShowCount");
  engine::KillTweens(*CountTrans);
  ReturnTile();
  detail_ = {};
  isNew_ = false;
  Touch->interactable = false;
  GlowTrans->SetActive(false);
  ShowOnly(*BackEffectTrans, 0);
  ShowOnly(*FrontEffectTrans, 0);
  CountTrans->SetActive(false);
  // Light has set the animator to Speed; the closed state runs at normal pace again.
  Animator->speed = 1;
  Animator->Play(DRAW_CARD_ANIM_STATE_DEFAULT);
}

void UIDrawCardBoxItem::ReturnTile() {
  // Dropping the reference after recycling makes a second call harmless, as when OnDestroy follows
  // Reset.
  if (tile_) tile_->DoRecycle();
  tile_ = nullptr;
}

void UIDrawCardBoxItem::OnPrepareAnimFinished() {
  Touch->interactable = interactive_;
}

void UIDrawCardBoxItem::SetInteractive(bool interactive) {
  // Kept as well as applied, because OnPrepareAnimFinished sets the button from this value once
  // the box hangs in place.
  interactive_ = interactive;
  Touch->interactable = interactive;
}

void UIDrawCardBoxItem::OnDrawCardClicked() {
  // Switched off before the callback, so that a double tap isn't reported twice and the owner may
  // still switch it on again.
  Touch->interactable = false;
  onDrawCardEvent_(*this);
}

// Gives 0 for an award without card detail, for an unknown card and for card types other than hero
// and equipment. Otherwise the card's rarity is held within 0 to 3, so a 5 counts as 3.
int UIDrawCardBoxItem::Rarity() const {
  const CardModel::Card card =
      detail_.CardDetail ? Singleton<CardModel>::Ref().GetBaseCard(detail_.CardDetail->id) : nullptr;
  if (!card || (card->ty != CardItemType::HeroCard && card->ty != CardItemType::EquipCard)) return 0;
  return std::clamp(card->rare, 0, kHighestRarity);
}

// Reset has to come between two awards, since MakeTile replaces tile_ without returning the one
// before.
void UIDrawCardBoxItem::Light(const ::Game::AwardDetail& detail) {
  detail_ = detail;
  // Pictures and sounds are numbered from 1, so an award that is no card, with rarity 0, gets
  // "draw.lantern.1" and the sound "Lantern1".
  const int rarity = std::max(1, Rarity());
  const std::string wing = "draw.wing." + std::to_string(rarity);
  SetPicture(Lit, "draw.lantern." + std::to_string(rarity));
  SetPicture(WingLeft, wing);
  SetPicture(WingRight, wing);
  // The figure's shadow needs the hero's big icon from CardDetail; without it the plain card
  // shadow stands in.
  const bool is_hero = detail_.ItemType == ItemType::Hero && detail_.CardDetail;
  if (is_hero) SetPicture(Shadow, FigureOf(detail_.CardDetail->iconBig));
  Shadow->SetEnabled(is_hero);
  CardShadow->SetEnabled(!is_hero);
  Animator->speed = Speed;
  MakeTile();
  for (const auto& rays : {GlowTrans, BackEffectTrans}) rays->SetPosition(Object().Position());
  GlowTrans->SetActive(rarity == kHighestRarity);
  Animator->Play(rarity == kHighestRarity ? "Light_Epic" : "Light");
  AudioMgr::PlayEffect("Lantern" + std::to_string(rarity));
}

void UIDrawCardBoxItem::PlayDrawCardAnim() {
  // The tile may be a talent stone or null, hence the cast. Cards were made with NoMark, and the
  // label is put on at the opening.
  if (auto* card = dynamic_cast<CommonCardItem*>(tile_.Get()); card && isNew_)
    card->SetNew(CommonCardItem::NewLabel);
  GlowTrans->SetActive(false);
  // The bare rarity is used here, so an award of rarity 0 opens without effects, while the sound
  // below falls back to 1.
  ShowOnly(*BackEffectTrans, Rarity());
  ShowOnly(*FrontEffectTrans, Rarity());
  constexpr float kLater = 1;
  Invoke("ShowCount", kLater, 0, [this] { ShowCount(); });
  Animator->Play(DRAW_CARD_ANIM_STATE);
  AudioMgr::PlayEffect("LanternOpen" + std::to_string(std::max(1, Rarity())));
}

/// While the lantern is still closed, so that its pictures are there in time.
void UIDrawCardBoxItem::MakeTile() {
  if (IsCard(detail_)) {
    auto* tile =
        UxShareManager::CreateShareUI<CommonCardItem>(UxShareManager::CommonCardItem, ItemTrans.Get());
    tile_ = tile;
    // tile_ is already null at this point, so the later steps simply find no tile.
    if (!tile) return;
    tile->Init(detail_.ItemId);
    tile->SetTalentActive(false);
    tile->HideLv(true);
    tile->HideProgressLevelUpIcon(true);
    tile->SetNew(CommonCardItem::NoMark);
    tile->HideStar();
  } else {
    auto* tile = UxShareManager::CreateShareUI<UICommonTalentStoneItem>(UxShareManager::CommonTalentStoneItem,
                                                                        ItemTrans.Get());
    tile_ = tile;
    if (tile) tile->Init(detail_.ItemId, detail_.ItemAddedNum, false);
  }
}

/// Of a card that he had already, what he gets instead.
void UIDrawCardBoxItem::ShowCount() {
  const bool is_card = IsCard(detail_);
  if (is_card && isNew_) return;
  // A hero counts as 1. Equipment looks its number up by rarity: rarity 2 reads numbers[1], rarity
  // 0 reads numbers[0], and a list that is too short gives 0.
  int copies = 1;
  if (detail_.ItemType == ItemType::Equip) {
    const std::vector<int> numbers = ShopModel::DrawItem::GetConvertedAwardNum();
    const auto place = static_cast<size_t>(std::max(0, Rarity() - 1));
    copies = place < numbers.size() ? numbers[place] : 0;
  }
  CountDesc->SetText(LanguageMgr::LanguageUI(is_card ? "UI_Lobby_Basic_DrawCards_Prefab_6"
                                                     : "UI_Lobby_Basic_DrawCards_Prefab_5"));
  CountText->SetText(is_card ? std::to_string(copies) : "");
  CountIcon->Object().SetActive(is_card);
  CountTrans->SetActive(true);
  CountTrans->SetLocalScale(0.3f);
  // Pops from 0.3 to 1.5 in 0.06 seconds and settles at 1 in another 0.03.
  engine::Sequence pop;
  pop.Append(engine::ScaleTo(*CountTrans, 1.5f, 0.06f)).Append(engine::ScaleTo(*CountTrans, 1, 0.03f));
}

}  // namespace Game
