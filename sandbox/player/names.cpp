/*
 * Makes names short enough and keeps them apart. `FirstName` picks one for a new player from what
 * he typed or his client sent, adding a number through `Free` if others have them all. At the
 * start, names that are too long are cut in accounts that nobody typed names for, and then
 * replaced wherever texts repeat them.
 */
#include "sandbox/player/names.h"

#include <unicode/unistr.h>

#include <algorithm>
#include <cstdlib>
#include <map>

#include "foundation/utility.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"
#include "sandbox/texts.h"

namespace sandbox {
namespace {

// Cuts twice: by places, then by characters, as letters that take no place would pass the first
// cut at any length. `moveIndex32` counts whole code points, so that none is split in two.
std::string Cut(const std::string& name, int most) {
  // Many alphabets take no place there.
  icu::UnicodeString cut = icu::UnicodeString::fromUTF8(Game::Utility::InterceptPlaces(name, most));
  cut.truncate(cut.moveIndex32(0, most));
  std::string text;
  return cut.toUTF8String(text);
}

int Most(const Tables& tables) {
  constexpr int kUsual = 14;
  // Without a number above 0 in the tables, 14 holds.
  const int most = tables.Number("maxCharNiceName");
  return most > 0 ? most : kUsual;
}

/// The name itself when nobody else has it, else with a number.
std::string Free(Sandbox& servers, const Protocol::Player& player, const std::string& name) {
  std::string free = name;
  // "Anna" becomes "Anna2", then "Anna3". An empty name is never free and ends as a bare number.
  for (int count = 2; free.empty() || IsTaken(servers, free, player); ++count) {
    const std::string number = std::to_string(count);
    // The digits are part of the length: with 14 allowed, 10 leaves room for 12 places of the
    // name.
    free = Cut(name, Most(servers.tables) - static_cast<int>(number.size())) + number;
  }
  return free;
}

/// Older versions have let some in, and other accounts hold copies of them. What he types at the door stays
/// as it is: it may be the same word.
const Serves kCutNames([](Sandbox& servers) {
  // Old names and their new ones. The first loop has to finish before texts are changed, since any
  // account may repeat the name of any other.
  std::map<std::string, std::string> names;
  for (const Accounts::Account* account : servers.accounts.All()) {
    Protocol::Account& who = *account->player->mutable_actinfo();
    if (Accounts::IsPerson(who.userid())) continue;  // nobody typed theirs
    const std::string cut = ShortName(servers.tables, who.nickname());
    if (cut == who.nickname()) continue;
    who.set_nickname(names[who.nickname()] = Free(servers, *account->player, cut));
  }
  if (names.empty()) return;
  for (const Accounts::Account* account : servers.accounts.All()) {
    const std::string typed = account->player->actinfo().uuid();
    ChangeTexts(*account->saved, [&](const auto&, const std::string& text) {
      // Replaces a text only if all of it is an old name, not where one stands within a sentence.
      const auto name = names.find(text);
      return name == names.end() ? text : name->second;
    });
    account->player->mutable_actinfo()->set_uuid(typed);
    servers.accounts.Save(*account);
  }
});

}  // namespace

std::string ShortName(const Tables& tables, const std::string& name) {
  return Cut(name, Most(tables));
}

bool IsTaken(Sandbox& servers, const std::string& name, const Protocol::Player& but) {
  return std::ranges::any_of(servers.accounts.All(), [&](const Accounts::Account* each) {
    // Compares addresses: `but` must be the account's own player, as with a copy his own name
    // would count as taken.
    return each->player.get() != &but && each->player->actinfo().nickname() == name;
  });
}

std::string FirstName(Sandbox& servers, const Protocol::Player& player, const std::string& other) {
  std::string name;
  // What he typed at the door comes first. If both are taken, the last wish that isn't empty gets
  // the number: "Anna" and "Ben" give "Ben2".
  for (const std::string& wish : {player.actinfo().uuid(), other}) {
    if (wish.empty()) continue;
    name = ShortName(servers.tables, wish);
    if (!IsTaken(servers, name, player)) return name;
  }
  return Free(servers, player, name);
}

}  // namespace sandbox
