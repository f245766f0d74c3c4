/*
 * Works out what is shown and heard of one side of a battle, and turns each new state of its card
 * library into steps for a display in slots. The library's records are stored as they come;
 * TryGenerateCardLibraryHandlerParams parses them, compares them with the slots remembered from
 * its last successful run and then remembers the new ones. After ClearCardLibraryCache there is
 * nothing to compare with, so the next run inserts each card.
 */
#include "battle/core/team.h"

#include <algorithm>
#include <climits>
#include <cstdlib>

#include "battle/core/battle_events.h"
#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_model.h"
#include "config/rank_tables.h"
#include "config/skill_tables.h"
#include "config/skin_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/message_center.h"
#include "model/battles/npc_model.h"
#include "model/cards/collecting_model.h"
#include "model/cards/flash_card_model.h"
#include "proto/proto_Share/BattleData.pb.h"

namespace PVP {

Team::Team() = default;
Team::~Team() = default;

CardCache::CardCache() = default;
CardCache::CardCache(const CardCache&) = default;
CardCache& CardCache::operator=(const CardCache&) = default;
CardCache::~CardCache() = default;

void Team::SetAvatar(std::string_view avatar) {
  avatar_ = avatar;
  Game::CollectingModel::ParseAvatar(avatar, avatarID, avatarFrameID);
}

std::vector<RolePtr> Team::GetHasStateTypeRole(std::string_view key, bool IncludeDead) const {
  std::vector<RolePtr> found;
  for (const RolePtr& role : Roles)
    if ((IncludeDead || role->IsAlive()) && role->GetStateTypeCount(key) > 0) found.push_back(role);
  return found;
}

std::string Team::LangNickName() const {
  if (!isAI || Game::Battle().IsTv) return Nickname;
  // An AI's TeamId is the key of its NPC as text; without a row for it the nickname serves.
  const auto* npc = Game::NpcModel::GetCfg(std::atoi(TeamId.c_str()));
  return npc ? npc->name() : Nickname;
}

void Team::UpdateManaMax() {
  if (GetStateTypeCount(StateType::ManaLimit) == 0) return;
  // Starts from baseManaMax, not from the last maximum, so repeated calls don't add up: a base of
  // 10 and states worth 2 give 12 each time.
  Manamax = ClientManamax = baseManaMax + Whole(GetBuffValueAdd(StateType::ManaLimit));
}

namespace {

/// The look of an item's card. One that the side did not bring looks like all of its cards, if they are
/// alike.
int ItemLook(const Team& team, int skillID) {
  // The two lists run in parallel. With ItemSkills {7, 9} and FlashCards {3}, skill 7 gets look 3,
  // while 9 has no entry at place 1 and gets the common look.
  const auto found = std::find(team.ItemSkills.begin(), team.ItemSkills.end(), skillID);
  const auto place = static_cast<size_t>(found - team.ItemSkills.begin());
  return found != team.ItemSkills.end() && place < team.FlashCards.size() ? team.FlashCards[place]
                                                                          : team.SameFlashCardTypeIndex;
}

}  // namespace

std::string Team::GetItemFlashCardPath(int skillID) const {
  return Game::FlashCardModel::CardFront("Item", ItemLook(*this, skillID), "Big");
}

std::string Team::GetItemFlashCardDispearPath(int skillID) const {
  return Game::FlashCardModel::CardDispearPath(ItemLook(*this, skillID));
}

void Team::PlayVictoryVoice() const {
  const RolePtr speaker = Game::PvpSceneModel::PickLiving(Roles);
  // With nobody left alive the side stays silent.
  if (!speaker) return;
  const auto* skin = Game::Cfg_HeroSkin_JsonReader::GetConfig(speaker->Skin());
  if (!skin) return;
  const TeamPtr mine = Game::Battle().GetMyTeam();
  if (mine && mine->TeamId == speaker->TeamId)
    Game::AudioMgr::PlayVocal(skin->victoryVoice());
  else
    Game::AudioMgr::PlayVocal2(skin->victoryVoice());
}

void Team::SetCardLibraryDatas(const CardRecords& cards) {
  cardLibraryDatas_.assign(cards.begin(), cards.end());
}

void Team::OnCardLibraryChanged(const CardRecords& cards) {
  // Stored before the message, so that a listener can ask for the changes right away.
  SetCardLibraryDatas(cards);
  Game::MessageCenter::DispatchMessage(CardLibraryChangedEvent);
}

bool Team::TryGenerateCardLibraryHandlerParams(LibraryChanges& groups) {
  LibraryChanges& changes = cardLibrarySlotItemHandlerParams;
  for (auto& change : changes) change.clear();
  // Empties the caller's groups too, so a false answer leaves no old steps in them.
  groups = changes;
  if (cardLibraryDatas_.empty()) return false;

  LibrarySlots slots;
  for (const Protocol::BCard& record : cardLibraryDatas_) {
    const CardPtr card = Game::PvpCardModel::ParseCardData(record, TeamType::My);
    if (!card) continue;
    // The last slot takes the cards without a valid owner. Were the count 5, positions 0 to 3
    // would keep their own slot, and -1 or 4 would go to slot 4.
    const bool owned = card->OwnerPos >= 0 && card->OwnerPos < CARD_LIBRARY_SLOT_COUNT - 1;
    slots[owned ? static_cast<size_t>(card->OwnerPos) : slots.size() - 1].push_back(card);
  }
  for (size_t slot = 0; slot < slots.size(); ++slot) {
    Cards& now = slots[slot];
    // Stable, so cards of equal priority keep the order of the records.
    std::stable_sort(now.begin(), now.end(), [](const auto& a, const auto& b) { return Sort(*a, *b) < 0; });
    Cards& old = cardLibrarySlots[slot];
    for (size_t i = 0; i < now.size(); ++i) {
      const auto before =
          std::find_if(old.begin(), old.end(), [&](const CardPtr& card) { return card->Id == now[i]->Id; });
      const bool shown = before != old.end();
      changes[slot].push_back(CreateCardLibraryItemHandlerParam(
          now[i], static_cast<int>(i), shown ? static_cast<int>(before - old.begin()) : -1));
      // A matched card leaves the old list, so the place of the next match counts just the cards
      // still waiting. From A, B, C to C, A, B: C is found at 2 and moves from 2 to 0, then A and
      // B are each found at 0 and stay.
      if (shown) old.erase(before);
    }
    // What is left has no match and now lies behind the new cards. It goes from the back, so that
    // a removal doesn't shift the others: with 2 new and 2 left, index 3 goes before 2.
    for (size_t left = old.size(); left-- > 0;)
      changes[slot].push_back(
          CreateCardLibraryItemHandlerParam(nullptr, static_cast<int>(now.size() + left), INT_MAX));
    old = now;
  }
  groups = changes;
  return true;
}

CardLibraryItemHandlerParam Team::CreateCardLibraryItemHandlerParam(CardPtr card, int arrayIndex, int index) {
  CardLibraryItemHandlerParam change;
  change.card = std::move(card);
  change.index = arrayIndex;
  // Here index is the distance to the card's old place, with -1 for a new card and INT_MAX for one
  // that is gone. A move to 1 over a distance of 2 takes the card from 3.
  switch (index) {
    case -1:
      change.handleType = CardLibrarySlotItemHandleType::Insert;
      break;
    case 0:
      change.handleType = CardLibrarySlotItemHandleType::None;
      break;
    case INT_MAX:
      change.handleType = CardLibrarySlotItemHandleType::Remove;
      break;
    default:
      change.handleType = CardLibrarySlotItemHandleType::Move;
      change.secondIndex = arrayIndex + index;
  }
  return change;
}

void Team::ClearCardLibraryCache() {
  for (Cards& slot : cardLibrarySlots) slot.clear();
}

int Team::Sort(const Card& card1, const Card& card2) {
  // Negative when the first card belongs in front; priorities are small, so the difference can't
  // overflow.
  return GetCardPriorityBySkillType(card1.CfgSkillType) - GetCardPriorityBySkillType(card2.CfgSkillType);
}

int Team::GetCardPriorityBySkillType(int skillType) {
  using Game::SkillType;
  switch (static_cast<SkillType>(skillType)) {
    case SkillType::BASE_SKILL:
    case SkillType::SPECIAL:
    case SkillType::TALENT:
    case SkillType::SELECTION:
      return 1;
    case SkillType::DERIVATIVE_SKILL:
      return 2;
    case SkillType::EQUIP:
      return 3;
    case SkillType::ITEM:
      return 4;
    default:
      // Unlisted types sort before the rest.
      return 0;
  }
}

}  // namespace PVP
