/*
 * Plays sounds and music by key when interface objects are tapped, shown or hidden. The components
 * pass their keys to FmodComponent from engine callbacks, and the PlaySound methods and
 * OnPlayClickSound drop empty keys first, so an unset field stays silent. Layer music goes through
 * the BGM calls, the other sounds through the audio calls.
 */
#include "ui/parts/ui_sounds.h"

#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "foundation/fmod_component.h"

namespace Game {

DESCRIBED(UIPlaySound)
DESCRIBED(UIPlayLayerSound)
DESCRIBED(UIPlayLayerBGM)
DESCRIBED(UIPlayAnimSound)

std::string_view UIPlaySound::NameOf(CommonSoundType sound) {
  // The names must stand in the order of CommonSoundType, because the value is the index: StarUp
  // is 7 and reads kNames[7]. The assertion below compares the counts but cannot notice two
  // swapped names. A value out of range gives an empty view, which plays nothing when used as a
  // key.
  static constexpr std::string_view kNames[] = {"Btn001",           "Btn002",
                                                "Btn003",           "Btn004",
                                                "UiCardError",      "UiCard",
                                                "UiCardDrag",       "StarUp",
                                                "RankUp",           "LevelUp",
                                                "CardUnlock",       "SpecialItem",
                                                "FinalAttack",      "FightVictory",
                                                "FightFail",        "BattleTurn",
                                                "JobDone",          "GameStart",
                                                "MatchStart",       "MatchSucceed",
                                                "CountDown",        "CountDown2",
                                                "CountDown3",       "Bubble",
                                                "UiFinalAttack",    "ItemGet",
                                                "ShowCard",         "CardCancel",
                                                "FinalAttackSing",  "FinalAttackCancel",
                                                "CardCreate",       "CardReturn",
                                                "CardCheck",        "CardSelectInterface",
                                                "CardDisappear",    "PeakCardAppear",
                                                "PeakReady",        "NewerPackReady",
                                                "NewerLevelUnlock", "UnpackingUnfold"};
  static_assert(std::size(kNames) == kCommonSounds);
  return sound >= 0 && sound < kCommonSounds ? kNames[sound] : std::string_view();
}

// The button wins when an object has both. A toggle sounds when switched on and when switched off.
// SoundKey is read at the time of playing, so it can change after this.
void UIPlaySound::Awake() {
  if (auto* button = Get<engine::Button>())
    button->OnClick.Add(this, [this] { OnPlayClickSound(); });
  else if (auto* toggle = Get<engine::Toggle>())
    toggle->OnValueChanged.Add(this, [this](bool) { OnPlayClickSound(); });
}

void UIPlaySound::OnPlayClickSound() {
  if (!SoundKey.empty()) FmodComponent::PlayAudioByKey(SoundKey);
}

void UIPlayLayerSound::PlaySound(const std::string& path) {
  if (!path.empty()) FmodComponent::PlayAudioByKey(path);
}

// Runs at every disable, not just at destruction. Without StopMusicOnDestory the closing key
// starts as the new music; if that key is empty, the current music plays on.
void UIPlayLayerBGM::OnDisable() {
  if (StopMusicOnDestory)
    FmodComponent::StopBGM();
  else
    PlaySound(CloseLayerSoundKey);
}

void UIPlayLayerBGM::PlaySound(const std::string& path) {
  if (!path.empty()) FmodComponent::PlayBGMByKey(path);
}

// The delay is handed on with the key, so this returns at once.
void UIPlayAnimSound::PlaySound(const std::string& path) {
  if (!path.empty()) FmodComponent::PlayAudioByKeyDelay(path, Delay);
}

}  // namespace Game
