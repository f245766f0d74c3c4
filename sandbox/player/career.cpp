/*
 * Keeps a player's career figures in two ways. Running totals live in the saved `CareerData` and
 * grow as things happen: `CountBattle` and `CountWatched` are called for battles, and a function
 * registered with `Follows` adds minutes and coins. What can be read off the present state is
 * worked out when a profile is wanted: `CareerOf` copies the saved data, and the two `Fill`
 * functions complete the copy. Since they write to the copy, asking again doesn't count anything
 * twice.
 */
#include "sandbox/player/career.h"

#include <algorithm>

#include "config/battle_tables.h"
#include "config/collectable_tables.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/posts.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;

/// Has it come of a challenge that somebody has posted?
bool IsDuel(Sandbox& servers, const std::string& battle) {
  // Searches the posts of all accounts. Once no post holds the duel any more, its battle counts as
  // a plain one among friends.
  return std::ranges::any_of(servers.accounts.All(), [&](const Accounts::Account* account) {
    return std::ranges::any_of(account->saved->moments(), [&](const Post& post) {
      return post.has_duel() && post.duel().tvid() == battle;
    });
  });
}

/// Counts the victories among friends. False: the battle was none of those.
bool CountArranged(Sandbox& servers, const BattleRecord& line, bool won, SocialStats& stats) {
  // `won` is added as 0 or 1: a defeat leaves the counts as they are but still returns true, for
  // the result tells the kind of battle and not who won.
  switch (line.ty()) {
    case kFriendly:
    case kAnythingGoes:
    case kArenaOfFriends:
    case kTwinDraft:
      if (IsDuel(servers, line.tvid()))
        stats.set_tweetbattlewincount(stats.tweetbattlewincount() + won);
      else
        stats.set_friendbattlewincount(stats.friendbattlewincount() + won);
      return true;
    case kFriendlyByPassword:
    case kAnythingGoesByPassword:
    case kArenaByPassword:
    case kTwinDraftByPassword:
      stats.set_pwdbattlewincount(stats.pwdbattlewincount() + won);
      return true;
    default:
      return false;
  }
}

/// His time here, and the coins that have come into his purse.
void CountTimeAndCoins(Change& change) {
  constexpr int kMinute = 60;
  CareerData& career = *change.saved.mutable_career();
  // A `time_known` of 0 means that no time is running, so nothing is added until `Login` sets the
  // mark.
  if (const int since = change.saved.time_known()) {
    // Whole minutes count and the mark moves on by just these. After 150 seconds 2 minutes are
    // added and the mark moves by 120, so the other 30 seconds count next time. A clock that has
    // gone back adds nothing.
    const int minutes = std::max(0, change.Now() - since) / kMinute;
    BattleStats& stats = *career.mutable_battlestats();
    stats.set_onlinetime(stats.onlinetime() + minutes);
    change.saved.set_time_known(since + minutes * kMinute);
  }
  // Compares the purse with what it held last time. From 100 to 150 adds 50. From 150 to 30 adds
  // nothing, but 30 must still be remembered, or coins gained after spending would be missed.
  const int coins = Held(change.player, kCoins), more = coins - change.saved.coins_known();
  CollectionStats& collection = *career.mutable_collectionstats();
  if (more > 0) collection.set_gold(Sum(collection.gold(), more));
  change.saved.set_coins_known(coins);
}
const Follows kCountTimeAndCoins(CountTimeAndCoins);

// Clears marks left in saved accounts, and those of players who leave. Otherwise the time away
// would count as time online at the next change.
const Serves kForgetTime([](Sandbox& servers) {
  for (const Accounts::Account* account : servers.accounts.All()) account->saved->clear_time_known();
  servers.game.AfterLeaving([&servers](int user) {
    Change::Make(servers, user, [](Change& change) { change.saved.clear_time_known(); });
  });
});

/// How many different items of a kind he has.
int Owned(const Player& player, const Tables& tables, int kind) {
  // Counts stacks, not what is in them: five of one item in a stack are one, and a stack of none
  // is left out.
  return static_cast<int>(std::ranges::count_if(player.bagitems(), [&](const BagItem& stack) {
    return stack.itemnum() > 0 && KindOf(tables, stack.itemid()) == kind;
  }));
}

/// How many looks of a table everybody has.
template <class Reader>
int Free(const Tables& tables) {
  return static_cast<int>(std::ranges::count(tables.Rows<Reader>(), 1, &Reader::Row::defaultPossess));
}

// Saved totals of coins and calls may be lower than what the player's data shows today, so the
// greater number is told. Diamonds and wardrobe coins are simply what he holds now.
void Fill(const Player& player, const Tables& tables, CollectionStats& stats) {
  stats.set_gold(std::max(stats.gold(), Held(player, kCoins)));
  stats.set_diamond(Held(player, kDiamonds));
  stats.set_rainbow(Held(player, kWardrobeCoins));
  stats.set_callcount(std::max(stats.callcount(), player.newshop().drawcardtimes()));
  const auto cards = [&](int kind) {
    return static_cast<int>(std::ranges::count(player.cards(), kind, &Card::cardtype));
  };
  int talents = 0;
  for (const Role& role : player.roles())
    talents += static_cast<int>(
        std::ranges::count_if(role.talents(), [](const Talent& each) { return each.state() > 0; }));
  const auto owned = [&](int kind) { return Owned(player, tables, kind); };
  // The client gets bare numbers, told apart by their position alone, so the order must stay. They
  // are appended: `stats` has to come without any. Free looks are added from the tables to those
  // in the bag.
  for (const int size : {cards(kHeroCard), cards(kEquipmentCard), cards(kItemCard), owned(kCostume),
                         owned(kAvatar) + Free<Game::Cfg_Portrait_JsonReader>(tables),
                         owned(kFrame) + Free<Game::Cfg_PortraitFrame_JsonReader>(tables),
                         owned(kCardBack) + Free<Game::Cfg_CardBack_JsonReader>(tables), owned(kFoil),
                         owned(kEmoji) + Free<Game::Cfg_Emotion_JsonReader>(tables),
                         owned(kKeepsake) + Free<Game::Cfg_Monument_JsonReader>(tables), talents})
    stats.add_itemtypeval(size);
}

/// Likes and answers, as they stand under posts and reviews today, after those of posts that have gone.
void Fill(Sandbox& servers, const SavedAccount& owner, SocialStats& stats) {
  // `me` finds what he has given under anybody's posts and reviews; `is_mine` finds what others
  // gave him. The latter compares addresses, so `owner` must be the account's own object and not a
  // copy.
  const int me = owner.player().actinfo().userid();
  const auto mine = [me](const auto& users) { return static_cast<int>(std::ranges::count(users, me)); };
  int given = stats.givelikes() + owner.seen().liked_size(), answers = stats.tweetreplys();
  int for_posts = stats.tweetlikes(), for_reviews = 0;
  for (const Accounts::Account* account : servers.accounts.All()) {
    const bool is_mine = account->saved.get() == &owner;
    for (const Post& post : account->saved->moments())
      With(post, [&](const auto& record) {
        given += mine(record.likes());
        if (is_mine) for_posts += record.likes_size();
        answers += static_cast<int>(std::ranges::count(record.replys(), me, &Reply::reviewerid));
      });
    for (const auto& [card, review] : account->saved->reviews()) {
      given += mine(review.liked_by());
      if (is_mine) for_reviews += review.liked_by_size();
    }
  }
  // Likes and answers noted in his own `company` are added here, as the loop above reads just
  // posts and reviews.
  for (const auto& [id, note] : owner.company()) {
    given += note.likes_it();
    answers += note.answers_size();
  }
  // Set, not added: the sums for posts began with the saved numbers. Likes of reviews began at 0
  // and so fall when a review goes.
  stats.set_givelikes(given);
  stats.set_tweetreplys(answers);
  stats.set_tweetlikes(for_posts);
  stats.set_cardreplylikes(for_reviews);
  stats.set_cardswapcount(owner.player().baseinfo().cardswapcount());
}

}  // namespace

void CountBattle(Change& change, const BattleRecord& line, int seat, const battle::Room::Outcome& outcome) {
  constexpr int kLatest = 20;  // the newest last
  CareerData& career = *change.saved.mutable_career();
  BattleData& battle = *career.add_battledata();
  battle.set_battletype(line.ty());
  battle.set_iswin(outcome.HasWon(seat));
  const battle::Room::Tally& items = outcome.items[seat];
  battle.set_damage(items.damage);
  battle.set_shield(items.shielded);
  battle.set_heal(items.healing);
  // Cells run on through the seats: seat 0 has the first `kPlaces`, seat 1 the next. What heroes
  // did is added to what items did, and the totals below need the finished sums.
  for (int cell = seat * battle::kPlaces; cell < (seat + 1) * battle::kPlaces; ++cell) {
    battle.set_damage(battle.damage() + outcome.heroes[cell].damage);
    battle.set_shield(battle.shield() + outcome.heroes[cell].shielded);
    battle.set_heal(battle.heal() + outcome.heroes[cell].healing);
  }

  BattleStats& stats = *career.mutable_battlestats();
  stats.set_killroles(stats.killroles() + outcome.felled[seat]);
  stats.set_useaces(stats.useaces() + outcome.super_skills[seat]);
  stats.set_usecards(stats.usecards() + outcome.cards[seat]);
  stats.set_magic(stats.magic() + outcome.mana[seat]);
  stats.set_damage(stats.damage() + battle.damage());
  stats.set_shield(stats.shield() + battle.shield());
  stats.set_heal(stats.heal() + battle.heal());
  // "Battles won" leaves out victories among friends: so do its parts.
  const bool won = battle.iswin();
  // The call also counts the victory among friends, so it must run for each battle. For others a
  // defeat ends the streak: 4 becomes 5 with a victory, then 0, while the longest stays 5.
  if (!CountArranged(change.servers, line, won, *career.mutable_socialstats())) {
    stats.set_winningstreak(won ? stats.winningstreak() + 1 : 0);
    stats.set_maxwinningstreak(std::max(stats.maxwinningstreak(), stats.winningstreak()));
    const int standing = outcome.standing[seat];
    stats.set_onelivewincount(stats.onelivewincount() + (won && standing == 1));
    stats.set_alllivewincount(stats.alllivewincount() + (won && standing == battle::kPlaces));
  }
  auto& latest = *career.mutable_battledata();
  // Drops the oldest from the front: with 21 entries, one goes.
  if (latest.size() > kLatest) latest.DeleteSubrange(0, latest.size() - kLatest);
}

void CountWatched(Change& change, const std::string& battle) {
  if (std::ranges::count(change.player.brs(), battle, &BattleRecord::tvid)) return;  // one of his own
  // Nothing remembers which battles he has seen, so watching one twice counts twice.
  SocialStats& stats = *change.saved.mutable_career()->mutable_socialstats();
  if (IsDuel(change.servers, battle))
    stats.set_tweetbattlelockcount(stats.tweetbattlelockcount() + 1);
  else
    stats.set_friendbattlelockcount(stats.friendbattlelockcount() + 1);
}

CareerData CareerOf(Sandbox& servers, const SavedAccount& owner) {
  CareerData career = owner.career();
  Fill(owner.player(), servers.tables, *career.mutable_collectionstats());
  Fill(servers, owner, *career.mutable_socialstats());
  return career;
}

}  // namespace sandbox
