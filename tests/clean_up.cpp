/*
 * Brings the program's shared state back to its start after each test. The constructor copies a
 * list of global variables; at the end of a test the log is shown if it failed, then connection,
 * queue, listeners and models are cleared, the copies are written back, and singletons, asset
 * sources, screen and input are reset. The order matters, since early steps may still use what
 * later ones remove. Device folders are reset only after a whole suite.
 */
#include "tests/clean_up.h"

#include <fmt/format.h>

#include "battle/around/fight_log_layer.h"
#include "battle/core/pvp_scene_model.h"
#include "config/cfg_mgr.h"
#include "engine/core/template.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/sprite.h"
#include "engine/motion/animation.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/sound/sound.h"
#include "engine/window/input.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/constant.h"
#include "foundation/date_time.h"
#include "foundation/do_on_main_thread.h"
#include "foundation/message_center.h"
#include "foundation/singleton.h"
#include "foundation/start_up.h"
#include "foundation/tables.h"
#include "model/player/player_model.h"
#include "net/login_controller.h"
#include "net/pb_net_mgr.h"
#include "publisher/activity.h"
#include "publisher/sdk_manager.h"
#include "ui/award/award_controller.h"
#include "ui/award/award_queue.h"
#include "ui/award/choose_award_layers.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/layer_type.h"

using namespace Game;

CleanUp::CleanUp(std::filesystem::path storage) : storage_(std::move(storage)) {
  // Comes before the copies are taken, so whatever it sets in these variables counts as their
  // normal state.
  UiBind::Bind();
  // Keep holds a reference and a copy of the value, so it may only be given variables that live as
  // long as this listener.
  Keep(engine::Pace());
  Keep(AppInfo::SvnVersion, AppInfo::BuildType, AppInfo::obb, AppInfo::loginScheme, AppInfo::loginUrl,
       AppInfo::loginPort, AppInfo::publisherSdk, AppInfo::publisherPay, AppInfo::publisherArea,
       AppInfo::publisherFails, AppInfo::publisherCancels, AppInfo::attributionApp,
       AppInfo::attributionActive, AppInfo::attributionRegister, AppInfo::attributionLogin,
       AppInfo::attributionIncome, AppInfo::analyticsKey, AppInfo::updateKey);
  Keep(Constant::ScreenResolution, Constant::ScreenResolutionOriginal, Constant::IsLog, Constant::TURORIAL,
       Constant::STORY, Constant::AutoScaleTextComponent);
  Keep(Tables::Language, Tables::LanguageVoice, Tables::GlobalConfig, Tables::ResourceCode, Tables::Audio,
       Tables::TriggerVoices);
  Keep(LoginController::ShowConnectToastCount, LoginController::ShowInitSdkCount, SDKManager::AUTO_LOGIN,
       SysPlatform::SDK_FLAG, SDKManager::TotalPayments);
  Keep(DoOnMainThread::OpenLoadingIcon, DoOnMainThread::CloseLoadingIcon, LayerType::ResolveKey,
       LayerManager::delegateSyncLoadUI);
  Keep(AwardController::ExistsNewGoldHeroCard, AwardController::ExistsGoldCardRare,
       UISelectAwardLayer::ResItemNum, FightLogLayer::IsShowSysLog);
}

void CleanUp::OnTestStart(const testing::TestInfo&) {
  log_.emplace();
}

void CleanUp::OnTestEnd(const testing::TestInfo& info) {
  // A test that passes stays quiet; for a failed one, warnings and worse are printed.
  if (info.result()->Failed())
    for (const engine::LogRecorder::Line& line : log_->Lines())
      if (line.level >= engine::LogLevel::Warning) fmt::print("log: {}\n", line.text);
  // Ends the recording before the clean-up, whose own messages do not belong to the test.
  log_.reset();

  // First the connection, whose threads post to the queue.
  Singleton<PBNetMgr>::Ref().DisConnect();
  // Takes waiting actions out without running them, since they may refer to objects of the
  // finished test.
  for (ActionQueue::Action action; DoOnMainThread::ExecuteOnMainThread().TryDequeue(action);) continue;
  DoOnMainThread::ClearNetWorkInfo();
  MessageCenter::ClearALLMsgListener();
  LayerManager::GetInstance().ClearSceneData();
  {
    // Clearing the models needs a world to work in. This one lasts only for the block.
    engine::World world;  // the test's own is gone
    StartUp::ClearModels();
  }
  // Runs after the models are cleared, so changes that clearing makes to these variables are
  // undone as well.
  for (const auto& restore : restore_) restore();

  Battle().ClearAllBattle();
  Singleton<CfgMgr>::Ref().Clear();
  Singleton<PlayerModel>::Ref().AccountInfo.userId = -1;
  AwardQueue::GoOn();  // drops what was still to be shown
  // Follows the steps above that still reach for single models.
  Singletons::DelAll();
  SDKManager::_sdk = nullptr;
  Activity::Use(nullptr);
  SetDeviceClock(nullptr);

  engine::SetTemplateSource({});
  engine::SetSpriteSource({});
  engine::SetAnimationSource({});
  engine::Sound::SetClipSource({});
  engine::SetLogLevel(engine::LogLevel::Off);  // tests read the log through a LogRecorder
  engine::SetResolution({0, 0});
  engine::SetScreenSize({1560, 720});
  engine::Input::Get().Reset();
  engine::Settings::Open({});
}

void CleanUp::OnTestSuiteEnd(const testing::TestSuite&) {
  engine::Device::SetBuiltInFolder({});
  // A suite may have pointed the device elsewhere; the next one starts with the folder of this
  // run.
  engine::Device::SetPersistentFolder(storage_);
}
