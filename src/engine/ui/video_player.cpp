/*
 * Turns a film's text into shots that each carry the second at which they end, and plays them by
 * exchanging the sprite of an image. Play takes its own hold on the clip and looks up the sprites
 * beforehand; Update then adds real time and moves to the shot whose end still lies ahead. While
 * playing_ is null, Update does nothing, so Stop ends the pictures by clearing it.
 */
#include "engine/ui/video_player.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {

DESCRIBED(VideoPlayer)

VideoClipPtr VideoClip::Parse(std::string_view text, std::string name) {
  constexpr float kMostRate = 120, kMostSeconds = 3600;
  auto clip = std::make_shared<VideoClip>();
  float rate = 12, end = 0;
  for (int line = 1; !text.empty(); ++line) {
    // Without a newline find gives npos, which min cuts down to what is left, so the last line
    // needs no line end.
    const size_t length = std::min(text.find('\n'), text.size());
    std::string_view rest = text.substr(0, length);
    text.remove_prefix(std::min(length + 1, text.size()));
    rest = rest.substr(0, rest.find('#'));
    const auto next = [&rest] {
      rest.remove_prefix(std::min(rest.find_first_not_of(" \t\r"), rest.size()));
      const std::string_view word = rest.substr(0, rest.find_first_of(" \t\r"));
      rest.remove_prefix(word.size());
      return word;
    };
    const std::string_view kind = next(), value = next(), times = next();
    double number = 1;
    bool good = kind.empty() || (!value.empty() && next().empty());
    if (kind == "rate") {
      good = good && times.empty() && ParseText(value, number) && number > 0 && number <= kMostRate;
      if (good) rate = static_cast<float>(number);
    } else if (kind == "sound") {
      good = good && times.empty();
      if (good) clip->sound = value;
    } else if (kind == "picture") {
      good = good && (times.empty() || ParseText(times, number)) && number > 0 &&
             end + number / rate <= kMostSeconds;
      // Each end builds on the one before: at rate 12, a picture alone and then one with 24 end
      // after 1/12 and 25/12 seconds. A later rate leaves them as they are.
      if (good) clip->shots.push_back({end += static_cast<float>(number) / rate, std::string(value)});
    } else {
      good = kind.empty();
    }
    if (!good) LogError("{}:{}: not a line of a film", name, line);
  }
  if (clip->shots.empty()) {
    LogError("{}: a film without pictures", name);
    return nullptr;
  }
  clip->name = std::move(name);
  return clip;
}

void VideoPlayer::Play() {
  Stop();
  if (!clip || !Running()) return;
  playing_ = clip;
  time_ = 0;
  shot_ = 0;
  pictures_.clear();
  if (screen)
    for (const VideoClip::Shot& shot : clip->shots) pictures_.push_back(FindSprite(shot.picture));
  Show();
  if (!clip->sound.empty()) {
    sound_ = &Object().GetOrAdd<SoundSource>();
    sound_->clip = Sound::FindClip(clip->sound);
    sound_->SetVolume(volume_);
    sound_->Play();
  }
  OnPrepared();
}

void VideoPlayer::Stop() {
  if (playing_ && sound_) sound_->Stop();
  playing_ = nullptr;
  pictures_.clear();
}

void VideoPlayer::SetVolume(float volume) {
  volume_ = volume;
  if (sound_) sound_->SetVolume(volume);
}

void VideoPlayer::Update() {
  if (!playing_) return;
  time_ += World::Get().Time.real_delta;
  const size_t before = shot_;
  while (shot_ < playing_->shots.size() && playing_->shots[shot_].until <= time_) ++shot_;
  if (shot_ == playing_->shots.size()) {
    // Stops first, so that a listener of OnEnded can call Play again without its new film being
    // cut off.
    Stop();
    OnEnded();
  } else if (shot_ != before) {
    Show();
  }
}

void VideoPlayer::Show() {
  // A missing sprite leaves the former picture standing.
  if (screen && shot_ < pictures_.size() && pictures_[shot_]) screen->sprite = pictures_[shot_];
}

}  // namespace engine
