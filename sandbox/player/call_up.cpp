/*
 * Keeps the bonds between players and those they have brought, from the request through the
 * counting of wins and the gifts to the end of their time. AskToJoin writes an APPLY record on
 * both sides; Answer turns both into AGREE or has Refuse remove them. FollowBonds refreshes names
 * and wins, and only then lets KeepEarned note gifts and EndBonds drop what is over. For people
 * who live here, passing time takes the place of battles and of consent, and only the player's
 * side is written. Handlers are registered by the static Answers and Follows objects beside them.
 */
#include <algorithm>
#include <string>

#include "model/people/callup_model.h"
#include "proto/proto_Request/FriendRequest.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/people/people.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

// Who has brought whom. Both sides of a bond keep a record of the other one; only people who live here keep
// none.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr int kHour = 60 * 60;
constexpr int kHoursToAWin = 3;     // of people
constexpr int kSecondsToAgree = 5;  // theirs, too
constexpr int kNamedYou = 200008;
constexpr int kMostFollowers = Game::CallupModel::MAX_FOLLOWER_COUNT;

// An application alone is no bond: it counts no wins and earns no gifts.
bool IsBound(const CallUpRole& role) {
  return role.bindstate() == AGREE || role.bindstate() == ISBINDING;
}

// The pointer leads into the saved list and must not be used after RemoveFollower. Even a search
// that finds nothing creates the call_up record.
CallUpRole* FindFollower(SavedAccount& account, int user) {
  for (CallUpRole& role : *account.mutable_call_up()->mutable_downroles())
    if (role.userid() == user) return &role;
  return nullptr;
}

void RemoveFollower(SavedAccount& account, int user) {
  auto& all = *account.mutable_call_up()->mutable_downroles();
  all.erase(
      std::remove_if(all.begin(), all.end(), [&](const CallUpRole& role) { return role.userid() == user; }),
      all.end());
}

// The same counter that a won battle raises in WalkOn.
int AllWins(const Player& player) {
  return player.newarena().winbattlecount();
}

/// Those of a follower count from the day on which he was brought.
int WinsOf(const Change& change, const CallUpRole& role, bool is_up) {
  const Accounts::Account* account = change.servers.accounts.Find(role.userid());
  if (!account || !IsBound(role)) return 0;
  // For the one who brought him, all wins count, without a starting point.
  if (is_up) return AllWins(*account->player);
  // One win for each full three hours: 7 hours after the bond it is 2.
  if (Accounts::IsPerson(role.userid())) return (change.Now() - role.bindtime()) / (kHoursToAWin * kHour);
  // Answer has noted wins_before when the bond was made. With 50 then and 58 now, 8 count.
  return AllWins(*account->player) - account->saved->wins_before();
}

void Refresh(Change& change, CallUpRole& role, bool is_up) {
  // The wording depends on the saved data of the one who keeps the record. When the account is not
  // found, the last known name stays.
  if (const Accounts::Account* account = change.servers.accounts.Find(role.userid()))
    role.set_username(Sayings::For(account->player->actinfo().nickname(), change.saved));
  role.set_winnum(WinsOf(change, role, is_up));
}

CallUpRole RoleOf(Change& change, int user, int state, bool is_up) {
  CallUpRole role;
  role.set_userid(user);
  // Making a record anew on agreement therefore restarts the time that EndBonds measures, and the
  // wins of people with it.
  role.set_bindtime(change.Now());
  role.set_bindstate(state);
  Refresh(change, role, is_up);
  return role;
}

/// On both sides: the follower is bound from now on.
response1959 Agreed(const CallUpRole& with, bool is_up) {
  response1959 news;
  news.set_userid(with.userid());
  news.set_bindstate(AGREE);
  *news.mutable_up() = with;
  // Seen from the receiver: true when `with` is the one who brought him. The follower is sent
  // true, the other side false.
  news.set_isup(is_up);
  return news;
}

// ---- People who live here ----

/// Somebody new asks each day, until there are enough. Who has been around for a while has brought two
/// already when he first looks.
void LetPeopleCome(Change& change) {
  constexpr int kEnough = 4, kStep = 5, kWinsOfAWhile = 10;
  const int today = change.servers.clock.Today(), me = change.player.actinfo().userid();
  // Must be read before the day is set below, which would make every visit look like a later one.
  const bool is_first = !change.saved.call_up_day();
  if (Accounts::IsPerson(me) || change.saved.call_up_day() == today) return;
  change.saved.set_call_up_day(today);
  auto& followers = *change.saved.mutable_call_up()->mutable_downroles();
  const auto come = [&](int number, int state, int wins) {
    const int person = PersonBy(me + number * kStep);
    // Nobody comes twice, and nobody comes who is already above this player.
    if (!change.servers.accounts.Find(person) || FindFollower(change.saved, person) ||
        change.saved.call_up().uproles().userid() == person)
      return;
    CallUpRole role = RoleOf(change, person, state, false);
    // The bond is dated back so that WinsOf arrives at the wanted number: 12 wins mean 36 hours
    // ago. RoleOf has counted from now, hence the second Refresh.
    role.set_bindtime(change.Now() - wins * kHoursToAWin * kHour);
    Refresh(change, role, false);
    *followers.Add() = role;
  };
  if (is_first && AllWins(change.player) >= kWinsOfAWhile) {
    come(0, AGREE, 12);
    come(1, AGREE, 4);
  }
  // Numbers 0 and 1 belong to the two above, so a first visit goes on with 2 and later ones with
  // the day. Those still waiting for an answer count towards the limit, too.
  if (followers.size() < kEnough) come(is_first ? 2 : today, APPLY, 0);
}

// ---- What the player does ----

int CountIn(const Change& change, const std::string& setting, size_t place) {
  const std::vector<int> numbers = Numbers(change.tables.Setting(setting));
  // A place beyond the list gives 0, which the loops over the gifts take as the end.
  return place < numbers.size() ? numbers[place] : 0;
}

bool IsEarned(const Change& change, int award) {
  const std::string condition = "CallUpCon" + std::to_string(award);
  // A condition of 2 and 10 wants two bound followers with at least 10 wins each. The wins are
  // those stored in the records, so these must have been refreshed before.
  const int needed = CountIn(change, condition, 0), wins = CountIn(change, condition, 1);
  const auto counts = [&](const CallUpRole& role) { return IsBound(role) && role.winnum() >= wins; };
  // Without the test for a positive number, a gift that has no condition would count as earned by
  // nobody.
  return needed > 0 && std::ranges::count_if(change.saved.call_up().downroles(), counts) >= needed;
}

int StateOf(const Change& change, int award) {
  const auto& earned = change.saved.call_up().awards();
  const auto found = std::ranges::find(earned, award, &CallUpAward::awardid);
  // Only gifts once earned have an entry; all others are reported as unfinished.
  return found == earned.end() ? CallUpAward::UNFINSHED : found->awardstate();
}

/// An earned gift waits, however long ago those who have earned it have gone.
void KeepEarned(Change& change) {
  // Gifts are numbered from 1 without gaps: the first number that has no setting ends the loop.
  for (int award = 1; CountIn(change, "CallUpAward" + std::to_string(award), 0); ++award) {
    if (StateOf(change, award) != CallUpAward::UNFINSHED || !IsEarned(change, award)) continue;
    CallUpAward& earned = *change.saved.mutable_call_up()->add_awards();
    earned.set_awardid(award);
    earned.set_awardstate(CallUpAward::FINSHED);
  }
}

/// His client has closed the call-up: he could answer nobody.
bool HasAllGifts(const Change& change) {
  int award = 1;
  while (StateOf(change, award) == CallUpAward::COLLECTED) ++award;
  // Stops at the first gift not collected. With three gifts, all collected, that is number 4,
  // which has no setting; with the second still open it is 2, which has one.
  return !CountIn(change, "CallUpAward" + std::to_string(award), 0);
}

void TellAllBonds(Change& change, const request1956&) {
  // Goes first, so that whoever comes today is already in the reply.
  LetPeopleCome(change);
  const CallUp& bonds = change.saved.call_up();
  response1956 reply;
  if (bonds.has_uproles()) *reply.mutable_up() = bonds.uproles();
  *reply.mutable_downs() = bonds.downroles();
  for (int award = 1; CountIn(change, "CallUpAward" + std::to_string(award), 0); ++award) {
    CallUpAward& told = *reply.add_callupawards();
    told.set_awardid(award);
    told.set_awardstate(StateOf(change, award));
  }
  change.Reply(reply);
}
const Answers kTellAllBonds(1956, TellAllBonds);

/// Without a reply the client knows that it has come to nothing.
void TellWhyNot(Change& change, response1960::MsgKey why, const std::string& whom = {}) {
  response1960 push;
  push.set_msgkey(why);
  push.set_msgparams(whom);
  change.Push(1960, push);
}

void AskToJoin(Change& change, const request1957& request) {
  const int me = change.player.actinfo().userid(), up = request.upuserid();
  const Accounts::Account* account = change.servers.accounts.Find(up);
  // Nobody can follow himself or an account that does not exist.
  if (!account || up == me) return TellWhyNot(change, response1960::IS_ERROR_USERID);
  CallUp& bonds = *change.saved.mutable_call_up();
  if (FindFollower(change.saved, up)) return change.Fail(kNamedYou);  // IS_BIND would show him nothing
  // An application still unanswered blocks a second one as well, until it is refused or runs out.
  if (bonds.uproles().userid()) return TellWhyNot(change, response1960::IS_BIND);
  if (!Accounts::IsPerson(up)) {
    Change& other = change.Of(up);
    // The limit counts all records, including applicants who wait.
    if (other.saved.call_up().downroles_size() >= kMostFollowers || HasAllGifts(other))
      return TellWhyNot(change, response1960::UPLINE_ISHAVE_MAX, account->player->actinfo().nickname());
    response1957 news;
    *news.mutable_up() = *other.saved.mutable_call_up()->add_downroles() = RoleOf(other, me, APPLY, false);
    other.Push(1957, news);
  }
  response1957 reply;
  reply.set_isup(true);
  *reply.mutable_up() = *bonds.mutable_uproles() = RoleOf(change, up, APPLY, true);
  change.Reply(reply);
  // Half a second more than needed, so that the test in FollowBonds holds by then. The call makes
  // a Change of its own from the id, for it runs after this request is done.
  if (Accounts::IsPerson(up))
    change.servers.clock.Later(kSecondsToAgree + 0.5f, [&servers = change.servers, me] {
      Change::Make(servers, me, [](Change&) {});  // FollowBonds sees that it is time
    });
}
const Answers kAskToJoin(1957, AskToJoin);

/// Him who has asked to join this player; none when he lives here, or has gone elsewhere meanwhile.
Change* WhoWaits(Change& change, int user) {
  Change* other = Accounts::IsPerson(user) ? nullptr : &change.Of(user);
  return other && other->saved.call_up().uproles().userid() == change.player.actinfo().userid() ? other
                                                                                                : nullptr;
}

void Refuse(Change& change, int user) {
  // The own record goes in any case; the other side is touched only if it still points here.
  // Clearing it there lets him ask somebody else.
  RemoveFollower(change.saved, user);
  Change* other = WhoWaits(change, user);
  if (!other) return;
  other->saved.mutable_call_up()->clear_uproles();
  response1959 news;
  news.set_userid(change.player.actinfo().userid());
  news.set_bindstate(REFUSE);
  news.set_isup(true);
  other->Push(1959, news);
}

void Collect(Change& change, const request1958& request) {
  const int award = request.awardid();
  // Lets through neither gifts not yet earned nor those already taken, so each is given once.
  if (StateOf(change, award) != CallUpAward::FINSHED) return change.Fail(kStale);
  // The entry is there: StateOf could not have said FINSHED otherwise.
  std::ranges::find(*change.saved.mutable_call_up()->mutable_awards(), award, &CallUpAward::awardid)
      ->set_awardstate(CallUpAward::COLLECTED);
  response1958 reply;
  reply.set_awardid(award);
  *reply.mutable_items() = change.GiveAward(CountIn(change, "CallUpAward" + std::to_string(award), 0));
  change.MustHear(reply.items());
  change.Reply(reply);
  if (!HasAllGifts(change)) return;  // else he can answer nobody any more
  // A copy, because Refuse removes entries from the saved list while the loop runs.
  const auto followers = change.saved.call_up().downroles();
  for (const CallUpRole& role : followers)
    if (role.bindstate() == APPLY) Refuse(change, role.userid());
}
const Answers kCollect(1958, Collect);

void Answer(Change& change, const request1959& request) {
  const int me = change.player.actinfo().userid(), user = request.userid();
  CallUpRole* follower = FindFollower(change.saved, user);
  // Only an open application can be answered; a second answer finds AGREE or nothing.
  if (!follower || follower->bindstate() != APPLY) return change.Fail(kStale);
  if (request.operation() == request1959::AGREE) {
    Change* other = WhoWaits(change, user);
    // Must come before RoleOf, which already subtracts it. A follower with 50 wins thus starts at
    // 0 and not at 50.
    if (other) other->saved.set_wins_before(AllWins(other->player));
    *follower = RoleOf(change, user, AGREE, false);
    change.Reply(Agreed(*follower, false));
    if (!other) return;
    CallUpRole& up = *other->saved.mutable_call_up()->mutable_uproles();
    // Made from the other one's Change, so that the name and the wins in it are those his side is
    // to see.
    up = RoleOf(*other, me, AGREE, true);
    other->Push(1959, Agreed(up, true));
    return;
  }
  response1959 reply;
  reply.set_userid(user);
  reply.set_bindstate(REFUSE);
  change.Reply(reply);
  // Removes the record that `follower` points to, which must not be used from here on.
  Refuse(change, user);
}
const Answers kAnswer(1959, Answer);

// ---- What time does ----

void EndBonds(Change& change, CallUp& bonds) {
  const int lasts = CountIn(change, "CallUpTimeLimit", 0) * Clock::kDay;
  // The state is not asked, so applications run out like bonds. With a limit of 30 days, a record
  // ends 30 days after its bindtime.
  const auto is_over = [&](const CallUpRole& role) { return role.bindtime() + lasts <= change.Now(); };
  response1962 ends;
  if (bonds.has_uproles() && is_over(bonds.uproles())) {
    UnBindUpRole& end = *ends.add_unbinds();
    end.set_isup(true);
    end.set_userid(bonds.uproles().userid());
    bonds.clear_uproles();
  }
  // First the ids are gathered, then removed: erasing within this loop would shift the list under
  // it.
  for (const CallUpRole& role : bonds.downroles())
    if (is_over(role)) ends.add_unbinds()->set_userid(role.userid());
  for (const UnBindUpRole& end : ends.unbinds())
    if (!end.isup()) RemoveFollower(change.saved, end.userid());
  if (!ends.unbinds().empty()) change.Push(1962, ends);
}

/// The other one's record of this player is behind: he shall hear the news.
void WakeOther(Change& change, const CallUpRole& role, bool is_up) {
  const int me = change.player.actinfo().userid();
  const Accounts::Account* account = change.servers.accounts.Find(role.userid());
  if (!account || Accounts::IsPerson(role.userid()) || !IsBound(role)) return;
  // The matching record lies on the opposite side: for the one who brought this player, it is
  // among his followers.
  const CallUpRole* mine = is_up ? FindFollower(*account->saved, me) : &account->saved->call_up().uproles();
  if (!mine || mine->userid() != me || !IsBound(*mine)) return;
  // A record that already agrees wakes nobody. Without this test, the two sides would wake each
  // other for ever.
  if (mine->winnum() == WinsOf(change, *mine, !is_up) &&
      mine->username() == Sayings::For(change.player.actinfo().nickname(), *account->saved))
    return;
  // The other account gets a Change of its own, put off until later instead of being nested in
  // this one.
  change.servers.clock.Later(
      0, [&servers = change.servers, user = role.userid()] { Change::Make(servers, user, [](Change&) {}); });
}

void FollowBonds(Change& change) {
  if (!change.saved.has_call_up()) return;
  CallUp& bonds = *change.saved.mutable_call_up();
  const auto look = [&](CallUpRole& role, bool is_up) {
    // A copy from before Refresh, to tell whether there is any news worth a push.
    const CallUpRole known = role;
    Refresh(change, role, is_up);
    WakeOther(change, role, is_up);
    if (role.winnum() == known.winnum() && role.username() == known.username()) return;
    response1961 news;
    news.set_userid(role.userid());
    news.set_winnum(role.winnum());
    news.set_name(role.username());
    change.Push(1961, news);
  };
  for (CallUpRole& role : *bonds.mutable_downroles()) look(role, false);
  // Follows the refresh, whose wins it needs, and precedes EndBonds, so that a follower whose time
  // is up today still counts for a gift.
  KeepEarned(change);
  EndBonds(change, bonds);
  // Asked only now, because EndBonds may have cleared the record.
  if (!bonds.has_uproles()) return;
  CallUpRole& up = *bonds.mutable_uproles();
  // People never answer by themselves: once their five seconds have passed, the next look at the
  // bonds agrees for them.
  if (Accounts::IsPerson(up.userid()) && up.bindstate() == APPLY &&
      change.Now() >= up.bindtime() + kSecondsToAgree) {
    up = RoleOf(change, up.userid(), AGREE, true);
    change.Push(1959, Agreed(up, true));
  }
  look(up, true);
}
const Follows kFollowBonds(FollowBonds);

}  // namespace
}  // namespace sandbox
