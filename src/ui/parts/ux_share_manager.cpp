/*
 * Creates shared views by name and picks, for an item, the view that presents it as an award.
 * PathOf turns a share name into a template key through a fixed table, then into an asset path
 * that CreateShareUI loads. CreateAward tests its cases in order: costume, talent stone, flash
 * card, then whatever FaceOf can make a card for, and last the plain award tile. Filled completes
 * the chosen tile and returns its object, or null.
 */
#include "ui/parts/ux_share_manager.h"

#include <algorithm>

#include "config/collectable_tables.h"
#include "ui/award/award_items.h"
#include "ui/award/common_hero_and_equip_award.h"
#include "ui/tiles/common_card_item.h"

namespace Game {

namespace {

// Both members only refer to their text, so a row needs strings that outlive the table, as
// literals do.
struct Share {
  std::string_view name, key;
};
// Searched from the top by name, so of two rows with one name only the first would count. Name and
// key may differ freely: EmotionItem is "UILobbyEmotionItem" but leads to
// "UI_Common_EmotionItem_Prefab".
constexpr Share kShareUITable[] = {
    {UxShareManager::ItemIcon, "UI_Share_ItemIcon_Prefab"},
    {UxShareManager::ItemIconBig, "Ux_Share_ItemIconBig_Prefab"},
    {UxShareManager::Avatar, "UI_Common_Avatar_Prefab"},
    {UxShareManager::SkillIcon, "UI_Common_SkillIcon_Prefab"},
    {UxShareManager::RedPointStatic, "UI_Lobby_Base_RedPointStatic_Prefab"},
    {UxShareManager::CommonAward, "Ux_Share_CommonAward_Prefab"},
    {UxShareManager::CommonCardItem, "UI_Common_CommonCardItem_Prefab"},
    {UxShareManager::CommonCardDetail, "UI_Common_CardDetail_Prefab"},
    {UxShareManager::CommonCardSimple, "UI_Common_CommonCardSimple_Prefab"},
    {UxShareManager::CommonAwardItem, "UI_Lobby_CommonAwardItem_Prefab"},
    {UxShareManager::CommonEquipItem, "UI_Common_EquipItem_Prefab"},
    {UxShareManager::PeakCardItem, "UI_Lobby_Peak_CardItem_Prefab"},
    {UxShareManager::CommonTouchEffect, "UI_Common_Fx_Click_Prefab"},
    {UxShareManager::MomentReplyItem, "UI_Lobby_FriendGroup_Moment_ReplyItem"},
    {UxShareManager::EmotionItem, "UI_Common_EmotionItem_Prefab"},
    {UxShareManager::CardSkillItem, "UI_Lobby_CardInfo_Item"},
    {UxShareManager::CardTipItem, "UI_Common_Card_Tip_Item"},
    {UxShareManager::CommonHeroSkinAwardItem, "UI_Lobby_Basc_HeroSkinAwardItem_Prefab"},
    {UxShareManager::CommonCardAwardItem, "UI_Lobby_CardDetailAward_Prefab"},
    {UxShareManager::DrawCardUpItem, "UI_Lobby_Draw_UpItem"},
    {UxShareManager::CommonTalentStoneItem, "UI_Lobby_Basic_TalentStone_Prefab"},
    {UxShareManager::CommonTalentStoneItemBig, "UI_Lobby_Basic_TalentStoneBig_Prefab"},
    {UxShareManager::CommonTalentStoneAwardItem, "UI_Lobby_Basic_TalentStone_Award_Prefab"},
    {UxShareManager::CommonTalentStoneIconItem, "UI_Lobby_Basic_TalentItemIcon_Prefab"},
    {UxShareManager::PlayerName, "UI_Common_PlayerName_Prefab"},
    {UxShareManager::HeroVoice, "UI_Lobby_Basic_HeroVoice"},
    {UxShareManager::RedPointUI, "UI_Lobby_Base_RedPoint_Prefab"},
};

}  // namespace

// An unlisted name and a listed key without a path both give an empty string, on which
// CreateShareUI and CreateShareUIAsync stop before loading.
std::string UxShareManager::PathOf(std::string_view Name) {
  const auto found = std::ranges::find(kShareUITable, Name, &Share::name);
  if (found == std::end(kShareUITable)) {
    engine::LogWarning("CreateShareUI Failed! {} is not a share UI.", Name);
    return {};
  }
  std::string path = AssetBundleManager::Instance().FindPath(found->key);
  if (path.empty()) engine::LogWarning("CreateShareUI Failed! {} is not exist.", found->key);
  return path;
}

// ---------------------------------------------------------------- awards

namespace {

/// The card that an item gives; none for things that are no cards.
CardDetailPtr FaceOf(const Cfg_Item_JsonData& item, bool defaulSkin) {
  // Skin and TalentStone have no case because CreateAward returns before asking; here they would
  // fall to the default and be taken for cards with the id in para1. A new item type that is no
  // card must join the list that gives null.
  switch (item.GetItemType()) {
    case ItemType::Coin:
    case ItemType::ActiveTask:
    case ItemType::Emotion:
    case ItemType::CardBack:
    case ItemType::Monument:
    case ItemType::Avatar:
    case ItemType::AvatarFrame:
    case ItemType::TargetedCard:
    case ItemType::BlindBox:
    case ItemType::MiniDrawBox:
    case ItemType::ItemPack:
    case ItemType::FlashCard:
      return nullptr;
    // A Battle item's own id is its card id; the other cards take theirs from para1.
    case ItemType::Battle:
      return CreateSingleCardDetail(item.itemId, 0, 0, 0, 1);
    case ItemType::Hero:
      return CreateSingleCardDetail(item.para1, defaulSkin ? SkinModel::GetCfgSkinID(0, item.para1) : 0, 0, 0,
                                    1);
    default:
      return CreateSingleCardDetail(item.para1, 0, 0, 0, 1);
  }
}

// Runs the fill before returning, so the lambdas may capture CreateAward's locals by reference.
// Without a tile the fill is skipped.
template <class Tile, class Fill>
engine::Object* Filled(Tile* tile, const Fill& fill) {
  if (!tile) return nullptr;
  fill(*tile);
  return &tile->Object();
}

}  // namespace

engine::Object* UxShareManager::CreateAward(int itemID, int num, engine::Object* parent, bool isCanSelect,
                                            bool isSmall, bool defaulSkin) {
  const auto* item = Cfg_Item_JsonReader::GetConfig(itemID);
  if (!item) return nullptr;
  const ItemType type = item->GetItemType();
  if (type == ItemType::Skin)
    return Filled(CreateShareUI<CommonSkinAward>(CommonHeroSkinAwardItem, parent), [&](auto& tile) {
      tile.InitSkin(itemID, num);
      tile.ShowSkinData(itemID, isCanSelect);
    });
  if (type == ItemType::TalentStone)
    return Filled(CreateShareUI<UICommonTalentStoneAward>(CommonTalentStoneAwardItem, parent),
                  [&](auto& tile) { tile.Init(itemID, num); });
  // A flash card without a config row leaves front null and ends at the plain award tile, since
  // FaceOf gives null for it. The type is written ::Game::CommonCardItem because inside this class
  // the bare name means the share-name constant.
  if (const auto* front =
          type == ItemType::FlashCard ? Cfg_FlashCard_JsonReader::GetConfig(item->para1) : nullptr)
    return Filled(CreateShareUI<::Game::CommonCardItem>(CommonCardItem, parent), [&](auto& tile) {
      tile.Init(front->cardId, -1, -1, itemID, -1);
      tile.HideRarity();
      tile.SetTypeName(type);
      tile.SetItemName(item->itemName());
      tile.SetBackground();
      tile.SetTalentActive(false);
      tile.HideStar();
    });
  const CardDetailPtr face = FaceOf(*item, defaulSkin);
  // Battle cards ignore isSmall and get the CommonHeroAndEquipAward tile below.
  if (face && isSmall && type != ItemType::Battle)
    return Filled(CreateShareUI<::Game::CommonCardItem>(CommonCardItem, parent), [&](auto& tile) {
      tile.Init(itemID);
      tile.ShowProgress(false);
      tile.HideProgressLevelUpIcon(true);
      tile.ShowHearAndEquipData(itemID, num);
      tile.SetTalentActive(false);
    });
  if (face)
    return Filled(CreateShareUI<CommonHeroAndEquipAward>(CommonCardAwardItem, parent), [&](auto& tile) {
      tile.Init(face);
      tile.ShowHearAndEquipData(itemID, num);
      if (type != ItemType::Battle) tile.ShowProgress(face->id);
    });
  // The three special types are set up from para1 and a name; num counts only in the last branch.
  return Filled(CreateShareUI<::Game::CommonAwardItem>(CommonAwardItem, parent), [&](auto& tile) {
    if (type == ItemType::Emotion)
      tile.InitEmotion(item->para1, type, item->itemName());
    else if (type == ItemType::CardBack)
      tile.InitCardBack(item->para1, type, item->itemName());
    else if (type == ItemType::Monument)
      tile.InitMonument(item->para1, type, item->itemName());
    else
      tile.Init(itemID, num);
  });
}

}  // namespace Game
