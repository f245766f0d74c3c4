/*
 * Plays a loaded animation once and gives it back. Create binds the prefab's object and the
 * Animator below it; LateUpdate waits for a normalized time of 1, then reports the end and
 * recycles. While animatorGo_ is set, the instance counts as in use.
 */
#include "ui/parts/animator_tools.h"

#include <algorithm>

#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(AnimatorTools)
DESCRIBED(UIAnimationEvent)
DESCRIBED(UICommonAnimationEvent)

AnimatorTools* AnimatorTools::Create(const std::string& animPrefabPath) {
  auto* tools = AssetBundleManager::Instance().LoadPrefab<AnimatorTools>(animPrefabPath);
  if (!tools) return nullptr;
  tools->SetRootGameObject(&tools->Object());
  tools->SetAnimatorComponent(tools->Object().GetBelow<engine::Animator>());
  return tools;
}

AnimatorTools* AnimatorTools::CreateAnimator(const std::string& anim, Action callBackFinish,
                                             const std::vector<Action>& callBacks) {
  AnimatorTools* tools = Create(anim);
  if (!tools) return nullptr;
  tools->SetCallBack(std::move(callBackFinish));
  tools->AddCallBackEvent(callBacks);
  return tools;
}

void AnimatorTools::AddCallBackEvent(const std::vector<Action>& callBacks) {
  // An empty list leaves the earlier callbacks in place.
  if (callBacks.empty()) return;
  callBackAry_.assign(callBacks.begin(), callBacks.begin() + std::min(callBacks.size(), MaxCallBackFunc));
}

void AnimatorTools::OnFinishCallBack() {
  // Called through a copy, since the callback may call DestoryAnimator, which empties callBack_.
  if (const Action callback = callBack_) callback();
}

void AnimatorTools::CallEntry(size_t index) {
  const Action callback = index < callBackAry_.size() ? callBackAry_[index] : Action();
  if (callback) callback();
}

void AnimatorTools::DestoryAnimator() {
  if (!animatorGo_) return;
  // Cleared first, so that a second call returns early instead of recycling again.
  animatorGo_ = nullptr;
  callBackAry_.clear();
  callBack_ = {};
  DoRecycle();
}

void AnimatorTools::LateUpdate() {
  if (!animatorGo_ || !animator_ || animator_->NormalizedTime() < 1) return;
  OnFinishCallBack();
  DestoryAnimator();
}

}  // namespace Game
