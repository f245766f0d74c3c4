#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/ui/text.h"
#include "foundation/debug_model.h"

namespace Game {

/// Shows the frame rate on the text of its object, twice a second, while testers want it.
class AvgFPSCounter : public engine::Component {
 public:
  // A rolling average, which the display does not use.
  int MaxFrameInCalculation = 200;
  int AvgFPS = 0;
  void InitFPS();
  void InitFPS(int NewMaxFrameInCalculation);
  void UpdateFPS(int FrameUsingMSTime);

  void Start() override;
  void Update() override;
  void OnShowFPSChange();

 private:
  static constexpr float fpsMeasurePeriod = 0.5f;

  engine::Ref<engine::Text> text_;
  int fpsAccumulator_ = 0;
  double fpsNextPeriod_ = 0;  // real time
  int currentFps_ = 0;

  std::vector<int> UsingTimeInFrame;  // milliseconds
  int TotalTime = 0;
  int CalCount = 0;
  bool HasFullList = false;

  DESCRIBE(AvgFPSCounter, engine::Component, FIELDS(MaxFrameInCalculation),
           EVENTS(OnShowFPSChange, DebugModel::ShowFPSChange))
};

}  // namespace Game
