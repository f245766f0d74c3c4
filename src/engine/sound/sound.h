#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/component.h"

namespace engine {

/// A decoded sound. Shared; plays any number of times at once.
struct SoundClip {
  std::string name;              // stem of its file
  float length = 0;              // seconds
  std::vector<int16_t> samples;  // 44100 Hz, left and right
};
using SoundClipPtr = std::shared_ptr<const SoundClip>;

/// From the bytes of a WAV or OGG file; none and a log line when they cannot be read.
SoundClipPtr DecodeSound(std::string name, std::string_view bytes);

/// Plays one clip at a time, and any number of short ones over it. Silent while its object is inactive:
/// disabling stops it. Timing follows real time by the frame clock, with or without a sound device.
class SoundSource : public Component {
 public:
  SoundClipPtr clip;
  bool loop = false;

  float Volume() const { return volume_; }
  void SetVolume(float volume);
  void Play();  // from the beginning
  void Stop();
  bool IsPlaying() const;
  void PlayOneShot(const SoundClipPtr& sound, float volume = 1);

  void OnDisable() override { Stop(); }

  DESCRIBE(SoundSource, Component, FIELDS(loop))

 private:
  float volume_ = 1;
  int voice_ = -1;
};

/// Sounds by name, as a sound designer lays them out: banks of events that play into buses.
///
/// A bank is a text, one event a line, '#' begins a comment:
///   bus:/Master/Sfx                                           events below play into this bus
///   event:/UI/Click  click_1 click_2  volume=0.8              one of the clips, never the same twice in a
///   row event:/Music/Lobby  lobby  loop fade=1.5 bus:/Master/Music event:/Battle/Hit  hit  pitch=0.95..1.05
///   volume(Power)=0.4..1   a parameter from 0 to 1 sets the volume
class SoundEvent {
 public:
  enum class Stop { FadeOut, Immediate };
  enum class State { Playing, Stopped };

  SoundEvent() = default;
  /// Not valid, with a log line, when no loaded bank has the event.
  static SoundEvent Create(std::string_view path);

  bool IsValid() const;  // until released
  bool Start();          // from the beginning; the calls answer false on an invalid one
  bool StopNow(Stop mode);
  /// Invalid from now on. What still plays ends by itself, a loop at once.
  void Release();
  bool SetPaused(bool paused);
  State PlaybackState() const;  // a fading one still plays; stopped before Start
  bool SetVolume(float volume);
  bool SetParameter(std::string_view name, float value);
  bool SetPosition(Vec3 position);  // heard from the main camera; x turns it left and right

 private:
  friend class SoundMixer;
  uint64_t key_ = 0;
};

namespace Sound {

/// Harmless when the bank is loaded already. False and a log line when the text cannot be read.
bool LoadBank(std::string_view name, std::string_view text);
/// Stops and invalidates its events.
void UnloadBank(std::string_view name);

/// Finds clips that banks name; set once by the game. A missing one is a warning, and silent.
void SetClipSource(std::function<SoundClipPtr(std::string_view name)> source);

/// "bus:/Master", "bus:/Master/Music": a bus is as loud as itself times those above it.
float BusVolume(std::string_view path);
void SetBusVolume(std::string_view path, float volume);

}  // namespace Sound

}  // namespace engine
