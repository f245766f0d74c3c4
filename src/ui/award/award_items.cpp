/*
 * Fills the tiles that show awarded things: ordinary items, costumes and talent stones. The Init
 * methods look an item up in the config tables and write its texts and pictures into the parts of
 * the tile; where a table has no entry they stop early or leave that part blank. The OnReset
 * methods clear a tile for its next use. For tiles that are also an AwardTile, the touch listeners
 * stay on the object while the actions behind them come and go, so a screen sets its actions after
 * a reset, not before.
 */
#include "ui/award/award_items.h"

#include <algorithm>

#include "config/battle_tables.h"
#include "config/collectable_tables.h"
#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skin_tables.h"
#include "engine/core/log.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/text_format.h"
#include "model/cards/card_model.h"
#include "model/player/item_model.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"
#include "ui/tiles/item_icons.h"

namespace Game {

DESCRIBED(CommonAwardItem)
DESCRIBED(CommonSkinAward)
DESCRIBED(UICommonTalentStoneAward)
DESCRIBED(UICommonTalentStoneItem)

namespace {

/// Shows the picture in its own size; one that is missing leaves the image as it was.
void ShowPicture(engine::Image& image, const std::string& path) {
  const engine::SpritePtr sprite = path.empty() ? nullptr : engine::FindSprite(path);
  if (!sprite) return;
  image.sprite = sprite;
  image.SetNativeSize();
}

/// Rarities from 1. Those without a mark show none.
void ShowRarityIcon(engine::Image& image, int rarity) {
  SetPicture(&image, Constant::Pick(Constant::TalentStoneRarityIcon, rarity));
}

std::string Count(int num) {
  return Format("x{0}", num);
}

}  // namespace

// ---------------------------------------------------------------- touches

void AwardTile::TakeTouches(engine::Component& tile) {
  // Builds a listener that looks the action up at the moment of the touch, so actions set later
  // still count and an unset one does nothing. The action is copied into `call` before it runs,
  // because it may itself replace the actions or reset the tile.
  const auto answer = [this, &tile](Action AwardTile::* action) {
    return MessageHandler(&tile, [this, action](engine::Args) {
      if (const Action call = this->*action) call(*this);
    });
  };
  UITools::RegisterClickListener(&tile.Object(), answer(&AwardTile::clickAction_));
  UITools::RegisterBeginLongClickListener(&tile.Object(), answer(&AwardTile::longClickAction_));
  UITools::RegisterEndLongClickListener(&tile.Object(), answer(&AwardTile::longClickCancelAction_));
}

// Drops the actions but not the listeners, which belong to the object and are not registered
// again.
void AwardTile::ResetTile() {
  clickAction_ = longClickAction_ = longClickCancelAction_ = {};
  ExtraData = AwardSelectId = 0;
  NotCanSelected = false;
}

// ---------------------------------------------------------------- items

void CommonAwardItem::Awake() {
  TakeTouches(*this);
}

void CommonAwardItem::OnReset() {
  RecycleAsset::OnReset();
  ResetTile();
  itemJsonData = nullptr;
  ImgIcon->sprite = nullptr;
  ImgIcon->SetEnabled(false);
  // ShowCollectable may have shrunk the icon, and Init never sets a scale, so without this a card
  // back would leave the next item tiny.
  ImgIcon->Object().SetLocalScale(1);
  if (AvatarObj) AvatarObj->SetActive(false);
  if (Fortune) Fortune->SetActive(false);
}

// The count is written first and stays when the table lacks the item. A collectable then has it
// replaced by its kind, while coins and activity items keep the count and get their name as well.
void CommonAwardItem::Init(int id, int num) {
  SelectId = id;
  TextNum->SetText(Count(num));
  TextName->SetText("");
  itemJsonData = Cfg_Item_JsonReader::GetConfig(id);
  if (!itemJsonData) {
    engine::LogWarning("ItemIcon.Init Failed! {} is not exist in item table.", id);
    return;
  }
  const ItemType type = itemJsonData->GetItemType();
  const std::string kind = GetItemTypeName(type);
  if (!kind.empty()) TextNum->SetText(kind);
  if (!kind.empty() || type == ItemType::Coin || type == ItemType::ActiveTask)
    TextName->SetText(itemJsonData->itemName());
  const engine::SpritePtr sprite = engine::FindSprite(itemJsonData->icon);
  if (!sprite) return;
  // Avatars and frames have their own group of images. ImgIcon is not enabled for them, so after a
  // reset it stays hidden.
  if (type == ItemType::Avatar || type == ItemType::AvatarFrame) {
    SetAvatarData(type, sprite);
    return;
  }
  ImgIcon->SetEnabled(true);
  ImgIcon->sprite = sprite;
  ImgIcon->SetNativeSize();
  if (Fortune) Fortune->SetActive(IsFortune(*itemJsonData, num));
  // The images of the heap repeat the icon, so they are filled only while Fortune is showing.
  if (Fortune && Fortune->ActiveSelf())
    for (engine::Image* one : Heap->GetAllBelow<engine::Image>()) one->sprite = sprite;
}

std::string CommonAwardItem::GetItemTypeName(ItemType itemType) {
  switch (itemType) {
    case ItemType::Avatar:
      return LanguageMgr::LanguageUI("UI_Common_Award_Tip01");
    case ItemType::AvatarFrame:
      return LanguageMgr::LanguageUI("UI_Common_Award_Tip02");
    case ItemType::Emotion:
      return LanguageMgr::LanguageUI("UI_Common_Award_Tip03");
    case ItemType::CardBack:
      return LanguageMgr::LanguageUI("UI_Common_Award_Tip04");
    case ItemType::Monument:
      return LanguageMgr::LanguageUI("UI_Common_Award_Tip05");
    default:
      return {};
  }
}

// An avatar is put into the standard frame at full scale. A frame is shown by itself: the avatar
// image is hidden, the frame takes the item's sprite at half scale, and the icon area is 110
// instead of 122. Tiles without these optional parts show no picture here.
void CommonAwardItem::SetAvatarData(ItemType itemType, const engine::SpritePtr& sprite) {
  if (!AvatarObj || !ImgAvatar || !ImgFrame) return;
  const bool avatar = itemType == ItemType::Avatar;
  ImgIconRect->SetSize(engine::Vec2(avatar ? 122 : 110));
  if (avatar) ImgAvatar->sprite = sprite;
  ImgAvatar->Object().SetActive(avatar);
  ImgFrame->sprite =
      itemType == ItemType::AvatarFrame ? sprite : engine::FindSprite("UI_Lobby_Basic_Avatar_Frame");
  ImgFrame->SetNativeSize();
  ImgFrame->Object().SetLocalScale(avatar ? 1 : 0.5f);
  AvatarObj->SetActive(true);
}

// Reads para1 of the item as the id of the costume, so it makes sense for costume items only. Null
// when either table has no entry.
const Cfg_HeroSkin_JsonData* CommonAwardItem::GetItemCfg(int itemID) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemID);
  return item ? Cfg_HeroSkin_JsonReader::GetConfig(item->para1) : nullptr;
}

void CommonAwardItem::InitSkin(int id, int num) {
  SelectId = id;
  itemJsonData = Cfg_Item_JsonReader::GetConfig(id);
  TextNum->SetText(Count(num));
  const auto* skin = GetItemCfg(id);
  if (!skin) return;
  ImgIcon->SetEnabled(true);
  ShowPicture(*ImgIcon, skin->uiem);
}

// Here `id` is the collectable's id in its own table, not an item id, and SelectId keeps it as
// such. The item is found backwards, as the first of this type whose para1 equals `id`; searching
// within one type matters because para1 means something else for other types. Without a match the
// tile still shows its texts and picture, but ShowItemTips stays silent.
void CommonAwardItem::ShowCollectable(int id, ItemType type, const std::string& itemName,
                                      const std::string& picture, float scale) {
  SelectId = id;
  const auto items = Cfg_Item_JsonReader::GetItemsByType(type);
  const auto item = std::ranges::find(items, id, &Cfg_Item_JsonData::para1);
  itemJsonData = item == items.end() ? nullptr : *item;
  TextNum->SetText(GetItemTypeName(type));
  TextName->SetText(itemName);
  if (picture.empty()) return;
  ImgIcon->SetEnabled(true);
  ShowPicture(*ImgIcon, picture);
  // Comes on top of the native size: at 0.24 a picture 500 wide shows 120 wide.
  ImgIcon->Object().SetLocalScale(scale);
}

void CommonAwardItem::InitEmotion(int id, ItemType type, const std::string& itemName) {
  const auto* emotion = Cfg_Emotion_JsonReader::GetConfig(id);
  ShowCollectable(id, type, itemName, emotion ? emotion->image : "", 1);
}
void CommonAwardItem::InitCardBack(int id, ItemType type, const std::string& itemName) {
  const auto* back = Cfg_CardBack_JsonReader::GetConfig(id);
  ShowCollectable(id, type, itemName, back ? back->cardBack : "", 0.24f);  // as large as a whole card
}
void CommonAwardItem::InitMonument(int id, ItemType type, const std::string& itemName) {
  const auto* monument = Cfg_Monument_JsonReader::GetConfig(id);
  ShowCollectable(id, type, itemName, monument ? monument->icon : "", 1);
}

void CommonAwardItem::ShowItemTips() {
  if (!itemJsonData) return;
  const std::string name = itemJsonData->itemName(), desc = itemJsonData->itemDesc();
  if (!name.empty() || !desc.empty()) UITools::ShowItemTips(name, desc, 1);
}

// ---------------------------------------------------------------- costumes

void CommonSkinAward::ShowSkinData(int id, bool isCanSelect) {
  SelectId = id;
  TextNum->SetText(LanguageMgr::LanguageUI("UI_SelectAward_Tips01"));
  SetPicture(HeroIcon, GetHeroAvatarIcon(id));
  // Only a tile offered for choice is marked and barred. In a plain display an owned costume looks
  // like any other.
  NotCanSelected = isCanSelect && Singleton<ItemModel>::Ref().IsEnough(id, 1);
  Owned->SetActive(NotCanSelected);
}

// Also writes the costume's name, so calling it has a visible effect beyond the returned path. For
// an unknown item the name stays as it was.
std::string CommonSkinAward::GetHeroAvatarIcon(int itemID) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemID);
  if (!item) return {};
  SkinNameTxt->SetText(item->itemName());
  // A hero item holds the hero's id in para1. A costume id is the hero's id with one more digit,
  // which the integer division drops: 10013 belongs to hero 1001.
  const int hero = item->GetItemType() == ItemType::Hero ? item->para1 : item->para1 / 10;
  const auto* of_hero = Cfg_Item_JsonReader::GetItemDataFromHeroCfgId(hero);
  // A costume shows the icon from its hero's own item, and falls back to its own icon when that
  // item is not in the table.
  return item->GetItemType() == ItemType::Skin && of_hero ? of_hero->avatarIcon : item->avatarIcon;
}

// ---------------------------------------------------------------- talent stones

void UICommonTalentStoneAward::OnReset() {
  // Num needs no clearing, since Init writes it before it can return early.
  RecycleAsset::OnReset();
  ResetTile();
  SetPicture(Icon, "");
  SetPicture(RarityIcon, "");
  Name->SetText("");
}

void UICommonTalentStoneAward::Init(int itemId, int num) {
  Num->SetText(Count(num));
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemId);
  if (!item) return;
  SetPicture(Icon, item->avatarIcon);
  const auto* hero = Cfg_Hero_JsonReader::GetConfig(item->para1);
  Name->SetText(hero ? hero->hero_name() : "");
  const auto card = Singleton<CardModel>::Ref().GetBaseCard(item->para1);
  // Marks start at 1, so an unknown card or a rarity of 0 gets the lowest one.
  ShowRarityIcon(*RarityIcon, card ? std::max(1, card->rare) : 1);
}

// The text is the same for all talent stones, whichever hero they belong to.
void UICommonTalentStoneAward::ShowItemTips() {
  UITools::ShowItemTips(LanguageMgr::LanguageUI("HeroTalent_currency_name"),
                        LanguageMgr::LanguageUI("HeroTalent_currency_desc"), 1);
  AudioMgr::PlayEffect("Btn001");
}

void UICommonTalentStoneItem::Init(int itemID, int num, bool big) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemID);
  const auto card = item ? Singleton<CardModel>::Ref().GetBaseCard(item->para1) : nullptr;
  // Anything that does not lead to a hero card leaves the badge untouched.
  if (!card || card->ty != CardModel::CardItemType::HeroCard) return;
  const auto* hero = Cfg_Hero_JsonReader::GetConfig(card->id);
  const auto* skin = Cfg_HeroSkin_JsonReader::Find(0, card->id);
  // Without a costume entry the picture path is empty; otherwise the big badge takes the large
  // picture and the small one the settlement icon.
  InitUI(card->colorTy, hero ? hero->hero_name() : "", card->rare,
         !skin ? ""
         : big ? skin->uiem
               : skin->battleSettlementIcon,
         num, big);
}

void UICommonTalentStoneItem::InitUI(int heroType, const std::string& name, int rarity,
                                     const std::string& heroIconPath, int num, bool big) {
  // The resource code gives a pattern, which the hero's colour type then completes, so each size
  // has its own set of frames.
  const std::string frames = LoadConfigMgr::GetResourceCode(big ? TALENT_STONE_FRAME_ICON_FORMAT_BIG
                                                                : TALENT_STONE_FRAME_ICON_FORMAT);
  SetPicture(HeroType, Format(frames, heroType));
  if (NameTxt) NameTxt->SetText(name);
  SetPicture(HeroIcon, heroIconPath);
  ShowRarityIcon(*RarityIcon, std::max(1, rarity));
  Num->SetText(std::to_string(num));
}

// The pictures stay until the next InitUI replaces them.
void UICommonTalentStoneItem::OnReset() {
  RecycleAsset::OnReset();
  if (NameTxt) NameTxt->SetText("");
  Num->SetText("");
}

}  // namespace Game
