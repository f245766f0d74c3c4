/*
 * Lets two players choose their cards in turn from one pool, then arrange them, and hands the
 * result to Battles::Open as a battle. Requests reach Drafts, which finds the table of that user,
 * and the table checks each step, notes it in its journal, changes the draft and tells both sides.
 * NextTurn moves the picking along until nobody has a turn, LineUp starts the arranging, and Fight
 * ends it once both are ready or the time is up. After a restart the noted steps run through the
 * same methods again, with journal and timers silenced by goes_on_.
 */
#include <algorithm>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <utility>

#include "proto/proto_Request/ArenaRequest.pb.h"
#include "proto/proto_Response/ArenaResponse.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/battle/draft.h"
#include "sandbox/battle/journal.h"
#include "sandbox/change.h"
#include "sandbox/matches/battles.h"
#include "sandbox/people/words.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"

// Battles for which both choose their cards from one pool.

namespace sandbox {
namespace {

using namespace Protocol;
using battle::Draft;
using battle::kNobody;

// The client deals the cards for 9.5 seconds, in view of everybody, unless less than that is left before the
// pick.
constexpr int kPickSeconds = 30, kIntroSeconds = 12, kLineupSeconds = 60;
// Drafts::GoOn finds the journals by this ending; a draft of user 7 lies under "7.draft".
constexpr char kDraftEnding[] = ".draft";  // of the names of their journals
// StageFor sends these numbers to the client as they are, so they belong to the message and can't
// be renumbered here alone.
enum DraftStage { kPicking = 1, kLiningUp };

template <class Message>
void AddTalents(const std::map<int, int>& talents, Message& message) {
  for (const auto& [hero, talent] : talents) {
    HeroTalent& record = *message.add_herotalents();
    record.set_heroid(hero);
    record.set_talentid(talent);
  }
}

/// The day's cards. On days with talents the dice choose anew for each draft.
std::vector<int> PoolFor(const Tables& tables, unsigned seed, int day) {
  // The seed stands in the journal next to the day, so a draft that is taken up again gets the
  // same pool in either case.
  return Draft::PoolOf(tables, Draft::IsDayOfTalents(tables, day) ? static_cast<int>(seed) : day);
}

/// Two who are drafting. Lives until their battle begins.
class Table : public std::enable_shared_from_this<Table> {
 public:
  // The first draw of random_ decides who begins. random_ must stay declared before draft_, since
  // members are initialized in the order of their declaration. As the seed is kept, the same seat
  // begins after a restart.
  Table(Sandbox& servers, Battles::Guests guests, int type, unsigned seed, int day)
      : servers_(servers),
        guests_(std::move(guests)),
        type_(type),
        random_(seed),
        draft_(servers.tables, PoolFor(servers.tables, seed, day), static_cast<int>(random_() % 2)) {
    // Where neither the day nor the type brings talents, talents_ stays empty, and Teach refuses
    // everything.
    if (Draft::IsDayOfTalents(servers.tables, day) || type == kArenaOfFriends || type == kArenaByPassword)
      talents_ = Draft::TalentsOf(servers.tables, draft_.pool(), day);
  }

  // The journal must be in place by now, because NextTurn notes the first deadline in it. The
  // first turn lasts 30 + 12 = 42 seconds, to leave room for the dealing.
  void Start() {
    for (int seat = 0; seat < 2; ++seat) TellPool(seat);
    NextTurn(kPickSeconds + kIntroSeconds);
  }
  /// Instead of Start: what has been done under former servers, and then the rest of the time.
  void GoOn(const Running& running) {
    const std::shared_ptr<Table> keep = shared_from_this();
    goes_on_ = true;
    // The steps are repeated in the order in which they were noted. Take thereby calls NextTurn
    // and LineUp as it did before, so turn and stage come out right, but no timer starts yet.
    for (const Running::Pick& pick : running.picks()) {
      const int seat = pick.side() == 1;
      if (pick.taken()) Take(seat, pick.taken());
      if (pick.has_skin()) Wear(seat, pick.hero(), pick.skin());
      if (pick.has_talent()) Teach(seat, pick.hero(), pick.talent());
      if (pick.has_lineup()) Arrange(seat, pick.lineup(), pick.is_final());
    }
    // From here on steps are noted and timers run again, so this has to come before the calls
    // below.
    goes_on_ = false;
    constexpr int kLeast = 10;
    // Time that passed while no server ran counts too, but 10 seconds are left at least: with an
    // end at 1000 it is 20 at 980, and 10 at 1015.
    const int left = std::max(kLeast, running.ends() - servers_.clock.Now());
    if (stage_ == kPicking)
      NextTurn(left);
    else if (ready_[0] && ready_[1])
      Fight();
    else
      LineUp(left);
  }
  /// For somebody who comes back.
  void TellAll(int seat) {
    // The messages come in the order of a live draft: the pool, whose turn it is, then the card
    // being looked at. selected_ doesn't say who looks at it, so MayTake has to tell.
    if (stage_ == kPicking) {
      TellPool(seat);
      Tell(seat, 1473, turn_);
      if (!selected_) return;
      for (int each = 0; each < 2; ++each)
        if (draft_.MayTake(each, selected_)) Tell(seat, 1472, SelectedBy(each));
    } else {
      TellLineups(seat);
    }
  }
  // Whoever isn't the first guest counts as the second, so ask only for users that Drafts::Find
  // has led to this table.
  int SeatOf(int user) const { return guests_[0].seat.id == std::to_string(user) ? 0 : 1; }

  // What players ask for; false: they may not, or no longer.
  bool Select(int seat, int card) {
    // A selection is a mere look: it neither ends the turn nor goes into the journal, and after a
    // restart it is gone. If time runs out, though, the timer of NextTurn takes this card.
    if (!draft_.MayTake(seat, card)) return false;
    selected_ = card;
    // Skin 0 is noted in place of the erased one. Otherwise a replay would bring back the skin
    // that an earlier step had put on.
    if (draft_.sides[seat].skins.erase(card))  // whoever looks at him again sees him as he is
      Note(seat, [&](Running::Pick& pick) {
        pick.set_hero(card);
        pick.set_skin(0);
      });
    Tell(1 - seat, 1472, SelectedBy(seat));
    return true;
  }
  bool Take(int seat, int card) {
    if (!draft_.MayTake(seat, card)) return false;
    Note(seat, [&](Running::Pick& pick) { pick.set_taken(card); });
    // This must come before the messages below, since StageFor shows the sides as they are now,
    // and before Turn(), which then names the next seat or nobody.
    draft_.Take(seat, card);
    if (const auto talent = talents_.find(card); talent != talents_.end())
      draft_.sides[seat].talents[card] = talent->second;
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
    return true;
  }
  // Works in both stages and for cards that nobody has taken yet: the skin waits in the map of
  // this seat, where Take looks it up. Fight reads the same map at the end.
  bool Wear(int seat, int hero, int skin) {
    if (!Owns(seat, hero, skin)) return false;
    Note(seat, [&](Running::Pick& pick) {
      pick.set_hero(hero);
      pick.set_skin(skin);
    });
    draft_.sides[seat].skins[hero] = skin;
    response1475 worn;
    worn.set_suserid(IdOf(seat));
    worn.set_carid(hero);
    worn.set_skin(skin);
    for (int to = 0; to < 2; ++to) Tell(to, 1475, worn);
    return true;
  }
  bool Teach(int seat, int hero, int talent) {
    // A talent's number without its last digit is its hero: 1234 / 10 is 123, so it fits hero 123
    // alone. Talent 0 passes for any hero he has.
    if (stage_ != kLiningUp || ready_[seat] || talents_.empty() || !draft_.sides[seat].Has(hero) ||
        (talent && talent / 10 != hero))
      return false;
    Note(seat, [&](Running::Pick& pick) {
      pick.set_hero(hero);
      pick.set_talent(talent);
    });
    draft_.sides[seat].talents[hero] = talent;
    response1482 taught;
    taught.set_userid(IdOf(seat));
    taught.set_carid(hero);
    taught.set_telentid(talent);
    Tell(seat, 1482, taught);
    return true;
  }
  // An arrangement that isn't final replaces the one before and is kept in case time runs out. A
  // final one sets ready_, after which this seat can change neither order nor talents.
  bool Arrange(int seat, const Lineup& lineup, bool is_final) {
    if (stage_ != kLiningUp || ready_[seat]) return false;
    Note(seat, [&](Running::Pick& pick) {
      *pick.mutable_lineup() = lineup;
      pick.set_is_final(is_final);
    });
    lineups_[seat] = lineup;
    if (!is_final) return true;
    ready_[seat] = true;
    response1481 ready;
    ready.set_userid(IdOf(seat));
    for (int to = 0; to < 2; ++to) Tell(to, 1481, ready);
    // During a replay GoOn itself looks whether both are ready once every step is repeated;
    // starting here as well would open the battle twice.
    if (ready_[0] && ready_[1] && !goes_on_) Fight();
    return true;
  }

  // Set by Drafts::Seat and called at the end of Fight, to take the table out of the map by user.
  std::function<void()> over;
  /// Hears each step as it is done.
  battle::Journal journal;

 private:
  // Notes one step as a record with a single pick, which `fill` completes. Steps being replayed
  // are left out, or they would stand in the journal twice and be done twice after the next
  // restart.
  void Note(int seat, const std::function<void(Running::Pick&)>& fill) const {
    if (goes_on_) return;
    Running step;
    step.add_picks()->set_side(seat);
    fill(*step.mutable_picks(0));
    journal.Add(step);
  }
  /// When the next step must have been done, by the world's clock.
  int EndsIn(int seconds) const {
    Running step;
    step.set_ends(servers_.clock.Now() + seconds);
    if (!goes_on_) journal.Add(step);
    return step.ends();
  }
  bool Owns(int seat, int hero, int skin) const {
    // A hero needs to be in the pool, not in this player's hands. Skin 0 and the hero's number
    // times ten, 1230 for hero 123, are open to everybody, and a rival may wear what he likes;
    // other skins must be on the player's account.
    if (std::ranges::find(draft_.pool(), hero) == draft_.pool().end()) return false;
    if (!skin || skin == hero * 10 || IsRival(seat)) return true;
    return std::ranges::any_of(servers_.accounts.Find(IdOf(seat))->player->roles(), [&](const Role& role) {
      return role.rolecfgid() == hero && (role.skin() == skin || std::ranges::count(role.skins(), skin));
    });
  }
  int IdOf(int seat) const { return guests_[seat].seat.Number(); }
  bool IsRival(int seat) const { return guests_[seat].seat.is_ai; }
  void Tell(int seat, int number, const google::protobuf::MessageLite& body) {
    if (IsRival(seat)) return;
    // Somebody who is away simply misses the message. TellAll gives him the whole state when he
    // signs in again.
    if (Session* session = servers_.game.Find(IdOf(seat))) session->Push(number, body);
  }
  /// Unless something has happened by then.
  void Later(float seconds, std::function<void()> work) {
    if (goes_on_) return;
    // The wait remembers moment_ as it is now. Once NextTurn, LineUp or Fight has raised it, the
    // work is dropped, so a timer from an earlier turn can't act in a later one. The weak pointer
    // lets the table go while timers are pending; locked, it holds the table while `work` uses its
    // bare `this`.
    servers_.clock.Later(seconds, [weak = weak_from_this(), moment = moment_, work = std::move(work)] {
      const std::shared_ptr<Table> table = weak.lock();
      if (table && table->moment_ == moment) work();
    });
  }

  response1472 SelectedBy(int seat) const {
    response1472 selected;
    selected.set_scardid(selected_);
    selected.set_suserid(IdOf(seat));
    return selected;
  }

  Peak SideFor(int seat) const {
    const battle::Seat& who = guests_[seat].seat;
    // While they pick, cards appear in the order taken; afterwards in the order the player has
    // arranged.
    const Draft::Side side = stage_ == kPicking ? draft_.sides[seat] : Arranged(seat);
    Peak record;
    record.set_userid(IdOf(seat));
    record.set_nickname(who.name);
    record.set_avatar(who.avatar);
    for (const int hero : side.heroes) {
      Role& role = *record.add_roles();
      role.set_roleuid(who.id + "_" + std::to_string(hero));
      role.set_rolecfgid(hero);
      role.set_rolelv(Draft::kLevel);
      if (const auto skin = side.skins.find(hero); skin != side.skins.end()) role.set_skin(skin->second);
      if (const auto talent = side.talents.find(hero); talent != side.talents.end())
        role.add_talents()->set_talentid(talent->second);
    }
    for (const int id : side.equipment) {
      Equip& equipment = *record.add_equips();
      equipment.set_equipid(id);
      equipment.set_equiplv(Draft::kLevel);
    }
    for (const int item : side.items) record.add_items(item);
    return record;
  }
  // Left and right depend on the reader: his own side is on the left, so both players need a
  // message of their own.
  PeakStage StageFor(int seat) const {
    PeakStage stage;
    stage.set_stage(stage_);
    *stage.mutable_left() = SideFor(seat);
    *stage.mutable_right() = SideFor(1 - seat);
    if (const Accounts::Account* reader = servers_.accounts.Find(IdOf(seat)))
      stage.mutable_right()->set_nickname(Sayings::For(stage.right().nickname(), *reader->saved));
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
    for (int each = 0; each < 2; ++each)
      if (ready_[each]) stage.add_userids(IdOf(each));
    stage.set_endtime(ends_);
    stage.set_totalcd(kLineupSeconds);
    Tell(seat, 1480, stage);
  }

  void NextTurn(int seconds) {
    // Raised before the new wait is set up below, which ends the old one and ties the new one to
    // this turn.
    ++moment_;
    selected_ = 0;
    const int seat = draft_.Turn();
    turn_.set_userid(IdOf(seat));
    turn_.set_endtime(EndsIn(seconds));
    turn_.set_totalcd(seconds);
    for (int to = 0; to < 2; ++to) Tell(to, 1473, turn_);
    const float pace = servers_.battle_times.pace;
    if (!IsRival(seat))
      return Later(static_cast<float>(seconds) + pace, [this, seat] {
        // Time is up, and `pace` on top of it: he gets the card he looked at last, if he may take
        // it, or else a random one.
        Take(seat, draft_.MayTake(seat, selected_) ? selected_ : draft_.Any(seat, random_));
      });
    // Once the cards are dealt.
    const float look = static_cast<float>(std::max(0, seconds - kPickSeconds)) + 1;
    // A first turn of 42 seconds gives a look of 42 - 30 + 1 = 13, a usual one of 30 gives 1, both
    // times `pace`. The rival then shows his choice and takes it one `pace` later; Select leaves
    // moment_ alone, so the inner wait still holds.
    Later(look * pace, [this, seat, pace] {
      const int card = draft_.Any(seat, random_);
      Select(seat, card);
      Later(pace, [this, seat, card] { Take(seat, card); });
    });
  }

  void LineUp(int seconds = kLineupSeconds) {
    ++moment_;
    stage_ = kLiningUp;
    ends_ = EndsIn(seconds);
    for (int seat = 0; seat < 2; ++seat) TellLineups(seat);
    const float pace = servers_.battle_times.pace;
    for (int seat = 0; seat < 2; ++seat)
      if (IsRival(seat)) Later(3 * pace, [this, seat] { Arrange(seat, {}, true); });
    // If somebody isn't ready in time, the battle begins with the arrangement he sent last, or
    // with the order of his picks if he sent none.
    Later(static_cast<float>(seconds) + pace, [this] { Fight(); });
  }

  /// In the order that the player wants, as far as the cards are his.
  Draft::Side Arranged(int seat) const {
    const Draft::Side& owned = draft_.sides[seat];
    Draft::Side side{.skins = owned.skins, .talents = owned.talents};
    // Leaves out cards that he doesn't own or has already placed. With heroes 11, 12, 13 and a
    // wish for 13, 99, 13, the list begins with 13, and the loops at the end add 11 and 12. So
    // nothing owned is lost, even with an empty lineup.
    const auto add = [](std::vector<int>& all, const std::vector<int>& cards, int card) {
      if (std::ranges::count(cards, card) && !std::ranges::count(all, card)) all.push_back(card);
    };
    for (const LineupMember& member : lineups_[seat].members()) {
      for (const int hero : owned.heroes)
        if (member.roleuid() == guests_[seat].seat.id + "_" + std::to_string(hero))
          add(side.heroes, owned.heroes, hero);
      add(side.equipment, owned.equipment, member.equipid());
    }
    for (const int item : lineups_[seat].itemsid()) add(side.items, owned.items, item);
    for (const int hero : owned.heroes) add(side.heroes, owned.heroes, hero);
    for (const int id : owned.equipment) add(side.equipment, owned.equipment, id);
    for (const int item : owned.items) add(side.items, owned.items, item);
    return side;
  }
  battle::Lineup LineupOf(int seat) const {
    const Draft::Side side = Arranged(seat);
    // Items reckon with it: the lower one's, by which players read them while they choose.
    battle::Lineup lineup{.player_level =
                              std::min(guests_[0].lineup.player_level, guests_[1].lineup.player_level)};
    // Stops at the shorter of the two lists, so places without a hero keep their defaults.
    for (size_t i = 0; i < std::min(side.heroes.size(), lineup.members.size()); ++i) {
      const auto talent = side.talents.find(side.heroes[i]);
      lineup.members[i] = {.hero = side.heroes[i],
                           .level = Draft::kLevel,
                           .equipment = i < side.equipment.size() ? side.equipment[i] : 0,
                           .equipment_level = Draft::kLevel,
                           .talent = talent == side.talents.end() ? 0 : talent->second};
    }
    std::copy_n(side.items.begin(), std::min(side.items.size(), lineup.items.size()), lineup.items.begin());
    return lineup;
  }
  void Fight() {
    ++moment_;
    // over() takes the table out of the map, which may hold the last references, while `over` is
    // itself a member of it. This one keeps the table alive until the method returns.
    const std::shared_ptr<Table> keep = shared_from_this();
    for (int seat = 0; seat < 2; ++seat) {
      guests_[seat].lineup = LineupOf(seat);
      guests_[seat].seat.skins = draft_.sides[seat].skins;
    }
    // The battle is opened before the journal goes, so a stop in between doesn't lose both. GoOn
    // deletes a draft whose player is no longer free.
    servers_.battles->Open(guests_, type_);
    journal.Delete();
    over();
  }

  Sandbox& servers_;
  Battles::Guests guests_;
  const int type_;
  std::mt19937 random_;
  Draft draft_;
  std::map<int, int> talents_;  // of the pool's heroes
  DraftStage stage_ = kPicking;
  response1473 turn_;
  // The card being looked at in this turn; 0 when there is none.
  int selected_ = 0;
  std::array<Lineup, 2> lineups_;
  std::array<bool, 2> ready_{};
  int ends_ = 0;
  int moment_ = 0;        // grows with whatever ends a wait
  bool goes_on_ = false;  // what is done has been done before
};

// Keeps the tables by user and builds them from a Running record, whether the draft is new or left
// behind, so both come about in the same way.
class Drafts : public std::enable_shared_from_this<Drafts> {
 public:
  explicit Drafts(Sandbox& servers) : servers_(servers) {}

  void Open(const Battles::Guests& guests, int type) {
    Running beginning;
    beginning.set_type(type);
    beginning.set_seed(servers_.battles->Random()());
    beginning.set_day(servers_.clock.Today());
    battle::Write(guests, beginning);
    const std::shared_ptr<Table> table = Seat(beginning);
    // is_ai serves as the index: 0 if the first guest is a player, 1 if he is a rival. The journal
    // is thus named after a player whenever one of the two is.
    const std::string& first = guests[guests[0].seat.is_ai].seat.id;  // drafts nothing else
    table->journal = battle::Journal(servers_.store, first + kDraftEnding, beginning);
    table->Start();
  }
  /// With those that former servers have left behind.
  void GoOn() {
    for (const auto& [id, running, is_whole, journal] : battle::Journal::Find(servers_.store, kDraftEnding)) {
      const auto is_gone = [&](const Running::Guest& guest) {
        const int user = std::atoi(guest.id().c_str());
        return !guest.is_rival() && (!servers_.accounts.Find(user) || !servers_.battles->IsFree(user));
      };
      if (!is_whole || std::ranges::any_of(running->guests(), is_gone)) {  // into their battle, for one
        journal.Delete();
        continue;
      }
      const std::shared_ptr<Table> table = Seat(*running);
      table->journal = journal;
      table->GoOn(*running);
    }
  }
  /// Null when he drafts nothing.
  std::shared_ptr<Table> Find(int user) const {
    const auto found = tables_.find(user);
    return found == tables_.end() ? nullptr : found->second;
  }

 private:
  std::shared_ptr<Table> Seat(const Running& beginning) {
    const auto table = std::make_shared<Table>(servers_, battle::GuestsOf(beginning), beginning.type(),
                                               beginning.seed(), beginning.day());
    std::vector<int> users;
    for (const Running::Guest& guest : beginning.guests())
      if (!guest.is_rival()) users.push_back(std::stoi(guest.id()));
    for (const int user : users) tables_[user] = table;
    // The users are copied into the function, since the record they come from needn't outlive this
    // call.
    table->over = [this, users] {
      for (const int user : users) tables_.erase(user);
    };
    return table;
  }

  Sandbox& servers_;
  // Two players at one table have an entry each for the same table. Between calls these entries
  // keep it alive, as timers hold it weakly.
  std::map<int, std::shared_ptr<Table>> tables_;  // by user
};

const Serves kDrafts([](Sandbox& servers) {
  const auto drafts = std::make_shared<Drafts>(servers);
  // For those who sit at a table. Too late, or not allowed: a toast, and the client goes on.
  const auto at_table = [&]<class Request>(int number, bool (*handle)(Table&, int, const Request&)) {
    servers.game.OnPlayer<Request>(number, [drafts, handle](Session& session, const Request& request) {
      const std::shared_ptr<Table> table = drafts->Find(session.UserId());
      if (!table || !handle(*table, table->SeatOf(session.UserId()), request)) session.Fail(kStale);
    });
  };
  // The plus turns the lambda into a plain function pointer, from which the compiler can deduce
  // Request; it couldn't from the lambda itself.
  at_table(
      1471, +[](Table& table, int seat, const request1471& request) {
        // State 2 takes the card for good; any other state is a look at it.
        return request.state() == 2 ? table.Take(seat, request.carid()) : table.Select(seat, request.carid());
      });
  at_table(
      1475, +[](Table& table, int seat, const request1475& request) {
        return table.Wear(seat, request.carid(), request.skin());
      });
  at_table(
      1481, +[](Table& table, int seat, const request1481& request) {
        // Here state 2 makes the arrangement final; with another it is stored and can still be
        // changed.
        return table.Arrange(seat, request.linedata(), request.state() == 2);
      });
  at_table(
      1482, +[](Table& table, int seat, const request1482& request) {
        return table.Teach(seat, request.carid(), request.telentid());
      });
  servers.game.AfterLogin([drafts](Session& session) {
    if (const auto table = drafts->Find(session.UserId())) table->TellAll(table->SeatOf(session.UserId()));
  });
  servers.battles->draft = [drafts](Battles::Guests guests, int type) {
    drafts->Open(std::move(guests), type);
  };
  servers.battles->go_on_drafting = [drafts] { drafts->GoOn(); };
  servers.battles->drafts = [drafts](int user) { return drafts->Find(user) != nullptr; };
});

}  // namespace
}  // namespace sandbox
