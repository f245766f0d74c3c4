#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/value.h"

namespace Game {

/// The device's side of the game, which is not part of it: the publisher's services, reports to others, the
/// screen recorder, permissions. Its methods are called by their names and answer at once; whatever takes
/// longer comes later as a message to a named object.
///
///   Activity::Current().Call("prepareRecorder");
///
/// Main thread only.
class Activity {
 public:
  virtual ~Activity() = default;
  /// This device's, unless another one has taken its place.
  static Activity& Current();
  static void Use(std::shared_ptr<Activity> activity);  // none: this device's again

  template <class... A>
  engine::Value Call(std::string_view method, const A&... arguments) {
    const engine::Value values[] = {engine::Value(arguments)..., {}};
    return OnCall(method, engine::Args(values, sizeof...(A)));
  }

  /// Between two frames, to the component with this method on the object of this name. What the method finds
  /// wrong with the text ends only the method; the text itself, which may hold tokens, is never logged.
  static void Tell(std::string object, std::string method, std::string text);

 protected:
  virtual engine::Value OnCall(std::string_view method, engine::Args arguments) = 0;
};

}  // namespace Game
