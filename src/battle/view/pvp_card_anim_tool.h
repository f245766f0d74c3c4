#pragma once

#include <functional>
#include <string_view>

#include "battle/core/battle_card.h"
#include "battle/core/once.h"

namespace Game {

/// Cards that are only shown: copies, and rows in the middle of the stage.
struct PvpCardAnimTool {
  using EachCard = std::function<void(const PVP::CardPtr&)>;

  /// A copy with a view of its own at the side's library, which shows this skill; "" or "0": the card's own.
  static PVP::CardPtr CloneCard(PVP::TeamType side, const PVP::CardPtr& card,
                                std::string_view cloneSkillCfgID);
  /// The skill is the value of a state on the card.
  static PVP::CardPtr CloneCardFromBuff(PVP::TeamType side, const PVP::CardPtr& card,
                                        std::string_view stateType);
  static void DestoryCardWithDispearAnim(PVP::TeamType side, const PVP::CardPtr& card, float animScaleSize);
  /// `preAction` may give a card its view; `oneFinish` runs for each that has come.
  static void PlayCardFlyAnim(PVP::TeamType side, const PVP::Cards& cards, EachCard oneFinish,
                              PVP::Once allFinish, const EachCard& preAction = {});
};

}  // namespace Game
