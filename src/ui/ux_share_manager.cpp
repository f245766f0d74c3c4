/*
 * Turns the name of a shared piece of interface into the path of its prefab. It takes two steps: a
 * constant table gives the resource key for the name, then the AssetBundleManager gives the path
 * for that key. If either step finds nothing, a warning is logged and the caller gets an empty
 * string, which it has to check for.
 */
#include "ui/ux_share_manager.h"

#include <algorithm>

namespace Game {

namespace {

// Both are views and own no text, so a row may only refer to strings that live as long as the
// program, such as literals.
struct Share {
  std::string_view name, key;
};
// The keys follow no single pattern: some begin with Ux_, some lack _Prefab. They cannot be built
// from the name, so a new piece needs a row here.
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

std::string UxShareManager::PathOf(std::string_view Name) {
  // The projection compares only the name of each row, and the first match wins, so a second row
  // with the same name would never be reached.
  const auto found = std::ranges::find(kShareUITable, Name, &Share::name);
  if (found == std::end(kShareUITable)) {
    engine::LogWarning("CreateShareUI Failed! {} is not a share UI.", Name);
    return {};
  }
  std::string path = AssetBundleManager::Instance().FindPath(found->key);
  // The warning names the key and not the piece, which tells this case from an unknown name. The
  // empty path is still returned.
  if (path.empty()) engine::LogWarning("CreateShareUI Failed! {} is not exist.", found->key);
  return path;
}

}  // namespace Game
