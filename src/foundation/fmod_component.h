#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/core/component.h"
#include "engine/sound/sound.h"

namespace Game {

/// The music that runs and the sounds that were started, by their serial ids. Belongs to the FmodComponent.
class FmodManager {
 public:
  using Action = std::function<void()>;
  using StopMode = engine::SoundEvent::StopMode;

  static constexpr std::string_view MusicBusPath = "bus:/Master/Music";
  static constexpr std::string_view SfxBusPath = "bus:/Master/Sfx";

  explicit FmodManager(int releaseInterval) : releaseInterval_(releaseInterval) {}

  bool LoadBanks(std::string_view assetName);
  bool UnLoadBanks(std::string_view assetName);

  void PlayBGM(std::string_view eventPath, engine::Owner owner, Action callback);
  void CheckBGMEventInstance();  // starts the current music from its beginning
  void StopBGM(bool fadeOut);
  void PauseBGM(bool pause);

  int PlayAudio(std::string_view eventPath, float volume, std::string_view parameterName, float value,
                bool is3D, engine::Vec3 position);
  engine::SoundEvent* Find(int serialId);
  bool StopAudio(int serialId, StopMode mode);
  void StopAllAudio();

  void OnUpdate();
  /// Lets go of the sounds that have ended.
  void Release();
  size_t Running() const { return currAudioEventsDic_.size(); }

 private:
  std::string currBGMAudio_;  // event path; empty until music is first played
  engine::SoundEvent BGMEvent;
  engine::Owner finish_owner_;
  Action bgFinishCallback_;  // called in every frame in which the music is found stopped
  int releaseInterval_;      // seconds
  double nextReleaseTime_ = 0;
  int serial_ = 0;
  std::unordered_map<int, engine::SoundEvent> currAudioEventsDic_;
};

/// All background music and almost all sound effects. Sounds are named by the keys of the audio table, or by
/// "bank@event" texts. One persistent object, made at start-up; without it every call does nothing.
///
///   FmodComponent::PlayBGMByKey("Login");
///   int ticking = FmodComponent::PlayAudioByKey("RoundTimer");   ... FmodComponent::StopAudio(ticking);
///
/// A serial id of 0 is a real sound; -1 means that nothing was played.
class FmodComponent : public engine::Component {
 public:
  using Action = FmodManager::Action;
  using StopMode = FmodManager::StopMode;
  static constexpr char FMOD_SPLIT_CHAR = '@';

  static FmodComponent& Create();
  /// None before start-up.
  static FmodComponent* Instance();
  /// After an update of the bundles: loads the master banks again.
  static void ReCreate();

  // Stored settings, 1 = full.
  static float BgVolume();
  static void SetBgVolume(float volume);
  static float AudioVolmue();
  static void SetAudioVolmue(float volume);
  // Of the buses, without storing it.
  static float GetBGMVolume();
  static void SetBGMVolume(float volume);
  static void SetAudioVolume(float volume);

  static bool LoadBanks(std::string_view assetName, const Action& onComplete = {});
  static bool UnLoadBanks(std::string_view assetName, const Action& onComplete = {});
  static std::string GetAudioPathByName(std::string_view audioKey);

  // --- music. `finish` is called in every frame after the music has ended, until other music plays.
  static void PlayBGMByKey(std::string_view audioKey, engine::Owner owner = {}, Action finish = {});
  static void PlayBGM(std::string_view bankAndEvent, engine::Owner owner = {}, Action finish = {});
  static void PauseBGM(bool pause);
  static void StopBGM();
  static void ResumeBGM();  // from its beginning

  // --- sounds
  static int PlayAudioByKey(std::string_view audioKey);
  static int PlayAudio(std::string_view bankAndEvent);
  static int PlayAudio(std::string_view bank, std::string_view event, float volume,
                       std::string_view parameterName = {}, float value = 0, bool is3D = true,
                       engine::Vec3 position = engine::Vec3(0));
  static void PlayAudioByKeyDelay(std::string_view audioKey, float delay);
  static void PlayAudioDelay(std::string_view bankAndEvent, float delay);
  /// Stops it after `seconds`, then calls `finish`, also when there is no such sound.
  static void PlayLoopAudioByKey(std::string_view audioKey, float seconds, engine::Owner owner = {},
                                 Action finish = {});
  static void PlayLoopAudio(std::string_view bankAndEvent, float seconds, engine::Owner owner = {},
                            Action finish = {});
  static void SetParameterForAudio(int serialId, std::string_view name, float value);
  static bool PausedAudio(int serialId, bool pause);
  static bool StopAudio(int serialId, StopMode mode = StopMode::Immediate);
  static void StopAllAudio();

  void Awake() override;
  void Start() override;
  void Update() override { fmodManager_.OnUpdate(); }
  void OnDestroy() override;

 private:
  static constexpr int releaseInterval_ = 120;
  FmodManager fmodManager_{releaseInterval_};
  int delayed_ = 0;  // numbers the waits

  void After(float seconds, Action action);

  DESCRIBE(FmodComponent, engine::Component)
};

}  // namespace Game
