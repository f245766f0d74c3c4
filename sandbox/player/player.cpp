/*
 * Answers the client's messages about the player himself: his name, words, picture and favourite
 * card, his stamina, his visits and likes, and small reports. Each Answers constant ties a message
 * number to a handler that works on a Change, and a request that it refuses ends in Fail. The 1605
 * report works on the session instead, as what he is doing is kept there. A new name or picture is
 * also told to those online who know him, after his own reply.
 */
#include <algorithm>
#include <cstdlib>

#include "config/collectable_tables.h"
#include "foundation/utility.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/LoginRequest.pb.h"
#include "proto/proto_Request/SystemOpenRequest.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Response/SystemOpenResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/people.h"
#include "sandbox/people/words.h"
#include "sandbox/player/names.h"
#include "sandbox/player/profile.h"
#include "sandbox/state.pb.h"

// Who the player is, and what he does.

namespace sandbox {
namespace {

using namespace Protocol;
using Game::Utility;

/// Others who have him in one of their lists hear of it.
void TellOthers(Change& change, int type, const std::string& content) {
  response1976 news;
  news.set_userid(change.player.actinfo().userid());
  news.set_type(type);
  news.set_content(content);
  // A session without an account is passed over, as the account is dereferenced next. Knows is
  // asked from the listener's side; that he is followed by the one who changed is enough, as this
  // makes him know a fan.
  for (const auto& session : change.servers.game.Sessions())
    if (session->account && Knows(*session->account->saved, change.saved))
      change.Tell(session->UserId(), 1976, news);
}

// ---- Name, words, picture ----

CoolDown& Renames(Player& player) {
  // The entry is made on first use with a count of 0, which Rename takes as a change that has to
  // be paid for.
  for (CoolDown& each : *player.mutable_cools())
    if (each.what() == "changeName") return each;
  CoolDown& made = *player.add_cools();
  made.set_what("changeName");
  return made;
}

// The checks on the name come before the payment, so that one that is too long or taken costs
// nothing.
void Rename(Change& change, const request1602& request) {
  const std::string& name = request.nickname();
  if (name.empty() || Utility::CalculatePlaces(name) > change.tables.Number("maxCharNiceName"))
    return change.Fail(kStale);
  if (IsTaken(change.servers, name, change.player)) return change.Fail(kNameTaken);
  CoolDown& renames = Renames(change.player);
  Base& base = *change.player.mutable_baseinfo();
  response1602 reply;
  // A change is free while the count is below 0 or the flag in the base still stands. Both are
  // used up further down, so that the next one costs diamonds. After a free one the reply carries
  // no cost.
  if (renames.count() >= 0 && !base.newhandchangename()) {
    const auto cost = change.Pay(kDiamonds, change.tables.Number("renamedCost"));
    if (!cost) return change.Fail(kCannotPay);
    *reply.mutable_cost() = *cost;
  }
  renames.set_count(0);
  base.set_newhandchangename(false);
  change.player.mutable_actinfo()->set_nickname(name);
  reply.set_nickname(name);
  *reply.mutable_cd() = renames;
  change.Reply(reply);
  TellOthers(change, 1, name);
}
const Answers kRename(1602, Rename);

// An empty text isn't turned down as an empty name is. One that is too long is refused whole, not
// cut.
void Sign(Change& change, const request1606& request) {
  if (Utility::CalculatePlaces(request.sign()) > change.tables.Number("maxCharSign"))
    return change.Fail(kStale);
  change.player.mutable_baseinfo()->set_signature(request.sign());
  response1606 reply;
  reply.set_sign(request.sign());
  change.Reply(reply);
  TellNewLooks(change);
}
const Answers kSign(1606, Sign);

/// The first ones come with the account, the others stand in the bag.
template <class Reader>
bool Owns(const Change& change, int item) {
  // An id without a row in the table counts as not owned, so that a number the client made up is
  // refused.
  const auto* row = change.tables.Row<Reader>(item);
  return row && (row->defaultPossess || Held(change.player, item));
}

// The text is a picture and, behind an underscore, a frame: 104_201 is picture 104 in frame 201.
// Without an underscore the frame is 0, which means none and needs no owning.
void WearAvatar(Change& change, const request1607& request) {
  const std::string& avatar = request.avatarid();
  const int picture = std::atoi(avatar.c_str());
  const size_t mark = avatar.find('_');
  const int frame = mark == std::string::npos ? 0 : std::atoi(avatar.c_str() + mark + 1);
  if (!Owns<Game::Cfg_Portrait_JsonReader>(change, picture) ||
      (frame && !Owns<Game::Cfg_PortraitFrame_JsonReader>(change, frame)))
    return change.Fail(kStale);
  // Built anew from the two numbers that were checked, so that nothing else the client sent is
  // stored or told to others: 104 becomes 104_0.
  const std::string worn = std::to_string(picture) + "_" + std::to_string(frame);
  change.player.mutable_baseinfo()->set_avatar(worn);
  response1607 reply;
  reply.set_avatarid(worn);
  change.Reply(reply);
  TellOthers(change, 2, worn);
}
const Answers kWearAvatar(1607, WearAvatar);

void ChooseFavourite(Change& change, const request1614& request) {
  // He must have the role, and its rolestate must be 0. ProfileOf leaves roles out of its sum of
  // levels by the same field.
  const auto is_it = [&](const Role& role) {
    return role.rolecfgid() == request.cardid() && !role.rolestate();
  };
  if (std::ranges::none_of(change.player.roles(), is_it)) return change.Fail(kStale);
  change.player.mutable_baseinfo()->set_favouritecardid(request.cardid());
  response1614 reply;
  reply.set_cardid(request.cardid());
  change.Reply(reply);
}
const Answers kChooseFavourite(1614, ChooseFavourite);

// ---- Stamina ----

void Rest(Change& change, const request1609&) {
  constexpr int kPoints = 10;  // in one interval
  const int most = change.tables.Number("cheeseMaxNum"),
            interval = change.tables.Number("cheeseIncreaseInterval");
  Base& base = *change.player.mutable_baseinfo();
  const int held = Held(change.player, kZest);
  // Whole intervals only: with an interval of 600, 1500 seconds make 2. A saved time that lies
  // ahead of the clock gives 0, and so does an interval of 0, by which nothing could be divided.
  const int64_t times =
      interval > 0 ? std::max<int64_t>(0, (change.Now() - base.cheeseupdatetime()) / interval) : 0;
  // What he lacks, but no more than the time has brought. With 85 of 100 held, 2 intervals bring
  // 20 and he gets 15. Who holds more than the maximum gets 0 and loses nothing.
  const int gained = static_cast<int>(std::clamp<int64_t>(most - held, 0, kPoints * times));
  // Once he is full, the time starts anew from now, so that none is saved up. Otherwise it moves
  // on by whole intervals and the rest isn't lost: of those 1500 seconds, 300 still count.
  base.set_cheeseupdatetime(held + gained >= most ? change.Now()
                                                  : base.cheeseupdatetime() + times * interval);
  response1609 reply;
  *reply.mutable_cheese()->mutable_award() = change.Give(kZest, gained);
  reply.mutable_cheese()->set_cheeseupdatetime(base.cheeseupdatetime());
  change.Reply(reply);
}
const Answers kRest(1609, Rest);

// ---- Others ----

void ShowProfile(Change& change, const request1608& request) {
  const int me = change.player.actinfo().userid(), owner = request.userid();
  if (!change.servers.accounts.Find(owner)) return change.Fail(kGone);
  if (Accounts::IsPerson(owner)) LetPlay(change.servers, owner);
  // A look at his own page is no visit. The visit is noted before the profile is built, so that
  // the profile is read from the account as the visit leaves it.
  if (owner != me) {
    Change& visited = change.Of(owner);
    NoteVisitor(visited, me);
  }
  change.Reply(ProfileOf(change.servers, owner, change.saved));
}
const Answers kShowProfile(1608, ShowProfile);

void Like(Change& change, const request1619& request) {
  const int me = change.player.actinfo().userid(), liked = request.likeid();
  // The day on which he last liked this player. The brackets make a missing entry with 0, so that
  // 0 means never; today's number means that he has to wait for tomorrow.
  int& last = (*change.saved.mutable_seen()->mutable_liked())[liked];
  if (liked == me || !change.servers.accounts.Find(liked) || last == change.servers.clock.Today())
    return change.Fail(kStale);
  if (last) {  // the career counts whom he has liked, and here each further time
    SocialStats& stats = *change.saved.mutable_career()->mutable_socialstats();
    stats.set_givelikes(stats.givelikes() + 1);
  }
  // From here on another like on this day is refused, and ProfileOf shows this one as given. The
  // tests above need the old day, so it can't be stored earlier.
  last = change.servers.clock.Today();
  Seen& seen = *change.Of(liked).saved.mutable_seen();
  seen.set_likes(seen.likes() + 1);
  response1619 reply;
  reply.set_likeid(liked);
  reply.set_likenum(seen.likes());
  change.Reply(reply);
}
const Answers kLike(1619, Like);

/// One message for each, the last one as the reply.
void TellNames(Change& change, const request1617& request) {
  for (int i = 0; i < request.userid_size(); ++i) {
    response1617 info;
    const int user = request.userid(i);
    info.set_userid(user);
    // An id without an account still gets its message, with nothing but the number in it.
    if (const Accounts::Account* account = change.servers.accounts.Find(user)) {
      info.set_nickname(Sayings::For(account->player->actinfo().nickname(), change.saved));
      info.set_activestate(account->player->active().pstate());
      info.set_attention(change.saved.follows().contains(user));
    }
    if (i + 1 == request.userid_size())
      change.Reply(info);
    else
      change.Push(1617, info);
  }
}
const Answers kTellNames(1617, TellNames);

// ---- What the client reports ----

const Serves kState([](Sandbox& servers) {
  servers.game.OnPlayer<request1605>(1605, [&servers](Session& session, const request1605& request) {
    // Judged before the new value overwrites the old one: from 0 to 3 he enters, from 3 to 5 he
    // only goes elsewhere.
    const bool enters = session.doing <= 0 && request.ty() > 0;  // else he has no screen yet
    session.doing = request.ty();
    TellDoing(servers, session.UserId());
    if (enters) servers.game.HasEntered(session);
  });
});

// Counts and sends no reply.
void CountStep(Change& change, const request1618&) {
  Base& base = *change.player.mutable_baseinfo();
  base.set_beatpoints(base.beatpoints() + 1);
}
const Answers kCountStep(1618, CountStep);

constexpr Words kThanksLetter[] = {
    {"谢谢你的回答", "Thank you for your answers"},
    {"导演都读了，有两条还念出了声。", "The director has read them all, and two of them aloud."}};
const Sayings kThanksWords(kThanksLetter);

void AnswerQuestions(Change& change, const request1603&) {
  // The letter goes out for the first answers only, so the flag is tested before it is set. A
  // repeat gets the same reply and no second present.
  if (!change.player.baseinfo().questionnaire()) {
    Send(change, {.title = kThanksLetter[0].english,
                  .content = kThanksLetter[1].english,
                  .items = ItemsOf(change.tables, change.tables.Number("battleCountAward"))});
  }
  change.player.mutable_baseinfo()->set_questionnaire(1);
  response1603 reply;
  reply.set_questionnaire(1);
  change.Reply(reply);
}
const Answers kAnswerQuestions(1603, AnswerQuestions);

void WatchOpening(Change& change, const request2301&) {
  change.Reply(response2301());
}
const Answers kWatchOpening(2301, WatchOpening);

}  // namespace
}  // namespace sandbox
