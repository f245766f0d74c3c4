/*
 * Turns the server's answer about a player into a profile that owns copies of its data, and
 * derives the lists that screens show. The constructor copies and sorts; the Create methods then
 * combine those copies with the configuration tables into rows, sorted by victories and scaled to
 * the first row. Nothing rebuilds the lists by itself, so they are made on request and cleared
 * when no longer needed. The lookups at the end return pointers into the profile's own vectors,
 * which are valid only as long as it lives and those vectors stay unchanged.
 */
#include "model/player/player_profile.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "config/item_tables.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/cards/card_detail.h"
#include "model/cards/collecting_model.h"
#include "model/cards/flash_card_model.h"
#include "proto/proto_Response/BaseResponse.pb.h"

namespace Game {

namespace {

constexpr int kNoHero = 6;  // the type of rows that are none

template <class T, class Records>
std::vector<T> Copy(const Records& records) {
  return {records.begin(), records.end()};
}

int Wins(const std::map<int, int>& wins, int id) {
  const auto found = wins.find(id);
  return found == wins.end() ? 0 : found->second;
}

// Uses the server's time, so the device's clock cannot bring a release forward.
bool Released(bool active, int beginDate) {
  return active && Singleton<TimeTools>::Ref().GetServerTime() >= beginDate;
}

bool MoreWins(const PlayerProfile::ItemProfile& a, const PlayerProfile::ItemProfile& b) {
  return a.winNum > b.winNum;
}

// Expects rows already sorted by victories, since it takes the first as the measure. Victories of
// 20, 10 and 0 give 1, 0.5 and 0; if the first row has none, all shares are 0 and nothing is
// divided by zero.
void CompareWithTheFirst(std::vector<PlayerProfile::ItemProfile>& rows) {
  const int most = rows.empty() ? 0 : rows.front().winNum;
  for (PlayerProfile::ItemProfile& row : rows)
    row.winRate = most > 0 ? static_cast<float>(row.winNum) / static_cast<float>(most) : 0;
}

}  // namespace

// Defined here because the header only declares the message types, and the vectors and the
// unique_ptr need them complete to be built and destroyed.
PlayerProfile::PlayerProfile() = default;
PlayerProfile::~PlayerProfile() = default;

PlayerProfile::PlayerProfile(const Protocol::response1608& reply)
    : userId(reply.userid()),
      nickname(reply.nickname()),
      sign(reply.sign()),
      loginDays(reply.logindays()),
      roleCollect(reply.rolecollect()),
      equipCollect(reply.equipcollect()),
      emojiCollect(reply.emojicollect()),
      collectNum(reply.collection()),
      accWins(reply.accwins()),
      totalWins(reply.totalwins()),
      winCount(reply.wincount()),
      stars(reply.stars()),
      cardTotalLv(reply.cardtotallv()),
      favoriteId(reply.favouritecardid()),
      vistors(reply.vistors()),
      likes(reply.likes()),
      fans(reply.fans()),
      respect(reply.respect()),
      friendState(reply.friendstate()),
      chapter(reply.chapter()),
      isLike(reply.islike()),
      attention(reply.attention()),
      cardWins(reply.cardwins().begin(), reply.cardwins().end()),
      roles(Copy<Protocol::Role>(reply.roles())),
      equips(Copy<Protocol::Equip>(reply.equips())),
      cards(Copy<Protocol::Card>(reply.cards())),
      records(Copy<Protocol::BattleRecord>(reply.records())),
      rankRecords(Copy<Protocol::ArenaRecord>(reply.rankrecords())),
      standardRecords(Copy<Protocol::ArenaRecord>(reply.standardrecords())) {
  CollectingModel::ParseAvatar(reply.avatar(), avatarID, avatarFrameID);
  // Stays null when the reply has no career, which GetWinRate tells apart from a career without
  // battles only to answer 0 for both.
  if (reply.has_careerdata()) careerData = std::make_unique<Protocol::CareerData>(reply.careerdata());
  // Battles with the same time keep the order of the reply.
  std::ranges::stable_sort(records, std::greater(), &Protocol::BattleRecord::time);
  // Counts equipment and item cards as well as heroes, despite the name; other card types are left
  // out.
  ownHeroCardNum = static_cast<int>(std::ranges::count_if(cards, [](const Protocol::Card& card) {
    return card.cardtype() == kHeroCard || card.cardtype() == kEquipCard || card.cardtype() == kItemCard;
  }));
}

// ---------------------------------------------------------------- lists

void PlayerProfile::CreateRoleProfiles() {
  roleProfiles.clear();
  for (const auto& [id, hero] : Cfg_Hero_JsonReader::DataInFile()) {
    const int wins = Wins(cardWins, id);
    // A hero who is inactive or not yet due is still listed if the player has won with him, so
    // past victories do not vanish.
    if (wins < 1 && !Released(hero.active != 0, hero.beginDate)) continue;
    const Protocol::Role* role = FindRole(id);
    // A hero the player lacks is shown with skin 0.
    roleProfiles.push_back({.cfgId = id,
                            .type = hero.heroType,
                            .iconPath = hero.GetBattleLifeIcon(role ? role->skin() : 0),
                            .winNum = wins,
                            .own = role != nullptr});
  }
  // Sorting must come before the comparison, which measures against the first row. Equal rows keep
  // the order of the table.
  std::ranges::stable_sort(roleProfiles, MoreWins);
  CompareWithTheFirst(roleProfiles);
}

void PlayerProfile::CreateEquipProfiles() {
  equipProfiles.clear();
  for (const auto& [id, equip] : Cfg_Equip_JsonReader::DataInFile()) {
    const int wins = Wins(cardWins, id);
    // The same rule as for heroes: victories keep a piece on the list even when it is not
    // released.
    if (wins < 1 && !Released(equip.isActive != 0, equip.beginDate)) continue;
    const bool own = std::ranges::find(equips, id, &Protocol::Equip::equipid) != equips.end();
    equipProfiles.push_back(
        {.cfgId = id, .type = kNoHero, .iconPath = equip.icon, .winNum = wins, .own = own});
  }
  std::ranges::stable_sort(equipProfiles, MoreWins);
  CompareWithTheFirst(equipProfiles);
}

// Victories here are those of the chosen season and mode, counted from each card's own battle data
// and not from cardWins. The same card can therefore stand at different places for different
// choices.
void PlayerProfile::CreateCardsProfiles(int cardType, int season, int mode) {
  cardProfiles.clear();
  for (const Protocol::Card* card : GetCardlist(cardType)) {
    const int id = card->cardid();
    const CardWins result = GetCardWinRate(*card, season, mode);
    ItemProfile row{.cfgId = id, .type = kNoHero, .winNum = result.wins, .battleWinRate = result.percent};
    if (card->cardtype() == kHeroCard) {
      const Cfg_Hero_JsonData* hero = Cfg_Hero_JsonReader::GetConfig(id);
      const Protocol::Role* role = FindRole(id);
      // A hero missing from the table still gets a row, with class 1 and no picture.
      row.type = hero ? hero->heroType : 1;
      if (hero) row.iconPath = hero->GetBattleLifeIcon(role ? role->skin() : 0);
      row.own = role != nullptr;
    } else if (card->cardtype() == kEquipCard) {
      if (const auto* equip = Cfg_Equip_JsonReader::GetConfig(id)) row.iconPath = equip->icon;
      row.own = std::ranges::find(equips, id, &Protocol::Equip::equipid) != equips.end();
    } else if (card->cardtype() == kItemCard) {
      // Items have no record of ownership to look up here, so their own flag stays false.
      if (const auto* item = Cfg_Item_JsonReader::GetConfig(id)) row.iconPath = item->avatarIcon;
    } else {
      // Reached when all card types are asked for and a card is none of the three that can be
      // shown.
      continue;
    }
    // Borrows the field as a sort key: -3 for heroes, -5 for equipment, -6 for items.
    // CompareWithTheFirst overwrites it with the real share below.
    row.winRate = static_cast<float>(-card->cardtype());  // for now: heroes first, items last
    cardProfiles.push_back(std::move(row));
  }
  std::ranges::stable_sort(cardProfiles, [](const ItemProfile& a, const ItemProfile& b) {
    // Victories decide first, and the borrowed key settles ties: a hero and a piece of equipment
    // with 10 each compare -3 with -5, so the hero leads.
    return a.winNum != b.winNum ? a.winNum > b.winNum : a.winRate > b.winRate;
  });
  CompareWithTheFirst(cardProfiles);
}

// Drops only the derived rows. The copied records stay, so the lists can be made again.
void PlayerProfile::ClearCaches() {
  roleProfiles.clear();
  equipProfiles.clear();
  cardProfiles.clear();
}

// ---------------------------------------------------------------- questions

std::vector<const Protocol::Card*> PlayerProfile::GetCardlist(int cardType) const {
  std::vector<const Protocol::Card*> list;
  // Points into the profile's own cards and copies none, in the order of the reply.
  for (const Protocol::Card& card : cards)
    if (cardType == kAnyCard || card.cardtype() == cardType) list.push_back(&card);
  return list;
}

PlayerProfile::CardWins PlayerProfile::GetCardWinRate(const Protocol::Card& card, int season, int mode) {
  int battles = 0, wins = 0;
  // Adds one mode's numbers if that mode was asked for; with kAnyMode all three calls below count.
  const auto add = [&](int ofMode, int fought, int won) {
    if (mode != kAnyMode && mode != ofMode) return;
    battles += fought;
    wins += won;
  };
  for (const Protocol::BattleWinData& data : card.battlewindata()) {
    if (season != kAnySeason && data.seasonid() != season) continue;
    add(kArena, data.arenabattlecount(), data.arenawincount());
    add(kRanked, data.rankbattlecount(), data.rankingwincount());
    add(kPeak, data.peakbattlecount(), data.peakwincount());
  }
  // Multiplied in 64 bits, since 100 times the victories could exceed an int, and divided as
  // integers: 2 of 3 gives 66. Without battles the percentage is 0.
  return {battles > 0 ? static_cast<int>(int64_t{100} * wins / battles) : 0, wins};
}

int PlayerProfile::GetCardTotalWinNum(const Protocol::Card& card) {
  return GetCardWinRate(card, kAnySeason, kAnyMode).wins;
}

float PlayerProfile::GetWinRate() const {
  // An empty list must return here, or the division below would be by zero. Otherwise 3 victories
  // in 4 battles give 75.
  if (!careerData || careerData->battledata().empty()) return 0;
  const auto& battles = careerData->battledata();
  return 100.0f * static_cast<float>(std::ranges::count_if(battles, &Protocol::BattleData::iswin)) /
         static_cast<float>(battles.size());
}

const Protocol::Role* PlayerProfile::FindRole(int heroId) const {
  const auto role = std::ranges::find(roles, heroId, &Protocol::Role::rolecfgid);
  return role == roles.end() ? nullptr : &*role;
}

const Protocol::Card* PlayerProfile::GetFavouriteCard() const {
  const auto card = std::ranges::find(cards, favoriteId, &Protocol::Card::cardid);
  return card == cards.end() ? nullptr : &*card;
}

CardDetailPtr PlayerProfile::GetFavouriteRoleDetail() const {
  const Protocol::Role* role = FindRole(favoriteId);
  // Needs both the player's own record of the hero and his row in the table; the pointers used
  // below are valid only because either one missing ends it here.
  const Cfg_Hero_JsonData* hero = role ? Cfg_Hero_JsonReader::GetConfig(favoriteId) : nullptr;
  if (!hero) return nullptr;
  // Built from the id alone, to read the hero's mp from it.
  const HeroCard card(favoriteId);
  auto face = std::make_shared<CardDetail>();
  face->id = favoriteId;
  face->ty = CardDetailType::HeroCard;
  face->lv = role->rolelv();
  face->flashCardType = FlashCardModel::GetTypeByItemID(role->flashcard());
  face->colorTy = hero->heroType;
  face->active = role->rolestate() == 0;
  face->name = hero->hero_name();
  face->icon = hero->GetUIem(role->skin());
  face->iconBig = hero->GetPeakPortrait(role->skin());
  face->mp = card.mp;
  face->cfgHero = hero;
  // The row is chosen by the level the player has reached with this hero, so it fits the level
  // shown above.
  face->cfgHeroLvUp = Cfg_HeroLvUp_JsonReader::GetHeroLvUpCfg(favoriteId, role->rolelv());
  return face;
}

}  // namespace Game
