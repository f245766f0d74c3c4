/*
 * Works out the look of the lobby's start button and of the selected mode, and whether an entry of
 * the lobby has a red point. CurrentSelectLobby picks the mode, while PeakModel supplies the
 * arena's state and tells whether the card pool is random. The chosen keys are turned into asset
 * paths and localized texts before they are handed out.
 */
#include "model/player/main_ui_model.h"

#include <algorithm>

#include "config/load_config_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "model/battles/peak_model.h"
#include "model/player/red_point_tree.h"

namespace Game {

namespace {

std::string PathOf(std::string_view key) {
  return LoadConfigMgr::GetResourceCode(std::string(key));
}

}  // namespace

// The ordinary button is filled in first, so out is usable even when the result is false. That
// assignment also sets free back to false; the arena's states then change what differs.
bool MainUIModel::TryGetStartGameParams(StartGameParams& out) const {
  const auto state = Singleton<PeakModel>::Ref().State();
  const bool arena = CurrentSelectLobby == PVPType::Arena && Singleton<PeakModel>::Ref().NewPeak;
  out = {PathOf("UI_Lobby_Main_StartBTN"), LanguageMgr::LanguageUI("UI_Rotation_Btn01"), "#FFDF9B;#FFFFFF"};
  if (!arena) return false;
  switch (state) {
    // Free entry replaces the whole struct, with its own asset, colours and flag, while the cases
    // below touch the text at most.
    case PeakModel::PrePeakState::Free:
      out = {PathOf("UI_Lobby_Main_StartGreenBTN"), LanguageMgr::LanguageUI("UI_Rotation_Btn03"),
             "#D6F495;#F7FFCD", true};
      break;
    case PeakModel::PrePeakState::NoTicket:
      out.buttonTxt = LanguageMgr::LanguageUI("UI_Rotation_Btn02");
      break;
    case PeakModel::PrePeakState::Start:
      break;
    case PeakModel::PrePeakState::RewardUnclaimed:
      out.buttonTxt = LanguageMgr::LanguageUI("UI_Rotation_Btn04");
      break;
    // Any other state leaves the button without text, yet the result is still true.
    default:
      out.buttonTxt.clear();
  }
  return true;
}

bool MainUIModel::TryGetModeParams(ModeParams& out) const {
  const bool random = PeakModel::IsRandomCardPool();
  // These start without a value, so each case that goes on to the formatting must set all three.
  const char *background, *title, *color;
  int icon = 0, effect = 0;
  switch (CurrentSelectLobby) {
    case PVPType::Normal:
      background = "SglPic_Bg_Lobby_Arena_PVP", title = "UI_NewMainUI_Btn_Normal", color = "#FA9E44;#FFBF5A";
      icon = 1, effect = 3;
      break;
    case PVPType::Arena:
      background = "SglPic_PVP_New2_BG", title = "UI_NewMainUI_Btn_Arena", color = "#5F95E6;#73B8E9";
      icon = 2, effect = 1;
      break;
    // With a random card pool, rank shares the arena's background and effect 1 but keeps its own
    // title, colours and icon.
    case PVPType::Rank:
      background = random ? "SglPic_PVP_New2_BG" : "SglPic_PVP_New1_BG";
      title = "UI_NewMainUI_Btn_Rank", color = "#FA644B;#FF9166";
      icon = 3, effect = random ? 1 : 2;
      break;
    // A number that matches no mode empties out, so nothing of an earlier mode remains in it.
    default:
      out = {};
      return false;
  }
  out = {PathOf(background), LanguageMgr::LanguageUI(title), color,
         Format(PathOf("UI_Lobby_Main_ModeIcon"), icon), Format(PathOf("UI_Lobby_MainUILayer_vfx"), effect)};
  return true;
}

// A key without a node counts as no red point, and the search stops at the first positive number.
bool MainUIModel::IsExistRedInMainUI() {
  static constexpr std::string_view kEntries[] = {
      RedPointConst::shop,       RedPointConst::drawCarl, RedPointConst::collect, RedPointConst::starReward,
      RedPointConst::battlePass, RedPointConst::friends,  RedPointConst::mail};
  const RedPointManager& tree = Singleton<RedPointManager>::Ref();
  return std::ranges::any_of(kEntries, [&](std::string_view entry) {
    const RedPointNode* node = tree.GetLeafRedPointNode(entry);
    return node && node->pointNum > 0;
  });
}

}  // namespace Game
