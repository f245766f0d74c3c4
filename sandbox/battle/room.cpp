/*
 * Runs a battle between two seats against the clock. Wishes from players, from the rival and from
 * a clock that has run out all go through Do, which applies them, tells everybody and then chooses
 * the next deadline. Clients are told whole seconds of the world's clock, while the timers follow
 * a steady one. The room also guesses how long clients need to show what they were told, and adds
 * that to the time it gives. The room must be held by a shared pointer before it starts, as its
 * timers and Do ask for one.
 */
#include "sandbox/battle/room.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <utility>

#include "proto/proto_Share/BattleData.pb.h"
#include "sandbox/battle/refit.h"
#include "sandbox/battle/think.h"
#include "sandbox/tables.h"

namespace sandbox::battle {

namespace {

using What = Event::What;

constexpr float kGrace = 1;  // so that a card played in the last moment arrives
constexpr float kOpeningGrace = 1.5f;
constexpr int kIdleTurns = 3;
// ErrEvent.ty. Whatever the rules object to, clients hear the first one: no other gives them their card back.
constexpr int kRefused = 6, kOthersTurn = 2;

}  // namespace

// Members are set up in the order of their declaration, so the stream reads the seats before the
// guests are moved away. The body must use guests_, as the parameter is empty of lineups by then.
Room::Room(Loop& loop, const sandbox::Clock& clock, const Rules& rules, const Tables& tables,
           std::array<Guest, 2> guests, int battle_type, Times times, unsigned seed)
    : world_(clock),
      rules_(rules),
      stream_(rules, {guests[0].seat, guests[1].seat}),
      guests_(std::move(guests)),
      type_(battle_type),
      times_(times),
      pace_(tables),
      random_(seed),
      clock_(loop.io),
      rival_(loop.io) {
  now_ = Begin(rules, {guests_[0].lineup, guests_[1].lineup}, seed, static_cast<int>(seed % 2));
}

void Room::Start(std::string id, Stream::Join join) {
  id_ = std::move(id);
  // Sets ends_, which the snapshots below carry; id_ has to be there for the same reason.
  Open();
  for (int seat = 0; seat < 2; ++seat) send(seat, 1111, Snapshot(join));
  send(kNobody, 1111, Snapshot(Stream::Join::Watched));
  LetRivalPlay();
}

void Room::Open() {
  ends_ = world_.Now() + times_.opening;
  seen_ = Clock::now();
  *record_.mutable_rsp1111() = Snapshot(Stream::Join::New);
  // Waits for the opening and the film, and a little longer than clients are told.
  After(clock_, static_cast<float>(times_.opening + times_.film) + kOpeningGrace * times_.pace,
        &Room::TimeOut);
}

bool Room::GoOn(std::string id, std::span<const Intention> wishes, std::span<const uint64_t> standings) {
  // One standing for the beginning and one after each wish: three wishes need four.
  if (standings.size() != wishes.size() + 1) return false;
  auto noted = standings.begin();
  if (Standing(rules_, now_) != *noted++) return false;
  id_ = std::move(id);
  Open();
  for (const Intention& wish : wishes) {
    // Stored numbers are checked before anything uses them as an index. A false from here on comes
    // when id_, the clock and perhaps some wishes have already taken effect.
    const bool is_sane = (wish.side == 0 || wish.side == 1) && wish.target >= kNobody && wish.target < kCells;
    if (!is_sane || Refusal(rules_, now_, wish)) return false;
    Protocol::response1112 unheard;
    // Act and not Do: the record and the outcome fill up again, but nobody is sent anything and
    // `note` does not hear the wishes a second time.
    Act(wish, unheard);
    if (Standing(rules_, now_) != *noted++) return false;
  }
  // In the opening, the clock that Open has set goes on.
  if (now_.phase != Phase::Opening) SetClock(times_.turn);
  Continue();
  return true;
}

Protocol::response1111 Room::Snapshot(Stream::Join join) const {
  Protocol::response1111 start = stream_.Snapshot(now_, join, ends_);
  start.set_battleid(id_);
  start.set_battletype(type_);
  return start;
}

// ---- What the seats want ----

void Room::Wish(int seat, const google::protobuf::Any& packed, const Answer& answer) {
  // Empty when the message cannot be read as a wish; that is refused like a wish against the
  // rules.
  const std::optional<Intention> wish = stream_.Read(packed, seat, now_);
  const int refused = wish ? Refusal(rules_, now_, *wish) : kRefused;
  if (!refused) return Do(*wish, seat, answer);
  Protocol::response1112 reply;
  // Who ends his turn before he has seen that he may choose sees it now: he is told of no card.
  if (!wish || wish->kind != Intention::Kind::End || now_.phase != Phase::Choice || now_.turn != seat) {
    Protocol::ErrEvent error;
    // In his own turn he hears that it was refused, in the opening or the other's turn that it is
    // not his.
    error.set_ty(now_.phase != Phase::Opening && now_.turn == seat ? kRefused : kOthersTurn);
    reply.add_srvevents()->PackFrom(error);
  }
  answer(reply);
}

void Room::GiveUp(int seat) {
  if (IsOver()) return;
  // Nobody counts as the asker, so the empty answer is never called and the seat hears of it like
  // everyone else.
  Do({.kind = Intention::Kind::GiveUp, .side = static_cast<int8_t>(seat)}, kNobody, {});
}

void Room::Aim(int seat, const std::string& cell) {
  aims_[seat] = cell;
  send(1 - seat, 1122, AimOf(seat));
}

Protocol::response1122 Room::AimOf(int seat) const {
  constexpr int kReady = 1, kDropped = 2;
  Protocol::response1122 aim;
  aim.set_op(aims_[seat].empty() ? kDropped : kReady);
  aim.set_teamid(stream_.seat(seat).id);
  aim.set_cellid(aims_[seat]);
  return aim;
}

void Room::Change(int seat, const std::function<void(Battle&)>& change, bool knows) {
  if (!IsTurnOf(seat)) return;
  change(now_);
  // The seat itself is left out only when it knows already. Onlookers always get the new state.
  for (const int to : {0, 1})
    if (to != seat || !knows) send(to, 1111, Snapshot(Stream::Join::Again));
  send(kNobody, 1111, Snapshot(Stream::Join::Watched));
}

void Room::Lend(int seat, int item) {
  if (!IsTurnOf(seat) || !Hand(rules_, now_, seat, item)) return;
  const auto side = static_cast<int8_t>(seat);
  const Side& own = now_.sides[seat];
  // Hand tells nothing, so the events are made here. The new card is the last one in the hand.
  const Events events{
      {.what = What::Cards, .side = side, .cards = {*(own.hand.end() - 1)}},
      {.what = What::Library, .side = side, .cards = {own.library.begin(), own.library.end()}}};
  Protocol::response1112 told;
  stream_.Tell(now_, events, *told.mutable_srvevents());
  for (const int to : {0, 1, kNobody}) send(to, 1112, told);
}

bool Room::WantsToSkip(int seat) {
  wants_to_skip_[seat] = true;
  // A rival that plays by itself never objects.
  return guests_[1 - seat].seat.is_ai || wants_to_skip_[1 - seat];
}

void Room::Do(const Intention& wish, int asker, const Answer& answer) {
  // Keeps the room alive to the end of this call, even if `over` or another callback lets go of
  // its last owner.
  const std::shared_ptr<Room> keep = shared_from_this();
  // Turn, phase and falls are noted before the wish, to see afterwards what it has changed.
  const int turns = now_.half_rounds;
  const bool was_choice = now_.phase == Phase::Choice;
  const std::array felled = outcome_.felled;
  if (!aims_[wish.side].empty()) Aim(wish.side, "");
  Protocol::response1112 told;
  const Events events = Act(wish, told);
  if (note) note(wish);
  if (asker != kNobody) answer(told);
  // The asker already has his answer. Onlookers share the number kNobody with a wish that no seat
  // asked for, and must hear it even then.
  for (const int to : {0, 1, kNobody})
    if ((to != asker || to == kNobody) && !told.srvevents().empty()) send(to, 1112, told);

  // What is still being shown comes first: with 2 seconds left and 3 more for these events, seen_
  // lies 5 seconds ahead.
  const auto show = std::chrono::duration<float>(Show() + pace_.LengthOf(events) * times_.pace);
  seen_ = Clock::now() + std::chrono::duration_cast<Clock::duration>(show);
  plays_ += wish.kind == Intention::Kind::Play;
  // Only a wish from the seat itself ends its row of idle turns. What TimeOut does for it has no
  // asker and so does not count.
  if (asker != kNobody) idle_[asker] = 0;
  has_hinted_ = false;
  for (const int side : {0, 1})
    if (!IsOver() && outcome_.felled[side] > felled[side]) Comment(side);
  // Another turn has begun: its plays are counted from 0 and it gets the full time.
  if (now_.half_rounds != turns) {
    plays_ = 0;
    SetClock(times_.turn);
  } else if (was_choice && now_.phase == Phase::Turn) {
    // After a choice he has what is left of his turn, but at least a sixth of a whole one: with
    // turns of 60 seconds and 4 left, he gets 10.
    SetClock(std::max(times_.turn / 6, ends_ - world_.Now()));
  }
  Continue();
}

/// The wish itself, whoever hears of it.
Events Room::Act(const Intention& wish, Protocol::response1112& told) {
  Events events;
  now_ = Apply(rules_, now_, wish, &events);
  Count(events);
  if (wish.kind == Intention::Kind::GiveUp) outcome_.gave_up = true;
  // Super skills and ordinary cards are counted apart, each for the side that played.
  if (wish.kind == Intention::Kind::Play)
    ++(IsSuperSkill(wish.card) ? outcome_.super_skills : outcome_.cards)[wish.side];
  stream_.Tell(now_, events, *told.mutable_srvevents());
  // The record gets the same events that the seats hear, in the order in which they happened.
  record_.mutable_srvevents()->MergeFrom(told.srvevents());
  return events;
}

/// For the statistics afterwards.
void Room::Count(const Events& events) {
  for (const Event& event : events) {
    // Events of an item name no hero as their source; they are credited to the side whose use
    // began last.
    if (event.what == What::UseBegins) use_side_ = event.side;
    if (event.what == What::Mana && event.change < 0) outcome_.mana[event.side] -= event.change;
    if (event.hero == kNobody) continue;
    Tally& by = event.from == kNobody ? outcome_.items[use_side_] : outcome_.heroes[event.from];
    // What a turn takes from everybody is nobody's; tears are the work of who made them.
    const bool is_blow = event.change < 0 && (event.by != Event::By::Turn || event.from != kNobody);
    // What a shield holds off is credited to the hero who carries it, not to the one who strikes.
    if (event.what == What::Shield && is_blow) outcome_.heroes[event.hero].shielded -= event.change;
    if (event.what != What::Health) continue;
    if (is_blow) by.damage -= event.change;
    if (event.change > 0) by.healing += event.change;
    // Health told as 0 means a fall, and it counts for the opposite side, whoever caused it.
    if (event.value == 0) ++outcome_.felled[1 - SideOf(event.hero)];
  }
}

// ---- Clocks ----

float Room::Show() const {
  return std::max(0.0f, std::chrono::duration<float>(seen_ - Clock::now()).count());
}

void Room::After(asio::steady_timer& timer, float seconds, void (Room::*then)()) {
  // Setting a new expiry also cancels the wait before it, so each timer has one deadline at a
  // time.
  timer.expires_after(std::chrono::duration_cast<Clock::duration>(std::chrono::duration<float>(seconds)));
  // The handler holds the room weakly, so a waiting timer does not keep it alive. The timer is a
  // member of the room and may be touched only after the lock has succeeded.
  timer.async_wait([weak = weak_from_this(), &timer, then](const asio::error_code& stopped) {
    const std::shared_ptr<Room> room = weak.lock();
    if (stopped || !room || room->IsOver()) return;
    if (timer.expiry() > Clock::now()) return;  // set anew while this already stood in the queue
    ((*room).*then)();
  });
}

void Room::SetClock(int seconds) {
  if (IsOver()) return;
  const float show = Show();
  // Clients get whole seconds, with the show rounded to the nearest: 2.6 counts as 3. The timer
  // below uses the exact value and adds the grace.
  ends_ = world_.Now() + seconds + static_cast<int>(show + 0.5f);
  After(clock_, static_cast<float>(seconds) + show + kGrace * times_.pace, &Room::TimeOut);
  Protocol::response1117 turn;
  turn.set_teamid(stream_.seat(now_.turn).id);
  turn.set_endtime(ends_);
  for (const int to : {0, 1, kNobody}) send(to, 1117, turn);
}

void Room::Continue() {
  if (IsOver()) {
    clock_.cancel();
    rival_.cancel();
    outcome_.winner = now_.winner;
    // Adds 1 to the hero's side for each one who still stands.
    for (int cell = 0; cell < kCells; ++cell) outcome_.standing[SideOf(cell)] += now_.heroes[cell].Stands();
    if (over) over(outcome_);
    return;
  }
  if (now_.phase == Phase::Choice) {  // the only clock that he sees is that of his turn
    // He has at least the time for a choice, or the rest of his turn if that is longer. ends_
    // stays as it is, for Do still needs it after the choice.
    const int seconds = std::max(times_.choice, ends_ - world_.Now());
    After(clock_, static_cast<float>(seconds) + Show() + kGrace * times_.pace, &Room::TimeOut);
  }
  LetRivalPlay();
}

void Room::TimeOut() {
  using Kind = Intention::Kind;
  if (now_.phase == Phase::Opening) {
    // Whoever is not ready exchanges nothing. Each side is looked at anew, after the wish of the
    // one before.
    for (const int8_t side : {0, 1})
      if (!now_.sides[side].ready) Do({.kind = Kind::Exchange, .side = side}, kNobody, {});
    return;
  }
  if (now_.phase == Phase::Choice) {
    // Takes the first card offered. There is always one, because Offer does not open a choice
    // without cards.
    return Do({.kind = Kind::Choose, .side = now_.turn, .card = now_.offered[0].uid}, kNobody, {});
  }
  const int8_t side = now_.turn;
  // A turn with a play in it, or one of a rival, starts the count again. The third empty turn in a
  // row gives the battle up.
  idle_[side] = plays_ || guests_[side].seat.is_ai ? 0 : idle_[side] + 1;
  if (idle_[side] >= kIdleTurns) return GiveUp(side);
  Do({.kind = Kind::End, .side = side}, kNobody, {});
}

// ---- Who plays by himself ----

bool Room::Awaits(int side) const {
  // In the opening both sides may be awaited at once, later only the one whose turn it is.
  return now_.phase == Phase::Opening ? !now_.sides[side].ready : !IsOver() && now_.turn == side;
}

Intention Room::WishOf(int side) const {
  const Guest& guest = guests_[side];
  return guest.looks ? ThinkAhead(rules_, now_, side, guest.looks)
                     : Think(rules_, now_, side, guest.mistakes);
}

void Room::PlayOut() {
  while (!IsOver())
    for (const int side : {0, 1})
      if (Awaits(side)) Do(WishOf(side), kNobody, {});
}

void Room::LetRivalPlay() {
  const auto waits = [&](int side) { return guests_[side].seat.is_ai && Awaits(side); };
  if (!waits(0) && !waits(1)) return;
  // The hint is shown for part of the time that he seems to think, so it is taken off here. If he
  // thinks for less than that, he still waits until everything has been shown.
  const float thought = Pace::Thinks(plays_ > 0, std::uniform_real_distribution<float>()(random_));
  After(rival_, std::max(0.0f, Show() + (thought - Pace::kHint) * times_.pace), &Room::RivalPlays);
}

void Room::RivalPlays() {
  for (int side = 0; side < 2; ++side) {
    if (!guests_[side].seat.is_ai || !Awaits(side)) continue;
    const Intention wish = WishOf(side);
    // A play takes two rounds: the first shows the hint and sets the timer, the second does it.
    // Other wishes are done at once. Do clears the mark, so that the next play is hinted at again.
    if (wish.kind != Intention::Kind::Play || has_hinted_) return Do(wish, kNobody, {});
    has_hinted_ = true;
    Hint(side, wish);
    return After(rival_, Pace::kHint * times_.pace, &Room::RivalPlays);  // he will still want the same
  }
}

/// Rivals make a face now and then when somebody falls.
void Room::Comment(int winner) {
  constexpr int kJoy = 1, kAnger = 3;  // rows of Cfg_Emotion_Json
  const int side = std::uniform_int_distribution<int>(0, 1)(random_);
  // One side is drawn by chance, and it must be a rival; even then only one time in three brings a
  // face.
  if (!guests_[side].seat.is_ai || random_() % 3) return;
  Protocol::response1121 emoji;
  emoji.set_teamid(stream_.seat(side).id);
  emoji.set_emoji(side == winner ? kJoy : kAnger);
  for (const int to : {0, 1, kNobody}) send(to, 1121, emoji);
}

/// What the other one sees of a hand before a card leaves it.
void Room::Hint(int side, const Intention& wish) {
  // A super skill's number is its hero's cell plus one, so 4 belongs to cell 3. The aim is
  // remembered, and Do takes it back when the skill is played.
  if (IsSuperSkill(wish.card)) return Aim(side, stream_.CellId(now_, wish.card - 1));
  Protocol::response1118 look;
  look.set_carduid("skill" + std::to_string(wish.card));
  look.set_ty(2);
  send(1 - side, 1118, look);
}

}  // namespace sandbox::battle
