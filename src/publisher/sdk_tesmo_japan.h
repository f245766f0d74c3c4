#pragma once

#include "engine/core/event.h"
#include "foundation/extra.h"
#include "publisher/sdk_manager.h"

namespace Game {

/// The Japanese edition, with its account services: terms, migration codes, linked accounts.
class SDKTesmoJapan : public SDKInterface {
 public:
  // What its screens take.
  static constexpr Extra<int> kEnterType{"enterType"};
  static constexpr Extra<std::string> kMigrationCode{"code"}, kLinkedAccount{"uid"};

  // With the text of the answer.
  static constexpr engine::Event<std::string> QueryMigrationEvent{"sdk_qbjapan_query_migrationcode"};
  static constexpr engine::Event<std::string> ConfirmMigrationEvent{"sdk_qbjapan_confirm_migrationcode"};

  void DoStart() override;
  void DoInit() override;
  /// Asks for the terms first, once on each device.
  void DoLogin() override;
  void DoLogout() override;
  void DoSwitchAccount() override { DoLogout(); }
  std::shared_ptr<Product> DoPay(int rechargeID, const std::string& productId, const std::string& productName,
                                 int amountExchange, const std::string& currency, int currencyNum,
                                 int shopID) override;
  std::shared_ptr<Product> DoSubPay(int rechargeID, const std::string& productId,
                                    const std::string& productName, int amountExchange,
                                    const std::string& currency, int currencyNum) override;
  /// The orders themselves, whatever services there are.
  std::shared_ptr<Product> DoPayQBJapan(int rechargeID, const std::string& productId,
                                        const std::string& productName, int amountExchange,
                                        const std::string& currency, int currencyNum, int shopID);
  std::shared_ptr<Product> DoSubPayQBJapan(int rechargeID, const std::string& productId,
                                           const std::string& productName, int amountExchange,
                                           const std::string& currency, int currencyNum, int shopID = 0);
  std::string GetChannelId() override;
  std::string GetPlatfromName() override { return {}; }
  void GetMigrationCode() override;
  void QueryMigrationCode(const std::string& migrationCode) override;
  void ConfirmMigrationCode(const std::string& migrationCode) override;
  void UnbindAccount() override;
  void AccountLinkChect() override;
  void SetAcountLink(int state) override;
  void ServiceShowService(int serverId, int playerId, const std::string& playerName, int playerLevel,
                          int vipLevel, const std::string& gameVersion, const std::string& uuid,
                          bool enterGame) override;
  void EventGameActivity() override;
  void EventEnterGame() override;
  void EventLogin(const std::string& uuid) override;
  void EventResourceLoad() override;
  void EventPaySucc(const std::string& amount) override;
  void EventPayFail() override;
  void EventRoleLevel(int previousStarLevel, int starLevel) override;
  void EventRoleChat(int starLevel, const std::string& text, int time, int toUserId,
                     const std::string& toName) override;

  // The reports behind those events.
  void ActiveApp();
  void CreateRole();
  void EnterGame();
  void OnSendSDKRoleLevel(int oldLevel, int level);
  void RoleChatData(int level, const std::string& content, int time, int id, const std::string& name);

  // What the player has agreed to on this device.
  static bool CheckSdkQbJapanAgree();
  static void SetSdkQbJapanAgree();
  static bool CheckSdkQbJapanPrivateAgree();
  static void SetSdkQbJapanPrivateAgree();

  // The account dialogs. They ask SDKManager::GetInstance(), whatever edition that is.
  static void ShowSdkRuleDialog(int enterType);  // 0: terms of use, 1: privacy policy
  static void ShowSdkAccountDialog();
  static void ShowSdkAlertDialog();
  static void ShowSdkGetMigrationCodeDialog(const std::string& code);
  static void ShowSdkConfirmMigrationCodeDialog();
  static void ShowAccountLinkSettingDialog();
  static void ShowAccountLinkTipsDialog(const std::string& uid);
  /// The account of this device is another one now: closes the account dialogs and signs in again.
  static void SignInAnew();
};

}  // namespace Game
