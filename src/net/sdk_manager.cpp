/*
 * Holds the account service object, questions about the build and the login, and the stored choice
 * for battle recording. The login answers depend on SDK_FLAG first and on SDKData only when the
 * service is in use.
 */
#include "net/sdk_manager.h"

#include "engine/core/object.h"
#include "engine/services/settings.h"
#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/singleton.h"
#include "model/player_model.h"

namespace Game {

void SDKData::Clear() {
  Uuid.clear();
  Token.clear();
  Platform.clear();
  UnionId.clear();
  NickName.clear();
  UserName.clear();
  Extra.clear();
}

SDKInterface& SDKManager::GetInstance() {
  // Allocated and never deleted, so it can still be used while other static objects are destroyed
  // at exit.
  static SDKInterface& service = *new SDKInterface;
  return service;
}

void SDKManager::AddSDKEvents(const std::string& event, float value, const std::string& key) {}

void SDKManager::DoKillGame() {
  engine::LeaveGame();
}

bool SysPlatform::IsDebug() {
  return AppInfo::IsDebug();
}

bool SysPlatform::isLogin() {
  // Without the service a player always counts as logged in; with it, a non-empty Uuid is
  // required.
  return !IsUsingSDK() || !Singleton<SDKData>::Ref().Uuid.empty();
}

std::string SysPlatform::GetUuid() {
  // Without the service the result is empty, even if Uuid holds a typed name.
  return IsUsingSDK() ? Singleton<SDKData>::Ref().Uuid : std::string();
}

void SysPlatform::HideDebugCompent(engine::Object* object) {
  if (object) object->SetActive(IsDebug());
}

namespace {

std::string RecorderKey() {
  // Keeps the choice per account: user 42 has "42PlayerRecorderData". The user id must be known
  // before reading or saving.
  return std::to_string(Singleton<PlayerModel>::Ref().AccountInfo.userId) + "PlayerRecorderData";
}

}  // namespace

GameRecorderManager& GameRecorderManager::Instance() {
  static GameRecorderManager recorder;
  return recorder;
}

int GameRecorderManager::GetPlayerRecorderData() const {
  return engine::Settings::GetInt(RecorderKey());
}

void GameRecorderManager::SavePlayerRecorderData(int sign) {
  engine::Settings::SetInt(RecorderKey(), sign);
  engine::Settings::Save();
}

}  // namespace Game
