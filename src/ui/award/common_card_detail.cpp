/*
 * Fills one big card from a CardDetail and runs the keyword tip beside it. Init stores the card,
 * picks one of four layouts by its type, then sets the talent mark and, if asked, prepares the
 * tip. The layouts share ShowNumber, ShowPicture and ShowFrame, and each sets the number boxes
 * anew, so whatever a caller wants hidden or flipped must be asked for after Init. SetExtValue
 * must come before it. The object is reused: OnReset and OnRecycle clear what one card would
 * otherwise leave to the next.
 */
#include "ui/award/common_card_detail.h"

#include <utility>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "model/cards/flash_card_model.h"
#include "ui/dialogs/battle_card_tip_item.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/tiles/card_finery.h"

namespace Game {

DESCRIBED(CommonCardDetail)

namespace {

constexpr float kTextHeight = 54;  // of the words below the name

/// Of a skill: that of its hero.
int RarityOf(const CardDetail& card) {
  // Only equipment is looked up here, since its rarity is not reached through cfgHero. A card with
  // neither a hero nor an equipment row counts as 0.
  const auto* equipment =
      card.ty == CardDetailType::EquipCard ? Cfg_Equip_JsonReader::GetConfig(card.id) : nullptr;
  return card.cfgHero ? card.cfgHero->rare : equipment ? equipment->rare : 0;
}

}  // namespace

void CommonCardDetail::Init(CardDetailPtr cardDetail, bool isShowKeywordNow, bool needKeyword) {
  cardDetail_ = std::move(cardDetail);
  // A null card leaves the texts and pictures as they were, but cardDetail_ is now empty, so
  // DelayShowKeyWordTip does nothing.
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
    // Every type not named above is laid out as a skill; ShowTalent draws the same line.
    default:
      FullSkill();
      break;
  }
  ShowTalent();
  // Also cancels a showing still pending from the card before, which would otherwise open over
  // this one.
  HideShowKeyWordTip();
  // The tip explains words of the text, and a hero's layout hides that text.
  if (!needKeyword || cardDetail_->ty == CardDetailType::HeroCard) return;
  FillKeyWordTip();
  constexpr float kMoment = 0.3f;
  // Without isShowKeywordNow the tip is filled but stays hidden until someone calls
  // DelayShowKeyWordTip.
  if (isShowKeywordNow) DelayShowKeyWordTip(kMoment);
}

void CommonCardDetail::OnReset() {
  RecycleAsset::OnReset();
  ResetFlip();
}

// The pending call is cancelled first, then the entries are recycled while their parent still
// exists, and only then is the parent destroyed. The extra values are zeroed here and not in Init,
// so they last through repeated Inits until the card is recycled.
void CommonCardDetail::OnRecycle() {
  RecycleAsset::OnRecycle();
  HideShowKeyWordTip();
  BattleCardTipItem::RecycleAll(keyWordTip_);
  if (keyWordTip_) keyWordTip_->Destroy();
  extAtk_ = extHp_ = 0;
  HideStarInfo();
}

void CommonCardDetail::FullHero() {
  const CardDetail& card = *cardDetail_;
  // Without a row for this level, health and attack are hidden instead of showing the extra values
  // alone. With one they add up: hpMax 300 and extHp_ 20 show 320.
  const auto* level = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(card.id, card.lv);
  ShowPicture(true);
  TranMp->SetActive(false);  // his cards cost mana, not he
  ShowNumber(TranLv, TextLv, true, card.lv);
  ShowNumber(TranHp, TextHp, level, level ? extHp_ + level->hpMax : 0);
  ShowNumber(TranAtk, TextAtk, level, level ? extAtk_ + level->attack : 0);
  ShowFrame(FlashCardModel::HeroCardFront(card.colorTy, 0));
}

void CommonCardDetail::FullEquip() {
  const CardDetail& card = *cardDetail_;
  ShowPicture(false);
  ShowNumber(TranMp, TextMp, true, card.mp);
  ShowNumber(TranLv, TextLv, true, card.lv);
  // Health shows what the equipment adds at its level, and the box disappears if there is no level
  // row.
  ShowNumber(TranHp, TextHp, card.cfgEquipLvUp, card.cfgEquipLvUp ? card.cfgEquipLvUp->hpMaxAdd : 0);
  ShowNumber(TranAtk, TextAtk, false, 0);
  ShowFrame(FlashCardModel::CardFront("Equip", card.flashCardType, "Big"));
}

void CommonCardDetail::FullItem() {
  ShowPicture(false);
  for (const auto& box : {TranMp, TranLv, TranHp, TranAtk}) box->SetActive(false);
  ShowFrame(FlashCardModel::CardFront("Item", cardDetail_->flashCardType, "Big"));
}

void CommonCardDetail::FullSkill() {
  const CardDetail& card = *cardDetail_;
  ShowPicture(false);
  for (const auto& box : {TranLv, TranHp, TranAtk}) box->SetActive(false);
  ShowNumber(TranMp, TextMp, card.ty != CardDetailType::AtkCard, card.mp);
  const bool super = card.ty == CardDetailType::SuperCard;
  // Replaces the number that ShowNumber has just written, so it must stay after that call.
  if (super) TextMp->SetText(LanguageMgr::LanguageUI("UICardDetailCell_1"));
  SetPicture(TranMp->GetBelow<engine::Image>(), super ? "card.cost.super" : "card.cost");
  ShowFrame(FlashCardModel::CardFront(card.colorTy, card.flashCardType, false));
}

/// What a talent has made of a hero's card.
void CommonCardDetail::ShowTalent() {
  const CardDetail& card = *cardDetail_;
  const bool skill = card.ty != CardDetailType::HeroCard && card.ty != CardDetailType::EquipCard &&
                     card.ty != CardDetailType::ItemCard;
  const Cfg_HeroTalent_JsonData* talent = nullptr;
  if (skill && card.talentID > 0)
    Cfg_HeroTalent_JsonReader::TryGetHeroTalentBySkill(card.id, card.cfgHero ? card.cfgHero->hero_id : 0,
                                                       card.talentID, talent);
  TalentObj->SetActive(talent);
  if (!talent) return;
  TextTalentName->SetText(talent->name());
  SetPicture(TalentIcon, talent->icon_small);
}

void CommonCardDetail::SetExtValue(int extAtk, int extHp) {
  extAtk_ = extAtk;
  extHp_ = extHp;
}

void CommonCardDetail::SetStarValue(int star) {
  // Both parts are optional in the layout; a card that lacks either shows no star.
  if (!StarObj || !TxtStar) return;
  TxtStar->SetText(std::to_string(star));
  StarObj->SetActive(true);
}

void CommonCardDetail::HideStarInfo() {
  if (StarObj) StarObj->SetActive(false);
}

// Works only after Init, because the layouts switch these boxes on again.
void CommonCardDetail::HideAttrInfo() {
  for (const auto& box : {TranLv, TranHp, TranAtk}) box->SetActive(false);
}

void CommonCardDetail::Flip() {
  // A scale of -1 in x mirrors the portrait. ShowPicture decides whether the portrait is active,
  // so a flip asked for before a hero was shown may have no effect.
  if (ImgIconBig->Object().ActiveSelf()) ImgIconBig->Object().SetLocalScale({-1, 1, 1});
}

void CommonCardDetail::ResetFlip() {
  ImgIconBig->Object().SetLocalScale(1);
}

// ---- The words on the card, explained beside it ----

engine::Object* CommonCardDetail::TipPlace() const {
  // A card right of the middle, say at x = 200, opens its tip to the left if it has that panel; at
  // 0 or below it opens to the right. The result is null if the chosen panel is missing.
  return (PanelTipLeft && Object().LocalPosition().x > 0 ? PanelTipLeft : PanelTipRight).Get();
}

void CommonCardDetail::FillKeyWordTip() {
  if (!TipPlace()) return;
  // The tip object is loaded once and kept for later cards; only its entries are recycled and
  // filled again.
  if (!keyWordTip_)
    keyWordTip_ = UITools::LoadPrefab(LoadConfigMgr::GetResourceCode(Constant::UICardTipPrefab));
  if (!keyWordTip_) return;
  keyWordTip_->SetActive(false);
  BattleCardTipItem::RecycleAll(keyWordTip_);
  AddFirstTip(*keyWordTip_);
  BattleCardTipItem::AddKeyWords(keyWordTip_.Get(), cardDetail_->cfgSkillDefine);
}

void CommonCardDetail::DelayShowKeyWordTip(float delay) {
  if (!keyWordTip_ || !cardDetail_ || cardDetail_->ty == CardDetailType::HeroCard) return;
  // The place is chosen when the delay is over and not when the tip is filled, so a card that has
  // moved meanwhile still gets the right side. The entries are refreshed last, once they are in
  // place and active.
  Invoke("ShowKeyWordTip", delay, 0, [this] {
    if (!keyWordTip_) return;
    keyWordTip_->SetParent(TipPlace());
    keyWordTip_->ResetLocal();
    keyWordTip_->SetActive(true);
    for (BattleCardTipItem* tip : BattleCardTipItem::AllBelow(keyWordTip_)) tip->Refresh();
  });
}

void CommonCardDetail::HideShowKeyWordTip() {
  CancelInvoke("ShowKeyWordTip");
  if (keyWordTip_) keyWordTip_->SetActive(false);
}

void CommonCardDetail::ShowNumber(const engine::Ref<engine::Object>& box,
                                  const engine::Ref<engine::Text>& text, bool shown, int number) {
  box->SetActive(shown);
  text->SetText(std::to_string(number));
}

// Exactly one of the two pictures is visible. The small one goes with the text, and the plate then
// moves up by kTextHeight to make room for it; the finery gets the same offset.
void CommonCardDetail::ShowPicture(bool big) {
  engine::Image& picture = big ? *ImgIconBig : *ImgIcon;
  ImgIconBig->Object().SetActive(big);
  ImgIcon->Object().SetActive(!big);
  TextDest->Object().SetActive(!big);
  Plate->SetAnchoredPosition({0, big ? 0 : kTextHeight});
  // An icon that cannot be found leaves the sprite that was there.
  if (const engine::SpritePtr sprite = engine::FindSprite(cardDetail_->icon)) picture.sprite = sprite;
  Object().GetBelow<CardFinery>(true)->Show(RarityOf(*cardDetail_), cardDetail_->icon, big ? 0 : kTextHeight);
  const std::string_view type = Constant::Pick(Constant::ImgHeroCardTypePath, cardDetail_->colorTy);
  // A colour without a class picture hides the image, so that the one of an earlier card does not
  // remain.
  ImgType->Object().SetActive(!type.empty());
  if (!type.empty()) ImgType->sprite = engine::FindSprite(type);
}

void CommonCardDetail::ShowFrame(const std::string& path) {
  ImgBg->sprite = engine::FindSprite(path);
}

}  // namespace Game
