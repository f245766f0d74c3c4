/*
 * Stores, changes and lists players' reviews of cards. A review lives in its author's saved
 * account under the card's id, so everybody has at most one per card, and the commentid that
 * clients see is the author's user id. Shown turns a stored review into what one reader gets, with
 * the author's present name and stars. ShowPage has LetPeopleSpeak add the residents' reviews,
 * gathers those of all accounts, then filters, sorts and cuts out a page.
 */
#include <algorithm>
#include <ctime>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "proto/proto_Request/CardCommentRequest.pb.h"
#include "proto/proto_Response/CardCommentResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/people/pages.h"
#include "sandbox/people/words.h"
#include "sandbox/state.pb.h"

// What players say about the cards, and those who live here before anybody has come.

namespace sandbox {
namespace {

using namespace Protocol;

constexpr size_t kCommentsPage = 10, kMostPlaces = 660;
constexpr int kDay = 86400;

/// Lists show the first 27 letters of a review.
constexpr Words kRemarks[] = {{"第二回合再出手，掌声会更大。", "Best from the second turn."},
                              {"我家猫也选这张。", "My cat picks this one, too."},
                              {"折痕很深，感情也很深。", "Deep folds, deep feelings."},
                              {"输了三场，赢了一个朋友。", "Three defeats, one friend."},
                              {"别在雨天带出门。", "Keep it out of the rain."},
                              {"便宜、好用、不挑食。", "Cheap, useful, never picky."},
                              {"配上彩纸炸弹，全场起立。", "Add a confetti bomb. Wow."},
                              {"升到五级以后像换了一张纸。", "At level 5 it's a new card."}};
const Sayings kSayings(kRemarks);

/// Or nothing at all.
bool IsTooLong(const std::string& comment) {
  // size() counts bytes, and a common Chinese character takes three in UTF-8, so 660 of them, 1980
  // bytes, just fit. Plain Latin text may have up to 1980 letters.
  return comment.empty() || comment.size() > kMostPlaces * 3;
}

/// On this card; none when he has written nothing.
const Review* ReviewOf(const Accounts::Account& account, int card) {
  const auto found = account.saved->reviews().find(card);
  return found == account.saved->reviews().end() ? nullptr : &found->second;
}

bool IsSameMonth(std::time_t a, std::time_t b) {
  // gmtime may hand out the same buffer each time, so both results are copied. Months are those of
  // UTC, and the year is compared as well.
  const std::tm one = *std::gmtime(&a);
  const std::tm other = *std::gmtime(&b);
  return one.tm_year == other.tm_year && one.tm_mon == other.tm_mon;
}

int StarsOf(const Player& player, int card) {
  for (const Card& one : player.cards())
    if (one.cardid() == card) return one.star();
  return 0;
}

CardComment Shown(const Accounts::Account& author, int card, const Review& review,
                  const SavedAccount& reader) {
  CardComment comment = review.comment();
  // Goes by the reader, since LetPeopleSpeak stores only the English text of a remark.
  comment.set_comment(Sayings::For(comment.comment(), reader));
  comment.set_commentid(author.player->actinfo().userid());
  comment.set_name(Sayings::For(author.player->actinfo().nickname(), reader));
  comment.set_avatar(author.player->baseinfo().avatar());
  comment.set_star(StarsOf(*author.player, card));
  comment.set_likes(review.liked_by_size());
  comment.set_islike(std::ranges::count(review.liked_by(), reader.player().actinfo().userid()) > 0);
  return comment;
}

/// Some of the people have an opinion on each card.
void LetPeopleSpeak(Change& change, int card) {
  // The last two speak of an item and of levels.
  const size_t fitting = std::size(kRemarks) - (KindOf(change.tables, card) == kItemCard ? 2 : 0);
  for (Accounts::Account* person : change.servers.accounts.All()) {
    const int id = person->player->actinfo().userid();
    // The seed depends only on person and card. Seed 100 is not divisible by 3, so this person
    // speaks: with all eight remarks fitting it is number 100 % 8 = 4, written 100 % 40 = 20 days
    // and 100 seconds ago.
    const int seed = id * 31 + card * 17;
    // A review that is already there is left alone, so opening the page again adds nothing.
    if (!Accounts::IsPerson(id) || seed % 3 == 0 || ReviewOf(*person, card)) continue;
    Review& review = (*person->saved->mutable_reviews())[card];
    review.mutable_comment()->set_comment(kRemarks[static_cast<size_t>(seed) % fitting].english);
    const int time = change.Now() - seed % 40 * kDay - seed % 7919;
    review.mutable_comment()->set_publishtime(time);
    review.mutable_comment()->set_edittime(time);
    // Every fourth id among the residents likes it, and the author may be one of them.
    for (const Accounts::Account* other : change.servers.accounts.All())
      if (const int fan = other->player->actinfo().userid(); Accounts::IsPerson(fan) && (fan + seed) % 4 == 0)
        review.add_liked_by(fan);
  }
}

CardComment Mine(Change& change, int card) {
  const Accounts::Account& account = *change.servers.accounts.Find(change.player.actinfo().userid());
  const Review* review = ReviewOf(account, card);
  // Without a review the result is empty with commentid 0, by which ShowMine knows to leave it
  // out.
  return review ? Shown(account, card, *review, change.saved) : CardComment();
}

void Write(Change& change, const request4000& request) {
  if (!IsCard(KindOf(change.tables, request.cardid())) || IsTooLong(request.comment()))
    return change.Fail(kStale);
  // The brackets make an entry if there is none. One that already has a comment is refused, so a
  // second text cannot replace the first here; that is for Rewrite.
  Review& review = (*change.saved.mutable_reviews())[request.cardid()];
  if (review.has_comment()) return change.Fail(kStale);
  review.mutable_comment()->set_comment(request.comment());
  review.mutable_comment()->set_publishtime(change.Now());
  review.mutable_comment()->set_edittime(change.Now());
  response4000 reply;
  reply.set_cardid(request.cardid());
  *reply.mutable_cardcomment() = Mine(change, request.cardid());
  change.Reply(reply);
}
const Answers kWrite(4000, Write);

void Rewrite(Change& change, const request4001& request) {
  const auto review = change.saved.mutable_reviews()->find(request.cardid());
  if (review == change.saved.mutable_reviews()->end() || IsTooLong(request.comment()))
    return change.Fail(kStale);
  // publishtime and likes stay, so a rewritten review keeps its place in the lists.
  review->second.mutable_comment()->set_comment(request.comment());
  review->second.mutable_comment()->set_edittime(change.Now());
  response4001 reply;
  reply.set_cardid(request.cardid());
  *reply.mutable_cardcomment() = Mine(change, request.cardid());
  change.Reply(reply);
}
const Answers kRewrite(4001, Rewrite);

void TearUp(Change& change, const request4002& request) {
  // erase gives the number removed, 0 when there was no review. The likes go with it, and Write is
  // open again for this card.
  if (!change.saved.mutable_reviews()->erase(request.cardid())) return change.Fail(kStale);
  response4002 reply;
  reply.set_cardid(request.cardid());
  change.Reply(reply);
}
const Answers kTearUp(4002, TearUp);

void ShowMine(Change& change, const request4003& request) {
  response4003 reply;
  reply.set_cardid(request.cardid());
  if (const CardComment mine = Mine(change, request.cardid()); mine.commentid())
    *reply.mutable_cardcomment() = mine;
  change.Reply(reply);
}
const Answers kShowMine(4003, ShowMine);

void Like(Change& change, const request4004& request) {
  if (!change.servers.accounts.Find(request.commentid())) return change.Fail(kGone);
  auto& reviews = *change.Of(request.commentid()).saved.mutable_reviews();
  const auto review = reviews.find(request.cardid());
  if (review == reviews.end()) return change.Fail(kGone);
  const int me = change.player.actinfo().userid();
  auto& likes = *review->second.mutable_liked_by();
  // The reader is taken out first in either case, so liking twice counts once, and taking back a
  // like that was never given changes nothing.
  likes.erase(std::remove(likes.begin(), likes.end(), me), likes.end());
  if (request.operation()) likes.Add(me);
  response4004 reply;
  reply.set_cardid(request.cardid());
  reply.set_commentid(request.commentid());
  reply.set_operation(request.operation());
  change.Reply(reply);
}
const Answers kLike(4004, Like);

void ShowPage(Change& change, const request4005& request) {
  if (!IsCard(KindOf(change.tables, request.cardid()))) return change.Fail(kGone);
  // Must come before the gathering, or the first visitor would find the residents' reviews
  // missing.
  LetPeopleSpeak(change, request.cardid());
  std::vector<CardComment> all;
  for (const Accounts::Account* account : change.servers.accounts.All()) {
    const Review* review = ReviewOf(*account, request.cardid());
    if (!review) continue;
    CardComment comment = Shown(*account, request.cardid(), *review, change.saved);
    if (request.cardtype() == CUR_MONTH && !IsSameMonth(comment.publishtime(), change.Now())) continue;
    if (request.cardtype() == FRIENDS && !change.saved.follows().contains(comment.commentid())) continue;
    all.push_back(std::move(comment));
  }
  // Everything but LASTEST is sorted by likes, most first, and ties go to the lower id: 7 likes of
  // user 30 come before 5 of user 9, then 5 of user 12.
  std::ranges::sort(all, [&](const CardComment& a, const CardComment& b) {
    return request.cardtype() == LASTEST
               ? a.publishtime() > b.publishtime()
               : std::pair(-a.likes(), a.commentid()) < std::pair(-b.likes(), b.commentid());
  });
  response4005 reply;
  reply.set_cardid(request.cardid());
  reply.set_cardtype(request.cardtype());
  reply.set_pageindex(request.pageindex());
  // A user can tear up a review and write another, so the user id alone would not tell the two
  // apart; the time is added for that. The order has to match all, since page.entries are used as
  // positions in it.
  std::vector<std::string> ids;
  for (const CardComment& comment : all)
    ids.push_back(std::to_string(comment.commentid()) + " at " + std::to_string(comment.publishtime()));
  const Page page = TurnTo(
      change, "comments " + std::to_string(request.cardid()) + " " + std::to_string(request.cardtype()),
      request.pageindex(), kCommentsPage, ids);
  reply.set_count(page.count);
  for (const size_t i : page.entries) *reply.add_cardcomments() = all[i];
  change.Reply(reply);
}
const Answers kShowPage(4005, ShowPage);

}  // namespace
}  // namespace sandbox
