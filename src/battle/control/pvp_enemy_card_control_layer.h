#pragma once

#include <memory>

#include "battle/core/battle_events.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/debug_model.h"

namespace Game {

class PlayerNameBase;

/// The rival's half of the table: his hand, pile, mana and name. The last part of the battle's screen to
/// start: then the opening hands are dealt, and the scene may begin.
class PvpEnemyCardControlLayer : public engine::Component {
 public:
  void Start() override;
  void OnDestroy() override;

 private:
  void Fill();
  void RefreshUI();
  void OnRefreshCurCardNum();
  void OnShowBattleUIChange();
  void ShowLibrary(int cards);

  engine::Ref<engine::Object> cardStartArea;  // his draw pile
  engine::Ref<engine::Object> cardShowPos;    // where a card that he plays is shown
  engine::Ref<engine::Object> myCardArea;     // his cards
  engine::Ref<engine::Object> myCardAreaEffect;
  engine::Ref<engine::Object> ImgEnemyHead, EnmeyHead, PlayerNameRoot;
  engine::Ref<engine::Text> TxtEnmeyPowerNow, TxtEnmeyPowerMax;
  engine::Ref<engine::Image> CardLibIcon;
  engine::Ref<engine::Text> TxtEnmeyCardLibNum, TxtEnmeyCurCardNum;
  engine::Ref<engine::Object> Fx_CardLibResetEffect, RectTranEnemyCardLib;

  bool library_was_empty_ = false;
  engine::Color number_color_;  // of a pile with cards in it
  std::shared_ptr<PlayerNameBase> name_;

  DESCRIBE(PvpEnemyCardControlLayer, engine::Component,
           FIELDS(cardStartArea, cardShowPos, myCardArea, myCardAreaEffect, ImgEnemyHead, EnmeyHead,
                  PlayerNameRoot, TxtEnmeyPowerNow, TxtEnmeyPowerMax, CardLibIcon, TxtEnmeyCardLibNum,
                  TxtEnmeyCurCardNum, Fx_CardLibResetEffect, RectTranEnemyCardLib),
           EVENTS(RefreshUI, PVP::RoleEvent::UpdateUIStateEvent, RefreshUI, PVP::RoleEvent::UpdateMpEvent,  //
                  RefreshUI, PVP::RoleEvent::UpdateTeamBuffEvent, RefreshUI,
                  PVP::RoleEvent::ReConnectInitTurn, RefreshUI, PVP::CardEvent::EventTurnEvent,  //
                  OnRefreshCurCardNum, PVP::CardEvent::EventRefreshCurCardNum, OnShowBattleUIChange,
                  DebugModel::ShowBattleUIChange))
};

}  // namespace Game
