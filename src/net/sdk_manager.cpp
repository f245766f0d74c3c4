#include "net/sdk_manager.h"

#include "engine/window/window.h"
#include "foundation/app_info.h"
#include "foundation/singleton.h"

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
  return !IsUsingSDK() || !Singleton<SDKData>::Ref().Uuid.empty();
}

std::string SysPlatform::GetUuid() {
  return IsUsingSDK() ? Singleton<SDKData>::Ref().Uuid : std::string();
}

GameRecorderManager& GameRecorderManager::Instance() {
  static GameRecorderManager recorder;
  return recorder;
}

}  // namespace Game
