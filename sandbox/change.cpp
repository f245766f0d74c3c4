/*
 * Carries out a piece of work on an account as a whole: it either stands and is told and saved, or
 * leaves no trace. Run makes a Change, which copies the account, lets the work alter the original
 * in place and has the followers run before and after it. Finish then sends the queued messages,
 * compares the account with the copy, pushes what differs and saves. Other players drawn in
 * through Of get Changes of their own, tied to the first, which holds the session that asked and
 * the mark of failure.
 */
#include "sandbox/change.h"

#include <google/protobuf/util/message_differencer.h>

#include <algorithm>

#include "foundation/constant.h"
#include "proto/proto_Response/ActiveTaskResponse.pb.h"
#include "proto/proto_Response/ActivityResponse.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/CommonResponse.pb.h"
#include "proto/proto_Response/HeroResponse.pb.h"
#include "proto/proto_Response/TaskResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/items.h"
#include "sandbox/offers/activities.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/player/boxes.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

using namespace Protocol;
using google::protobuf::util::MessageDifferencer;

// A static inside the function exists from the first call on. Follows objects may register while
// globals are still being set up, when a global vector might not be ready.
std::vector<void (*)(Change&)>& Followers() {
  static std::vector<void (*)(Change&)> followers;
  return followers;
}

/// The entries of `now` that differ from those of `before`.
template <class Map, class Same>
Map News(const Map& now, const Map& before, Same is_same) {
  // From {1: a, 2: b} to {1: a, 2: c, 3: d} the news is {2: c, 3: d}. A key that has vanished is
  // not reported.
  Map news;
  for (const auto& [key, value] : now)
    if (const auto known = before.find(key); known == before.end() || !is_same(known->second, value))
      news[key] = value;
  return news;
}

/// Of what he gains; empty when there are only prices.
Unheard NoteOf(const Change::Awards& awards) {
  Unheard note;
  for (const CAwardMsg& award : awards)
    if (award.originaward().bagitem().itemnum() > 0) *note.add_awards() = award;
  return note;
}

const auto kEqual = [](const auto& a, const auto& b) { return MessageDifferencer::Equals(a, b); };

}  // namespace

// saved and player refer to the account itself, so the work writes straight into it; before_ is
// the full copy to go back to and to compare with.
Change::Change(Sandbox& servers, Accounts::Account& account, Session* asking)
    : servers(servers),
      tables(servers.tables),
      saved(*account.saved),
      player(*account.player),
      account_(account),
      asking_(asking),
      before_(std::make_unique<SavedAccount>(saved)) {}

Change::~Change() = default;

void Change::Run(Sandbox& servers, Accounts::Account& account, Session* asking,
                 const std::function<void(Change&)>& work) {
  Change change(servers, account, asking);
  try {
    // The followers run on both sides of the work: first so that it starts from what they bring
    // about, then so that they can act on what it changed.
    change.FollowUp();
    work(change);
    // Fail has put everything back by now, so there is nothing to tell or save.
    if (change.has_failed_) return;
    change.FollowUp();
  } catch (...) {
    // An exception must not leave a half-done account behind. The caller still gets it after the
    // asker has been answered.
    change.Fail(kGone);
    throw;
  }
  change.Finish();
}

// For changes that no session asked for: Reply and Fail then reach nobody. A user without an
// account is passed over.
void Change::Make(Sandbox& servers, int user, const std::function<void(Change&)>& work) {
  if (Accounts::Account* account = servers.accounts.Find(user)) Run(servers, *account, nullptr, work);
}

void Change::Reply(const google::protobuf::MessageLite& body, int number) {
  // Goes through the first Change, so one got from Of answers the same asker. It is sent at once,
  // ahead of the pushes that wait for Finish.
  if (first_->asking_) first_->asking_->Reply(body, number);
}

void Change::Fail(int errcode) {
  // This puts back all players drawn in, but does not stop the work, which has to return by
  // itself: what it alters afterwards would stay. The error is sent once, however often this is
  // called.
  first_->Undo();
  if (!std::exchange(first_->has_failed_, true) && first_->asking_) first_->asking_->Fail(errcode);
}

void Change::Refuse(int errcode) {
  // Unlike Fail this undoes nothing: what was changed so far stands and is saved.
  if (first_->asking_) first_->asking_->Fail(errcode);
}

void Change::Undo() {
  // The player's record stays where it is: battles hold on to it.
  Player* kept = saved.release_player();
  saved = *before_;
  *kept = before_->player();
  // The assignment above gave saved a new player record. This frees it and puts the old one back,
  // with its former contents and at its former address.
  saved.set_allocated_player(kept);
  messages_.clear();
  told_.clear();
  known_ = nullptr;
  for (const auto& other : others_) other->Undo();
}

// Within one run a player has one Change, and so one copy to go back to, however often he is asked
// for. An unknown user throws, which makes Run undo the whole.
Change& Change::Of(int user) {
  if (first_->player.actinfo().userid() == user) return *first_;
  for (const auto& other : first_->others_)
    if (other->player.actinfo().userid() == user) return *other;
  Accounts::Account* account = servers.accounts.Find(user);
  if (!account) throw std::invalid_argument("no player " + std::to_string(user));
  first_->others_.emplace_back(new Change(servers, *account, nullptr))->first_ = first_;
  return *first_->others_.back();
}

// ---- What changes ----

std::optional<CAwardMsg> Change::Pay(int item, int count) {
  return sandbox::Pay(player, item, count);
}

CAwardMsg Change::Give(int item, int count) {
  // Both are looked up before the award is given, since afterwards the item would always seem
  // known.
  const int cards = player.cards_size();
  const bool is_known = Has(player, item);
  CAwardMsg award = sandbox::Give(player, tables, item, count);
  if (player.cards_size() > cards) Mark(COLLECTION, item);
  if (is_known) return award;
  struct Collectable {
    int kind, type;
  };
  constexpr Collectable kMarked[] = {{kEmoji, FACE},      {kCardBack, CARD_BG}, {kKeepsake, MONUMENT},
                                     {kFoil, FLASH_CARD}, {kAvatar, AVATAR},    {kFrame, AVATAR_FRAME}};
  const int kind = KindOf(tables, item);
  for (const Collectable& each : kMarked)
    if (each.kind == kind) Mark(each.type, item);
  // A costume is marked under the number that the division gives, with the costume itself as the
  // part, so several new ones share one entry.
  if (kind == kCostume) Mark(SKIN, item / kCostumesOfAHero, item);
  return award;
}

Change::Awards Change::GiveAward(int row) {
  const std::optional<Haul> haul = Claim(*this, row, kAnyChoice);
  return haul ? haul->awards : Awards();
}

void Change::MustHear(const Awards& awards) {
  // Sends nothing itself. The gains are noted in the account, and AwaitEcho strikes them off once
  // the client has heard; until then they can be told again by TellAll. Prices alone leave no
  // note.
  if (Unheard note = NoteOf(awards); !note.awards().empty()) Tells(Note(std::move(note)));
}

void Change::MustHearLater(const Awards& awards, float seconds) {
  Unheard note = NoteOf(awards);
  if (note.awards().empty()) return;
  // The time is kept rather than the note, which may move or vanish before the timer runs out.
  const int64_t time = Note(std::move(note)).time();
  const int user = player.actinfo().userid();
  Session* here = servers.game.Find(user);
  if (!here) return;
  // With notes 1000 and 1500 kept back, the timer of 1000 finds 1500 at the end and leaves it
  // alone; the timer of 1500 then tells both in one message.
  here->kept_back.push_back(time);
  servers.clock.Later(seconds, [&servers = servers, user, time, guest = here->weak_from_this()] {
    const auto here = guest.lock();
    if (!here || servers.game.Find(user) != here.get()) return;             // he was told as he came back
    if (here->kept_back.empty() || here->kept_back.back() != time) return;  // more has come meanwhile
    Make(servers, user, [&](Change& change) { change.TellKeptBack(*here); });
  });
}

void Change::TellKeptBack(Session& session) {
  response1604 push;
  for (const Unheard& note : saved.unheard()) {
    if (std::ranges::count(session.kept_back, note.time()) == 0) continue;
    push.mutable_awards()->MergeFrom(note.awards());
    Tells(note);
  }
  // Once emptied, timers that still run find nothing to do.
  session.kept_back.clear();
  for (CAwardMsg& award : *push.mutable_awards()) TellHeld(player, tables, award);
  if (!push.awards().empty()) Push(1604, push);
}

void Change::MustHear(int number, const google::protobuf::MessageLite& result, const std::string& battle) {
  Push(number, result);
  // Apart from the pass tasks, TellChanges compares with this copy instead of before_, so what has
  // changed up to here is not pushed a second time after the result.
  known_ = std::make_unique<SavedAccount>(saved);
  Unheard note;
  note.set_number(number);
  note.set_body(result.SerializeAsString());
  note.set_battle(battle);
  Tells(Note(std::move(note)));
}

const Unheard& Change::Note(Unheard note) {
  auto& all = *saved.mutable_unheard();
  // The time is also the key of a note, so it has to be unique and rising even if the clock stands
  // still or goes back: with a last note at 5000 and a clock at 5000, the new one gets 5001.
  note.set_time(std::max(servers.clock.NowMs(), all.empty() ? 0 : all.rbegin()->time() + 1));
  return *all.Add() = std::move(note);
}

void Change::Tells(const Unheard& note) {
  told_.push_back(note.time());
}

void Change::TellAll() {
  // Makes TellChanges compare with an empty account, so the client hears of everything it has.
  tells_all_ = true;
  for (const Unheard& note : saved.unheard()) {
    if (note.awards().empty()) continue;
    response1604 push;
    *push.mutable_awards() = note.awards();
    for (CAwardMsg& award : *push.mutable_awards()) TellHeld(player, tables, award);
    Push(1604, push);
    Tells(note);
  }
}

void Change::AwaitEcho(Session& session) {
  if (told_.empty()) return;
  // The callback runs after this Change is gone, so it holds a copy of the times and looks the
  // account up afresh. If it never runs, the notes stay and can be told later.
  session.WhenHeard([&servers = servers, user = player.actinfo().userid(), told = told_] {
    Accounts::Account& account = *servers.accounts.Find(user);
    auto& all = *account.saved->mutable_unheard();
    all.erase(std::remove_if(all.begin(), all.end(),
                             [&](const Unheard& note) { return std::ranges::count(told, note.time()) > 0; }),
              all.end());
    servers.accounts.Save(account);
  });
}

void Change::Did(Feat feat, int times) {
  CountForTasks(*this, feat, times);
}

// Without a part the id itself is marked: type 4 and id 7 set redpos[7]. With part 70 the mark
// goes into the list redposs[7], where it stands once even if made twice.
void Mark(SavedAccount& account, int type, int id, std::optional<int> part) {
  RedPosMessage& marks = (*account.mutable_red_points())[type];
  marks.set_redposvalue(MAP_VALUE);
  if (!part) {
    (*marks.mutable_redpos())[id] = 1;
  } else {
    TaskIds& parts = (*marks.mutable_redposs())[id];
    if (std::ranges::count(parts.taskid(), *part) == 0) parts.add_taskid(*part);
  }
}

void Change::Mark(int type, int id, std::optional<int> part) {
  sandbox::Mark(saved, type, id, part);
}

void Change::Unmark(int type, int id, std::optional<int> part) {
  const auto marks = saved.mutable_red_points()->find(type);
  if (marks == saved.mutable_red_points()->end()) return;
  marks->second.mutable_redpos()->erase(id);
  auto& objects = *marks->second.mutable_redposs();
  const auto object = objects.find(id);
  if (object == objects.end()) return;
  auto& parts = *object->second.mutable_taskid();
  if (part) parts.erase(std::remove(parts.begin(), parts.end(), *part), parts.end());
  // From the parts 1 and 2, taking away 1 leaves 2, and taking away 2 removes the object; without
  // a part it goes at once. The entry of the type stays even when empty, since News passes over
  // missing keys and the client would not hear that the mark is gone.
  if (parts.empty() || !part) objects.erase(object);
}

void Change::Open(const std::string& function, int state) {
  int& known = (*saved.mutable_functions())[function];
  // A state only rises: opening with 1 what already stands at 2 changes nothing.
  known = std::max(known, state);
}

bool IsOpen(const SavedAccount& account, const std::string& function) {
  // State 1 is not enough, and a function without an entry counts as closed.
  constexpr int kUsed = 2;
  const auto state = account.functions().find(function);
  return state != account.functions().end() && state->second == kUsed;
}

void Change::Push(int number, const google::protobuf::MessageLite& body) {
  Tell(player.actinfo().userid(), number, body);
}

// Queued until Finish, so Undo can still take it back. The body is copied through its own type,
// because the caller's message may be gone by then.
void Change::Tell(int user, int number, const google::protobuf::MessageLite& body) {
  std::shared_ptr<google::protobuf::MessageLite> copy(body.New());
  copy->CheckTypeAndMergeFrom(body);
  messages_.push_back({user, number, std::move(copy)});
}

void Change::Untell(int number) {
  const int own = player.actinfo().userid();
  std::erase_if(messages_, [&](const Message& each) { return each.user == own && each.number == number; });
}

// ---- What follows ----

Follows::Follows(void (*work)(Change&)) {
  Followers().push_back(work);
}

void Change::FollowUp() {
  // His own followers come first, so that players whom they draw in through Of are followed up in
  // the same pass.
  for (const auto& work : Followers()) work(*this);
  for (const auto& other : others_) other->FollowUp();
}

void Change::Finish() {
  const int own = player.actinfo().userid();
  const auto tell = [&](bool himself) {
    for (const Message& message : messages_)
      if ((message.user == own) == himself)
        if (Session* session = servers.game.Find(message.user)) session->Push(message.number, *message.body);
  };
  // He gets his own messages first, then the changes, and only then is the echo awaited, so that
  // it covers all of them. The others hear after him.
  tell(true);
  if (Session* session = servers.game.Find(own)) {
    TellChanges(*session);
    AwaitEcho(*session);
  }
  tell(false);
  for (const auto& other : others_) other->Finish();
  // A new note counts as a difference too, so it is saved even if nobody is there to hear it.
  if (!MessageDifferencer::Equals(saved, *before_)) servers.accounts.Save(account_);
}

/// The order matters: the client works out its red points when they come, from what it knows by then.
void Change::TellChanges(Session& session) const {
  const SavedAccount& nothing = SavedAccount::default_instance();
  const SavedAccount& before = known_ ? *known_ : *before_;
  const SavedAccount& known = tells_all_ ? nothing : before;
  const Player& old = before.player();

  response1616 functions;
  *functions.mutable_unlocks() = News(saved.functions(), known.functions(), std::equal_to<>());
  if (!functions.unlocks().empty()) session.Push(1616, functions);

  response1308 cards;
  // New cards and changed ones; a card that is gone is not told. The stars are always filled in,
  // and the message also goes out when they alone have changed.
  for (const Card& card : player.cards())
    if (std::ranges::none_of(old.cards(), [&](const Card& each) { return kEqual(each, card); }))
      *cards.add_cards() = card;
  cards.set_stars(player.newarena().stars());
  if (cards.cards_size() || cards.stars() != old.newarena().stars()) session.Push(1308, cards);

  // Always all of them: a rank alone would end the run.
  if (tells_all_ || !kEqual(player.newarena(), old.newarena()) || !kEqual(player.newpeak(), old.newpeak()) ||
      !kEqual(player.ranking(), old.ranking()) || !kEqual(player.standard(), old.standard())) {
    response1441 arena;
    *arena.mutable_newarena() = player.newarena();
    *arena.mutable_newpeak() = player.newpeak();
    *arena.mutable_rank() = player.ranking();
    *arena.mutable_standard() = player.standard();
    session.Push(1441, arena);
  }

  if (!kEqual(player.achievementtask(), old.achievementtask())) {
    response2701 chapter;
    *chapter.mutable_achievementtask() = player.achievementtask();
    session.Push(2701, chapter);
  }

  // Compared with before_ even after a result was told, as the copy in known_ would hide changes
  // made before it.
  if (!kEqual(saved.pass_tasks(), before_->pass_tasks())) {
    response2068 tasks;
    *tasks.mutable_activetasks() = saved.pass_tasks();
    session.Push(2068, tasks);
  }

  // An open page of activities would begin anew: it only hears of another day, of days to sign in that have
  // begun or ended, and of what was paid for there.
  const bool reads_them =
      session.doing == static_cast<int>(Game::Constant::EnumGameModelType::ActivityIdle) &&
      saved.last_day() == before_->last_day() &&
      saved.activities().sign_in_size() == before.activities().sign_in_size() &&
      player.actinfo().subexpires() == old.actinfo().subexpires();
  // While he reads that page not even TellAll makes this go out, unless one of the three things
  // above has changed.
  if (!reads_them && (tells_all_ || !kEqual(saved.activities(), before.activities())))
    session.Push(2506, ActivitiesOf(saved));

  // Each type that has any difference is sent with all its marks, not just the new ones.
  response2102 red_points;
  *red_points.mutable_redpos() = News(saved.red_points(), known.red_points(), kEqual);
  if (!red_points.redpos().empty()) session.Push(2102, red_points);
}

}  // namespace sandbox
