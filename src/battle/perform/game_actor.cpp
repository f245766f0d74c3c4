/*
 * Plays a hero's actions as timed rows of poses. PlayAction and PlayMovement choose an animation,
 * Play copies it and starts the matching movements of the whole figure and of its limbs, and
 * Update walks through the frames, with SetAction showing the picture and moving the anchors for
 * each. Awake has to run before anything is played, as it finds the movement atlas and fits the
 * open-ended steps to the length of the frames. The text and JSON readers at the top produce the
 * animations and anchors.
 */
#include "battle/perform/game_actor.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "battle/core/role.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace Game {

DESCRIBED(GameActor)
DESCRIBED(GameActorPos)

namespace {

constexpr float kFlash = 0.034f;  // seconds

/// What a hero of this style calls the movement, where he has one of his own.
std::string InStyle(std::string_view movement, int style) {
  // "Duck" in style 2 becomes "Duck.2".
  return fmt::format("{}.{}", movement, style);
}

bool ParseAction(std::string_view text, GameActor::ActorAction& out) {
  // The position of a name is the value of the action, so kActionNames must keep the order of the
  // enum.
  const auto found = std::ranges::find(GameActor::kActionNames, text);
  if (found == std::end(GameActor::kActionNames)) return false;
  out = static_cast<GameActor::ActorAction>(found - GameActor::kActionNames);
  return true;
}

/// The last step, when it is written without seconds, goes on until so many are over.
template <class Step>
void FillUp(std::vector<Step>& steps, float Step::* seconds, float length) {
  // There must be at least one step. With a length of 1 and steps of 0.3, 0.2 and 0, the last one
  // gets 0.5; if the others already take longer, it stays at 0.
  float& last = steps.back().*seconds;
  if (last > 0) return;
  for (const Step& step : steps) length -= step.*seconds;
  last = std::max(0.0f, length);
}

/// The picture stands with its lower edge on the figure's origin.
void ShowPose(engine::SpriteRenderer& picture, const engine::SpritePtr& sprite) {
  picture.sprite = sprite;
  // The position is raised by half the height: 200 pixels at 100 per unit are 2 units, so y
  // becomes 1. Without a sprite the old position stays.
  if (sprite) picture.Object().SetLocalPosition({0, sprite->size.y * 0.5f / sprite->pixels_per_unit, 0});
}

void MoveAnchors(const GameActor::ActorActionFrame& frame, const engine::Ref<engine::Object>& head,
                 const engine::Ref<engine::Object>& middle, const engine::Ref<engine::Object>& target) {
  if (head) head->SetLocalPosition(frame.HeadBipPos);
  if (middle) middle->SetLocalPosition(frame.MiddleBipPos);
  if (target) target->SetLocalPosition(frame.TargetPos);
}

}  // namespace

// Each frame is written as seconds, a space and the name of an action, as in "0.2 Idle". When a
// frame cannot be read the result is false, and `out` holds what was made up to then.
bool Parse(std::string_view text, std::vector<GameActor::ActorActionAnimation>& out) {
  std::vector<FrameTexts> animations;
  if (!SplitAnimations(text, animations)) return false;
  out.clear();
  for (const FrameTexts& one : animations) {
    auto& made = out.emplace_back();
    made.AnimationName = one.name;
    made.IsLoop = one.loops;
    for (const std::string_view frame : one.frames) {
      const size_t gap = frame.find(' ');
      double seconds = 0;
      auto& pose = made.Frames.emplace_back();
      if (gap == frame.npos || !engine::ParseText(frame.substr(0, gap), seconds) ||
          !ParseAction(frame.substr(frame.find_first_not_of(' ', gap)), pose.actorAction))
        return false;
      pose.totalTime = static_cast<float>(seconds);
    }
    // An animation that is not named after an action is filed under the action of its first frame.
    if (!ParseAction(one.name, made.AnimationEnum)) made.AnimationEnum = made.Frames.front().actorAction;
  }
  return true;
}

std::vector<GameActor::ActorActionFrame> ReadAnchors(const std::string& json) {
  std::vector<GameActor::ActorActionFrame> frames;
  // Exceptions are turned off: broken JSON gives a value that is no object, and so an empty list.
  const auto all = nlohmann::json::parse(json, nullptr, false);
  if (!all.is_object() || !all.contains("ActorPosActionFrames")) return frames;
  for (const auto& one : all["ActorPosActionFrames"]) {
    auto& frame = frames.emplace_back();
    const auto read = [&](const char* name, engine::Vec3& to) {
      // An entry that is no object, or lacks a name, keeps the default positions but still takes
      // its place, so the frames stay in step with the array.
      const auto found = one.is_object() ? one.find(name) : one.end();
      if (found != one.end() && found->is_string()) Parse(found->get_ref<const std::string&>(), to);
    };
    read("HeadBipPos", frame.HeadBipPos);
    read("MiddleBipPos", frame.MiddleBipPos);
    read("TargetPos", frame.TargetPos);
  }
  return frames;
}

void GameActor::Awake() {
  moves_ = Get<TransformAnimationAtlas>();
  colors_ = Get<ColorAnimationAtlas>();
  if (auto* flash = dynamic_cast<Puppet*>(FlashRenderer.Get())) flash->Leader = puppet();
  // The shared animations replace the actor's own list, and must do so before the lengths are
  // taken from it below.
  if (ActorFrameAnimObject) ActorActionAnimations = *ActorFrameAnimObject;
  for (const ActorActionAnimation& one : ActorActionAnimations) {
    float length = 0;
    for (const auto& frame : one.Frames) length += frame.totalTime;
    const auto is_it = [&](std::string_view name) {  // in whatever style
      // Both "Hit" and "Hit.2" belong to the animation "Hit".
      return name.substr(0, name.find('.')) == one.AnimationName;
    };
    if (moves_)
      for (auto& moved : moves_->Animations)
        if (is_it(moved.AnimationName))
          FillUp(moved.FramesData, &TransformAnimationFrame::FramesTotalTime, length);
    if (Puppet* limbs = puppet())
      for (auto& moved : limbs->Movements)
        if (is_it(moved.name)) FillUp(moved.steps, &Limbs::Step::seconds, length);
  }
}

void GameActor::PlayAction(ActorAction action, bool IsHaltAlways) {
  // Asking for the current action again does not restart it unless IsHaltAlways is set.
  if (!IsHaltAlways && action == actorAction) return;
  actorAction = action;
  const auto found = std::ranges::find(ActorActionAnimations, action, &ActorActionAnimation::AnimationEnum);
  if (found != ActorActionAnimations.end()) Play(*found, kActionNames[action], IsHaltAlways);
}

void GameActor::PlayMovement(std::string_view movement) {
  const auto found = std::ranges::find(ActorActionAnimations, movement, &ActorActionAnimation::AnimationName);
  // A movement without an animation is shown as a hit, from the start.
  if (found == ActorActionAnimations.end()) return PlayAction(Hit, true);
  actorAction = found->AnimationEnum;
  Play(*found, movement, true);
}

void GameActor::Play(const ActorActionAnimation& animation, std::string_view movement, bool IsHaltAlways) {
  // Update works on this copy, which ResetAnim below also reads, so it has to be set first.
  playing_ = animation;
  if (moves_) {
    const std::string own = InStyle(movement, Style);
    // The movement in the hero's own style goes first, then the common one; if neither exists the
    // figure as a whole stays put.
    const std::string_view name = moves_->HasAnimation(own) ? own : movement;
    if (moves_->HasAnimation(name)) moves_->PlayAnimation(name, IsHaltAlways);
  }
  MoveLimbs(movement);
  // The new movement has taken the limbs over from any ducking, so Duck has to start afresh.
  ducks_ = false;
  IsPlaying = true;
  ResetAnim();
  if (animation.AnimationEnum == Hit) Flash();
}

void GameActor::MoveLimbs(std::string_view movement) {
  Puppet* limbs = puppet();
  if (limbs && !limbs->Play(InStyle(movement, Style))) limbs->Play(movement);
}

// Also begins each new round of a loop. The clock starts at 0 again, so time beyond the end of the
// last round is dropped.
void GameActor::ResetAnim() {
  frameIndex_ = 0;
  passTime_ = lastFrameTotalTime_ = totalTime_ = 0;
  for (const auto& frame : playing_.Frames) totalTime_ += frame.totalTime;
  if (!playing_.Frames.empty()) SetAction(playing_.Frames.front().actorAction);
}

void GameActor::SetAction(ActorAction type) {
  const auto pose = static_cast<size_t>(type);
  if (pose >= ActorFrame.size() || !spriteRenderer) return;
  size_t shown = pose;
  // Pictures lie in blocks of Count: the ordinary poses first, then one block for each special
  // state. With a flag of 1, pose 3 is looked for at 3 + 2 * Count.
  if (bindRole && bindRole->SpecialStateFlag >= 0)
    shown += Count * (static_cast<size_t>(bindRole->SpecialStateFlag) + 1);
  if (shown >= ActorFrame.size()) shown = pose;  // a state that this hero has no pictures for
  ShowPose(*spriteRenderer, ActorFrame[shown].ActionSprite);
  if (Puppet* limbs = puppet()) limbs->IsFlat = shown != pose;
  if (FlashRenderer) ShowPose(*FlashRenderer, ActorFrame[shown].ActionSprite);
  // The anchors come from the ordinary pose even when a special picture is shown.
  MoveAnchors(ActorFrame[pose], HeadBipObj, MiddleBipObj, TargetObj);
}

void GameActor::Flash() {
  if (!FlashRenderer) return;
  FlashRenderer->Object().SetActive(true);
  // Another hit during a flash starts its time anew.
  flash_ = kFlash;
}

void GameActor::Update() {
  const float delta = engine::World::Get().Time.delta;
  // The flash and the ducking go on even when no animation is playing.
  if (flash_ > 0) {
    flash_ -= delta;
    if (flash_ <= 0 && FlashRenderer) FlashRenderer->Object().SetActive(false);
  }
  Duck();
  if (!IsPlaying || frameIndex_ >= playing_.Frames.size()) return;
  passTime_ += delta;
  // lastFrameTotalTime_ is the sum of the frames already over. With frames of 0.1 and 0.2 and 0.15
  // passed, the first is over and the second has run for 0.05. The loop lets one long delta pass
  // several short frames.
  while (playing_.Frames[frameIndex_].totalTime < passTime_ - lastFrameTotalTime_) {
    lastFrameTotalTime_ += playing_.Frames[frameIndex_].totalTime;
    if (++frameIndex_ == playing_.Frames.size()) {
      // Both calls reset the index and the clock, so the loop must not go on after them.
      if (playing_.IsLoop) return ResetAnim();
      if (playing_.IsBackToIdleOnEnd) return PlayAction(Idle, true);
      // The index returns to the last frame, whose pose stays on show.
      --frameIndex_;
      return;
    }
    SetAction(playing_.Frames[frameIndex_].actorAction);
  }
}

void GameActor::Duck() {
  // The wish to be low lasts for one update and must be renewed each frame; it counts only while
  // he is idle.
  const bool down = std::exchange(low_, false) && actorAction == Idle;
  // Limbs are set going only when this changes, or the movement would restart every frame.
  if (down == ducks_) return;
  ducks_ = down;
  MoveLimbs(down ? "Duck" : kActionNames[Idle]);
}

// Creates only the parts that are not there yet, so what a template already brings is kept.
// ObjRoot comes first because the others hang below it, and the idle pose comes last because it
// needs the renderer and the anchors.
void GameActor::BuildSubObject() {
  if (ActorFrame.size() < Count) ActorFrame.resize(Count);
  const auto part = [&](engine::Ref<engine::Object>& field, const char* name, engine::Object& parent) {
    if (field) return;
    field = engine::Object::Create(name, &parent);
    field->SetLayer(Object().Layer());
  };
  part(ObjRoot, "ObjRoot", Object());
  if (!spriteRenderer) {
    engine::Object& picture = engine::Object::Create("SpriteRenderer", ObjRoot.Get());
    picture.SetLayer(Object().Layer());
    spriteRenderer = picture.Add<engine::SpriteRenderer>();
  }
  part(HeadBipObj, "HeadBipObj", *ObjRoot);
  part(MiddleBipObj, "MiddleBipObj", *ObjRoot);
  part(TargetObj, "TargetObj", *ObjRoot);
  SetAction(Idle);
}

// The plain counterpart of GameActor's method: one picture for each pose, without special states,
// limbs or flash. A pose beyond the list changes nothing.
void GameActorPos::SetAction(ActorPosAction type) {
  const auto pose = static_cast<size_t>(type);
  if (pose >= ActorFrame.size() || !spriteRenderer) return;
  ShowPose(*spriteRenderer, ActorFrame[pose].ActionSprite);
  MoveAnchors(ActorFrame[pose], HeadBipObj, MiddleBipObj, TargetObj);
}

}  // namespace Game
