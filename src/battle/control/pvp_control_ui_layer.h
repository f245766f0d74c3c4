#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/control/mana_pips.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// What lies over the stage for a whole battle: the player's mana and cards, the buttons, and the turn. It shows
/// what the model says and hands the player his turn; cards are played through PvpCardControlLayer, heroes are
/// tapped through PvpRoleClick.
class PvpControlUILayer : public BaseDialogLayer {
 public:
  enum class TVPlayStatus { On, Off };

  /// The player may act: from the start of his turn until he ends it.
  bool IsUIInControl = false;
  void EnableTurnButton(bool enable);

 private:
  // --- widgets
  engine::Ref<engine::Object> BtnRoot;
  engine::Ref<engine::Animator> AnimTurn;
  engine::Ref<engine::Button> btnTurn, BtnWatcher, BtnDebug, BtnSetting;
  engine::Ref<engine::Text> TxtWatcherNum;
  engine::Ref<engine::Object> HistoryCardPanel, PanelCardHistoryPreview;
  engine::Ref<engine::Text> TxtMyPower, TxtMyPowerAll;
  engine::Ref<ManaPips> MyMana;
  engine::Ref<engine::Object> TutorialManaTips, TutorialCardLibTips;
  engine::Ref<engine::Image> CardLibIcon, ImgCardLibNum;
  engine::Ref<engine::Text> TxtCardLibNum, TxtCurCardNum;
  engine::Ref<engine::Object> MyHead, PlayerNameRoot;
  engine::Ref<engine::Object> arrwoArea;  // the turn-start effect plays here
  engine::Ref<engine::Object> BtnTvFast, TvGroup;
  engine::Ref<engine::Text> TextTvSpeed;
  std::vector<engine::Ref<engine::Object>> TvPipOn, TvPipOff;
  engine::Ref<engine::Object> TvPlaying, TvPaused;
  engine::Ref<engine::Object> PanelBlockTouch;
  engine::Ref<engine::Image> PanelMask;
  engine::Ref<engine::Object> TrialModeView;
  engine::Ref<engine::Image> ImgTimeBar;
  engine::Ref<engine::Button> BtnSkipHeroChat;
  engine::Ref<engine::Text> TextSkipHeroChat;
  engine::Ref<engine::Object> Fx_ManaFlowEffect, Fx_BlueBackLightEffect, Fx_RedBackLightEffect;
  engine::Ref<engine::Object> Fx_CardLibResetEffect, RectTranMyCardLib, Fx_CountDownEffect;

  DESCRIBE(PvpControlUILayer, BaseDialogLayer,
           FIELDS(AnimTurn, btnTurn, BtnSetting, HistoryCardPanel, PanelCardHistoryPreview, TxtMyPower,
                  TxtMyPowerAll, CardLibIcon, ImgCardLibNum, TxtCardLibNum, TxtCurCardNum, MyHead, PlayerNameRoot,
                  arrwoArea, PanelBlockTouch, PanelMask, TrialModeView, ImgTimeBar, Fx_ManaFlowEffect,
                  Fx_BlueBackLightEffect, Fx_RedBackLightEffect, Fx_CardLibResetEffect, RectTranMyCardLib,
                  Fx_CountDownEffect),
           OPTIONAL(BtnRoot, BtnWatcher, BtnDebug, TxtWatcherNum, MyMana, TutorialManaTips, TutorialCardLibTips,
                    BtnTvFast, TvGroup, TextTvSpeed, TvPipOn, TvPipOff, TvPlaying, TvPaused, BtnSkipHeroChat,
                    TextSkipHeroChat))
};

}  // namespace Game
