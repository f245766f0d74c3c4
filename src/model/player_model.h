#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/base_model.h"

namespace Protocol {
class response1002;
}

namespace Game {

/// The player who has signed in: `Singleton<PlayerModel>`.
class PlayerModel : public BaseModel {
 public:
  struct Account {
    std::string uuid;
    int userId = 0;  // 0 before the first login
    std::string nickname;
    int comebackAwardTime = 0;  // until when a returning player may claim the award; 0: nothing to claim
  };
  struct Base {
    int vipLevel = 0;
    int playerLv = 0;
    int battleCount = 0;
    bool isNewbie = false;                // has yet to choose a name
    int avatarID = 0, avatarFrameID = 0;  // items, see PlayerAvatar
    int favouriteCardId = 0;              // the hero who waits in the lobby
    int logCount = 0;                     // steps reported so far, see PlayerController::OnReq1618
    int maxLog = 0;
    bool IsLogLimited() const { return logCount >= maxLog; }
  };
  struct CoolDown {
    std::string what;
    int count = 0;
  };

  /// What the server opens step by step.
  enum class FunctionType {
    Func_ExchangeCode,
    Func_GuideScore,
    Func_DuelMode,  // ranked play
    Func_PeakMode,  // the arena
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

  /// Whether a battle's side is the player's. While he watches one or sees it again, the watched player's.
  static bool IsMyTeam(std::string_view teamId);
  static bool IsMyTeam(int userId);

  Account AccountInfo;
  Base BaseInfo;
  std::vector<CoolDown> _Cools;
  std::string CountryCode = "US";
  std::map<std::string, int, std::less<>> functionSweitchMap;  // by the server's names; empty before it tells
};

}  // namespace Game
