#include "app/visitor.h"

#include <chrono>
#include <thread>

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/graphics/camera.h"
#include "engine/window/input.h"

namespace Game {

namespace {

constexpr float kFrame = 1 / 60.f;

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

engine::Object* Visitor::Find(std::string_view name) {
  return engine::World::Get().Find(name);
}

void Visitor::Frame() {
  if (since_ == 0) since_ = Now();
  client_.Frame(kFrame);
  ahead_ += kFrame;
  if (const double early = ahead_ - (Now() - since_); early > 0)
    std::this_thread::sleep_for(std::chrono::duration<double>(early));
}

void Visitor::Watch(float seconds) {
  for (float passed = 0; passed < seconds && !lost_; passed += kFrame) Frame();
}

bool Visitor::WaitUntil(std::string_view what, const std::function<bool()>& is_so, float seconds) {
  for (const double end = Now() + seconds; !lost_ && !is_so();) {
    Frame();
    if (Now() < end) continue;
    engine::LogError("In vain did the visitor wait for {}", what);
    lost_ = true;
  }
  return !lost_;
}

bool Visitor::WaitFor(std::string_view name, float seconds) {
  return WaitUntil(
      name, [&] { return Find(name) != nullptr; }, seconds);
}

bool Visitor::Tap(std::string_view name) {
  if (!WaitFor(name)) return false;
  Watch(0.25f);  // nobody is faster, and screens move while they open
  if (!WaitFor(name)) return false;
  const engine::Object& object = *Find(name);
  const engine::Vec3 middle = object.LocalToWorld(engine::Vec3(object.LocalRect().Center(), 0));
  const engine::Vec3 on_screen = engine::Camera::Main()->WorldToScreen(middle);
  const auto post = [&](engine::InputEvent::Kind kind) {
    engine::Input::Get().Post({.kind = kind, .position = engine::Vec2(on_screen)});
    Frame();
    Frame();
  };
  post(engine::InputEvent::Kind::Press);
  post(engine::InputEvent::Kind::Release);
  return true;
}

bool Visitor::Type(std::string_view field, const std::string& text) {
  if (!Tap(field)) return false;
  engine::Input::Get().Tap(engine::Key::SelectAll);
  Frame();
  engine::Input::Get().Type(text);
  Frame();
  return true;
}

}  // namespace Game
