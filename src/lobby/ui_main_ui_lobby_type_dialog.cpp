/*
 * Shows one playbill for each mode and changes the lobby to the one that is taken. OnEnter fills
 * the bills from the state of each function, and RefreshUI runs again when functions open. On the
 * way it sets _unLockPreGroup and _unLockPeak, which decide both where a play button is shown and
 * whether a click on the arena or ranked bill counts. Taking a bill hands the mode to
 * MainUIController and closes the dialog.
 */
#include "lobby/ui_main_ui_lobby_type_dialog.h"

#include "arena/peak_controller.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "lobby/main_ui_controller.h"
#include "model/battles/new_arena_model.h"
#include "model/player/red_point_model.h"
#include "model/player/reports.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/parts/picture.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(StarLock)
DESCRIBED(UIMainUILobbyTypeDialog)

namespace {

constexpr const char* BACKGROUND_ASSET_PATH = "SglPic_Bg_ModeSelect";
using Function = PlayerModel::FunctionType;
using State = PlayerModel::FunctionState;

}  // namespace

void StarLock::Show(int stars, int needed) {
  const bool ready = stars >= needed;
  Waits->SetActive(!ready);
  Ready->SetActive(ready);
  // 3 of 12 stars fill a quarter. When no stars are needed the bar is full, which also avoids a
  // division by zero.
  StarBar->fill = needed > 0 ? static_cast<float>(stars) / static_cast<float>(needed) : 1;
  TxtNeedStar->SetText(std::to_string(stars) + " / " + std::to_string(needed));
}

std::string UIMainUILobbyTypeDialog::TopBarTitle() {
  return LanguageMgr::LanguageUI("UI_NewMainUI_ModeSelect");
}

bool UIMainUILobbyTypeDialog::OnViewWillDismiss() {
  ReportStep(1305);
  return false;
}

void UIMainUILobbyTypeDialog::OnEnter(const IntentPtr& intent) {
  TitledLayer::OnEnter(intent);
  FillUI();
}

void UIMainUILobbyTypeDialog::FillUI() {
  SetPicture(Background, BACKGROUND_ASSET_PATH);
  RefreshUI();
  SetRankFreeTimes();
  SetRankIconBg();
}

void UIMainUILobbyTypeDialog::RefreshUI() {
  SetGameObjectActive(kArena, Function::Func_DuelMode);
  // With a ranking badge waiting, the ranked bill is left to the falling lock. SetGameObjectActive
  // is skipped for it, so the flag that it would have set must be set here, or ranked play could
  // not be taken.
  if (Singleton<RedPointModel>::Ref().GetRedPointNumByRedPosType(RedPosType::Ranking) >= 1) {
    anim->SetActive(true);  // it has just opened
    _unLockPeak = true;
  } else {
    SetGameObjectActive(kRanked, Function::Func_PeakMode);
  }
  // Has to come last, because it reads the two flags set above.
  MarkCurrent();
}

// Close shows only the closed bill. Open shows the star lock and the tips button. Used shows the
// picture, its text and the coloured ribbon, and is the one state here that lets the mode be
// taken.
void UIMainUILobbyTypeDialog::SetGameObjectActive(Slot slot, PlayerModel::FunctionType function) {
  const State state = Singleton<PlayerModel>::Ref().GetFunctionState(function);
  UnOpenObj[slot]->SetActive(state == State::Close);
  UnlockObj[slot]->SetActive(state != State::Close);
  FuncOpenObj[slot]->Object().SetActive(state == State::Open);
  BtnTipsObj[slot]->SetActive(state != State::Close);
  const auto& road = Singleton<NewArenaModel>::Ref().newArena;
  const auto* step = road ? road->GetStarUnlockData(function == Function::Func_DuelMode
                                                        ? NewArenaModel::StarUnlockFuncType::Unlock_ArenaUI
                                                        : NewArenaModel::StarUnlockFuncType::Unlock_RankUI)
                          : nullptr;
  // The stars are written only once the star road is known and has a step for this function; until
  // then the lock keeps what it showed before.
  if (state == State::Open && step) FuncOpenObj[slot]->Show(road->star, step->totalStar);
  const bool is_open = state == State::Used;
  TextTipsObj[slot]->SetActive(is_open);
  PicObj[slot]->SetActive(is_open);
  Ribbon[slot]->sprite = engine::FindSprite(is_open ? "ribbon" : "ribbon.slate");
  if (is_open) (function == Function::Func_DuelMode ? _unLockPreGroup : _unLockPeak) = true;
}

void UIMainUILobbyTypeDialog::MarkCurrent() {
  const auto current = Singleton<MainUIModel>::Ref().CurrentSelectLobby;
  const struct {
    MainUIModel::PVPType type;
    // The rows must stand in the order of Slot, as their position indexes the lists below. With
    // the arena chosen and ranked play open, slots 0 and 1 get a play button and slot 2 glows.
    bool open;
  } bills[] = {{MainUIModel::PVPType::Normal, true},
               {MainUIModel::PVPType::Rank, _unLockPeak},
               {MainUIModel::PVPType::Arena, _unLockPreGroup}};
  for (size_t i = 0; i < std::size(bills); ++i) {
    const bool on = bills[i].type == current;
    CurrentObj[i]->SetActive(on);
    GlowObj[i]->SetActive(on);
    PlayObj[i]->SetActive(!on && bills[i].open);
  }
}

void UIMainUILobbyTypeDialog::SetRankFreeTimes() {
  const auto& ranking = Singleton<NewArenaModel>::Ref().ranking;
  const int free = ranking ? ranking->freetimes() : 0;
  // Free battles are announced only when ranked play can really be entered, not while it still
  // waits on the star road.
  const bool open = Singleton<PlayerModel>::Ref().GetFunctionState(Function::Func_PeakMode) == State::Used;
  RankTips->SetActive(open && free > 0);
  TextRankFreeTimes->SetText(Format(LanguageMgr::LanguageUI("UI_NewMainUI_DueCountTips"), free));
}

void UIMainUILobbyTypeDialog::SetRankIconBg() {
  const size_t day = PeakController::IsRandomCardPool() ? 1 : 0;
  // With fewer icons than kinds of day, the old icon stays.
  if (day < RankIcons.size()) RankIcon->sprite = RankIcons[day];
}

void UIMainUILobbyTypeDialog::SetCurLobbyType(MainUIModel::PVPType type) {
  Singleton<MainUIController>::Ref().ShowMainUILayout(type);
  CloseSelf();
}

void UIMainUILobbyTypeDialog::OnClickLobbyNormal() {
  SetCurLobbyType(MainUIModel::PVPType::Normal);
}
void UIMainUILobbyTypeDialog::OnClickLobbyArena() {
  if (_unLockPreGroup) SetCurLobbyType(MainUIModel::PVPType::Arena);
}
void UIMainUILobbyTypeDialog::OnClickLobbyPvp() {
  if (_unLockPeak) SetCurLobbyType(MainUIModel::PVPType::Rank);
}

void UIMainUILobbyTypeDialog::OnClickTips(int index) {
  // The index is a PVPType and not a Slot: 1 is the arena here, but ranked play among the slots.
  // Other numbers are ignored before the cast.
  if (index >= 0 && index <= 2)
    Singleton<MainUIController>::Ref().OnShowLobbyTips(static_cast<MainUIModel::PVPType>(index));
}

void UIMainUILobbyTypeDialog::OnCloseLayer() {
  CloseSelf();
}

}  // namespace Game
