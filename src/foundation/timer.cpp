#include "foundation/timer.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace Game {

namespace {

double Now() {
  return engine::World::Get().Time.now;
}

engine::Routine Count(std::shared_ptr<Timer> timer, int seconds, Timer::Action each, Timer::Action finish) {
  while (seconds > timer->setCount) {
    co_await engine::Seconds(1);
    ++timer->setCount;
    if (each) each();
  }
  if (finish) finish();
}

}  // namespace

std::shared_ptr<Timer> Timer::Start(int sec, Action each, Action finish) {
  Stop();
  setCount = 0;
  if (!TimeActiomManager::Instance) TimeActiomManager::Create();
  running_ =
      TimeActiomManager::Instance->Run(Count(shared_from_this(), sec, std::move(each), std::move(finish)));
  return shared_from_this();
}

void Timer::Stop() {
  running_.Stop();
}

std::shared_ptr<TimeAction> TimeAction::Init(float delayTime, float interval, int loop, Action onStar,
                                             std::function<void(int)> onUpdate, Action onComplete) {
  m_DelayTime = delayTime;
  m_Interval = interval;
  m_Loop = loop;
  m_OnStar = std::move(onStar);
  m_OnUpdate = std::move(onUpdate);
  m_OnComplete = std::move(onComplete);
  return shared_from_this();
}

void TimeAction::Run() {
  if (TimeActiomManager::Instance) TimeActiomManager::Instance->RegisterTimeAction(shared_from_this());
  m_CurrRunTime = Now();
  m_IsPause = false;
}

void TimeAction::Stop() {
  if (m_OnComplete) m_OnComplete();
  IsRuning = false;
  if (TimeActiomManager::Instance) TimeActiomManager::Instance->RemoveTimeAction(shared_from_this());
}

void TimeAction::Pause() {
  m_LastPauseTime = Now();
  m_IsPause = true;
}

void TimeAction::Resume() {
  m_IsPause = false;
  m_PauseTime = Now() - m_LastPauseTime;
}

void TimeAction::Step(double now) {
  if (m_IsPause) return;
  if (!IsRuning) {
    if (now <= m_CurrRunTime + m_DelayTime + m_PauseTime) return;
    m_CurrRunTime = now;
    m_PauseTime = 0;
    if (m_OnStar) m_OnStar();
    IsRuning = true;
  }
  if (now <= m_CurrRunTime + m_PauseTime) return;
  m_PauseTime = 0;
  m_CurrRunTime = now + m_Interval;
  if (m_OnUpdate) m_OnUpdate(m_Loop - m_CurrLoop);
  if (m_Loop >= 0 && ++m_CurrLoop == m_Loop) Stop();
}

void TimeActiomManager::Create() {
  engine::LogWarning("TimeActiomManager Create");
  engine::Object& object = engine::Object::Create("TimeActiomManager");
  object.Persist();
  Instance = object.Add<TimeActiomManager>();
}

void TimeActiomManager::Awake() {
  if (!Instance) Instance = this;
}

void TimeActiomManager::RegisterTimeAction(const std::shared_ptr<TimeAction>& action) {
  if (std::find(timeActions.begin(), timeActions.end(), action) == timeActions.end())
    timeActions.push_back(action);
}

void TimeActiomManager::RemoveTimeAction(const std::shared_ptr<TimeAction>& action) {
  std::erase(timeActions, action);
}

void TimeActiomManager::Update() {
  const double now = Now();
  for (size_t i = 0; i < timeActions.size(); ++i) {
    const std::shared_ptr<TimeAction> action = timeActions[i];  // it may remove itself
    action->Step(now);
  }
}

}  // namespace Game
