/*
 * Plays one piece of music and any number of sounds at a time. The static play calls turn a key
 * into a "bank@event" text through the audio table, split it, load the bank and hand the event to
 * the FmodManager inside the component that g_fmod refers to. Music has a single slot that
 * remembers its path for restarts, while sounds sit in a map under serial ids until they are
 * stopped or swept out. The component's Update drives both that sweep and the music's finish
 * callback.
 */
#include "foundation/fmod_component.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/motion/tween.h"
#include "engine/services/settings.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/tables.h"

namespace Game {

DESCRIBED(FmodComponent)

namespace {

engine::Ref<FmodComponent> g_fmod;

/// "bank@event"; both empty when there is not exactly one '@', and the bank then fails to load.
std::pair<std::string_view, std::string_view> Split(std::string_view text) {
  // The two views point into the given text, so they hold only as long as the caller keeps it
  // alive.
  const size_t at = text.find(FmodComponent::FMOD_SPLIT_CHAR);
  if (at == text.npos || text.find(FmodComponent::FMOD_SPLIT_CHAR, at + 1) != text.npos) return {};
  return {text.substr(0, at), text.substr(at + 1)};
}

constexpr const char* kMasterBanks[] = {"Fmod_Master_strings", "Fmod_Master"};

}  // namespace

// --- FmodManager

bool FmodManager::LoadBanks(std::string_view assetName) {
  const auto bank = AssetBundleManager::Instance().LoadAsset<TextAsset>(assetName);
  if (!bank) {
    engine::LogWarning("LoadBanks fail : {}", assetName);
    return false;
  }
  // The bank is registered under the asset's own name, not under the path in assetName;
  // UnLoadBanks has to use the same name.
  engine::Sound::LoadBank(bank->name, bank->text);
  return true;
}

bool FmodManager::UnLoadBanks(std::string_view assetName) {
  // The asset is fetched here only to learn the name under which LoadBanks registered the bank.
  const auto bank = AssetBundleManager::Instance().LoadAsset<TextAsset>(assetName);
  if (!bank) {
    engine::LogWarning("UnLoadBanks fail : {}", assetName);
    return false;
  }
  engine::Sound::UnloadBank(bank->name);
  return true;
}

void FmodManager::PlayBGM(std::string_view eventPath, engine::Owner owner, Action callback) {
  // Path, owner and callback are all replaced before the new event starts, so the former music's
  // callback cannot be called for the new one. The path is copied, since CheckBGMEventInstance
  // needs it again for later restarts.
  currBGMAudio_ = eventPath;
  finish_owner_ = std::move(owner);
  bgFinishCallback_ = std::move(callback);
  CheckBGMEventInstance();
}

void FmodManager::CheckBGMEventInstance() {
  if (currBGMAudio_.empty()) return;
  // The old event is stopped at once and released before its handle is overwritten, so two pieces
  // do not overlap. The callback is left as it is: a restart keeps it.
  if (BGMEvent.IsValid()) {
    BGMEvent.Stop(StopMode::Immediate);
    BGMEvent.Release();
  }
  BGMEvent = engine::SoundEvent::Create(currBGMAudio_);
  BGMEvent.SetPosition(engine::Vec3(0));
  BGMEvent.Start();
}

void FmodManager::StopBGM(bool fadeOut) {
  if (!BGMEvent.IsValid()) return;
  // Dropped before the stop, or OnUpdate would take the stopped event for music that has ended by
  // itself. The path stays, so the music can be started again, then without a callback.
  bgFinishCallback_ = nullptr;
  BGMEvent.Stop(fadeOut ? StopMode::FadeOut : StopMode::Immediate);
}

void FmodManager::PauseBGM(bool pause) {
  // Without a valid event the remembered music is started first and then paused or left running,
  // as asked.
  if (!BGMEvent.IsValid()) CheckBGMEventInstance();
  BGMEvent.SetPaused(pause);
}

int FmodManager::PlayAudio(std::string_view eventPath, float volume, std::string_view parameterName,
                           float value, bool is3D, engine::Vec3 position) {
  if (eventPath.empty()) return -1;
  engine::SoundEvent event = engine::SoundEvent::Create(eventPath);
  event.SetVolume(volume);
  // Volume, parameter and position are set before Start, so the sound has them from its first
  // moment.
  if (!parameterName.empty()) event.SetParameter(parameterName, value);
  if (is3D) event.SetPosition(position);
  event.Start();
  currAudioEventsDic_.emplace(serial_, event);
  // Ids count up from 0 and are not reused after a sound ends, so an outdated id finds nothing
  // instead of somebody else's sound.
  return serial_++;
}

engine::SoundEvent* FmodManager::Find(int serialId) {
  const auto found = currAudioEventsDic_.find(serialId);
  // The pointer leads into the map and holds until that entry is erased; adding further sounds
  // does not move it.
  return found == currAudioEventsDic_.end() || !found->second.IsValid() ? nullptr : &found->second;
}

bool FmodManager::StopAudio(int serialId, StopMode mode) {
  engine::SoundEvent* event = Find(serialId);
  if (!event) return false;
  const bool accepted = event->Stop(mode);
  event->Release();
  // The erase destroys what event points to, so it has to come last, after the result has been
  // kept.
  currAudioEventsDic_.erase(serialId);
  return accepted;
}

void FmodManager::StopAllAudio() {
  for (auto& [id, event] : currAudioEventsDic_) {
    event.Stop(StopMode::Immediate);
    event.Release();
  }
  currAudioEventsDic_.clear();
}

void FmodManager::OnUpdate() {
  const double now = engine::World::Get().Time.now;
  // Despite its name, nextReleaseTime_ holds the time of the last sweep. With an interval of 120
  // the first sweep comes once now passes 120; if that is at 120.5, the next comes after 240.5.
  if (now > nextReleaseTime_ + releaseInterval_) {
    nextReleaseTime_ = now;
    Release();
  }
  if (bgFinishCallback_ && BGMEvent.IsValid() &&
      BGMEvent.PlaybackState() == engine::SoundEvent::State::Stopped) {
    // The copy keeps the function alive during the call: a PlayBGM from inside it replaces
    // bgFinishCallback_, which would otherwise destroy the function while it runs.
    const Action callback = bgFinishCallback_;  // it usually sets another one
    if (!finish_owner_.Died()) callback();
  }
}

void FmodManager::Release() {
  std::erase_if(currAudioEventsDic_, [](auto& entry) {
    engine::SoundEvent event = entry.second;
    // Only a valid event in the Playing state stays. After the sweep, Find gives null for the ids
    // of the others.
    if (event.IsValid() && event.PlaybackState() == engine::SoundEvent::State::Playing) return false;
    event.Release();
    return true;
  });
}

// --- FmodComponent: life

FmodComponent& FmodComponent::Create() {
  engine::LogUsual("FmodComponent Create");
  engine::Object& object = engine::Object::Create("FmodComponent");
  object.Persist();
  return object.Add<FmodComponent>();
}

FmodComponent* FmodComponent::Instance() {
  return g_fmod.Get();
}

void FmodComponent::Awake() {
  // The first component to wake becomes the instance; a later one does not take its place while
  // that reference holds.
  if (!g_fmod) g_fmod = this;
}

void FmodComponent::Start() {
  for (const char* key : kMasterBanks) LoadBanks(AssetBundleManager::Instance().FindPath(key));
  // The banks come first, since FMOD finds a bus only once the master bank is loaded. Passing the
  // stored values through the setters brings them to the buses, and on a first run stores the
  // default of 1.
  SetBgVolume(BgVolume());
  SetAudioVolmue(AudioVolmue());
}

void FmodComponent::OnDestroy() {
  fmodManager_.StopAllAudio();
  fmodManager_.StopBGM(false);
}

void FmodComponent::ReCreate() {
  if (!g_fmod) return;
  for (const char* key : kMasterBanks) UnLoadBanks(AssetBundleManager::Instance().FindPath(key));
  // Start is called by hand to load the banks again and to put the stored volumes back on the
  // buses.
  g_fmod->Start();
}

void FmodComponent::After(float seconds, Action action) {
  // Each wait gets its own name, "0", "1" and so on, so that several can be pending side by side.
  Invoke(std::to_string(delayed_++), seconds, 0, std::move(action));
}

// --- volumes

float FmodComponent::BgVolume() {
  return engine::Settings::GetFloat(AudioMgr::MusicSwitchKey, 1);
}
void FmodComponent::SetBgVolume(float volume) {
  engine::KillTweens(AudioMgr::BG_MUSIC_FADE_ANIM_ID);  // a voice has just ended: what the player sets holds
  SetBGMVolume(volume);
  engine::Settings::SetFloat(AudioMgr::MusicSwitchKey, volume);
  engine::Settings::Save();
}
float FmodComponent::AudioVolmue() {
  return engine::Settings::GetFloat(AudioMgr::SoundEffectSwitchKey, 1);
}
void FmodComponent::SetAudioVolmue(float volume) {
  SetAudioVolume(volume);
  engine::Settings::SetFloat(AudioMgr::SoundEffectSwitchKey, volume);
  engine::Settings::Save();
}
float FmodComponent::GetBGMVolume() {
  return engine::Sound::BusVolume(FmodManager::MusicBusPath);
}
void FmodComponent::SetBGMVolume(float volume) {
  engine::Sound::SetBusVolume(FmodManager::MusicBusPath, volume);
}
void FmodComponent::SetAudioVolume(float volume) {
  engine::Sound::SetBusVolume(FmodManager::SfxBusPath, volume);
}

// --- banks and keys

bool FmodComponent::LoadBanks(std::string_view assetName, const Action& onComplete) {
  if (!g_fmod || !g_fmod->fmodManager_.LoadBanks(assetName)) return false;
  // Runs before this function returns, and not at all after a failure.
  if (onComplete) onComplete();
  return true;
}

bool FmodComponent::UnLoadBanks(std::string_view assetName, const Action& onComplete) {
  if (!g_fmod || !g_fmod->fmodManager_.UnLoadBanks(assetName)) return false;
  if (onComplete) onComplete();
  return true;
}

std::string FmodComponent::GetAudioPathByName(std::string_view audioKey) {
  // A table that is not loaded is treated like an unknown key: a warning and a text that the play
  // calls take as nothing to play.
  const auto sound = Tables::Audio ? Tables::Audio(audioKey) : std::nullopt;
  if (sound) return std::string(sound->fmod_audio_path);
  engine::LogWarning("Play Audio Error. audioKey:{} is not exist in table.", audioKey);
  return "";
}

// --- music

void FmodComponent::PlayBGMByKey(std::string_view audioKey, engine::Owner owner, Action finish) {
  if (!audioKey.empty()) PlayBGM(GetAudioPathByName(audioKey), std::move(owner), std::move(finish));
}

void FmodComponent::PlayBGM(std::string_view bankAndEvent, engine::Owner owner, Action finish) {
  if (bankAndEvent.empty()) return;
  const auto [bank, event] = Split(bankAndEvent);
  // LoadBanks succeeds only when g_fmod is set, so it needs no check of its own here. A bank that
  // fails to load leaves the current music playing.
  if (LoadBanks(bank)) g_fmod->fmodManager_.PlayBGM(event, std::move(owner), std::move(finish));
}

void FmodComponent::PauseBGM(bool pause) {
  if (g_fmod) g_fmod->fmodManager_.PauseBGM(pause);
}
void FmodComponent::StopBGM() {
  if (g_fmod) g_fmod->fmodManager_.StopBGM(false);
}
void FmodComponent::ResumeBGM() {
  if (g_fmod) g_fmod->fmodManager_.CheckBGMEventInstance();
}

// --- sounds

int FmodComponent::PlayAudioByKey(std::string_view audioKey) {
  return audioKey.empty() ? -1 : PlayAudio(GetAudioPathByName(audioKey));
}

int FmodComponent::PlayAudio(std::string_view bankAndEvent) {
  if (bankAndEvent.empty()) return -1;
  const auto [bank, event] = Split(bankAndEvent);
  return PlayAudio(bank, event, AudioVolmue());
}

int FmodComponent::PlayAudio(std::string_view bank, std::string_view event, float volume,
                             std::string_view parameterName, float value, bool is3D, engine::Vec3 position) {
  if (!LoadBanks(bank)) return -1;
  return g_fmod->fmodManager_.PlayAudio(event, volume, parameterName, value, is3D, position);
}

void FmodComponent::PlayAudioByKeyDelay(std::string_view audioKey, float delay) {
  if (!audioKey.empty()) PlayAudioDelay(GetAudioPathByName(audioKey), delay);
}

void FmodComponent::PlayAudioDelay(std::string_view bankAndEvent, float delay) {
  // The text is copied because the view may be gone when the wait ends. The volume setting is read
  // only then, so a change made during the wait counts.
  if (g_fmod) g_fmod->After(delay, [text = std::string(bankAndEvent)] { PlayAudio(text); });
}

void FmodComponent::PlayLoopAudioByKey(std::string_view audioKey, float seconds, engine::Owner owner,
                                       Action finish) {
  PlayLoopAudio(GetAudioPathByName(audioKey), seconds, std::move(owner), std::move(finish));
}

void FmodComponent::PlayLoopAudio(std::string_view bankAndEvent, float seconds, engine::Owner owner,
                                  Action finish) {
  if (!g_fmod || bankAndEvent.empty()) return;
  const int id = PlayAudio(bankAndEvent);
  g_fmod->After(seconds, [=] {
    // If nothing was played, id is -1, which matches no entry, so the stop does nothing and finish
    // still gets its turn. The wait holds copies of owner and finish.
    StopAudio(id, StopMode::Immediate);
    if (finish && !owner.Died()) finish();
  });
}

void FmodComponent::SetParameterForAudio(int serialId, std::string_view name, float value) {
  engine::SoundEvent* event = g_fmod ? g_fmod->fmodManager_.Find(serialId) : nullptr;
  if (event) event->SetParameter(name, value);
}

bool FmodComponent::PausedAudio(int serialId, bool pause) {
  engine::SoundEvent* event = g_fmod ? g_fmod->fmodManager_.Find(serialId) : nullptr;
  // False also for an id whose sound has been stopped or swept out.
  return event && event->SetPaused(pause);
}

bool FmodComponent::StopAudio(int serialId, StopMode mode) {
  return g_fmod && g_fmod->fmodManager_.StopAudio(serialId, mode);
}

void FmodComponent::StopAllAudio() {
  if (g_fmod) g_fmod->fmodManager_.StopAllAudio();
}

}  // namespace Game
