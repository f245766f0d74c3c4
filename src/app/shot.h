#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace engine {
class World;
}

namespace Game {

/// Draws one screen to a picture without opening a window: a layer or template by its key, as it looks after
/// its opening animation. Layers get arguments that show them well. False, with the reason in the log, when
/// there is no such template or nothing to draw with.
///
///   Shot("UI_Common_Alert_Dialog_Prefab", "alert.png", {.data = "build/release/data"});
struct ShotSettings {
  std::filesystem::path data;  // the packed assets; empty: where the device keeps them
  int width = 1560, height = 720;
  float seconds = 1;        // of the screen's life before the picture
  std::vector<int> frames;  // more than one picture, "out-250.png" after 250 milliseconds
  std::string language;     // "English"; empty: the device's
  /// Name of the player who signs in on the user centre that the settings name; empty: somebody made up. What
  /// a screen asks for when it opens is answered then, and the picture waits for it.
  std::string account;
};
bool Shot(const std::string& key, const std::string& picture, const ShotSettings& settings = {});

/// The same in a window, to be tried by hand. Once it has been closed, a tap opens it again.
bool Try(const std::string& key, const ShotSettings& settings = {});

/// Gives a new world all tables and the scene that a sample stands in.
void StandFor(const std::string& key, engine::World& world);

/// Shows a layer or template in the scene that runs, as its `ShotOf` says; without one as it is. False, with
/// the reason in the log, when it cannot be made.
bool OpenSample(const std::string& key);

}  // namespace Game
