/*
 * Turns cards from CardModel into faces to display, and works out how much a skill gains from one
 * level to the next. CreateCardDetail makes a face for each skill of a hero through MakeSkill,
 * adds the card's own through CreateSingleCardDetail and sorts them by kind. The texts come from
 * GetCardDetailDesc, which needs the kind, skill and level row set beforehand. For upgrades, the
 * cell builders pair the rows of two adjacent levels, and GetSkillAddedAttack evaluates one
 * formula on both. Faces and cells only point at table rows.
 */
#include "model/cards/card_detail.h"

#include <algorithm>

#include "config/desc_expression.h"
#include "config/hero_pictures.h"
#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "config/split.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/cards/flash_card_model.h"
#include "model/player/player_model.h"

namespace Game {

namespace {

void FillHero(CardDetail& face, const HeroCard& card, int skinID, int lv) {
  face.ty = CardDetailType::HeroCard;
  face.name = card.cfg->hero_name();
  face.icon = card.cfg->GetUIem(skinID);
  face.iconBig = card.cfg->GetPeakPortrait(skinID);
  face.mp = card.mp;
  face.cfgHeroLvUp = lv ? Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(card.id, lv) : card.cfgLvUp;
  face.cfgHero = card.cfg;
}

CardDetailType KindOfSkill(int skill_type) {
  switch (static_cast<SkillType>(skill_type)) {
    case SkillType::SUPER_SKILL:
      return CardDetailType::SuperCard;
    case SkillType::ATTACK:
      return CardDetailType::AtkCard;
    case SkillType::BASE_SKILL:
      return CardDetailType::SkillCard;
    case SkillType::DERIVATIVE_SKILL:
      return CardDetailType::ExtCard;
    // A type not listed counts as HeroCard; CreateSingleSkillCardDetail turns that into SuperCard,
    // CreateCardDetail leaves it.
    default:
      return CardDetailType::HeroCard;
  }
}

// Takes level, class and stats from the hero. If the skill has no table row the face is returned
// early: it is never null, but stays a HeroCard without name or picture, and its text will be
// empty.
std::shared_ptr<CardDetail> MakeSkill(int id, const HeroCard& hero, int skinID, int flashCard, int talentId) {
  auto face = std::make_shared<CardDetail>();
  face->id = id;
  face->lv = hero.lv;
  face->talentID = talentId;
  face->flashCardType = flashCard == -1 ? hero.flashCardType() : FlashCardModel::GetTypeByItemID(flashCard);
  face->colorTy = hero.colorTy;
  face->active = hero.active;
  face->cfgHero = hero.cfg;
  face->cfgHeroLvUp = hero.cfgLvUp;
  face->cfgSkillDefine = Cfg_SkillDefine_JsonReader::GetConfig(id);
  if (!face->cfgSkillDefine) return face;
  face->ty = KindOfSkill(face->cfgSkillDefine->skill_type);
  face->name = face->cfgSkillDefine->name();
  face->icon = InCostume(face->cfgSkillDefine->image, skinID);
  face->mp = face->cfgSkillDefine->mp;
  return face;
}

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
  // Overrides the level that the caller took from `lv`. This happens before the text is worked
  // out, because GetCardDetailDesc passes the level on as EquipLv.
  face.lv = card.lv;  // they have none
  face.name = card.cfg->itemName();
  face.cfgSkillDefine = Cfg_SkillDefine_JsonReader::GetConfig(card.cfg->para1);
  if (face.cfgSkillDefine) face.icon = face.cfgSkillDefine->image;
}

}  // namespace

// Here `lv` 0 also makes the fillers use the card's own level row, so the level shown and the
// stats agree.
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

// Equipment and battle items give a single face. `isExtra` reaches only the texts of the skills;
// the card's own face is made with the ordinary one.
std::vector<CardDetailPtr> CreateCardDetail(int id, int flashCard, int talentId, bool isExtra) {
  const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(id);
  if (!card) return {};
  std::vector<CardDetailPtr> faces;
  if (const auto* hero = dynamic_cast<const HeroCard*>(card.get())) {
    for (const int skill : talentId < 1 ? Cfg_HeroTalent_JsonReader::GetHeroSkillList(id)
                                        : Cfg_HeroTalent_JsonReader::GetSkillList(talentId)) {
      const auto face = MakeSkill(skill, *hero, hero->activeSkinID, flashCard, talentId);
      face->desc = GetCardDetailDesc(*face, isExtra);
      faces.push_back(face);
    }
  }
  faces.push_back(CreateSingleCardDetail(id, 0, flashCard, 0, 1));
  // Follows the order of CardDetailType, so super skills come before the hero and derivative ones
  // go last. Being stable, it keeps skills of one kind in list order: attack 11, base 12, super 13
  // and the hero become 13, hero, 11, 12.
  std::ranges::stable_sort(faces, {}, &CardDetail::ty);
  return faces;
}

CardDetailPtr CreateSingleSkillCardDetail(int id, int skilID, int heroLv, int flashCard, int talentId,
                                          int skinID) {
  const auto hero = std::dynamic_pointer_cast<HeroCard>(Singleton<CardModel>::Ref().GetBaseCard(id));
  if (!hero) return nullptr;
  const auto face = MakeSkill(skilID, *hero, skinID, flashCard, talentId);
  // The text gets this as EquipLv. Attack and health come from the row of `heroLv`, which must
  // therefore be set before the text is made.
  face->lv = 1;
  if (face->ty == CardDetailType::HeroCard) face->ty = CardDetailType::SuperCard;
  if (heroLv) face->cfgHeroLvUp = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(id, heroLv);
  face->desc = GetCardDetailDesc(*face, false);
  return face;
}

// Each face gets a cell, so the indexes match. A face without a skill, such as the hero's own,
// gets empty tips, for which GetSkillAddedAttack answers 0.
std::vector<CardUpdateTipsCell> CreateHeroCardUpgradeTipsCells(
    int cardID, int level, const std::vector<CardDetailPtr>& cardDetailList) {
  std::vector<CardUpdateTipsCell> cells;
  for (const CardDetailPtr& face : cardDetailList)
    cells.push_back({.skillID = face->id,
                     .atkTips = face->cfgSkillDefine ? face->cfgSkillDefine->atkTips1() : "",
                     .cfgSkillDefine = face->cfgSkillDefine,
                     .curCfgHeroLvUp = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(cardID, level),
                     .nextCfgHeroLvUp = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(cardID, level + 1)});
  return cells;
}

// The cell points at `skillCfg`, which has to outlive it.
CardUpdateTipsCell CreateEquipCardUpgradeTipsCell(int cardID, int level,
                                                  const Cfg_SkillDefine_JsonData& skillCfg) {
  return {.skillID = skillCfg.skill_id,
          .atkTips = skillCfg.atkTips1(),
          .cfgSkillDefine = &skillCfg,
          .curCfgEquipLvUp = Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(cardID, level),
          .nextCfgEquipLvUp = Cfg_EquipLvUp_JsonReader::GetEquipLvUpCfg(cardID, level + 1)};
}

int GetSkillAddedAttack(const CardUpdateTipsCell& cell) {
  const Cfg_SkillDefine_JsonData* skill = cell.cfgSkillDefine;
  // One complete pair of rows guarantees that both calls of `attack` below have a hero row or an
  // equipment row to read.
  const bool levels_known =
      (cell.curCfgHeroLvUp && cell.nextCfgHeroLvUp) || (cell.curCfgEquipLvUp && cell.nextCfgEquipLvUp);
  // "{2} Damage": the third of the text's numbers.
  const size_t end = cell.atkTips.find('}');
  // An `end` below 2 leaves nothing between the braces, as in "{}".
  if (!skill || !levels_known || end == std::string::npos || end < 2) return 0;
  const std::string* formulas[] = {&skill->descPara1, &skill->descPara2, &skill->descPara3,
                                   &skill->descPara4};
  // For "{2} Damage" `end` is 2, so one character is read and index 2 picks descPara3. What does
  // not parse becomes -1, and 4 or more lies outside the four formulas; both give 0.
  const int index = ParseInt(std::string_view(cell.atkTips).substr(1, end - 1)).value_or(-1);
  if (index < 0 || index >= std::ssize(formulas) || formulas[index]->empty()) return 0;

  const auto attack = [&](const Cfg_HeroLvUp_JsonData* hero, const Cfg_EquipLvUp_JsonData* equip) {
    ExpressionParam input{.CfgSkillDefine = skill,
                          .SkillLv = 1,
                          .CurAtk = hero ? hero->attack : equip->equipStdAtk,
                          .PlayerLv = Singleton<PlayerModel>::Ref().BaseInfo.playerLv};
    input.CurHp = input.MaxHp = hero ? hero->hpMax : 1;
    // The last two digits of the row's id are passed as the level: id 30107 gives 7.
    if (equip) input.EquipLv = equip->id % 100;
    int shown = 0, unchanged = 0;
    SkillDescExpression::RunParameterExpNum(*formulas[index], input, shown, unchanged);
    return shown;
  };
  // With 120 now and 135 on the next level the answer is 15; a value that falls gives 0.
  return std::max(0, attack(cell.nextCfgHeroLvUp, cell.nextCfgEquipLvUp) -
                         attack(cell.curCfgHeroLvUp, cell.curCfgEquipLvUp));
}

std::string GetCardDetailDesc(const CardDetail& cardDetail, bool isExtra) {
  if (!cardDetail.cfgSkillDefine) return {};
  // Battle items grow with the player.
  const int player = std::max(1, Singleton<PlayerModel>::Ref().BaseInfo.playerLv);
  ExpressionParam input{
      .CfgSkillDefine = cardDetail.cfgSkillDefine, .PlayerLv = player, .EquipLv = cardDetail.lv};
  // Skill faces take the attack and health of the hero's row. Items match neither branch and leave
  // these at their defaults, as does a missing level row.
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
