#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "app/client.h"

namespace Game {

/// Plays the game by script, as a person would: waits until something is there, taps on it, types. Its frames
/// never run ahead of the real clock, on which servers answer. Every step answers false, with a line in the
/// log, once something did not come; what follows it then does nothing.
class Visitor {
 public:
  explicit Visitor(Client& client) : client_(client) {}

  /// The first active object of this name, or path from the top.
  static engine::Object* Find(std::string_view name);

  /// Lets time pass.
  void Watch(float seconds);
  bool WaitFor(std::string_view name, float seconds = 20);
  bool WaitUntil(std::string_view what, const std::function<bool()>& is_so, float seconds = 20);
  /// In the middle of an object, as soon as it is there.
  bool Tap(std::string_view name);
  bool Type(std::string_view field, const std::string& text);

  bool Lost() const { return lost_; }

 private:
  void Frame();

  Client& client_;
  double ahead_ = 0;  // seconds of the game since the first frame
  double since_ = 0;
  bool lost_ = false;
};

}  // namespace Game
