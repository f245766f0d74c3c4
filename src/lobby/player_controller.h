#pragma once

#include <string>
#include <vector>

#include "foundation/constant.h"
#include "model/player_events.h"
#include "net/reply_action.h"

namespace engine {
class Object;
}
namespace Protocol {
class response1604;
class response1616;
class response1617;
}  // namespace Protocol

namespace Game {

class PlayerName;
struct PlayerNickName;

/// What the player does about the own account: `Singleton<PlayerController>`.
class PlayerController {
 public:
  static constexpr int PID1604 = 1604;
  static constexpr int PID1605 = 1605;
  static constexpr int PID1616 = 1616;
  static constexpr int PID1617 = 1617;
  static constexpr int PID1618 = 1618;
  static constexpr int kFirstPlayerId = 10000;  // lower ones belong to the server itself

  static constexpr auto RefreshPlayerInfo = kItemGained;
  static constexpr auto RefreshUnlockFunc = kFunctionsOpened;
  /// Player id, name, whether he is followed, and his war order (above 0: paid).
  static constexpr const char* RefreshPlayerNameEvent = "PlayerController.RefreshPlayerNameEvent";

  PlayerController();

  /// The publisher's pages. Before the first login they know nobody.
  void ShowUserCenter();
  void ShowCustomer(bool enterGame);

  /// What the player is doing now, for his friends to see. Sent when it changes.
  void OnReq1605(Constant::EnumGameModelType ty);
  /// Asks for the name and marks of other players; the answers come one by one.
  void OnReq1617(const std::vector<int>& userIds, ReplyAction callback = {});
  void OnReq1617(int userId, ReplyAction callback = {});
  /// Tells how far a new player gets; the server wants no more than so many of these from each account.
  void OnReq1618(int stepId);

  // For PlayerNameFactory: the name widget below `parent`, made when there is none. One that is there keeps
  // its font.
  static PlayerName* ShowPlayerName(const PlayerNickName& nameData, engine::Object* parent, int fontSize,
                                    const std::string& fontColor);
  static void ChangePlayNameData(PlayerName* playerName, const std::string& name, bool battlePass,
                                 bool attention);

  /// The next scene has small card tiles ready.
  static void AddPreLoadCommonCardSimple();

 private:
  void OnRsp1604(const Protocol::response1604& push);  // awards that nobody has asked for
  void OnRsp1616(const Protocol::response1616& push);
  void OnRsp1617(const Protocol::response1617& reply);

  Constant::EnumGameModelType lastGameModelType_ = Constant::EnumGameModelType::None;
};

}  // namespace Game
