#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

namespace engine {

/// Something that happens during a stretch of a timeline. It stands in the template, on an object with the
/// clip's name below one with its track's name:
///
///   <TimelinePlayer name="Intro" length="2">
///     <node name="Speed"><BattleTimeScale name="slow" start="0.5" length="1" BegScale="1"
///     EndScale="0.2"/></node>
///   </TimelinePlayer>
class TimelineClip : public Component {
 public:
  float start = 0, length = 1;  // seconds
  float weight = 1;

  virtual void OnClip(float time) {}   // each frame while it plays; `time` since its start
  virtual void OnStop(bool played) {}  // the timeline ends or is stopped

  DESCRIBE(TimelineClip, Component, FIELDS(start, length, weight))
};

/// Plays the clips below its object by game time.
class TimelinePlayer : public Component {
 public:
  float length = 0;  // 0: up to the end of the last clip
  bool play_on_start = true;

  void Play();  // from the beginning
  void Stop();
  bool IsPlaying() const { return playing_; }
  float Position() const { return time_; }  // 0 when stopped

  struct Track {
    std::string name;
    std::vector<TimelineClip*> clips;  // by their start
  };
  std::vector<Track> Tracks() const;

  void OnEnable() override;
  void OnDisable() override { Stop(); }
  void LateUpdate() override;

  DESCRIBE(TimelinePlayer, Component, FIELDS(length, play_on_start))

 private:
  bool playing_ = false;
  float time_ = 0;
};

}  // namespace engine
