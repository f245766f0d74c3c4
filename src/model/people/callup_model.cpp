/*
 * Holds the player's call-up ties, one role above in Follow and a list below in Followers, and the
 * awards these earn. Parse fills all three at once, the add, update and remove methods then change
 * single roles, and logout empties everything. Whether an award is finished is worked out from
 * Followers at each question, so changes to the roles need no second step to refresh the awards.
 */
#include "model/people/callup_model.h"

#include <algorithm>

#include "config/load_config_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtStart<CallupModel> kStartCallupModel("CallupModel");
static const AtLogout kForgetCallupModel("CallupModel", [] { Singleton<CallupModel>::Ref().Clear(); });

// A bindstate outside 0 to 3 is pulled to the nearer end, so 7 becomes 3 and the cast stays within
// the known range.
CallupModel::CallUpRole::CallUpRole(const Protocol::CallUpRole& record)
    : userId(record.userid()),
      userName(record.username()),
      winNum(record.winnum()),
      bindTime(record.bindtime()),
      bindState(static_cast<BindState>(std::clamp(record.bindstate(), 0, 3))) {}

void CallupModel::Parse(const Protocol::CallUpRole& up, const Roles& downs,
                        const CallUpAwards& callupAwards) {
  Follow = CallUpRole(up);
  Followers = std::vector<CallUpRole>(downs.begin(), downs.end());
  Awards.clear();
  for (const Protocol::CallUpAward& record : callupAwards) {
    CallUpAward& award = Awards.emplace_back();
    const std::string number = std::to_string(record.awardid());
    award.AwardIndexId = record.awardid();
    award.AwardId = LoadConfigMgr::GetGlobalInt("CallUpAward" + number);
    award.stored = static_cast<AwardState>(std::clamp(record.awardstate(), 0, 2));
    // The first number is how many followers are needed, the second how many wins each must have:
    // 2 and 5 ask for two bound followers with at least 5 wins. With fewer than two numbers both
    // fields keep their defaults.
    if (const std::vector<int> condition = LoadConfigMgr::GetGlobalInts("CallUpCon" + number);
        condition.size() > 1) {
      award.Num = condition[0];
      award.WinNum = condition[1];
    }
  }
}

void CallupModel::Clear() {
  Follow = {};
  Followers.clear();
  Awards.clear();
}

// A follower already listed is overwritten, even when the list is full, so no userId is added
// twice; a new one beyond MAX_FOLLOWER_COUNT is dropped.
void CallupModel::AddCallup(bool isUp, const CallUpRole& callup) {
  if (isUp || std::ranges::count(Followers, callup.userId, &CallUpRole::userId))
    UpdateCallup(isUp, callup.userId, callup);
  else if (Followers.size() < MAX_FOLLOWER_COUNT)
    Followers.push_back(callup);
}

void CallupModel::UpdateCallup(bool isUp, int userId, const CallUpRole& callup) {
  if (isUp) {
    Follow = callup;
  } else if (const auto known = std::ranges::find(Followers, userId, &CallUpRole::userId);
             known != Followers.end()) {
    *known = callup;
  }
}

void CallupModel::UpdateCallup(int userId, int winNum, const std::string& name) {
  const auto update = [&](CallUpRole& role) {
    if (role.userId != userId) return;
    role.winNum = winNum;
    role.userName = name;
  };
  update(Follow);
  std::ranges::for_each(Followers, update);
}

void CallupModel::RemoveCallup(bool isUp, int userId) {
  if (isUp)
    Follow = {};
  else
    std::erase_if(Followers, [userId](const CallUpRole& role) { return role.userId == userId; });
}

void CallupModel::RemoveCallup(const UnBinds& unbinds) {
  for (const Protocol::UnBindUpRole& one : unbinds) RemoveCallup(one.isup(), one.userid());
}

void CallupModel::UpdateAwardState(int awardIndexId) {
  const auto award = std::ranges::find(Awards, awardIndexId, &CallUpAward::AwardIndexId);
  if (award != Awards.end()) award->stored = AwardState::COLLECTED;
}

// A stored state other than UNFINSHED wins over the count. The check for empty Followers matters
// for a Num of 0, which a count of 0 would otherwise meet.
CallupModel::AwardState CallupModel::StateOf(const CallUpAward& award) const {
  if (award.stored != AwardState::UNFINSHED) return award.stored;
  const bool is_done = !Followers.empty() && GetCompletedAwardTaskNum(award.WinNum) >= award.Num;
  return is_done ? AwardState::FINSHED : AwardState::UNFINSHED;
}

int CallupModel::GetCompletedAwardTaskNum(int winNum) const {
  return static_cast<int>(std::ranges::count_if(
      Followers, [winNum](const CallUpRole& role) { return role.IsBound() && role.winNum >= winNum; }));
}

// True while at least one award is not collected, finished or not; false without awards.
bool CallupModel::IsAwardsCollectable() const {
  return std::ranges::any_of(
      Awards, [this](const CallUpAward& one) { return StateOf(one) != AwardState::COLLECTED; });
}

bool CallupModel::HasUncollectedAward() const {
  return std::ranges::any_of(Awards,
                             [this](const CallUpAward& one) { return StateOf(one) == AwardState::FINSHED; });
}

// Gives 0 or 1, not a sum. Once all awards are collected, open applications no longer count
// either.
int CallupModel::GetRedPointNum() const {
  if (!LoadConfigMgr::GetGlobalInt("CallUpSwitch") || !IsAwardsCollectable()) return 0;
  return HasUncollectedAward() || std::ranges::count(Followers, BindState::Apply, &CallUpRole::bindState) > 0;
}

}  // namespace Game
