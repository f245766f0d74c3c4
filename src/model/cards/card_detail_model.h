#pragma once

#include <string>
#include <vector>

#include "model/cards/collection_cards.h"
#include "model/player/item_model.h"

namespace Protocol {
class Card;
}

namespace Game {

/// What a hero says on which occasion.
enum class VoiceType {
  Thinking = 1,
  Timing,
  LackOfMana,
  Banning,
  SuperSkillIsReady,
  Die,
  Victory,
  GeneralPrologue,
  Questioning,
  Replying,
  Unlock,
  Upgrade,
  Like,
  Dislike,
  Bound1,  // once the card has had so many stars
  Bound2,
  Bound3,
  Bound4,
  Bound5,
  Count,
};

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

  /// Empty for a kind that skins have no lines of.
  static VoiceItem GetVoice(const Cfg_HeroSkin_JsonData& heroSkinData, VoiceType type);
};

/// Marks what a hero has newly unlocked.
struct CardDetailModel {
  /// A skin that the player did not have.
  static void CheckUnlock(const ItemModel::Item& item);
  /// The illustration and the lines that more stars have brought. `oldCard`: none for a new one.
  static void CheckUnlock(const Protocol::Card* oldCard, const Protocol::Card& card);
};

}  // namespace Game
