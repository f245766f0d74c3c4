/*
 * Fills and clears the parts that card tiles share. Overrides are set first, then Show stores the
 * card and runs the subclass's FullUI, which calls back into the helpers here. Level, skin and
 * front come from an override where one is set, otherwise from the card. OnReset empties the tile
 * between uses, and events are matched against the shown card before they change anything.
 */
#include "ui/tiles/common_card_base.h"

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/cards/flash_card_model.h"
#include "model/offers/active_task_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(CommonCardBase)

namespace {

// The casts trust `ty`, so it must agree with the real class. Heroes are looked up by card id
// instead.
const Cfg_Item_JsonData* ItemOf(const BaseCard& card) {
  if (card.ty == CardItemType::EquipCard) return static_cast<const EquipCard&>(card).cfgItem;
  if (card.ty == CardItemType::ItemCard) return static_cast<const ItemCard&>(card).cfg;
  return Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(card.id);
}

}  // namespace

void CommonCardBase::Awake() {
  TakeTouches(*this);
  // Offsets are added to this place, not to the current one, so repeated calls don't add up.
  defaultTalentPos_ = TalentObj->AnchoredPosition();
  plain_outline_ = TextLv->outline_color;
}

void CommonCardBase::OnReset() {
  RecycleAsset::OnReset();
  ResetTile();
  Object().SetPivot({0.5f, 0.5f});
  Object().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  Object().ResetLocal();
  EnableTouch(true);
  baseCard_ = nullptr;
  id_ = 0;
  heroUID_.clear();
  // Override skips kOwn and so can't clear a value; without this line the next card would show the
  // last one's level or skin.
  fullLv_ = skinID_ = flashCard_ = talentID_ = kOwn;
  autoRefreshTalent_ = true;
  ImgBack->Object().SetActive(false);
  for (const auto& image : {ImgFrameBg, ImgIcon}) image->SetEnabled(false);  // of the last card
  TextLv->SetText("");
  HideStar();
  HideLv(false);
  HideTaskImg();
  SetTalentActive(false);
  SetTalentPositionOffset({0, 0}, 1);
}

// ---------------------------------------------------------------- which card

void CommonCardBase::Override(int lv, int skinID, int flashCard, int talentID) {
  if (lv != kOwn) fullLv_ = lv;
  if (skinID != kOwn) skinID_ = skinID;
  if (flashCard != kOwn) flashCard_ = flashCard;
  if (talentID != kOwn) talentID_ = talentID;
}

// Null changes nothing and draws nothing; the result tells callers whether to go on.
bool CommonCardBase::Show(std::shared_ptr<BaseCard> card) {
  if (!card) return false;
  baseCard_ = std::move(card);
  FullUI();
  return true;
}

bool CommonCardBase::ShowById(int id) {
  const CardModel& collection = Singleton<CardModel>::Ref();
  id_ = id;
  // The id is tried as a card's first, then as an item's. In the second case id_ becomes the
  // card's own id, so GetID can differ from what was asked for.
  if (Show(collection.GetBaseCard(id))) return true;
  const CardModel::Card card = collection.GetBaseCardByItemID(id);
  if (card) id_ = card->id;
  return Show(card);
}

int CommonCardBase::FlashCardType() const {
  // The override is an item id and has to be turned into a type; the card gives its type directly.
  if (flashCard_ != kOwn) return FlashCardModel::GetTypeByItemID(flashCard_);
  return baseCard_ ? baseCard_->flashCardType() : 0;
}

// ---------------------------------------------------------------- what it shows

std::string CommonCardBase::PicturePath() const {
  if (baseCard_->ty == CardItemType::HeroCard) {
    const auto& hero = static_cast<const HeroCard&>(*baseCard_);
    return hero.cfg->GetBattleSettlementIcon(skinID_ != kOwn ? skinID_ : hero.activeSkinID);
  }
  const Cfg_Item_JsonData* item = ItemOf(*baseCard_);
  return item ? item->icon : "";
}

void CommonCardBase::FullPicture() {
  const std::string path = PicturePath();
  const engine::SpritePtr sprite = path.empty() ? nullptr : engine::FindSprite(path);
  // Without a sprite the icon is left alone, which after OnReset means switched off.
  if (!sprite) return;
  ImgIcon->SetEnabled(true);
  ImgIcon->sprite = sprite;  // heroes are taller than things; the frame is made for both
  const engine::Vec2 size = sprite->VisibleSize();
  // Width is fixed and height follows: 120 wide with a 200 by 300 sprite gives 180. The check
  // avoids dividing by zero.
  if (size.x > 0) ImgIcon->Object().SetHeight(ImgIcon->Object().Size().x * size.y / size.x);
}

void CommonCardBase::FullFrame() {
  RefreshImgFrameBg(baseCard_->colorTy);
}

void CommonCardBase::RefreshImgFrameBg(int colorTy) {
  const bool small = SizeTag() == "Small";
  const bool item = baseCard_ && baseCard_->ty == CardItemType::ItemCard;
  // Order matters: an item takes its own front whatever the colour, and size picks between two
  // methods only for colours from 1.
  const std::string path = item          ? FlashCardModel::CardFront("Item", FlashCardType(), SizeTag())
                           : colorTy < 1 ? FlashCardModel::CardFront("Equip", FlashCardType(), SizeTag())
                           : small       ? FlashCardModel::SmallCardFront(colorTy, FlashCardType())
                                         : FlashCardModel::TinyCardFront(colorTy, FlashCardType());
  SetPicture(ImgFrameBg, path);
}

void CommonCardBase::FullLevel() {
  TextLv->SetText(std::to_string(fullLv_ != kOwn ? fullLv_ : baseCard_->lv));
}

void CommonCardBase::FullCardRare(int rare) {
  const std::string_view key = Constant::Pick(Constant::ImgCardRarePaths, rare);
  ImgCardRare->Object().SetActive(!key.empty());
  TextLv->outline_color = key.empty() ? plain_outline_ : Constant::Pick(Constant::ImgCardRareColor, rare);
  if (!key.empty()) ImgCardRare->sprite = engine::FindSprite(key);
}

void CommonCardBase::SetTalent(int talentID) {
  const bool hero = baseCard_ && baseCard_->ty == CardItemType::HeroCard;
  SetTalentActive(hero);
  if (hero) SetTalentIcon(talentID);
}

void CommonCardBase::SetTalentIcon(int talentID) {
  // Remembered so that OnItemRelocked can tell whether the forgotten talent is the one on the
  // badge.
  shownTalent_ = talentID;
  const Cfg_HeroTalent_JsonData* talent = Cfg_HeroTalent_JsonReader::GetConfig(talentID);
  TalentIcon->sprite = engine::FindSprite(talent ? talent->icon_small : "UI_Common_Talent_SmallIconDefault");
}

void CommonCardBase::SetTalentPositionOffset(engine::Vec2 offset, float scaleFactor) {
  TalentObj->SetAnchoredPosition(defaultTalentPos_ + offset);
  TalentObj->SetLocalScale(scaleFactor);
}

void CommonCardBase::ShowTaskImg() {
  ImgTask->Object().SetActive(baseCard_ && Singleton<ActiveTaskModel>::Ref().IsHeroDoTask(baseCard_->id));
}

void CommonCardBase::SetFlip() {
  ImgBack->Object().SetActive(true);
  for (engine::Object* over_the_edge : {&ImgCardRare->Object(), &*TranLv, &*TranStar})
    over_the_edge->SetActive(false);
}

void CommonCardBase::SetFlipAnim() {
  engine::Sequence flip;
  flip.Insert(0, engine::RotateLocalTo(Object(), {0, 90, 0}, 0.2f));
  flip.CallAt(0, this, [this] { SetFlip(); });
  flip.Insert(0, engine::RotateLocalTo(Object(), {0, 180, 0}, 0.3f));
  flip.SetEase(engine::Ease::OutQuad);
}

void CommonCardBase::ShowItemTips() {
  const Cfg_Item_JsonData* item = baseCard_ ? ItemOf(*baseCard_) : nullptr;
  if (item) UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

// ---------------------------------------------------------------- what happens to the card

void CommonCardBase::OnUseItem(CollectingType kind, int card, int item) {
  if (!baseCard_ || card != baseCard_->id) return;
  // Here `item` is the talent's id. Only the icon changes, not whether the badge is visible.
  if (kind == CollectingType::Talent && autoRefreshTalent_) SetTalentIcon(item);
  // FlashCardType still prefers the override, so a tile with a set front keeps it.
  if (kind == CollectingType::FlashCard) FullFrame();
}

void CommonCardBase::OnItemRelocked(CollectingType kind, int heroID, int talentID) {
  if (!baseCard_ || kind != CollectingType::Talent || heroID != baseCard_->id) return;
  // With 7 shown, forgetting 7 passes 0, while forgetting 5 passes 7 again, so the subclass can
  // refresh its count.
  OnTalentForgotten(shownTalent_ == talentID ? 0 : shownTalent_);
}

}  // namespace Game
