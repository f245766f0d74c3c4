// The heroes' half of PvpControlUILayer: what changes at their bars, and what floats out of them.

#include <algorithm>

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/core/battle_state.h"
#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/text_format.h"

namespace Game {

namespace {

// Whole names are compared, not parts of them; an event with an empty list changes nothing.
bool Changes(const PVP::StateEventInfo& event, std::string_view key) {
  return std::ranges::find(event.Seqtypes, key) != event.Seqtypes.end();
}

}  // namespace

// The kind picks which of the role's two differences counts, and the bar is redrawn even if that
// one is zero. A shield event with ChangeShield -30 redraws the bar but lets no number float; any
// other kind with ChangeHp -30 shows it.
void PvpControlUILayer::OnUpdateHp(const PVP::RolePtr& role, bool crit, const std::string& hurtState,
                                   PVP::FrameEvent kind) {
  if (!role) return;
  const bool shield = kind == PVP::FrameEvent::Shield;
  const int change = shield ? role->ChangeShield : role->ChangeHp;
  PVP::Stage::Heroes().RefreshHp(role, shield);
  // What a shield swallows is told by the shield.
  if (shield ? change > 0 : change != 0) PVP::Stage::Heroes().ShowHurtValue(role, change, hurtState, crit);
}

void PvpControlUILayer::OnUpdateBuff(const PVP::StateEventInfo* event, const PVP::StatePtr&) {
  if (!event || !event->defender) return;
  const PVP::RolePtr role = event->defender;
  const auto* record = Cfg_SkillState_JsonReader::GetConfig(event->StateCfgId);
  // Without a record the handling ends here: neither the hand nor the bars are looked at again for
  // this event.
  if (!record) return engine::LogWarning("Buff({}) can't be found in config file.", event->StateCfgId);
  PVP::HeroStage& heroes = PVP::Stage::Heroes();
  const bool gone = event->actionType == PVP::StateActionType::Del;
  if (!gone && !record->toast().empty()) heroes.ShowWords(role, record->toast());
  // Some states have no icon; what they change still shows.
  const bool icon = record->hide != 1 && record->hidestatusbar != 1;
  if (icon && gone) heroes.HideBuff(role, event->StateCfgId);
  if (icon && !gone) {
    // Of several values the last one is shown, as a whole number. The list is checked first,
    // because back() on an empty one is undefined.
    std::string value;
    if (!record->state_value.empty() && !event->Seqtypes.empty() && !event->Seqvalues.empty())
      value = Format(record->state_value, static_cast<int>(event->Seqvalues.back()));
    heroes.ShowBuff(role, event->StateCfgId, event->stackNum, event->duration, value);
  }
  // States owned by a team are left out here; Refresh, with which OnUpdateTeamBuff ends, checks
  // the cards itself.
  if (Battle().CheckTurnMe() && event->OwnerType != PVP::StateOwnerType::Team) Hand().CheckCardPower();
  if (Changes(*event, PVP::StateType::HealthShare) || Changes(*event, PVP::StateType::Health))
    heroes.RefreshHp(role, false);
  else if (Changes(*event, PVP::StateType::HandLimit))
    UpdateMyTeamMaxCardNum();
}

// The maximum must be worked out before Refresh, which shows Manamax as the team holds it. Without
// an event that step is skipped, but Refresh still runs.
void PvpControlUILayer::OnUpdateTeamBuff(const PVP::StateEventInfo* event) {
  if (const PVP::TeamPtr team = event ? Battle().GetTeam(event->OwnerId) : nullptr) team->UpdateManaMax();
  Refresh();
}

void PvpControlUILayer::OnUpdateAnger(const PVP::RolePtr& role) {
  if (role) PVP::Stage::Heroes().RefreshAnger(role);
}

}  // namespace Game
