/*
 * Decodes sounds and plays them through SDL_mixer. Voices are counted on the world's clock, and
 * the device's channels only make them heard, so a voice without a channel still runs and ends on
 * time. A clip may arrive with a length but no samples; its voice then waits, and Step starts it
 * once they are there. The device belongs to the process and outlives each mixer, while a mixer
 * belongs to the world's list of systems.
 */
#include "engine/sound/mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/sound/ogg_file.h"

namespace engine {

namespace {

// Samples are taken as interleaved stereo at this rate, so 88200 of them last one second.
constexpr int kRate = 44100;
constexpr int kChannels = 48;

/// The device of the whole process, opened when the first sound is read or played.
class SoundDevice {
 public:
  static SoundDevice& Get() {
    static SoundDevice device;
    return device;
  }

  bool SetListener(std::function<void(std::span<const int16_t>)> listener) {
    // The listener runs on the audio thread, so it is unhooked before it is replaced.
    Mix_SetPostMix(nullptr, nullptr);  // waits for a call that is under way
    listener_ = std::move(listener);
    if (listener_) Mix_SetPostMix(&Hear, this);
    // The count of times the device was opened; 0 means that there is none. The dummy driver
    // counts as well.
    return Mix_QuerySpec(nullptr, nullptr, nullptr) != 0;
  }

  int Play(const SoundClipPtr& clip, bool loop, int volume) {
    const int channel = Mix_GroupAvailable(-1);
    // The voice then stays unheard, but its clock runs.
    if (channel < 0 || clip->samples.empty()) return -1;
    Sounding& place = sounding_[channel];
    // The channel is free, so nobody reads the old chunk any more. A chunk made by QuickLoad does
    // not own its samples, and freeing it leaves the clip alone.
    if (place.chunk) Mix_FreeChunk(place.chunk);
    place.clip = clip;  // the device reads its samples until the channel has ended
    auto* bytes = reinterpret_cast<Uint8*>(const_cast<int16_t*>(clip->samples.data()));
    place.chunk = Mix_QuickLoad_RAW(bytes, static_cast<Uint32>(clip->samples.size() * sizeof(int16_t)));
    Mix_Volume(channel, volume);
    return Mix_PlayChannel(channel, place.chunk, loop ? -1 : 0);
  }

 private:
  SoundDevice() {
    if (Open()) return;
    LogWarning("No sound device: {}", SDL_GetError());
    // The driver is chosen when the subsystem starts, so it is shut down before the variable is
    // set. Without any open device SDL_mixer could not decode either.
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    if (!Open()) LogError("Sound cannot be read: {}", SDL_GetError());
  }
  ~SoundDevice() { Mix_CloseAudio(); }

  static bool Open() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
    // The 0 allows no changes: SDL converts for the hardware, and the mixer keeps the very format
    // that the clips have.
    if (Mix_OpenAudioDevice(kRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) != 0) return false;
    Mix_AllocateChannels(kChannels);
    return true;
  }

  static void Hear(void* self, Uint8* bytes, int count) {
    const auto* samples = reinterpret_cast<const int16_t*>(bytes);
    // The count is in bytes: 4096 of them are 2048 samples, or 1024 for each side.
    static_cast<SoundDevice*>(self)->listener_({samples, static_cast<size_t>(count) / sizeof(int16_t)});
  }

  std::function<void(std::span<const int16_t>)> listener_;
  // One for each channel, by the same index. It keeps its clip after the sound has ended, until
  // the channel is used again.
  struct Sounding {
    SoundClipPtr clip;
    Mix_Chunk* chunk = nullptr;
  };
  std::array<Sounding, kChannels> sounding_;
};

int DeviceVolume(float volume) {
  // 0.5 becomes 64 of 128. The clamp matters below zero too, where Mix_Volume would only report
  // the volume.
  return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
}

}  // namespace

bool Sound::SetListener(std::function<void(std::span<const int16_t>)> listener) {
  return SoundDevice::Get().SetListener(std::move(listener));
}

std::shared_ptr<SoundClip> DecodeSound(std::string name, std::string_view bytes) {
  auto clip = std::make_shared<SoundClip>();
  // Empty for anything but stereo Ogg Vorbis at 44100; the rest goes through SDL_mixer, which
  // converts it.
  clip->samples = DecodeOgg(bytes);
  if (clip->samples.empty()) {
    SoundDevice::Get();  // decodes into its own format
    // Closed by us: the decoder forgets to when it cannot read it.
    const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> stream(
        SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), SDL_RWclose);
    const std::unique_ptr<Mix_Chunk, void (*)(Mix_Chunk*)> chunk(
        stream ? Mix_LoadWAV_RW(stream.get(), 0) : nullptr, Mix_FreeChunk);
    if (chunk) {
      // alen is in bytes. The samples are copied because the chunk is freed at the end of this
      // block.
      clip->samples.resize(chunk->alen / sizeof(int16_t));
      std::memcpy(clip->samples.data(), chunk->abuf, clip->samples.size() * sizeof(int16_t));
    }
  }
  if (clip->samples.empty()) {
    LogError("Sound {} cannot be read: {}", name, SDL_GetError());
    return nullptr;
  }
  clip->name = std::move(name);
  clip->length = static_cast<float>(clip->samples.size() / 2) / kRate;
  return clip;
}

// Gives a clip without samples, its length read from the first and last bytes of the file; voices
// of such a clip wait until the samples are filled in.
std::shared_ptr<SoundClip> DescribeSound(std::string name, std::string_view start, std::string_view end) {
  const size_t length = OggLength(start, end);
  if (!length) return nullptr;
  auto clip = std::make_shared<SoundClip>();
  clip->name = std::move(name);
  clip->length = static_cast<float>(length) / kRate;
  return clip;
}

Mixer& Mixer::Get() {
  static std::weak_ptr<Mixer> living;
  std::shared_ptr<Mixer> mixer = living.lock();
  if (!mixer) {
    living = mixer = std::make_shared<Mixer>();  // lives as long as the world's list of systems
    World::Get().AddSystem(Phase::Input, {}, [mixer] { mixer->Step(); });
  }
  return *mixer;
}

// The device goes on after this mixer, so its channels have to be halted here.
Mixer::~Mixer() {
  while (!voices_.empty()) Stop(voices_.back().key);
}

uint64_t Mixer::Play(SoundClipPtr clip, bool loop, float volume, float pan) {
  if (!clip) return 0;
  const bool waits = clip->samples.empty();
  // Stored before it sounds, since Sound and SetPan find it by its key. Keys start at 1, which
  // leaves 0 for "no voice".
  voices_.push_back({next_key_, std::move(clip), 0, loop, false, -1, volume, pan, waits});
  if (!waits) Sound(voices_.back());
  return next_key_++;
}

void Mixer::Sound(Voice& voice) {
  // Four heroes who are hit at once make one sound: four of the same would only be four times as loud.
  constexpr double kAtOnce = 0.05;  // seconds
  const auto says_it = [&](const Voice& other) {
    return other.key != voice.key && other.clip == voice.clip && other.channel >= 0 &&
           other.played < kAtOnce && other.volume >= voice.volume;
  };
  // A hit 0.02 seconds after an equal one keeps channel -1 and just runs out; a louder one is
  // played. Loops are never left out, as they would stay silent for good.
  if (!voice.loop && std::ranges::any_of(voices_, says_it)) return;
  const int channel = SoundDevice::Get().Play(voice.clip, voice.loop, DeviceVolume(voice.volume));
  // Otherwise stopping the old voice would halt the new sound.
  for (Voice& other : voices_)
    if (other.channel == channel) other.channel = -1;  // that one has ended there, ahead of the clock
  voice.channel = channel;
  if (voice.pan != 0) SetPan(voice.key, voice.pan);
}

const Mixer::Voice* Mixer::Find(uint64_t key) const {
  const auto found = std::ranges::find(voices_, key, &Voice::key);
  return found == voices_.end() ? nullptr : &*found;
}

void Mixer::Stop(uint64_t key) {
  const Voice* voice = Find(key);
  if (!voice) return;
  if (voice->channel >= 0) Mix_HaltChannel(voice->channel);
  // The voice lies in the vector, so the difference of pointers is its index.
  voices_.erase(voices_.begin() + (voice - voices_.data()));
}

void Mixer::SetVolume(uint64_t key, float volume) {
  Voice* voice = Find(key);
  // Kept even without a channel, so that a waiting voice starts with it.
  if (voice) voice->volume = volume;
  if (!voice || voice->channel < 0) return;
  Mix_Volume(voice->channel, DeviceVolume(volume));
}

void Mixer::SetPan(uint64_t key, float pan) {
  Voice* voice = Find(key);
  if (voice) voice->pan = pan;
  if (!voice || voice->channel < 0) return;
  const auto side = [](float away) { return static_cast<Uint8>(std::clamp(255 * (1 - away), 0.0f, 255.0f)); };
  // The far side gets quieter and the near one stays full: a pan of 0.5 gives 127 on the left and
  // 255 on the right.
  Mix_SetPanning(voice->channel, side(pan), side(-pan));
}

void Mixer::SetPaused(uint64_t key, bool paused) {
  Voice* voice = Find(key);
  if (!voice || voice->paused == paused) return;
  // Step leaves the clock of a paused voice alone, and does not start a waiting one until it goes
  // on.
  voice->paused = paused;
  if (voice->channel >= 0) paused ? Mix_Pause(voice->channel) : Mix_Resume(voice->channel);
}

void Mixer::Step() {
  const float delta = World::Get().Time.real_delta;
  for (size_t i = 0; i < voices_.size(); ++i) {
    if (!voices_[i].waits || voices_[i].paused || voices_[i].clip->samples.empty()) continue;
    Voice& voice = voices_[i];
    voice.waits = false;
    // The clock also ran while it waited. A voice without loop whose samples come later than its
    // whole length is already gone by then.
    voice.played = 0;
    Sound(voice);
  }
  // The device may be a moment behind the clock: an ended voice plays its last samples there undisturbed.
  std::erase_if(voices_, [delta](Voice& voice) {
    if (!voice.paused) voice.played += delta;
    // The small margin takes up rounding in the summed deltas, which could cost one more frame.
    return !voice.loop && voice.played >= voice.clip->length - 1e-6;
  });
}

}  // namespace engine
