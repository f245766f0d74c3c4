#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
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
std::shared_ptr<SoundClip> DecodeSound(std::string name, std::string_view bytes);

/// The same without its samples, from the first and the last bytes of an OGG file; none when they don't tell
/// enough.
constexpr size_t kSoundStart = 44, kSoundTail = 65307;
std::shared_ptr<SoundClip> DescribeSound(std::string name, std::string_view start, std::string_view end);

/// Plays one clip, and any number of short ones over it. Disabling it stops them all. What plays and for how
/// long follows the real time of the frame clock, with or without a sound device.
class SoundSource : public Component {
 public:
  SoundClipPtr clip;
  bool loop = false;

  float Volume() const { return volume_; }
  void SetVolume(float volume);
  void Play();  // the clip, from its beginning
  void PlayOneShot(const SoundClipPtr& sound, float volume = 1);
  void Stop();
  bool IsPlaying() const;

  void OnDisable() override { Stop(); }

  DESCRIBE(SoundSource, Component, FIELDS(loop))

 private:
  struct Playing {
    uint64_t voice;
    float volume;
  };
  uint64_t PlayClip(const SoundClipPtr& sound, bool loops, float volume);
  float volume_ = 1;
  std::vector<Playing> playing_;
  uint64_t clip_voice_ = 0;
};

/// One playing of an event that a sound bank describes. A bank is a text, '#' begins a comment:
///
///   bus:/Master/Sfx                              the events below play into this bus
///   event:/UI/Click  click_1 click_2 volume=0.8  one of these clips, never the same twice in a row
///   event:/Battle/Hit  hit Power=0.4..1          the parameter Power, from 0 to 1, sets a volume in between
///   event:/Battle/Step  step pan=0.5             heard from the side where it is, here half as far
///   bus:/Master/Music
///   event:/Music/Lobby  lobby loop fade=1.5      seconds of a stop with fade-out; 0.5 unless told
class SoundEvent {
 public:
  enum class StopMode : uint8_t { FadeOut, Immediate };
  enum class State : uint8_t { Playing, Stopped };

  SoundEvent() = default;
  /// Not valid, with a log line, when no loaded bank has the event.
  static SoundEvent Create(std::string_view path);

  // These answer false, or Stopped, on an event that is not valid.
  bool IsValid() const;  // until released, or its bank unloaded
  bool Start();          // from the beginning
  bool Stop(StopMode mode);
  bool SetPaused(bool paused);
  State PlaybackState() const;  // a fading or paused one still plays
  bool SetVolume(float volume);
  bool SetParameter(std::string_view name, float value);
  bool SetPosition(Vec3 position);
  /// Not valid from now on. What still plays ends by itself, a loop at once.
  void Release();

 private:
  uint64_t key_ = 0;
};

namespace Sound {

/// Harmless when the bank is loaded already. Lines that cannot be read are logged and left out.
void LoadBank(std::string_view name, std::string_view text);
/// Stops its events.
void UnloadBank(std::string_view name);

/// Finds the clips that banks name; set once by the game. A missing one is a warning, and silent.
void SetClipSource(std::function<SoundClipPtr(std::string_view name)> source);
SoundClipPtr FindClip(std::string_view name);

/// A bus is heard as loud as itself times those above it: "bus:/Master/Music" lies below "bus:/Master".
float BusVolume(std::string_view path);
void SetBusVolume(std::string_view path, float volume);

/// Hears all that plays, as it goes to the loudspeakers: 44100 Hz, left and right. Called on the device's own
/// thread, never again once another one, or none, has been set. False without a device.
bool SetListener(std::function<void(std::span<const int16_t>)> listener);

}  // namespace Sound

}  // namespace engine
