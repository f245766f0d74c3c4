#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "publisher/activity.h"

namespace Game {

/// A device that writes down what the game asks of it, and answers what the test wants.
class DeviceCalls : public Activity {
 public:
  /// In place of this device's own, until the test ends.
  static std::shared_ptr<DeviceCalls> Use() {
    auto device = std::make_shared<DeviceCalls>();
    Activity::Use(device);
    return device;
  }

  std::map<std::string, engine::Value, std::less<>> answers;
  /// "method|argument|argument", one a line, since the last time.
  std::string Take() { return std::exchange(calls_, {}); }

 protected:
  engine::Value OnCall(std::string_view method, engine::Args arguments) override {
    calls_ += method;
    for (const engine::Value& argument : arguments) calls_ += "|" + argument.ToText();
    calls_ += "\n";
    const auto answer = answers.find(method);
    return answer == answers.end() ? engine::Value() : answer->second;
  }

 private:
  std::string calls_;
};

}  // namespace Game
