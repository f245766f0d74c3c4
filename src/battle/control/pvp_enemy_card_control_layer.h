#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// The rival's half of the table: his hand, pile, mana and name.
class PvpEnemyCardControlLayer : public engine::Component {
 private:
  engine::Ref<engine::Object> cardStartArea;  // his draw pile
  engine::Ref<engine::Object> cardShowPos;    // where a card that he plays is shown
  engine::Ref<engine::Object> myCardArea;     // his cards
  engine::Ref<engine::Object> myCardAreaEffect;
  engine::Ref<engine::Object> ImgEnemyHead, EnmeyHead, PlayerNameRoot;
  engine::Ref<engine::Text> TxtEnmeyPowerNow, TxtEnmeyPowerMax;
  engine::Ref<engine::Image> CardLibIcon;
  engine::Ref<engine::Text> TxtEnmeyCardLibNum, TxtEnmeyCurCardNum;
  engine::Ref<engine::Object> Fx_CardLibResetEffect, RectTranEnemyCardLib;

  DESCRIBE(PvpEnemyCardControlLayer, engine::Component,
           FIELDS(cardStartArea, cardShowPos, myCardArea, myCardAreaEffect, ImgEnemyHead, EnmeyHead, PlayerNameRoot,
                  TxtEnmeyPowerNow, TxtEnmeyPowerMax, CardLibIcon, TxtEnmeyCardLibNum, TxtEnmeyCurCardNum,
                  Fx_CardLibResetEffect, RectTranEnemyCardLib))
};

}  // namespace Game
