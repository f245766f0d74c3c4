#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/component.h"
#include "engine/sound/sound.h"

namespace Game {

/// The keys of the music.
struct AudioType {
  enum class Main { BgFight, UxMain, Login, Battle01, Battle02, Battle03, MatchLoop };
};

/// Where screens, battles and scripts make sound: effects by key (played by the FmodComponent), clips and
/// voices by path. While a voice speaks the music is turned down. One persistent object; without it nothing
/// plays.
///
///   AudioMgr::PlayEffect("Button_Click");
///   float seconds = AudioMgr::PlayVocal(hero.voice, this, [this] { ShowNext(); });
///
/// Callbacks wait for the end of a clip: each channel remembers only the latest. They fall silent with their
/// owner.
class AudioMgr : public engine::Component {
 public:
  using Action = std::function<void()>;

  static constexpr std::string_view MusicSwitchKey = "MusicSwitch";
  static constexpr std::string_view SoundEffectSwitchKey = "SoundEffectSwitch";
  static constexpr std::string_view VOCAL_FADE_ANIM_ID = "AudioMgr.VocalFadeAnimID";
  static constexpr std::string_view BG_MUSIC_FADE_ANIM_ID = "AudioMgr.BGMusicFadeAnimID";

  float VocalFadeTime = 0.8f;  // seconds
  float BGMFadeTime = 0.8f;
  float BGMFadeRate = 0.3f;  // of the stored music volume, while a voice speaks

  /// Found or made on first use; none once the program is ending.
  static AudioMgr* Instance();
  static AudioMgr* Create();

  // --- by key of the audio table
  static void PlayEffect(std::string_view audioKey);
  static void PlayEffectDelay(std::string_view audioKey, float delay, engine::Owner owner = {},
                              Action callback = {});
  static void PlayMusic(std::string_view audioKey, bool loop = true, bool restart = false,
                        engine::Owner owner = {}, Action callback = {});
  static void PlayLoopEffect(std::string_view audioKey);
  static void PlayLoopEffect2(std::string_view audioKey);
  /// Of the clip; empty, with a warning, for an unknown key.
  static std::string GetAudioPathByName(std::string_view audioKey);

  // --- by path of the clip; these return its length in seconds, 0 when nothing plays
  static float PlayEffectPath(std::string_view path, engine::Owner owner = {}, Action callback = {},
                              bool loop = false, bool defAudio = true);
  static void PlayEffectPathDelay(std::string_view path, float delay, engine::Owner owner = {},
                                  Action callback = {});
  static float PlayVocal(std::string_view path, engine::Owner owner = {}, Action callback = {});
  static float PlayVocal2(std::string_view path, engine::Owner owner = {}, Action callback = {});

  static void StopMusic();
  static void FadeBackgroundMusic();     // stops the game's music at once
  static void UnPauseBackMusicSource();  // and starts it again from its beginning
  static void StopEffect();
  static bool IsLoopEffectPlaying();
  static bool IsLoopEffectPlaying2();
  static void StopLoopEffect();
  static void StopLoopEffect2();
  static void StopAllLoopEffect();
  static void FadeLoopEffect();
  static void FadeLoopEffect2();
  static void StopVocal();
  static void StopVocal2();
  static void FadeVocal();
  static void FadeVocal2();

  // --- volumes, stored at once
  float MusicVolume() const;
  void SetMusicVolume(float volume);
  float EffectVolmue() const;
  void SetEffectVolmue(float volume);

  void PlayMusicBase(std::string_view path, bool loop, bool restart, engine::Owner owner = {},
                     Action callback = {});
  void StopMusicBase();
  void SetBackMusicSourcePlay();
  void FadeBackgroundMusicInternal();
  float PlayEffectBase(std::string_view path, engine::Owner owner, Action callback, bool loop, bool defAudio);
  void StopEffectBase();
  void PlayLoopEffectBase(std::string_view path) { PlayLoop(effectLoopSource_, path); }
  void PlayLoopEffectBase2(std::string_view path) { PlayLoop(effectLoopSource2_, path); }
  bool LoopEffectPlaying() const { return effectLoopSource_ && effectLoopSource_->IsPlaying(); }
  bool LoopEffectPlaying2() const { return effectLoopSource2_ && effectLoopSource2_->IsPlaying(); }
  void StopLoopEffectBase() { effectLoopSource_->Stop(); }
  void StopLoopEffectBase2() { effectLoopSource2_->Stop(); }
  void FadeLoopEffectBase() { FadeOut(effectLoopSource_, EffectVolmue()); }
  void FadeLoopEffectBase2() { FadeOut(effectLoopSource2_, EffectVolmue()); }
  void StopAll();

  void Awake() override;
  void OnApplicationQuit() override;

 private:
  /// A voice or loop channel: its source, and the name of the wait for its end.
  using Source = engine::Ref<engine::SoundSource>;

  engine::SoundClipPtr LoadClip(std::string_view path, std::string_view complaint) const;
  void PlayLoop(const Source& source, std::string_view path);
  void FadeOut(const Source& source, float volume_after);
  float Speak(const Source& source, std::string_view wait, std::string_view path, engine::Owner owner,
              Action callback);
  void StopSpeaking(const Source& source, std::string_view wait);
  void FadeSpeaking(const Source& source, std::string_view wait);
  void TurnMusic(float volume);
  void WaitForEnd(std::string_view wait, float seconds, engine::Owner owner, Action callback);

  Source backMusicSource_, effectMusicSource_, effectLoopSource_, effectLoopSource2_, storySource_,
      storySource2_;

  DESCRIBE(AudioMgr, engine::Component, FIELDS(VocalFadeTime, BGMFadeTime, BGMFadeRate),
           METHODS(Instance, PlayEffect, PlayLoopEffect, PlayLoopEffect2, StopMusic, FadeBackgroundMusic,
                   UnPauseBackMusicSource, StopEffect, IsLoopEffectPlaying, IsLoopEffectPlaying2,
                   StopLoopEffect, StopLoopEffect2, StopAllLoopEffect, FadeLoopEffect, FadeLoopEffect2,
                   StopVocal, StopVocal2, FadeVocal, FadeVocal2, MusicVolume, SetMusicVolume, EffectVolmue,
                   SetEffectVolmue, StopMusicBase, SetBackMusicSourcePlay, FadeBackgroundMusicInternal,
                   StopEffectBase, PlayLoopEffectBase, PlayLoopEffectBase2, LoopEffectPlaying,
                   LoopEffectPlaying2, StopLoopEffectBase, StopLoopEffectBase2, FadeLoopEffectBase,
                   FadeLoopEffectBase2, StopAll))
};

}  // namespace Game
