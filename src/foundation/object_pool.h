#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/log.h"

namespace Game {

/// Objects by key, each in a slot with a number that stays; emptied slots are used again, the latest first.
template <class T>
class ObjectPool {
 public:
  bool AddObject(const std::string& key, T obj) {
    if (mLookForTable.contains(key)) {
      engine::LogWarning("Insert To Pool Error, data is exist. key == {}", key);
      return false;
    }
    int index = static_cast<int>(mPool.size());
    if (mEmptyIndexStack.empty()) {
      mPool.emplace_back(std::move(obj));
    } else {
      index = mEmptyIndexStack.back();
      mEmptyIndexStack.pop_back();
      mPool[index] = std::move(obj);
    }
    mLookForTable.emplace(key, index);
    return true;
  }
  bool RemoveObject(const std::string& key) {
    const int index = GetIndex(key);
    if (index < 0) return false;
    mLookForTable.erase(key);
    mPool[index].reset();
    mEmptyIndexStack.push_back(index);
    return true;
  }
  int GetIndex(const std::string& key) const {
    const auto found = mLookForTable.find(key);
    return found == mLookForTable.end() ? -1 : found->second;
  }
  std::optional<T> GetObject(const std::string& key) const { return GetObject(GetIndex(key)); }
  std::optional<T> GetObject(int index) const {
    return index >= 0 && index < static_cast<int>(mPool.size()) ? mPool[index] : std::nullopt;
  }
  void Clear() {
    mLookForTable.clear();
    mPool.clear();
    mEmptyIndexStack.clear();
  }
  int Count() const { return static_cast<int>(mPool.size() - mEmptyIndexStack.size()); }
  const std::vector<std::optional<T>>& pool() const { return mPool; }
  const std::unordered_map<std::string, int>& lookForTable() const { return mLookForTable; }

 private:
  std::unordered_map<std::string, int> mLookForTable;
  std::vector<std::optional<T>> mPool;
  std::vector<int> mEmptyIndexStack;
};

}  // namespace Game
