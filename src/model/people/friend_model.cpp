/*
 * Keeps friends, recent opponents and applicants together in one vector, in which each entry
 * carries its kind. The login reply fills it; later Meet, AppendOne, UpdateFriend and the setters
 * change it. What adds an entry or alters something the order depends on ends with Sort, after
 * RemoveRepeated where a kind may have doubled. The queries scan the vector from the top, and the
 * pointers they give out lead into it, so they hold only until the list changes next.
 */
#include "model/people/friend_model.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <utility>

#include "config/load_config_mgr.h"
#include "engine/services/settings.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/text_order.h"
#include "foundation/time_tools.h"
#include "foundation/utility.h"
#include "model/battles/battle_names.h"
#include "model/cards/collecting_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kFriends("FriendModel.InitAddFriend", [](const Protocol::response1002& reply) {
  const Protocol::Player& player = reply.pyr();
  Singleton<FriendModel>::Ref().InitAddFriend(player.friends(), player.recentopponents(),
                                              player.applyfriends());
});
// Only the choice of battle is reset at logout; the list itself stays until InitAddFriend clears
// it at the next login.
static const AtLogout kForgetFriendModel("FriendModel",
                                         [] { Singleton<FriendModel>::Ref().chooseBattleType = 1; });

// ---------------------------------------------------------------- one of them

void FriendModel::Friend::SetAvatar(const std::string& avatar) {
  // UpdateFriend relies on this: an update without an avatar leaves the known one and its two ids
  // in place.
  if (avatar.empty()) return;
  avatar_ = avatar;
  CollectingModel::ParseAvatar(avatar, avatarID, avatarFrameID);
}

// The smaller value stands higher: applicants 100, marked and here 200, friends who are here 300,
// recent opponents 400, marked but away 500, friends who are away 600, others 700. The mark is
// tested first, so a marked applicant gets 200 or 500 instead of 100.
void FriendModel::Friend::makeSortValue() {
  const bool is_here = status != 0;
  if (attention)
    sortValue = is_here ? 200 : 500;
  else if (fty == EnumFriendType::Apply)
    sortValue = 100;
  else if (fty == EnumFriendType::Friend)
    sortValue = is_here ? 300 : 600;
  else
    sortValue = fty == EnumFriendType::Recent ? 400 : 700;
}

// Leaves `fty` at 0, which is none of the kinds; whoever stores the entry has to set it, as
// InitAddFriend and AppendOne do.
FriendModel::Friend FriendModel::ParseFriend(const Protocol::Friend& record) {
  Friend one;
  one.friendID = record.friendid();
  one.SetAvatar(record.avatarid());
  one.name = record.name();
  // Derived from the name and used by Sort, so it has to be renewed wherever the name changes.
  one.namePinYin = PinyinTools::GetFirstPinyin(one.name);
  one.lv = record.lv();
  one.sign = record.sign();
  one.offlineTime = record.offlinetime();
  one.applyFriendTime = record.applyfriendtime();
  one.addFriendTime = record.addfriendtime();
  one.fightTime = record.fighttime();
  one.status = record.status();
  one.arenaRank = record.arenarank();
  one.stars = record.stars();
  one.score = record.score();
  one.attention = record.attention();
  one.friendCount = record.friendcount();
  one.activeState = record.activestate() > 0;
  return one;
}

// ---------------------------------------------------------------- the list

void FriendModel::InitAddFriend(const Friends& friends, const Friends& recentOpponents,
                                const Friends& applyFriends) {
  MaxFriendNum = LoadConfigMgr::GetGlobalInt("friendMaxNumber");
  MaxFriendReceiveGold = LoadConfigMgr::GetGlobalInt("friendMaxReceiveGold");
  friends_.clear();
  for (const auto& [fty, list] : {std::pair(EnumFriendType::Friend, &friends),
                                  {EnumFriendType::Recent, &recentOpponents},
                                  {EnumFriendType::Apply, &applyFriends}})
    for (const Protocol::Friend& record : *list) friends_.emplace_back(ParseFriend(record)).fty = fty;
  // Once after all three lists are in; going through AppendOne would sort again for each record.
  RemoveRepeated();
  Sort();
}

// An entry of the same id and kind is not replaced but joined by a second one, which is why Meet
// clears the id first. A recent opponent who is already an applicant is dropped again at once.
void FriendModel::AppendOne(EnumFriendType fty, Friend one) {
  one.fty = fty;
  friends_.push_back(std::move(one));
  RemoveRepeated();
  Sort();
}

/// Who wants to be a friend is not shown as a recent rival, too.
void FriendModel::RemoveRepeated() {
  // Applicants are gathered in a pass of their own because a recent entry may stand before the
  // application. If 7 is both Recent and Apply, only Apply stays; entries of the kind Friend are
  // not touched.
  std::set<int> applicants;
  for (const Friend& one : friends_)
    if (one.fty == EnumFriendType::Apply) applicants.insert(one.friendID);
  std::erase_if(friends_, [&](const Friend& one) {
    return one.fty == EnumFriendType::Recent && applicants.contains(one.friendID);
  });
}

// Works out each sort value afresh, so callers just change the status, the mark or the kind and
// then call this.
void FriendModel::Sort() {
  for (Friend& one : friends_) one.makeSortValue();
  // -1 stands for everybody who is not an absent friend, so that the time of leaving counts only
  // among those.
  const auto left_when = [](const Friend& one) {
    return one.fty == EnumFriendType::Friend && one.status == 0 ? one.offlineTime : -1;
  };
  std::ranges::sort(friends_, [&](const Friend& a, const Friend& b) {
    if (a.sortValue != b.sortValue) return a.sortValue < b.sortValue;
    const int a_left = left_when(a), b_left = left_when(b);
    if (a_left != b_left)
      return a_left > b_left;  // friends who are away come first, the last to leave on top
    // Initials decide only when both are -1. Two friends who left in the same second count as
    // equal, and as this sort isn't stable, their order is then open.
    return a_left < 0 && CompareTexts(a.namePinYin, b.namePinYin) < 0;
  });
}

// Erasing keeps the order of the rest, so no new sort is needed; the same goes for RemoveById.
int FriendModel::Remove(EnumFriendType fty, int id) {
  return static_cast<int>(
      std::erase_if(friends_, [&](const Friend& one) { return one.fty == fty && one.friendID == id; }));
}

int FriendModel::RemoveById(int id) {
  return static_cast<int>(std::erase_if(friends_, [id](const Friend& one) { return one.friendID == id; }));
}

// Starts from a copy of the known entry, so what is not taken over below, such as the kind, the
// score, the friend count and the times of applying and adding, survives the update.
FriendModel::Friend FriendModel::UpdateFriend(const Friend& one) {
  Friend* const known = Entry(one.friendID);
  Friend newer = known ? *known : Friend();
  newer.friendID = one.friendID;
  newer.lv = one.lv;
  // Has to come before the name is overwritten, or the two would always be equal and the initials
  // would go stale.
  if (newer.name != one.name) newer.namePinYin = PinyinTools::GetFirstPinyin(one.name);
  newer.name = one.name;
  newer.sign = one.sign;
  newer.status = one.status;
  newer.offlineTime = one.offlineTime;
  newer.SetAvatar(one.avatar());
  if (one.arenaRank != kNoRank) newer.arenaRank = one.arenaRank;
  newer.stars = one.stars;
  newer.attention = one.attention;
  newer.activeState = one.activeState;
  if (!known) return newer;
  *known = newer;
  RemoveRepeated();
  Sort();
  // The copy is returned and not `*known`, because after the erasing and sorting that pointer may
  // lead to somebody else's entry.
  return newer;
}

// Compares the list with the follow status in the record. With status 2 and no friend entry he is
// added, with another status and a friend entry he is removed; both give true. Otherwise his entry
// is only refreshed, which for a stranger stores nothing, and the result is false.
bool FriendModel::Meet(const Protocol::Friend& record) {
  constexpr int kBothFollow = 2;
  const int id = record.friendid();
  // Both have to be settled before the list is changed below, since the result compares before and
  // after.
  const bool was_friend = Find(EnumFriendType::Friend, id), is_friend = record.followstat() == kBothFollow;
  if (is_friend && !was_friend) {
    RemoveById(id);  // whatever he was before: what he does is told to one entry
    AppendOne(EnumFriendType::Friend, ParseFriend(record));
  } else if (!is_friend && was_friend) {
    Remove(EnumFriendType::Friend, id);
  } else {
    UpdateFriend(ParseFriend(record));
  }
  return was_friend != is_friend;
}

// The first entry with this id, whatever its kind. The pointer is good only until the next append,
// erase or sort.
FriendModel::Friend* FriendModel::Entry(int id) {
  const auto found = std::ranges::find(friends_, id, &Friend::friendID);
  return found == friends_.end() ? nullptr : &*found;
}

bool FriendModel::SetState(int id, int status) {
  Friend* const one = Entry(id);
  if (!one) return false;
  // Only the step from here to away sets the time. A second report of 0 keeps the earlier one, so
  // his place among the absent friends doesn't move.
  if (one->status && !status)
    one->offlineTime = static_cast<int>(Singleton<TimeTools>::Ref().GetServerTime());
  one->status = status;
  // From here on `one` may point to another player, so the entry must be finished before.
  Sort();
  return true;
}

bool FriendModel::SetName(int id, const std::string& name) {
  Friend* const one = Entry(id);
  if (!one) return false;
  one->name = name;
  one->namePinYin = PinyinTools::GetFirstPinyin(name);
  Sort();
  return true;
}

// No sort here, as the order doesn't depend on the avatar.
bool FriendModel::SetAvatar(int id, const std::string& avatar) {
  Friend* const one = Entry(id);
  if (one) one->SetAvatar(avatar);
  return one;
}

// Copies in the order of the list, so the result stays usable when the list changes.
std::vector<FriendModel::Friend> FriendModel::FindByTy(EnumFriendType fty) const {
  std::vector<Friend> found;
  std::ranges::copy_if(friends_, std::back_inserter(found),
                       [fty](const Friend& one) { return one.fty == fty; });
  return found;
}

const FriendModel::Friend* FriendModel::FindById(int id) const {
  const auto found = std::ranges::find(friends_, id, &Friend::friendID);
  return found == friends_.end() ? nullptr : &*found;
}

const FriendModel::Friend* FriendModel::Find(EnumFriendType fty, int id) const {
  const auto found =
      std::ranges::find_if(friends_, [&](const Friend& one) { return one.fty == fty && one.friendID == id; });
  return found == friends_.end() ? nullptr : &*found;
}

int FriendModel::GetAllFriendNum() const {
  return static_cast<int>(std::ranges::count(friends_, EnumFriendType::Friend, &Friend::fty));
}

int FriendModel::GetOnlineFriendNum() const {
  return static_cast<int>(std::ranges::count_if(
      friends_, [](const Friend& one) { return one.fty == EnumFriendType::Friend && one.status > 0; }));
}

// The comparison makes this 0 or 1, however many applicants there are.
int FriendModel::GetRedPointNum() const {
  return std::ranges::count(friends_, EnumFriendType::Apply, &Friend::fty) > 0;
}

bool FriendModel::MayBecomeFriend(int rival) const {
  const int most = LoadConfigMgr::GetGlobalInt("friendMaxNumber");
  const int enough = LoadConfigMgr::GetGlobalInt("friendRecommendation");
  // The lower of the two limits counts: with a recommendation limit of 20 and a maximum of 100,
  // the question stops once the player has 20 friends.
  if (engine::Settings::GetInt(NeverAskKey()) || GetAllFriendNum() >= std::min(enough, most)) return false;
  const Friend* known = FindById(rival);
  // A stranger gives false, as his number of friends is known only from an entry in the list.
  return known && known->friendCount < most && !Find(EnumFriendType::Friend, rival);
}

std::string FriendModel::NeverAskKey() {
  // The user id is part of the key, so accounts that share a device keep separate answers.
  return fmt::format("{}_{}", BattleResultRequestFriendKey, Singleton<PlayerModel>::Ref().AccountInfo.userId);
}

std::string FriendModel::GetBattleName() const {
  const auto type = static_cast<PVP::BattleType>(chooseBattleType);
  // Relies on the order of the enum: every kind from UnlimitVs upwards counts as a battle with a
  // friend. For other kinds the name is empty.
  const bool is_with_friend = type == PVP::BattleType::PVPFriend || type >= PVP::BattleType::UnlimitVs;
  return is_with_friend ? NameOf(type) : std::string();
}

int64_t FriendModel::SecondsToNextFight() const {
  const int64_t passed = TimeTools::CreateCurTime() - LastFightTime;
  // With a wait of 30 seconds, 12 passed leave 18, and 30 or more leave 0. Without the first test,
  // -100 passed would make the player wait 130.
  return passed < 0 || passed >= FightTimeCD ? 0 : FightTimeCD - passed;  // below 0: the clock was set back
}

}  // namespace Game
