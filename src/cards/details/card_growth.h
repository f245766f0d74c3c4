#pragma once

#include <optional>
#include <string>

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "model/cards/card_events.h"
#include "model/cards/card_model.h"
#include "model/player/player_events.h"
#include "ui/parts/button_look.h"
#include "ui/parts/ui_effects.h"

// How heroes and equipment grow: what the details of both show of it.

namespace Game {

/// What the next level of a card costs.
struct LevelPrice {
  /// None for cards without levels, or beyond the table.
  static std::optional<LevelPrice> Of(const BaseCard& card);

  int consumeId1 = 0, consumeNum1 = 0;  // copies of the card; -1: this is the highest level
  int consumeId2 = 0, consumeNum2 = 0;  // coins
  int needCardTotalLevel = 0;

  bool IsTop() const { return consumeNum1 == -1; }
  bool CanPay() const;
};

/// Health or attack: a number that grows before the player's eyes.
class UICardAttribute : public engine::Component {
 public:
  bool with_sign = false;  // "+3": equipment adds to its hero

  void Show(int value);
  /// Swells once for each point.
  void Grow(int from, int to, int least_pulses = 0);

 private:
  std::string Shown(int value) const { return (with_sign ? "+" : "") + std::to_string(value); }

  engine::Ref<engine::Text> Value, AddValue;  // and by how much it has grown
  engine::Ref<UINumberAnim> Anim;

  DESCRIBE(UICardAttribute, engine::Component, FIELDS(with_sign, Value, AddValue, Anim))
};

/// The level of the player's card, how far it is to the next one, and the ways there: raise it, see what that
/// would bring, or trade the copies that no level needs any more.
class UICardLevelStrip : public engine::Component {
 public:
  void Show(const BaseCard& card);
  /// While the last rise is still being celebrated.
  bool busy = false;

  void OnUpgradeClicked();
  void OnPreviewClicked();
  void OnOverFlowConvertClicked();

 private:
  void Refresh();
  void OnOverFlowConverted(int itemID);
  void DoProcress(int num, int needNum);

  int id_ = 0;
  ButtonLook convert_look_;
  engine::Ref<engine::Text> Level, ProgressValue, ConsumeNum, PreviewConsumeNum;
  engine::Ref<engine::ProgressBar> ProgressBar,
      ProgressBarFull;  // the full one while there are copies enough
  engine::Ref<engine::Image> CopyIcon;
  engine::Ref<engine::Button> UpgradeButton, PreviewButton, OverFlowConvertButton;
  engine::Ref<engine::Object> UpgradeVfx, LevelUpTip;

  DESCRIBE(UICardLevelStrip, engine::Component,
           FIELDS(Level, ProgressValue, ConsumeNum, PreviewConsumeNum, ProgressBar, ProgressBarFull, CopyIcon,
                  UpgradeButton, PreviewButton, OverFlowConvertButton, UpgradeVfx, LevelUpTip),
           METHODS(OnUpgradeClicked, OnPreviewClicked, OnOverFlowConvertClicked),
           EVENTS(Refresh, kHoldingsChanged, OnOverFlowConverted, kSurplusConverted))
};

}  // namespace Game
