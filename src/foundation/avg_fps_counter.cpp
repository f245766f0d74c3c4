#include "foundation/avg_fps_counter.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/world.h"
#include "foundation/debug_model.h"
#include "foundation/singleton.h"

namespace Game {

void AvgFPSCounter::Start() {
  m_FpsNextPeriod = engine::World::Get().Time.real_now + fpsMeasurePeriod;
  m_Text = Get<engine::Text>();
  OnShowFPSChange();
}

void AvgFPSCounter::OnShowFPSChange() {
  if (m_Text) m_Text->SetEnabled(Singleton<DebugModel>::Ref().IsShowFPS());
}

void AvgFPSCounter::Update() {
  if (!m_Text || !m_Text->Enabled()) return;
  ++m_FpsAccumulator;
  if (engine::World::Get().Time.real_now <= m_FpsNextPeriod) return;
  m_CurrentFps = static_cast<int>(static_cast<float>(m_FpsAccumulator) / fpsMeasurePeriod);
  m_FpsAccumulator = 0;
  m_FpsNextPeriod += fpsMeasurePeriod;
  m_Text->SetText(fmt::format("{}fps({}ms)", m_CurrentFps, m_CurrentFps < 1 ? 0 : 1000 / m_CurrentFps));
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
  if (HasFullList) TotalTime -= UsingTimeInFrame[CalCount];
  UsingTimeInFrame[CalCount] = FrameUsingMSTime;
  TotalTime += FrameUsingMSTime;
  HasFullList = HasFullList || CalCount + 1 >= size;
  CalCount = (CalCount + 1) % size;
  if (TotalTime != 0) AvgFPS = (HasFullList ? size : CalCount) * 1000 / TotalTime;
}

}  // namespace Game
