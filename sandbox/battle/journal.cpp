/*
 * Keeps a running battle as a series of text steps in a Store, so that it can be found and rebuilt
 * from them. A Journal starts with the beginning of a battle and appends each further step; Find
 * merges the steps of a name back into one Running. The free functions translate between the
 * battle's own types and that record: the two Write functions fill it, GuestsOf and WishesOf read
 * it, so a field added to one of a pair belongs in the other too.
 */
#include "sandbox/battle/journal.h"

#include <google/protobuf/text_format.h>

#include <algorithm>
#include <utility>

#include "engine/core/log.h"
#include "sandbox/servers/store.h"
#include "sandbox/state.pb.h"

namespace sandbox::battle {

Journal::Journal(Store& store, std::string name, const Running& beginning)
    : store_(&store), name_(std::move(name)) {
  // Steps left under the same name would be merged with the new ones: two beginnings with two
  // guests each would give four, and Find would not call that whole.
  Delete();
  Add(beginning);
}

void Journal::Add(const Running& step) const {
  // A journal without a store records nothing, so callers needn't ask whether there is one.
  if (!store_) return;
  google::protobuf::TextFormat::Printer printer;
  // Keeps a step on one line, however many nested messages it has.
  printer.SetSingleLineMode(true);
  std::string line;
  printer.PrintToString(step, &line);
  store_->AddStep(name_, std::move(line));
}

void Journal::Delete() const {
  if (store_) store_->Forget(name_);
}

// Also returns battles that can't be read in full, with `is_whole` false and whatever was parsed
// up to the error. Look at that flag before calling GuestsOf.
std::vector<Journal::Found> Journal::Find(Store& store, std::string_view ending) {
  std::vector<Found> all;
  for (const auto& [name, steps] : store.Running()) {
    if (!name.ends_with(ending)) continue;
    const auto running = std::make_shared<Running>();
    google::protobuf::TextFormat::Parser parser;
    // Steps with fields that the message doesn't have can still be read.
    parser.AllowUnknownField(true);
    // Filled in by hand, because the other constructor would delete the very steps that are being
    // read. The journal found can go on adding to them.
    Journal journal;
    journal.store_ = &store;
    journal.name_ = name;
    // Merging, unlike parsing, lets a later step set a single field again: the last value counts,
    // while repeated fields such as guests and wishes grow.
    const bool is_whole = parser.MergeFromString(steps, running.get()) && running->guests_size() == 2;
    if (!is_whole) engine::LogError("sandbox: cannot read all of {}", name);
    all.push_back({name.substr(0, name.size() - ending.size()), running, is_whole, journal});
  }
  return all;
}

// Appends, so it may be called only once for a battle. `met` and `won` are left out; GuestsOf
// gives them back with their defaults.
void Write(const std::array<Room::Guest, 2>& guests, Running& running) {
  for (const Room::Guest& guest : guests) {
    Running::Guest& record = *running.add_guests();
    const Seat& seat = guest.seat;
    record.set_id(seat.id);
    record.set_name(seat.name);
    record.set_avatar(seat.avatar);
    record.set_signature(seat.signature);
    record.set_is_rival(seat.is_ai);
    record.set_rank(seat.rank);
    record.mutable_collects()->Add(seat.collects.begin(), seat.collects.end());
    record.mutable_skins()->insert(seat.skins.begin(), seat.skins.end());
    record.mutable_foils()->insert(seat.foils.begin(), seat.foils.end());
    record.set_mistakes(guest.mistakes);
    record.set_looks(guest.looks);
    record.set_player_level(guest.lineup.player_level);
    record.mutable_items()->Add(guest.lineup.items.begin(), guest.lineup.items.end());
    // Places without a hero are written too, since the position in the list is all that tells the
    // place.
    for (const Member& member : guest.lineup.members) {
      Running::Member& hero = *record.add_members();
      hero.set_hero(member.hero);
      hero.set_level(member.level);
      hero.set_equipment(member.equipment);
      hero.set_equipment_level(member.equipment_level);
      hero.set_talent(member.talent);
    }
  }
}

// Needs a record with at least two guests, which `is_whole` vouches for.
std::array<Room::Guest, 2> GuestsOf(const Running& running) {
  std::array<Room::Guest, 2> guests;
  for (size_t i = 0; i < guests.size(); ++i) {
    const Running::Guest& record = running.guests(static_cast<int>(i));
    guests[i] = {.seat = {.id = record.id(),
                          .name = record.name(),
                          .avatar = record.avatar(),
                          .signature = record.signature(),
                          .is_ai = record.is_rival(),
                          .rank = record.rank(),
                          .collects = {record.collects().begin(), record.collects().end()},
                          .skins = {record.skins().begin(), record.skins().end()},
                          .foils = {record.foils().begin(), record.foils().end()}},
                 .lineup = {.player_level = record.player_level()},
                 .mistakes = record.mistakes(),
                 .looks = record.looks()};
    Lineup& lineup = guests[i].lineup;
    // Surplus entries are dropped, and places that the record lacks keep their defaults; the same
    // goes for the members below.
    std::copy_n(record.items().begin(), std::min<size_t>(record.items_size(), lineup.items.size()),
                lineup.items.begin());
    for (size_t place = 0; place < std::min<size_t>(record.members_size(), lineup.members.size()); ++place) {
      const Running::Member& hero = record.members(static_cast<int>(place));
      lineup.members[place] = {.hero = hero.hero(),
                               .level = hero.level(),
                               .equipment = hero.equipment(),
                               .equipment_level = hero.equipment_level(),
                               .talent = hero.talent()};
    }
  }
  return guests;
}

void Write(const Intention& wish, Running& running) {
  Running::Wish& record = *running.add_wishes();
  // Stored as a bare number, so renumbering the kinds would change the meaning of steps already
  // kept.
  record.set_kind(static_cast<int>(wish.kind));
  record.set_side(wish.side);
  record.set_target(wish.target);
  record.set_card(wish.card);
  record.mutable_cards()->Add(wish.cards.begin(), wish.cards.end());
}

// Returns the wishes in the order in which they were added.
std::vector<Intention> WishesOf(const Running& running) {
  std::vector<Intention> wishes;
  for (const Running::Wish& record : running.wishes()) {
    Intention& wish = wishes.emplace_back();
    wish.kind = static_cast<Intention::Kind>(record.kind());
    wish.side = static_cast<int8_t>(record.side());
    wish.target = static_cast<int8_t>(record.target());
    wish.card = static_cast<uint16_t>(record.card());
    for (const int card : record.cards()) wish.cards.push_back(static_cast<uint16_t>(card));
  }
  return wishes;
}

}  // namespace sandbox::battle
