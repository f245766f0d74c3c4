#pragma once

#include <functional>
#include <map>
#include <string>

namespace Game {

/// How `--shot KEY` and `--try KEY` show a screen with something in it. Stands beside the screen:
///
///   static const ShotOf kMail("UI_MailLayer_Prefab", [] { ... fill the model ...; MailController::Show();
///   });
///
/// Somebody with some of everything has signed in by then. A screen without one opens as it is.
struct ShotOf {
  using Open = std::function<void()>;
  ShotOf(std::string key, Open open, float seconds = 1) {
    All()[std::move(key)] = {std::move(open), seconds};
  }
  /// Many at once.
  explicit ShotOf(const std::map<std::string, Open>& several, float seconds = 1) {
    for (const auto& [key, open] : several) All()[key] = {open, seconds};
  }

  /// A player of the stand-in servers has signed in (`--rich`): what he has stands in the models already, and
  /// a sample only opens its screen.
  static bool& HasServers() {
    static bool has_servers = false;
    return has_servers;
  }

  struct Sample {
    Open open;
    float seconds = 1;  // until the picture is taken
  };
  static std::map<std::string, Sample, std::less<>>& All() {
    static std::map<std::string, Sample, std::less<>> samples;
    return samples;
  }
};

}  // namespace Game
