#pragma once

#include <filesystem>
#include <memory>
#include <string>

#include "publisher/activity.h"
#include "publisher/stand_in_publisher.h"

namespace engine {
class FilmRecorder;
}

namespace Game {

/// A desktop's side of the game: films through the system's recorder if there is one, asks nobody for
/// permissions, and has a stand-in for the publisher.
class DesktopActivity : public Activity {
 public:
  DesktopActivity();
  ~DesktopActivity() override;
  StandInPublisher publisher;

 protected:
  engine::Value OnCall(std::string_view method, engine::Args arguments) override;

 private:
  void PrepareRecorder();
  void StartRecording();
  void StopRecording();
  void LoseFilm();
  void Report(const char* text) const;

  std::unique_ptr<engine::FilmRecorder> film_;
  std::filesystem::path film_file_;
  int width_ = 0, height_ = 0, bit_rate_ = 0, rate_ = 0;
  std::string object_, method_;  // who hears of the recorder
};

}  // namespace Game
