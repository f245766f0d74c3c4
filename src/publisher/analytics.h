/*
 * Gives the game a set of static functions for each analytics service, beside the fixed texts that
 * name events and their members in reports. Nothing here needs an object, and the classes do not
 * call each other: a caller takes a text from the constant tables, or has GetSDKEventName turn an
 * event and its value into one, and hands it to the service it wants. A function with an empty
 * body ends the call right in this header, so game code can report without first asking which
 * edition it runs in.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Game {

// What others are told about how the game is played and paid for. Without the publisher's services nothing
// is sent, except what a player has paid.

/// The first attribution service. It knows the game and its events by tokens, which are settings.
class AdjustSdkManager {
 public:
  static void InitAdjust();
  // The two defaults make an event without a parameter a call with one argument. An omitted key
  // and an empty one arrive as the same empty string and cannot be told apart. The defaults are
  // temporaries that die with the calling statement, so whoever keeps a key or value for later has
  // to copy the string, not the reference.
  static void TrackEvent(const std::string& key, const std::string& parameterKey = {},
                         const std::string& parameterValue = {});
  // This and the next two take no key, for the function itself chooses the event. A parameter pair
  // cannot be attached here; that needs TrackEvent.
  static void TrackEventActive();
  static void TrackEventReg();
  static void TrackEventLogin();
  /// In hundredths.
  static void TrackEventIncome(double money, const std::string& currency);
};

/// The second one; its events are not sent in this edition.
class SDKAppsFlyer {
 public:
  // A body inside the class makes the function inline, so many source files can include it. A
  // second definition in a source file would not compile.
  static void Init() {}
  // The arguments are still built at the call, the map and its strings included, and then dropped.
  // A caller with costly values pays for them although nothing is sent.
  static void TrackEvent(const std::string& eventName,
                         const std::map<std::string, std::string>& eventValues = {}) {}
  // Without an empty body, unlike the two above: a call goes to a real definition and is not
  // dropped here.
  static void SetCustomerUserId(const std::string& uid);
};

/// The names that the second attribution service gives to events and their parameters, and the game's own.
struct AFInAppEvents {
  /// For an event of SDKManager and its value; empty when that service has none.
  static std::string GetSDKEventName(std::string_view str, float value);

  // Each name needs its own star, which belongs to the name and not to the shared type; without it
  // a new entry would be a single char and its text would not compile. The text is what a report
  // carries, and it does not follow from the name: LATITUDE is "af_lat", SPENT_CREDIT is
  // "af_spent_credits". These are pointers, so == between two of them compares addresses;
  // comparing the letters takes a string or string_view on one side.
  static constexpr const char *LEVEL_ACHIEVED = "af_level_achieved",
                              *ADD_PAYMENT_INFO = "af_add_payment_info", *ADD_TO_CART = "af_add_to_cart",
                              *ADD_TO_WISH_LIST = "af_add_to_wishlist",
                              *COMPLETE_REGISTRATION = "af_complete_registration",
                              *TUTORIAL_COMPLETION = "af_tutorial_completion",
                              *INITIATED_CHECKOUT = "af_initiated_checkout", *PURCHASE = "af_purchase",
                              *RATE = "af_rate", *SEARCH = "af_search", *SPENT_CREDIT = "af_spent_credits",
                              *ACHIEVEMENT_UNLOCKED = "af_achievement_unlocked",
                              *CONTENT_VIEW = "af_content_view", *TRAVEL_BOOKING = "af_travel_booking",
                              *SHARE = "af_share", *INVITE = "af_invite", *LOGIN = "af_login",
                              *RE_ENGAGE = "af_re_engage", *UPDATE = "af_update",
                              *OPENED_FROM_PUSH_NOTIFICATION = "af_opened_from_push_notification",
                              *LOCATION_CHANGED = "af_location_changed",
                              *LOCATION_COORDINATES = "af_location_coordinates", *ORDER_ID = "af_order_id",
                              *LEVEL = "af_level", *SCORE = "af_score", *SUCCESS = "af_success",
                              *PRICE = "af_price", *CONTENT_TYPE = "af_content_type",
                              *CONTENT_ID = "af_content_id", *CONTENT_LIST = "af_content_list",
                              *CURRENCY = "af_currency", *QUANTITY = "af_quantity",
                              *REGSITRATION_METHOD = "af_registration_method",
                              *PAYMENT_INFO_AVAILIBLE = "af_payment_info_available",
                              *MAX_RATING_VALUE = "af_max_rating_value", *RATING_VALUE = "af_rating_value",
                              *SEARCH_STRING = "af_search_string", *DATE_A = "af_date_a",
                              *DATE_B = "af_date_b", *DESTINATION_A = "af_destination_a",
                              *DESTINATION_B = "af_destination_b", *DESCRIPTION = "af_description",
                              *CLASS = "af_class", *EVENT_START = "af_event_start",
                              *EVENT_END = "af_event_end", *LATITUDE = "af_lat", *LONGTITUDE = "af_long",
                              *CUSTOMER_USER_ID = "af_customer_user_id", *VALIDATED = "af_validated",
                              *REVENUE = "af_revenue", *RECEIPT_ID = "af_receipt_id", *PARAM_1 = "af_param_1",
                              *PARAM_2 = "af_param_2", *PARAM_3 = "af_param_3", *PARAM_4 = "af_param_4",
                              *PARAM_5 = "af_param_5", *PARAM_6 = "af_param_6", *PARAM_7 = "af_param_7",
                              *PARAM_8 = "af_param_8", *PARAM_9 = "af_param_9", *PARAM_10 = "af_param_10";
  // PURCHASE and AF_EVT_af_purchase hold the same text, "af_purchase", and so name one event,
  // while LOGIN ("af_login") and AF_EVT_Login ("Login") name two. The draws of 1 and 10 have their
  // number in the text and a constant each, whereas "zq_Tutorial_" and "zq_StarLevel_" end in a
  // bare underscore.
  static constexpr const char *AF_EVT_GameStart = "GameStart", *AF_EVT_Activegame = "Activegame",
                              *AF_EVT_RegistSuccess = "RegistSuccess", *AF_EVT_Login = "Login",
                              *AF_EVT_OpenCharge = "OpenCharge", *AF_EVT_af_purchase = "af_purchase",
                              *AF_EVT_Chargefailed = "Chargefailed", *AF_EVT_zq_ChangeName = "zq_ChangeName",
                              *AF_EVT_zq_Tutorial = "zq_Tutorial_", *AF_EVT_zq_BPRankReach = "zq_BPRankReach",
                              *AF_EVT_zq_BPUpgrade = "zq_BPUpgrade",
                              *AF_EVT_zq_BPUpgrade30 = "zq_BPUpgrade30",
                              *AF_EVT_zq_StarLevelUp = "zq_StarLevelUp",
                              *AF_EVT_zq_StarLevel = "zq_StarLevel_",
                              *AF_EVT_zq_Mission_Unlock = "zq_Mission_Unlock",
                              *AF_EVT_zq_Arena_Unlock = "zq_Arena_Unlock",
                              *AF_EVT_zq_GrandPix_Unlock = "zq_GrandPix_Unlock",
                              *AF_EVT_zq_Item_Unlock = "zq_Item_Unlock",
                              *AF_EVT_zq_TradeSuccess = "zq_TradeSuccess",
                              *AF_EVT_zq_MissionClear = "zq_MissionClear",
                              *AF_EVT_zq_DiamondDraw_1 = "zq_DiamondDraw_1",
                              *AF_EVT_zq_DiamondDraw_10 = "zq_DiamondDraw_10",
                              *AF_EVT_zq_LeveUP_G = "zq_LeveUP_G", *AF_EVT_zq_LeveUP_S = "zq_LeveUP_S",
                              *AF_EVT_zq_LeveUP_B = "zq_LeveUP_B", *AF_EVT_zq_FWBonus = "zq_FWBonus",
                              *AF_EVT_zq_BuyCoin = "zq_BuyCoin";
};

/// The analytics logger.
class KesTrinSDKManager {
 public:
  // The type does not carry the unit: where milliseconds are counted, these 30 become 30'000.
  static constexpr int SESSION_INTERVAL = 30;  // seconds
  static void Init();
  static void SetSessionInterval(int interval);
  // No handle comes back, so nothing but the text can tie a later OnSubEnd to this start.
  static void OnSubStart(const std::string& param);
  static void OnSubEnd(const std::string& param);
  static void OnPassFail(bool pass);
  // Value and count convert into each other silently, so swapped arguments compile: 2.5 and 3 the
  // wrong way round arrive as value 3 and count 2. A float holds about seven digits: 1234567.89
  // arrives as 1234567.875.
  static void OnBuy(const std::string& item, float value, int count, const std::string& param);
  static void OnEvent(const std::string& name, const std::string& param);
};

/// A third attribution service, which this edition does not have.
class TrackingIOSDKManager {
 public:
  static constexpr const char* channelId = "_default_";
  // A fixed answer: code that depends on it is skipped, and code that does not ask first meets the
  // empty bodies below.
  static bool IsSdk() { return false; }
  static void Init() {}
  static void Register(const std::string& account) {}
  static void Login(const std::string& account) {}
  // All three are text, the money too, so the compiler does not notice a wrong order.
  // TrackEventIncome differs: there the money comes first and is a double.
  static void SetDD(const std::string& orderID, const std::string& currencyType, const std::string& money) {}
  static void Setryzf(const std::string& transactionId, const std::string& currencyType,
                      const std::string& money) {}
  static void SetEvent(const std::string& eventName) {}
};

/// What the reports of the Japanese edition call their events and members.
struct JPEventType {
  // The codes are text although they look like numbers, so comparing one with the integer 102 does
  // not compile. QB_ marks the events and KEY_ the members: QB_EVT_ONLINE is "102", KEY_EVT_ONLINE
  // is "online".
  static constexpr const char *QB_EVT_SELECT_SERVER = "101", *QB_EVT_ONLINE = "102",
                              *QB_EVT_CREATE_ROLE = "103", *QB_EVT_ROLE_LEVEL_UP = "104",
                              *QB_EVT_PURCHASE_PROPS = "105", *QB_EVT_GET_COIN = "106",
                              *QB_EVT_CONSUME_COIN = "107";
  // A constant can be renamed without changing a report, but another text makes another member.
  // Capitals count as well: the two names beginning with "Appsflyer_" have one, the other names
  // are all in small letters.
  static constexpr const char *KEY_EVT = "evt", *KEY_EVT_USERID = "user_id", *KEY_EVT_TOKEN = "token",
                              *KEY_EVT_SERVERID = "server_id", *KEY_EVT_ROLEID = "role_id",
                              *KEY_EVT_AF_PUID = "Appsflyer_DeviceId",
                              *KEY_EVT_AF_CHANNEL = "Appsflyer_channel", *KEY_EVT_SERVERNAME = "server_name",
                              *KEY_EVT_ROLENAME = "role_name", *KEY_EVT_ROLE_CREATE_TIME = "role_create_time",
                              *KEY_EVT_ROLE_LEVEL = "role_level", *KEY_EVT_ROLE_VIP_LEVEL = "role_vip_level",
                              *KEY_EVT_ROLE_COIN_NUM = "role_coin",
                              *KEY_EVT_ROLE_COIN_ADD_NUM = "role_add_coin_num",
                              *KEY_EVT_ROLE_COIN_CONSUME_NUM = "role_consume_coin_num",
                              *KEY_EVT_ONLINE = "online", *KEY_EVT_ROLE_LEVLE_BEFORE = "role_level_before",
                              *KEY_EVT_GOODS_ITEMID = "goods_item_id",
                              *KEY_EVT_GOODS_ITEMNAME = "goods_item_name",
                              *KEY_EVT_GOODS_ITEMNUM = "goods_item_num",
                              *KEY_EVT_GOODS_ITEMPRICE = "goods_item_price",
                              *KEY_EVT_PAY_AMOUNT = "pay_amount",
                              *KEY_EVT_COIN_CONSUME_DESC = "coin_consume_desc",
                              *KEY_EVT_COIN_ADD_TYPE = "coin_add_type", *KEY_EVT_COIN_NAME = "coin_name",
                              *KEY_EVT_CURRENCY_NAME = "currency_name",
                              *KEY_EVT_COIN_CONSUME_TYPE = "coin_consume_type",
                              *KEY_EVT_CHECK_POINT_LEVEL = "check_point_level",
                              *KEY_EVT_TIME_TAMP = "time_tamp",
                              *KEY_EVT_NOVICE_GUIDE_STEPS = "novice_guide_steps",
                              *KEY_EVT_CHAT_CHANNEL = "chat_channal", *KEY_EVT_CHAT_TYPE = "chat_type",
                              *KEY_EVT_CHAT_CONTENT = "chat_content",
                              *KEY_EVT_CHAT_TO_ROLEID = "chat_to_roleid",
                              *KEY_EVT_CHAT_TO_ROLENAME = "chat_to_rolename",
                              *KEY_EVT_CHAT_SEND_TIME = "chat_send_time", *KEY_EVT_IP = "ip";
};

}  // namespace Game
