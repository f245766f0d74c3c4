/*
 * Declares the edition that SDKManager::GetInstance() makes for any area but Japan. It keeps no
 * data of its own: the login state sits in SDKInterface, while account and server data sit in the
 * SDKData and LoginModel singletons. What it does not override, such as the migration codes, keeps
 * the base's empty behaviour.
 */
#pragma once

#include "publisher/sdk_manager.h"

namespace Game {

/// The publisher's own edition.
class SDKBrisco : public SDKInterface {
 public:
  void DoStart() override;
  void DoInit() override;
  void DoLogin() override;
  void DoLogout() override;
  void DoExitGame() override;
  void DoSwitchAccount() override;
  void DoUserCenter(int roleId, const std::string& roleName) override;
  void GetCountryCode() override;
  std::shared_ptr<Product> DoPay(int rechargeID, const std::string& productId, const std::string& productName,
                                 int amountExchange, const std::string& currency, int currencyNum,
                                 int shopID) override;
  void ServiceDoInit() override;
  void ServiceShowService(int serverId, int playerId, const std::string& playerName, int playerLevel,
                          int vipLevel, const std::string& gameVersion, const std::string& uuid,
                          bool enterGame) override;
  std::string GetDataAppId() override;
  std::string GetChannelId() override;
  std::string GetPlatfromName() override;
  // Also writes the id into LoginModel, which is what DoStart calls it for.
  std::string GetDeviceId() override;
  void EventGameActivity() override;
  void EventInitSuccess() override;
  void EventLogin(const std::string& uuid) override;
  void EventEnterGame() override;
};

}  // namespace Game
