#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// The backs of a player's cards.
struct Cfg_CardBack_JsonData {
  int id = 0;              // the first parameter of the items that give it
  int order = 0;           // place in the collection
  int defaultPossess = 0;  // 1: owned from the start
  CFG_TEXT(tips)
  std::string cardBack;     // picture of the backs
  std::string cardLibrary;  // picture of the pile
  int activeItem = 0;       // the item that gives it, and its name
  int resourceType = 0;     // first price: item
  int consume = 0;          // below 1: free
  int resourceType2 = 0;    // second price
  int consume2 = 0;
  int beginPurchase = 0;  // from when it can be bought
  int beginDate = 0;      // from when it is shown at all

  DESCRIBE_RECORD(Cfg_CardBack_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, cardBack, cardLibrary, activeItem,
                         resourceType, consume, resourceType2, consume2, beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_CardBack_JsonReader : public CfgFile<Cfg_CardBack_JsonData, &Cfg_CardBack_JsonData::id> {};

/// A player's statue beside the battlefield.
struct Cfg_Monument_JsonData {
  int id = 0;              // the first parameter of the items that give it
  int order = 0;           // place in the collection
  int defaultPossess = 0;  // 1: owned from the start
  CFG_TEXT(tips)
  std::string icon;
  std::string prefab;     // stands on the battlefield
  int activeItem = 0;     // the item that gives it, and its name
  int resourceType = 0;   // first price: item
  int consume = 0;        // below 1: free
  int resourceType2 = 0;  // second price
  int consume2 = 0;
  int beginPurchase = 0;  // from when it can be bought
  int beginDate = 0;      // from when it is shown at all

  DESCRIBE_RECORD(Cfg_Monument_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, icon, prefab, activeItem, resourceType,
                         consume, resourceType2, consume2, beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_Monument_JsonReader : public CfgFile<Cfg_Monument_JsonData, &Cfg_Monument_JsonData::id> {};

/// A special front of one card.
struct Cfg_FlashCard_JsonData {
  int id = 0;              // the first parameter of the items that give it
  int order = 0;           // style, part of the names of its fronts
  int defaultPossess = 0;  // 1: owned from the start
  CFG_TEXT(tips)
  int cardType = 0;       // 0 hero, 1 equipment, 2 item
  int cardId = 0;         // the card that it dresses
  int activeItem = 0;     // the item that gives it, and its name
  int resourceType = 0;   // first price: item
  int consume = 0;        // below 1: free
  int resourceType2 = 0;  // second price
  int consume2 = 0;
  std::string playEffects;  // played on a card that wears it
  int beginPurchase = 0;    // from when it can be bought
  int beginDate = 0;        // from when it is shown at all

  DESCRIBE_RECORD(Cfg_FlashCard_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, cardType, cardId, activeItem, resourceType,
                         consume, resourceType2, consume2, playEffects, beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_FlashCard_JsonReader : public CfgFile<Cfg_FlashCard_JsonData, &Cfg_FlashCard_JsonData::id> {};

/// An avatar.
struct Cfg_Portrait_JsonData {
  int id = 0;              // the first parameter of the items that give it
  int order = 0;           // place in the collection
  int defaultPossess = 0;  // 1: owned from the start
  CFG_TEXT(tips)
  std::string Portrait;   // the picture
  int activeItem = 0;     // the item that gives it, and its name
  int resourceType = 0;   // first price: item
  int consume = 0;        // below 1: free
  int resourceType2 = 0;  // second price
  int consume2 = 0;
  int beginPurchase = 0;  // from when it can be bought
  int beginDate = 0;      // from when it is shown at all

  DESCRIBE_RECORD(Cfg_Portrait_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, Portrait, activeItem, resourceType,
                         consume, resourceType2, consume2, beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_Portrait_JsonReader : public CfgFile<Cfg_Portrait_JsonData, &Cfg_Portrait_JsonData::id> {};

/// The frame around an avatar.
struct Cfg_PortraitFrame_JsonData {
  int id = 0;              // the first parameter of the items that give it
  int order = 0;           // place in the collection
  int defaultPossess = 0;  // 1: owned from the start
  CFG_TEXT(tips)
  std::string PortraitFrame;  // the picture
  int activeItem = 0;         // the item that gives it, and its name
  int resourceType = 0;       // first price: item
  int consume = 0;            // below 1: free
  int resourceType2 = 0;      // second price
  int consume2 = 0;
  int beginPurchase = 0;  // from when it can be bought
  int beginDate = 0;      // from when it is shown at all

  DESCRIBE_RECORD(Cfg_PortraitFrame_JsonData,
                  FIELDS(id, order, defaultPossess, tips_language, PortraitFrame, activeItem, resourceType,
                         consume, resourceType2, consume2, beginPurchase, beginDate),
                  METHODS(tips))
};
class Cfg_PortraitFrame_JsonReader
    : public CfgFile<Cfg_PortraitFrame_JsonData, &Cfg_PortraitFrame_JsonData::id> {};

}  // namespace Game
