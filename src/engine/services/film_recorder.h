#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "engine/core/ref.h"

namespace engine {

/// Films the game: what is drawn and what sounds, written by the system's `ffmpeg`. The game never waits for
/// it. When the writer is slow, the film shows a picture longer; it stays in time with its sound.
class FilmRecorder : public Tracked {
 public:
  struct Settings {
    std::filesystem::path file;      // an .mp4; it appears once the film is complete
    int width = 1040, height = 480;  // even numbers; another shape of the window gets bars
    int bit_rate = 2'560'000;        // of the pictures, in a second
    int rate = 30;                   // pictures a second
  };
  /// Whether the system has what it needs.
  static bool Available();

  /// Films the world that now lives, from its next frame on; none when that is not possible (logged). `lost`
  /// is called when the writer ends by itself, as on a full disk.
  static std::unique_ptr<FilmRecorder> Start(const Settings& settings, std::function<void()> lost);
  /// Gives up a film that is not complete: its file never appears.
  ~FilmRecorder();

  /// What happens meanwhile is left out.
  void SetPaused(bool paused);
  /// Ends the film here. `done` is told in a later frame whether the file is complete.
  void Finish(std::function<void(bool complete)> done);
  /// Stays until a finished film is complete, for some seconds at most: the program is being left. `done` is
  /// not told any more.
  void WaitForEnd();

 private:
  struct Film;
  FilmRecorder() = default;
  void Step();
  std::unique_ptr<Film> film_;
};

}  // namespace engine
