#pragma once

#include <vector>

#include "engine/sound/sound.h"

namespace engine {

/// Everything that sounds: voices on the clock of the world that now lives, heard through the sound device if
/// there is one. A voice is known by its key; the key of one that has ended means nothing any more.
class Mixer {
 public:
  static Mixer& Get();
  ~Mixer();

  uint64_t Play(SoundClipPtr clip, bool loop, float volume, float pan = 0);
  void Stop(uint64_t voice);
  bool IsPlaying(uint64_t voice) const { return Find(voice); }
  void SetVolume(uint64_t voice, float volume);
  void SetPan(uint64_t voice, float pan);  // -1 left, 1 right
  void SetPaused(uint64_t voice, bool paused);

 private:
  struct Voice {
    uint64_t key;
    SoundClipPtr clip;
    double played = 0;  // seconds
    bool loop, paused = false;
    int channel;  // of the device; -1: this one stays unheard
    float volume, pan = 0;
    bool waits = false;  // for the samples of its clip
  };
  void Sound(Voice& voice);
  void Step();
  const Voice* Find(uint64_t key) const;
  Voice* Find(uint64_t key) { return const_cast<Voice*>(std::as_const(*this).Find(key)); }

  std::vector<Voice> voices_;
  uint64_t next_key_ = 1;
};

}  // namespace engine
