#include "ui/award/common_card_detail.h"

#include <utility>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "model/flash_card_model.h"

namespace Game {

namespace {

constexpr float kTextHeight = 54;  // of the words below the name

}  // namespace

void CommonCardDetail::Init(CardDetailPtr cardDetail) {
  cardDetail_ = std::move(cardDetail);
  if (!cardDetail_) return;
  TextName->SetText(cardDetail_->name);
  TextDest->SetText(cardDetail_->desc);
  switch (cardDetail_->ty) {
    case CardDetailType::HeroCard:
      FullHero();
      break;
    case CardDetailType::EquipCard:
      FullEquip();
      break;
    case CardDetailType::ItemCard:
      FullItem();
      break;
    default:
      FullSkill();
      break;
  }
}

void CommonCardDetail::FullHero() {
  const CardDetail& card = *cardDetail_;
  const auto* level = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(card.id, card.lv);
  ShowPicture(true);
  ShowNumber(TranMp, TextMp, true, card.mp);
  ShowNumber(TranLv, TextLv, true, card.lv);
  ShowNumber(TranHp, TextHp, level, level ? level->hpMax : 0);
  ShowNumber(TranAtk, TextAtk, level, level ? level->attack : 0);
  ShowFrame(FlashCardModel::HeroCardFront(card.colorTy, 0));
}

void CommonCardDetail::FullEquip() {
  const CardDetail& card = *cardDetail_;
  ShowPicture(false);
  ShowNumber(TranMp, TextMp, true, card.mp);
  ShowNumber(TranLv, TextLv, true, card.lv);
  ShowNumber(TranHp, TextHp, card.cfgEquipLvUp, card.cfgEquipLvUp ? card.cfgEquipLvUp->hpMaxAdd : 0);
  ShowNumber(TranAtk, TextAtk, false, 0);
  ShowFrame(FlashCardModel::CardFront("Equip", card.flashCardType, "Big"));
}

void CommonCardDetail::FullItem() {
  ShowPicture(false);
  for (engine::Object* box : {TranMp.Get(), TranLv.Get(), TranHp.Get(), TranAtk.Get()}) box->SetActive(false);
  ShowFrame(FlashCardModel::CardFront("Item", cardDetail_->flashCardType, "Big"));
}

void CommonCardDetail::FullSkill() {
  const CardDetail& card = *cardDetail_;
  ShowPicture(false);
  for (engine::Object* box : {TranLv.Get(), TranHp.Get(), TranAtk.Get()}) box->SetActive(false);
  ShowNumber(TranMp, TextMp, card.ty != CardDetailType::AtkCard, card.mp);
  if (card.ty == CardDetailType::SuperCard) TextMp->SetText(LanguageMgr::LanguageUI("UICardDetailCell_1"));
  ShowFrame(FlashCardModel::CardFront(card.colorTy, card.flashCardType, false));
}

void CommonCardDetail::ShowNumber(const engine::Ref<engine::Object>& box,
                                  const engine::Ref<engine::Text>& text, bool shown, int number) {
  box->SetActive(shown);
  text->SetText(std::to_string(number));
}

void CommonCardDetail::ShowPicture(bool big) {
  engine::Image& picture = big ? *ImgIconBig : *ImgIcon;
  ImgIconBig->Object().SetActive(big);
  ImgIcon->Object().SetActive(!big);
  TextDest->Object().SetActive(!big);
  Plate->SetAnchoredPosition({0, big ? 0 : kTextHeight});
  if (const engine::SpritePtr sprite = engine::FindSprite(cardDetail_->icon)) picture.sprite = sprite;
  const std::string_view type = Constant::Pick(Constant::ImgHeroCardTypePath, cardDetail_->colorTy);
  ImgType->Object().SetActive(!type.empty());
  if (!type.empty()) ImgType->sprite = engine::FindSprite(type);
}

void CommonCardDetail::ShowFrame(const std::string& path) {
  ImgBg->sprite = engine::FindSprite(path);
}

}  // namespace Game
