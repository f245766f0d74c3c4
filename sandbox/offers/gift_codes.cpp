/*
 * Answers the user centre's page for gift codes. The request's JSON is checked, the code is
 * tidied, and a Change for that player records it and mails the gift. Malformed requests and
 * unknown players get status 400, while a wrong or used code is an ordinary reply with its number
 * in "code".
 */
#include <algorithm>
#include <cctype>
#include <nlohmann/json.hpp>
#include <string>

#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/people/mail.h"
#include "sandbox/people/words.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"

// Words that the theatre gives away. What they hold comes by mail, once for each player.

namespace sandbox {
namespace {

using nlohmann::json;

constexpr int kNoSuchCode = 200006, kUsedBefore = 200007;
constexpr const char* kCode = "LANTERN";  // the house rules tell it

constexpr Words kGiftLetter[] = {{"兑换码的礼物", "Your gift code"},
                                 {"灯亮了，盒子也开了。", "The lantern is lit, the box is open."}};
const Sayings kGiftWords(kGiftLetter);

int Take(Change& change, const std::string& code) {
  if (code != kCode) return kNoSuchCode;
  // The saved list is what makes a code work once: it is searched and added to in the same Change
  // that sends the letter.
  auto& taken = *change.saved.mutable_gift_codes();
  if (std::ranges::count(taken, code) > 0) return kUsedBefore;
  *taken.Add() = code;
  Send(change, {.title = kGiftLetter[0].english,
                .content = kGiftLetter[1].english,
                .items = {{kCoins, 300}, {kDiamonds, 50}}});
  return 0;
}

const Serves kGiftCodes([](Sandbox& servers) {
  servers.centre.pages["/usercenter/receiveCdKey"] = [&servers](const HttpRequest& request) -> HttpReply {
    // Malformed text gives a discarded value instead of an exception; that is no object, so it
    // ends in 400.
    const json told = json::parse(request.Field("data"), nullptr, /*allow_exceptions=*/false);
    if (!told.is_object() || !told.contains("userId") || !told["userId"].is_number_integer() ||
        !told.contains("cdKeyCode") || !told["cdKeyCode"].is_string())
      return {.status = 400};
    const int user = told["userId"].get<int>();
    std::string code = told["cdKeyCode"].get<std::string>();
    std::erase_if(code, [](unsigned char letter) { return std::isspace(letter); });  // copied along
    // So " lan tern" becomes "LANTERN"; kCode must stay in capitals without spaces to match.
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    if (!servers.accounts.Find(user)) return {.status = 400};
    int answer = 0;
    Change::Make(servers, user, [&](Change& change) { answer = Take(change, code); });
    return {.body = json{{"code", answer}}.dump()};
  };
});

}  // namespace
}  // namespace sandbox
