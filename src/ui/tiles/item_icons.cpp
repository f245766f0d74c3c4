/*
 * Fills reusable icons from the item and skill state tables: Init or SetId looks up a row and sets
 * the picture, and the item icons add a number. OnReset drops the last picture, since the same
 * object later stands for another item. In the item icons an unknown id ends Init before a picture
 * is set. Taps on the bag icons open a tip, while the large icon calls the action it was given.
 */
#include "ui/tiles/item_icons.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "config/item_tables.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(UICommonItemIconBase)
DESCRIBED(UICommonItemIcon)
DESCRIBED(UICommonTalentItemIcon)
DESCRIBED(ItemIconBig)
DESCRIBED(UICommonEquipItem)

namespace {

// 0 and 1 both hide the number; it appears from 2 on.
void ShowCount(engine::Text& text, int num) {
  text.SetText(std::to_string(num));
  text.Object().SetActive(num > 1);
}

void ShowTips(const std::string& name, const std::string& desc) {
  UITools::ShowItemTips(name, desc, 1);
  AudioMgr::PlayEffect("Btn001");
}

}  // namespace

// Skins count in any number. A listed item is judged by its number alone, so 999 coins are no
// fortune and 1000 are, and it never reaches the card check. Other items count only when they
// stand for a card of rarity 3 or more, whatever the number.
bool IsFortune(const Cfg_Item_JsonData& item, int num) {
  constexpr std::pair<int, int> kFortunes[] = {{Constant::CoinItemId, 1000},
                                               {Constant::DiamondItemId, 100},
                                               {Constant::AppearanceItemId, 100},
                                               {Constant::CardPoolTicketItemId, 5},
                                               {Constant::DrawCardAdvancedKeyItemId, 1}};
  constexpr int kEpic = 3;
  if (item.GetItemType() == ItemType::Skin) return true;
  const auto fortune = std::ranges::find(kFortunes, item.itemId, &std::pair<int, int>::first);
  if (fortune != std::end(kFortunes)) return num >= fortune->second;
  const auto card = Singleton<CardModel>::Ref().GetBaseCardByItemID(item.itemId);
  return card && card->rare >= kEpic;
}

void UICommonItemIcon::OnReset() {
  UICommonItemIconBase::OnReset();
  SetGray(false);
  // Undoes HideFrameBg and RemoveClick of the last user.
  ImageFrameBg->color.a = 1;
  ImageFrameBg->takes_touches = true;
  if (ImageIcon) ImageIcon->SetEnabled(false);  // of the last item
  if (textItemNum) textItemNum->Object().SetActive(false);
  if (Fortune) Fortune->SetActive(false);
}

void UICommonItemIcon::Init(int itemId, int num) {
  UICommonItemIconBase::Init(itemId, num);
  // Stored even when null, so that a tap after a failed Init shows no tip of the item before.
  itemCfg_ = Cfg_Item_JsonReader::GetConfig(itemId);
  if (!itemCfg_) {
    engine::LogWarning("UICommonItemIcon.Init Failed! {} is not exist in item table.", itemId);
    return;
  }
  SetPicture(ImageIcon, itemCfg_->icon);
  if (textItemName) textItemName->SetText(itemCfg_->itemName());
  if (textItemNum) ShowCount(*textItemNum, num);
  if (Fortune) Fortune->SetActive(IsFortune(*itemCfg_, num));
}

void UICommonItemIcon::SetGray(bool gray) {
  for (engine::Image* image : {ImageFrameBg.Get(), ImageIcon.Get()}) UITools::Gray(gray, image);
  // Going back from grey does not bring Fortune back; only Init switches it on.
  if (gray && Fortune) Fortune->SetActive(false);
}

void UICommonItemIcon::OnClick() {
  if (isShowTips_ && itemCfg_) ShowTips(itemCfg_->itemName(), itemCfg_->itemDesc());
}

void UICommonTalentItemIcon::OnReset() {
  UICommonItemIconBase::OnReset();
  SetGray(false);
  Icon->SetEnabled(false);  // of the last stone
  RarityIcon->SetEnabled(false);
}

void UICommonTalentItemIcon::Init(int itemId, int num) {
  UICommonItemIconBase::Init(itemId, num);
  ShowCount(*Num, num);
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(itemId);
  if (!item) return;
  SetPicture(Icon, item->avatarIcon);
  // para1 of the stone's item is used as a card id. No such card, or a rarity below 1, picks the
  // mark for 1; an empty mark hides the image.
  const auto card = Singleton<CardModel>::Ref().GetBaseCard(item->para1);
  const std::string_view mark =
      Constant::Pick(Constant::TalentStoneRarityIcon, card ? std::max(card->rare, 1) : 1);
  RarityIcon->SetEnabled(!mark.empty());
  if (!mark.empty()) RarityIcon->sprite = engine::FindSprite(mark);
}

void UICommonTalentItemIcon::SetGray(bool gray) {
  for (const auto& image : {Background, Frame, Icon, RarityIcon}) UITools::Gray(gray, image.Get());
}

void UICommonTalentItemIcon::OnClick() {
  ShowTips(LanguageMgr::LanguageUI("HeroTalent_currency_name"),
           LanguageMgr::LanguageUI("HeroTalent_currency_desc"));
}

void ItemIconBig::OnReset() {
  RecycleAsset::OnReset();
  // The next user must not get this one's action.
  clickAction_ = {};
  ImageFrameBg->color.a = 1;
  if (ImageIcon) ImageIcon->SetEnabled(false);
  if (textItemNum) textItemNum->SetText("");
  ShowAwardNum(true);
}

void ItemIconBig::Init(int id, int num) {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(id);
  if (!item) {
    engine::LogWarning("ItemIcon.Init Failed! {} is not exist in item table.", id);
    return;
  }
  ItemData = item;
  SetPicture(ImageIcon, item->icon);
  if (textItemNum) textItemNum->SetText(Format("x{0}", num));
}

void ItemIconBig::ShowAwardNum(bool show) {
  if (textItemNum) textItemNum->Object().SetActive(show);
}

void ItemIconBig::OnClick() {
  // Called through a copy, as the action may reset this icon, and OnReset would then destroy
  // clickAction_ while it runs.
  if (const Action action = clickAction_) action(ItemData);
}

void UICommonEquipItem::OnReset() {
  RecycleAsset::OnReset();
  SetId(0);
  // SetId leaves the sprite alone when it finds no row, so it is cleared by hand.
  SkillIcon->sprite = nullptr;
}

void UICommonEquipItem::SetId(int id) {
  id_ = id;
  SkillIcon->SetEnabled(id > 0);
  const Cfg_SkillState_JsonData* state = Cfg_SkillState_JsonReader::GetConfig(id);
  if (state) SkillIcon->sprite = engine::FindSprite(state->icon);
}

}  // namespace Game
