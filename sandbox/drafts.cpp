/*
 * Lets two seats draft cards from one pool of the day, and handles entries and prizes of the
 * tournament. Battles hands its guests to Drafts through the draft hook; Drafts seats them at a
 * Table and finds it again when one of its users sends a message. A Table goes from picking
 * through lining up to Fight, moved on by messages or by timers, whichever come first, and moment_
 * silences the waits left behind. Fight takes the Table out of Drafts, then opens the battle with
 * the drafted lineups. The tournament requests need no Table: they work on the run saved with the
 * player.
 */
#include <algorithm>
#include <ctime>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <utility>

#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/draft.h"
#include "sandbox/battles.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

// Battles for which both choose their cards from one pool, and the tournament that is made of them.

namespace sandbox {
namespace {

using namespace Protocol;
using battle::Draft;
using battle::kNobody;

constexpr int kGone = 200002, kCannotPay = 200001;
constexpr int kDaySeconds = 24 * 60 * 60;
// The intro is added to the first turn alone, which so lasts 30 + 10 = 40 seconds.
constexpr int kPickSeconds = 30, kIntroSeconds = 10, kLineupSeconds = 60;
// Goes out to the client as a number, and decides in TellAll what somebody who comes back must
// hear.
enum Stage { kPicking = 1, kLiningUp };
// The order counts: BuyEntry refuses whatever is above kNoEntry, so that a new entry can't
// overwrite a run that goes on or whose prize still waits.
enum RunState { kFreeEntry, kNoEntry, kRunning, kPrizeWaits };

int Now() {
  return static_cast<int>(std::time(nullptr));
}

// A template because response1470 and response1453 both have this field, but share no base class
// that knows it.
template <class Message>
void AddTalents(const std::map<int, int>& talents, Message& message) {
  for (const auto& [hero, talent] : talents) {
    HeroTalent& record = *message.add_herotalents();
    record.set_heroid(hero);
    record.set_talentid(talent);
  }
}

/// Two who are drafting. Lives until their battle begins.
class Table : public std::enable_shared_from_this<Table> {
 public:
  // random_ must stay declared before draft_, whose last argument, 0 or 1, is drawn from it.
  Table(Sandbox& servers, Battles::Guests guests, int type)
      : servers_(servers),
        guests_(std::move(guests)),
        type_(type),
        random_(servers.battles->Random()()),
        draft_(servers.tables, Draft::PoolOf(servers.tables, Now() / kDaySeconds),
               static_cast<int>(random_() % 2)) {
    constexpr int kWithTalents[] = {11, 14};  // on every day
    const int day = Now() / kDaySeconds;
    // Otherwise talents_ stays empty: TellPool then announces none, and Take gives none with a
    // card.
    if (Draft::IsDayOfTalents(servers.tables, day) ||
        std::ranges::find(kWithTalents, type) != std::end(kWithTalents))
      talents_ = Draft::TalentsOf(servers.tables, draft_.pool(), day);
  }

  void Start() {
    for (int seat = 0; seat < 2; ++seat) TellPool(seat);
    NextTurn(kPickSeconds + kIntroSeconds);
  }
  /// For somebody who comes back.
  void TellAll(int seat) {
    // turn_ is kept from NextTurn and sent again as it was, so the countdown goes on instead of
    // starting anew.
    if (stage_ == kPicking) {
      TellPool(seat);
      Tell(seat, 1473, turn_);
    } else {
      TellLineups(seat);
    }
  }
  // Whoever isn't in seat 0 is taken to be in seat 1, so ask only for users of this table, as
  // those found through Drafts are.
  int SeatOf(int user) const { return guests_[0].seat.id == std::to_string(user) ? 0 : 1; }

  // A selection binds nobody. It is shown to the other seat, and taken if the time of a player
  // runs out before he has decided.
  void Select(int seat, int card) {
    if (!draft_.MayTake(seat, card)) return;
    selected_ = card;
    response1472 selected;
    selected.set_scardid(card);
    selected.set_suserid(IdOf(seat));
    Tell(1 - seat, 1472, selected);
  }
  // Ends the turn: both hear of the card, each with the stage seen from his own side, and then the
  // next turn or the lining up begins. Either of these raises moment_, so the timeout of the turn
  // just played does nothing.
  void Take(int seat, int card) {
    if (!draft_.MayTake(seat, card)) return;
    draft_.Take(seat, card);
    // Must come before the messages and LineUp, since the talent belongs to the side from here on.
    // Cards without an entry get none.
    if (const auto talent = talents_.find(card); talent != talents_.end())
      draft_.sides[seat].talents[card] = talent->second;
    // There may be a skin already, because Wear accepts heroes of the pool that nobody has taken
    // yet.
    const auto skin = draft_.sides[seat].skins.find(card);
    for (int to = 0; to < 2; ++to) {
      response1471 taken;
      taken.set_scardid(card);
      taken.set_suserid(IdOf(seat));
      taken.set_sskinid(skin == draft_.sides[seat].skins.end() ? 0 : skin->second);
      *taken.mutable_stage() = StageFor(to);
      Tell(to, 1471, taken);
    }
    if (draft_.Turn() == kNobody)
      LineUp();
    else
      NextTurn(kPickSeconds);
  }
  // Needs the hero in the pool, not on his side. The choice is kept by hero, and SideFor shows it
  // once he has taken the card.
  void Wear(int seat, int hero, int skin) {
    if (!Owns(seat, hero, skin)) return;
    draft_.sides[seat].skins[hero] = skin;
    response1475 worn;
    worn.set_suserid(IdOf(seat));
    worn.set_carid(hero);
    worn.set_skin(skin);
    for (int to = 0; to < 2; ++to) Tell(to, 1475, worn);
  }
  // A talent's number is its hero's with one more digit: hero 123 may learn 1230 to 1239, as 1234
  // / 10 = 123. 0 passes too, and takes the talent away. The other seat isn't told.
  void Teach(int seat, int hero, int talent) {
    if (!draft_.sides[seat].Has(hero) || (talent && talent / 10 != hero)) return;
    draft_.sides[seat].talents[hero] = talent;
    response1482 taught;
    taught.set_userid(IdOf(seat));
    taught.set_carid(hero);
    taught.set_telentid(talent);
    Tell(seat, 1482, taught);
  }
  // Drafts of a lineup replace each other until the final one; after that the seat is locked. What
  // is kept here is unchecked, LineupOf sorts out later which cards count. The second seat to be
  // ready starts the battle without waiting for the countdown.
  void Arrange(int seat, const Lineup& lineup, bool is_final) {
    if (stage_ != kLiningUp || ready_[seat]) return;
    lineups_[seat] = lineup;
    if (!is_final) return;
    ready_[seat] = true;
    response1481 ready;
    ready.set_userid(IdOf(seat));
    for (int to = 0; to < 2; ++to) Tell(to, 1481, ready);
    if (ready_[0] && ready_[1]) Fight();
  }

  // Drafts sets this before Start. Fight calls it without a check, and an empty function would
  // throw.
  std::function<void()> over;

 private:
  bool Owns(int seat, int hero, int skin) const {
    if (std::ranges::find(draft_.pool(), hero) == draft_.pool().end()) return false;
    // No skin and the hero's first one, 1230 for hero 123, are free to both. Rivals leave here as
    // well, before an account is looked up for them.
    if (!skin || skin == hero * 10 || IsRival(seat)) return true;
    return std::ranges::any_of(servers_.accounts.Find(IdOf(seat))->player->roles(), [&](const Role& role) {
      return role.rolecfgid() == hero && (role.skin() == skin || std::ranges::count(role.skins(), skin));
    });
  }
  // Seat ids must be decimal numbers, even a rival's, because StageFor puts both into its message
  // and std::stoi throws on text.
  int IdOf(int seat) const { return std::stoi(guests_[seat].seat.id); }
  bool IsRival(int seat) const { return guests_[seat].seat.is_rival; }
  // Rivals and players who are away are passed over. Nothing is queued for the latter: TellAll
  // shows them the state when they return.
  void Tell(int seat, int number, const google::protobuf::MessageLite& body) {
    if (IsRival(seat)) return;
    if (Session* session = servers_.game.Find(IdOf(seat))) session->Push(number, body);
  }
  /// Unless something has happened by then.
  void Later(float seconds, std::function<void()> work) {
    // The timer holds the table weakly, so a wait doesn't prolong its life. The lock then keeps it
    // alive while the work runs, which is why the callers may capture a bare `this`.
    servers_.loop.Later(seconds, [weak = weak_from_this(), moment = moment_, work = std::move(work)] {
      const std::shared_ptr<Table> table = weak.lock();
      if (table && table->moment_ == moment) work();
    });
  }

  Peak SideFor(int seat) const {
    const battle::Seat& who = guests_[seat].seat;
    const Draft::Side& side = draft_.sides[seat];
    Peak record;
    record.set_userid(IdOf(seat));
    record.set_nickname(who.name);
    record.set_avatar(who.avatar);
    for (const int hero : side.heroes) {
      Role& role = *record.add_roles();
      // User 17 with hero 123 gives "17_123". LineupOf compares the client's answer with the same
      // text, so change both together.
      role.set_roleuid(who.id + "_" + std::to_string(hero));
      role.set_rolecfgid(hero);
      role.set_rolelv(Draft::kLevel);
      if (const auto skin = side.skins.find(hero); skin != side.skins.end()) role.set_skin(skin->second);
    }
    for (const int id : side.equipment) {
      Equip& equipment = *record.add_equips();
      equipment.set_equipid(id);
      equipment.set_equiplv(Draft::kLevel);
    }
    for (const int item : side.items) record.add_items(item);
    return record;
  }
  // The left side is the receiver's own, so the two players get mirrored messages. Who began is
  // told by id and is the same in both.
  PeakStage StageFor(int seat) const {
    PeakStage stage;
    stage.set_stage(stage_);
    *stage.mutable_left() = SideFor(seat);
    *stage.mutable_right() = SideFor(1 - seat);
    stage.set_firstuserid(IdOf(draft_.first()));
    return stage;
  }
  void TellPool(int seat) {
    response1470 start;
    *start.mutable_stage() = StageFor(seat);
    start.mutable_cards()->Add(draft_.pool().begin(), draft_.pool().end());
    start.set_cardlv(Draft::kLevel);
    AddTalents(talents_, start);
    Tell(seat, 1470, start);
  }
  void TellLineups(int seat) {
    response1480 stage;
    *stage.mutable_stage() = StageFor(seat);
    // Lets somebody who comes back see who has finished already.
    for (int each = 0; each < 2; ++each)
      if (ready_[each]) stage.add_userids(IdOf(each));
    stage.set_endtime(ends_);
    stage.set_totalcd(kLineupSeconds);
    Tell(seat, 1480, stage);
  }

  // Tells both whose turn it is and starts its timer, for a player the timeout, for a rival the
  // moves themselves.
  void NextTurn(int seconds) {
    // Before any Later() below, which notes the moment it belongs to; raised afterwards, it would
    // cancel the new wait as well.
    ++moment_;
    // Otherwise a timeout could try what was selected in the turn before.
    selected_ = 0;
    const int seat = draft_.Turn();
    turn_.set_userid(IdOf(seat));
    turn_.set_endtime(Now() + seconds);
    turn_.set_totalcd(seconds);
    for (int to = 0; to < 2; ++to) Tell(to, 1473, turn_);
    const float pace = servers_.battle_times.pace;
    // The server waits a little longer than the countdown it has told, so a choice in the last
    // second still counts. Then the selected card is taken if it may be, else a random one.
    if (!IsRival(seat))
      return Later(static_cast<float>(seconds) + pace, [this, seat] {
        Take(seat, draft_.MayTake(seat, selected_) ? selected_ : draft_.Any(seat, random_));
      });
    // 40 - 30 + 1 = 11 in the first turn, 30 - 30 + 1 = 1 in the others, before it is multiplied
    // by the pace.
    const float look = static_cast<float>(seconds - kPickSeconds) + 1;  // after the cards have been dealt
    Later(look * pace, [this, seat, pace] {
      const int card = draft_.Any(seat, random_);
      Select(seat, card);
      // Select leaves moment_ alone, so this second wait still belongs to the same turn.
      Later(pace, [this, seat, card] { Take(seat, card); });
    });
  }

  void LineUp() {
    ++moment_;
    stage_ = kLiningUp;
    ends_ = Now() + kLineupSeconds;
    for (int seat = 0; seat < 2; ++seat) TellLineups(seat);
    const float pace = servers_.battle_times.pace;
    // A rival sends an empty lineup as his final one, and so fights with his cards in the order he
    // took them.
    for (int seat = 0; seat < 2; ++seat)
      if (IsRival(seat)) Later(3 * pace, [this, seat] { Arrange(seat, {}, true); });
    // Whoever isn't ready by then fights with the last lineup he sent, or with none. If both were
    // ready earlier, Fight has raised moment_ and this does nothing.
    Later(static_cast<float>(kLineupSeconds) + pace, [this] { Fight(); });
  }

  /// In the order that the player wants, as far as the cards are his.
  battle::Lineup LineupOf(int seat) const {
    // With heroes 5, 7 and 9 on his side, a wish for 9, 9, 4 gives 9, 5, 7: the repeated and the
    // foreign card drop out, and those he left out follow in the order of the draft.
    const Draft::Side& side = draft_.sides[seat];
    std::vector<int> heroes, equipment;
    const auto add = [](std::vector<int>& all, const std::vector<int>& owned, int card) {
      if (std::ranges::count(owned, card) && !std::ranges::count(all, card)) all.push_back(card);
    };
    for (const LineupMember& member : lineups_[seat].members()) {
      for (const int hero : side.heroes)
        if (member.roleuid() == guests_[seat].seat.id + "_" + std::to_string(hero))
          add(heroes, side.heroes, hero);
      add(equipment, side.equipment, member.equipid());
    }
    for (const int hero : side.heroes) add(heroes, side.heroes, hero);
    for (const int id : side.equipment) add(equipment, side.equipment, id);
    battle::Lineup lineup{.player_level = guests_[seat].lineup.player_level};
    // Bounded by both sizes: heroes beyond the lineup's places stay out, and places beyond his
    // heroes stay as they were made.
    for (size_t i = 0; i < std::min(heroes.size(), lineup.members.size()); ++i) {
      const auto talent = side.talents.find(heroes[i]);
      lineup.members[i] = {.hero = heroes[i],
                           .level = Draft::kLevel,
                           .equipment = i < equipment.size() ? equipment[i] : 0,
                           .equipment_level = Draft::kLevel,
                           .talent = talent == side.talents.end() ? 0 : talent->second};
    }
    std::copy_n(side.items.begin(), std::min(side.items.size(), lineup.items.size()), lineup.items.begin());
    return lineup;
  }
  void Fight() {
    ++moment_;
    // over() drops the pointers that Drafts holds, and guests_ is needed after it.
    const std::shared_ptr<Table> keep = shared_from_this();
    for (int seat = 0; seat < 2; ++seat) {
      guests_[seat].lineup = LineupOf(seat);
      guests_[seat].seat.skins = draft_.sides[seat].skins;
    }
    // Before Open, so that the players no longer count as drafting when their battle is made.
    over();
    servers_.battles->Open(guests_, type_);
  }

  Sandbox& servers_;
  Battles::Guests guests_;
  const int type_;
  std::mt19937 random_;
  Draft draft_;
  std::map<int, int> talents_;  // of the pool's heroes
  Stage stage_ = kPicking;
  response1473 turn_;
  int selected_ = 0;
  std::array<Lineup, 2> lineups_;
  std::array<bool, 2> ready_{};
  int ends_ = 0;
  int moment_ = 0;  // grows with whatever ends a wait
};

class Drafts : public std::enable_shared_from_this<Drafts> {
 public:
  explicit Drafts(Sandbox& servers) : servers_(servers) {}

  void Open(Battles::Guests guests, int type) {
    std::vector<int> users;
    // The ids must be read before the guests are moved into the table. Rivals get no entry, as
    // they send no messages.
    for (const battle::Room::Guest& guest : guests)
      if (!guest.seat.is_rival) users.push_back(std::stoi(guest.seat.id));
    const auto table = std::make_shared<Table>(servers_, std::move(guests), type);
    for (const int user : users) tables_[user] = table;
    // Captures the ids and not the table, which would otherwise own itself and never go away.
    table->over = [this, users] {
      for (const int user : users) tables_.erase(user);
    };
    table->Start();
  }
  /// Null when he drafts nothing.
  std::shared_ptr<Table> Find(int user) const {
    const auto found = tables_.find(user);
    return found == tables_.end() ? nullptr : found->second;
  }

 private:
  Sandbox& servers_;
  std::map<int, std::shared_ptr<Table>> tables_;  // by user
};

// ---- The tournament ----

void BuyEntry(Sandbox& servers, Session& session, const request1451& request) {
  struct Price {
    int item;
    const char* setting;
  };
  constexpr Price kPrices[] = {
      {120600, "duelModeGoldTicketPrice"}, {120601, "duelModeDiamondTicketPrice"}, {120606, ""}};
  NewPeak& run = *session.Player().mutable_newpeak();
  const std::vector<int> by_coins = Numbers(servers.tables.Setting("duelModeMultiplyGoldAllow"));
  const int multiple = request.multiple(), kind = request.type();
  // The list has one number for each multiple, beginning with 1. Its length limits all kinds; a
  // zero in it forbids that multiple for kind 0 alone.
  const bool is_offered = multiple >= 1 && multiple <= static_cast<int>(by_coins.size()) && kind >= 0 &&
                          kind < 3 && (kind > 0 || by_coins[multiple - 1]);
  if (!is_offered || run.currstate() > kNoEntry) return session.Fail(kGone);
  const std::vector<int> price = Numbers(servers.tables.Setting(kPrices[kind].setting));
  // The free entry covers one share: a multiple of 3 at a price of 100 costs 200 then, and 300
  // later. A multiple of 1 costs nothing.
  const int to_pay = multiple - (run.currstate() == kFreeEntry);
  response1451 reply;
  const auto paid = Pay(session.Player(), kPrices[kind].item, to_pay * (price.empty() ? 1 : price[0]));
  if (!paid) return session.Fail(kCannotPay);
  if (to_pay) *reply.add_awards() = *paid;
  run.set_turnstate(0);
  run.set_currstate(kRunning);
  run.set_currmultiple(multiple);
  run.clear_battleresult();
  servers.accounts.Save(*session.account);
  *reply.mutable_newpeak() = run;
  session.Reply(reply);
}

// Pays by the number of wins and closes the run. It ends at kNoEntry, so a second claim fails and
// the next entry has no free share.
void ClaimPrize(Sandbox& servers, Session& session, const request1452& request) {
  Player& player = session.Player();
  NewPeak& run = *player.mutable_newpeak();
  if (run.currstate() != kPrizeWaits) return session.Fail(kGone);
  const auto wins = std::ranges::count(run.battleresult(), 1);
  response1452 reply;
  for (const nlohmann::json& row : servers.tables.Rows("Cfg_PeakAward_Json")) {
    // Rows count from 1, wins from 0: three wins earn row 4.
    if (row.value("id", 0) != wins + 1) continue;
    if (const int choice = row.value("selectAward", 0)) {
      // The client names the offer's row or its item.
      for (const nlohmann::json& offer : servers.tables.Rows("Cfg_SelectAward_Json"))
        if (offer.value("selectId", 0) == choice && reply.awards().empty() &&
            (offer.value("id", 0) == request.itemid() || offer.value("itemId", 0) == request.itemid())) {
          *reply.add_awards() =
              Give(player, servers.tables, offer.value("itemId", 0), offer.value("itemNum", 1));
          reply.set_itemid(offer.value("itemId", 0));
        }
      // Nothing has been given up to here, so the run stays as it is and he can claim again with a
      // valid choice.
      if (reply.awards().empty()) return session.Fail(kGone);
    }
    // The fixed award is given once per multiple paid, the chosen one above just once. A multiple
    // of 0 counts as 1.
    for (int i = 0; i < std::max(1, run.currmultiple()); ++i)
      reply.mutable_extawards()->MergeFrom(GiveAward(player, servers.tables, row.value("award", 0)));
  }
  run.set_currstate(kNoEntry);
  run.clear_battleresult();
  servers.accounts.Save(*session.account);
  *reply.mutable_newpeak() = run;
  session.Reply(reply);
}

void TellPool(Sandbox& servers, Session& session, const request1453&) {
  const int day = Now() / kDaySeconds;
  const std::vector<int> pool = Draft::PoolOf(servers.tables, day);
  response1453 reply;
  reply.mutable_cards()->Add(pool.begin(), pool.end());
  reply.set_cardlv(Draft::kLevel);
  if (Draft::IsDayOfTalents(servers.tables, day))
    AddTalents(Draft::TalentsOf(servers.tables, pool, day), reply);
  // The next midnight in Greenwich: on day 20000 it is 20001 * 86400 = 1728086400.
  reply.set_refreshtime((day + 1) * kDaySeconds);
  session.Reply(reply);
}

const Serves kDrafts([](Sandbox& servers) {
  // Shared by the handlers and hooks below, which keep it alive after this function has returned.
  const auto drafts = std::make_shared<Drafts>(servers);
  const auto add = [&]<class Request>(int number, void (*handle)(Sandbox&, Session&, const Request&)) {
    servers.game.OnPlayer<Request>(number, [&servers, handle](Session& session, const Request& request) {
      handle(servers, session, request);
    });
  };
  add(1451, &BuyEntry);
  add(1452, &ClaimPrize);
  add(1453, &TellPool);

  // For those who sit at a table.
  const auto at_table = [&]<class Request>(int number, void (*handle)(Table&, int, const Request&)) {
    servers.game.OnPlayer<Request>(number, [drafts, handle](Session& session, const Request& request) {
      // Held here because the message may end the draft, and Drafts then lets go of the table
      // while its method still runs.
      const std::shared_ptr<Table> table = drafts->Find(session.UserId());
      if (table) return handle(*table, table->SeatOf(session.UserId()), request);
      session.Fail(kGone);
    });
  };
  // The plus turns the lambda into a function pointer, without which at_table couldn't deduce the
  // type of the request.
  at_table(
      1471, +[](Table& table, int seat, const request1471& request) {
        if (request.state() == 2)
          table.Take(seat, request.carid());
        else
          table.Select(seat, request.carid());
      });
  at_table(
      1475, +[](Table& table, int seat, const request1475& request) {
        table.Wear(seat, request.carid(), request.skin());
      });
  at_table(
      1481, +[](Table& table, int seat, const request1481& request) {
        table.Arrange(seat, request.linedata(), request.state() == 2);
      });
  at_table(
      1482, +[](Table& table, int seat, const request1482& request) {
        table.Teach(seat, request.carid(), request.telentid());
      });
  servers.game.AfterLogin([drafts](Session& session) {
    if (const auto table = drafts->Find(session.UserId())) table->TellAll(table->SeatOf(session.UserId()));
  });
  servers.battles->draft = [drafts](Battles::Guests guests, int type) {
    drafts->Open(std::move(guests), type);
  };
  servers.battles->drafts = [drafts](int user) { return drafts->Find(user) != nullptr; };
});

}  // namespace
}  // namespace sandbox
