/*
 * Keeps a battery bar and a connection sign current. Start stores the bar's designed size before
 * ShowBattery first scales it. Update then reads the battery and the reachability at intervals,
 * but the heartbeat's round trip each frame.
 */
#include "ui/parts/game_system_info.h"

#include <utility>

#include "engine/core/world.h"
#include "engine/services/device.h"
#include "foundation/constant.h"
#include "net/update_heartbeat.h"

namespace Game {

DESCRIBED(GameSystemInfo)

namespace {

constexpr int kNoAnswer = 999;  // milliseconds

}  // namespace

std::string_view GameSystemInfo::BatterySign(float level) {
  return level > 0.2f   ? Constant::IMG_Battery_0
         : level > 0.1f ? Constant::IMG_Battery_1
                        : Constant::IMG_Battery_2;
}

std::string_view GameSystemInfo::WifiSign(int ping) {
  return ping < 151 ? Constant::IMG_WIFI_2 : ping < 351 ? Constant::IMG_WIFI_1 : Constant::IMG_WIFI_0;
}

void GameSystemInfo::Start() {
  if (TextTime) TextTime->Object().SetActive(false);
  batterySize_ = BatteryBody->Size();
  ShowBattery();
}

void GameSystemInfo::Update() {
  const double now = engine::World::Get().Time.now;
  if (now - _BatteryCheckStartTime >= BatteryFrequency) {
    _BatteryCheckStartTime = now;
    ShowBattery();
  }
  delayTime_ = static_cast<int>(UpdateHeartbeat::PingTime * 1000);
  if (now >= nextLook_) {  // the system lists all its connections for this
    isReachable_ = engine::Device::Reachable();
    nextLook_ = now + 1;
  }
  // No connection or a negative time counts as 999, which is above the limit of 351 and so gives
  // the weakest sign.
  const std::string_view sign = WifiSign(isReachable_ && delayTime_ >= 0 ? delayTime_ : kNoAnswer);
  // The sprite is looked up only when the key has changed.
  if (std::exchange(wifiSign_, sign) != sign) ImgWifi->sprite = engine::FindSprite(sign);
}

void GameSystemInfo::ShowBattery() {
  const float level = engine::Device::BatteryLevel();
  // Written as a negation so that NaN is turned away too, as well as negative levels.
  if (!(level >= 0)) return;  // the device cannot tell
  ImgBattery->sprite = engine::FindSprite(BatterySign(level));
  // Scales the stored size, not the present one, or the bar would shrink further with each look.
  BatteryBody->SetSize({level * batterySize_.x, batterySize_.y});
}

}  // namespace Game
