/*
 * Moves pooled components between the in-use and free lists of their pool, and runs two timers:
 * one returns its object to the pool, the other only hides it. Each instance in use knows its own
 * list position, so it is taken out by a swap with the last entry, without a search. References
 * are tested before use, since owners may destroy instances that a pool still lists.
 */
#include "foundation/recycle_asset.h"

#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(RecycleAsset)
DESCRIBED(SelfRecycle)
DESCRIBED(SelfActive)

void RecycleAsset::DoRecycle() {
  Singleton<AssetBundleModel>::Ref().RecycleAsset(this);
}

// Undoes the parent and event changes of DoRecycle, but does not switch the object on again; that
// is left to the caller.
RecycleAsset* RecyclePool::GetRecycleAsset() {
  if (recycleList_.empty()) return nullptr;
  const engine::Ref<RecycleAsset> oldest = recycleList_.front();
  recycleList_.pop_front();
  if (!oldest) return nullptr;
  AddInUse(*oldest);
  oldest->Object().SetParent(nullptr);
  MessageCenter::AddEvents(*oldest);
  return oldest.Get();
}

void RecyclePool::AddInUse(RecycleAsset& made) {
  made.use_slot_ = useRecycleList_.size();
  useRecycleList_.push_back(made);
}

void RecyclePool::RemoveInUse(const RecycleAsset& obj) {
  const size_t slot = obj.use_slot_;
  // The slot may be stale, for instance after Clear, so the entry must really be this object or
  // another one would be dropped.
  if (slot >= useRecycleList_.size() || !(useRecycleList_[slot] == &obj)) return;
  // The last entry learns its new place before the swap: removing A from [A, B, C] gives C slot 0
  // and leaves [C, B].
  if (useRecycleList_.back()) useRecycleList_.back()->use_slot_ = slot;
  std::swap(useRecycleList_[slot], useRecycleList_.back());
  useRecycleList_.pop_back();
}

void RecyclePool::DoRecycle(RecycleAsset* obj) {
  if (!obj || obj->Object().Doomed()) return;  // it will not be there for the next one
  const engine::Ref<RecycleAsset> held = obj;
  obj->OnRecycle();
  // An override of OnRecycle may have destroyed the object.
  if (!held) return;
  engine::DropTweens(obj->Object());  // they would move it for its next user
  MessageCenter::RemoveEvents(*obj);
  obj->Object().SetActive(false);
  if (engine::Object* root = AssetBundleManager::RecycleRootTranform()) obj->Object().SetParent(root);
  recycleList_.push_back(held);
  RemoveInUse(*obj);
}

void RecyclePool::Clear() {
  for (const engine::Ref<RecycleAsset>& instance : recycleList_)
    if (instance) instance->Object().Destroy();
  recycleList_.clear();
  useRecycleList_.clear();
}

void RecyclePool::JudgeNeedClear(int maxCount) {
  // Those that their owners destroyed no longer count, or the list would grow with every scene.
  for (size_t i = useRecycleList_.size(); i-- > 0;) {
    if (useRecycleList_[i]) continue;
    // Going backwards, entries behind `i` were already checked, so the one swapped in is alive.
    // The test covers the dead entry being last itself.
    if (useRecycleList_.back()) useRecycleList_.back()->use_slot_ = i;
    std::swap(useRecycleList_[i], useRecycleList_.back());
    useRecycleList_.pop_back();
  }
  // Only free ones can go: with 6 in use, 3 free and a maximum of 5, all 3 are destroyed and 6
  // remain.
  while (!recycleList_.empty() && totalCount() > static_cast<size_t>(maxCount)) {
    if (recycleList_.front()) recycleList_.front()->Object().Destroy();
    recycleList_.pop_front();
  }
}

// A reused instance still carries the time of its previous use and would otherwise return too
// early.
void SelfRecycle::OnReset() {
  RecycleAsset::OnReset();
  PassTime = 0;
}

void SelfRecycle::Update() {
  PassTime += engine::World::Get().Time.delta;
  if (LifeTime > PassTime) return;
  if (OnRecycleAction) OnRecycleAction();
  DoRecycle();
}

void SelfActive::Update() {
  passTime_ += engine::World::Get().Time.delta;
  if (LifeTime <= passTime_) Object().SetActive(false);
}

}  // namespace Game
