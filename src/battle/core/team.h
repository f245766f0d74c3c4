#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/battle_card.h"
#include "battle/core/role.h"
#include "engine/core/event.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}

namespace PVP {

/// One side of a battle.
struct Team {
  using CardRecords = google::protobuf::RepeatedPtrField<Protocol::BCard>;
  /// The library as it is shown: a column for each place of a hero and one for nobody's cards.
  static constexpr int CARD_LIBRARY_SLOT_COUNT = 5;
  using LibrarySlots = std::array<Cards, CARD_LIBRARY_SLOT_COUNT>;
  using LibraryChanges = std::array<std::vector<CardLibraryItemHandlerParam>, CARD_LIBRARY_SLOT_COUNT>;
  /// My library has other cards.
  static constexpr engine::Event<> CardLibraryChangedEvent{"Team.CardLibraryChangedEvent"};

  Team();
  ~Team();

  int Manamax = 0, Mananow = 0;              // the server's, as far as the replay has come
  int ClientManamax = 0, ClientMananow = 0;  // what cards played since then have left
  std::string TeamId;                        // user id, or the id of a computer opponent
  int CardLibraryNum = 0;                    // cards left, as the server counts them
  int CardNum = 0;                           // the same as shown: drawn cards leave one by one
  int RoundTime = 0;
  int baseManaMax = 0;
  std::string Nickname;
  int avatarID = 0, avatarFrameID = 0;
  int matchScore = 0;
  std::vector<RolePtr> Roles;
  int playerLv = 0;
  std::string signature;
  bool isAI = false;
  int rank = 0;
  std::string cardBackPath, cardLibraryPath, tombstonePath;  // empty: none
  std::vector<int> Items;
  std::vector<int> ItemSkills;  // skill ids of its item cards
  std::vector<int> FlashCards;  // and their looks
  int SameFlashCardTypeIndex = 0;
  bool isDifficultUp = false;
  std::vector<int> difficultUpIds;
  LibraryChanges cardLibrarySlotItemHandlerParams;
  LibrarySlots cardLibrarySlots;
  States Buffs;

  const std::string& avatar() const { return avatar_; }
  void SetAvatar(std::string_view avatar);  // "<avatar>_<frame>"

  StatePtr ProcessBuff(const StateEventInfo& event) {
    return Game::PvpBuffController::ProcessBuff(Buffs, event);
  }
  States GetBuffs(std::string_view key) const { return Game::PvpBuffController::GetBuffsByType(Buffs, key); }
  float GetBuffValue(std::string_view key) const { return Game::PvpBuffController::GetBuffValue(Buffs, key); }
  float GetBuffValueAdd(std::string_view key) const {
    return Game::PvpBuffController::GetBuffValueAdd(Buffs, key);
  }
  int GetStateTypeCount(std::string_view key) const {
    return Game::PvpBuffController::GetStateTypeCount(Buffs, key);
  }
  std::vector<RolePtr> GetHasStateTypeRole(std::string_view key, bool IncludeDead) const;

  /// The name to show: a computer opponent's comes from its table.
  std::string LangNickName() const;
  /// Takes states of the side into account.
  void UpdateManaMax();
  // The look of an item card.
  std::string GetItemFlashCardPath(int skillID) const;
  std::string GetItemFlashCardDispearPath(int skillID) const;
  void PlayVictoryVoice() const;

  const std::vector<Protocol::BCard>& cardLibraryDatas() const { return cardLibraryDatas_; }
  void SetCardLibraryDatas(const CardRecords& cards);
  void OnCardLibraryChanged(const CardRecords& cards);
  /// What has changed in each column since it was last shown. False when there is no library.
  bool TryGenerateCardLibraryHandlerParams(LibraryChanges& groups);
  static CardLibraryItemHandlerParam CreateCardLibraryItemHandlerParam(CardPtr card, int arrayIndex,
                                                                       int index);
  void ClearCardLibraryCache();
  /// Order within a column: below 0 when card1 comes first.
  static int Sort(const Card& card1, const Card& card2);
  static int GetCardPriorityBySkillType(int skillType);

 private:
  std::string avatar_;
  std::vector<Protocol::BCard> cardLibraryDatas_;
};

}  // namespace PVP
