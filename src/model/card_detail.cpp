/*
 * Builds the face of one card for display: CreateSingleCardDetail finds the card in CardModel,
 * fills what the kinds share, then hands over to the filler for its kind. The text is worked out
 * last, since GetCardDetailDesc reads the kind, skill and level row that the filler has just set.
 * The face keeps plain pointers to table rows and does not own them.
 */
#include "model/card_detail.h"

#include <algorithm>

#include "battle/core/desc_expression.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "foundation/singleton.h"
#include "model/card_model.h"
#include "model/flash_card_model.h"
#include "model/player_model.h"

namespace Game {

namespace {

// A level of 0 means the card's own row; another is looked up, so the stats can differ from those
// of the owned card.
void FillHero(CardDetail& face, const HeroCard& card, int skinID, int lv) {
  face.ty = CardDetailType::HeroCard;
  face.name = card.cfg->hero_name();
  face.icon = card.cfg->GetUIem(skinID);
  face.iconBig = card.cfg->GetPeakPortrait(skinID);
  face.mp = card.mp;
  face.cfgHeroLvUp = lv ? Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(card.id, lv) : card.cfgLvUp;
  face.cfgHero = card.cfg;
}

// Without a skill the face keeps its kind, cost and level row but has no name or picture, and its
// text comes out empty.
void FillEquip(CardDetail& face, const EquipCard& card, int lv) {
  face.ty = CardDetailType::EquipCard;
  face.cfgSkillDefine = card.cfgSkill;
  face.mp = card.mp;
  face.cfgEquipLvUp = lv ? Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(card.id, lv) : card.cfgLvUp;
  if (!card.cfgSkill) return;
  face.name = card.cfgSkill->name();
  face.icon = card.cfgSkill->image;
}

void FillItem(CardDetail& face, const ItemCard& card) {
  face.ty = CardDetailType::ItemCard;
  face.name = card.cfg->itemName();
  face.cfgSkillDefine = Cfg_SkillDefine_JsonReader::GetConfig(card.cfg->para1);
  if (face.cfgSkillDefine) face.icon = face.cfgSkillDefine->image;
}

}  // namespace

// An unknown id gives null. A `skinID` below 1 falls back to the worn skin. Only a `flashCard` of
// -1 keeps the card's own front; 0 is looked up like an item.
CardDetailPtr CreateSingleCardDetail(int id, int skinID, int flashCard, int lv, int num) {
  const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(id);
  if (!card) return nullptr;
  auto face = std::make_shared<CardDetail>();
  face->id = card->id;
  face->num = num;
  face->lv = lv ? lv : card->lv;
  face->flashCardType = flashCard == -1 ? card->flashCardType() : FlashCardModel::GetTypeByItemID(flashCard);
  face->colorTy = card->colorTy;
  face->active = card->active;
  if (const auto* hero = dynamic_cast<const HeroCard*>(card.get()))
    FillHero(*face, *hero, skinID < 1 ? hero->activeSkinID : skinID, lv);
  else if (const auto* equip = dynamic_cast<const EquipCard*>(card.get()))
    FillEquip(*face, *equip, lv);
  else if (const auto* item = dynamic_cast<const ItemCard*>(card.get()))
    FillItem(*face, *item);
  if (face->ty != CardDetailType::HeroCard) face->desc = GetCardDetailDesc(*face, false);
  return face;
}

std::string GetCardDetailDesc(const CardDetail& cardDetail, bool isExtra) {
  if (!cardDetail.cfgSkillDefine) return {};
  // Battle items grow with the player.
  const int player = std::max(1, Singleton<PlayerModel>::Ref().BaseInfo.playerLv);
  ExpressionParam input{
      .CfgSkillDefine = cardDetail.cfgSkillDefine, .PlayerLv = player, .EquipLv = cardDetail.lv};
  // Items match neither branch and pass no attack or health; a missing level row leaves both at
  // their defaults too.
  if (cardDetail.ty == CardDetailType::EquipCard && cardDetail.cfgEquipLvUp) {
    input.CurAtk = cardDetail.cfgEquipLvUp->equipStdAtk;
    input.CurHp = input.MaxHp = cardDetail.cfgEquipLvUp->hpMaxAdd;
  } else if (cardDetail.ty != CardDetailType::ItemCard && cardDetail.cfgHeroLvUp) {
    input.CurAtk = cardDetail.cfgHeroLvUp->attack;
    input.CurHp = input.MaxHp = cardDetail.cfgHeroLvUp->hpMax;
  }
  return isExtra ? SkillDescExpression::RunParameterExprExtra(input)
                 : SkillDescExpression::RunParameterExpr(input);
}

}  // namespace Game
