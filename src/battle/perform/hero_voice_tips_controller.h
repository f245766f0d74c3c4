#pragma once

#include <random>
#include <string>
#include <string_view>

#include "battle/core/battle_types.h"
#include "battle/core/once.h"

namespace Game {

/// Occasions on which a hero speaks.
enum class HeroVoiceEnum {
  Voice1,  // nothing has happened for a while
  Voice2,  // and still nothing
  Voice3,  // the turn's time runs out
  Voice4,  // too little mana
  Voice5,  // the card is forbidden
  Voice6,  // ready for the super skill
  Voice7,
  Voice8,
  Voice9,
  Voice10,
};

/// Lets heroes speak a line when something happens, or when nothing does:
/// `Singleton<HeroVoiceTipsController>`.
class HeroVoiceTipsController {
 public:
  // The battle's screen calls these: when it opens, each frame, and when it closes.
  void Start();
  void Update();
  void OnDestroy() { Clear(); }
  /// The player has done something.
  void ResetTime();
  void Clear();

  void DoTimingVoice(PVP::TeamType ty);
  void DoManaVoice(std::string_view cellID) { PlayHeroVoice(cellID, HeroVoiceEnum::Voice4); }
  void DoForbidVoice(std::string_view cellID) { PlayHeroVoice(cellID, HeroVoiceEnum::Voice5); }
  /// Once for each time that a hero becomes ready.
  void DoSuperSkillReadyVoice(std::string_view cellID);
  void DoSuperSkillReadyVoiceByTurn(bool isTureMe);
  // Without words.
  void DoHeroHurtVoice(std::string_view cellID, float delay);
  void DoHeroDieVoice(std::string_view cellID);

  /// One line of a dialogue; `action` when it has ended, or at once when he cannot speak.
  void PlayHeroChat(std::string_view cellID, const std::string& msg, const std::string& voice,
                    PVP::Once action);
  void PlayHeroVoice(std::string_view cellID, HeroVoiceEnum voiceType);

 private:
  void PlayRandomHeroVoice(PVP::TeamType ty, HeroVoiceEnum voiceType);
  void DoThingVoice(HeroVoiceEnum voiceType);

  std::minstd_rand random_{std::random_device{}()};
  double lastUpdataTime_ = 0;                            // of the last action, in seconds of the engine
  double updataFrequency_ = 0;                           // of the last look at it
  int voiceThinking1Time_ = 0, voiceThinking2Time_ = 0;  // seconds
};

}  // namespace Game
