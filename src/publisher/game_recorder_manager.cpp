/*
 * Films the game through AndroidRecord, by a choice stored for each user. JudgeShowRecorder picks
 * between the floating button, an automatic film and nothing; a click on the button comes back
 * through PlayRecorder. Starting and stopping are requests: _isRecording changes in SetRecordDtate
 * alone, when the recorder reports. Two delayed calls, "Start" and "Save", tie the steps together,
 * and other methods look for them or cancel them by name.
 */
#include "publisher/game_recorder_manager.h"

#include "config/load_config_mgr.h"
#include "config/split.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/services/settings.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/message_center.h"
#include "foundation/running_battle.h"
#include "foundation/screens.h"
#include "foundation/start_up.h"
#include "foundation/who_plays.h"
#include "publisher/activity.h"
#include "publisher/android_record.h"
#include "publisher/image_drag.h"

namespace Game {

DESCRIBED(GameRecorderManager)

namespace {

// The choices that make something happen. Any other value, such as 0 or 2, just hides the button
// in JudgeShowRecorder.
enum Choice { kButton = 1, kEveryBattle = 3 };

engine::Ref<GameRecorderManager> g_manager;

// The user's id comes first, so accounts on one device keep separate choices: user 42 has
// "42PlayerRecorderData". Built anew for each call, since the user can change.
std::string ChoiceKey() {
  return std::to_string(WhoPlays::Now().userId) + "PlayerRecorderData";
}

/// His film ends with his game, and is his: whoever comes next has perhaps no button that would end it.
const AtLogout kFilmEnds("GameRecorderManager", [] {
  // Asks g_manager and not Instance(), which would create a manager just to stop it.
  if (g_manager) g_manager->StopRecorder();
});

// Text that is no number counts as 0. For openRecording that means off; for
// androidSupportRecrodAPI it sets no lower limit.
int Global(std::string_view key) {
  return ParseInt(LoadConfigMgr::GetGlobalText(key)).value_or(0);
}

}  // namespace

GameRecorderManager& GameRecorderManager::Instance() {
  if (!g_manager) {
    engine::Object& object = engine::Object::Create("GameRecorderManager");
    object.Persist();
    // Awake must run within Add: it sets g_manager, which is dereferenced below.
    object.Add<GameRecorderManager>();
    engine::LogInfo("GameRecorderManager Created!");
  }
  return *g_manager;
}

void GameRecorderManager::Awake() {
  if (g_manager) return;
  g_manager = this;
  _openRecording = Global("openRecording");
  _androidSupportRecrodAPI = Global("androidSupportRecrodAPI");
  _androidUtils = engine::World::Get().FindComponent<AndroidRecord>();
  if (!_androidUtils) _androidUtils = &AndroidRecord::Create();
}

void GameRecorderManager::OnDestroy() {
  engine::LogInfo("~GameRecorderManager was destroy");
  StopRecorder();
}

void GameRecorderManager::OnApplicationQuit() {
  // Covers a film that runs, one in the second before "Save", and one being saved. It saves at
  // once, because a delayed call would come too late.
  if (!_androidUtils || !(_isRecording || IsInvoking("Save") || _androidUtils->IsSaving())) return;
  _androidUtils->StopRecording();
  _androidUtils->SaveAtOnce();
}

void GameRecorderManager::OnApplicationPause(bool paused) {
  _isPaused = paused;
  if (paused) CancelRecorder();
}

// ---------------------------------------------------------------- the player's choice

bool GameRecorderManager::JudgeMechineSupportRecording() const {
  // Tested first, so the platform is not asked when recording is off for everybody.
  if (_openRecording == 0) return false;
  const engine::Value version = Activity::Current().Call("com.vorlen.wendmark.AndroidUtil.GetAndroidVersion");
  return version.ToInt() >= _androidSupportRecrodAPI;
}

int GameRecorderManager::GetPlayerRecorderData() const {
  return engine::Settings::GetInt(ChoiceKey());
}

void GameRecorderManager::SavePlayerRecorderData(int sign) {
  engine::Settings::SetInt(ChoiceKey(), sign);
  engine::Settings::Save();
  CancelRecorder();
}

// With the button chosen, a running film is left alone. With 3, a battle starts a film unless it
// is only watched, and any other place stops and saves it. The remaining choices end at hiding the
// button.
void GameRecorderManager::JudgeShowRecorder() {
  if (!JudgeMechineSupportRecording()) return HideDragWindow();
  const int choice = GetPlayerRecorderData();
  if (choice == kButton) return LoadDragWindow();
  const bool in_battle = Screens::Get().Where() == Screens::Place::Battle;
  if (!in_battle)
    StopAutoRecorder();  // some battles end without showing their result
  else if (choice == kEveryBattle && !RunningBattle::Get().IsWatched())
    StartRecorder();
  HideDragWindow();
}

// ---------------------------------------------------------------- recording

void GameRecorderManager::StartRecorder() {
  if (_isRecording || !_androidUtils) return;
  // Tries again every 0.1 s until the last film is saved. The retry has the same name as the real
  // start, so CancelInvoke("Start") withdraws either.
  if (_androidUtils->IsSaving() || IsInvoking("Save"))  // the last film comes first
    return Invoke("Start", 0.1f, 0, [this] { StartRecorder(); }, engine::Clock::Real);
  _androidUtils->PrepareRecorder();
  Invoke("Start", 0.1f, 0, [this] {
    if (_androidUtils) _androidUtils->StartRecording();
  });
}

void GameRecorderManager::StopRecorder() {
  CancelInvoke("Start");  // one that still waits for the last film
  if (!_isRecording || !_androidUtils) return;
  _androidUtils->StopRecording();
  // In real time: a battle may end in slow motion.
  Invoke(
      "Save", 1, 0,
      [this] {
        if (_androidUtils) _androidUtils->SaveVideoToGallery();
      },
      engine::Clock::Real);
}

// Schedules no "Save", so the film is dropped. A "Save" that already waits for an earlier film is
// not cancelled.
void GameRecorderManager::CancelRecorder() {
  CancelInvoke("Start");
  if (_isRecording && _androidUtils) _androidUtils->StopRecording();
}

void GameRecorderManager::PlayRecorder() {
  _isRecording ? StopRecorder() : StartRecorder();
}

void GameRecorderManager::StopAutoRecorder() {
  // A film begun with the button has another choice behind it and goes on.
  if (GetPlayerRecorderData() == kEveryBattle) StopRecorder();
}

void GameRecorderManager::SetRecordDtate(bool isStart) {
  // Set before the message goes out: ImageDrag answers it by reading GetRecordState.
  _isRecording = isStart;
  MessageCenter::DispatchMessage(UpdateImageDragEvent);
}

void GameRecorderManager::OnClickOpenGallery() {
  AndroidRecord::OpenGallery();
}

// ---------------------------------------------------------------- the floating button

void GameRecorderManager::LoadDragWindow() {
  if (!_imageDrap) {
    const std::string path = LoadConfigMgr::GetResourceCode("UI_Common_ImageDrag");
    engine::Object* window = AssetBundleManager::Instance().LoadPrefabNotPool(path);
    if (!window) return engine::LogWarning("CreateShareUI Failed! {} is not exist.", path);
    _imageDrap = window->Get<ImageDrag>();
  }
  // Tested again, since the loaded prefab may have no ImageDrag.
  if (_imageDrap) _imageDrap->ShowDrapVidoWindow(true);
}

void GameRecorderManager::HideDragWindow() {
  if (_imageDrap) _imageDrap->ShowDrapVidoWindow(false);
}

}  // namespace Game
