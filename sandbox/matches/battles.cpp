/*
 * Runs battles from the moment their guests sit down until the players are paid, and lets others
 * look on. The map places_ says in which room each user is and whether he plays; it leads a
 * client's messages to his room and the room's messages back to its people. Furnish builds a room
 * and its callbacks, Open, OpenAct or GoOn sets it going, and End frees the places, pays, keeps
 * the replay and removes the journal. A journal holds the seed and the wishes of a running battle,
 * from which GoOn takes it up after a restart.
 */
#include "sandbox/matches/battles.h"

#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/log.h"
#include "model/people/doing.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/FriendResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/acts.h"
#include "sandbox/battle/guests.h"
#include "sandbox/change.h"
#include "sandbox/matches/missed.h"
#include "sandbox/matches/played.h"
#include "sandbox/matches/ranks.h"
#include "sandbox/offers/tasks.h"
#include "sandbox/people/friends.h"
#include "sandbox/people/people.h"
#include "sandbox/people/words.h"
#include "sandbox/player/career.h"
#include "sandbox/player/start_player.h"
#include "sandbox/state.pb.h"

namespace sandbox {

using namespace Protocol;
using battle::kNobody;
using battle::kPlaces;
using battle::Room;
using Join = battle::Stream::Join;

namespace {

constexpr int kAtOnce = 2;             // endType: the client does not wait until it has shown all
// Open appends this to the battle's id, and GoOn finds the journals by it.
constexpr char kEnding[] = ".battle";  // of the names of their journals

/// Trials and the acts of the tutorial leave nothing behind, and begin anew instead of going on.
bool Counts(int type) {
  return type != kTrial && type != kTutorial;
}

/// The battle as a line of a profile. Without an outcome: it has just begun.
BattleRecord LineFor(const Room& room, const Room::Outcome* outcome) {
  BattleRecord line;
  line.set_ty(room.Type());
  line.set_tvid(room.Id());
  // The winner is stored as a user's number, while the outcome names a seat.
  if (outcome) line.set_winnerid(room.Words().seat(outcome->winner).Number());
  for (int side = 0; side < 2; ++side) {
    const battle::Seat& seat = room.Words().seat(side);
    BattleRecordLineup& lineup = *line.add_lineups();
    lineup.set_userid(seat.Number());
    lineup.set_nickname(seat.name);
    lineup.set_avatar(seat.avatar);
    // Heroes, equipment, talents and skins are lists that belong together by index. That is why a
    // hero without a skin still adds a 0.
    for (const battle::Member& member : room.Guests()[side].lineup.members) {
      lineup.add_roleids(member.hero);
      lineup.add_equipids(member.equipment);
      HeroTalent& talent = *lineup.add_herotalents();
      talent.set_heroid(member.hero);
      talent.set_talentid(member.talent);
      const auto skin = seat.skins.find(member.hero);
      lineup.add_skins(skin == seat.skins.end() ? 0 : skin->second);
    }
    // Items are not tied to a hero, so empty slots can be left out.
    for (const int item : room.Guests()[side].lineup.items)
      if (item) lineup.add_itemids(item);
  }
  return line;
}

/// The latest ones, the newest first.
void MeetRival(Change& change, int rival) {
  constexpr int kMost = 10;
  if (!change.servers.accounts.Find(rival)) return;
  auto& rivals = *change.saved.mutable_rivals();
  // Removed first, so that nobody is listed twice. With 7, 3, 5 and a new battle against 5, the
  // list becomes 7, 3, then 7, 3, 5, and after the turn 5, 7, 3.
  rivals.erase(std::remove(rivals.begin(), rivals.end(), rival), rivals.end());
  rivals.Add(rival);
  std::rotate(rivals.begin(), rivals.end() - 1, rivals.end());
  // The list grows by one at most, so removing one is enough.
  if (rivals.size() > kMost) rivals.RemoveLast();
  NoteRival(change, rival);
}

/// What stays of a battle in an account, besides its result.
void Remember(Change& change, const BattleRecord& line, int seat, const Room::Outcome& outcome) {
  constexpr int kMost = 70;  // the newest last: ten a day, for the week that replays are promised for
  auto& lines = *change.player.mutable_brs();
  *lines.Add() = line;
  if (lines.size() > kMost) lines.DeleteSubrange(0, lines.size() - kMost);
  MeetRival(change, line.lineups(1 - seat).userid());
  CountBattle(change, line, seat, outcome);
  // Only for a player who has beaten one of those who live here, not for a battle among these.
  if (const int rival = line.lineups(1 - seat).userid();
      outcome.HasWon(seat) && Accounts::IsPerson(rival) && !Accounts::IsPerson(line.lineups(seat).userid()))
    Admire(change, rival);

  change.Did(Feat::Battle);
  if (outcome.HasWon(seat)) change.Did(Feat::Win);
  change.Did(Feat::CardPlayed, outcome.cards[seat]);
  change.Did(Feat::SuperSkill, outcome.super_skills[seat]);
  change.Did(Feat::HeroFelled, outcome.felled[seat]);
}

/// Those who live here speak the reader's language.
response1111 For(response1111 start, const Session& reader) {
  // The message is taken by value, because the same start goes to several readers who may have
  // different languages.
  for (BTeam& team : *start.mutable_teams())
    for (std::string* words : {team.mutable_nickname(), team.mutable_signature()})
      *words = Sayings::For(*words, *reader.account->saved);
  return start;
}

}  // namespace

// Without a folder for the store the records get an empty path too.
Battles::Battles(Sandbox& servers)
    : servers_(servers),
      random_(std::random_device()()),
      records_(servers.store.Folder().empty() ? "" : servers.store.Folder() / "battles") {}

// Built from the tables at the first call and kept from then on; all rooms share them.
const battle::Rules& Battles::Rules() {
  if (!rules_) rules_.emplace(servers_.tables);
  return *rules_;
}

// The pointer is good only until this user's place is erased, which the end of his battle does.
// Callers that set something going in the room copy the RoomPtr first.
const Battles::Place* Battles::Find(int user) const {
  const auto found = places_.find(user);
  return found == places_.end() ? nullptr : &found->second;
}
const Battles::Place* Battles::Find(Session& session) const {
  return Find(session.UserId());
}

// ---- Running battles ----

/// A room with its guests in it, before anything has happened there.
Battles::RoomPtr Battles::Furnish(Guests guests, int type, unsigned seed) {
  constexpr int kNoHurry = 600;
  battle::Times times = servers_.battle_times;
  // The hands of the lessons are chosen: there is no time to exchange them.
  if (type == kTutorial) times.opening = 0, times.film = times.turn = kNoHurry;
  // Copied because the guests are moved into the room on the next line, while the seats are needed
  // again below.
  const std::array seats{guests[0].seat, guests[1].seat};
  const auto room = std::make_shared<Room>(servers_.loop, servers_.clock, Rules(), servers_.tables,
                                           std::move(guests), type, times, seed);
  // The room owns the callbacks below. A shared pointer in them would be a circle, and the room
  // would never be freed.
  const std::weak_ptr<Room> weak = room;
  room->send = [this, weak](int seat, int number, const google::protobuf::MessageLite& body) {
    if (const RoomPtr here = weak.lock()) Send(*here, seat, number, body);
  };
  room->over = [this, weak](const Room::Outcome& outcome) {
    const RoomPtr here = weak.lock();
    if (!here) return;
    // Giving up a trial ends it at once; otherwise its end waits until the show is over. The room
    // may be gone by then, hence the second lock.
    if (here->Type() != kTrial || outcome.gave_up) return End(here, outcome);
    // Whoever hears of a rehearsal's end leaves at once: first he sees the last blow.
    servers_.loop.Later(here->Show() + servers_.battle_times.pace, [this, weak, outcome] {
      if (const RoomPtr room = weak.lock()) End(room, outcome);
    });
  };
  // The raw pointer serves as the key of the journals. It cannot outlive its room, as the room
  // owns this callback. Battles without a journal are passed over.
  room->note = [this, key = room.get()](const battle::Intention& wish) {
    const auto journal = journals_.find(key);
    if (journal == journals_.end()) return;
    Running step;
    Write(wish, step);
    // Each wish is stored with a standing. GoOn hands both lists to the room that takes the battle
    // up.
    step.add_standings(Standing(Rules(), key->Now()));
    journal->second.Add(step);
  };
  for (int seat = 0; seat < 2; ++seat) {
    const int user = seats[seat].Number();
    // A rival without an account gets no place. Those who live here do, though they are played by
    // the server: so they count as occupied and can be watched.
    if (seats[seat].is_ai && !Accounts::IsPerson(user)) continue;
    // Whoever was looking on elsewhere stops now, and those he watched hear of it before his place
    // is overwritten.
    LeaveAudience(user);
    places_[user] = {room, seat};
  }
  return room;
}

// With a room in before, this battle follows that one and takes over its audience.
Battles::RoomPtr Battles::Open(Guests guests, int type, Join join, const RoomPtr& before) {
  const bool are_rivals = guests[0].seat.is_ai && guests[1].seat.is_ai;
  for (Room::Guest& guest : guests)  // his poster shows what he has reached in this ladder
    if (const Accounts::Account* account = servers_.accounts.Find(guest.seat.Number()))
      guest.seat.rank = RankIn(type, *account->player);
  // Drawn here and not in Furnish, because the journal needs the same seed.
  const unsigned seed = random_();
  const std::string id = records_.NewId();
  const RoomPtr room = Furnish(std::move(guests), type, seed);
  // Furnish has already given the new players their places, so those still in the old room are
  // moved over. The Drop after it then finds just the journal to delete.
  for (auto& [user, place] : places_)
    if (before && place.room == before) place.room = room;  // the audience stays
  if (before) Drop(before);
  // A battle between two that the server plays is not taken up after a restart, so it needs no
  // journal.
  if (!are_rivals && Counts(type)) {
    Running beginning;
    beginning.set_type(type);
    beginning.set_seed(seed);
    Write(room->Guests(), beginning);
    beginning.add_standings(Standing(Rules(), room->Now()));
    journals_[room.get()] = battle::Journal(servers_.store, id + kEnding, beginning);
  }
  // Comes after the places and the journal are set: what the room sends now finds its receivers,
  // and its wishes are written down.
  room->Start(id, join);
  Announce(LineFor(*room, nullptr));
  return room;
}

void Battles::Announce(BattleRecord line) {
  // The time is that of the event, not of the later moment when the listeners hear of it.
  line.set_time(servers_.clock.Now());
  servers_.loop.Later(0, [this, line = std::move(line)] {  // whoever has caused it is through then
    for (const auto& hear : news) hear(line);
  });
}

Battles::RoomPtr Battles::OpenAct(Guests guests, const battle::Act& act) {
  // Copied before the guests are moved, since BeginAct needs them after the room is built.
  const std::array lineups{guests[0].lineup, guests[1].lineup};
  const unsigned seed = random_();
  const RoomPtr room = Furnish(std::move(guests), kTutorial, seed);
  // The act sets out the room before it starts, with the same seed that the room got. There is no
  // journal and no announcement.
  room->SetOut(battle::BeginAct(Rules(), act, lineups, seed));
  room->Start(records_.NewId());
  return room;
}

// Plays a battle to its end at once. Its guests may have places elsewhere, which Furnish
// overwrites and End erases, so all places are put back as they were.
void Battles::PlayOut(Guests guests, int type) {
  const std::map<int, Place> others = places_;
  Open(std::move(guests), type)->PlayOut();
  places_ = others;
}

void Battles::GoOn() {
  // Their replays may not have outlasted a power failure, but these numbers are known.
  for (const Accounts::Account* account : servers_.accounts.All())
    for (const BattleRecord& line : account->player->brs()) records_.Pass(line.tvid());
  for (const auto& [id, running, is_whole, journal] : battle::Journal::Find(servers_.store, kEnding)) {
    records_.Pass(id);
    // A rival without an account can come at any time. Others must still have one and be free:
    // Furnish gives out places at once, so of two journals with the same player only the first
    // goes on.
    const auto may_come = [&](const Running::Guest& guest) {
      const int user = std::atoi(guest.id().c_str());
      return guest.is_rival() || (servers_.accounts.Find(user) && IsFree(user));
    };
    RoomPtr room;
    if (is_whole && std::ranges::all_of(running->guests(), may_come)) {
      room = Furnish(battle::GuestsOf(*running), running->type(), running->seed());
      // Entered before the room goes on, so that later wishes are added to the same journal.
      journals_[room.get()] = journal;
      const std::vector<uint64_t> standings(running->standings().begin(), running->standings().end());
      if (room->GoOn(id, battle::WishesOf(*running), standings)) continue;
    }
    engine::LogWarning("sandbox: the battle {} cannot go on", id);
    // The places given out by Furnish have to be freed again, or these players would stay occupied
    // by a battle that doesn't run.
    if (room) Drop(room);
    WriteOfStopped(servers_, id, *running);
    journal.Delete();  // kept at once with the letters
  }
  // Drafts come after the battles, when those who play have their places back.
  if (go_on_drafting) go_on_drafting();
}

// The listed types go through a draft first, provided that one has been set; without it they open
// directly.
void Battles::Begin(Guests guests, int type) {
  constexpr int kDrafted[] = {kPeak, kArenaOfFriends, kArenaByPassword, kTwinDraft, kTwinDraftByPassword};
  if (std::ranges::find(kDrafted, type) != std::end(kDrafted) && draft)
    draft(std::move(guests), type);
  else
    Open(std::move(guests), type);
}

// Looking on does not count: somebody in an audience is free, somebody in a draft is not.
bool Battles::IsFree(int user) const {
  const Place* place = Find(user);
  return !(place && place->IsPlaying()) && !(drafts && drafts(user));
}

// Removes players and audience alike, and the journal with them. Pass a pointer of your own, not
// the one inside places_, as that one is erased on the way. Whoever needs the places or the
// journal afterwards has to take them out before, as End does.
void Battles::Drop(const RoomPtr& room) {
  std::erase_if(places_, [&](const auto& place) { return place.second.room == room; });
  if (const auto journal = journals_.extract(room.get())) journal.mapped().Delete();
}

// The seat kNobody reaches the audience, because Watch gives it to those who look on.
void Battles::Send(const Room& room, int seat, int number, const google::protobuf::MessageLite& body) {
  for (const auto& [user, place] : places_)
    if (place.room.get() == &room && place.seat == seat)
      if (Session* session = servers_.game.Find(user)) {
        // The start differs for each reader, in its language and in who is looking on at the
        // moment, so it is made anew for each.
        if (const auto* start = dynamic_cast<const response1111*>(&body))
          session->Push(number, For(WithAudience(room, *start), *session));
        else
          session->Push(number, body);
      }
}

std::vector<BattleShowLog> Battles::Statistics(const Room& room, const Room::Outcome& outcome) {
  std::vector<BattleShowLog> lines;
  const auto add = [&](int side, const std::string& cell, const Room::Tally& tally, int level) {
    BattleShowLog& line = lines.emplace_back();
    line.set_teamid(room.Words().seat(side).id);
    line.set_cellid(cell);
    line.set_dam(tally.damage);
    line.set_heal(tally.healing);
    line.set_obs(tally.shielded);
    line.set_lv(level);
  };
  for (int side = 0; side < 2; ++side) {
    // The cells of both sides lie in one row: side 0 has those from 0 to kPlaces - 1, side 1 the
    // next kPlaces.
    for (int cell = side * kPlaces; cell < (side + 1) * kPlaces; ++cell)
      if (room.Now().heroes[cell].id)
        add(side, room.Words().CellId(room.Now(), cell), outcome.heroes[cell], room.Now().heroes[cell].level);
    // The line without a cell holds what the side's items did.
    add(side, "", outcome.items[side], 0);
  }
  return lines;
}

std::shared_ptr<response1444> Battles::Rate(int user, const Place& place, const Room::Outcome& outcome) {
  const Room& room = *place.room;
  const auto result = std::make_shared<response1444>();
  for (BattleShowLog& line : Statistics(room, outcome)) *result->add_showlogs() = std::move(line);
  result->set_endtype(outcome.gave_up ? kAtOnce : 1);
  // The side and not the seat, since a watcher has no seat; his side is that of the player he
  // watches.
  result->set_battleresult(outcome.HasWon(place.side));
  result->set_battletype(room.Type());
  // Watchers get the statistics only. Everything below changes an account.
  if (!place.IsPlaying()) return result;
  Accounts::Account& account = *servers_.accounts.Find(user);
  PlayedBattle played{
      .type = room.Type(), .won = outcome.HasWon(place.side), .felled = outcome.felled[place.seat]};
  played.now = servers_.clock.Now();
  const int today = servers_.clock.Today();
  // Compares days: if the last first win was on day 4, a win on day 5 counts as first and another
  // one on day 5 does not.
  played.first_win = played.won && account.saved->first_win_day() != today;
  if (played.first_win) account.saved->set_first_win_day(today);
  for (int cell = place.seat * kPlaces; cell < (place.seat + 1) * kPlaces; ++cell) {
    if (const int hero = room.Now().heroes[cell].id) played.heroes.push_back(hero);
    if (const int equipment = room.Now().heroes[cell].equipment) played.equipment.push_back(equipment);
  }
  for (const int item : room.Guests()[place.seat].lineup.items)
    if (item) played.items.push_back(item);
  Played(*account.saved, servers_.tables, played, *result);
  return result;
}

/// A rival without an account has as many as the player had.
void Battles::AddStarsOfOther(const Room& room, int seat, response1444& result) const {
  // There must be an entry already, which Pay checks before it calls this.
  const GrStar mine = result.result().star(0);
  const battle::Seat& other = room.Words().seat(seat);
  GrStar& stars = *result.mutable_result()->add_star();
  stars.set_teamid(other.Number());
  // If the player now has 12 stars and 1 came from this battle, the rival shows 11. An account
  // found below replaces this with its own number.
  stars.set_stars(mine.stars() - mine.tfstars());
  const Accounts::Account* account = servers_.accounts.Find(stars.teamid());
  if (!account) return;
  const Player& player = *account->player;
  stars.set_stars(StarsFor(room.Type() == kRanked ? player.ranking() : player.standard()));
  auto& shown = *stars.mutable_cardoriginalstars();
  for (const Card& card : player.cards()) shown[card.cardid()] = card.star();
  if (!Accounts::IsPerson(stars.teamid()) || player.cards().empty()) return;
  const int usual = player.cards(0).star();  // those who live here also play with cards that they don't own
  // insert leaves cards alone that are there already, so owned cards keep their stars and only the
  // others get the usual number.
  const auto add = [&](int card) { shown.insert({card, usual}); };
  for (int cell = seat * kPlaces; cell < (seat + 1) * kPlaces; ++cell) {
    add(room.Now().heroes[cell].id);
    add(room.Now().heroes[cell].equipment);
  }
  for (const int item : room.Guests()[seat].lineup.items) add(item);
}

std::pair<int, Battles::Message> Battles::ResultFor(int user, const Place& place,
                                                    const Room::Outcome& outcome, Change* change) {
  // Types registered through TellEndOf have a message of their own; all others get 1444. The
  // change is null for watchers, who are not paid.
  const auto end = ends_.find(place.room->Type());
  if (end == ends_.end()) return {1444, Rate(user, place, outcome)};
  return {end->second.first, end->second.second(user, place, outcome, change)};
}

void Battles::End(const RoomPtr& room, const Room::Outcome& outcome) {
  std::map<int, Place> players;
  for (const auto& [user, place] : places_) {
    if (place.room != room || Accounts::IsPerson(user)) continue;
    if (place.IsPlaying()) {
      // Copied, because Drop erases these places before Pay needs them.
      players[user] = place;
    } else {
      const auto [number, result] = ResultFor(user, place, outcome, nullptr);
      // Kept until the client confirms that it has heard. If the connection is lost before, Return
      // sends it again.
      unseen_[user] = {number, result};
      if (Session* session = servers_.game.Find(user)) {
        session->Push(number, *result);
        session->WhenHeard([this, user] { unseen_.erase(user); });
      }
    }
  }
  // Taken out before Drop, which would otherwise delete it while nobody has been paid yet.
  const auto journal = journals_.extract(room.get());
  Drop(room);
  if (!players.empty()) Pay(players, outcome);
  if (Counts(room->Type())) {
    BattleRecord line = LineFor(*room, &outcome);
    line.set_time(servers_.clock.Now());
    // Players have had this from Pay already, so only those who live here are left.
    for (const int seat : {0, 1})  // those who live here get nothing for it, but their profiles tell of it
      if (const int user = room->Words().seat(seat).Number(); Accounts::IsPerson(user))
        Change::Make(servers_, user, [&](Change& change) { Remember(change, line, seat, outcome); });
    response1140 record = room->Record();
    for (BattleShowLog& log : Statistics(*room, outcome)) *record.add_showlogs() = std::move(log);
    record.set_winteamid(room->Words().seat(outcome.winner).Number());
    records_.Keep(record);
    Announce(LineFor(*room, &outcome));
  }
  if (journal) journal.mapped().Delete();  // kept at once with the payment
}

/// Both or nobody.
void Battles::Pay(const std::map<int, Place>& players, const Room::Outcome& outcome) {
  const Room& room = *players.begin()->second.room;
  BattleRecord line = LineFor(room, &outcome);
  line.set_time(servers_.clock.Now());
  // The other player's change is reached through the first one with Of, so both belong to the same
  // change.
  Change::Make(servers_, players.begin()->first, [&](Change& first) {
    // All results are worked out before any is sent: AddStarsOfOther reads the other account,
    // which then already includes this battle.
    std::map<int, std::pair<int, Message>> results;
    for (const auto& [user, place] : players)
      results[user] = ResultFor(user, place, outcome, &first.Of(user));
    for (const auto& [user, result] : results) {
      const int seat = players.at(user).seat;
      // Other kinds of results, and ratings without stars, go out unchanged.
      if (auto* rated = dynamic_cast<response1444*>(result.second.get());
          rated && rated->result().star_size())
        AddStarsOfOther(room, 1 - seat, *rated);
      Change& change = first.Of(user);
      change.MustHear(result.first, *result.second, room.Id());
      // Trials and tutorials still get their result but leave nothing in the account.
      if (!Counts(room.Type())) continue;
      Remember(change, line, seat, outcome);
    }
  });
}

// ---- Coming back, looking on ----

response1111 Battles::WithAudience(const Room& room, response1111 start) const {
  for (const auto& [user, place] : places_) {
    // Players have places in the room too and must not be listed as audience.
    if (place.room.get() != &room || place.IsPlaying()) continue;
    start.add_lookusers(user);
    start.add_lookusernames(servers_.accounts.Find(user)->player->actinfo().nickname());
  }
  return start;
}

// The snapshot goes first, since what follows refers to the battle that it shows.
void Battles::LetIn(Session& session, const Room& room, Join join) const {
  session.Push(1111, For(WithAudience(room, room.Snapshot(join)), session));
  // Only for somebody who plays: a watcher has no seat from which to reckon the other one.
  if (join == Join::Again) session.Push(1122, room.AimOf(1 - Find(session)->seat));
  response1112 offer;
  room.Words().TellOffer(room.Now(), *offer.mutable_srvevents());
  if (!offer.srvevents().empty()) session.Push(1112, offer);
}

void Battles::Return(Session& session, Change& change, bool lost_connection) {
  const int me = session.UserId();
  // Taken out whatever happens next, so an old result does not come up again at a later return.
  const auto unseen = unseen_.extract(me);
  const Place* place = Find(me);
  // A player always goes back to his battle. A watcher does so only after a lost connection; with
  // a fresh login he leaves the audience.
  if (place && (place->IsPlaying() || lost_connection))
    return LetIn(session, *place->room, place->IsPlaying() ? Join::Again : Join::Watched);
  LeaveAudience(me);
  if (unseen && lost_connection) return session.Push(unseen.mapped().first, *unseen.mapped().second);
  if (!lost_connection || (drafts && drafts(me))) return;  // he comes back to his draft
  if (IsInTutorial(change.player)) return;                 // the records of the login say where he is
  // If there was nothing to tell, an empty 1120 goes out instead.
  if (!TellMissed(change)) session.Push(1120, response1120());
}

// The other player gets the message in any case; with to_all the sender and the audience get it
// too. What a watcher sends reaches nobody but himself.
void Battles::Relay(Session& session, int number, const google::protobuf::MessageLite& message, bool to_all) {
  const Place* place = Find(session);
  if (!place || !place->IsPlaying()) {
    if (to_all) session.Push(number, message);  // he waits for it, though his battle has just ended
    return;
  }
  Send(*place->room, 1 - place->seat, number, message);
  if (!to_all) return;
  Send(*place->room, place->seat, number, message);
  Send(*place->room, kNobody, number, message);
}

/// Those who play hear it.
void Battles::LeaveAudience(int user) {
  const auto found = places_.find(user);
  if (found == places_.end() || found->second.IsPlaying()) return;
  // Held here, because erasing the place may let go of the last other pointer to the room.
  const RoomPtr room = found->second.room;
  places_.erase(found);
  response1130 left;
  left.set_requserid(user);
  left.set_ty(2);
  for (int seat = 0; seat < 2; ++seat) {
    const battle::Seat& watched = room->Words().seat(seat);
    if (watched.is_ai) continue;
    // Each of the two hears the message with his own number as the one who was watched.
    left.set_lookuserid(watched.Number());
    Send(*room, seat, 1130, left);
  }
}

// Those who live here may be said to be in a battle without having a room. When somebody wants to
// watch, one is opened, with a free rival who is to be watched as well or, failing that, one who
// is ready to play. Null if there is none.
Battles::RoomPtr Battles::OpenFor(int person) {
  int rival = FindPerson(servers_, Looking::ToWatch, person);
  if (!rival || !IsFree(rival)) rival = FindPerson(servers_, Looking::ToPlay, person);
  const auto state = static_cast<Game::Constant::EnumGameModelType>(DoingOf(servers_, person));
  if (!rival) return nullptr;
  return Open({GuestAs(servers_, person), GuestAs(servers_, rival)},
              state == Game::Constant::EnumGameModelType::RankBattle ? kRanked : kStandard);
}

void Battles::Watch(Session& session, const request1130& request) {
  const int me = session.UserId();
  response1130 reply;
  reply.set_requserid(me);
  reply.set_lookuserid(request.lookuserid());
  reply.set_ty(request.ty());
  reply.set_name(session.Player().actinfo().nickname());
  // Anything but 1 means that he stops watching.
  if (request.ty() != 1) {
    LeaveAudience(me);
    return session.Reply(reply);
  }
  if (const Place* mine = Find(me); mine && mine->IsPlaying()) return session.Fail(kGone);
  // Done before the new room is looked for, so he leaves the old audience even if that search
  // fails.
  LeaveAudience(me);
  // Who asks for nobody sees anybody.
  const int who = request.lookuserid() ? request.lookuserid() : FindPerson(servers_, Looking::ToWatch);
  const Place* watched = Find(who);
  // Watching somebody who only watches is not possible. The copy keeps the room alive through the
  // calls below.
  RoomPtr room = watched && watched->IsPlaying() ? watched->room : nullptr;
  if (!room && Accounts::IsPerson(who) && Game::IsInBattle(DoingOf(servers_, who))) room = OpenFor(who);
  if (!room) return session.Fail(kGone);
  // Replaces the number from the request, which is 0 when he asked for nobody in particular.
  reply.set_lookuserid(who);
  // He has no seat, but takes the side of the one he watches, by which his result is told as won
  // or lost.
  places_[me] = {room, kNobody, Find(who)->seat};
  Change::Make(servers_, me, [&](Change& change) { CountWatched(change, room->Id()); });
  // The reply comes before LetIn, so the client knows whom it watches when the start arrives.
  session.Reply(reply);
  if (Session* other = servers_.game.Find(reply.lookuserid())) other->Push(1130, reply);
  LetIn(session, *room, Join::Watched);
}

// Of "1_500_42" the record 42 is looked up. A name without "_" is used whole, because npos + 1 is
// 0.
void Battles::Replay(Session& session, const std::string& name) {
  // Server, time and number, joined by "_"
  std::optional<response1140> record = records_.Find(name.substr(name.rfind('_') + 1));
  if (!record) return session.Fail(kGone);
  // A replay counts as watched just like a running battle.
  Change::Make(servers_, session.UserId(),
               [&](Change& change) { CountWatched(change, record->rsp1111().battleid()); });
  *record->mutable_rsp1111() = For(record->rsp1111(), session);
  session.Reply(*record);
}

// ---- Messages ----

namespace {

const Serves kBattles([](Sandbox& servers) {
  GameServer& game = servers.game;
  Battles& battles = *servers.battles;
  game.OnPlayer<request1112>(1112, [&battles](Session& session, const request1112& request) {
    const auto answer = [&](const response1112& events) { session.Reply(events); };
    const Battles::Place* place = battles.Find(session);
    // Just the first event is used. The RoomPtr is copied because a wish can end the battle, which
    // erases the place and could free the room in the middle of its own call.
    if (place && place->IsPlaying() && !request.clntevents().empty())
      Battles::RoomPtr(place->room)->Wish(place->seat, request.clntevents(0), answer);
    else
      answer(response1112());  // or the client would wait
  });
  game.OnPlayer<request1113>(1113, [&servers, &battles](Session& session, const request1113& request) {
    constexpr int kGiveUp = 1, kWin = 2;
    response1113 reply;
    reply.set_userid(session.UserId());
    // Sent before anybody gives up, so that it arrives ahead of the result.
    session.Reply(reply);
    const Battles::Place* place = battles.Find(session);
    if (!place || !place->IsPlaying()) return;
    if (request.op() == kGiveUp) Battles::RoomPtr(place->room)->GiveUp(place->seat);
    // A tester wins by letting the other seat give up; from anybody else this op has no effect.
    if (request.op() == kWin && servers.accounts.testers.contains(session.Player().actinfo().uuid()))
      Battles::RoomPtr(place->room)->GiveUp(1 - place->seat);
  });
  game.OnPlayer<request1118>(1118, [&battles](Session& session, const request1118& request) {
    response1118 look;
    look.set_carduid(request.carduid());
    look.set_ty(request.ty());
    // Goes to the other player alone, neither back to the sender nor to the audience.
    battles.Relay(session, 1118, look);
  });
  game.OnPlayer<request1121>(1121, [&battles](Session& session, const request1121& request) {
    response1121 emoji;
    emoji.set_teamid(std::to_string(session.UserId()));
    emoji.set_emoji(request.emoji());
    battles.Relay(session, 1121, emoji, true);
  });
  game.OnPlayer<request1122>(1122, [&battles](Session& session, const request1122& request) {
    constexpr int kReady = 1;
    const Battles::Place* place = battles.Find(session);
    // Any op but kReady clears the aim by passing an empty cell.
    if (place && place->IsPlaying())
      place->room->Aim(place->seat, request.op() == kReady ? request.cellid() : "");
  });
  game.OnPlayer<request1123>(1123, [&battles](Session& session, const request1123&) {
    const Battles::Place* place = battles.Find(session);
    if (!place || !place->IsPlaying()) return;
    response1123 skip;
    skip.set_op(place->room->WantsToSkip(place->seat) ? 2 : 1);
    skip.set_teamid(std::to_string(session.UserId()));
    battles.Relay(session, 1123, skip, true);
  });
  game.OnPlayer<request1130>(
      1130, [&battles](Session& session, const request1130& request) { battles.Watch(session, request); });
  game.OnPlayer<request1140>(1140, [&battles](Session& session, const request1140& request) {
    battles.Replay(session, request.battleid());
  });
  // The login asks this while it writes its reply. Somebody who merely looks on is not waited for.
  game.waits_in_battle = [&battles](int user) {
    const Battles::Place* place = battles.Find(user);
    return place && place->IsPlaying();
  };
  game.on_return = [&battles](Session& session, Change& change, bool lost) {
    battles.Return(session, change, lost);
  };
});

}  // namespace
}  // namespace sandbox
