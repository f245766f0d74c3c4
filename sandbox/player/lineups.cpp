/*
 * Answers four requests: 1201 saves a lineup, while 1620, 1621 and 1622 learn, put on and forget a
 * talent. A talent shows in two places, as a state of the hero and as an id in members of lineups.
 * Saving a lineup brings the heroes' states in line with it, and forgetting a talent takes it out
 * of the lineups; putting one on changes the hero alone. `Asked` finds hero and talent for the
 * three talent requests.
 */
#include <algorithm>
#include <set>
#include <string>

#include "config/hero_tables.h"
#include "foundation/utility.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/LineupRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/LineupResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/player/start_player.h"
#include "sandbox/tables.h"

// Lineups, and the talents that heroes learn for them.

namespace sandbox {
namespace {

using namespace Protocol;

// `kLocked` has to stay 0 and the lowest: career.cpp counts states above 0 as talents he has.
enum TalentState { kLocked, kLearned, kInUse };

// Looks by the hero's id in the tables and passes over roles whose state isn't 0. Lineups name a
// hero by `roleuid` instead.
Role* HeroOf(Player& player, int hero) {
  for (Role& role : *player.mutable_roles())
    if (role.rolecfgid() == hero && role.rolestate() == 0) return &role;
  return nullptr;
}

/// None while he has never learned it.
Talent* TalentOf(Role& hero, int id) {
  for (Talent& talent : *hero.mutable_talents())
    if (talent.talentid() == id) return &talent;
  return nullptr;
}

/// Four heroes of four classes with four pieces of equipment, and two items: all his own.
bool IsWhole(const Lineup& lineup, Player& player, const Tables& tables) {
  if (lineup.members_size() != kHeroPlaces || lineup.itemsid_size() != kItemPlaces) return false;
  // These sets catch what is there twice: `insert` tells false for a second hero of a class, or
  // for equipment or an item already used.
  std::set<int> classes, equipment, items;
  for (const LineupMember& member : lineup.members()) {
    const auto role = std::ranges::find_if(*player.mutable_roles(), [&](const Role& one) {
      return one.roleuid() == member.roleuid() && one.rolestate() == 0;
    });
    if (role == player.mutable_roles()->end()) return false;
    const auto* hero = tables.Row<Game::Cfg_Hero_JsonReader>(role->rolecfgid());
    if (!hero || !classes.insert(hero->heroType).second) return false;
    // Talent 0 means that the hero wears none, which is allowed.
    if (member.talentid()) {
      const Talent* talent = TalentOf(*role, member.talentid());
      if (!talent || talent->state() == kLocked) return false;
    }
    const auto is_it = [&](const Equip& owned) { return owned.equipid() == member.equipid(); };
    if (std::ranges::none_of(player.equips(), is_it) || !equipment.insert(member.equipid()).second)
      return false;
  }
  for (const int item : lineup.itemsid()) {
    // One in the bag is enough, and the same item can't fill both places even if he has two.
    const auto is_it = [&](const BagItem& stack) { return stack.itemid() == item && stack.itemnum() > 0; };
    if (KindOf(tables, item) != kItemCard || std::ranges::none_of(player.bagitems(), is_it) ||
        !items.insert(item).second)
      return false;
  }
  return true;
}

/// From now on this talent is his, 0: none. He wears it whenever he joins a lineup.
void Wear(Role& hero, int id) {
  // Leaves at most one talent in use. It doesn't look whether the chosen one is locked, so callers
  // must have checked that.
  for (Talent& talent : *hero.mutable_talents())
    if (talent.talentid() == id)
      talent.set_state(kInUse);
    else if (talent.state() == kInUse)
      talent.set_state(kLearned);
}

/// What heroes wear in the lineup that is saved stays theirs after an evening off.
void WearAsIn(Change& change, const Lineup& before, const Lineup& now) {
  // Needs a lineup that `IsWhole` has accepted: each hero is taken to be found, and a talent to be
  // learned.
  for (const LineupMember& member : now.members()) {
    Role& hero = *std::ranges::find(*change.player.mutable_roles(), member.roleuid(), &Role::roleuid);
    const auto was = std::ranges::find(before.members(), member.roleuid(), &LineupMember::roleuid);
    const bool has_taken_off = was != before.members().end() && was->talentid();
    const Talent* talent = TalentOf(hero, member.talentid());
    // Skips heroes for whom nothing changes. With a talent, that is when it is in use already.
    // Without one, it is when the old lineup had none for him either, or didn't have him: he keeps
    // what he wears. If he had talent 7 there and has 0 now, it is taken off.
    if (talent ? talent->state() == kInUse : !has_taken_off) continue;
    Wear(hero, member.talentid());
    response1621 news;
    news.set_rolecfgid(hero.rolecfgid());
    // `talent` points into the hero, so after `Wear` it shows the new state. Without it the news
    // says that he wears none.
    if (talent) *news.mutable_talent() = *talent;
    change.Push(1621, news);
  }
}

void Save(Change& change, const request1201& request) {
  const Lineup& wanted = request.linedata();
  // Ids start at 0, so the number of lineups he may have is itself no valid id.
  const int most = change.player.active().pstate() ? kLineups : kFreeLineups;
  if (wanted.itype() != kOrdinary || wanted.lineupid() < 0 || wanted.lineupid() >= most)
    return change.Fail(kGone);
  if (!IsWhole(wanted, change.player, change.tables)) return change.Fail(kNotComplete);
  if (Game::Utility::CalculatePlaces(wanted.name()) > change.tables.Number("maxDeckNiceName"))
    return change.Fail(kLimitReached);

  response1201 reply;
  for (Lineup& lineup : *change.player.mutable_lineups()) {
    if (lineup.itype() != kOrdinary) continue;
    // Each ordinary lineup loses its mark, and the one being saved gets it back below: one is in
    // use.
    lineup.set_used(0);
    if (lineup.lineupid() != wanted.lineupid()) continue;
    // Must come before the old lineup is overwritten, as it compares the two.
    WearAsIn(change, lineup, wanted);
    // The assignment replaces all fields with what the client sent, so the victories are kept
    // aside and put back.
    const int wins = lineup.win();
    lineup = wanted;
    lineup.set_win(wins);
    lineup.set_used(1);
    *reply.mutable_linedata() = lineup;
  }
  // The reply is filled only when a lineup with this id was found.
  if (!reply.has_linedata()) return change.Fail(kGone);
  change.Reply(reply);
}
const Answers kSave(1201, Save);

// ---- Talents ----

/// What the hero's n-th talent costs; 0: there is no n-th.
int PriceOf(const Tables& tables, const Game::Cfg_Hero_JsonData& hero, int number) {
  // The row goes by how many talents he will have, not by which one it is; the column goes by the
  // hero's rarity: up to 1 bronze, 2 silver, above that gold.
  const auto* row = tables.Row<Game::Cfg_HeroTalentConsume_JsonReader>(number);
  if (!row) return 0;
  return hero.rare <= 1   ? row->bronzeCardConsume
         : hero.rare == 2 ? row->silverCardConsume
                          : row->goldCardConsume;
}

int CountLearned(const Role& hero) {
  return static_cast<int>(
      std::ranges::count_if(hero.talents(), [](const Talent& talent) { return talent.state() != kLocked; }));
}

/// The hero and the talent of a request, when they belong together; else it is refused.
struct Asked {
  template <class Request>
  Asked(Change& change, const Request& request)
      : hero(HeroOf(change.player, request.rolecfgid())),
        hero_row(change.tables.Row<Game::Cfg_Hero_JsonReader>(request.rolecfgid())),
        talent_row(change.tables.Row<Game::Cfg_HeroTalent_JsonReader>(request.talentid())) {
    // Talent 0 is let through, so that `Use` can take a talent off. `Learn` therefore has to check
    // `talent_row` itself.
    if (!hero || !hero_row ||
        (request.talentid() && (!talent_row || talent_row->heroId != request.rolecfgid())))
      hero = nullptr;
    if (hero) talent = TalentOf(*hero, request.talentid());
  }

  Role* hero;  // none: refused
  const Game::Cfg_Hero_JsonData* hero_row;
  const Game::Cfg_HeroTalent_JsonData* talent_row;
  // None also when the hero has no entry for it yet, which isn't a refusal.
  Talent* talent = nullptr;
};

void Learn(Change& change, const request1620& request) {
  Asked asked(change, request);
  if (!asked.hero || !asked.talent_row) return change.Fail(kGone);
  if (asked.talent && asked.talent->state() != kLocked) return change.Fail(kStale);
  // The price rises by number: with two learned, this is the price of the third. It is 0 when the
  // table has no such row, and then the request is refused.
  const int price = PriceOf(change.tables, *asked.hero_row, CountLearned(*asked.hero) + 1);
  const auto cost = change.Pay(asked.hero_row->talentStoneConsume, price);
  if (!price || !cost) return change.Fail(kCannotPay);
  // A forgotten talent still has its entry, which is used again, with its `forget` mark.
  if (!asked.talent) asked.talent = asked.hero->add_talents();
  asked.talent->set_talentid(request.talentid());
  asked.talent->set_state(kLearned);
  response1620 reply;
  reply.set_rolecfgid(request.rolecfgid());
  *reply.mutable_talent() = *asked.talent;
  *reply.mutable_cost() = *cost;
  change.Reply(reply);
}
const Answers kLearn(1620, Learn);

void Use(Change& change, const request1621& request) {
  Asked asked(change, request);
  if (!asked.hero || (request.talentid() && (!asked.talent || asked.talent->state() == kLocked)))
    return change.Fail(kGone);
  Wear(*asked.hero, request.talentid());
  response1621 reply;
  reply.set_rolecfgid(request.rolecfgid());
  // Copied after `Wear`, so the client gets the talent as in use. For 0 the field stays empty.
  if (asked.talent) *reply.mutable_talent() = *asked.talent;
  change.Reply(reply);
}
const Answers kUse(1621, Use);

void Forget(Change& change, const request1622& request) {
  Asked asked(change, request);
  if (!asked.hero || !asked.talent || asked.talent->state() == kLocked) return change.Fail(kStale);
  const int start = asked.talent_row->talentForgetStart;
  // Both ends of the period belong to it. `forget` holds the start of the period in which he last
  // forgot this talent, so it works once in each.
  if (change.Now() < start || change.Now() > asked.talent_row->talentForgetEnd ||
      asked.talent->forget() == start)
    return change.Fail(kLimitReached);
  // Counted before the talent is locked. With three learned, the price of the third comes back,
  // whichever he forgets: what `Learn` asks for the third.
  const int price = PriceOf(change.tables, *asked.hero_row, CountLearned(*asked.hero));
  asked.talent->set_state(kLocked);
  asked.talent->set_forget(start);
  // Goes through lineups of all types. A locked talent left in one would make `IsWhole` refuse it
  // when it is saved again.
  for (Lineup& lineup : *change.player.mutable_lineups())
    for (LineupMember& member : *lineup.mutable_members())
      if (member.roleuid() == asked.hero->roleuid() && member.talentid() == request.talentid())
        member.set_talentid(0);
  response1622 reply;
  reply.set_rolecfgid(request.rolecfgid());
  *reply.mutable_talent() = *asked.talent;
  *reply.mutable_back() = change.Give(asked.hero_row->talentStoneConsume, price);
  change.Reply(reply);
}
// 1202 tells what this has done already: there is no answer.
const Answers kForget(1622, Forget);

}  // namespace
}  // namespace sandbox
