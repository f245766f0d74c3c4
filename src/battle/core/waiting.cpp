// Stands in for what its builders have not landed yet: each of these gives way to the real one at the link.

#include "battle/core/pvp_card_controller.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_init_card_controller.h"
#include "battle/core/pvp_super_skill_model.h"
#include "proto/proto_Share/BattleData.pb.h"

// Empty bodies under weak symbols: the linker prefers an ordinary definition of the same function
// and reports no duplicate, and without one the calls simply do nothing. A library archive is not
// searched merely to replace a weak definition, so the real one has to come in as an object file
// or along with another symbol.
#define WAITING __attribute__((weak))

namespace Game {

// The linker matches whole signatures, so parameter types here must stay the same as in the
// header.
WAITING void PvpChooseCardController::Clear() {}
WAITING void PvpChooseCardController::ChooseOneCard(const PVP::CardPtr&) {}
WAITING void PvpChooseCardController::AddChooseCardEventCache(const google::protobuf::Any&) {}
WAITING void PvpChooseCardController::PlayChooseCardEvent() {}

WAITING void PvpInitCardController::InitCardWithTeamForTV(PVP::TeamType) {}
// The one query among them, so it needs an answer.
WAITING bool PvpInitCardController::CheckInitSelectCard() const {
  return false;
}
WAITING void PvpInitCardController::ClearInitCard() {}
WAITING void PvpInitCardController::ResetCardEventType(PVP::TeamType) {}

WAITING void PvpCardController::LockTouchCard() {}
WAITING void PvpCardController::LockTouchDrag() {}
WAITING void PvpCardController::PlayCard(const PVP::CardPtr&, const PVP::RolePtr&) {}
WAITING void PvpCardController::CheckCardPower() {}
WAITING void PvpCardController::UnLockTouchCard() {}
WAITING void PvpCardController::UnLockTouchDrag() {}

WAITING void PvpSuperSkillModel::ClearSelectSkill() {}
WAITING void PvpSuperSkillModel::ResetRoleLayer() {}
WAITING void PvpDirectivitySkillModel::ClearSelectTragets() {}
WAITING void PvpDirectivitySkillModel::ResetRoleLayer() {}

}  // namespace Game
