/*
 * Leads the input events of a frame to pointer targets and to the selected widget. Step runs in
 * the world's input phase: it finds what each pointer hits, updates what it hovers, then presses,
 * drags or releases, and in the end looks at resting pointers and long presses. Between frames the
 * state lies in fingers_, in last_tap_, by which a press is judged an echo, and in run_. Listeners
 * run in the midst of this and may come back into the system, so state is settled before they are
 * told.
 */
#include "engine/ui/event_system.h"

#include <algorithm>
#include <memory>
#include <tuple>

#include "engine/core/log.h"
#include "engine/core/signal.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selectable.h"
#include "engine/ui/touch_map.h"

namespace engine {
namespace {

// Only points: the owner is the closure that Get hands to the world. When that goes, the deleter
// clears this, and the next Get makes a new system.
EventSystem* g_events = nullptr;

using Takes = PointerTarget::Takes;

// Gathers the targets before one of them is called, so a listener that adds or removes components
// does not disturb the loop in Tell. An object being destroyed has none, and TakerOf goes on to
// its parent.
std::vector<Ref<PointerTarget>> TargetsOn(const Object& object, uint8_t kind) {
  std::vector<Ref<PointerTarget>> targets;
  if (object.Destroying()) return targets;
  for (Component* component : object.Components())
    if (component->Traits() == Component::kTakesPointer && component->Running())
      if (auto* target = dynamic_cast<PointerTarget*>(component); target && target->TakenEvents() & kind)
        targets.push_back(target);
  return targets;
}

/// The nearest object at or above this one that takes such events.
Object* TakerOf(Object* object, uint8_t kind) {
  for (; object; object = object->Parent())
    if (!TargetsOn(*object, kind).empty()) return object;
  return nullptr;
}

using Call = void (PointerTarget::*)(const PointerEvent&);

// Each target is checked again right before its call, since an earlier listener may have destroyed
// it. The target in but is left out, while others on the same object still hear.
void Tell(const Ref<Object>& object, uint8_t kind, Call call, const PointerEvent& event,
          const PointerTarget* but = nullptr) {
  if (!object) return;
  const PointerEvent told = event;  // a listener may bring about the next event
  for (const Ref<PointerTarget>& target : TargetsOn(*object, kind))
    if (target && target != but) Guard(Describe(*target), [&] { (target.Get()->*call)(told); });
}

/// The screen or dialog that a widget belongs to: what lies directly on the root canvas.
Object* SheetOf(Object* widget) {
  // The last match on the way up wins, so of nested canvases the outermost counts: for canvas,
  // shop, inner canvas, row, button it is the shop. With no canvas above, the widget is its own
  // sheet; null stays null.
  Object* sheet = widget;
  for (Object* object = widget; object && object->Parent(); object = object->Parent())
    if (object->Parent()->Get<Canvas>()) sheet = object;
  return sheet;
}

Object* SheetAt(Vec2 screen) {
  Graphic* hit = EventSystem::HitTest(screen);
  return hit ? SheetOf(&hit->Object()) : nullptr;
}

// The reach is in design pixels: at a DesignScale of 2 it is 120 screen pixels, and exactly 120 is
// already too far.
bool AreOnePlace(Vec2 a, Vec2 b) {
  return glm::length(a - b) < EventSystem::kDoubleTapReach * DesignScale();
}

void LogEcho(Vec2 press) {
  const Graphic* hit = EventSystem::HitTest(press);
  LogInfo("a press on {} at {:.0f}, {:.0f} goes unheard: it echoes the last tap",
          hit ? hit->Object().Name() : "nothing", press.x, press.y);
}

/// Who takes a drag in this direction; when nobody asks for it, the nearest one that takes drags at all.
Object* DragTaker(Object* object, Vec2 direction) {
  // Asks every taker from the object upward, so one further up that wants this direction goes
  // before a nearer one that does not.
  Object* nearest = nullptr;
  for (; (object = TakerOf(object, Takes::kDrag)); object = object->Parent()) {
    if (!nearest) nearest = object;
    for (const Ref<PointerTarget>& target : TargetsOn(*object, Takes::kDrag))
      if (target->WantsDrag(direction)) return object;
  }
  return nearest;
}

}  // namespace

// The first target made while a world exists brings the system to life, so nobody has to set it
// up.
PointerTarget::PointerTarget() {
  traits_ = kTakesPointer;
  if (!g_events && World::Exists()) EventSystem::Get();
}

Vec2 PointerEvent::In(const Object& rect) const {
  return ScreenToLocal(rect, position, camera.Get()).value_or(Vec2(0));
}

EventSystem& EventSystem::Get() {
  if (!g_events) {
    // The closure's copy outlives this function and keeps the system alive as long as the world
    // keeps the closure.
    const std::shared_ptr<EventSystem> made(new EventSystem, [](EventSystem* gone) {
      g_events = nullptr;
      delete gone;
    });
    g_events = made.get();
    World::Get().AddSystem(Phase::Input, {}, [made] { made->Step(); });
  }
  return *g_events;
}

std::vector<EventSystem::Hit> EventSystem::HitAll(Vec2 screen) {
  std::vector<Hit> hits;
  for (const TouchMap::Hit& hit : TouchMap().All(screen)) hits.push_back({hit.graphic, hit.camera});
  return hits;
}

Graphic* EventSystem::HitTest(Vec2 screen, Ref<Camera>* camera) {
  const TouchMap::Hit top = TouchMap().Top(screen);
  // Over the bare scene the caller's camera is left as it was.
  if (camera && top.graphic) *camera = top.camera;
  return top.graphic;
}

void EventSystem::Select(Object* object) {
  if (selected_ == object) return;
  // Set before anyone is told, so a listener that asks for the selection sees the new one.
  const Ref<Object> before = std::exchange(selected_, object);
  const auto tell = [](const Ref<Object>& to, void (Selectable::*call)()) {
    if (auto* widget = to ? to->Get<Selectable>() : nullptr)
      Guard(Describe(*widget), [&] { (widget->*call)(); });
  };
  tell(before, &Selectable::OnDeselect);
  // OnDeselect may have selected something else. That inner call has then told its own widget, and
  // this one, no longer selected, must not hear OnSelect.
  if (selected_ == object) tell(selected_, &Selectable::OnSelect);
}

// Makes the finger at its first event. Adding one may move the whole vector, so a reference from
// here must not be used after listeners have run; look it up by pointer again.
EventSystem::Finger& EventSystem::Of(int pointer) {
  const auto found =
      std::ranges::find(fingers_, pointer, [](const Finger& finger) { return finger.event.pointer; });
  if (found != fingers_.end()) return *found;
  Finger& made = fingers_.emplace_back();
  made.event.pointer = pointer;
  return made;
}

void EventSystem::Locate(Finger& finger, Vec2 position) {
  // Called with the finger's own position, this gives a delta of zero and just looks anew at what
  // lies there.
  finger.event.delta = position - finger.event.position;
  finger.event.position = position;
  Ref<Camera> camera;
  Graphic* hit = HitTest(position, &camera);
  finger.event.hit = hit ? &hit->Object() : nullptr;
  if (hit) finger.event.camera = camera;  // a drag goes on to be seen by the camera that it left
}

// Tells only the difference between the old and new chains of objects. From one button to its
// neighbour on the same panel, the first hears an exit, then the second an enter, and the panel
// nothing.
void EventSystem::Hover(Finger& finger) {
  std::vector<Ref<Object>> now;
  for (Object* object = finger.event.hit.Get(); object; object = object->Parent()) now.push_back(object);
  if (now == finger.hovered) return;
  const std::vector<Ref<Object>> before = std::exchange(finger.hovered, now);
  const PointerEvent event = finger.event;
  for (const Ref<Object>& object : before)
    if (std::ranges::find(now, object) == now.end())
      Tell(object, Takes::kHover, &PointerTarget::OnPointerExit, event);
  for (const Ref<Object>& object : now)
    if (std::ranges::find(before, object) == before.end())
      Tell(object, Takes::kHover, &PointerTarget::OnPointerEnter, event);
}

// Notes when another sheet comes to lie where the last tap was. IsEcho counts from that moment,
// not from the tap.
void EventSystem::WatchWhatOpens() {
  const double now = World::Get().Time.real_now;
  if (now - last_tap_.since >= kEcho) return;
  Object* sheet = SheetAt(last_tap_.position);
  if (last_tap_.shown == sheet) return;
  last_tap_.shown = sheet;
  last_tap_.opened = now;
}

// Say a tap at 10.0 s opens a dialog at 10.2. A press at 10.3 follows within kDoubleTap, so
// kToStop holds and it is an echo; so is one at 10.6. One at 11.1 comes 0.5 s after the last, so
// just kToLook counts, and 0.9 s since the opening is enough: it is heard.
bool EventSystem::IsEcho(Vec2 position, const Object* sheet) const {
  const double now = World::Get().Time.real_now;
  const float unseen = now - last_tap_.again < kDoubleTap ? kToStop : kToLook;
  return last_tap_.sheet != sheet && now - last_tap_.since < kEcho && now - last_tap_.opened < unseen &&
         AreOnePlace(position, last_tap_.position);
}

void EventSystem::TappedHasGone() {
  // Without a sheet to match, even a press on the same screen may now be an echo, for as long as
  // if something had opened just now.
  last_tap_.sheet = nullptr;
  last_tap_.opened = World::Get().Time.real_now;
}

void EventSystem::PressedHasGone(const Object& inside) {
  // Only the click is dropped: the press still gets its OnPointerUp, and a drag may still begin.
  for (Finger& finger : fingers_)
    if (finger.clicks && finger.clicks->IsChildOf(inside)) finger.clicks = nullptr;
}

bool EventSystem::Hears(Vec2 screen) const {
  return !IsEcho(screen, SheetAt(screen));
}

void EventSystem::Press(Finger& finger) {
  finger.down = true;
  finger.dragging = false;
  finger.since = World::Get().Time.real_now;
  finger.event.press_position = finger.event.position;
  finger.event.delta = Vec2(0);
  finger.event.held = false;
  finger.event.dragged = nullptr;
  Object* hit = finger.event.hit.Get();
  Object* sheet = SheetOf(hit);
  WatchWhatOpens();  // the tap before may be of the same frame
  const bool is_meant = !IsEcho(finger.event.position, sheet);
  // Starts with the sheet itself as shown, so WatchWhatOpens notices the first change after this
  // tap.
  if (is_meant)
    last_tap_ = {.position = finger.event.position, .sheet = sheet, .since = finger.since, .shown = sheet};
  else
    hit = nullptr;
  if (!is_meant) LogEcho(finger.event.position);
  // Comes after IsEcho, which needs the time of the press before, and after the reset of last_tap_
  // above, which would wipe it.
  last_tap_.again = finger.since;
  // Measured from the press before, not from the first: taps every 0.5 s stay one run however long
  // it lasts, and used stays set.
  const bool goes_on =
      finger.since - run_.last < kTapsOn && AreOnePlace(finger.event.position, run_.position);
  run_ = {finger.event.position, finger.since, goes_on && run_.used};
  finger.event.touched = hit;
  finger.event.pressed = TakerOf(hit, Takes::kPress | Takes::kClick);
  finger.clicks = TakerOf(hit, Takes::kClick);
  // Keeps the hit object and not the taker, as Move chooses among the takers once the direction is
  // known.
  finger.drags = TakerOf(hit, Takes::kDrag) ? hit : nullptr;

  Object* chosen = hit;
  while (chosen && !(chosen->Get<Selectable>() && chosen->Get<Selectable>()->interactable))
    chosen = chosen->Parent();
  // From here on listeners run and may add a finger, so the reference is not used any more and Of
  // finds the finger each time.
  const int pointer = finger.event.pointer;
  if (is_meant) Select(chosen);
  // All who take drags hear of the touch, nearest first, not just the one that might win the drag.
  for (Object* object = hit; (object = TakerOf(object, Takes::kDrag)); object = object->Parent())
    Tell(object, Takes::kDrag, &PointerTarget::OnTouch, Of(pointer).event);
  Tell(Of(pointer).event.pressed, Takes::kPress, &PointerTarget::OnPointerDown, Of(pointer).event);
  const Ref<Object>& clicks = Of(pointer).clicks;
  auto* widget = clicks ? clicks->Get<Selectable>() : nullptr;
  // Noted at the press, so a widget that becomes interactable before the finger lifts still hears
  // neither this click nor a long press.
  Of(pointer).grey = widget && !widget->interactable ? widget : nullptr;
}

void EventSystem::PressAgain(int pointer) {
  if (!Of(pointer).down) return;
  last_tap_ = {};  // or this would be its echo
  // Press works on the hit found before, so what lies there now must be looked up first.
  Locate(Of(pointer), Of(pointer).event.position);
  Hover(Of(pointer));
  Press(Of(pointer));
}

void EventSystem::Move(Finger& finger) {
  if (!finger.down || !finger.drags) return;
  const int pointer = finger.event.pointer;
  if (!finger.dragging) {
    const Vec2 way = finger.event.position - finger.event.press_position;
    // Measured from the press, so slow moves add up.
    if (glm::length(way) < kDragDistance * DesignScale()) return;
    if (SheetAt(finger.event.press_position) != SheetOf(finger.drags.Get())) {
      finger.drags = nullptr;  // a long press has opened something over it
      return;
    }
    Object* taker = DragTaker(finger.drags.Get(), way);
    if (!taker) return;
    finger.dragging = true;
    last_tap_ = {};  // it was none
    finger.event.dragged = taker;
    finger.clicks = nullptr;
    if (finger.event.pressed && finger.event.pressed != taker) {
      // Taken out before the call, so Release does not tell it a second OnPointerUp. A taker that
      // is itself pressed keeps its press until then.
      const Ref<Object> pressed = std::exchange(finger.event.pressed, nullptr);
      Tell(pressed, Takes::kPress, &PointerTarget::OnPointerUp, finger.event);
    }
    Tell(Of(pointer).event.dragged, Takes::kDrag, &PointerTarget::OnBeginDrag, Of(pointer).event);
  }
  // The move that begins a drag also counts as its first step.
  Tell(Of(pointer).event.dragged, Takes::kDrag, &PointerTarget::OnDrag, Of(pointer).event);
}

void EventSystem::Release(Finger& finger, bool cancelled) {
  if (!finger.down) return;
  finger.down = false;
  const bool dragging = std::exchange(finger.dragging, false);
  const Ref<Object> clicks = std::exchange(finger.clicks, nullptr);
  const Ref<Selectable> grey = finger.grey;
  // The finger is emptied and listeners get this copy, so one that cancels in the midst of it
  // finds nothing left to release.
  PointerEvent event = finger.event;
  event.cancelled = cancelled;
  finger.event.touched = finger.event.pressed = finger.event.dragged = nullptr;

  Tell(event.pressed, Takes::kPress, &PointerTarget::OnPointerUp, event);
  // A click needs the same taker below the finger at the end as at the press; a drag or
  // PressedHasGone has cleared it before.
  if (!cancelled && clicks && clicks == TakerOf(event.hit.Get(), Takes::kClick))
    Tell(clicks, Takes::kClick, &PointerTarget::OnPointerClick, event, grey.Get());
  if (!dragging) return;
  if (!cancelled) Tell(TakerOf(event.hit.Get(), Takes::kDrop), Takes::kDrop, &PointerTarget::OnDrop, event);
  Tell(event.dragged, Takes::kDrag, &PointerTarget::OnEndDrag, event);
}

void EventSystem::Cancel() {
  // By index, since listeners may add fingers meanwhile.
  for (size_t i = 0; i < fingers_.size(); ++i) Release(fingers_[i], true);
  last_tap_ = {};
}

void EventSystem::Step() {
  using Event = InputEvent::Kind;
  WatchWhatOpens();
  const auto waiting = Input::Get().Events();
  const std::vector<InputEvent> events(waiting.begin(), waiting.end());
  for (size_t i = 0; i < events.size(); ++i) {
    const InputEvent& event = events[i];
    // Relies on the order of InputEvent::Kind: what comes after Wheel goes to the selected widget.
    if (event.kind > Event::Wheel) {
      auto* widget = selected_ && selected_->Active() ? selected_->Get<Selectable>() : nullptr;
      if (widget && widget->Running()) Guard(Describe(*widget), [&] { widget->OnInput(event); });
      continue;
    }
    if (event.kind == Event::Wheel) {
      Finger& mouse = Of(event.pointer);
      // The event's own position carries the turn of the wheel, so the place comes from Input.
      Locate(mouse, Input::Get().PointerPosition());
      mouse.event.wheel = event.position.y;
      Tell(TakerOf(mouse.event.hit.Get(), Takes::kWheel), Takes::kWheel, &PointerTarget::OnWheel,
           mouse.event);
      continue;
    }
    // Of moves to 10, 14 and 20 in a row just the last is handled; coming from 8, its delta is 12,
    // so no way is lost.
    const bool more = event.kind == Event::Move && i + 1 < events.size() &&
                      events[i + 1].kind == Event::Move && events[i + 1].pointer == event.pointer;
    if (more) continue;  // only where it comes to is of interest
    Finger& finger = Of(event.pointer);
    Locate(finger, event.position);
    finger.moved = event.kind == Event::Move;
    if (event.kind == Event::Press) {
      Hover(finger);
      Press(Of(event.pointer));
    } else if (event.kind == Event::Move) {
      Move(finger);
    } else {
      Release(finger, event.kind == Event::Cancel);
      // Without a hit, Hover below tells the exits. Pointer 0 keeps its hit and goes on hovering.
      if (event.pointer > 0) Of(event.pointer).event.hit = nullptr;  // a lifted finger is nowhere
    }
  }

  // What opens over a resting pointer takes it over without a move.
  for (size_t i = 0; i < fingers_.size(); ++i) {
    // A pointer whose last event was a move has been located already. Clearing the mark here
    // readies it for the next frame.
    const bool rests = !std::exchange(fingers_[i].moved, false);
    if (rests && (fingers_[i].down || fingers_[i].event.pointer == 0))
      Locate(fingers_[i], fingers_[i].event.position);
    Hover(fingers_[i]);
    Finger& finger = fingers_[i];
    if (!finger.down || finger.dragging || finger.event.held) continue;
    if (World::Get().Time.real_now - finger.since < kLongPress) continue;
    // Set before the call and cleared by Press, so each press gets one long press at most.
    finger.event.held = true;
    Tell(finger.event.pressed, Takes::kPress, &PointerTarget::OnLongPress, finger.event, finger.grey.Get());
  }
}

}  // namespace engine
