/*
 * Keeps single values and lists in two separate maps, so one key may stand in both; writing
 * replaces what the key held in that map, and reading a missing key gives an empty value or null.
 */
#include "ui/stack/bundle.h"

namespace Game {

Bundle& Bundle::Put(std::string_view key, engine::Value value) {
  values_.insert_or_assign(std::string(key), std::move(value));
  return *this;
}

Bundle& Bundle::PutObjects(std::string_view key, std::vector<engine::Value> values) {
  arrays_.insert_or_assign(std::string(key), std::move(values));
  return *this;
}

const engine::Value& Bundle::GetObject(std::string_view key) const {
  // One shared empty value serves every miss, since the returned reference must outlive the call.
  static const engine::Value kNone;
  const auto found = values_.find(key);
  return found == values_.end() ? kNone : found->second;
}

const std::vector<engine::Value>* Bundle::GetObjects(std::string_view key) const {
  const auto found = arrays_.find(key);
  return found == arrays_.end() ? nullptr : &found->second;
}

bool Bundle::KeyPairs(Values& values, Arrays& arrays) const {
  values = values_;
  arrays = arrays_;
  return HaveData();
}

void Bundle::Copy(const Bundle* source) {
  if (!source || source == this) return;
  for (const auto& [key, value] : source->values_) values_.insert_or_assign(key, value);
  for (const auto& [key, values] : source->arrays_) arrays_.insert_or_assign(key, values);
}

// Finds the callbacks that `Owned` has wrapped and that are stored as exactly `Action`; a plain
// lambda, or one of another signature, has no owner to ask and does not count.
bool Bundle::Orphaned() const {
  for (const auto& [key, value] : values_) {
    const auto* held = std::get_if<std::any>(&value.Data());
    const auto* action = held ? std::any_cast<Action>(held) : nullptr;
    const auto* owned = action ? action->target<OwnedAction>() : nullptr;
    if (owned && owned->owner.Died()) return true;
  }
  return false;
}

}  // namespace Game
