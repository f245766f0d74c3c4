#include "cards/lineup/ui_team_lineup_view.h"

#include <algorithm>

#include "cards/lineup/team_lineup_controller.h"
#include "foundation/audio_mgr.h"
#include "foundation/singleton.h"
#include "model/card_model.h"
#include "ui/parts/ux_share_manager.h"

namespace Game {

namespace {

TeamLineupModel& Model() {
  return Singleton<TeamLineupModel>::Ref();
}

}  // namespace

void UITeamLineupView::OnEnter(const BundlePtr& bundle) {
  battleType_ = bundle ? bundle->GetInt("SelectPVPMods") : 0;
  Model().SwitchTeamLineupByBattleType(battleType_);
  Model().ResetCurTeamLineup();
  RefreshLineup();
  Object().SetActive(true);
}

void UITeamLineupView::RefreshLineup() {
  Clear();
  for (const auto& tab : Toggles) tab->RefreshUI();
  const TeamLineupModel::Lineup lineup = Model().GetCurTeamLineup();
  if (!lineup) return;
  for (size_t i = 0; i < std::min(PanelItems.size(), lineup->itemIDs.size()); ++i)
    if (CommonCardSimple* tile = lineup->itemIDs[i] ? AddTile(*PanelItems[i]) : nullptr) {
      tile->Init(lineup->itemIDs[i]);
      tile->HideRarity(true);
    }
  for (size_t i = 0; i < std::min(PanelHeros.size(), lineup->teamLineupMembers.size()); ++i) {
    const TeamLineupModel::TeamLineupMember& member = lineup->teamLineupMembers[i];
    if (CommonCardSimple* tile = member.roleUid.empty() ? nullptr : AddTile(*PanelHeros[i]))
      tile->Init(member.roleUid);
    if (CommonCardSimple* tile = member.equipID ? AddTile(*PanelEquips[i]) : nullptr) {
      const CardModel::Card hero = Singleton<CardModel>::Ref().Get(std::string_view(member.roleUid));
      tile->Init(member.equipID);
      tile->RefreshImgFrameBg(hero ? hero->colorTy : 0);
    }
  }
  for (const auto& tile : tiles_) tile->ShowStar();
}

CommonCardSimple* UITeamLineupView::AddTile(engine::Object& place) {
  auto* tile = UxShareManager::CreateShareUI<CommonCardSimple>(UxShareManager::CommonCardSimple, &place);
  if (tile) tiles_.emplace_back(tile);
  return tile;
}

void UITeamLineupView::Clear() {
  for (const auto& tile : tiles_)
    if (tile) tile->DoRecycle();
  tiles_.clear();
}

void UITeamLineupView::OnClickSwitchTeam(int index) {
  for (const auto& tab : Toggles) tab->RefreshUI();  // the tab changes when the lineup has
  const TeamLineupModel::Lineup lineup = Model().Get(battleType_, index);
  if (!lineup || lineup == Model().GetCurTeamLineup()) return;
  AudioMgr::PlayEffect("Btn001");
  Singleton<TeamLineupController>::Ref().OnReq1201(*lineup, {this, [this] { RefreshLineup(); }});
}

void UITeamLineupView::OnClickTeamlineup() {
  TeamLineupController::ShowTeamLineupMainLayer(battleType_, "");
}

}  // namespace Game
