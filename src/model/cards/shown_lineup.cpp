/*
 * Turns four kinds of lineup data into one flat shape for drawing: heroes with their equipment,
 * and a list of item ids. The constructors differ mainly in where the details come from. The
 * player's own lineup refers to his cards, so levels and skins are looked up in CardModel; the
 * other sources are copied as they come. What cannot be found stays 0, and no constructor keeps a
 * pointer to its source.
 */
#include "model/cards/shown_lineup.h"

#include "foundation/singleton.h"
#include "model/cards/card_model.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {
namespace {

/// From 1; the place is made when it is not there.
template <class T>
T* Place(std::vector<T>& places, int place, size_t count) {
  // Both ends are checked before the vector grows, so a position of 0 or beyond `count` leaves it
  // untouched. Position 2 yields index 1.
  if (place < 1 || static_cast<size_t>(place) > count) return nullptr;
  if (places.size() < count) places.resize(count);
  return &places[static_cast<size_t>(place - 1)];
}

}  // namespace

ShownLineup::ShownLineup(const TeamLineupModel::TeamLineup& lineup)
    : items(lineup.itemIDs), isMine(lineup.itype != TeamLineupModel::kPeak) {
  const CardModel& cards = Singleton<CardModel>::Ref();
  for (const TeamLineupModel::TeamLineupMember& member : lineup.teamLineupMembers) {
    Hero& hero = heroes.emplace_back(Hero{.id = member.roleID,
                                          .level = member.roleLv,
                                          .skin = member.skinID,
                                          .talent = member.talentID,
                                          .equipment = member.equipID,
                                          .equipmentLevel = member.equipLv});
    if (!isMine) continue;  // lent heroes tell all that themselves
    const CardModel::Card owned = cards.Get(std::string_view(member.roleUid));
    const auto* card = dynamic_cast<const HeroCard*>(owned.get());
    // The card decides, not the stored member: a hero who is not found gets id 0, while talent and
    // equipment keep the lineup's values.
    hero.id = card ? card->id : 0;
    hero.level = card ? card->lv : 0;
    hero.skin = card ? card->activeSkinID : 0;
    const CardModel::Card equipment = cards.Get(member.equipID);
    hero.equipmentLevel = equipment ? equipment->lv : 0;
  }
}

// Entries carry their own position, so their order does not matter. The first valid one sizes the
// list to all places; those that no entry names stay zero.
ShownLineup::ShownLineup(const TeamLineupModel::LineUpInfo& lineup) {
  for (const TeamLineupModel::LineUpRoleInfo& role : lineup.roleLineUpList)
    if (Hero* hero = Place(heroes, role.LineUpPos, TeamLineupModel::kHeroes))
      *hero = {.id = role.HeroCfgId,
               .level = role.Herolv,
               .equipment = role.EquipCfgId,
               .equipmentLevel = role.EquipLv};
  for (const TeamLineupModel::LineUpItemInfo& item : lineup.itemLineUpList)
    if (int* place = Place(items, item.LineUpPos, TeamLineupModel::kItems)) *place = item.ItemCfgId;
}

ShownLineup::ShownLineup(const Protocol::Peak& side) : items(side.items().begin(), side.items().end()) {
  for (const Protocol::Role& role : side.roles())
    heroes.push_back({.id = role.rolecfgid(),
                      .level = role.rolelv(),
                      .skin = role.skin(),
                      .talent = role.talents().empty() ? 0 : role.talents(0).talentid()});
  // Heroes and equipment arrive as two separate lists and are paired by index: the third piece
  // goes to the third hero.
  for (int i = 0; i < side.equips_size(); ++i) {
    if (static_cast<size_t>(i) >= heroes.size()) heroes.emplace_back();  // picked before its hero
    heroes[static_cast<size_t>(i)].equipment = side.equips(i).equipid();
    heroes[static_cast<size_t>(i)].equipmentLevel = side.equips(i).equiplv();
  }
}

ShownLineup::ShownLineup(const Protocol::FightingADuel& duel, Side side) {
  const bool first = side == Side::Publisher;
  for (const Protocol::ShowLineupMember& member : first ? duel.publisherlineup() : duel.reviewerlineup())
    heroes.push_back({.id = member.rolecfgid(),
                      .level = member.rolelv(),
                      .skin = member.skin(),
                      .talent = member.talentid(),
                      .equipment = member.equipid(),
                      .equipmentLevel = member.equiplv()});
  const auto& carried = first ? duel.publisherlineupitem() : duel.reviewerlineupitem();
  items.assign(carried.begin(), carried.end());
}

}  // namespace Game
