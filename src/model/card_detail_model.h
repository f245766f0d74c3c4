#pragma once

#include <string>
#include <vector>

#include "model/collection_cards.h"

namespace Game {

struct VoiceItem {
  std::string VoiceWords, VoicePath;
};

/// What a hero says when its portrait is tapped, one line after the other.
struct HeroVoices {
  HeroVoices() = default;
  /// Of an owned hero: the lines that its stars have unlocked, what it likes and what it does not.
  explicit HeroVoices(const HeroCard* heroCard);
  /// The next line, round and round; none in an empty list.
  const VoiceItem* Next();

  int Id = 0;     // the hero
  int index = 0;  // of the next line
  std::vector<VoiceItem> VoiceList;
};

}  // namespace Game
