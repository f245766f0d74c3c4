/*
 * Plays music, effects, loops and voices through six sound sources on one persistent object, and
 * turns down the FmodComponent's background music while a voice speaks. Most static calls go
 * through g_audio to the member methods and never create the manager, so Instance, Create or an
 * Awake must have set it first. PlayEffect, FadeBackgroundMusic and UnPauseBackMusicSource go
 * straight to the FmodComponent instead. The end of a clip is not observed: a named Invoke as long
 * as the clip stands for it, and stopping a channel cancels that name together with its callback.
 */
#include "foundation/audio_mgr.h"

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "engine/services/settings.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/fmod_component.h"
#include "foundation/tables.h"

namespace Game {

DESCRIBED(AudioMgr)

namespace {

constexpr float kFadeSeconds = 0.4f;
constexpr float kMusicInSeconds = 0.6f;

// Each channel's wait has its own name, so cancelling one leaves the callbacks of the others
// pending.
constexpr std::string_view kMusicWait = "music";
constexpr std::string_view kEffectWait = "effect";
constexpr std::string_view kVocalWait = "vocal";
constexpr std::string_view kVocal2Wait = "vocal 2";

constexpr std::string_view kNoEffect = "没有找到音效片段:";

engine::Ref<AudioMgr> g_audio;
bool g_quitting = false;

// Starts from the volume the source has at the moment, so a fade begun halfway through another
// makes no jump. The tween is returned for the caller to add an id or a completion.
engine::Tween VolumeTo(const engine::Ref<engine::SoundSource>& source, float volume, float seconds) {
  return engine::ValueTo(
      *source, [source] { return source->Volume(); }, [source](float value) { source->SetVolume(value); },
      volume, seconds);
}

void Answer(const engine::Owner& owner, const AudioMgr::Action& callback) {
  if (callback && !owner.Died()) callback();
}

}  // namespace

// --- life

AudioMgr* AudioMgr::Instance() {
  // A manager already in the world is taken before a new one is made. While the program is ending
  // none is made, so callers must expect null.
  if (!g_audio) g_audio = engine::World::Get().FindComponent<AudioMgr>();
  if (!g_audio && !g_quitting) Create();
  return g_audio.Get();
}

AudioMgr* AudioMgr::Create() {
  engine::LogUsual("AudioMgr Create");
  g_quitting = false;
  engine::Object& object = engine::Object::Create("AudioMgr");
  object.Persist();
  const engine::Ref<AudioMgr> made = object.Add<AudioMgr>();
  // Covers the case that Awake has not registered the new manager yet. If an older one exists, the
  // new one destroys itself in Awake, which is why g_audio is returned and not `made`.
  if (!g_audio) g_audio = made;
  return g_audio.Get();
}

void AudioMgr::Awake() {
  // A second manager removes its whole object before it adds any sources, so g_audio and the
  // sounds of the first stay untouched.
  if (g_audio && !(g_audio == this)) {
    Object().Destroy();
    return;
  }
  g_audio = this;
  const auto add = [&](Source& source, bool loop, float volume) {
    source = Object().Add<engine::SoundSource>();
    source->loop = loop;
    source->SetVolume(volume);
  };
  add(backMusicSource_, true, MusicVolume());
  add(effectMusicSource_, false, EffectVolmue());
  add(effectLoopSource_, true, EffectVolmue());
  add(effectLoopSource2_, true, EffectVolmue());
  add(storySource_, false, EffectVolmue());
  add(storySource2_, false, EffectVolmue());
}

void AudioMgr::OnApplicationQuit() {
  // From here on music, effects, loops and voices refuse to start, and Instance makes no new
  // manager. Only Create clears the flag.
  g_quitting = true;
}

// --- volumes

float AudioMgr::MusicVolume() const {
  return engine::Settings::GetFloat(MusicSwitchKey, 1);
}
void AudioMgr::SetMusicVolume(float volume) {
  if (backMusicSource_) backMusicSource_->SetVolume(volume);
  engine::Settings::SetFloat(MusicSwitchKey, volume);
  engine::Settings::Save();
}
float AudioMgr::EffectVolmue() const {
  return engine::Settings::GetFloat(SoundEffectSwitchKey, 1);
}
void AudioMgr::SetEffectVolmue(float volume) {
  // The sources are null until Awake has added them; the volume is stored all the same, and Awake
  // reads it from there.
  for (const Source* source :
       {&effectMusicSource_, &effectLoopSource_, &effectLoopSource2_, &storySource_, &storySource2_})
    if (*source) (*source)->SetVolume(volume);
  engine::Settings::SetFloat(SoundEffectSwitchKey, volume);
  engine::Settings::Save();
}

// --- clips

engine::SoundClipPtr AudioMgr::LoadClip(std::string_view path, std::string_view complaint) const {
  auto clip = AssetBundleManager::Instance().LoadAsset<engine::SoundClip>(path);
  if (!clip) engine::LogWarning("{}{}", complaint, path);
  return clip;
}

void AudioMgr::WaitForEnd(std::string_view wait, float seconds, engine::Owner owner, Action callback) {
  // Owner and callback are copied into the wait, and the owner is checked when the time is up, so
  // one that dies during the clip is not called.
  Invoke(wait, seconds, 0, [=] { Answer(owner, callback); });
}

// A path that is not empty also proves that g_audio is set. The callers below rely on this and use
// g_audio without a check of their own.
std::string AudioMgr::GetAudioPathByName(std::string_view audioKey) {
  if (!g_audio) {
    engine::LogWarning("PlayEffect Error. AudioMgr.Instance == null");
  } else if (!Tables::Audio) {
    engine::LogWarning("PlayEffect Error. audioJsonReader == null");
  } else if (const auto sound = Tables::Audio(audioKey)) {
    return std::string(sound->audio_path);
  } else {
    engine::LogWarning("Play Music Error. audioKey:{} is not exist in table.", audioKey);
  }
  return "";
}

// --- the engine's music source

void AudioMgr::PlayMusicBase(std::string_view path, bool loop, bool restart, engine::Owner owner,
                             Action callback) {
  if (g_quitting) return;
  const std::string current = backMusicSource_->clip ? backMusicSource_->clip->name : "";
  const auto clip = AssetBundleManager::Instance().LoadAsset<engine::SoundClip>(path);
  // Asking for the clip the source already holds leaves the music and its pending wait as they are
  // and answers the new callback at once. `restart` forces it to begin again.
  if (clip && clip->name == current && !restart) {
    Answer(owner, callback);
    return;
  }
  // Without this the callback of the former piece would come in the middle of the new one.
  CancelInvoke(kMusicWait);
  if (backMusicSource_->IsPlaying()) VolumeTo(backMusicSource_, 0, kFadeSeconds);
  if (!clip) {
    engine::LogWarning("没有找到音频片段:{}", path);
    return;
  }
  backMusicSource_->clip = clip;
  backMusicSource_->loop = loop;
  backMusicSource_->Play();
  // Runs after the fade-out in every frame, so the volume follows it from where it stands.
  engine::Tween in = VolumeTo(backMusicSource_, MusicVolume(), kMusicInSeconds);
  // The wait begins only when the fade-in is complete, so the callback of a 30-second clip comes
  // about 30.6 seconds after Play.
  if (callback)
    in.OnComplete(this,
                  [=, this, seconds = clip->length] { WaitForEnd(kMusicWait, seconds, owner, callback); });
}

void AudioMgr::StopMusicBase() {
  CancelInvoke(kMusicWait);
  backMusicSource_->Stop();
}

void AudioMgr::SetBackMusicSourcePlay() {
  if (backMusicSource_ && !backMusicSource_->IsPlaying()) backMusicSource_->Play();
}

// Fades to silence, then stops. The volume is put back at the end because PlayLoop and
// SetBackMusicSourcePlay set none themselves: without it the next sound on this source would be
// silent.
void AudioMgr::FadeOut(const Source& source, float volume_after) {
  if (!source || !source->IsPlaying()) return;
  VolumeTo(source, 0, kFadeSeconds).OnComplete(source, [source, volume_after] {
    source->SetVolume(volume_after);
    source->Stop();
  });
}

void AudioMgr::FadeBackgroundMusicInternal() {
  FadeOut(backMusicSource_, MusicVolume());
}

// --- effect clips

float AudioMgr::PlayEffectBase(std::string_view path, engine::Owner owner, Action callback, bool loop,
                               bool defAudio) {
  if (g_quitting) return 0;
  // An empty path means no sound is wanted, so it gives no warning, unlike a path that fails to
  // load. Both answer the callback at once, so a sequence waiting for the sound goes on.
  const auto clip = path.empty() ? nullptr : LoadClip(path, kNoEffect);
  if (!clip) {
    Answer(owner, callback);
    return 0;
  }
  engine::SoundSource& source = *effectMusicSource_;
  // Without `defAudio` the source keeps the loop flag and volume it has.
  if (defAudio) {
    source.loop = loop;
    source.SetVolume(EffectVolmue());
  }
  // Only one-shots mix with what is playing and get a wait for their end. Otherwise the clip takes
  // over the source itself.
  if (defAudio && !loop) {
    source.PlayOneShot(clip);  // over whatever plays
    if (callback) WaitForEnd(kEffectWait, clip->length, std::move(owner), std::move(callback));
  } else {
    source.clip = clip;
    source.Play();
  }
  return clip->length;
}

void AudioMgr::StopEffectBase() {
  CancelInvoke(kEffectWait);
  if (effectMusicSource_->IsPlaying()) effectMusicSource_->Stop();
}

void AudioMgr::PlayLoop(const Source& source, std::string_view path) {
  if (g_quitting) return;
  const auto clip = LoadClip(path, kNoEffect);
  // The clip is loaded before the source is stopped, so a missing one leaves the present loop
  // running.
  if (!clip) return;
  source->Stop();
  source->loop = true;
  source->clip = clip;
  source->Play();
}

void AudioMgr::StopAll() {
  CancelInvoke(kMusicWait);
  for (const Source* source :
       {&backMusicSource_, &effectLoopSource_, &effectLoopSource2_, &storySource_, &storySource2_})
    (*source)->Stop();
}

// --- voices

void AudioMgr::TurnMusic(float volume) {
  // Voices starting and ending close together would otherwise leave two tweens pulling at the same
  // volume. The new one goes on from the volume reached so far.
  engine::KillTweens(BG_MUSIC_FADE_ANIM_ID);
  engine::ValueTo(*this, &FmodComponent::GetBGMVolume, &FmodComponent::SetBGMVolume, volume, BGMFadeTime)
      .SetId(BG_MUSIC_FADE_ANIM_ID);
}

// Replaces whatever this channel is saying. StopSpeaking drops the former callback and sends the
// music back up, so an empty or missing path leaves the music undimmed; a clip that loads turns it
// down again below.
float AudioMgr::Speak(const Source& source, std::string_view wait, std::string_view path, engine::Owner owner,
                      Action callback) {
  StopSpeaking(source, wait);
  if (g_quitting) return 0;
  const auto clip = path.empty() ? nullptr : LoadClip(path, "没有找到人声片段:");
  if (!clip) {
    Answer(owner, callback);
    return 0;
  }
  // With a stored music volume of 0.8 and the default rate of 0.3 the music sinks to 0.24.
  TurnMusic(MusicVolume() * BGMFadeRate);
  // A fade still running would go on pulling the volume to 0, and a finished one has left it
  // there, so the fade is killed first and the volume set afterwards.
  engine::KillTweens(VOCAL_FADE_ANIM_ID);
  source->SetVolume(EffectVolmue());
  source->clip = clip;
  source->Play();
  // The wait belongs to the manager and not to the caller's owner, so the music comes back up even
  // if that owner has died. Answer then checks the owner for the callback alone.
  WaitForEnd(wait, clip->length, this, [=, this] {
    TurnMusic(MusicVolume());
    Answer(owner, callback);
  });
  return clip->length;
}

void AudioMgr::StopSpeaking(const Source& source, std::string_view wait) {
  CancelInvoke(wait);
  if (source->IsPlaying()) source->Stop();
  TurnMusic(MusicVolume());
}

void AudioMgr::FadeSpeaking(const Source& source, std::string_view wait) {
  if (!source->IsPlaying()) return;
  // The cancelled wait would have turned the music up again, so TurnMusic below does it now. The
  // callback is dropped. The source is not stopped but runs on silently, and Speak restores its
  // volume.
  CancelInvoke(wait);
  engine::KillTweens(VOCAL_FADE_ANIM_ID);
  VolumeTo(source, 0, VocalFadeTime).SetId(VOCAL_FADE_ANIM_ID);
  TurnMusic(MusicVolume());
}

// --- static operations: nothing happens without the manager

void AudioMgr::PlayEffect(std::string_view audioKey) {
  FmodComponent::PlayAudioByKey(audioKey);
}

float AudioMgr::PlayEffectPath(std::string_view path, engine::Owner owner, Action callback, bool loop,
                               bool defAudio) {
  return g_audio ? g_audio->PlayEffectBase(path, std::move(owner), std::move(callback), loop, defAudio) : 0;
}

void AudioMgr::PlayEffectPathDelay(std::string_view path, float delay, engine::Owner owner, Action callback) {
  if (!g_audio) return;
  // Without a delay the effect starts within this call and not through a wait.
  if (delay <= 0) {
    PlayEffectPath(path, std::move(owner), std::move(callback));
    return;
  }
  // Each delayed effect waits under a name of its own, "delay 0", "delay 1" and so on, so several
  // can be pending side by side.
  static int number = 0;
  // The path is copied because the view may point to text that is gone when the delay ends, as the
  // local string in PlayEffectDelay is.
  g_audio->Invoke("delay " + std::to_string(number++), delay, 0,
                  [=, path = std::string(path)] { PlayEffectPath(path, owner, callback); });
}

void AudioMgr::PlayEffectDelay(std::string_view audioKey, float delay, engine::Owner owner, Action callback) {
  const std::string path = GetAudioPathByName(audioKey);
  if (!path.empty()) PlayEffectPathDelay(path, delay, std::move(owner), std::move(callback));
}

void AudioMgr::PlayMusic(std::string_view audioKey, bool loop, bool restart, engine::Owner owner,
                         Action callback) {
  const std::string path = GetAudioPathByName(audioKey);
  if (!path.empty()) g_audio->PlayMusicBase(path, loop, restart, std::move(owner), std::move(callback));
}

void AudioMgr::PlayLoopEffect(std::string_view audioKey) {
  const std::string path = GetAudioPathByName(audioKey);
  if (!path.empty()) g_audio->PlayLoopEffectBase(path);
}
void AudioMgr::PlayLoopEffect2(std::string_view audioKey) {
  const std::string path = GetAudioPathByName(audioKey);
  if (!path.empty()) g_audio->PlayLoopEffectBase2(path);
}

void AudioMgr::StopMusic() {
  if (g_audio) g_audio->StopMusicBase();
}
void AudioMgr::FadeBackgroundMusic() {
  FmodComponent::StopBGM();
}
void AudioMgr::UnPauseBackMusicSource() {
  FmodComponent::ResumeBGM();
}
void AudioMgr::StopEffect() {
  if (g_audio) g_audio->StopEffectBase();
}

bool AudioMgr::IsLoopEffectPlaying() {
  return g_audio && g_audio->LoopEffectPlaying();
}
bool AudioMgr::IsLoopEffectPlaying2() {
  return g_audio && g_audio->LoopEffectPlaying2();
}
void AudioMgr::StopLoopEffect() {
  if (g_audio) g_audio->StopLoopEffectBase();
}
void AudioMgr::StopLoopEffect2() {
  if (g_audio) g_audio->StopLoopEffectBase2();
}
void AudioMgr::StopAllLoopEffect() {
  StopLoopEffect();
  StopLoopEffect2();
}
void AudioMgr::FadeLoopEffect() {
  if (g_audio) g_audio->FadeLoopEffectBase();
}
void AudioMgr::FadeLoopEffect2() {
  if (g_audio) g_audio->FadeLoopEffectBase2();
}

float AudioMgr::PlayVocal(std::string_view path, engine::Owner owner, Action callback) {
  if (!g_audio) return 0;
  return g_audio->Speak(g_audio->storySource_, kVocalWait, path, std::move(owner), std::move(callback));
}
// Uses a second source and wait, so replacing or stopping this voice does not cut off the first
// one or cancel its callback.
float AudioMgr::PlayVocal2(std::string_view path, engine::Owner owner, Action callback) {
  if (!g_audio) return 0;
  return g_audio->Speak(g_audio->storySource2_, kVocal2Wait, path, std::move(owner), std::move(callback));
}
void AudioMgr::StopVocal() {
  if (g_audio) g_audio->StopSpeaking(g_audio->storySource_, kVocalWait);
}
void AudioMgr::StopVocal2() {
  if (g_audio) g_audio->StopSpeaking(g_audio->storySource2_, kVocal2Wait);
}
void AudioMgr::FadeVocal() {
  if (g_audio) g_audio->FadeSpeaking(g_audio->storySource_, kVocalWait);
}
void AudioMgr::FadeVocal2() {
  if (g_audio) g_audio->FadeSpeaking(g_audio->storySource2_, kVocal2Wait);
}

}  // namespace Game
