#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/signal.h"
#include "engine/motion/animator.h"
#include "foundation/recycle_asset.h"
#include "ui/stack/bundle.h"

namespace Game {

/// An animated template played once: taken from its pool, left to its animator, told of at its marks and its
/// end, and returned. Its clip ends by its time; it must not also call OnFinishCallBack at the very end.
class AnimatorTools : public RecycleAsset {
 public:
  static constexpr size_t MaxCallBackFunc = 3;

  /// By asset path; none when the template is missing.
  static AnimatorTools* Create(const std::string& animPrefabPath);
  static AnimatorTools* CreateAnimator(const std::string& anim, Action callBackFinish,
                                       const std::vector<Action>& callBacks = {});
  static AnimatorTools* CreateAnimatorEvent(const std::string& anim, const std::vector<Action>& callBacks) {
    return CreateAnimator(anim, {}, callBacks);
  }

  void SetCallBack(Action callBack) { callBack_ = std::move(callBack); }
  void SetRootGameObject(engine::Object* go) { animatorGo_ = go; }
  void SetAnimatorComponent(engine::Animator* ani) { animator_ = ani; }
  /// The first three become what CallBack1 to CallBack3 call.
  void AddCallBackEvent(const std::vector<Action>& callBacks);

  // Marks of the clip call these.
  void OnFinishCallBack();
  void CallBack1() { CallEntry(0); }
  void CallBack2() { CallEntry(1); }
  void CallBack3() { CallEntry(2); }

  /// Back to its pool, without a call.
  void DestoryAnimator();

  void LateUpdate() override;

 private:
  void CallEntry(size_t index);

  engine::Ref<engine::Object> animatorGo_;
  engine::Ref<engine::Animator> animator_;
  Action callBack_;
  std::vector<Action> callBackAry_;

  DESCRIBE(AnimatorTools, RecycleAsset,
           METHODS(OnFinishCallBack, CallBack1, CallBack2, CallBack3, DestoryAnimator))
};

/// Hands a mark of a clip on to what the template bound.
class UIAnimationEvent : public engine::Component {
 public:
  engine::Signal<> OnAnimationEvent;
  void OnAnimationTriggerEvent() { OnAnimationEvent(); }

  DESCRIBE(UIAnimationEvent, engine::Component, FIELDS(OnAnimationEvent), METHODS(OnAnimationTriggerEvent))
};

class UICommonAnimationEvent : public engine::Component {
 public:
  engine::Signal<> OnAnimationEvent;
  void OnTriggerAnimationEvent() { OnAnimationEvent(); }

  DESCRIBE(UICommonAnimationEvent, engine::Component, FIELDS(OnAnimationEvent),
           METHODS(OnTriggerAnimationEvent))
};

}  // namespace Game
