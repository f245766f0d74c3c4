/*
 * Acts as a player without hands: posts input, runs frames, and looks for objects by name. All
 * time passes through Frame, which keeps the pace, runs the client once and measures its work;
 * waiting, tapping, dragging and typing are built on it. Input takes effect in the frames after it
 * is posted, so frames are run between the events. The first failure sets lost_ for good, and from
 * then on every wait ends at once with false.
 */
#include "app/visitor.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/renderer.h"
#include "engine/ui/event_system.h"
#include "engine/window/window.h"

namespace Game {

namespace {

constexpr float kWholeFrame = 1 / 60.f, kShortFrame = 1 / 240.f, kLongFrame = 0.05f;
constexpr float kHurry = 8;  // times as fast
// A step of 1/30 s with a pause of 1 ms lets the game run up to about 33 times as fast as the
// clock.
constexpr float kUnseenFrame = 1 / 30.f, kUnseenPause = 0.001f;
constexpr size_t kSlowest = 12;

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// What this thread has worked, in seconds: others may keep it waiting.
double Worked() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + 1e-9 * static_cast<double>(time.tv_nsec);
}

}  // namespace

// drawing_ holds a point in time after Layout and a duration after Draw.
Visitor::Visitor(Client& client) : client_(client), draws_(engine::Renderer::Get()) {
  // The window draws between these two.
  client.world.AddSystem(engine::Phase::Layout, engine::Owner(this), [this] { drawing_ = Worked(); });
  client.world.AddSystem(engine::Phase::Draw, engine::Owner(this),
                         [this] { drawing_ = Worked() - drawing_; });
}

engine::Object* Visitor::Find(std::string_view name) {
  return engine::World::Get().Find(name);
}

// A rectangle from (-50, -20) of size (100, 40) gives (0, 0) for a share of one half. Without a
// canvas that has a camera, the main camera counts.
engine::Vec2 Visitor::PlaceOf(const engine::Object& widget, engine::Vec2 share) {
  const auto* canvas = widget.GetAbove<engine::Canvas>();
  const engine::Camera* camera = canvas ? canvas->SeenBy() : nullptr;
  if (!camera) camera = engine::Camera::Main();
  const engine::Rect rect = widget.LocalRect();
  return engine::Vec2(
      camera->WorldToScreen(widget.LocalToWorld(engine::Vec3(rect.min + rect.size * share, 0))));
}

void Visitor::Hurry(bool hurry) {
  hurries_ = hurry;
  engine::Pace().draws = !hurry;
}

void Visitor::Frame() {
  const float frame = !draws_ ? (rushes ? 0 : kUnseenPause) : hurries_ ? kShortFrame : kWholeFrame;
  // Sleeps only for what is left of the frame; one that is late already starts at once.
  if (const double early = last_ + frame - Now(); early > 0)
    std::this_thread::sleep_for(std::chrono::duration<double>(early));
  const double now = Now();
  // When drawing, a frame that comes 200 ms late counts as 50 ms, so the game never leaps. When
  // nothing is drawn the step is fixed, whatever the clock says.
  const float passed = draws_   ? std::clamp(static_cast<float>(now - last_), frame, kLongFrame)
                       : rushes ? kLongFrame
                                : kUnseenFrame;
  last_ = now;
  float& scale = client_.world.Time.scale;  // the game has its own wishes, too
  // Only a scale of 1 is replaced, so a pause or slow motion of the game stays as it is. Below it
  // goes back to 1 only if it is still kHurry, which keeps a change the game made in this frame.
  if (hurries_ && draws_ && scale == 1) scale = kHurry;
  const std::string scene = client_.world.SceneName();
  const double before = Worked();
  if (!client_.Frame(passed)) GetLost("The game was closed");
  if (const auto wall = static_cast<float>(1000 * (Now() - now)); wall > longest_.milliseconds)
    longest_ = {wall, where};
  // Processor time of this thread without the part between Layout and Draw, so sleeping and
  // drawing do not count.
  const double worked = Worked() - before - drawing_;
  // A frame without a scene, or in which the scene changed, is marked as hidden.
  const bool hidden = scene.empty() || scene != client_.world.SceneName();
  Remember(static_cast<float>(1000 * worked), hidden);
  if (scale == kHurry) scale = 1;
}

void Visitor::Remember(float milliseconds, bool hidden) {
  // The list is sorted with the slowest first and holds twelve. When it is full, a frame that only
  // equals the last one is dropped.
  if (slowest_.size() == kSlowest && milliseconds <= slowest_.back().milliseconds) return;
  if (slowest_.size() == kSlowest) slowest_.pop_back();
  // Goes in before the first smaller one: into 30, 20, 10 a new 20 comes after the old 20.
  const auto place =
      std::ranges::find_if(slowest_, [&](const Work& other) { return other.milliseconds < milliseconds; });
  slowest_.insert(place, {milliseconds, hidden ? where + ", behind the curtain" : where});
}

void Visitor::Watch(float seconds) {
  // A reference, so that the loop sees the time move on with each frame.
  const double& now = client_.world.Time.now;
  for (const double end = now + seconds; now < end && !lost_;) Frame();
}

void Visitor::GetLost(std::string_view why) {
  // Only the first reason is logged; what fails afterwards follows from it.
  if (!lost_) engine::LogError("{}", why);
  lost_ = true;
}

bool Visitor::WaitUntil(std::string_view what, const std::function<bool()>& is_so, float seconds) {
  // By the game's clock, too: on a busy machine seconds pass in which it hardly gets on.
  const double& lived = client_.world.Time.real_now;
  // Asks before the first frame, so what is already so costs no time. It gives up only when the
  // wait is over by both clocks.
  for (const double end = Now() + seconds, later = lived + seconds; !lost_ && !is_so();) {
    Frame();
    if (Now() >= end && lived >= later) GetLost(fmt::format("In vain did the visitor wait for {}", what));
  }
  return !lost_;
}

bool Visitor::WaitFor(std::string_view name, float seconds) {
  return WaitUntil(name, [&] { return Find(name) != nullptr; }, seconds);
}

void Visitor::Post(engine::InputEvent::Kind kind, engine::Vec2 screen) {
  engine::Input::Get().Post({.kind = kind, .position = screen});
  Frame();
}

void Visitor::TapAt(engine::Vec2 screen) {
  using Kind = engine::InputEvent::Kind;
  // Press and release are two frames apart, so that the game sees the finger down in between.
  for (const Kind kind : {Kind::Press, Kind::Release}) {
    Post(kind, screen);
    Frame();
  }
}

void Visitor::Drag(engine::Vec2 from, engine::Vec2 to, const std::function<void()>& held) {
  using Kind = engine::InputEvent::Kind;
  constexpr int kSteps = 12;
  Post(Kind::Move, from);
  Post(Kind::Press, from);
  // Twelve equal moves, the last of them at `to`. `held` runs there, while the finger is still
  // down.
  for (int step = 1; step <= kSteps; ++step)
    Post(Kind::Move, from + (to - from) * (static_cast<float>(step) / kSteps));
  if (held) held();
  Post(Kind::Release, to);
  Frame();
}

bool Visitor::Tap(std::string_view name) {
  if (!WaitFor(name)) return false;
  Watch(0.25f);  // nobody is faster, and screens move while they open
  // Being there is not enough: something may still lie over the widget, or it may be on its way.
  const auto is_heard = [&] {
    const engine::Object* widget = Find(name);
    return widget && engine::EventSystem::Get().Hears(PlaceOf(*widget));
  };
  if (!WaitUntil(name, is_heard)) return false;
  // Its place is worked out anew, since it may have moved. No frame has passed since it was last
  // found, so it is still there.
  TapAt(PlaceOf(*Find(name)));
  return true;
}

bool Visitor::Type(std::string_view field, const std::string& text) {
  if (!Tap(field)) return false;
  // Selects what stands in the field, so that the text replaces it instead of joining it.
  engine::Input::Get().Tap(engine::Key::SelectAll);
  Frame();
  engine::Input::Get().Type(text);
  Frame();
  return true;
}

}  // namespace Game
