/*
 * Works out what shop offers cost and how real-money prices read. For a recharge product, the row
 * is fetched, its price list is resolved for the player's country and kept in the row, and the
 * amount is then formatted with a translated currency name.
 */
#include "config/shop_tables.h"

#include <fmt/format.h>

#include "config/reader_entry.h"
#include "config/split.h"
#include "foundation/constant.h"
#include "foundation/who_plays.h"

namespace Game {

DESCRIBED(Cfg_Shop_JsonData)
DESCRIBED(Cfg_DrawShop_JsonData)
DESCRIBED(Cfg_Discount_JsonData)
DESCRIBED(Cfg_Recharge_JsonData)
DESCRIBED(Cfg_Draw_JsonData)

int CurrencyOfOffer(int buyType) {
  // Every value besides 1 and 2 means coins, unknown ones included.
  switch (buyType) {
    case 1:
      return 0;
    case 2:
      return Constant::DiamondItemId;
    default:
      return Constant::CoinItemId;
  }
}

/// Reads [["US","USD",99],["JP","JPY",120]]; triples that do not fit are left out.
void Cfg_Recharge_JsonData::ParseCountryCode(const std::string& code) const {
  // A price found for this country is kept; a search that found nothing runs again at the next
  // call.
  if (countryCode.empty() || (!theCountryCode.empty() && resolved_for_ == code)) return;
  resolved_for_ = code;
  theCountryCode.clear();
  theCurrency.clear();
  amountExchange = 0;
  std::string text;
  // The example becomes US,USD,99],JP,JPY,120]] so that each ] ends a triple; later triples still
  // begin with a comma.
  for (const char letter : countryCode)
    if (letter != '"' && letter != ' ' && letter != '[') text += letter;
  for (std::string_view triple : Split(text, ']')) {
    while (triple.starts_with(',')) triple.remove_prefix(1);
    const auto parts = Split(triple, ',');
    const auto amount = parts.size() == 3 ? ParseInt(parts[2]) : std::nullopt;
    const bool matches = amount && parts[0] == code;
    // The default country's triple is stored as a fallback while the search goes on; an exact
    // match replaces it and ends the search, whatever their order.
    if (!amount || (!matches && parts[0] != Constant::DefaultCountryCode)) continue;
    theCountryCode = parts[0];
    theCurrency = parts[1];
    amountExchange = *amount;
    if (matches) return;
  }
}

const Cfg_Recharge_JsonData* Cfg_Recharge_JsonReader::GetRechargeConfig(int id) {
  const Cfg_Recharge_JsonData* row = GetConfig(id);
  if (row) row->ParseCountryCode(WhoPlays::CountryCode);
  return row;
}

std::string Cfg_Recharge_JsonReader::GetRechargeAmountText(int id) {
  const Cfg_Recharge_JsonData* row = GetRechargeConfig(id);
  return row ? GetRechargeAmountFormat(row->amountExchange, row->theCurrency) : std::string();
}

std::string Cfg_Recharge_JsonReader::GetRechargeAmountFormat(int amountExchange,
                                                             const std::string& currency) {
  if (currency.empty()) return {};
  // 1250 gives "12.50", then "12.5"; 12000 gives "120.00", then "120". The point stops the
  // removal, so zeros of the whole part stay.
  std::string amount = fmt::format("{}.{:02}", amountExchange / 100, std::abs(amountExchange % 100));
  while (amount.ends_with('0')) amount.pop_back();
  if (amount.ends_with('.')) amount.pop_back();
  return amount + " " + LanguageMgr::LanguageUI("UI_Shop_" + currency);
}

static const CfgReaders kShopTables{CFG_READER(Shop), CFG_READER(DrawShop), CFG_READER(Discount),
                                    CFG_READER(Recharge), CFG_READER(Draw)};

}  // namespace Game
