/*
 * Draws a card on a tile and keeps the drawing in step with later changes to that card. Show and
 * ShowById find the card and call FullUI, where the concrete tile puts together the Full steps
 * defined here. Overrides for level, skin, flash card and talent are read during that call, so
 * Override has to come first; kOwn stands for the value of the card itself. OnReset takes card,
 * overrides and pictures away again before the tile serves another card.
 */
#include "ui/common_card_base.h"

#include "cards/card_model.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "shop/active_task_model.h"
#include "shop/flash_card_model.h"
#include "ui/ui_tools.h"

namespace Game {

namespace {

// The casts rely on ty naming the true type of the card. Whatever is neither equipment nor item is
// looked up as a hero by its id. The result can be null, which both callers check.
const Cfg_Item_JsonData* ItemOf(const BaseCard& card) {
  if (card.ty == CardItemType::EquipCard) return static_cast<const EquipCard&>(card).cfgItem;
  if (card.ty == CardItemType::ItemCard) return static_cast<const ItemCard&>(card).cfg;
  return Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(card.id);
}

}  // namespace

void CommonCardBase::Awake() {
  TakeTouches(*this);
  // Position and outline as the prefab has them, noted before anything changes them.
  // SetTalentPositionOffset and FullCardRare go back to these values, so Awake must run before
  // either.
  _defaultTalentPos = TalentObj->AnchoredPosition();
  plain_outline_ = TextLv->outline_color;
}

void CommonCardBase::OnReset() {
  RecycleAsset::OnReset();
  ResetTile();
  Object().SetPivot({0.5f, 0.5f});
  Object().SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
  Object().ResetLocal();
  EnableTouch(true);
  _baseCard = nullptr;
  _id = 0;
  _heroUID.clear();
  // Without this the level or skin forced on the last card would show on the next one, since
  // Override skips arguments that are kOwn.
  _fullLv = _skinID = _flashCard = _talentID = kOwn;
  _autoRefreshTalent = true;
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
  // An argument of kOwn leaves an earlier override as it is and doesn't clear it.
  if (lv != kOwn) _fullLv = lv;
  if (skinID != kOwn) _skinID = skinID;
  if (flashCard != kOwn) _flashCard = flashCard;
  if (talentID != kOwn) _talentID = talentID;
}

// Without a card it returns false and leaves the tile as it was. FullUI therefore runs with
// _baseCard set, and the Full steps use it unchecked.
bool CommonCardBase::Show(std::shared_ptr<BaseCard> card) {
  if (!card) return false;
  _baseCard = std::move(card);
  FullUI();
  return true;
}

// Tries the id as a card id first and then as an item id. In the second case _id is changed to the
// card's own id before Show, so FullUI already finds the right one. When both fail, _id keeps the
// number given and the result is false.
bool CommonCardBase::ShowById(int id) {
  const CardModel& collection = Singleton<CardModel>::Ref();
  _id = id;
  if (Show(collection.GetBaseCard(id))) return true;
  const CardModel::Card card = collection.GetBaseCardByItemID(id);
  if (card) _id = card->id;
  return Show(card);
}

// An override is an item id and has to be translated into a type, while the card knows its type
// directly. With neither the type is 0.
int CommonCardBase::FlashCardType() const {
  if (_flashCard != kOwn) return FlashCardModel::GetTypeByItemID(_flashCard);
  return _baseCard ? _baseCard->flashCardType() : 0;
}

// ---------------------------------------------------------------- what it shows

void CommonCardBase::FullPicture() {
  std::string path;
  if (_baseCard->ty == CardItemType::HeroCard) {
    const auto& hero = static_cast<const HeroCard&>(*_baseCard);
    // A forced skin wins over the one the hero wears.
    path = hero.cfg->GetBattleSettlementIcon(_skinID != kOwn ? _skinID : hero.activeSkinID);
  } else if (const Cfg_Item_JsonData* item = ItemOf(*_baseCard)) {
    path = item->icon;
  }
  const engine::SpritePtr sprite = path.empty() ? nullptr : engine::FindSprite(path);
  // With no picture to be found the icon isn't touched, so on a tile fresh from OnReset it stays
  // disabled.
  if (!sprite) return;
  ImgIcon->SetEnabled(true);
  ImgIcon->sprite = sprite;  // heroes are taller than things; the frame is made for both
  const engine::Vec2 size = sprite->VisibleSize();
  // Keeps the width and fits the height to the sprite's proportions: an icon 100 wide with a
  // sprite of 80 by 120 becomes 150 high. The check avoids dividing by a width of 0.
  if (size.x > 0) ImgIcon->Object().SetHeight(ImgIcon->Object().Size().x * size.y / size.x);
}

void CommonCardBase::FullFrame() {
  RefreshImgFrameBg(_baseCard->colorTy);
}

// A colour below 1 means the plain front, chosen by kind and size; heroes share the "Equip" one.
// From 1 up the colour picks the front, so 3 on a "Small" tile gives SmallCardFront(3, ...) and on
// a tile of another size TinyCardFront(3, ...). A front that isn't found disables the frame.
void CommonCardBase::RefreshImgFrameBg(int colorTy) {
  const bool small = SizeTag() == "Small";
  const bool item = _baseCard && _baseCard->ty == CardItemType::ItemCard;
  const std::string path =
      colorTy < 1 ? FlashCardModel::CardFront(item ? "Item" : "Equip", FlashCardType(), SizeTag())
      : small     ? FlashCardModel::SmallCardFront(colorTy, FlashCardType())
                  : FlashCardModel::TinyCardFront(colorTy, FlashCardType());
  ImgFrameBg->sprite = engine::FindSprite(path);
  ImgFrameBg->SetEnabled(ImgFrameBg->sprite != nullptr);
}

void CommonCardBase::FullLevel() {
  TextLv->SetText(std::to_string(_fullLv != kOwn ? _fullLv : _baseCard->lv));
}

// A rarity with an empty path has no badge, and the level text gets back the outline noted in
// Awake, so no colour is left over from a rarer card.
void CommonCardBase::FullCardRare(int rare) {
  const std::string_view key = Constant::Pick(Constant::ImgCardRarePaths, rare);
  ImgCardRare->Object().SetActive(!key.empty());
  TextLv->outline_color = key.empty() ? plain_outline_ : Constant::Pick(Constant::ImgCardRareColor, rare);
  if (!key.empty()) ImgCardRare->sprite = engine::FindSprite(key);
}

void CommonCardBase::SetTalent(int talentID) {
  const bool hero = _baseCard && _baseCard->ty == CardItemType::HeroCard;
  SetTalentActive(hero);
  if (hero) SetTalentIcon(talentID);
}

// A talent without a config row gets the default icon.
void CommonCardBase::SetTalentIcon(int talentID) {
  const Cfg_HeroTalent_JsonData* talent = Cfg_HeroTalent_JsonReader::GetConfig(talentID);
  TalentIcon->sprite = engine::FindSprite(talent ? talent->icon_small : "UI_Common_Talent_SmallIconDefault");
}

// Counts from the position noted in Awake and not from the current one: calling it twice with {10,
// 0} moves the badge by 10, not by 20.
void CommonCardBase::SetTalentPositionOffset(engine::Vec2 offset, float scaleFactor) {
  TalentObj->SetAnchoredPosition(_defaultTalentPos + offset);
  TalentObj->SetLocalScale(scaleFactor);
}

void CommonCardBase::ShowTaskImg() {
  ImgTask->Object().SetActive(_baseCard && Singleton<ActiveTaskModel>::Ref().IsHeroDoTask(_baseCard->id));
}

void CommonCardBase::SetFlip() {
  ImgBack->Object().SetActive(true);
  for (engine::Object* over_the_edge : {&ImgCardRare->Object(), TranLv.Get(), TranStar.Get()})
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
  const Cfg_Item_JsonData* item = _baseCard ? ItemOf(*_baseCard) : nullptr;
  if (item) UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

// ---------------------------------------------------------------- what happens to the card

void CommonCardBase::OnUseItem(engine::Args args) {
  // The arguments are kind, card id and the new thing's id. The size is tested before they are
  // read, and news about other cards is dropped.
  if (!_baseCard || args.size() < 3 || args[1].To<int>() != _baseCard->id) return;
  const auto kind = args[0].To<CollectingType>();
  if (kind == CollectingType::Talent && _autoRefreshTalent) SetTalentIcon(args[2].To<int>());
  // The frame asks FlashCardType again, so the third argument isn't needed; a flash card set
  // through Override still wins.
  if (kind == CollectingType::FlashCard) FullFrame();
}

void CommonCardBase::OnItemRelocked(int kind, int heroID, int talentID, bool inUse) {
  if (!_baseCard || static_cast<CollectingType>(kind) != CollectingType::Talent || heroID != _baseCard->id)
    return;
  // A talent that was in use is passed on as 0, another one by its id.
  OnTalentForgotten(inUse ? 0 : talentID);
}

}  // namespace Game
