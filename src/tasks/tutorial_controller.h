#pragma once

#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/math.h"
#include "engine/core/object.h"
#include "engine/core/value.h"
#include "engine/graphics/sprite.h"
#include "model/cards/card_detail.h"
#include "model/player/tutorial_model.h"
#include "net/reply_action.h"
#include "protocol/battle_type.h"
#include "ui/stack/bundle.h"

namespace PVP {
struct Card;
struct Role;
enum class EValue;
}  // namespace PVP

namespace Game {

/// Leads a new player through the four tutorial levels and into the lobby, and explains things where he meets
/// them first: `Singleton<TutorialController>`.
///
/// Whatever step comes next, it is asked for through TriggerTutorial. The levels are battles of the server
/// like others; between them stand film, instruction and profiles, each of which hands on to the next.
class TutorialController {
 public:
  using TutorialType = Game::TutorialType;
  /// Something that a hint points at: a widget, or a figure on the stage.
  struct Light {
    engine::Ref<engine::Object> target;
    float radius = 0;           // 0: a frame round the whole of it
    engine::Vec2 middle{0.5f};  // of the round light, and where the glove taps
  };
  enum class Glove { None, Taps, Pulls };  // shows on the first light what to do with it
  /// What a step or a hint is about; each takes what it knows.
  struct Params {
    std::vector<Light> lights;
    Glove glove = Glove::None;
    engine::Ref<engine::Object> scene;  // where the effect of a hint goes
    std::any cards;                     // `Cards`; anything else counts as none
    Action next;                        // once the player is through with it
    std::string name;                   // of what he shall use, where the hint's words ask for it
  };
  using Cards = std::vector<CardDetailPtr>;

  static constexpr const char* TutorialType_CustomKey_Idle = "01";
  static constexpr int TURN_LIMIT_LEVEL = 2;
  static constexpr int BUFF_SKILL_ID = 516;  // the state of those who hit harder for the fallen
  static constexpr int kFirstHero = 1001;    // whom every newcomer has
  static constexpr int PID2201 = 2201, PID2202 = 2202, PID2203 = 2203;
  static constexpr const char* LineupTutorial = "TutorialController.LineupTutorial";

  // --- the levels
  void OnReq2201(int id, ReplyAction callback = {});
  void OnReq2203(ReplyAction callback = {});  // skips them
  /// Asks the server for the battle of the current level.
  void RequestTutorialLevel();
  /// After a login again, when no battle waits: the level starts anew.
  void RequestTutorialLevelOnReconnect();
  void TriggerTutorial(TutorialType type, Params params);
  void TriggerTutorial(TutorialType type) { TriggerTutorial(type, Params()); }
  /// The next level, or the lobby.
  void OnNext();
  /// He was called away before the lesson, and comes back into a battle that has not begun.
  bool HasMissedLesson() const;
  /// The replay of a battle that has waited for the player begins.
  void OnStartFight();
  void ShowUIBattleResultLayer(bool isWin, const std::any& resultExtra, PVP::BattleType type);
  static bool NeedVSLoading() { return true; }
  static bool NeedPauseState();
  /// Tells the server how far he has come.
  static void Log(int position, int tutorialLevel);
  static void LogByStep(int stepId);

  // --- hints
  static bool IsNewbie();
  /// The levels teach one thing at a time: until the last of them nobody else explains anything in a battle.
  static bool IsTeaching();
  /// What is explained only once to each account, or once for each key: true when that was still to come. A
  /// hint shows itself; the card library's tip belongs to the battle, which also says when it has been seen.
  bool CheckTriggerTutorial(TutorialType type, std::string_view customKey = {}, Action callback = {});
  /// Whether something is still to be done before the turn ends; then a hint says so.
  bool CanTriggerTutorial(TutorialType type);
  void SetTriggeredTutorial(TutorialType type, std::string_view customKey = {});
  static std::string TutorialStateKey(std::string_view stateKey);
  static bool HasTriggeredTutorial(const std::string& key);
  static bool HasTriggeredTutorial(TutorialType type);
  static void SetTutorialState(const std::string& key);
  /// Points at all suns that may be tapped.
  bool CheckTriggerAvailableSuperSkillTutorial();
  /// At somebody who hits harder for a fallen friend.
  bool CheckTriggerBuffTutorial();
  /// At a card and its hero: they have one colour.
  bool CheckTriggerColoredCardsTutorial();
  /// For who hesitates.
  void SuggestCard();
  /// The player does what a hint asked of him.
  void CloseTutorial(bool animated);
  /// The hints of a battle come and go with what happens in it.
  void RegisterEvent();
  void UnregisterEvent();

  // --- screens
  void ShowUITutorialLayer(TutorialType type, Params params);
  void ShowChangeNameLayer(Action callback);
  void ShowPlayingInstrutionLayer(int level, Action callback);
  void ShowUIVideoLayer(int level, Action callback);
  /// Heroes, then equipment, then items, each kind on its own screen.
  void ShowCardProfileLayer(const Cards& cards, Action callback);
  void ShowClassifiedCardProfileLayer(const Cards& cards, Action callback);
  /// The owl's welcome and the first card of all; leads on to the map.
  void ShowUIFirstCardLayer(Action callback);
  /// The map of the acts, over a battle that waits: it begins from there.
  void ShowUIPreludeTaskLayer();
  /// Cards that are his now, in one row; leads on to what is next.
  void ShowUIRewardLayer(const Cards& cards);
  void ShowVictoryLayer(int level);

 private:
  void ChangeName(Action next);
  /// Those with whom he has learned it all.
  static Cards Company();
  void OnStoryOptionViewAppearedEvent();
  void OnStoryOptionClickedEvent();
  void OnStoryViewWillDismiss();
  void RegisterStoryEvent();
  void UnregisterStoryEvent();

  // --- what happens in a battle
  void OnShowKeyWordEvent(const std::shared_ptr<PVP::Card>& held);
  void OnResetEvent();
  void OnEnableSkillAction(bool enabled);  // there is something to play
  void OnTurnEvent();
  void OnPlayCardEvent();
  void OnUpdateAngerEvent(const std::shared_ptr<PVP::Role>& role, PVP::EValue change);
  void OnPrepareMyTurnEvent();
  void OnPlayMyTurnAnimEvent();
  void OnBattleIdleEvent();
  void OnClickEndTurnEvent();
  void OnClickSuperSkillEvent();
  void OnReconnectEvent();
  void OnReConnectInitTurn();
  void TeachFury();
  void CheckTriggerEndTurnTutorial();
  bool CheckDragCardTutorial();
  bool CheckTriggerEquipTutorial();
  bool CheckTriggerSuperSkillTutorial();
  bool CheckTriggerFirstPowerFull(const std::shared_ptr<PVP::Role>& role);
  static bool IsTutorialDisabled();
  static bool MayAct();  // he plays, and the battle waits for him
  /// A hint that only the player's act ends. It shows once the battle rests, and again whenever he has done
  /// something else, until it is told.
  void Teach(TutorialType type);
  /// Points at what it is about. False when that was all: it is told, or there is nothing left to point at.
  bool Tell(TutorialType type);

  bool _registerEvent = false;
  bool _triggeredFirstPowerFull = false;  // once in a process
  bool _cardAction = false;               // he holds a card
  bool forgotSun_ = false;                // he ended his turn with a super skill to spare
  bool _triggerdTurnEnd = false;          // the hint to end the turn shows
  bool nothingLeft_ = false;              // to play, in this turn
  bool toldFrames_ = false;               // a turn is also announced after a lost line
  bool taught_ = false;                   // he has had the lesson of this battle
  struct Lesson {
    TutorialType type;
    double from = 0;  // seconds: not before
  };
  engine::SpritePtr lesson_picture_;      // on its way while the film runs
  std::optional<Lesson> lesson_;          // what he has been asked to do, until he has done it
  std::optional<TutorialType> cutShort_;  // by a lost line
};

}  // namespace Game
