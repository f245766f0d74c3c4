#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/signal.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"

namespace engine {

/// A film: pictures by their names, one after the other, and one sound under them all. Its text:
///
///   rate 12             pictures a second; # begins a comment
///   sound intro_song
///   picture intro_1     shown for one picture's time
///   picture intro_2 24  for that of 24
class VideoClip {
 public:
  struct Shot {
    float until;  // seconds from the beginning
    std::string picture;
  };
  /// None when it has no pictures; every fault is logged with `name` and its line.
  static std::shared_ptr<const VideoClip> Parse(std::string_view text, std::string name);

  float Length() const { return shots.back().until; }

  std::string name;
  std::string sound;
  std::vector<Shot> shots;  // never empty
};
using VideoClipPtr = std::shared_ptr<const VideoClip>;

/// Shows a film in an image. Follows real time, as its sound does. Disabling it stops the film.
class VideoPlayer : public Component {
 public:
  VideoClipPtr clip;
  Ref<Image> screen;

  Signal<> OnPrepared;  // the first picture stands
  Signal<> OnEnded;     // by itself, not by Stop

  /// From the beginning; nothing without a clip.
  void Play();
  void Stop();
  bool IsPlaying() const { return playing_ != nullptr; }
  void SetVolume(float volume);

  void Update() override;
  void OnDisable() override { Stop(); }

  DESCRIBE(VideoPlayer, Component, FIELDS(screen, OnPrepared, OnEnded), METHODS(Play, Stop, SetVolume))

 private:
  void Show();

  VideoClipPtr playing_;
  std::vector<SpritePtr> pictures_;  // all of them are on their way from the beginning
  Ref<SoundSource> sound_;
  float volume_ = 1;
  double time_ = 0;
  size_t shot_ = 0;
};

}  // namespace engine
