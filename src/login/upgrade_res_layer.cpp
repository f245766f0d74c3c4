/*
 * Runs a download behind a progress screen and leads on when it is done. Start() picks the
 * downloader by the flag that OnEnter() took from the intent, and OnStatus() turns its reports
 * into texts, a failure dialog or the restart. Meanwhile Update() polls the figures. The two
 * scenes at the end open the same layer, and only ObbScene asks for the expansion package.
 */
#include "login/upgrade_res_layer.h"

#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/asset_bundle.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/fmod_component.h"
#include "foundation/language_mgr.h"
#include "foundation/start_up.h"
#include "foundation/text_format.h"
#include "net/check_download_mgr.h"
#include "net/download_asset.h"
#include "net/download_mgr.h"
#include "publisher/sdk_manager.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/layer_manager.h"

namespace Game {

DESCRIBED(UgradeResLayer)
DESCRIBED(UpgradeScene)
DESCRIBED(ObbScene)

using Status = DownloadModel::Status;

// Has to run before Start(), which chooses the downloader by this flag.
void UgradeResLayer::OnEnter(const IntentPtr& intent) {
  BaseLayer::OnEnter(intent);
  isDownloadObb_ = intent->Extras().Get(kObb);
}

void UgradeResLayer::Start() {
  if (isDownloadObb_)
    downLoad_ = std::make_unique<DownloadAsset>();
  else
    downLoad_ = std::make_unique<DownloadMgr>();
  DownloadRes();
}

void UgradeResLayer::DownloadRes() {
  // The callback holds a bare this, so it must not be called after the layer has gone; OnDestroy()
  // stops the downloader for that. A retry comes through here again with the same downloader.
  downLoad_->StartDownload(this, [this](Status status, const std::string& text) { OnStatus(status, text); });
}

void UgradeResLayer::Update() {
  if (downLoad_ && !downLoad_->IsStop)
    ShowProgress(downLoad_->GetProcess(), downLoad_->GetCurrentLength(), downLoad_->GetLength());
}

void UgradeResLayer::ShowProgress(float share, int64_t done, int64_t whole) {
  ShowShare(share);
  // Without a known size the text is emptied, rather than showing a sum out of nothing.
  DownloadText->SetText(whole < 1 ? ""
                                  : DownloadModel::GetByteStr(done) + "/" + DownloadModel::GetByteStr(whole));
}

void UgradeResLayer::ShowShare(float share) {
  if (ProgressBar) ProgressBar->fill = share;
  // Cut off, not rounded: 0.999 shows as 99, so 100 does not appear before the share is full.
  ProgressText->SetText(
      Format(LanguageMgr::LanguageUI("ui_resource_upgrade"), static_cast<int>(share * 100)));
}

void UgradeResLayer::OnStatus(Status status, const std::string& text) {
  if (status == Status::Error || status == Status::FileCheckError || status == Status::IOError)
    engine::LogWarning("DownLoad Fail! {}", text);
  switch (status) {
    case Status::DownloadStart:
      engine::LogInfo("DownloadStart");
      break;
    case Status::DownloadEnd:
      engine::LogInfo("DownloadEnd");
      break;
    case Status::NotUpgrade:
      engine::LogInfo("NotUpgrade");
      break;
    case Status::UnZipStart:
      engine::LogInfo("{}", text);
      // Goes first because ShowShare() also writes ProgressText; the other way round the unpacking
      // text would be lost.
      ShowShare(1);
      ProgressText->SetText(LanguageMgr::LanguageUI("UI_Download_3"));
      break;
    case Status::UnZipEnd:
      engine::LogInfo("{}", text);
      ProgressText->SetText(LanguageMgr::LanguageUI("UI_Download_4"));
      break;
    case Status::DownloadAllFinish:
      engine::LogInfo("DownloadAllFinish");
      SDKManager::GetInstance().EventResourceLoad();
      // The downloader finishes the expansion package itself; only new bundles need the restart
      // below.
      if (isDownloadObb_) return downLoad_->OnDownloadFinish();
      ShowShare(1);
      RestartGame();
      break;
    case Status::Error:
      ShowFailure(LanguageMgr::LanguageUI("UI_Download_2") + "\n" + text, status);
      break;
    case Status::FileCheckError:
      ShowFailure(LanguageMgr::LanguageUI("UI_Download_5") + "\n" + text, status);
      break;
    case Status::IOError:
    case Status::UnZipError:
      ShowFailure(text, status);
      break;
    default:
      break;
  }
}

// Offers a retry in both cases, but going on without the download only for bundles: the alert for
// the expansion package is never given the second choice.
void UgradeResLayer::ShowFailure(const std::string& message, Status why) {
  // The dialog may be answered after the layer has been destroyed, so layer and downloader are
  // both tested before use.
  const auto again = [self = engine::Ref(this), why] {
    if (!self || !self->downLoad_) return;
    // Files that could not be unpacked are removed before the new attempt, or it might meet the
    // same ones again.
    if (why == Status::UnZipError) self->downLoad_->RemoveDownloadFailFiles();
    self->DownloadRes();
  };
  // Captures the reason but not the layer, so it does not depend on the layer still being there.
  const auto without = [why] {
    if (why != Status::IOError) CheckDownloadMgr::PutOff();  // his own disk may soon have room
    GameSceneManager::Instance().EnterLoginScene(true);
  };
  if (isDownloadObb_)  // nobody plays without it
    UITools::ShowAlertBlock(message, again);
  else
    CheckDownloadMgr::AskToTryAgain(message, again, without);
}

// Models and layers are cleared before the bundles are released, so that they do not keep hold of
// what came from them. The new start waits for the manifest, then loads base bundles, tables and
// sound, and enters the login scene last, when these are in place. The callback captures nothing,
// as the layer may be gone by then.
void UgradeResLayer::RestartGame() {
  StartUp::ClearModels();
  LayerManager::GetInstance().ClearSceneData();
  AssetBundleManager::Instance().ReleaseForRestartGame();
  AssetBundleManager::Instance().LoadMainManifestAsync([] {
    AssetBundleManager::Instance().LoadAssetBundle(AssetBundleModel::BaseBundles);
    Singleton<LoadConfigMgr>::Ref().LoadAll();
    FmodComponent::ReCreate();
    GameSceneManager::Instance().EnterLoginScene(false);
  });
}

void UgradeResLayer::ShowQuitGameDialog() {
  Singleton<DownloadModel>::Ref().UpgradeResFinish = true;
  UITools::ShowQuitGameDialog(LanguageMgr::LanguageUI("system_9"), [] {
    Singleton<DownloadModel>::Ref().UpgradeResFinish = false;
    AssetBundle::ForgetAssets();
    SDKManager::DoKillGame();
  });
}

void UgradeResLayer::OnDestroy() {
  BaseLayer::OnDestroy();
  // Stopped before it is released, because its callback points back to this layer. The null
  // afterwards also makes a late tap on retry do nothing.
  if (downLoad_) downLoad_->StopDownload();
  downLoad_ = nullptr;
}

void UpgradeScene::Start() {
  LayerManager::ShowLayer(LayerType::UpgraerResLayer, LayerKind::RootScreen);
}

void ObbScene::Start() {
  LayerManager::ShowLayer(LayerType::UpgraerResLayer, LayerKind::RootScreen,
                          Bundle().Put(UgradeResLayer::kObb, true));
}

}  // namespace Game
