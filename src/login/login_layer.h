#pragma once

#include <string>

#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "net/login_controller.h"
#include "publisher/sdk_manager.h"
#include "ui/stack/base_layer.h"

namespace Game {

/// The login screen: a server, a name, and the button that starts the game. Runs the login and, when the
/// server has let the player in, leaves for a waiting battle, the tutorial or the lobby.
class LoginLayer : public BaseLayer {
 public:
  void Awake() override;
  void OnEnter(const IntentPtr& intent) override;
  void Start() override;
  void Update() override;

  /// The button that leads into the game is there.
  bool HasStart() const { return static_cast<bool>(TextStartGame); }

  void OnSelectServer();
  void OnClickStart();
  void OnClickNotify();
  void OnClickUserCenter();
  void OnClickCustomer();
  void OnClickShowUserAge();
  void OnClickAccount() {}
  void OnClickAccounLinkLogin() {}

 private:
  void FillServerListUI();
  void ShowVersion();
  engine::Routine StartByItself();
  void StartAtOnce();  // not held back by the time since the last tap
  bool IsHeldBack();
  void ReplaceScene(bool battleWaits);

  void OnRsp1002(bool battleWaits);
  void OnSDKLogoutEvent();
  void OnAccountLinkCallbackEvent(const std::string& status, const std::string& code);
  void OnAccountLinkCallback(const std::string& status);
  void OnLoginSuccessEvent();

  static constexpr float clickInterval_ = 5;

  engine::Ref<engine::InputField> UserNameField;
  engine::Ref<engine::Object> UserAgeIcon;
  engine::Ref<engine::Text> TextVer, TextStartGame;
  engine::Ref<engine::Image> ImageBg, ImageAccountBg;
  engine::Ref<engine::Dropdown> ServerListUI;
  engine::Ref<engine::Object> Entries;         // server and name, for testers and without the account service
  engine::Ref<engine::Object> AccountButtons;  // what only the account service answers

  bool IsClickStartGameBtn = false;  // a login that was started here is under way
  bool IsReplaceScene = false;       // the next reply of the server leads into the game
  bool enterGame_ = false;           // an account has been linked: the login that follows starts the game
  double lastClickTime_ = 0;         // of the latest accepted start
  uint64_t startFrame_ = 0;          // of the latest login: Enter also clicks a button that was touched last
  int serverId_ = 0;

  DESCRIBE(LoginLayer, BaseLayer,
           FIELDS(UserNameField, UserAgeIcon, TextVer, TextStartGame, ImageBg, ImageAccountBg, ServerListUI,
                  Entries, AccountButtons),
           METHODS(OnSelectServer, OnClickStart, OnClickNotify, OnClickUserCenter, OnClickCustomer,
                   OnClickShowUserAge, OnClickAccount, OnClickAccounLinkLogin),
           EVENTS(OnRsp1002, LoginController::ProtRsp1002, OnSDKLogoutEvent, SDKManager::SDK_Event_Logout,
                  OnAccountLinkCallbackEvent, SDKManager::SDK_Event_AccountLinkCheck, OnAccountLinkCallback,
                  SDKManager::SDK_Event_AccountLinkCallBack, OnLoginSuccessEvent,
                  SDKManager::SDK_Event_LoginSuccess))
};

}  // namespace Game
