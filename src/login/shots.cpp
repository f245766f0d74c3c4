// How the account dialogs are shown for their pictures. In a window (--try) they are alive: a stand-in
// answers.

#include "engine/services/settings.h"
#include "foundation/app_info.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "login/upgrade_res_layer.h"
#include "net/login_controller.h"
#include "net/login_model.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "publisher/game_recorder_manager.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

/// The edition that has these dialogs, with somebody signed in.
void UseJapaneseEdition() {
  // Area and flag are set before GetInstance() is called below, and the old SDK object is dropped
  // in between, so that none from an earlier shot is carried over into this edition.
  AppInfo::publisherArea = SysPlatform::Japan;
  SysPlatform::SDK_FLAG = true;
  SDKManager::_sdk = nullptr;
  QBSDK2BridgeCallback::Instance();
  SDKTesmoJapan::SetSdkQbJapanAgree();
  SDKManager::GetInstance().SetState(SDKState2::LoginSucc);
  Singleton<SDKData>::Ref().Uuid = "T4711";
}

// Puts the switch of edition off until the shot is opened: the table below is built during static
// initialisation, too early to touch the SDK singletons. Static methods and lambdas without
// captures both fit the plain function pointer.
ShotOf::Open Account(void (*open)()) {
  return [open] {
    UseJapaneseEdition();
    open();
  };
}

// Entries that go through Account() set the edition up first. The last two do not, so they must
// set whatever they rely on themselves.
const ShotOf kShots[] = {
    {"UI_Sdk_RuleDialog_Prefab", Account([] { SDKTesmoJapan::ShowSdkRuleDialog(0); })},
    {"UI_Sdk_AccountDialog_Prefab", Account(&SDKTesmoJapan::ShowSdkAccountDialog)},
    {"UI_Sdk_AlertDialog_Prefab", Account(&SDKTesmoJapan::ShowSdkAlertDialog)},
    {"UI_Sdk_GetMigrationCodeDialog_Prefab",
     Account([] { SDKTesmoJapan::ShowSdkGetMigrationCodeDialog("4711-5809"); })},
    {"UI_Sdk_ConfirmMigrationCodeDialog_Prefab", Account(&SDKTesmoJapan::ShowSdkConfirmMigrationCodeDialog)},
    {"UI_Sdk_AccountLink_Setting_Prefab", Account(&SDKTesmoJapan::ShowAccountLinkSettingDialog)},
    {"UI_Sdk_AccountLink_Tips_Prefab", Account([] {
       // The dialog is opened first, so that it is there to receive the role that the message
       // brings.
       SDKTesmoJapan::ShowAccountLinkTipsDialog("T1234");
       Protocol::RoleBaseInfo role;
       role.set_userid(10234);
       role.set_username("Wicklight");
       role.set_starts(128);
       MessageCenter::DispatchMessage(LoginController::CheckPlayerInfoEvent, role);
     })},
    {"UI_Common_ImageDrag", [] { GameRecorderManager::Instance().LoadDragWindow(); }},
    // Pays for the smallest handful of diamonds, at the user centre of --loginPort.
    {"payment",
     [] {
       AppInfo::publisherPay = true;
       QBSDK2BridgeCallback::Instance();
       // Put together when the shot opens, so it follows the login host and port then in force.
       Singleton<LoginModel>::Ref().payNotifyUrl =
           "http://" + AppInfo::loginUrl + ":" + std::to_string(AppInfo::loginPort) + "/usercenter/pay";
       // Nothing is paid before the player agrees, as DoPay() sits in the callback. The 99 before
       // "USD" is the 0.99 of the question, counted in cents.
       UITools::ShowConfirm(SampleWords("用0.99美元买60钻石吗？", "60 diamonds for 0.99 USD?"), [] {
         SDKManager::GetInstance().DoPay(1, "wendmark.1", SampleWords("一小撮钻石", "A Pinch of Diamonds"),
                                         99, "USD", 99, 0);
       });
     }},
};

const ShotOf kWayIn({
    {"UI_Login_LoginLayer_Prefab",
     [] {
       // Servers and name are stored before the layer is shown, so that it can find them from its
       // first moment.
       Singleton<LoginModel>::Ref().ServerInfos = {{1, "East 2"}, {2, "West 1"}};
       engine::Settings::SetText("UserName", "MarenHolt");
       LayerManager::ShowLayer(LayerType::LoginLayer, LayerKind::RootScreen);
     }},
    {"UI_Common_UpgradeResLayer_Prefab",
     [] {
       // The cast is unchecked: the layer type asked for has to be one whose layer is a
       // UgradeResLayer.
       auto* layer = static_cast<UgradeResLayer*>(
           LayerManager::ShowLayer(LayerType::UpgraerResLayer, LayerKind::RootScreen));
       // Comes before the figures are set: a running Update() could write those of a real download
       // over them.
       layer->SetEnabled(false);  // nothing to download here
       // 80 of 125 MiB, which is 0.64. ShowProgress() does not work the share out from the two
       // sizes, so all three have to be changed together.
       layer->ShowProgress(0.64f, 83'886'080, 131'072'000);
     }},
});

}  // namespace

}  // namespace Game
