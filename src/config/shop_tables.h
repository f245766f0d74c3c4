#pragma once

#include <string>
#include <vector>

#include "config/cfg_file_base.h"
#include "config/language_key.h"

namespace Game {

/// One place for goods in the shops. What lies there comes from the server.
struct Cfg_Shop_JsonData {
  int id = 0;
  int shopType = 0, position = 0;
  int goldPassExclusive = 0;  // 1: for holders of the paid battle pass
  int needConType = 0, needConNum = 0, avoidDuplication = 0, minTotalStarLv = 0, maxTotalStarLv = 0;
  int buyNeedItemId = 0;  // the currency
  std::vector<int> specialAwardIds, specialWeights;
  std::vector<int> specialBuyNums;  // prices, by place in the pool
  std::vector<int> commonAwardIds, commonWeights;
  std::vector<int> commonBuyNums;  // the same
  std::vector<int> transformNumFactors, transformRate;
  int emojiTransItemId = 0;
  int buyTimesLimit = 0;       // 0: none
  int hideIfItemTypeFull = 0;  // an ItemType: hidden once the player has all of them

  DESCRIBE_RECORD(Cfg_Shop_JsonData,
                  FIELDS(id, shopType, position, goldPassExclusive, needConType, needConNum, avoidDuplication,
                         minTotalStarLv, maxTotalStarLv, buyNeedItemId, specialAwardIds, specialWeights,
                         specialBuyNums, commonAwardIds, commonWeights, commonBuyNums, transformNumFactors,
                         transformRate, emojiTransItemId, buyTimesLimit, hideIfItemTypeFull))
};
class Cfg_Shop_JsonReader : public CfgFile<Cfg_Shop_JsonData, &Cfg_Shop_JsonData::id> {};

/// One pool of the card draw.
struct Cfg_DrawShop_JsonData {
  int id = 0;
  CFG_TEXT(name)
  CFG_TEXT(tips)
  std::vector<int> upItems;  // featured cards
  CFG_TEXT(back_icon)        // pictures by language
  CFG_TEXT(icon)             // title
  CFG_TEXT(icon1)            // theme
  CFG_TEXT(icon2)            // tips
  CFG_TEXT(upCardIcon)       // featured card; pools of type 5
  int animate = 0;           // 0: results without a show
  int showPriority = 0;      // highest first
  int buyLimit = 0;          // gone after so many draws
  int refreshType = 0;
  int cardPoolType = 0;  // 1 the tutorial's, 5 with a featured card
  int singDraw = 0;
  int singDrawConsumeId = 0;  // price of one draw
  int singDrawConsumeNum = 0, drawConsumeNum = 0;
  int drawConsumeId = 0;      // price of many
  int drawItemPriceType = 0;  // buys what is lacking of it
  int drawItemPrice = 0;      // for each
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
  int id = 0;
  CFG_TEXT(name)
  CFG_TEXT(desc)
  CFG_TEXT(icon)                   // picture by language
  int discountType = 0;            // kLook, or a gift pack
  static constexpr int kLook = 1;  // for a limited time, in a place of its own
  int showMultiple = 0;            // "worth n times the price"; 0: not shown
  int position = 0;
  int showPriority = 0;  // highest first
  int buyLimit = 0;      // gone after so many purchases
  int needCardTotalLevel = 0, needNotOwnItem = 0, needCareerChapter = 0, needUnLoginDays = 0, lastTime = 0;
  int buyType = 0;    // what it is paid with: see CurrencyOfOffer
  int buyParam = 0;   // the recharge product, or the price; 0: free
  std::string award;  // an award; gift packs read up to the first ;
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

/// The item that an offer with this buyType costs; 0: real money. The stand-in servers ask here, too.
int CurrencyOfOffer(int buyType);

/// A product for real money, with its prices by country.
struct Cfg_Recharge_JsonData {
  int id = 0;
  CFG_TEXT(name)
  std::string currency;
  int currencyNum = 0;  // price in hundredths
  int diamondNum = 0;
  int firstBuyBonus = 0;  // more diamonds the first time
  int commonBonus = 0;    // and later
  int module = 0;
  int status = 0;               // 0: on sale, 1: hidden
  std::string productIdentity;  // its name in the store
  std::string icon;
  std::string countryCode;  // prices: [["US","USD",99],["JP","JPY",12000]]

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
