#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "app/client.h"
#include "engine/core/ref.h"
#include "engine/window/input.h"

namespace Game {

/// Plays the game by script, as a person would: waits until something is there, taps on it, types. Its frames
/// never run ahead of the real clock, on which servers answer; only where nothing is drawn they follow each
/// other as fast as they can. Every step answers false, with a line in the log, once something did not come;
/// what follows it then does nothing.
class Visitor : public engine::Tracked {
 public:
  explicit Visitor(Client& client);

  /// The first active object of this name, or path from the top.
  static engine::Object* Find(std::string_view name);
  /// A point of a widget, from its lower left (0, 0) to its upper right (1, 1) corner, in pixels of the
  /// screen.
  static engine::Vec2 PlaceOf(const engine::Object& widget, engine::Vec2 share = engine::Vec2(0.5f));

  /// Lets time pass, by the game's clock.
  void Watch(float seconds);
  bool WaitFor(std::string_view name, float seconds = 20);
  bool WaitUntil(std::string_view what, const std::function<bool()>& is_so, float seconds = 20);
  /// In the middle of an object, as soon as it is there.
  bool Tap(std::string_view name);
  void TapAt(engine::Vec2 screen);
  /// `held`: before the finger lets go.
  void Drag(engine::Vec2 from, engine::Vec2 to, const std::function<void()>& held = {});
  bool Type(std::string_view field, const std::string& text);

  /// While it hurries the game runs several times as fast, unseen; the real clock does not.
  void Hurry(bool hurry);
  /// Where nothing is drawn: longer frames without any pause, for those who have far to go. Downloads and
  /// other work that takes real time then last very long.
  bool rushes = false;

  bool Lost() const { return lost_; }
  void GetLost(std::string_view why);

  /// What the game itself has worked in a frame, without drawing it and without waiting, in milliseconds.
  struct Work {
    float milliseconds = 0;
    std::string where;
  };
  const std::vector<Work>& Slowest() const { return slowest_; }  // the worst first
  /// By the clock on the wall, with drawing and whatever else the frame had to wait for.
  const Work& Longest() const { return longest_; }
  std::string where;  // is named with the frames that follow

 private:
  void Frame();
  void Post(engine::InputEvent::Kind kind, engine::Vec2 screen);
  void Remember(float milliseconds, bool hidden);

  Client& client_;
  const bool draws_;
  double last_ = 0;  // when the last frame began, in seconds
  bool hurries_ = false;
  bool lost_ = false;
  double drawing_ = 0;  // of this frame, in seconds
  std::vector<Work> slowest_;
  Work longest_;
};

}  // namespace Game
