#pragma once

#include <functional>
#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One place for goods in the shops. What lies there comes from the server.
struct Cfg_Shop_JsonData {
  int id = 0;  // the goods slot id; the key. The server's general-shop entries name it
  int shopType = 0, position = 0;
  int goldPassExclusive = 0;  // 1: the goods are marked locked, reserved to holders of the paid battle pass
  int needConType = 0, needConNum = 0, avoidDuplication = 0, minTotalStarLv = 0, maxTotalStarLv = 0;
  int buyNeedItemId = 0;  // the currency item the goods are paid with; its icon2 is the price icon
  std::vector<int> specialAwardIds, specialWeights;
  std::vector<int> specialBuyNums;  // prices of the special pool, by pool index
  std::vector<int> commonAwardIds, commonWeights;
  std::vector<int> commonBuyNums;  // prices of the common pool, by pool index
  std::vector<int> transformNumFactors, transformRate;
  int emojiTransItemId = 0;
  int buyTimesLimit = 0;       // number of purchases allowed
  int hideIfItemTypeFull = 0;  // an item kind

  DESCRIBE_RECORD(Cfg_Shop_JsonData,
                  FIELDS(id, shopType, position, goldPassExclusive, needConType, needConNum, avoidDuplication,
                         minTotalStarLv, maxTotalStarLv, buyNeedItemId, specialAwardIds, specialWeights,
                         specialBuyNums, commonAwardIds, commonWeights, commonBuyNums, transformNumFactors,
                         transformRate, emojiTransItemId, buyTimesLimit, hideIfItemTypeFull))
};
class Cfg_Shop_JsonReader : public CfgFile<Cfg_Shop_JsonData, &Cfg_Shop_JsonData::id> {};

/// One pool of the card draw.
struct Cfg_DrawShop_JsonData {
  int id = 0;                // the draw pool id; the key. The server's draw-pool entries name it
  CFG_TEXT(name)             // pool name
  CFG_TEXT(tips)             // tips text
  std::vector<int> upItems;  // item ids of the featured cards. Each is shown with the avatarIcon of its item
  CFG_TEXT(back_icon)        // its text is the asset name of the pool's background picture
  CFG_TEXT(icon)             // title picture (asset name in the current language)
  CFG_TEXT(icon1)            // theme picture
  CFG_TEXT(icon2)            // tips picture
  CFG_TEXT(upCardIcon)       // featured-card picture, shown only for a pool of kind 5
  int animate = 0;           // 0: draw results are shown in the plain draw-cards layer. Another value
  int showPriority = 0;      // display order: higher values first
  int buyLimit = 0;          // A pool whose buy count (sent by the server) has reached this limit is not
  int refreshType = 0;
  int cardPoolType = 0;  // the pool's kind: 1 is the tutorial pool, 5 a pool with a featured-card picture
  int singDraw = 0;
  int singDrawConsumeId = 0;                       // item that one draw costs
  int singDrawConsumeNum = 0, drawConsumeNum = 0;  // its count
  int drawConsumeId = 0;                           // item that a multiple draw costs
  int drawItemPriceType = 0;                       // item paid to buy missing draw items
  int drawItemPrice = 0;                           // price of one missing draw item
  std::vector<int> drawGiftAwards;
  int singDrawGiftAward = 0, drawsGiftAward = 0, ensureGoldDraw = 0, ensureUpGoldDraw = 0,
      ensureSilverDraw = 0;
  std::vector<int> upGoldList;
  int beginDate = 0, duration = 0;

  DESCRIBE_RECORD(Cfg_DrawShop_JsonData,
                  FIELDS(id, name_language, tips_language, upItems, back_icon_language, icon_language,
                         icon1_language, icon2_language, upCardIcon_language, animate, showPriority, buyLimit,
                         refreshType, cardPoolType, singDraw, singDrawConsumeId, singDrawConsumeNum,
                         drawConsumeId, drawConsumeNum, drawItemPriceType, drawItemPrice, drawGiftAwards,
                         singDrawGiftAward, drawsGiftAward, ensureGoldDraw, ensureUpGoldDraw,
                         ensureSilverDraw, upGoldList, beginDate, duration),
                  METHODS(name, tips, back_icon, icon, icon1, icon2, upCardIcon))
};
class Cfg_DrawShop_JsonReader : public CfgFile<Cfg_DrawShop_JsonData, &Cfg_DrawShop_JsonData::id> {};

/// A gift pack or an offer for a limited time.
struct Cfg_Discount_JsonData {
  int id = 0;            // the offer id; the key. The server's gift-pack and time-limited entries name it
  CFG_TEXT(name)         // offer name
  CFG_TEXT(desc)         // description
  CFG_TEXT(icon)         // its text is the asset name of the offer's picture
  int discountType = 0;  // 1: the offer is not listed among the gift packs
  int showMultiple = 0;  // value rate shown on the offer through the UI text
  int position = 0;
  int showPriority = 0;  // display order: higher values first
  int buyLimit = 0;      // purchases allowed; an offer whose buy count (sent by the server) has reached
  int needCardTotalLevel = 0, needNotOwnItem = 0, needCareerChapter = 0, needUnLoginDays = 0, lastTime = 0;
  int buyType = 0;    // 1: bought with real money
  int buyParam = 0;   // the recharge id (buy type 1) or the price
  std::string award;  // the contents: an award id of the award table as text
  int nextDiscountId = 0, needBoughtDiscountId = 0, needTotalRecharge = 0, priority = 0, canRefresh = 0,
      notBuyCooldown = 0, buyCooldown = 0, beginDate = 0, endDate = 0;

  DESCRIBE_RECORD(Cfg_Discount_JsonData,
                  FIELDS(id, name_language, desc_language, icon_language, discountType, showMultiple,
                         position, showPriority, buyLimit, needCardTotalLevel, needNotOwnItem,
                         needCareerChapter, needUnLoginDays, lastTime, buyType, buyParam, award,
                         nextDiscountId, needBoughtDiscountId, needTotalRecharge, priority, canRefresh,
                         notBuyCooldown, buyCooldown, beginDate, endDate),
                  METHODS(name, desc, icon))
};
class Cfg_Discount_JsonReader : public CfgFile<Cfg_Discount_JsonData, &Cfg_Discount_JsonData::id> {};

/// A product for real money, with its prices by country.
struct Cfg_Recharge_JsonData {
  int id = 0;     // the recharge product id; the key. The shop's recharge slots
  CFG_TEXT(name)  // product name; also the product name given to the platform payment
  std::string currency;
  int currencyNum = 0;    // price in hundredths of the base currency: passed to the platform payment
  int diamondNum = 0;     // diamonds the product gives (shown on the recharge slot)
  int firstBuyBonus = 0;  // bonus shown while the product has never been bought
  int commonBonus = 0;    // bonus shown after that. A bonus of 0 or less shows none
  int module = 0;
  int status = 0;               // 0: on sale. Any other value makes the gift packs
  std::string productIdentity;  // the store's product id, given to the platform payment
  std::string icon;
  std::string countryCode;  // the prices per country, a list of triples

  // The price for the player's country, in hundredths.
  mutable std::string theCountryCode, theCurrency;
  mutable int amountExchange = 0;
  void ParseCountryCode(const std::string& code) const;

 private:
  mutable std::string resolved_for_;  // the country asked for last

 public:
  DESCRIBE_RECORD(Cfg_Recharge_JsonData,
                  FIELDS(id, name_language, currency, currencyNum, diamondNum, firstBuyBonus, commonBonus,
                         module, status, productIdentity, icon, countryCode),
                  METHODS(name))
};

class Cfg_Recharge_JsonReader : public CfgFile<Cfg_Recharge_JsonData, &Cfg_Recharge_JsonData::id> {
 public:
  /// With the price for the player's country.
  static const Cfg_Recharge_JsonData* GetRechargeConfig(int id);
  static std::string GetRechargeAmountText(int id);
  static std::string GetRechargeAmountFormat(int amountExchange, const std::string& currency);
  /// Where the player is; the account tells it.
  inline static std::function<std::string()> CountryCode;

  DESCRIBE_READER(Cfg_Recharge_JsonReader,
                  METHODS(GetRechargeConfig, GetRechargeAmountText, GetRechargeAmountFormat))
};

/// Draws of scripts.
struct Cfg_Draw_JsonData {
  int id = 0, drawId = 0, dropWeight = 0, award = 0;

  DESCRIBE_RECORD(Cfg_Draw_JsonData, FIELDS(id, drawId, dropWeight, award))
};
class Cfg_Draw_JsonReader : public CfgFile<Cfg_Draw_JsonData, &Cfg_Draw_JsonData::id> {};

}  // namespace Game
