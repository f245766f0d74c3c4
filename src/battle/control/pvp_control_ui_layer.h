/*
 * Joins the events of a battle and the clicks on its buttons to private handlers, which read the
 * model and write it into the widgets. The tables of DESCRIBE at the end make these connections,
 * so a handler can run without any call to it in the code. Start fills the widgets once through
 * Fill, and from then on the events keep them current. What the model does not hold is kept in a
 * few fields here: the replay's speed, whether the library was empty, and how far the turn and the
 * opening chat have come. Other classes reach only the turn's state and button and the darkened
 * stage.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battle/control/mana_pips.h"
#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/battle_types.h"
#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "engine/motion/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "foundation/debug_model.h"
#include "ui/stack/base_layer.h"

namespace PVP {
// A declaration is enough, as the handlers take only a pointer to it. Code that reads its fields
// needs the full type.
struct StateEventInfo;
}

namespace Game {

// These two are named here only inside references, so their headers are needed just where they are
// used.
class AnimatorTools;
class PlayerNameBase;

/// What lies over the stage for a whole battle: the player's mana and cards, the buttons, and the turn. It
/// shows what the model says and hands the player his turn; cards are played through PvpCardControlLayer,
/// heroes are tapped through PvpRoleClick.
class PvpControlUILayer : public BaseDialogLayer {
 public:
  // Whether a replay runs. Off does not stop time but slows it to a tiny fraction, which
  // ShowTvSpeed sets.
  enum class TVPlayStatus { On, Off };

  /// The player may act: from the start of his turn until he ends it.
  bool IsUIInControl = false;
  // Fill passes false before it does anything else, so the screen starts with the button disabled.
  void EnableTurnButton(bool enable);
  /// He may act now: the turn is his, and he has seen all that was told. The owl waits for it.
  bool MayAct() const;
  /// Behind cards that lie in the middle of the stage, to be chosen from.
  void DarkenStage(bool dark);

  // Update later compares the intent with that of the current layer to learn whether this one is
  // on top.
  void OnEnter(const IntentPtr& intent) override;
  void Start() override;
  void Update() override;
  // Takes back what would outlast the layer: the time scale of the world, the endless shake, the
  // voice controller's work and the player's name. The base class comes last, when none of the
  // widgets is needed any more.
  void OnDestroy() override;

 private:
  // --- buttons
  void OnClickWin();
  void OnClickSetting();
  void OnClickDebug();
  void OnClickHelp();
  void OnClickHistory();
  void ShowFightLog();
  void OnClickWatcherList();
  void OnCardLibraryClicked();
  void OnPressHistoryCard();
  void OnPressEndHistoryCard();
  void OnReleaseHistoryCard();
  void OnClickBtnFast();
  void OnClickBtnPlayPause();
  void OnClickTurn();
  void OnClickSkipHeroChat();

  // --- what the battle tells: counts and heroes
  void Refresh();
  // Checks the hand against its limit as well; Refresh shows the same count without that check.
  void OnRefreshCurCardNum();
  // The role may be null and is then ignored. The kind decides whether the shield or the health is
  // meant; hurtState is only passed on to the number that floats up.
  void OnUpdateHp(const PVP::RolePtr& role, bool crit, const std::string& hurtState, PVP::FrameEvent kind);
  // An event that is null or has no defender is ignored. The state is not used; everything comes
  // from the event and its record in the config.
  void OnUpdateBuff(const PVP::StateEventInfo* event, const PVP::StatePtr& state);
  void OnUpdateTeamBuff(const PVP::StateEventInfo* event);
  void OnUpdateAnger(const PVP::RolePtr& role);
  void OnPlayDealCard();
  void OnSkillEnd();
  void OnEmptyCardLib(const std::string& skillId);
  // An op of 1 shows that the skill is ready, and any other value hides it. The team is not looked
  // at.
  void OnOtherSuperSkill(int op, const std::string& team, const std::string& cell);
  void OnWatchersChanged();
  // Shows the mana tip, to newbies only and not for attack, special or item cards. OnCardReset
  // takes it away again, whichever card it was for.
  void OnShowKeyWord(const PVP::CardPtr& card);
  void OnCardReset();
  void OnShowCardHistoryMask(bool show);
  void OnShowBattleUIChange();
  // the opening hand
  void OnReConnectInitCard();
  void OnClearInitCard();
  // Lets the player see through the mask for a while, without ending the choice of cards.
  void OnHideInitCard(bool hidden);
  // connection and end
  void OnDisconnect();
  void OnReconnect();
  void OnReconnectTimeOut();
  // Runs from the event and also from Start, if the battle already has its result there.
  void OnBattleResult();

  // --- turns
  void OnRspTurn();
  void OnTurnGoesOn();
  void OnRebuilt();
  void OnReConnectInitTurn();
  void OnEnableSkillAction(bool enabled);  // there is something to play
  // This and the next one answer two forms of the same message: the first brings the id of a team
  // along, the second needs none.
  void OnOneSkipsChat(const std::string& teamId);
  void OnBothSkipChat();
  void PlayHeroChat();
  void FinishHeroChat();
  void PlayTurnAction();
  void PlayTurnAnimation(bool mine);
  void PlayTurnAnim(bool mine, std::function<void()> finished);
  void FinishTurnAnimation(bool mine);
  void OnCardsLost();
  void StartBattleIdleMonitor();
  void DoFxCountDownEffect(bool show);
  // Also bound to TouchUIEvent, so it may run at any moment and not only when a turn changes.
  void RefreshTurnButton();

  // Called once, by Start. Without a team of the player's it stops early, so later code must not
  // count on name_ being set.
  void Fill();
  void ShowWatchControls();
  // The one place where tv_speed_ and tv_status_ take effect, on the widgets as well as on time.
  // Whoever changes one of them must call it afterwards.
  void ShowTvSpeed();
  void ShowMana();
  // Must hear of a count of 0 to recognise the refill that follows; it plays the effect only on
  // the step from empty to not empty.
  void ShowLibrary(int cards);
  void CheckCardLibraryNum();
  void RefreshAllFx();
  // The effect shows while the player has mana left and the turn is his; without a team it is off.
  void RefreshManaFx();
  // To be called after any change to the hand or to a HandLimit state. It may be called again and
  // again, as a shake that already runs is left alone.
  void UpdateMyTeamMaxCardNum();

  // --- widgets
  engine::Ref<engine::Object> BtnRoot;
  engine::Ref<engine::Animator> AnimTurn;
  engine::Ref<engine::Button> btnTurn, BtnWatcher, BtnDebug, BtnSetting;
  engine::Ref<engine::Text> TxtWatcherNum;
  engine::Ref<engine::Object> HistoryCardPanel, PanelCardHistoryPreview;
  engine::Ref<engine::Text> TxtMyPower, TxtMyPowerAll;
  // Where it is missing, the mana is still told by the two numbers.
  engine::Ref<ManaPips> MyMana;
  engine::Ref<engine::Object> TutorialManaTips, TutorialCardLibTips;
  engine::Ref<engine::Image> CardLibIcon, ImgCardLibNum;
  engine::Ref<engine::Text> TxtCardLibNum, TxtCurCardNum;
  engine::Ref<engine::Object> MyHead, PlayerNameRoot;
  engine::Ref<engine::Object> arrwoArea;  // the turn-start effect plays here
  engine::Ref<engine::Object> BtnTvFast, TvGroup;
  engine::Ref<engine::Text> TextTvSpeed;
  // Two lists that lie over each other by index: for each place, the lit pip shows up to tv_speed_
  // and the unlit one beyond it.
  std::vector<engine::Ref<engine::Object>> TvPipOn, TvPipOff;
  engine::Ref<engine::Object> TvPlaying, TvPaused;
  engine::Ref<engine::Object> PanelBlockTouch;
  // Has two ways to be out of the way: inactive, or active but clear and open to touches.
  engine::Ref<engine::Image> PanelMask;
  engine::Ref<engine::Object> TrialModeView;
  engine::Ref<engine::Image> ImgTimeBar;
  engine::Ref<engine::Button> BtnSkipHeroChat;
  engine::Ref<engine::Text> TextSkipHeroChat;
  engine::Ref<engine::Object> Fx_ManaFlowEffect, Fx_BlueBackLightEffect, Fx_RedBackLightEffect;
  engine::Ref<engine::Object> Fx_CardLibResetEffect, RectTranMyCardLib, Fx_CountDownEffect;

  // Used unchecked as an index into three speeds, so it must stay from 0 to 2; OnClickBtnFast
  // keeps it there by the remainder.
  int tv_speed_ = 1;  // index of the replay's speed
  TVPlayStatus tv_status_ = TVPlayStatus::On;
  // Starts as false, so that a library with cards in it at the first refresh does not look like
  // one that was just refilled.
  bool library_was_empty_ = false;
  std::string empty_skill_;  // of the last notice that there is nothing to draw
  // Where the count rests, read before the first shake and restored whenever a shake is killed
  // because there is room in the hand again.
  engine::Vec3 hand_count_place_{0};
  bool chat_runs_ = false;     // the heroes' opening words
  bool turn_may_end_ = false;  // as soon as no card is left to be chosen
  bool nothing_left_ = false;  // to play
  // Made in Fill and given back to its factory in OnDestroy, if it was made at all.
  std::shared_ptr<PlayerNameBase> name_;
  engine::Ref<AnimatorTools> announcement_;  // of the last turn that has begun

  // Names must match the members exactly. Those under FIELDS are partly used without a check, such
  // as TxtMyPower, so they have to be there; those under OPTIONAL may be empty, and code that uses
  // them must ask first or go through Show. In EVENTS each handler stands before its event, and
  // one handler may serve several, as Refresh does for three.
  DESCRIBE(PvpControlUILayer, BaseDialogLayer,
           FIELDS(AnimTurn, btnTurn, BtnSetting, HistoryCardPanel, PanelCardHistoryPreview, TxtMyPower,
                  TxtMyPowerAll, CardLibIcon, ImgCardLibNum, TxtCardLibNum, TxtCurCardNum, MyHead,
                  PlayerNameRoot, arrwoArea, PanelBlockTouch, PanelMask, TrialModeView, ImgTimeBar,
                  Fx_ManaFlowEffect, Fx_BlueBackLightEffect, Fx_RedBackLightEffect, Fx_CardLibResetEffect,
                  RectTranMyCardLib, Fx_CountDownEffect),
           OPTIONAL(BtnRoot, BtnWatcher, BtnDebug, TxtWatcherNum, MyMana, TutorialManaTips,
                    TutorialCardLibTips, BtnTvFast, TvGroup, TextTvSpeed, TvPipOn, TvPipOff, TvPlaying,
                    TvPaused, BtnSkipHeroChat, TextSkipHeroChat),
           METHODS(OnClickWin, OnClickSetting, OnClickDebug, OnClickHelp, OnClickHistory, ShowFightLog,
                   OnClickWatcherList, OnCardLibraryClicked, OnPressHistoryCard, OnPressEndHistoryCard,
                   OnReleaseHistoryCard, OnClickBtnFast, OnClickBtnPlayPause, OnClickTurn,
                   OnClickSkipHeroChat),
           EVENTS(Refresh, PVP::CardEvent::AddPowerEvent, Refresh, PVP::RoleEvent::UpdateMpEvent,  //
                  Refresh, PVP::RoleEvent::UpdateUIStateEvent,                                     //
                  OnUpdateHp, PVP::RoleEvent::UpdateHpEvent,                                       //
                  OnUpdateBuff, PVP::RoleEvent::UpdateBuffEvent,                                   //
                  OnUpdateTeamBuff, PVP::RoleEvent::UpdateTeamBuffEvent,                           //
                  OnUpdateAnger, PVP::RoleEvent::UpdateAngerEvent,                                 //
                  OnPlayDealCard, PVP::CardEvent::EventCardEndFragment,                            //
                  OnSkillEnd, PVP::CardEvent::EventSkillEndFragmentd,                              //
                  OnEmptyCardLib, PVP::RoleEvent::EmtyCardLibEvent,                                //
                  OnRefreshCurCardNum, PVP::CardEvent::EventRefreshCurCardNum,                     //
                  OnReConnectInitCard, PVP::RoleEvent::ReConnectInitCard,                          //
                  OnClearInitCard, PVP::RoleEvent::ClearInitCard,                                  //
                  OnHideInitCard, PVP::CardEvent::EventHideInitCard,                               //
                  OnShowCardHistoryMask, PVP::RoleEvent::ShowCardHistoryMask,                      //
                  OnBattleResult, PVP::RoleEvent::BattleResultEvent,                               //
                  OnDisconnect, BattleReconnectController::DisconnectEvent,                        //
                  OnDisconnect, BattleReconnectController::AccountErrorEvent,                      //
                  OnReconnect, BattleReconnectController::ReconnectEvent,                          //
                  OnReconnectTimeOut, BattleReconnectController::ReconnectTimeOutEvent,            //
                  OnReconnectTimeOut, BattleReconnectController::BattleNotExistEvent,              //
                  OnOtherSuperSkill, PvpSceneController::ProtRsp1122,                              //
                  OnWatchersChanged, PvpSceneController::ProtRsp1130,                              //
                  OnShowBattleUIChange, DebugModel::ShowBattleUIChange,                            //
                  OnShowKeyWord, PVP::CardEvent::ShowKeyWord, OnCardReset, PVP::CardEvent::Reset,  //
                  OnRspTurn, PVP::CardEvent::EventTurnEvent,                                       //
                  OnCardsLost, PVP::CardEvent::CardsLostEvent,                                     //
                  OnTurnGoesOn, PvpSceneController::TurnGoesOnEvent,                               //
                  OnRebuilt, BattleReconnectController::RebuiltEvent,                              //
                  OnReConnectInitTurn, PVP::RoleEvent::ReConnectInitTurn,                          //
                  OnEnableSkillAction, PVP::CardEvent::EnableSkillActionEvent,                     //
                  RefreshTurnButton, PvpChooseCardController::TouchUIEvent,                        //
                  OnOneSkipsChat, PvpSceneController::ProtRsp1123Op1,                              //
                  OnBothSkipChat, PvpSceneController::ProtRsp1123Op2))
};

}  // namespace Game
