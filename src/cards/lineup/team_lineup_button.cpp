/*
 * Draws one lineup tab: whether it is chosen, its lock, its red point and a hero's face. RefreshUI
 * derives all of it from the models and the stored settings, so it can be called again after any
 * change.
 */
#include "cards/lineup/team_lineup_button.h"

#include "config/hero_tables.h"
#include "engine/services/settings.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "model/offers/active_task_model.h"
#include "ui/dialogs/doors.h"
#include "ui/parts/picture.h"
#include "ui/parts/ui_tools.h"

namespace Game {

DESCRIBED(TeamLineupButton)

bool TeamLineupButton::IsLocked() const {
  return BtnIndex >= TeamLineupModel::LineUpIndex6 && !Singleton<ActiveTaskModel>::Ref().IsPaid();
}

std::string TeamLineupButton::RedPointKey() const {
  return TeamLineupModel::SeenKey(BtnIndex);
}

void TeamLineupButton::RefreshUI() {
  const TeamLineupModel& model = Singleton<TeamLineupModel>::Ref();
  const TeamLineupModel::Lineup current = model.GetCurTeamLineup();
  Tab->SetOnSilently(current && current->id == BtnIndex);
  const bool isPaidOne = BtnIndex >= TeamLineupModel::LineUpIndex6;
  BtnLock->SetActive(IsLocked());
  // Shown on an unlocked paid tab until its key is stored as 1; a key never written counts as 0.
  RedPoint->SetActive(isPaidOne && !IsLocked() && engine::Settings::GetInt(RedPointKey()) == 0);

  const TeamLineupModel::Lineup lineup = model.Get(TeamLineupModel::kOrdinary, BtnIndex);
  std::string face;
  // A locked tab, or one without a lineup, ends up with an empty face.
  if (lineup && !IsLocked())
    for (const auto& member : lineup->teamLineupMembers) {
      const auto hero = std::dynamic_pointer_cast<HeroCard>(
          Singleton<CardModel>::Ref().Get(std::string_view(member.roleUid)));
      // The first hero with an icon wins. Members that are not found or are no heroes give null
      // and are passed over.
      if (hero && face.empty()) face = hero->cfg->GetBattleLifeIcon(hero->activeSkinID);
    }
  SetPicture(Face, face);
}

void TeamLineupButton::TeamLineupButtonRedPoint() {
  // Nothing is stored unless the point is showing, so visiting a tab that is still locked does not
  // use up its point.
  if (!RedPoint->ActiveSelf()) return;
  engine::Settings::SetInt(RedPointKey(), 1);
  engine::Settings::Save();
  RedPoint->SetActive(false);
}

void TeamLineupButton::OnClickTeamLineupButton() {
  if (battleType_ == TeamLineupModel::TeamLineupChooseType::Exchange) return;
  UITools::ShowConfirmBlock(LanguageMgr::LanguageUI("ui_lobby_teamlineup_39"),
                            Owned(this, [] { ShowTicketOffer(); }));
}

}  // namespace Game
