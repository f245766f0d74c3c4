#include "foundation/recycle_asset.h"

#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/singleton.h"

namespace Game {

void RecycleAsset::DoRecycle() {
  Singleton<AssetBundleModel>::Ref().RecycleAsset(this);
}

RecycleAsset* RecyclePool::GetRecycleAsset() {
  if (free_.empty()) return nullptr;
  const engine::Ref<RecycleAsset> oldest = free_.front();
  free_.pop_front();
  if (!oldest) return nullptr;
  AddInUse(*oldest);
  oldest->Object().SetParent(nullptr);
  return oldest.Get();
}

void RecyclePool::AddInUse(RecycleAsset& made) {
  made.use_slot_ = in_use_.size();
  in_use_.push_back(made);
}

void RecyclePool::RemoveInUse(const RecycleAsset& obj) {
  const size_t slot = obj.use_slot_;
  if (slot >= in_use_.size() || !(in_use_[slot] == &obj)) return;
  if (in_use_.back()) in_use_.back()->use_slot_ = slot;
  std::swap(in_use_[slot], in_use_.back());
  in_use_.pop_back();
}

void RecyclePool::DoRecycle(RecycleAsset* obj) {
  if (!obj) return;
  const engine::Ref<RecycleAsset> held = obj;
  obj->OnRecycle();
  if (!held) return;
  obj->Object().SetActive(false);
  if (engine::Object* root = AssetBundleManager::RecycleRootTranform()) obj->Object().SetParent(root);
  free_.push_back(held);
  RemoveInUse(*obj);
}

void RecyclePool::Clear() {
  for (const engine::Ref<RecycleAsset>& instance : free_)
    if (instance) instance->Object().Destroy();
  free_.clear();
  in_use_.clear();
}

void RecyclePool::JudgeNeedClear(int maxCount) {
  // Those that their owners destroyed no longer count, or the list would grow with every scene.
  for (size_t i = in_use_.size(); i-- > 0;) {
    if (in_use_[i]) continue;
    if (in_use_.back()) in_use_.back()->use_slot_ = i;
    std::swap(in_use_[i], in_use_.back());
    in_use_.pop_back();
  }
  while (!free_.empty() && totalCount() > static_cast<size_t>(maxCount)) {
    if (free_.front()) free_.front()->Object().Destroy();
    free_.pop_front();
  }
}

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
  _passTime += engine::World::Get().Time.delta;
  if (LifeTime <= _passTime) Object().SetActive(false);
}

}  // namespace Game
