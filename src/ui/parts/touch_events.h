#pragma once

#include "engine/core/signal.h"
#include "engine/graphics/camera.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"

namespace Game {

/// A press that is held for half a second, unless the element scrolls away meanwhile. Letting go elsewhere
/// cancels it.
class LongClickEvent : public engine::PointerTarget {
 public:
  engine::Signal<> onLongPress, onLongPressEnd, onLongPressCancel;

  uint8_t TakenEvents() const override { return kPress | kHover | kDrop; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent&) override { Finish(onLongPressCancel); }
  void OnDrop(const engine::PointerEvent&) override { Finish(onLongPressEnd); }
  void OnDisable() override { Finish(onLongPressCancel); }

 private:
  void BeginLongPress();
  void Finish(engine::Signal<>& how);

  float holdTime_ = 0.5f;             // seconds
  float scrollCheckDistance_ = 0.1f;  // world units
  bool isLongPressBegin_ = false;
  engine::Vec2 lastPointerPosition_{0};
  engine::Vec3 lastGameObjectPos_{0};

  DESCRIBE(LongClickEvent, engine::PointerTarget, FIELDS(onLongPress, onLongPressEnd, onLongPressCancel))
};

/// Tells of a finger that comes, leaves and lets go.
class TouchEvent : public engine::PointerTarget {
 public:
  engine::Signal<> onPress, onPressEnd, onRelease;

  uint8_t TakenEvents() const override { return kPress | kHover | kDrop; }
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerEnter(const engine::PointerEvent&) override { Press(); }
  void OnPointerExit(const engine::PointerEvent&) override { PressEnd(); }
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnDrop(const engine::PointerEvent& event) override;
  void OnDisable() override { PressEnd(); }

 private:
  void Press();
  void PressEnd();

  bool isPressBegin_ = false;
  engine::Vec2 lastPointerPosition_{0};

  DESCRIBE(TouchEvent, engine::PointerTarget, FIELDS(onPress, onPressEnd, onRelease))
};

/// A list of choices with the sound of a button.
class UIDropDownClick : public engine::Dropdown {
 public:
  void OnPointerClick(const engine::PointerEvent& event) override;
  DESCRIBE(UIDropDownClick, engine::Dropdown)
};

/// Tells of taps on one object of the world.
class CollisionListener : public engine::Component {
 public:
  engine::Ref<engine::Camera> Camera;
  engine::Ref<engine::Object> Target;  // has a HitBox
  engine::Signal<> OnCollisionEvent;

  void Update() override;

  DESCRIBE(CollisionListener, engine::Component, FIELDS(OnCollisionEvent), OPTIONAL(Camera, Target))
};

/// A scroll view that reports its drags.
class ScrollRectEx : public engine::ScrollView {
 public:
  std::function<void()> BeginAction, DragAction, EndDragAction;
  std::function<void(engine::Vec2)> OnValueChanged;

  void ScrollViewValueChange(engine::Vec2 position);

  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;

  DESCRIBE(ScrollRectEx, engine::ScrollView, METHODS(ScrollViewValueChange))
};

/// Moves its object with the finger, in the plane in which it stands.
class UIEventHandler : public engine::PointerTarget {
 public:
  using EventCallback = std::function<void(UIEventHandler&)>;

  engine::Vec2 BeginDragEventPosition{0};  // on the screen
  engine::Vec3 BeginDragWorldPosition{0};
  engine::Value ExtendObj;  // for whoever set the callbacks
  bool IsEnableDrag = true;
  EventCallback BeginDragCallbackFunc, DragingCallbackFunc, EndDragCallbackFunc;
  EventCallback ClickCallbackFunc, DownCallbackFunc, UpCallbackFunc;

  void SetEnableDrag(bool flag) { IsEnableDrag = flag; }
  /// Both hold off drags until they have arrived.
  void MoveBackToBeginDrag(std::function<void()> animFinishCallback = {});
  void MoveTo(engine::Vec3 position, std::function<void()> animFinishCallback = {});
  /// The one that shows the layers' canvas.
  static engine::Camera* GetUICamera();
  static engine::Vec3 GetRayToZPos(float z, const engine::Ray& ray);

  uint8_t TakenEvents() const override { return kPress | kClick | kDrag; }
  void OnPointerDown(const engine::PointerEvent&) override { Tell(DownCallbackFunc); }
  void OnPointerUp(const engine::PointerEvent&) override { Tell(UpCallbackFunc); }
  void OnPointerClick(const engine::PointerEvent&) override { Tell(ClickCallbackFunc); }
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;

 private:
  void Tell(EventCallback callback);
  void Glide(engine::Vec3 position, std::string_view id, std::function<void()> animFinishCallback);

  int lastPointerId_ = -1;
  int gliding_ = 0;
  bool drags_after_ = false;

  DESCRIBE(UIEventHandler, engine::PointerTarget, FIELDS(IsEnableDrag))
};

}  // namespace Game
