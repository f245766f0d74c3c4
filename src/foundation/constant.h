#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/core/math.h"
#include "engine/core/routine.h"

namespace Game {

/// What the whole client shares: item ids, addresses, colours, keys of icons, switches.
/// Texts named Img..., IMG_... and ...Icon are resource keys.
struct Constant {
  enum class CardRarity { Copper = 1, Silver, Gold };
  /// How a bought award is shown.
  enum class EnumAnimType { None, Merge };
  /// What the player is doing: told to the server and shown to friends.
  enum class EnumGameModelType {
    None = -1,
    Offline = 0,
    StandardModeBattle,
    PVEBattle,
    FriendBattle,
    WaitBattle,
    StandardModeIdle,
    StandardModeMatch,
    GameLevel,
    Idle,
    Friend,
    ChangeLineup,
    ArenaChoose,
    ArenaBattle,
    ArenaIdle,
    ArenaMatch,
    Shop,
    WatchBattle,
    Moments,
    PostAMoment,
    ReplyAMoment,
    Online,
    CardExchange,
    TvBattle,
    RankIdle,
    RankMatch,
    RankBattle,
    BattleEnd,
    DrawCards,
    Collecting,
    BattlePass,
    BeingInvited,
    MomentFighting,
    Trial = 33,
    SearchMatching,
    PswMatchBattle,
    InvitaFriendMatch,
    PostCardComment,
    ActivityBattle,
    ActivityIdle,
    RankChoose,
  };

  // --- frame rate, screen
  static constexpr int FRAME_RATE_60 = 60;
  static constexpr int FRAME_RATE_30 = 30;
  static constexpr engine::Vec2 DesignResolution{1560, 720};
  inline static engine::Vec2 ScreenResolution{0, 0};        // of the display, set at start-up
  inline static glm::ivec2 ScreenResolutionOriginal{0, 0};  // before the resolution setting changed it

  // --- the user centre: made from the settings in AppInfo at every use
  static std::string LOGIN_URL_PREFIX();
  static std::string DEFAULT_SERVERLIST_URL();
  static std::string DEFAULT_LOGINWEB_URL();
  static std::string DEFAULT_GETNOTICE_URL();
  static std::string DEFAULT_CDKEY_URL();
  static std::string DEFAULT_LOG_URL();
  static constexpr int MAX_RECONNECT_COUNT = 8;
  static constexpr int WAIT_AUTO_RECONNECT_COUNT = 8;
  inline static bool IsLog = true;  // post login steps; each server list sets it
  static constexpr std::string_view DefaultCountryCode = "US";
  static constexpr std::string_view PCDefaultChannel = "2000";
  static constexpr std::string_view ChannelPrefix = "ch_";

  // --- switches
  inline static bool TURORIAL = true;  // hints for an idle player in battle
  inline static bool STORY = true;
  inline static bool AutoScaleTextComponent = true;  // texts are drawn at double size and half scale
  inline static float LoadTime = 0;

  // --- items
  static constexpr int CoinItemId = 120600;
  static constexpr int DiamondItemId = 120601;
  static constexpr int ActiveItemId = 120603;
  static constexpr int CheeseItemId = 120604;  // stamina
  static constexpr int DrawCardTicketItemId = 120605;
  static constexpr int PVPArenaTickItemId = 120606;
  static constexpr int AppearanceItemId = 120607;
  static constexpr int CardPoolTicketItemId = 120608;
  static constexpr int AchieveItemID = 120609;
  static constexpr int DrawCardAdvancedKeyItemId = 120637;
  static constexpr int ExtraCheeseAwardItemId = 66;
  static constexpr int MagiclimbecRechargeID = 12;
  static constexpr int SurrenderEmojiID = 0;
  static constexpr int KEYWORD_150005 = 150005;
  static constexpr int KEYWORD_150018 = 150018;

  // --- tags of award icons: where the flying gold, diamonds ... start
  static constexpr std::string_view ResStartGold = "resStartGold";
  static constexpr std::string_view ResStartDiamond = "resStartDiamond";
  static constexpr std::string_view ResStartCheese = "resStartCheese";
  static constexpr std::string_view ResStartAppearance = "resStartAppearance";
  static constexpr std::string_view UntaggedTag = "Untagged";

  // --- colours
  static constexpr engine::Color NormalTextColor{0.956862f, 0.917647f, 0.819607f, 1};
  static constexpr engine::Color DeepColorTextColor{0.956862f, 0.917647f, 0.039215f, 0.784313f};
  static constexpr engine::Color CanDevelopColor{0, 0.996078f, 0.164705f, 1};
  static constexpr engine::Color CantDevelopColor{0.945098f, 0.37647f, 0.368627f, 1};
  static constexpr engine::Color DefaultImageColor{0, 1, 1, 1};  // item and talent icons
  static constexpr engine::Color GrayImageColor{0, 0, 1, 1};     // the same, greyed
  static constexpr engine::Color COLOR_YELLOW{0.945f, 0.703f, 0.285f, 1};
  static constexpr engine::Color COLOR_GREEN{0.387f, 0.699f, 0.211f, 1};
  static constexpr engine::Color COLOR_RED{0.695f, 0.25f, 0.285f, 1};
  static constexpr engine::Color COLOR_BLUE{0.242f, 0.375f, 0.683f, 1};
  static constexpr engine::Color COLOR_PURPLE{0.625f, 0.265f, 0.718f, 1};
  static constexpr std::string_view COLOR_YELLOW_16 = "#f2b449";
  static constexpr std::string_view COLOR_GREEN_16 = "#63b336";  // also: a value that has grown
  static constexpr std::string_view COLOR_RED_16 = "#b24034";    // also: one that has shrunk
  static constexpr std::string_view COLOR_BLUE_16 = "#3e60af";
  static constexpr std::string_view COLOR_PURPLE_16 = "#a044b8";
  static constexpr std::string_view COLOR_WHITE_16 = "#FFFAE8";
  /// By hero type - 1: defence, attack, magic, assistant, expert.
  static constexpr std::array ColorList{COLOR_YELLOW, COLOR_RED, COLOR_BLUE, COLOR_GREEN, COLOR_PURPLE};
  static constexpr std::array ColorList16{COLOR_YELLOW_16, COLOR_RED_16, COLOR_BLUE_16, COLOR_GREEN_16,
                                          COLOR_PURPLE_16};

  // --- resource keys
  static constexpr std::string_view UICardTipPrefab = "UI_Common_Card_Tips";
  static constexpr std::string_view CommonHeroABNameFlag = "Hero_Com";  // in paths of shared hero assets
  static constexpr std::string_view IMG_WIFI_0 = "UI_Battle_Signal3";
  static constexpr std::string_view IMG_WIFI_1 = "UI_Battle_Signal2";
  static constexpr std::string_view IMG_WIFI_2 = "UI_Battle_Signal1";
  static constexpr std::string_view IMG_Battery_0 = "UI_Battle_Power1";
  static constexpr std::string_view IMG_Battery_1 = "UI_Battle_Power2";
  static constexpr std::string_view IMG_Battery_2 = "UI_Battle_Power3";
  /// By hero type - 1; other types have no icon: `Pick` answers an empty text.
  static constexpr std::array<std::string_view, 5> ImgHeroCardTypePath{
      "UI_Common_Card_CharDefense", "UI_Common_Card_CharAttack", "UI_Common_Card_CharMagic",
      "UI_Common_Card_CharAssistant", "UI_Common_Card_CharExpert"};
  static constexpr std::array<std::string_view, 5> ImgVsTypePath{
      "UI_Common_VS_Defense", "UI_Common_VS_Attack", "UI_Common_VS_Magic", "UI_Common_VS_Assistant",
      "UI_Common_VS_Expert"};
  /// By rarity - 1.
  static constexpr std::array<std::string_view, 3> ImgCardRarePaths{
      "UI_Common_Card_CopperIcon", "UI_Common_Card_SilverIcon", "UI_Common_Card_GoldIcon"};
  static constexpr std::array<engine::Color, 3> ImgCardRareColor{engine::Color{0.357f, 0.173f, 0.094f, 1},
                                                                 engine::Color{0.098f, 0.188f, 0.31f, 1},
                                                                 engine::Color{0.416f, 0.184f, 0.027f, 1}};
  static constexpr std::array<std::string_view, 3> TalentStoneRarityIcon{
      "UI_Common_TalentPrismCopper", "UI_Common_TalentPrismSilver", "UI_Common_TalentPrismGold"};

  /// The entry for a type or rarity that counts from 1; an empty one when there is none.
  template <class T, size_t N>
  static constexpr T Pick(const std::array<T, N>& list, int from_one) {
    return from_one >= 1 && from_one <= static_cast<int>(N) ? list[from_one - 1] : T{};
  }

  // --- waits of routines
  static engine::WaitFor WaitSec0_5() { return engine::Seconds(0.5f); }
  static engine::WaitFor WaitSec1() { return engine::Seconds(1); }
  static engine::WaitFor WaitSec2() { return engine::Seconds(2); }
  static engine::WaitFor WaitSec3() { return engine::Seconds(3); }
  static engine::WaitFor WaitForEndOfFrame() { return engine::EndOfFrame(); }
};

}  // namespace Game
