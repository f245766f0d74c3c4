/*
 * Turns pointer input into callbacks: long presses, press and release, a click sound, taps on
 * objects in the world, scroll hooks and dragging. The press classes note the place and a flag on
 * the way down and compare them on the way up. The dragging class moves its object under the
 * pointer at a constant z and can also glide it to a place, with dragging switched off until the
 * last glide is over.
 */
#include "ui/parts/touch_events.h"

#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/hit_box.h"
#include "engine/motion/tween.h"
#include "engine/services/device.h"
#include "engine/window/input.h"
#include "foundation/audio_mgr.h"

namespace Game {

DESCRIBED(LongClickEvent)
DESCRIBED(TouchEvent)
DESCRIBED(UIDropDownClick)
DESCRIBED(CollisionListener)
DESCRIBED(ScrollRectEx)
DESCRIBED(UIEventHandler)

namespace {

bool SamePlace(engine::Vec2 a, engine::Vec2 b) {
  // Compares squared lengths, so the limit is a distance of 0.00001; a move of one whole unit is
  // already another place.
  return glm::dot(a - b, a - b) < 1e-10f;
}

}  // namespace

// ---------------------------------------------------------------- long press

void LongClickEvent::OnPointerDown(const engine::PointerEvent& event) {
  lastGameObjectPos_ = Object().Position();
  lastPointerPosition_ = event.position;
  // The name lets Finish cancel the call when the pointer goes up before the hold time has passed.
  Invoke("OnLongPress", holdTime_, 0, [this] { BeginLongPress(); });
}

void LongClickEvent::BeginLongPress() {
  // An object that has moved up or down since the press, as in a scrolled list, starts no long
  // press. Sideways moves do not count.
  if (std::abs(Object().Position().y - lastGameObjectPos_.y) >= scrollCheckDistance_) return;
  isLongPressBegin_ = true;
  onLongPress();
}

void LongClickEvent::OnPointerUp(const engine::PointerEvent& event) {
  // Lifting the pointer where it went down ends the press; lifting it elsewhere cancels it.
  Finish(SamePlace(event.position, lastPointerPosition_) ? onLongPressEnd : onLongPressCancel);
}

void LongClickEvent::Finish(engine::Signal<>& how) {
  CancelInvoke("OnLongPress");
  // After a short tap the flag is still false, so neither signal is sent. It is cleared before the
  // signal, so one long press ends once.
  if (std::exchange(isLongPressBegin_, false)) how();
}

// ---------------------------------------------------------------- touch

void TouchEvent::Press() {
  // The flag goes up before the event, so a further Press is silent until PressEnd.
  if (!std::exchange(isPressBegin_, true)) onPress();
}

void TouchEvent::PressEnd() {
  if (std::exchange(isPressBegin_, false)) onPressEnd();
}

void TouchEvent::OnPointerDown(const engine::PointerEvent& event) {
  lastPointerPosition_ = event.position;
  Press();
}

void TouchEvent::OnPointerUp(const engine::PointerEvent& event) {
  if (!SamePlace(event.position, lastPointerPosition_)) return;
  PressEnd();
  onRelease();
}

// A drop ends the press without comparing places.
void TouchEvent::OnDrop(const engine::PointerEvent&) {
  PressEnd();
  onRelease();
}

void UIDropDownClick::OnPointerClick(const engine::PointerEvent& event) {
  Dropdown::OnPointerClick(event);
  AudioMgr::PlayEffect("Btn001");
}

// ---------------------------------------------------------------- taps on the world

void CollisionListener::Update() {
  const engine::Input& input = engine::Input::Get();
  // On a phone a held pointer counts, so the event repeats in each Update while the pointer stays
  // on the target.
  const bool tapped = engine::Device::IsPhone() ? input.PointerHeld() : input.PointerPressed();
  if (!tapped || !Camera || !Target) return;
  const engine::HitBox* hit = engine::HitBox::Nearest(Camera->ScreenToRay(input.PointerPosition()));
  // Only the nearest box is tested, so one in front of the target takes the tap.
  if (hit && Target == &hit->Object()) OnCollisionEvent();
}

// ---------------------------------------------------------------- scrolling

void ScrollRectEx::OnBeginDrag(const engine::PointerEvent& event) {
  // In all three drag handlers the view deals with the event first, and the hook runs after it.
  ScrollView::OnBeginDrag(event);
  if (BeginAction) BeginAction();
}

void ScrollRectEx::OnDrag(const engine::PointerEvent& event) {
  ScrollView::OnDrag(event);
  if (DragAction) DragAction();
}

void ScrollRectEx::OnEndDrag(const engine::PointerEvent& event) {
  ScrollView::OnEndDrag(event);
  if (EndDragAction) EndDragAction();
}

void ScrollRectEx::ScrollViewValueChange(engine::Vec2 position) {
  if (OnValueChanged) OnValueChanged(position);
}

// ---------------------------------------------------------------- dragging an object

void UIEventHandler::Tell(EventCallback callback) {
  // The callback came by value, so it may replace the member it was copied from while it runs.
  if (callback) callback(*this);
}

engine::Camera* UIEventHandler::GetUICamera() {
  const engine::Object* object = engine::World::Get().Find("LayerUI/Canvas");
  const auto* canvas = object ? object->Get<engine::Canvas>() : nullptr;
  return canvas ? canvas->SeenBy() : nullptr;
}

engine::Vec3 UIEventHandler::GetRayToZPos(float z, const engine::Ray& ray) {
  // From origin (0, 0, -10) with direction (0, 0.5, 1) and z = 0 the factor is 10, and the result
  // is (0, 5, 0). A ray with no z in its direction would divide by zero, so its origin is
  // returned.
  return ray.direction.z == 0 ? ray.origin
                              : ray.origin + ray.direction * ((z - ray.origin.z) / ray.direction.z);
}

void UIEventHandler::OnBeginDrag(const engine::PointerEvent& event) {
  if (!IsEnableDrag) return;
  BeginDragEventPosition = event.position;
  BeginDragWorldPosition = Object().Position();
  lastPointerId_ = event.pointer;
  Tell(BeginDragCallbackFunc);
}

void UIEventHandler::OnDrag(const engine::PointerEvent& event) {
  // Only the pointer that began the drag moves the object; a second finger is ignored.
  if (!IsEnableDrag || event.pointer != lastPointerId_) return;
  const engine::Camera* camera = GetUICamera();
  if (!camera) return;
  Object().SetPosition(GetRayToZPos(Object().Position().z, camera->ScreenToRay(event.position)));
  Tell(DragingCallbackFunc);
}

void UIEventHandler::OnEndDrag(const engine::PointerEvent&) {
  // The pointer is forgotten even when dragging has been switched off meanwhile; only the callback
  // depends on IsEnableDrag.
  lastPointerId_ = -1;
  if (IsEnableDrag) Tell(EndDragCallbackFunc);
}

void UIEventHandler::MoveBackToBeginDrag(std::function<void()> animFinishCallback) {
  Glide(BeginDragWorldPosition, "UIEventHandler_MoveBack", std::move(animFinishCallback));
}

void UIEventHandler::MoveTo(engine::Vec3 position, std::function<void()> animFinishCallback) {
  Glide(position, "UIEventHandler_MoveTo", std::move(animFinishCallback));
}

void UIEventHandler::Glide(engine::Vec3 position, std::string_view id,
                           std::function<void()> animFinishCallback) {
  // Say dragging is on and two glides overlap. The first stores true and the count goes to 1, then
  // 2; the second would have stored the false set below. As they end the count falls to 1, then 0,
  // and only then does true come back.
  if (gliding_++ == 0) drags_after_ = IsEnableDrag;  // a second glide keeps what the first one has found
  IsEnableDrag = false;
  // Completion and kill both call this, and the shared flag lets only the first of them lower the
  // count for this glide.
  const auto arrive = [this, over = std::make_shared<bool>(false)] {
    if (!std::exchange(*over, true) && --gliding_ == 0) IsEnableDrag = drags_after_;
  };
  engine::Sequence glide;
  glide.Append(engine::MoveTo(Object(), position, 0.2f).SetEase(engine::Ease::OutExpo));
  glide.SetId(id);
  glide.OnComplete(this, [arrive, animFinishCallback] {
    // Comes before the callback, so the callback finds this glide already counted off and may
    // start another.
    arrive();
    if (animFinishCallback) animFinishCallback();
  });
  // A killed glide gives dragging back too, but does not call animFinishCallback.
  glide.OnKill(this, arrive);
}

}  // namespace Game
