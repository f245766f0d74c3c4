#pragma once

#include <array>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace Game {

/// Battery and connection in the corner of the battle.
class GameSystemInfo : public engine::Component {
 public:
  int BatteryFrequency = 5;  // seconds of game time between two looks at the battery

  void Start() override;
  void Update() override;

 private:
  void ShowBattery(float level);
  void ShowPing(int milliseconds);

  engine::Ref<engine::Object> BatteryBody;  // the bar that the charge fills
  engine::Ref<engine::Image> ImgBattery, ImgWifi;
  engine::Ref<engine::Text> TextTime;

  engine::Vec2 _batterySize{0};
  double _BatteryCheckStartTime = 0;
  int _delayTime = 0;                                              // the latest round trip in milliseconds
  std::array<engine::SpritePtr, 3> _wifiSprites, _batterySprites;  // from good to bad

  DESCRIBE(GameSystemInfo, engine::Component, FIELDS(BatteryFrequency, BatteryBody, ImgBattery, ImgWifi),
           OPTIONAL(TextTime))
};

}  // namespace Game
