/*
 * Shows the battery charge as a bar width and a sprite, and the connection as one of three
 * sprites. Start has to run first, since it records the full bar size and loads the sprites that
 * later updates pick from.
 */
#include "ui/game_system_info.h"

#include "engine/core/world.h"
#include "engine/services/device.h"
#include "foundation/constant.h"
#include "net/update_heartbeat.h"

namespace Game {

namespace {

constexpr int kNoAnswer = 999;  // milliseconds

}  // namespace

void GameSystemInfo::Start() {
  if (TextTime) TextTime->Object().SetActive(false);
  _batterySize = BatteryBody->Size();
  _wifiSprites = {engine::FindSprite(Constant::IMG_WIFI_2), engine::FindSprite(Constant::IMG_WIFI_1),
                  engine::FindSprite(Constant::IMG_WIFI_0)};
  _batterySprites = {engine::FindSprite(Constant::IMG_Battery_0), engine::FindSprite(Constant::IMG_Battery_1),
                     engine::FindSprite(Constant::IMG_Battery_2)};
  ShowBattery(engine::Device::BatteryLevel());
}

void GameSystemInfo::Update() {
  const double now = engine::World::Get().Time.now;
  if (now - _BatteryCheckStartTime >= BatteryFrequency) {
    _BatteryCheckStartTime = now;
    ShowBattery(engine::Device::BatteryLevel());
  }
  _delayTime = static_cast<int>(UpdateHeartbeat::PingTime * 1000);
  // Offline or with a negative time, 999 lies past the 351 limit and picks the last sprite.
  ShowPing(engine::Device::Reachable() && _delayTime >= 0 ? _delayTime : kNoAnswer);
}

void GameSystemInfo::ShowBattery(float level) {
  // Negated so that NaN is turned away like a negative level.
  if (!(level >= 0)) return;  // the device cannot tell
  // A level of 0.15 picks sprite 1.
  ImgBattery->sprite = _batterySprites[level > 0.2f ? 0 : level > 0.1f ? 1 : 2];
  BatteryBody->SetSize({level * _batterySize.x, _batterySize.y});
}

void GameSystemInfo::ShowPing(int milliseconds) {
  ImgWifi->sprite = _wifiSprites[milliseconds < 151 ? 0 : milliseconds < 351 ? 1 : 2];
}

}  // namespace Game
