#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/component.h"

namespace Game {

/// Base of every pooled view: small repeated elements that are reused instead of made and destroyed.
/// `AssetBundleManager::LoadPrefab` hands them out, `DoRecycle` gives them back, once for each time taken.
/// Free ones hear no bus events.
class RecycleAsset : public engine::Component {
 public:
  void SetAssetKey(std::string assetKey) { assetKey_ = std::move(assetKey); }
  /// The lower-case path of its template: the key of its pool.
  const std::string& GetAssetKey() const { return assetKey_; }
  void DoRecycle();

  /// Handed to a caller, new or from the pool. Overrides call the base.
  virtual void OnReset() {}
  /// Returned to the pool: let go of callbacks, references and pooled items, take the default look.
  virtual void OnRecycle() {}

 private:
  friend class RecyclePool;
  std::string assetKey_;
  size_t use_slot_ = 0;  // its place in the pool's list of those in use

  DESCRIBE(RecycleAsset, engine::Component, METHODS(SetAssetKey, GetAssetKey, DoRecycle, OnReset, OnRecycle))
};

/// Free and handed-out instances of one template.
class RecyclePool {
 public:
  /// The oldest free one, moved to the top of the scene; none when there is none, or when it was destroyed
  /// meanwhile.
  RecycleAsset* GetRecycleAsset();
  /// Notes a new instance as handed out.
  void AddInUse(RecycleAsset& made);
  void DoRecycle(RecycleAsset* obj);
  /// Destroys the free ones; those in use stay with their owners.
  void Clear();
  /// Destroys free ones, the oldest first, until free and handed-out ones together are no more than
  /// `maxCount`.
  void JudgeNeedClear(int maxCount);

  size_t totalCount() const { return recycleList_.size() + useRecycleList_.size(); }
  size_t FreeCount() const { return recycleList_.size(); }

 private:
  void RemoveInUse(const RecycleAsset& obj);

  std::deque<engine::Ref<RecycleAsset>> recycleList_;  // the oldest first
  std::vector<engine::Ref<RecycleAsset>> useRecycleList_;
};

/// Returns itself to its pool after a while.
class SelfRecycle : public RecycleAsset {
 public:
  float LifeTime = 5;  // seconds
  float PassTime = 0;
  std::function<void()> OnRecycleAction;  // right before it returns

  void OnReset() override;
  void Update() override;

  DESCRIBE(SelfRecycle, RecycleAsset, FIELDS(LifeTime))
};

/// Hides its object after a while, counted anew at each showing.
class SelfActive : public engine::Component {
 public:
  float LifeTime = 2;  // seconds

  void OnEnable() override { passTime_ = 0; }
  void OnDisable() override { passTime_ = 0; }
  void Update() override;

 private:
  float passTime_ = 0;

  DESCRIBE(SelfActive, engine::Component, FIELDS(LifeTime))
};

}  // namespace Game
