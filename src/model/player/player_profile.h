#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Protocol {
class ArenaRecord;
class BattleRecord;
class BattleWinData;
class Card;
class CareerData;
class Equip;
class Role;
class response1608;
}  // namespace Protocol

namespace Game {

struct CardDetail;

/// The profile of a player, oneself or another, as the server told it: `PlayerModel::Profile`. A screen that
/// shows one keeps it until it takes the newer one from the model.
struct PlayerProfile {
  /// A row of a list of cards, the one with the most victories first.
  struct ItemProfile {
    int cfgId = 0;
    int type = 0;  // a hero's class; 6: equipment and items
    std::string iconPath;
    int winNum = 0;
    float winRate = 0;  // his victories as a share of those of the first row
    bool own = false;
    int battleWinRate = 0;  // percent of his battles, in lists of cards
  };
  enum CardType { kAnyCard = -1, kHeroCard = 3, kEquipCard = 5, kItemCard = 6 };
  enum Mode { kAnyMode = -1, kArena, kRanked, kPeak };
  static constexpr int kAnySeason = -1;
  struct CardWins {
    int percent = 0;  // rounded down
    int wins = 0;
  };

  PlayerProfile();
  explicit PlayerProfile(const Protocol::response1608& reply);
  ~PlayerProfile();
  PlayerProfile(const PlayerProfile&) = delete;
  PlayerProfile& operator=(const PlayerProfile&) = delete;

  int userId = 0;
  std::string nickname, sign;
  int avatarID = 0, avatarFrameID = 0;
  int loginDays = 0;
  int roleCollect = 0, equipCollect = 0, emojiCollect = 0, collectNum = 0;  // sizes of his collection
  int accWins = 0, totalWins = 0;                                           // in the peak tournament
  int winCount = 0, stars = 0;                                              // in the arena
  int cardTotalLv = 0, ownHeroCardNum = 0;
  int favoriteId = 0;  // his favourite hero
  int vistors = 0, likes = 0, fans = 0, respect = 0;
  int friendState = 0;          // 0 strangers, 1 he follows the player, 2 both do, 3 the player follows him
  int chapter = 0;              // of his career
  bool isLike = false;          // the player has liked him already
  bool attention = false;       // the player follows him
  std::map<int, int> cardWins;  // victories by hero or equipment
  std::vector<Protocol::Role> roles;
  std::vector<Protocol::Equip> equips;
  std::vector<Protocol::Card> cards;
  std::vector<Protocol::BattleRecord> records;  // the newest first
  // By month, the running one first.
  std::vector<Protocol::ArenaRecord> rankRecords, standardRecords;
  std::unique_ptr<Protocol::CareerData> careerData;  // may be missing

  // Lists, empty until made.
  std::vector<ItemProfile> roleProfiles, equipProfiles, cardProfiles;
  void CreateRoleProfiles();
  void CreateEquipProfiles();
  void CreateCardsProfiles(int cardType, int season, int mode);
  void ClearCaches();

  std::vector<const Protocol::Card*> GetCardlist(int cardType) const;
  static CardWins GetCardWinRate(const Protocol::Card& card, int season, int mode);
  static int GetCardTotalWinNum(const Protocol::Card& card);
  /// Percent of the recent battles.
  float GetWinRate() const;
  const Protocol::Role* FindRole(int heroId) const;  // none: he lacks that hero
  const Protocol::Card* GetFavouriteCard() const;
  /// The face of his favourite hero as he has it; none when he has none.
  std::shared_ptr<const CardDetail> GetFavouriteRoleDetail() const;
};

}  // namespace Game
