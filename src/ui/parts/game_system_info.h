#pragma once

#include <string_view>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// Battery and connection in the corner of the battle.
class GameSystemInfo : public engine::Component {
 public:
  int BatteryFrequency = 5;  // seconds of game time between two looks at the battery

  /// The signs' resource keys: for a charge from 0 to 1, for a round trip in milliseconds.
  static std::string_view BatterySign(float level);
  static std::string_view WifiSign(int ping);

  void Start() override;
  void Update() override;

 private:
  void ShowBattery();

  engine::Ref<engine::Object> BatteryBody;  // the bar that the charge fills
  engine::Ref<engine::Image> ImgBattery, ImgWifi;
  engine::Ref<engine::Text> TextTime;

  engine::Vec2 batterySize_{0};
  double _BatteryCheckStartTime = 0;
  double nextLook_ = 0;  // at the connections
  bool isReachable_ = true;
  std::string_view wifiSign_;  // that is shown
  int delayTime_ = 0;          // the latest round trip in milliseconds

  DESCRIBE(GameSystemInfo, engine::Component, FIELDS(BatteryFrequency, BatteryBody, ImgBattery, ImgWifi),
           OPTIONAL(TextTime))
};

}  // namespace Game
