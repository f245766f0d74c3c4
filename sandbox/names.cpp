/*
 * Cuts names to the length that the tables allow and finds one that no other account bears.
 * ShortName and FirstName take the limit from Most and leave the cutting to Cut. FirstName asks
 * IsTaken about each candidate and turns to numbers once the wishes are used up. kCutNames gathers
 * the names that are too long, with their short forms, before Replace carries them through the
 * saved accounts.
 */
#include "sandbox/names.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <vector>

#include "foundation/utility.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/sandbox.h"
#include "sandbox/serves.h"
#include "sandbox/state.pb.h"

namespace sandbox {
namespace {

std::string Cut(const std::string& name, int most) {
  // Many alphabets take no place there.
  icu::UnicodeString cut = icu::UnicodeString::fromUTF8(Game::Utility::InterceptPlaces(name, most));
  // Counts code points, not UTF-16 units, so that no surrogate pair is split. With `most` at zero
  // or below nothing is left, and FirstName's number then stands alone.
  cut.truncate(cut.moveIndex32(0, most));
  std::string text;
  return cut.toUTF8String(text);
}

int Most(const Tables& tables) {
  constexpr int kUsual = 14;
  // A setting that is empty or no number gives 0 here and falls back to the usual length.
  const int most = std::atoi(tables.Setting("maxCharNiceName").c_str());
  return most > 0 ? most : kUsual;
}

/// Wherever somebody is called so.
void Replace(google::protobuf::Message& record, const std::map<std::string, std::string>& names) {
  using google::protobuf::FieldDescriptor;
  const google::protobuf::Reflection& fields = *record.GetReflection();
  std::vector<const FieldDescriptor*> filled;
  // Lists just the fields that are set, so the walk creates no empty messages on its way down.
  fields.ListFields(record, &filled);
  for (const FieldDescriptor* field : filled) {
    const int count = field->is_repeated() ? fields.FieldSize(record, field) : 1;
    const bool holds_text = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
    if (!holds_text && field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
    for (int i = 0; i < count; ++i) {
      if (!holds_text) {
        Replace(field->is_repeated() ? *fields.MutableRepeatedMessage(&record, field, i)
                                     : *fields.MutableMessage(&record, field),
                names);
        continue;
      }
      // The whole text has to match; a name inside a longer sentence stays as it is.
      const auto name = names.find(field->is_repeated() ? fields.GetRepeatedString(record, field, i)
                                                        : fields.GetString(record, field));
      if (name == names.end()) continue;
      if (field->is_repeated())
        fields.SetRepeatedString(&record, field, i, name->second);
      else
        fields.SetString(&record, field, name->second);
    }
  }
}

/// Older versions have let some in, and other accounts hold copies of them.
const Serves kCutNames([](Sandbox& servers) {
  std::map<std::string, std::string> names;
  for (const Accounts::Account* account : servers.accounts.All()) {
    const std::string& name = account->player->actinfo().nickname();
    if (Accounts::IsPerson(account->player->actinfo().userid())) continue;  // nobody typed theirs
    if (const std::string cut = ShortName(servers.tables, name); cut != name) names[name] = cut;
  }
  if (names.empty()) return;
  // Copies may lie in any account, so one long name is enough to have all of them searched and
  // saved.
  for (const Accounts::Account* account : servers.accounts.All()) {
    Replace(*account->saved, names);
    servers.accounts.Save(*account);
  }
});

}  // namespace

std::string ShortName(const Tables& tables, const std::string& name) {
  return Cut(name, Most(tables));
}

bool IsTaken(Sandbox& servers, const std::string& name, const Protocol::Player& but) {
  return std::ranges::any_of(servers.accounts.All(), [&](const Accounts::Account* each) {
    // Compares addresses: `but` must be the account's own player, since a copy of him would find
    // his own name taken.
    return each->player.get() != &but && each->player->actinfo().nickname() == name;
  });
}

std::string FirstName(Sandbox& servers, const Protocol::Player& player, const std::string& other) {
  std::string name;
  for (const std::string& wish : {player.actinfo().uuid(), other}) {
    if (wish.empty()) continue;
    name = ShortName(servers.tables, wish);
    if (!IsTaken(servers, name, player)) return name;
  }
  // Both wishes were taken or empty. The number counts towards the limit: with 14 places, "2"
  // follows at most 13 of the name and "10" at most 12. If both wishes were empty, the number is
  // the whole name.
  for (int count = 2;; ++count) {
    const std::string number = std::to_string(count);
    std::string numbered = Cut(name, Most(servers.tables) - static_cast<int>(number.size())) + number;
    if (!IsTaken(servers, numbered, player)) return numbered;
  }
}

}  // namespace sandbox
