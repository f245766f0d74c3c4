/*
 * Fills one profile card from an ItemProfile. Show picks between two pictures, then sets the class
 * bar, the victories and the win rate, so each call overwrites what the card showed before.
 */
#include "lobby/profile/ui_profile_item.h"

#include <algorithm>
#include <array>
#include <string>

#include "foundation/language_mgr.h"
#include "foundation/text_format.h"
#include "ui/parts/picture.h"

namespace Game {

DESCRIBED(UIProfileItem)

void UIProfileItem::Show(const PlayerProfile::ItemProfile& card) {
  static constexpr std::array<std::string_view, 6> kBars = {
      "UI_Lobby_Profile_2ProgressBarYellow", "UI_Lobby_Profile_2ProgressBarRed",
      "UI_Lobby_Profile_2ProgressBarBlue",   "UI_Lobby_Profile_2ProgressBarGreen",
      "UI_Lobby_Profile_2ProgressBarPurple", "UI_Lobby_Profile_2ProgressBarGray"};
  const std::string bust = BustOf(card.iconPath);
  // BustOf changing the path is the sign of a hero; an unchanged path goes to Icon instead.
  const bool is_hero = bust != card.iconPath;
  SetPicture(Hero, is_hero ? bust : "");
  SetPicture(Icon, is_hero ? "" : card.iconPath);
  // Types 1 to 6 become indices 0 to 5, so the order of kBars matters. Type 0 gets the yellow bar,
  // 9 the gray one.
  SetPicture(WinRateImg, kBars[static_cast<size_t>(std::clamp(card.type, 1, 6) - 1)]);
  WinRateImg->fill = card.winRate;
  WinNumTxt->SetText(Format(LanguageMgr::LanguageUI("UI_ProfileLayer_Prefab_13"), card.winNum));
  WinRataTxt->SetText(Format(LanguageMgr::LanguageUI("UI_MainProfile_Tips32"), card.battleWinRate));
}

}  // namespace Game
