/*
 * Holds the cards of both sides: sorted hands, offers to choose from, and states that came before
 * their card. Server records become Cards in ParseCardData, enter a hand through AddCard and leave
 * it through RemoveCard. A card that the player puts down is only flagged by TryRemoveCard and
 * stays in the hand until the server removes it or GiveBack undoes the play. Lookups by id
 * therefore still find flagged cards, while GetCards leaves them out. Cards are shared pointers,
 * so a flag set here is seen by whoever holds the card.
 */
#include "battle/core/pvp_card_model.h"

#include <algorithm>

#include "battle/core/pvp_choose_card_controller.h"
#include "battle/core/pvp_scene_model.h"
#include "battle/core/stage.h"
#include "config/skill_tables.h"
#include "engine/core/log.h"
#include "foundation/battle_end.h"
#include "foundation/singleton.h"
#include "google/protobuf/any.pb.h"
#include "model/cards/collection_cards.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace Game {

using PVP::Card;
using PVP::CardRemoveFlag;
using PVP::CardType;
using PVP::ChooseCardFlag;
using PVP::kSides;

namespace {

const AtBattleEnd kForgetPvpCardModel("PvpCardModel", [] { Cards().Clear(); });
// Clear leaves history and discards alone, so they outlast the end of a battle and go only when
// the next one begins.
const AtNewBattle kNothingPlayed([] {
  Cards().HistoryCardWait.clear();
  Cards().HistoryCards.clear();
  Cards().ClearDiscard();
});

CardType TargetKind(int value) {
  return static_cast<CardType>(value == 0 ? -1 : value);
}

}  // namespace

PvpCardModel::PvpCardModel() = default;
PvpCardModel::~PvpCardModel() = default;

// --- cards from records

PvpCardModel::CardPtr PvpCardModel::ParseCardData(const Protocol::BCard& record, TeamType side) {
  const auto* skill = Cfg_SkillDefine_JsonReader::GetConfig(record.cardid());
  // Without a table entry there is no name, type or target, so callers get null and must leave the
  // card out.
  if (!skill) {
    engine::LogWarning("Card {} is left out: no skill has the id {}", record.uid(), record.cardid());
    return nullptr;
  }
  auto card = std::make_shared<Card>();
  card->Id = record.uid();
  card->SkillId = std::to_string(record.cardid());
  card->Name = skill->name();
  card->Desc = skill->skillDesc();
  card->Lv = record.level();
  card->Revol = record.revol();
  card->CfgSkillType = skill->skill_type;
  card->OwnerCellId = record.cellid();
  card->Power = card->ServerPower = record.mp();
  card->UnDirectUse = skill->unDirectUse;
  card->IsEnemy = side == TeamType::Other;
  card->Cety = static_cast<PVP::CardEventType>(record.ty());
  card->Type = TargetKind(skill->skillTarget);
  // A flat list of pairs, state and target: {1, 3, 2, 0} gives (1, 3) and (2, -1). A last number
  // without a partner is passed over, and a state named twice keeps its later target.
  for (size_t i = 0; i + 1 < skill->stateSkillTarget.size(); i += 2) {
    const int state = skill->stateSkillTarget[i];
    const CardType kind = TargetKind(skill->stateSkillTarget[i + 1]);
    const auto known = std::ranges::find(card->MagicCardType, state, &std::pair<int, CardType>::first);
    if (known == card->MagicCardType.end())
      card->MagicCardType.emplace_back(state, kind);
    else
      known->second = kind;
  }
  // When the owner is not found the card is still made, with OwnerPos and Owner at their defaults,
  // and SortCardDelegate places it by those.
  if (const PVP::RolePtr owner = Battle().GetRole(card->OwnerCellId)) {
    card->OwnerPos = owner->Pos;
    card->Owner = owner->Id;
  }
  for (const Protocol::BState& state : record.states())
    card->Buffs.push_back(PvpBuffController::ParseState(state));
  card->Cfg = skill;
  return card;
}

void PvpCardModel::ResetCardState(Card& card, const Protocol::BCard& record) {
  if (record.states().empty()) return;
  card.Buffs.clear();
  for (const Protocol::BState& state : record.states())
    card.Buffs.push_back(PvpBuffController::ParseState(state));
}

PvpCardModel::CardPtr PvpCardModel::CreateTmpCardByEquipCard(std::string_view roleCellId, int roleID,
                                                             const EquipCard& equipCard) {
  if (!equipCard.cfgSkill) return nullptr;
  // It gets no Id and enters no hand here, so lookups by id do not find it. Its cost comes from
  // the table, as there is no record to take it from.
  auto card = std::make_shared<Card>();
  card->SkillId = std::to_string(equipCard.id);
  card->Name = equipCard.cfgSkill->name();
  card->OwnerCellId = roleCellId;
  card->Owner = roleID;
  card->Lv = equipCard.lv;
  card->Power = card->ServerPower = equipCard.cfgSkill->mp;
  card->CfgSkillType = equipCard.cfgSkill->skill_type;
  card->Cfg = equipCard.cfgSkill;
  return card;
}

// --- hands

PvpCardModel::Cards::iterator PvpCardModel::Find(TeamType side, std::string_view id) {
  Cards& hand = hands_[side];
  // An empty id matches nothing, so cards without one are never mistaken for each other.
  if (id.empty()) return hand.end();
  return std::find_if(hand.begin(), hand.end(), [&](const CardPtr& card) { return card->Id == id; });
}

PvpCardModel::Cards PvpCardModel::GetCards(TeamType side) const {
  Cards seen;
  for (const CardPtr& card : hands_[side])
    if (card->RemoveFlag == CardRemoveFlag::None) seen.push_back(card);
  return seen;
}

PvpCardModel::CardPtr PvpCardModel::GetCard(TeamType side, std::string_view id) const {
  if (id.empty()) return nullptr;
  for (const CardPtr& card : hands_[side])
    if (card->Id == id) return card;
  return nullptr;
}

PvpCardModel::CardPtr PvpCardModel::GetCard(std::string_view id) const {
  const CardPtr mine = GetCard(TeamType::My, id);
  return mine ? mine : GetCard(TeamType::Other, id);
}

PvpCardModel::CardPtr PvpCardModel::GetCard(int skillType) const {
  // Goes through GetCards, so a card already put down is passed over and the first in hand order
  // wins.
  for (const CardPtr& card : GetCards(TeamType::My))
    if (card->CfgSkillType == skillType) return card;
  return nullptr;
}

PvpCardModel::Cards PvpCardModel::GetCardsByCellID(TeamType side, std::string_view cellID) const {
  Cards found;
  for (const CardPtr& card : hands_[side])
    if (card->OwnerCellId == cellID) found.push_back(card);
  return found;
}

PvpCardModel::CardPtr PvpCardModel::CheckCardInList(const CardPtr& card, TeamType side) const {
  return card ? GetCard(side, card->Id) : nullptr;
}

// The higher place comes first. Id settles what is still equal, so the order does not depend on
// when the cards arrived.
int PvpCardModel::SortCardDelegate(const Card& a, const Card& b) {
  if (a.OwnerPos != b.OwnerPos) return a.OwnerPos > b.OwnerPos ? -1 : 1;
  if (const int skill = a.SkillId.compare(b.SkillId)) return skill;  // as texts: 100 before 20
  return a.Id.compare(b.Id);
}

void PvpCardModel::SortCard(TeamType side) {
  Cards& hand = hands_[side];
  std::stable_sort(hand.begin(), hand.end(),
                   [](const CardPtr& a, const CardPtr& b) { return SortCardDelegate(*a, *b) < 0; });
}

PvpCardModel::CardPtr PvpCardModel::AddCard(const CardPtr& card, TeamType side) {
  if (!card) return nullptr;
  // A second arrival of the same id adds nothing and gives back the card already held.
  if (CardPtr old = GetCard(side, card->Id)) return old;
  hands_[side].push_back(card);
  SortCard(side);
  return card;
}

PvpCardModel::CardPtr PvpCardModel::AddCard(const Protocol::BCard& record, TeamType side) {
  // A card taken from an offer goes into the hand as the same object and is not parsed anew, so
  // whoever holds it still holds the right one. The local pointer keeps it alive while the offer
  // is let go.
  CardPtr card = CheckChooseCard(record.uid(), side);
  if (card)
    ClearAllChooseCard(side);
  else
    card = ParseCardData(record, side);
  if (!card) return nullptr;
  if (CardPtr old = GetCard(side, card->Id)) return old;
  hands_[side].push_back(card);
  // After the push, because a waiting state can only find its card once that is in the hand.
  DoCardBuffCache();
  SortCard(side);
  return card;
}

PvpCardModel::CardPtr PvpCardModel::RemoveCard(const Protocol::BCard& record, TeamType side) {
  const auto found = Find(side, record.uid());
  if (found == hands_[side].end()) return nullptr;
  const CardPtr card = *found;
  card->RemoveFlag = CardRemoveFlag::ServerRm;
  hands_[side].erase(found);
  return card;
}

PvpCardModel::CardPtr PvpCardModel::RemoveCardByClient(std::string_view id, TeamType side) {
  const auto found = Find(side, id);
  if (found == hands_[side].end()) return nullptr;
  const CardPtr card = *found;
  // Unlike TryRemoveCard this erases at once, so GiveBack cannot bring the card back.
  card->RemoveFlag = CardRemoveFlag::ClientRm;
  hands_[side].erase(found);
  return card;
}

void PvpCardModel::TryRemoveCard(const CardPtr& card) {
  if (!card) return;
  card->RemoveFlag = CardRemoveFlag::ClientRm;
  // Held weakly and one at a time: a further call replaces the card that GiveBack would return.
  onItsWay_ = card;
}

PvpCardModel::CardPtr PvpCardModel::GiveBack() {
  // Null when the server has taken the card meanwhile. The reset below makes a second call do
  // nothing.
  const CardPtr card = CheckCardInList(onItsWay_.lock(), TeamType::My);
  onItsWay_.reset();
  if (!card || card->RemoveFlag != CardRemoveFlag::ClientRm) return nullptr;
  card->RemoveFlag = CardRemoveFlag::None;
  card->HistoryDesc.clear();
  if (const PVP::TeamPtr team = Battle().GetMyTeam())
    team->ClientMananow = std::min(team->Mananow, team->ClientMananow + card->Power);
  return card;
}

PvpCardModel::CardPtr PvpCardModel::ReplaceCard(const Protocol::BCard& record, TeamType side) {
  const auto found = Find(side, record.uid());
  const CardPtr card = ParseCardData(record, side);
  if (found == hands_[side].end() || !card) {
    engine::LogWarning("ReplaceCard Error, typeIndex == {0} out of range!", static_cast<int>(side));
    return nullptr;
  }
  // The new card takes the old one's slot, and the pointers below are moved over before the old
  // one goes: the weak onItsWay_ could otherwise expire, and GiveBack would lose the play.
  const CardPtr old = std::exchange(*found, card);
  card->IsZoom = old->IsZoom;
  card->RemoveFlag = old->RemoveFlag;  // the player may have played it meanwhile
  if (onItsWay_.lock() == old) onItsWay_ = card;
  if (UseDirectivityCard == old) UseDirectivityCard = card;
  // Waiting states that the old card already carried are dropped; others go on waiting.
  RemoveCardsBuffCache(old->Buffs);
  PVP::Stage::Cards().ResetCardData(old, card);
  SortCard(side);
  return card;
}

// --- the opening hand

void PvpCardModel::ParseInitFinishCardData(const Protocol::StartFightEvent& event) {
  if (event.teams_size() != 2) return;
  for (const Protocol::BTeam& team : event.teams())
    CheckInitCards[Battle().SideOf(team.teamid())].assign(team.nowskills().begin(), team.nowskills().end());
}

PVP::PerSide<PvpCardModel::CardRecords> PvpCardModel::CheckInitCardDiff() const {
  PVP::PerSide<CardRecords> missing;
  for (const TeamType side : kSides) {
    // An empty hand reports nothing as missing, rather than every card of the opening.
    if (hands_[side].empty()) continue;
    for (const Protocol::BCard& record : CheckInitCards[side])
      if (!GetCard(side, record.uid())) missing[side].push_back(record);
  }
  return missing;
}

void PvpCardModel::RemoveDiscard(std::string_view cardID) {
  discards_.erase(std::string(cardID));
}

// --- offers

PvpCardModel::ChooseCardPtr PvpCardModel::ParseShowChooseCard(const Protocol::ShowChooseCardEvent& event,
                                                              TeamType side) {
  auto offer = std::make_shared<PVP::ChooseCard>();
  offer->num = event.num();
  offer->teamID = event.teamid();
  offer->ty = event.ty();
  for (const Protocol::BCard& record : event.cards()) {
    const CardPtr card = ParseCardData(record, side);
    // An unknown skill shortens the list, while num stays as the server sent it.
    if (!card) continue;
    card->CurChooseCardFlag = ChooseCardFlag::Start;
    offer->cards.push_back(card);
  }
  return offer;
}

void PvpCardModel::SetChooseCard(const Protocol::ShowChooseCardEvent& event, TeamType side) {
  offers_[side] = ParseShowChooseCard(event, side);
}

PvpCardModel::CardPtr PvpCardModel::CheckChooseCard(std::string_view uid, TeamType side) {
  const ChooseCardPtr& offer = offers_[side];
  if (!offer || uid.empty()) return nullptr;
  for (const CardPtr& card : offer->cards) {
    if (card->Id != uid) continue;
    // Looking a card up also marks it as chosen, so this is no mere query.
    card->CurChooseCardFlag = ChooseCardFlag::Finish;
    return card;
  }
  return nullptr;
}

// Takes the views off the stage for all cards but the kept one, which is told by its id; with kept
// null all go.
void PvpCardModel::Release(const Cards& cards, const CardPtr& kept, bool played) {
  for (const CardPtr& card : cards)
    if (!kept || card->Id != kept->Id) PVP::Stage::Cards().DestoryCardView(card, !played, 0);
}

PvpCardModel::CardPtr PvpCardModel::RemoveOtherNoChooseCard(std::string_view cardUID, TeamType side) {
  const ChooseCardPtr offer = offers_[side];
  if (!offer || cardUID.empty()) return nullptr;
  CardPtr chosen;
  for (const CardPtr& card : offer->cards)
    if (card->Id == cardUID) chosen = card;
  // The offer is cut down to the chosen card before the views go. An id that is not in it leaves
  // the offer empty and releases every card.
  Release(std::exchange(offer->cards, chosen ? Cards{chosen} : Cards{}), chosen, true);
  if (chosen) chosen->CurChooseCardFlag = ChooseCardFlag::None;
  return chosen;
}

void PvpCardModel::RemoveChooseCard(TeamType side) {
  // The slot is emptied first, while the local pointer keeps the cards alive through their
  // release.
  if (const ChooseCardPtr offer = std::exchange(offers_[side], nullptr)) Release(offer->cards, nullptr, true);
  ClearCurChooseCard();
}

void PvpCardModel::ClearAllChooseCard(const CardPtr& curChooseCard, TeamType side) {
  if (const ChooseCardPtr offer = std::exchange(offers_[side], nullptr))
    Release(offer->cards, curChooseCard, false);
}

void PvpCardModel::ClearAllChooseCard() {
  for (const TeamType side : kSides) ClearAllChooseCard(side);
  ClearCurChooseCard();
  Singleton<PvpChooseCardController>::Ref().Clear();
  ChooseEventCaches.clear();
}

void PvpCardModel::SetCurChooseCard(const CardPtr& card) {
  picked_ = card;
  if (card) card->CurChooseCardFlag = ChooseCardFlag::Finish;
}

void PvpCardModel::ClearCurChooseCard() {
  // Back to Start, so the card counts as not yet chosen.
  if (const CardPtr card = std::exchange(picked_, nullptr)) card->CurChooseCardFlag = ChooseCardFlag::Start;
}

// --- the other player's hand

void PvpCardModel::RemoveFristSortCardData() {
  if (!sortMoves_.empty()) sortMoves_.pop_front();
}

void PvpCardModel::ClearReleaseSortCard(std::string_view id) {
  std::erase_if(sortMoves_, [&](const PVP::SortCard& move) { return move.id == id; });
}

void PvpCardModel::ClearReleaseSortCard(PVP::SortCardType ty) {
  std::erase_if(sortMoves_, [&](const PVP::SortCard& move) { return move.ty == ty; });
}

// --- states that came before their card

void PvpCardModel::AddCardBuffCache(const PVP::StateEventInfo& buff) {
  earlyBuffs_.push_back(buff);
}

void PvpCardModel::RemoveCardBuffCache(std::string_view stateUId) {
  std::erase_if(earlyBuffs_, [&](const PVP::StateEventInfo& buff) { return buff.StateUId == stateUId; });
}

void PvpCardModel::RemoveCardsBuffCache(const PVP::States& buffs) {
  for (const PVP::StatePtr& buff : buffs) RemoveCardBuffCache(buff->Uid);
}

void PvpCardModel::DoCardBuffCache() {
  // The list is emptied before the loop, since a state that is still early is put into earlyBuffs_
  // again; going through the member itself would break under that.
  for (const PVP::StateEventInfo& buff : std::exchange(earlyBuffs_, {}))
    Singleton<PvpCardBuffController>::Ref().ProcessBuff(buff);  // still early: it waits again
}

void PvpCardModel::Clear() {
  for (const TeamType side : kSides) {
    // Cards in the hands are only let go here, with no flag set and no view taken down.
    hands_[side].clear();
    InitCards[side].clear();
    CheckInitCards[side].clear();
  }
  ClearAllChooseCard();
  CurDragState = PVP::DragState::None;
  SelectCard = LastEnterCard = UseDirectivityCard = nullptr;
  touchRole = nullptr;
  onItsWay_.reset();
  sortMoves_.clear();
  earlyBuffs_.clear();
  InitEndTime = 0;
  PlayEnemyFlopCardCount = 0;
}

}  // namespace Game
