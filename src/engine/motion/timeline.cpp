/*
 * Runs a clock over the clips found below the object and tells each clip its own time while it
 * plays. The tracks are gathered anew whenever they are needed, and the clock is shared by
 * LateUpdate, which moves it, and Stop, which sets it back and informs the clips.
 */
#include "engine/motion/timeline.h"

#include <algorithm>

#include "engine/core/world.h"

namespace engine {

DESCRIBED(TimelineClip)
DESCRIBED(TimelinePlayer)

std::vector<TimelinePlayer::Track> TimelinePlayer::Tracks() const {
  std::vector<Track> tracks;
  for (const engine::Object* object : Object().Children()) {
    Track track{object->Name(), object->GetAllBelow<TimelineClip>(true)};
    std::ranges::sort(track.clips, {}, &TimelineClip::start);
    if (!track.clips.empty()) tracks.push_back(std::move(track));
  }
  return tracks;
}

void TimelinePlayer::OnEnable() {
  if (play_on_start) Play();
}

void TimelinePlayer::Play() {
  playing_ = true;
  time_ = 0;
}

void TimelinePlayer::Stop() {
  // The state is cleared before the clips are told, so a clip that calls Stop in turn does
  // nothing.
  if (!std::exchange(playing_, false)) return;
  const float until = std::exchange(time_, 0.0f);
  for (const Track& track : Tracks())
    for (TimelineClip* clip : track.clips) clip->OnStop(until > clip->start);
}

void TimelinePlayer::LateUpdate() {
  if (!playing_) return;
  const float before = time_;
  time_ += World::Get().Time.delta;
  float end = length;
  // Held by Ref, since a clip's callback may destroy another clip; one that stops the player ends
  // the calls as well.
  std::vector<Ref<TimelineClip>> clips;
  for (const Track& track : Tracks()) clips.insert(clips.end(), track.clips.begin(), track.clips.end());
  for (const Ref<TimelineClip>& clip : clips) {
    if (!clip || !playing_) continue;
    // Without a set length the latest end of a clip decides.
    if (length <= 0) end = std::max(end, clip->start + clip->length);
    // Its last moment is played too, however long the frame was.
    if (time_ >= clip->start && before < clip->start + clip->length)
      clip->OnClip(std::min(time_ - clip->start, clip->length));
  }
  if (playing_ && time_ >= end) Stop();
}

}  // namespace engine
