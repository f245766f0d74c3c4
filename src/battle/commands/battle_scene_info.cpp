/*
 * Finds the parts of a hero's place by their paths, keeps the one behaviour he plays, and sorts
 * battle events for later reading. Role stores that behaviour in `GObjects` under CMD_BEHAVIOR,
 * where the queries look it up. An event added with its skill goes into a running list and under
 * that skill, and queued lists are handed out oldest first.
 */
#include "battle/commands/battle_scene_info.h"

#include "engine/motion/timeline.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

DESCRIBED(BattleRoleTempModel)

namespace Info {

Role::Role(engine::Object* slot) {
  Slot = slot;
  if (!slot) return;
  Scale = slot->Find("Scale");
  Rotate = slot->Find("Scale/Rotate");
  Container = slot->Find("Scale/Rotate/Container");
  RoleModel = slot->Find("Scale/Rotate/Container/RoleModel");
  if (RoleModel) Animator = RoleModel->Get<engine::Animator>();
}

void Role::SwitchStatus(int status) {
  if (Animator) Animator->SetInteger("status", status);
}

void Role::SwitchStatus() {
  if (!Statuss.empty()) SwitchStatus(Statuss.front());
}

void Role::AddBehaviorNode(engine::Object* go) {
  if (const auto found = GObjects.find(CMD_BEHAVIOR); found != GObjects.end()) {
    auto* timeline = found->second ? found->second->Get<engine::TimelinePlayer>() : nullptr;
    if (timeline) timeline->Stop();
    // emplace() leaves an existing key alone, so the old entry has to go first. With a null `go`
    // the key stays absent and IsCanBehavior() answers true.
    GObjects.erase(found);
  }
  if (go) GObjects.emplace(CMD_BEHAVIOR, go);
}

bool Role::IsCanBehavior() const {
  const auto found = GObjects.find(CMD_BEHAVIOR);
  if (found == GObjects.end() || !found->second) return true;
  const auto* timeline = found->second->Get<engine::TimelinePlayer>();
  // Only a timeline still at position 0 holds back the next behaviour; an object without one does
  // not.
  return !timeline || timeline->Position() != 0;
}

bool Role::IsEqualBehavior(const engine::Object* go) const {
  const auto found = GObjects.find(CMD_BEHAVIOR);
  return found != GObjects.end() && found->second == go;
}

}  // namespace Info

void BattleEventModel::AddAttributeEvent(const Protocol::AttributeEvent& event, bool isClean) {
  Add(std::make_shared<Protocol::AttributeEvent>(event), event.skillid(), isClean);
}

void BattleEventModel::AddStateEvent(const Protocol::StateEvent& event, bool isClean) {
  Add(std::make_shared<Protocol::StateEvent>(event), event.skillid(), isClean);
}

void BattleEventModel::Add(Event event, const std::string& skill, bool isClean) {
  if (isClean) {
    CleanEvents();
    queue_.push_back(events_);  // the list itself: what comes now is in it
  }
  events_->push_back(event);
  AddEvent(std::move(event), skill);
}

// Files under the skill only; the running list is filled by Add().
void BattleEventModel::AddEvent(Event event, std::string_view key) {
  bySkill_[std::string(key)].push_back(std::move(event));
}

const BattleEventModel::Events* BattleEventModel::GetEvents(std::string_view key) const {
  const auto found = bySkill_.find(key);
  return found == bySkill_.end() ? nullptr : &found->second;
}

std::shared_ptr<BattleEventModel::Events> BattleEventModel::GetEventsQueue() {
  if (queue_.empty()) return nullptr;
  auto oldest = std::move(queue_.front());
  queue_.pop_front();
  return oldest;
}

// The lists by skill are destroyed, so pointers from GetEvents(key) end here. The running list is
// emptied in place, and whoever shares it sees it empty.
void BattleEventModel::CleanEvents() {
  bySkill_.clear();
  events_->clear();
}

}  // namespace Game
