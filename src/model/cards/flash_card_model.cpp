/*
 * Finds the special fronts of cards in the config tables, counts those a player could buy for a
 * card, and builds the paths of their pictures. An item id leads through its para1 to the flash
 * card row, and that row's order is the type number that the path methods take. The paths are
 * patterns from LoadConfigMgr, filled with that number and, for most, a colour name.
 */
#include "model/cards/flash_card_model.h"

#include <array>

#include "config/collectable_tables.h"
#include "config/item_tables.h"
#include "config/load_config_mgr.h"
#include "foundation/constant.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/time_tools.h"
#include "model/cards/card_model.h"

namespace Game {

namespace {

// The position is the colour number that Colored passes to Pick, so the order must not change.
constexpr std::array<std::string_view, 5> kColors{"Yellow", "Red", "Blue", "Green", "Purple"};

// The type goes in twice because the patterns take it as their first two arguments; the colour
// name is the third.
std::string Colored(std::string_view key, int color, int type) {
  return Format(LoadConfigMgr::GetResourceCode(key), type, type, Constant::Pick(kColors, color));
}

}  // namespace

const Cfg_FlashCard_JsonData* FlashCardModel::GetConfig(int itemID) {
  const Cfg_Item_JsonData* item = Cfg_Item_JsonReader::GetConfig(itemID);
  // The kind is checked first because para1 is a key into a different table for other kinds of
  // item.
  if (!item || item->GetItemType() != ItemType::FlashCard) return nullptr;
  return Cfg_FlashCard_JsonReader::GetConfig(item->para1);
}

int FlashCardModel::GetTypeByItemID(int itemID) {
  const Cfg_FlashCard_JsonData* cfg = GetConfig(itemID);
  return cfg ? cfg->order : 0;
}

// Gives 0 for a card that is unknown or not active. Otherwise it counts the released fronts that
// are neither given by default nor in the bag and whose price the bag can pay.
int FlashCardModel::GetUnlockableFlashCardNum(int cardID) {
  const CardModel::Card card = Singleton<CardModel>::Ref().GetBaseCard(cardID);
  if (!card || !card->active) return 0;
  const ItemModel& bag = Singleton<ItemModel>::Ref();
  int count = 0;
  int seen = 0;
  for (const auto& [id, front] : Cfg_FlashCard_JsonReader::DataInFile()) {
    if (front.cardId != cardID || !Singleton<TimeTools>::Ref().IsEqualOrGreaterThan(front.beginDate))
      continue;
    // Owned and default fronts use up places too: of seven released fronts with the first one
    // owned and the rest affordable, 4 are counted.
    if (++seen > 5) break;  // a card has no more places for them
    // Each price is held against the whole bag, and nothing is deducted in between. Two fronts at
    // 100 each both count with 100 in the bag, though only one could be bought.
    count += front.defaultPossess == 0 && !bag.GetItem(front.activeItem) &&
             bag.IsEnough(front.resourceType, front.consume);
  }
  return count;
}

std::string FlashCardModel::TinyCardFront(int colorType, int flashCardType) {
  return Colored("SglPic_FlashCard_Colored_Tiny", colorType, flashCardType);
}

std::string FlashCardModel::SmallCardFront(int colorType, int flashCardType) {
  return Colored("SglPic_FlashCard_Colored_Small", colorType, flashCardType);
}

std::string FlashCardModel::HeroCardFront(int colorType, int flashCardType) {
  return Colored("SglPic_FlashCard_Colored_Hero_Big", colorType, flashCardType);
}

std::string FlashCardModel::CardFront(int colorType, int flashCardType, bool equip) {
  return Colored(equip ? "SglPic_FlashCard_Colored_Equip_Big" : "SglPic_FlashCard_Colored_Big", colorType,
                 flashCardType);
}

std::string FlashCardModel::CardFront(std::string_view type, int flashCardType, std::string_view tag) {
  return Format(LoadConfigMgr::GetResourceCode("SglPic_FlashCard_General"), flashCardType, flashCardType,
                type, tag);
}

std::string FlashCardModel::CardDispearPath(int flashCardType) {
  // The braces belong to the key that is looked up; the number is put into the pattern found under
  // it.
  return Format(LoadConfigMgr::GetResourceCode("UI_Battle_CardLysisEffect_{0}"), flashCardType);
}

}  // namespace Game
