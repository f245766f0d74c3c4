/*
 * Lets a player try a hero in a battle of type kTrial and change things while it runs. Start
 * builds his team around the hero and opens the battle; StartAgain opens a new one from the old
 * room. The other three requests go through TurnOf, which allows them in his own turn alone, and
 * answer the client before they alter the room by Lend or Change. There is no store of trials
 * here: each request finds the battle through servers.battles, and the seat remembers which hero
 * is tried.
 */
#include <algorithm>
#include <array>
#include <set>
#include <string>
#include <utility>

#include "config/hero_tables.h"
#include "proto/proto_Request/GameLevelRequest.pb.h"
#include "proto/proto_Response/GameLevelResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/guests.h"
#include "sandbox/battle/refit.h"
#include "sandbox/matches/battles.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// Trials: a battle with a hero that one may not own yet, whose things can be changed while it runs.

namespace sandbox {
namespace {

using namespace Protocol;
using battle::kPlaces;
using Join = battle::Stream::Join;

// A hero without a row has class 0, which Start takes as a reason to refuse.
int ClassOf(const Tables& tables, int hero) {
  const auto* row = tables.Row<Game::Cfg_Hero_JsonReader>(hero);
  return row ? row->heroType : 0;
}

/// The tried hero first, then those of the player's team who are of other classes.
battle::Room::Guest WithHero(const Player& player, const Tables& tables, int hero, int skin) {
  battle::Room::Guest guest = battle::GuestOf(player);
  auto& members = guest.lineup.members;
  const auto same = std::ranges::find_if(
      members, [&](const auto& member) { return ClassOf(tables, member.hero) == ClassOf(tables, hero); });
  // The tried hero takes the place of the member of his class, so that no class is doubled; where
  // none matches, the last member has to go.
  const size_t place = same == members.end() ? kPlaces - 1 : same - members.begin();
  // If the hero is already in the team, his own level and talent stay as they are.
  if (members[place].hero != hero) {
    const auto own = std::ranges::find(player.roles(), hero, &Role::rolecfgid);
    members[place].hero = hero;
    members[place].level = own == player.roles().end() ? 1 : own->rolelv();
    // A talent belongs to one hero, so that of the member who leaves can't be passed on.
    members[place].talent = 0;
  }
  guest.seat.skins[hero] = skin;
  // The hero moves to the front and the first member takes the place he leaves: if he replaced the
  // second of A, B and C, the order is now hero, A, C.
  std::swap(members[0], members[place]);
  guest.seat.tried = hero;
  return guest;
}

// The rival is sought for the team as it is with the tried hero in it, not for the player's usual
// one.
void Begin(Sandbox& servers, Session& session, int hero, int skin, Join join) {
  const battle::Room::Guest guest = WithHero(session.Player(), servers.tables, hero, skin);
  const battle::Room::Guest rival =
      battle::RivalFor(guest, servers.tables, servers.battles->Random(), /*wins=*/0);
  servers.battles->Open({guest, rival}, kTrial, join);
}

/// The player's running trial; null when he is in none.
const Battles::Place* TrialOf(Sandbox& servers, Session& session) {
  const Battles::Place* place = servers.battles->Find(session);
  return place && place->IsPlaying() && place->room->Type() == kTrial ? place : nullptr;
}

/// The same while it is his turn there; else he is refused: his list of cards was open for too long.
const Battles::Place* TurnOf(Sandbox& servers, Session& session) {
  // On null the player has already been told why, kStale for a wrong moment and kGone for no
  // trial, so callers just return.
  const Battles::Place* place = TrialOf(servers, session);
  if (place && place->room->IsTurnOf(place->seat)) return place;
  session.Fail(place ? kStale : kGone);
  return nullptr;
}

void Start(Sandbox& servers, Session& session, const request1501& request) {
  if (!servers.battles->IsFree(session.UserId()) || !ClassOf(servers.tables, request.cfgid()))
    return session.Fail(kGone);
  session.Reply(response1501());
  Begin(servers, session, request.cfgid(), request.skinid(), Join::New);
}

/// The cell of one of the player's heroes; kNobody when he is not there.
int CellOf(const Battles::Place& place, int hero) {
  // Each side has kPlaces cells in a row, the first at seat * kPlaces. Heroes move within them, so
  // a cell found before a change of order may hold another hero afterwards.
  for (int cell = place.seat * kPlaces; cell < (place.seat + 1) * kPlaces; ++cell)
    if (place.room->Now().heroes[cell].id == hero) return cell;
  return battle::kNobody;
}

/// The tried hero keeps what he has been lent: much of it only counts from the start.
void StartAgain(Sandbox& servers, Session& session, const request1504&) {
  const Battles::Place* place = TrialOf(servers, session);
  if (!place) return session.Fail(kGone);
  const Battles::RoomPtr old = place->room;
  Battles::Guests guests = old->Guests();
  // If the tried hero is no longer in his cells, the guests go in again just as the old room had
  // them.
  const int tried = CellOf(*place, old->Words().seat(place->seat).tried);
  if (tried != battle::kNobody) {
    const battle::Hero& hero = old->Now().heroes[tried];
    // Members are matched by hero and not by place, since Rearrange may have changed the order on
    // the board. Level, equipment and talent are carried over; whatever else the battle has done
    // to the hero is not.
    for (battle::Member& member : guests[place->seat].lineup.members)
      if (member.hero == hero.id)
        member = {hero.id, hero.level, hero.equipment, hero.equipment_level, hero.talent};
  }
  session.Reply(response1504());
  servers.battles->Open(std::move(guests), kTrial, Join::Again, old);
}

void GiveCard(Sandbox& servers, Session& session, const request1505& request) {
  const Battles::Place* place = TurnOf(servers, session);
  if (!place) return;
  const battle::Rules& rules = servers.battles->Rules();
  const Battles::RoomPtr room = place->room;
  const int seat = place->seat, card = request.itemid();
  const int cell = CellOf(*place, room->Words().seat(seat).tried);
  response1505 reply;
  const auto& owned = session.Player().equips();
  const auto own = std::ranges::find(owned, card, &Equip::equipid);
  // A card that the player doesn't own is lent at level 1.
  const int level = own == owned.end() ? 1 : own->equiplv();
  // A card that is no equipment at this level, or that finds no tried hero to wear it, goes to the
  // hand instead. Only this way does the hand limit count.
  if (cell == battle::kNobody || !rules.EquipmentAt(card, level)) {
    const battle::Battle& now = room->Now();
    if (now.sides[seat].hand.size() >= battle::HandLimit(rules, now, seat)) return session.Fail(kHandFull);
    session.Reply(reply);
    return room->Lend(seat, card);
  }
  reply.set_roleuid(room->Words().CellId(room->Now(), cell));
  reply.set_equipid(card);
  reply.set_equiplv(level);
  session.Reply(reply);
  room->Change(seat, [&](battle::Battle& now) { battle::Equip(rules, now, cell, card, level); });
}

void Rearrange(Sandbox& servers, Session& session, const request1506& request) {
  const Battles::Place* place = TurnOf(servers, session);
  if (!place) return;
  const Battles::RoomPtr room = place->room;
  const int seat = place->seat;
  // At index i stands the place, counted within the side, of the hero who is to come to place i.
  std::array<int, kPlaces> order{};
  std::set<int> seen;
  for (int i = 0; i < std::min(kPlaces, request.roleuids_size()); ++i) {
    const int cell = room->Words().CellOf(room->Now(), request.roleuids(i));
    // Unknown ids, those of the other side and repeated ones are not counted. As all places have
    // to be seen, only a complete order of the player's own heroes gets past the check below.
    if (cell != battle::kNobody && battle::SideOf(cell) == seat && seen.insert(cell).second)
      order[i] = cell % kPlaces;
  }
  if (seen.size() != kPlaces) return session.Fail(kGone);
  response1506 reply;
  *reply.mutable_roleuids() = request.roleuids();
  session.Reply(reply);
  room->Change(seat, [&](battle::Battle& now) { battle::Rearrange(now, seat, order); }, /*knows=*/true);
}

void Teach(Sandbox& servers, Session& session, const request1507& request) {
  const Battles::Place* place = TurnOf(servers, session);
  if (!place) return;
  const int cell = CellOf(*place, request.rolecfgid()), talent = request.talentid();
  // The last digit of a talent's id is its number within the hero: 10213 / 10 = 1021, so it fits
  // hero 1021 alone. Talent 0 passes for any hero on the board.
  if (cell == battle::kNobody || (talent && talent / 10 != request.rolecfgid())) return session.Fail(kGone);
  response1507 reply;
  reply.set_rolecfgid(request.rolecfgid());
  reply.set_talentid(talent);
  session.Reply(reply);
  const battle::Rules& rules = servers.battles->Rules();
  const Battles::RoomPtr room = place->room;
  // The talent is first taught to a copy, as its effects have to be compared with the battle as it
  // still is. The room then takes over this very copy, so what was compared is what comes into
  // force.
  battle::Battle taught = room->Now();
  battle::Teach(rules, taught, cell, talent);
  const bool is_all = Standing(rules, taught) == Standing(rules, room->Now());  // and no card or state comes
  room->Change(place->seat, [&](battle::Battle& now) { now = taught; }, is_all);
}

const Serves kTrials([](Sandbox& servers) {
  // Takes the request type from the handler's signature, so number and handler are all that a new
  // request needs. The handlers keep a reference to servers, which therefore has to outlive them.
  const auto add = [&]<class Request>(int number, void (*handle)(Sandbox&, Session&, const Request&)) {
    servers.game.OnPlayer<Request>(number, [&servers, handle](Session& session, const Request& request) {
      handle(servers, session, request);
    });
  };
  add(1501, &Start);
  add(1504, &StartAgain);
  add(1505, &GiveCard);
  add(1506, &Rearrange);
  add(1507, &Teach);
  // The result is worked out per place: the same outcome is a win for one side and a loss for the
  // other.
  servers.battles->TellEndOf(
      kTrial, 1502, [](int, const Battles::Place& place, const battle::Room::Outcome& outcome, Change*) {
        const auto result = std::make_shared<response1502>();
        result->set_res(outcome.HasWon(place.side));
        return result;
      });
});

}  // namespace
}  // namespace sandbox
