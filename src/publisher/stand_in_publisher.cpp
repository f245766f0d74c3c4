/*
 * Answers the game's calls to its publisher on the device itself. CallFunc picks a handler by
 * module; the handler asks OutcomeOf how the call ends, changes the stored account if it went
 * well, and replies in JSON to a named callback, so results arrive there and not as return values,
 * a few ids aside. Signing in, switching, linking and migration codes all work on one account
 * number kept in the settings. Payments take a longer way: Pay posts them to the game's server
 * through Notify, and AnswerPayment replies when that has ended.
 */
#include "publisher/stand_in_publisher.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <nlohmann/json.hpp>
#include <random>

#include "config/split.h"
#include "engine/services/device.h"
#include "engine/services/settings.h"
#include "engine/services/web_request.h"
#include "foundation/app_info.h"
#include "foundation/language_mgr.h"
#include "foundation/screens.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "net/login_model.h"
#include "publisher/activity.h"
#include "publisher/qb_sdk2_bridge_callback.h"
#include "publisher/sdk_manager.h"

namespace Game {

namespace {

using nlohmann::json;

constexpr const char* kAccount = "standInPublisher.account";
constexpr const char* kLinked = "standInPublisher.linked";  // the account that the sign-in elsewhere leads to
constexpr const char* kOther = "standInPublisher.other";    // the one that this device had before
constexpr size_t kMostReports = 300;
// Accounts run from 1000 to 9999, which leaves 0 free to mean "no account" in AccountOf and Link.
constexpr int kFirstAccount = 1000, kAccounts = 9000;

void Reply(const char* callback, const json& answer) {
  Activity::Tell(QBSDK2BridgeCallback::ObjectName, callback, answer.dump());
}

// Four draws of eight hex digits, padded with zeros, so the token has 32 characters.
std::string NewToken() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

/// In the place of a page of the publisher's.
void Show(const std::string& words) {
  Screens::Get().Ask({.must_answer = false, .words = words});
}
void ShowHelp() {
  Show(LanguageMgr::LanguageUI("publisher_help"));
}

// Compares whole words: a list with "pay" does not cover "subPay".
bool Names(std::string_view list, std::string_view function) {
  return Contains(Split(list, ' '), function);
}

}  // namespace

// Japanese() has no branch for initialising, so this reply has to come from here. OutcomeOf is not
// asked, and the settings cannot make it fail.
StandInPublisher::StandInPublisher() {
  // That edition starts by itself.
  if (SysPlatform::IsUsingSDK() && SysPlatform::SDKArea() == SysPlatform::Japan)
    Reply("QBJapanInitCallback", {{"status", "Success"}, {"message", ""}});
}

void StandInPublisher::Hear(std::string report) {
  reports_.push_back(std::move(report));
  if (reports_.size() > kMostReports) reports_.pop_front();
}

// Goes by the function's name without its module. A name in both lists fails, since publisherFails
// is looked at first.
StandInPublisher::Outcome StandInPublisher::OutcomeOf(std::string_view function) {
  if (Names(AppInfo::publisherFails, function)) return Outcome::Bad;
  return Names(AppInfo::publisherCancels, function) ? Outcome::Cancelled : Outcome::Good;
}

std::string StandInPublisher::CallFunc(const std::string& module, const std::string& function,
                                       const std::string& text) {
  // A call without arguments has empty text; the empty object lets info.value() fall back to its
  // defaults.
  const json info = text.empty() ? json::object() : json::parse(text, nullptr, /*allow_exceptions=*/false);
  if (module == "QBCombine") return Combine(function, info);
  if (module == "QBJa") {
    Japanese(function, info);
  } else if (module == "QBService") {
    Hear(fmt::format("{}.{} {}", module, function, text));
    if (function == "showService") ShowHelp();
    if (function == "doInit")
      Reply("QBSInitCallback", {{"status", "0"}, {"message", ""}, {"data", {{"hint", ""}}}});
  } else if (module == "QBShare") {
    // Sharing knows two answers, so a cancelled share is reported as "1", like a failed one.
    const bool good = OutcomeOf(function) == Outcome::Good;
    if (function == "share") Reply("QBSHShareFinish", {{"status", good ? "0" : "1"}, {"message", ""}});
  } else {
    // Other modules are just written down; no callback follows.
    Hear(fmt::format("{}.{} {}", module, function, text));
  }
  return {};
}

// ---------------------------------------------------------------- accounts

int StandInPublisher::Account() {
  // Until an account is stored, the number comes from the device's id: a hash of 12345 leaves 3345
  // after the division by 9000, which gives account 4345. Reading it stores nothing.
  const size_t device = std::hash<std::string>()(engine::Device::UniqueId());
  return engine::Settings::GetInt(kAccount, kFirstAccount + static_cast<int>(device % kAccounts));
}

// Wraps past the end: 10000 becomes 1000 again. Expects a number of at least kFirstAccount, as the
// remainder of a negative difference would be negative.
void StandInPublisher::SetAccount(int number) {
  engine::Settings::SetInt(kAccount, kFirstAccount + (number - kFirstAccount) % kAccounts);
  engine::Settings::Save();
}

void StandInPublisher::SwitchAccount() {
  // With no other account yet, 4345 moves on to 4346 and is remembered as the other one; the next
  // switch goes back to 4345 and remembers 4346. If both are the same, a neighbour is taken as
  // well.
  const int mine = Account(), other = engine::Settings::GetInt(kOther, mine);
  // Stored before SetAccount, whose Save then writes both values.
  engine::Settings::SetInt(kOther, mine);
  SetAccount(other == mine ? mine + 1 : other);
}

std::string StandInPublisher::NameOf(int account) {
  return fmt::format("T{}", account);
}

// The second half is a checksum of the first: 4345 * 7919 is 34408055, so the code is "4345-8055".
// The largest product, for 9999, still fits an int.
std::string StandInPublisher::MigrationCode(int account) {
  return fmt::format("{}-{:04}", account, account * 7919 % 10000);
}

// Builds the code again from the number before the dash and compares all of it, so a wrong
// checksum, a missing dash or extra characters give 0. The range is checked first, which keeps the
// product in MigrationCode small.
int StandInPublisher::AccountOf(const std::string& code) {
  const auto account = ParseInt(std::string_view(code).substr(0, code.find('-')));
  return account && *account >= kFirstAccount && *account < kFirstAccount + kAccounts &&
                 MigrationCode(*account) == code
             ? *account
             : 0;
}

// Signs in whatever account is stored at this moment, so a switch has to come before it. A bad or
// cancelled sign-in carries no data.
void StandInPublisher::SignIn(Outcome outcome) {
  // In the order of Outcome, whose value is the index.
  const char* const status[] = {"0", "1", "10002"};
  json answer = {{"status", status[static_cast<int>(outcome)]}, {"message", ""}};
  if (outcome == Outcome::Good)
    answer["data"] = {{"uuid", NameOf(Account())}, {"token", NewToken()}, {"platform", "standin"}};
  Reply("QBCombineLoginCallback", answer);
}

std::string StandInPublisher::Combine(const std::string& function, const json& info) {
  const Outcome outcome = OutcomeOf(function);
  // For callbacks that do not tell cancelling from failing: both are "1".
  const json plain = {{"status", outcome == Outcome::Good ? "0" : "1"}, {"message", ""}};
  if (function == "getChannelId") return "2000";
  if (function == "getAppId") return "0";
  if (function == "getPlatformName") return "standin";
  if (function == "doInit") Reply("QBCombineInitCallback", plain);
  if (function == "doLogin") SignIn(outcome);
  if (function == "doSwitchAccount") {
    if (outcome == Outcome::Good) SwitchAccount();
    SignIn(outcome);
  }
  if (function == "doLogout") {
    // The account changes at sign-out already, so the next doLogin brings the other one. A failed
    // sign-out leaves it as it was.
    if (outcome == Outcome::Good) SwitchAccount();
    Reply("QBCombineLogoutCallback", plain);
  }
  if (function == "doExitGame")  // has no question of its own
    Reply("QBCombineExitGameCallback", {{"status", "1"}, {"message", ""}});
  if (function == "getCountryCode")
    Reply("QBCombineGetCountryCodeCallback", {{"status", "0"}, {"data", {{"country_code", "US"}}}});
  // Pay sends its own callback, perhaps after several requests to the server.
  if (function == "doPay") Pay(function, info);
  if (function == "doUserCenter") {
    Hear("QBCombine.doUserCenter " + info.dump());
    Show(Format(LanguageMgr::LanguageUI("publisher_account"), NameOf(Account())));
  }
  return {};
}

void StandInPublisher::Japanese(const std::string& function, const json& info) {
  const Outcome outcome = OutcomeOf(function);
  const char* const status[] = {"Success", "Fail", "Cancel"};
  // The branches below start from this answer and overwrite keys of it. The message is empty when
  // all is well because some of them put their result there, such as the migration code.
  json answer = {{"status", status[static_cast<int>(outcome)]},
                 {"message", outcome == Outcome::Good ? "" : "The stand-in was told to say no"},
                 {"errCode", "0"}};
  const bool good = outcome == Outcome::Good;
  if (function == "quickLogin") {
    if (good) answer.update({{"uid", NameOf(Account())}, {"token", NewToken()}, {"extra", ""}});
    Reply("QBJapanLoginCallback", answer);
  } else if (function == "logout") {
    if (good) SwitchAccount();
    Reply("QBJapanLogoutCallback", answer);
  } else if (function == "pay" || function == "subPay") {
    Pay(function, info);
  } else if (function == "getMigrationCode") {
    if (good) answer["message"] = MigrationCode(Account());
    Reply("QBJapanGetMigrationCallback", answer);
  } else if (function == "queryMigrationCode" || function == "confirmMigrationCode") {
    // A request without a code is treated as an unknown one, since no account has an empty code.
    const int account = AccountOf(info.value("migrationCode", ""));
    // Just a good outcome is turned into this failure; one asked for by the settings keeps its own
    // message.
    if (good && account == 0) answer.update({{"status", "Fail"}, {"message", "No account has this code"}});
    const bool confirms = function == "confirmMigrationCode";
    // A query checks the code and changes nothing; confirming moves this device to the account.
    if (good && account != 0 && confirms) SetAccount(account);
    Reply(confirms ? "QBJapanConfirmMigrationCallback" : "QBJapanQueryMigrationCallback", answer);
  } else if (function == "unbindAccount") {
    // The device goes on to the next number, from 9999 to 1000.
    if (good) SetAccount(Account() + 1);
    Reply("QBJapanUnbindAccountCallback", answer);
  } else if (function == "accountLinkCheck") {
    // The link counts for the account it was made with: after a switch to another one, errCode
    // stays "0".
    const bool linked = engine::Settings::GetInt(kLinked) == Account();
    if (good && linked) answer.update({{"errCode", "1"}, {"message", "Google"}});
    Reply("QBJapanAccountLinkCheckCallback", answer);
  } else if (function == "accountLink") {
    // Link sends the callback itself. Without a lintType the kind is empty, and Link then treats
    // it like 4.
    good ? Link(info.value("lintType", "")) : Reply("QBJapanAuthLinkCallback", answer);
  } else {
    Hear("QBJa." + function + " " + info.dump());
    if (function == "feedback") ShowHelp();
  }
}

/// 1 goes to the account that the sign-in elsewhere has; 2 links this one, unless there is another; 3 ends
/// it; 4 links this one all the same.
void StandInPublisher::Link(const std::string& kind) {
  const int linked = engine::Settings::GetInt(kLinked), mine = Account();
  json answer = {{"status", "linksuccess"}, {"message", ""}};
  if (kind == "3") {
    engine::Settings::SetInt(kLinked, 0);
    answer["status"] = "unLinkSuccess";
  } else if (kind == "1") {
    // With a link to 4345, a device on 4346 becomes 4345. Without a link the account stays and the
    // answer is "Fail".
    if (linked != 0) SetAccount(linked);
    answer["status"] = linked != 0 ? "Success" : "Fail";
    answer["errCode"] = "-1";
  } else if (kind == "2" && linked != 0 && linked != mine) {
    // Nothing is changed here; the message names the account that holds the link.
    answer.update({{"status", "linked"}, {"message", NameOf(linked)}});
  } else {
    // Also reached by kind 2 when there is no link yet or it is this account's own.
    engine::Settings::SetInt(kLinked, mine);
  }
  engine::Settings::Save();
  Reply("QBJapanAuthLinkCallback", answer);
}

// ---------------------------------------------------------------- payments

void StandInPublisher::Pay(const std::string& function, const json& info) {
  // doPay names its fields differently from pay and subPay, which share the other pair.
  const std::string order = info.value(function == "doPay" ? "orderId" : "cpOrderId", "");
  const std::string extra = info.value(function == "doPay" ? "extra" : "ext", "");
  const Outcome outcome = OutcomeOf(function);
  // An address in the request goes before the one from the login.
  const std::string address = info.value("notifyURL", Singleton<LoginModel>::Ref().payNotifyUrl);
  // Product, amount, currency, recharge, server, player, shop.
  const std::vector<std::string_view> parts = Split(extra, ';');
  // Ends here without asking the server. A cancelled payment stays cancelled; a missing address or
  // too few parts makes it a failed one.
  if (outcome != Outcome::Good || address.empty() || parts.size() < 7)
    return AnswerPayment(outcome == Outcome::Cancelled ? outcome : Outcome::Bad, order, extra);
  // Counts from the end, so additional parts in front do no harm: in "gem;600;JPY;12;3;777;5" the
  // shop is 5, the player 777 and the recharge 12. What is not a number becomes 0.
  const auto number = [&](size_t from_end) { return ParseInt(parts[parts.size() - from_end]).value_or(0); };
  const json payment = {
      {"userId", number(2)}, {"rechargeId", number(4)}, {"shopId", number(1)}, {"orderId", order}};
  constexpr int kTries = 5;
  Notify(address, payment.dump(), order, extra, kTries);
}

void StandInPublisher::Notify(const std::string& address, const std::string& payment,
                              const std::string& order, const std::string& extra, int tries) {
  // The reply comes later, so the lambda holds copies of the texts; this object has to live until
  // then.
  engine::WebRequest::Post(address, {{"data", payment}})
      .SetTimeout(10)
      .Send({}, [=, this](const engine::WebReply& reply) {
        // The game's servers may have heard it all the same; they deliver an order only once.
        const bool unheard = reply.status == 0;
        // Tries again just when no status came at all. An error status is an answer too and ends
        // the payment as failed at once.
        if (unheard && tries > 1) return Notify(address, payment, order, extra, tries - 1);
        AnswerPayment(reply.Ok() ? Outcome::Good : Outcome::Bad, order, extra);
      });
}

// The area decides the callback and its words, whichever function paid. Japan gets the extra text
// back, the others just the order.
void StandInPublisher::AnswerPayment(Outcome outcome, const std::string& order, const std::string& extra) {
  const auto index = static_cast<size_t>(outcome);
  if (SysPlatform::SDKArea() == SysPlatform::Japan) {
    const char* const status[] = {"Success", "Fail", "Cancel"};
    Reply("QBJapanPayCallback", {{"status", status[index]}, {"platformOrderId", order}, {"ext", extra}});
  } else {
    const char* const status[] = {"0", "1", "11003"};
    Reply("QBCombinePayCallback", {{"status", status[index]}, {"data", {{"cp_order_id", order}}}});
  }
}

}  // namespace Game
