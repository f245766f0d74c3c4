/*
 * Gathers what one player is shown of another into a single response, and tells whether one
 * account has the other in a list. ProfileOf takes most of it from the owner's saved account, and
 * from the viewer's what lies between the two: language, following and today's like. The career is
 * put into the profile first, since the collection numbers are then read back from there.
 */
#include "sandbox/player/profile.h"

#include <algorithm>

#include "proto/proto_Response/BaseResponse.pb.h"
#include "sandbox/people/words.h"
#include "sandbox/player/career.h"
#include "sandbox/sandbox.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;

// Gives the running season the form of the past ones, so that both fit into one list.
ArenaRecord Season(const Ranking& ranking) {
  ArenaRecord record;
  record.set_score(ranking.score());
  record.set_segment(ranking.rank());
  record.set_winbattlecount(ranking.winbattlecount());
  record.set_month(ranking.month());
  return record;
}

}  // namespace

bool Knows(const SavedAccount& who, const SavedAccount& other) {
  // A follow is kept with the follower, so a fan is looked up in the other one's account. Rivals
  // and visitors are looked up in the first one's only, so swapping the two arguments can change
  // the answer.
  const int user = other.player().actinfo().userid();
  return who.follows().contains(user) || other.follows().contains(who.player().actinfo().userid()) ||
         who.challengers().contains(user) || who.visitors().contains(user);
}

response1608 ProfileOf(Sandbox& servers, int user, const SavedAccount& viewer) {
  // The player must exist, as what Find returns is used untested; ShowProfile checks it before.
  const SavedAccount& owner = *servers.accounts.Find(user)->saved;
  const Player& player = owner.player();
  response1608 profile;
  profile.set_userid(user);
  profile.set_nickname(Sayings::For(player.actinfo().nickname(), viewer));
  profile.set_sign(Sayings::For(player.baseinfo().signature(), viewer));
  profile.set_avatar(player.baseinfo().avatar());
  profile.set_logindays(player.baseinfo().logindays());
  profile.set_accwins(player.newpeak().monthtotalwins());
  profile.set_totalwins(player.newpeak().accwins());
  profile.set_wincount(player.newarena().winbattlecount());
  profile.set_stars(player.newarena().stars());
  *profile.mutable_roles() = player.roles();
  *profile.mutable_equips() = player.equips();
  *profile.mutable_records() = player.brs();
  // These are copies: putting the names into the viewer's language leaves the owner's records as
  // they are.
  for (BattleRecord& battle : *profile.mutable_records())
    for (BattleRecordLineup& side : *battle.mutable_lineups())
      side.set_nickname(Sayings::For(side.nickname(), viewer));
  *profile.mutable_cards() = player.cards();

  *profile.add_rankrecords() = Season(player.ranking());
  // The running season stands first, the past ones follow in the order in which they are kept.
  profile.mutable_rankrecords()->MergeFrom(owner.past_ranked());
  *profile.add_standardrecords() = Season(player.standard());
  profile.mutable_standardrecords()->MergeFrom(owner.past_standard());

  *profile.mutable_careerdata() = CareerOf(servers, owner);
  const CollectionStats& collection = profile.careerdata().collectionstats();
  int all = 0, levels = 0;
  for (const int size : collection.itemtypeval()) all += size;
  // A role whose rolestate isn't 0 adds nothing.
  for (const Role& role : player.roles()) levels += role.rolestate() ? 0 : role.rolelv();
  for (const Equip& equip : player.equips()) levels += equip.equiplv();
  for (const Card& card : player.cards())
    (*profile.mutable_cardwins())[card.cardid()] =
        card.arenawincount() + card.rankingwincount() + card.peakwincount() + card.standardwincount();
  // Places 0, 1 and 8 are read without a look at the size, so CareerOf has to fill at least nine.
  profile.set_rolecollect(collection.itemtypeval(0));
  profile.set_equipcollect(collection.itemtypeval(1));
  profile.set_emojicollect(collection.itemtypeval(8));
  profile.set_collection(all);
  profile.set_cardtotallv(levels);
  profile.set_favouritecardid(player.baseinfo().favouritecardid());
  profile.set_chapter(player.achievementtask().chapter());

  const int me = viewer.player().actinfo().userid();
  const bool follows_me = owner.follows().contains(me), followed = viewer.follows().contains(user);
  constexpr int kFollowsMe = 1, kBoth = 2, kFollowed = 3;
  // Both is asked first, since each of the later tests would hold for it too.
  profile.set_friendstate(follows_me && followed ? kBoth
                          : follows_me           ? kFollowsMe
                          : followed             ? kFollowed
                                                 : 0);
  profile.set_attention(followed);
  int fans = 0;
  // Follows are kept with the follower, so counting fans means going through all accounts.
  for (const Accounts::Account* each : servers.accounts.All()) fans += each->saved->follows().contains(user);
  profile.set_fans(fans);
  profile.set_vistors(owner.seen().visits());
  profile.set_likes(owner.seen().likes());
  profile.set_respect(owner.seen().respect());
  const auto liked = viewer.seen().liked().find(user);
  // The map holds the day of the last like: one from yesterday reads as not liked, and Like takes
  // another.
  profile.set_islike(liked != viewer.seen().liked().end() && liked->second == servers.clock.Today());
  return profile;
}

}  // namespace sandbox
