/*
 * Stores values in a vector of optional slots, with a map from each key to its slot index.
 * Removing a key empties its slot and stacks the index for reuse, so the other indices don't
 * shift.
 */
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
  // A key that is already present keeps its old object, and the new one is dropped.
  bool AddObject(const std::string& key, T obj) {
    if (lookForTable_.contains(key)) {
      engine::LogWarning("Insert To Pool Error, data is exist. key == {}", key);
      return false;
    }
    // Right only when no emptied slot waits. With slots 0 to 2 filled and slot 1 then removed, the
    // next object takes 1, not 3.
    int index = static_cast<int>(pool_.size());
    if (emptyIndexStack_.empty()) {
      pool_.emplace_back(std::move(obj));
    } else {
      index = emptyIndexStack_.back();
      emptyIndexStack_.pop_back();
      pool_[index] = std::move(obj);
    }
    lookForTable_.emplace(key, index);
    return true;
  }
  bool RemoveObject(const std::string& key) {
    const int index = GetIndex(key);
    if (index < 0) return false;
    lookForTable_.erase(key);
    pool_[index].reset();
    emptyIndexStack_.push_back(index);
    return true;
  }
  int GetIndex(const std::string& key) const {
    const auto found = lookForTable_.find(key);
    return found == lookForTable_.end() ? -1 : found->second;
  }
  // An unknown key becomes index -1, which the overload below answers with nullopt. Both return a
  // copy.
  std::optional<T> GetObject(const std::string& key) const { return GetObject(GetIndex(key)); }
  std::optional<T> GetObject(int index) const {
    return index >= 0 && index < static_cast<int>(pool_.size()) ? pool_[index] : std::nullopt;
  }
  // Numbering starts again at 0, so indices kept from before must not be used.
  void Clear() {
    lookForTable_.clear();
    pool_.clear();
    emptyIndexStack_.clear();
  }
  int Count() const { return static_cast<int>(pool_.size() - emptyIndexStack_.size()); }
  const std::vector<std::optional<T>>& pool() const { return pool_; }
  const std::unordered_map<std::string, int>& lookForTable() const { return lookForTable_; }

 private:
  std::unordered_map<std::string, int> lookForTable_;
  std::vector<std::optional<T>> pool_;
  std::vector<int> emptyIndexStack_;
};

}  // namespace Game
