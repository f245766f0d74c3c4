/*
 * Reads the two enums from their names and finds the object on a hero's place that an effect
 * belongs to.
 */
#include "battle/perform/bind_info.h"

#include "battle/core/role.h"
#include "battle/perform/hero_pos.h"
#include "engine/ui/names.h"

namespace Game {

DESCRIBED(BindInfo)

bool Parse(std::string_view text, BindInfo::BindPosition& out) {
  // The names stand in the order of the enum, and a new value needs its name at the same position.
  return engine::ParseName(text, {"HeadBip", "MiddleBip", "LogicPositon"}, out);
}

bool Parse(std::string_view text, BindInfo::BindZOffset& out) {
  return engine::ParseName(text, {"Near", "Far", "AsValue"}, out);
}

engine::Object* BindInfo::GetRoleBindPosition(const PVP::RolePtr& role) const {
  const HeroPos* place = role ? role->heroPos.Get() : nullptr;
  if (!place) return nullptr;
  switch (bindPosition) {
    case HeadBip:
      return place->GetHeadBip();
    case MiddleBip:
      return place->GetMiddleBip();
    case LogicPositon:
      return place->GetLogicPositon();
  }
  // Reached only by a value outside the enum.
  return nullptr;
}

}  // namespace Game
