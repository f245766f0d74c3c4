/*
 * Keeps the queue of raw events and turns those of one skill use into a FightPerform. A new
 * performance enters building_, where events find it by the skill's uid, and waiting_, which fixes
 * its place in the order; both share one object. Finishing it takes it out of building_,
 * PrepareToPlay moves the front of waiting_ to playing_, and Play advances everything there by a
 * frame. An event whose use is not open gets a performance that is created, filled and finished in
 * one go.
 */
#include "battle/core/fight_model.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>

#include "battle/core/fight_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "engine/core/log.h"
#include "foundation/singleton.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

// Constructor and destructor are defined here because the header merely declares Any, and a deque
// of it needs the complete type.
FightModel::FightModel() = default;
FightModel::~FightModel() = default;

void FightModel::EnqueueFrameMsg(const google::protobuf::Any& msg) {
  FrameMsgList.push_back(msg);
}

// The queue must not be empty, as front would then be undefined; PopMsg asks HasFrameMsg
// beforehand.
google::protobuf::Any FightModel::DequeueFrameMsg() {
  google::protobuf::Any msg = std::move(FrameMsgList.front());
  FrameMsgList.pop_front();
  return msg;
}

void FightModel::ClearMsg() {
  FrameMsgList.clear();
}

std::vector<PVP::RolePtr> FightModel::DefendersOf(std::string_view skillUid) const {
  std::vector<PVP::RolePtr> found;
  const auto add = [&](std::optional<PVP::FrameEvent> kind, const PVP::RolePtr& role) {
    using enum PVP::FrameEvent;
    // Mana, rage and unknown kinds do not make a hero a target, and neither does an event whose
    // cell holds no hero.
    if (!role || (kind != HP && kind != Shield && kind != FxEffect)) return;
    if (std::ranges::find(found, role) == found.end()) found.push_back(role);
  };
  // The card may be told inside of its use, which then plays already, or ahead of it.
  for (const PerformPtr& perform : playing_)
    if (perform->SkillUid == skillUid)
      for (const auto& step : perform->GetSteps())
        for (const PVP::AttribEventInfo& info : step->mAttribEventList) add(info.attribEvent, info.defender);
  for (const google::protobuf::Any& any : FrameMsgList) {
    // UnpackTo fails for another type, so it serves as the type test too. The search stops at the
    // end of this use; later events are not counted.
    if (Protocol::SkillEndFragment end; any.UnpackTo(&end) && end.skuid() == skillUid) break;
    if (Protocol::AttributeEvent event; any.UnpackTo(&event) && event.skillid() == skillUid)
      add(PVP::KindOf(event), Battle().GetRole(event.defcell()));
  }
  return found;
}

FightFragment FightModel::PopFightFrament() {
  const FightFragment top = fragments_.back();
  // The lowest entry is never popped, which keeps back valid. From None and Talent, the first call
  // returns Talent, and further calls return None.
  if (fragments_.size() > 1) fragments_.pop_back();
  return top;
}

// --- putting performances together

FightPerform* FightModel::Find(std::string_view skillUid) {
  const auto found = building_.find(skillUid);
  return found == building_.end() ? nullptr : found->second.get();
}

FightPerform* FightModel::CreatePerform(std::string_view skillUid, int skillCfgid) {
  if (const FightPerform* old = Find(skillUid)) {
    engine::LogWarning(
        "Perform has the same key! Skilluid == {0}: Old one(SkillCfgid == {1}), New one(SkillCfgid == {2})",
        skillUid, old->SkillCfgId, skillCfgid);
    return nullptr;
  }
  auto perform = std::make_shared<FightPerform>(skillUid, skillCfgid);
  // Decided by the fragment that is open at creation: inside a talent or a trigger the performance
  // shows its effects without the skill itself.
  perform->IsSkillPerform =
      fightFragment() == FightFragment::None || fightFragment() == FightFragment::Normal;
  building_.emplace(skillUid, perform);
  waiting_.push_back(perform);
  return perform.get();
}

// An open performance just receives the event and stays open. Otherwise the new one must be filled
// before it is finished, because finishing may start it at once.
void FightModel::AddOrPlayAlone(std::string_view skillUid, int skillCfgid, std::string_view atkCell,
                                const std::function<void(FightPerform&)>& add, bool showsSkill) {
  if (FightPerform* open = Find(skillUid)) {
    add(*open);
    return;
  }
  // Cannot be null, since Find has just failed for this uid.
  FightPerform* alone = CreatePerform(skillUid, skillCfgid);
  add(*alone);
  // Can switch the flag off but not on: a state event inside a talent still plays without the
  // skill.
  if (!showsSkill) alone->IsSkillPerform = false;
  FinishBuildPerform(skillUid, atkCell);
  // Beside an older one that has just started: it may have waited for long.
  Singleton<FightController>::Ref().TryPlayFight();
}

void FightModel::AddEvent(const Protocol::AttributeEvent& event) {
  AddOrPlayAlone(
      event.skillid(), event.skcfgid(), event.atkcell(),
      [&](FightPerform& perform) { perform.AddRoleEvent(event); }, false);
}

void FightModel::AddEvent(const Protocol::StateEvent& event) {
  AddOrPlayAlone(
      event.skillid(), event.skcfgid(), "",
      [&](FightPerform& perform) { perform.AddEvent(std::make_shared<PVP::StateEventInfo>(event)); }, true);
}

void FightModel::AddEvent(const Protocol::CardGroupEvent& event) {
  AddOrPlayAlone(
      event.skuid(), 0, "",
      [&](FightPerform& perform) { perform.AddEvent(std::make_shared<PVP::CardEventInfo>(event)); }, true);
}

void FightModel::AddEvent(const Protocol::ReplaceCellEvent& event) {
  // Nothing to show; it only takes its turn.
  const auto info = std::make_shared<PVP::FrameEventInfo>();
  info->attribEvent = PVP::FrameEvent::ReplaceCell;
  info->SkillUid = event.skuid();
  AddOrPlayAlone(event.skuid(), 0, "", [&](FightPerform& perform) { perform.AddEvent(info); }, true);
}

void FightModel::FinishBuildPerform(std::string_view skillUid, std::string_view atkCell) {
  const auto found = building_.find(skillUid);
  if (found == building_.end()) {
    engine::LogWarning("FinishPerform can't find perform! Skilluid == {0}", skillUid);
    return;
  }
  found->second->AttackerUid = atkCell;
  // Without this step OnPlaying would return false on every frame, and the performance would never
  // leave playing_.
  found->second->Step = FightPerform::PerformStep::BuildCompleted;
  // Has to precede TryPlayFight, which refuses while building_ holds anything. If another use is
  // still open, nothing starts until that one is finished as well.
  building_.erase(found);
  Singleton<FightController>::Ref().TryPlayFight();
}

void FightModel::BeginDamage(std::string_view skillUid, int64_t damageUid) {
  FightPerform* perform = Find(skillUid);
  // Remembers that the package had to open its own performance, so that EndDamage knows it must
  // close it too. In a use that was open already, the skill's end does that.
  isSingleDamagePerform_ = !perform;
  if (!perform) perform = CreatePerform(skillUid, 0);
  perform->CreateOrGetBuildingSkillEffectPerform(damageUid);
}

void FightModel::EndDamage(std::string_view skillUid) {
  FightPerform* perform = Find(skillUid);
  if (!perform) {
    engine::LogWarning("No Perform Skilluid == '{0}'", skillUid);
    return;
  }
  perform->FinishBuildingSkillEffectPerform();
  // Reads the flag and resets it in one step, so it cannot carry over to the next package.
  if (!std::exchange(isSingleDamagePerform_, false)) return;
  FinishBuildPerform(skillUid, "");
  Singleton<FightController>::Ref().TryPlayFight();
}

void FightModel::FinishForgotten() {
  while (!building_.empty()) {
    // A copy, because the map entry that owns the key is erased during the call. Each pass removes
    // one entry, which ends the loop.
    const std::string skillUid = building_.begin()->first;
    engine::LogWarning("The end of the use {} never came", skillUid);
    FinishBuildPerform(skillUid, building_.begin()->second->AttackerUid);
  }
}

// --- playing them

void FightModel::PrepareToPlay() {
  if (waiting_.empty()) return;
  playing_.push_back(std::move(waiting_.front()));
  waiting_.pop_front();
  // Its counterpart is the PopState in the last stage of FightPerform::OnPlaying. With nothing
  // waiting, the early return leaves the scene's state alone.
  PVP::Stage::Scene().SetState(PVP::SceneState::FightShow, true);
}

bool FightModel::Play() {
  // One that is started by the last of them waits for the next frame. Any of them may also end the battle.
  for (size_t i = 0; i < playing_.size();) {
    // The copied pointer keeps the performance alive even if OnPlaying empties or regrows the
    // list.
    const PerformPtr perform = playing_[i];
    // Fixed before the call, as OnPlaying may append. If the second of two ends and starts a
    // third, the loop stops after the second.
    const bool last = i + 1 == playing_.size();
    const bool over = perform->OnPlaying();
    // The list was cleared or rebuilt during the call, so the index no longer means anything.
    // After a normal erase the next performance slides into index i, which is why i stays.
    if (i >= playing_.size() || playing_[i] != perform) break;
    if (over)
      playing_.erase(playing_.begin() + static_cast<std::ptrdiff_t>(i));
    else
      ++i;
    if (last) break;
  }
  return !playing_.empty();
}

void FightModel::Clear() {
  waiting_.clear();
  building_.clear();
  // playing_ is emptied before anything is disposed of, so code that runs during OnDispose already
  // finds nothing playing.
  for (const PerformPtr& perform : std::exchange(playing_, {})) perform->OnDispose();
  fragments_ = {FightFragment::None};
  mTrigger.clear();
  isSingleDamagePerform_ = false;
  ClearMsg();
}

}  // namespace Game
