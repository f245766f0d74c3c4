/*
 * Plays the states of an Animation on the objects around its own. Enter makes a state the current
 * one, Bind looks up what its tracks move, and Show applies them at the current time. Each
 * LateUpdate moves the time on, calls the marks it has passed, follows the ways whose conditions
 * hold, and shows the result. Listeners and called methods may change the state or remove the
 * Animator meanwhile, so the code after them compares `entered_` or tests `self` before it goes
 * on.
 */
#include "engine/motion/animator.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/drawable.h"

namespace engine {

DESCRIBED(Animator)

namespace {

// Slack for times added up from frame to frame: a mark or an end at 0.3 still counts as reached at
// 0.2999995.
constexpr double kTiny = 1e-6;
constexpr int kMostChanges = 8;  // states entered in one frame; more are a ring of empty ones

// The order matters: places in kNames are used as these values, and Apply subtracts kX, kScaleX or
// kTurnX to get an axis. kField comes last, as it is what a search without a match gives.
enum Property {
  kX,
  kY,
  kZ,
  kScale,
  kScaleX,
  kScaleY,
  kTurn,
  kTurnX,
  kTurnY,
  kWidth,
  kHeight,
  kAlpha,
  kColor,
  kActive,
  kField
};
constexpr std::array<std::string_view, kField> kNames = {"x",       "y",     "z",      "scale",  "scale-x",
                                                         "scale-y", "turn",  "turn-x", "turn-y", "width",
                                                         "height",  "alpha", "color",  "active"};

float At(const Animation::Track& track, float time) {
  const auto& keys = track.numbers.keys;
  // Past this line `time` lies strictly between the first and the last key, so the search below
  // has a key on both sides. For keys -200 at 0 and 0 at 0.3, time 0.15 gives -200 + 200 * the
  // ease at 0.5.
  if (!track.ease || keys.size() < 2 || time <= keys.front().time || time >= keys.back().time)
    return track.numbers.At(time);
  const auto next = std::ranges::upper_bound(keys, time, {}, &Curve::Key::time);
  const auto last = next - 1;
  return last->value + (next->value - last->value) *
                           ApplyEase(*track.ease, (time - last->time) / (next->time - last->time));
}

/// Switches keep each value until the next key.
float StepAt(const Animation::Track& track, float time) {
  const auto& keys = track.numbers.keys;
  const auto next = std::ranges::upper_bound(keys, time + static_cast<float>(kTiny), {}, &Curve::Key::time);
  // Before the first key that one counts already. There must be at least one key; Apply sees to
  // that.
  return (next == keys.begin() ? next : next - 1)->value;
}

// One coordinate; the others stay.

void MoveTo(engine::Object& object, int axis, float to) {
  if (object.IsRect() && axis < 2) {
    Vec2 anchored = object.AnchoredPosition();
    anchored[axis] = to;
    return object.SetAnchoredPosition(anchored);
  }
  Vec3 position = object.LocalPosition();
  position[axis] = to;
  object.SetLocalPosition(position);
}
void StretchTo(engine::Object& object, int axis, float to) {
  Vec3 scale = object.LocalScale();
  scale[axis] = to;
  object.SetLocalScale(scale);
}
void TurnTo(engine::Object& object, int axis, float to) {
  const Quat now = object.LocalRotation();
  // Without x and y the rotation is about z alone, so the angle can be set directly. Going through
  // ToEuler may give other angles for the same turn.
  if (axis == 2 && now.x == 0 && now.y == 0) return object.SetLocalEuler({0, 0, to});  // nearly always
  Vec3 angles = ToEuler(now);
  angles[axis] = to;
  object.SetLocalEuler(angles);
}

}  // namespace

void Animator::OnEnable() {
  // Still in a state of the same animation: it goes on from where it stopped.
  if (state_ && playing_ == animation) return;
  playing_ = animation;
  state_ = nullptr;
  if (animation) Enter(animation->states.front(), 0);
}

void Animator::OnDisable() {
  if (Object().Active()) return;  // only this component was switched off: it goes on from here
  // The whole object went off: the next OnEnable begins with the first state, and waiting triggers
  // are forgotten. Values set by SetInteger stay.
  state_ = nullptr;
  triggers_.clear();
}

void Animator::Play(std::string_view state, float share) {
  // The animation was replaced since the last frame. `state_` points into the old one, which may
  // go with `playing_`, so it is dropped without OnLeaveState.
  if (playing_ != animation) {
    playing_ = animation;
    state_ = nullptr;
  }
  const Animation::State* found = playing_ ? playing_->Find(state) : nullptr;
  if (!found) return LogWarning("{} has no state \"{}\"", Describe(*this), state);
  Enter(*found, share);
}

void Animator::Enter(const Animation::State& state, float share) {
  // The new state is in place before the listener hears of it, so a Play from in there is not
  // overwritten afterwards.
  if (const Animation::State* left = std::exchange(state_, &state)) OnLeaveState(left->name);
  if (state_ != &state) return;  // a listener chose another one
  // Counts entries, because a state entered again from itself could not be told by its pointer.
  ++entered_;
  time_ = static_cast<double>(share) * state.length;
  // From the start, -1 lets a mark at 0 be called. With share 0.5 of length 2 both times are 1,
  // and marks up to there are passed over.
  called_ = share > 0 ? time_ : -1;
  Bind();
  Show();
  OnEnterState(state.name);
}

void Animator::Bind() {
  bound_.clear();
  for (const Animation::Track& track : state_->tracks) {
    Bound bound{&track, 0, nullptr, nullptr};
    // Tried as a path first, then as a name at any depth.
    engine::Object* object = track.part.empty() ? &Object() : Object().Find(track.part);
    if (!object) object = Object().FindBelow(track.part);
    if (!object) {
      LogWarning("{}: {} has no part {}", playing_->name, Describe(*this), track.part);
      continue;
    }
    bound.object = object;
    const auto named = std::ranges::find(kNames, track.property);
    // A property that is not in the table gets the index kField and is sought among the
    // components.
    bound.property = static_cast<int>(named - kNames.begin());
    if (bound.property == kAlpha) bound.component = object->Get<CanvasGroup>();
    if ((bound.property == kAlpha && !bound.component) || bound.property == kColor)
      bound.component = object->Get<Drawable>();
    if (bound.property == kField) {
      // "Type.field" asks for a component of that class; a name without a dot takes the first
      // component that has such a field.
      const size_t dot = track.property.find('.');
      const std::string_view field =
          std::string_view(track.property).substr(dot == track.property.npos ? 0 : dot + 1);
      for (Component* component : object->Components()) {
        const bool asked =
            dot == track.property.npos || component->GetClass().name == track.property.substr(0, dot);
        if (!asked || !(bound.field = component->GetClass().FindField(field))) continue;
        bound.component = component;
        break;
      }
    }
    if (!bound.component &&
        (bound.property == kField || bound.property == kAlpha || bound.property == kColor))
      LogWarning("{}: {} has no {}", playing_->name, object->Path(), track.property);
    else
      bound_.push_back(std::move(bound));
  }
}

void Animator::Show() {
  // Objects may have gone since Bind, so they are tested here.
  for (size_t i = 0; i < bound_.size(); ++i)
    if (bound_[i].object) Apply(bound_[i]);
}

void Animator::Apply(Bound& bound) const {
  const Animation::Track& track = *bound.track;
  engine::Object& object = *bound.object;
  // With length 2, time 4.5 shows 0.5. Exactly at the length it is not wrapped, so the last key
  // can be seen.
  const bool repeats = state_->loop && time_ > state_->length;
  const auto time = static_cast<float>(repeats ? std::fmod(time_, state_->length) : time_);
  const bool is_switch = bound.property == kActive || (bound.field && bound.field->type->kind == Kind::Bool);
  const float now = track.numbers.Empty() ? 0 : is_switch ? StepAt(track, time) : At(track, time);
  switch (bound.property) {
    case kX:
    case kY:
    case kZ:
      return MoveTo(object, bound.property - kX, now);
    case kScale:
      return object.SetLocalScale(now);
    case kScaleX:
    case kScaleY:
      return StretchTo(object, bound.property - kScaleX, now);
    case kTurn:
      return TurnTo(object, 2, now);
    case kTurnX:
    case kTurnY:
      return TurnTo(object, bound.property - kTurnX, now);
    case kWidth:
      return object.SetWidth(now);
    case kHeight:
      return object.SetHeight(now);
    case kActive:
      return object.SetActive(now >= 0.5f);
    default:
      break;
  }
  Component* component = bound.component.Get();
  if (!component) return;
  if (bound.property == kAlpha) {
    if (auto* group = As<CanvasGroup>(component))
      group->alpha = now;
    else
      static_cast<Drawable*>(component)->color.a = now;
  } else if (bound.property == kColor) {
    static_cast<Drawable*>(component)->color = track.colors.At(time);
  } else if (!track.numbers.Empty()) {
    bound.field->type->set(bound.field->In(component), Value(now));
  } else {
    size_t key = 0;
    while (key + 1 < track.texts.size() && track.texts[key + 1].first <= time + kTiny) ++key;
    // A text is parsed once, when its key is reached, and not again in every frame.
    if (std::exchange(bound.shown, key) == key) return;
    if (!bound.field->type->parse(track.texts[key].second, bound.field->In(component)))
      LogWarning("{}: \"{}\" does not fit {}", playing_->name, track.texts[key].second, track.property);
  }
}

void Animator::LateUpdate() {
  // Another animation was assigned: with the state dropped, OnEnable starts it from its first
  // state.
  if (playing_ != animation) {
    state_ = nullptr;
    OnEnable();
  }
  const Ref<Animator> self = *this;
  const Time& time = World::Get().Time;
  double seconds = static_cast<double>(real_time ? time.real_delta : time.delta) * speed;
  // Several states can be entered within one frame; the limit ends a ring of ways that would never
  // settle.
  for (int changes = 0; state_ && changes < kMostChanges; ++changes) {
    const Animation::State* state = state_;
    const uint32_t entered = entered_;
    time_ += seconds * state->speed;
    CallMarks();
    if (!self || !Running() || entered_ != entered) return;  // a method has done something about it
    // The time of a loop is not wrapped, so this stays true after its first pass.
    const bool at_end = time_ >= state->length - kTiny;
    // Ways from every state go before those of the current one.
    const Animation::Way* way = ChooseWay(playing_->from_all, at_end);
    if (!way) way = ChooseWay(state->ways, at_end);
    if (!way) break;
    seconds = 0;
    if (way->when.empty()) {  // it was played to its end: leaves its last picture, and the rest of the frame
      // What is left goes to the next state: length 0.5, time 0.56 and speed 2 leave 0.03 seconds.
      // After a way with conditions the next state begins with none.
      if (state->speed > 0) seconds = std::max(time_ - state->length, 0.0) / state->speed;
      time_ = state->length;
      Show();
    }
    Play(way->to);
    if (!self || !Running()) return;
  }
  if (state_) Show();
}

/// Those between the last call and now; a loop has them in every pass.
void Animator::CallMarks() {
  // Moved on before any method runs: if one enters another state, the value that Enter sets is
  // kept.
  const double from = std::exchange(called_, time_);
  if (state_->marks.empty()) return;
  const uint32_t entered = entered_;
  const Ref<Animator> self = *this;
  // Keeps the marks alive while they are walked, should a method replace the animation.
  const AnimationPtr kept = playing_;
  const double length = state_->length, to = time_;
  const int last = state_->loop ? static_cast<int>((to + kTiny) / length) : 0;
  // For a loop of length 2 with a mark at 0.5, going from 1.9 to 2.6 covers passes 0 and 1: the
  // mark falls on 0.5 and 2.5, and only 2.5 is called. When time runs backwards, none is.
  for (int pass = state_->loop ? static_cast<int>(std::max(from, 0.0) / length) : 0; pass <= last; ++pass) {
    for (const Animation::Mark& mark : state_->marks) {
      const double at = mark.at + pass * length;
      if (at <= from + kTiny || at > to + kTiny) continue;
      CallMethod(mark);
      // The method has left the state, so its remaining marks no longer count.
      if (!self || entered_ != entered || !state_) return;
    }
  }
}

void Animator::CallMethod(const Animation::Mark& mark) {
  // Begins with the own object and goes up; the first component with such a method gets the call,
  // and no other.
  for (engine::Object* at = &Object(); at; at = at->Parent()) {
    for (Component* component : at->Components()) {
      const MethodInfo* method = component->GetClass().FindMethod(mark.method);
      if (!method) continue;
      Guard(mark.method, [&] { (*method)(component, mark.arguments); });
      return;
    }
  }
  LogWarning("{}: nothing above {} has a method {}", playing_->name, Object().Path(), mark.method);
}

const Animation::Way* Animator::ChooseWay(const std::vector<Animation::Way>& ways, bool at_end) {
  const auto holds = [this](const Animation::Condition& condition) {
    const auto set = values_.find(condition.parameter);
    // A parameter that was never set counts as 0, so "status=0" holds for it and "!locked" does
    // too.
    const int value = set == values_.end() ? 0 : set->second;
    const bool is =
        condition.exact ? value == condition.value : value != 0 || triggers_.contains(condition.parameter);
    return is != condition.unless;
  };
  for (const Animation::Way& way : ways) {
    if (way.when.empty() ? !at_end : !std::ranges::all_of(way.when, holds)) continue;
    // Triggers are used up only by the way that is taken; those named in ways that failed keep
    // waiting.
    for (const Animation::Condition& condition : way.when) ResetTrigger(condition.parameter);
    return &way;
  }
  return nullptr;
}

void Animator::SetTrigger(std::string_view name) {
  // Waits until a way that names it is taken, ResetTrigger is called or the object is switched
  // off.
  triggers_.emplace(name);
}
void Animator::ResetTrigger(std::string_view name) {
  if (const auto found = triggers_.find(name); found != triggers_.end()) triggers_.erase(found);
}
void Animator::SetInteger(std::string_view name, int value) {
  values_.insert_or_assign(std::string(name), value);
}

const std::string& Animator::StateName() const {
  static const std::string none;
  return state_ ? state_->name : none;
}

// A loop counts its passes, so 2.5 is halfway through the third; others stop at 1. A state without
// length counts as finished.
float Animator::NormalizedTime() const {
  if (!state_) return 0;
  if (state_->length <= 0) return 1;
  const auto passes = static_cast<float>(time_ / state_->length);
  return state_->loop ? passes : std::min(passes, 1.0f);
}

float Animator::LengthOf(std::string_view state) const {
  // Asks the assigned animation, which may not have begun to play yet.
  const Animation::State* found = animation ? animation->Find(state) : nullptr;
  return found ? found->length : 0;
}

}  // namespace engine
