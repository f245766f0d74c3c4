/*
 * Plays a component's clips as voices of the mixer and keeps each voice with its own volume, so
 * that SetVolume can scale what already plays.
 */
#include "engine/sound/mixer.h"

namespace engine {

uint64_t SoundSource::PlayClip(const SoundClipPtr& sound, bool loops, float volume) {
  Mixer& mixer = Mixer::Get();
  // Ended voices are dropped before each new one, or one-shots would pile up in the list.
  std::erase_if(playing_, [&](const Playing& each) { return !mixer.IsPlaying(each.voice); });
  if (!sound || !Running()) return 0;
  playing_.push_back({mixer.Play(sound, loops, volume_ * volume), volume});
  return playing_.back().voice;
}

void SoundSource::Play() {
  // Only the clip's own voice is cut off; one-shots play on.
  Mixer::Get().Stop(clip_voice_);
  clip_voice_ = PlayClip(clip, loop, 1);
}

void SoundSource::PlayOneShot(const SoundClipPtr& sound, float volume) {
  PlayClip(sound, false, volume);
}

void SoundSource::SetVolume(float volume) {
  volume_ = volume;
  for (const Playing& each : playing_) Mixer::Get().SetVolume(each.voice, volume_ * each.volume);
}

void SoundSource::Stop() {
  for (const Playing& each : playing_) Mixer::Get().Stop(each.voice);
  playing_.clear();
}

bool SoundSource::IsPlaying() const {
  for (const Playing& each : playing_)
    if (Mixer::Get().IsPlaying(each.voice)) return true;
  return false;
}

}  // namespace engine
