/*
 * Holds two things with different lifetimes: the player's run, which login and SetNewPeak replace,
 * and the match under way, which is wiped when a battle ends. In a match the pool is split into
 * heroes, equipment and items, and the stage tells what both sides have taken. CanTake and the
 * team checks compare the two, so they need the latest stage as well as the pool. The lookups by
 * index or by row and column turn places on the grid into cards of the three lists.
 */
#include "model/battles/peak_model.h"

#include <algorithm>

#include "config/load_config_mgr.h"
#include "config/rank_tables.h"
#include "foundation/battle_end.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "model/battles/arena_events.h"
#include "model/cards/card_model.h"
#include "model/player/player_model.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"

namespace Game {

namespace {

constexpr int kColumns = 4, kHeroRows = 3;  // of the grid that shows the pool

// Gives null for a place outside the list, so callers may ask for grid cells that hold no card.
const PeakModel::PeakCard* At(const std::vector<PeakModel::PeakCard>& cards, int place) {
  return place >= 0 && place < static_cast<int>(cards.size()) ? &cards[static_cast<size_t>(place)] : nullptr;
}

}  // namespace

static const AtBattleEnd kForgetPeakModel("PeakModel", [] { Singleton<PeakModel>::Ref().Clear(); });
static const AtLogin kRun("PeakModel.NewPeak", [](const Protocol::response1002& reply) {
  PeakModel& peak = Singleton<PeakModel>::Ref();
  // Emptying it first also keeps SetNewPeak from taking the login's record for a new day and
  // announcing it.
  peak.NewPeak = nullptr;  // it may have been somebody else's
  peak.lastScore = 0;
  if (reply.pyr().has_newpeak()) peak.SetNewPeak(reply.pyr().newpeak());
});

// ---------------------------------------------------------------- the run

void PeakModel::SetNewPeak(const Protocol::NewPeak& record) {
  // Must be worked out before the old record is replaced. The first record has nothing to compare
  // with and announces nothing; afterwards a changed refresh time means a new day.
  const bool another_day = NewPeak && NewPeak->nextrefreshtime() != record.nextrefreshtime();
  NewPeak = std::make_shared<Protocol::NewPeak>(record);
  // Sent after the new record is in place, so that listeners who read the model see the new day.
  if (another_day) MessageCenter::DispatchMessage(kArenaDayBegan);
}

PeakModel::PrePeakState PeakModel::State() const {
  return NewPeak ? static_cast<PrePeakState>(NewPeak->currstate()) : PrePeakState::None;
}

bool PeakModel::IsRunning() const {
  return State() == PrePeakState::Start || State() == PrePeakState::RewardUnclaimed;
}

// A result of 0 is a defeat, and GetWinNum takes all the rest as wins: results 1, 1, 0 give one
// defeat and two wins.
int PeakModel::GetLoseNum() const {
  return NewPeak ? static_cast<int>(std::ranges::count(NewPeak->battleresult(), 0)) : 0;
}

int PeakModel::GetWinNum() const {
  return NewPeak ? NewPeak->battleresult_size() - GetLoseNum() : 0;
}

// Row 1 of the table stands for no wins, hence the 1 added: three wins read row 4. The answer is
// -1 before the first battle, and when the row is missing or offers no choice.
int PeakModel::GetSelectAward() const {
  if (!NewPeak || NewPeak->battleresult().empty()) return -1;
  const int wins = static_cast<int>(std::ranges::count(NewPeak->battleresult(), 1));
  const auto* row = Cfg_PeakAward_JsonReader::GetConfig(wins + 1);
  return row && row->selectAward > 0 ? row->selectAward : -1;
}

// Fills `star` in either case, so a caller can name the condition along with the answer.
bool PeakModel::IsPeakUnavailable(int& star) const {
  star = LoadConfigMgr::GetGlobalInt("duelModeOpenStar");
  return !NewPeak || NewPeak->nextrefreshtime() < 1;
}

// The setting counts its days one higher than GetCurWeek does, so a day of 0 is looked up as 1.
bool PeakModel::IsRandomCardPool() {
  const int today = static_cast<int>(TimeTools::GetCurWeek()) + 1;
  const std::vector<int> days = LoadConfigMgr::GetGlobalInts("duelModeDailyPlay");
  return std::ranges::count(days, today) > 0;
}

int PeakModel::GetRedPointNum() const {
  int star = 0;
  // The truth value becomes the number: 1 while the run is open and in state Free, otherwise 0.
  return !IsPeakUnavailable(star) && State() == PrePeakState::Free;
}

// ---------------------------------------------------------------- the match

void PeakModel::Clear() {
  heroPeakCards.clear();
  equipPeakCards.clear();
  itemPeakCards.clear();
  peakStageObj = {};
}

void PeakModel::ParsePeakStage(const Protocol::PeakStage& stage) {
  peakStageObj.peakStage = std::make_shared<Protocol::PeakStage>(stage);
}

void PeakModel::ParseSelectCard(int cardId, int userId) {
  peakStageObj.selectCardID = cardId;
  peakStageObj.selectUserID = userId;
}

void PeakModel::ParseSelectSkin(int cardId, int userId, int skinId) {
  ParseSelectCard(cardId, userId);
  peakStageObj.selectSkinID = skinId;
}

void PeakModel::ParseTurn(int userId, int cdTime, int endTime) {
  peakStageObj.turnUserID = userId;
  peakStageObj.cdTime = cdTime;
  peakStageObj.endTime = endTime;
}

// Shares the two times with ParseTurn, so they belong to whichever message came last.
void PeakModel::ParseReadyUserID(const Ids& userIds, int cdTime, int endTime) {
  _readyUserIDs.assign(userIds.begin(), userIds.end());
  peakStageObj.cdTime = cdTime;
  peakStageObj.endTime = endTime;
}

// Sorts the ids into three new lists and gives each card the same level. Ids that CardModel does
// not know and cards of other types are dropped. Equipment and items keep the order they came in,
// on which their places on the grid depend.
void PeakModel::ParseCardPool(const Ids& cards,
                              const google::protobuf::RepeatedPtrField<Protocol::HeroTalent>& talents,
                              int cardLv) {
  heroPeakCards.clear();
  equipPeakCards.clear();
  itemPeakCards.clear();
  for (const int id : cards) {
    const auto known = Singleton<CardModel>::Ref().GetBaseCard(id);
    if (!known) continue;
    PeakCard card{known->id, cardLv, known->colorTy, 0, known->ty};
    if (known->ty == CardItemType::EquipCard) {
      equipPeakCards.push_back(card);
    } else if (known->ty == CardItemType::ItemCard) {
      itemPeakCards.push_back(card);
    } else if (known->ty == CardItemType::HeroCard) {
      // Order and talent must be set before the card is added, because the list takes a copy.
      ReSetPeakCardOrder(card, card.colorTy);
      const auto talent = std::ranges::find_if(talents, [&](const auto& one) { return one.heroid() == id; });
      if (talent != talents.end()) card.talentId = talent->talentid();
      heroPeakCards.push_back(card);
    }
  }
  // The highest order comes first; heroes of one colour stay as they were sent.
  std::ranges::stable_sort(heroPeakCards, std::greater(), &PeakCard::order);
}

// Colours 1 to 5 get the orders 1, 2, 4, 5 and 3, so the sorted pool runs through colours 4, 3, 5,
// 2, 1. Another colour leaves the order alone, which is 0 for a new card and puts it last.
void PeakModel::ReSetPeakCardOrder(PeakCard& card, int color) {
  static constexpr int kOrders[] = {1, 2, 4, 5, 3};
  if (color >= 1 && color <= 5) card.order = kOrders[color - 1];
}

bool PeakModel::CheckCardInTeamByPeak(const Protocol::Peak& side, int cardId) {
  return std::ranges::any_of(side.roles(), [&](const auto& role) { return role.rolecfgid() == cardId; }) ||
         std::ranges::any_of(side.equips(), [&](const auto& equip) { return equip.equipid() == cardId; }) ||
         std::ranges::count(side.items(), cardId) > 0;
}

// Turns the left side of the stage, the player's own, into a line-up. The result is never null:
// before there is a stage it has its type and no members.
TeamLineupModel::Lineup PeakModel::ChangeTeamLineupData() const {
  auto lineup = std::make_shared<TeamLineupModel::TeamLineup>();
  lineup->itype = TeamLineupModel::kPeak;
  if (!peakStageObj.peakStage) return lineup;
  const Protocol::Peak& mine = peakStageObj.peakStage->left();
  lineup->itemIDs.assign(mine.items().begin(), mine.items().end());
  for (int i = 0; i < mine.roles_size(); ++i) {
    const Protocol::Role& role = mine.roles(i);
    TeamLineupModel::TeamLineupMember& member = lineup->teamLineupMembers.emplace_back();
    member.roleUid = role.roleuid();
    member.roleID = role.rolecfgid();
    member.roleLv = role.rolelv();
    member.skinID = role.skin();
    member.talentID = role.talents().empty() ? 0 : role.talents(0).talentid();
    // Equipment belongs to the hero at the same position. With three heroes and two pieces, the
    // third hero goes without.
    if (i >= mine.equips_size()) continue;
    member.equipID = mine.equips(i).equipid();
    member.equipLv = mine.equips(i).equiplv();
  }
  return lineup;
}

bool PeakModel::CheckCardInMyTeam(int cardId) const {
  return peakStageObj.peakStage && CheckCardInTeamByPeak(peakStageObj.peakStage->left(), cardId);
}

bool PeakModel::CheckCardInOtherTeam(int cardId) const {
  return peakStageObj.peakStage && CheckCardInTeamByPeak(peakStageObj.peakStage->right(), cardId);
}

// A card that either side holds is gone for both. Beyond that the team must have room for its
// type, and a hero also needs a colour that no pool hero in the player's team has yet. Without a
// stage, or for another type of card, the answer is no.
bool PeakModel::CanTake(const PeakCard& card) const {
  if (!peakStageObj.peakStage || CheckCardInMyTeam(card.id) || CheckCardInOtherTeam(card.id)) return false;
  constexpr int kEquips = 4;
  const Protocol::Peak& mine = peakStageObj.peakStage->left();
  switch (card.ty) {
    case CardItemType::HeroCard:
      return mine.roles_size() < TeamLineupModel::kHeroes && std::ranges::none_of(
                                                                 heroPeakCards,
                                                                 [&](const PeakCard& other) {
                                                                   return other.colorTy == card.colorTy &&
                                                                          CheckCardInMyTeam(other.id);
                                                                 });
    case CardItemType::EquipCard:
      return mine.equips_size() < kEquips;
    case CardItemType::ItemCard:
      return mine.items_size() < TeamLineupModel::kItems;
  }
  return false;
}

bool PeakModel::IsTurnMy() const {
  return PlayerModel::IsMyTeam(peakStageObj.turnUserID);
}

// One index runs through heroes, then equipment, then items: with 12 heroes and 8 pieces, 0 to 11
// are heroes, 12 to 19 equipment, and the rest items.
CardItemType PeakModel::GetCardItemTypeByIndex(int index) const {
  const int heroes = static_cast<int>(heroPeakCards.size()), equips = static_cast<int>(equipPeakCards.size());
  return index < heroes            ? CardItemType::HeroCard
         : index < heroes + equips ? CardItemType::EquipCard
                                   : CardItemType::ItemCard;
}

const PeakModel::PeakCard* PeakModel::GetPeakCard(int index) const {
  const int heroes = static_cast<int>(heroPeakCards.size()), equips = static_cast<int>(equipPeakCards.size());
  switch (GetCardItemTypeByIndex(index)) {
    case CardItemType::HeroCard:
      // The index counts along the rows of the grid while the heroes fill it column by column,
      // three to each: index 1 gives place 3, and index 5 gives 1 * 3 + 1 = 4. Twelve heroes are
      // each reached once; with fewer, some cells give null.
      return At(heroPeakCards, index % kColumns * kHeroRows + index / kColumns);
    case CardItemType::EquipCard:
      return At(equipPeakCards, index - heroes);
    default:
      return At(itemPeakCards, index - heroes - equips);
  }
}

// Here heroes are read row by row, unlike in the lookup by index: row 1, column 1 is place 5, not
// 4. Rows 3 and 4 hold equipment, so row 4, column 2 is piece 6. From row 5 on, the column alone
// picks the item.
const PeakModel::PeakCard* PeakModel::GetPeakCard(int row, int column) const {
  constexpr int kEquipRows = 2;
  if (row < kHeroRows) return At(heroPeakCards, row * kColumns + column);
  if (row < kHeroRows + kEquipRows) return At(equipPeakCards, (row - kHeroRows) * kColumns + column);
  return At(itemPeakCards, column);
}

}  // namespace Game
