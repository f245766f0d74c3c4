/*
 * Adds to the big card what an award needs: the amount, a mark for new cards, the rarity and a bar
 * of copies towards the next level. ShowHearAndEquipData has to come before ShowProgress, which
 * uses the stored ItemID to ask the bag whether the player owns the card. ShowProgress finds the
 * card in the collection and hands over to FullHero or FullEquip, and only heroes get the bar.
 * DoProcress draws one state of that bar, and DoProcressWithAnimation calls it again and again
 * with a growing number.
 */
#include "ui/award/common_hero_and_equip_award.h"

#include <algorithm>
#include <cmath>

#include "config/hero_tables.h"
#include "engine/motion/tween.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/player/item_model.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(CommonHeroAndEquipAward)

void CommonHeroAndEquipAward::OnReset() {
  CommonCardDetail::OnReset();
  ResetTile();
  // Stops a running count, which would otherwise go on writing its numbers into the tile's next
  // use.
  engine::KillTweens(*this);
  baseCard_ = nullptr;
  ItemID = 0;
  TranProcress->SetActive(false);
  NewObj->SetActive(false);
  ImgCardRare->Object().SetActive(false);
}

void CommonHeroAndEquipAward::ShowHearAndEquipData(int itemId, int num) {
  ItemID = itemId;
  Name->SetText(Format("x{0}", num));
}

void CommonHeroAndEquipAward::ShowProgress(int id) {
  const CardModel& collection = Singleton<CardModel>::Ref();
  // The three lookups go from the first to the last, and the first hit counts. If none knows the
  // id, the progress part stays as OnReset left it.
  baseCard_ = collection.GetUnActive(id);
  if (!baseCard_) baseCard_ = collection.GetUnActive2(id);
  if (!baseCard_) baseCard_ = collection.GetBaseCard(id);
  if (!baseCard_) return;
  TranProcress->SetActive(true);
  // These are this class's own FullHero and FullEquip. They hide the private ones of
  // CommonCardDetail, which Init goes on calling for the card's face.
  if (baseCard_->ty == CardItemType::HeroCard) FullHero();
  if (baseCard_->ty == CardItemType::EquipCard) FullEquip();
  // Owned equipment lies in the collection, not in the bag.
  const bool owned = baseCard_->ty == CardItemType::EquipCard
                         ? baseCard_->active
                         : Singleton<ItemModel>::Ref().GetItem(ItemID) != nullptr;
  // A card counts as new if it is not owned yet, or if the collection still lists it as newly
  // added.
  NewObj->SetActive(!owned || collection.GetAddNewCard(baseCard_->id));
}

void CommonHeroAndEquipAward::FullHero() {
  const auto& hero = static_cast<const HeroCard&>(*baseCard_);
  TranShowProcress->SetActive(true);
  TranHideProcress->SetActive(false);
  // A hero without a level yet is shown at level 1.
  CardLv->SetText(std::to_string(std::max(1, hero.lv)));
  FullCardRare(hero.cfg->rare);
  if (!hero.cfgLvUp) return;
  const ItemModel::Item* copies = Singleton<ItemModel>::Ref().GetItem(hero.cfgLvUp->consumeId1);
  // No entry in the bag means 0 copies. DoProcress must run before AddUpgradeBarAnim: it lights
  // the level-up image for enough copies alone, and the second call then corrects that by the
  // other conditions.
  DoProcress(copies ? copies->num : 0, hero.cfgLvUp->consumeNum1);
  AddUpgradeBarAnim(*hero.cfgLvUp);
}

void CommonHeroAndEquipAward::FullEquip() {
  TranShowProcress->SetActive(false);
  // Equipment has no bar; its other panel appears if it is active in the collection or at least
  // one lies in the bag.
  TranHideProcress->SetActive(baseCard_->active || Singleton<ItemModel>::Ref().IsEnough(ItemID, 1));
  FullCardRare(baseCard_->rare);
}

void CommonHeroAndEquipAward::FullCardRare(int rare) {
  const std::string_view key = Constant::Pick(Constant::ImgCardRarePaths, rare);
  ImgCardRare->Object().SetActive(!key.empty());
  if (!key.empty()) ImgCardRare->sprite = engine::FindSprite(key);
}

void CommonHeroAndEquipAward::DoProcress(int num, int needNum, float fillAmount) {
  CurNum = num;
  NeedNum = needNum;
  const bool top = needNum == -1;
  const bool below = num < needNum;
  // With 3 of 10 the share is 0.3 and the full bar 44.4 wide; with 12 of 10 it is held at 1, thus
  // 148. A need of 0 or -1 also gives 1, which avoids dividing by zero.
  const float share =
      needNum > 0 ? static_cast<float>(std::clamp(num, 0, needNum)) / static_cast<float>(needNum) : 1;
  TextProcress->SetText(top ? std::to_string(num) : Format("{0}/{1}", num, needNum));
  // At the top level the full bar stays active but transparent, and the text is the bare number
  // without a need.
  ImgProcressFull->color.a = top ? 0 : 1;
  ImgProcressFull->Object().SetWidth(maxProgressWidth_ * share);
  ImgProcressFull->Object().SetActive(!below);
  ImgProcress->Object().SetActive(below);
  ImgProcressLevelUp->Object().SetActive(!top && !below);
  if (below) ImgProcress->fill = fillAmount >= 0 ? fillAmount : share;
}

void CommonHeroAndEquipAward::AddUpgradeBarAnim(const Cfg_HeroLvUp_JsonData& next) {
  const ItemModel& bag = Singleton<ItemModel>::Ref();
  const auto holds = [&](int item, int num) {
    const ItemModel::Item* held = bag.GetItem(item);
    return held && held->num >= num;
  };
  // Going up takes both materials and a sufficient total level of the cards. A need of -1 marks
  // the top level and is ruled out first, since any amount held would satisfy it.
  const bool can = next.consumeNum1 != -1 && holds(next.consumeId1, next.consumeNum1) &&
                   holds(next.consumeId2, next.consumeNum2) &&
                   Singleton<CardModel>::Ref().CheckNeedCardTotalLevel(next.needCardTotalLevel);
  ImgProcressLevelUp->Object().SetActive(can);
  AnimProcressFull->SetActive(can);
}

void CommonHeroAndEquipAward::DoProcressWithAnimation(int num, int needNum, int incrementVal, float seconds,
                                                      std::function<void()> finished) {
  // The count stops at the need: 8 of 10 with 5 more runs from 8 to 10 and not to 13. At the top
  // level 8 with 5 more does reach 13.
  const int most = needNum < 0 ? num + incrementVal : needNum;  // at the top level they only add up
  const auto value = std::make_shared<float>(std::clamp(num, 0, most));
  engine::Tween fill = engine::ValueTo(
      *this, [value] { return *value; },
      [this, value, needNum](float now) {
        *value = now;
        // The text gets whole copies while the fill gets the exact fraction, so the bar glides
        // between the steps: at 3.5 of 10 it reads 3/10 and is filled to 0.35.
        DoProcress(static_cast<int>(now), needNum, needNum > 0 ? now / static_cast<float>(needNum) : 0);
      },
      static_cast<float>(std::clamp(num + incrementVal, 0, most)), seconds);
  if (finished) fill.OnComplete(this, std::move(finished));
}

CardModel::Card CommonHeroAndEquipAward::ShownCard() const {
  return Singleton<CardModel>::Ref().GetBaseCardByItemID(ItemID);
}

void CommonHeroAndEquipAward::ShowItemTips() {
  const auto* item = Cfg_Item_JsonReader::GetConfig(ItemID);
  if (item) UITools::ShowItemTips(item->itemName(), item->itemDesc(), 1);
}

}  // namespace Game
