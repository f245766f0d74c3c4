/*
 * Finds opponents for players who ask for a battle, runs the rooms they fight in and hands out the
 * results. A request to play puts the user into waiting_; a shared timer then lets Meet pair those
 * who wait, or give them a rival, and Open makes the room. The room speaks back through two
 * callbacks, which lead to Send while it runs and to End when it is over. Messages find their way
 * through places_, which says what room and seat a user has: Open fills it before the room starts,
 * and End clears it.
 */
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <ctime>
#include <deque>
#include <map>
#include <optional>
#include <random>

#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Request/BaseRequest.pb.h"
#include "proto/proto_Request/BattleRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/room.h"
#include "sandbox/played.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// Battles: finding an opponent, the running ones, watching one, seeing one again.

namespace sandbox {
namespace {

using namespace Protocol;
using battle::kNobody;
using battle::kPlaces;
using battle::Room;

// Sent when a request cannot be met: the player already has a place, there is no battle to watch,
// or no record has that id.
constexpr int kGone = 200002;
// With the 101st battle the oldest record drops out, and asking for it then fails with kGone.
constexpr size_t kRecords = 100;

class Battles : public std::enable_shared_from_this<Battles> {
 public:
  explicit Battles(Sandbox& servers)
      : servers_(servers), wait_(servers.loop.io), random_(std::random_device()()) {}

  void Serve();

 private:
  using RoomPtr = std::shared_ptr<Room>;
  // A user has one at most, as places_ goes by user. It shares ownership of the room, so a room
  // lives at least as long as somebody has a place in it.
  struct Place {
    RoomPtr room;
    int seat = kNobody;  // looks on
  };

  const battle::Rules& Rules() {
    if (!rules_) rules_.emplace(servers_.tables);
    return *rules_;
  }
  static int Me(Session& session) { return session.Player().actinfo().userid(); }
  // Points into places_, so it must not be used once that entry is erased, which End does. Null
  // when the user neither plays nor looks on.
  Place* PlaceOf(Session& session) {
    const auto found = places_.find(Me(session));
    return found == places_.end() ? nullptr : &found->second;
  }

  void Match(Session& session, const request1443& request);
  void Meet();
  Room::Guest Player(int user);
  Room::Guest Rival(const Room::Guest& player, int battles_won);
  void Open(std::array<Room::Guest, 2> guests, int type);
  void Send(Room& room, int seat, int number, const google::protobuf::MessageLite& body);
  void End(const RoomPtr& room, const Room::Outcome& outcome);
  void Return(Session& session, bool lost_connection);
  void Watch(Session& session, const request1130& request);
  template <class Message>
  void Relay(Session& session, const Message& message, int number, bool to_all = false);
  /// Only for those who have signed in.
  template <class Request>
  void On(int number, std::function<void(Session&, const Request&)> handler) {
    servers_.game.On<Request>(number,
                              [handler = std::move(handler)](Session& session, const Request& request) {
                                // Without an account the request is dropped and gets no answer, so
                                // handlers may count on session.account.
                                if (session.account) handler(session, request);
                              });
  }

  Sandbox& servers_;
  std::optional<battle::Rules> rules_;
  std::map<int, Place> places_;  // by user
  std::map<int, int> waiting_;   // for an opponent: user, battle type
  asio::steady_timer wait_;
  std::mt19937 random_;
  std::deque<response1140> records_;
  // Filled by End, emptied by Return. A later result takes the place of an earlier one.
  std::map<int, response1444> missed_;  // results that came while the player was away
  // Set by Open when both seats are rivals and cleared by End, so that people who come to watch
  // meanwhile share one battle.
  RoomPtr rivals_;                      // two of them, for somebody who wants to watch
  int last_id_ = 0;
};

// ---- Finding an opponent ----

void Battles::Match(Session& session, const request1443& request) {
  const int me = Me(session);
  response1443 reply;
  reply.set_itype(request.itype());
  reply.set_battletype(request.battletype());
  // Type 1 joins the queue, anything else leaves it.
  if (request.itype() == 1) {
    // Looking on counts as a place too: he has to stop watching before he can queue.
    if (places_.contains(me)) return session.Fail(kGone);
    waiting_[me] = request.battletype();
    const float seconds = std::uniform_real_distribution<float>(2, 4)(random_) * servers_.battle_times.pace;
    // One timer serves everybody. Setting it anew cancels a wait still pending, whose handler then
    // gets an error and does nothing, so a single Meet deals with all who have queued by then.
    wait_.expires_after(std::chrono::milliseconds(static_cast<int>(seconds * 1000)));
    wait_.async_wait([this](const asio::error_code& stopped) {
      if (!stopped) Meet();
    });
  } else {
    // Nothing to erase means that he no longer waits, as when Meet has already taken him; the
    // client then learns that leaving came too late.
    reply.set_havebattle(waiting_.erase(me) == 0);
  }
  session.Reply(reply);
}

/// Two who want the same play each other; whoever is left plays a rival.
void Battles::Meet() {
  // Who has no session any more is dropped first, or somebody would be paired with a player who
  // has left.
  std::erase_if(waiting_, [this](const auto& who) { return !servers_.game.Find(who.first); });
  while (!waiting_.empty()) {
    // A copy, since the entry is erased on the next line. It has to go before the search, or he
    // would find himself. With users 3 and 9 waiting for type 7 and user 5 for type 1, 3 meets 9
    // and 5 gets a rival.
    const auto [first, type] = *waiting_.begin();
    waiting_.erase(waiting_.begin());
    const auto second =
        std::find_if(waiting_.begin(), waiting_.end(), [&](const auto& who) { return who.second == type; });
    const Room::Guest player = Player(first);
    if (second == waiting_.end()) {
      Open({player, Rival(player, servers_.accounts.Find(first)->player->newarena().winbattlecount())}, type);
    } else {
      // Taken out before the erase, which makes the iterator invalid.
      const int other = second->first;
      waiting_.erase(second);
      Open({player, Player(other)}, type);
    }
  }
}

/// The team in use, as strong as it is now.
Room::Guest Battles::Player(int user) {
  // The user must have an account: the result of Find is used unchecked.
  const Protocol::Player& player = *servers_.accounts.Find(user)->player;
  Room::Guest guest;
  // Open and End turn this text back into a number, so it has to stay a plain decimal.
  guest.seat.id = std::to_string(user);
  guest.seat.name = player.actinfo().nickname();
  guest.seat.avatar = player.baseinfo().avatar();
  guest.seat.rank = player.ranking().rank();
  guest.seat.collects.assign(player.baseinfo().mycollects().begin(), player.baseinfo().mycollects().end());
  guest.lineup.player_level = player.baseinfo().playerlv();

  const Lineup* lineup = nullptr;
  // The first lineup serves when none is marked as used; if several are, the last of them wins.
  for (const Lineup& each : player.lineups())
    if (!lineup || each.used()) lineup = &each;
  if (!lineup) return guest;
  for (int place = 0; place < std::min(kPlaces, lineup->members_size()); ++place) {
    const LineupMember& member = lineup->members(place);
    battle::Member& hero = guest.lineup.members[place];
    for (const Role& role : player.roles()) {
      // The lineup only names the role. Its hero, level and skin are read from the player's roles
      // now, so a hero raised since the lineup was made fights at his new level. If no role
      // matches, the place has no hero.
      if (role.roleuid() != member.roleuid()) continue;
      hero.hero = role.rolecfgid();
      hero.level = role.rolelv();
      guest.seat.skins[place] = role.skin();
    }
    hero.talent = member.talentid();
    for (const Equip& equip : player.equips()) {
      if (equip.equipid() != member.equipid()) continue;
      hero.equipment = equip.equipid();
      hero.equipment_level = equip.equiplv();
    }
  }
  // A guest has room for two items, whatever the lineup holds.
  for (int i = 0; i < std::min(2, lineup->itemsid_size()); ++i) guest.lineup.items[i] = lineup->itemsid(i);
  return guest;
}

/// Somebody about as strong: the player's mean level, as much equipment and as many items. The first battles
/// are easy ones.
Room::Guest Battles::Rival(const Room::Guest& player, int battles_won) {
  const bool is_new = battles_won < 3;
  int level = 0, heroes = 0, equipment = 0;
  for (const battle::Member& member : player.lineup.members) {
    if (!member.hero) continue;
    ++heroes;
    level += member.level;
    equipment += member.equipment != 0;
  }
  // Half the count is added first, so that the division rounds to the nearest: levels 5, 6 and 6
  // give (17 + 1) / 3 = 6, where 17 / 3 would give 5. Without heroes the level is 1.
  level = heroes ? std::max(1, (level + heroes / 2) / heroes) : 1;
  const auto items =
      std::count_if(player.lineup.items.begin(), player.lineup.items.end(), [](int item) { return item; });

  std::vector<const nlohmann::json*> rows;
  for (const nlohmann::json& row : servers_.tables.Rows("Cfg_ArenaNPC_Json")) {
    // In the first three battles only rows 4 and 101 come up; afterwards those above 101 join
    // them.
    const int id = row.value("id", 0);
    if (id == 4 || id == 101 || (!is_new && id > 101)) rows.push_back(&row);
  }
  Room::Guest rival{.mistakes = is_new ? 40 : 20};
  rival.seat.is_rival = true;
  rival.seat.id = "101";
  rival.lineup.player_level = player.lineup.player_level;
  // Without a row to draw, rows.size() - 1 below would wrap round to a huge number. The rival then
  // keeps the id set above and has no heroes.
  if (rows.empty()) return rival;
  const nlohmann::json& row = *rows[std::uniform_int_distribution<size_t>(0, rows.size() - 1)(random_)];
  rival.seat.id = std::to_string(row.value("id", 0));
  rival.seat.avatar = std::to_string(row.value("portrait", 0)) + "_0";
  rival.seat.rank = player.seat.rank;
  for (int place = 0; place < kPlaces; ++place) {
    const std::string number = std::to_string(place);
    battle::Member& hero = rival.lineup.members[place];
    hero = {.hero = row.value("heroId" + number, 0), .level = level, .equipment_level = level};
    // As many pieces as the player has, given to the first places: with two of them, places 0 and
    // 1 are equipped.
    if (place < equipment) hero.equipment = row.value("equip" + number, 0);
  }
  // The table counts these columns from 1, unlike those for heroes and equipment, which begin at
  // 0.
  for (int i = 0; i < items; ++i) rival.lineup.items[i] = row.value("prop" + std::to_string(i + 1), 0);
  return rival;
}

// ---- Running battles ----

void Battles::Open(std::array<Room::Guest, 2> guests, int type) {
  // Copied because the guests are moved into the room on the next line, while the seats are still
  // needed afterwards.
  const std::array seats{guests[0].seat, guests[1].seat};
  const auto room = std::make_shared<Room>(servers_.loop.io, Rules(), servers_.tables, std::move(guests),
                                           type, servers_.battle_times, random_());
  // The room owns these callbacks. A shared pointer in them would make it own itself, and it would
  // never be freed.
  const std::weak_ptr<Room> weak = room;
  room->send = [this, weak](int seat, int number, const google::protobuf::MessageLite& body) {
    if (const RoomPtr here = weak.lock()) Send(*here, seat, number, body);
  };
  room->over = [this, weak](const Room::Outcome& outcome) {
    // The locked pointer keeps the room alive through End, which drops those in places_.
    if (const RoomPtr here = weak.lock()) End(here, outcome);
  };
  // Has to come before Start, as Send finds receivers through places_. Rivals are left out: their
  // ids are rows of a table and might equal a user's number.
  for (int seat = 0; seat < 2; ++seat)
    if (!seats[seat].is_rival) places_[std::stoi(seats[seat].id)] = {room, seat};
  room->Start(std::to_string(++last_id_));
  if (seats[0].is_rival && seats[1].is_rival) rivals_ = room;
}

void Battles::Send(Room& room, int seat, int number, const google::protobuf::MessageLite& body) {
  // With kNobody as the seat this reaches all who look on in the room. For a rival's seat no place
  // matches, so nothing goes out; a player without a session is passed over.
  for (const auto& [user, place] : places_)
    if (place.room.get() == &room && place.seat == seat)
      if (Session* session = servers_.game.Find(user)) session->Push(number, body);
}

void Battles::End(const RoomPtr& room, const Room::Outcome& outcome) {
  response1444 common;
  common.set_endtype(outcome.gave_up ? 2 : 1);
  const auto add = [&](int side, const std::string& cell, const Room::Tally& tally, int level) {
    BattleShowLog& line = *common.add_showlogs();
    line.set_teamid(room->Words().seat(side).id);
    line.set_cellid(cell);
    line.set_dam(tally.damage);
    line.set_heal(tally.healing);
    line.set_obs(tally.shielded);
    line.set_lv(level);
  };
  // Side 0 has the first kPlaces cells and side 1 the next kPlaces; empty cells get no line. A
  // last line per side, with no cell and level 0, sums up its items.
  for (int side = 0; side < 2; ++side) {
    for (int cell = side * kPlaces; cell < (side + 1) * kPlaces; ++cell)
      if (room->Now().heroes[cell].id)
        add(side, room->Words().CellId(room->Now(), cell), outcome.heroes[cell],
            room->Now().heroes[cell].level);
    add(side, "", outcome.items[side], 0);
  }

  for (auto place = places_.begin(); place != places_.end();) {
    if (place->second.room != room) {
      ++place;
      continue;
    }
    // A copy again, for the place is erased before the result is worked out. By the time he hears
    // of the end he is free to queue or watch.
    const auto [user, where] = *place;
    place = places_.erase(place);
    response1444 result = common;
    result.set_battletype(room->Type());
    // A seat below 0 becomes 0, which shows the outcome from the first side.
    result.set_battleresult(outcome.winner == std::max(0, where.seat));
    // Only those who played have the battle counted. It is counted and saved before the result is
    // pushed, so whoever hears of it has it in his account already.
    if (where.seat != kNobody) {
      Accounts::Account& account = *servers_.accounts.Find(user);
      PlayedBattle played{
          .type = room->Type(), .won = outcome.winner == where.seat, .felled = outcome.felled[where.seat]};
      for (int cell = where.seat * kPlaces; cell < (where.seat + 1) * kPlaces; ++cell)
        if (const int hero = room->Now().heroes[cell].id) played.heroes.push_back(hero);
      Played(*account.player, servers_.tables, played, result);
      servers_.accounts.Save(account);
    }
    if (Session* session = servers_.game.Find(user))
      session->Push(1444, result);
    else if (where.seat != kNobody)
      missed_[user] = std::move(result);
  }

  response1140 record = room->Record();
  *record.mutable_showlogs() = common.showlogs();
  // Ids of players and of rivals are both decimal numbers, which lets the winner be given as one.
  record.set_winteamid(std::stoi(room->Words().seat(outcome.winner).id));
  records_.push_back(std::move(record));
  if (records_.size() > kRecords) records_.pop_front();
  if (rivals_ == room) rivals_ = nullptr;
}

/// Somebody has signed in. He may have left a battle behind.
void Battles::Return(Session& session, bool lost_connection) {
  // He who still plays gets the whole battle as it stands, however he came back. An onlooker
  // instead loses his place below.
  if (const Place* place = PlaceOf(session); place && place->seat != kNobody)
    return session.Push(1111, place->room->Snapshot(battle::Stream::Road::Again));
  places_.erase(Me(session));
  if (!lost_connection) return;
  const auto missed = missed_.find(Me(session));
  if (missed == missed_.end()) return session.Push(1120, response1120());
  // The late result goes out with endtype 2, whatever End had put there, and is then forgotten so
  // that it comes once.
  missed->second.set_endtype(2);
  session.Push(1444, missed->second);
  missed_.erase(missed);
}

/// From one player to the other, or to everybody.
template <class Message>
void Battles::Relay(Session& session, const Message& message, int number, bool to_all) {
  const Place* place = PlaceOf(session);
  if (!place || place->seat == kNobody) return;
  // The other seat: 1 - 0 = 1 and 1 - 1 = 0. Messages from people who merely look on were dropped
  // above.
  Send(*place->room, 1 - place->seat, number, message);
  if (!to_all) return;
  Send(*place->room, place->seat, number, message);
  Send(*place->room, kNobody, number, message);
}

void Battles::Watch(Session& session, const request1130& request) {
  response1130 reply;
  reply.set_requserid(Me(session));
  reply.set_lookuserid(request.lookuserid());
  reply.set_ty(request.ty());
  reply.set_name(session.Player().actinfo().nickname());
  if (request.ty() != 1) {
    // Takes away an onlooker's place only. A player who sends this keeps his seat, or his battle
    // would go on without him.
    if (const Place* place = PlaceOf(session); place && place->seat == kNobody) places_.erase(Me(session));
    session.Reply(reply);
    return;
  }
  const auto watched = places_.find(request.lookuserid());
  RoomPtr room = watched == places_.end() ? nullptr : watched->second.room;
  // Alone at home one watches two rivals.
  if (!room && !PlaceOf(session)) {
    if (!rivals_) {
      const Room::Guest me = Player(Me(session));
      // Three victories count as no longer new, which opens the wider choice of rows. The two are
      // drawn until their ids differ, and here they make no mistakes.
      Room::Guest first = Rival(me, 3), second = Rival(me, 3);
      first.mistakes = second.mistakes = 0;
      while (second.seat.id == first.seat.id) second = Rival(me, 3);
      // Both seats are rivals, so Open also sets rivals_, which is read right below.
      Open({first, second}, 1);
    }
    room = rivals_;
    reply.set_lookuserid(std::stoi(room->Words().seat(0).id));
  }
  // Whoever has a place already, playing or looking on, must give it up before he can watch
  // another.
  if (!room || PlaceOf(session)) return session.Fail(kGone);
  places_[Me(session)] = {room, kNobody};
  session.Reply(reply);
  if (Session* other = servers_.game.Find(request.lookuserid())) other->Push(1130, reply);
  session.Push(1111, room->Snapshot(battle::Stream::Road::Watched));
}

// Ties the requests to their handlers and gives the game its two hooks. The object must belong to
// a shared pointer, as shared_from_this needs one; the copy in on_return keeps it alive for the
// handlers, which hold a bare this.
void Battles::Serve() {
  On<request1443>(1443, [this](Session& s, const request1443& r) { Match(s, r); });
  On<request1112>(1112, [this](Session& session, const request1112& request) {
    const auto answer = [&](const response1112& events) { session.Reply(events); };
    const Place* place = PlaceOf(session);
    // Only the first event of a request is played.
    if (place && place->seat != kNobody && !request.clntevents().empty())
      place->room->Wish(place->seat, request.clntevents(0), answer);
    else
      answer(response1112());  // or the client would wait
  });
  On<request1113>(1113, [this](Session& session, const request1113& request) {
    response1113 reply;
    reply.set_userid(Me(session));
    session.Reply(reply);
    const Place* place = PlaceOf(session);
    // A copy of the pointer, because giving up can end the battle: End then erases the place, and
    // the room might be destroyed while its own method still runs.
    if (place && place->seat != kNobody && request.op() == 1) RoomPtr(place->room)->GiveUp(place->seat);
  });
  On<request1118>(1118, [this](Session& session, const request1118& request) {
    response1118 look;
    look.set_carduid(request.carduid());
    look.set_ty(request.ty());
    Relay(session, look, 1118);
  });
  On<request1121>(1121, [this](Session& session, const request1121& request) {
    response1121 emoji;
    // The sender is named from his session, not from the request, so nobody can speak for another
    // team.
    emoji.set_teamid(std::to_string(Me(session)));
    emoji.set_emoji(request.emoji());
    Relay(session, emoji, 1121, true);
  });
  On<request1122>(1122, [this](Session& session, const request1122& request) {
    response1122 aim;
    aim.set_op(request.op());
    aim.set_teamid(std::to_string(Me(session)));
    aim.set_cellid(request.cellid());
    Relay(session, aim, 1122);
  });
  On<request1123>(1123, [this](Session& session, const request1123&) {
    response1123 skip;
    skip.set_op(2);
    skip.set_teamid(std::to_string(Me(session)));
    Relay(session, skip, 1123, true);
  });
  On<request1130>(1130, [this](Session& s, const request1130& r) { Watch(s, r); });
  On<request1140>(1140, [this](Session& session, const request1140& request) {
    // What follows the last underscore: "5_12" gives "12". Without an underscore rfind returns
    // npos, and npos + 1 is 0, so the whole text is taken.
    const std::string id = request.battleid().substr(request.battleid().rfind('_') + 1);
    for (const response1140& record : records_)
      if (record.rsp1111().battleid() == id) return session.Reply(record);
    session.Fail(kGone);
  });
  On<request1605>(1605, [](Session&, const request1605&) {});  // what he does; nobody asks yet
  On<request1617>(1617, [this](Session& session, const request1617& request) {
    for (int i = 0; i < request.userid_size(); ++i) {
      response1617 info;
      info.set_userid(request.userid(i));
      if (const Accounts::Account* account = servers_.accounts.Find(request.userid(i))) {
        info.set_nickname(account->player->actinfo().nickname());
        info.set_activestate(account->player->active().pstate());
      }
      // One message for each user, the last as the reply: three ids make two pushes and a reply.
      // An unknown user comes back with his id alone.
      if (i + 1 == request.userid_size())
        session.Reply(info);
      else
        session.Push(1617, info);
    }
  });
  // Looking on does not count as being in a battle here.
  servers_.game.waits_in_battle = [this](int user) {
    const auto place = places_.find(user);
    return place != places_.end() && place->second.seat != kNobody;
  };
  // Lives as long as the server.
  servers_.game.on_return = [self = shared_from_this()](Session& session, bool lost) {
    self->Return(session, lost);
  };
}

const Serves kBattles([](Sandbox& servers) { std::make_shared<Battles>(servers)->Serve(); });

}  // namespace
}  // namespace sandbox
