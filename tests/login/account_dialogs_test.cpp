/*
 * Tests the account dialogs of the publisher's services, from the terms before the first login to
 * moving, deleting, switching and linking an account. SignIn brings the service to a logged-in
 * state; the tests then open a dialog, tap its buttons and compare the account id or the layer on
 * top. Answers reach the dialogs over later frames, hence the steps after most taps. The area in
 * AppInfo decides which service SDKManager provides, and the provided one is kept until its
 * pointer is reset.
 */
#include "config/load_config_mgr.h"
#include "engine/services/settings.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "foundation/app_info.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "net/login_controller.h"
#include "publisher/activity.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "publisher/sdk_manager.h"
#include "publisher/sdk_tesmo_japan.h"
#include "tests/ui/stage.h"

namespace Game {
namespace {

/// The Japanese edition with the stand-in for its services.
class AccountDialogs : public GameStage {
 protected:
  AccountDialogs() {
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    engine::Object& queue = engine::Object::Create("Queue");
    // The queue that runs work on the main thread has to survive a change of scene, or later
    // answers would have nowhere to go.
    queue.Persist();
    queue.Add<DoOnMainThread>();
    QBSDK2BridgeCallback::Instance();
    AppInfo::publisherArea = SysPlatform::Japan;
    SysPlatform::SDK_FLAG = true;
    LayerManager::ShowLayer(LayerType::UI_CommonRootLayer, LayerKind::RootScreen);
  }
  static SDKInterface& Sdk() { return SDKManager::GetInstance(); }
  // Returns a reference, so a test can also overwrite the id; whoever wants to compare with it
  // later must take a copy first.
  static std::string& Uuid() { return Singleton<SDKData>::Ref().Uuid; }
  // Looks at the top layer alone: a dialog that is open underneath another counts as not shown.
  static bool Shown(const LayerType& type) {
    const IntentPtr top = LayerManager::GetCurLayerIntent();
    return top && top->LayerType.SameName(type);
  }
  static std::string Words(std::string_view name) { return Find(name)->Get<engine::Text>()->text; }
  static std::string Text(const char* key) { return LanguageMgr::LanguageUI(key); }
  // Agrees to the terms beforehand, because DoStart would otherwise stop at their dialog. It takes
  // two rounds of DoStart to arrive at the login. A failure of the assertion leaves this helper
  // but not the test that called it.
  void SignIn() {
    SDKTesmoJapan::SetSdkQbJapanAgree();
    Sdk().DoStart();
    Step(2);
    Sdk().DoStart();
    Step(2);
    ASSERT_EQ(Sdk().GetState(), SDKState2::LoginSucc);
  }
};

// Confirming without the tick keeps the dialog open and creates no account; with the tick the
// login follows. This test does without SignIn, which would have given the consent already.
TEST_F(AccountDialogs, TheTermsComeBeforeTheFirstLogin) {
  Sdk().SetState(SDKState2::InitSucc);
  Sdk().DoStart();
  Step();
  ASSERT_TRUE(Shown(LayerType::UI_Sdk_RuleDialog_Prefab));
  EXPECT_EQ(Words("TxtContent"), Text("UI_SDK_15"));
  Tap("OkBtn");
  ASSERT_TRUE(Shown(LayerType::UI_Sdk_RuleDialog_Prefab));
  EXPECT_EQ(Uuid(), "");
  Tap("ToggleAgree");
  Tap("OkBtn");
  Step(3);
  EXPECT_TRUE(Shown(LayerType::UI_CommonRootLayer));
  EXPECT_NE(Uuid(), "");

  // Once the terms are accepted the dialog can be shown for reading: confirming needs no tick and
  // must not throw the player back from his logged-in state.
  Sdk().SetState(SDKState2::LoginSucc);
  SDKTesmoJapan::ShowSdkRuleDialog(0);  // again: agreed already
  Step();
  Tap("OkBtn");
  EXPECT_EQ(Sdk().GetState(), SDKState2::LoginSucc);
  EXPECT_TRUE(Shown(LayerType::UI_CommonRootLayer));
}

TEST_F(AccountDialogs, AreReachedFromTheSettings) {
  SignIn();
  LayerManager::ShowLayer(LayerType::UI_SettingsLayer_Prefab, LayerKind::PopUpTapOutside);
  // Allows 60 frames for the dialog to open before it is tapped.
  Step(60);
  Tap("BtnUserCenter");
  Step(60);
  ASSERT_TRUE(Shown(LayerType::UI_Sdk_AccountDialog_Prefab));
  Tap("LinkBtn");
  Step(60);
  EXPECT_TRUE(Shown(LayerType::UI_Sdk_AccountLink_Setting_Prefab));
}

// Fetches a code for the account, pretends to be another device, and enters first a wrong code and
// then the right one. Throughout, the code may go to the clipboard but must not appear in the log,
// which is why recording starts before the code exists.
TEST_F(AccountDialogs, ACodeBringsTheAccountToAnotherDevice) {
  SignIn();
  const std::string old = Uuid();
  engine::LogRecorder log;
  SDKTesmoJapan::ShowSdkAccountDialog();
  Step();
  EXPECT_EQ(Words("TextID"), "Tovani ID:  " + old);
  Sdk().GetMigrationCode();
  Step(2);
  ASSERT_TRUE(Shown(LayerType::UI_Sdk_GetMigrationCodeDialog_Prefab));
  Tap("CopyBtn");
  Tap("OkBtn");
  const std::string code = engine::Device::Clipboard();
  EXPECT_FALSE(log.Has(code));

  // Changes both the stored account and the id in memory, so that the old id can come back only by
  // way of the code.
  engine::Settings::SetInt("standInPublisher.account", 1234);  // another device
  Uuid() = "T1234";
  LayerManager::CloseLayer();
  SDKTesmoJapan::ShowSdkAccountDialog();
  SDKTesmoJapan::ShowSdkConfirmMigrationCodeDialog();
  Step(2);
  Find("InputField")->Get<engine::InputField>()->SetText("nobody's");
  Tap("OkBtn");
  Step(2);
  ASSERT_TRUE(Shown(LayerType::AlertDialogLayer));
  Tap("OkBtn");
  // After a wrong code the message goes away and the input dialog is still there for another try.
  Step(70);
  ASSERT_TRUE(Shown(LayerType::UI_Sdk_ConfirmMigrationCodeDialog_Prefab));
  // Replaces the wrong text with the code that CopyBtn put on the clipboard.
  Tap("BtnPaste");
  Tap("OkBtn");
  Step(3);
  ASSERT_TRUE(Shown(LayerType::AlertDialogLayer));
  EXPECT_EQ(Words("MessageText"), Text("UI_SDK_19"));
  // A tap beside the dialog would close an ordinary popup; this one has to be confirmed.
  Tap(engine::Vec2(20, 20));
  ASSERT_TRUE(Shown(LayerType::AlertDialogLayer)) << "he must not play on as the old one";
  Tap("OkBtn");
  Step(5);
  EXPECT_EQ(Uuid(), old);
  EXPECT_FALSE(log.Has(code));
}

// Deletes twice, first with a publisher that fails. The failure leaves the dialog and the id as
// they were; success closes the dialog and ends with a different id.
TEST_F(AccountDialogs, DeletingIsAskedAndTold) {
  SignIn();
  const std::string old = Uuid();
  SDKTesmoJapan::ShowSdkAccountDialog();
  SDKTesmoJapan::ShowSdkAlertDialog();
  Step();
  // Set before the confirming tap, because that tap sends the request.
  AppInfo::publisherFails = "unbindAccount";
  Tap("BtnOk");
  Step(2);
  EXPECT_TRUE(Shown(LayerType::UI_Sdk_AccountDialog_Prefab));
  EXPECT_EQ(Uuid(), old);
  AppInfo::publisherFails = "";
  SDKTesmoJapan::ShowSdkAlertDialog();
  Step(2);
  Tap("BtnOk");
  Step(5);
  EXPECT_FALSE(Shown(LayerType::UI_Sdk_AccountDialog_Prefab));
  EXPECT_NE(Uuid(), old);
}

TEST_F(AccountDialogs, WhoSignsOutComesToAnotherAccountAndBack) {
  for (const auto area : {SysPlatform::Japan, SysPlatform::Oversea}) {
    SCOPED_TRACE(area);
    AppInfo::publisherArea = area;
    // Drops the service made for the former area, so that the next GetInstance creates one that
    // fits the new area.
    SDKManager::_sdk = nullptr;
    SignIn();
    const std::string first = Uuid();
    const auto after_switch = [&] {
      Sdk().DoLogout();
      Step(2);
      Sdk().DoStart();
      Step(2);
      return Uuid();
    };
    // Signing out switches between two accounts: the first switch leads to another id, the second
    // back to the one from the start.
    EXPECT_NE(after_switch(), first);
    EXPECT_EQ(after_switch(), first);
  }
}

TEST_F(AccountDialogs, APageShowsWhereThePublishersWouldBe) {
  AppInfo::publisherArea = SysPlatform::Oversea;
  SDKManager::_sdk = nullptr;
  SignIn();
  Sdk().DoUserCenter(0, "");
  ASSERT_TRUE(Shown(LayerType::AlertDialogLayer));
  EXPECT_NE(Words("MessageText").find(Uuid()), std::string::npos);
  // Closes the first page, since the next check would otherwise be met by the alert that is still
  // open.
  LayerManager::CloseLayer();
  Sdk().ServiceShowService(1, 0, "", 0, 0, "", Uuid(), false);
  EXPECT_TRUE(Shown(LayerType::AlertDialogLayer));
}

// The link button is disabled until the state of the link is known. The first tap links at once;
// the second, which would undo the link, asks for confirmation before it does so.
TEST_F(AccountDialogs, AccountsAreLinkedAndUnlinked) {
  SignIn();
  SDKTesmoJapan::ShowAccountLinkSettingDialog();
  EXPECT_FALSE(Find("Btnlink")->Get<engine::Button>()->interactable);
  Step(2);
  EXPECT_EQ(Words("TxtLinkState"), Text("UI_SDK_39"));
  Tap("Btnlink");
  Step(2);
  EXPECT_NE(Words("TxtLinkState").find("Sign with Google"), std::string::npos);
  Tap("Btnlink");
  ASSERT_TRUE(Shown(LayerType::ConfirmDialogLayer));
  Tap("OkBtn");
  Step(2);
  EXPECT_EQ(Words("TxtLinkState"), Text("UI_SDK_39"));

  // Sends the result of a check straight to the open dialog and reads the text without a step, so
  // the dialog must react within the dispatch. "1" means linked and shows the provider's name from
  // the message; with "0" the name is ignored.
  const auto check = [&](auto... payload) {
    MessageCenter::DispatchMessage(SDKManager::SDK_Event_AccountLinkCheck, payload...);
    return Words("TxtLinkState");
  };
  EXPECT_NE(check("Success", "1", "Moth").find("Sign with Moth"), std::string::npos);
  EXPECT_EQ(check("Success", "0", "Moth"), Text("UI_SDK_39"));
}

}  // namespace
}  // namespace Game
