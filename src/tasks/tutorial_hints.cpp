// When the tutorial explains something, and when it is silent again.

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "battle/control/pvp_control_ui_layer.h"
#include "battle/core/battle_events.h"
#include "battle/core/battle_reconnect_controller.h"
#include "battle/core/battle_state.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_n_card_controller.h"
#include "battle/core/pvp_scene_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "battle/core/team.h"
#include "battle/perform/hero_pos.h"
#include "battle/perform/pvp_scene.h"
#include "battle/view/hero_bar.h"
#include "battle/view/pvp_base_card_view.h"
#include "engine/core/world.h"
#include "engine/services/settings.h"
#include "foundation/message_center.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "model/player/tutorial_model.h"
#include "tasks/tutorial_controller.h"
#include "tasks/ui_tutorial_layer.h"
#include "ui/stack/layer_manager.h"

namespace Game {

using PVP::RolePtr;
using PVP::TeamType;

namespace {

using Type = TutorialController::TutorialType;

// Teach starts its repeating call on the scene under this name and cancels it by the same one.
constexpr const char* kLesson = "lesson";
constexpr float kHero = 124;  // radius of the light on a figure

int Level() {
  return Singleton<TutorialModel>::Ref().CurTutorialLevel();
}
int BattleRoundNum() {
  return Battle().RoundNum;
}

/// Part of the marks on the device: never rename one.
const char* NameOf(Type type) {
  switch (type) {
    case Type::InitHandCards:
      return "InitHandCards";
    case Type::DefensivePosition:
      return "DefensivePosition";
    case Type::EditLineup:
      return "EditLineup";
    case Type::Lineup:
      return "Lineup";
    case Type::Idle:
      return "Idle";
    case Type::HeroAttribute:
      return "HeroAttribute";
    case Type::CardLibrary:
      return "CardLibrary";
    // A type without a name has no mark to clear in OnReconnectEvent, which tests for the empty
    // string.
    default:
      return "";
  }
}

/// A hero, piece of equipment or item that the lineup does not use yet.
bool HasSpareCards() {
  CardModel& cards = Singleton<CardModel>::Ref();
  const bool any = !cards.Query(TutorialController::LineupTutorial, true, false).empty();
  cards.ClearQueryResult(TutorialController::LineupTutorial);
  return any;
}

/// Light on a widget by its name, and the glove taps on it.
TutorialController::Params AtWidget(std::string_view name,
                                    TutorialController::Params params = TutorialController::Params()) {
  // Lights and glove are overwritten, next is kept. A caller that wants no glove has to clear it
  // after this call.
  params.lights = {{engine::World::Get().Find(name)}};
  params.glove = TutorialController::Glove::Taps;
  return params;
}

/// The card that a beginner should try, of this kind or any: the dearest blow at one enemy that he can pay.
/// What hits all of them or helps his team costs more, but is not for every moment.
PVP::CardPtr BestCard(SkillType kind = {}) {
  // Pairs compare their first part first: a card for one enemy with Power 1 beats one of another
  // type with Power 5. Power decides between cards that are alike in this.
  const auto worth = [](const PVP::Card& card) {
    return std::pair(card.Type == PVP::CardType::OtherOne, card.Power);
  };
  PVP::CardPtr best;
  // The strict comparison keeps the earlier card on a tie. CardView has to exist because AtCard
  // reads it. SkillType{} stands for any kind.
  for (const PVP::CardPtr& card : Game::Cards().GetCards(TeamType::My))
    if (card->CardView && card->CanAcion &&
        (kind == SkillType{} || card->CfgSkillType == static_cast<int>(kind)) &&
        (!best || worth(*card) > worth(*best)))
      best = card;
  return best;
}
TutorialController::Params AtCard(const PVP::CardPtr& card) {
  constexpr float kRadius = 116;  // all of it, with its name
  // Empty params still make a hint, but one without light or glove.
  if (!card) return {};
  return {.lights = {{card->CardView->CardTransform, kRadius, {0.5f, 0.55f}}},
          .glove = TutorialController::Glove::Pulls,
          .name = card->Name};
}

/// A card that still moves to its place may come under a resting mouse, and is lifted without a word.
bool IsHandAtRest() {
  return std::ranges::none_of(Game::Cards().GetCards(TeamType::My), [](const PVP::CardPtr& card) {
    return card->CardView && card->CardView->CheckCardSortAnimPlaying();
  });
}

/// What the owl shows would lie over the effects, or the cards played so far, that he reads.
bool IsLookingUp() {
  return LayerManager::IsOpen(LayerType::UIBattleStatusHelpLayer) ||
         LayerManager::IsOpen(LayerType::UIBattleCardHistoryLayer);
}

double Now() {
  return engine::World::Get().Time.now;
}

/// The sun beside the health of a hero who may use his super skill: a button, when he may.
engine::Object* SunOf(const PVP::Role& role) {
  // The place, the bar or the button may be missing, and then there is no sun. The result serves
  // both as the test whether a hero is ready and as the object to light.
  const HeroBar* bar = role.heroPos ? role.heroPos->heroBar.Get() : nullptr;
  engine::Object* sun = bar ? bar->Object().FindBelow("BtnSuperSkill") : nullptr;
  const bool is_ready =
      role.IsAlive() && role.IsAngerFull() && role.GetStateTypeCount(PVP::StateType::NoSuperSkill) == 0;
  return sun && sun->Active() && is_ready ? sun : nullptr;
}
RolePtr AngryHero() {
  if (const PVP::TeamPtr team = Battle().GetMyTeam())
    for (const RolePtr& role : team->Roles)
      if (SunOf(*role)) return role;
  return nullptr;
}
/// Somebody who hits harder for the fallen, on either side.
RolePtr FuriousHero() {
  // The other side comes first, so an enemy is preferred when both have one. heroPos is required
  // since CheckTriggerBuffTutorial reads it without asking.
  for (const PVP::TeamPtr& team : {Battle().GetOtherTeam(), Battle().GetMyTeam()})
    if (team)
      for (const RolePtr& role : team->Roles)
        if (role->heroPos && role->IsAlive() &&
            PvpBuffController::GetBuffsStateID(role->Buffs, TutorialController::BUFF_SKILL_ID))
          return role;
  return nullptr;
}
constexpr engine::Vec2 kSun{0.24f, 0.45f};  // its middle, on its button
TutorialController::Params AtSun(const PVP::Role& role) {
  return {.lights = {{SunOf(role), 0, kSun}}, .glove = TutorialController::Glove::Taps};
}

}  // namespace

// ---------------------------------------------------------------- once only

bool TutorialController::IsNewbie() {
  return TutorialModel::IsNewbie();
}

bool TutorialController::IsTeaching() {
  return Level() < TutorialModel::Level4;
}

std::string TutorialController::TutorialStateKey(std::string_view stateKey) {
  // The user id ends the key, so accounts on one device have separate marks: EditLineup for user
  // 42 is EditLineup42.
  return std::string(stateKey) + std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId);
}
bool TutorialController::HasTriggeredTutorial(const std::string& key) {
  return engine::Settings::GetInt(key) == 1;
}
bool TutorialController::HasTriggeredTutorial(TutorialType type) {
  return HasTriggeredTutorial(TutorialStateKey(NameOf(type)));
}
void TutorialController::SetTutorialState(const std::string& key) {
  engine::Settings::SetInt(key, 1);
  engine::Settings::Save();
}
void TutorialController::SetTriggeredTutorial(TutorialType type, std::string_view customKey) {
  SetTutorialState(TutorialStateKey(std::string(NameOf(type)) + std::string(customKey)));
}

bool TutorialController::CheckTriggerTutorial(TutorialType type, std::string_view customKey,
                                              Action callback) {
  const auto key_of = [&](TutorialType of, std::string_view custom) {
    return TutorialStateKey(std::string(NameOf(of)) + std::string(custom));
  };
  const std::string key = key_of(type, customKey);
  switch (type) {
    case TutorialType::InitHandCards:
      if (HasTriggeredTutorial(key) || !IsNewbie()) return false;
      break;
    case TutorialType::DefensivePosition: {
      if (HasTriggeredTutorial(key) || BattleRoundNum() != 0) return false;
      const PVP::CardPtr card = Game::Cards().GetCard(static_cast<int>(SkillType::SPECIAL));
      // The card may not be there yet. No mark is set then, so a later call in this round can
      // still show the hint.
      if (!card || !card->CardView) return true;
      TriggerTutorial(type, {.lights = {{card->CardView->RootTransform}}});
      SetTutorialState(key);
      return true;
    }
    case TutorialType::EditLineup:
    case TutorialType::Lineup:
      // The mark of Lineup silences both hints, that of EditLineup just its own. The query for
      // spare cards runs last, when no mark has settled the matter.
      if (type == TutorialType::EditLineup && HasTriggeredTutorial(key_of(type, ""))) return false;
      if (HasTriggeredTutorial(key_of(TutorialType::Lineup, "")) || !HasSpareCards()) return false;
      break;
    case TutorialType::Idle:
      if (HasTriggeredTutorial(key)) return false;
      break;
    case TutorialType::CardLibrary:
      // Here the question is answered without showing a hint or setting a mark.
      return !HasTriggeredTutorial(key) && !Singleton<TutorialModel>::Ref().IsTutorialLevel();
    default:
      return false;
  }
  Params params{.next = std::move(callback)};
  if (type == TutorialType::EditLineup) {  // the button stands elsewhere when nobody is to fight
    const bool fights = engine::World::Get().Find("BtnEditCard") != nullptr;
    // AtWidget takes params and gives them back with next still inside, so the callback survives.
    params = AtWidget(fights ? "BtnEditCard" : "BtnEditHere", std::move(params));
  }
  if (type == TutorialType::Lineup) {
    params = AtWidget("LineupPanel", std::move(params));
    params.glove = Glove::None;
  }
  TriggerTutorial(type, std::move(params));
  // Marked when shown, not when read. If a reconnect cuts the hint short, OnReconnectEvent takes
  // the mark back.
  SetTutorialState(key);
  return true;
}

// ---------------------------------------------------------------- the overlay

void TutorialController::ShowUITutorialLayer(TutorialType type, Params params) {
  CloseTutorial(false);  // one at a time, also while the last one is leaving
  if (type == TutorialType::Idle) params = AtWidget("StartBtn", std::move(params));
  const bool closes_on_touch = type == TutorialType::Lineup || type == TutorialType::AvailableCardsForLineup;
  const int touches = closes_on_touch ? Intent::ACTION_TOUCH_CLOSE : Intent::ACTION_TOUCH_NONE;
  LayerManager::ShowLayer(LayerType::UI_Tutorial_Prefab,
                          touches | Intent::ACTION_BG_NONE | Intent::ACTION_ANIM_NONE,
                          Bundle()
                              .Put(UITutorialLayer::TutorialTypeKey, static_cast<int>(type))
                              .Put(UITutorialLayer::ParamKey, std::move(params)));
}

void TutorialController::CloseTutorial(bool animated) {
  MessageCenter::DispatchMessage(UITutorialLayer::PrepareViewDisappearEvent, animated);
}

// ---------------------------------------------------------------- in a battle

void TutorialController::RegisterEvent() {
  using Self = TutorialController;
  _registerEvent = true;
  lesson_.reset();
  // The lesson and these four flags belong to one battle, so registering starts without them.
  _cardAction = _triggerdTurnEnd = nothingLeft_ = toldFrames_ = false;
  MessageCenter::AddMsgListener(PVP::CardEvent::ShowKeyWord, this, &Self::OnShowKeyWordEvent);
  MessageCenter::AddMsgListener(PVP::CardEvent::Reset, this, &Self::OnResetEvent);
  MessageCenter::AddMsgListener(PVP::CardEvent::EnableSkillActionEvent, this, &Self::OnEnableSkillAction);
  MessageCenter::AddMsgListener(PVP::CardEvent::EventTurnEvent, this, &Self::OnTurnEvent);
  MessageCenter::AddMsgListener(PVP::CardEvent::PlayCard, this, &Self::OnPlayCardEvent);
  MessageCenter::AddMsgListener(PVP::RoleEvent::UpdateAngerEvent, this, &Self::OnUpdateAngerEvent);
  MessageCenter::AddMsgListener(PvpSceneController::PrepareMyTurnEvent, this, &Self::OnPrepareMyTurnEvent);
  MessageCenter::AddMsgListener(PvpSceneController::PlayMyTurnAnimEvent, this, &Self::OnPlayMyTurnAnimEvent);
  MessageCenter::AddMsgListener(PVP::RoleEvent::BattleIdleEvent, this, &Self::OnBattleIdleEvent);
  MessageCenter::AddMsgListener(PvpSceneController::ClickEndTurnEvent, this, &Self::OnClickEndTurnEvent);
  MessageCenter::AddMsgListener(PVP::RoleEvent::ClickSuperSkillEvent, this, &Self::OnClickSuperSkillEvent);
  MessageCenter::AddMsgListener(BattleReconnectController::ReconnectEvent, this, &Self::OnReconnectEvent);
  MessageCenter::AddMsgListener(PVP::RoleEvent::ReConnectInitTurn, this, &Self::OnReConnectInitTurn);
}

void TutorialController::UnregisterEvent() {
  if (!std::exchange(_registerEvent, false)) return;
  lesson_.reset();
  // Removes by type, so a listener added in RegisterEvent needs no line of its own here.
  MessageCenter::RemoveMsgListener(typeid(*this));
}

/// Nobody listens while he is busy with one of these.
bool TutorialController::IsTutorialDisabled() {
  const IntentPtr top = LayerManager::GetCurLayerIntent();
  const auto is_top = [&](const LayerType& type) { return top && top->LayerType.SameName(type); };
  // With no layer on top there is nothing to be busy with. The tutorial's own layer is in the
  // list, which keeps a lesson from being told again while its hint is still up.
  return is_top(LayerType::UI_SettingsLayer_Prefab) || is_top(LayerType::UI_Debug_Dialog_Prefab) ||
         is_top(LayerType::AlertDialogLayer) || is_top(LayerType::UIBattleSuperSkillDialogLayer) ||
         is_top(LayerType::UIBattleDirectivitySkillDialogLayer) ||
         is_top(LayerType::UIBattleTrialModeCustomItems) || is_top(LayerType::UIBattleCardLibraryLayer) ||
         is_top(LayerType::UI_Common_Hero_Talent_Layer) || is_top(LayerType::UI_Tutorial_Prefab) ||
         is_top(LayerType::EmptyDialogLayer);  // the line is away
}

bool TutorialController::MayAct() {
  const auto* screen = engine::World::Get().FindComponent<PvpControlUILayer>();
  return screen && screen->MayAct();
}

void TutorialController::Teach(TutorialType type) {
  constexpr float kBetween = 0.25f;
  PvpScene* scene = PvpScene::Instance();
  // The scene runs the timer; without it the request is dropped and a lesson already waiting
  // stays.
  if (!scene) return;
  // One lesson at a time: the new one takes the place of the old, and from goes back to its
  // default.
  lesson_ = {type};
  // Asks four times a second whether the moment has come. Other methods end a lesson by resetting
  // lesson_; the next call then skips the waiting and cancels the timer.
  scene->Invoke(kLesson, 0, kBetween, [this, scene] {
    if (lesson_ && (_cardAction || Now() < lesson_->from || !MayAct() || !IsHandAtRest() ||
                    IsTutorialDisabled() || IsLookingUp()))
      return;
    // The card under a resting mouse would cover what the owl means.
    if (lesson_) MessageCenter::DispatchMessage(PVP::CardEvent::ExitCard);
    // When Tell returns true the lesson stays and is told again once its hint is gone, until an
    // event resets it. False ends it, and the timer with it.
    if (lesson_ && !Tell(lesson_->type)) lesson_.reset();
    if (!lesson_) scene->CancelInvoke(kLesson);
  });
}

// True asks Teach to keep the lesson and repeat it, false means that it is over.
bool TutorialController::Tell(TutorialType type) {
  const auto at_widget = [&](const char* widget) {
    Params params = AtWidget(widget);
    params.glove = Glove::None;
    TriggerTutorial(type, std::move(params));
  };
  switch (type) {
    case TutorialType::DragCard:
      return CheckDragCardTutorial();
    case TutorialType::PowerFull:
      return CheckTriggerSuperSkillTutorial();
    // Told is told.
    case TutorialType::EquipCard:
      CheckTriggerEquipTutorial();
      return false;
    case TutorialType::ColoredCards:
      CheckTriggerColoredCardsTutorial();
      return false;
    case TutorialType::AvailableSuperSkill:
      CheckTriggerAvailableSuperSkillTutorial();
      return false;
    case TutorialType::CardCount:
      at_widget("RectTranMyCardLib");
      return false;
    case TutorialType::ManaIncreased:
      at_widget("MyManaPlace");
      return false;
    case TutorialType::HeroAttribute: {
      constexpr float kUntilRead = 2;  // who plays on at once hears it again
      // The hint has to be up before it is looked for, since the timer runs on it. After 2 seconds
      // the mark is set unless the hint is already leaving; without the mark TeachFury may teach
      // it again.
      if (CheckTriggerBuffTutorial())
        if (auto* hint = engine::World::Get().FindComponent<UITutorialLayer>())
          hint->Invoke("fury is told", kUntilRead, 0, [this, hint] {
            if (!hint->IsLeaving()) SetTriggeredTutorial(TutorialType::HeroAttribute);
          });
      return false;
    }
    // A lesson of another type ends without a word, such as EndTurn handed back by
    // OnReConnectInitTurn.
    default:
      return false;
  }
}

// More than a question: for AvailableCards it also shows the hint when it answers true.
bool TutorialController::CanTriggerTutorial(TutorialType type) {
  if (!_registerEvent) return false;
  // In Level1 this waits until the first PowerFull hint has run its next; other levels do not
  // wait.
  if (type == TutorialType::AvailableSuperSkill)
    return _triggeredFirstPowerFull || Level() != TutorialModel::Level1;
  if (type != TutorialType::AvailableCards) return false;
  int hero = 0;
  constexpr std::array kStrikes{SkillType::ATTACK};
  const RolePtr angry = AngryHero();
  if (Level() <= TURN_LIMIT_LEVEL && (PvpNCardController::CheckEnableCardSkillAction(kStrikes) ||
                                      PvpNCardController::CheckEnableSuperSkillAction(hero))) {
    TriggerTutorial(type, angry ? AtSun(*angry) : AtCard(BestCard(SkillType::ATTACK)));
    return true;
  }
  return false;
}

/// The cards of a history have their notes, too, but nobody holds them.
void TutorialController::OnShowKeyWordEvent(const PVP::CardPtr& held) {
  if (!held) return;
  // Until OnResetEvent clears it, this holds back lessons and idle hints.
  _cardAction = true;
  Battle().BattleIdleTime = 0;
  // The hint to end the turn stays while a card is held; CheckTriggerEndTurnTutorial has set the
  // flag for it.
  if (!_triggerdTurnEnd) CloseTutorial(true);
}

void TutorialController::OnResetEvent() {
  _cardAction = false;
}

/// As soon as somebody has fallen: the next blow may decide.
void TutorialController::TeachFury() {
  // The check of the running lesson matters because two events lead here, and a second Teach would
  // start it anew.
  if (!Battle().CheckTurnMe() || (lesson_ && lesson_->type == TutorialType::HeroAttribute) ||
      !FuriousHero() || Singleton<TutorialModel>::Ref().IsTutorialLevel() ||
      HasTriggeredTutorial(TutorialType::HeroAttribute))
    return;
  Teach(TutorialType::HeroAttribute);
}

void TutorialController::OnEnableSkillAction(bool enabled) {
  // Kept for OnPlayMyTurnAnimEvent, because the return below drops news that comes before the turn
  // is his.
  nothingLeft_ = !enabled;
  TeachFury();
  if (enabled || Battle().battleResult.HasResult || !Battle().CheckTurnMe()) return;
  // Cards may still be on their way.
  constexpr float kUntilSure = 0.5f;
  // Half a second later CheckTriggerEndTurnTutorial looks again whether anything can be used, so a
  // card that arrived meanwhile stops the hint.
  if (PvpScene* scene = PvpScene::Instance())
    scene->Invoke("nothing left", kUntilSure, 0, [this] { CheckTriggerEndTurnTutorial(); });
}

void TutorialController::OnTurnEvent() {
  nothingLeft_ = false;
  if (!Battle().CheckTurnMe()) {
    _triggerdTurnEnd = false;
    // Lesson and hint both go: closing just the hint would leave the timer free to tell the lesson
    // again.
    lesson_.reset();
    return CloseTutorial(true);
  }
  TeachFury();
  if (BattleRoundNum() != 1) return;
  if (Level() == TutorialModel::Level3) Teach(TutorialType::CardCount);
  if (Level() == TutorialModel::Level2) Teach(TutorialType::ManaIncreased);
}

void TutorialController::OnPlayCardEvent() {
  Battle().BattleIdleTime = 0;
  // The sun still shines, and who has pulled a card may yet take it back.
  if (lesson_ && lesson_->type != TutorialType::PowerFull && lesson_->type != TutorialType::DragCard)
    lesson_.reset();
  CloseTutorial(true);
}

void TutorialController::OnUpdateAngerEvent(const RolePtr& role, PVP::EValue change) {
  if (!Battle().CheckTurnMe() || Level() != TutorialModel::Level1) return;
  if (lesson_ && lesson_->type == TutorialType::PowerFull && !AngryHero()) {  // he has done it
    lesson_.reset();
    CloseTutorial(true);
  }
  // The next of the PowerFull hint sets this; from then on new rage starts no lesson.
  if (_triggeredFirstPowerFull) return;
  // Back from a restart, his sun hears of it after this: the lesson looks for it.
  if (change == PVP::EValue::ADD_RAGE && role && Battle().IsMyTeam(role->TeamId) && role->IsAngerFull())
    Teach(TutorialType::PowerFull);
}

void TutorialController::OnPrepareMyTurnEvent() {
  if (BattleRoundNum() == 0 && Level() == TutorialModel::Level1) Teach(TutorialType::DragCard);
}

void TutorialController::OnPlayMyTurnAnimEvent() {
  if (nothingLeft_) CheckTriggerEndTurnTutorial();  // he heard it while his turn was being announced
  // IsTeaching is asked first: in the teaching levels the exchange does not run and forgotSun_ is
  // kept.
  if (!IsTeaching() && std::exchange(forgotSun_, false)) Teach(TutorialType::AvailableSuperSkill);
  // The exchange stands last, so the lesson starts once per registration and the flag is not spent
  // in another level or round.
  if (Level() == TutorialModel::Level3 && BattleRoundNum() == 0 && !std::exchange(toldFrames_, true))
    Teach(TutorialType::ColoredCards);
  if (Level() != TutorialModel::Level1 || lesson_) return;
  // In round 1 the equipment comes first, and PowerFull follows if there is no such card to show.
  // In other rounds PowerFull starts directly; with no sun ready it ends at its first try.
  if (BattleRoundNum() != 1 || !CheckTriggerEquipTutorial()) Teach(TutorialType::PowerFull);
}

void TutorialController::OnBattleIdleEvent() {
  if (_cardAction || !MayAct() || IsTutorialDisabled()) return;
  // A card that can be played is suggested first; the suns are considered when there is none.
  if (PvpNCardController::CheckEnableCardSkillAction())
    SuggestCard();
  else if (CanTriggerTutorial(TutorialType::AvailableSuperSkill))
    CheckTriggerAvailableSuperSkillTutorial();
}

void TutorialController::OnClickEndTurnEvent() {
  // Noted as the turn is given up; OnPlayMyTurnAnimEvent reads it later and reminds him of the sun
  // he left unused.
  forgotSun_ = AngryHero() != nullptr;
  _triggerdTurnEnd = false;
  lesson_.reset();
  CloseTutorial(true);
}

void TutorialController::OnClickSuperSkillEvent() {
  constexpr double kUntilAnswered = 2;
  if (lesson_ && lesson_->type != TutorialType::PowerFull) lesson_.reset();
  // A click at 10 seconds keeps the hint back until 12. If the skill is used meanwhile,
  // OnUpdateAngerEvent ends the lesson; if he turns it down, the hint comes back.
  if (lesson_) lesson_->from = Now() + kUntilAnswered;
  CloseTutorial(true);
}

/// What closes now was not told yet. Who was still reading what the battle is about finds it running.
void TutorialController::OnReconnectEvent() {
  cutShort_.reset();
  // The waiting lesson is noted first; a hint that is on the screen and not yet leaving then
  // replaces it.
  if (lesson_) cutShort_ = lesson_->type;
  lesson_.reset();
  if (const auto* hint = engine::World::Get().FindComponent<UITutorialLayer>(); hint && !hint->IsLeaving()) {
    cutShort_ = hint->GetType();
    // The mark may have been set when the hint was shown, so it goes back to 0 and counts as
    // untold.
    if (const std::string name = NameOf(*cutShort_); !name.empty())
      engine::Settings::SetInt(TutorialStateKey(name), 0);
  }
  if (PVP::Stage::Scene().GetState() == PVP::SceneState::LoadingRes) OnStartFight();
}

void TutorialController::OnReConnectInitTurn() {
  // Taken out at once, so one cut hint is taught once. If it is not his turn, it is dropped.
  const auto type = std::exchange(cutShort_, std::nullopt);
  if (type && Battle().CheckTurnMe()) Teach(*type);
}

// ---------------------------------------------------------------- what they point at

void TutorialController::CheckTriggerEndTurnTutorial() {
  // An open hint is not replaced, and the lesson on fury goes first. Whether anything can be used
  // is asked anew, since time may have passed since the event.
  if (LayerManager::IsOpen(LayerType::UI_Tutorial_Prefab) || !MayAct() ||
      (lesson_ && lesson_->type == TutorialType::HeroAttribute) ||
      PvpNCardController::CheckEnableSkillAction())
    return;
  lesson_.reset();
  TriggerTutorial(TutorialType::EndTurn, AtWidget("btnTurn"));
  // Keeps this hint open in OnShowKeyWordEvent until the turn ends.
  _triggerdTurnEnd = true;
}

void TutorialController::SuggestCard() {
  TriggerTutorial(TutorialType::NoAction, AtCard(BestCard()));
}

bool TutorialController::CheckDragCardTutorial() {
  const PVP::CardPtr card = BestCard();
  // False also ends the DragCard lesson, as Tell passes it on to Teach.
  if (!card || card->Power == 0) return false;  // without mana the comet has flown
  TriggerTutorial(TutorialType::DragCard, AtCard(card));
  return true;
}

bool TutorialController::CheckTriggerEquipTutorial() {
  const PVP::CardPtr card = Game::Cards().GetCard(static_cast<int>(SkillType::EQUIP));
  // CanAcion is not asked: the card is shown even if it cannot be played now.
  if (!card || !card->CardView) return false;
  TriggerTutorial(TutorialType::EquipCard, AtCard(card));
  return true;
}

bool TutorialController::CheckTriggerSuperSkillTutorial() {
  return CheckTriggerFirstPowerFull(AngryHero());
}

bool TutorialController::CheckTriggerFirstPowerFull(const RolePtr& role) {
  if (!role || !SunOf(*role)) return false;
  Params params = AtSun(*role);
  // Set when next is run, not when the hint is shown, so a hint that closes without it leaves
  // PowerFull open for new rage. The lambda holds this, so the controller has to outlive the hint.
  params.next = [this] { _triggeredFirstPowerFull = true; };
  TriggerTutorial(TutorialType::PowerFull, std::move(params));
  return true;
}

bool TutorialController::CheckTriggerAvailableSuperSkillTutorial() {
  Params params;
  // Every hero of the team whose sun is ready gets his own light, whereas AngryHero stops at the
  // first.
  if (const PVP::TeamPtr team = Battle().GetMyTeam())
    for (const RolePtr& role : team->Roles)
      if (engine::Object* sun = SunOf(*role)) params.lights.push_back({sun, 0, kSun});
  if (params.lights.empty()) return false;
  TriggerTutorial(TutorialType::AvailableSuperSkill, std::move(params));
  return true;
}

/// The last card of the hero in the first place: the hand begins with those of the last.
bool TutorialController::CheckTriggerColoredCardsTutorial() {
  PVP::CardPtr found;
  // There is no break: a later match replaces the earlier one, which leaves the last.
  for (const PVP::CardPtr& card : Game::Cards().GetCards(TeamType::My))
    if (card->OwnerPos == 0 && card->CardView) found = card;
  if (!found) return false;
  Params params = AtCard(found);
  params.glove = Glove::None;
  // A first light exists, because found is not null and AtCard then gives one.
  params.lights.front().middle = {0.38f, 0.6f};  // the next card covers its right side
  // The second light shows whose card it is; if the owner or his place is missing, the card is lit
  // alone.
  if (const RolePtr owner = Battle().GetRole(found->OwnerCellId); owner && owner->heroPos)
    params.lights.push_back({owner->heroPos->GetMiddleBip(), kHero});
  TriggerTutorial(TutorialType::ColoredCards, std::move(params));
  return true;
}

/// What changes when a hero has fallen.
bool TutorialController::CheckTriggerBuffTutorial() {
  // FuriousHero has checked heroPos, so it is read below without a test; the health bar has not
  // been checked and may be missing.
  const RolePtr role = FuriousHero();
  if (!role) return false;
  // On the hero, his health and the candle above it, which tells of the fallen.
  constexpr float kWithStates = 186;
  constexpr engine::Vec2 kBelowHealth{0.5f, -1.75f};
  engine::Object* health =
      role->heroPos->heroBar ? role->heroPos->heroBar->Object().FindBelow("BarTarget") : nullptr;
  const TutorialController::Light light =
      health ? Light{health, kWithStates, kBelowHealth} : Light{role->heroPos->GetMiddleBip(), kHero};
  TriggerTutorial(TutorialType::HeroAttribute, {.lights = {light}});
  return true;
}

}  // namespace Game
