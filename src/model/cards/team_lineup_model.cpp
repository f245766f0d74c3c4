/*
 * Holds the player's lineups and the one being edited. Server records come in through Hear or
 * UpdateTeamLineup; MakeCurrent then points curTeamLineup_ at the chosen one and keeps a separate
 * copy in curServerTeamLineup_. The DoTeamLineup methods for heroes, equipment and items change
 * the current lineup but not the copy, so the two show what is unsaved and ResetCurTeamLineup can
 * undo it. An empty place is an empty roleUid or a 0, and editing keeps the lists' length so that
 * places stay fixed. The mana figures and the curve rest on DeckOf, which derives the battle
 * cards.
 */
#include "model/cards/team_lineup_model.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "config/hero_tables.h"
#include "config/load_config_mgr.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

static const AtLogin kLineups("TeamLineupModel.InitTeamLineup", [](const Protocol::response1002& reply) {
  Singleton<TeamLineupModel>::Ref().Hear(reply.pyr().lineups());
});
static const AtLogout kForgetLineups("TeamLineupModel", [] { Singleton<TeamLineupModel>::Ref().ClearAll(); });

namespace {

constexpr int kCosts = 5;  // the highest column of the mana curve

template <class T>
std::shared_ptr<T> As(const CardModel::Card& card) {
  return std::dynamic_pointer_cast<T>(card);
}
CardModel::Card HeroOf(const TeamLineupModel::TeamLineupMember& member) {
  return Singleton<CardModel>::Ref().Get(std::string_view(member.roleUid));
}
std::shared_ptr<EquipCard> EquipOf(const TeamLineupModel::TeamLineupMember& member) {
  return As<EquipCard>(Singleton<CardModel>::Ref().Get(member.equipID));
}

float RoundToTenth(float value) {
  // 2.25 becomes 22.5, then 22, and so 2.2, while 2.75 becomes 27.5, then 28, and so 2.8.
  return std::nearbyint(value * 10) / 10;  // halves go to the even tenth
}

struct DeckCard {
  int mana, color;  // of the hero who plays it; 0: an item
};

/// What a lineup draws in battle, as the server deals it: the attack of each hero, each of his skills twice,
/// the card of his talent, and the items. Equipment is worn, and super skills are always there.
std::vector<DeckCard> DeckOf(const TeamLineupModel::TeamLineup& lineup) {
  std::vector<DeckCard> deck;
  const auto add = [&](int id, int color) {
    const auto* card = Cfg_SkillDefine_JsonReader::GetConfig(id);
    if (!card || card->skill_type == static_cast<int>(SkillType::SUPER_SKILL)) return;
    const bool isSkill = card->skill_type == static_cast<int>(SkillType::BASE_SKILL);
    // A base skill that costs 2, of a hero of colour 3, adds two entries of {2, 3}; other cards
    // that get here add one. Ids that the skill table lacks have been dropped above.
    deck.insert(deck.end(), isSkill ? 2 : 1, {card->mp, color});
  };
  for (const TeamLineupModel::TeamLineupMember& member : lineup.teamLineupMembers) {
    const auto hero = As<HeroCard>(HeroOf(member));
    if (!hero) continue;
    // A talent's skill list replaces the hero's own list rather than adding to it.
    for (const int id : member.talentID ? Cfg_HeroTalent_JsonReader::GetSkillList(member.talentID)
                                        : Cfg_Hero_JsonReader::GetOwerSkillIDList(hero->id, false))
      add(id, hero->colorTy);
  }
  for (const int item : lineup.itemIDs) add(item, 0);
  return deck;
}

/// Whether the same cards stand in them, with the same talents.
bool HaveSameCards(const TeamLineupModel::TeamLineup& one, const TeamLineupModel::TeamLineup& other) {
  const auto cards = [](const TeamLineupModel::TeamLineupMember& member) {
    // These are tuples of references, so nothing is copied. Order counts: the same heroes in other
    // places make a different lineup, while names and levels do not matter.
    return std::tie(member.roleUid, member.equipID, member.talentID);
  };
  return one.itemIDs == other.itemIDs &&
         std::ranges::equal(one.teamLineupMembers, other.teamLineupMembers, {}, cards, cards);
}

void TakeCards(TeamLineupModel::TeamLineup& lineup, const TeamLineupModel::TeamLineup& from) {
  // Copies place by place as far as both lists reach. Only the choice of cards and talents is
  // taken; the target keeps its id, its name and its roleUidLast and talentIDLast.
  for (size_t i = 0; i < std::min(lineup.itemIDs.size(), from.itemIDs.size()); ++i)
    lineup.itemIDs[i] = from.itemIDs[i];
  for (size_t i = 0; i < std::min(lineup.teamLineupMembers.size(), from.teamLineupMembers.size()); ++i) {
    TeamLineupModel::TeamLineupMember& member = lineup.teamLineupMembers[i];
    const TeamLineupModel::TeamLineupMember& other = from.teamLineupMembers[i];
    member.roleUid = other.roleUid;
    member.equipID = other.equipID;
    member.talentID = other.talentID;
  }
}

/// Puts `now` into the first place that holds `before`.
template <class Places, class T, class Get>
bool PutFirst(Places& places, const T& before, const T& now, Get get) {
  // Searching for 0 finds the first empty place, so one function both adds and removes: `before` 0
  // and `now` 7 puts 7 in, `before` 7 and `now` 0 takes it out. False means that there was no such
  // place.
  const auto place = std::ranges::find(places, before, get);
  if (place == places.end()) return false;
  std::invoke(get, *place) = now;
  return true;
}

}  // namespace

// Indexed by a hero's colour, 1 to 5; entry 0 is blank so that no offset is needed.
// CheckTeamLineup sizes its counters by this array, and colorValue must run parallel to it.
const std::array<std::string_view, 6> TeamLineupModel::colorName{"",
                                                                 "ui_lobby_teamlineup_1",
                                                                 "ui_lobby_teamlineup_2",
                                                                 "ui_lobby_teamlineup_3",
                                                                 "ui_lobby_teamlineup_4",
                                                                 "ui_lobby_teamlineup_5"};
const std::array<std::string_view, 6> TeamLineupModel::colorValue{"",
                                                                  Constant::COLOR_YELLOW_16,
                                                                  Constant::COLOR_RED_16,
                                                                  Constant::COLOR_BLUE_16,
                                                                  Constant::COLOR_GREEN_16,
                                                                  Constant::COLOR_PURPLE_16};

// ---- What the server tells ----

void TeamLineupModel::Hear(const google::protobuf::RepeatedPtrField<Protocol::Lineup>& lineups) {
  // Has to be worked out before ClearAll, which drops both sides of the comparison. The shared
  // pointer in `changed` then keeps the edited lineup alive.
  const bool isChanging =
      curTeamLineup_ && hasServerTeamLineup_ && !HaveSameCards(*curTeamLineup_, curServerTeamLineup_);
  const Lineup changed = isChanging ? curTeamLineup_ : nullptr;
  ClearAll();
  InitTeamLineup(lineups);
  // Unsaved changes return only if the same lineup, by type and id, is current again. The server
  // copy is not touched, so they still count as unsaved.
  if (changed && curTeamLineup_ && curTeamLineup_ == Get(changed->itype, changed->id))
    TakeCards(*curTeamLineup_, *changed);
}

void TeamLineupModel::InitTeamLineup(const google::protobuf::RepeatedPtrField<Protocol::Lineup>& lineups) {
  Clear();
  for (const Protocol::Lineup& record : lineups) {
    const Lineup lineup = ParseTeamLineup(record);
    if (!Get(lineup->itype, lineup->id)) teamLineups_.push_back(lineup);
    // Only an ordinary lineup becomes current here; other types get there through
    // SwitchTeamLineupByBattleType or UpdateTeamLineup.
    if (lineup->isUse && lineup->itype == kOrdinary) MakeCurrent(lineup);
  }
}

std::string TeamLineupModel::SeenKey(int lineup) {
  // The user's id keeps accounts on one device apart: user 7 and lineup 2 give
  // teamLineUpRedPoint_7_2.
  return fmt::format("teamLineUpRedPoint_{}_{}", Singleton<PlayerModel>::Ref().AccountInfo.userId, lineup);
}

TeamLineupModel::Lineup TeamLineupModel::ParseTeamLineup(const Protocol::Lineup& record) {
  const auto lineup = std::make_shared<TeamLineup>();
  lineup->itype = record.itype();
  lineup->id = record.lineupid();
  lineup->win = record.win();
  lineup->isUse = record.used() == 1;
  lineup->name = record.name();
  lineup->itemIDs.assign(record.itemsid().begin(), record.itemsid().end());
  // The two Last fields start equal to the live ones, and the DoTeamLineup methods leave them
  // alone. FindTalentID reads them to give a returning hero his talent.
  for (const Protocol::LineupMember& member : record.members())
    lineup->teamLineupMembers.push_back({.roleUid = member.roleuid(),
                                         .equipID = member.equipid(),
                                         .talentID = member.talentid(),
                                         .roleUidLast = member.roleuid(),
                                         .talentIDLast = member.talentid()});
  return lineup;
}

TeamLineupModel::LineUpInfo TeamLineupModel::ParseShowLineup(const Protocol::ShowLineup& record) {
  LineUpInfo info;
  // Positions count from 1, as ShownLineup expects: the size is read before the entry is added, so
  // the first one gets 0 + 1.
  for (const auto& member : record.members())
    info.roleLineUpList.push_back({.LineUpPos = static_cast<int>(info.roleLineUpList.size()) + 1,
                                   .EquipCfgId = member.equipid(),
                                   .HeroCfgId = member.rolecfgid(),
                                   .Herolv = member.rolelv(),
                                   .EquipLv = member.equiplv()});
  for (const int item : record.itemsid())
    info.itemLineUpList.push_back({static_cast<int>(info.itemLineUpList.size()) + 1, item});
  return info;
}

void TeamLineupModel::UpdateTeamLineup(const Lineup& teamLineup) {
  if (!teamLineup) return;
  bool isStored = false;
  // Replaces the lineup with the same id and takes the mark from the others of its type, so at
  // most one of that type is in use afterwards. Other types are left alone.
  for (Lineup& known : teamLineups_) {
    if (known->itype != teamLineup->itype) continue;
    if (known->id == teamLineup->id) {
      known = teamLineup;
      isStored = true;
    } else {
      known->isUse = false;
    }
  }
  if (!isStored) teamLineups_.push_back(teamLineup);
  if (teamLineup->isUse) MakeCurrent(teamLineup);
}

void TeamLineupModel::ClearAll() {
  Clear();
  curTeamLineup_ = peakTeamLineup_ = nullptr;
  curServerTeamLineup_ = {};
  // Until MakeCurrent sets this again, Hear finds no changes to keep and ResetCurTeamLineup does
  // nothing.
  hasServerTeamLineup_ = false;
  IsDraging = false;
}

void TeamLineupModel::ForgetTalent(std::string_view heroUid, int talentID) {
  if (heroUid.empty()) return;
  const auto forget = [&](TeamLineup& lineup) {
    for (TeamLineupMember& member : lineup.teamLineupMembers) {
      if (member.roleUid == heroUid && member.talentID == talentID) member.talentID = 0;
      // The stored pair is cleared as well; otherwise FindTalentID would bring the forgotten
      // talent back with the hero.
      if (member.roleUidLast == heroUid && member.talentIDLast == talentID) member.talentIDLast = 0;
    }
  };
  for (const Lineup& lineup : teamLineups_) forget(*lineup);
  // The current lineup need not be in the list, and the server copy is an object of its own, so
  // each gets its turn. Without the copy, a reset would restore the forgotten talent. Going over a
  // lineup twice changes nothing more.
  if (curTeamLineup_) forget(*curTeamLineup_);
  forget(curServerTeamLineup_);
}

// ---- All of them, and the current one ----

TeamLineupModel::Lineup TeamLineupModel::Get(int battleType, int indexID) const {
  const auto known = std::ranges::find_if(teamLineups_, [&](const Lineup& lineup) {
    return lineup->itype == battleType && lineup->id == indexID;
  });
  return known == teamLineups_.end() ? nullptr : *known;
}

TeamLineupModel::Lineup TeamLineupModel::CreateDefaultTeamLineup(int indexID) const {
  const auto lineup = std::make_shared<TeamLineup>();
  for (const int hero : LoadConfigMgr::GetGlobalInts("initTeam")) {
    // A hero without a card leaves an empty place. The lineup is only built here: it is neither
    // listed nor made current.
    const CardModel::Card card = Singleton<CardModel>::Ref().Get(hero);
    lineup->teamLineupMembers.push_back({.roleUid = card ? card->uid : ""});
  }
  lineup->itype = kOrdinary;
  lineup->id = indexID;
  lineup->isUse = true;
  lineup->itemIDs.assign(kItems, 0);
  // Ids count from 0 and names from 1, so index 0 is shown with a 1.
  lineup->name = LanguageMgr::LanguageUI("ui_lobby_teamlineup_6") + std::to_string(indexID + 1);
  return lineup;
}

void TeamLineupModel::MakeCurrent(const Lineup& teamLineup) {
  // The pointer is shared with the caller, so edits show in a listed lineup too; the copy below is
  // by value and keeps the state before them. `teamLineup` must not be null.
  curTeamLineup_ = teamLineup;
  curServerTeamLineup_ = *teamLineup;
  hasServerTeamLineup_ = true;
}

void TeamLineupModel::SwitchTeamLineupByBattleType(int battleType) {
  Lineup found;
  for (const Lineup& lineup : teamLineups_) {
    if (lineup->itype != battleType) continue;
    found = lineup;
    // The one in use ends the search; if none of this type is marked, the last of them is taken.
    if (lineup->isUse) break;
  }
  // Else what he has changed in it and not saved could no longer be undone.
  if (found && found != curTeamLineup_) MakeCurrent(found);
}

void TeamLineupModel::ResetCurTeamLineup() {
  if (!curTeamLineup_ || !hasServerTeamLineup_) return;
  TakeCards(*curTeamLineup_, curServerTeamLineup_);
  // Passes a second pointer, because UpdateTeamLineup works through a reference and MakeCurrent
  // assigns curTeamLineup_ on the way.
  UpdateTeamLineup(Lineup(curTeamLineup_));
}

bool TeamLineupModel::DoTeamLineupForHero(const std::string& heroUID, TeamLineupOp ty) {
  if (!curTeamLineup_ || heroUID.empty()) return false;
  auto& members = curTeamLineup_->teamLineupMembers;
  const std::string none;
  const bool isNew = ty == TeamLineupOp::Add;
  // Adding looks for the first empty place, removing for the hero himself. A full lineup, or a
  // hero who is not in it, gives false and changes nothing.
  const auto place = std::ranges::find(members, isNew ? none : heroUID, &TeamLineupMember::roleUid);
  if (place == members.end()) return false;
  place->roleUid = isNew ? heroUID : none;
  if (isNew) place->talentID = FindTalentID(heroUID);
  return true;
}

// The talent stored with this lineup comes first, even when it is 0; only a hero new to the lineup
// brings the one in use on his card. Taking a hero out and putting him back thus restores the
// stored choice.
int TeamLineupModel::FindTalentID(const std::string& heroUID) const {
  if (curTeamLineup_)
    for (const TeamLineupMember& member : curTeamLineup_->teamLineupMembers)
      if (member.roleUidLast == heroUID) return member.talentIDLast;
  const auto hero = As<HeroCard>(Singleton<CardModel>::Ref().Get(std::string_view(heroUID)));
  return hero ? hero->inUseTalentID : 0;
}

bool TeamLineupModel::DoTeamLineupForEquip(int equipID, TeamLineupOp ty) {
  // 0 marks an empty place, so it cannot be accepted as a card.
  if (!curTeamLineup_ || equipID <= 0) return false;
  const bool isNew = ty == TeamLineupOp::Add;
  return PutFirst(curTeamLineup_->teamLineupMembers, isNew ? 0 : equipID, isNew ? equipID : 0,
                  &TeamLineupMember::equipID);
}

bool TeamLineupModel::DoTeamLineupForItem(int itemID, TeamLineupOp ty) {
  if (!curTeamLineup_ || itemID <= 0) return false;
  const bool isNew = ty == TeamLineupOp::Add;
  return PutFirst(curTeamLineup_->itemIDs, isNew ? 0 : itemID, isNew ? itemID : 0, std::identity());
}

std::vector<int> TeamLineupModel::GetTeamLineupBaseCardIDs() const {
  std::vector<int> ids;
  if (!curTeamLineup_) return ids;
  // Items come first, then equipment. Heroes are known by uid and are left to
  // GetTeamLineupBaseCardUIDs.
  std::ranges::copy_if(curTeamLineup_->itemIDs, std::back_inserter(ids), [](int id) { return id != 0; });
  for (const TeamLineupMember& member : curTeamLineup_->teamLineupMembers)
    if (member.equipID) ids.push_back(member.equipID);
  return ids;
}

std::vector<std::string> TeamLineupModel::GetTeamLineupBaseCardUIDs() const {
  std::vector<std::string> uids;
  if (!curTeamLineup_) return uids;
  for (const TeamLineupMember& member : curTeamLineup_->teamLineupMembers)
    if (!member.roleUid.empty()) uids.push_back(member.roleUid);
  return uids;
}

void TeamLineupModel::Exchange(TeamLineup& teamLineup, CardItemType kind, size_t from, size_t to) {
  if (kind == CardItemType::ItemCard) {
    auto& items = teamLineup.itemIDs;
    if (from < items.size() && to < items.size()) std::swap(items[from], items[to]);
    return;
  }
  auto& members = teamLineup.teamLineupMembers;
  if (from >= members.size() || to >= members.size() || from == to) return;
  TeamLineupMember &a = members[from], &b = members[to];
  // Take hero A with equipment 1 and hero B with equipment 2: this swap gives B with 2 and A with
  // 1, and the next ones give B with 1 and A with 2. For equipment this step is skipped, and the
  // swaps below move it alone.
  if (kind == CardItemType::HeroCard) std::swap(a, b);
  // Of heroes all the rest has changed places: the equipment goes back to its own.
  std::swap(a.equipID, b.equipID);
  std::swap(a.equipLv, b.equipLv);
}

void TeamLineupModel::TakeOut(TeamLineup& teamLineup, CardItemType kind, size_t place) {
  if (kind == CardItemType::ItemCard) {
    // Places are emptied, not erased, so the others keep their positions.
    if (place < teamLineup.itemIDs.size()) teamLineup.itemIDs[place] = 0;
    return;
  }
  if (place >= teamLineup.teamLineupMembers.size()) return;
  TeamLineupMember& member = teamLineup.teamLineupMembers[place];
  if (kind == CardItemType::EquipCard) {
    member.equipID = member.equipLv = 0;
  } else {
    member.roleUid.clear();
    member.roleID = member.talentID = 0;
  }
}

// ---- Questions ----

bool TeamLineupModel::CheckTeamLineup(std::string& errorMsg, const TeamLineup* teamLineup) const {
  errorMsg.clear();
  const TeamLineup* lineup = OrCurrent(teamLineup);
  // False with an empty message means that there was no lineup to check.
  if (!lineup) return false;

  std::array<int, colorName.size()> heroes{};
  bool isComplete = true;
  for (const TeamLineupMember& member : lineup->teamLineupMembers) {
    isComplete &= !member.roleUid.empty() && member.equipID != 0;
    const CardModel::Card hero = HeroOf(member);
    if (hero && hero->colorTy > 0 && hero->colorTy < static_cast<int>(heroes.size())) ++heroes[hero->colorTy];
  }
  for (size_t color = 1; color < heroes.size(); ++color) {
    // Each colour held by two or more heroes gets one line of the message. Heroes of colours 2, 2
    // and 4 give a single line, for colour 2.
    if (heroes[color] < 2) continue;
    if (!errorMsg.empty()) errorMsg += "\n\r";
    errorMsg += "<color=" + std::string(colorValue[color]) + ">" + LanguageMgr::LanguageUI(colorName[color]) +
                "</color>" + LanguageMgr::LanguageUI("ui_lobby_teamlineup_8");
  }
  if (!errorMsg.empty()) return false;
  // Gaps are looked at only once no colours clash, so the player hears of one kind of trouble at a
  // time.
  if (isComplete && std::ranges::count(lineup->itemIDs, 0) == 0) return true;
  errorMsg = LanguageMgr::LanguageUI("UI_Lobby_PVPNew_16");
  return false;
}

// Heroes take the first kHeroes entries, equipment the next kHeroes, and items those after them.
// All false means that nothing was found, or that there is no current lineup.
std::array<bool, 10> TeamLineupModel::CheckTeamLineupErrorPos() const {
  std::array<bool, 10> faulty{};
  if (!curTeamLineup_) return faulty;
  const auto& members = curTeamLineup_->teamLineupMembers;
  const size_t count = std::min<size_t>(members.size(), kHeroes);
  bool hasClash = false;
  for (size_t i = 0; i < count; ++i) {
    const CardModel::Card hero = HeroOf(members[i]);
    for (size_t earlier = 0; hero && earlier < i; ++earlier) {
      const CardModel::Card other = HeroOf(members[earlier]);
      // Marks both heroes of a pair, so three of one colour are all marked.
      if (other && other->colorTy == hero->colorTy) hasClash = faulty[i] = faulty[earlier] = true;
    }
  }
  // A clash hides the gaps, in keeping with the message of CheckTeamLineup.
  if (hasClash) return faulty;
  for (size_t i = 0; i < count; ++i) {
    faulty[i] = members[i].roleUid.empty();
    faulty[kHeroes + i] = members[i].equipID == 0;
  }
  for (size_t i = 0; i < std::min<size_t>(curTeamLineup_->itemIDs.size(), kItems); ++i)
    faulty[2 * kHeroes + i] = curTeamLineup_->itemIDs[i] == 0;
  return faulty;
}

int TeamLineupModel::GetTotalTeamLineupMp(const TeamLineup* teamLineup) const {
  const TeamLineup* lineup = OrCurrent(teamLineup);
  int total = 0;
  if (!lineup) return total;
  for (const DeckCard& card : DeckOf(*lineup)) total += card.mana;
  return total;
}

void TeamLineupModel::GetTeamLineupInfo(float& avgMp, float& avgLv, int& totalStar,
                                        const TeamLineup* teamLineup) const {
  avgMp = avgLv = 0;
  totalStar = 0;
  const TeamLineup* lineup = OrCurrent(teamLineup);
  if (!lineup) return;
  int level = 0, cards = 0;
  const auto count = [&](const BaseCard* card) {
    if (!card) return;
    level += card->lv;
    totalStar += card->star();
    ++cards;
  };
  for (const TeamLineupMember& member : lineup->teamLineupMembers) {
    count(As<HeroCard>(HeroOf(member)).get());
    count(EquipOf(member).get());
  }
  // Items add their stars but have no part in the average level.
  for (const int id : lineup->itemIDs)
    if (const auto item = As<ItemCard>(Singleton<CardModel>::Ref().Get(id))) totalStar += item->star();
  if (cards == 0) return;
  // The mean runs over the cards drawn, so a skill that is dealt twice weighs twice. An empty deck
  // leaves the average at 0.
  if (const size_t drawn = DeckOf(*lineup).size())
    avgMp = RoundToTenth(static_cast<float>(GetTotalTeamLineupMp(lineup)) / static_cast<float>(drawn));
  // Heroes and equipment count alike: levels 3, 4 and 4 give 11 / 3, rounded to 3.7.
  avgLv = RoundToTenth(static_cast<float>(level) / static_cast<float>(cards));
}

Protocol::Lineup TeamLineupModel::ChangeTeamLineup2Protocol(const TeamLineup& teamLineup) {
  Protocol::Lineup record;
  record.set_itype(teamLineup.itype);
  record.set_lineupid(teamLineup.id);
  record.set_name(teamLineup.name);
  // Sent as the one in use, whatever isUse says.
  record.set_used(1);
  for (const int item : teamLineup.itemIDs) record.add_itemsid(item);
  for (const TeamLineupMember& member : teamLineup.teamLineupMembers) {
    Protocol::LineupMember& added = *record.add_members();
    added.set_roleuid(member.roleUid);
    added.set_equipid(member.equipID);
    added.set_talentid(member.talentID);
    engine::LogUsual("Roleuid:{},TalentId:{} ", member.roleUid, member.talentID);
  }
  return record;
}

// ---- The mana curve ----

void TeamLineupModel::DoTeamLineupColorLine() {
  if (!curTeamLineup_) return;
  // Starts afresh, so that calling it again does not double the columns.
  colorLineDict_.clear();
  for (const DeckCard& card : DeckOf(*curTeamLineup_)) AddColorLine(card.mana, card.color);
}

void TeamLineupModel::AddColorLine(int mp, int skillType) {
  // A cost of 7 lands in column 5 and a negative one in column 0. DoTeamLineupColorLine passes the
  // hero's colour as `skillType`, 0 for items.
  colorLineDict_[std::clamp(mp, 0, kCosts)].push_back(skillType);
}

int TeamLineupModel::GetMaxColorLineMp() {
  size_t longest = 0;
  for (auto& [cost, colors] : colorLineDict_) {
    // Sorting changes the stored columns: equal colours end up side by side, with the items,
    // colour 0, in front. Without columns the answer is 0.
    std::ranges::sort(colors);
    longest = std::max(longest, colors.size());
  }
  return static_cast<int>(longest);
}

}  // namespace Game
