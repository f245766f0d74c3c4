#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/battle_types.h"
#include "battle/core/once.h"
#include "battle/core/role.h"
#include "engine/core/math.h"
#include "engine/core/object.h"
#include "engine/core/value.h"
#include "foundation/extra.h"

// What the rules and models of a battle ask of its pictures. They know little else of them.
//
// Each of the parts does nothing as it stands here, and so answers at once: a `Once` that is not kept
// runs when the call returns. Tests of the models, and a client that only reckons, need no more. What draws
// the battle overrides what it can show and enters itself for the whole program:
//
//   namespace { struct Pictures : PVP::CardStage { ... }; }
//   static const PVP::OnStage<PVP::CardStage> kCards(std::make_unique<Pictures>());
//
// Whoever overrides must be ready for a card or hero without picture, and for no scene at all.

namespace Game {
struct Cfg_SkillEffect_JsonData;
}

namespace PVP {

/// Cards. `side` says in whose hand the card lies.
class CardStage {
 public:
  virtual ~CardStage() = default;

  // Views. Whoever shows the battle owns them: whatever lies where, `Clear` finds it.
  /// At the side's library, on its way to the hand.
  virtual void CreateCardView(const CardPtr&, TeamType) {}
  /// Gives it back after `delayTime` seconds. Unless `destoryNow`, it was played: keeps its cost and text for
  /// the history.
  virtual void DestoryCardView(const CardPtr&, bool /*destoryNow*/, float /*delayTime*/) {}
  /// Takes all away: the battle is over, or built anew.
  virtual void Clear() {}
  /// The view of `from` now shows `to`.
  virtual void ResetCardData(const CardPtr& /*from*/, const CardPtr& /*to*/) {}
  virtual void ShowCardView(const CardPtr&, bool /*show*/) {}
  virtual void ReOrderCardSibling(TeamType) {}

  // The hand.
  virtual void PlaySortCardAnim(TeamType, bool /*needAnim*/, Once) {}
  virtual void PlaySortCardAnim(TeamType, bool /*needAnim*/, float /*flyTime*/, float /*sortTime*/, Once) {}
  virtual void StopCardSortAnim(TeamType) {}
  virtual void PlayAddCardAnim(const CardPtr&, TeamType, Once) {}
  virtual void PlayNoMoveAddCardAnim(const CardPtr&, TeamType, Once) {}
  virtual void PlayNoMoveAddCardAnimNoEffect(const CardPtr&, TeamType, Once) {}
  virtual void PlayChangeCardAnim(const CardPtr&, TeamType, Once) {}
  virtual void PlayReplaceCardAnim(const CardPtr& /*newCard*/, TeamType, Once) {}
  virtual void PlayFlopCardAnim(const CardPtr&, TeamType, Once) {}
  virtual void PlayRemoveCardAnim(const CardPtr&, TeamType, Once, float /*delayTime*/ = 0) {}
  virtual void PlayRemoveCardWithEffectAnim(const CardPtr&, std::string_view /*key*/, TeamType, Once) {}
  virtual void PlaySpecialRemoveCardAnim(const CardPtr&, int /*index*/, int /*count*/, TeamType, Once) {}
  /// Dissolves where it lies.
  virtual void CardDispearAnim(const CardPtr&, TeamType, float /*scale*/) {}

  // Rows in the middle.
  /// The opening hand.
  virtual void PlayCardFlyAnim(TeamType, Once) {}
  /// Cards that are in no hand. `oneFinish` runs for each that has arrived, `preAction` before it sets out.
  using EachCard = std::function<void(const CardPtr&)>;
  virtual void PlayCardFlyAnim(TeamType, const Cards&, EachCard /*oneFinish*/, Once,
                               EachCard /*preAction*/ = {}) {}
  virtual void FlipCard(const CardPtr&) {}
  virtual void PlayRemoveOverfollCardEffect(const CardPtr&, TeamType, Once) {}
  virtual void MoveToLibrary(const CardPtr&, TeamType, Once) {}
  /// Lights up for half a second.
  virtual void ShowLightEffect(const CardPtr&, Once) {}
  /// A copy with a view, which shows the card that state LE108 names. None when there is nothing to show.
  virtual CardPtr CloneCardFromBuff(TeamType, const CardPtr&, std::string_view /*key*/) { return nullptr; }
  /// Puts the view where its hero stands.
  virtual void PlaceAtHero(const CardPtr&, const RolePtr&) {}

  // What states add.
  virtual void FxAdd(const CardPtr&, const StatePtr&) {}
  virtual void FxRm(const CardPtr&, const StatePtr&) {}
  virtual bool HasOutline(const CardPtr&) { return false; }
  /// The opening choice is over: no mark for exchange any more.
  virtual void ResetUiImgDisCard(const CardPtr&) {}

  // What the other player does with a card in his hand.
  virtual void ShowMove(const CardPtr&, SortCardType, Once) {}

  // The strip of what has been played.
  virtual void CreateHistoryCardView(const CardPtr&, engine::Object& /*strip*/, engine::Vec3 /*place*/) {}
  virtual void MoveHistoryCardView(const CardPtr&, engine::Vec2 /*by*/, float /*seconds*/, Once) {}
  virtual void DestoryHistoryCardView(const CardPtr&) {}
  virtual void ClearHistoryPreview(engine::Object& /*panel*/) {}
};

/// Heroes and their places.
class HeroStage {
 public:
  virtual ~HeroStage() = default;

  /// Builds the hero at its place anew, with its bar.
  virtual void ReLoadRole(const RolePtr&) {}
  virtual void StopVoice(const RolePtr&) {}  // the words that it speaks
  virtual void EndDialogue() {}              // nobody answers any more
  /// It fell or rose: the monument or the figure.
  virtual void RefreshRoleStatus(const RolePtr&) {}
  virtual void DoHeroDieVoice(const RolePtr&) {}
  virtual void StopTips(const RolePtr&) {}  // emojis and spoken words
  /// Something has happened: heroes who wait for the player keep quiet for a while.
  virtual void ResetIdleVoice() {}
  /// An effect at the hero; `bind`: it moves with the figure.
  virtual void BindFx(const RolePtr&, Game::RecycleAsset&, bool /*bind*/) {}

  // Marks.
  virtual void SetHeroTargetEffect(const RolePtr&, bool /*show*/) {}
  virtual void SetHeroTargetEffectForSuperSkill(const RolePtr&, bool /*show*/) {}
  virtual void SuperSkillTargetEffect(CardType, bool /*show*/) {}  // of a whole side
  virtual void ShowReadyFx1(const RolePtr&, bool /*show*/) {}
  virtual void ShowReadyFx2(const RolePtr&, bool /*show*/) {}
  virtual void ShowReadySuperSkilFx(const RolePtr&, bool /*show*/) {}
  virtual void HideAllFx(const RolePtr&) {}
  virtual void ShowHeroBar(const RolePtr&, bool /*show*/) {}
  /// Above the darkened battle, with its bar, or back in it.
  virtual void Lift(const RolePtr&, bool /*lifted*/) {}
  /// Off: the button on the hero's bar cannot be pressed, and lets touches through to the hero.
  virtual void EnableSuperSkillButton(const RolePtr&, bool /*enable*/) {}

  // The bar, after a change of the hero.
  virtual void RefreshHp(const RolePtr&, bool /*shield*/) {}
  virtual void RefreshAnger(const RolePtr&) {}
  /// The icon of a state; `value` is shown on it in place of the count.
  virtual void ShowBuff(const RolePtr&, int /*stateCfgId*/, int /*stacks*/, int /*duration*/,
                        const std::string& /*value*/) {}
  virtual void HideBuff(const RolePtr&, int /*stateCfgId*/) {}
  /// What jumps out of the hero: a number, or the name of a state.
  virtual void ShowHurtValue(const RolePtr&, int /*change*/, const std::string& /*hurtState*/,
                             bool /*crit*/) {}
  virtual void ShowWords(const RolePtr&, const std::string& /*text*/) {}

  // In the stage's space; none while nothing stands there.
  virtual std::optional<engine::Vec3> PositionOf(const RolePtr&) { return std::nullopt; }
  virtual std::optional<engine::Vec3> PositionOfPlace(int /*place*/) { return std::nullopt; }
};

/// A hero uses a skill.
struct SkillOpening {
  const Game::Cfg_SkillDefine_JsonData* skill = nullptr;
  RolePtr attacker;
  int skin = 0;  // whose effects it has
  TeamPtr attackers, defenders;
  std::vector<RolePtr> targets;  // whom its first step reaches
};
/// It reaches somebody.
struct SkillHit {
  const Game::Cfg_SkillEffect_JsonData* effect = nullptr;
  RolePtr defender;
  int skin = 0;
  int specialState = -1;
  float delay = 0;  // seconds until it is heard, so that several cries don't fall together
};

/// What is seen and heard of a performance. Its numbers are in the model when these are called.
class PerformStage {
 public:
  virtual ~PerformStage() = default;
  /// Announces a super skill on a darkened stage. Answers how many seconds the blow waits.
  virtual float BeginSuperSkill(const RolePtr& /*attacker*/, int /*skin*/) { return 0; }
  virtual void EndSuperSkill() {}
  /// The attacker moves; effects and sounds of the skill and of both sides.
  virtual void OpenSkill(const SkillOpening&) {}
  /// Effect, sound, flash, pose and cry of whoever is hit.
  virtual void ShowHit(const SkillHit&) {}
  virtual void Shake() {}
};

/// What a battle opens.
enum class Screen {
  MainLayer,
  StatusHelp,
  CardHistory,
  SuperSkillCard,
  FightLog,
  WatcherList,
  ResultRank,
  ResultInfo,
  Result,
  InitCard,
  HardBattle,
  ChooseCard,
  ChooseCardNoButton,  // the same one while a target is picked
  SuperSkill,
  DirectivitySkill,
};

/// What the battle scene loads before it opens.
struct Preloads {
  std::vector<std::string> bundles, recyclePrefabs, assets, prefabs;
};

/// Layers and scenes.
class ScreenStage {
 public:
  using Extras = std::map<std::string, engine::Value, std::less<>>;
  static constexpr Game::Extra<int> kBattleType{"battleType"};  // tells a screen what battle it is about
  virtual ~ScreenStage() = default;

  virtual void Show(Screen, Extras = {}) {}
  /// With the layers above it, or `justThis`.
  virtual void Close(Screen, bool /*justThis*/ = false) {}

  virtual bool IsBattleScene() { return false; }
  virtual bool IsPeakMainLayer() { return false; }
  virtual void EnterBattleScene(bool /*showVs*/, bool /*storeLayers*/, Preloads, Once /*loaded*/) {}
  virtual void EnterHomeScene() {}
  /// The screens that led here are not to come back afterwards.
  virtual void CloseLayerBeforeEnterBattle(BattleType) {}

  /// What a newcomer is told before a battle of the tutorial.
  virtual void ShowLesson(Once) {}

  virtual void ShowToast(const std::string&) {}
  virtual void ShowAlert(const std::string&) {}
  /// The battle is gone: the way back leads through the login.
  virtual void ShowReloginAlert() {}
};

/// The battle scene. It replays the queued events in `PostMsg` and rests in every other state.
class SceneStage {
 public:
  virtual ~SceneStage() = default;
  /// False outside of the battle scene: the states below then change nothing.
  virtual bool IsLive() { return false; }
  virtual SceneState GetState() { return SceneState::None; }
  virtual void SetState(SceneState, bool /*pushOldState*/) {}
  virtual void PopState() {}
  virtual void Clear() {}
  virtual void ShowPlainBackground() {}
  /// The battle's screen stands, to both hands: from now on events may be shown.
  virtual void LoadUILayerFinish() {}
};

/// The pictures in use.
struct Stage {
  static CardStage& Cards() { return *cards; }
  static HeroStage& Heroes() { return *heroes; }
  static PerformStage& Performs() { return *performs; }
  static ScreenStage& Screens() { return *screens; }
  static SceneStage& Scene() { return *scene; }

  template <class Part>
  static Part*& Slot() {
    if constexpr (std::is_same_v<Part, CardStage>)
      return cards;
    else if constexpr (std::is_same_v<Part, HeroStage>)
      return heroes;
    else if constexpr (std::is_same_v<Part, PerformStage>)
      return performs;
    else if constexpr (std::is_same_v<Part, ScreenStage>)
      return screens;
    else
      return scene;
  }

 private:
  static CardStage* cards;
  static HeroStage* heroes;
  static PerformStage* performs;
  static ScreenStage* screens;
  static SceneStage* scene;
};

/// Enters a part for as long as it lives; the one before it then comes back. They may go in any order.
template <class Part>
class OnStage {
 public:
  explicit OnStage(std::unique_ptr<Part> part)
      : part_(std::move(part)), before_(Stage::Slot<Part>()), below_(top_) {
    Stage::Slot<Part>() = part_.get();
    top_ = this;
  }
  ~OnStage() {
    if (top_ == this) {
      Stage::Slot<Part>() = before_;
      top_ = below_;
      return;
    }
    for (OnStage* above = top_; above; above = above->below_) {
      if (above->below_ != this) continue;
      above->before_ = before_;
      above->below_ = below_;
      return;
    }
  }
  OnStage(const OnStage&) = delete;
  OnStage& operator=(const OnStage&) = delete;
  Part* operator->() const { return part_.get(); }

 private:
  std::unique_ptr<Part> part_;
  Part* before_;
  OnStage* below_;  // entered before this one
  inline static constinit OnStage* top_ = nullptr;
};

}  // namespace PVP
