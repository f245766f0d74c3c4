#include "engine/ui/event_system.h"

#include <algorithm>
#include <memory>
#include <tuple>

#include "engine/core/signal.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/selectable.h"

namespace engine {
namespace {

EventSystem* g_events = nullptr;

/// Finds the graphics at a point in the order in which the scene is drawn.
class HitSearch {
 public:
  explicit HitSearch(Vec2 screen) : screen_(screen) {
    for (const Object* root : World::Get().Roots()) Visit(*root, {});
  }

  using Key = std::tuple<int, int64_t, size_t>;  // camera, order, place in the tree
  struct Found {
    Key key;
    Graphic* graphic;
    Camera* camera;
  };
  std::vector<Found> found;

 private:
  struct State {
    const Canvas* canvas = nullptr;  // the root one
    Camera* camera = nullptr;
    int depth = 0;
    Ray ray;
    int64_t order = 0;
    bool touches = true;
  };

  static bool Inside(const Object& rect, const Ray& ray, Vec2* local) {
    const Mat4 to_local = glm::inverse(rect.ToWorld());
    const Vec3 from = Vec3(to_local * Vec4(ray.origin, 1)), way = Vec3(to_local * Vec4(ray.direction, 0));
    const float distance = -from.z / way.z;
    if (!(distance >= 0)) return false;  // also when it is seen from its edge
    *local = Vec2(from + way * distance);
    return rect.LocalRect().Contains(*local);
  }

  void Visit(const Object& object, State state) {
    if (!object.ActiveSelf()) return;
    ++place_;
    bool touchable = false;
    Vec2 local(0);
    for (Component* component : object.Components()) {
      touchable = touchable || (component->Traits() & Component::kTakesPointer);
      if (!(component->Traits() & Component::kShapes)) continue;
      if (auto* canvas = dynamic_cast<Canvas*>(component)) {
        if (!canvas->Enabled()) return;
        if (!state.canvas) Enter(*canvas, state);
        if (state.canvas == canvas || canvas->override_sorting)
          state.order = (int64_t{canvas->sorting_layer} << 32) + canvas->sorting_order;
      } else if (!component->Enabled()) {
        continue;
      } else if (auto* group = dynamic_cast<CanvasGroup*>(component)) {
        state.touches = group->takes_touches && (group->ignore_parents || state.touches);
      } else if (dynamic_cast<Mask*>(component)) {
        if (!Inside(object, state.ray, &local)) return;
      }
    }
    if (touchable && state.canvas && state.touches && Seen(object, state)) {
      for (Component* component : object.Components()) {
        constexpr int kGraphic = Component::kDraws | Component::kTakesPointer;
        if ((component->Traits() & kGraphic) != kGraphic || !component->Running()) continue;
        auto* graphic = static_cast<Graphic*>(component);
        if (!graphic->takes_touches || !Inside(object, state.ray, &local) || !graphic->IsHit(local)) continue;
        found.push_back({Key{state.depth, state.order, place_}, graphic, state.camera});
      }
    }
    for (const Object* child : object.Children()) Visit(*child, state);
  }

  void Enter(const Canvas& canvas, State& state) {
    state.canvas = &canvas;
    state.camera = canvas.SeenBy();
    state.depth = state.camera ? state.camera->depth : 1 << 30;
    state.ray = RayOf(state.camera);
  }

  const Ray& RayOf(const Camera* camera) {
    const auto known = std::ranges::find(rays_, camera, &SeenRay::first);
    if (known != rays_.end()) return known->second;
    const Ray straight{Vec3(screen_, -1e4f), Vec3(0, 0, 1)};
    return rays_.emplace_back(camera, camera ? camera->ScreenToRay(screen_) : straight).second;
  }

  static bool Seen(const Object& object, const State& state) {
    return !state.camera || (state.camera->culling_mask >> state.canvas->LayerOf(object) & 1);
  }

  using SeenRay = std::pair<const Camera*, Ray>;  // hundreds of canvases, a handful of cameras
  Vec2 screen_;
  size_t place_ = 0;
  std::vector<SeenRay> rays_;
};

using Takes = PointerTarget::Takes;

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

void Tell(const Ref<Object>& object, uint8_t kind, Call call, const PointerEvent& event) {
  if (!object) return;
  const PointerEvent told = event;  // a listener may bring about the next event
  for (const Ref<PointerTarget>& target : TargetsOn(*object, kind))
    if (target) Guard(Describe(*target), [&] { (target.Get()->*call)(told); });
}

/// The screen or dialog that a widget belongs to: what lies directly on the root canvas.
Object* SheetOf(Object* widget) {
  Object* sheet = widget;
  for (Object* object = widget; object && object->Parent(); object = object->Parent())
    if (object->Parent()->Get<Canvas>()) sheet = object;
  return sheet;
}

Object* SheetAt(Vec2 screen) {
  Graphic* hit = EventSystem::HitTest(screen);
  return hit ? SheetOf(&hit->Object()) : nullptr;
}

/// Who takes a drag in this direction; when nobody asks for it, the nearest one that takes drags at all.
Object* DragTaker(Object* object, Vec2 direction) {
  Object* nearest = nullptr;
  for (; (object = TakerOf(object, Takes::kDrag)); object = object->Parent()) {
    if (!nearest) nearest = object;
    for (const Ref<PointerTarget>& target : TargetsOn(*object, Takes::kDrag))
      if (target->WantsDrag(direction)) return object;
  }
  return nearest;
}

}  // namespace

PointerTarget::PointerTarget() {
  traits_ = kTakesPointer;
  if (!g_events && World::Exists()) EventSystem::Get();
}

Vec2 PointerEvent::In(const Object& rect) const {
  return ScreenToLocal(rect, position, camera.Get()).value_or(Vec2(0));
}

EventSystem& EventSystem::Get() {
  if (!g_events) {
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
  HitSearch search(screen);
  std::ranges::sort(search.found, std::greater(), &HitSearch::Found::key);
  std::vector<Hit> hits;
  for (const HitSearch::Found& found : search.found) hits.push_back({found.graphic, found.camera});
  return hits;
}

Graphic* EventSystem::HitTest(Vec2 screen, Ref<Camera>* camera) {
  const HitSearch search(screen);
  const auto best = std::ranges::max_element(search.found, {}, &HitSearch::Found::key);
  if (best == search.found.end()) return nullptr;
  if (camera) *camera = best->camera;
  return best->graphic;
}

void EventSystem::Select(Object* object) {
  if (selected_ == object) return;
  const Ref<Object> before = std::exchange(selected_, object);
  const auto tell = [](const Ref<Object>& to, void (Selectable::*call)()) {
    if (auto* widget = to ? to->Get<Selectable>() : nullptr)
      Guard(Describe(*widget), [&] { (widget->*call)(); });
  };
  tell(before, &Selectable::OnDeselect);
  if (selected_ == object) tell(selected_, &Selectable::OnSelect);
}

EventSystem::Finger& EventSystem::Of(int pointer) {
  const auto found =
      std::ranges::find(fingers_, pointer, [](const Finger& finger) { return finger.event.pointer; });
  if (found != fingers_.end()) return *found;
  Finger& made = fingers_.emplace_back();
  made.event.pointer = pointer;
  return made;
}

void EventSystem::Locate(Finger& finger, Vec2 position) {
  finger.event.delta = position - finger.event.position;
  finger.event.position = position;
  Ref<Camera> camera;
  Graphic* hit = HitTest(position, &camera);
  finger.event.hit = hit ? &hit->Object() : nullptr;
  if (hit) finger.event.camera = camera;  // a drag goes on to be seen by the camera that it left
}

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

void EventSystem::WatchWhatOpens() {
  const double now = World::Get().Time.real_now;
  if (now - last_tap_.since >= kEcho) return;
  Object* sheet = SheetAt(last_tap_.position);
  if (last_tap_.shown == sheet) return;
  last_tap_.shown = sheet;
  last_tap_.opened = now;
}

bool EventSystem::IsEcho(Vec2 position, const Object* sheet) const {
  const double now = World::Get().Time.real_now;
  const float unseen = now - last_tap_.again < kDoubleTap ? kToStop : kToLook;
  return last_tap_.sheet != sheet && now - last_tap_.since < kEcho && now - last_tap_.opened < unseen &&
         glm::length(position - last_tap_.position) < kDoubleTapReach * DesignScale();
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
  if (is_meant)
    last_tap_ = {.position = finger.event.position, .sheet = sheet, .since = finger.since, .shown = sheet};
  else
    hit = nullptr;
  last_tap_.again = finger.since;
  finger.event.touched = hit;
  finger.event.pressed = TakerOf(hit, Takes::kPress | Takes::kClick);
  finger.clicks = TakerOf(hit, Takes::kClick);
  finger.drags = TakerOf(hit, Takes::kDrag) ? hit : nullptr;

  Object* chosen = hit;
  while (chosen && !(chosen->Get<Selectable>() && chosen->Get<Selectable>()->interactable))
    chosen = chosen->Parent();
  const int pointer = finger.event.pointer;
  if (is_meant) Select(chosen);
  for (Object* object = hit; (object = TakerOf(object, Takes::kDrag)); object = object->Parent())
    Tell(object, Takes::kDrag, &PointerTarget::OnTouch, Of(pointer).event);
  Tell(Of(pointer).event.pressed, Takes::kPress, &PointerTarget::OnPointerDown, Of(pointer).event);
}

void EventSystem::Move(Finger& finger) {
  if (!finger.down || !finger.drags) return;
  const int pointer = finger.event.pointer;
  if (!finger.dragging) {
    const Vec2 way = finger.event.position - finger.event.press_position;
    if (glm::length(way) < kDragDistance * DesignScale()) return;
    Object* taker = DragTaker(finger.drags.Get(), way);
    if (!taker) return;
    finger.dragging = true;
    last_tap_ = {};  // it was none
    finger.event.dragged = taker;
    finger.clicks = nullptr;
    if (finger.event.pressed && finger.event.pressed != taker) {
      const Ref<Object> pressed = std::exchange(finger.event.pressed, nullptr);
      Tell(pressed, Takes::kPress, &PointerTarget::OnPointerUp, finger.event);
    }
    Tell(Of(pointer).event.dragged, Takes::kDrag, &PointerTarget::OnBeginDrag, Of(pointer).event);
  }
  Tell(Of(pointer).event.dragged, Takes::kDrag, &PointerTarget::OnDrag, Of(pointer).event);
}

void EventSystem::Release(Finger& finger, bool cancelled) {
  if (!finger.down) return;
  finger.down = false;
  const bool dragging = std::exchange(finger.dragging, false);
  const Ref<Object> clicks = std::exchange(finger.clicks, nullptr);
  PointerEvent event = finger.event;
  event.cancelled = cancelled;
  finger.event.touched = finger.event.pressed = finger.event.dragged = nullptr;

  Tell(event.pressed, Takes::kPress, &PointerTarget::OnPointerUp, event);
  if (!cancelled && clicks && clicks == TakerOf(event.hit.Get(), Takes::kClick))
    Tell(clicks, Takes::kClick, &PointerTarget::OnPointerClick, event);
  if (!dragging) return;
  if (!cancelled) Tell(TakerOf(event.hit.Get(), Takes::kDrop), Takes::kDrop, &PointerTarget::OnDrop, event);
  Tell(event.dragged, Takes::kDrag, &PointerTarget::OnEndDrag, event);
}

void EventSystem::Cancel() {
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
    if (event.kind > Event::Wheel) {
      auto* widget = selected_ && selected_->Active() ? selected_->Get<Selectable>() : nullptr;
      if (widget && widget->Running()) Guard(Describe(*widget), [&] { widget->OnInput(event); });
      continue;
    }
    if (event.kind == Event::Wheel) {
      Finger& mouse = Of(event.pointer);
      Locate(mouse, Input::Get().PointerPosition());
      mouse.event.wheel = event.position.y;
      Tell(TakerOf(mouse.event.hit.Get(), Takes::kWheel), Takes::kWheel, &PointerTarget::OnWheel,
           mouse.event);
      continue;
    }
    const bool others_down = std::ranges::any_of(
        fingers_, [&](const Finger& finger) { return finger.down && finger.event.pointer != event.pointer; });
    if (event.kind == Event::Press && others_down && !multi_touch) continue;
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
      if (event.pointer > 0) Of(event.pointer).event.hit = nullptr;  // a lifted finger is nowhere
    }
  }

  // What opens over a resting pointer takes it over without a move.
  for (size_t i = 0; i < fingers_.size(); ++i) {
    const bool rests = !std::exchange(fingers_[i].moved, false);
    if (rests && (fingers_[i].down || fingers_[i].event.pointer == 0))
      Locate(fingers_[i], fingers_[i].event.position);
    Hover(fingers_[i]);
    Finger& finger = fingers_[i];
    if (!finger.down || finger.dragging || finger.event.held) continue;
    if (World::Get().Time.real_now - finger.since < kLongPress) continue;
    finger.event.held = true;
    Tell(finger.event.pressed, Takes::kPress, &PointerTarget::OnLongPress, finger.event);
  }
}

}  // namespace engine
