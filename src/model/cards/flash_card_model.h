#pragma once

#include <string>
#include <string_view>

#include "foundation/base_model.h"

namespace Game {

struct Cfg_FlashCard_JsonData;

/// The special fronts of cards. Type 0 is the ordinary one.
class FlashCardModel : public BaseModel {
 public:
  /// The front that an item gives; none for other items.
  static const Cfg_FlashCard_JsonData* GetConfig(int itemID);
  static int GetTypeByItemID(int itemID);
  /// How many fronts of an owned card the player could get now.
  static int GetUnlockableFlashCardNum(int cardID);

  // Asset paths of the frames that lie over a card's picture, by a hero's colour (1 to 5) ...
  static std::string TinyCardFront(int colorType, int flashCardType);
  static std::string SmallCardFront(int colorType, int flashCardType);
  static std::string HeroCardFront(int colorType, int flashCardType);  // the big one
  /// Of a hero's skills, or of skills that equipment brings.
  static std::string CardFront(int colorType, int flashCardType, bool equip);
  /// ... and for the others: type "Equip" or "Item", tag "Big", "Small" or "Tiny".
  static std::string CardFront(std::string_view type, int flashCardType, std::string_view tag);
  /// What is left of a card that goes to pieces in battle.
  static std::string CardDispearPath(int flashCardType);
};

}  // namespace Game
