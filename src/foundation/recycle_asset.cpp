#include "foundation/recycle_asset.h"

#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/asset_bundle_model.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"

namespace Game {

void RecycleAsset::DoRecycle() {
  Singleton<AssetBundleModel>::Ref().RecycleAsset(this);
}

RecycleAsset* RecyclePool::GetRecycleAsset() {
  if (mRecycleList.empty()) return nullptr;
  const engine::Ref<RecycleAsset> oldest = mRecycleList.front();
  mRecycleList.pop_front();
  if (!oldest) return nullptr;
  AddInUse(*oldest);
  oldest->Object().SetParent(nullptr);
  MessageCenter::AddEvents(*oldest);
  return oldest.Get();
}

void RecyclePool::AddInUse(RecycleAsset& made) {
  made.use_slot_ = mUseRecycleList.size();
  mUseRecycleList.push_back(made);
}

void RecyclePool::RemoveInUse(const RecycleAsset& obj) {
  const size_t slot = obj.use_slot_;
  if (slot >= mUseRecycleList.size() || !(mUseRecycleList[slot] == &obj)) return;
  if (mUseRecycleList.back()) mUseRecycleList.back()->use_slot_ = slot;
  std::swap(mUseRecycleList[slot], mUseRecycleList.back());
  mUseRecycleList.pop_back();
}

void RecyclePool::DoRecycle(RecycleAsset* obj) {
  if (!obj || obj->Object().Doomed()) return;  // it will not be there for the next one
  const engine::Ref<RecycleAsset> held = obj;
  obj->OnRecycle();
  if (!held) return;
  engine::DropTweens(obj->Object());  // they would move it for its next user
  MessageCenter::RemoveEvents(*obj);
  obj->Object().SetActive(false);
  if (engine::Object* root = AssetBundleManager::RecycleRootTranform()) obj->Object().SetParent(root);
  mRecycleList.push_back(held);
  RemoveInUse(*obj);
}

void RecyclePool::Clear() {
  for (const engine::Ref<RecycleAsset>& instance : mRecycleList)
    if (instance) instance->Object().Destroy();
  mRecycleList.clear();
  mUseRecycleList.clear();
}

void RecyclePool::JudgeNeedClear(int maxCount) {
  // Those that their owners destroyed no longer count, or the list would grow with every scene.
  for (size_t i = mUseRecycleList.size(); i-- > 0;) {
    if (mUseRecycleList[i]) continue;
    if (mUseRecycleList.back()) mUseRecycleList.back()->use_slot_ = i;
    std::swap(mUseRecycleList[i], mUseRecycleList.back());
    mUseRecycleList.pop_back();
  }
  while (!mRecycleList.empty() && totalCount() > static_cast<size_t>(maxCount)) {
    if (mRecycleList.front()) mRecycleList.front()->Object().Destroy();
    mRecycleList.pop_front();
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
