#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_types.h"
#include "battle/perform/puppet.h"
#include "ui/parts/animation_atlas.h"

namespace Game {

/// A hero on the stage: one picture that changes between four poses and is moved as a whole. Where the
/// picture is a puppet, its limbs move, too. What hangs on it (effects, numbers, bubbles) holds on to its
/// anchors, which change with the pose.
///
///   actor.PlayAction(GameActor::Atk, true);        leans, leaps, strikes and comes back by itself
class GameActor : public engine::Component {
 public:
  enum ActorAction { Idle, Hit, Atk, Cast, Count };
  static constexpr const char* kActionNames[] = {"Idle", "Hit", "Atk", "Cast"};

  /// One pose. Anchors count from the lower edge of the picture.
  struct ActorActionFrame {
    engine::SpritePtr ActionSprite;
    engine::Vec3 HeadBipPos{0}, MiddleBipPos{0}, TargetPos{0};
  };
  struct ActorActionAnimationFrame {
    float totalTime = 1;  // seconds
    ActorAction actorAction = Idle;
  };
  /// Poses in their order. Templates write all of them as "Atk: 0.13 Idle; 0.29 Atk | ...", with "loop"
  /// behind the name of one that begins again. One that bears no action's name belongs to that of its first
  /// pose. It tells how long the movement lasts: the last step of atlas and limbs, written without seconds,
  /// goes on until then.
  struct ActorActionAnimation {
    ActorAction AnimationEnum = Idle;
    std::string AnimationName;
    bool IsLoop = false;
    bool IsBackToIdleOnEnd = true;
    std::vector<ActorActionAnimationFrame> Frames;
  };
  using GameActorFrameAnimObject = std::vector<ActorActionAnimation>;

  /// Unless `IsHaltAlways`, the action last asked for goes on.
  void PlayAction(ActorAction action, bool IsHaltAlways);
  /// A movement of its own name: how he reels ("Heavy", "Pressed", "Fatal") or takes his bow. Without one he
  /// is hit.
  void PlayMovement(std::string_view movement);
  void SetAction(ActorAction type);
  void ResetAnim();
  void StopPlay(bool /*IsBackToIdle*/) { IsPlaying = false; }
  /// Makes the parts that the template has not brought.
  void BuildSubObject();
  /// For a moment nothing but white paper.
  void Flash();
  /// He ducks while he has nothing to do. Holds for a moment: what keeps him low says it each frame.
  void KeepLow() { low_ = true; }
  bool Ducks() const { return ducks_; }

  TransformAnimationAtlas* transformAnimationAtlas() const { return moves_.Get(); }
  ColorAnimationAtlas* colorAnimationAtlas() const { return colors_.Get(); }
  Puppet* puppet() const { return dynamic_cast<Puppet*>(spriteRenderer.Get()); }

  /// Four poses, then four for each special state of the hero.
  std::vector<ActorActionFrame> ActorFrame = std::vector<ActorActionFrame>(Count);
  std::vector<ActorActionAnimation> ActorActionAnimations;
  std::shared_ptr<const GameActorFrameAnimObject> ActorFrameAnimObject;  // replaces them when set
  engine::Ref<engine::Object> ObjRoot, HeadBipObj, MiddleBipObj, TargetObj;
  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<engine::SpriteRenderer> FlashRenderer;  // lies over the other one
  PVP::RolePtr bindRole;
  /// Class of the hero: his way to move, where the template has one of that number ("Atk.2").
  int Style = 0;
  ActorAction actorAction = Idle;  // last asked for
  bool IsPlaying = false;

  void Awake() override;
  void Update() override;

 private:
  void Play(const ActorActionAnimation& animation, std::string_view movement, bool IsHaltAlways);
  void MoveLimbs(std::string_view movement);
  void Duck();

  engine::Ref<TransformAnimationAtlas> moves_;
  engine::Ref<ColorAnimationAtlas> colors_;
  ActorActionAnimation playing_;
  size_t frameIndex_ = 0;
  float passTime_ = 0, lastFrameTotalTime_ = 0;  // since its start, and up to the present frame
  float totalTime_ = 0;
  float flash_ = 0;  // seconds left
  bool low_ = false, ducks_ = false;

  DESCRIBE(GameActor, engine::Component, FIELDS(ActorActionAnimations),
           OPTIONAL(ObjRoot, HeadBipObj, MiddleBipObj, TargetObj, spriteRenderer, FlashRenderer))
};

bool Parse(std::string_view text, std::vector<GameActor::ActorActionAnimation>& out);

/// What the anchor asset of a hero says, pose by pose; empty when it cannot be read.
std::vector<GameActor::ActorActionFrame> ReadAnchors(const std::string& json);

/// A figure that only has poses.
class GameActorPos : public engine::Component {
 public:
  using ActorPosAction = GameActor::ActorAction;
  void SetAction(ActorPosAction type);

  engine::Ref<engine::SpriteRenderer> spriteRenderer;
  engine::Ref<engine::Object> HeadBipObj, MiddleBipObj, TargetObj;
  ActorPosAction actorAction = GameActor::Idle;
  std::vector<GameActor::ActorActionFrame> ActorFrame =
      std::vector<GameActor::ActorActionFrame>(GameActor::Count);

  DESCRIBE(GameActorPos, engine::Component, OPTIONAL(spriteRenderer, HeadBipObj, MiddleBipObj, TargetObj))
};

}  // namespace Game
