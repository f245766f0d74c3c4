#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/constant.h"
#include "model/player/player_events.h"
#include "net/reply_action.h"

namespace engine {
class Object;
}
namespace Protocol {
class request2102;
}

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

  // Bus events.
  static constexpr auto RefreshPlayerInfo = kHoldingsChanged;
  static constexpr auto ChangeNameEvent = kNameChanged;
  static constexpr auto ChangeSignEvent = kSignChanged;
  static constexpr auto ChangeAvatarEvent = kAvatarChanged;
  static constexpr auto FavouriteHeroChanged = kFavouriteHeroChanged;
  static constexpr auto RefreshProfileInfo = kProfileChanged;
  static constexpr auto RefreshUnlockFunc = kFunctionsOpened;
  static constexpr auto RefreshPlayerNameEvent = kPlayerNameTold;
  static constexpr auto RefreshPlayerSociaEvent = kLiked;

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
  void OnReq1605(Constant::EnumGameModelType ty);  // ReportDoing
  /// Asks for the name and marks of other players; the answers come one by one.
  void OnReq1617(const std::vector<int>& userIds, ReplyAction callback = {});
  void OnReq1617(int userId, ReplyAction callback = {});
  void OnReq1618(int stepId);  // ReportStep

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
};

}  // namespace Game
