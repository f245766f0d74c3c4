#pragma once

#include <deque>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/fight_perform.h"

namespace google::protobuf {
class Any;
}

namespace Game {

enum class FightFragment { None, Talent, Normal, Trigger };

/// The events that wait to be applied, and the performances that they become: `Singleton<FightModel>`.
/// FightController drives it.
class FightModel {
 public:
  FightModel();
  ~FightModel();

  // Events, the oldest first.
  void EnqueueFrameMsg(const google::protobuf::Any& msg);
  google::protobuf::Any DequeueFrameMsg();
  bool HasFrameMsg() const { return !FrameMsgList.empty(); }
  void ClearMsg();
  /// Whom this use of a skill hurts or helps, as far as it has been told; each once.
  std::vector<PVP::RolePtr> DefendersOf(std::string_view skillUid) const;

  // What the events that come belong to.
  void PushFightFrament(FightFragment fragment) { fragments_.push_back(fragment); }
  /// None stays: it is what lies below all fragments.
  FightFragment PopFightFrament();
  FightFragment fightFragment() const { return fragments_.back(); }

  // Performances, by the use of a skill. Events of a use that is not open become one of their own.
  /// None when it is open already.
  FightPerform* CreatePerform(std::string_view skillUid, int skillCfgid);
  void AddEvent(const Protocol::AttributeEvent& event);
  void AddEvent(const Protocol::StateEvent& event);
  void AddEvent(const Protocol::CardGroupEvent& event);
  void AddEvent(const Protocol::ReplaceCellEvent& event);
  void FinishBuildPerform(std::string_view skillUid, std::string_view atkCell);
  /// A package: what comes until its end is one hit.
  void BeginDamage(std::string_view skillUid, int64_t damageUid);
  void EndDamage(std::string_view skillUid);

  bool HasBuildingPerform() const { return !building_.empty(); }
  /// A turn begins, and the end of a use never came: it would hold up everything after it.
  void FinishForgotten();
  /// Starts the oldest that waits.
  void PrepareToPlay();
  /// One frame of all that play. True while any does.
  bool Play();
  bool IsPlaying() const { return !playing_.empty(); }

  void Clear();

  std::string mTrigger;  // the open one

 private:
  using PerformPtr = std::shared_ptr<FightPerform>;
  FightPerform* Find(std::string_view skillUid);
  /// `add` to the open performance, or to one that is complete with it.
  void AddOrPlayAlone(std::string_view skillUid, int skillCfgid, std::string_view atkCell,
                      const std::function<void(FightPerform&)>& add, bool showsSkill);

  std::deque<google::protobuf::Any> FrameMsgList;
  std::vector<FightFragment> fragments_{FightFragment::None};
  std::map<std::string, PerformPtr, std::less<>> building_;
  std::deque<PerformPtr> waiting_;   // in the order in which they were opened, the open ones too
  std::vector<PerformPtr> playing_;  // in the order of their start
  bool isSingleDamagePerform_ = false;
};

}  // namespace Game
