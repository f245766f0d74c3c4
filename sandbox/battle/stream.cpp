/*
 * Turns battles into protocol messages for clients and turns the clients' wishes back into
 * intentions. Snapshot writes a whole battle at once, while Stream::Tell replays a list of events
 * through a Teller that lives just for that list and appends one packed message after another.
 * Both use the same names and the same card and effect writers, so a client can match what an
 * event names with what the snapshot showed, and Read resolves those names again. Events have to
 * come in their order, because the Teller remembers which turn start, use and hit are open.
 */
#include "sandbox/battle/stream.h"

#include <fmt/format.h>
#include <google/protobuf/any.pb.h>

#include <algorithm>
#include <charconv>
#include <numeric>
#include <utility>

#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace sandbox::battle {

namespace {

// BCard.ty
constexpr int kNew = 1, kGone = 2, kOpening = 4, kSettled = 5, kTooMany = 9;
// AttributeEvent.ty
constexpr int kHealth = 1, kMana = 2, kAnger = 3, kShield = 4, kTouched = 5;
// BeginTurn and OpenTurn both send it, so that the end fragment names the same trigger as its
// start.
constexpr char kTurnStart[] = "trigger_turn_start";

constexpr std::string_view kCardPrefix = "skill";

std::string StateId(uint16_t uid) {
  return fmt::format("s{}", uid);
}

// Heroes, equipment and items share one map, so the plain number is the whole key. Zero means that
// there is no foil.
int FoilOf(const Seat& seat, int card) {
  const auto foil = seat.foils.find(card);
  return foil == seat.foils.end() ? 0 : foil->second;
}

}  // namespace

// ---- Names ----

std::string Stream::CellId(const Battle& battle, int cell) const {
  // The first half comes from the side the cell lies on, the second from whoever stands there now.
  // kNobody has to be caught before it is used as an index.
  return cell == kNobody ? "" : fmt::format("{}_{}", seats_[SideOf(cell)].id, battle.heroes[cell].id);
}
// The reverse of CellId, done by building each hero's name and comparing. Cells with hero id 0 are
// empty and are skipped, or a name ending in "_0" would find one. Empty or unknown text gives
// kNobody.
int Stream::CellOf(const Battle& battle, std::string_view id) const {
  for (int cell = 0; cell < kCells; ++cell)
    if (battle.heroes[cell].id && CellId(battle, cell) == id) return cell;
  return kNobody;
}

// The uid of a super skill is its cell plus one, so uid 1 takes the name of the hero in cell 0.
// Other cards have their uid in decimal.
std::string Stream::CardId(const Battle& battle, uint16_t uid) const {
  return fmt::format("{}{}", kCardPrefix, IsSuperSkill(uid) ? CellId(battle, uid - 1) : std::to_string(uid));
}
// The reverse of CardId. A hero's name is tried first, then a plain number, which must fill the
// rest of the text and fit 16 bits: "skill31" gives 31, while "skill31x", "skill70000" and "skill"
// give nothing. Whether anybody holds that card is not checked here.
std::optional<uint16_t> Stream::CardOf(const Battle& battle, std::string_view id) const {
  if (!id.starts_with(kCardPrefix)) return std::nullopt;
  id.remove_prefix(kCardPrefix.size());
  if (const int cell = CellOf(battle, id); cell != kNobody) return SuperSkill(cell);
  uint16_t uid = 0;
  const auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), uid);
  if (error != std::errc() || end != id.data() + id.size()) return std::nullopt;
  return uid;
}

// ---- The battle as it stands ----

void Stream::Write(const Battle& battle, const Card& card, int ty, Protocol::BCard& record) const {
  // Cost and id come from the card's kind; only the uid and the owner are the card's own. `ty`
  // tells the client what has become of it, so each caller has to choose it.
  const Rules::CardKind& kind = rules_.card(card);
  record.set_cardid(kind.id);
  record.set_mp(kind.mana);
  record.set_uid(CardId(battle, card.uid));
  record.set_ty(ty);
  record.set_cellid(CellId(battle, card.owner));
}

template <class Pile>
void Stream::WriteLibrary(const Battle& battle, const Pile& pile,
                          google::protobuf::RepeatedPtrField<Protocol::BCard>& records) const {
  // The pile's own order would give away the coming draws, so a copy is sorted by kind. The uid
  // settles ties between equal cards, which keeps the result the same however the pile lies.
  std::vector<Card> cards(pile.begin(), pile.end());
  std::ranges::sort(cards, {},
                    [this](const Card& card) { return std::pair(rules_.card(card).id, card.uid); });
  for (const Card& card : cards) Write(battle, card, kNew, *records.Add());
}

template <class Record>
void Stream::WriteEffects(const State& state, Record& record) const {
  // The two lists run in parallel: the value at an index belongs to the type at the same index, so
  // both must grow together.
  for (const Rules::StateKind::Effect& effect : rules_.state(state).effects) {
    record.add_seqtype(effect.name);
    // A shield's amount is kept in each state, whereas the other effects have one value for their
    // whole kind.
    record.add_seqvalue(effect.key == Key::Shield ? state.amount : effect.value);
  }
}

void Stream::WriteHero(const Battle& battle, int cell, Protocol::BCell& record) const {
  const Hero& hero = battle.heroes[cell];
  const Seat& seat = seats_[SideOf(cell)];
  record.set_cellid(CellId(battle, cell));
  record.set_roleuid(record.cellid());
  // Places count from 1 on each side: cell 0 and cell kPlaces both become 1.
  record.set_pos(cell % kPlaces + 1);
  record.set_heroid(hero.id);
  record.set_lv(hero.level);
  record.set_hpmax(hero.bare_health);  // what equipment and states add the client knows by itself
  record.set_atk(hero.bare_attack);
  record.set_hpnow(hero.health);
  record.set_anger(hero.anger);
  record.set_angermax(kFullAnger);
  // Without an entry the field stays unset.
  if (const auto skin = seat.skins.find(hero.id); skin != seat.skins.end()) record.set_skin(skin->second);
  record.set_flashcard(FoilOf(seat, hero.id));
  record.set_talentid(hero.talent);
  if (hero.equipment) {
    Protocol::Equip& equipment = *record.add_equips();
    equipment.set_equipid(hero.equipment);
    equipment.set_equiplv(hero.equipment_level);
    equipment.set_flashcard(FoilOf(seat, hero.equipment));
  }
  for (const State& state : hero.states) {
    Protocol::BState& carried = *record.add_states();
    carried.set_uid(StateId(state.uid));
    carried.set_installer(CellId(battle, state.from));
    carried.set_owner(record.cellid());
    carried.set_statecfgid(rules_.state(state).id);
    carried.set_nowstack(state.stacks);
    // The same count as in StateEvent and TurnEvent, so a client that joins late agrees with one
    // that has followed the events. States that last for good are listed here too, unlike in
    // OpenTurn.
    carried.set_nowduration(TurnsLeft(rules_, battle, cell, state));
    WriteEffects(state, carried);
  }
}

void Stream::Write(const Battle& battle, int side, int ends, Protocol::BTeam& team) const {
  const Seat& seat = seats_[side];
  const Side& own = battle.sides[side];
  team.set_teamid(seat.id);
  team.set_nickname(seat.name);
  team.set_avatar(seat.avatar);
  team.set_signature(seat.signature);
  constexpr size_t kShortNumber = 4;  // of rivals from the table: nobody can follow or applaud them
  // Both conditions must hold: a computer's seat with the id "1203" is shown as one, a computer's
  // seat with the id "10001" is not.
  team.set_isai(seat.is_ai && seat.id.size() <= kShortNumber);
  team.set_rank(seat.rank);
  team.set_playerlv(own.player_level);
  team.set_mananow(own.mana);
  team.set_manamax(own.most_mana);
  team.set_cardnum(own.library.size());
  for (const int item : seat.collects) team.add_mycollects(item);
  for (const int16_t item : own.items) {
    // Zero is an empty slot.
    if (!item) continue;
    team.add_items(item);
    team.add_inititems(item);  // its card has the same number
    Protocol::BagItem& shown = *team.add_bagitems();
    shown.set_itemid(item);
    shown.set_flashcard(FoilOf(seat, item));
  }
  // The tried hero moves to the front and the others keep their order: if he is in the third cell,
  // 0, 1, 2, 3 becomes 2, 0, 1, 3. Only the order of telling changes, since WriteHero takes the
  // place from the cell. When `tried` is 0 this can at most bring an empty cell forward, which the
  // loop below skips.
  std::array<int, kPlaces> cells;
  std::iota(cells.begin(), cells.end(), side * kPlaces);
  if (const auto tried =
          std::ranges::find_if(cells, [&](int cell) { return battle.heroes[cell].id == seat.tried; });
      tried != cells.end())
    std::rotate(cells.begin(), tried, tried + 1);
  // Hero and super skill are added together, so the same index in both lists means the same hero.
  for (const int cell : cells) {
    if (!battle.heroes[cell].id) continue;
    WriteHero(battle, cell, *team.add_cells());
    Write(battle, SuperSkillOf(rules_, battle, cell), kNew, *team.add_bigskills());
  }
  // During the opening the hand goes into a list of its own, marked as settled once this side is
  // ready. Afterwards the cards are ordinary ones in the hand.
  for (const Card& card : own.hand) {
    if (battle.phase == Phase::Opening)
      Write(battle, card, own.ready ? kSettled : kOpening, *team.add_initskills());
    else
      Write(battle, card, kNew, *team.add_nowskills());
  }
  // `ends` is the opening's end only in this phase; later Snapshot sends it as the end of the
  // round.
  if (battle.phase == Phase::Opening) team.set_initendtime(ends);
  WriteLibrary(battle, own.library, *team.mutable_cardslib());
}

Protocol::response1111 Stream::Snapshot(const Battle& battle, Join join, int ends) const {
  Protocol::response1111 start;
  start.set_reconnect(static_cast<int>(join));
  start.set_teamid(seats_[battle.turn].id);
  // Round, first team and end of the round are sent only to those who come to a battle already
  // past its opening. A new join leaves them unset.
  if (join != Join::New && battle.phase != Phase::Opening) {
    start.set_roundidx(battle.Round() - 1);
    start.set_firstteamid(seats_[battle.first].id);
    start.set_roundendtime(ends);
  }
  for (int side = 0; side < 2; ++side) Write(battle, side, ends, *start.add_teams());
  return start;
}

// ---- What happens ----

/// One telling: knows which use and which hit are open.
class Teller {
 public:
  // Only references are kept, so all three have to outlive the Teller. Whatever it remembers about
  // hits and uses ends with the list of events.
  Teller(const Stream& stream, const Battle& battle, Stream::Packed& packed)
      : stream_(stream), battle_(battle), packed_(packed) {}

  void Tell(const Event& event);

 private:
  using What = Event::What;
  using By = Event::By;

  template <class Message>
  void Send(const Message& message) {
    // Messages are appended at once, so the order of the calls to Send is the order in which
    // clients hear of things.
    packed_.Add()->PackFrom(message);
  }
  const std::string& Team(int side) const { return stream_.seats_[side].id; }
  std::string Cell(int cell) const { return stream_.CellId(battle_, cell); }
  /// A card's use has the card's name.
  std::string UseOf(const Event& event) const {
    // Use 7 of a turn is "turn7" and of a talent or equipment "talent7". Cards told by a turn are
    // the exception and take the card's name, so that they match the use that follows.
    if (!event.use) return "";
    // That a card is played is told before its use begins.
    const bool is_card = event.by == By::Card || event.by == By::SuperSkill ||
                         (event.by == By::Turn && event.what == What::Cards);
    return is_card ? stream_.CardId(battle_, event.use)
                   : fmt::format("{}{}", event.by == By::Turn ? "turn" : "talent", event.use);
  }

  void OpenHit(const Event& event);
  void CloseHit(const Event& event);
  void Number(const Event& event, int ty, const std::string& whose, const char* look = "");
  void Change(const Event& event, int ty);
  void Cards(const Event& event);
  void Ready(const Event& event);
  void BeginTurn();
  void OpenTurn(const Event& event);
  void BeginUse(const Event& event);
  void EndUse(const Event& event);
  void Offer(const Event& event);
  void Chosen(const Event& event);
  template <class Pile>
  void Library(int side, const Pile& cards);

  const Stream& stream_;
  const Battle& battle_;
  Stream::Packed& packed_;
  int hits_ = 0;              // of this use
  std::optional<Event> hit_;  // begun; sent with the first thing that it does
  // A start fragment has been sent and its end is still owed.
  bool is_hit_open_ = false;
  bool is_in_turn_start_ = false;  // everything then belongs to a hit
  // While it is set, libraries wait in `libraries_` instead of being sent.
  bool is_use_open_ = false;
  // Kept from the beginning of the use, for an end that names no hero.
  int use_side_ = 0;
  std::array<std::optional<Event>, 2> libraries_;  // told once the use is over: the draws come first
  // Gathers the hands of both sides until the second is ready.
  std::optional<Protocol::StartFightEvent> fight_;
};

// Hits are numbered from 1 within each use or turn start. CloseHit sends the same number again, so
// `hits_` must not change while a hit is open.
void Teller::OpenHit(const Event& event) {
  Protocol::ShowPkgStartFragment start;
  start.set_uid(++hits_);
  start.set_skeffcfgid(event.step);
  start.set_skillid(UseOf(event));
  Send(start);
  is_hit_open_ = true;
}
void Teller::CloseHit(const Event& event) {
  // A hit that touched no hero was never opened, so it leaves neither a start nor an end. Clearing
  // the flag here keeps a second call from sending the end twice.
  if (!std::exchange(is_hit_open_, false)) return;
  Protocol::ShowPkgEndFragment end;
  end.set_uid(hits_);
  end.set_skillid(UseOf(event));
  Send(end);
}

// Serves heroes and teams alike: `whose` is a cell's name, except for mana, where it is the team's
// id.
void Teller::Number(const Event& event, int ty, const std::string& whose, const char* look) {
  Protocol::AttributeEvent number;
  number.set_ty(ty);
  number.set_skillid(UseOf(event));
  number.set_skeffcfgid(event.step);
  number.set_atkcell(Cell(event.from));
  number.set_defcell(whose);
  number.set_fvalue(event.value);
  number.set_fvalueshow(event.change);
  number.set_strshowtype(look);
  Send(number);
}

// The state is taken from the event and not from the hero, because `battle_` is the battle after
// the whole list and a state that was removed may no longer be there.
void Teller::Change(const Event& event, int ty) {
  Protocol::StateEvent change;
  change.set_ty(ty);
  change.set_stateuid(StateId(event.state.uid));
  change.set_installid(Cell(event.state.from));
  change.set_ownerid(Cell(event.hero));
  change.set_statecfgid(stream_.rules_.state(event.state).id);
  change.set_stacknum(event.state.stacks);
  change.set_duration(TurnsLeft(stream_.rules_, battle_, event.hero, event.state));
  change.set_skillid(UseOf(event));
  stream_.WriteEffects(event.state, change);
  Send(change);
}

// Fates are matched to cards by index, and cards beyond the end of the fates count as drawn: three
// cards with one fate give that fate's type and then kNew twice. If the first fate is Settled, the
// library is sent after the group.
void Teller::Cards(const Event& event) {
  Protocol::CardGroupEvent group;
  group.set_teamid(Team(event.side));
  group.set_skuid(UseOf(event));
  for (size_t i = 0; i < event.cards.size(); ++i) {
    const Fate fate = i < event.fates.size() ? event.fates[i] : Fate::Drawn;
    const int ty = fate == Fate::Drawn     ? kNew
                   : fate == Fate::Lost    ? kGone
                   : fate == Fate::TooMany ? kTooMany
                                           : kSettled;
    stream_.Write(battle_, event.cards[i], ty, *group.add_cards());
  }
  Send(group);
  // As many have gone back as have come.
  if (!event.fates.empty() && event.fates[0] == Fate::Settled)
    Library(event.side, battle_.sides[event.side].library);
}

// Takes either the library of the battle or the plain list of cards that an event carries.
template <class Pile>
void Teller::Library(int side, const Pile& cards) {
  Protocol::CardLibEvent library;
  library.set_teamid(Team(side));
  library.set_num(static_cast<int>(cards.size()));
  stream_.WriteLibrary(battle_, cards, *library.mutable_cards());
  Send(library);
}

// Sends nothing for the first side. When the second team has been added, both go out in one
// message and `fight_` is emptied, so both sides have to become ready in the same list of events.
void Teller::Ready(const Event& event) {
  if (!fight_) fight_.emplace();
  Protocol::BTeam& team = *fight_->add_teams();
  team.set_teamid(Team(event.side));
  for (const Card& card : event.cards) stream_.Write(battle_, card, kNew, *team.add_nowskills());
  if (fight_->teams_size() == 2) Send(*std::exchange(fight_, std::nullopt));
}

void Teller::BeginTurn() {
  Protocol::TriggerStartFragment start;
  start.set_trigger(kTurnStart);
  Send(start);
  // Until OpenTurn clears this, an event about a hero opens a hit even if none was announced.
  is_in_turn_start_ = true;
  hits_ = 0;
}

void Teller::OpenTurn(const Event& event) {
  // A hit of the turn start lies inside the trigger's fragment, so it has to be closed before the
  // trigger ends. The turn itself is told only after both.
  CloseHit(event);
  is_in_turn_start_ = false;
  Protocol::TriggerEndFragment end;
  end.set_trigger(kTurnStart);
  Send(end);
  Protocol::TurnEvent turn;
  turn.set_teamid(Team(event.side));
  // This event carries the mana in `value` and the number of cards in `change`.
  turn.set_mp(event.value);
  turn.set_cardnum(event.change);
  // Sends the remaining turns of all heroes' states again, on both sides. States that last for
  // good have nothing to count down and are left out.
  for (int cell = 0; cell < kCells; ++cell)
    for (const State& state : battle_.heroes[cell].states)
      if (const int turns = TurnsLeft(stream_.rules_, battle_, cell, state); turns != kForGood) {
        Protocol::BState& lasting = *turn.add_states();
        lasting.set_uid(StateId(state.uid));
        lasting.set_nowduration(turns);
      }
  Send(turn);
}

void Teller::BeginUse(const Event& event) {
  is_use_open_ = true;
  hits_ = 0;
  use_side_ = event.side;
  // The talent's fragment encloses the skill's, so it opens first here and closes last in EndUse.
  if (event.by == By::Talent || event.by == By::Equipment) Send(Protocol::TalentStartFragment());
  if (event.by == By::SuperSkill) {  // in no hand, but turned over like any card
    Protocol::CardGroupEvent group;
    group.set_teamid(Team(event.side));
    group.set_skuid(UseOf(event));
    stream_.Write(battle_, SuperSkillOf(stream_.rules_, battle_, event.from), kGone, *group.add_cards());
    Send(group);
  }
  Protocol::SkillStartFragment start;
  start.set_skuid(UseOf(event));
  // A talent has no card to name, hence 0.
  start.set_skcfgid(event.by == By::Talent ? 0 : event.card);
  start.set_atkcell(Cell(event.from));
  Send(start);
}

void Teller::EndUse(const Event& event) {
  is_use_open_ = false;
  Protocol::SkillEndFragment end;
  end.set_skuid(UseOf(event));
  // A use without a hero is named after the team that began it.
  end.set_atkcell(event.from == kNobody ? Team(use_side_) : Cell(event.from));
  Send(end);
  if (event.by == By::Talent || event.by == By::Equipment) Send(Protocol::TalentEndFragment());
  // Held libraries follow once the use is closed. Emptying each slot keeps the next use from
  // telling it again.
  for (std::optional<Event>& library : libraries_)
    if (const std::optional<Event> last = std::exchange(library, std::nullopt))
      Library(last->side, last->cards);
}

// Reached both by events and by TellOffer, so whoever joins during a choice gets the same message
// as those who saw it open.
void Teller::Offer(const Event& event) {
  Protocol::ShowChooseCardEvent offer;
  offer.set_teamid(Team(event.side));
  offer.set_ty(1);
  offer.set_num(1);
  for (const Card& card : event.cards) stream_.Write(battle_, card, kNew, *offer.add_cards());
  Send(offer);
}

void Teller::Chosen(const Event& event) {
  Protocol::ShowChooseOneEvent chosen;
  chosen.set_teamid(Team(event.side));
  for (const Card& card : event.cards) stream_.Write(battle_, card, kNew, *chosen.add_cards());
  Send(chosen);
}

void Teller::Tell(const Event& event) {
  const bool is_about_a_hero = event.hero != kNobody;
  // HitBegins is only remembered; the first event about a hero sends the start fragment, ahead of
  // its own message. In a turn start without such a hit, the event itself supplies the step and
  // the use. Mana, cards and other events without a hero open nothing.
  if (is_about_a_hero && !is_hit_open_ && (hit_ || is_in_turn_start_)) OpenHit(hit_ ? *hit_ : event);

  switch (event.what) {
    case What::Ready:
      return Ready(event);
    case What::TurnBegins:
      return BeginTurn();
    case What::TurnOpen:
      return OpenTurn(event);
    case What::UseBegins:
      return BeginUse(event);
    case What::UseEnds:
      return EndUse(event);
    case What::HitBegins:
      // Hits do not nest: a new one ends the one before.
      CloseHit(event);
      hit_ = event;
      return;
    case What::HitEnds:
      CloseHit(event);
      // Without this, a later event about a hero would open the finished hit again.
      hit_.reset();
      return;
    case What::Health:
      // A gain is "B" whatever else is set; otherwise a heavy change is "AF" and the rest "A",
      // including a change of zero.
      return Number(event, kHealth, Cell(event.hero), event.change > 0 ? "B" : event.heavy ? "AF" : "A");
    case What::Shield:
      return Number(event, kShield, Cell(event.hero), "S");
    case What::Anger:
      return Number(event, kAnger, Cell(event.hero));
    case What::Mana:
      return Number(event, kMana, Team(event.side));
    case What::Touched:
      return Number(event, kTouched, Cell(event.hero));
    case What::StateOn:
      return Change(event, 1);
    case What::StateOff:
      return Change(event, 2);
    case What::StateChanged:
      return Change(event, 3);
    case What::Cards:
      return Cards(event);
    case What::LibraryEmpty: {
      Protocol::EmtyCardLibEvent empty;
      // Clients warn once for each name. Super skills always have the same, and a new turn's draw has none.
      empty.set_skillid(fmt::format("draw{}", battle_.last_uid));
      return Send(empty);
    }
    case What::Library:
      if (!is_use_open_) return Library(event.side, event.cards);
      // A later library of the same side replaces the earlier one, so a use tells just the last.
      libraries_[event.side] = event;
      return;
    case What::Offer:
      return Offer(event);
    case What::Chosen:
      return Chosen(event);
    case What::Over:
      return;  // the result has a message of its own
  }
}

// All events are told against the one battle that results from them. What was true only at the
// moment has to come within the event.
void Stream::Tell(const Battle& after, const Events& events, Packed& packed) const {
  Teller teller(*this, after, packed);
  for (const Event& event : events) teller.Tell(event);
}

// Builds the event again from the cards on offer, for the side whose turn it is. Outside a choice
// it adds nothing.
void Stream::TellOffer(const Battle& battle, Packed& packed) const {
  if (battle.phase != Phase::Choice) return;
  const std::vector<Card> cards(battle.offered.begin(), battle.offered.end());
  Tell(battle, {{.what = Event::What::Offer, .side = battle.turn, .cards = cards}}, packed);
}

// ---- What players want ----

std::optional<Intention> Stream::Read(const google::protobuf::Any& wish, int side,
                                      const Battle& battle) const {
  // The side comes from the caller, never from the message. The kind is left at its default, which
  // EndRoundEvent returns unchanged, so that default has to mean the end of the turn.
  Intention intention{.side = static_cast<int8_t>(side)};
  using Kind = Intention::Kind;
  // The type is checked before unpacking. A message of the right type that cannot be parsed
  // matches none of the later ones and ends as nothing.
  if (Protocol::UseCardEvent use; wish.Is<Protocol::UseCardEvent>() && wish.UnpackTo(&use)) {
    const std::optional<uint16_t> card = CardOf(battle, use.cardid());
    if (!card) return std::nullopt;
    intention.kind = Kind::Play;
    intention.card = *card;
    // A missing or unknown target becomes kNobody and does not spoil the wish, unlike an
    // unreadable card.
    intention.target = static_cast<int8_t>(CellOf(battle, use.defcellid()));
    return intention;
  }
  if (wish.Is<Protocol::EndRoundEvent>()) return intention;
  if (Protocol::ChooseCardEvent choice; wish.Is<Protocol::ChooseCardEvent>() && wish.UnpackTo(&choice)) {
    // Only the first card counts; an empty list is unreadable.
    const std::optional<uint16_t> card =
        choice.cardids().empty() ? std::nullopt : CardOf(battle, choice.cardids(0));
    if (!card) return std::nullopt;
    intention.kind = Kind::Choose;
    intention.card = *card;
    return intention;
  }
  if (Protocol::DiscardEvent exchange; wish.Is<Protocol::DiscardEvent>() && wish.UnpackTo(&exchange)) {
    intention.kind = Kind::Exchange;
    // One unreadable id rejects the whole exchange, while an empty list is a valid wish to keep
    // every card.
    for (const std::string& id : exchange.cardids()) {
      const std::optional<uint16_t> card = CardOf(battle, id);
      if (!card) return std::nullopt;
      intention.cards.push_back(*card);
    }
    return intention;
  }
  return std::nullopt;
}

}  // namespace sandbox::battle
