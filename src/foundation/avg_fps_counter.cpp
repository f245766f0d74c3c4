/*
 * Counts frames against marks in real time and writes the rate to the text whenever a mark has
 * passed. Separately, UpdateFPS averages frame times over a ring of slots; InitFPS must run first,
 * since the ring starts empty.
 */
#include "foundation/avg_fps_counter.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/world.h"
#include "foundation/debug_model.h"
#include "foundation/singleton.h"

namespace Game {

DESCRIBED(AvgFPSCounter)

void AvgFPSCounter::Start() {
  fpsNextPeriod_ = engine::World::Get().Time.real_now + fpsMeasurePeriod;
  text_ = Get<engine::Text>();
  OnShowFPSChange();
}

void AvgFPSCounter::OnShowFPSChange() {
  if (text_) text_->SetEnabled(Singleton<DebugModel>::Ref().IsShowFPS());
}

void AvgFPSCounter::Update() {
  if (!text_ || !text_->Enabled()) return;
  ++fpsAccumulator_;
  if (engine::World::Get().Time.real_now <= fpsNextPeriod_) return;
  // 30 frames in a period of 0.5 seconds give "60fps(16ms)".
  currentFps_ = static_cast<int>(static_cast<float>(fpsAccumulator_) / fpsMeasurePeriod);
  fpsAccumulator_ = 0;
  fpsNextPeriod_ += fpsMeasurePeriod;
  text_->SetText(fmt::format("{}fps({}ms)", currentFps_, currentFps_ < 1 ? 0 : 1000 / currentFps_));
}

void AvgFPSCounter::InitFPS() {
  UsingTimeInFrame.assign(std::max(1, MaxFrameInCalculation), 0);
  CalCount = TotalTime = 0;
  HasFullList = false;
}

void AvgFPSCounter::InitFPS(int NewMaxFrameInCalculation) {
  MaxFrameInCalculation = NewMaxFrameInCalculation;
  InitFPS();
}

void AvgFPSCounter::UpdateFPS(int FrameUsingMSTime) {
  const int size = static_cast<int>(UsingTimeInFrame.size());
  // Once the ring is full, CalCount points at the oldest time, which leaves the sum before it is
  // overwritten.
  if (HasFullList) TotalTime -= UsingTimeInFrame[CalCount];
  UsingTimeInFrame[CalCount] = FrameUsingMSTime;
  TotalTime += FrameUsingMSTime;
  HasFullList = HasFullList || CalCount + 1 >= size;
  CalCount = (CalCount + 1) % size;
  // Until then only CalCount slots count: 3 frames totalling 50 ms give 60.
  if (TotalTime != 0) AvgFPS = (HasFullList ? size : CalCount) * 1000 / TotalTime;
}

}  // namespace Game
