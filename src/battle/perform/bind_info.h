#pragma once

#include <string_view>

#include "battle/core/battle_types.h"
#include "engine/core/component.h"

namespace Game {

/// Says on the template of an effect where on a hero it belongs.
class BindInfo : public engine::Component {
 public:
  enum BindPosition { HeadBip, MiddleBip, LogicPositon };  // the last one: where he stands
  enum BindZOffset { Near, Far, AsValue };

  BindPosition bindPosition = MiddleBip;
  BindZOffset bindZOffset = Near;
  float OffsetZLen = 0;  // how far before or behind him
  /// Part of the figure as long as it lasts: leaps with it, whatever else is asked for.
  bool Follows = false;

  /// None without a hero, or when he stands nowhere.
  engine::Object* GetRoleBindPosition(const PVP::RolePtr& role) const;
  float GetZOffset() const { return bindZOffset == Far ? OffsetZLen : -OffsetZLen; }

  DESCRIBE(BindInfo, engine::Component, FIELDS(bindPosition, bindZOffset, OffsetZLen, Follows))
};

bool Parse(std::string_view text, BindInfo::BindPosition& out);  // "HeadBip"
bool Parse(std::string_view text, BindInfo::BindZOffset& out);

}  // namespace Game
