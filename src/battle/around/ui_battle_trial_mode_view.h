#pragma once

#include <array>
#include <string>
#include <vector>

#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "ui/stack/layer_type.h"
#include "ui/stack/ui_view.h"

namespace Game {

/// In a rehearsal the player changes the play while it runs: begins again, tries another talent, equipment or
/// item, moves the hero. The server answers each wish; it works in his own turn only.
class UIBattleTrialModeView : public UIView<UIBattleTrialModeView> {
 public:
  static constexpr std::string_view kViewPath = LayerType::UIBattleTrialModeView;
  static constexpr int MAX_HERO_POSITIONS = 4;
  static constexpr float HERO_POSITION_INDICATOR_DURATION_TIME = 5;  // seconds

  void OnMenuClicked();
  void OnResetClicked();
  void OnCustomTalentClicked();
  void OnCustomItemClicked(int kind);  // 1 equipment, 2 battle items
  void OnMovePositionClicked();
  void OnMovePosition(int direction);  // -1 or 1; round and round

  void Awake() override;

 private:
  using Order = std::array<std::string, MAX_HERO_POSITIONS>;  // uids of the heroes by their places

  void OnPlayMyTurnAnimEvent();
  void OnTurnEvent();
  void OnClickEndTurnEvent();
  void OnReconnectEvent();
  void OnRebuilt();
  void ReadPlaces();
  void OnBattleEndEvent();
  void OnHeroPositionChangedEvent(const std::vector<std::string>& roleuids);

  PVP::RolePtr TrialHero() const;  // none when nobody of the team can be tried
  void PopOut(bool popOut);
  void Enable(bool enable);
  void ShowIndicator(bool show);
  void PlaceArrow(const engine::Ref<engine::Object>& arrow, int place, float direction) const;

  engine::Ref<engine::Object> MenuItems;
  std::vector<engine::Ref<engine::Button>> MenuButtons;
  std::vector<engine::Ref<engine::Text>> MenuButtonTxts;
  engine::Color NormalColor, GrayColor{0.5f, 0.5f, 0.5f, 1};
  engine::Ref<engine::Object> HeroPositionIndicator, LeftArrow, RightArrow;
  engine::Vec2 Offset{0};  // from the hero to his arrow
  bool popOut_ = true;
  Order roleuidArr_;  // empty unless there are four heroes
  std::string roleuid_;
  int posIndex_ = 0;

  DESCRIBE(UIBattleTrialModeView, IUIView,
           FIELDS(MenuItems, MenuButtons, MenuButtonTxts, NormalColor, GrayColor, Offset),
           OPTIONAL(HeroPositionIndicator, LeftArrow, RightArrow),
           METHODS(OnMenuClicked, OnResetClicked, OnCustomTalentClicked, OnCustomItemClicked,
                   OnMovePositionClicked, OnMovePosition),
           EVENTS(OnPlayMyTurnAnimEvent, PvpSceneController::PlayMyTurnAnimEvent, OnTurnEvent,
                  PVP::CardEvent::EventTurnEvent, OnClickEndTurnEvent, PvpSceneController::ClickEndTurnEvent,
                  OnReconnectEvent, BattleReconnectController::ReconnectEvent, OnRebuilt,
                  BattleReconnectController::RebuiltEvent, OnBattleEndEvent, PVP::RoleEvent::BattleEndEvent,
                  OnHeroPositionChangedEvent, PvpSceneController::HeroPositionChangedEvent))
};

}  // namespace Game
