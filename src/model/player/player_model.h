#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"
#include "foundation/who_plays.h"

namespace Protocol {
class CheeseAward;
class CoolDown;
class response1002;
}  // namespace Protocol

namespace Game {

struct PlayerProfile;

/// The player who has signed in: `Singleton<PlayerModel>`.
class PlayerModel : public BaseModel {
 public:
  using Profile = PlayerProfile;

  struct Account {
    std::string uuid, deviceUuid;
    int userId = 0;  // 0 before the first login
    std::string nickname;
    int64_t subExpires = 0;     // end of the subscription, in milliseconds; 0: none
    int comebackAwardTime = 0;  // until when a returning player may claim the award; 0: nothing to claim
  };
  struct Base {
    int vipLevel = 0;
    int playerLv = 0;
    int battleCount = 0;
    bool isNewbie = false;                // has yet to choose a name
    bool isQuestionnaire = false;         // has answered it
    std::string sign;                     // what he says of himself
    int avatarID = 0, avatarFrameID = 0;  // items, see PlayerAvatar
    int favouriteCardId = 0;              // the hero who waits in the lobby
    int logCount = 0;                     // steps reported so far
    int maxLog = 0;
    bool IsLogLimited() const { return logCount >= maxLog; }
    /// Tells the server how far a new player gets; it wants no more than `maxLog` of these from each account.
    void LogStep(int stepId);
  };
  struct Cheese {
    int cheeseNum = 0;
    int cheeseMaxNum = 0;            // grows no further by itself
    int cheeseIncreaseInterval = 0;  // seconds
    int64_t cheeseUpdateTime = 0;    // when it last grew, in seconds
  };
  /// How often the player has done something that has a limit.
  struct CoolDown {
    std::string what;
    int count = 0;
  };
  enum class RenameState { ReName_First, ReName_ChangeOne, ReName_ChangeMore };  // free, paid, no more

  /// What the server opens step by step.
  enum class FunctionType {
    Func_ExchangeCode,
    Func_GuideScore,
    Func_DuelMode,  // the arena
    Func_PeakMode,  // ranked play
    Func_TaskSwitch,
    Func_signInAwardSwitch,
    Func_crystalExtractPurchaseSwitch,
  };
  enum class FunctionState { Close, Open, Used };  // Open: shown with its condition; Used: there to be used

  static std::string_view GetFunctionName(FunctionType type);  // the server's
  FunctionState GetFunctionState(FunctionType type) const;
  bool GetFunctionIsOpen(FunctionType type) const { return GetFunctionState(type) == FunctionState::Open; }
  /// The condition that a locked function shows.
  static int GetFunctionParameter(FunctionType type);

  /// The player's own records in the login reply.
  void ParsePlayerInfo(const Protocol::response1002& reply);
  void AddCoolDown(const Protocol::response1002& reply);
  void ParsePlayerInfoReNameData(std::string nickName, const Protocol::CoolDown& cd);

  /// Answers the counter as it is now.
  const CoolDown& UpdateCoolDown(const Protocol::CoolDown& cd);
  const CoolDown* GetCoolDownByKey(std::string_view key) const;  // none: never told
  const CoolDown* GetReNameCoolDown() const { return GetCoolDownByKey("changeName"); }
  RenameState GetReNameState() const;
  bool IsReNameFirst() const { return GetReNameState() == RenameState::ReName_First; }
  bool IsNeedLimitConfirm() const { return GetReNameState() == RenameState::ReName_ChangeMore; }
  int GetCardExchangeCount() const;
  int GetCardExchangeCount(int rarity) const;  // 1 to 3
  /// 0 for other counters.
  static int GetRarityByCardExchangeKey(std::string_view key);

  // Stamina. The bag holds it: refresh before reading.
  void InitCheeseData();
  void ParseCheese(const Protocol::CheeseAward& cheese);
  void RefreshCheese();

  /// Whether a battle's side is the player's. While he watches one or sees it again, the watched player's.
  static bool IsMyTeam(std::string_view teamId);
  static bool IsMyTeam(int userId);

  Account AccountInfo;
  Base BaseInfo;
  Cheese CheeseData;
  /// Of whoever was asked for last; none before.
  std::shared_ptr<PlayerProfile> ProfileData;
  std::vector<CoolDown> _Cools;
  static inline std::string& CountryCode = WhoPlays::CountryCode;
  std::map<std::string, int, std::less<>> functionSweitchMap;  // by the server's names; empty before it tells
};

}  // namespace Game
