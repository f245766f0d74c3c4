#pragma once

#include <string>
#include <string_view>

#include "engine/core/component.h"

namespace Game {

// Sounds that templates attach to their objects, by the keys of the audio table. An empty key plays nothing.

/// On a button: at every tap; on a toggle: at every change.
class UIPlaySound : public engine::Component {
 public:
  /// The common sounds of the interface; their names are their keys.
  enum CommonSoundType {
    Btn001,
    Btn002,
    Btn003,
    Btn004,
    UiCardError,
    UiCard,
    UiCardDrag,
    StarUp,
    RankUp,
    LevelUp,
    CardUnlock,
    SpecialItem,
    FinalAttack,
    FightVictory,
    FightFail,
    BattleTurn,
    JobDone,
    GameStart,
    MatchStart,
    MatchSucceed,
    CountDown,
    CountDown2,
    CountDown3,
    Bubble,
    UiFinalAttack,
    ItemGet,
    ShowCard,
    CardCancel,
    FinalAttackSing,
    FinalAttackCancel,
    CardCreate,
    CardReturn,
    CardCheck,
    CardSelectInterface,
    CardDisappear,
    PeakCardAppear,
    PeakReady,
    NewerPackReady,
    NewerLevelUnlock,
    UnpackingUnfold,
    kCommonSounds
  };
  static std::string_view NameOf(CommonSoundType sound);

  std::string SoundKey;

  void Awake() override;
  void OnPlayClickSound();

  DESCRIBE(UIPlaySound, engine::Component, FIELDS(SoundKey), METHODS(OnPlayClickSound))
};

class UIPlayLayerSound : public engine::Component {
 public:
  std::string OpenLayerSoundKey, CloseLayerSoundKey, OnEnableSoundKey;

  void Start() override { PlaySound(OpenLayerSoundKey); }
  void OnEnable() override { PlaySound(OnEnableSoundKey); }
  void OnDisable() override { PlaySound(CloseLayerSoundKey); }
  void PlaySound(const std::string& path);

  DESCRIBE(UIPlayLayerSound, engine::Component,
           FIELDS(OpenLayerSoundKey, CloseLayerSoundKey, OnEnableSoundKey))
};

/// Music for the life of a layer.
class UIPlayLayerBGM : public engine::Component {
 public:
  std::string OpenLayerSoundKey, CloseLayerSoundKey;
  bool StopMusicOnDestory = false;

  void Start() override { PlaySound(OpenLayerSoundKey); }
  void OnDisable() override;
  void PlaySound(const std::string& path);

  DESCRIBE(UIPlayLayerBGM, engine::Component,
           FIELDS(OpenLayerSoundKey, CloseLayerSoundKey, StopMusicOnDestory))
};

class UIPlayAnimSound : public engine::Component {
 public:
  std::string SoundKey;
  float Delay = 0;  // seconds

  void OnEnable() override { PlaySound(SoundKey); }
  void PlaySound(const std::string& path);

  DESCRIBE(UIPlayAnimSound, engine::Component, FIELDS(SoundKey, Delay))
};

}  // namespace Game
