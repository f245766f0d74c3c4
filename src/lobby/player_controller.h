#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/constant.h"
#include "model/player_events.h"
#include "net/reply_action.h"

namespace engine {
class Object;
}
namespace Protocol {
class request2102;
class response1602;
class response1603;
class response1604;
class response1606;
class response1607;
class response1608;
class response1609;
class response1614;
class response1616;
class response1617;
class response1619;
class response2101;
class response2102;
}  // namespace Protocol

namespace Game {

class PlayerName;
struct PlayerNickName;
struct PlayerProfile;

/// What the player does about the own account: `Singleton<PlayerController>`.
class PlayerController {
 public:
  static constexpr int PID1602 = 1602, PID1603 = 1603, PID1604 = 1604, PID1605 = 1605, PID1606 = 1606,
                       PID1607 = 1607, PID1608 = 1608, PID1609 = 1609, PID1614 = 1614, PID1616 = 1616,
                       PID1617 = 1617, PID1618 = 1618, PID1619 = 1619, PID2101 = 2101, PID2102 = 2102;
  static constexpr int kFirstPlayerId = 10000;  // lower ones belong to the server itself

  // Bus events.
  static constexpr auto RefreshPlayerInfo = kItemGained;
  static constexpr auto ChangeNameEvent = kNameChanged;
  static constexpr auto ChangeSignEvent = kSignChanged;
  static constexpr auto ChangeAvatarEvent = kAvatarChanged;
  static constexpr auto FavouriteHeroChanged = kFavouriteHeroChanged;
  static constexpr auto RefreshProfileInfo = kProfileChanged;
  static constexpr auto RefreshUnlockFunc = kFunctionsOpened;
  static constexpr auto RefreshPlayerNameEvent = kPlayerNameTold;
  static constexpr auto RefreshPlayerSociaEvent = kLiked;

  PlayerController();

  /// The publisher's pages. Before the first login they know nobody.
  void ShowUserCenter();
  void ShowCustomer(bool enterGame);

  // Screens.
  /// Anybody's profile, as soon as the server tells it.
  void ShowProfile(int userId);
  void ShowProfileMainLayer(std::shared_ptr<PlayerProfile> profile);
  /// The same on a single page.
  void ShowProfile(std::shared_ptr<PlayerProfile> profile);
  void ShowReNameLayer(const std::string& name);
  void ShowSignLayer(const std::string& sign);
  void ShowSettingsLayer(bool isFight);
  void ShowDebugLayer();  // of a battle, for testers
  void ShowQuestionnaireLayer();

  void OnReq1602(const std::string& newName, ReplyAction callback = {});
  void OnReq1603(ReplyAction callback = {});  // the questionnaire
  void OnReq1606(const std::string& sign, ReplyAction callback = {});
  /// Both are items that he owns.
  void OnReq1607(int avatarID, int avatarFrameID, ReplyAction callback = {});
  void OnReq1608(int userId, ReplyAction callback = {});  // a profile
  void OnReq1609(ReplyAction callback = {});              // stamina
  void OnReq1614(int heroId, ReplyAction callback = {});  // his favourite
  void OnReq1619(int userId, ReplyAction callback = {});  // likes somebody
  /// See RedPointController, which has words for it.
  void OnReq2102(const Protocol::request2102& seen, ReplyAction callback = {});
  /// What the player is doing now, for his friends to see. Sent when it changes.
  void OnReq1605(Constant::EnumGameModelType ty);
  /// Asks for the name and marks of other players; the answers come one by one.
  void OnReq1617(const std::vector<int>& userIds, ReplyAction callback = {});
  void OnReq1617(int userId, ReplyAction callback = {});
  /// Tells how far a new player gets; the server wants no more than so many of these from each account.
  void OnReq1618(int stepId);

  // Stamina.
  std::string GetCheeseString();
  /// Asks for it when it should have grown.
  void SendRefreshCheese();
  /// How it grows, and how long until it is full.
  std::string GetCheeseTipsInfo();

  // For PlayerNameFactory: the name widget below `parent`, made when there is none. One that is there keeps
  // its font.
  static PlayerName* ShowPlayerName(const PlayerNickName& nameData, engine::Object* parent, int fontSize,
                                    const std::string& fontColor);
  static void ChangePlayNameData(PlayerName* playerName, const std::string& name, bool battlePass,
                                 bool attention);

  /// The next scene has small card tiles ready.
  static void AddPreLoadCommonCardSimple();

 private:
  void OnRsp1602(const Protocol::response1602& reply);
  void OnRsp1603(const Protocol::response1603& reply);
  void OnRsp1604(const Protocol::response1604& push);  // awards that nobody has asked for
  void OnRsp1606(const Protocol::response1606& reply);
  void OnRsp1607(const Protocol::response1607& reply);
  void OnRsp1608(const Protocol::response1608& reply);
  void OnRsp1609(const Protocol::response1609& reply);
  void OnRsp1614(const Protocol::response1614& reply);
  void OnRsp1616(const Protocol::response1616& push);
  void OnRsp1617(const Protocol::response1617& reply);
  void OnRsp1619(const Protocol::response1619& reply);
  void OnRsp2101(const Protocol::response2101& push);  // what the player holds now
  void OnRsp2102(const Protocol::response2102& message);

  Constant::EnumGameModelType lastGameModelType_ = Constant::EnumGameModelType::None;
};

}  // namespace Game
