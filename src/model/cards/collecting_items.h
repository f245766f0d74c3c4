#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "model/cards/collecting_model.h"

// What a card can wear or know: one entry of the dialogs in which the player chooses.

namespace Game {

struct CollectingItem {
  virtual ~CollectingItem() = default;

  int ID = 0;
  int ActivateItemID = 0;  // the item that unlocks it
  std::string IconPath, Name, Description;
  int ConsumeID = 0;  // the item that pays for it
  CollectingStatus Status = CollectingStatus::Hide;
  int Order = 0;
};

struct FlashCardItem final : CollectingItem {
  int CardType = 0;
};

/// ID 0 stands for no talent at all.
struct TalentItem final : CollectingItem {
  int HeroID = 0;
  std::string SkillDescription;
  int ForgetStartTime = 0, ForgetEndTime = 0;  // when it can be forgotten

  bool CanForgetTalent(bool trialMode) const;
};

using CollectingItemPtr = std::shared_ptr<CollectingItem>;
using CollectingItems = std::vector<CollectingItemPtr>;
/// What a screen does with the chosen entry.
using CollectingAction = std::function<void(CollectingItemPtr)>;

}  // namespace Game
